#include "game/screens/people/name_panels.h"

#include "app/main_panel.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kMaxLength = 14;

// An empty name or one of only spaces is not accepted. In English the maximum length depends on the
// width of the letters.
void AskName(std::string label, Entity& owner, std::string& name) {
    if (Language::Japanese()) label += Language::LT("(全角<0>文字)", kMaxLength / 2);
    auto panel = MainPanel::Create(label, Language::TranslateText(name, false), kMaxLength);
    panel->SetTrim(true);
    panel->Show([&owner, &name](std::optional<std::string> text) {
        if (text && !text->empty() && IsAlive(&owner)) name = *text;
    });
}

}  // namespace

void ShowResidentNameInputPanel(Entity& resident) {
    AskName(Language::LT("住民の名前"), resident, resident.human().name);
}

void ShowTownNameInputPanel(Entity& town) {
    AskName(Language::LT("街の名前"), town, town.town().name);
}

}  // namespace game
