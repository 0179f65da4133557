#pragma once
#include <optional>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/system.h"
#include "graphics/text_layout.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;
struct MapChipData;
struct TutorialData;

// The guide, a sheep beside the first town hall. It tells the player what to do next, one step
// after the other. While the realm has no residents, the ruler stands there, too.
class TutorialSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void LateUpdate() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    void StartTutorial(TutorialData& tutorial);
    void CompleteTutorial(TutorialData& tutorial);
    static TutorialData* SearchRunnableTutorial();  // null: there is none
    bool isTutorialRunning() const { return runningTutorial_; }
    bool PointsAtMenu(int menu) const;          // an arrow stands on its button
    const MapChipData* wantedBuilding() const;  // for the current step; null: it needs none

    // The balloon stays off this building until the view moves. Null: off none.
    void KeepOff(const Entity* building);

    // The area around the sheep and the ruler. It has room for a town hall, and both can be seen.
    morvo::Rect FirstPlace() const;
    int hitujiXi() const { return hituji_.x; }
    int hitujiYi() const { return hituji_.y; }
    int hitujiX() const;
    int hitujiZ() const;
    std::optional<morvo::Rect> BalloonArea() const;  // on the screen; none if hidden

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void ChangeTextLayoutText(bool first);
    void PlaceHituji();
    void TellAfar();
    void DrawBalloon(morvo::Graphics& g);
    void DrawRuler(morvo::Graphics& g) const;

    TutorialData* runningTutorial_ = nullptr;
    int loopCounter_ = 0, runsFor_ = 0;
    const Entity* shown_ = nullptr;  // to which the view has flown
    Pos shownFrom_;                  // the middle of the view
    Location hituji_;                // where it stands
    morvo::TextLayout textLayout_;
};

}  // namespace game
