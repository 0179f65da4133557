#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/cell_util.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/wall_data.h"
#include "game/economy/costs.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/cell_marks.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

// Drawing of the edit mode that places things: the ghost on the ground and the panels around it.
namespace game {
namespace {

using Chip = MapChipData;

constexpr int kSignposts[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                              Chip::CATEGORY_GATE, Chip::CATEGORY_ENTRANCE};
constexpr int kReached[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                            Chip::CATEGORY_GATE, Chip::CATEGORY_ENTRANCE, Chip::CATEGORY_AIR_DEPOT};
constexpr int kBarrierEntrance[] = {Chip::CATEGORY_BARRIER_ENTRANCE};

bool LeadsFromBarrier(const Chip& chip) {
    return chip.category == Chip::CATEGORY_WASTELAND_GUIDE ||
           chip.category == Chip::CATEGORY_EXPEDITION_HUT;
}

Entities Around(World& world, Location at, const Chip& chip, std::span<const int> categories) {
    return MapSystem::GetMapChipsOfCategoriesInRadius(
        world, at.x, at.y, chip.facilityData().validRange - 2,
        {.categories = categories, .includesConstruction = true});
}

// People use only the first counter, workbench and store of a house.
bool IsSecond(const LandComponent& plot, const Chip& chip, const Entity* carried) {
    constexpr int kOnce[] = {Chip::CATEGORY_REGISTER, Chip::CATEGORY_STUDIO,
                             Chip::CATEGORY_MATERIAL_PLACE};
    return Contains(kOnce, chip.category) &&
           std::ranges::any_of(plot.furnitures, [&](const Entity* e) {
               return IsAlive(e) && e != carried &&
                      e->mapChip().GetData().category == chip.category;
           });
}

// Nobody could use another lodger's bed.
bool IsFullFor(const LandComponent& plot, const Chip& chip, const Entity* carried) {
    constexpr int kOwner = 1;
    auto isLodgersBed = [](const Chip& bed) {
        return bed.category == Chip::CATEGORY_BED &&
               bed.facilityData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE);
    };
    auto beds = std::ranges::count_if(plot.furnitures, [&](const Entity* e) {
        return IsAlive(e) && e != carried && isLodgersBed(e->mapChip().GetData());
    });
    return isLodgersBed(chip) && kOwner + beds >= plot.capacity();
}

// Whether the people of such a house use it. Wanderers look for a bed only in inns.
bool IsOfUseIn(const HouseData& house, const Chip& chip) {
    switch (chip.category) {
        case Chip::CATEGORY_STUDIO:
            return house.studioId == chip.id;
        case Chip::CATEGORY_MATERIAL_PLACE:
            return house.storageId == chip.id;
        case Chip::CATEGORY_EXHIBITION_SHELF:
        case Chip::CATEGORY_STORE_SHELF:  // any shop would fill it, but bread hides painted swords
            return house.shelfId == chip.id;
        case Chip::CATEGORY_REGISTER:
            return house.regiId != -1;
    }
    return !chip.facilityData().forAdventurer() || house.category == HouseData::CATEGORY_INN;
}

std::string_view Reason(World& world, Refusal why) {
    switch (why) {
        case Refusal::None:
        case Refusal::NoChip:
        case Refusal::CannotEvolve:
            return "";
        case Refusal::IsImproved:
            return "レベルアップ中は建てられません";
        case Refusal::BuildingSite:
            return "もう工事が始まっています";
        case Refusal::NoFloor:
        case Refusal::NoPlot:
            return "家の中に置くものです";
        case Refusal::HouseUnfinished:
            return "この家はまだできていません";
        case Refusal::NoDoorYet:
            return "この家には、まず玄関がいります";
        case Refusal::OutsideRealm:
            return "そこはまだもやの中です";
        case Refusal::Occupied:
            return "ほかの物があります";
        case Refusal::NotCleared:
            return "先に撤去してください";
        case Refusal::SameAlready:
            return "もう同じ物があります";
        case Refusal::Water:
            return "水の上には置けません";
        case Refusal::NoWater:
            return "水の上に置くものです";
        case Refusal::NoSoil:
            return "この地面には置けません";
        case Refusal::OutsideTown:
            return world.system<TownSystem>().townsCount() > 0 ? "街の領域外です"
                                                               : "まだ街はありません";
        case Refusal::AlreadyExpanded:
            return "同じ役目の物に近すぎます";
        case Refusal::InsideTown:
            return "もう街の中です";
        case Refusal::NoGround:  // beyond the map
        case Refusal::TooNearTheEdge:
            return "島のはしに近すぎます";
        case Refusal::TooNearTheMist:
            return "もやに近すぎます";
        case Refusal::OutsidePlot:  // only a front door has to be on a certain plot
        case Refusal::NoEntranceHere:
            return "壁か防壁に付けるものです";
        case Refusal::BesideEntrance:
            return "隣に戸があります";
        case Refusal::NoWall:
            return "ここには中の壁がありません。<br>じゅうたんに壁がつきます";
        case Refusal::NoBarrier:
            return "防壁と防壁の間に付けます";
        case Refusal::GapInBarrier:
            return "先にすきまを防壁でふさぎます";
        case Refusal::OnPlot:
            return "敷地には家と家具だけです";
        case Refusal::HouseTooSmall:
            return "もっと広い家がいります";
        case Refusal::NoShop:
            return "お店に置くものです";
    }
    return "";
}

std::string InRed(std::string_view text) {
    return text.empty() ? "" : fmt::format("<co=ff0000>{}</co>", AppData::LT(text));
}

// Where the player gets each type of point; index: type
constexpr std::string_view kSources[] = {"",
                                         "茂みと探検で手に入ります",
                                         "木とやなぎ畑で取れます",
                                         "畑と木の実で取れます",
                                         "岩と鉱山で取れます",
                                         "歌う岩とヘザー畑で取れます"};

int HeightOf(const Entity* chip) {
    return chip && chip->hasMapChip() ? chip->mapChip().GetData().height : 0;
}

}  // namespace

