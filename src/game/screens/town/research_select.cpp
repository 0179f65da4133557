/*
 * Lists research subjects and moves each one through its states: a scholar is attached, material
 * is paid in, the work is started, and waiting times can be cut short. The list holds pointers
 * into the research system, so each drawing shows the current state, and it is rebuilt when a
 * subject drops out. Row buttons carry row and action in one number, which OnButton takes apart
 * and Press carries out. A second screen picks the scholar and, if nobody is free, works out a
 * reason to tell the player.
 */
#include <algorithm>

#include "game/ai/duties.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/news.h"
#include "game/data/param.h"
#include "game/data/research.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/person_row.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/library_texts.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Returns everybody who passes CanResearch, busy or not. The counter at the top of the subject
// list needs this total, while ResearcherSelect removes the busy ones itself.
Entities FindResearchers(World& world) {
    Entities scholars;
    for (Entity& e : world.GetSubSet(ComponentType::Resident))
        if (!e.hasOwnerPlayer() && ResearchSystem::CanResearch(e)) scholars.push_back(&e);
    return scholars;
}

// Who lives in a study has no other place to work.
std::string NoDesk(const Entity& scholar) {
    return Language::LT("<0>さんの家にまだ机がありません", scholar.human().name);
}

// One line, or two of small text
void DrawNote(Graphics& g, const std::string& text, const Rect& area, int32_t color) {
    // Measured in the font set by the caller, before the small one is pushed. The same flag then
    // decides on the pop, so the font stack stays balanced.
    bool isLong = g.StringWidth(text) > area.width;
    if (isLong) g.PushFont(8);
    TextLayout::Draw(g, text, area.x, area.y, area.width, area.height, color, 1, kMiddle);
    if (isLong) g.PopFont();
}

// ---- Choosing the researcher

constexpr int kScholars = 6;  // the job group

class ResearcherSelect final : public SubForm {
  public:
    // Without a subject the screen asks in general who shall do research.
    explicit ResearcherSelect(const ResearchData* subject)
        : SubForm({.type = TYPE_RESEARCHER_SELECT}), subject_(subject) {}

    // Null until a scholar was picked, and still null if the screen was closed without a choice.
    const Entity* chosen() const { return chosen_; }

