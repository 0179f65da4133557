#pragma once
#include <memory>

namespace game {
class World;

// The worlds that run. The realm lives as long as the program and is loaded again in place; the
// others come and go with their forms.
struct Worlds {
    static Worlds& Instance();

    World& Main;
    std::shared_ptr<World> Battle;
    std::shared_ptr<World> ExpeditionBattle;
    std::shared_ptr<World> Airship;
};

}  // namespace game
