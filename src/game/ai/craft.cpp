/*
 * Runs two states that hand over to each other. EnterCraft sends people to fetch material if the
 * store at home is not full; once enough is there, the fetching state sets the working time of the
 * day and returns to crafting. UpdateCraft then goes round: choose a piece, walk to the workshop,
 * work, carry the product away, choose again, until that time is used up. The choice is kept in
 * the AI component: work1 is the table, work2 the id, subject2 the shelf, subject the product.
 * While material is fetched, work1 is the amount instead.
 */
#include "game/ai/craft.h"

#include <algorithm>

#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/define.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/shop.h"
#include "game/ai/states.h"
#include "game/combat/skill_system.h"
#include "game/common/clock.h"
#include "game/common/time_units.h"
#include "game/data/balloon_flags.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/data_types.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/economy/facility_system.h"
#include "game/economy/stock_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "graphics/graph.h"

// Making things at home, and fetching the material for them.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;
using namespace Ai::CraftPhase;

// A workshop whose use count is locked gives null just like a missing one, so callers break off
// the work in both cases.
Entity* StudioOf(const Entity* land) {
    Entity* studio = LandSystem::SearchMapChip(land, Chip::TYPE_FURNITURE, Chip::CATEGORY_STUDIO);
    return studio && studio->hasFacility() && !studio->facility().isUseCountLocked() ? studio
                                                                                     : nullptr;
}

// Both tests are needed: the chip under the person must be a workshop, and the cell must belong to
// their own land, so that a neighbour's workshop does not count.
bool IsAtStudio(const Entity& e, const Entity& land) {
    Location at = At(e);
    const Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    return IsAlive(chip) && chip->mapChip().GetData().category == Chip::CATEGORY_STUDIO &&
           LandSystem::IsInLand(e.cell(), land);
}

// The table of what a house makes; −1: nothing.
int MadeIn(const HouseData& house) {
    switch (house.craftCategory) {
        case HouseData::CRAFT_CATEGORY_EQUIP:
            return DataTypes::Equip;
        case HouseData::CRAFT_CATEGORY_ITEM:
            return DataTypes::Item;
        case HouseData::CRAFT_CATEGORY_SKILL:
            return DataTypes::Skill;
        case HouseData::CRAFT_CATEGORY_FURNITURE:
            return DataTypes::MapChip;
        case HouseData::CRAFT_CATEGORY_COLLECTION:
            return DataTypes::Collection;
    }
    return -1;
}

// Only equipment and items are divided by craft type. A cooked item suits a house for food but not
// one for other items, whereas skills, furniture and collection pieces suit whatever house makes
// them.
bool SuitsHouse(const BaseData& record, int craftType) {
    if (auto* equip = dynamic_cast<const EquipData*>(&record)) return equip->category == craftType;
    if (auto* item = dynamic_cast<const ItemData*>(&record))
        return craftType == (item->Check(ItemData::FLAG_COOKED_GOODS) ? HouseData::CRAFT_TYPE_FOOD
                                                                      : HouseData::CRAFT_TYPE_ITEM);
    return true;
}

// People who have a duty, for instance exploring, go on with it.
void EndWork(Entity& e, int otherwise) {
    Halt(e);
    Ai::FollowDuty(e);
    // Read after FollowDuty, so that what this call leaves behind decides. 0 means that there is
    // no duty, and then `otherwise` is entered.
    int duty = e.ai().priorityState;
    AISystem::ChangeState(e, duty ? duty : otherwise, 0);
}

// The state has already changed when this returns, so a caller must return at once and not touch
// the phase any more.
void Suspend(Entity& e, const char* job, std::string_view reason) {
    Log::Info(fmt::format("[{}中断] {} -> {} -> {}終了", job, e.human().name, reason, job));
    EndWork(e, Human::STATE_WANDER);
}

// ---- One piece after another

Entity* FreeShelf(const Entity& land) {
    for (Entity* shelf : LandSystem::GetMapChips(land, {Chip::CATEGORY_STORE_SHELF})) {
        // An empty shelf is free, and so is one whose stack has room: 3 pieces where 5 fit will
        // do, 5 will not. Goods without a stock component count as full.
        const Entity* goods = Ai::GoodsOn(*shelf);
        if (!goods || (goods->hasStock() && goods->stock().num < Ai::RoomOn(*shelf))) return shelf;
    }
    return nullptr;
}

