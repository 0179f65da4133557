#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/town/define.h"

namespace game {

// Masters: residents who have left their town for good. They teach a few pupils what they know.
class InheritSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    const Entities& masterHumans() const { return masterHumans_; }
    static int GetMaxMasterHuman() { return Define::MASTER_HUMAN_MAX_DEFAULT; }
    bool isFull() const { return int(masterHumans_.size()) >= GetMaxMasterHuman(); }
    void AddMasterList(Entity& draft);  // does nothing if there is no room for another one
    void RemoveMasterList(Entity& master);
    void CheckAndRemoveMasterList();  // removes those who have no lesson left

    void Retire(Entity& resident);  // makes the resident a master, if there is room

    // What a pupil has gained: levels, or experience that is not enough for a level yet.
    struct Lesson {
        int paramId, levels, exp;
    };
    // After the last lesson the master is removed.
    List<Lesson> ExecuteInherit(Entity& master, Entity& pupil);

    void Saved(auto& io) {
        io(masterHumans_);  // ids of drafts. Nothing can resolve them, but the layout has them.
        io.Drafts(masterHumans_);
    }

  private:
    Entities masterHumans_;  // drafts that this system owns
};

}  // namespace game
