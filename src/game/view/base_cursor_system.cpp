/*
 * Keeps the selected cell of an edit mode in step with the town's cursor and turns touches into
 * drags, confirmations or a new cursor position. While the mode is enabled, its handlers listen to
 * cursor and camera events; a touch on the selection sets the drag flags of the GameForm, and the
 * cell changes that follow update cursorLocation_ and mark a choice as made. The static functions
 * at the end draw panels, labels and lines and use none of this state.
 */
#include "game/view/base_cursor_system.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/town/land_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/cell_marks.h"
#include "game/view/cursor_render_system.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {

void BaseCursorSystem::Init(World&) { FollowCursor(); }

// Events do not reach a disabled mode, so the cursor may have moved since the last time.
// FollowCursor at the end reads its cell anew.
void BaseCursorSystem::OnEnabled() {
    BasePauseSystem::OnEnabled();
    isPointed_ = false;
    if (auto* cursor = world_.findSystem<CursorRenderSystem>())
        cursor->StopCatch();  // the selection would stay at the person whom the view follows
    world_.AddEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                  this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.AddEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
    FollowCursor();
}

// Undoes OnEnabled: each handler added there is removed here with the same method and event type,
// so a new one must be entered in both. Hide with an empty list brings back what the ghost had
// covered.
void BaseCursorSystem::OnDisabled() {
    BasePauseSystem::OnDisabled();
    Hide({});
    world_.RemoveEventHandler<&BaseCursorSystem::OnCursorCellChange>(EventType::CursorCellChange,
                                                                     this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraTouch>(EventType::CameraTouchDown, this);
    world_.RemoveEventHandler<&BaseCursorSystem::OnCameraClick>(EventType::CameraTouchClick, this);
}

void BaseCursorSystem::OnCursorCellChange(const Location&, const Location& to) {
    cursorLocation_ = to;
    const auto& town = AppData::Get().frmGame_;
    // Only a drag of the selection counts as a choice by touch; cell changes from other causes
    // leave isPointed_ as it is.
    if (town && town->touchBuildDrag_) isPointed_ = true;
}

void BaseCursorSystem::FollowCursor() {
    // Without a map there are no cells to find, and the former location stays.
    if (world_.findMap()) cursorLocation_ = TouchedCell(world_, GameForm::GetCursor());
    if (Canvas::GetInstance().CheckKeyState(KEY_UP | KEY_DOWN | KEY_LEFT | KEY_RIGHT))
        onlyPoints_ = false;  // the player has pointed at something with the keys
}

// Needs a map, unlike FollowCursor. The cell goes to the town as an isometric position and is then
// read back from its cursor, so that cursorLocation_ is right at once.
void BaseCursorSystem::PointAt(Location cell) {
    const MapComponent& map = world_.map();
    if (const auto& town = AppData::Get().frmGame_)
        town->PointAt(Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ));
    FollowCursor();
}

void BaseCursorSystem::Hide(Entities behindGhost) {
    // The exchange stores the new list and returns the former one to compare with. Callers can
    // therefore repeat the same list, and the static picture is redrawn only after a change.
    if (behindGhost == std::exchange(behindGhost_, behindGhost)) return;
    if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
}

bool BaseCursorSystem::IsSelected(const Vector2D<int>& point) const {
    Location cell = TouchedCell(world_, point);
    return GetDragRect().Contains(cell.x, cell.y);
}

// A building can be pulled at its roof, too.
void BaseCursorSystem::OnCameraTouch(const Vector2D<int>& point) {
    // Searches downwards from the finger in steps of 4 pixels until it meets a selected cell, at
    // most as far as the picture rises. With a rise of 10 it tries 0, 4 and 8, then gives up at
    // 12. If nothing is drawn, only the touched point itself counts.
    constexpr int kStep = 4;
    int below = 0, rise = IsDrawn() ? GetRise() : 0;
    while (below <= rise && !IsSelected({point.x, point.y + below})) below += kStep;
    if (below > rise) return;
    GameForm& town = Deref(AppData::Get().frmGame_.get());
    town.touchBuildDrag_ = true;
    // The distance from the finger down to the selected cell is kept with the drag, as the finger
    // may have started on the roof.
    town.touchBuildBelow_ = below;
    town.touchDragCamera_ = false;
}

void BaseCursorSystem::OnCameraClick(const Vector2D<int>& point) {
    // The exchange uses up onlyPoints_ with this tap, and Confirms is then not even asked. A tap
    // that confirms leaves the cursor and the flags alone.
    if (!std::exchange(onlyPoints_, false) && Confirms(point)) return;
    isPointed_ = true;
    Deref(AppData::Get().frmGame_.get()).touchBuildDrag_ = false;  // the tap does not choose
    AppData::Saved(AppData::SAVEI_CURSOR_X) = point.x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = point.y;
}

// ---- Drawing

