// Screens for a new resident: first the player sees and names the person, then the town says
// welcome.
#include <algorithm>

#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/event_message_data.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/people/name_panels.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Presents a candidate for renaming and hiring. The candidate and the town are held by reference,
// so both must outlive the screen. Hiring puts a clone into the town and closes with result 0,
// which the selection screen takes as the sign that it can close too.
class NewResident final : public SubForm {
  public:
    NewResident(Entity& candidate, Entity& town)
        : SubForm({.type = TYPE_NEW_RESIDENT}), candidate_(candidate), town_(town) {}

  private:
    enum Button { RENAME, HIRE };
    static constexpr int kFirstLook = 10;  // updates
    JobData& job() const { return candidate_.human().job(); }

    void OnInit() override {
        colleagues_ = 0;
        // The comparison adds 1 for each resident with the same job. The count is taken once here
        // and not refreshed while the screen is open.
        for (const Entity& e : OstrelSystem::GetResidents(*world_, false))
            colleagues_ += e.human().jobId == job().id;
        // This passes 500, or 50 for each of the 10 first updates. It covers touches only, so
        // OnReturn has its own check for the same span.
        IgnoreTouches(50 * kFirstLook);  // the last screen had a button where one hires now
    }
    void OnReturn() override {
        // A return at counter 10 is still ignored, and one at 11 hires. Without this, the key
        // press that opened the screen could also hire at once.
        if (loopCounter_ > kFirstLook) Hire();
    }
    void OnButton(int button) override {
        if (button == RENAME)
            ShowResidentNameInputPanel(candidate_);
        else
            Hire();
    }
    // Both the button and the return key end up here. The stock is checked before anything
    // changes, so a refusal creates no resident, spends no right and leaves the screen open.
    void Hire() {
        if (job().stock() < 1) {
            AppData::ExecEvent(EVENT_NO_RIGHT);
            return;
        }
        // The clone joins the town, and the candidate stays with its owner. The selection screen
        // relies on this, because it discards its drafts when it finishes.
        Entity& resident = candidate_.Clone(*world_, false);
        job().SubRecruitChance(1);
        TownSystem::AttachResident(*world_, town_, resident);
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        // The resident is attached to the town before the welcome screen is made, since that
        // screen reads the resident's town for its texts.
        Push(CreateEventNewResident(&resident, EVENT_NEW_RESIDENT_MODE_NORMAL));
        Close(0);
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "新しい仲間");
        DrawResidentLine(g, candidate_, &town_);
        DrawBox(g, 11, 47, 213, 142, {Rgb(0xD5, 0x97, 0x56)});
        DrawResidentBox(g, candidate_, 12, 48, {.frame = loopCounter_});
        DrawResidentStatusBox(g, candidate_, 76, 48, PARAM_VALUE | PARAM_MAX_VALUE | PARAM_LEVEL);
        DrawResidentParamBox(g, candidate_, 12, 96, PARAM_VALUE | PARAM_LEVEL);
        DrawResidentExplainBox(g, candidate_, 12, 157);
        DrawButton(g, "名前を変える", 17, 190, RENAME);
        DrawButton(g, fmt::format("<po=rm><bo=fefefe>{}</bo>", Language::LT("採用!")), 121, 190,
                   HIRE);
        // The box reaches from x 124 to 164. The number is anchored at its right end, at 163, so
        // more digits grow to the left, toward the label.
        DrawBox(g, 124, 194, 40, 15, {Rgb(0xCF, 0x63, 0x1B)});
        g.PushFont(8);
        g.DrawString("所有", 125, 202, Graphics::ANCHOR_MIDDLE, AppData::ColorWhite);
        g.PopFont();
        DrawNumImage(g, colleagues_, RESCOM_SEB_NUM_M_02, 163, 197,
                     {.anchor = Graphics::ANCHOR_RIGHT});
    }

    Entity &candidate_, &town_;
    int colleagues_ = 0;  // with this job, in the whole realm
};

// The new resident on the quay, among confetti.
class EventNewResident final : public SubForm {
  public:
    // The resident is kept by reference and used until the closing tap, so it must stay alive that
    // long. The mode is one of ArrivalMode and affects only the title.
    EventNewResident(Entity& resident, int mode)
        : SubForm({.type = TYPE_EVENT_NEW_RESIDENT, .right = SOFT_NONE, .window = WINDOW_NONE}),
          resident_(resident),
          mode_(mode) {}

