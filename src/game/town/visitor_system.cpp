/*
 * Brings guests to the realm by sea and by air. A touch on the button of a port leads to a payment
 * and then to CallShip; Update takes the ship through arrival, stay and departure, and during the
 * stay LetAshore creates visitors at intervals. Ships know their port by id and visitors remember
 * it, so both can go on after the port is torn down. Init must run first, because it fills the
 * lists of visitors and ports that the other methods use and registers the handlers that keep the
 * ports up to date. Drawing reads the same lists.
 */
#include "game/town/visitor_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/list_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/route.h"
#include "game/ai/shop.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/save_keys.h"
#include "game/common/time_units.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/upgrade_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/define.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/facility_boards.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/info_system.h"
#include "game/view/library_texts.h"
#include "game/view/lighting_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/matrix.h"
#include "language/language.h"

namespace game {
namespace {

using Chip = MapChipData;

constexpr int kPassage = 21;  // updates that arriving and leaving take

int CategoryOf(const Entity& e) { return e.mapChip().GetData().category; }

// The player can tear down only docks for airships. So a ship whose port is gone is an airship.
bool Flies(const Entity* port) {
    return !IsAlive(port) || CategoryOf(*port) == Chip::CATEGORY_AIR_DEPOT;
}

// A ship waits for guests who could not go ashore while the town stood still, for instance behind a
// menu.
int64_t SecondsOfStay(const Ship& ship, const Entity& port) {
    // The ship leaves only when both the clock and the count of updates have run out. The clock
    // goes on while the town stands still, but ship.Frame does not, and it is what brings guests
    // ashore. Both are rounded up, so 1 ms still shows as 1 second and the display reaches 0 just
    // when the ship may leave. The 0 keeps an overdue ship from showing a negative time.
    constexpr int kSecond = Lib::SecToFrame(1);
    const FacilityComponent& facility = port.facility();
    int frames = facility.GetData().GetWorkTimeFrames(facility.limitLevel()) - ship.Frame;
    return std::max({(ship.RemainingStayTimeMillis() + 999) / 1000,
                     int64_t(frames + kSecond - 1) / kSecond, int64_t(0)});
}

// Guests who come by airship pay for nothing else.
bool IsAnythingOnShow(World& world) {
    // An empty shelf does not count: something living in the sense of IsAlive must lie in its
    // cell.
    for (const Entity& e : world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && CategoryOf(e) == Chip::CATEGORY_EXHIBITION_SHELF &&
            std::ranges::any_of(e.cell().children, &IsAlive))
            return true;
    return false;
}

// Guests who come by sea pay in shops and inns, and for a talk with the ruler.
bool IsAnybodyToVisit(World& world) {
    for (const Entity& e : world.GetSubSet(ComponentType::Land)) {
        if (e.land().isNonOwner()) continue;
        const HouseData& house = e.land().houseData();
        // Stores that take silver are left out, since guests by sea do not bring any.
        bool sells =
            house.type == HouseData::TYPE_STORE && !house.Check(HouseData::FLAG_SILVER_PAYMENT);
        if ((sells || house.category == HouseData::CATEGORY_KING_HOUSE) && Ai::CanGuestsFind(e))
            return true;
    }
    return false;
}

// Frame counts the updates within one state. Without the reset, the next movement would begin in
// the middle, and the stay would start with updates that belong to the arrival.
void Enter(Ship& ship, int state) {
    ship.State = state;
    ship.Frame = 0;
}

template <class Fits>
Entities Select(const Subset& visitors, Fits fits) {
    Entities found;
    for (Entity& e : visitors)
        if (fits(e)) found.push_back(&e);
    return found;
}

}  // namespace

// Negative once the time has passed, so callers must clamp it.
int64_t Ship::RemainingStayTimeMillis() const {
    return DepartureTimeMillis - AppData::GetTimeMillis();
}

void VisitorSystem::Init(World& world) {
    // The pointer refers to the subset of the world and is used for as long as this system runs,
    // so new visitors need no registration here.
    visitors_ = &world.GetSubSet(Filter::And(ComponentType::Human, ComponentType::Visitor));
    // The list is built from scratch, so another Init adds no port twice. Later changes arrive
    // through the two map chip events.
    ports_.clear();
    for (Entity& e : world.GetSubSet(ComponentType::Facility))
        if (IsPort(e)) ports_.push_back(&e);
    world.AddEventHandler<&VisitorSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&VisitorSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world.AddEventHandler<&VisitorSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&VisitorSystem::OnChangeMonth>(EventType::ChangeMonth, this);
}

// ---- Ports

bool VisitorSystem::IsPort(const Entity& e) {
    // The components are checked first because the lines below read both without asking. A gate is
    // a port only if its data name a parent chip.
    if (!e.hasMapChip() || !e.hasFacility()) return false;
    int category = CategoryOf(e);
    return category == Chip::CATEGORY_AIR_DEPOT ||
           (category == Chip::CATEGORY_GATE && e.facility().GetData().parentChipId != -1);
}

// Level 1 is step 0 of 99 and gives the slow interval, level 100 is step 99 and gives the fast
// one. The seconds are cut to a whole number before they become updates. Sail divides by the
// result, so both limits must be at least one second.
int VisitorSystem::GetVisitorAppearIntervalFrame(const Entity& port) {
    constexpr int kSecond = Lib::SecToFrame(1);
    auto [slow, fast] = Define::VISITOR_APPEAR_INTERVAL_SECONDS;
    float level = float(port.facility().level());
    return int(Graph::Easing(float(slow), float(fast), 99.f, level - 1, 0.f)) * kSecond;
}

// The end of the pier, or the dock itself.
Pos VisitorSystem::GetGatePosition(const Entity& port) {
    // The y of the returned position is the Z of the world, as the map lies flat. LetAshore passes
    // it on as the third coordinate.
    const MapComponent& map = port.world().map();
    auto [xi, yi] = At(port);
    return CategoryOf(port) == Chip::CATEGORY_GATE ? Pos{map.stepX * (xi + 6), map.stepZ * (yi + 1)}
                                                   : Pos{map.stepX * xi, map.stepZ * yi};
}

// Visitors leave through the port they came by. If it is gone, gateXi_ and gateYi_ are the way
// out, so there is a goal even in a realm without ports.
Pos VisitorSystem::GetGatePositionOf(const Entity& visitor) const {
    const Entity* port = Recall(visitor, BKL::PORT_ENTITY_ID);
    const MapComponent& map = world_.map();
    return port ? GetGatePosition(*port) : Pos{gateXi_ * map.stepX, gateYi_ * map.stepZ};
}

void VisitorSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips) {
        if (!IsAlive(e) || !IsPort(*e)) continue;
        // A port that is only moved may already be in the list. A second entry would draw its
        // button twice.
        AddIfNotContains(ports_, e);
        for (Ship& ship : ships_)  // if a dock is moved, its ship moves with it
            if (ship.PortId == e->id()) ship.X = e->position().x, ship.Z = e->position().z;
    }
}

