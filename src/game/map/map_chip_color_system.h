#pragma once
#include <cstdint>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct MapChipData;

// Colours the ground: by the hour of the day, and in an edit mode by where something can be done.
class MapChipColorSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void LateUpdate() override;

    void SetColor(Entity& entity, int r, int g, int b);  // with all that stands on it
    void SetMapChipColors(bool force);
    void ClearColoredEntities();
    void ForceUpdate(int frames) { forceUpdateFrame_ = frames; }
    void JudgeAgain() { dirty_ = true, judged_.clear(); }  // other places may be allowed now

  private:
    enum class Mode { None, PlaceLand, Place, Remove, Explore, Carry };
    Mode FindMode() const;
    bool IsAllowed(Mode mode, const Entity& ground) const;
    void ShowAllowed(Mode mode);

    void OnPlaceMapChips(const Entities&) { JudgeAgain(); }
    void OnDestructedMapChips(const morvo::List<morvo::Location>&) { JudgeAgain(); }
    void OnCamera(const Pos&) { dirty_ = true; }
    void OnScreen(int) { dirty_ = true; }
    void OnGrowNature(Entity*) { dirty_ = true; }

    Entities coloredEntities_;  // those that had no colour before
    int32_t oldColor_ = 0;
    int oldLamps_ = 0;          // changes while people go to bed
    bool dirty_ = true;         // other chips may be in sight
    int forceUpdateFrame_ = 0;  // so many frames are coloured anyway
    Pos oldCamera_;
    Mode mode_ = Mode::None;
    const MapChipData* chip_ = nullptr;  // that the mode is about
    std::vector<bool> judged_;           // by cell: whoever comes into sight is asked once
};

}  // namespace game
