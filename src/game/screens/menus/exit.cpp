#include "app/application.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"

namespace game {
namespace {

// Asks whether to leave the game. It is saved automatically then (Main::OnLeave).
class Exit final : public SubForm {
  public:
    Exit() : SubForm({.type = TYPE_EXIT, .window = WINDOW_NONE}) {}

  private:
    void OnInit() override {
        bool inTown = formMan_->GetDownForm()->GetId() == AppData::FORMID_GAME;
        Ask(
            inTown ? "セーブして終了しますか？" : "ゲームを終了しますか？",
            [] { IApplication::GetCurrentApp().Terminate(); }, [this] { Pop(); });
    }
};

}  // namespace

SubFormRef CreateExit() { return std::make_shared<Exit>(); }

}  // namespace game
