/*
 * Tests the conditions of trophies, pays out their prizes and animates the banner for new wins.
 * Once the start flag is set, Execute first checks the conditions and then moves the banner on by
 * one frame. Announced wins queue up in won_, and step_ and frame_ say how far the banner of the
 * first one has come. Draw only reads this state, so the banner's speed follows the updates and
 * not the drawing. Paying out goes by the trophy's state and leaves the queue alone.
 */
#include "game/progress/trophy_system.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/trophy_data.h"
#include "game/economy/my_coin.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/progress/my_billing.h"
#include "game/progress/terms.h"
#include "game/screens/menus/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

void TrophySystem::Execute() {
    if (!AppData::CheckStartFlag(AppData::TropyStart)) return;
    CheckTrophyState(true);
    UpdateTrophyGet();
}

void TrophySystem::CheckTrophyState(bool announce) {
    AppData::TermPass pass(!announce);
    for (TrophyData& trophy : Data::trophyData)
        if (trophy.isUnfound() && AppData::CheckTerm(trophy.findScript, true)) trophy.Find(true);
    // Rebuilt from zero in each call, so ReceiveReward need not lower it; a prize taken in between
    // drops out at the next check.
    receivableCount_ = 0;
    for (TrophyData& trophy : Data::trophyData) {
        receivableCount_ += trophy.canReceiveReward();
        if (trophy.isUnfound() || trophy.isCompleted()) continue;
        AppData::TermProgress progress;
        if (AppData::CheckTermProgress(trophy.termScript, progress, false)) {
            trophy.ChangeState(TrophyData::STATE_COMPLETED);
            // The queue keeps pointers into Data::trophyData, so those elements must not move
            // while a banner waits.
            if (announce) won_.push_back(&trophy);
        }
        trophy.SetDispProgress(progress.value);
    }
}

int TrophySystem::CountCompletedTrophies() {
    int count = 0;
    for (const TrophyData& trophy : Data::trophyData) count += trophy.isCompleted();
    return count;
}

// ---- Prizes

bool TrophySystem::ReceiveReward(TrophyData& trophy, bool message) {
    if (!trophy.canReceiveReward()) return false;
    // -1 stands for no item. The item and the coins are independent, so one trophy can give both.
    if (trophy.rewardId != -1)
        MyBilling::GetInstance().StoreAndTell(world().system<TownSystem>().currentTown(),
                                              Data::itemData.Get(trophy.rewardId), 1);
    if (trophy.rewardType == TrophyData::REWARD_TYPE_COIN)
        MyCoin::GetInstance().AddCoin(trophy.num, MyCoin::LOGTYPE_GAME);
    // This change of state comes with the payout, so that the check at the top refuses a second
    // one.
    trophy.ChangeState(TrophyData::STATE_REWARD_RECEIVED);
    if (message) AppData::Push(CreateTrophyBonus({&trophy}));
    return true;
}

bool TrophySystem::ReceiveAllRewards() {
    std::vector<TrophyData*> received;
    for (TrophyData& trophy : Data::trophyData)
        if (ReceiveReward(trophy, false)) received.push_back(&trophy);
    if (received.empty()) return false;
    AppData::Push(CreateTrophyBonus(std::move(received)));
    return true;
}

// ---- The banner

// The banner is hidden while the player takes a photograph or places something. It would stand
// still all that time.
bool TrophySystem::Shows() const {
    const auto& town = AppData::Get().frmGame_;
    return !won_.empty() && !(town && (town->IsCaptureState() || town->IsCursorState()));
}

void TrophySystem::UpdateTrophyGet() {
    // Shows() is tested first, so a hidden banner does not count frames and later goes on where it
    // stopped. A full run takes 30 + 80 + 30 = 140 updates.
    if (!Shows() || ++frame_ < kLength[step_]) return;
    frame_ = 0;
    // Compares the old step. After SLIDE_OUT the value is briefly 3, past the end of kLength, and
    // must be reset before anything uses it as an index.
    if (step_++ < SLIDE_OUT) return;
    step_ = SLIDE_IN;
    won_.erase(won_.begin());
}

void TrophySystem::Draw(Graphics& g) {
    if (!Shows()) return;
    g.FlushGLRender(false);  // the banner also covers the words of the guide
    constexpr int kBanner = 102, kWidth = 240, kTop = 62;  // of the set game
    const TrophyData& trophy = *won_.front();
    // With a view 480 wide, the banner slides from 480 to 120, waits there, and leaves to -240,
    // just past the left edge.
    int view = GameView::GetInstance().GetGameWidth(), middle = (view - kWidth) / 2;
    int length = kLength[step_];
    int x = step_ == SLIDE_IN ? Graph::Easing(view, middle, length, frame_, 80)
            : step_ == GET    ? middle
                              : Graph::Easing(middle, -kWidth, length, frame_, -80);

    DrawSprite(g, Sprites(AppData::RSRES_GAME), kBanner, x, kTop, {.frame = frame_});
    // The window spans 80 to 107 in height. The icon is placed by its foot, which starts at 80, so
    // it is out of sight until GET moves the foot to 105.
    g.ClipRect(x + 42, kTop + 18, 155, 27, true);
    // The icon rises from the lower edge of the banner and flashes at the end.
    int iconY = step_ == SLIDE_IN ? kTop + 18
                : step_ == GET    ? Graph::Easing(kTop + 18, kTop + 43, 30, frame_, 100)
                                  : kTop + 43;
    constexpr int kFoot = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
    DrawTrophyIcon(g, x + 120, iconY, trophy, kFoot);
    if (step_ == GET) {
        g.PushRenderMode(Graphics::OP_ADD, Graph::Easing(255, 0, 30, frame_ - 10, 100), 255);
        DrawTrophyIcon(g, x + 120, iconY, trophy, kFoot);
        g.PopRenderMode();
    }
    // The name below lies under the window and would be cut off without this.
    g.PopClip();

    // The cheering starts when the icon has arrived, after its 30 frames of movement.
    bool cheer = step_ == SLIDE_OUT || (step_ == GET && frame_ > 30);
    int toRight = cheer ? RESCOM2_SEB_CHARA_CHEER_R : RESCOM2_SEB_CHARA_TALK_R;
    int toLeft = cheer ? RESCOM2_SEB_CHARA_CHEER_L : RESCOM2_SEB_CHARA_TALK_L;
    DrawChara(g, x + 70, kTop + 45, toRight, frame_, RESCOM2_IMG_TOWNSWOMAN);
    DrawChara(g, x + 88, kTop + 45, toRight, frame_, RESCOM2_IMG_WREN);
    DrawChara(g, x + 153, kTop + 45, toLeft, frame_, RESCOM2_IMG_TOWNSMAN);
    DrawChara(g, x + 171, kTop + 45, toLeft, frame_, RESCOM2_IMG_OLD_MAN);

    g.PushFont(10);
    g.DrawString(Language::LT(trophy.name), x + 120, kTop + 54, kMiddle, AppData::ColorWhite);
    g.PopFont();
}

}  // namespace game
