/*
 * Chooses, works and carries home what residents gather. A resident either fetches a loose thing
 * or works a chip of ground until its vitality is gone; then Exhaust drops chests or materials and
 * changes the ground. Reservations keep two people from the same thing, and subject4 names the
 * piece that the Lift command will pick up. DecideGathering, EnterGather, UpdateGather and
 * ExitGather run the gathering state, while SearchAndGather and AttemptGathering serve people on a
 * journey. Both ways of working the ground meet in ScrGather, a command that is repeated until the
 * chip gives out.
 */
#include "game/ai/gather.h"

#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/choices.h"
#include "game/ai/define.h"
#include "game/ai/fight.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/define.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/exp_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/combat/skill_system.h"
#include "game/data/area_data.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/define.h"
#include "game/data/equip_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/terrain_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/material_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/map/town_nature_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/sprites.h"

// Gathering wood, hay and stone, and bringing them home.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// Things that lie about and can be carried. Map chips are left out because fields and trees may be
// gatherable too, but stay where they are.
Subset& LooseThings(World& world) {
    using namespace ComponentType;
    return world.GetSubSet(Filter::And(Cell, Gatherable, Speed).Nor(MapChip));
}

Entity* GroundUnder(const Entity& e) {
    Location cell = At(e);
    return MapSystem::GetMapChip(e.world(), cell.x, cell.y, false);
}

const AreaData* AreaOf(World& world, Location cell) {
    const Entity* area = world.system<AreaSystem>().GetArea(cell.x, cell.y);
    // Null stands for a cell without a living area, and callers then drop nothing and wake
    // nothing.
    return IsAlive(area) ? &area->area().GetData() : nullptr;
}

// ---- What a resident may take home

// Whether a stronger monster is near. Otherwise one person after the other would go to the load of
// somebody who was beaten there, and fall beside it.
bool IsGuarded(const Entity& e, Location place) {
    using namespace ComponentType;
    constexpr int kRoams = 8;  // cells
    // A job with a searching range of 3 gives 3 + 1 + 8 = 12 cells. The distance is measured from
    // the thing to the monster, not from the resident.
    int reach = Ai::CalcSearchingRange(e, nullptr) + kRoams;
    int level = Param::AverageHumanParamLevels(&e);
    for (const Entity& enemy : e.world().GetSubSet(Filter::And(Cell, Monster, Enemy)))
        if (enemy.monster().level > level && Distance(At(enemy), place) <= reach &&
            !enemy.monster().Check(MonsterComponent::FLAG_BOSS))
            return true;
    return false;
}

// Whether the town can still take some of this material. It throws away what is too much.
bool HasRoomFor(const Entity* town, const Entity& pile) {
    int kind = MaterialSystem::GetParamId(pile);
    // Whatever is not a material, has no parameter id or belongs to no living town passes without
    // a test.
    if (!pile.hasMaterial() || !IsAlive(town) || kind == -1) return true;
    const Parameter* held = town->parameter().Get(kind);
    // Either the store is below its limit or some warehouse is still empty. Both must fail before
    // a pile is refused.
    return (held && held->rate() < 100) ||
           !std::ranges::empty(
               town->world().system<WarehouseSystem>().SearchEmptyWarehouses(town, kind));
}

// Decides whether a loose thing is worth a trip from home. Compared with SearchAndGather it also
// looks at whose ground the thing lies on and whether the way is dangerous.
bool Wants(const Entity& e, const Entity& thing, bool tidiesTown) {
    if (thing.gatherable().isBusy()) return false;
    World& world = e.world();
    Location at = At(thing);
    const Entity* town = world.system<TownSystem>().SearchTown(at.x, at.y);
    const Entity* home = Ai::TownOf(e);
    // On town ground the thing must lie in the resident's own town. Outside the towns anybody may
    // take it except those who tidy the town, who stay at home.
    if (town ? town != home : tidiesTown) return false;
    int kind = MaterialSystem::GetParamId(thing);
    // Danger is weighed for the open country alone; inside the town a strong monster nearby does
    // not matter.
    if (kind == -1 || (!town && IsGuarded(e, at))) return false;
    // A material can go into the town's store or a warehouse, but anything else needs an empty
    // warehouse.
    return thing.hasMaterial()
               ? HasRoomFor(home, thing)
               : !std::ranges::empty(
                     world.system<WarehouseSystem>().SearchEmptyWarehouses(home, kind));
}