// Ships of a removed port stay in ships_. Sail notices that the port is gone and sends them off.
void VisitorSystem::OnDestructMapChips(const Entities& chips, bool) {
    std::erase_if(ports_, [&](Entity* port) { return IndexOf(chips, port) >= 0; });
}

// ---- Ships

void VisitorSystem::CallShip(const Entity& port) {
    // A dock holds the airship itself, while a ship at sea lies 8 cells to the right of its gate
    // and 4 further down. The departure time is not set yet, since the stay only begins after the
    // arrival.
    const MapComponent& map = world_.map();
    Location berth = At(port);
    if (!Flies(&port)) berth = {berth.x + 8, berth.y + 4};
    ships_.push_back({.X = float(map.stepX * berth.x),
                      .Z = float(map.stepZ * berth.y),
                      .State = Ship::STATE_ARRIVAL,
                      .PortId = port.id()});
}

void VisitorSystem::Update(int) {
    // Wraps to 0 before the addition could overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    for (Ship& ship : ships_) Sail(ship);
    // Ships are removed after the loop, because erasing within it would invalidate the reference
    // that Sail works on.
    std::erase_if(ships_, [](const Ship& ship) { return ship.State == Ship::STATE_NONE; });
}

void VisitorSystem::Sail(Ship& ship) {
    // Looked up again at each update, as the port may have been torn down since. From here on,
    // whatever reads the port needs open to be true.
    const Entity* port = world_.GetEntity(ship.PortId);
    bool open = IsAlive(port);
    switch (ship.State) {
        case Ship::STATE_ARRIVAL:
            // The movement takes 20 steps from 0, which makes 21 updates: the last one sees Frame
            // 20 and puts the airship exactly on the ground before the state changes. Ships at sea
            // keep their height.
            if (Flies(port)) ship.Y = Graph::Easing(10.f, 0.f, 20.f, float(ship.Frame), 80.f);
            if (++ship.Frame < kPassage) return;
            // If the port vanished during the arrival, no departure time is set, and the ship
            // leaves at its first update in the next state.
            if (open) {
                const FacilityComponent& facility = port->facility();
                int64_t stay = facility.GetData().GetWorkTimeSeconds(facility.limitLevel());
                ship.DepartureTimeMillis = AppData::GetTimeMillis() + stay * 1000;
            }
            return Enter(ship, Ship::STATE_STAY);
        case Ship::STATE_STAY:
            // The first guest comes at once, at Frame 0. With an interval of 300 updates, the next
            // ones follow at 300 and 600. The increment also feeds SecondsOfStay, so it must
            // happen at each update of the stay and not just when somebody goes ashore.
            if (open && ship.Frame++ % GetVisitorAppearIntervalFrame(*port) == 0) LetAshore(*port);
            // Without a port this is skipped, so the ship departs immediately.
            if (open && SecondsOfStay(ship, *port) > 0) return;
            ship.DepartureTimeMillis = 0;
            return Enter(ship, Ship::STATE_DEPARTURE);
        // Departure: after the same 21 updates the state becomes STATE_NONE, and Update removes
        // the ship in that very update.
        default:
            if (Flies(port)) ship.Y = Graph::Easing(0.f, 15.f, 20.f, float(ship.Frame), 80.f);
            if (++ship.Frame >= kPassage) Enter(ship, Ship::STATE_NONE);
    }
}

