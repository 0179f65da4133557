/*
 * Applies an item or a change of skill to the people concerned, then queues the message, question
 * or failure event that tells the player about it. UseItem notes the values of everyone affected,
 * executes the item and compares the values afterwards to word the message. The reading before
 * must therefore stay ahead of ExecuteItem. The two skill functions leave the change to the skill
 * code and translate its reason for a refusal into an event.
 */
#include "game/screens/use_item.h"

#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/gear.h"
#include "game/economy/item_use.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "language/language.h"

namespace game {
namespace {

// The category is tested along with the type, so a type number counts as a call home only among
// the commands.
bool CallsHome(const ItemData& item) {
    return item.bonusCategory == ItemData::BONUS_CATEGORY_COMMAND &&
           (item.bonusType == ItemData::BONUS_TYPE_CMD_GO_TOWN_ALL ||
            item.bonusType == ItemData::BONUS_TYPE_CMD_GO_TOWN);
}

// Explorers whom an item has called home would go out again, so the player is asked whether to
// cancel their journeys. After a bell for all, this includes those who just set out, or who lie
// unconscious.
void AskToCancelJourneys(World& world, Entities people) {
    // IsAlive has to come first, since the flag is read from the entity itself.
    std::erase_if(people, [](const Entity* e) {
        return !IsAlive(e) || !e->human().Check(HumanComponent::FLAG_DISPATCH);
    });
    if (people.empty()) return;
    // The list is copied into the callback because the answer comes after this function has
    // returned. The world is captured by reference and must still exist then.
    AppData::Push(
        MakeDialog("派遣をキャンセルしますか?", "いいえ\tはい", [&world, people](int answer) {
            // The answers are numbered from 0 in the order of the labels, so 1 is the second one,
            // "はい".
            if (answer != 1) return;
            // Someone may have gone while the dialog was open, so each one is checked again.
            for (Entity* e : people)
                if (IsAlive(e)) world.system<DispatchSystem>().CancelExplore(*e);
        }));
}

// What the item has changed, in numbers if it has raised some.
std::string TellEffect(const ItemData& item, const Entities& people, const std::vector<int>& before,
                       const Entity* whom) {
    // people and before run in parallel: before[i] is the old value of people[i]. For an item that
    // raises no param, before is empty, the loop doesn't run and the item's own explanation is
    // returned. This also keeps a param of -1 from being used as an index into Names.
    int param = AppData::RaisedParam(item), better = 0, gain = 0;
    // gain holds the increase of the last person who improved. It is used only with whom, where
    // the list has one entry: 12 before and 15 now give a gain of 3 and a new value of 15.
    for (size_t i = 0; i < before.size(); i++)
        if (int more = Param::GetValue(people[i], param) - before[i]; more > 0)
            better++, gain = more;
    if (better == 0) return Language::LT(item.explain);
    std::string name = Language::LT(Param::Names[param]);
    if (whom)
        return Language::LT("<0>の<1>が<2>増えて<3>に", whom->human().name, name, gain,
                            Param::GetValue(whom, param));
    return Language::LT("<0>の<1>が増えました",
                        better == 1 ? Language::LT("1人") : Language::LT("<0>人", better), name);
}

}  // namespace

void UseItem(World& world, int itemId, int amount, Entity* whom) {
    constexpr int kUsed = 6;  // a message
    const ItemData& item = Data::itemData.Get(itemId);
    Entities people;
    if (whom)
        people = {whom};
    else
        for (Entity& e : OstrelSystem::GetResidents(world, true)) people.push_back(&e);
    std::vector<int> before;
    if (int param = AppData::RaisedParam(item); param != -1)
        for (const Entity* e : people) before.push_back(Param::GetValue(e, param));

    auto result = AppData::ExecuteItem(world, itemId, amount, whom);
    // A failed use ends here with its event: no effect message, no sound and no save.
    if (!result.Succeeded) return void(AppData::ExecEvent(result.FailedEventId));
    // The message gets the amount that the result reports as used, which is not taken from the
    // amount asked for.
    AppData::Push(MakeEvent(kUsed, TellEffect(item, people, before, whom),
                            {itemId, result.UsedAmount}, whom ? Entities{whom} : Entities{}));
    if (CallsHome(item)) {
        // This list is gathered anew instead of reusing people, because GetResidents may select
        // differently from the plain subset of residents.
        Entities called = whom ? Entities{whom} : Entities{};
        if (!whom)
            for (Entity& e : world.GetSubSet(ComponentType::Resident))
                if (e.hasHuman()) called.push_back(&e);
        AskToCancelJourneys(world, std::move(called));
    }
    AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
    AppData::ReserveAutoSave();
}

// Reasons without an event of their own share the general one.
static void TellWhyNot(ReasonOfCannotSetSkill reason) {
    AppData::ExecEvent(
        reason == ReasonOfCannotSetSkill::JobGroupLimited ? EVENT_CAN_NOT_SET_SKILL_BY_JOB
        : reason == ReasonOfCannotSetSkill::UsingForWork  ? EVENT_CAN_NOT_REMOVE_SKILL_NOW
                                                          : EVENT_CAN_NOT_SET_SKILL);
}

void LearnSkill(Entity& who, int slot, int skillId) {
    ResultOfSetSkill result = ChangeSkill(who, slot, skillId);
    if (!result.Can) return TellWhyNot(result.Reason);
    AppData::Push(CreateMessageBox(Language::LT("<0> <1>を\n装備しました。", Language::LT("技"),
                                                Language::LT(Data::skillData.Get(skillId).name))));
    AppData::ReserveAutoSave();
}

// A refusal because the skill is in use for work is the one result that is reported from here.
void ForgetSkill(Entity& who, int slot) {
    ResultOfSetSkill result = who.skill().RemoveSkillAt(slot, who, false);
    if (result.Reason == ReasonOfCannotSetSkill::UsingForWork) TellWhyNot(result.Reason);
}

}  // namespace game
