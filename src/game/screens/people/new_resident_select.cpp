/*
 * Offers the resident jobs as a sorted list, with a man and a woman for the chosen job, and leads
 * to the hiring screen. Fill builds the list, selections and buttons change the job and gender,
 * and Meet creates the person on demand and waits for the hiring screen. Each entry owns up to two
 * drafts, which last until the list is refilled or the screen finishes. A successful hire closes
 * this screen as well.
 */
#include <algorithm>
#include <array>

#include "base/random.h"
#include "game/ai/character_factories.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/gacha_data.h"
#include "game/data/job_data.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/gender_pedestal.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/ostrel_system.h"
#include "game/town/relocation_system.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kCenter = Graphics::ANCHOR_CENTER, kRight = Graphics::ANCHOR_RIGHT;

// Chooses a new resident: a job, and one of two people. These people exist as drafts while the list
// is open, so the player finds the same ones when he turns back to a job.
class NewResidentSelect final : public SubForm {
  public:
    explicit NewResidentSelect(Entity& town)
        : SubForm({.type = TYPE_NEW_RESIDENT_SELECT}), town_(town) {}

  private:
    // MAN and WOMAN must stay 0 and 1, because their values are also used as gender_, as the index
    // into the people of an entry and as the range of the random choice.
    enum Button { MAN, WOMAN, HIRE, SEARCH };  // the first two are the genders
    // Both people are null at first. Meet creates one only when the player goes to see that
    // person, so browsing the list creates nobody.
    struct Candidates {
        JobData* job;
        int workers;  // residents of the town with this job
        std::array<Entity*, 2> people{};
    };

    void OnInit() override {
        Fill();
        // If people wait for relocation, the player is first asked how to find someone. The list
        // is already filled by then, so it is ready if the answer is to go on here.
        if (world_->system<RelocationSystem>().relocatorsCount() > 0)
            Await(CreateNewResidentFindingWaySelect(&town_), [this](SubForm& way) {
                if (way.GetResult() == 1) Pop();  // somebody from there comes
            });
    }
    // Used on opening and again after a job search. The old drafts have to be discarded first, as
    // the list holds the pointers to them.
    void Fill() {
        Dismiss();
        // Kings, other job types and unreleased jobs are left out. Jobs not yet found stay in and
        // are drawn with a lock.
        for (JobData& job : Data::jobData)
            if (!job.isKing() && job.type == JobData::TYPE_RESIDENT && !job.isUnreleased())
                list_.push_back({&job, TownSystem::CountWorkers(*world_, &town_, job)});
        // False sorts before true, so the order is found with stock, found without stock, then
        // unfound. Inside a group the stable sort keeps the order of the job table.
        std::ranges::stable_sort(list_, {}, [](const Candidates& candidates) {
            return std::pair(candidates.job->isUnfound(), candidates.job->stock() < 1);
        });
        residents_ = OstrelSystem::CountResidnets(*world_, false);
        jobs_.Show(int(list_.size()));
        // An empty list has no first entry to choose. Nothing is chosen then, and shown() returns
        // null.
        if (!list_.empty()) jobs_.Choose(0);
    }
    void OnFinish() override { Dismiss(); }
    // Discards the drafts that were created and then empties the list, so a second call finds
    // nothing to discard. Hired residents are clones and are not touched.
    void Dismiss() {
        for (Candidates& candidates : list_)
            for (Entity* person : candidates.people)
                if (person) person->Discard();
        list_.clear();
    }

    // The pointer leads into list_ and becomes invalid when Fill or Dismiss clears it, so it must
    // not be kept across them.
    Candidates* shown() {
        auto index = jobs_.chosen();
        return index ? &list_[*index] : nullptr;
    }
    // Selecting a job picks the gender at random. The drafts already made stay in their entry, so
    // the other person can still be found again.
    void OnSelect() override { gender_ = Random::Rand(2); }
    void OnReturn() override { Meet(); }
    void OnButton(int button) override {
        if (button == HIRE)
            Meet();
        else if (button == SEARCH)
            Await(CreateGachaCountSelect(GachaType::Job), [this](SubForm&) { Fill(); });
        else
            gender_ = button;
    }