// ---- Panels

void ChipPlaceSystem::Draw(Graphics& g) {
    const int step = world_.map().stepZ;
    auto [x, y] = PanelPoint();
    if (confirms_) {
        // The arrow points at the button that confirms.
        constexpr int kWidth = 116, kHeight = 22;
        int last = GameView::GetInstance().GetGameWidth() - kWidth - 1;
        int left = std::max(std::min(x - kWidth / 2, last), 1);
        const char* question = hasHouses_ ? "この位置でいいですか" : "家は建ちませんが？";
        DrawFukidashi(g, AppData::LT(question), AppData::ColorBlack, left, y + step - kHeight - 3,
                      kWidth, kHeight, x - left, kMiddle);
    } else {
        int cells = IsLaid() ? ghost_.CellCount() : 1;
        DrawChipCost(g, x, y + step / 2 + 12, cells, *chip_,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    }
    DrawButtons(g, x, y + step + 5, CanConfirm(), CanTurn());
    DrawBuildInfo(g, world_, 0, 0);
    DrawStock(g, x, y + step + 33);
    DrawHouseOwnerInfo(g, x, y + 72);
    DrawPopup(g, world_, end_.x, end_.y, *chip_, frame_, drags_, Trouble());
}

// The piece that was just put down is in the way, which is no refusal.
bool ChipPlaceSystem::ShowsNewPiece() const {
    return bought_ && (onlyPoints() || ghost_.WhyNot() != Refusal::None);
}

// What is wrong with the place or with the price
std::string ChipPlaceSystem::Trouble() const {
    // A path that has just begun on an older piece can go on from there.
    bool begins = drags_ && ghost_.cells.size() == 1;
    Refusal why = ghost_.WhyNot();
    if (ShowsNewPiece()) return "";
    if (why == Refusal::Occupied && chip_->type == Chip::TYPE_DOOR)
        return InRed("その壁のそばに家具があります");
    if (why != Refusal::None && !(begins && why == Refusal::SameAlready))
        return Explain(world_, why, ghost_.Refused()->at);
    if (ExceedsWarehouses())
        return InRed(drags_ ? "この街のランクには広すぎます" : "先に街のランクを上げましょう");
    if (chip_->type == Chip::TYPE_ENTRANCE && IsWalledIn(end_))
        return AsWarning("戸の前に物があります。<br>人は柵をまたいで入ります");
    if (std::string elsewhere = ExplainHouse(world_, end_, *chip_); !elsewhere.empty())
        return elsewhere;
    // Without a gate it would be of no use: DrawPopup says so, before the player pays for it.
    if (LacksGate(world_, end_, *chip_)) return "";
    std::string shortage = ExplainShortage(IsLaid() ? ghost_.CellCount() : 1, *chip_);
    auto isOutside = [&](const Mark& cell) {
        return world_.system<TownSystem>().IsOutOfTownTerritory(cell.at.x, cell.at.y);
    };
    if (shortage.empty() && chip_->category == Chip::CATEGORY_RECLAIM &&
        std::ranges::any_of(ghost_.cells, isOutside))
        return AsWarning("街の外なので<br>まだ何も建てられません");
    // The player has read the rest at the first corner.
    if (drags_) return shortage.substr(0, shortage.find("<br>"));
    if (const auto& towns = world_.system<TownSystem>(); chip_->needsConstruction() &&
                                                         shortage.empty() && towns.currentTown() &&
                                                         towns.residentsCount() == 0)
        return AsWarning("建てる人がまだ住んでいません");
    if (shortage.empty() && chip_->facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND) &&
        !GivesNewLand(world_, *chip_, ghost_.area))
        return AsWarning("ここでは街は広がりません");
    return shortage;
}

