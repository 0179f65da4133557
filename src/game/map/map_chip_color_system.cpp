#include "game/map/map_chip_color_system.h"

#include <algorithm>
#include <utility>

#include "game/combat/dispatch_area_select_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/view/lighting_system.h"

namespace game {
namespace {

// The chip that is being placed or moved.
const MapChipData* ChipOf(World& world) {
    const auto* place = world.findSystem<ChipPlaceSystem>();
    if (place && place->enabled()) return place->GetMapChipData();
    const auto* carry = world.findSystem<ChipReplaceSystem>();
    return carry && carry->enabled() ? carry->mapChipData() : nullptr;
}

// In the evening people sit in lit rooms. A room has one floor, so it goes dark as a whole. The
// houses go dark one after the other.
bool IsInLitRoom(const MapComponent& map, const Entity& e) {
    constexpr int kMinutes = 12, kGroups = 5;
    if (!e.hasCell()) return false;
    const Entity* floor = MapSystem::GetMapChip(map, e.cell().xi, e.cell().yi, false);
    if (!floor || !floor->hasMapChip()) return false;
    const MapChipData& data = floor->mapChip().GetData();
    return data.category == MapChipData::CATEGORY_HOME_FLOOR &&
           LightingSystem::IsEveningIndoors(data.id % kGroups * kMinutes);
}

}  // namespace

void MapChipColorSystem::Init(World& world) {
    world.AddEventHandler<&MapChipColorSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&MapChipColorSystem::OnDestructedMapChips>(EventType::DestructedMapChips,
                                                                     this);
    world.AddEventHandler<&MapChipColorSystem::OnCamera>(EventType::CameraTouchDrag, this);
    world.AddEventHandler<&MapChipColorSystem::OnScreen>(EventType::CameraTouchPinch, this);
    world.AddEventHandler<&MapChipColorSystem::OnScreen>(EventType::ScreenOrientate, this);
    world.AddEventHandler<&MapChipColorSystem::OnGrowNature>(EventType::GrowNature, this);
}

constexpr int kGrey = 128;  // where an edit mode can do nothing

void MapChipColorSystem::LateUpdate() {
    if (const Entity* camera = world_.camera()) {
        const auto& view = AppData::Get().frmGame_;  // it may be resized behind a menu
        Rect now{int(camera->position().x), int(camera->position().y),
                 view ? view->GetGameWidth() : 0, view ? view->GetGameHeight() : 0};
        dirty_ |= std::exchange(oldView_, now) != now;
    }
    if (forceUpdateFrame_ > 0) dirty_ = true, forceUpdateFrame_--;
    Mode mode = FindMode();
    const MapChipData* chip = ChipOf(world_);
    if (mode != mode_ || chip != chip_) {
        mode_ = mode, chip_ = chip;
        ClearColoredEntities();
        judged_.clear();
        dirty_ = true;
        oldColor_ = 0;
    }
    if (mode == Mode::None)
        SetMapChipColors(false);
    else if (dirty_)
        ShowAllowed(mode);
    dirty_ = false;
}

MapChipColorSystem::Mode MapChipColorSystem::FindMode() const {
    auto isOn = [](const BaseSystem* system) { return system && system->enabled(); };
    if (isOn(world_.findSystem<LandPlaceSystem>())) return Mode::PlaceLand;
    if (isOn(world_.findSystem<DestructSystem>())) return Mode::Remove;
    if (isOn(world_.findSystem<DispatchAreaSelectSystem>())) return Mode::Explore;
    if (!ChipOf(world_)) return Mode::None;
    return isOn(world_.findSystem<ChipPlaceSystem>()) ? Mode::Place : Mode::Carry;
}

bool MapChipColorSystem::IsAllowed(Mode mode, const Entity& ground) const {
    auto [x, y] = At(ground);
    if (mode == Mode::PlaceLand) return world_.system<LandPlaceSystem>().CheckPlace(x, y);
    if (mode == Mode::Explore)
        return world_.system<DispatchAreaSelectSystem>().CheckDispatch(x, y, false, false);
    if (mode == Mode::Remove) {
        auto goes = [&, x = x, y = y](const Entity* chip) {
            return IsAlive(chip) && chip->hasMapChip() &&
                   DestructSystem::WhyNot(world_, x, y, &ConstructionSystem::KindOf(*chip)) ==
                       DestructSystem::Objection::None;
        };
        return std::ranges::any_of(ground.cell().children, goes) || goes(&ground) ||
               !ChipPlaceSystem::DoorsOf(ground).empty();
    }
    if (chip_->type == MapChipData::TYPE_BARRIER_ENTRANCE || chip_->type == MapChipData::TYPE_DOOR)
        return std::ranges::any_of(Direction::DIRECTIONS, [&, x = x, y = y](int dir) {
            return ChipPlaceSystem::CheckPlace(world_, x, y, dir, chip_);  // they turn themselves
        });
    return mode == Mode::Place ? world_.system<ChipPlaceSystem>().CheckPlace(x, y)
                               : world_.system<ChipReplaceSystem>().CheckPlace(x, y);
}

int32_t MapChipColorSystem::GetSkyColor() const {
    return mode_ == Mode::None ? LightingSystem::GetLandColor() : AppData::Rgb(kGrey, kGrey, kGrey);
}

void MapChipColorSystem::ShowAllowed(Mode mode) {
    const MapComponent& map = world_.map();
    judged_.resize(size_t(map.width) * size_t(map.height));
    bool any = false;
    for (Entity* e : world_.visibleEntities()) {
        if (!e->hasMapChip()) continue;
        auto [x, y] = At(*e);
        if (!map.Contains(x, y)) {  // the sea around the map
            any |= !e->hasColor();
            SetColor(*e, kGrey, kGrey, kGrey);
            continue;
        }
        size_t cell = size_t(y) * size_t(map.width) + size_t(x);
        Entity* ground = MapSystem::GetMapChip(map, x, y, false);
        if (judged_[cell] || !ground) continue;
        judged_[cell] = any = true;
        int light = IsAllowed(mode, *ground) ? 255 : kGrey;
        SetColor(*ground, light, light, light);
    }
    if (const auto& form = AppData::Get().frmGame_; form && any) form->UpdateStaticRender();
}

void MapChipColorSystem::SetMapChipColors(bool force) {
    const auto* lighting = world_.findSystem<LightingSystem>();
    if (!lighting || !lighting->enabled()) return;
    int32_t color = LightingSystem::GetLandColor();
    constexpr int kLampsChange = 12 * 60;
    bool evening = LightingSystem::IsDark(0) && AppData::GetHour() >= AppData::HOUR_NIGHT &&
                   AppData::GetHour() < AppData::HOUR_MIDNIGHT + 2;
    int lamps = evening ? AppData::GetTimeOfDay() / kLampsChange : 0;
    if (!force && !dirty_ && color == oldColor_ && lamps == oldLamps_) return;
    oldColor_ = color, oldLamps_ = lamps;
    constexpr int32_t kLamplight = AppData::Rgb(255, 222, 165);
    int r = color >> 16 & 255, g = color >> 8 & 255, b = color & 255;
    Entities shining;  // coloured last, because the ground colours all that stands on it
    for (Entity* entity : world_.visibleEntities()) {
        if (!entity->hasMapChip()) continue;
        if (entity->mapChip().GetData().Check(MapChipData::FLAG_AMBIENT_NO_EFFECT))
            shining.push_back(entity);
        else if (evening && IsInLitRoom(world_.map(), *entity))
            SetColor(*entity, kLamplight >> 16 & 255, kLamplight >> 8 & 255, kLamplight & 255);
        else
            SetColor(*entity, r, g, b);
    }
    for (Entity* entity : shining) SetColor(*entity, 255, 255, 255);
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