// ---- Visitors

// Tourists who pay in silver come by airship, all others by sea. Adventurers come only by sea.
void VisitorSystem::LetAshore(const Entity& port) {
    constexpr int kTowardsLand = 3;
    bool bySea = !Flies(&port);
    List<const JobData*> tourists, adventurers;
    for (const JobData& job : Data::jobData) {
        bool rich = job.Check(JobData::FLAG_AIRSHIP_ONLY | JobData::FLAG_HAS_SILVER_COIN);
        // By sea, bySea is true and only tourists who are not rich pass; by air it is false and
        // only rich ones do.
        if (job.type == JobData::TYPE_TOURIST && rich != bySea) tourists.push_back(&job);
        if (bySea && job.isWanderer() && job.isFound()) adventurers.push_back(&job);
    }
    // The dice are thrown only if there is an adventurer to send. Pick therefore gets an empty
    // list only when tourists are missing, and then nobody comes until the next interval.
    bool isAdventurer =
        !adventurers.empty() && Random::Hits(Define::RATE_OF_WANDERER_APPEAR_FROM_SHIP);
    const auto& jobs = isAdventurer ? adventurers : tourists;
    if (jobs.empty()) return;
    int job = Random::Pick(jobs)->id, gender = Random::Rand(2);

    // The id has to be unique among the present visitors, because the touch area in DrawDynamic
    // identifies a person by it. Ids of people who have left can be used again.
    int id = SearchUnusedId(visitors_->ToList(), [](const Entity* e) { return e->visitor().id; });
    Pos gate = GetGatePosition(port);
    Entity* e = world_.CreateHuman({.job = job,
                                    .at = {float(gate.x), 0, float(gate.y)},
                                    .gender = gender,
                                    .isAdventurer = isAdventurer,
                                    .level = port.facility().level()});
    // Nobody was created, so the total of visitors must not grow either.
    if (!e) return;
    e->direction().dir = kTowardsLand;
    e->AddVisitor({.id = id, .flag = isAdventurer ? VisitorComponent::FLAG_ADVENTURER : 0})
        .AddModifyAnimation({.type = ModifyAnimationComponent::Type::FadeIn, .maxFrame = 10});
    // GetGatePositionOf reads this for the way back. It is stored before the state changes, so the
    // port is already known when the walk to the gate begins.
    Remember(*e, BKL::PORT_ENTITY_ID, port);
    AISystem::ChangeState(*e, HumanComponent::STATE_GO_GATE, 0);
    AppData::Saved(AppData::SAVEI_TOTAL_VISITOR_NUM)++;
}

