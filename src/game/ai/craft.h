#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {
class BaseData;
class Entity;
struct MapChipData;

// What residents make. Workshops and kitchens use these functions.
namespace Ai {

// Phases of somebody who makes one piece after another.
namespace CraftPhase {
enum : int32_t {
    kChoose,
    kToStudio,
    kAtStudio,
    kWorks,
    kDone,
    kCarries,
    kAtShelf,
    kLaysDown,
    kAtHall
};
}

// In updates, of which a second has 20.
int CalcCraftTimeFrame(const Entity& e, const BaseData& record);
inline int CalcCraftTimeSec(const Entity& e, const BaseData& record) {
    return CalcCraftTimeFrame(e, record) / 20;
}
int CalcCraftTimeSecInOneDay(const Entity& e);  // of the game's clock
Entity* CollectorHall(const Entity& e);         // the first of the realm; null: there is none
// Whether people make something at this workshop that needs exactly this level.
bool MakesNewThings(const MapChipData& studio, int level);

}  // namespace Ai
}  // namespace game