  private:
    void OnInit() override {
        scholars_ = FindResearchers(*world_);
        // Busy scholars are dropped once, at opening. Rows of the list and entries of scholars_
        // share their indices, so the two must have the same length.
        std::erase_if(scholars_, [](const Entity* e) { return !Ai::IsFree(*e, Ai::kToStudy); });
        list_.Show(int(scholars_.size()));
    }
    void OnSelect() override {
        if (auto index = list_.chosen()) {
            chosen_ = scholars_[*index];
            Pop();
        }
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "研究担当の決定", CLOSE_BUTTON);
        auto write = [&](std::string_view text, int y) {
            DrawNote(g, Language::LT(text), {11, y, 213, 22}, AppData::ColorBlack);
        };
        write(subject_ ? std::string_view(subject_->explain) : "誰に研究してもらいますか", 24);
        DrawBox(g, 11, 47, 213, 148, {AppData::Rgb(213, 151, 86), AppData::Rgb(252, 244, 200)});
        list_.Draw(g, 13, 49, [&](int i, int x, int y) { DrawScholar(g, *scholars_[i], x, y); });
        if (scholars_.empty()) DrawNobody(g);
        write("研究中は他のことはできなくなります。", 196);
    }
    void DrawScholar(Graphics& g, const Entity& scholar, int x, int y) const {
        const Entity* town = scholar.resident().town;  // it pays for the study
        DrawPersonRow(g, x, y,
                      {.person = &scholar,
                       .note = game::IsAlive(town) ? town->town().name : "",
                       .frame = loopCounter_});
        const SkillData& skill = Deref(FindSkill(scholar, SkillData::TYPE_RESEARCH));
        g.PushFont(10);
        constexpr int kRoom = 160;  // for both texts
        std::string_view job = scholar.human().job().name;
        // Job and explanation share a room of 160. With a job of 60 and an explanation of 110 the
        // sum is 170, so the name of the skill takes the place of the explanation.
        bool fits = g.StringWidth(job) + g.StringWidth(skill.explain) < kRoom;
        g.DrawString(fits ? skill.explain : skill.name, x + 202, y + 26, Graphics::ANCHOR_RIGHT,
                     AppData::ColorBrown);
        g.PopFont();
    }
    void DrawNobody(Graphics& g) const {
        // The first job of the group stands for all of them, drawn in both genders side by side at
        // x 108 and 128.
        for (JobData& job : Data::jobData)
            if (job.group == kScholars) {
                for (int gender : {0, 1})
                    DrawHuman(g, job, gender, 108 + 20 * gender, 110, {.frame = loopCounter_});
                break;
            }
        TextLayout::Draw(g, WhyNobody(Language::LT(Data::jobGroupData.Get(kScholars).name)), 15,
                         119, 205, 62, AppData::ColorBlack, 4, kMiddle);
    }
    // A scholar for a laboratory that stands empty in the same town
    const Entity* FindUnposted() const {
        for (const Entity& e : world_->GetSubSet(ComponentType::Resident)) {
            // Leaves out those who already have a desk and those who study at home, as a place in
            // a laboratory is not what they lack.
            if (e.hasOwnerPlayer() || !HasSkill(e, SkillData::TYPE_RESEARCH) ||
                ResearchSystem::CanResearch(e) || ResearchSystem::StudiesAtHome(e) ||
                !Ai::IsFree(e, Ai::kToLaboratory))
                continue;
            for (const Entity& lab : world_->GetSubSet(ComponentType::Facility))
                if (lab.hasMapChip() &&
                    lab.mapChip().GetData().category == MapChipData::CATEGORY_LAB &&
                    lab.facility().belongTown == e.resident().town &&
                    lab.facility().HasEmptyStaffSlot())
                    return &e;
        }
        return nullptr;
    }
    // Tries the answers in order: post a scholar to a free laboratory, tell what keeps one who has
    // a desk, name a missing desk or laboratory, and at last invite a new scholar. Keep this
    // order, because some of the later answers hold only after the earlier ones were ruled out.
    std::string WhyNobody(const std::string& scholars) const {
        auto post = [](const Entity& e) {
            return Language::LT("研究所をさわって<br><0>さんを担当に<br>しましょう",
                                e.human().name);
        };
        if (const Entity* unposted = FindUnposted()) return post(*unposted);
        auto& researches = world_->system<ResearchSystem>();
        // Those attached to a study are passed over, as their reason would simply be that work.
        for (const Entity* e : FindResearchers(*world_))  // they have a desk, and may be surveying
            if (const char* why = Ai::WhyNot(*e, Ai::kToStudy); why && !researches.IsAttached(*e))
                return Language::LT("<0>さん", e->human().name) + "<br>" + Language::LT(why);
        std::string first;  // why the first scholar cannot come
        for (const Entity& e : world_->GetSubSet(ComponentType::Resident)) {
            if (e.hasOwnerPlayer() || !HasSkill(e, SkillData::TYPE_RESEARCH)) continue;
            // A home without a desk ends the search at once, even if an earlier scholar has
            // already left a reason in first.
            if (!ResearchSystem::CanResearch(e) && ResearchSystem::StudiesAtHome(e))
                return NoDesk(e);
            const char* why = Ai::WhyNot(e, Ai::kToStudy);  // for instance unconscious
            // FindUnposted() found nothing, so a scholar who is free for a laboratory and has no
            // desk shows that no place is open in the town.
            if (!why && !ResearchSystem::CanResearch(e) && Ai::IsFree(e, Ai::kToLaboratory))
                return Language::LT("空いている研究所が<br>街にありません");
            // Just the first reason is kept, but the loop goes on, since a later scholar may lead
            // to one of the more exact answers above. Without a reason, or for someone attached,
            // the text says that all are studying.
            if (first.empty())
                first = Language::LT(why && !researches.IsAttached(e) ? why : "みんな研究中です");
        }
        if (!first.empty()) return first;
        std::string nobody =
            Language::LT("研究できる人が居ません<br>職業「<0>」を街に招こう", scholars);
        for (const JobData& job : Data::jobData)  // the job itself, as in the list of residents
            if (job.group == kScholars && job.recruitChancesNum() > 0)
                return nobody + "<br>" + Language::LT("戸口に<0>さんがいます", job.name);
        return nobody;
    }

    const ResearchData* subject_;
    Entities scholars_;
    const Entity* chosen_ = nullptr;
    ScreenList list_{
        *this, {.cellW = PersonRow::kWidth, .cellH = PersonRow::kHeight, .gapY = 1, .height = 144}};
};