// Queues the trip to a loose thing. The caller must have reserved it, and passes the phase to
// enter once it is lifted: 1 ends gathering, kNextCell continues a journey.
void Fetch(Entity& e, Entity& thing, int phase) {
    e.ai().subject4 = &thing;
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
        .Walk(At(thing))
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Wait(10)
        .Lift()
        .Wait(10)
        .Phase(phase);
}

// Chooses the nearest tree or rock of the town that nobody has reserved.
bool BeginNature(Entity& e) {
    constexpr int kNear = 5, kAnywhere = 999;
    int reach = HasSkill(e, SkillData::TYPE_TOWN_MAINTENANCE_PRIORITY) ? kAnywhere : kNear;
    const Entity* town = Ai::TownOf(e);
    if (!IsAlive(town)) return false;
    Entity* chip = e.world().system<TownNatureSystem>().FindNearest(town, At(e), reach);
    // The chip may be gatherable itself, or carry a tree or rock as a child. The reservation goes
    // to whichever it is.
    Entity* thing = !chip || chip->hasGatherable() ? chip : MaterialSystem::GetNature(*chip);
    // A failed reservation ends the attempt here; no second candidate is tried.
    if (!thing || !thing->gatherable().Reserve(&e)) return false;
    // The chip's cell is kept because CancelMaterialGatherReserve has to find the reservation
    // again when the state ends early.
    e.human().targetXi_ = At(*chip).x;
    e.human().targetYi_ = At(*chip).y;
    Plan(e)
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
        .Walk(At(*chip))
        .Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT)
        .Wait(10)
        .Gather(true)
        .Wait(20)
        .Lift()
        .Wait(10)
        .Phase(1);
    return true;
}

// ---- Working a chip

bool CanGatherChip(const Entity& chip) {
    const Entities& children = chip.cell().children;
    const MapChipData& data = chip.mapChip().GetData();
    if (chip.hasGatherable()) {
        if (data.category == Chip::CATEGORY_FARM) return true;
        auto isWater = [](const Entity* e) {
            return IsAlive(e) && e->hasMapChip() &&
                   e->mapChip().GetData().category == Chip::CATEGORY_WATER;
        };
        if (data.category == Chip::CATEGORY_WATER && std::ranges::all_of(children, isWater))
            return true;
    } else if (data.type != Chip::TYPE_TERRAIN_BOUNDARY && data.category != Chip::CATEGORY_GROUND &&
               data.category != Chip::CATEGORY_WASTELAND &&
               data.category != Chip::CATEGORY_LOG_BRIDGE) {
        return false;
    }
    // The first child decides: a tree on the ground can be gathered, but a building there cannot.
    // Bare ground passes too.
    return children.empty() || (IsAlive(children[0]) && children[0]->hasGatherable());
}

// Looks for somebody else in the same cell who is restoring wasteland. ScrGather gives way to
// them, or one would undo the work of the other.
bool SomebodyRestores(const Entity& e) {
    Location at = At(e);
    return std::ranges::any_of(
        e.world().system<CellCullingSystem>().GetCellEntities(at.x, at.y), [&](Entity* other) {
            return other != &e && IsAlive(other) && Ai::StrikesWasteland(*other);
        });
}

void TakeTool(Entity& e, const Entity& chip) {
    const TerrainData& terrain = GetTerrainData(chip);
    // Some terrain is worked by talking, and then no tool is shown.
    if (terrain.Check(TerrainData::FLAG_HUMAN))
        return AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_TALK, false);
    const EquipData* tool = Data::equipData.Find(terrain.weaponId);
    // Without a matching tool the resident keeps the present weapon and motion.
    if (!tool) return;
    AISystem::ChangeWeaponImage(e, tool);
    AnimationSet::ChangeAnimation(e, tool->motion, false);
}

void ShowStroke(Entity& e, const Entity& chip, int amount) {
    int category = chip.mapChip().GetData().category;
    int effect = category == Chip::CATEGORY_GRASS   ? EffectIds::GRASS_MOW
                 : category == Chip::CATEGORY_WATER ? EffectIds::WATER_SPLASH
                                                    : EffectIds::GROUND_DIG;
    const PositionComponent& p = e.position();
    e.world().CreateEffect({.at = {p.x, p.y + 20, p.z},
                            .value1 = amount,
                            .seb = EffectIds::SebId(effect),
                            .img = effect,
                            .depth = true,
                            .anim = true});
    Ai::ShowJumpingNumber(e, amount);
}

