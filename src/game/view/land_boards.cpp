#include "game/town/land_boards.h"

#include <algorithm>

#include "app/touch.h"
#include "base/cell_util.h"
#include "base/deref.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/button_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/effect_factories.h"
#include "game/view/game_view.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"
#include "language/language.h"

// The boards, marks and buttons of plots, and what a touch on a plot does.
namespace game {
namespace {

constexpr int kWidth = 102, kHeight = 30;  // of a board

// The board is centred over the plot, or moved to the left so that the main menu does not cover it.
int BoardLeft(int middle) {
    int zoom = AppData::Get().frmGame_->GetScale();
    int view = GameView::GetInstance().GetGameWidth() * 100 / zoom;
    int left = middle - kWidth / 2;
    return middle < view ? std::min(left, view - MenuSystem::kColumn * 100 / zoom - kWidth) : left;
}

enum Board { kGive, kRemove, kEntrance };
void DrawLandBoard(Graphics& g, Board board, int value, int x, int y, std::string_view text) {
    constexpr int kBoard = 74;
    if (!AppData::IsInOffscreen(x, y, kWidth, kHeight)) return;
    DrawTouchButton(
        g, Sprites(AppData::RSRES_GAME2), kBoard, x, y,
        {.kind = ID_BUTTON, .value = value, .sprite = {.frame = board}, .inWorld = true});
    g.SetColor(AppData::ColorBlack);
    g.DrawString(text, x + 61, y + 15, kMiddle);
}

// Moves the board up or down until it hides none of the others, whichever is nearer. If it would
// lie under the town's panel above, it moves down, but stays near its plot.
void Clear(const std::vector<Rect>& others, Rect& board) {
    auto move = [&](bool isUp) {
        Rect moved = board;
        auto hides = [&](const Rect& other) { return RectUtil::Overlap(moved, other); };
        for (auto other = std::ranges::find_if(others, hides); other != others.end();
             other = std::ranges::find_if(others, hides))
            moved.y = isUp ? other->y - moved.height : other->Bottom();
        return moved;
    };
    // The panel is on the right, and some buttons are on the left. Between them a sign may be cut.
    constexpr int kPanel = 128, kPanelHeight = 62, kCut = 15;
    int zoom = AppData::Get().frmGame_->GetScale();
    Rect above = move(true), below = move(false), shown = above.Scaled(zoom);
    bool isBetween = shown.x > MenuSystem::kCorner &&
                     shown.Right() < GameView::GetInstance().GetGameWidth() - kPanel;
    int top = isBetween ? -kCut : kPanelHeight;
    if (shown.y < top && board.Scaled(zoom).Bottom() > top) {
        board.y = std::max(board.y, (top * 100 + zoom - 1) / zoom);
        below = move(false);
        if (below.y <= board.y + 2 * kHeight) board = below;
    } else {
        board = below.y - board.y < board.y - above.y ? below : above;
    }
}

bool HasBoard(const Entity& land) {
    return land.land().Check(LandComponent::FLAG_GIVE | LandComponent::FLAG_PLACE_ENTRANCE);
}

Rect BoardOf(World& world, const LandComponent& plot) {
    const MapComponent& map = world.map();
    Pos middle = AppData::ToScreenPos(world, (plot.xi + plot.width / 2) * map.stepX, 0,
                                      (plot.yi + plot.height / 2) * map.stepZ, true);
    return {BoardLeft(middle.x), middle.y - 30 - map.stepZ, kWidth,
            plot.Check(LandComponent::FLAG_GIVE) ? kHeight * 2 - 1 : kHeight};
}

bool IsInTown(const Entity& land) {
    const auto& towns = land.world().system<TownSystem>();
    Rect plot = land.land().ToRect();
    for (int y = plot.y; y < plot.Bottom(); y++)
        for (int x = plot.x; x < plot.Right(); x++)
            if (!towns.IsTownTerritory(x, y)) return false;
    return true;
}

// Drawn above the small menu of a plot: the town, the house, and the owner.
void DrawLandHeader(Graphics& g, const Entity& land, int x, int y) {
    const LandComponent& plot = land.land();
    g.SetColor(AppData::ColorBlack);
    g.PushFont(10);
    auto drawLine = [&](std::string_view left, const std::string& right, int top) {
        g.DrawString(right, x + 155, top, Graphics::ANCHOR_RIGHT);
        g.DrawText(left, x + 4, top, 145 - g.StringWidth(right), kTopLeft);
    };
    const Entity* town = LandSystem::FindTown(land);
    drawLine(town ? town->town().name : "", Language::LT(plot.houseData().name), y + 4);
    if (IsAlive(plot.owner())) {
        const HumanComponent& owner = plot.owner()->human();
        drawLine(owner.job().name, Language::LT("<0>さん", owner.name), y + 18);
    }
    g.PopFont();
}

}  // namespace

std::optional<Rect> LandSystem::GetBoardArea(const Entity& land) const {
    if (!HasBoard(land)) return {};
    std::vector<Rect> taken = ButtonsAboveHalls(world_);
    if (const auto* energy = world_.findSystem<StaminaSystem>())
        for (const auto& balloon : energy->GetBalloons()) taken.push_back(balloon.area);
    for (const Entity* other : GetLandsInView(world_)) {
        if (!HasBoard(*other)) continue;
        Rect board = BoardOf(world_, other->land());
        Clear(taken, board);
        if (other == &land) return board;
        taken.push_back(board);
    }
    return BoardOf(world_, land.land());
}

std::string LostWithHouse(const Entity& land) {
    for (const Entity* thing : land.land().furnitures)
        if (std::string lost = IsAlive(thing) ? DestructSystem::LostWith(*thing) : "";
            !lost.empty())
            return lost;
    return "";
}

std::string LostByLodgers(const Entity& land) {
    int lodgers = 0;
    std::string lost;
    for (const Entity* bed : land.land().furnitures) {
        if (!IsAlive(bed) || !bed->hasFacility() ||
            !bed->facility().GetData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE))
            continue;
        for (const Entity* lodger : bed->facility().EnumerateAssignedStaffs()) {
            if (lodger == land.land().owner()) continue;  // may sleep there, too
            lodgers++;
            lost = Language::LT("<0>さんの<1>もなくなります", lodger->human().name,
                                Language::LT(bed->mapChip().GetData().name));
        }
    }
    return lodgers > 1 ? Language::LT("下宿人<0>人の住まいもなくなります", lodgers) : lost;
}

