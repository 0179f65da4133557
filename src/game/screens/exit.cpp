#include "app/application.h"
#include "game/main/app_data.h"
#include "game/main/form_manager.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"

namespace game {
namespace {

// The question at every door of the game. Leaving saves by itself (Main::OnLeave).
class Exit final : public SubForm {
  public:
    Exit() : SubForm(TYPE_EXIT) {}

  private:
    void OnInit() override {
        bool inTown = formMan_->GetDownForm()->GetId() == AppData::FORMID_GAME;
        const char* text = inTown ? "セーブして終了しますか？" : "ゲームを終了しますか？";
        Await(MakeDialog(text, "いいえ\tはい"), [this](SubForm& question) {
            if (question.GetResult() == 1)
                IApplication::GetCurrentApp().Terminate();
            else
                Pop();
        });
    }
};

}  // namespace

SubFormRef CreateExit() { return std::make_shared<Exit>(); }

}  // namespace game
