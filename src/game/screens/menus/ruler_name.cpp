/*
 * Takes a new name for the ruler and writes it to the saved data and to the king in the town.
 * AskRulerName() opens the input panel and hands the name on. NameChange calls it, or pushes the
 * nickname screen for a player registered with MyFriend. In both cases the form pops itself in
 * OnInit().
 */
#include "game/screens/menus/ruler_name.h"

#include "app/main_panel.h"
#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/define.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/worlds.h"
#include "game/online/my_friend.h"
#include "game/screens/menus/open.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "language/language.h"

namespace game {

void AskRulerName(const std::string& now, std::function<void(const std::string&)> then) {
    std::string label = Language::LT("国王の名前");
    if (Language::Japanese()) label += Language::LT("(全角<0>文字)", 7);
    // The callback takes over `then`, so it does not depend on this function's parameter. An empty
    // optional leads to no call.
    MainPanel::Create(label, now, Define::MAX_KING_NAME_LENGTH)
        ->Show([then = std::move(then)](std::optional<std::string> name) {
            if (name) then(*name);
        });
}

namespace {

// Changes the name of the ruler, and of the resident who is the ruler.
class NameChange final : public SubForm {
  public:
    NameChange()
        : SubForm({.type = TYPE_NAME_CHANGE,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}) {}

  private:
    void OnInit() override {
        if (Config::INTERNET && MyFriend::GetInstance().CheckRegistFriend()) {
            Push(CreateNickname());  // the name that other players see
            return void(Pop());
        }
        // Captures nothing, because this form is popped right below. The king is looked up when
        // the name arrives, and without one just the saved name changes.
        AskRulerName(AppData::Saved(AppData::SAVES_NAME), [](const std::string& name) {
            AppData::Saved(AppData::SAVES_NAME) = name;
            if (Entity* king = OstrelSystem::GetKing(Worlds::Instance().Main))
                king->human().name = name;
        });
        Pop();
    }
};

}  // namespace

SubFormRef CreateNameChange() { return std::make_shared<NameChange>(); }

}  // namespace game