// What to make next, and for which shelf: more of the goods on it, or something new.
const char* ChoosePiece(Entity& e, const Entity& land, const Entity& studio) {
    // Null means success. Otherwise the text is the reason, which UpdateCraft passes on to
    // SuspendCraft.
    AIComponent& ai = e.ai();
    const HouseData& house = land.land().houseData();
    int type = MadeIn(house);
    const BaseTable* table = type == -1 ? nullptr : Data::GetData(type);
    if (!table) return "工作対象のデータが無い";
    ai.work1 = type;
    ai.subject2 = nullptr;
    // Collection pieces go to the collector's hall, so they need no shelf and subject2 stays null
    // for them.
    if (type != DataTypes::Collection) {
        ai.subject2 = FreeShelf(land);
        if (!ai.subject2) return "商品棚の空きが無い";
        const Entity* sold = Ai::GoodsOn(*ai.subject2);
        // Goods already on the shelf settle the choice, so that the new piece can join their
        // stack. CanCraft is asked only when something new is chosen.
        if (const BaseData* record = sold ? sold->product().GetData() : nullptr) {
            ai.work1 = sold->product().dataType;
            ai.work2 = record->id;
            return nullptr;
        }
    }
    List<int> possible;
    // An id may have no record, hence the test of what Find returns. Pieces not found yet are
    // allowed here, which is how new ones come to be discovered.
    for (int id = 0; id < table->size(); id++)
        if (const BaseData* record = table->Find(id);
            record && Ai::CanCraft(*record, type, e, studio, true))
            possible.push_back(id);
    if (possible.empty()) return "工作条件を満たすデータが無い";
    ai.work2 = Random::Pick(possible);
    return nullptr;
}

// Null: there is no such piece, and the work ends.
BaseData* PieceInWork(Entity& e) {
    const AIComponent& ai = e.ai();
    // Has to come before the lookup, which uses the table without testing it. If null is returned,
    // SuspendCraft has already changed the state.
    if (!Ai::IsCraftableDataType(ai.work1)) {
        Ai::SuspendCraft(e, "工作不可なデータ種類が設定されている");
        return nullptr;
    }
    BaseData* record = Data::GetData(ai.work1)->Find(ai.work2);
    if (!record) Ai::SuspendCraft(e, "データ ID が配列の範囲外");
    return record;
}

void BeginWork(Entity& e, const Entity& studio, const BaseData& piece) {
    constexpr int kHammering = AnimationSet::BEHAVIOR_ATTACK;
    int motion = studio.facility().GetData().motion;
    bool skips = SkillSystem::UseActivitySkillIfSatisfyConditions(
        e, SkillData::TYPE_CRAFT_SKIP, [&](const SkillData&) {
            // Sets the count to its full length instead of finishing here. For a piece of 300
            // frames the next call of Work counts 301, which is past the limit, and the piece is
            // finished in the usual way.
            e.ai().bi.Set(BKI::CRAFT_ELAPSED_TIME_FRAME, Ai::CalcCraftTimeFrame(e, piece));
        });
    // The attack motion doubles as hammering, so the hammer is shown just for workshops that use
    // this motion.
    if (motion == kHammering) AISystem::ChangeWeaponImage(e, DataCache::hammer());
    if (!skips && Random::Hits(30)) Plan(e).Say(BalloonFlags::CraftStart);
    Plan(e).Turn(FacilitySystem::GetUserDirection(&studio)).Animate(motion);
}

void Finish(Entity& e, BaseData& piece) {
    // A cast to a reference throws if the record is no ICraft. For newly chosen pieces CanCraft
    // has ruled that out.
    auto& craft = dynamic_cast<ICraft&>(piece);
    const PositionComponent& p = e.position();
    Entity& product = e.world().CreateProduct({p.x, p.y, p.z}, e.ai().work1, piece.id, 1);
    e.world().CreateEffect({p.x, p.y, p.z}, EffectIds::KIRAKIRA);
    // Must be asked before the count goes up, or the first piece of its kind would no longer pass
    // as new.
    if (!craft.IsCrafted()) Plan(e).Say(BalloonFlags::NewFind);
    craft.AddCraftCount(1);
    // The phase kDone takes the product from here and decides where it goes.
    e.ai().subject = &product;
}

