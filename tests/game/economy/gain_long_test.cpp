/*
 * Plays a long series of random actions in one world and checks that none of them leaves the
 * player with more than before. CountAll adds up the belongings wherever they are, and the test
 * calls it before and after one randomly picked method of Player. An action that returns an empty
 * text is not compared. The world is kept from step to step, so each action starts from what the
 * earlier ones left behind, including unfinished sites, people sent away and retired masters.
 */
#include <doctest/doctest.h>

#include <functional>

#include "base/cell_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/combat/monster_system.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/costs.h"
#include "game/economy/gear.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/fixture/belongings.h"
#include "game/fixture/lived_in.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/town/inherit_system.h"
#include "game/town/land_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/relocation_system.h"
#include "game/town/town_system.h"
#include "trials.h"

using namespace game;

namespace {

using Chip = MapChipData;

// Everything in stock, built, worn, learnt, carried or on the ground.
Belongings CountAll(World& world) {
    // The stock is only the start. The loops below add what exists as entities, so a thing that
    // moves between the stock and the world leaves the total unchanged.
    Belongings all = Belongings::Count();
    // The nameless rows repeat the stock of buildings.
    std::erase_if(all.goods, [](const auto& row) { return row.first.starts_with("?"); });
    // The id keeps records with equal names apart. The last loop of CountAll builds the same key
    // to erase rows, so both formats must match.
    auto add = [&](const auto& record) {
        all.goods[fmt::format("{} {}", record.name, record.id)]++;
    };
    // An id without a record adds nothing, and neither does somebody without the component.
    auto addGear = [&](const Entity& e) {
        if (const EquipComponent* worn = e.findEquip())
            for (int id : worn->dataIds)
                if (const EquipData* piece = Data::equipData.Find(id)) add(*piece);
        if (const SkillComponent* skills = e.findSkill())
            for (int id : skills->dataIds)
                if (const SkillData* skill = Data::skillData.Find(id)) add(*skill);
    };
    // People and monsters keep their gear when they change between these groups. If one group were
    // left out, calling somebody back would look like a gain.
    for (Entity& e : world.GetSubSet(ComponentType::Ally)) addGear(e);
    for (Entity* e : world.system<RelocationSystem>().relocators()) addGear(*e);
    for (Entity* e : world.system<InheritSystem>().masterHumans()) addGear(*e);
    for (Entity* e : world.system<MonsterSystem>().GetMonstersInFarm()) addGear(*e);

    // A pile counts with its number, and a material without a stock component counts as one. The
    // key is the name of its parameter, so material brought from the ground to a store stays in
    // the same row.
    for (Entity& e : world.GetSubSet(ComponentType::Material))
        all.purse[Param::Names[e.material().GetData().type]] += e.hasStock() ? e.stock().num : 1;
    for (Entity& e : world.GetSubSet(ComponentType::MapChip)) {
        const Chip& chip = e.mapChip().GetData();
        // Laid ground has one entity for each cell, and its block counts once.
        bool isFirst = chip.layer != Chip::LAYER_BOTTOM || !e.hasMapChipRect() ||
                       At(e) == Location{e.mapChipRect().xi, e.mapChipRect().yi};
        // Sites are left to the next loop, or they would count twice. Chips with infinite stock
        // never run out, so their number says nothing about gains.
        if (isFirst && !e.hasConstruction() && !chip.facilityData().infiniteStock()) add(chip);
    }
    // A site can have several entities, and only the parent counts.
    for (Entity& e : world.GetSubSet(ComponentType::Construction))
        if (const Chip& chip = e.construction().GetData();
            e.construction().IsParent(e) && !chip.facilityData().infiniteStock())
            add(chip);
    // These pieces are no possessions. If they were counted, emptying a slot could look like a
    // gain.
    for (const EquipData& piece : Data::equipData)
        if (piece.Check(EquipData::FLAG_EMPTY))
            all.goods.erase(fmt::format("{} {}", piece.name, piece.id));
    return all;
}

// A player with lots of material who does everything in turn. Each action returns what it did, or
// an empty text if the game did not allow it.
struct Player {
    // Must stay the first member, because world and towns are initialised from it in the order of
    // declaration.
    LivedIn home;
    World& world = home.world;
    TownSystem& towns = world.system<TownSystem>();