    void Meet() {
        Candidates* candidates = shown();
        if (!candidates) return;
        JobData& job = *candidates->job;
        // An unfound job is reported as unknown even if its stock is also empty. In both cases no
        // draft is created.
        if (job.isUnfound() || job.stock() < 1) {
            AppData::ExecEvent(job.isUnfound() ? EVENT_JOB_UNKNOWN : EVENT_NO_RIGHT);
            return;
        }
        // A reference to the slot, so a new person is stored in the entry. Meeting the same job
        // and gender again shows the same draft, including a name given earlier.
        Entity*& person = candidates->people[gender_];
        if (!person)
            person = world_->CreateHuman({.job = job.id,
                                          .at = Location{0, 0},
                                          .gender = gender_,
                                          .town = &town_,
                                          .isDraft = true});
        // The job is captured as a reference into the global table and not through list_, so it
        // does not depend on the list. A result other than 0 means nobody was hired, and the
        // player stays here with the job's marks unchanged.
        Await(CreateNewResident(person, &town_), [this, &job](SubForm& card) {
            if (card.GetResult() != 0) return;
            job.MarkSeen();
            job.ClearNew();
            Pop();
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "誰を仲間にしますか");
        DrawBox(g, 2, 27, 232, 80, {Rgb(0xB4, 0x7D, 0x64)});
        DrawSprite(g, Sprites(), RESCOM_SEB_CHARA_LIST_BG, 3, 28);
        DrawBox(g, 4, 29, 60, 14, {Rgb(0xFF, 0xA3, 0x7D), Rgb(0x3D, 0x19, 0x09)});
        g.PushFont(10);
        // The number is that of the next person: with 12 residents it shows 13.
        g.DrawString(Language::LT("<0>人目", residents_ + 1), 34, 36, kMiddle, AppData::ColorWhite);
        g.PopFont();
        if (AppData::CheckStartFlag(AppData::GachaStart))
            DrawButton(g, "職業を探す", 4, 45, SEARCH,
                       {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 8});
        if (const Candidates* candidates = shown()) DrawCandidates(g, *candidates->job);
        jobs_.Draw(g, 14, 109, [&](int i, int x, int y) { DrawJob(g, i, x, y); });
        DrawButton(g, "仲間にする", 69, 190, HIRE);
    }

    void DrawCandidates(Graphics& g, const JobData& job) {
        g.PushFont(8);
        DrawBox(g, 174, 28, 60, 12, {Rgb(0xA0, 0x77, 0x28), Rgb(0xF8, 0xFF, 0xD1)});
        g.DrawString("権利", 177, 30, kTopLeft, AppData::ColorBlack);
        g.DrawString(Language::LT("<0>回", job.stock()), 231, 30, kRight, AppData::ColorBlack);
        g.PopFont();
        if (job.isFound()) {
            g.SetColor(AppData::ColorBlack);
            g.DrawStringBold(job.name, 119, 28, AppData::ColorWhite, kCenter);
            // The pedestals at 95 and 143 lie evenly around 119, where the job name is centred,
            // and so do the arrows at 69 and 169.
            for (int gender : {MAN, WOMAN}) {
                bool chosen = gender == gender_;
                DrawGenderPedestal(
                    g, gender == MAN ? 95 : 143, 92, gender, chosen, [&](int x, int y) {
                        DrawHuman(
                            g, job, gender, x, y,
                            {.seb = chosen ? Pose::WALKS : Pose::WAITS, .frame = loopCounter_});
                    });
            }
            for (bool next : {false, true})  // a tap there selects the figure
                Sprites().DrawSeb(g, next ? 169 : 69, 75, RESCOM_SEB_ARROWS, loopCounter_, next);
        }
        g.PushFont(9);
        TextLayout::Draw(g, Language::LT(job.isFound() ? job.explain : "まだ発見されていません"), 5,
                         93, 226, 13, AppData::ColorBrown, 0, kMiddle);
        g.PopFont();
    }

    void DrawJob(Graphics& g, int index, int x, int y) {
        const auto& [job, workers, people] = list_[index];
        DrawSprite(g, Sprites(), RESCOM_SEB_CHARA_LIST_BOX, x, y,
                   {.frame = jobs_.chosen() == index});
        // One less than the rank is passed, so a job of rank 1 passes 0.
        DrawMiniStars(g, x + 4, y + 14, job->jobRank() - 1, loopCounter_);
        bool available = job->stock() > 0;
        // The dark layer goes over the box and stars but comes before the name or lock, which
        // therefore stay bright.
        if (!available) Lib::FillAlpha(g, Graphics::BLACK, x, y, 103, 26);
        if (job->isFound()) {
            g.PushFont(10);
            g.SetColor(AppData::ColorBlack);
            g.DrawStringBold(job->name, x + 8, y + 3, AppData::ColorWhite);
            g.PopFont();
            g.PushFont(9);
            g.DrawString(Language::LT("街に<0>人", workers), x + 95, y + 13, kRight,
                         available ? AppData::ColorSilver : AppData::ColorWhite);
            g.PopFont();
        } else {
            DrawSprite(g, Sprites(), RESCOM_SEB_LOCK, x + 51, y + 13 + Bob(loopCounter_),
                       {.anchor = kMiddle});
        }
    }

    Entity& town_;
    std::vector<Candidates> list_;
    int gender_ = MAN, residents_ = 0;
    // Two cells of 103 and a gap of 2 make the grid 208 wide. The height of 78 shows three rows of
    // 26, so six jobs at a time.
    ScreenList jobs_{*this, {.cellW = 103, .cellH = 26, .gapX = 2, .columns = 2, .height = 78}};
};

}  // namespace

SubFormRef CreateNewResidentSelect(Entity* town) {
    return std::make_shared<NewResidentSelect>(*town);
}

}  // namespace game