Entities VisitorSystem::SearchStayingAdventurers(const Entity* town) const {
    return Select(*visitors_, [=](const Entity& e) {
        // The check for null is needed: an adventurer without a town recalls null too, and would
        // otherwise match a search for no town at all.
        return e.visitor().isAdventurer() && town &&
               Recall(e, BKL::ADVENTURER_STAYING_TOWN_ENTITY_ID) == town;
    });
}
Entities VisitorSystem::SearchStayingAdventurersInInn(const Entity* land) const {
    return Select(*visitors_, [=](const Entity& e) {
        return e.visitor().isAdventurer() && land &&
               Recall(e, BKL::ADVENTURER_STAYING_INN_ENTITY_ID) == land;
    });
}
bool VisitorSystem::HasExploredPort() const {
    return std::ranges::any_of(
        ports_, [](const Entity* port) { return IsAlive(port) && IsExplored(*port); });
}

// Asks whether an inn was ever noted and not whether it still stands.
bool VisitorSystem::HasAdventurerWithoutBed() const {
    return !Select(*visitors_, [](const Entity& e) {
                return e.visitor().isAdventurer() &&
                       !e.ai().bl.ContainsKey(BKL::ADVENTURER_STAYING_INN_ENTITY_ID);
            }).empty();
}

// A guest is entered as the staff of the bed, so a bed without staff is free. Null: the inn has
// none left.
Entity* VisitorSystem::SearchFreeBed(const Entity& inn) {
    return Search(inn.land().furnitures, [](const Entity* thing) {
        return IsAlive(thing) && thing->hasFacility() &&
               thing->mapChip().GetData().category == Chip::CATEGORY_BED &&
               thing->facility().GetData().forAdventurer() && thing->facility().NotAnyStaff();
    });
}

void VisitorSystem::ReturnAdventurerToCountry(Entity& e, bool immediately) {
    // The bed is given back first, or it would stay taken after the guest has left. UnassignStaff
    // returns −1 for a bed this person does not use, so the search goes on until the right one is
    // found.
    if (const Entity* inn = Recall(e, BKL::ADVENTURER_STAYING_INN_ENTITY_ID))
        for (Entity* bed : inn->land().furnitures)
            if (IsAlive(bed) && bed->hasFacility() && bed->facility().UnassignStaff(&e) != -1)
                break;
    // At once means that the current action is broken off before the new state is set. Otherwise
    // the way home is only noted as the next state.
    if (immediately) {
        Halt(e);
        AISystem::ChangeState(e, HumanComponent::STATE_RETURN_EXIT, 0);
    } else {
        e.ai().nextState = HumanComponent::STATE_RETURN_EXIT;
    }
    InfoSystem::AddPopup(e.world(), Language::LT("冒険者 <0>さん 滞在を終え帰国", e.human().name));
}

// A month of the calendar counts as a night at the inn.
void VisitorSystem::OnChangeMonth(int, int) {
    for (Entity& e : *visitors_) {
        // Adventurers who have not found an inn yet do not collect nights. The count starts at 0,
        // so it is 2 after two changes of the month.
        if (!e.visitor().isAdventurer() ||
            !e.ai().bl.ContainsKey(BKL::ADVENTURER_STAYING_INN_ENTITY_ID))
            continue;
        BlackboardInt& memory = e.ai().bi;
        memory.Set(BKI::ADVENTURER_STAYING_DAY_COUNT,
                   memory.Get(BKI::ADVENTURER_STAYING_DAY_COUNT, 0) + 1);
    }
}

// ---- The button that calls a ship

void VisitorSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    constexpr int kMostVisitors = 99;
    if (ButtonSystem::GetClicked(e) != ButtonIds::CallShip) return;
    Entity* port = ButtonSystem::GetEntityUnder(world_, e);
    if (!IsAlive(port) || !IsPort(*port)) return;
    const TouchComponent& button = *e.component;
    auto refuse = [&](const char* why) {
        Toast::Add(Language::LT(why), Toast::COLOR_RED, button.x + button.width / 2,
                   button.y + button.height / 2);
    };
    // The limit refuses from 100 visitors on; with 99 a ship can still be called. Its guests are
    // not counted in advance, so the number may rise further while ships stay.
    if (visitors_->count() > kMostVisitors) return refuse("観光客が最大です。");
    constexpr int kSignboards[] = {Chip::CATEGORY_SIGNBOARD};
    auto [xi, yi] = At(*port);
    // The reach is that of the first signboard in the data, whichever kind stands near the port.
    int reach = Chip::FirstDataCategoryOf(kSignboards[0])->facilityData().validRange;
    if (MapSystem::GetMapChipsOfCategoriesInRadius(world_, xi, yi, reach, {kSignboards}).empty())
        return refuse("近くに看板が必要です");

    const FacilityComponent& facility = port->facility();
    // This comes before the payment, because prices and stores refer to the current town.
    world_.system<TownSystem>().TurnTo(facility.belongTown);  // this town pays for it
    const FacilityData& data = facility.GetData();
    Cost cost{data.GetWorkCost(facility.limitLevel()), AppData::CURRENCY_POINT, data.workCostType};
    AppData::Push(CreatePayCost(
        [this, port] {
            // The port may have been torn down between the touch and the payment, so the pointer
            // is checked again before it is used. False reports that no ship was called.
            if (!IsAlive(port)) return false;
            CallShip(*port);
            // The hints only inform the player. The ship is on its way in either case.
            if (Flies(port) && !IsAnythingOnShow(world_))
                Toast::Add(Language::LT("見せる物がないと、銀貨は入りません"), Toast::COLOR_AQUA);
            if (!Flies(port) && !IsAnybodyToVisit(world_))
                Toast::Add(Language::LT("お客さんが行けるお店がありません"), Toast::COLOR_AQUA);
            return true;
        },
        {cost}));
}

void VisitorSystem::DrawCallButton(Graphics& g, const Entity& port) const {
    const FacilityComponent& facility = port.facility();
    // While a ship belongs to this port there is no button, which keeps it to one ship at a time.
    if (facility.isIndependence() ||
        std::ranges::any_of(ships_, [&](const Ship& ship) { return ship.PortId == port.id(); }))
        return;
    Pos at = AppData::ToScreenPos(&port, true);
    if (facility.isUpgrading()) {  // all ports get their level together
        bool isShown = port.world().system<UpgradeSystem>().ShowsTimer(port);
        // Despite its name, IsInOffscreen is used here as true for a box that has to be drawn. The
        // countdown is left out where UpgradeSystem already shows one.
        if (!isShown && AppData::IsInOffscreen(at.x, at.y - 31, 40, 63))
            DrawTimer(g, at.x, at.y - 25, facility.remainingUpgradeTimeSeconds());
        return;
    }
    if (facility.Check(FacilityComponent::FLAG_LOCK)) return;
    if (Flies(&port)) at.y -= 20;
    if (!AppData::IsInOffscreen(at.x - 25, at.y, 50, 46)) return;
    // Moves the button by one pixel every ten updates: frame 25 gives 0 and frame 35 gives 1.
    at.y += frame_ / 10 % 2;
    // DrawFacilityButton returns the position that the price and the town icon are placed by, so
    // it must come before them.
    at = DrawFacilityButton(g, port, {ButtonIds::CallShip, RESGAME_SEB_CALL_SHIP_BUTTON, 0}, at);
    // The price is taken from the same data and level as in OnButtonTouch. Change both together,
    // or the player pays something else than the button shows.
    const FacilityData& data = facility.GetData();
    DrawPointCost(g, at.x, at.y - 53, data.workCostType, data.GetWorkCost(facility.limitLevel()),
                  Graphics::ANCHOR_CENTER, 0, facility.belongTown);
    // Another town than the one in the panel pays.
    if (const Entity* town = facility.belongTown;
        IsAlive(town) && town != port.world().system<TownSystem>().currentTown())
        DrawTownIcon(g, town->town().id - 1, at.x - 30, at.y - 54);
}

// ---- Pictures

namespace {

// The remaining time of the ship. The box is 40 pixels wide, or wider if the number needs it.
void DrawStay(Graphics& g, int x, int y, int64_t seconds) {
    constexpr int32_t kOutline = AppData::Rgb(185, 144, 15), kFilling = AppData::Rgb(244, 196, 41);
    std::string time = Lib::TimeToString(seconds);
    // A number 30 pixels wide needs 36 and gets 40; one of 50 pixels gets 56.
    int width = std::max(GetNumImageWidth(Sprites(), time, RESCOM_SEB_NUM_S_02) + 6, 40);
    DrawBox(g, x, y, width, 24, {kOutline, kFilling});
    g.PushFont(8);
    g.DrawString(Language::LT("滞在"), x + width / 2, y + 3, Graphics::ANCHOR_CENTER,
                 AppData::ColorBlack);
    g.PopFont();
    DrawNumImage(g, time, RESCOM_SEB_NUM_S_02, x + width / 2, y + 14,
                 {.anchor = Graphics::ANCHOR_CENTER});
}

}  // namespace