  private:
    void OnInit() override {
        constexpr int kPieces = 128;
        const Entity* town = resident_.resident().town;
        const HumanComponent& human = resident_.human();
        // The town pointer is tested before it is followed. Without a living town the name stays
        // empty.
        std::string townName = game::IsAlive(town) ? town->town().name : "";
        const EventMessageData& message =
            Data::eventMessageData.Get(EventMessageData::ID_NEW_RESIDENT);
        // A resident who belongs to another player gets the fixed text for a visiting friend,
        // whatever the mode is. For others, the relocation mode has its own title and any other
        // mode takes the one from the event data.
        if (resident_.hasOwnerPlayer()) {
            title_ = Language::LT("フレンドがしばらく<br>滞在してくれるようです!");
            text_ = Language::LT("<0>さん<br><1>", human.name, human.job().name);
        } else {
            title_ = Language::LT(mode_ == EVENT_NEW_RESIDENT_MODE_RELOCATION
                                      ? "<0>に<br>引越ししてきました"
                                      : message.title,
                                  List<std::string>{townName});
            // The message text is filled with three values in this order: the number of workers
            // with this job, the translated job name and the person's name.
            text_ = Language::LT(message.text, TownSystem::CountWorkers(*world_, town, human.job()),
                                 Language::LT(human.job().name), human.name);
        }
        paper_.Start(kPieces);
        jingle_ = AppData::RESSOUND_SND_JINGLE_HAPPY;
    }
    void OnUpdate() override { paper_.Update(false); }
    void OnSelect() override {
        // The balloon and the automatic save are left to the closing tap, so neither happens while
        // the welcome is still on display.
        resident_.world().CreateFukidashi(resident_, 0, BalloonFlags::Debut, 40);
        AppData::ReserveAutoSave();
        Pop();
    }

    void OnDraw(Graphics& g) override {
        constexpr int kQuay = 16, kHarbour = 17, kCheer = 160;
        ResourceManager& pictures = Sprites(AppData::RSRES_EVENT);
        int width = GetGameWidth(), height = GetGameHeight();
        // The scene is drawn from the origin set here. It is restored before the tap hint, so the
        // hint follows the form's own position. The push and the pop must stay paired.
        g.PushOrigin(0, 0, false);
        g.FillRect(0, 0, width, height, Rgb(0x77, 0x98, 0xB2));
        // The order matters: the harbour is painted first, and the quay then covers its lower
        // part.
        for (int picture : {kHarbour, kQuay})
            DrawSprite(g, pictures, picture, width / 2, height,
                       {.anchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM});
        // The length is a divisor below, so it is kept at 1 or more.
        int length = std::max(Sprites(AppData::RSRES_CHARA).seb[kCheer]->GetMaxFrame(), 1);
        // The figure turns after each full cheer. With a length of 8, counters 0 to 7 give
        // direction 1, 8 to 15 give 2, and 16 gives 1 again.
        DrawHuman(g, resident_, width / 2, height - 75,
                  {.seb = Pose::CHEERS,
                   .dir = 1 + loopCounter_ / length % 2,
                   .frame = loopCounter_,
                   .scale = 300});
        paper_.Draw(g);
        DrawText(g, title_, (width - 196) / 2, 9);
        DrawText(g, text_, (width - 196) / 2, height - 60);
        g.PopOrigin();
        DrawTapToGoOn(g, loopCounter_);
    }
    // The text column is 192 wide and starts 2 to the right of the box edge, which leaves a margin
    // of 2 on both sides of the 196. The callers centre the box with the same 196, so these
    // numbers must change together.
    static void DrawText(Graphics& g, const std::string& text, int x, int y) {
        DrawBox(g, x, y, 196, 50, {Rgb(0xFF, 0xCA, 0xAD), Rgb(0x4C, 0x36, 0x21)});
        TextLayout::Draw(g, text, x + 2, y, 192, 50, AppData::ColorWhite, 6, kMiddle);
    }

    Entity& resident_;
    const int mode_;
    std::string title_, text_;
    PaperStorm paper_;
};

}  // namespace

// Both pointers are followed at once and kept as references, so neither may be null.
SubFormRef CreateNewResident(Entity* human, Entity* town) {
    return std::make_shared<NewResident>(*human, *town);
}
SubFormRef CreateEventNewResident(Entity* resident, int mode) {
    return std::make_shared<EventNewResident>(*resident, mode);
}

}  // namespace game
