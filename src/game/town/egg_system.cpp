/*
 * Brings an egg from a store to a hatched ally monster. SetEgg takes it out of its warehouse, puts
 * it in a room, writes the end time and draws a monster; Hatch later creates that monster in the
 * same room. The draw filters the monster table by the kind of egg and one egg parameter, turns
 * that value into a chance class and rolls through the candidates. A monster ID of -1 means that
 * nothing is chosen yet: Hatch refuses it, and SaveEggs restores it when a room goes. The cell
 * parent links the egg to its store or room, so each step reads it before detaching the egg.
 */
#include "game/town/egg_system.h"

#include <algorithm>

#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/event_data.h"
#include "game/data/exp_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/town/define.h"
#include "game/view/library_texts.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// If the player removes a hatching room, or the house around it, its egg stays on the ground, like
// the goods of a store.
void SaveEggs(const Entities& chips, bool byAttack) {
    // Only a peaceful removal puts the eggs on the ground; after an attack this handler does
    // nothing for them.
    if (byAttack) return;
    for (Entity* chip : chips)
        for (Entity* egg : CellSystem::SearchAllChildren(
                 chip, [](Entity& e) { return e.hasEgg() && e.egg().isGrowing(); })) {
            // Read before RemoveChild cuts the link: the world and the new cell of the egg come
            // from the room.
            Entity* room = egg->cell().parent;
            // A room that is merely being moved keeps its egg as a child, with the time and the
            // monster unchanged.
            if (FacilityComponent::Moves(*room)) continue;
            World& world = room->world();
            CellSystem::RemoveChild(room, egg);
            // Takes back what SetEgg wrote. With -1 Hatch refuses the egg until a monster is drawn
            // again; its rank and experience stay.
            egg->egg().hatchTimeMillis = 0;
            egg->egg().monsterDataId = -1;
            egg->position().y = 0;
            // The key has to be taken before ChangeCell, because the event reports the cell that
            // the egg has left.
            int oldKey = world.map().GetCellKey(egg->cell().xi, egg->cell().yi);
            egg->ChangeCell(room->cell().xi, room->cell().yi);
            egg->RemoveInvisible().AddGatherable({});
            world.Send(EventType::CellChange, egg, oldKey);
        }
}

}  // namespace

int BornMonsterCandidate::Rate() const { return EggSystem::GetBornRate(Possibility); }

void EggSystem::Init(World& world) {
    // DrawDynamic uses this pointer without a check, so Init has to run before the first drawing.
    subset_ = &world.GetSubSet(ComponentType::Egg);
    world.AddEventHandler<&EggSystem::OnDropEgg>(EventType::DropEgg, this);
    world.AddEventHandler<&SaveEggs>(EventType::DestructMapChips);
}

void EggSystem::OnDropEgg(Entity*) { AppData::ExecEvent(EVENT_FIRST_MONSTER_DROP_EGG); }

void EggSystem::DrawDynamic(Graphics& g) {
    constexpr int kWidth = 52, kHeight = 12;
    for (const Entity& e : *subset_) {
        if (!e.egg().isGrowing()) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (!AppData::IsInOffscreen(at.x - kWidth / 2, at.y, kWidth, kHeight)) continue;
        // The box is centred on the egg: 52 wide, it starts 26 to the left of at.x, and it reaches
        // from at.y - 7 to at.y + 5.
        DrawBox(g, at.x - kWidth / 2, at.y - 7, kWidth, kHeight,
                {AppData::Rgb(185, 144, 15), AppData::Rgb(244, 196, 41)});
        if (int64_t left = e.egg().remainingHatchTimeSeconds(); left > 0) {
            DrawNumImage(g, Lib::TimeToString(left), RESCOM_SEB_NUM_S_02, at.x, at.y - 4,
                         {.anchor = Graphics::ANCHOR_CENTER});
            // Leaves before the font is pushed, so each PushFont below still meets its PopFont.
            continue;
        }
        g.PushFont(8);  // it waits for a touch
        g.DrawString("生まれます!", at.x, at.y - 1, kMiddle, AppData::ColorBlack);
        g.PopFont();
    }
}