// True: the piece is done. The working day may end earlier.
bool Work(Entity& e, BaseData& piece) {
    BlackboardInt& memory = e.ai().bi;
    // Only the end of a piece sets this count back to 0 in this code, not the exit from the state,
    // so after an interruption the work goes on from the frames already done.
    int frames = memory.Get(BKI::CRAFT_ELAPSED_TIME_FRAME, 0) + 1;
    memory.Set(BKI::CRAFT_ELAPSED_TIME_FRAME, frames);
    // The blow belongs to the attack animation that is playing right now; other motions of a
    // workshop just count on.
    if (Ai::Hits(frames) && e.hasSeb() &&
        AnimationSet::GetBehaviorBySebId(AnimationSet::TYPE_HUMAN, e.seb().id) ==
            AnimationSet::BEHAVIOR_ATTACK)
        Ai::ShowHammerBlow(e);
    // The limit is worked out anew on each call, so a change of skill takes effect during the
    // work. A limit of 0 ends the piece on the first call.
    if (frames <= Ai::CalcCraftTimeFrame(e, piece)) return false;
    memory.Set(BKI::CRAFT_ELAPSED_TIME_FRAME, 0);
    Finish(e, piece);
    return true;
}

// A piece that is finished or on its way to the shelf stays on the ground here. Others store it.
void LetPieceLie(Entity& e) {
    AIComponent& ai = e.ai();
    // Covers a product still at the feet and one in the hands. One that is already on a shelf has
    // another parent or none; it is merely forgotten below and stays where it is.
    if (IsAlive(ai.subject) && (ai.phase == kDone || ai.subject->position().parent == &e)) {
        // Moved to the slot for carried things before the drop below, and the lift layer is taken
        // off the person.
        ai.subject4 = ai.subject;
        AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    }
    AISystem::DropGatherableIfCarrying(e);
    ai.subject = nullptr;
}

void CarryToHall(Entity& e, Entity& piece) {
    // Either way the piece belongs to this person before Lift is queued. An existing component is
    // reserved, not added a second time.
    if (piece.hasGatherable())
        piece.gatherable().Reserve(&e);
    else
        piece.AddGatherable({.carrier = &e});
    e.ai().subject4 = &piece;
    Plan(e)
        .Wait(5)
        .Animate(AnimationSet::BEHAVIOR_HAND)
        .Say(BalloonFlags::CraftEnd)
        .Lift()
        .Phase(kAtHall);
}

void CarryToShelf(Entity& e, Entity& piece, const Entity& shelf) {
    // Unlike on the way to the hall, the piece is taken along right now and not by a queued Lift.
    // The walk to the shelf can therefore be queued directly.
    Ai::TakeAlong(e, piece);
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_LIFT, false);
    const PositionComponent& p = shelf.position();
    Plan(e)
        .Wait(5)
        .Animate(AnimationSet::BEHAVIOR_HAND)
        .Say(BalloonFlags::CraftEnd)
        .Wait(20)
        .Animate(AnimationSet::BEHAVIOR_LIFT)
        .WalkTo(int(p.x), int(p.z))
        .Phase(kAtShelf);
}

void SetOnShelf(Entity& e, Entity& piece, Entity& shelf) {
    const PositionComponent& p = shelf.position();
    int dir = shelf.direction().dir;
    Location step = Direction::OFFSETS[dir];
    // Ends the carrying before the position is set in world units. Without it LetPieceLie would
    // still take the piece for carried and put it on the ground.
    piece.position().parent = nullptr;
    // Puts the goods 10 units in front of the shelf on the side it faces: with an offset of {0,
    // 1}, a shelf at z 100 gives z 110.
    piece.position().Set(p.x + float(10 * step.x), p.y, p.z + float(10 * step.y));
    piece.RemoveInvisible();
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    // Tries to add the piece to the goods already there. If that fails, for instance on an empty
    // shelf, the piece itself becomes the goods. It is not used after this line.
    if (!StockSystem::PushStock(piece, Ai::GoodsOn(shelf))) CellSystem::AddChild(&shelf, &piece);
    Plan(e)
        .Turn(dir)
        .Animate(AnimationSet::BEHAVIOR_HAND)
        .Say(BalloonFlags::DropOff)
        .Wait(20)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Wait(10)
        .Phase(kChoose);
}

}  // namespace

