#include "game/map/chip_place_system.h"

#include <algorithm>
#include <cmath>

#include "base/cell_util.h"
#include "base/numbers.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/currency.h"
#include "game/main/game_form.h"
#include "game/main/number_text.h"
#include "game/main/sound.h"
#include "game/map/construction_system.h"
#include "game/map/map_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/amount.h"
#include "game/screens/widgets/assistant.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"

// The mode in which the player places things.
namespace game {
namespace {

using Chip = MapChipData;
constexpr int kNoFacility = 19;  // an event

GameForm& Town() { return Deref(AppData::Get().frmGame_.get()); }

bool IsDragged(const Chip& chip) {
    return chip.type != Chip::TYPE_ENTRANCE &&
           chip.Check(Chip::FLAG_STRAIGHT_SELECT | Chip::FLAG_RANGE_SELECT);
}
int Block(const Chip& chip) { return chip.unitWidth * chip.unitHeight; }
int UnitsOf(int cells, const Chip& chip) { return std::max(cells / Block(chip), 1); }

}  // namespace

int ChipPlaceSystem::GetCurrentConstructMax() {
    constexpr int kBuilders = 4;
    return kBuilders;
}

void ChipPlaceSystem::OnEnabled() {
    BasePauseSystem::OnEnabled();
    dir_ = 0;
    drags_ = confirms_ = false;
    world_.AddEventHandler<&ChipPlaceSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
}

void ChipPlaceSystem::OnDisabled() {
    BasePauseSystem::OnDisabled();
    chip_ = nullptr;
    drags_ = confirms_ = false;
    world_.RemoveEventHandler<&ChipPlaceSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
}

// Whoever takes hold of the ghost moves it, not the view.
void ChipPlaceSystem::OnCameraTouch(const Vector2D<int>& point) {
    if (!chip_) return;
    const MapComponent& map = world_.map();
    Location cell =
        Coordinate::IsometricToCellLocation(float(point.x), float(point.y), map.stepX, map.stepZ);
    Rect ghost{end_.x - 1, end_.y - 1, chip_->sizeWidth * chip_->unitWidth + 2,
               chip_->sizeHeight * chip_->unitHeight + 2};
    if (!ghost.Contains(cell.x, cell.y)) return;
    Town().touchBuildDrag_ = true;
    Town().touchDragCamera_ = false;
}

std::vector<Location> ChipPlaceSystem::GetRange() const {
    Location at = confirms_ ? start_ : end_;
    int width = chip_->sizeWidth * chip_->unitWidth, height = chip_->sizeHeight * chip_->unitHeight;
    if (drags_) {
        int dx = end_.x - start_.x, dy = end_.y - start_.y;
        bool line = chip_->Check(Chip::FLAG_STRAIGHT_SELECT);
        bool across = std::abs(dx) > std::abs(dy);
        at = {dx >= 1 ? start_.x : end_.x, dy >= 1 ? start_.y : end_.y};
        width = chip_->unitWidth + std::abs(dx), height = chip_->unitHeight + std::abs(dy);
        if (line && across) at.y = start_.y, height = 1;
        if (line && !across) at.x = start_.x, width = 1;
    }
    return CellUtil::GetRange(at.x, at.y, width, height, dir_);
}

std::vector<Location> ChipPlaceSystem::GoodCells() const {
    std::vector<Location> cells = GetRange();
    std::erase_if(cells, [&](Location at) { return !CheckPlace(world_, at.x, at.y, dir_, chip_); });
    return cells;
}

bool ChipPlaceSystem::CanPlace() const {
    int good = int(GoodCells().size()), all = int(GetRange().size()), block = Block(*chip_);
    if (good < block * chip_->sizeWidth * chip_->sizeHeight || good % block != 0) return false;
    return (drags_ || good == all) && HallHasRoom();
}

bool ChipPlaceSystem::HallHasRoom() const {
    if (chip_->category != Chip::CATEGORY_TOWN_HALL) return true;
    const Chip* ring = Chip::FirstDataCategoryOf(Chip::CATEGORY_TOWNHALL_BOUNDARY);
    Location at = confirms_ ? start_ : end_;
    return std::ranges::all_of(
        CellUtil::GetRect(at.x - 1, at.y - 1, chip_->sizeWidth + 2, chip_->sizeHeight + 2, false),
        [&](Location cell) { return CheckPlace(world_, cell.x, cell.y, dir_, ring); });
}

void ChipPlaceSystem::FollowCursor() {
    const MapComponent& map = world_.map();
    Pos cursor = GameForm::GetCursor();
    end_ =
        Coordinate::IsometricToCellLocation(float(cursor.x), float(cursor.y), map.stepX, map.stepZ);
    int width = chip_->unitWidth, height = chip_->unitHeight;
    if (dir_ % 2 == 1) std::swap(width, height);
    if (drags_) {  // whole blocks
        end_.x += (end_.x - start_.x + 1) % width;
        end_.y += (end_.y - start_.y + 1) % height;
    }
    end_.x -= width / 2, end_.y -= height / 2;
}

void ChipPlaceSystem::Update(int) {
    frame_++;
    FollowCursor();
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyPulse(KEY_SELECT))
        Select();
    else if (canvas.CheckKeyPulse(KEY_USER1))
        Turn();
}