void BaseCursorSystem::DrawButtons(Graphics& g, int x, int y, bool placable,
                                   std::optional<bool> rotatable) {
    // A missing value for rotatable leaves out the third button, while false still draws it, but
    // dark.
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

void BaseCursorSystem::DrawBuildInfo(Graphics& g, World& world, int x, int y) {
    constexpr int kPanel = 133;
    DrawSprite(g, Sprites(AppData::RSRES_GAME), kPanel, x, y, {.frame = 0});
    int sites = world.system<ConstructionSystem>().GetConstructionCount();
    int most = ChipPlaceSystem::GetCurrentConstructMax();
    g.SetColor(AppData::ColorWhite);
    g.DrawString(AppData::LT("工事"), x + 4, y + 4);
    // The count turns red as soon as no further site fits: 2/3 is white, 3/3 is red.
    g.SetColor(sites < most ? AppData::ColorWhite : AppData::ColorRed);
    g.DrawString(fmt::format("{}/{}", sites, most), x + 64, y + 4);
}

void BaseCursorSystem::DrawStock(Graphics& g, const MapChipData& chip, int x, int y, int taken) {
    const FacilityData& facility = chip.facilityData();
    if (facility.infiniteStock()) return;
    int stock = facility.stock();
    // The number never falls below 0, but the flag compares the whole stock with at least one
    // piece. With 2 in stock and 2 taken it shows x0 and is true; with 3 taken it shows x0 and is
    // false, as it is for an empty stock with none taken.
    DrawAmount(g, AppData::LT("x<0>", std::max(stock - taken, 0)), stock >= std::max(taken, 1), x,
               y, {Graphics::ANCHOR_CENTER, Digits::Light});
}

void BaseCursorSystem::DrawHouseOwnerInfo(Graphics& g, World& world, Location cell, int x, int y) {
    constexpr int kHeight = 14;
    // The strip at the bottom belongs to the assistant's popup. In a view 320 pixels high it
    // begins at 278, so a label with y above 264 is left out.
    bool isCovered = y + kHeight > GameView::GetInstance().GetGameHeight() - kAssistPopupHeight;
    if (isCovered) return;
    const Entity* land = LandSystem::GetLandHits(world, cell.x, cell.y);
    const Entity* owner = land ? land->land().owner() : nullptr;
    if (!IsAlive(owner)) return;
    const HumanComponent& human = owner->human();
    std::string text = AppData::LT(human.job().name) + "  " + AppData::LT("<0>さん", human.name);
    // The font has to be set before the width is measured, or the box would not fit the text.
    g.PushFont(10);
    int width = int(g.StringWidth(text)), most = GameView::GetInstance().GetGameWidth() - width - 4;
    // Centers the box on x and keeps it inside the view. If the text is wider than the view, most
    // is negative and the box starts at 0.
    int left = std::clamp(x - (width + 4) / 2, 0, std::max(most, 0));
    DrawBox(g, left, y, width + 4, kHeight, {AppData::Rgb(0, 12, 25)});
    g.SetColor(AppData::ColorWhite);
    g.DrawString(text, left + 2, y + 7, Graphics::ANCHOR_MIDDLE);
    g.PopFont();
}

void BaseCursorSystem::DrawInCells(Graphics& g, World& world, const std::vector<Location>& cells,
                                   const DrawCell& draw) {
    // Cells are drawn in the order of the list, so later ones may cover earlier ones.
    for (Location cell : cells) {
        Pos p = ViewPoint(world, cell);
        draw(g, p.x, p.y, MapSystem::GetMapChip(world, cell.x, cell.y, true));
    }
}

// Balls that move slowly from each point of the line to the next.
void BaseCursorSystem::DrawBallLine(Graphics& g, const BallLine& line) {
    constexpr int kBall = 59, kStep = 20, kFrames = 10;
    int count = line.ballsNum;
    if (count == 0) {
        int length = int(std::hypot(line.to.x - line.from.x, line.to.y - line.from.y));
        // The length is divided in whole steps: 210 pixels give 10 points at a rate of 100 and 5
        // at a rate of 50. At least one point remains.
        count = std::max(line.ballsNumRate * (length / kStep) / 100, 1);
    }
    int step = line.loopCounter % kFrames;
    // There is one ball less than points, since each ball travels one section. A count of 1 draws
    // nothing, which also avoids the division by zero below.
    for (int i = 0; i < count - 1; i++) {
        // With 5 points and step 5, ball 0 is at 0.5 / 4, an eighth of the way. When step returns
        // to 0, each ball starts again where the next one began, so the line seems to flow on.
        float way = float(i) + float(step) / kFrames;
        way /= float(count - 1);
        float x = float(line.from.x) + way * float(line.to.x - line.from.x);
        float y = float(line.from.y) + way * float(line.to.y - line.from.y);
        int alpha = 255;
        // The first ball fades in and the last one fades out, which hides that balls appear and
        // vanish at the ends.
        if (line.fades && i == 0) alpha = Graph::Easing(0, 255, kFrames, step, 100);
        if (line.fades && i == count - 2) alpha = Graph::Easing(255, 0, kFrames, step, -100);
        if (alpha < 255) g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawSprite(g, Sprites(AppData::RSRES_GAME), kBall, x, y, {.frame = line.frame});
        if (alpha < 255) g.PopRenderMode();
    }
}

void BaseCursorSystem::DrawBallLines(Graphics& g, int xi, int yi, const Entities& chips) {
    // Chips that are gone are skipped, so the list may hold dead entities. The counter stays 0,
    // which keeps the balls in place.
    for (const Entity* chip : chips)
        if (IsAlive(chip))
            DrawBallLine(g, {.from = ViewPoint(chip->world(), {xi, yi}),
                             .to = AppData::ToScreenPos(chip, true)});
}

}  // namespace game