std::string ChipPlaceSystem::AsWarning(std::string_view text) {
    return fmt::format("<co=b06000>{}</co>", AppData::LT(text));
}

std::string ChipPlaceSystem::Explain(World& world, Refusal why, Location at) {
    const Entity* there = MapSystem::GetMapChip(world, at.x, at.y, true);
    // An empty store looks like a floor.
    if (why == Refusal::Occupied && IsAlive(there) && there->hasFacility())
        return InRed(AppData::LT("<0>があります", AppData::LT(there->mapChip().GetData().name)));
    if (why == Refusal::NotCleared && IsAlive(there))  // paths in sand hardly show
        return InRed(fmt::format("{}: {}", AppData::LT(there->mapChip().GetData().name),
                                 AppData::LT(Reason(world, why))));
    return InRed(Reason(world, why));
}

bool ChipPlaceSystem::LacksGate(World& world, Location at, const Chip& chip) {
    return LeadsFromBarrier(chip) && Around(world, at, chip, kBarrierEntrance).empty();
}

std::string ChipPlaceSystem::ExplainHouse(World& world, Location at, const Chip& chip,
                                          const Entity* carried) {
    const Entity* land = LandSystem::GetLandHits(world, at.x, at.y);
    if (!land) return "";
    if (LandSystem::IsSpareBed(land->land(), chip, carried)) {
        const Chip* lodgers = Data::mapChipData.First([](const Chip& bed) {
            return bed.category == Chip::CATEGORY_BED && bed.isFound() &&
                   bed.facilityData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE);
        });
        std::string text = AsWarning(AppData::LT("家主のベッドはもうあります"));
        return lodgers ? text + "<br>" + AppData::LT("下宿人には：<0>", AppData::LT(lodgers->name))
                       : text;
    }
    if (IsFullFor(land->land(), chip, carried))
        return AsWarning(Reason(world, Refusal::HouseTooSmall));
    if (IsOfUseIn(land->land().houseData(), chip))
        return IsSecond(land->land(), chip, carried)
                   ? AsWarning(AppData::LT("この家にはもうあります"))
                   : "";
    if (chip.category == Chip::CATEGORY_REGISTER) return AsWarning(Reason(world, Refusal::NoShop));
    constexpr size_t kMost = 2;  // there is no room for more
    List<std::string> right;
    for (const HouseData& house : Data::houseData)
        if (IsOfUseIn(house, chip)) right.push_back(AppData::LT(house.name));
    if (right.empty()) return "";
    if (right.size() > kMost) right.resize(kMost), right.push_back("…");
    return AsWarning(AppData::LT("<0>に置くものです", StringUtil::Join(" / ", right)));
}

std::string ChipPlaceSystem::ExplainShortage(int cells, const Chip& chip) {
    for (const Cost& cost : GetCosts(cells, chip)) {
        if (AppData::CheckCost(cost) || cost.Currency != AppData::CURRENCY_POINT) continue;
        std::string missing =
            AppData::LT("<0>が足りません", AppData::LT(Param::Names[cost.PointType]));
        if (size_t(cost.PointType) >= std::size(kSources)) return InRed(missing);
        return InRed(missing) + "<br>" + AppData::LT(kSources[size_t(cost.PointType)]);
    }
    return "";
}