std::string AskToClear(const Entity& land) {
    const LandComponent& plot = land.land();
    std::string question = Language::LT("土地を撤去しますか?");
    if (plot.isHouseSetupFinished() && IsAlive(plot.owner()))
        question += "<br>" + Language::LT("<0>さんの<1>もなくなります", plot.owner()->human().name,
                                          Language::LT(plot.houseData().name));
    std::string lost = LostWithHouse(land), homes = LostByLodgers(land);
    if (!lost.empty()) question += "<br>" + Language::LT("<0>は戻ってきません", lost);
    if (!homes.empty()) question += "<br>" + homes;
    // There is room for four lines. What is lost matters more than what is put away.
    if (!lost.empty() || !homes.empty()) return question;
    if (auto things = std::ranges::count_if(plot.furnitures, IsAlive); things > 0)
        question += "<br>" + Language::LT("家具<0>個は片付けます", int(things));
    else if (!plot.isHouseSetupFinished())
        question += "<br>" + Language::LT("使った材料は戻ってきません");
    return question;
}

SubFormRef MakeClearDialog(const Entity& land, std::function<void()> clear) {
    return MakeDialog(AskToClear(land), "いいえ\tはい",
                      [clear = std::move(clear)](int answer) {
                          if (answer == 1) clear();
                      },
                      {.toRead = 700});
}

List<Rect> BoardsInView(World& world) {
    int zoom = AppData::Get().frmGame_->GetScale();
    List<Rect> boards;
    for (const Entity* land : LandSystem::GetLandsInView(world))
        if (auto area = world.system<LandSystem>().GetBoardArea(*land))
            boards.push_back(area->Scaled(zoom));
    return boards;
}

void LandSystem::DrawDynamic(Graphics& g) {
    if (AppData::IsTopSubForm(TYPE_SUB_MENU)) return;  // its buttons would lie on the boards
    for (const Entity* land : GetLandsInView(world_)) {
        std::optional<Rect> area = GetBoardArea(*land);
        if (!area) continue;
        const LandComponent& plot = land->land();
        int x = area->x, y = area->y;
        if (plot.Check(LandComponent::FLAG_GIVE)) {
            DrawLandBoard(g, kGive, VALUE_LAND_GIVE | plot.id, x, y, "土地を与える");
            DrawLandBoard(g, kRemove, VALUE_UNASSIGNED_LAND_DESTRUCT | plot.id, x, y + kHeight - 1,
                          "撤去する");
        }
        if (plot.Check(LandComponent::FLAG_PLACE_ENTRANCE))
            DrawLandBoard(g, kEntrance, VALUE_LAND_PLACE_ENTRANCE | plot.id, x, y, "玄関を建てる");
    }
}

void LandSystem::HideInfoButton() {
    if (IsAlive(infoButton_)) infoButton_->Destroy();
    infoButton_ = nullptr;
}

void LandSystem::OnCameraTouch(const Vector2D<int>& point) {
    EnterLand(point);
    OfferMenu();
}

void LandSystem::OnCameraDrag(const Vector2D<int>& point) {
    EnterLand(point);
    const auto& town = AppData::Get().frmGame_;
    if (!town || !town->touchDragCamera_) HideInfoButton();  // the view flies to something else
}