// What a worked chip gives lies on the ground. The gatherer reserves the last piece.
class Yield {
  public:
    // Keeps references to the gatherer and the chip, so it must not outlive either. Exhaust
    // creates it for a single stroke.
    Yield(Entity& e, const Entity& chip) : e_(e), world_(e.world()), at_(At(e)), chip_(chip) {}

    // Drops treasure fitting the level of the area. Returns false if nothing fell, and Exhaust
    // then tries materials instead.
    bool DropChests(const TerrainData& terrain) {
        const AreaData* area = AreaOf(world_, At(chip_));
        if (terrain.dropGroupId == -1 || !Random::Hits1000(terrain.itemDropRate) || !area)
            return false;
        List<const TreasureData*> fitting;
        // Both ends of the level range count: a chest for levels 5 to 10 fits areas of level 5 and
        // of level 10.
        for (const TreasureData& chest : Data::treasureData)
            if (chest.group == terrain.dropGroupId && chest.minLevel <= area->level &&
                area->level <= chest.maxLevel)
                fitting.push_back(&chest);
        int num = Random::Rand(terrain.minDropNum, terrain.maxDropNum);
        // Each chest is drawn anew, so the same kind may fall more than once.
        for (int i = 0; i < num && !fitting.empty(); i++)
            PopUp(world_.CreateTreasure(at_, Random::Pick(fitting)->id), i);
        return num >= 1 && !fitting.empty();
    }

    // Drops one kind of material, in as many portions as the terrain allows. Portions join a pile
    // that already lies in the cell if it has room.
    bool DropMaterials(const TerrainData& terrain) {
        if (!Random::Hits1000(terrain.materialDropRate)) return false;
        List<int> kinds;
        // The index in the list is the material type. Types without points are left out, and grass
        // stands in if none is left.
        for (size_t i = 0; i < terrain.materialPoints.size(); i++)
            if (terrain.materialPoints[i] > 0) kinds.push_back(int(i));
        int kind = Random::PickOr(kinds, int(MaterialData::TYPE_GRASS));
        const MaterialData* material =
            Data::materialData.First([&](const MaterialData& m) { return m.type == kind; });
        const AreaData* area = AreaOf(world_, at_);
        if (!material || !area) return false;
        int num = Random::Rand(terrain.minDropNum, terrain.maxDropNum);
        for (int i = 0; i < num; i++) {
            // The area can add to the yield or lower it, but each portion holds at least one unit:
            // 3 and -1 make 2, while 1 and -4 would make -3 and are raised to 1.
            int units = std::max(terrain.materialPoints[kind] + area->materialPoints[kind], 1);
            Entity* pile =
                MaterialSystem::SearchMaterial(world_, at_.x, at_.y, material->GetParamId(), true);
            if (pile && pile->stock().HasRoomFor(units)) {
                pile->stock().num += units;
                Take(*pile);
            } else {
                PopUp(world_.CreateMaterial(at_, material->id, units), i);
            }
        }
        return num >= 1;
    }

  private:
    void PopUp(Entity& thing, int place) {  // one after another
        thing.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop,
                                  .scaleY = 0,
                                  .frame = -10 * place,
                                  .maxFrame = 20});
        Take(thing);
    }
    void Take(Entity& thing) {
        // Each reserved piece replaces the one before it in subject4, so the last one is what Lift
        // picks up. If the reservation fails, the former subject stays.
        if (thing.hasGatherable() && thing.gatherable().Reserve(&e_)) e_.ai().subject4 = &thing;
    }

    Entity& e_;
    World& world_;
    Location at_;
    const Entity& chip_;
};