void VisitorSystem::DrawShip(Graphics& g, const Ship& ship) const {
    constexpr int kShip = 20;
    ResourceManager& pictures = Sprites(AppData::RSRES_VEHICLE);
    Pos at = AppData::ToScreenPos(world_, ship.X, ship.Y, ship.Z, true);
    // The picture of the ship at sea also serves as the measure for airships when deciding whether
    // to draw.
    Rect area = GetSpriteRect(pictures, kShip);
    if (!AppData::IsInOffscreen(at.x + area.x, at.y + area.y, area.width, area.height)) return;

    bool flies = Flies(world_.GetEntity(ship.PortId));
    int strength = ship.State == Ship::STATE_ARRIVAL     ? Graph::Easing(0, 255, 20, ship.Frame, 80)
                   : ship.State == Ship::STATE_DEPARTURE ? Graph::Easing(255, 0, 20, ship.Frame, 80)
                                                         : 255;
    // The two weights add up to 255, so the ship blends with the background: at strength 0 there
    // is only background, at 255 only the ship. The 20 steps match the movement in Sail.
    g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
    g.PushBlendMode(Graphics::BLEND_LIGHT, LightingSystem::GetLandColor());
    if (flies) {
        // The swing of 2.7 is cut to whole pixels, so the airship floats between −2 and 2.
        int bob = int(FastMath::Sin(5 * frame_) * 0.9f * 3);
        DrawSprite(g, pictures, RESVEHICLE_SEB_AIRSHIP, at.x, at.y + bob);
    } else {
        Matrix sway;
        float lean = FastMath::Tan(2 * FastMath::Cos(2 * frame_));
        sway.SetValues({1, 0, 0, lean, 1, 0, 0, 0, 1});
        // Only the ship sways. The matrix is removed before anything else is drawn.
        g.PushMatrix(sway);
        DrawSprite(g, pictures, kShip, at.x, at.y);
        g.PopMatrix();
    }
    // The modes are removed in the reverse order of setting them, and before the box with the
    // time, which would otherwise take on the light of the land.
    g.PopBlendMode();
    g.PopRenderMode();
    // SecondsOfStay reads the facility of the port, so the port must still be alive.
    if (const Entity* port = world_.GetEntity(ship.PortId);
        ship.State == Ship::STATE_STAY && IsAlive(port))
        DrawStay(g, at.x + (flies ? -20 : 22), at.y - (flies ? 118 : 78),
                 SecondsOfStay(ship, *port));
}

void VisitorSystem::DrawDynamic(Graphics& g) {
    constexpr int kGreeting = 46;
    for (const Ship& ship : ships_) DrawShip(g, ship);
    for (const Entity* port : ports_) DrawCallButton(g, *port);
    ResourceManager& pictures = Sprites(AppData::RSRES_GAME);
    for (const Entity& e : *visitors_) {
        if (e.hasInvisible()) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (!AppData::IsInOffscreen(at.x - 30, at.y - 67, 60, 67)) continue;
        // Marks of people behind a balloon would wander over it.
        auto isFree = [&](int y) { return GameView::BesideOthers({at.x - 19, y, 38, 12}) == 0; };
        // The mark and the button below are tested separately, since a balloon may cover the one
        // and leave the other free.
        if (isFree(at.y - 43))
            DrawSprite(g, pictures, RESGAME_SEB_VISITOR, at.x, at.y - 35,
                       {.anchor = Graphics::ANCHOR_CENTER});
        if (!e.human().job().isWanderer() || !isFree(at.y)) continue;
        DrawSprite(g, pictures, RESGAME_SEB_ADVENTURER, at.x - 30, at.y);
        Rect area = GetSpriteRect(pictures, RESGAME_SEB_RETURN_BUTTON);
        // The parameter carries two numbers: the action in the upper bits and the visitor's id in
        // the lower 16. For id 5 it is 46 × 65536 + 5 = 3014661. An id of 65536 or more would
        // change the action.
        GameView::AddTouchBehind(g, ID_BUTTON, at.x - 30 + area.x, at.y + area.y, area.width,
                                 area.height, kGreeting << 16 | e.visitor().id,
                                 TouchOption::Create().Margin(10, 10, 10, 10));
    }
}

}  // namespace game
