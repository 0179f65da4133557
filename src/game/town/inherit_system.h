#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/town/define.h"

namespace game {

// Masters: residents who have left their town for good, and pass on to a few pupils what they know.
class InheritSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    const Entities& masterHumans() const { return masterHumans_; }
    static int GetMaxMasterHuman() { return Define::MASTER_HUMAN_MAX_DEFAULT; }
    bool isFull() const { return int(masterHumans_.size()) >= GetMaxMasterHuman(); }
    void AddMasterList(Entity& draft);  // does nothing where the room is full
    void RemoveMasterList(Entity& master);
    void CheckAndRemoveMasterList();  // of those who have nothing left to teach

    void Retire(Entity& resident);  // makes him a master, if there is room

    // What a pupil has gained: levels, or experience that brings none yet.
    struct Lesson {
        int paramId, levels, exp;
    };
    // A master who has taught for the last time is gone after that.
    List<Lesson> ExecuteInherit(Entity& master, Entity& pupil);

    void Saved(auto& io) {
        io(masterHumans_);  // ids of drafts, which nobody can look up, but part of the layout
        io.Drafts(masterHumans_);
    }

  private:
    Entities masterHumans_;  // drafts that live here
};

}  // namespace game
