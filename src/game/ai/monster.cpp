/*
 * Drives wild monsters, animals and allied monsters through their states: standing, sleeping,
 * patrolling, idling and being carried. Patrols go to spots around a birthplace kept on the
 * blackboard, and ChooseWildSpot may move that birthplace out of a town. Animals that have stayed
 * too long, or were kept and are no longer at home, leave through RunAway. Its callers test
 * hasGarbage first, so that an animal already due to disappear is not sent away twice.
 */
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/define.h"
#include "game/ai/plan.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/common/time_units.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/enemy_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/animal_system.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"

// What monsters and animals do.
namespace game {
namespace {

using Chip = MapChipData;
using Monster = MonsterComponent;

// Pop takes the id out of the blackboard, so the snoring gadget is removed once. Leaving the sleep
// state calls this again, and DestroyEntity then gets -1 and has to accept it.
void WakeUp(Entity& e) { e.world().DestroyEntity(e.ai().bl.Pop(BKL::ZZZ_ENTITY_ID, -1)); }

bool IsAnimal(const Entity& e) { return e.monster().data().type == MonsterData::TYPE_ANIMAL; }

// The event is sent after Vanish, so the entity must still be usable at that point.
void RunAway(Entity& animal) {
    WakeUp(animal);
    AnimalSystem::Vanish(animal);
    animal.world().Send(EventType::MonsterDown, &animal, nullptr);
}

// Both coordinates are needed; half a birthplace counts as none.
std::optional<Location> BirthplaceOf(const Entity& e) {
    const BlackboardInt& memory = e.ai().bi;
    if (!memory.ContainsKey(BKI::BIRTHPLACE_XI) || !memory.ContainsKey(BKI::BIRTHPLACE_YI))
        return std::nullopt;
    return Location{memory[BKI::BIRTHPLACE_XI], memory[BKI::BIRTHPLACE_YI]};
}

// Animals at a feeding table, monsters from the town's own hole, and those around whom a town grew
bool LivesInTown(const Entity& e) {
    // Judged by the birthplace, not by where e stands now. Without a birthplace the answer is
    // false.
    auto birthplace = BirthplaceOf(e);
    return birthplace &&
           !e.world().system<TownSystem>().IsOutOfTownTerritory(birthplace->x, birthplace->y);
}
bool ComesFromHole(const Entity& e) {
    const Entity* base = e.hasEnemy() ? e.enemy().enemyBase : nullptr;
    return IsAlive(base) && base->hasMapChip() &&
           base->mapChip().GetData().category == Chip::CATEGORY_ENEMY_GENERATOR;
}

// Monsters stay out of towns. Animals that have come to a feeding table in a town stay close to it.
std::optional<Location> ChooseWildSpot(Entity& e) {
    constexpr int kRadius = 4, kAtTable = 2, kAroundTown = 16;
    auto birthplace = BirthplaceOf(e);
    if (!birthplace) return std::nullopt;
    World& world = e.world();
    // The two cases exclude each other. A fed animal may stroll inside the town; others, including
    // monsters from a hole, get no spot there.
    bool isFed = IsAnimal(e) && LivesInTown(e);
    bool leaves = LivesInTown(e) && !IsAnimal(e) && !ComesFromHole(e);
    // One try per call: an unsuitable cell gives nullopt, and the patrol waits before it asks
    // again.
    Location cell = MapSystem::GetRandomLocation(world.map(), birthplace->x, birthplace->y,
                                                 leaves  ? kAroundTown
                                                 : isFed ? kAtTable
                                                         : kRadius);
    bool isAllowed = isFed || world.system<TownSystem>().IsOutOfTownTerritory(cell.x, cell.y);
    if (!isAllowed || EntersMist(world, *birthplace, cell) || !InvitesToStroll(world, cell))
        return std::nullopt;
    // Example: a monster born at (50, 50), where a town has grown, searches within 16 and finds
    // (61, 44) outside. That becomes its birthplace, and the next search uses a radius of 4 around
    // it.
    if (leaves) {  // from now on it lives there
        e.ai().bi.Set(BKI::BIRTHPLACE_XI, cell.x);
        e.ai().bi.Set(BKI::BIRTHPLACE_YI, cell.y);
    }
    return cell;
}

// Whether an animal is on its pasture or in its place in the menagerie.
bool IsAtHome(const Entity& animal) {
    Location at = At(animal);
    const Entity* chip = MapSystem::GetMapChip(animal.world(), at.x, at.y, true);
    // Without a living chip under it the animal counts as being at home, so this alone does not
    // make it run away.
    return !IsAlive(chip) || chip->mapChip().GetData().category ==
                                 (animal.monster().data().Check(MonsterData::FLAG_FOR_ZOO)
                                      ? Chip::CATEGORY_EXHIBITION_SHELF
                                      : Chip::CATEGORY_PASTURE);
}

}  // namespace

// A boss stands still until it is woken.
void Ai::UpdateMonsterNone(Entity& e) {
    if (!e.monster().Check(Monster::FLAG_BOSS)) AISystem::ChangeState(e, Monster::STATE_PATROL, 0);
}

void Ai::UpdateMonsterSleep(Entity& e) {
    AIComponent& ai = e.ai();
    if (ai.phase == 0) {
        // The id is remembered so that WakeUp can find the gadget again; phase 1 keeps a second
        // one from being created.
        Remember(e, BKL::ZZZ_ENTITY_ID,
                 e.world().CreateGadget(e, {.res = AppData::RSRES_GAME,
                                            .seb = RESGAME_SEB_SNORE,
                                            .anim = true,
                                            .offset = {0, -50, 0}}));
        ai.phase = 1;
    } else if (AppData::IsNight()) {
        WakeUp(e);
        Plan(e).State(ai.priorityState ? ai.priorityState : int(Monster::STATE_PATROL));
    }
}
void Ai::ExitMonsterSleep(Entity& e) { WakeUp(e); }

void Ai::UpdateMonsterPatrol(Entity& e) {
    enum { kChoose, kWalks, kBack };
    constexpr int kStays = Lib::SecToFrame(Define::WILD_ANIMAL_STAY_TIME_SECONDS);
    AIComponent& ai = e.ai();
    if (ai.phase == kChoose) {
        // Both plans end in kBack. The wait of 20 after a failed choice keeps the search from
        // being repeated at each update.
        if (auto spot = ChooseWildSpot(e))
            Plan(e).Walk(*spot).Wait(Random::Rand(20, 30)).Phase(kBack);
        else
            Plan(e).Wait(20).Phase(kBack);
        ai.phase = kWalks;
    } else if (ai.phase == kBack) {
        // The length of stay is tested between two walks, so an animal finishes its walk before it
        // leaves.
        if (IsAnimal(e) && e.monster().elpasedFrames >= kStays && !e.hasGarbage()) RunAway(e);
        int night = ai.priorityState ? ai.priorityState : int(Monster::STATE_SLEEP);
        AISystem::ChangeState(e, AppData::IsNight() ? night : int(Monster::STATE_PATROL), 0);
    }
}

void Ai::EnterMonsterIdle(Entity& e) {
    const Entity* post = Recall(e, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
    // Without a post phase 1 begins at once. With one it begins after the walk, so
    // UpdateMonsterIdle does not step in on the way.
    if (!e.hasAlly() || !post) {
        e.ai().phase = 1;
        return;
    }
    Plan(e).WalkToUse(*post).Phase(1);
}
void Ai::UpdateMonsterIdle(Entity& e) {
    if (e.ai().phase != 1 || e.ai().loopCounter % 20 != 0) return;
    const Entity* post = Recall(e, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
    // Entering the same state again lets EnterMonsterIdle plan the way back to the post.
    if (e.hasAlly() && post && IsOutOfPlace(e, *post))
        return AISystem::ChangeState(e, Monster::STATE_IDLE, 0);
    if (IsAnimal(e) && e.monster().Check(Monster::FLAG_KEPT) && !IsAtHome(e) && !e.hasGarbage())
        RunAway(e);
    // Rand(4) gives 0 to 3, one of four directions.
    if (Random::Hits(25)) e.direction().dir = Random::Rand(4);
}

// A carried animal disappears when nobody carries it any more.
void Ai::UpdateMonsterCarried(Entity& e) {
    const Entity* carrier = e.position().parent;
    // Both sides must agree: the animal names its carrier as parent, and the carrier remembers the
    // animal's id. If the carrier has died or remembers another animal, the carrying is over. The
    // default of -1 stands for no animal.
    if (IsAlive(carrier) && carrier->ai().bl.Get(BKL::ANIMAL_ENTITY_ID, -1) == e.id()) return;
    e.AddGarbage({1});
    AISystem::ChangeState(e, Monster::STATE_NONE, 0);
}

}  // namespace game
