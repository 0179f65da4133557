/*
 * Draws what a chest contains, hands the results out one by one, and drives the person who fetches
 * a chest from a store and opens it at a bench. EnterTreasureAnalysing keeps the store in
 * ai.subject and the bench in ai.subject2, and TakeChest adds the chest as ai.subject3.
 * BeginOpening prepares the result queue and the working time, then Open takes results from the
 * queue through TreasureBoxResult until it is empty. The queue belongs to the chest and not to the
 * person, so interrupted work can be continued by another. ExitTreasureAnalysing frees the bench
 * and either destroys the chest or puts it down.
 */
#include "game/ai/treasure.h"

#include "base/config.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/ai/states.h"
#include "game/combat/skill_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/construction_system.h"
#include "game/map/map_system.h"
#include "game/progress/mission_system.h"
#include "game/progress/my_billing.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "language/language.h"

// Chests: who carries them to the workshop, and who opens them.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

void PopUp(Entity& thing) {
    thing.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
}

// What the last argument means depends on effectType: an icon number for points, a record id for
// items and other finds.
void ShowGain(const Entity& chest, int effectType, int num, int what) {
    const PositionComponent& p = chest.position();
    chest.world().CreateEffect({.at = {p.x, p.y + 20, p.z},
                                .type = effectType,
                                .value1 = num,
                                .value2 = what,
                                .res = 0,
                                .anim = true,
                                .maxFrame = 40});
}

// Data types without a display name are passed over silently. In the text <0> is the kind, <1> the
// name and <2> the number; jobs have a wording of their own because their number counts uses, not
// pieces.
void Announce(const Entity& chest, int dataType, std::string_view name, int num) {
    // Of all items only tickets are announced, with the place where they are used.
    std::string_view kind =
        dataType == DataTypes::Item ? "貿易センター" : TreasureData::DataTypeName(dataType);
    if (kind.empty()) return;
    const char* text = dataType == DataTypes::Job ? "から<0>｢<1>｣の権利を<2>回ゲット"
                                                  : "から<0>｢<1>｣を<2>個ゲット";
    InfoSystem::AddPopup(
        chest.world(), Language::LT(text, Language::LT(kind), name, num),
        InfoSystem::Header{AppData::RSRES_MATERIAL, 2, chest.treasure().GetData().img});
}

// If the chest was opened in a building, its contents lie before it.
void PushOut(const Entity& chest) {
    Location cell = At(chest);
    const Entity* building = MapSystem::GetMapChipBuild(chest.world().map(), cell.x, cell.y);
    if (IsAlive(building) && building->hasMapChipRect() &&
        building->mapChip().GetData().type == MapChipData::TYPE_BUILDING)
        ConstructionSystem::PushAside(chest.world(), building->mapChipRect().ToRect());
}

// Diamonds and energy go to the realm. Other contents lie beside the chest.
void GivePoints(World& world, const ItemData& item, int num, Entity* chest) {
    enum { kDiamond = 0, kEnergy = 6 };
    if (item.type == ItemData::TYPE_DIA || item.type == ItemData::TYPE_POINT_STAMINA) {
        bool diamond = item.type == ItemData::TYPE_DIA;
        diamond ? AppData::AddCoin(num) : AppData::AddStamina(num);
        if (chest)
            ShowGain(*chest, EffectComponent::TYPE_GET_POINT, num, diamond ? kDiamond : kEnergy);
        return;
    }
    // Point items and materials list their types in the same order, so the distance from TYPE_DIA
    // is the material type: an item of type TYPE_DIA + 3 gives the material of type 3. If no
    // material has that type, nothing is given.
    int type = item.type - ItemData::TYPE_DIA;
    const MaterialData* material =
        Data::materialData.First([&](const MaterialData& m) { return m.type == type; });
    if (!material) return;
    // Without a chest there is no place to lay anything down, so the current town receives the
    // material directly.
    if (!chest) {
        Entity* town = world.system<TownSystem>().currentTown();
        return MyBilling::GetInstance().StoreAndTell(town, material->GetParamId(), num);
    }
    const PositionComponent& p = chest->position();
    PopUp(world.CreateMaterial({p.x, p.y, p.z}, material->id, num));
    PushOut(*chest);
}

