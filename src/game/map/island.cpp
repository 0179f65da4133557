// Creates the ground of the island from the map file: for a new realm, and at every start for all
// cells that are not in the save because nothing has changed there.
#include <algorithm>
#include <filesystem>

#include "base/cell_util.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/random.h"
#include "base/safe_file.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/define.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_factories.h"
#include "game/map/chip_place_system.h"
#include "game/map/map.h"
#include "game/map/map_generator.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/town/visitor_system.h"
#include "host/host.h"
#include "io/jar_inflater.h"
#include "io/record_store.h"

namespace game {
namespace {

// Names both the entry in the content archive and the file that SaveMapData writes.
constexpr const char* kMapFile = "map_160_160.map";
constexpr int kFirstTerritory = 48;  // cells from the corner; this land belongs to every new realm

// Areas are numbered in rings around the first one, in the corner at the bottom right.
int AreaIdOf(int row, int column, int rows, int columns) {
    // Ring r starts at number r * r, runs up its left column and then right along its top row. In
    // ring 1 the area to the left of the corner is 1, the diagonal one is 2 and the one above the
    // corner is 3.
    int up = rows - 1 - row, left = columns - 1 - column;
    int ring = std::max(up, left);
    return up == ring ? ring * ring + ring + (ring - left) : ring * ring + up;
}

Map::Cell CellOf(const MapChipData& data) {
    return {.texId = data.img,
            .seb = data.seb,
            .noAnimation = !data.Check(MapChipData::FLAG_SYNC_ANIMATION),
            .dataId = data.id};
}

constexpr int kQuay = 4;  // cells on each side of a port

// False as soon as the chip found there is anything but terrain, or is missing, so that PlacePorts
// does not build over it.
bool IsUntouched(World& world, Location at) {
    const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
    if (!IsAlive(chip)) return false;
    int type = chip->mapChip().GetData().type;
    return type == MapChipData::TYPE_TERRAIN || type == MapChipData::TYPE_TERRAIN_BOUNDARY;
}

void PlacePort(World& world, int xi, int yi) {
    auto place = [&](const MapChipData& chip, Location at, int dir) {
        ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                           .yi = at.y,
                                           .dir = dir,
                                           .chip = &chip,
                                           .force = true,
                                           .skipConstruction = true});
    };
    // Turns one water cell into random ground and tells whether it did, which lets the loop below
    // stop at the first cell that is not water.
    auto drain = [&](int x, int y) {
        const Entity* water = MapSystem::GetMapChip(world, x, y, false);
        if (!IsAlive(water) || water->mapChip().GetData().category != MapChipData::CATEGORY_WATER)
            return false;
        place(*Random::Pick(DataCache::groundData()), {x, y}, Direction::UP);
        return true;
    };
    for (int y = yi; y < yi + kQuay; y++) {
        for (int x = xi; x < xi + kQuay; x++) drain(x, y);
        // From the left side of the quay, each row is filled westwards until it meets something
        // other than water, so that the port is joined to the land. Column 0 is never filled.
        for (int x = xi - 1; x > 0 && drain(x, y); x--) {
        }
    }
    if (const auto* gate = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_GATE))
        place(*gate, {xi, yi}, Direction::RIGHT);
    // Takes the first bridge in the data that is not a log bridge and cannot be destructed. It
    // starts just right of the quay, one row below its top.
    for (const MapChipData& pier : Data::mapChipData) {
        if (pier.type != MapChipData::TYPE_BRIDGE ||
            pier.category == MapChipData::CATEGORY_LOG_BRIDGE ||
            !pier.Check(MapChipData::FLAG_NO_DESTRUCT))
            continue;
        place(pier, {xi + kQuay, yi + 1}, Direction::RIGHT);
        break;
    }
    // On a map 160 cells wide, PlacePorts passes xi 152, so visitors get column 159, the last one,
    // in the second row below the quay's top.
    world.system<VisitorSystem>().SetGate(xi + kQuay + 3, yi + 2);
}

}  // namespace