    // Gives at most 100 cells of the territory in random order. The actions try them in turn, so
    // an empty result does not mean that no cell in the whole territory would do.
    std::vector<Location> Spots() const {
        auto spots = towns.EnumerateLocationsOfTownTerritory();
        Random::Shuffle(spots);
        spots.resize(std::min<size_t>(spots.size(), 100));
        return spots;
    }
    // Gives null for an empty list, so that Pick always has something to choose from. The callers
    // test for it.
    template <class Entities>
    static Entity* AnyOf(const Entities& all) {
        return all.empty() ? nullptr : Random::Pick(all);
    }
    // Leaves out kings and everybody whom the game does not allow to be removed, because most
    // callers take the person away from the town.
    Entity* Somebody() const {
        Entities all = OstrelSystem::GetResidents(world, false).ToList();
        std::erase_if(all, [](Entity* e) {
            return e->human().job().isKing() || !AISystem::CanRemoveResident(*e);
        });
        return AnyOf(all);
    }
    Entity* SomePlot() const { return AnyOf(world.GetSubSet(ComponentType::Land).ToList()); }
    // Completing the sites is followed by several updates, so that work which the system does only
    // in its updates is also done before the next count.
    void Finish() const {
        world.system<ConstructionSystem>().CompleteAll();
        for (int i = 0; i < 22; i++) world.system<ConstructionSystem>().Update(0);
    }
    // Stops at the first cost that is refused and returns what was taken until then. If the wood
    // is taken and the gold is short, the wood goes back, so a failed payment changes nothing.
    static bool Pay(const std::vector<Cost>& costs) {
        AppData::Payment payment;
        if (std::ranges::all_of(costs, [&](const Cost& c) { return payment.Take(c); })) return true;
        payment.GiveBack();
        return false;
    }

