#include <algorithm>

#include "game/ai/blackboard.h"
#include "game/combat/battle_helper.h"
#include "game/combat/fighter_system.h"
#include "game/data/param.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/entity.h"
#include "game/main/resource_sets.h"
#include "game/view/meters.h"
#include "game/view/sprites.h"

// What tells the player how a fight goes.
namespace game {

void FighterSystem::DrawGauges(Graphics& g, int x, int y, Entity& e) {
    constexpr int kMini = 2, kHalf = 9;
    enum Look { kHealth = 1, kAttack = 3, kMagic = 4 };
    int interval = BattleHelper::CalcAttackIntervalFrame(Param::GetValue(&e, Param::Agility));
    int charged = e.ai().bi.Get(BKI::BATTLE_ATTACK_GAUGE, 0) * 100 / std::max(interval, 1);
    struct {
        int filled;
        Look look;
    } meters[] = {{Param::GetRate(&e, Param::HP), kHealth},
                  {Param::GetRate(&e, Param::MP), kMagic},
                  {std::clamp(charged, 0, 100), kAttack}};
    for (auto [filled, look] : meters)
        AppData::DrawHorizontalMeter(g, Sprites(AppData::RSRES_GAUGE), kMini, x - kHalf, ++y,
                                     filled, look);
}

}  // namespace game
