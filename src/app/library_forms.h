#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/dialog.h"
#include "app/form_base.h"
#include "base/rect.h"

namespace morvo {

// Screens that need nothing of the game: a small window in the middle of the dimmed screen, with
// something to read or to choose from. They come one at a time, on top of all others.
class LibraryFormBase : public FormBase {
  public:
    enum { FORMID_LANGUAGESELECT = 201, FORMID_GAMEOVER, FORMID_DIALOG };

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

  protected:
    struct Window {
        int width, height;
        int dark;  // how much of the screen behind it is hidden, up to 255
        std::string title, text = {};
    };
    LibraryFormBase(int id, Window window) : FormBase(id), window_(std::move(window)) {}

    struct Choice;
    void AddChoice(const std::string& text, Point at, int width, Rect touch);
    virtual void OnAnswer(int index) { (void)index; }  // of the choice; −1: the player goes back

    int select_ = 0;
    int current_ = -1;  // the choice that is in use

  private:
    Window window_;
};

class DialogForm final : public LibraryFormBase {
  public:
    using Answer = std::function<void(int answer)>;

    // A type of Dialog, whose buttons are the answers; −1: the player went back. With any other
    // type it is the number of the caption.
    static void Start(int type, const std::string& title, const std::string& message,
                      std::vector<std::string> captions = {}, Answer answer = {});

  private:
    DialogForm(const std::string& title, const std::string& message)
        : LibraryFormBase(FORMID_DIALOG, {200, 131, 192, title, message}) {}
    void OnAnswer(int index) override;

    std::vector<int> answers_;  // of each button; without one it is the button's number
    Answer answer_;
};

// The end: nothing leads back into the game.
class GameoverForm final : public LibraryFormBase {
  public:
    GameoverForm();
};

class LanguageSelectForm final : public LibraryFormBase {
  public:
    LanguageSelectForm(const std::vector<std::string>& languages, int current,
                       std::function<void(int index)> choose);

  private:
    void OnAnswer(int index) override;
    std::function<void(int index)> choose_;
};

}  // namespace morvo