    // Picks one kind of chip at random and puts it on the first spot where all its cells are free
    // to use. If stock or payment fails there, the action gives up instead of trying the next
    // spot.
    std::string Build() {
        List<const Chip*> kinds;
        for (const Chip& chip : Data::mapChipData)
            if (chip.Check(Chip::FLAG_PLACABLE) && !chip.IsTownHall() &&
                chip.type != Chip::TYPE_COMMAND && chip.type != Chip::TYPE_DOOR)
                kinds.push_back(&chip);
        const Chip& chip = *Random::Pick(kinds);
        // Laid ground gets a square with an even side. For anything else the side is 0, and the
        // larger of the size and the unit of the chip decides.
        int side = Footprint::IsLaid(chip) ? 2 * Random::Rand(1, 2) : 0;
        for (Location at : Spots()) {
            auto cells = CellUtil::GetRange(
                at.x, at.y, std::max({chip.sizeWidth, chip.unitWidth, side}),
                std::max({chip.sizeHeight, chip.unitHeight, side}), Direction::DOWN);
            if (!std::ranges::all_of(cells, [&](Location cell) {
                    return ChipPlaceSystem::CheckPlace(world, cell.x, cell.y, 0, &chip);
                }))
                continue;
            // Laid ground is paid for by the cell: a square of 2 by 2 counts 4. A building counts
            // 1, however many cells it covers.
            int count = side ? int(cells.size()) : 1;
            // The stock check and the payment are given no town, so the current one is set to the
            // owner of the cell beforehand.
            towns.SetCurrentTown(towns.SearchTown(at.x, at.y));
            // The stock is checked first, because a successful payment is not returned here.
            if (!ChipPlaceSystem::CheckStock(count, chip) ||
                !Pay(ChipPlaceSystem::GetCosts(count, chip)))
                return "";
            ChipPlaceSystem::PlaceChip(
                world,
                {.xi = at.x, .yi = at.y, .chip = &chip, .range = cells, .constructStart = true});
            // Without this the chip would count both in the stock and on the map.
            ChipPlaceSystem::SubFacilityStock(count, chip);
            // Some sites stay unfinished, so that later actions meet them too.
            if (Random::Hits(80)) Finish();
            return "build " + chip.name;
        }
        return "";
    }
    std::string Remove() {
        for (Location at : Spots()) {
            const Entity* top = DestructSystem::GetTopChip(world, at.x, at.y);
            if (!IsAlive(top)) continue;
            const Chip& chip = top->mapChip().GetData();
            Rect area = Footprint::Of(*top);
            // Only laid ground can be removed by dragging. The area then runs from the corner of
            // the footprint to a random cell near the spot.
            bool drags = Footprint::IsLaid(chip) && Random::Hits(50);
            if (drags)
                area = Footprint::Laid(chip, {area.x, area.y},
                                       {at.x + Random::Rand(4), at.y + Random::Rand(4)}, 0);
            auto cells = CellUtil::GetRange(area, Direction::DOWN);
            // Cells with any objection drop out, and the others are still removed. If none is
            // left, the next spot is tried.
            std::erase_if(cells, [&](Location cell) {
                return DestructSystem::WhyNot(world, cell.x, cell.y, &chip, drags) !=
                       DestructSystem::Objection::None;
            });
            if (cells.empty() || chip.type == Chip::TYPE_ENTRANCE) continue;
            // With addStock the removed things return to the stock, where they have to balance
            // exactly what disappears from the map.
            DestructSystem::DestructChip(world, {.xi = cells[0].x,
                                                 .yi = cells[0].y,
                                                 .range = cells,
                                                 .rangeMode = drags,
                                                 .addStock = true,
                                                 .carpets = true});
            return "remove " + chip.name;
        }
        return "";
    }
    std::string Move() {
        auto& hand = world.system<ChipReplaceSystem>();
        for (Location at : Spots()) {
            Entity* e = MapSystem::GetMapChip(world, at.x, at.y, true);
            // Only finished buildings that the player can place are moved. Laid ground and
            // whatever holds the town stay where they are.
            if (!IsAlive(e) || !e->hasFacility() || !e->hasMapChipRect() || e->hasConstruction() ||
                !e->mapChip().GetData().Check(Chip::FLAG_PLACABLE) ||
                e->mapChip().GetData().layer == Chip::LAYER_BOTTOM || DestructSystem::HoldsTown(*e))
                continue;
            std::string name = e->mapChip().GetData().name;
            hand.SetSrcFacility(e, Random::Rand(4));
            // Tries a new selection of spots and stops at the first one that accepts the building.
            bool moved =
                std::ranges::any_of(Spots(), [&](Location to) { return hand.PlaceChip(to); });
            // The hand is emptied after a failed move too, so that no later action starts with a
            // building in it.
            hand.SetSrcFacility(nullptr);
            return moved ? "move " + name : "";
        }
        return "";
    }
    std::string MovePlot() {
        Entity* land = SomePlot();
        if (!land) return "";
        // The whole rectangle of the plot has to fit at the new place before the plot is moved.
        for (Location at : Spots())
            if (world.system<LandPlaceSystem>().CheckPlace(CellUtil::GetRange(
                    at.x, at.y, land->land().width, land->land().height, Direction::DOWN))) {
                LandPlaceSystem::MoveLand(*land, at.x, at.y);
                return "move a plot";
            }
        return "";
    }
    std::string ClearPlot() {
        Entity* land = SomePlot();
        // DestroyLand can refuse, and then nothing is compared.
        return land && world.system<LandSystem>().DestroyLand(land) ? "clear a plot" : "";
    }
    std::string Dismiss() {
        Entity* e = Somebody();
        if (e) AISystem::RemoveResident(*e, {});
        return e ? "dismiss somebody" : "";
    }
    std::string SendAway() {
        Entity* e = Somebody();
        if (e) world.system<RelocationSystem>().SendAway(*e);
        return e ? "send somebody away" : "";
    }
    std::string CallBack() {
        auto& agency = world.system<RelocationSystem>();
        Entity* e = AnyOf(agency.relocators());
        Entity& town = *Random::Pick(towns.towns());
        // Only one town is tried. If it is full, the person stays away.
        if (!e || TownSystem::IsResidentsFull(world, &town)) return "";
        agency.MoveIn(*e, town);
        return "call somebody back";
    }
    std::string Dress() {
        Entity* e = Somebody();
        if (!e || !e->hasSkill()) return "";
        // Half of the time all slots are emptied, which sends the pieces back to the stock.
        // Otherwise the person chooses from the stock, and may well find nothing better.
        if (Random::Hits(50)) {
            for (int slot = 0; slot < int(e->equip().dataIds.size()); slot++)
                e->equip().SetEquipEmpty(slot);
            return "undress somebody";
        }
        ChooseEquipment(*e);
        ChooseSkills(*e);
        return "dress somebody";
    }
    std::string Retire() {
        Entity* e = Somebody();
        auto& masters = world.system<InheritSystem>();
        if (!e || masters.isFull()) return "";
        masters.Retire(*e);
        return "retire somebody";
    }
    std::string Teach() {
        Entity* e = Somebody();
        auto& masters = world.system<InheritSystem>();
        // There has to be a master already, for example one from Retire.
        Entity* master = AnyOf(masters.masterHumans());
        if (!e || !master) return "";
        masters.ExecuteInherit(*master, *e);
        return "teach somebody";
    }
    std::string Burn() {
        for (Location at : Spots()) {
            Entity* e = MapSystem::GetMapChip(world, at.x, at.y, true);
            if (!IsAlive(e) || e->hasConstruction() || e->mapChip().GetData().IsTownHall() ||
                !e->mapChip().GetData().Check(Chip::FLAG_ATTACK_TARGET))
                continue;
            // Copied before the event, so that nothing is read from the entity afterwards.
            std::string name = e->mapChip().GetData().name;
            // The building falls through the same event as in the game. What is lost does not
            // matter, since the test only looks for gains.
            world.Send(EventType::ChipDown, e, nullptr);
            return "burn " + name;
        }
        return "";
    }
    std::string ChangeMind() {
        // Finishes the older sites first, so that only the order from the following Build can be
        // called off. If Build finishes its site at once, there is nothing to undo.
        Finish();
        Build();
        // The orders are collected first, because calling one off changes the set that the loop
        // runs over. Only the entity that stands for its order is taken, so each order is called
        // off once.
        Entities orders;
        for (Entity& e : world.GetSubSet(ComponentType::Construction))
            if (ConstructionSystem::FindOrder(&e) == &e) orders.push_back(&e);
        for (Entity* order : orders) ConstructionSystem::CallOff(*order);
        return orders.empty() ? "" : "undo";
    }
    std::string Complete() {
        Finish();
        return "finish all sites";
    }
};

}  // namespace

