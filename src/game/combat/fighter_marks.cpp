/*
 * Draws what hovers around the fighters: health, magic and attack gauges, the marks for leaders,
 * ranks and visitors, and the glow for a good match of attribute. It changes nothing in the fight.
 * It reads the teams, the blackboard and two counters, loopCounter_ for the motion and
 * shownFrames_ for the marks shown at first. LateUpdate puts the glows in a list sorted by depth,
 * while DrawDynamic paints straight onto the Graphics, so there the order of calls decides what
 * covers what.
 */
#include <algorithm>

#include "game/combat/battle_system.h"
#include "game/combat/fighter_system.h"
#include "game/common/colors.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/world.h"
#include "game/view/draw_list.h"
#include "game/view/meters.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

// Gauges and marks of the fighters.
namespace game {

void FighterSystem::DrawGauges(Graphics& g, int x, int y, const Condition& fighter) {
    constexpr int kLine = 2, kHealth = 1, kTime = 3, kMagic = 4, kHalf = 9;
    const ResourceManager& gauges = Sprites(AppData::RSRES_GAUGE);
    // At least 1, since the time row divides by it. The product below is made in 64 bits, so a big
    // gauge can't overflow, and the cap holds the bar at 100: gauge 30 of interval 120 gives 25,
    // and 121 of 120 still gives 100.
    int64_t interval = std::max(BattleHelper::CalcAttackIntervalFrame(fighter.agility), 1);
    auto line = [&](int row, int percent, int frame) {
        AppData::DrawHorizontalMeter(g, gauges, kLine, x - kHalf, y + row, percent, frame);
    };
    line(1, fighter.health, kHealth);
    line(2, fighter.magic, kMagic);
    line(3, int(std::min<int64_t>(int64_t(fighter.gauge) * 100 / interval, 100)), kTime);
}

void FighterSystem::DrawGauges(Graphics& g, int x, int y, Entity& e) {
    DrawGauges(g, x, y,
               {.health = Param::GetRate(&e, Param::HP),
                .magic = Param::GetRate(&e, Param::MP),
                .agility = Param::GetValue(&e, Param::Agility),
                .gauge = e.hasAI() ? e.ai().bi.Get(BKI::BATTLE_ATTACK_GAUGE, 0) : 0});
}

// Fighters on ground that suits their weapon glow.
void FighterSystem::LateUpdate() {
    constexpr int kAura = 42;
    const BattleSystem* battle = world_.findSystem<BattleSystem>();
    if (battle && battle->IsBeforeFight()) return;
    for (const Team& team : teams_)
        for (const Entity* e : team.Member.Entities) {
            // IsAlive comes first because the later tests follow the pointer.
            if (!IsAlive(e) || IsOut(*e) || !BattleHelper::IsGoodMatchAttribute(*e) ||
                !AppData::IsInOffscreen(e, kTopLeft))
                continue;
            Pos at = AppData::ToScreenPos(e, true);
            // The depth is one less than the fighter's own, so the two don't tie in the sort.
            AppData::InsertZSortObject({.res = AppData::RSRES_EFFECT,
                                        .seb = kAura,
                                        .x = at.x,
                                        .y = at.y,
                                        .depth = e->hasDepth() ? e->depth().depth - 1 : 0,
                                        .frame = loopCounter_});
        }
}

void FighterSystem::DrawDynamic(Graphics& g) {
    constexpr int kAtFirst = 39;
    ResourceManager &game = Sprites(AppData::RSRES_GAME), &com = Sprites();
    // Flips at each tenth count: 0 to 9 give 0, 10 to 19 give 1, 20 gives 0 again.
    int bob = loopCounter_ / 10 % 2;
    // Stands before the check for STATE_STARTING, so the boss has its mark in that state too, when
    // gauges and ranks are still held back.
    if (const Entity* boss = teams_[1].Member.Leader; IsAlive(boss) && boss->hasMonster()) {
        Pos at = AppData::ToScreenPos(boss, true);
        int height = MonsterData::IMAGE_HEIGHTS[boss->monster().data().size];
        game.DrawSebAnchor(g, at.x, at.y + bob - height, RESGAME_SEB_BOSS, Graphics::ANCHOR_CENTER);
    }
    const BattleSystem* battle = world_.findSystem<BattleSystem>();
    if (battle && battle->state() == BattleSystem::STATE_STARTING) return;
    bool atFirst = shownFrames_ <= kAtFirst;

    // The mode must be popped before the ranks and friend marks, or they would be blended in the
    // same way.
    g.PushRenderMode(Graphics::OP_ADD, 128, 127);
    for (Entity* e : teams_[1].Member.Entities) {
        // Enemies behind the front row get no gauge; our own team below has one for each living
        // fighter.
        if (!IsAlive(e) || !IsMostFront(*e)) continue;
        Pos at = AppData::ToScreenPos(e, true);
        DrawGauges(g, at.x, at.y - 5, *e);
    }
    g.PopRenderMode();
    for (const Entity* e : teams_[1].Member.Entities) {
        if (!atFirst || !IsAlive(e) || !e->hasHuman()) continue;
        Pos at = AppData::ToScreenPos(e, true);
        com.DrawSebScale(g, at.x, at.y + bob - 40, RESCOM_SEB_RANK_2X, e->human().job().jobRank(),
                         50);
    }
    for (Entity* e : teams_[0].Member.Entities) {
        if (!IsAlive(e)) continue;
        Pos at = AppData::ToScreenPos(e, true);
        // The two marks exclude each other, and an owner player wins over a visitor.
        if (e->hasOwnerPlayer())
            com.DrawSebAnchor(g, at.x, at.y - 47, RESCOM_SEB_FRIEND_MARK, Graphics::ANCHOR_CENTER);
        else if (e->hasVisitor() && e->visitor().isAdventurer())
            game.DrawSebAnchor(g, at.x, at.y - 35, RESGAME_SEB_VISITOR, Graphics::ANCHOR_CENTER);
        DrawGauges(g, at.x, at.y, *e);
        if (atFirst && BattleHelper::IsGoodMatchAttribute(*e)) {
            g.PushFont(6);
            g.SetColor(AppData::ColorYellow);
            g.DrawStringBold(Language::LT("得意地形!"), at.x, at.y + bob - 35, AppData::ColorBlack,
                             Graphics::ANCHOR_CENTER);
            g.PopFont();
        }
    }
}

}  // namespace game