// May bring a monster out in front of the gatherer when a chip away from town gave nothing.
void WakeMonster(Entity& e, const Entity& chip) {
    World& world = e.world();
    const MapComponent& map = world.map();
    Location at = At(chip);
    // The draw comes first, so the skill is not called on when no monster would have come. If it
    // then takes effect, it keeps the monster away.
    if (!Random::Hits(Define::ENEMY_APPEAR_RATE_WHEN_GATHERING) ||
        SkillSystem::UseActivitySkillIfSatisfyConditions(e, SkillData::TYPE_SIXTH_SENSE))
        return;
    const MonsterData* monster =
        EnemyBaseSystem::ChooseMonsterData(world, at, MonsterData::TYPE_MONSTER, false);
    const AreaData* area = AreaOf(world, at);
    if (!monster || !area) return;
    int dir = e.direction().dir;
    Location step = Direction::OFFSETS[dir];
    // At the edge of the map the step is cut off, and the monster appears in the chip's own cell.
    // At x = 0 a step of -1 stays at 0.
    Location cell{std::clamp(at.x + step.x, 0, map.width - 1),
                  std::clamp(at.y + step.y, 0, map.height - 1)};
    // The monster is queued and not created on the spot. It faces against the gatherer's
    // direction, and so towards the gatherer.
    world.system<LazyEntityCreationSystem>().EnqueueEnemyMonsterCreation(
        {.id = monster->id,
         .at = cell,
         .dir = Direction::Invert(dir),
         .level = area->level,
         .maxLevel = Define::MAX_MONSTER_LEVEL},
        world.system<AreaSystem>().AreaIndexOfContains(at.x, at.y));
}

void Place(World& world, Location cell, const MapChipData& chip, bool finished) {
    ChipPlaceSystem::PlaceChip(
        world,
        {.xi = cell.x, .yi = cell.y, .chip = &chip, .range = {cell}, .constructEnd = finished});
}

// In town, and on the cells at its edge that nobody has built on, gathered ground becomes plain
// ground.
void LevelGround(Entity& e) {
    World& world = e.world();
    // Picked once, so the cell and the neighbours levelled with it get the same ground.
    const MapChipData& ground = *Random::Pick(DataCache::groundData());
    Location at = At(e);
    Place(world, at, ground, false);
    for (Location step : Direction::OFFSETS) {
        Location next{at.x + step.x, at.y + step.y};
        const Entity* chip = MapSystem::GetMapChip(world, next.x, next.y, false);
        // A neighbour must be terrain boundary and still workable, which leaves buildings alone.
        if (IsAlive(chip) && chip->mapChip().GetData().type == Chip::TYPE_TERRAIN_BOUNDARY &&
            CanGatherChip(*chip))  // nothing is built there
            Place(world, next, ground, false);
    }
    AISystem::ChangeShoesImage(e);
}

// Counts one harvest on a field. Removing the gatherable part ends its harvest until something
// makes it gatherable again.
void WearOutField(Entity& chip) {
    chip.RemoveGatherable();
    Param::AddValue(&chip, Param::UseCount, 1);
    if (Param::GetRate(&chip, Param::UseCount) >= 100) {
        constexpr int kWornOut = 3;
        // A field can cover several cells, and they wear out together. With a limit of 10 uses the
        // tenth harvest brings the rate to 100 and locks each of them.
        for (Location cell : CellUtil::GetRange(Footprint::Of(chip), Direction::DOWN)) {
            Entity* field = MapSystem::GetMapChip(chip.world(), cell.x, cell.y, false);
            if (!IsAlive(field) || !field->hasFacility() ||
                field->mapChip().GetData().category != Chip::CATEGORY_FARM)
                continue;
            field->facility().FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
            if (field->hasSeb()) field->seb().frame = kWornOut;
        }
    }
    // A field with uses left goes back to its first frame. A worn-out one has just been locked by
    // the loop and keeps its worn picture.
    if (chip.hasFacility() && !chip.facility().isUseCountLocked() && chip.hasSeb())
        chip.seb().frame = 0;
}

// Outside the towns the ground shows that something was gathered there.
void TurnGround(Entity& e, Entity& chip) {
    const MapChipData& data = chip.mapChip().GetData();
    if (data.category == Chip::CATEGORY_LOG_BRIDGE) return;
    // Wasteland has stages told apart by their picture. The current image gives the present stage,
    // whose natureId leads to the next; a last stage without a successor is left as it is.
    if (data.category == Chip::CATEGORY_WASTELAND) {
        int image = chip.hasImage() ? chip.image().texIds[0] : -1;
        const TerrainData* now = Data::terrainData.First([&](const TerrainData& t) {
            return t.type == data.terrainData().type && t.img == image;
        });
        const TerrainData* next = now ? Data::terrainData.Find(now->natureId) : nullptr;
        if (!next) return;
        // The picture changes together with the parameters, since the next visit reads the stage
        // back from the picture.
        chip.image().texIds = {next->img};
        return Ai::UpdateWastelandParam(chip, *next);
    }
    bool water = data.category == Chip::CATEGORY_WATER;
    // Water that was worked becomes a log bridge, other ground becomes wasteland. The first
    // matching chip data is taken.
    const MapChipData* next = Data::mapChipData.First([&](const MapChipData& c) {
        return water ? c.type == Chip::TYPE_BRIDGE && c.category == Chip::CATEGORY_LOG_BRIDGE
                     : c.category == Chip::CATEGORY_WASTELAND;
    });
    if (next) Place(e.world(), At(e), *next, true);
}

