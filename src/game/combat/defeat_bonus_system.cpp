/*
 * Pays coins when the victory count of a monster kind leaves zero, and tells of it with a small
 * panel that slides in from the left edge. Init copies the counts from the monster records into a
 * list; a regular check compares that list with the records, pays, and queues a popup for each new
 * kind. Update ages the popup at the head of the queue and then drops it, so popups follow one
 * another, and Draw turns that age into a position.
 */
#include "game/combat/defeat_bonus_system.h"

#include <algorithm>

#include "game/combat/conquest_buttons.h"
#include "game/combat/define.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/economy/my_coin.h"
#include "game/ecs/world.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"

namespace game {

void DefeatBonusSystem::Init(World&) {
    defeatList_.assign(size_t(Data::monsterData.size()), 0);
    // The ids serve as indexes, so they must stay below the number of records. Kinds that already
    // have victories here count as old and earn nothing.
    for (const MonsterData& data : Data::monsterData) defeatList_[data.id] = data.defeatCount();
}

void DefeatBonusSystem::Update(int) {
    constexpr int kShown = 100, kEvery = 20;
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    // The age stands still while the buttons are hidden, so no popup runs out unseen. Ages 1 to
    // 100 are shown; the step to 101 removes the popup.
    if (!sidePopup_.empty() && !ConquestButtons::AreHidden() && ++sidePopup_[0].frame > kShown)
        sidePopup_.erase(sidePopup_.begin());
    if (loopCounter_ % kEvery == 0) GiveBonuses();
}

void DefeatBonusSystem::GiveBonuses() {
    if (defeatList_.empty()) return;  // the realm has not begun yet
    for (const MonsterData& data : Data::monsterData) {
        // The new count is stored before the test, so a kind pays once: a jump from 0 to 3 pays,
        // and the next check finds 3.
        int before = std::exchange(defeatList_[data.id], data.defeatCount());
        if (before != 0 || data.defeatCount() == 0) continue;
        MyCoin::GetInstance().AddCoin(Define::FIRST_DEFEAT_BONUS, MyCoin::LOGTYPE_GAME);
        AddPopup(data.id, fmt::format("<pic=money>{}", Define::FIRST_DEFEAT_BONUS));
    }
}

void DefeatBonusSystem::AddPopup(int monsterId, std::string rewardText) {
    sidePopup_.push_back({0, monsterId, std::move(rewardText)});
}

void DefeatBonusSystem::Draw(Graphics& g) {
    constexpr int kPanel = 262, kSlide = 20, kGoes = 80, kWidth = 80, kHeight = 92, kButton = 36,
                  kFont = 8;
    if (sidePopup_.empty() || !AppData::IsTopFormGame() || ConquestButtons::AreHidden()) return;
    const DefeatData_t& popup = sidePopup_[0];
    const MonsterData* monster = Data::monsterData.Find(popup.monsterId);
    if (!monster) return;
    // The way back counts from 0 again: age 90 is step 10 of 20. It ends at age 100, just before
    // Update drops the popup.
    int x = popup.frame < kGoes ? Graph::Easing(-kWidth, 0, kSlide, popup.frame, 0)
                                : Graph::Easing(0, -kWidth, kSlide, popup.frame - kGoes, 0);
    // Bars at the bottom lift the button that stands below the panel.
    int bars = world().system<InfoSystem>().GetTopY();
    int y = std::min(GameView::GetInstance().GetGameHeight() - 150, bars - kButton - kHeight);
    g.FlushGLRender(false);  // the panel also covers the words of the guide
    Sprites().DrawSeb(g, x, y, kPanel);

    bool giant = monster->size == MonsterData::SIZE_XL;
    // The clip ends at y + 71 and has to be popped before the reward text at y + 74.
    g.ClipRect(x + 3, y + 9, 60, 62, true);
    DrawMonster(g, *monster, x + 33, y + 59,
                {.seb = giant ? MonsterPose::GIANT + 1 : 1,
                 .frame = loopCounter_,
                 .scale = giant ? 50 : 100});
    g.PopClip();
    g.PushFont(kFont);
    DrawBox(g, x + 4, y + 10, 58, 12,
            {AppData::ColorBrown});  // or the outline would fill the kanji
    g.SetColor(AppData::ColorWhite);
    g.DrawStringBold(AppData::LT("初撃破!"), x + 33, y + 12, AppData::ColorBrown,
                     Graphics::ANCHOR_CENTER);
    g.DrawString(AppData::LT("報酬"), x + 33, y + 63, 2, AppData::ColorBlack);
    TextLayout::Draw(g, popup.rewardText, x, y + 74, 66, 12, AppData::ColorBlack, 0, kMiddle);
    g.PopFont();
}

}  // namespace game