Pos ChipPlaceSystem::PanelPoint() const {
    Rect area = ghost_.area;
    // Above the front cell: the rest of a field, or the picture of a building
    int tall = world_.map().stepZ * (area.width + area.height - 2) / 2;
    if (chip_->layer != MapChipData::LAYER_BOTTOM)
        tall = -GetSpriteRect(Sprites(AppData::ResourceSet(chip_->res)), chip_->seb).y;
    if (chip_->type == Chip::TYPE_ENTRANCE && IsAlive(land_)) {  // all its sides can be touched
        area = land_->land().ToRect();
        tall = world_.map().stepZ * (area.width + area.height) / 2;
    }
    Location front{area.Right() - 1, area.Bottom() - 1};
    return InView(world_, game::PanelPoint(world_, front, tall, IsLaid() ? kBesideLine : 0));
}

Pos ChipPlaceSystem::InView(World& world, Pos panel) {
    constexpr int kHalfWidth = 53, kBelow = 75;
    const GameView& view = GameView::GetInstance();
    return {std::clamp(panel.x, kHalfWidth, view.GetGameWidth() - kHalfWidth),
            std::min(panel.y, view.GetGameHeight() - world.map().stepZ - kBelow)};
}

void ChipPlaceSystem::DrawButtons(Graphics& g, int x, int y, bool placable,
                                  std::optional<bool> rotatable) {
    const struct {
        int x, frame, key;
        bool works;
    } row[] = {{-51, 2, KEYID_SOFT3, true},
               {-12, 0, KEYID_SELECT, placable},
               {27, 3, KEYID_USER1, rotatable.value_or(false)}};
    for (auto [dx, frame, key, works] : row)
        if (key != KEYID_USER1 || rotatable)
            DrawTouchButton(
                g, Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_PLACE_BUTTONS, x + dx, y,
                {.kind = ID_KEYCLICK, .value = key, .sprite = {.frame = frame}, .dark = !works});
}

void ChipPlaceSystem::DrawBuildInfo(Graphics& g, World& world, int x, int y) {
    constexpr int kPanel = 133;
    DrawSprite(g, Sprites(AppData::RSRES_GAME), kPanel, x, y, {.frame = 0});
    int sites = world.system<ConstructionSystem>().GetConstructionCount();
    int most = GetCurrentConstructMax();
    g.SetColor(AppData::ColorWhite);
    g.DrawString(AppData::LT("工事"), x + 4, y + 4);
    g.SetColor(sites < most ? AppData::ColorWhite : AppData::ColorRed);
    g.DrawString(fmt::format("{}/{}", sites, most), x + 64, y + 4);
}

void ChipPlaceSystem::DrawStock(Graphics& g, int x, int y) {
    const FacilityData& facility = chip_->facilityData();
    if (facility.infiniteStock()) return;
    int left = facility.stock();
    bool enough = left >= 1;
    if (drags_) {
        int needed = GetRequiredStock(ghost_.CellCount(), *chip_);
        enough = left >= needed;
        left = std::max(left - needed, 0);
    }
    DrawAmount(g, AppData::LT("x<0>", left), enough, x, y,
               {Graphics::ANCHOR_CENTER, Digits::Light});
}

void ChipPlaceSystem::DrawHouseOwnerInfo(Graphics& g, int x, int y) {
    constexpr int kHeight = 14;
    bool isCovered = y + kHeight > GameView::GetInstance().GetGameHeight() - kAssistPopupHeight;
    if (chip_->type != Chip::TYPE_FURNITURE || isCovered) return;
    const Entity* land = LandSystem::GetLandHits(world_, end_.x, end_.y);
    const Entity* owner = land ? land->land().owner() : nullptr;
    if (!IsAlive(owner)) return;
    const HumanComponent& human = owner->human();
    std::string text = AppData::LT(human.job().name) + "  " + AppData::LT("<0>さん", human.name);
    g.PushFont(10);
    int width = int(g.StringWidth(text)), most = GameView::GetInstance().GetGameWidth() - width - 4;
    int left = std::clamp(x - (width + 4) / 2, 0, std::max(most, 0));
    DrawBox(g, left, y, width + 4, kHeight, {AppData::Rgb(0, 12, 25)});
    g.SetColor(AppData::ColorWhite);
    g.DrawString(text, left + 2, y + 7, Graphics::ANCHOR_MIDDLE);
    g.PopFont();
}

