#pragma once
#include <cstdint>

#include "game/view/popup_bar.h"

namespace game {
class Entity;
struct MapChipData;

namespace popupBar {

// A bar about the thing that was tapped in the town. It disappears when that thing is gone.
class EntityBar : public PopupBar {
  public:
    void Draw(morvo::Graphics& g) final;
    bool Equals(const PopupBar& other) const final;

    Entity* const entity;

  protected:
    EntityBar(int id, const Kind& kind, Entity* entity) : PopupBar(id, kind), entity(entity) {}
    virtual void DrawContents(morvo::Graphics& g) = 0;  // origin: the corner of the bar
    void DrawMiniButton(morvo::Graphics& g, int left, int top, int frame, int value) const;
    void DrawInfoButton(morvo::Graphics& g) const;

  private:
    void Wait() override;
};

class ResidentInfoBar final : public EntityBar {
  public:
    ResidentInfoBar(int id, Entity* resident);

  private:
    void DrawContents(morvo::Graphics& g) override;
};

class FacilityInfoBar final : public EntityBar {
  public:
    FacilityInfoBar(int id, Entity* facility);

  private:
    void DrawContents(morvo::Graphics& g) override;
    void DrawTownHall(morvo::Graphics& g);
    void DrawDungeon(morvo::Graphics& g);
    void DrawFacility(morvo::Graphics& g, const MapChipData& chip);
    void DrawStock(morvo::Graphics& g, int x);
};

class MonsterInfoBar final : public EntityBar {
  public:
    MonsterInfoBar(int id, Entity* monster);

  private:
    void DrawContents(morvo::Graphics& g) override;
};

}  // namespace popupBar
}  // namespace game
