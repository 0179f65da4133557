/*
 * Takes a picture of the town, to be saved or shared, with a banner and a button to draw
 * beforehand. Calls to Take drive it: the first ones wait for full screen, one starts the capture
 * through Begin, and later ones report whether FormManager is still capturing. Reward hands out
 * the present named in the options; it is a separate step that Take does not call.
 */
#include "game/program/town_photo.h"

#include "app/screen_capture.h"
#include "base/config.h"
#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/my_friend.h"
#include "game/program/game_save.h"
#include "game/progress/bonus_button_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/best_score.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "host/morvo_plugin.h"
#include "language/language.h"

namespace game {

void TownPhoto::DrawFrame(Graphics& g) const {
    constexpr int kWidth = 100, kHeight = 24, kMargin = 10;
    const GameView& view = GameView::GetInstance();
    int middle = view.GetGameWidth() / 2, button = view.GetGameHeight() - 32;
    std::string banner = Language::LT("王国を撮影して\nSNSでシェアしよう");
    // The banner moves down to 95 when there is a score, since DrawScore puts its box at 66.
    TextLayout::Draw(g, "<bo=171717>" + banner + "</bo>", 0, HasScore() ? 95 : 64,
                     view.GetGameWidth(), 28, AppData::Rgb(220, 236, 242), 2,
                     Graphics::ANCHOR_CENTER);
    DrawWide(g, Sprites(), RESCOM_SEB_BUTTON_WIDE, middle - kWidth / 2, button, kWidth);
    g.SetColor(AppData::ColorWhite);
    g.DrawStringBold("撮影", middle, button + kHeight / 2, AppData::ColorBlack, kMiddle);
    GameView::AddTouch(g, ID_KEYCLICK, middle - kWidth / 2, button, kWidth, kHeight,
                       VALUE_KEY | KEYID_SELECT,
                       TouchOption::Create().Margin(kMargin, kMargin, kMargin, kMargin));
}

void TownPhoto::DrawScore(Graphics& g) const {
    int middle = GameView::GetInstance().GetGameWidth() / 2;
    if (HasScore()) DrawHighscoreBox(g, middle - kHighscoreBoxWidth / 2, 66);
}

bool TownPhoto::Take() {
    constexpr int kPatience = 20;  // updates until a phone has hidden its bars
    // While the screen is not full, twenty calls return false and the 21st captures anyway, so a
    // device that stays out of full screen cannot block the photograph. The request goes out once,
    // when waits_ is 0.
    if (!captured_ && !MorvoPlugin::IsFullscreen() && waits_ < kPatience) {
        if (waits_++ == 0) MorvoPlugin::Fullscreen(true);
        return false;
    }
    // captured_ is set before Begin runs and stays set, which keeps later calls from starting a
    // second capture.
    if (!std::exchange(captured_, true)) Begin();
    return !FormManager::GetInstance().IsCapturing();
}

void TownPhoto::Begin() const {
    if (!options_.sharing) return FormManager::GetInstance().Capture();
    std::string text =
        Language::LT("テサリー港で王国を作っているよ。一緒に冒険しよう。<br>#ブレルヴィン<br>");
    if (std::string id = MyFriend::GetFriendID(); !id.empty())
        text += Language::LT("フレンドID：「<0>」", id) + "<br>";
    SNSShareUtil::ShareScreenshot(text, Config::URL_SITE);
}

void TownPhoto::Reward() const {
    if (!options_.sharing) return;
    if (ItemData* present = Data::itemData.Find(options_.shopItemId)) {
        if (present->type == ItemData::TYPE_SHARE) AppData::ExecEvent(present->relatedDataId);
        // Counted before LotExContents, whose share button depends on an item that is not yet
        // purchased.
        present->AddPurchaseCount();
    }
    Worlds::Instance().Main.system<BonusButtonSystem>().LotExContents();
    AppData::ReserveAutoSave();  // later: a save before the present was taken would lose it
}

}  // namespace game
