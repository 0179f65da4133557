/*
 * Keeps the list of goals with the explorers sent to each, and handles their pausing, resuming and
 * coming home. AddExplorer and RemoveExplorer keep one entry per cell and drop an entry when its
 * last explorer leaves. Flags and buttons are drawn from this list, and each carries a cell number
 * or an explorer id in its touch value, which OnButtonTouch turns back into a dispatch or a
 * person. To end a journey for good, CancelExplore changes the explorer's AI state as well as the
 * list, while RemoveExplorer alone only takes him out of it.
 */
#include "game/combat/dispatch_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_area.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/draw_list.h"
#include "game/view/facility_boards.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

using Human = HumanComponent;

// The same value for everybody; OnButtonTouch finds the person through the entity under the touch.
constexpr int kResume = VALUE_UI_BUTTON | ButtonIds::RestartExploration;
constexpr int kNobody = -1;

// On a map 100 wide the cell (7, 3) becomes 307, and OnButtonTouch gets back 307 % 100 = 7 and 307
// / 100 = 3. It reads only the lower 16 bits, so the number must stay below 65536.
int CellNumber(const MapComponent& map, const Dispatch& d) { return d.xi + d.yi * map.width; }

// The town may be dead; GetCost and RecallExplorer test that themselves.
const Entity* TownOf(const Entity& explorer) {
    const ResidentComponent* resident = explorer.findResident();
    return resident ? resident->town : nullptr;
}

// Whether a building stands before the flag at this point of the view
bool IsHidden(World& world, const Dispatch& d, Pos at) {
    // One point low and one high on the flag; it counts as hidden as soon as a building covers
    // either.
    constexpr Pos kPoints[] = {{8, -5}, {8, -20}};
    return std::ranges::any_of(kPoints, [&](Pos p) {
        return IsBehindBuilding(world, {d.xi, d.yi}, {at.x + p.x, at.y + p.y});
    });
}

}  // namespace

void DispatchSystem::Init(World& world) {
    world.AddEventHandler<&DispatchSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    // The dead leave the list through this event.
    world.AddEventHandler<&DispatchSystem::RemoveExplorer>(EventType::HumanDied, this);
    world.AddEventHandler<&DispatchSystem::OnAddTownArea>(EventType::AddTownArea, this);
}

// ---- Who explores which cell

const Dispatch* DispatchSystem::GetDispatch(int index) const {
    return index >= 0 && index < dispatchsCount() ? &dispatchs_[index] : nullptr;
}

// The result points into the list, so don't keep it while dispatches are added or removed. Null if
// nobody was sent to this cell.
const Dispatch* DispatchSystem::SearchDispatch(int xi, int yi) const {
    return Search(dispatchs_, [&](const Dispatch& d) { return d.xi == xi && d.yi == yi; });
}

const Dispatch* DispatchSystem::SearchDispatch(const Entity& explorer) const {
    return Search(dispatchs_, [&](const Dispatch& d) { return Contains(d.explorers, &explorer); });
}

Entities DispatchSystem::explorers() const {
    Entities all;
    // Gives a new list of the living, so a caller may change the dispatches while going through
    // it.
    for (const Dispatch& dispatch : dispatchs_)
        std::ranges::copy_if(dispatch.explorers, std::back_inserter(all), &IsAlive);
    return all;
}

// Ids are looked up only among living explorers in the list, so an old id from a button gives
// null, or whoever has taken the number since.
Entity* DispatchSystem::SearchExplorer(int explorerId) const {
    for (Entity* explorer : explorers())
        if (explorer->human().explorerId == explorerId) return explorer;
    return nullptr;
}

bool DispatchSystem::CanDispatch(const Entity& resident) {
    return Ai::IsFree(resident, Ai::kToExplore);
}

// Takes the lowest free number: with 0, 1 and 3 in use the next one is 2. This keeps the ids small
// enough to fit into a button value.
int DispatchSystem::NextExplorerId() const {
    int id = 0;
    while (SearchExplorer(id)) id++;
    return id;
}

