#pragma once
#include <memory>

namespace game {
class World;

// All running worlds. The realm exists until the program ends, and a save is loaded into it. The
// other worlds exist as long as their forms.
struct Worlds {
    static Worlds& Instance();

    World& Main;
    std::shared_ptr<World> Battle;
    std::shared_ptr<World> ExpeditionBattle;
    std::shared_ptr<World> Airship;
};

}  // namespace game