void ChipPlaceSystem::DrawPopup(Graphics& g, World& world, int xi, int yi, const Chip& chip,
                                int frame, bool isRangeMode, std::string_view trouble) {
    std::string name = AppData::LT(chip.name), line = AppData::LT(chip.GetExplain());
    if (chip.type == Chip::TYPE_ROAD) {
        line = AppData::LT(isRangeMode ? "どこまで敷きますか" : "どこから敷きますか");
        if (isRangeMode && !trouble.empty() && trouble.find("<br>") == trouble.npos) name = line;
    }
    if (!trouble.empty())
        line = trouble;
    else if (chip.category == Chip::CATEGORY_SIGNBOARD &&
             Around(world, {xi, yi}, chip, kSignposts).empty())
        line = AppData::LT("<co=ff0000>近くに看板がありません</co>");
    else if (LacksGate(world, {xi, yi}, chip))
        line = AppData::LT("<co=ff0000>近くに防壁玄関がありません</co>");
    DrawAssistPopup(g, frame, fmt::format("{}<br>{}", name, line));
}

// ---- On the ground

void ChipPlaceSystem::DrawInCells(Graphics& g, World& world, const std::vector<Location>& cells,
                                  const DrawCell& draw) {
    for (Location cell : cells) {
        Pos p = ViewPoint(world, cell);
        draw(g, p.x, p.y, MapSystem::GetMapChip(world, cell.x, cell.y, true));
    }
}

Rect ChipPlaceSystem::NewLand(const Chip& chip, const Rect& area) {
    const FacilityData& facility = chip.facilityData();
    if (!facility.Check(FacilityData::FLAG_TOWN_AREA_EXPAND) || facility.validRange <= 0) return {};
    return RectUtil::GetRangeRect(area.x, area.y, area.width, area.height, facility.validRange);
}

void ChipPlaceSystem::DrawDynamic(Graphics& g) {
    DrawCandidates(g);
    if (ShowsNewPiece()) return;
    DrawArea(g, world_, NewLand(*chip_, ghost_.area));
    auto mark = [&](const Mark& cell, bool first) {
        Pos p = GroundPoint(world_, cell.at);
        // Of a row of fields, only whole ones are built.
        bool isBuilt = !drags_ || std::ranges::any_of(ghost_.blocks, [&](const Rect& block) {
            return block.Contains(cell.at.x, cell.at.y);
        });
        bool begins = first && ghost_.cells.size() == 1 && cell.why == Refusal::SameAlready;
        bool free = begins || (cell.why == Refusal::None && isBuilt);
        DrawMark(g, p.x, p.y, !free ? CellMark::Blocked : first ? CellMark::First : CellMark::Free);
    };
    auto drawGhost = [&] {
        for (const Rect& block : ghost_.blocks) DrawGhost(g, world_, *chip_, block, dir_);
        DrawCarpetWalls(g, world_, *chip_, ghost_.blocks);
    };
    bool lies = chip_->layer == Chip::LAYER_BOTTOM;  // marks would cover the foot of a building
    if (lies) drawGhost();
    Rect first = drags_ ? Footprint::Alone(*chip_, start_, dir_) : Rect{};
    for (const Mark& cell : ghost_.cells) mark(cell, first.Contains(cell.at.x, cell.at.y));
    for (const Mark& cell : ghost_.ring) mark(cell, false);
    if (!lies) drawGhost();
    if (chip_->type == Chip::TYPE_ENTRANCE) {
        DrawFrontDoor(g, world_, end_);
        if (ghost_.hasRoom && IsWalledIn(end_)) {
            Pos p = GroundPoint(world_, end_);
            int bob = frame_ / 10 % 2;
            DrawFukidashi(g, AppData::LT("通れない"), AppData::ColorOrange, p.x - 28,
                          p.y - 34 + bob, 56, 18, 28, kMiddle);
        }
    }
    DrawWaypoints(g);
}

