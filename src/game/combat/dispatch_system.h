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

// Explorers sent to one cell.
struct Dispatch {
    int xi = 0, yi = 0;
    Entities explorers;

    void Saved(auto& io) { io(xi, yi, explorers); }
};

// Who is out in the wild, and where. What they do there is in ai/explore.cpp, the choice of the
// place in DispatchAreaSelectSystem.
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

    Entities explorers() const;  // all that live

    static bool CanDispatch(const Entity& resident);  // nobody needs him here
    int NextExplorerId() const;                       // the first that nobody has
    Dispatch& AddDispatch(int xi, int yi);   // that to a cell; a new one waits for its explorers
    void FinishDispatch(Dispatch dispatch);  // all of them give up
    void AddExplorer(int xi, int yi, Entity& explorer);
    void RemoveExplorer(Entity* const& explorer);
    // He gives up and comes home, or joins the party that he belongs to.
    void CancelExplore(Entity& explorer);
    // A question: home, or to another place?
    static SubFormRef AskWhatToChange(Entity& explorer, const DialogOptions& options);

    // An explorer's time runs out; then he waits at his flag until somebody pays for more.
    int CountSuspendedExplorer() const;
    Entities SearchSuspendedExplorers(const Entity* town) const;
    int GetResumeCost(const Entities& explorers) const;
    void PayAndResume(const Entities& explorers);
    static void ResumeExplore(Entity* explorer);
    // Home at once, beside the town hall; else after what he does just now.
    static void RecallExplorer(Entity& explorer, bool immediately);

    void Saved(auto& io) { io(dispatchs_); }

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void OnAddTownArea(const TownArea& area);
    void DrawExplorer(morvo::Graphics& g, Entity& explorer) const;

    List<Dispatch> dispatchs_;  // no two have one cell
    int loopCounter_ = 0;
};

}  // namespace game