// The goods get a gatherable component, through which people reserve and carry them. Used for what
// should not or cannot go straight into the town's stock.
void PutDown(const ItemData& item, int num, const Entity& chest) {
    const PositionComponent& p = chest.position();
    Entity& goods = chest.world().CreateProduct({p.x, p.y, p.z}, DataTypes::Item, item.id, num);
    goods.AddGatherable({});
    PopUp(goods);
    PushOut(chest);
}

// The item's category decides where it goes, and categories not listed give nothing. A null chest
// means that the item was not found on the map: no effect is shown, and the goods go to a town
// instead of the ground.
void GiveItem(World& world, ItemData& item, int num, Entity* chest) {
    TownSystem& towns = world.system<TownSystem>();
    switch (item.category) {
        case ItemData::CATEGORY_DIA:
        case ItemData::CATEGORY_POINT:
            return GivePoints(world, item, num, chest);
        case ItemData::CATEGORY_GLOBAL_ITEM:
        case ItemData::CATEGORY_TICKET:
            if (chest) ShowGain(*chest, EffectComponent::TYPE_GET_ITEM, num, item.id);
            // No town is passed, because these items do not belong to a single one.
            AppData::AddItem(nullptr, item, num);
            return;
        case ItemData::CATEGORY_ITEM:
            // Coins and food are laid out as goods to be carried away, even if the town has room
            // for them.
            if (chest && (item.IsCoinItem() || item.IsFood())) return PutDown(item, num, *chest);
            if (chest) {  // the contents stay in the town where the chest stands
                Location at = At(*chest);
                Entity* town = towns.SearchTown(at.x, at.y);
                // AddItem returns what did not fit. Of 5 pieces with room for 3, rest is 2: the
                // mission counts 3, and 2 are put down beside the chest.
                int rest = AppData::AddItem(town ? town : towns.currentTown(), item, num);
                MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_ITEM_GET, num - rest, item.id);
                if (rest > 0) PutDown(item, rest, *chest);
                return ShowGain(*chest, EffectComponent::TYPE_GET_ITEM, num, item.id);
            }
            // Without a chest the player may have to pick the receiving town in a form; the item
            // is then handed over by that form and not here.
            if (AppData::IsTownToChoose(world, item))
                return void(AppData::Push(CreateItemAddToTownSelect(&item, num)));
            MyBilling::GetInstance().StoreAndTell(towns.currentTown(), item, num);
    }
}

}  // namespace

// Each entry of the chance list is rolled by itself, so a chest can yield several results, or none
// at all. Callers must be ready for an empty queue. The results keep the order of the list.
std::deque<TreasureResult> DrawContents(const TreasureData& chest) {
    std::deque<TreasureResult> contents;
    for (const TreasureChance& chance : chest.treasureChanceList())
        if (Random::Hits(chance.Rate))
            contents.push_back({chance.Info, Random::Rand(chance.MinNum, chance.MaxNum)});
    return contents;
}

// Hands out exactly one result per call and removes it from the caller's queue, so callers repeat
// it until the queue is empty. The chest may be null or dead; the gain is then booked without
// effects or popups.
void TreasureBoxResult(std::deque<TreasureResult>& contents, Entity* chest, bool addsPopup) {
    if (contents.empty()) return;
    TreasureResult result = contents.front();
    // Removed before the lookup, so a result without a matching record is dropped. If it stayed in
    // front, Open would meet it again and again and never finish.
    contents.pop_front();
    if (!IsAlive(chest)) chest = nullptr;
    const BaseTable* table = Data::GetData(result.Info.DataType);
    BaseData* record = table ? table->Find(result.Info.DataId) : nullptr;
    if (!record) return;
    // Marks the kind as discovered the first time it turns up, whatever is done with the number
    // afterwards.
    if (record->isUnfound()) record->Find(true);
    switch (result.Info.DataType) {
        case DataTypes::Item: {
            auto& item = dynamic_cast<ItemData&>(*record);
            if (chest && addsPopup && item.IsTicket())
                Announce(*chest, result.Info.DataType, item.name, result.Num);
            World& world = chest ? chest->world() : Worlds::Instance().Main;
            return GiveItem(world, item, result.Num, chest);
        }
        case DataTypes::Skill:
        case DataTypes::Job:
        case DataTypes::Equip:
        case DataTypes::MapChip:
        case DataTypes::Valuable: {
            // Only records that keep a stock count are increased. The name is asked for in the
            // same way below, because not every record type needs to have one.
            if (auto* stocked = dynamic_cast<IStock*>(record)) stocked->AddStock(result.Num);
            if (!chest) return;
            auto* named = dynamic_cast<const IName*>(record);
            if (addsPopup && named) Announce(*chest, result.Info.DataType, named->name, result.Num);
            int effect = TreasureData::EffectType(result.Info.DataType);
            if (effect != -1) ShowGain(*chest, effect, result.Num, record->id);
        }
    }
}

