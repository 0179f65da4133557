#include "game/view/menu_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void MenuSystem::Init(World&) {}

bool MenuSystem::NeedsUpdate(int) { return false; }

void MenuSystem::Update(int) {}

bool MenuSystem::NeedsDraw() { return false; }

void MenuSystem::Draw(morvo::Graphics&) {}

void MenuSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

void MenuSystem::Saved(auto& io) {
    io(menuList, drawEnable);
    io.Count(menuNew_);
    for (int8_t& isNew : menuNew_) io(isNew);
}
void MenuSystem::Serialize(SaveWriter& out) { Saved(out); }
void MenuSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