void Ai::SuspendCraft(Entity& e, std::string_view reason) { Suspend(e, "工作", reason); }
void Ai::SuspendSupplyMaterial(Entity& e, std::string_view reason) {
    // Without this key EnterCraft checks the material again before any work. SuspendCraft leaves
    // it in place, so the rest of the working time stays available.
    e.ai().bi.Remove(BKI::CRAFTABLE_TIME_IN_ONE_DAY);
    Suspend(e, "資源補充", reason);
}

bool Ai::IsCraftableDataType(int dataType) {
    // Has to match what MadeIn can return, since PieceInWork breaks off the work for any other
    // table.
    constexpr int kCraftable[] = {DataTypes::MapChip, DataTypes::Equip, DataTypes::Item,
                                  DataTypes::Skill, DataTypes::Collection};
    return Contains(kCraftable, dataType);
}

bool Ai::CanCraft(const BaseData& record, int dataType, const Entity& e, const Entity& studio,
                  bool allowsUnfound) {
    auto* craft = dynamic_cast<const ICraft*>(&record);
    const HouseData* house = e.hasResident() ? e.resident().houseData() : nullptr;
    // The first two tests protect the later ones, which use both pointers. The limits are
    // inclusive: a workshop of level 3 makes pieces that ask for level 3 or less.
    return craft && house && IsCraftableDataType(dataType) && craft->IsCraftable() &&
           (allowsUnfound || record.isFound()) &&
           studio.facility().level() >= craft->CraftTermStudioLevel() &&
           Param::GetValue(&e, Param::Intelligence) >= craft->CraftTermIntelligence() &&
           SuitsHouse(record, house->craftType);
}

bool Ai::MakesNewThings(const Chip& studio, int level) {
    // First serves as a yes or no here: the house it finds becomes true, and null becomes false.
    return Data::houseData.First([&](const HouseData& house) {
        int type = house.studioId == studio.id ? MadeIn(house) : -1;
        const BaseTable* table = type == -1 ? nullptr : Data::GetData(type);
        for (int id = 0; table && id < table->size(); id++) {
            const BaseData* record = table->Find(id);
            auto* craft = dynamic_cast<const ICraft*>(record);
            // Asks for exactly this level, not for at most this level. For level 3 a piece that
            // asks for 2 does not count, since the workshop could make it before.
            if (craft && craft->IsCraftable() && craft->CraftTermStudioLevel() == level &&
                SuitsHouse(*record, house.craftType))
                return true;
        }
        return false;
    });
}

int Ai::CalcCraftTimeFrame(const Entity& e, const BaseData& record) {
    // The rate is a percentage of the piece's own time, and the skills below lower it.
    int rate = record.isFound() ? 100 : Define::UNFOUND_CRAFT_TIME_RATE;
    auto* item = dynamic_cast<const ItemData*>(&record);
    if (item && item->Check(ItemData::FLAG_HARVEST)) {
        // For a harvest the farm skill and the Gathering value shorten the time; without the skill
        // the rate stays as it is, with no extra charge.
        if (HasSkill(e, SkillData::TYPE_FARM))
            rate -= Graph::Easing(10, 50, 999, Param::GetValue(&e, Param::Gathering), 0);
    } else {
        bool art = dynamic_cast<const CollectionData*>(&record);
        const SkillData* skill = FindSkill(e, art ? SkillData::TYPE_ART : SkillData::TYPE_CRAFT);
        // A skill takes off points, while its absence scales the whole rate. With a rate of 100
        // and a skill value of 20, the result is 80.
        rate =
            skill ? rate - skill->value : rate * Define::CRAFT_TIME_RATE_WHEN_NO_CRAFT_SKILL / 100;
    }
    auto* craft = dynamic_cast<const ICraft*>(&record);
    // A rate of 80 on a piece of 60 seconds gives 48 seconds, which then become frames.
    // Multiplying first matters, because whole numbers would turn 80 / 100 into 0.
    return craft ? Lib::SecToFrame(rate * craft->CraftTimeSec() / 100) : 0;
}

int Ai::CalcCraftTimeSecInOneDay(const Entity& e) {
    constexpr int kUsual = Define::MAX_CRAFT_HOURS_IN_ONE_DAY * 3600;
    const SkillData* longer = FindSkill(e, SkillData::TYPE_CRAFT_TIME_EXTENSION);
    // The skill value is a percentage on top: 50 turns a limit of 8 hours, 28800 seconds, into
    // 43200. The multiplication comes first here too, or the extra half would be lost.
    return longer ? kUsual * (100 + longer->value) / 100 : kUsual;
}

