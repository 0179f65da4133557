#pragma once
#include <cstdint>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}

namespace game {
class Subset;

// A ship on its way to a port, in the port, or leaving.
struct Ship {
    enum : int { STATE_NONE, STATE_ARRIVAL, STATE_STAY, STATE_DEPARTURE };

    float X = 0, Y = 0, Z = 0;  // Y: height above the ground, for airships
    int State = STATE_NONE;
    int Frame = 0;  // since the ship entered this state
    int64_t PortId = -1;
    int64_t DepartureTimeMillis = 0;

    int64_t RemainingStayTimeMillis() const;
    void Saved(auto& io) { io(X, Y, Z, State, Frame, PortId, DepartureTimeMillis); }
};

// Ports, the ships that the player calls, and the visitors that they bring. Tourists see the town
// and leave. Adventurers can take a bed at an inn for some months. What visitors do ashore is in
// ai/visitor.cpp.
class VisitorSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(Graphics& g) override;

    morvo::List<Ship>& ships() { return ships_; }
    const Entities& ports() const { return ports_; }
    bool HasExploredPort() const;       // else no guests can come yet
    void CallShip(const Entity& port);  // after the player has paid for it

    static bool IsPort(const Entity& e);
    static int GetVisitorAppearIntervalFrame(const Entity& port);
    // In world units: the place where visitors leave and enter the ship.
    static Pos GetGatePosition(const Entity& port);
    Pos GetGatePositionOf(const Entity& visitor) const;  // at its port, or at another port
    void SetGate(int xi, int yi) { gateXi_ = xi, gateYi_ = yi; }

    Entities SearchStayingAdventurers(const Entity* town) const;
    Entities SearchStayingAdventurersInInn(const Entity* land) const;
    bool HasAdventurerWithoutBed() const;
    static Entity* SearchFreeBed(const Entity& inn);
    // Frees the bed and sends the adventurer home, at once or after the current activity.
    static void ReturnAdventurerToCountry(Entity& adventurer, bool immediately);

    void Saved(auto& io) { io(gateXi_, gateYi_, ships_); }

  private:
    void Sail(Ship& ship);
    void LetAshore(const Entity& port);
    void DrawShip(Graphics& g, const Ship& ship) const;
    void DrawCallButton(Graphics& g, const Entity& port) const;

    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* entity);
    void OnChangeMonth(int oldMonth, int newMonth);

    int gateXi_ = 0, gateYi_ = 0;  // the exit for visitors whose port is gone
    morvo::List<Ship> ships_;
    int frame_ = 0;

    Subset* visitors_ = nullptr;
    Entities ports_;  // rebuilt
};

}  // namespace game
