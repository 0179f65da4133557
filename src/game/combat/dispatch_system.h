#pragma once
#include <memory>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class SubForm;
struct DialogOptions;
struct TownArea;
using SubFormRef = std::shared_ptr<SubForm>;

// The explorers who were sent to one cell.
struct Dispatch {
    int xi = 0, yi = 0;
    Entities explorers;

    void Saved(auto& io) { io(xi, yi, explorers); }
};

// The explorers in the wild and their places. What explorers do there is in ai/explore.cpp; the
// player chooses the place in DispatchAreaSelectSystem.
class DispatchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override { return enabled() && frameCount == 0; }
    void Update(int frameCount) override;
    void LateUpdate() override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    int dispatchsCount() const { return int(dispatchs_.size()); }
    const Dispatch* GetDispatch(int index) const;  // null beyond the last
    const Dispatch* SearchDispatch(int xi, int yi) const;
    const Dispatch* SearchDispatch(const Entity& explorer) const;
    Entity* SearchExplorer(int explorerId) const;

    Entities explorers() const;  // all who are alive

    static bool CanDispatch(const Entity& resident);  // no other duty keeps this person
    int NextExplorerId() const;                       // the first number that is free
    Dispatch& AddDispatch(int xi, int yi);   // to that cell; a new one has no explorers yet
    void FinishDispatch(Dispatch dispatch);  // all of its explorers stop
    void AddExplorer(int xi, int yi, Entity& explorer);
    void RemoveExplorer(Entity* const& explorer);
    // This explorer stops and comes home, or joins the party that he belongs to.
    void CancelExplore(Entity& explorer);
    // Asks the player: home, or to another place?
    static SubFormRef AskWhatToChange(Entity& explorer, const DialogOptions& options);

    // The time of an explorer runs out. Then he waits at his flag until the player pays for more.
    int CountSuspendedExplorer() const;
    Entities SearchSuspendedExplorers(const Entity* town) const;
    int GetResumeCost(const Entities& explorers) const;
    void PayAndResume(const Entities& explorers);
    static void ResumeExplore(Entity* explorer);
    // Calls the explorer home: at once beside the town hall, or after the current action.
    static void RecallExplorer(Entity& explorer, bool immediately);

    void Saved(auto& io) { io(dispatchs_); }

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void OnAddTownArea(const TownArea& area);
    void DrawExplorer(morvo::Graphics& g, Entity& explorer) const;

    List<Dispatch> dispatchs_;  // one for each cell
    int loopCounter_ = 0;
};

}  // namespace game
