#include "game/screens/people/name_panels.h"

#include <functional>
#include <utility>

#include "app/main_panel.h"
#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/online/my_friend.h"
#include "game/town/ostrel_system.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kMaxLength = 14;

// An empty name or one of only spaces is not accepted. In English the maximum length depends on the
// width of the letters.
void AskName(std::string label, Entity& owner, std::string& name, std::function<void()> then) {
    if (Language::Japanese()) label += Language::LT("(全角<0>文字)", kMaxLength / 2);
    auto panel = MainPanel::Create(label, Language::TranslateText(name, false), kMaxLength);
    panel->SetTrim(true);
    panel->Show([&owner, &name, then = std::move(then)](std::optional<std::string> text) {
        if (!text || text->empty() || !IsAlive(&owner)) return;
        name = *text;
        then();
    });
}

}  // namespace

void ShowResidentNameInputPanel(Entity& resident) {
    // The ruler has the same name in the menu, unless other players know it.
    auto tellMenu = [&resident] {
        if (OstrelSystem::GetKing(resident.world()) == &resident &&
            !(Config::INTERNET && MyFriend::GetInstance().CheckRegistFriend()))
            AppData::Saved(AppData::SAVES_NAME) = resident.human().name;
    };
    AskName(Language::LT("住民の名前"), resident, resident.human().name, tellMenu);
}

void ShowTownNameInputPanel(Entity& town) {
    AskName(Language::LT("街の名前"), town, town.town().name, [] {});
}

}  // namespace game
