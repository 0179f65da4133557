/*
 * Draws the marks over the fighters of a team battle. InsertFighterAuras() only queues its glows
 * for the depth sorting, while DrawFighterMarks() draws at once, so its marks appear in the order
 * of its statements. It treats the two teams differently: rivals get thin gauges and perhaps a
 * rank, one's own fighters get full gauges and a mark for their origin. DrawFighterGauges() draws
 * the three bars for one fighter from plain numbers and needs no entity.
 */
#include "game/view/fighter_marks.h"

#include <algorithm>

#include "game/combat/battle_system.h"
#include "game/combat/fighter_system.h"
#include "game/common/colors.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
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

namespace game {

void DrawFighterGauges(Graphics& g, int x, int y, const FighterCondition& fighter) {
    constexpr int kLine = 2, kHealth = 1, kTime = 3, kMagic = 4, kHalf = 9;
    const ResourceManager& gauges = Sprites(AppData::RSRES_GAUGE);
    // At least 1, because the gauge is divided by it below.
    int64_t interval = std::max(BattleHelper::CalcAttackIntervalFrame(fighter.agility), 1);
    auto line = [&](int row, int percent, int frame) {
        AppData::DrawHorizontalMeter(g, gauges, kLine, x - kHalf, y + row, percent, frame);
    };
    line(1, fighter.health, kHealth);
    line(2, fighter.magic, kMagic);
    // Health and magic arrive as percent, but this one is computed: a gauge of 30 out of 120 gives
    // 25. It is multiplied in 64 bits so that a large gauge can't overflow, and a gauge beyond the
    // interval stays at 100.
    line(3, int(std::min<int64_t>(int64_t(fighter.gauge) * 100 / interval, 100)), kTime);
}

void InsertFighterAuras(const FighterSystem& fighters, int frame) {
    constexpr int kAura = 42;
    for (const Team* team : {&fighters.OwnTeam(), &fighters.RivalTeam()})
        for (const Entity* e : team->Member.Entities) {
            // IsInOffscreen() is true for fighters that have to be drawn, hence the negation.
            if (!IsAlive(e) || FighterSystem::IsOut(*e) ||
                !BattleHelper::IsGoodMatchAttribute(*e) || !AppData::IsInOffscreen(e, kTopLeft))
                continue;
            Pos at = AppData::ToScreenPos(e, true);
            // One below the fighter's own depth, so the glow is sorted apart from the figure it
            // belongs to. A fighter without a depth gets 0.
            AppData::InsertZSortObject({.res = AppData::RSRES_EFFECT,
                                        .seb = kAura,
                                        .x = at.x,
                                        .y = at.y,
                                        .depth = e->hasDepth() ? e->depth().depth - 1 : 0,
                                        .frame = frame});
        }
}

void DrawFighterMarks(Graphics& g, const FighterSystem& fighters, int frame, bool atFirst) {
    const TeamMember &own = fighters.OwnTeam().Member, &rivals = fighters.RivalTeam().Member;
    ResourceManager &game = Sprites(AppData::RSRES_GAME), &com = Sprites();
    int bob = frame / 10 % 2;
    // This comes before the test of the battle's state, so the boss is marked even while the
    // battle is starting.
    if (const Entity* boss = rivals.Leader; IsAlive(boss) && boss->hasMonster()) {
        Pos at = AppData::ToScreenPos(boss, true);
        int height = MonsterData::IMAGE_HEIGHTS[boss->monster().data().size];
        game.DrawSebAnchor(g, at.x, at.y + bob - height, RESGAME_SEB_BOSS, Graphics::ANCHOR_CENTER);
    }
    const BattleSystem* battle = fighters.world().findSystem<BattleSystem>();
    // Gauges, ranks and the other marks wait until the start is over. A world without a battle
    // system doesn't wait.
    if (battle && battle->state() == BattleSystem::STATE_STARTING) return;

    // Half transparent, and just for rivals in the very front, so that the gauges of a crowd don't
    // cover each other.
    g.PushRenderMode(Graphics::OP_ADD, 128, 127);
    for (Entity* e : rivals.Entities) {
        if (!IsAlive(e) || !FighterSystem::IsMostFront(*e)) continue;
        Pos at = AppData::ToScreenPos(e, true);
        FighterSystem::DrawGauges(g, at.x, at.y - 5, *e);
    }
    // Popped before the ranks, which are drawn at full strength.
    g.PopRenderMode();
    for (const Entity* e : rivals.Entities) {
        // Only rivals that are human have a job, and with it a rank.
        if (!atFirst || !IsAlive(e) || !e->hasHuman()) continue;
        Pos at = AppData::ToScreenPos(e, true);
        com.DrawSebScale(g, at.x, at.y + bob - 40, RESCOM_SEB_RANK_2X, e->human().job().jobRank(),
                         50);
    }
    for (Entity* e : own.Entities) {
        if (!IsAlive(e)) continue;
        Pos at = AppData::ToScreenPos(e, true);
        // One mark at most: a fighter with an owner player doesn't also get the visitor's mark.
        if (e->hasOwnerPlayer())
            com.DrawSebAnchor(g, at.x, at.y - 47, RESCOM_SEB_FRIEND_MARK, Graphics::ANCHOR_CENTER);
        else if (e->hasVisitor() && e->visitor().isAdventurer())
            game.DrawSebAnchor(g, at.x, at.y - 35, RESGAME_SEB_VISITOR, Graphics::ANCHOR_CENTER);
        FighterSystem::DrawGauges(g, at.x, at.y, *e);
        // The text is shown under the same condition that makes the fighter glow, but only at
        // first.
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