// ---- People who can open chests

namespace {

bool Opens(const Entity* facility) {
    return IsAlive(facility) && facility->hasFacility() &&
           facility->facility().GetData().Check(FacilityData::FLAG_TREASURE_ANALYZABLE);
}

// A bench in the person's own house comes first. Otherwise one of the town's suitable buildings
// without staff is picked at random, which spreads people over the workshops. Null if all are
// taken or none exists.
Entity* FindBench(const Entity& e) {
    if (Entity* bench = Ai::SearchTreasureAnalysisFacilityAtHomeOf(e)) return bench;
    const ResidentComponent& resident = e.resident();
    const Entities* buildings =
        IsAlive(resident.town)
            ? e.world().system<TownSystem>().GetBuildings(resident.town->town().id)
            : nullptr;
    Entities free;
    if (buildings)
        for (Entity* building : *buildings)
            if (Opens(building) && building->facility().NotAnyStaff()) free.push_back(building);
    return Random::PickOr<Entities, Entity*>(free, nullptr);
}

// Carries a chest from the store to the bench.
bool TakeChest(Entity& e, const Entity& bench) {
    AIComponent& ai = e.ai();
    if (!IsAlive(ai.subject)) return false;
    Entity* chest = WarehouseSystem::PickupMaterialFromWarehouse(*ai.subject, Param::Treasure, 1);
    if (!chest) return false;
    ai.subject3 = chest;
    if (chest->hasGatherable()) chest->gatherable().Reserve(&e);
    // The chest follows its carrier as an invisible child, and the lift layer draws its picture
    // instead. BeginOpening takes both back.
    chest->position().parent = &e;
    chest->AddInvisible();
    AISystem::ChangeLayer(e, Human::IMG_LIFT, chest->treasure().GetData().img);
    Plan plan(e);
    plan.Animate(AnimationSet::BEHAVIOR_LIFT);
    const PositionComponent& p = bench.position();
    HasWayToUse(e, bench) ? plan.WalkToUse(bench) : plan.WalkTo(int(p.x), int(p.z));
    // The number is kAtBench in UpdateTreasureAnalysing. The phases are passed as plain numbers in
    // several functions, so the order of that enum must not change without them.
    plan.Phase(3);
    return true;
}

void LogContents(const std::deque<TreasureResult>& contents) {
    if (!Config::DEBUG) return;
    std::string names;
    for (const TreasureResult& result : contents) {
        const BaseTable* table = Data::GetData(result.Info.DataType);
        auto* named = dynamic_cast<const IName*>(table ? table->Find(result.Info.DataId) : nullptr);
        if (named) names += (names.empty() ? "" : "\n") + named->name;
    }
    Log::Info("宝箱の中身: " + names);
}

// False: the chest was empty.
bool BeginOpening(Entity& e, const Entity& bench, Entity& chest) {
    AIComponent& ai = e.ai();
    const MapComponent& map = e.world().map();
    CellComponent& cell = chest.cell();
    // The old cell key must be read before xi and yi are overwritten, because the CellChange event
    // tells listeners which cell the chest has left.
    int from = map.GetCellKey(cell.xi, cell.yi);
    const PositionComponent& p = bench.position();
    chest.RemoveInvisible();
    chest.position().parent = nullptr;
    chest.position().x = p.x, chest.position().z = p.z;
    cell.xi = At(bench).x, cell.yi = At(bench).y;
    e.world().Send(EventType::CellChange, &chest, from);
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_SIT, false);
    Plan(e).Turn(bench.direction().dir == Direction::UP ? Direction::LEFT : Direction::UP);

