#include "game/main/form_manager.h"
#include "game/main/save_recorder.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"

namespace game {
namespace {

// Asks, saves and ends the game.
class Exit final : public SubForm {
  public:
    Exit() : SubForm(TYPE_EXIT) {}

  private:
    void OnInit() override {
        Await(MakeDialog("ゲームを終了します", "いいえ\tはい"), [this](SubForm& question) {
            if (question.GetResult() == 1)
                Quit();
            else
                Pop();
        });
    }

    void Quit() {
        try {
            SaveRecorder::SaveGame();
            formMan_->RemoveAllForms();
        } catch (const std::exception&) {
            // A full disk must not lock the player in.
            Await(
                MakeDialog("セーブに失敗しました。<br>セーブせずに終了しますか？", "いいえ\tはい"),
                [this](SubForm& question) {
                    if (question.GetResult() == 1)
                        formMan_->RemoveAllForms();
                    else
                        Pop();
                });
        }
    }
};

}  // namespace

SubFormRef CreateExit() { return std::make_shared<Exit>(); }

}  // namespace game
