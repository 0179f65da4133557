/*
 * Shows the found trophies in two columns and lets the player take their prizes. Opening the
 * screen has TrophySystem check the trophies, then collects pointers to those already found and
 * sorts them once. That sorted vector is what the list widget indexes, both for drawing a cell and
 * for the trophy the player picks. Prizes themselves are handed out by TrophySystem; the screen
 * reads the trophy data anew at each draw, so a cell changes its look once its prize is taken.
 */
#include <algorithm>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/trophy_data.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/progress/trophy_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/town_header.h"
#include "game/view/icons.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The list of trophies, the progress of each, and the prizes that wait.
class Trophy final : public SubForm {
  public:
    Trophy() : SubForm({.type = TYPE_TROPHY, .left = SOFT_ZENBU, .window = WINDOW_FULL}) {}

  private:
    TrophySystem& trophies() const { return world_->system<TrophySystem>(); }

    void OnInit() override {
        AppData::SetStartFlag(AppData::TropyStart, true);
        // Runs before the filter and the sort below, so both read the trophies as this call leaves
        // them.
        trophies().CheckTrophyState(false);
        for (TrophyData& trophy : Data::trophyData)
            if (!trophy.isUnfound()) found_.push_back(&trophy);
        // False sorts before true. A waiting prize gives (false, …) and comes first, an unfinished
        // trophy gives (true, false) and follows, a finished one with nothing to receive gives
        // (true, true) and ends the list. Equal keys keep the order of the data.
        std::ranges::stable_sort(found_, {}, [](const TrophyData* trophy) {
            return std::pair(!trophy->canReceiveReward(), trophy->isCompleted());
        });
        list_.Show(int(found_.size()));
    }

    void OnSelect() override {
        // The index is a place in found_, so found_ must keep its order while the list is shown.
        // For this reason a trophy stays where it is after its prize was taken.
        if (auto index = list_.chosen()) trophies().ReceiveReward(*found_[*index], true);
    }
    void OnLabel() override {
        if (!trophies().ReceiveAllRewards()) AppData::ExecEvent(EVENT_NO_TROPHY_REWARD);
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "トロフィ");
        header_.Draw(g);
        list_.Draw(g, 4, 78, [&](int i, int x, int y) { DrawTrophy(g, *found_[i], x, y); });
    }

    void DrawTrophy(Graphics& g, const TrophyData& trophy, int x, int y) const {
        constexpr int kFoot = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
        // Received is tested first, since it must win over completed: 2 is received, 1 is
        // completed with the prize still open, 0 is unfinished.
        int frame = trophy.isRewardReceived() ? 2 : trophy.isCompleted() ? 1 : 0, middle = x + 55;
        DrawSprite(g, Sprites(), RESCOM_SEB_TROPHY_CELL, x, y, {.frame = frame});
        g.PushFont(8);
        if (trophy.isCompleted()) {
            DrawTrophyIcon(g, middle, y + 22, trophy, kFoot);
            DrawGlint(g, trophy, x, y);
        } else {
            DrawIcon(g, middle, y + 23, {AppData::RSRES_COM, RESCOM_IMG_ICON_TROPHY, 25, 25, 0, 0},
                     kFoot);
            g.DrawString(Language::LT("現在:") + " " + trophy.dispProgress(), x + 108, y + 2,
                         Graphics::ANCHOR_RIGHT, AppData::ColorLightGray);
        }
        g.SetColor(AppData::ColorWhite);
        g.DrawText(Language::LT(trophy.name), x + 2, y + 25, 106, Graphics::ANCHOR_CENTER);
        g.PopFont();
    }

    // A light moves over the trophy from time to time.
    void DrawGlint(Graphics& g, const TrophyData& trophy, int x, int y) const {
        constexpr int kSweep = 40;
        // The light runs for 40 frames and then rests for 40: counters 0 to 39 draw it, 40 to 79
        // return here.
        if (loopCounter_ / kSweep % 2) return;
        int at = Graph::Easing(-3, 25, kSweep, loopCounter_ % kSweep, 80);
        // Only a strip 3 pixels wide is open. The same icon is drawn again in additive mode, so
        // just the part under the strip gets brighter.
        g.ClipRect(x + 43 + at, y - 4, 3, 25, true);
        g.PushRenderMode(Graphics::OP_ADD, 255, 255);
        DrawTrophyIcon(g, x + 55, y + 22, trophy,
                       Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
        g.PopRenderMode();
        g.PopClip();
    }

    std::vector<TrophyData*> found_;
    TownHeader header_{*this, {.byKeys = true}};
    ScreenList list_{
        *this, {.cellW = 110, .cellH = 40, .gapX = 2, .gapY = 1, .columns = 2, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateTrophy() { return std::make_shared<Trophy>(); }

}  // namespace game