void MapSystem::CreateAreas(World& world) {
    // Whole areas only: cells left over by the division at the right or bottom get no area.
    int rows = map_->height / map_->areaHeight, columns = map_->width / map_->areaWidth;
    map_->areas.assign(size_t(rows), Entities(size_t(columns)));
    for (int row = 0; row < rows; row++)
        for (int column = 0; column < columns; column++) {
            // The table is indexed by row and column from the top left, but the numbers count from
            // the bottom right, so the last entry gets number 0.
            const AreaData& data = Data::areaData.Get(AreaIdOf(row, column, rows, columns));
            map_->areas[row][column] = &world.CreateArea(data.id, data.initState, -1);
        }
}

Map MapSystem::ReadIsland() {
    // Read and parsed only on the first call; later callers get a copy that they may change. If
    // reading throws, nothing is kept and the next call tries again.
    static const Map island = [] {  // every realm needs it again
        JarInflater archive(RecordStore(1).ReadRecord(AppData::RSRES_MAP));
        auto bytes = archive.Find(kMapFile);
        if (!bytes) throw IllegalFileException(fmt::format("the content has no {}", kMapFile));
        return ReadMapData(*bytes);
    }();
    return island;
}

void MapSystem::LoadMapData() {
    mapData_ = std::make_unique<Map>(ReadIsland());
    AppData::Get().mapSize = int(mapData_->heights.size());
}

// The rectangle must lie within the map data, which is indexed without a check. With
// AreaToPlayable every cell is created anew; otherwise cells that the save provides are left
// alone.
void MapSystem::CreateMapChips(World& world, int xi, int yi, int width, int height,
                               MapChipCreationFlags flag) {
    bool toPlayable = flag == MapChipCreationFlags::AreaToPlayable;
    if (!mapData_)
        mapData_ = std::make_unique<Map>(CellularAutomatonMapGenerator().Generate(width, height));
    auto& areas = world.system<AreaSystem>();
    auto& territory = world.system<TerritorySystem>();
    Map::Cell deepWater = CellOf(Data::mapChipData.Get(4));
    for (int y = yi; y < yi + height; y++)
        for (int x = xi; x < xi + width; x++) {
            ModifyState state = GetModifyState(world, x, y);
            if (!toPlayable && state == ModifyState::Serialized) continue;
            Map::Cell cell = mapData_->chips[y][x];
            // The area state goes first: an unplayable area appears as deep water whatever the map
            // file or the modify state says. Random ground is used only outside AreaToPlayable.
            if (areas.GetAreaState(x, y) == AreaData::STATE_UNPLAYABLE)
                cell = deepWater;
            else if (!toPlayable && state == ModifyState::NewGround)
                cell = CellOf(*Random::Pick(DataCache::groundData()));

            // Step 0 lies at height 0, step 1 at 10 and step 2 at 30: the first rise is half as
            // high as the later ones.
            int step = mapData_->heights[y][x];
            Entity& chip = world.CreateMapChip({.at = {x, y},
                                                .y = step >= 1 ? step * 20 - 10.f : 0,
                                                .seb = cell.seb,
                                                .img = cell.texId,
                                                .animation = !cell.noAnimation,
                                                .dataId = cell.dataId});
            const MapChipData& data = chip.mapChip().GetData();
            // Plain ground and wasteland offer nothing to gather, so only other terrain is marked.
            if (data.type == MapChipData::TYPE_TERRAIN &&
                data.category != MapChipData::CATEGORY_GROUND &&
                data.category != MapChipData::CATEGORY_WASTELAND)
                chip.AddGatherable({});
            // Must be done before the second loop, which finds the chips through the map.
            SetMapChip(*map_, x, y, &chip);
            // On a map 160 cells wide and high this covers columns and rows 112 to 159.
            if (map_->width - x <= kFirstTerritory && map_->height - y <= kFirstTerritory)
                territory.SetTerritory(x, y, true);
        }

    // A separate pass, because a shore depends on its neighbours and they must all exist first. It
    // reaches one cell beyond the rectangle, since water there may now border on new ground.
    for (int y = yi - 1; y <= yi + height; y++)  // the shores around it, too
        for (int x = xi - 1; x <= xi + width; x++) {
            Entity* water = GetMapChip(world, x, y, false);  // also below a bridge
            if (!IsAlive(water) ||
                water->mapChip().GetData().category != MapChipData::CATEGORY_WATER)
                continue;
            // Old edges go first, so that water whose surroundings have changed does not keep them
            // beside the new ones.
            RemoveWaterEdge(*water);
            AddWaterEdge(*water);
            int shallow = Define::WATER_MAPCHIP_DATA_IDS[0];
            // The sparkle is a child of the water chip and is not entered in the map, so the water
            // remains the chip of the cell.
            if (water->mapChip().dataId != shallow || !Random::Hits(20)) continue;
            constexpr int kSparkle = 40;
            CellSystem::AddChild(
                water, &world.CreateMapChip(
                           {.at = {x, y}, .img = kSparkle, .dataId = shallow, .extraDepth = 3}));
        }
    UpdateSea({xi, yi, width, height});
}

