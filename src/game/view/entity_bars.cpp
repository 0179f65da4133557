#include "game/view/entity_bars.h"

#include "game/data/job_data.h"
#include "game/ecs/entity.h"
#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/number_text.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game::popupBar {
using namespace AppData;
namespace {

constexpr PopupBar::Kind InfoKind(int type) {
    return {.category = PopupBarIds::CategoryBottomInfoBar,
            .type = type,
            .priority = 98,
            .height = 38,
            .duration = 100,
            .single = true,
            .emphatic = true};
}
constexpr PopupBar::Kind kResident = InfoKind(PopupBarIds::TypeResidentInfo);
constexpr PopupBar::Kind kFacility = InfoKind(PopupBarIds::TypeFacilityInfo);
constexpr PopupBar::Kind kMonster = InfoKind(PopupBarIds::TypeMonsterInfo);

// In the set game
constexpr int INFO_BAR = 97, MINI_BUTTON = 98;

}  // namespace

void EntityBar::Wait() {
    if (!IsAlive(entity)) Drop();
}

void EntityBar::Draw(Graphics& g) {
    Sprites(RSRES_GAME).DrawSeb(g, float(x), float(y), INFO_BAR);
    if (!IsAlive(entity)) return;
    g.PushOrigin(float(x), float(y), true);
    DrawContents(g);
    g.PopOrigin();
}

bool EntityBar::Equals(const PopupBar& other) const {
    const auto* bar = dynamic_cast<const EntityBar*>(&other);
    return bar && &bar->kind == &kind && bar->entity == entity;
}

ResidentInfoBar::ResidentInfoBar(int id, Entity* resident) : EntityBar(id, kResident, resident) {}
FacilityInfoBar::FacilityInfoBar(int id, Entity* facility) : EntityBar(id, kFacility, facility) {}
MonsterInfoBar::MonsterInfoBar(int id, Entity* monster) : EntityBar(id, kMonster, monster) {}

void ResidentInfoBar::DrawContents(Graphics&) {}
void FacilityInfoBar::DrawContents(Graphics&) {}
void MonsterInfoBar::DrawContents(Graphics&) {}

}  // namespace game::popupBar
