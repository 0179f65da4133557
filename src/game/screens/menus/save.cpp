/*
 * Saves in the second update and reports success or failure in a message window. OnUpdate() leads
 * from Waiting through Saving to Done, and until then back, select and buttons have no effect.
 * After that KEY_USER1 opens the club's page if SITE_URL() gives one.
 */
#include "app/canvas.h"
#include "game/program/save_recorder.h"
#include "game/screens/dialog.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/game_view.h"
#include "service/morvo_club.h"

namespace game {
namespace {

// Saves the game and shows the result.
class Save final : public SubForm {
  public:
    Save() : SubForm({.type = TYPE_SAVE, .offsetY = 13, .window = WINDOW_DIALOG}) {}

  private:
    enum class Step { Waiting, Saving, Done };

    void OnUpdate() override {
        if (step_ == Step::Waiting) {
            step_ = Step::Saving;  // the message is visible while the next update saves
        } else if (step_ == Step::Saving) {
            try {
                SaveRecorder::SaveGame();
                text_ = "ゲームセーブ完了";
            } catch (const std::exception& error) {
                // A failure becomes the message, and Done follows as it does after a success, so
                // the player can leave in both cases.
                text_ = SaveRecorder::FailureText(error);
            }
            step_ = Step::Done;
        } else if (canvas_->CheckKeyPulse(KEY_USER1)) {
            if (std::string club = MorvoClub::SITE_URL(); !club.empty()) Canvas::OpenBrowser(club);
        }
    }
    void OnBack() override {
        // OnSelect() and OnButton() come through here too, so this one check keeps the form open
        // during the save.
        if (step_ == Step::Done) Pop();
    }
    void OnSelect() override { OnBack(); }
    void OnButton(int) override { OnBack(); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "メッセージ");
        DrawMessageBox(g, text_);
        if (step_ != Step::Done) return;
        DrawButton(g, "了解", 68, 114, 0);
        GameView::AddTouch(ID_DLGCMD);
    }

    Step step_ = Step::Waiting;
    std::string text_ = "ゲームセーブ中";
};

}  // namespace

SubFormRef CreateSave() { return std::make_shared<Save>(); }

}  // namespace game