// ---- In stores

Entities EggSystem::SearchEggsInWarehouse(const Entity* town) const {
    // The eggs stay in their stores; the list only points to them. Children are filtered because a
    // store may hold other things than eggs. A town that is not alive gives an empty list.
    Entities eggs;
    if (!IsAlive(town)) return eggs;
    for (Entity* store :
         world_.system<WarehouseSystem>().SearchWarehousesHasStock(town, Param::Egg))
        for (Entity* child : store->cell().children)
            if (IsAlive(child) && child->hasEgg()) eggs.push_back(child);
    return eggs;
}

// Builds the whole list to count it, so a caller that needs both should take the size of the list.
int EggSystem::CountEggsInWarehouse(const Entity* town) const {
    return int(SearchEggsInWarehouse(town).size());
}

Entity* EggSystem::PopEggFromWarehouse(Entity& warehouse, Entity& egg) {
    return WarehouseSystem::PopEggFromWarehouse(warehouse, &egg);
}

// ---- In a hatching room

bool EggSystem::SetEgg(Entity& room, Entity& egg) {
    // The parent is the store now and becomes the room below. If there is no store or the egg
    // can't be popped, neither the room nor the hatching fields have been touched here.
    Entity* store = egg.cell().parent;
    if (!IsAlive(store) || !PopEggFromWarehouse(*store, egg)) return false;
    const PositionComponent& place = room.position();
    PositionComponent& position = egg.position();
    // Hatch puts the monster at the position of the egg, so this also decides where it will
    // appear.
    position.x = place.x, position.y = place.y, position.z = place.z;
    CellSystem::AddChild(&room, &egg);
    EggComponent& inside = egg.egg();
    // The 64-bit factor keeps long times from overflowing: 30 days are 2,592,000 seconds, and
    // their 2,592,000,000 milliseconds don't fit in a signed 32-bit int.
    int64_t time = Data::expData.Get(inside.rank).hatchTimeSeconds * int64_t(1000);
    // This is a point in time, not a duration, so nothing has to count down.
    inside.hatchTimeMillis = AppData::GetTimeMillis() + time;
    DecideMonster(egg);
    Log::Info("[タマゴ] 生まれるモンスター -> " + NameOfMonster(egg));
    return true;
}

bool EggSystem::Hatch(Entity& egg, bool destroyEgg) {
    const EggComponent& inside = egg.egg();
    Entity* room = egg.cell().parent;
    // The remaining time is not tested here; the caller has to decide whether the egg is due.
    if (inside.monsterDataId == -1 || !IsAlive(room) || !room->hasFacility()) return false;
    const PositionComponent& place = egg.position();
    Entity* monster = egg.world().CreateAllyMonster(
        {.id = inside.monsterDataId,
         .at = Vector3{place.x, place.y, place.z},
         .dir = 1,
         .rank = inside.rank,
         .level = inside.level,
         .maxLevel = MonsterSystem::CalcInitAllyMonsterMaxLevel(inside.rank)});
    // Up to here nothing about the egg has changed, so a failed creation leaves it in its room.
    if (!monster) return false;
    MonsterComponent& born = monster->monster();
    if (born.level < born.maxLevel) born.exp = inside.exp;  // what it was fed counts
    born.data().Meet();
    monster->AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    // The link is kept on both sides: the room lists the monster as staff, and the monster
    // remembers the ID of the room.
    room->facility().AssignStaff(monster);
    Remember(*monster, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID, *room);
    AISystem::ChangeState(*monster, MonsterComponent::STATE_IDLE, 0);
    // Comes after the last use of inside, which refers into the egg.
    if (destroyEgg) CellSystem::DestroyChild(room, &egg);
    AppData::Saved(AppData::SAVEI_HATCH_MONSTER_NUM)++;
    return true;
}