// ---- The subjects

class ResearchSelect final : public SubForm {
  public:
    explicit ResearchSelect(int orderMode)
        : SubForm({.type = TYPE_RESEARCH_SELECT, .left = SOFT_ORDER, .window = WINDOW_FULL}),
          mode_(orderMode) {}

  private:
    // BUTTONS is the number of actions and so the step between rows. Row 2 with CANCEL gives 2 * 4
    // + 3 = 11, and 11 / 4 and 11 % 4 give both back. ADD_FIRST and ADD_SECOND must stay
    // neighbours, and a third material would collide with CANCEL.
    enum Button { MAIN, ADD_FIRST, ADD_SECOND, CANCEL, BUTTONS };  // for each row
    static constexpr int kWidth = 210, kHeight = 46;
    static constexpr int kToSee = 1000;    // ms in which the player sees what a button means now
    static constexpr int kTapsOnce = 300;  // … or in which a double tap ends

    ResearchSystem& researches() const { return world_->system<ResearchSystem>(); }

    void OnInit() override {
        // Looks for new subjects before the list is built, so that they appear at once.
        researches().CheckAndFindResearches();
        OnTab(tabs_.current());
    }
    // Used-up subjects have no row in which the player could see them, so without this loop they
    // would stay unseen.
    void OnFinish() override {
        for (Research& research : researches().researches())  // the list has none that are over
            if (!research.checkResearchCount()) research.data()->MarkSeen();
        AppData::DeleteNew({&Data::researchData});
    }
    void OnTab(int) override {
        Find();
        list_.Show(int(shown_.size()));
    }
    void OnLabel() override {  // sorts by difficulty, up or down
        hardFirst_ = !hardFirst_;
        Find();
    }
    // Subjects that can be researched now come first, unknown subjects last.
    void Find() {
        shown_.clear();
        // A subject is listed while it can still be done and is either found or has its hint
        // released. Tab 0 takes all, tab 1 takes category 0, and so on.
        for (Research& research : researches().researches())
            if (research.checkResearchCount() &&
                (research.data()->isFound() || ResearchSystem::IsFindTermTextReleased(research)) &&
                (tabs_.current() == 0 || research.data()->category == tabs_.current() - 1))
                shown_.push_back(&research);
        // Being found outweighs the state, and the state outweighs the level as long as levels
        // differ by less than 100. Found, weight 4 and level 7 give 1000 + 400 - 7 = 1393; level 3
        // gives 1397 and stands higher while easy ones come first. Equal scores keep the order of
        // the system.
        std::ranges::stable_sort(shown_, std::greater{}, [&](const Research* research) {
            constexpr int kWeights[] = {2, 4, 5, 3, 1};  // index: state
            const ResearchData& data = *research->data();
            int weight = kWeights[research->state];
            // Five more lift running subjects above 5, the highest weight in the table.
            if (mode_ == RESEARCH_ORDER_MODE_SKIP && research->state == Research::Running)
                weight += 5;
            return data.isFound() * 1000 + weight * 100 + data.level() * (hardFirst_ ? 1 : -1);
        });
        scholars_ = int(FindResearchers(*world_).size());
    }

