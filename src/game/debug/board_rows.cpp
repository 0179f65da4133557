/*
 * Places buildings near the town hall and adds defeats to the running campaign. PlaceAtHall goes
 * through the wanted categories and lets PlaceNear look for the closest free spot, which IsFree
 * checks cell by cell. The hunt commands read the goals of the current campaign and raise the
 * counts through Hunt. If a town hall, free ground or a campaign is lacking, an exception with a
 * message ends the command.
 */
#include "game/debug/board_rows.h"

#include <algorithm>
#include <climits>

#include "base/cell_util.h"
#include "base/errors.h"
#include "base/random.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/progress/friend_campaign_system.h"
#include "game/town/town_system.h"

namespace game {
namespace {

// Each cell must have a living map chip of dry terrain without a facility. IsAlive is asked first,
// so that the other tests have a chip to look at.
bool IsFree(World& world, const Rect& area) {
    return std::ranges::all_of(CellUtil::GetRange(area, Direction::DOWN), [&](Location at) {
        const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
        return IsAlive(chip) && !chip->hasFacility() &&
               chip->mapChip().GetData().type == MapChipData::TYPE_TERRAIN &&
               chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER;
    });
}

bool PlaceNear(World& world, Location hall, const MapChipData& chip) {
    constexpr int kAway = 16, kGap = 1;
    Location best;
    // INT_MAX means that nothing is found yet. Of the 33 by 33 cells searched, only those closer
    // than the best so far are tested with IsFree. A 2 by 2 building needs 4 by 4 free cells, one
    // spare on each side.
    int nearest = INT_MAX;
    for (int yi = hall.y - kAway; yi <= hall.y + kAway; yi++)
        for (int xi = hall.x - kAway; xi <= hall.x + kAway; xi++)
            if (int away = Distance({xi, yi}, hall);
                away < nearest && IsFree(world, {xi - kGap, yi - kGap, chip.sizeWidth + 2 * kGap,
                                                 chip.sizeHeight + 2 * kGap}))
                nearest = away, best = {xi, yi};
    return nearest < INT_MAX &&
           ChipPlaceSystem::PlaceChip(
               world,
               {.xi = best.x, .yi = best.y, .chip = &chip, .constructEnd = true, .force = true});
}

const CampaignData& Running(DebugForm& menu) {
    const auto* campaign = menu.Sys<FriendCampaignSystem>().GetCurrentCampaignData();
    if (!campaign) throw MorvoException("現在開催されている討伐キャンペーンはありません。");
    return *campaign;
}
// Only the second number of a goal is used; it selects the count that grows by 500.
void Hunt(const Ints& term) {
    constexpr int kMany = 500;
    FriendCampaignSystem::AddDefeat(term[1], kMany);
}

}  // namespace

void PlaceAtHall(DebugForm& menu, std::initializer_list<int> categories) {
    const Entity* town = menu.Sys<TownSystem>().currentTown();
    if (!IsAlive(town)) throw MorvoException("ﾀｳﾝﾎｰﾙなし");
    // Buildings placed earlier stay on the map if a later one finds no room.
    for (int category : categories)
        for (const MapChipData& chip : Data::mapChipData)
            if (chip.category == category &&
                !PlaceNear(menu.world(), At(*town->town().townhall), chip))
                throw MorvoException("置く場所がありません。");
}

void PlaceBoards(DebugForm& menu, const Keys& keys) {
    using Chip = MapChipData;
    if (keys.decide)
        PlaceAtHall(menu, {Chip::CATEGORY_MISSION, Chip::CATEGORY_TROPHY, Chip::CATEGORY_CAMPAIGN,
                           Chip::CATEGORY_SLOT_HOUSE});
}

void HuntAll(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (const Ints& term : Running(menu).clearTerm) Hunt(term);
    menu.Message("全協力討伐加算しました");
}
void HuntOneKind(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    Hunt(Random::Pick(Running(menu).clearTerm));
    menu.Message("協力討伐加算しました");
}

}  // namespace game
