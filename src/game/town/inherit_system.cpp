/*
 * Keeps the list of masters and lets them pass on part of their experience. Retire turns a
 * resident into a listed draft, and each ExecuteInherit uses up one of its lessons until the draft
 * is discarded. The list owns the drafts, so they should leave it through RemoveMasterList.
 */
#include "game/town/inherit_system.h"

#include <algorithm>

#include "game/combat/exp_system.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/world.h"
#include "game/town/relocation_system.h"

namespace game {
void InheritSystem::AddMasterList(Entity& draft) {
    constexpr int kForever = -1;
    if (isFull()) return;
    draft.human().FlagOn(HumanComponent::FLAG_MASTER);
    Param::SetValue(&draft, Param::Life, kForever, true);
    draft.ai().bi.Set(BKI::INHERIT_COUNT, Define::MASTER_HUMAN_INHERIT_COUNT);
    masterHumans_.push_back(&draft);
}

void InheritSystem::RemoveMasterList(Entity& master) {
    std::erase(masterHumans_, &master);
    if (IsAlive(&master)) master.Discard();
}

void InheritSystem::CheckAndRemoveMasterList() {
    // Loops over a copy, since RemoveMasterList erases from the list itself.
    for (Entity* master : Entities(masterHumans_))
        if (master->isDestroyed() || master->ai().bi[BKI::INHERIT_COUNT] < 1)
            RemoveMasterList(*master);
}

void InheritSystem::Retire(Entity& resident) {
    // Asks before LeaveTown, because a full list would ignore the draft after the resident had
    // already gone.
    if (!isFull()) AddMasterList(LeaveTown(resident, {.returnsBelongings = true}));
}

List<InheritSystem::Lesson> InheritSystem::ExecuteInherit(Entity& master, Entity& pupil) {
    int rate = Define::INHERIT_EXP_BONUS_VALUE +
               (master.human().jobId == pupil.human().jobId ? Define::INHERIT_JOB_BONUS_VALUE : 0);
    List<Lesson> lessons;
    for (int id : JobData::PARAM_IDS) {
        Parameter& ability = pupil.parameter()[id];
        int exp = ability.exp();
        // At a rate of 30, experience of 1000 gives 300. The upper limit keeps the conversion to
        // int in range.
        int64_t gain =
            std::clamp<int64_t>(ExpSystem::LearntOf(master, id) * rate / 100, 0, INT_MAX / 2);
        int levels = ExpSystem::Learn(pupil, id, int(gain));
        if (levels > 0 || ability.exp() > exp) lessons.push_back({id, levels, ability.exp() - exp});
    }
    pupil.parameter()[Param::InhertNum].Add(1);
    int left = master.ai().bi[BKI::INHERIT_COUNT] - 1;
    master.ai().bi.Set(BKI::INHERIT_COUNT, left);
    // The master is discarded here, so the caller must not use it after the last lesson.
    if (left < 1) RemoveMasterList(master);
    return lessons;
}

}  // namespace game
