/*
 * Remembers which party's menu is open and turns a click into a button and the number of its
 * party. ShowMenu starts a countdown, which Update runs down until the menu loses its party.
 */
#include "game/combat/conquest_buttons.h"

#include "app/touch.h"
#include "game/common/app_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/view/button_system.h"
#include "game/view/info_system.h"
#include "language/language.h"

namespace game {

bool ConquestButtons::AreHidden() {
    const auto& town = AppData::Get().frmGame_;
    return town && (town->IsCursorState() || town->IsCaptureState());
}

void ConquestButtons::Update() {
    // The counter goes back to 0 after INT32_MAX − 1, so the addition cannot overflow.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    if (focusCounter_ > 0 && --focusCounter_ == 0) focus_.reset();
}

void ConquestButtons::ShowMenu(std::shared_ptr<const Conquest> conquest) {
    constexpr int kStays = 100;
    // Must be asked before focus_ changes. Another tap on an open menu only starts the 100 updates
    // again, without repeating the popups.
    bool tells = !IsMenuOpen(*conquest);
    focus_ = conquest;
    focusCounter_ = kStays;
    if (!tells) return;
    // People finish what they do before they set out. That may be a whole night's sleep.
    for (const Entity* member : conquest->Members())
        if (int state = member->ai().state; member->hasHuman() && !Conquest::HasArrived(*member))
            InfoSystem::AddPopup(
                member->world(),
                fmt::format("{}: {}", member->human().name,
                            Language::LT(HumanComponent::STATE_NAMES[size_t(state)])));
}

std::optional<ConquestButtons::Touched> ConquestButtons::Read(const TouchEvent& e,
                                                              Conquest::Type type) {
    enum { kId = 4, kKind = 5 };  // as DrawConquestButtons sets them
    int button = ButtonSystem::GetClicked(e);
    if (button == -1) return {};
    const morvo::ShortList& args = e.component->option.args;
    // The type is at index 5, so at least 6 values are needed. A shorter list or another type
    // means that the click is not for this caller.
    if (args.size() <= kKind || args[kKind] != type) return {};
    return Touched{button, args[kId]};
}

}  // namespace game