Dispatch& DispatchSystem::AddDispatch(int xi, int yi) {
    auto dispatch = std::ranges::find_if(
        dispatchs_, [&](const Dispatch& d) { return d.xi == xi && d.yi == yi; });
    // The new entry goes to the end, and insert returns its place, so both cases leave a valid
    // iterator.
    if (dispatch == dispatchs_.end()) dispatch = dispatchs_.insert(dispatch, {xi, yi, {}});
    return *dispatch;
}

void DispatchSystem::AddExplorer(int xi, int yi, Entity& explorer) {
    // The id is chosen before he joins the list, or his own old number would count as taken. The
    // caller has to remove him from an earlier dispatch first, as SendOut does.
    explorer.human().explorerId = NextExplorerId();
    AddDispatch(xi, yi).explorers.push_back(&explorer);
}

// The argument is a reference and must not refer to an element of these lists, since erasing would
// overwrite it during the search. The flag is cleared even if he is in no dispatch.
void DispatchSystem::RemoveExplorer(Entity* const& explorer) {
    if (Human* human = explorer ? explorer->findHuman() : nullptr)
        human->FlagOff(Human::FLAG_DISPATCH);
    for (Dispatch& dispatch : dispatchs_) std::erase(dispatch.explorers, explorer);
    // An entry without explorers goes at once, and its flag on the map with it.
    std::erase_if(dispatchs_, [](const Dispatch& d) { return d.explorers.empty(); });
}

void DispatchSystem::CancelExplore(Entity& explorer) {
    AIComponent& ai = explorer.ai();
    ai.phaseBackup = 0;
    // Somebody who is on a conquest stays with his party and does not turn back to town.
    if (!explorer.human().Check(Human::FLAG_CONQUEST)) ai.nextState = Human::STATE_GO_TOWN;
    explorer.human().explorerId = kNobody;
    RemoveExplorer(&explorer);
    // Comes last, so that his next duty is chosen when the list, the id and the flag no longer
    // show a dispatch.
    Ai::FollowDuty(explorer);
}

// Takes a copy, because each step of the loop changes the list that the dispatch came from. The
// dead have no AI state worth changing and are only taken out.
void DispatchSystem::FinishDispatch(Dispatch dispatch) {
    for (Entity* explorer : dispatch.explorers)
        IsAlive(explorer) ? CancelExplore(*explorer) : RemoveExplorer(explorer);
}

SubFormRef DispatchSystem::AskWhatToChange(Entity& explorer, const DialogOptions& options) {
    // The order has to match the two answers in the text of the dialog below.
    enum { kHome, kElsewhere };
    auto change = [&explorer](int answer) {
        // The dialog may stay open for a while, and he can die before the answer comes.
        if (!IsAlive(&explorer)) return;
        World& world = explorer.world();
        // The reason matters only for a new place; going home is possible in either case.
        const char* why = Ai::WhyNot(explorer, Ai::kToExplore);  // for instance a study
        if (answer == kElsewhere && why) {
            Toast::Add(why);
        } else if (answer == kElsewhere) {
            // The windows have to close first, because the new place is chosen on the map.
            AppData::PopAllSubForms();
            world.system<DispatchAreaSelectSystem>().SetExplorer(explorer, true);
        } else if (answer == kHome) {
            world.system<DispatchSystem>().CancelExplore(explorer);
            InfoSystem::AddPopup(world,
                                 Language::LT("<0>さんが帰還します。", explorer.human().name));
        }
    };
    return MakeDialog(Language::LT("<0>さんの派遣内容\nを変更しますか?", explorer.human().name),
                      "帰還する\t場所変更", change, options);
}

// There is nothing to explore on the land of a town.
void DispatchSystem::OnAddTownArea(const TownArea& area) {
    // The cells are collected first, because finishing a dispatch erases entries from the list
    // that this loop reads.
    std::vector<Location> covered;
    for (const Dispatch& dispatch : dispatchs_)
        if (area.rect.Contains(dispatch.xi, dispatch.yi))
            covered.push_back({dispatch.xi, dispatch.yi});
    // Looked up anew for each cell, since every removal may shift the entries. The entry must
    // still be there when its turn comes.
    for (Location at : covered) FinishDispatch(*SearchDispatch(at.x, at.y));
}