// The rank must be strictly lower: for a monster of rank 3 an egg of rank 2 will do, one of rank 3
// will not.
bool EggSystem::CanMonsterMaxLevelUp(const Entity& egg, const Entity& monster) {
    const MonsterComponent& eater = monster.monster();
    return eater.maxLevel < Define::MAX_MONSTER_LEVEL && egg.egg().dataId == eater.data().eggId &&
           egg.egg().rank < eater.rank;
}

// ---- Which monster will hatch

int EggSystem::HatchCategoryToParamId(int hatchCategory) {
    // Relies on the parameters following Offensive in the order of the categories: category 0 is
    // Offensive itself, category 2 is Offensive + 2.
    return Param::Offensive + hatchCategory;
}

// The monster decides which parameter counts, so one egg can be strong for one monster and weak
// for another.
int EggSystem::GetEggHatchCategoryParameter(const Entity& egg, const MonsterData& monster) {
    return egg.parameter()[HatchCategoryToParamId(monster.hatchCategory)].value();
}

// Only the lower bound excludes a monster, and the bound itself is enough. A value above the upper
// one lowers the chance but keeps the candidate.
bool EggSystem::CanBeCandidate(const Entity& egg, const MonsterData& monster) {
    return egg.egg().dataId == monster.eggId &&
           GetEggHatchCategoryParameter(egg, monster) >= monster.minHatchBasis;
}

// Above the best value the chance is low again.
BornPossibility EggSystem::DecideBornPossibility(const Entity& egg, const MonsterData& monster) {
    using enum BornPossibility;
    if (!CanBeCandidate(egg, monster)) return None;
    int value = GetEggHatchCategoryParameter(egg, monster);
    // With bounds 20 and 60, a value of 60 still goes through the thresholds, while 61 is Low at
    // once.
    if (value > monster.maxHatchBasis) return Low;
    int progress = Graph::Easing(0, 100, monster.maxHatchBasis - monster.minHatchBasis,
                                 value - monster.minHatchBasis, 0);
    return progress < Define::BORN_POSSIBILITY_THRESHOLDS[0]   ? Low
           : progress < Define::BORN_POSSIBILITY_THRESHOLDS[1] ? Middle
                                                               : High;
}

int EggSystem::GetBornRate(BornPossibility possibility) {
    // Depends on None being the last value, as the others index the table from 0.
    return possibility < BornPossibility::None ? Define::BORN_RATES[int(possibility)] : 0;
}

const char* EggSystem::BornPossibilityToString(BornPossibility possibility) {
    constexpr const char* kNames[] = {"低", "中", "高", "??"};
    return kNames[int(possibility)];
}

std::vector<BornMonsterCandidate> EggSystem::ChooseBornMonsterCandidates(const Entity& egg) {
    std::vector<BornMonsterCandidate> candidates;
    for (const MonsterData& monster : Data::monsterData)
        if (CanBeCandidate(egg, monster))
            candidates.push_back({monster.id, DecideBornPossibility(egg, monster)});
    std::ranges::reverse(candidates);  // the rarest monster first
    return candidates;
}

// Rolls for the candidates in turn and starts over until one hits, so earlier ones have an edge:
// two with 50 percent each win with 2/3 and 1/3. The loop has no other exit, so at least one
// candidate needs a rate above 0.
int EggSystem::LotBornMonster(const Entity& egg) {
    std::vector<BornMonsterCandidate> candidates = ChooseBornMonsterCandidates(egg);
    // An egg that meets no minimum still gets a monster: the first in the table with this kind of
    // egg.
    if (candidates.empty()) {
        for (const MonsterData& monster : Data::monsterData)
            if (monster.eggId == egg.egg().dataId) return monster.id;
        return 0;
    }
    for (size_t i = 0;; i = (i + 1) % candidates.size())
        if (Random::Hits(candidates[i].Rate())) return candidates[i].MonsterDataId;
}

void EggSystem::DecideMonster(Entity& egg) { egg.egg().monsterDataId = LotBornMonster(egg); }

std::string EggSystem::NameOfMonster(const Entity& egg) {
    const MonsterData* monster = egg.egg().monsterData();
    return monster ? monster->name : "(未定)";
}

}  // namespace game
