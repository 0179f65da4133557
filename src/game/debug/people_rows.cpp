/*
 * Puts people into the current town and changes the state of those who are there. Settle creates
 * one person near the cursor for SettleAllJobs and SettleOne, while the other tools walk over the
 * humans of the world through ForEachHuman. Apart from SettleOne, which acts whenever it is
 * called, the tools wait for the decide key.
 */
#include "game/debug/people_rows.h"

#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/debug/cell_markers.h"
#include "game/debug/debug_form.h"
#include "game/economy/gear.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/resident_component.h"
#include "game/town/town_system.h"
#include "game/view/toast.h"

namespace game {

namespace {

// Places them around the cursor, which is usually in the middle of the view.
void Settle(World& world, const JobData& job, int gender, int right = 0, int down = 0) {
    Location cell = CellAtCursor(world);
    Location at{cell.x + right, cell.y + down};
    Entity* town = world.system<TownSystem>().currentTown();
    Entity* human = world.CreateHuman({.job = job.id, .at = at, .gender = gender, .town = town});
    // Tourists stay without a resident component, so they belong to the town only as visitors. If
    // CreateHuman gives null, nothing more happens.
    if (human && job.type != JobData::TYPE_TOURIST) human->AddResident({.town = town});
}

template <class F>
void ForEachHuman(World& world, F f) {
    for (Entity& entity : world.GetSubSet(ComponentType::Human)) f(entity);
}

}  // namespace

void SettleAllJobs(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    constexpr int ROW = 9;
    int count = 0;
    for (const JobData& job : Data::jobData) {
        if (job.isKing() || job.type == JobData::TYPE_TOURIST) continue;
        for (int gender : {0, 1}) {
            // Fills rows of nine with the cursor in the middle of the fifth row. Person 0 stands
            // at (-4, -4), person 13 at (0, -3) and person 40 on the cursor itself.
            Settle(menu.world(), job, gender, count % ROW - ROW / 2, count / ROW - ROW / 2);
            count++;
        }
    }
    menu.Message("全職が街に出現しました。");
}

void SettleOne(DebugForm& menu, int jobId) {
    const JobData& job = Data::jobData.Get(jobId);
    Settle(menu.world(), job, Random::Rand(2));
    Toast::Add(AppData::LT("<0> が街に 1 人出現しました。", job.name));
}

void KnockAllDown(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    ForEachHuman(menu.world(), [](Entity& human) {
        // HP and the pending scripts are cleared first, so that both are settled when the down
        // state begins.
        Param::SetValue(&human, Param::HP, 0);
        human.ai().scripts.clear();
        AISystem::ChangeState(human, HumanComponent::STATE_DOWN, 0);
    });
    menu.Message("全員力尽きました。");
}

void TireAll(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    ForEachHuman(menu.world(), [](Entity& human) {
        // Those who are down are left out; otherwise they would gain HP while still lying there.
        if (human.ai().state == HumanComponent::STATE_DOWN) return;
        // Multiplying before dividing keeps the integer result useful: a maximum of 35 gives 7,
        // while 20 / 100 alone would be 0.
        for (int id : {Param::HP, Param::MP, Param::Energy})
            Param::SetValue(&human, id, Param::GetMaxValue(&human, id) * 20 / 100);
    });
    Toast::Add("全員の HP・MP・元気 が 20% になりました");
}

void ChooseSkillsForAll(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    int changed = 0;
    ForEachHuman(menu.world(), [&](Entity& human) {
        // Adds up what ChooseSkills returns, and the total picks the message below.
        if (human.hasResident() && human.hasSkill()) changed += ChooseSkills(human);
    });
    menu.Message(changed > 0 ? "スキルを変更しました" : "変更はありません");
}

}  // namespace game