    // The world stands still behind this screen, but research runs in real time.
    void OnUpdate() override {
        researches().Update(0);
        // A subject that cannot be done again has to leave the list. While all rows are still
        // valid, or there are none, the rebuild is skipped, so it does not run on each update.
        if (std::ranges::all_of(shown_, &Research::checkResearchCount)) return;
        researches().CheckAndFindResearches();
        OnTab(tabs_.current());
    }

    // ---- Buttons. A tap beside the small buttons counts as a tap on the large one.

    void OnSelect() override {
        if (auto row = list_.chosen()) Press(*row, MAIN);
    }
    void OnReturn() override {  // also brings the material
        auto row = list_.chosen();
        if (!row || shown_[*row]->state != Research::PreparingPoints) return OnSelect();
        const Research& research = *shown_[*row];
        const ResearchData& data = *research.data();
        auto has = [&](int cost) { return AppData::GetPoint(data.GetCostType(cost)) > 0; };
        auto lacks = [&](int cost) { return (*research.points)[cost] < data.GetCost(cost); };
        // Takes the first material by default. The second is chosen if it is still short and the
        // first is either full or out of stock while the second is in stock. With 4 of 10 and 0 of
        // 5 paid and none of the first in stock, the second gets the points.
        bool second = lacks(1) && (!lacks(0) || (!has(0) && has(1)));
        Press(*row, second ? ADD_SECOND : ADD_FIRST);
    }
    void OnButton(int button) override {
        // A touch that moves the list must not press a button. The number is split into row and
        // action the way DrawRowButton put it together.
        if (!list_.moves()) Press(button / BUTTONS, Button(button % BUTTONS));
    }
    void Press(int row, Button button) {
        // The list can have become shorter since the button was drawn.
        if (row >= int(shown_.size())) return;
        Research& research = *shown_[row];
        if (research.data()->isUnfound()) return;
        Toast::Clear();  // only the newest one is legible
        if (button == MAIN) return GoOn(research);
        if (button != CANCEL) return AddPoints(research, button - ADD_FIRST);
        Ask("担当を取り消しますか<br>※溜めたポイントはなくなります",
            [this, &research] { researches().CancelResearch(research); });
    }

    // Another town gathers the material.
    bool IsElsewhere(const Research& research) const {
        // Just the gathering of material is tied to a town; in the other states the subject can be
        // handled from anywhere.
        return research.state == Research::PreparingPoints && research.town() != town();
    }