// Takes the first hall in the world, whatever town it stands in. Callers look it up again at each
// step and do not keep the pointer, because the hall may be gone by then.
Entity* Ai::CollectorHall(const Entity& e) {
    for (Entity& facility : e.world().GetSubSet(ComponentType::Facility))
        if (facility.hasMapChip() &&
            facility.mapChip().GetData().category == Chip::CATEGORY_COLLECTOR_HALL)
            return &facility;
    return nullptr;
}

void Ai::EnterCraft(Entity& e) {
    const Entity* land = Ai::LandOf(e);
    if (!land) return SuspendCraft(e, "土地が無い");
    if (!StudioOf(land)) return SuspendCraft(e, "利用可能な工房が無い");
    // Tested before any work starts, since a collection piece could not be delivered without a
    // hall.
    if (MadeIn(land->land().houseData()) == DataTypes::Collection && !CollectorHall(e))
        return SuspendCraft(e, "収集家の間が無い");
    BlackboardInt& memory = e.ai().bi;
    // The key means that the working time of the day is already running, so somebody who was
    // interrupted goes on without fetching material again.
    if (memory.ContainsKey(BKI::CRAFTABLE_TIME_IN_ONE_DAY)) return;
    const Parameter* store = LandSystem::GetMaterialPlaceParameter(land);
    if (!store) {
        Log::Info(fmt::format("[工作中] {} -> 利用可能な室内資材置き場が無い -> 工作終了",
                              e.human().name));
        return EndWork(e, Human::STATE_THINKING);
    }
    // The working time of the day is set after this: fetching material does not use it up.
    if (store->rate() <= 99) return AISystem::ChangeState(e, Human::STATE_SUPPLY_MATERIAL, 0);
    memory.Set(BKI::CRAFTABLE_TIME_IN_ONE_DAY, CalcCraftTimeSecInOneDay(e));
}

