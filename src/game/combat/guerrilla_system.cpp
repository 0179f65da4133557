/*
 * Places a cave on the map while a table entry matches the real day and hour, removes it
 * afterwards, draws a button above it and computes the price of a fight. Once a second, and at
 * each change of month, the current entry is compared with tolliverDungeon_, and the cave is
 * placed or destroyed where the two disagree. That pointer only caches a search of the world's
 * facilities, so it is renewed after placing and cleared before destroying.
 */
#include "game/combat/guerrilla_system.h"

#include <algorithm>

#include "base/bit_util.h"
#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/combat/define.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/common/time_units.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/guerrilla_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/terrain_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/progress/event_scripts.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/info_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {

// One kind of cave charges a table amount plus 8 for each member, so a party of three adds 24. The
// other charges a percentage of a stamina total and ignores the size of the party.
int GuerrillaSystem::GetStaminaCost(const MapChipData& cave, const SpecialBossData& guest,
                                    int members) const {
    constexpr int kEach = 8, kOfPump = 50;
    // The clamp keeps the index inside the four difficulties used with the cost tables. A negative
    // number would otherwise turn into a huge size_t.
    size_t difficulty = size_t(std::clamp(guest.difficulty, 0, 3));
    if (cave.IsMorvoDungeon())
        return Define::GUERRILLA_MORVO_ROOM_COST_PER[difficulty] + kEach * members;
    if (!cave.IsTolliverDungeon()) return 0;
    int pumps = 0;
    for (const Entity& e : world_.GetSubSet(ComponentType::Facility))
        pumps +=
            e.hasMapChip() && e.mapChip().GetData().category == MapChipData::CATEGORY_STAMINA_PUMP;
    // The larger of the player's maximum and 50 per pump counts: with a maximum of 120 and 3 pumps
    // that is 150, and a rate of 20 percent costs 30. The result is at least 1, because 0 tells
    // the caller that the building has no guests.
    int most = std::max(AppData::GetMaxStamina(), kOfPump * pumps);
    return std::max(1, most * Define::GUERRILLA_TOLLIVER_DUNGEON_COST_PER[difficulty] / 100);
}

GuerrillaData* GuerrillaSystem::SearchGuerrillaData() {
    // Takes the first entry whatever its hour. The size is tested because an empty table has no
    // first entry to dereference.
    if (isAlwaysOpen && Data::guerrillaData.size()) return &*Data::guerrillaData.begin();
    return Data::guerrillaData.First([](const GuerrillaData& data) {
        return data.date == AppData::GetRealDay() && data.hour == AppData::GetRealHour();
    });
}

void GuerrillaSystem::Init(World& world) {
    // A cave may already stand when the system starts. Without this search a second one could be
    // placed beside it.
    tolliverDungeon_ = SearchTolliverDungeon();
    world.AddEventHandler<&GuerrillaSystem::OnChangeMonth>(EventType::ChangeMonth, this);
}

bool GuerrillaSystem::NeedsUpdate(int) {
    return enabled() && AppData::CheckStartFlag(AppData::DungeonGeneration);
}

void GuerrillaSystem::Update(int) {
    constexpr int kSecond = Lib::SecToFrame(1);
    // The remainder keeps the counter from overflowing; it also drives the movement of the button
    // in DrawDynamic.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    // The second test runs only when the first holds, so pause_ falls once a second and not once a
    // frame. From 60, the check is skipped 60 times and runs on the 61st second.
    if (loopCounter_ % kSecond == 0 && --pause_ < 0) UpdateTolliverDungeon();
}

Entity* GuerrillaSystem::SearchTolliverDungeon() const {
    for (Entity& e : world_.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.mapChip().GetData().IsTolliverDungeon()) return &e;
    return nullptr;
}

// Nothing happens while table and map agree. If one entry follows another without a gap, the cave
// therefore stays where it is, even if the new entry names other terrain.
void GuerrillaSystem::UpdateTolliverDungeon() {
    const GuerrillaData* data = SearchGuerrillaData();
    if (data && !IsAlive(tolliverDungeon_)) {
        constexpr int kMinute = 60;
        if (!PlaceTolliverDungeon(*data)) pause_ = kMinute;  // searching the whole realm is slow
    } else if (!data && IsAlive(tolliverDungeon_)) {
        DestroyTolliverDungeon(*tolliverDungeon_);
    }
}

void GuerrillaSystem::DestroyTolliverDungeon(Entity& dungeon) {
    // The area is copied out first, as the entity must not be read once its chip is destroyed. The
    // pointer is cleared before that too, so nothing reaches the vanishing cave through it.
    Rect area = dungeon.mapChipRect().ToRect();
    if (tolliverDungeon_ == &dungeon) tolliverDungeon_ = nullptr;
    DestructSystem::DestructChip(world_, {.xi = area.x,
                                          .yi = area.y,
                                          .range = CellUtil::GetRange(area, Direction::DOWN),
                                          .smoke = true});
    InfoSystem::AddPopup(world_, "トリヴァーダンジョンが消滅しました");
}

