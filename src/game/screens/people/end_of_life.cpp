/*
 * Leads through a resident's death as a fixed row of steps: a farewell in which the figure falls,
 * then a notice, then the decision. OnUpdate moves the fading steps on by itself, and OnSelect the
 * ones that wait for a tap. Both go through Next, which restarts the frame count and triggers what
 * belongs to the new step. At the end Decide either opens the revival with the owner of a usable
 * chapel or removes the resident and reserves a save.
 */
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/status.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/town/land_system.h"
#include "game/view/figures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/matrix.h"
#include "language/language.h"

namespace game {
namespace {

// The owner of a chapel can bring people back. One job group also needs its altar in a usable
// state.
bool CanRevive(const Entity* chapel) {
    constexpr int kKeepers = 11;
    const LandComponent& land = chapel->land();
    // Has to come first, because the next line uses the owner.
    if (land.isNonOwner()) return false;
    if (land.owner()->human().job().group != kKeepers) return true;
    Entity* altar = LandSystem::SearchMapChip(chapel, MapChipData::TYPE_FURNITURE,
                                              MapChipData::CATEGORY_STUDIO);
    // The altar can be absent or have no facility, so both are tested before its state is read.
    return altar && altar->hasFacility() && !altar->facility().isUseCountLocked();
}

// A resident has no lives left.
class EndOfLife final : public SubForm {
  public:
    explicit EndOfLife(Entity& who)
        : SubForm({.type = TYPE_END_OF_LIFE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          who_(who) {}

  private:
    // The order matters: Next adds one, and the drawing compares steps with < and >=. END has to
    // stay last.
    enum Step { APPEARS, STANDS, FALLS, FADES, NOTICE_APPEARS, NOTICE, NOTICE_FADES, END };
    static constexpr int kFade = 20, kWidth = 240, kHeight = 64;

    bool Waits() const { return step_ == STANDS || step_ == FALLS || step_ == NOTICE; }
    void Next() {
        step_ = Step(step_ + 1);
        frame_ = 0;
        if (step_ == FALLS) AppData::PlayJingle(AppData::RESSOUND_SND_JINGLE_SAD);
        if (step_ == END) Decide();
    }
    void OnSelect() override {
        // The standing figure can be tapped away at once. The fall and the notice accept a tap
        // only from frame 20, when the figure lies flat or the text has been readable for a
        // moment.
        if (step_ == STANDS || (Waits() && frame_ >= kFade)) Next();
    }
    void OnUpdate() override {
        if (++frame_ > kFade && !Waits()) Next();
    }

    // Searched anew for both the notice and the decision, so a chapel counts as it is at that
    // moment.
    Entities Chapels() const {
        const Entity* town = who_.hasResident() ? who_.resident().town : nullptr;
        Entities chapels =
            world_->system<LandSystem>().SearchLands(town, {HouseData::CATEGORY_CHURCH});
        std::erase_if(chapels, [](const Entity* chapel) { return !CanRevive(chapel); });
        return chapels;
    }
    void Decide() {
        // The form closes before the revival is pushed, so the revival does not lie on top of it.
        Pop();
        if (!game::IsAlive(&who_)) return;
        // CanRevive has removed chapels without an owner, so any pick has one to hand over.
        if (Entities chapels = Chapels(); !chapels.empty())
            return void(Push(CreateRevival(&who_, Random::Pick(chapels)->land().owner())));
        AISystem::RemoveResident(who_, {});
        AppData::ReserveAutoSave();
    }

    // The opacity of a scene that begins and ends with these steps.
    int Strength(Step begin, Step end) const {
        return step_ == begin ? Graph::Easing(0, 255, kFade, frame_, 80)
               : step_ == end ? Graph::Easing(255, 0, kFade, frame_, 80)
                              : 255;
    }
    void OnDraw(Graphics& g) override {
        if (step_ == END || !game::IsAlive(&who_)) return;
        SetOffsetPosCenter(g, kWidth, kHeight);
        auto fade = [&](int strength) {
            g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        };
        // The belt stays lit from the first step to the last, while the texts on it fade out and
        // in between the two scenes.
        fade(Strength(APPEARS, NOTICE_FADES));
        DrawSprite(g, Sprites(), RESCOM_SEB_BELT, 0, 0);
        g.PopRenderMode();
        bool notice = step_ >= NOTICE_APPEARS;
        fade(notice ? Strength(NOTICE_APPEARS, NOTICE_FADES) : Strength(APPEARS, FADES));
        g.PushFont(10);
        if (notice)
            DrawNotice(g);
        else
            DrawFarewell(g);
        g.PopFont();
        g.PopRenderMode();
        if (Waits()) DrawTapToGoOn(g, loopCounter_);
    }
    void DrawNotice(Graphics& g) {
        // The house is mentioned only if nobody can revive its owner. The first line then moves up
        // from 32 to 24 to make room for the second at 40.
        bool losesHouse = LandSystem::IsHouseowner(&who_) && Chapels().empty();
        int y = kHeight / 2 - (losesHouse ? 8 : 0);
        g.DrawString("寿命が尽きました…", kWidth / 2, y, kMiddle, AppData::ColorWhite);
        if (losesHouse)
            g.DrawString("※家もなくなります", kWidth / 2, y + 16, kMiddle, AppData::ColorWhite);
    }
    void DrawFarewell(Graphics& g) {
        constexpr int x = 120, y = 38;
        if (step_ < FALLS) {
            DrawHuman(g, who_, x, y, {.frame = loopCounter_});
        } else {
            // The fall starts at frame 10 and takes 10 frames, so it ends at kFade, when a tap is
            // first accepted.
            float angle = step_ == FALLS ? float(Graph::Easing(0, -90, 10, frame_ - 10, -80)) : -90;
            g.PushMatrix(Matrix::Rotate(angle, 0, 0));
            // The pivot is 8 above the figure's position, and the figure is drawn 8 below the
            // pivot. Unrotated, it would stand exactly where it stood before the fall.
            g.BeginLocalCoordination(x, y - 8);
            DrawHuman(g, who_, 0, 8);
            g.EndLocalCoordination();
            g.PopMatrix();
        }
        if (step_ == FALLS) DrawFukidashiMini(g, "うっ…", x, 15 + Bob(loopCounter_));
        const Entity* town = who_.hasResident() ? who_.resident().town : nullptr;
        g.DrawString(Language::LT("<0>の<1>さん", town ? town->town().name : "", who_.human().name),
                     x, 50, kMiddle, AppData::ColorWhite);
    }

    // Not owned. The resident can be gone while the form is open, so Decide and OnDraw ask IsAlive
    // first.
    Entity& who_;
    Step step_ = APPEARS;
};

}  // namespace

SubFormRef CreateEndOfLife(Entity* entity) { return std::make_shared<EndOfLife>(Deref(entity)); }

}  // namespace game