void LandSystem::EnterLand(const Vector2D<int>& point) {
    Location cell = TouchedCell(world_, point);
    Entity* land = SearchLand(cell.x, cell.y);
    // A tall thing that stands before a plot is touched, not the plot.
    const Entity* seen = BuildingSeenAt(world_, point);
    if (land && seen && !IsInLand(seen->cell(), *land)) land = nullptr;
    if (land != currentLand_) {
        if (!land) world_.Send(EventType::CursorLeaveLand, currentLand_);
        HideInfoButton();
        currentLand_ = land;
        if (land) world_.Send(EventType::CursorEnterLand, land);
    }
    if (land) lastSelectLand_ = land;
}

// Shows the button for the menu of the current plot for a while.
void LandSystem::OfferMenu() {
    constexpr int kHideFrame = 100;
    if (!currentLand_ || world_.systemManager().isPause || IsAlive(infoButton_)) return;
    const auto* cursor = world_.findSystem<CursorRenderSystem>();
    if (cursor && IsAlive(cursor->GetCaught())) return;  // it would hide the followed person
    const LandComponent& plot = currentLand_->land();
    Entity* corner =
        MapSystem::GetMapChip(world_, plot.xi + plot.width - 1, plot.yi + plot.height - 1, true);
    if (!IsAlive(corner) || corner->hasConstruction() || !plot.isHouseSetupFinished()) return;
    infoButton_ = &world_.CreateButton({.seb = RESGAME2_SEB_PLACE_BUTTONS,
                                        .frame = 1,
                                        .id = ID_BUTTON,
                                        .value = VALUE_BUTTON | ButtonIds::LandInfo,
                                        .parent = corner,
                                        .offsetX = -12,
                                        .offsetY = -12});
    infoButton_->AddGarbage({.frame = kHideFrame}).On(Entity::FLAG_NOT_SERIALIZE);
}

void LandSystem::OnButtonTouch(const TouchEvent& e, Entity* button) {
    int value = ButtonSystem::GetClicked(e), number = TouchNumberOf(value);
    auto& towns = world_.system<TownSystem>();
    switch (TouchValueTypeOf(value)) {
        case VALUE_BUTTON: {
            if (number != ButtonIds::LandInfo || !IsAlive(button) || !IsAlive(lastSelectLand_))
                return;
            Entity* land = lastSelectLand_;
            if (Entity* town = FindTown(*land)) towns.SetCurrentTown(town);
            AppData::Push(CreateSubMenu({.x = ToInt(button->position().x) + 25,
                                         .y = ToInt(button->position().y) - 12,
                                         .ids = {std::begin(SubMenuIds::LandInfoMenuList),
                                                 std::end(SubMenuIds::LandInfoMenuList)},
                                         .draw = [land](Graphics& g, int x, int y) {
                                             if (IsAlive(land)) DrawLandHeader(g, *land, x, y);
                                         }}));
            return;
        }
        case VALUE_LAND_GIVE:
            if (Entity* land = SearchLand(number)) {
                if (!IsInTown(*land)) return Toast::Add("街の領域外です");
                towns.SetCurrentTown(FindTown(*land));
                AppData::Push(CreateResidentList(
                    {.mode = RESIDENT_LIST_MODE_LAND_GIVE, .land = land, .townSwitch = false}));
            }
            return;
        case VALUE_LAND_PLACE_ENTRANCE:
            if (Entity* land = SearchLand(number)) {
                towns.SetCurrentTown(FindTown(*land));
                ChangeToEntranceBuildState(*land);
            }
            return;
        case VALUE_UNASSIGNED_LAND_DESTRUCT:
            if (Entity* land = SearchLand(number))
                AppData::Push(MakeClearDialog(*land, [this, land] { DestroyLand(land); }));
            return;
    }
}

// Whether the fence has room for one more entrance
static bool HasRoomForEntrance(const MapChipData& entrance, const Entity& land) {
    const LandComponent& plot = land.land();
    auto fits = [&](Location at) {
        return std::ranges::any_of(Direction::DIRECTIONS, [&](int dir) {
            return ChipPlaceSystem::WhyNot(land.world(), at.x, at.y, dir, &entrance,
                                           plot.ToRect()) == Refusal::None;
        });
    };
    return std::ranges::any_of(CellUtil::GetRect(plot.xi, plot.yi, plot.width, plot.height, false),
                               fits);
}

void LandSystem::ChangeToEntranceBuildState(Entity& land) {
    const MapChipData* entrance = MapChipData::FirstDataTypeOf(MapChipData::TYPE_ENTRANCE);
    if (!entrance) return;
    if (!HasRoomForEntrance(*entrance, land))
        return Toast::Add(Language::LT("戸を付ける場所がもうありません"));
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.ChangeState(GameForm::STATE_BUILD);
    // The ghost of the entrance begins at the front of the house.
    const LandComponent& plot = land.land();
    town.LookAt({plot.xi + plot.width / 2, plot.yi + plot.height - 1});
    auto& placing = land.world().system<ChipPlaceSystem>();
    placing.SetSpecifiedLand(&land);
    placing.SetMapChipData(*entrance);
}

}  // namespace game
