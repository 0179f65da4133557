/*
 * Lets the player aim a plot with the cursor, then puts a new one down there or moves an existing
 * one. The rectangle around the cursor is the shared input: GetDragRect gives it, and the checks,
 * the drawing and Select work on it. Update sets the town that pays before it lets Select act.
 * Select branches on mode_: a move goes to MoveLand, a new plot through PayCost to Place. The size
 * must be set beforehand, along with the chip for a new plot or srcLand_ for a move.
 */
#include <climits>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/common/sound.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/cell_marks.h"
#include "game/view/info_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"

// The edit mode in which the player places a new plot or moves one.
namespace game {
namespace {

GameForm& Town() { return Deref(AppData::Get().frmGame_.get()); }

// The place of the panel
Pos PanelPlace(World& world, const Rect& plot) {
    int tall = world.map().stepZ * (plot.width + plot.height) / 2;
    return PanelPoint(world, {plot.Right() - 1, plot.Bottom() - 1}, tall);
}

}  // namespace

void LandPlaceSystem::OnEnabled() {
    BaseCursorSystem::OnEnabled();
    frame_ = 1;
    // A plot from an earlier use of the mode must not count as just placed, since ShowsNewPlot
    // hides the marks and changes what Confirms accepts.
    newPlot_ = nullptr;
    world_.system<InfoSystem>().SetOffsetBottom(40);  // room for the buttons
}

// Resets the mode and the plot to move, so a caller that wants MODE_REPLACE has to set both each
// time. The chip and the size stay.
void LandPlaceSystem::OnDisabled() {
    world_.system<DestructSystem>().SeekRoom(GetDragRect(),
                                             [&](Location at) { return CheckPlace(at.x, at.y); });
    BaseCursorSystem::OnDisabled();
    SetMode(MODE_NEW_LAND);
    srcLand_ = nullptr;
    world_.system<InfoSystem>().SetOffsetBottom(0);
}

std::vector<Location> LandPlaceSystem::Cells() const {
    return CellUtil::GetRange(GetDragRect(), Direction::DOWN);
}

Rect LandPlaceSystem::GetDragRect() const {
    // The cursor is the middle cell of an odd size and the one past the middle of an even one: at
    // x 10, a width of 5 covers 8 to 12 and a width of 4 covers 8 to 11.
    return {cursorLocation().x - width_ / 2, cursorLocation().y - height_ / 2, width_, height_};
}

// A plot is large. A tap on its outer cells moves it by a cell or two.
bool LandPlaceSystem::Confirms(const Vector2D<int>& point) const {
    if (!CheckPlace(Cells()) && !ShowsNewPlot()) return false;
    Rect plot = GetDragRect();
    Location at = TouchedCell(world_, point);
    // Leaves out a ring of one cell: for a 5 by 5 plot at (10, 10), taps on the 3 by 3 cells from
    // (11, 11) confirm.
    return Rect{plot.x + 1, plot.y + 1, plot.width - 2, plot.height - 2}.Contains(at.x, at.y);
}

// A plot belongs to the town at its first corner, also if another town has the rest.
Entity* LandPlaceSystem::TownOfPlot() const {
    return world_.system<TownSystem>().SearchTown(GetDragRect().x, GetDragRect().y);
}

// Missing costs are no obstacle, since the player can pay them with diamonds.
bool LandPlaceSystem::CanPlace() const {
    if (!CheckPlace(Cells())) return false;
    return mode_ == MODE_REPLACE || (mapChipData_ && ChipPlaceSystem::CheckStock(1, *mapChipData_));
}

void LandPlaceSystem::Update(int) {
    // The remainder wraps the counter to 0 at INT_MAX, before the addition could overflow.
    frame_ = (frame_ + 1) % INT_MAX;
    if (Entity* town = TownOfPlot()) world_.system<TownSystem>().SetCurrentTown(town);  // it pays
    if (Canvas::GetInstance().CheckKeyPulse(KEY_SELECT)) Select();
}

void LandPlaceSystem::Select() {
    Location at{GetDragRect().x, GetDragRect().y};
    if (mode_ == MODE_REPLACE) {
        // The plot may have died while the player was aiming. MoveLand does not check the target
        // itself, hence CheckPlace here.
        if (!IsAlive(srcLand_) || !CheckPlace(Cells())) return;
        MoveLand(*srcLand_, at.x, at.y);
        AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
        return Town().ChangeState(GameForm::STATE_MAIN);
    }
    if (!mapChipData_) return;
    const MapChipData& chip = *mapChipData_;
    if (!ChipPlaceSystem::HasFreeSite(world_, PanelPlace(world_, GetDragRect()))) return;
    if (!chip.facilityData().CheckStock(1)) {
        AppData::ExecEvent(EVENT_HAVE_NO_FACILITY, nullptr, chip.name);
        return;
    }
    if (!CheckPlace(Cells())) return;
    // The callback has its own copy of the corner, so the plot lands where CheckPlace passed even
    // if the cursor has moved by then.
    ChipPlaceSystem::PayCost(1, chip, [this, &chip, at] {
        newPlot_ = &Place(chip, at.x, at.y, false);  // PayCost takes the chip out of the stock
        EndChoice();
        AppData::PlaySe(AppData::RESSOUND_SND_SE_SECCHI);
        return true;
    });
}

void LandPlaceSystem::Draw(Graphics& g) {
    int step = world_.map().stepZ;
    auto [x, y] = PanelPlace(world_, GetDragRect());
    DrawButtons(g, x, y + step + 5, CanPlace());
    DrawBuildInfo(g, world_, 0, 0);
    if (mode_ == MODE_REPLACE) return DrawAssistPopup(g, frame_, "どこへ移しますか");
    if (!mapChipData_) return;
    const MapChipData& chip = *mapChipData_;
    DrawChipCost(g, x, y + step / 2 + 12, 1, chip,
                 Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM);
    if (const FacilityData& facility = chip.facilityData(); !facility.infiniteStock())
        DrawAmount(g, fmt::format("x{}", facility.stock()), facility.stock() > 0, x, y + step + 33,
                   {Graphics::ANCHOR_CENTER});
    DrawAssistPopup(g, frame_, fmt::format("{}<br>{}", AppData::LT(chip.name), Explain(chip)));
}

// Compares the whole rectangle, so moving the cursor by one cell ends this state.
bool LandPlaceSystem::ShowsNewPlot() const {
    return IsAlive(newPlot_) && newPlot_->land().ToRect() == GetDragRect();
}

// The purpose of the plot, or what is wrong with the place
std::string LandPlaceSystem::Explain(const MapChipData& chip) const {
    std::vector<Location> cells = Cells();
    if (CheckPlace(cells)) {
        std::string shortage = ChipPlaceSystem::ExplainShortage(1, chip);
        if (!shortage.empty()) return shortage;
        const Entity* town = TownOfPlot();
        bool isShared = std::ranges::any_of(cells, [&](Location at) {
            return world_.system<TownSystem>().SearchTown(at.x, at.y) != town;
        });
        return town && isShared ? ChipPlaceSystem::AsWarning(
                                      AppData::LT("<0>の建物になります", town->town().name))
                                : AppData::LT(chip.GetExplain());
    }
    if (ShowsNewPlot()) return AppData::LT("敷地です。もう一つどうぞ");
    bool inTown = std::ranges::all_of(cells, [&](Location at) {
        return world_.system<TownSystem>().IsTownTerritory(at.x, at.y);
    });
    std::string why =
        AppData::LT(inTown ? "何もない地面に広げます"
                    : world_.system<TownSystem>().townsCount() > 0 ? "街の領域外です"
                                                                   : "まだ街はありません");
    // Tall grass sets the reason and the loop goes on, so a later cell with other blocking terrain
    // replaces it and ends the search. With tall grass, rock, tall grass, the text names the rock.
    // If a cell lies outside town territory, the loop changes nothing.
    for (Location at : cells)  // tall grass looks nearly as bare as turf
        if (const Entity* ground = MapSystem::GetMapChip(world_, at.x, at.y, true);
            inTown && !CheckPlace(at.x, at.y) && IsAlive(ground) &&
            ground->mapChip().GetData().type == MapChipData::TYPE_TERRAIN) {
            bool goes = DestructSystem::IsTallGrass(world_, at);
            why = fmt::format("{}: {}", AppData::LT(ground->mapChip().GetData().name),
                              AppData::LT(goes ? "先に撤去してください" : "草地に広げます"));
            if (!goes) break;  // the player can do nothing about it
        }
    return fmt::format("<co=ff0000>{}</co>", why);
}

// The outline blinks. The marks under it show which cells cannot be used.
void LandPlaceSystem::DrawDynamic(Graphics& g) {
    if (ShowsNewPlot()) return;
    for (Location at : Cells()) {
        auto [x, y] = GroundPoint(world_, at);
        // Ten frames on, ten off: frames 0 to 9 draw the outline, 10 to 19 leave it out, while the
        // marks stay.
        if (frame_ / 10 % 2 == 0)
            DrawSprite(g, Sprites(AppData::RSRES_CHIP), RESCHIP_SEB_GROUND, x, y,
                       {.frame = 0, .picture = RESCHIP_IMG_CURSOR});
        DrawMark(g, x, y, CheckPlace(at.x, at.y) ? CellMark::Free : CellMark::Blocked);
    }
}

}  // namespace game