void Ai::UpdateCraft(Entity& e) {
    AIComponent& ai = e.ai();
    // These phases wait for a queued Phase command to end them. If that command is lost, choosing
    // again gets the person going.
    if (IsStuckIn(ai, {kCarries, kLaysDown})) ai.phase = kChoose;
    const Entity* land = Ai::LandOf(e);
    if (!land) return SuspendCraft(e, "土地が無い");
    if ((ai.phase == kAtStudio || ai.phase == kWorks) && !IsAtStudio(e, *land)) {
        Plan(e).Wait(20).Phase(kChoose);  // it was moved or removed
        ai.phase = kToStudio;
        return;
    }
    switch (ai.phase) {
        case kChoose: {
            LetPieceLie(e);  // the shelf may have been removed in the meantime
            const Entity* studio = StudioOf(land);
            if (!studio) return SuspendCraft(e, "利用可能な工房が無い");
            if (const char* reason = ChoosePiece(e, *land, *studio)) return SuspendCraft(e, reason);
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .WalkToUse(*studio)
                .Turn(Direction::DOWN)
                .Phase(kAtStudio);
            // There is no case for kToStudio, so the updates do nothing until the queue reaches
            // Phase(kAtStudio).
            ai.phase = kToStudio;
            return;
        }
        case kAtStudio: {
            // Looked up again, because the workshop may have been locked or removed during the
            // walk.
            const Entity* studio = StudioOf(land);
            if (!studio) return SuspendCraft(e, "利用可能な工房が無い");
            const BaseData* piece = PieceInWork(e);
            if (!piece) return;
            BeginWork(e, *studio, *piece);
            ai.phase = kWorks;
            return;
        }
        case kWorks: {
            BaseData* piece = PieceInWork(e);
            if (!piece) return;
            int today = ai.bi.Get(BKI::CRAFT_TOTAL_ELAPSED_TIME_IN_ONE_DAY, 0);
            // Two clocks run side by side: this one adds up game time for the whole day, while
            // Work counts updates for a single piece.
            today += AppData::GetAddTime();
            ai.bi.Set(BKI::CRAFT_TOTAL_ELAPSED_TIME_IN_ONE_DAY, today);
            // Tested before Work, so the end of the day can leave a piece unfinished. If the limit
            // is missing it reads as 0, and the work ends at once.
            if (today >= ai.bi.Get(BKI::CRAFTABLE_TIME_IN_ONE_DAY, 0)) {
                // Both keys go together, so that the next working day starts with a fresh limit
                // and a total of 0.
                ai.bi.Remove(BKI::CRAFTABLE_TIME_IN_ONE_DAY);
                ai.bi.Remove(BKI::CRAFT_TOTAL_ELAPSED_TIME_IN_ONE_DAY);
                return SuspendCraft(e, "1 日の工作可能時間が経過した");
            }
            if (Work(e, *piece)) ai.phase = kDone;
            return;
        }
        case kDone: {
            Entity* piece = ai.subject;
            if (!IsAlive(piece)) {
                ai.phase = kChoose;
                return;
            }
            // The product itself decides where it goes, not the house. Collection pieces go to the
            // hall, everything else to the shelf chosen in ChoosePiece.
            if (piece->product().dataType == DataTypes::Collection) {
                if (!CollectorHall(e))
                    return SuspendCraft(e, "収集品を収集家の間へ運ぼうとする -> 収集家の間が無い");
                CarryToHall(e, *piece);
            } else if (IsAlive(ai.subject2)) {
                CarryToShelf(e, *piece, *ai.subject2);
            } else {
                return SuspendCraft(e, "商品を運ぼうとする -> 商品棚が無い");
            }
            ai.phase = kCarries;
            return;
        }
        case kAtShelf:
            // Keeps further updates from laying the piece down again while the commands of
            // SetOnShelf run. If the piece or the shelf has gone, the choice starts over, and
            // LetPieceLie drops what is still carried.
            ai.phase = kLaysDown;
            if (IsAlive(ai.subject) && IsAlive(ai.subject2))
                SetOnShelf(e, *ai.subject, *ai.subject2);
            else
                ai.phase = kChoose;
            return;
        case kAtHall:  // what does not fit there is carried on
            if (!CollectorHall(e)) return SuspendCraft(e, "収集家の間がない");
            ai.phase = kCarries;
            // A piece that still exists has not been taken in yet, so it is lifted again and the
            // phase returns here. Once it is gone, the next piece is chosen.
            if (IsAlive(ai.subject4))
                Plan(e).Wait(10).Lift().Phase(kAtHall);
            else
                Plan(e).Wait(10).Phase(kChoose);
            return;
    }
}

// The time keys on the blackboard are left alone, so that a person called away in the middle of
// the day can come back to the remaining hours.
void Ai::ExitCraft(Entity& e) {
    LetPieceLie(e);
    e.ai().subject2 = nullptr;
}

// ---- Material for the workshop

namespace {

// Gives the first record of the type the house needs, or null; the fetching state then skips the
// trip.
const MaterialData* MaterialFor(const Entity& land) {
    int type = land.land().houseData().materialType;
    return Data::materialData.First([&](const MaterialData& m) { return m.type == type; });
}

// Takes it from a store or from what the town itself keeps. False: there is none.
bool Fetch(Entity& e, const MaterialData& material) {
    AIComponent& ai = e.ai();
    World& world = e.world();
    Location at = At(e);
    Entity* place = MapSystem::GetMapChip(world, at.x, at.y, true);
    const Chip* chip = IsAlive(place) ? &place->mapChip().GetData() : nullptr;
    int kind = material.GetParamId();
    const char* source = "倉庫";
    // Where the person stands now decides the source, not the place chosen at the start.
    ai.subject4 = chip && chip->category == Chip::CATEGORY_WAREHOUSE
                      ? WarehouseSystem::PickupMaterialFromWarehouse(*place, kind, ai.work1)
                      : nullptr;
    // The hall's own stores, which may be for other things, lie beside its door.
    bool isAtHall = chip && (chip->IsTownHall() || chip->Check(Chip::FLAG_TOWN_HALL_WAREHOUSE) ||
                             chip->category == Chip::CATEGORY_TOWNHALL_BOUNDARY);
    if (!ai.subject4 && isAtHall) {
        source = "タウンホール";
        Entity* town = e.resident().town;
        Parameter* stock = IsAlive(town) ? town->parameter().Get(kind) : nullptr;
        // Sub returns the part it could not take. If 30 are wanted and the town has 12, it returns
        // 18, so 12 are taken and become the load.
        int taken = stock ? ai.work1 - stock->Sub(ai.work1) : 0;
        if (taken > 0) ai.subject4 = &world.CreateMaterial(at, material.id, taken);
    }
    if (!ai.subject4)
        Log::Info(
            fmt::format("[資源補充中] {} -> {}から資源を取り出そうとする -> 資源が無い -> 工作する",
                        e.human().name, source));
    return ai.subject4;
}

}  // namespace

