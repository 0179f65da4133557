#include "game/map/map_chip_color_system.h"

#include <utility>

#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/clock.h"
#include "game/main/colors.h"
#include "game/main/game_form.h"
#include "game/main/save_keys.h"
#include "game/view/lighting_system.h"

namespace game {

void MapChipColorSystem::Init(World& world) {
    world.AddEventHandler<&MapChipColorSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&MapChipColorSystem::OnCamera>(EventType::CameraTouchDrag, this);
    world.AddEventHandler<&MapChipColorSystem::OnScreen>(EventType::CameraTouchPinch, this);
    world.AddEventHandler<&MapChipColorSystem::OnScreen>(EventType::ScreenOrientate, this);
    world.AddEventHandler<&MapChipColorSystem::OnGrowNature>(EventType::GrowNature, this);
}

void MapChipColorSystem::LateUpdate() {
    if (const Entity* camera = world_.camera()) {
        Pos now = {int(camera->position().x), int(camera->position().y)};
        dirty_ |= std::exchange(oldCamera_, now) != now;
    }
    if (forceUpdateFrame_ > 0) dirty_ = true, forceUpdateFrame_--;
    SetMapChipColors(false);
    dirty_ = false;
}

void MapChipColorSystem::SetMapChipColors(bool force) {
    const auto* lighting = world_.findSystem<LightingSystem>();
    if (!lighting || !lighting->enabled()) return;
    bool alwaysDay = AppData::Saved(AppData::SYSSAVEI_DRAW_NIGHT) != 0;
    int32_t color = LightingSystem::GetTimeZoneMapColor(AppData::TIME_ZONE_DAYTIME);
    if (!alwaysDay) {
        color = LightingSystem::GetTimeZoneColor(LightingSystem::TIME_ZONE_COLOR_MAP);
        color = AppData::AddColor(color, 50, 50, 30);  // or nobody finds the way at night
    }
    if (!force && !dirty_ && color == oldColor_) return;
    oldColor_ = color;
    int r = color >> 16 & 255, g = color >> 8 & 255, b = color & 255;
    for (Entity* entity : world_.visibleEntities()) {
        if (!entity->hasMapChip()) continue;
        if (entity->mapChip().GetData().Check(MapChipData::FLAG_AMBIENT_NO_EFFECT))
            SetColor(*entity, 255, 255, 255);
        else
            SetColor(*entity, r, g, b);
    }
    if (const auto& form = AppData::Get().frmGame_) form->UpdateStaticRender();
}

void MapChipColorSystem::SetColor(Entity& entity, int r, int g, int b) {
    if (ColorComponent* color = entity.findColor()) {
        color->r = r, color->g = g, color->b = b;
    } else {
        entity.AddColor({r, g, b, 255});
        coloredEntities_.push_back(&entity);
    }
    if (const CellComponent* cell = entity.findCell())
        for (Entity* child : cell->children)
            if (IsAlive(child)) SetColor(*child, r, g, b);
}

void MapChipColorSystem::ClearColoredEntities() {
    for (Entity* entity : coloredEntities_) entity->RemoveColor();
    coloredEntities_.clear();
}

}  // namespace game
