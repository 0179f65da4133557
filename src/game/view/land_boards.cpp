/*
 * Finds places for the small boards above plots that wait for a decision, draws them as buttons,
 * and draws the header of a plot's menu. BoardAreaOf does the layout: it places the boards one
 * after another around the other buttons and stops at the plot it was asked about. Nothing is
 * stored between calls, so drawing and BoardsInView agree as long as the world and the view stay
 * the same. Places are in unscaled pixels of the view and are multiplied by the zoom, a
 * percentage, where they must be compared with the screen.
 */
#include "game/view/land_boards.h"

#include <algorithm>
#include <vector>

#include "base/cell_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/screens/screen_types.h"
#include "game/town/land_system.h"
#include "game/view/facility_boards.h"
#include "game/view/game_view.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kWidth = 102, kHeight = 30;  // of a board

// The board is centred over the plot, or moved to the left so that the main menu does not cover it.
int BoardLeft(int middle) {
    int zoom = AppData::Get().frmGame_->GetScale();
    // Widths on the screen are divided by the zoom: 480 pixels at 200 are 240 here, and the menu's
    // column shrinks in the same way.
    int view = GameView::GetInstance().GetGameWidth() * 100 / zoom;
    int left = middle - kWidth / 2;
    // A plot whose middle is past the right edge keeps its centred board. The limit would
    // otherwise pull the board back into view without its plot.
    return middle < view ? std::min(left, view - MenuSystem::kColumn * 100 / zoom - kWidth) : left;
}

// The values are also frames of the board's sprite, so their order must match the picture.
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
    // After a hit the board is put against the edge of what it overlaps and the search starts
    // over, because the new place may hide something else. The direction stays the same, so the
    // board cannot swing between two neighbours. A board of height 30 at y 100, with another from
    // 90 to 120, goes up to 60 or down to 120.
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
    // The second condition lets a board leave the view together with its plot. One that still
    // reaches below the limit is held there.
    if (shown.y < top && board.Scaled(zoom).Bottom() > top) {
        // Rounds up so that the scaled board does not start above the limit: 62 at zoom 150 gives
        // 42, which is 63 on the screen, while 41 would be too high.
        board.y = std::max(board.y, (top * 100 + zoom - 1) / zoom);
        // The lambda sees the changed board, so the search now starts from the held place. If
        // there is no room within 60 below it, the board stays there even if it hides something.
        below = move(false);
        if (below.y <= board.y + 2 * kHeight) board = below;
    } else {
        // With 60 above and 120 below a board at 100, the way down is shorter (20 against 40).
        // Equal distances go up.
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
    // Two boards share one row of pixels, so together they are 59 high. DrawLandBoards places the
    // second one by the same overlap.
    return {BoardLeft(middle.x), middle.y - 30 - map.stepZ, kWidth,
            plot.Check(LandComponent::FLAG_GIVE) ? kHeight * 2 - 1 : kHeight};
}

}  // namespace

std::optional<Rect> BoardAreaOf(const Entity& land) {
    if (!HasBoard(land)) return {};
    World& world = land.world();
    // Hall buttons and balloons do not make way, so they are taken before the first board is
    // placed.
    std::vector<Rect> taken = ButtonsAboveHalls(world);
    if (const auto* energy = world.findSystem<StaminaSystem>())
        for (const auto& balloon : energy->GetBalloons()) taken.push_back(balloon.area);
    for (const Entity* other : LandSystem::GetLandsInView(world)) {
        if (!HasBoard(*other)) continue;
        Rect board = BoardOf(world, other->land());
        Clear(taken, board);
        if (other == &land) return board;
        // Later plots avoid this board, so the order of GetLandsInView decides which of two boards
        // moves.
        taken.push_back(board);
    }
    // The plot is not in view, so its board gets the plain place without avoiding others.
    return BoardOf(world, land.land());
}

List<Rect> BoardsInView(World& world) {
    int zoom = AppData::Get().frmGame_->GetScale();
    List<Rect> boards;
    // The layout is repeated for each plot, so the work grows with the square of their number.
    for (const Entity* land : LandSystem::GetLandsInView(world))
        if (auto area = BoardAreaOf(*land)) boards.push_back(area->Scaled(zoom));
    return boards;
}

void DrawLandBoards(Graphics& g, World& world) {
    if (AppData::IsTopSubForm(TYPE_SUB_MENU)) return;  // its buttons would lie on the boards
    for (const Entity* land : LandSystem::GetLandsInView(world)) {
        std::optional<Rect> area = BoardAreaOf(*land);
        if (!area) continue;
        const LandComponent& plot = land->land();
        int x = area->x, y = area->y;
        if (plot.Check(LandComponent::FLAG_GIVE)) {
            // The action and the plot's id share one number, so ids must leave the bits of these
            // constants free.
            DrawLandBoard(g, kGive, VALUE_LAND_GIVE | plot.id, x, y, "土地を与える");
            DrawLandBoard(g, kRemove, VALUE_UNASSIGNED_LAND_DESTRUCT | plot.id, x, y + kHeight - 1,
                          "撤去する");
        }
        if (plot.Check(LandComponent::FLAG_PLACE_ENTRANCE))
            DrawLandBoard(g, kEntrance, VALUE_LAND_PLACE_ENTRANCE | plot.id, x, y, "玄関を建てる");
    }
}

void DrawLandHeader(Graphics& g, const Entity& land, int x, int y) {
    const LandComponent& plot = land.land();
    g.SetColor(AppData::ColorBlack);
    g.PushFont(10);
    // The right text is measured first and the left one gets the rest: if the right is 60 wide,
    // the left has 85 and ends 6 pixels before it.
    auto drawLine = [&](std::string_view left, const std::string& right, int top) {
        g.DrawString(right, x + 155, top, Graphics::ANCHOR_RIGHT);
        g.DrawText(left, x + 4, top, 145 - g.StringWidth(right), kTopLeft);
    };
    const Entity* town = LandSystem::FindTown(land);
    drawLine(town ? town->town().name : "", Language::LT(plot.houseData().name), y + 4);
    // Without a living owner the header has just its first line.
    if (IsAlive(plot.owner())) {
        const HumanComponent& owner = plot.owner()->human();
        drawLine(owner.job().name, Language::LT("<0>さん", owner.name), y + 18);
    }
    g.PopFont();
}

}  // namespace game