    // One button does the next step for the state the subject is in, so its meaning changes right
    // after a successful press.
    void GoOn(Research& research) {
        switch (research.state) {
            case Research::None:
                return Await(std::make_shared<ResearcherSelect>(research.data()),
                             [this, &research](const ResearcherSelect& scholars) {
                                 // Closing the choice without a scholar changes nothing. Below,
                                 // the town is asked for after the scholar is attached, not
                                 // before.
                                 if (!scholars.chosen()) return;
                                 researches().AttachResearcher(research, *scholars.chosen());
                                 world_->system<TownSystem>().TurnTo(research.town());  // it pays
                             });
            case Research::PreparingPoints:
                if (IsElsewhere(research)) return;
                return Toast::Add(Language::LT("資源を投入して下さい"), Toast::COLOR_AQUA);
            case Research::Startable:
                // StartResearch gives no reason for a failure, so the message is derived: a
                // scholar who studies at home lacks a desk, in other cases the laboratory is
                // named.
                if (!researches().StartResearch(research)) {
                    const Entity* scholar = research.researcher();
                    bool lacksDesk =
                        game::IsAlive(scholar) && ResearchSystem::StudiesAtHome(*scholar);
                    return Toast::Add(lacksDesk ? NoDesk(*scholar)
                                                : Language::LT("研究所が動作しません"));
                }
                // Otherwise the second half of a double tap would open the offer to pay for an
                // early end.
                IgnoreTouches(kToSee);  // now the button spends diamonds
                AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
                return AppData::ReserveAutoSave();
            case Research::Running:
                return AskToShorten("<0>を<br>すぐに完了します", research,
                                    ResearchSystem::CalcCostToCompleteImmediately(research),
                                    &Research::remainingTimeSeconds,
                                    &ResearchSystem::CompleteResearch);
            case Research::Rebirth:
                return AskToShorten("<0>を<br>すぐに復活します", research,
                                    ResearchSystem::CalcCostToRebirthImmediately(research),
                                    &Research::rebirthTimeSeconds,
                                    &ResearchSystem::RebirthComplate);
        }
    }
    // Serves running subjects and those waiting for rebirth alike; the member pointers say which
    // time is left and which call ends it. The dialog can ask for the time again through the first
    // function, while the cost is fixed when it opens. Both functions refer to the research, which
    // has to outlive the dialog.
    void AskToShorten(std::string_view text, Research& research, int cost,
                      int64_t (Research::*remaining)() const,
                      void (ResearchSystem::*end)(Research&)) {
        Push(MakeTimeShorteningDialog(
            Language::LT(text, Language::LT(research.data()->name)), cost,
            [&research, remaining] { return (research.*remaining)(); },
            [&research, &system = researches(), end] {
                (system.*end)(research);
                AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
                AppData::ReserveAutoSave();
            }));
    }

    void AddPoints(Research& research, int row) {
        // A touch can arrive after the state has changed or for a material the subject does not
        // have; both are ignored.
        int type = research.data()->GetCostType(row);
        if (research.state != Research::PreparingPoints || type == -1) return;
        if (IsElsewhere(research)) return AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
        if (ResearchSystem::AddPoints(research, row)) {
            AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
            // Swallows the rest of a double tap once the last point is paid, or it would start the
            // research.
            if (research.ArePointsFull()) IgnoreTouches(kTapsOnce);  // now the place means "begin"
        } else {
            Toast::Add(
                Language::LT("<0>が不足しています", fmt::format("<pic={}>", Param::PicKeys[type])),
                Toast::COLOR_AQUA);
        }
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        tabs_.DrawBetweenArrows(g, "研究");
        auto busy = std::ranges::count_if(shown_, [](const Research* research) {
            return research->researcherId != Research::NON_RESEARCHER_ID;
        });
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(Language::LT("担当者: <0>/<1>", busy, scholars_), 220, 58,
                         AppData::ColorBrown, Graphics::ANCHOR_RIGHT);
        if (shown_.empty())
            DrawAssistFukidashi(g, "まだ発見されていません…", 40, 120, 164, 24, loopCounter_);
        list_.Draw(g, 12, 79, [&](int i, int x, int y) { DrawRow(g, i, x, y); });
    }