// Needs the cave's chip data, which PlaceTolliverDungeon checks beforehand.
std::vector<Location> GuerrillaSystem::SearchTolliverDungeonPlaceableLocations(
    const GuerrillaData& data) const {
    const MapChipData& cave = *DataCache::tolliverDungeon();
    auto isFree = [&](Location at) {
        // Both loops run from one cell before the cave to one cell after it: a cave of 3 by 2
        // cells has 5 by 4 cells tested.
        for (int y = at.y - 1; y <= at.y + cave.sizeHeight; y++)
            for (int x = at.x - 1; x <= at.x + cave.sizeWidth; x++)
                if (!EnemyBaseSystem::CanPlaceDungeon(world_, x, y,
                                                      {MapChipData::CATEGORY_LOG_BRIDGE}))
                    return false;
        return true;
    };
    std::vector<Location> found;
    for (Location at : world_.system<TownSystem>().EnumerateLocationsOutOfTownTerritory()) {
        const Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, false);
        // Only the terrain of the corner cell is compared. This short test stands before isFree,
        // which visits many cells.
        if (IsAlive(chip) && chip->mapChip().GetData().terrainData().type == data.terrain &&
            isFree(at))
            found.push_back(at);
    }
    return found;
}

bool GuerrillaSystem::PlaceTolliverDungeon(const GuerrillaData& data) {
    if (!DataCache::tolliverDungeon()) return false;
    std::vector<Location> places = SearchTolliverDungeonPlaceableLocations(data);
    if (places.empty()) return false;
    Location at = Random::Pick(places);
    const MapChipData& cave = *DataCache::tolliverDungeon();
    ChipPlaceSystem::PlaceChip(
        world_,
        {.xi = at.x,
         .yi = at.y,
         .dir = Direction::RIGHT,
         .chip = &cave,
         .range = CellUtil::GetRange(at.x, at.y, cave.sizeWidth, cave.sizeHeight, Direction::DOWN),
         .constructStart = true,
         .animation = true});
    // Looks for the cave in the world instead of assuming success. If none is found, the caller
    // gets false and tries again later.
    tolliverDungeon_ = SearchTolliverDungeon();
    if (!tolliverDungeon_) {
        Log::Println(
            "[GuerrillaSystem.UpdateTolliverDungeon] トリヴァーダンジョンの設置に失敗しました。");
        return false;
    }
    InfoSystem::AddPopupAt(world_, "トリヴァーダンジョンが出現しました", at);
    // Zeroed for each new cave, so a time stored during an earlier one does not carry over.
    AppData::Saved(AppData::SAVEL_GUERRILLA_SHARED_LAST_TIME_MILLIS) = 0;
    return true;
}

Entity* GuerrillaSystem::PlaceTolliverDungeonDebug() {
    isAlwaysOpen = true;  // otherwise it would close immediately
    // Each entry may ask for different terrain, so a later one can find room where an earlier one
    // did not. The flag stays on afterwards and keeps the cave open.
    for (const GuerrillaData& data : Data::guerrillaData)
        if (IsAlive(tolliverDungeon_) || PlaceTolliverDungeon(data)) return tolliverDungeon_;
    return nullptr;
}

void GuerrillaSystem::DrawDynamic(Graphics& g) {
    if (!IsAlive(tolliverDungeon_)) return;
    Pos at = AppData::ToScreenPos(tolliverDungeon_, true);
    if (!AppData::IsInOffscreen(at.x - 30, at.y, 60, 16)) return;
    // Moves the button and the name down one pixel and back, changing every 10 updates: counts 10
    // to 19 give 1, 20 to 29 give 0.
    int y = at.y + loopCounter_ / 10 % 2;
    // The id travels in the touch arguments as two halves, high before low, and the handler must
    // join them in that order.
    auto [high, low] = BitUtil::Split(tolliverDungeon_->id());
    ButtonSystem::DrawButton(
        g, at.x, y - 49, AppData::RSRES_GAME, RESGAME_SEB_FACILITY_MENU_BUTTON,
        {.value = ButtonIds::SpFacility,
         .touch = TouchOption::Create(
                      {AppData::RSRES_GAME, RESGAME_SEB_FACILITY_MENU_BUTTON, 0, 0, high, low})
                      .Margin(5, 5, 5, 5),
         .inWorld = true});
    g.PushFont(8);
    TextLayout::Draw(g, AppData::LT(DataCache::tolliverDungeon()->name), at.x - 30, y - 77, 60, 28,
                     AppData::ColorWhite, 1, kMiddle);
    g.PopFont();
}

}  // namespace game