bool Stop(Entity& e) {
    // Nothing was gained, so the later Lift must not run on an old subject. True lets the rest of
    // the plan go on.
    e.ai().RemoveCommand(SCR_LIFT);
    return true;
}
bool LookFurther(Entity& e) {
    // The whole plan is dropped and gathering begins anew, so EnterGather looks for another goal.
    // False is returned because the command that called this no longer exists.
    e.ai().RemoveAllCommands();
    AISystem::ChangeState(e, Human::STATE_GATHER, 0);
    return false;
}

const TerrainData* HarvestOf(const Entity& field) {
    const MapChipData& data = field.mapChip().GetData();
    return Data::terrainData.First([&](const TerrainData& t) {
        // The frame shown is the stage of growth, so the same field gives different yields at
        // different stages. A field without a picture matches nothing and yields nothing.
        return t.type == data.terrainData().type && t.dataId == data.id && field.hasSeb() &&
               t.frame == field.seb().frame;
    });
}

// The last stroke: drops the yield and changes the ground. True: the command is done.
bool Exhaust(Entity& e, Entity& chip, bool levels) {
    const MapChipData& data = chip.mapChip().GetData();
    Param::SubValue(&e, Param::Energy, Define::kGatherTires);
    Entity* nature = MaterialSystem::GetNature(chip);
    // Ground that was merely cleared, such as a log bridge or terrain boundary without anything to
    // gather, gives neither yield nor experience.
    bool worked = chip.hasGatherable() || nature || data.category == Chip::CATEGORY_WASTELAND ||
                  data.category == Chip::CATEGORY_GROUND;
    bool dropped = false;
    if (worked) {
        const Parameter* store = Param::Get(&chip, Param::Vitality);
        // Experience follows the chip's full vitality, not the last stroke: 50 at a rate of 10
        // gives 5, and small chips give at least 1. Wasteland, water and log bridges teach
        // nothing.
        if (store && data.category != Chip::CATEGORY_WASTELAND &&
            data.category != Chip::CATEGORY_WATER && data.category != Chip::CATEGORY_LOG_BRIDGE)
            AISystem::GiveExpToHuman(
                e, Param::Gathering,
                std::max(store->maxValue() * Define::GATHERING_EXP_RATE / 100, 1));
        const TerrainData* terrain =
            data.type == Chip::TYPE_FARMING ? HarvestOf(chip) : &GetTerrainData(chip);
        Yield yield(e, chip);
        // Chests go first. Materials are tried only if no chest fell, so one chip does not give
        // both.
        dropped = terrain && (yield.DropChests(*terrain) || yield.DropMaterials(*terrain));
    }
    if (e.hasHuman()) AISystem::ShowWornEquipment(e);
    // A monster can come only outside the levelling mode and when nothing dropped.
    if (!levels && !dropped) WakeMonster(e, chip);
    if (!worked) {
        if (levels) return LookFurther(e);
        TurnGround(e, chip);
        return Stop(e);
    }

    if (nature) {
        // A felled tree is removed, but the ground under it stays. Its vitality was spent on the
        // tree and is filled up again for whatever is gathered there next.
        CellSystem::DestroyChild(&chip, nature);
        Param::Full(&chip, Param::Vitality);
        if (chip.hasGatherable()) chip.gatherable().Cancel(&e);
    }
    if (levels) {
        // A field wears out, and bare ground is levelled. Where a tree stood nothing more changes.
        if (data.category == Chip::CATEGORY_FARM)
            WearOutField(chip);
        else if (!nature)
            LevelGround(e);
        // With a yield the plan goes on to lift it. Without one the resident looks for other work
        // at once.
        return dropped || LookFurther(e);
    }
    if (!nature) {
        TurnGround(e, chip);
        AISystem::ChangeShoesImage(e);
    }
    // The command is done in either case. Stop is reached when there is no living piece to lift.
    return (dropped && IsAlive(e.ai().subject4)) || Stop(e);
}

}  // namespace