    TreasureComponent& treasure = chest.treasure();
    // Drawn only once per chest. If somebody broke off the work before, the queue still holds the
    // remaining results; drawing again would hand out new contents on top of those already given.
    if (!treasure.resultQueue) treasure.resultQueue = DrawContents(treasure.GetData());
    LogContents(*treasure.resultQueue);
    if (treasure.resultQueue->empty()) {
        Log::Println("宝箱解析: 宝箱の中身が空っぽ");
        // The caller leaves the state on false, and ExitTreasureAnalysing then destroys the chest,
        // because its queue exists and is empty.
        return false;
    }
    int wits = std::max(Param::GetValue(&e, Param::Intelligence), 1);
    ai.work1 = 0;
    // Working time for one result. With hp 100 and Intelligence 23 the divisor is 23 / 5 = 4, so
    // 25 points are needed. Below 5 the division gives 0, and the inner max keeps the divisor at
    // 1.
    ai.work2 = treasure.GetData().hp / std::max(wits / 5, 1);
    // The skill sets the required work to zero, so Open hands out a result at every update. It
    // must run after work2 is computed, or its effect would be overwritten.
    SkillSystem::UseActivitySkillIfSatisfyConditions(e, SkillData::TYPE_TREASURE_ANALYSIS_SKIP,
                                                     [&](const SkillData&) { ai.work2 = 0; });
    return true;
}

// Called once per update while the phase is kOpens. It relies on BeginOpening having filled
// resultQueue, which it dereferences without a test.
void Open(Entity& e, const Entity& bench, Entity& chest) {
    constexpr int kOpened = 1, kGlow = 5;
    AIComponent& ai = e.ai();
    std::deque<TreasureResult>& contents = *chest.treasure().resultQueue;
    bool studio = bench.mapChip().GetData().category == Chip::CATEGORY_STUDIO;
    // A studio works twice as fast: if 25 points are needed, a result comes after 13 updates
    // instead of 25.
    ai.work1 += studio ? 2 : 1;
    if (!contents.empty() && ai.work1 >= ai.work2) {
        chest.seb().frame = kOpened;
        TreasureBoxResult(contents, &chest, true);
        const PositionComponent& p = chest.position();
        e.world().CreateEffect({p.x, p.y + 20, p.z}, kGlow);
        if (Random::Hits(50)) e.world().CreateFukidashi(e, 0, BalloonFlags::Analysing, 20);
        // The count starts again for the next result, so a chest with three results takes three
        // times the working time.
        ai.work1 = 0;
    }
    if (!contents.empty()) return;
    Plan(e).Wait(10).Phase(6);
    // The waiting phase kWaits, while the plan above leads to kDone (6). Without it the next
    // update would call Open again and queue another plan.
    ai.phase = 5;
}

}  // namespace

Entity* Ai::SearchTreasureAnalysisFacilityAtHomeOf(const Entity& e) {
    const ResidentComponent& resident = e.resident();
    const HouseData* house = resident.houseData();
    if (!house || house->category != HouseData::CATEGORY_ANALYSIS) return nullptr;
    Entity* bench = Search(resident.land->land().furnitures, &Opens);
    if (!bench) return nullptr;
    const FacilityComponent& facility = bench->facility();
    // The person's own assignment counts as free, so the bench is still found after he has been
    // made its staff.
    bool isFree = facility.NotAnyStaff() || facility.IsAssigned(&e);
    return isFree && !facility.isUseCountLocked() ? bench : nullptr;
}

// Null means there is nothing to report: the town has no chest in stock, or a skilled resident
// without a task has a bench to go to. The returned text still contains <0> for the caller to fill
// in.
const char* WhyChestsWait(const Entity& town) {
    World& world = town.world();
    const auto& stores = world.system<WarehouseSystem>();
    if (std::ranges::empty(stores.SearchWarehousesHasStock(&town, Param::Treasure))) return nullptr;
    const Entities* buildings = world.system<TownSystem>().GetBuildings(town.town().id);
    // Asks only whether a workshop exists, not whether it is free, so a busy one is not reported
    // as missing.
    bool hasLab = buildings && std::ranges::any_of(*buildings, &Opens);
    for (const Entity& e : world.GetSubSet(ComponentType::Resident)) {
        if (e.resident().town != &town || !HasSkill(e, SkillData::TYPE_TREASURE_ANALYSIS) ||
            Ai::TaskOf(e))
            continue;
        if (hasLab || Ai::SearchTreasureAnalysisFacilityAtHomeOf(e)) return nullptr;
    }
    // With a workshop, the loop found no idle person with the skill. Without one, a skilled person
    // may exist but has no bench at home either.
    return hasLab ? "<0> 宝箱を開ける書生がいません" : "<0> 宝箱解析所がありません";
}