// Marks the places where an entrance can go.
void ChipPlaceSystem::DrawCandidates(Graphics& g) {
    auto offer = [&](Location at, int type) {
        const Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, true);
        if (!IsAlive(chip) || chip->mapChip().GetData().type != type) return;
        if (!CheckPlace(world_, at.x, at.y, Direction::UP, chip_) &&
            !CheckPlace(world_, at.x, at.y, Direction::RIGHT, chip_))
            return;
        Pos p = ViewPoint(world_, at);
        DrawMark(g, p.x, p.y, CellMark::Candidate);
    };
    if (chip_->type == Chip::TYPE_ENTRANCE && IsAlive(land_)) {
        const LandComponent& land = land_->land();
        for (Location at : CellUtil::GetRect(land.xi, land.yi, land.width, land.height, true))
            offer(at, Chip::TYPE_LAND_BOUNDARY);
    }
    if (chip_->type == Chip::TYPE_BARRIER_ENTRANCE)
        for (const Entity& e : world_.GetSubSet(ComponentType::Facility))
            if (e.hasMapChip() && e.hasCell() && e.mapChip().GetData().type == Chip::TYPE_BARRIER)
                offer({e.cell().xi, e.cell().yi}, Chip::TYPE_BARRIER);
}

void ChipPlaceSystem::DrawGhost(Graphics& g, World& world, const Chip& chip, const Rect& block,
                                int dir) {
    bool large = chip.sizeWidth > 1 || chip.sizeHeight > 1;
    Rect cells = large ? Rect{block.Right() - 1, block.Bottom() - 1, 1, 1} : block;
    g.PushRenderMode(Graphics::OP_ADD, 192, 63);
    for (Location at : CellUtil::GetRange(cells, Direction::DOWN)) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (!ground) continue;
        const Entity* wall =
            chip.type == Chip::TYPE_DOOR ? WallPlaceSystem::SeenWall(*ground, dir) : nullptr;
        Pos p = ViewPoint(world, wall ? At(*wall) : at);
        if (wall) dir = wall->direction().dir;
        DrawSprite(g, Sprites(AppData::ResourceSet(chip.res)), chip.seb, p.x,
                   p.y - HeightOf(ground),
                   {.frame = 0,
                    .layer = chip.rotation == Chip::ROTATION_NONE ? 0 : dir,
                    .picture = chip.img});
    }
    g.PopRenderMode();
}

void ChipPlaceSystem::DrawCarpetWalls(Graphics& g, World& world, const Chip& carpet,
                                      const std::vector<Rect>& blocks) {
    if (carpet.type != Chip::TYPE_FLOOR) return;
    auto isCovered = [&](Location at) {
        return std::ranges::any_of(blocks,
                                   [&](const Rect& block) { return block.Contains(at.x, at.y); });
    };
    auto draw = [&](Location at, int dir, const WallData& looks) {
        Pos p = ViewPoint(world, at);
        const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
        DrawSprite(g, Sprites(AppData::RSRES_WALL), looks.seb, p.x,
                   p.y - HeightOf(floor) - carpet.height,
                   {.frame = 0, .layer = dir, .picture = looks.img});
    };
    g.PushRenderMode(Graphics::OP_ADD, 192, 63);
    for (const Rect& block : blocks)
        for (Location at : CellUtil::GetRange(block, Direction::DOWN)) {
            const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
            if (!IsAlive(floor)) continue;
            const Entities going = WallPlaceSystem::WallsOfSameRoom(*floor, carpet);
            for (int dir : Direction::DIRECTIONS) {
                Location next{at.x + Direction::OFFSETS[dir].x, at.y + Direction::OFFSETS[dir].y};
                bool isFront = dir == Direction::RIGHT || dir == Direction::DOWN;
                if (Entity* wall = WallPlaceSystem::GetWall(*floor, dir);
                    isFront && wall && !isCovered(next) && !Contains(going, wall))
                    draw(at, dir, WallPlaceSystem::WallsOf(*floor));  // the carpet lies behind it
                if (isCovered(next) || !WallPlaceSystem::EndsRoom(*floor, dir, carpet)) continue;
                const Entity* beyond = MapSystem::GetMapChip(world, next.x, next.y, false);
                if (isFront || beyond->mapChip().GetData().category != Chip::CATEGORY_HOME_FLOOR)
                    draw(at, dir, carpet.wallData());
                else if (int back = Direction::Invert(dir);
                         !WallPlaceSystem::GetWall(*beyond, back))
                    draw(next, back,
                         WallPlaceSystem::WallsOf(*beyond));  // one sees only the low one
            }
        }
    g.PopRenderMode();
}