void ChipPlaceSystem::Turn() {
    if (chip_->rotation == Chip::ROTATION_2_WAY)
        dir_ = dir_ == Direction::RIGHT ? Direction::DOWN : Direction::RIGHT;
    else if (chip_->rotation == Chip::ROTATION_4_WAY)
        dir_ = (dir_ + 1) % 4;
}

void ChipPlaceSystem::Select() {
    if (world_.system<ConstructionSystem>().GetConstructionCount() >= GetCurrentConstructMax())
        return Toast::Add("工事数が最大です");
    if (IsDragged(*chip_)) return SelectRange();
    if (chip_->category == Chip::CATEGORY_TOWN_HALL) return SelectHall();
    if (!CanPlace()) return;
    Buy(Block(*chip_), [this, at = end_] {
        return PlaceChip(world_, {.xi = at.x,
                                  .yi = at.y,
                                  .dir = dir_,
                                  .chip = chip_,
                                  .range = GetRange(),
                                  .constructStart = true,
                                  .animation = true});
    });
}

// Where a town begins is asked twice.
void ChipPlaceSystem::SelectHall() {
    if (!CanPlace()) return;
    if (!confirms_) {
        start_ = end_;
        confirms_ = true;
        return;
    }
    Buy(1, [this] {
        bool placed = PlaceChip(world_, {.xi = start_.x,
                                         .yi = start_.y,
                                         .dir = dir_,
                                         .chip = chip_,
                                         .range = GetRange(),
                                         .constructStart = true,
                                         .animation = true});
        confirms_ = false;
        return placed;
    });
}

void ChipPlaceSystem::SelectRange() {
    if (!drags_) {
        if (!CheckPlace(world_, end_.x, end_.y, dir_, chip_)) return;
        start_ = end_;
        drags_ = true;
        return;
    }
    std::vector<Location> cells = GoodCells();
    if (!CanPlace()) return;
    Buy(int(cells.size()), [this, cells] {
        drags_ = false;
        // One field for each block, not for each cell.
        int block = Block(*chip_);
        bool placed = false;
        for (size_t i = 0; i + block <= cells.size(); i += size_t(block))
            placed |= PlaceChip(
                world_, {.xi = cells[i].x,
                         .yi = cells[i].y,
                         .dir = dir_,
                         .chip = chip_,
                         .range = {cells.begin() + long(i), cells.begin() + long(i) + block},
                         .constructStart = true,
                         .animation = true});
        return placed;
    });
}

void ChipPlaceSystem::Buy(int cells, std::function<bool()> place) {
    FacilityData& facility = chip_->facilityData();
    int units = UnitsOf(cells, *chip_);
    if (!facility.CheckStock(units)) {
        AppData::ExecEvent(kNoFacility, nullptr, chip_->name);
        return;
    }
    std::vector<Cost> costs;
    auto add = [&](int cost, int type) {
        if (cost > 0) costs.push_back({cost * units, AppData::CURRENCY_POINT, type});
    };
    add(facility.GetFirstCost(), facility.GetFirstCostType());
    add(facility.GetSecondCost(), facility.GetSecondCostType());
    AppData::Push(CreatePayCost(
        [=, this, &facility, place = std::move(place)] {
            if (!place()) return false;
            if (!facility.infiniteStock()) facility.SubStock(units);
            AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
            if (chip_->type == Chip::TYPE_ENTRANCE || chip_->category == Chip::CATEGORY_TOWN_HALL)
                End();
            return true;
        },
        std::move(costs)));
}

void ChipPlaceSystem::End() { Town().ChangeState(GameForm::STATE_MAIN); }

// ---- The picture

