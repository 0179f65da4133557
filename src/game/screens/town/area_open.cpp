/*
 * Celebrates a newly opened area with a banner, a line of text and a row of residents. OnInit
 * gathers the people once, OnDraw fades the scene in and lines them up around the middle, and a
 * select reserves an autosave and closes the form. The residents are kept as pointers from frame
 * to frame, so each is tested for life before it is drawn.
 */
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// An area of the island has joined the realm. Some people from there come to the screen.
class AreaOpen final : public SubForm {
  public:
    AreaOpen() : SubForm({.type = TYPE_AREA_OPEN, .right = SOFT_NONE, .window = WINDOW_NONE}) {}

  private:
    void OnInit() override {
        // The first nine in the order of the subset are taken; the loop passes over the rest.
        constexpr size_t kMost = 9;
        for (Entity& e :
             world_->GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human)))
            if (people_.size() < kMost) people_.push_back(&e);
        jingle_ = AppData::RESSOUND_SND_JINGLE_HAPPY;
    }
    void OnSelect() override {
        AppData::ReserveAutoSave();
        Pop();
    }
    void OnDraw(Graphics& g) override {
        // kPennants is the distance between two banners. In a view 500 wide the middle is 250, so
        // the first x is 250 % 240 - 240 = -230, followed by 10, 250, 490 and 730. One banner thus
        // hangs exactly in the middle.
        constexpr int BANNER = 12, GROUND = 15, kStep = 26, kPennants = 240;
        const GameView& view = GameView::GetInstance();
        int middle = view.GetGameWidth() / 2, height = view.GetGameHeight();
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        g.PushOrigin(0, 0, false);
        // The two weights add up to 255, so the scene gains what the background loses.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        ResourceManager& pictures = Sprites(AppData::RSRES_EVENT);
        DrawSprite(g, pictures, GROUND, middle, height,
                   {.anchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM});
        // Repeated to fill the width of the window
        for (int x = middle % kPennants - kPennants; x < 2 * middle + kPennants; x += kPennants)
            DrawSprite(g, pictures, BANNER, x, 27, {.anchor = Graphics::ANCHOR_CENTER});
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("エリアをひとつ解放した!", middle, 86, AppData::ColorBlack,
                         Graphics::ANCHOR_CENTER);
        // Centres the row: 9 people start 26 * 8 / 2 = 104 to the left of the middle, and a single
        // one stands on it.
        int x = middle - kStep * (int(people_.size()) - 1) / 2;
        for (const Entity* resident : people_) {
            if (game::IsAlive(resident))
                DrawHuman(g, *resident, x, height - 48,
                          {.seb = Pose::REJOICES, .frame = loopCounter_});
            // Moves on also past a resident who has gone, so the others keep their places.
            x += kStep;
        }
        // Ends the fade first, so that the hint below is not blended with the scene.
        g.PopRenderMode();
        DrawTapToGoOn(g, loopCounter_);
        g.PopOrigin();
    }

    Entities people_;
};

}  // namespace

SubFormRef CreateAreaOpen() { return std::make_shared<AreaOpen>(); }

}  // namespace game