void Ai::UpdateSupplyMaterial(Entity& e) {
    enum { kHowMuch, kWhere, kWalks, kThere, kCarries, kBack };
    AIComponent& ai = e.ai();
    if (ai.phase == kWalks || ai.phase == kCarries) return;  // on the way
    const Entity* land = Ai::LandOf(e);
    Parameter* store = LandSystem::GetMaterialPlaceParameter(land);
    if (!store) return SuspendSupplyMaterial(e, "利用可能な室内資材置き場が無い");
    int needed = land->land().houseData().materialPoint;
    const MaterialData* material = MaterialFor(*land);
    switch (ai.phase) {
        case kHowMuch:
            // The smallest of three limits: what a piece needs, the room in the store and what the
            // person can carry. A need of 40, room for 25 and a load of 30 give 25.
            ai.work1 = std::min(
                {needed, store->maxValue() - store->value(), Param::GetValue(&e, Param::Movement)});
            // With nothing to fetch the trip is left out, and kBack judges the store as it is.
            ai.phase = material && ai.work1 > 0 ? kWhere : kBack;
            return;
        case kWhere: {
            const MapComponent& map = e.world().map();
            auto place =
                e.world().system<WarehouseSystem>().ChooseRandomlyWarehousePositionHasStock(
                    e.resident().town, material->GetParamId());
            // The walk goes before anything still queued, while Phase(kThere) below is appended at
            // the end, so it cannot run before the arrival.
            Plan plan = Plan::First(e);
            if (place) {
                plan.WalkTo(place->x, place->y);
            } else if (auto door = SearchTownhallPosition(e, true)) {
                const Entity& hall = *e.resident().town->town().townhall;
                // The direction of the hall sets the axis of the last half cell. With a step of 20
                // and a door at x 100, `side` leads to x 90 and leaves z unchanged; otherwise z is
                // lowered instead.
                bool side = hall.direction().dir < Direction::DOWN;
                plan.WalkTo(door->x, door->y)
                    .Straight(door->x - (side ? map.stepX / 2 : 0),
                              door->y - (side ? 0 : map.stepZ / 2));
            } else {
                return AISystem::ToNextState(e, 0);
            }
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
            Plan(e).Phase(kThere);
            ai.phase = kWalks;
            return;
        }
        case kThere:
            // Set before the attempt, so that somebody who finds nothing still goes on to the
            // check of the store. The material cannot be null here, as kWhere is entered only with
            // one.
            ai.phase = kBack;
            if (!Fetch(e, *material)) return;
            ai.phase = kCarries;
            Plan(e).Lift().Phase(kBack);
            return;
        case kBack: {
            // What the store holds counts, not what was brought. With a need of 40 and 45 in
            // store, the work starts even after a trip for nothing.
            if (store->value() < needed)
                return SuspendSupplyMaterial(
                    e, fmt::format("資材が足りない {} : {} / {}", Param::Names[store->id()],
                                   store->value(), needed));
            int today = CalcCraftTimeSecInOneDay(e);
            // Setting this key makes EnterCraft skip its material check. The total is reset with
            // it, so the full time is available.
            ai.bi.Set(BKI::CRAFTABLE_TIME_IN_ONE_DAY, today);
            ai.bi.Set(BKI::CRAFT_TOTAL_ELAPSED_TIME_IN_ONE_DAY, 0);
            Log::Info(fmt::format("[工作] {} -> 今日の工作可能時間 -> {} 分", e.human().name,
                                  today / 60));
            Ai::FollowDuty(e, Human::STATE_CRAFTING);
            return AISystem::ToNextState(e, 0);
        }
    }
}

void Ai::ExitSupplyMaterial(Entity& e) {
    // Puts down a load that is still held when the state ends early; one that no longer exists is
    // skipped.
    if (IsAlive(e.ai().subject4)) AISystem::DropOff(e);
}

}  // namespace game