TEST_CASE("nobody gains anything by building, removing, moving, dressing or sending away") {
    using Action = std::string (Player::*)();
    // Build and Remove are listed twice and so come up twice as often as the others.
    constexpr Action kActions[] = {
        &Player::Build,    &Player::Build,    &Player::Remove,    &Player::Remove,
        &Player::Move,     &Player::MovePlot, &Player::ClearPlot, &Player::Dismiss,
        &Player::SendAway, &Player::CallBack, &Player::Dress,     &Player::Retire,
        &Player::Teach,    &Player::Burn,     &Player::Complete,  &Player::ChangeMind};
    Player player;
    player.Finish();
    std::map<std::string, int> done;
    for (int i = 0; i < Trials(3000); i++) {
        // New material keeps the prices affordable. It is added before the count, so it is not
        // taken for a gain.
        if (i % 50 == 0)
            for (Entity* town : player.towns.towns())
                for (int type = Param::Grass; type <= Param::MagicStone; type++)
                    AppData::AddPoint(type, 100'000, town);
        Belongings before = CountAll(player.world);
        std::string what = (player.*Random::Pick(kActions))();
        if (what.empty()) continue;
        CAPTURE(what);
        // More names what has increased. Losses pass, as burning and similar actions may destroy
        // things.
        CHECK(Belongings::More(before, CountAll(player.world)) == "");
        // Counts by the first word: "build" covers all buildings, and "move a plot" is counted
        // together with moved buildings. A text without a space, such as "undo", is used whole.
        done[what.substr(0, what.find(' '))]++;
    }
    // Shows which actions really happened, since one that is never allowed would go unnoticed
    // otherwise.
    for (const auto& [what, count] : done) MESSAGE(count, " times ", what);
}