// ---- Pausing and coming home

int DispatchSystem::CountSuspendedExplorer() const {
    return int(std::ranges::count_if(explorers(), [](const Entity* e) {
        return e->human().Check(Human::FLAG_EXPLORE_SUSPENDED);
    }));
}

Entities DispatchSystem::SearchSuspendedExplorers(const Entity* town) const {
    Entities waiting = explorers();
    // Somebody without a ResidentComponent drops out even if the town asked for is null.
    std::erase_if(waiting, [&](const Entity* e) {
        return !e->human().Check(Human::FLAG_EXPLORE_SUSPENDED) || !e->hasResident() ||
               e->resident().town != town;
    });
    return waiting;
}

// Going on costs as much as being sent to the same cell anew. Explorers who are in no dispatch add
// nothing.
int DispatchSystem::GetResumeCost(const Entities& explorers) const {
    int cost = 0;
    for (const Entity* explorer : explorers)
        if (const Dispatch* dispatch = SearchDispatch(*explorer))
            cost += DispatchAreaSelectSystem::GetCost(TownOf(*explorer), dispatch->xi, dispatch->yi,
                                                      *explorer);
    return cost;
}

void DispatchSystem::PayAndResume(const Entities& explorers) {
    // The callback holds its own list, and ResumeExplore tests each person again, since some may
    // have died or gone on while the window was open. The price stays as it was at the opening.
    AppData::Push(CreatePayCost(
        [explorers] {
            for (Entity* explorer : explorers) ResumeExplore(explorer);
            return true;
        },
        {{GetResumeCost(explorers), AppData::CURRENCY_STAMINA, 0}}));
}

void DispatchSystem::ResumeExplore(Entity* explorer) {
    if (!IsAlive(explorer) || !explorer->human().Check(Human::FLAG_EXPLORE_SUSPENDED)) return;
    AIComponent& ai = explorer->ai();
    // The time spent exploring starts at 0 again, or the pause would soon return.
    ai.bl.Set(BKL::EXPLORATION_ELAPSED_FRAMES, 0);
    if (ai.state == Human::STATE_EXPLORE)  // else he sleeps or fights now
        ai.phase = Ai::JourneyPhase::kNextCell;
    // From here on a second call for the same person does nothing.
    explorer->human().FlagOff(Human::FLAG_EXPLORE_SUSPENDED);
}

void DispatchSystem::RecallExplorer(Entity& explorer, bool immediately) {
    // Cleared before the hall is looked for, so the request is used up even if there is no place
    // to return to.
    explorer.human().FlagOff(Human::FLAG_RECALL);
    const Entity* town = TownOf(explorer);
    const Entity* hall = IsAlive(town) ? town->town().townhall : nullptr;
    if (!IsAlive(hall)) return;
    // Two cells along x from the cell of the hall: a hall at (20, 30) gives (22, 30).
    Spot home = Location{hall->cell().xi + 2, hall->cell().yi};
    // A sleeper is moved without being woken.
    int state =
        explorer.ai().state == Human::STATE_SLEEP ? Human::STATE_SLEEP : Human::STATE_WANDER;
    if (!immediately) {
        // Here the way home becomes a plan for the AI to carry out; the immediate case below sets
        // the position in the same call.
        Plan(explorer).Straight(int(home.x), int(home.z), -1).State(state).Add({SCR_FADE_IN, 10});
        return;
    }
    explorer.position().x = home.x, explorer.position().z = home.z;
    AISystem::ChangeState(explorer, state, 0);
    // Replaces an animation that may still be running, so that he fades in at the new place.
    explorer.RemoveModifyAnimation().AddModifyAnimation(
        {.type = ModifyAnimationComponent::Type::FadeIn, .maxFrame = 10});
}

// ---- What the player sees and touches

void DispatchSystem::Update(int) { loopCounter_ = (loopCounter_ + 1) % INT32_MAX; }

