#include "game/combat/defeat_bonus_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void DefeatBonusSystem::Init(World&) {}

bool DefeatBonusSystem::NeedsUpdate(int) { return false; }

void DefeatBonusSystem::Update(int) {}

bool DefeatBonusSystem::NeedsDraw() { return false; }

void DefeatBonusSystem::Draw(morvo::Graphics&) {}

bool DefeatBonusSystem::NeedsDrawDynamic() { return false; }

void DefeatBonusSystem::DrawDynamic(morvo::Graphics&) {}

void DefeatBonusSystem::Saved(auto& io) {
    io.Count(sidePopup_);
    for (DefeatData_t& popup : sidePopup_) io(popup);
}
void DefeatBonusSystem::Serialize(SaveWriter& out) { Saved(out); }
void DefeatBonusSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