void AISystem::GiveExpToHuman(Entity& e, int paramId, int exp) {
    // A friend's character does not learn here.
    if (!e.hasHuman() || e.hasOwnerPlayer() || !e.hasParameter()) return;
    // An id the resident does not have is ignored, so experience cannot create a new parameter.
    if (!e.parameter().ContainsId(paramId)) return;
    ExpSystem::Award(e, paramId, ExpSystem::CalcGainExp(e, exp));
}

// Looks for the nearest loose thing that Wants accepts, going twice as far for one job group.
// Residents who tidy the town enter the state even without one, and EnterGather then finds them a
// tree or rock.
bool Ai::DecideGathering(Entity& e) {
    constexpr int kFar = Define::MAX_DISTANCE_TO_GO_TO_GATHERING, kGatherersGroup = 4;
    if (HasSkill(e, SkillData::TYPE_NON_GATHER)) return false;
    bool tidiesTown = HasSkill(e, SkillData::TYPE_TOWN_MAINTENANCE_PRIORITY);
    const JobGroupData* group = e.human().jobGroup();
    Entity* thing = Nearest(LooseThings(e.world()), At(e),
                            group && group->id == kGatherersGroup ? 2 * kFar : kFar,
                            [&](Entity& thing) { return Wants(e, thing, tidiesTown); });
    if (!thing && !tidiesTown) return false;
    // Remembered but not yet reserved: EnterGather has to test again whether it is still free.
    if (thing) Remember(e, BKL::GATHERABLE_ENTITY_ID, *thing);
    AISystem::ChangeState(e, Human::STATE_GATHER, 0);
    return true;
}

// Tries three things in turn: the remembered thing, a tree or rock in town, and at last a short
// wait before another state.
void Ai::EnterGather(Entity& e) {
    Entity* thing = Recall(e, BKL::GATHERABLE_ENTITY_ID);
    bool free = thing && thing->hasGatherable() && thing->gatherable().isFree();
    if (free) {
        thing->gatherable().Reserve(&e);
        return Fetch(e, *thing, 1);
    }
    if (BeginNature(e)) return;
    Plan(e).Wait(20);
    // Thinking again at once could lead straight back here with the same result, so the resident
    // wanders first.
    if (e.ai().nextState == Human::STATE_THINKING) e.ai().nextState = Human::STATE_WANDER;
    AISystem::ToNextState(e, 0);
}

void Ai::UpdateGather(Entity& e) {
    AIComponent& ai = e.ai();
    // The last command of a plan sets phase 1, so this is the normal end.
    if (ai.phase == 1) return AISystem::ToNextStateImmediate(e, 0);
    // Phase 0 with commands left means that the plan is still running. With none left it was lost
    // before its end: the phase is set by hand, a log line records it, and the next update leaves
    // the state.
    if (ai.phase != 0 || !ai.scripts.empty()) return;
    ai.phase = 1;
    Log::Println(fmt::format("[採集中] {} はまった", e.human().name));
}

void Ai::ExitGather(Entity& e) {
    // Must come first, because it reads subject4 to find what is carried or reserved.
    CancelMaterialGatherReserve(e);
    e.ai().subject4 = nullptr;
    e.ai().bl.Remove(BKL::GATHERABLE_ENTITY_ID);
}

// Gives up whatever the resident has claimed: the loose piece in subject4 and the chip or tree at
// the stored target cell. It works only while the state is still gathering, as these fields have
// other uses elsewhere.
void Ai::CancelMaterialGatherReserve(Entity& e) {
    if (!e.hasHuman() || !e.hasAI() || e.ai().state != Human::STATE_GATHER) return;
    if (const Entity* thing = e.ai().subject4; IsAlive(thing) && thing->hasGatherable())
        AISystem::DropGatherableIfCarrying(e);
    const Human& human = e.human();
    Entity* chip = MapSystem::GetMapChip(e.world(), human.targetXi_, human.targetYi_, false);
    if (!IsAlive(chip)) return;
    // The claim may be on the chip or on the tree standing there, just as BeginNature chose, so
    // both are released.
    if (chip->hasGatherable()) chip->gatherable().Cancel(&e);
    if (Entity* nature = MaterialSystem::GetNature(*chip)) nature->gatherable().Cancel(&e);
}