// The entrance itself is only a doorstep.
void ChipPlaceSystem::DrawFrontDoor(Graphics& g, World& world, Location doorstep) {
    constexpr int kSingle = 1;
    Pos p = ViewPoint(world, doorstep);
    g.PushRenderMode(Graphics::OP_ADD, 255, 63);
    for (int dir : Direction::DIRECTIONS) {
        Location next{doorstep.x + Direction::OFFSETS[dir].x,
                      doorstep.y + Direction::OFFSETS[dir].y};
        const Entity* floor = MapSystem::GetMapChip(world, next.x, next.y, false);
        if (IsAlive(floor) && floor->mapChip().GetData().category == Chip::CATEGORY_HOME_FLOOR)
            DrawSprite(g, Sprites(AppData::RSRES_WALL),
                       WallPlaceSystem::DoorSprite(Direction::Invert(dir)), p.x, p.y,
                       {.frame = kSingle});
    }
    g.PopRenderMode();
}

Entities ChipPlaceSystem::WallsInTheWay(World& world, const Chip& carpet,
                                        const std::vector<Rect>& blocks) {
    Entities walls;
    if (carpet.type != Chip::TYPE_FLOOR) return walls;
    for (const Rect& block : blocks)
        for (Location at : CellUtil::GetRange(block, Direction::DOWN))
            if (const Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
                IsAlive(floor))
                std::ranges::copy(WallPlaceSystem::WallsOfSameRoom(*floor, carpet),
                                  std::back_inserter(walls));
    return walls;
}

// Guests walk from signpost to signpost. Lines show which ones are near enough.
void ChipPlaceSystem::DrawWaypoints(Graphics& g) {
    bool isSignboard = chip_->category == Chip::CATEGORY_SIGNBOARD;
    if (!isSignboard && !LeadsFromBarrier(*chip_)) return;
    Pos from = ViewPoint(world_, end_);
    for (const Entity* to : Around(world_, end_, *chip_,
                                   isSignboard ? std::span<const int>(kReached) : kBarrierEntrance))
        DrawBallLine(g,
                     {.from = from, .to = AppData::ToScreenPos(to, true), .loopCounter = frame_});
    if (!isSignboard) return;
    int alpha = int((FastMath::Sin(frame_ % 18 * 20) + 1) * 0.5f * 127) + 128;
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255);
    for (auto [place, reaches] : waypoints_) {
        if (!IsAlive(place)) continue;
        Pos p = AppData::ToScreenPos(place, true);
        if (AppData::IsInOffscreen(p.x, p.y, 48, 48))
            DrawMark(g, p.x, p.y, reaches ? CellMark::Candidate : CellMark::Blocked);
    }
    g.PopRenderMode();
}

// Balls that move slowly from each point of the line to the next.
void ChipPlaceSystem::DrawBallLine(Graphics& g, const BallLine& line) {
    constexpr int kBall = 59, kStep = 20, kFrames = 10;
    int count = line.ballsNum;
    if (count == 0) {
        int length = int(std::hypot(line.to.x - line.from.x, line.to.y - line.from.y));
        count = std::max(line.ballsNumRate * (length / kStep) / 100, 1);
    }
    int step = line.loopCounter % kFrames;
    for (int i = 0; i < count - 1; i++) {
        float way = float(i) + float(step) / kFrames;
        way /= float(count - 1);
        float x = float(line.from.x) + way * float(line.to.x - line.from.x);
        float y = float(line.from.y) + way * float(line.to.y - line.from.y);
        int alpha = 255;
        if (line.fades && i == 0) alpha = Graph::Easing(0, 255, kFrames, step, 100);
        if (line.fades && i == count - 2) alpha = Graph::Easing(255, 0, kFrames, step, -100);
        if (alpha < 255) g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawSprite(g, Sprites(AppData::RSRES_GAME), kBall, x, y, {.frame = line.frame});
        if (alpha < 255) g.PopRenderMode();
    }
}

}  // namespace game
