/*
 * Lets the player pick a cell on the map and sends an explorer there for stamina. SetExplorer
 * enters the mode; Update reads the keys, tests the cell under the cursor and opens a payment
 * window whose callback gives the order, or opens the survey window. SendOut then writes the goal
 * into the explorer and into DispatchSystem and resets his exploration. The drawing uses the same
 * test and the same price as Update, so the screen agrees with what a key press will do. The price
 * function is also used by DispatchSystem when a paused explorer goes on.
 */
#include "game/combat/dispatch_area_select_system.h"

#include <algorithm>

#include "app/canvas.h"
#include "base/cell_util.h"
#include "base/deref.h"
#include "game/ai/duties.h"
#include "game/combat/define.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/holdings.h"
#include "game/economy/survey_system.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/area_boards.h"
#include "game/view/assistant.h"
#include "game/view/cell_marks.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

constexpr int kFree = 10;     // going there costs nothing; cells around the town hall
constexpr int kFarAway = 75;  // from this distance on the price is doubled

// A dead town counts as none, so callers only have to test for null.
Entity* TownOf(const Entity& explorer) {
    const ResidentComponent* resident = explorer.findResident();
    return resident && IsAlive(resident->town) ? resident->town : nullptr;
}

GameForm& Town() { return Deref(AppData::Get().frmGame_.get()); }

}  // namespace

void DispatchAreaSelectSystem::SetExplorer(Entity& explorer, bool isChangeLocation) {
    Town().ChangeState(GameForm::STATE_DISPATCH);  // this also forgets the explorer chosen before
    explorer_ = &explorer;
    // Asked once on entry. Somebody who only changes his place is never offered a survey.
    isSurveyor_ = !isChangeLocation && SurveySystem::IsLivingInAvailableSurveyRoom(explorer);
}

void DispatchAreaSelectSystem::OnEnabled() {
    BaseCursorSystem::OnEnabled();
    frame_ = 0;
    // Holds for as long as the mode is on; OnDisabled sets it back to 0.
    world_.system<InfoSystem>().SetOffsetBottom(40);
}

void DispatchAreaSelectSystem::OnDisabled() {
    BaseCursorSystem::OnDisabled();
    // Without an explorer both NeedsDraw methods answer false. Send must therefore not use this
    // member after it has left the mode.
    explorer_ = nullptr;
    world_.system<InfoSystem>().SetOffsetBottom(0);
}

Rect DispatchAreaSelectSystem::GetDragRect() const {
    // With the cursor at (10, 7) the rectangle has its corner at (9, 6) and a size of 2 by 2.
    return {cursorLocation().x - 1, cursorLocation().y - 1, 2, 2};
}

// The cells beside the place can be pulled, too, but a tap there chooses them.
bool DispatchAreaSelectSystem::Confirms(const Vector2D<int>& point) const {
    return TouchedCell(world_, point) == cursorLocation();
}

// ---- The place, and what it costs

bool DispatchAreaSelectSystem::CheckDispatch(int xi, int yi, bool isSurvey, bool showToast) const {
    const Entity* chip = MapSystem::GetMapChip(world_, xi, yi, true);
    // The chip has to be tested first, because its data is read below.
    if (!IsAlive(chip) || world_.system<TerritorySystem>().IsOutOfTerritory(xi, yi) ||
        world_.system<TownSystem>().IsTownTerritory(xi, yi))
        return false;
    const Chip& data = chip->mapChip().GetData();
    // Buildings are settled here: a dungeon is a goal, any other building is not. The tests for
    // water and running surveys below concern open land.
    if (data.type == Chip::TYPE_BUILDING) return data.category == Chip::CATEGORY_DUNGEON;
    if (data.category == Chip::CATEGORY_WATER) return false;
    // Only a new survey clashes with one that already runs on the cell; a plain dispatch may still
    // go there.
    if (!isSurvey || !world_.system<SurveySystem>().SearchSurvey(xi, yi)) return true;
    // Drawing asks in every frame and passes false for showToast; only the survey key asks aloud.
    if (showToast) Toast::Add(Language::LT("すでに調査中です"));
    return false;
}