// Lets somebody on a journey pick up a thing close by. The first match is taken, not the nearest,
// and the journey then goes on with its next cell.
bool Ai::SearchAndGather(Entity& e) {
    constexpr int kReach = 5;
    if (HasSkill(e, SkillData::TYPE_NON_GATHER)) return false;
    Location at = At(e);
    for (Entity& thing : LooseThings(e.world()))
        if (CanPickUpGatherable(thing, at, kReach) && HasRoomFor(TownOf(e), thing) &&
            thing.gatherable().Reserve(&e))
            return Fetch(e, thing, JourneyPhase::kNextCell), true;
    return false;
}

// Adds up the units of one material lying on the town's ground, including piles that somebody has
// already reserved.
int Ai::CountLoose(Entity& town, int material) {
    int units = 0;
    for (const Entity& thing : LooseThings(town.world()))
        if (thing.hasMaterial() && thing.hasStock() &&
            MaterialSystem::GetParamId(thing) == material &&
            TownSystem::IsTownTerritory(&town, At(thing).x, At(thing).y))
            units += thing.stock().num;
    return units;
}

// Returns the first thing in reach without reserving it, so a caller who wants it must still do
// that.
Entity* Ai::SearchGatherable(World& world, int xi, int yi, int reach) {
    for (Entity& thing : LooseThings(world))
        if (CanPickUpGatherable(thing, {xi, yi}, reach)) return &thing;
    return nullptr;
}

bool Ai::CanPickUpGatherable(const Entity& thing, Location from, int reach) {
    Location at = At(thing);
    return thing.hasGatherable() && thing.hasSpeed() && !thing.hasMapChip() &&
           !thing.hasInvisible() && thing.gatherable().isFree() &&
           std::abs(at.x - from.x) <= reach && std::abs(at.y - from.y) <= reach;
}

// Plans a stop on the way. Whether or not the ground can be worked, the plan ends by sending the
// traveller to the next cell, so the journey does not stall here.
void Ai::AttemptGathering(Entity& e) {
    const Entity* chip = MapSystem::GetMapChipBuild(e.world().map(), At(e).x, At(e).y);
    if (IsAlive(chip) && chip->hasMapChip()) {
        const MapChipData& data = chip->mapChip().GetData();
        if (data.type == Chip::TYPE_TERRAIN || data.type == Chip::TYPE_TERRAIN_BOUNDARY ||
            data.category == Chip::CATEGORY_LOG_BRIDGE) {
            Plan(e).Gather().Animate(AnimationSet::BEHAVIOR_EQUIP_WAIT);
            // With the skill the ground is still worked, but what falls is left behind.
            if (!HasSkill(e, SkillData::TYPE_NON_GATHER)) Plan(e).Wait(20).Lift();
        }
    }
    Plan(e).Wait(10).Phase(JourneyPhase::kNextCell);
}

void Ai::ShowHammerBlow(const Entity& worker) {
    constexpr float kReach = 14;
    const PositionComponent& p = worker.position();
    // The y of a map direction runs along the z axis of the world, which is why ahead.y is added
    // to p.z.
    Location ahead = Direction::OFFSETS[worker.direction().dir];
    worker.world().CreateEffect(
        {p.x + kReach * float(ahead.x), p.y - 8, p.z + kReach * float(ahead.y)},
        EffectIds::ATTACK_HIT_07);
}

void Ai::ShowJumpingNumber(Entity& e, int amount) {
    constexpr int kFrames = 25;
    const PositionComponent& p = e.position();
    Location ahead = Direction::OFFSETS[e.direction().dir];
    Vector3 from{p.x, p.y + 10, p.z};
    e.world()
        .CreateEffect({.at = from,
                       .type = EffectComponent::TYPE_JUMP_NUM,
                       .value1 = amount,
                       .res = AppData::RSRES_NUM,
                       .seb = RESNUM_SEB_JUMPING,
                       .anim = true,
                       .maxFrame = kFrames})
        .AddProjectile({.start = from,
                        .end = {p.x + 5 * float(ahead.x), p.y + 10, p.z + 5 * float(ahead.y)},
                        .speed = 2,
                        .maxHeight = 20,
                        .maxFrame = kFrames});
}