void ChipPlaceSystem::Draw(Graphics& g) {
    constexpr int kButtons = 13, kQuestion = 82;
    constexpr struct {
        int x, frame, key;
    } kRow[] = {{-51, 2, KEYID_SOFT3}, {-12, 0, KEYID_SELECT}, {27, 3, KEYID_USER1}};
    const MapComponent& map = world_.map();
    Location at = confirms_ ? start_ : end_;
    Pos point = Coordinate::CellLocationToIsometric(
        at.x + chip_->sizeWidth - 1, at.y + chip_->sizeHeight - 1, map.stepX, map.stepZ);
    const PositionComponent& camera = Deref(world_.camera()).position();
    int scale = Town().GetScale();
    int x = (point.x - ToInt(camera.x)) * scale / 100,
        y = (point.y - ToInt(camera.y)) * scale / 100;
    if (confirms_) {
        DrawSprite(g, Sprites(AppData::RSRES_GAME), kQuestion, x, y);
        g.SetColor(AppData::ColorBlack);
        g.DrawString(AppData::LT("この位置でいいですか"), x, y + 9,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    } else {
        int cells = IsDragged(*chip_) ? int(GoodCells().size()) : 1;
        DrawChipCost(g, x, y + map.stepZ / 2 + 12, UnitsOf(cells, *chip_), *chip_,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    }
    bool good = CanPlace();
    for (auto [dx, frame, key] : kRow)
        DrawTouchButton(g, Sprites(AppData::RSRES_GAME2), kButtons, x + dx, y + map.stepZ + 5,
                        {.kind = ID_KEYCLICK,
                         .value = key,
                         .sprite = {.frame = frame},
                         .dark = (key == KEYID_SELECT && !good) ||
                                 (key == KEYID_USER1 && chip_->rotation == Chip::ROTATION_NONE)});
    DrawAssistPopup(g, frame_,
                    fmt::format("{}<br>{}", AppData::LT(chip_->name),
                                drags_              ? AppData::LT("どこまで敷きますか")
                                : IsDragged(*chip_) ? AppData::LT("どこから敷きますか")
                                                    : AppData::LT(chip_->GetExplain())));
}

// A marker under each cell tells where it may stand; the ghost is there only if it could.
void ChipPlaceSystem::DrawDynamic(Graphics& g) {
    enum Marker { kFirst = 7, kFree = 9, kBlocked = 10 };
    const MapComponent& map = world_.map();
    const PositionComponent& camera = Deref(world_.camera()).position();
    ResourceManager& marks = Sprites(AppData::RSRES_GAME2);
    auto pointOf = [&](Location at) {
        Pos p = Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ);
        const Entity* ground = MapSystem::GetMapChip(world_, at.x, at.y, false);
        int height = ground ? MapSystem::GetHeight(ground) : 0;
        return Pos{p.x - ToInt(camera.x), p.y - ToInt(camera.y) - height};
    };
    auto mark = [&](Location at, const Chip* chip) {
        Pos p = pointOf(at);
        DrawSprite(g, marks, 0, p.x, p.y,
                   {.frame = CheckPlace(world_, at.x, at.y, dir_, chip) ? kFree : kBlocked});
    };
    Location at = confirms_ ? start_ : end_;
    if (chip_->category == Chip::CATEGORY_TOWN_HALL)
        for (Location cell : CellUtil::GetRect(at.x - 1, at.y - 1, chip_->sizeWidth + 2,
                                               chip_->sizeHeight + 2, false))
            mark(cell, Chip::FirstDataCategoryOf(Chip::CATEGORY_TOWNHALL_BOUNDARY));
    std::vector<Location> cells = GetRange();
    for (Location cell : cells) mark(cell, chip_);
    if (!CanPlace()) return;
    bool large = chip_->sizeWidth > 1 || chip_->sizeHeight > 1;
    g.PushRenderMode(Graphics::OP_ADD, 160, 95);
    for (Location cell : cells) {
        if (large && cell != Location{at.x + chip_->sizeWidth - 1, at.y + chip_->sizeHeight - 1})
            continue;
        Pos p = pointOf(cell);
        int layer = chip_->rotation == Chip::ROTATION_NONE ? 0 : dir_;
        DrawSprite(g, Sprites(AppData::ResourceSet(chip_->res)), chip_->seb, p.x, p.y,
                   {.frame = 0, .layer = layer, .picture = chip_->img});
    }
    g.PopRenderMode();
}

}  // namespace game
