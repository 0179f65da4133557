/*
 * Applies the effects of items that belong to the realm: healing, longer life, commands, full
 * stores, experience and skill slots. ExecuteItem checks the item and the stock, gathers the
 * people, and lets Apply choose a handler by the category of the bonus. The handlers share one
 * Use, through which they can shorten the list of people or lower the number of pieces. Their
 * result decides about the payment: with false nothing is taken from the stock. The public
 * functions for health, life and stores do the work of some handlers and follow the same rule that
 * true means an effect.
 */
#include "game/economy/item_use.h"

#include <algorithm>
#include <climits>

#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/journey.h"
#include "game/combat/battle_system.h"
#include "game/combat/define.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_system.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"

namespace game {
namespace {

using Human = HumanComponent;
using enum Param::Id;

constexpr int kForever = -1;  // for a life without an end

// Lives for one call of ExecuteItem. `targets` and `used` refer to its local variables, so a
// handler can change them although it gets a const Use.
struct Use {
    World& world;
    const ItemData& item;
    int strength;
    Entity* resident;
    Entities& targets;  // in the end: the people it has helped
    int& used;          // number of pieces; at first all that were offered
};

// ---- Items that give a command to the people of the realm

bool CallHome(Entity* e) {
    if (!IsAlive(e) || !e->hasHuman() || e->ai().state == Human::STATE_DOWN ||
        Ai::TaskOf(*e) != Human::STATE_EXPLORE || e->human().Check(Human::FLAG_RECALL))
        return false;
    e->human().FlagOn(Human::FLAG_RECALL);
    return true;
}
bool CallAllHome(const Use& use) {
    const auto& towns = use.world.system<TownSystem>();
    // The test itself gives the command: CallHome runs inside it, and whoever it turns down is
    // removed. So the list ends with exactly the people who were called, and an empty list means
    // no effect.
    std::erase_if(use.targets, [&](Entity* e) {
        return !IsAlive(e) || !towns.IsOutOfTownTerritory(e->cell().xi, e->cell().yi) ||
               !CallHome(e);
    });
    return !use.targets.empty();
}
bool WakeAll(const Use& use) {
    constexpr int kUpdates = 180;  // for each point of strength
    bool any = false;
    for (Entity* e : use.targets) {
        // People whom the last one has woken stay in this state until they are up.
        if (!IsAlive(e) || e->ai().state != Human::STATE_SLEEP || e->human().IsDontSleep())
            continue;
        // A strength of 2 gives 2 * 180 = 360 updates.
        AISystem::WakeUpAndKeep(*e, use.strength * kUpdates);
        any = true;
    }
    return any;
}
bool RefillEnergy(const Use&) {
    int most = AppData::GetMaxStamina();
    // Refuses when the energy is full. The division rounds down, so 199 of 200 gives 99 and may
    // still be refilled. The 64 bits keep the product from overflowing, and `most` is tested first
    // because it is the divisor.
    if (most <= 0 || int64_t(AppData::GetStamina()) * 100 / most > 99) return false;
    // Adds a whole maximum; what does not fit is ignored.
    AppData::AddStamina(most);
    return true;
}
bool Hurry(const Use& use) {
    constexpr int kUpdates = 20;
    // A reference into the saved values, so the assignment below starts the effect. While a rest
    // is left the item is refused, and effects do not add up. A strength of 3 sets 60.
    int& left = AppData::Saved(AppData::SAVEI_RESIDENT_SPEED_UP_EFFECT_FRAMES);
    if (left != 0) return false;
    left = use.strength * kUpdates;
    return true;
}
bool HealWasteland(const Use& use) {
    // The chips are gathered before any is changed, so that restoring terrain cannot disturb the
    // walk through the subset.
    Entities wasteland;
    for (Entity& chip :
         use.world.GetSubSet(Filter::And(ComponentType::MapChip).Nor(ComponentType::Facility)))
        if (chip.mapChip().GetData().category == MapChipData::CATEGORY_WASTELAND)
            wasteland.push_back(&chip);
    bool any = false;
    for (Entity* chip : wasteland)
        any |= use.world.system<MapSystem>().RestoreWastelandToInitTerrain(*chip);
    return any;
}
bool Command(const Use& use) {
    switch (use.item.bonusType) {
        case ItemData::BONUS_TYPE_CMD_GO_TOWN_ALL:
            return CallAllHome(use);
        case ItemData::BONUS_TYPE_CMD_GO_TOWN:
            return CallHome(use.resident);
        case ItemData::BONUS_TYPE_CMD_WAKE_UP_ALL:
            return WakeAll(use);
        case ItemData::BONUS_TYPE_CMD_RCV_ENERGY:
            return RefillEnergy(use);
        case ItemData::BONUS_TYPE_CMD_RESIDENT_SPEED_UP:
            return Hurry(use);
        case ItemData::BONUS_TYPE_CMD_WASTELAND_RECOVERY:
            return HealWasteland(use);
        default:
            return false;
    }
}

// ---- Health, goods, experience

bool Recover(const Use& use) {
    int param = AppData::RaisedParam(use.item);
    if (param == -1) return false;
    // Even types are for all, odd ones for one person. RaisedParam divides the same number by 2:
    // type 2 gives MP to all, type 3 gives MP to `resident`.
    return use.item.bonusType % 2 == 0
               ? AppData::RecoveryResidentsParameter(use.targets, param, use.strength)
               : AppData::RecoveryResidentParameter(use.resident, param, use.strength);
}

bool Lengthen(const Use& use) {
    switch (use.item.bonusType) {
        case ItemData::BONUS_TYPE_LIFE_UP_ALL:
            return AppData::AddResidentsLife(use.targets, use.strength);
        case ItemData::BONUS_TYPE_LIFE_UP:
            return AppData::AddResidentLife(use.resident, use.strength);
        case ItemData::BONUS_TYPE_LIFE_UNLIMITED:
            return AppData::ToInfinityResidentLife(use.resident);
        default:
            return false;
    }
}

bool Fill(const Use& use) {
    constexpr int kAll[] = {Grass, Wood, Food, Iron, MagicStone};
    int type = use.item.bonusType;
    if (type == ItemData::BONUS_TYPE_FILL_POINT_ALL) return AppData::FillPointOfAllTowns(kAll);
    // The type of the bonus is itself the id of the material, and the span covers just this one
    // value. The range test keeps other ids away from the stores.
    return type >= Grass && type <= MagicStone && AppData::FillPointOfAllTowns({&type, 1});
}

// Uses only as many pieces as the person with the greatest need can use.
bool Teach(const Use& use) {
    auto ids = Param::GetMatchsParams(use.item.bonusType);
    std::vector<Entity*> pupils;
    int64_t need = 0;
    for (Entity* e : use.targets) {
        if (!IsAlive(e) || !e->hasHuman()) continue;
        bool learns = false;
        for (int id : ids)
            if (const Parameter* parameter = Param::Get(e, id)) {
                // Someone with at least one parameter below 100 can be a pupil; one whose
                // parameters are all at the top cannot.
                learns |= parameter->levelRate() < 100;
                need = std::max<int64_t>(need, e->human().job().GetParamNeedExpTotal(
                                                   id, parameter->level(), parameter->maxLevel()));
            }
        if (learns && !e->hasOwnerPlayer()) pupils.push_back(e);
    }
    // Also protects the division below from a strength of 0.
    if (pupils.empty() || use.strength <= 0) return false;
    // Rounds down, but takes at least one piece. With a need of 250, a strength of 100 and 5
    // pieces offered, min(5, 2) gives 2; a need of 50 gives 0 and becomes 1. The result goes back
    // to ExecuteItem, which pays for it.
    use.used = int(std::max<int64_t>(std::min<int64_t>(use.used, need / use.strength), 1));
    std::vector<BattlePrize> lessons;
    for (int id : ids)
        lessons.push_back(
            {.type = PrizeType::Exp, .paramId = id, .value = use.strength * use.used});
    // The experience is not added here: the pushed screen receives the pupils and one lesson for
    // each parameter. With 2 pieces of strength 100 each lesson is worth 200.
    AppData::Push(CreateExpGet(std::move(pupils), std::move(lessons), true));
    return true;
}

bool WidenSkills(const Use& use) {
    return use.item.bonusType == ItemData::BONUS_TYPE_SKILL_SLOT_EXTEND && IsAlive(use.resident) &&
           use.resident->hasSkill() &&
           use.resident->skill().ExtendSlot(use.strength, Define::MAX_SKILL_SLOT);
}

// An unknown category gives false, so ExecuteItem refuses the item and keeps it in stock.
bool Apply(const Use& use) {
    switch (use.item.bonusCategory) {
        case ItemData::BONUS_CATEGORY_RECOVERY:
            return Recover(use);
        case ItemData::BONUS_CATEGORY_LIFE_UP:
            return Lengthen(use);
        case ItemData::BONUS_CATEGORY_COMMAND:
            return Command(use);
        case ItemData::BONUS_CATEGORY_FILL_POINT:
            return Fill(use);
        case ItemData::BONUS_CATEGORY_EXP_PRESENT:
            return Teach(use);
        case ItemData::BONUS_CATEGORY_SKILL:
            return WidenSkills(use);
        default:
            return false;
    }
}

bool IsWell(Entity* e, int paramId) { return Param::GetRate(e, paramId) > 99; }

// Uses |= and not ||, so the first success does not keep the others from being helped.
template <class Help>
bool HelpAll(const Entities& residents, Help help) {
    bool any = false;
    for (Entity* resident : residents) any |= help(resident);
    return any;
}

}  // namespace

AppData::ItemUsageResult AppData::ExecuteItem(World& world, int itemId, int amount,
                                              Entity* resident, const Entities& targets) {
    ItemData& item = Data::itemData.Get(itemId);
    // An item without a global effect needs a resident. People who have an owner player are
    // refused, even for an item that works on all.
    if (item.category != ItemData::CATEGORY_GLOBAL_ITEM || (!resident && !item.IsGrobalEffect()) ||
        (IsAlive(resident) && resident->hasOwnerPlayer()))
        return {.FailedEventId = EVENT_CAN_NOT_USE_GLOBAL_ITEM};
    if (!CheckItem(nullptr, item, amount)) return {.FailedEventId = EVENT_ITEM_NOT_ENOUGH};

    // A copy, because a handler may remove people from it while `targets` belongs to the caller.
    Entities helped = targets;
    if (helped.empty())
        for (Entity& e : OstrelSystem::GetResidents(world, true)) helped.push_back(&e);
    // Only experience items can use several pieces at once, and Teach may lower this number. The
    // others use one, whatever `amount` says.
    int used = item.bonusCategory == ItemData::BONUS_CATEGORY_EXP_PRESENT ? amount : 1;
    // The strength is drawn once, so everybody helped by this use gets the same value. Payment
    // follows only after success.
    if (!Apply({world, item, item.GetRandomBonusValue(), resident, helped, used}))
        return {.FailedEventId = EVENT_CAN_NOT_USE_GLOBAL_ITEM};
    SubItem(nullptr, item, used);
    // With a living resident given, the result names only that person, not the list that was
    // gathered above.
    if (IsAlive(resident)) helped = {resident};
    return {.Succeeded = true, .UsedAmount = used, .Residents = std::move(helped)};
}

int AppData::RaisedParam(const ItemData& item) {
    if (item.bonusCategory == ItemData::BONUS_CATEGORY_LIFE_UP) return Life;
    if (item.bonusCategory != ItemData::BONUS_CATEGORY_RECOVERY) return -1;
    constexpr int kParams[] = {HP, MP, Energy};  // of each, the item for all and the one for one
    int type = item.bonusType;
    // Type 5 gives index 2, energy; type 6 gives 3 and is out of range. Negative types need their
    // own test, since −1 / 2 is 0 and would pass as HP.
    return type < 0 || type / 2 >= int(std::size(kParams)) ? -1 : kParams[type / 2];
}

void AppData::Parameterup(Entity* person, int paramId, int value) {
    if (IsAlive(person) && person->hasHuman()) Param::AddValue(person, paramId, value);
}

// Refuses people who are already full or in a cave, so that an item is not spent on them.
bool AppData::RecoveryResidentParameter(Entity* resident, int paramId, int percent) {
    if (!IsAlive(resident) || !resident->hasHuman() || IsWell(resident, paramId) ||
        Ai::IsInCave(*resident))
        return false;
    // The percentage refers to the maximum and not to the present value: 50 percent of a maximum
    // of 80 adds 40.
    Parameterup(resident, paramId, Param::GetMaxValue(resident, paramId) * percent / 100);
    return true;
}
bool AppData::RecoveryResidentsParameter(const Entities& residents, int paramId, int percent) {
    return HelpAll(residents,
                   [&](Entity* e) { return RecoveryResidentParameter(e, paramId, percent); });
}

// An endless life is stored as −1 and must be left alone: adding 10 to it would turn it into a
// life of 9.
bool AppData::AddResidentLife(Entity* resident, int value) {
    if (!IsAlive(resident) || !resident->hasHuman() ||
        Param::GetValue(resident, Life) == kForever || IsWell(resident, Life))
        return false;
    Parameterup(resident, Life, value);
    return true;
}
bool AppData::AddResidentsLife(const Entities& residents, int value) {
    return HelpAll(residents, [&](Entity* e) { return AddResidentLife(e, value); });
}
// Writes the special value directly instead of adding. A life that is already endless gives false,
// so the item is kept.
bool AppData::ToInfinityResidentLife(Entity* resident) {
    if (!IsAlive(resident) || Param::GetValue(resident, Life) == kForever) return false;
    Param::SetValue(resident, Life, kForever, true);
    return true;
}

bool AppData::FillPointOfAllTowns(std::span<const int> paramIds) {
    bool any = false;
    for (Entity* town : Worlds::Instance().Main.system<TownSystem>().towns())
        for (int id : paramIds) {
            int most = GetMaxPoint(id, town);
            // Tries to add a whole maximum, and there was an effect if less than that is left
            // over. With a maximum of 500, a store with 480 returns 480 and counts; a full one
            // returns 500 and does not.
            any |= AddPoint(id, most, town) < most;
        }
    return any;
}

}  // namespace game