bool DispatchAreaSelectSystem::CheckDispatch(bool isSurvey, bool showToast) const {
    return CheckDispatch(cursorLocation().x, cursorLocation().y, isSurvey, showToast);
}

// A looser test than CheckDispatch, for the cells around the goal: it asks neither for water and
// buildings nor for the territory, but for the state of the area.
bool DispatchAreaSelectSystem::IsExplorableChip(World& world, int xi, int yi) {
    return MapSystem::GetMapChip(world, xi, yi, false) &&
           !world.system<TownSystem>().IsTownTerritory(xi, yi) &&
           world.system<AreaSystem>().GetAreaState(xi, yi) != AreaData::STATE_UNPLAYABLE;
}

int DispatchAreaSelectSystem::GetDispatchRange(const Entity& explorer) {
    const SkillData* wide = FindSkill(explorer, SkillData::TYPE_DISPATCH_RANGE_EXPAND);
    // The skill adds cells to the range of the job: a job with 3 and a skill with 2 give 5.
    return explorer.human().job().dispatchExploreRange + (wide ? wide->value : 0);
}

int DispatchAreaSelectSystem::GetCost(const Entity* town, int destXi, int destYi,
                                      const Entity& explorer) {
    const Entity* hall = IsAlive(town) ? town->town().townhall : nullptr;
    // Without a living town hall there is no distance to measure, and the price is 0.
    if (!IsAlive(hall)) return 0;
    int way = Distance(At(*hall), {destXi, destYi});
    if (way <= kFree) return 0;
    // The division comes before the doubling. At 50 cells this is 40 * 15 / 100 = 6; at 80 cells
    // 70 * 15 / 100 is cut to 10 and then doubled to 20. The extra of the job is added afterwards
    // and is not doubled.
    int cost =
        (way - kFree) * Define::DISPATCH_COST_RATE_OF_DISTANCE / 100 * (way >= kFarAway ? 2 : 1) +
        explorer.human().job().dispatchExtraCost;
    const Entity* area = explorer.world().system<AreaSystem>().GetArea(destXi, destYi);
    if (IsAlive(area)) cost += area->area().GetData().extraStamina;
    int cheaper = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_DISPATCH_COST_DOWN);
    // The percentage comes off first and leaves at least 1, which also lifts a price that was
    // rounded down to 0, as at 11 cells without extras. The skill then takes off a fixed amount
    // and may bring the price to 0. With a price of 27, 10 percent off and a skill of 5: 90 * 27 /
    // 100 = 24, then 19.
    cost = std::max((100 - cheaper) * cost / 100, 1);
    const SkillData* light = FindSkill(explorer, SkillData::TYPE_DISPATCH_COST_DOWN);
    return light ? std::max(cost - light->value, 0) : cost;
}

int DispatchAreaSelectSystem::GetCost() const {
    // Needs a chosen explorer; Update and Draw test that before they call it.
    return GetCost(TownOf(*explorer_), cursorLocation().x, cursorLocation().y, *explorer_);
}

// ---- Sending the explorer

void DispatchAreaSelectSystem::Update(int) {
    // Returns to 0 before the int can overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    // The explorer may die while the player is still choosing; then the mode ends by itself.
    if (!IsAlive(explorer_)) return Town().ChangeState(GameForm::STATE_MAIN);
    Canvas& canvas = Canvas::GetInstance();
    // Both keys are read first; if both are pressed, the dispatch wins over the survey.
    bool decides = canvas.CheckKeyPulse(KEY_SELECT), surveys = canvas.CheckKeyPulse(KEY_USER1);
    if (decides) {
        if (!CheckDispatch(false, false)) return;
        // The window answers later, when the cursor may have moved, so the callback keeps its own
        // copy of the explorer and the cell. It refuses if he has died or the mode was left in the
        // meantime.
        auto send = [this, explorer = explorer_, at = cursorLocation()] {
            return IsAlive(explorer) && enabled() && Send(*explorer, at);
        };
        // The price is worked out when the window opens, for the same cell that the callback has
        // copied.
        AppData::Push(CreatePayCost(send, {{GetCost(), AppData::CURRENCY_STAMINA, 0}}));
    } else if (surveys && isSurveyor_) {
        // WhyNot gives the reason that holds him back, or null if he is free for a survey.
        if (const char* why = Ai::WhyNot(*explorer_, Ai::kToSurvey)) {
            Toast::Clear();
            Toast::Add(Language::LT(why), Toast::COLOR_AQUA);
        } else if (CheckDispatch(true, true)) {
            AppData::Push(CreateSurveySelect(explorer_, cursorLocation().x, cursorLocation().y));
        }
    }
}

