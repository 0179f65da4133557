#include "game/screens/use_item.h"

#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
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
#include "language/language.h"

namespace game {
namespace {

bool CallsHome(const ItemData& item) {
    return item.bonusCategory == ItemData::BONUS_CATEGORY_COMMAND &&
           (item.bonusType == ItemData::BONUS_TYPE_CMD_GO_TOWN_ALL ||
            item.bonusType == ItemData::BONUS_TYPE_CMD_GO_TOWN);
}

// Explorers whom an item has called home would go out again, so the player is asked whether to
// cancel their journeys. After a bell for all, this includes those who just set out, or who lie
// unconscious.
void AskToCancelJourneys(World& world, Entities people) {
    std::erase_if(people, [](const Entity* e) {
        return !IsAlive(e) || !e->human().Check(HumanComponent::FLAG_DISPATCH);
    });
    if (people.empty()) return;
    AppData::Push(
        MakeDialog("派遣をキャンセルしますか?", "いいえ\tはい", [&world, people](int answer) {
            if (answer != 1) return;
            for (Entity* e : people)
                if (IsAlive(e)) world.system<DispatchSystem>().CancelExplore(*e);
        }));
}

}  // namespace

void UseItem(World& world, int itemId, int amount, Entity* whom) {
    constexpr int kUsed = 6;  // a message
    auto result = AppData::ExecuteItem(world, itemId, amount, whom);
    if (!result.Succeeded) return void(AppData::ExecEvent(result.FailedEventId));
    std::vector<Entity*> shown;
    if (whom) shown.push_back(whom);
    AppData::Push(MakeEvent(kUsed, "", {itemId, result.UsedAmount}, shown));
    if (CallsHome(Data::itemData.Get(itemId))) {
        Entities called = whom ? Entities{whom} : Entities{};
        if (!whom)
            for (Entity& e : world.GetSubSet(ComponentType::Resident))
                if (e.hasHuman()) called.push_back(&e);
        AskToCancelJourneys(world, std::move(called));
    }
    AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
    AppData::ReserveAutoSave();
}

void TellWhyNot(ReasonOfCannotSetSkill reason) {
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

void ForgetSkill(Entity& who, int slot) {
    ResultOfSetSkill result = who.skill().RemoveSkillAt(slot, who, false);
    if (result.Reason == ReasonOfCannotSetSkill::UsingForWork) TellWhyNot(result.Reason);
}

}  // namespace game