// A building hides a flag behind it, trees do not.
void DispatchSystem::LateUpdate() {
    constexpr int kBeforeThings = 60;  // that lie on the same cell
    constexpr int kTree = 2;           // rows that it covers
    const MapComponent& map = world_.map();
    for (const Dispatch& dispatch : dispatchs_) {
        Spot spot = Location{dispatch.xi, dispatch.yi};
        Pos at = AppData::ToScreenPos(world_, spot.x, 0, spot.z, true);
        // Flags outside the picture are left out before the costlier depth and building tests.
        if (!AppData::IsInOffscreen(at.x, at.y - 30, 60, 30)) continue;
        int depth = world_.system<RenderSystem>().calcDepth(
            int(spot.x), 0, int(spot.z), dispatch.xi, dispatch.yi, map.width, kBeforeThings, 0);
        // Lifts the flag over two rows of the map: with a width of 50 this adds 2 * 50 * 100 =
        // 10000. A flag behind a building keeps the depth of its own cell.
        if (!IsHidden(world_, dispatch, at)) depth += kTree * map.width * 100;
        AppData::InsertZSortObject({.res = AppData::RSRES_BUILDING,
                                    .seb = RESBUILDING_SEB_FLAG,
                                    .x = at.x,
                                    .y = at.y,
                                    .depth = depth,
                                    .frame = loopCounter_});
    }
}

bool DispatchSystem::NeedsDrawDynamic() {
    // The form may not exist yet, which does not prevent drawing. While pictures are taken or one
    // of the four building modes is on, the buttons and their touch areas are absent, too.
    const auto& form = AppData::Get().frmGame_;
    return enabled() && !(form && form->IsCaptureState()) &&
           !world_.system<ChipPlaceSystem>().enabled() &&
           !world_.system<DestructSystem>().enabled() &&
           !world_.system<ChipReplaceSystem>().enabled() &&
           !world_.system<LandPlaceSystem>().enabled();
}

void DispatchSystem::DrawDynamic(Graphics& g) {
    bool choosing = world_.system<DispatchAreaSelectSystem>().enabled();
    const auto& caves = world_.system<DungeonConquestSystem>();
    const auto& town = AppData::Get().frmGame_;
    // At half size a reach of 20 shrinks to 10; closer views do not enlarge it.
    int scale = std::min(town ? town->GetScale() : 100, 100);  // less reach, seen from far away
    constexpr int kNear = 5;
    Subset& chests = world_.GetSubSet(Filter::And(ComponentType::Cell, ComponentType::Treasure));
    for (const Dispatch& dispatch : dispatchs_) {
        Spot spot = Location{dispatch.xi, dispatch.yi};
        Pos at = AppData::ToScreenPos(world_, spot.x, 0, spot.z, true);
        // The number gives way where a party, a cave's window or a building takes its place; the
        // flag itself is drawn elsewhere.
        if (!caves.HasParty({dispatch.xi, dispatch.yi}) && !caves.IsBehindWindow(at) &&
            !IsHidden(world_, dispatch, at))
            DrawNumImage(g, fmt::format("x{}", dispatch.explorers.size()), RESCOM_SEB_NUM_S_01,
                         at.x + 3, at.y - 8, {.anchor = Graphics::ANCHOR_LEFT});
    }
    // While a new place is being chosen, touches belong to the map, so neither buttons nor flags
    // take them.
    if (choosing) return;
    // The buttons of those who wait do not move aside for somebody who walks past.
    for (bool waits : {true, false})
        for (const Dispatch& dispatch : dispatchs_)
            for (Entity* explorer : dispatch.explorers)
                if (IsAlive(explorer) && explorer->ai().state == Human::STATE_EXPLORE &&
                    explorer->human().Check(Human::FLAG_EXPLORE_SUSPENDED) == waits)
                    DrawExplorer(g, *explorer);
    for (const Dispatch& dispatch : dispatchs_) {  // below the buttons of those who stand there
        Spot spot = Location{dispatch.xi, dispatch.yi};
        Pos at = AppData::ToScreenPos(world_, spot.x, 0, spot.z, true);
        if (IsHidden(world_, dispatch, at)) continue;  // the touch is meant for the building
        // A chest within 5 cells cuts the reach from 20 to 4, so that the touch area of the flag
        // does not spread over it.
        int reach = (Nearest(chests, {dispatch.xi, dispatch.yi}, kNear) ? 4 : 20) * scale / 100;
        GameView::AddTouchBehind(g, ID_BUTTON, at.x - 12, at.y - 24, 24, 24,
                                 VALUE_DISPATCH_FLAG | CellNumber(world_.map(), dispatch),
                                 TouchOption().Margin(reach, reach, reach, reach));
    }
}