// Runs once per update while it is the current command, and returns true when done. The first call
// prepares, later ones count towards a stroke, and each stroke takes vitality from the chip.
bool Ai::ScrGather(Entity& e, Command& c) {
    AIComponent& ai = e.ai();
    Entity* ground = GroundUnder(e);
    // Tested on each call, because the ground can change while somebody works on it. The claim is
    // released and the planned Lift removed.
    if (!IsAlive(ground) || !CanGatherChip(*ground)) {
        if (IsAlive(ground) && ground->hasGatherable()) ground->gatherable().Cancel(&e);
        return Stop(e);
    }
    Entity& chip = *ground;
    // The command's own w[1] marks the preparation as done, so the tool and the counter are set
    // once.
    if (c.w[1] == 0) {
        if (SomebodyRestores(e)) return Stop(e);
        if (e.hasHuman()) TakeTool(e, chip);
        ai.work1 = 0;
        c.w[1] = 1;
        return false;
    }
    // The skill is tried only before the first count. If it works, the stroke falls at once and
    // takes the whole store.
    bool skips = ai.work1 == 0 &&
                 SkillSystem::UseActivitySkillIfSatisfyConditions(e, SkillData::TYPE_GATHER_SKIP);
    if (e.hasHuman() && e.human().Check(Human::FLAG_FARMING) && ai.loopCounter % 30 == 0 &&
        Random::Hits(20))
        e.world().CreateFukidashi(e, 0, BalloonFlags::Farming, 20);
    // Here the counter is tested before it is raised, so strokes fall at 11, 30, 49 and so on. It
    // is not reset between strokes, as Hits repeats every 19.
    if (!skips && !Hits(ai.work1++)) return false;

    // A gathering value of 10 gives strokes of 8 to 12 if both ends can be drawn, and a weak
    // worker still does 1.
    int amount = std::max(Param::GetValue(&e, Param::Gathering) + Random::Rand(-2, 2), 1);
    const SkillData* farmer = chip.mapChip().GetData().type == Chip::TYPE_FARMING
                                  ? FindSkill(e, SkillData::TYPE_FARM)
                                  : nullptr;
    // The skill value is a percentage: 10 with a value of 150 becomes 15. It counts on fields
    // alone.
    if (farmer) amount = std::max(amount * farmer->value / 100, 1);
    Parameter* store = Param::Get(&chip, Param::Vitality);
    if (store) {
        if (skips) amount = store->maxValue();
        store->Sub(amount);
    }
    ShowStroke(e, chip, amount);
    // A store of 25 worked with strokes of 10 stands at 15, then 5, and is empty after the third.
    // A chip without vitality is exhausted by the first.
    if (store && store->value() > 0) return false;
    // A zero in w[3] asks for the ground to be levelled or the field worn down; any other value
    // leaves the marks of gathering.
    return Exhaust(e, chip, c.w[3] == 0);
}

// The workers of fields that are torn down look for other work.
void Ai::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* chip : chips) {
        if (!IsAlive(chip) || !chip->hasMapChip() || !chip->hasGatherable() ||
            chip->mapChip().GetData().type != Chip::TYPE_FARMING)
            continue;
        // Whoever reserved the field is its carrier. The old plan is halted first, since it leads
        // to a field that is about to go.
        Entity* worker = chip->gatherable().carrier;
        if (!IsAlive(worker) || !worker->hasAI()) continue;
        Halt(*worker);
        AISystem::ChangeState(*worker, Human::STATE_GATHER, 0);
    }
}

// Searches outwards ring by ring, so a near cell comes before a far one. If there is none within
// 10 cells, the starting cell is returned and nothing moves.
Location Ai::OutOfPalisade(World& world, Location cell) {
    constexpr int kReach = 10;
    for (const CellUtil::Ring& ring : CellUtil::GetRange(cell.x, cell.y, kReach, true)) {
        const Entity* ground = MapSystem::GetMapChip(world, ring.cell.x, ring.cell.y, false);
        if (IsAlive(ground) && ground->mapChip().GetData().type != Chip::TYPE_BARRIER &&
            ground->mapChip().GetData().category != Chip::CATEGORY_WATER)
            return ring.cell;
    }
    return cell;
}

void Ai::OnPlaceMapChips(const Entities& chips) {
    for (const Entity* chip : chips) {
        if (!IsAlive(chip) || !chip->hasMapChip() ||
            chip->mapChip().GetData().type != Chip::TYPE_BARRIER)
            continue;
        World& world = chip->world();
        Location wall = At(*chip);
        Spot spot = OutOfPalisade(world, wall);
        // Things under a new barrier are moved out so they can still be reached. They share one
        // spot and keep their height.
        for (Entity& thing : LooseThings(world))
            if (At(thing) == wall && !thing.hasInvisible())
                thing.position().x = spot.x, thing.position().z = spot.z;
    }
}

}  // namespace game