// True as soon as the state is changed, even though EnterTreasureAnalysing may leave it again at
// once for lack of a chest or a bench.
bool Ai::DecideTreasureAnalysing(Entity& e) {
    if (!HasSkill(e, SkillData::TYPE_TREASURE_ANALYSIS) || !Random::Hits(50)) return false;
    AISystem::ChangeState(e, Human::STATE_TREASURE_ANALYSING, 0);
    return true;
}

void Ai::EnterTreasureAnalysing(Entity& e) {
    AIComponent& ai = e.ai();
    Entity* store = e.world().system<WarehouseSystem>().ChooseRandomlyWarehouseHasStock(
        e.resident().town, Param::Treasure);
    // A bench is sought only if there is a chest to open, and nothing is assigned until both are
    // found.
    Entity* bench = store ? FindBench(e) : nullptr;
    if (!bench) return AISystem::ToNextStateImmediate(e, 0);
    ai.subject = store;
    ai.subject2 = bench;
    // Claimed before the walk to the store, so that others who look for a bench without staff pass
    // this one by during the whole errand.
    bench->facility().AssignStaff(&e);
    const PositionComponent& p = store->position();
    Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).WalkTo(int(p.x), int(p.z)).Phase(1);
}

void Ai::UpdateTreasureAnalysing(Entity& e) {
    enum { kToStore, kAtStore, kCarries, kAtBench, kOpens, kWaits, kDone };
    AIComponent& ai = e.ai();
    Entity *bench = ai.subject2, *chest = ai.subject3;
    // Computed anew at each update, because the building or the chest can vanish while the person
    // walks or works.
    bool has = IsAlive(bench) && IsAlive(chest);
    switch (ai.phase) {
        case kAtStore:
            if (!IsAlive(bench) || !TakeChest(e, *bench))
                return AISystem::ToNextStateImmediate(e, 0);
            // TakeChest has queued kAtBench behind the walk; until then the default case watches
            // the plan.
            ai.phase = kCarries;
            return;
        case kAtBench:
            if (!has || !BeginOpening(e, *bench, *chest))
                return AISystem::ToNextStateImmediate(e, 0);
            ai.phase = kOpens;
            return;
        case kOpens:
            if (!has) return AISystem::ToNextStateImmediate(e, 0);
            return Open(e, *bench, *chest);
        case kDone:
            // The saved count rises only for a chest that was still there at the end, so a
            // vanished chest is not counted as opened.
            if (IsAlive(chest)) {
                const PositionComponent& p = chest->position();
                e.world().CreateEffect({p.x, p.y + 20, p.z}, EffectIds::PUFF);
                chest->Destroy();
                AppData::Saved(AppData::SAVEI_TREASURE_ANALYSIS_COUNT)++;
                ai.priorityState = 0;
            }
            return AISystem::ToNextStateImmediate(e, 0);
        default:
            // Walking and waiting phases end up here. A plan that runs out without having set the
            // next phase has failed, and the person would otherwise stand still for ever.
            if (ai.scripts.empty()) AISystem::ToNextStateImmediate(e, 0);
    }
}

void Ai::ExitTreasureAnalysing(Entity& e) {
    AIComponent& ai = e.ai();
    // Tested again, since the building may have been torn down or turned into something else
    // during the work.
    if (Opens(ai.subject2)) ai.subject2->facility().UnassignStaff(&e);
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    // After kDone the chest is already destroyed and this is skipped. It matters when the work
    // breaks off earlier.
    if (Entity* chest = ai.subject3; IsAlive(chest) && chest->hasTreasure()) {
        const auto& contents = chest->treasure().resultQueue;
        if (contents && contents->empty()) {
            chest->Destroy();
        } else {  // another person continues the work
            // The drop call receives only the person, so the chest is first moved to the slot
            // where a carried thing is kept.
            ai.subject4 = chest;
            AISystem::DropGatherableIfCarrying(e);
        }
    }
    // EnterTreasureAnalysing sets the store and the bench but not subject3, so an old chest
    // pointer would otherwise last into the next round.
    ai.subject = ai.subject2 = ai.subject3 = nullptr;
}

}  // namespace game