int MapSystem::PlacePorts(World& world) {
    int placed = 0;
    for (int yi : {36, 100}) {
        // Eight columns from the right edge leave four for the quay and four for the pier.
        int xi = world.map().width - 8;
        auto quay = CellUtil::GetRange(xi, yi, kQuay, kQuay, Direction::DOWN);
        // A single cell that is built on or missing rules out this site, but the other one is
        // still tried. The result counts only the ports placed by this call.
        if (!std::ranges::all_of(quay, [&](Location at) { return IsUntouched(world, at); }))
            continue;
        PlacePort(world, xi, yi);
        placed++;
    }
    return placed;
}

MapSystem::DefaultChip MapSystem::GetDefaultMapChipData(int xi, int yi) const {
    // Without map data, or outside it, the default is returned, which
    // RestoreWastelandToInitTerrain recognises by an id of -1.
    if (!mapData_ || !mapData_->Contains(xi, yi)) return {};
    const Map::Cell& cell = mapData_->chips[yi][xi];
    return {cell.dataId, cell.texId};
}

bool MapSystem::RestoreWastelandToInitTerrain(Entity& wasteland) {
    int xi = wasteland.cell().xi, yi = wasteland.cell().yi;
    int oldId = wasteland.mapChip().dataId;
    DefaultChip chip = GetDefaultMapChipData(xi, yi);
    if (chip.dataId == -1 || chip.texId == -1) return false;
    // Water is not brought back: a cell that was water in the map file becomes random ground
    // instead.
    if (Data::mapChipData.Get(chip.dataId).category == MapChipData::CATEGORY_WATER) {
        const MapChipData& ground = *Random::Pick(DataCache::groundData());
        chip = {ground.id, ground.img};
    }
    // The chip must change before the event is sent, because GrowSystem looks at its new data to
    // decide whether plants can grow there. The old id was read above, as it would be lost by now.
    if (!ChangeMapChip(*map_, xi, yi, chip.dataId, false)) return false;
    world_.Send(EventType::ChangeMapChip, {&wasteland, oldId, chip.dataId});
    wasteland.image().texIds = {chip.texId};
    return true;
}

void MapSystem::SaveMapData() const {
    auto folder = Host::Get().DataDir() / "data/map";
    std::filesystem::create_directories(folder);
    // Writes the map data that chips are created from, not the current state of the world. Map
    // data must have been loaded or generated before.
    WriteFileSafely(folder / kMapFile, WriteMapData(*mapData_));
}

void MapSystem::OutputAndOpenMapModifiedMarks(const std::string& fileName) const {
    // Indexed by the value of ModifyState, so the order here must match that enum.
    constexpr const char* kNames[] = {"None", "Serialized", "NewGround"};
    std::string table;
    for (int yi = 0; yi < map_->height; yi++) {
        for (int xi = 0; xi < map_->width; xi++) {
            bool isThere = GetMapChip(*map_, xi, yi, false);
            // One comma-separated column per cell and one line per row; `N` marks a cell without a
            // chip, as distinct from the state `None`.
            table += isThere ? kNames[int(GetModifyState(world_, xi, yi))] : "N";
            table += ',';
        }
        table += '\n';
    }
    WriteFileSafely(fileName, {reinterpret_cast<const uint8_t*>(table.data()), table.size()});
    Log::Info("written: " + fileName);
}

}  // namespace game