bool DispatchAreaSelectSystem::Send(Entity& explorer, Location at) {
    // The order is given before the mode is left. Leaving clears explorer_, which is why the
    // explorer comes in as a parameter.
    SendOut(explorer, at);
    Town().ChangeState(GameForm::STATE_MAIN);
    // The old count is compared, so the departure screen appears only for the first journey of
    // this person. The saved counter below rises with every order.
    if (explorer.human().explorerCount++ == 0) AppData::Push(CreateDeparture(0, {&explorer}, {}));
    AppData::Saved(AppData::SAVEI_DISPATCH_COUNT)++;
    return true;
}

void DispatchAreaSelectSystem::SendOut(Entity& explorer, Location at) {
    World& world = explorer.world();
    const Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
    // On a thing that covers several cells the goal moves to its last cell, so that each of its
    // cells leads to the same dispatch. A thing at (10, 20) that is 3 wide and 2 high gives (12,
    // 21).
    if (const auto* large = IsAlive(chip) ? chip->findMapChipRect() : nullptr)
        at = {large->xi + large->width - 1, large->yi + large->height - 1};
    Human& human = explorer.human();
    AIComponent& ai = explorer.ai();
    human.dispatchXi = at.x, human.dispatchYi = at.y;
    // The old path leads to the goal he had before.
    ai.path.reset();
    // If he explores already, his journey starts over. If he sleeps on the way, the phase of the
    // journey lies in phaseBackup, and that one is reset instead, so his sleep goes on.
    if (ai.state == Human::STATE_EXPLORE)
        ai.phase = 0;
    else if (ai.priorityState == Human::STATE_EXPLORE && ai.state == Human::STATE_SLEEP)
        ai.phaseBackup = 0;
    ai.bl.Set(BKL::EXPLORATION_ELAPSED_FRAMES, 0);
    auto& dispatchs = world.system<DispatchSystem>();
    // He has to leave his old dispatch first, or he would stand in two. Removing him also clears
    // FLAG_DISPATCH, so the flag can only be set after this.
    dispatchs.RemoveExplorer(&explorer);
    dispatchs.AddExplorer(at.x, at.y, explorer);
    human.FlagOff(Human::FLAG_EXPLORE_SUSPENDED | Human::FLAG_EXPLORED_ROUND);
    human.FlagOn(Human::FLAG_DISPATCH | Human::FLAG_NO_ROUTE);
    Ai::FollowDuty(explorer);  // if he is in a party, that comes first
}

// ---- Drawing

void DispatchAreaSelectSystem::DrawDynamic(Graphics& g) {
    if (!IsAlive(explorer_)) return;
    bool allowed = CheckDispatch(false, false);
    DrawExplorableCells(g, allowed);
    DrawAreaLevels(g, world_);
    const Entity* town = TownOf(*explorer_);
    // Without a hall the line has no start and is left out; the marks and the box are still drawn.
    const Entity* hall = town ? town->town().townhall : nullptr;
    Pos to = ViewPoint(world_, cursorLocation());
    if (IsAlive(hall))
        ChipPlaceSystem::DrawBallLine(g, {.from = AppData::ToScreenPos(hall, true),
                                          .to = to,
                                          .frame = allowed ? 0 : 2,
                                          .loopCounter = frame_});
    DrawExplainBox(g, to.x, to.y);
}