void DispatchSystem::DrawExplorer(Graphics& g, Entity& explorer) const {
    constexpr int kRestart = 119;
    constexpr int kMiddle = 11;  // of the boots under the feet
    Pos at = AppData::ToScreenPos(&explorer, true);
    bool waits = explorer.human().Check(Human::FLAG_EXPLORE_SUSPENDED);
    // Whoever waits for the player keeps his buttons even behind a cave's window; the others lose
    // theirs there.
    if (!AppData::IsInOffscreen(at.x - 30, at.y, 60, 32) ||
        (!waits && world_.system<DungeonConquestSystem>().IsBehindWindow({at.x, at.y + kMiddle})))
        return;
    // The id shares the value with the type of the button, and SearchExplorer finds the person
    // again.
    ButtonSystem::DrawButton(g, at.x - 30, at.y, AppData::RSRES_GAME, RESGAME_SEB_RETURN_BUTTON,
                             {.value = VALUE_RETURN_BUTTON | explorer.human().explorerId,
                              .sprite = {.frame = 0},
                              .touch = TouchOption().Margin(10, 10, 10, 10),
                              .inWorld = true,
                              .walks = true,
                              .visible = {19, 2, 22, 18}});
    if (!waits) return;
    // The button and its price, beside those of others who wait here
    Rect area{at.x - 32, at.y - 92, 64, 49};
    // The free place has to be found before KeepFree claims it, or the area would collide with
    // itself. Button, price box and number all follow the shift through at.y.
    int aside = GameView::BesideOthers(area);
    at.y += aside, area.y += aside;
    KeepFree(g, area);
    // Moves between 0 and 1 every 10 updates: a counter of 25 gives 0, one of 35 gives 1.
    int bob = loopCounter_ / 10 % 2, cost = GetResumeCost({&explorer});
    ButtonSystem::DrawGameButton(g, at.x, at.y + bob - 43, kRestart, 0, kResume, explorer);
    DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_STAMINA_BOX, at.x - 32,
               at.y + bob - 92);
    DrawNumImage(g, cost, AppData::CheckStamina(cost) ? RESCOM_SEB_NUM_BLUE : RESCOM_SEB_NUM_RED,
                 at.x - 17, at.y + bob - 83,  // a neighbour's box may cover the right side
                 {.anchor = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE});
}

void DispatchSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int value = ButtonSystem::GetClicked(e);
    if (value == -1) return;
    // Compared as a whole value, before the branches below split it into type and number.
    if (value == kResume) {
        // He may have died or been called home since the button was drawn; then nothing is paid.
        if (Entity* explorer = ButtonSystem::GetEntityUnder(world_, e);
            IsAlive(explorer) && SearchDispatch(*explorer))
            PayAndResume({explorer});
    } else if (int number = value & 0xFFFF; TouchValueTypeOf(value) == VALUE_DISPATCH_FLAG) {
        const MapComponent& map = world_.map();
        // The window gets a copy of its own, because the entry may change or vanish while the
        // window is open. If the dispatch has ended already, the touch does nothing.
        if (const Dispatch* found = SearchDispatch(number % map.width, number / map.width))
            AppData::Push(CreateResidentList({.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT,
                                              .dispatch = std::make_shared<Dispatch>(*found)}));
    } else if (TouchValueTypeOf(value) == VALUE_RETURN_BUTTON) {
        if (Entity* explorer = SearchExplorer(number))
            AppData::Push(AskWhatToChange(*explorer, {.title = "確認"}));
    }
}

}  // namespace game