    void DrawRow(Graphics& g, int i, int x, int y) const {
        const Research& research = *shown_[i];
        ResearchData& data = *research.data();
        bool running = research.state == Research::Running;
        DrawSprite(g, Sprites(), RESCOM_SEB_RESEARCH_ROW, x, y, {.frame = running});
        DrawResearchIcon(g, x + 24, y + 23, data, kMiddle);
        g.PushFont(10);
        if (data.isFound())
            DrawFound(g, i, x, y);
        else
            DrawHint(g, data, x, y);
        g.PopFont();
        // Drawn last to darken the whole row, text included. Unfound subjects do not react to
        // presses; those waiting for rebirth still do and offer a shorter wait.
        if (data.isUnfound() || research.state == Research::Rebirth || IsElsewhere(research))
            Lib::FillAlpha(g, Lib::BLACK, x, y, kWidth, kHeight);
    }
    static void DrawHint(Graphics& g, const ResearchData& data, int x, int y) {
        g.DrawString("発見条件", x + 125, y + 8, Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        DrawNote(g, data.findTermText, {x + 48, y + 17, 160, 28}, AppData::ColorBrown);
    }

    void DrawFound(Graphics& g, int i, int x, int y) const {
        const Research& research = *shown_[i];
        ResearchData& data = *research.data();
        bool prepared =
            research.state == Research::PreparingPoints || research.state == Research::Startable;
        // The figure comes first so that name and time lie on top of it.
        if (research.state == Research::Running) DrawAtWork(g, research, x, y);
        g.DrawString(data.name, x + 50, y + 3, kTopLeft, AppData::ColorBrown);
        g.DrawString(research.state == Research::Running
                         ? Lib::MilliSecondsToString(research.remainingTimeMs())
                         : Language::LT("Lv.<0>", data.level()),
                     x + 205, y + 3, Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
        if (prepared)
            data.MarkSeen();  // a flag stands in the place of the mark
        else
            DrawNewMark(g, x + 2, y + 2, data, loopCounter_);
        // Counts how often the subject can still be done: a maximum of 3 with 1 done shows x2.
        // Subjects without a limit have no number, and while material is gathered the cancel
        // button takes this place.
        if (!data.infiniteResearch() && !prepared)
            DrawNumImage(g, fmt::format("x{}", data.researchMax - research.researchCount),
                         RESCOM_SEB_NUM_M_02, x + 46, y + 2, {.anchor = Graphics::ANCHOR_RIGHT});
        if (research.state == Research::Rebirth) {
            g.DrawString("研究 復活まで", x + 101, y + 18, Graphics::ANCHOR_CENTER,
                         AppData::ColorBrown);
            g.DrawString(Lib::MilliSecondsToString(research.rebirthTimeMs()), x + 101, y + 32,
                         Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        }
        // Materials show their progress while a subject is prepared and plain costs before a
        // scholar is chosen; in the other states nothing is drawn here.
        for (int row = 0; row < data.costTypeNum(); row++) {
            if (prepared)
                DrawPoints(g, i, row, x + 49, y + 17 + 14 * row);
            else if (research.state == Research::None)
                DrawPointCost(g, x + 49, y + 17 + 14 * row, data.GetCostType(row),
                              data.GetCost(row));
        }
        if (prepared) DrawPreparer(g, i, x, y);
        DrawMainButton(g, i, x + 158, y + 16);
    }
    void DrawAtWork(Graphics& g, const Research& research, int x, int y) const {
        const Entity* scholar = research.researcher();
        if (!game::IsAlive(scholar)) return;
        // The figure is placed at y + 46, just below the end of the clip at y + 45, so it stays
        // within its row.
        g.ClipRect(x + 48, y + 1, 161, 44, true);
        DrawHuman(g, *scholar, x + 135, y + 46, {.frame = loopCounter_});
        g.PopClip();
        g.DrawString(scholar->human().name, x + 50, y + 30, kTopLeft, AppData::ColorBrown);
    }
    void DrawPreparer(Graphics& g, int i, int x, int y) const {
        const Research& research = *shown_[i];
        if (const Entity* scholar = research.researcher(); game::IsAlive(scholar)) {
            g.ClipRect(x + 1, y + 1, 46, 44, true);
            DrawHuman(g, *scholar, x + 36, y + 50, {.dir = 2, .frame = loopCounter_});
            g.PopClip();
        }
        // Town ids are taken to start at 1, the icons at 0.
        if (const Entity* home = research.town())
            DrawTownIcon(g, home->town().id - 1, x + 2, y + 2);
        DrawRowButton(g, RESCOM_SEB_CHECK_CROSS_MINI, 1, x + 35, y + 2, i, CANCEL);
    }
    // How much of one material is already paid, and the button to add more
    void DrawPoints(Graphics& g, int i, int row, int x, int y) const {
        const Research& research = *shown_[i];
        const ResearchData& data = *research.data();
        int points = (*research.points)[row], cost = data.GetCost(row);
        DrawSprite(g, Sprites(), RESCOM_SEB_POINTS, x, y, {.frame = data.GetCostType(row)});
        DrawGauge(g, x + 16, y + 9, 76, 4, GetRatio(points, cost), AppData::Rgb(248, 210, 86),
                  AppData::Rgb(224, 156, 56));
        // A material that is fully paid returns here and gets no button.
        if (points >= cost)
            return DrawSprite(g, Sprites(), RESCOM_SEB_POINTS_FULL, x + 54, y + 4,
                              {.anchor = kMiddle});
        DrawNumImage(g, fmt::format("{}/{}", points, cost), RESCOM_SEB_NUM_S_01, x + 90, y,
                     {.anchor = Graphics::ANCHOR_RIGHT});
        // The reach of 94 to the left makes the whole line of the material, gauge included, press
        // the button.
        DrawRowButton(g, RESCOM_SEB_PLUS, 0, x + 94, y, i, ADD_FIRST + row, 94);
    }
    static void DrawRowButton(Graphics& g, int seb, int frame, int x, int y, int i, int button,
                              int reachLeft = 6) {
        int reach = seb == RESCOM_SEB_PLUS ? 0 : 2;  // two of these lie below each other
        DrawTouchButton(g, Sprites(), seb, x, y,
                        {.kind = ID_BUTTON,
                         .value = VALUE_BUTTON | (i * BUTTONS + button),
                         .sprite = {.frame = frame},
                         .touch = TouchOption::Create(TouchOption::FLAG_THROUGH |
                                                      TouchOption::FLAG_TOP_PRIORITY)
                                      .Margin(reachLeft, 6, reach, reach)});
    }
    void DrawMainButton(Graphics& g, int i, int x, int y) const {
        const Research& research = *shown_[i];
        DrawRowButton(g, RESCOM_SEB_RESEARCH_BUTTON, research.state == Research::PreparingPoints, x,
                      y, i, MAIN);
        if (research.state == Research::Running || research.state == Research::Rebirth)
            return DrawSprite(g, Sprites(), RESCOM_SEB_SKIP, x + 25, y + 14, {.anchor = kMiddle});
        g.PushFont(8);
        auto write = [&](std::string_view text, int dy) {
            g.DrawString(text, x + 25, y + dy, kMiddle, AppData::ColorBrown);
        };
        if (research.state == Research::Startable) {
            write("開始", 8);
            // Minutes are not split into hours: 150000 ms gives 2:30, and 3700 s would give 61:40.
            int seconds = int(research.durationMs() / 1000);
            write(fmt::format("{}:{:02}", seconds / 60, seconds % 60), 20);
        } else {
            write(research.state == Research::None ? "担当選択" : "開始", 14);
        }
        g.PopFont();
    }

    int mode_;
    bool hardFirst_ = false;
    // Points into the list of the research system and is refilled by Find() after each search for
    // new subjects.
    std::vector<Research*> shown_;
    int scholars_ = 0;
    TownHeader header_{*this, {.byKeys = true}};
    TabBar tabs_{*this, {{"全て"}, {"施設"}, {"装備"}, {"アイテム"}}};
    ScreenList list_{*this, {.cellW = kWidth, .cellH = kHeight, .gapY = 2}};
};

}  // namespace

SubFormRef CreateResearchSelect(int orderMode) {
    return std::make_shared<ResearchSelect>(orderMode);
}
SubFormRef CreateResearcherSelect() { return std::make_shared<ResearcherSelect>(nullptr); }

}  // namespace game