void DispatchAreaSelectSystem::DrawExplorableCells(Graphics& g, bool allowed) const {
    constexpr int kInRange = 73;
    Location center = cursorLocation();
    for (const auto& [cell, offset] :
         CellUtil::GetRange(center.x, center.y, GetDispatchRange(*explorer_), true)) {
        if (!IsExplorableChip(world_, cell.x, cell.y)) continue;
        Pos at = ViewPoint(world_, cell);
        // The frame is the number of steps from the goal, up to 2: the goal itself has 0, a direct
        // neighbour 1, and both (1, 1) and (3, 0) have 2. If the goal is not allowed, each cell in
        // range is marked as blocked instead.
        if (allowed)
            DrawSprite(g, Sprites(AppData::RSRES_GAME2), kInRange, at.x, at.y,
                       {.frame = std::min(std::abs(offset.x) + std::abs(offset.y), 2)});
        else
            DrawMark(g, at.x, at.y, CellMark::Blocked);
    }
}

void DispatchAreaSelectSystem::DrawExplainBox(Graphics& g, int x, int y) const {
    constexpr int kBox = 79;
    const auto& box = Sprites(AppData::RSRES_GAME2).GetImage(kBox);
    // The box floats 60 above the place, but moves down where the bars at the top of the screen
    // need the room.
    int half = box->GetWidth() / 2, top = std::max(y - 60, FreeBelowBars(x + half));
    int middle = top + box->GetHeight() / 2;
    g.DrawImage(box, x - half, top);
    g.SetColor(AppData::ColorWhite);
    g.DrawString("派遣先", x, middle - 6, kMiddle);
    const Entity* area =
        world_.system<AreaSystem>().GetArea(cursorLocation().x, cursorLocation().y);
    // An area that cannot be played yet keeps its level to itself; only the heading is shown.
    if (IsAlive(area) && area->area().state != AreaData::STATE_UNPLAYABLE)
        g.DrawString(fmt::format("Lv.{}", area->area().GetData().level), x, middle + 6, kMiddle);
}

void DispatchAreaSelectSystem::Draw(Graphics& g) {
    if (!IsAlive(explorer_)) return;
    bool allowed = CheckDispatch(false, false);
    // Price and buttons appear only over a cell that Update would accept for a dispatch.
    if (allowed) {
        constexpr int kDecide = 0, kSurvey = 6;
        Pos at = PanelPoint(world_, cursorLocation());
        int step = world_.map().stepZ, cost = GetCost();
        DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_STAMINA_BOX, at.x - 32,
                   at.y + step / 2 + 12);
        // Red tells that the stamina does not reach. The button stays all the same, and the
        // payment window deals with the lack.
        DrawNumImage(g, cost,
                     AppData::CheckStamina(cost) ? RESCOM_SEB_NUM_BLUE : RESCOM_SEB_NUM_RED,
                     at.x + 28, at.y + step / 2 + 21,
                     {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE});
        // A touch is passed on as a key click, so buttons and keys share the code in Update.
        auto button = [&](int x, int frame, int key, bool dark = false) {
            DrawTouchButton(
                g, Sprites(AppData::RSRES_GAME2), RESGAME2_SEB_PLACE_BUTTONS, x, at.y + 20 + step,
                {.kind = ID_KEYCLICK, .value = key, .sprite = {.frame = frame}, .dark = dark});
        };
        // A single button starts at -12; with the survey button beside it the two start at -36 and
        // +12, evenly around the place.
        button(at.x - (isSurveyor_ ? 36 : 12), kDecide, KEYID_SELECT);
        // Dark under the same duty that makes Update answer the key with a reason.
        if (isSurveyor_)
            button(at.x + 12, kSurvey, KEYID_USER1, !Ai::IsFree(*explorer_, Ai::kToSurvey));
    }
    DrawAssistPopup(g, frame_,
                    allowed
                        ? Language::LT("<0>さんを派遣\n場所を選んで下さい", explorer_->human().name)
                        : Language::LT("マップの明るいところを\n選んで下さい"));
}

}  // namespace game
