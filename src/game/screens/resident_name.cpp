#include "game/screens/resident_name.h"

#include "app/main_panel.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "language/language.h"

namespace game {

void ShowResidentNameInputPanel(Entity& resident) {
    constexpr int kMaxLength = 14;
    std::string label =
        Language::LT("住民の名前") +
        Language::LT("(全角<0>文字)", Language::Japanese() ? kMaxLength / 2 : kMaxLength);
    auto panel =
        MainPanel::Create(label, Language::TranslateText(resident.human().name, false), kMaxLength);
    panel->SetTrim(true);
    panel->Show([&resident](std::optional<std::string> name) {
        if (name && !name->empty() && IsAlive(&resident)) resident.human().name = *name;
    });
}

}  // namespace game
