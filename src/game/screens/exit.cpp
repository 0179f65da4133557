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
        Ask(
            "ゲームを終了します", [this] { Quit(); }, [this] { Pop(); });
    }

    void Quit() {
        try {
            SaveRecorder::SaveGame();
            formMan_->RemoveAllForms();
        } catch (const std::exception&) {
            // A full disk must not lock the player in.
            Ask(
                "セーブに失敗しました。<br>セーブせずに終了しますか？",
                [this] { formMan_->RemoveAllForms(); }, [this] { Pop(); });
        }
    }
};

}  // namespace

SubFormRef CreateExit() { return std::make_shared<Exit>(); }

}  // namespace game
