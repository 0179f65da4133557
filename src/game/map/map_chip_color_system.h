#pragma once
#include <cstdint>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct MapChipData;

// Colours the ground according to the time of day. In an edit mode the colours show where the
// action is possible.
class MapChipColorSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void LateUpdate() override;

    void SetColor(Entity& entity, int r, int g, int b);  // also colours all that stands on it
    void SetMapChipColors(bool force);
    void ClearColoredEntities();
    // As dark as the ground, because it shows through gaps in the mist
    int32_t GetSkyColor() const;
    void ForceUpdate(int frames) { forceUpdateFrame_ = frames; }
    void JudgeAgain() { dirty_ = true, judged_.clear(); }  // after a change of the allowed places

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

    Entities coloredEntities_;  // entities that had no colour before
    int32_t oldColor_ = 0;
    int oldLamps_ = 0;          // the number of lit houses changes while people go to bed
    bool dirty_ = true;         // other chips may be visible now
    int forceUpdateFrame_ = 0;  // for this many frames the colours are set in any case
    morvo::Rect oldView_;
    Mode mode_ = Mode::None;
    const MapChipData* chip_ = nullptr;  // the chip of the edit mode
    std::vector<bool> judged_;           // index: cell; each one is checked when it becomes visible
};

}  // namespace game
