#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/dialog.h"
#include "app/form_base.h"
#include "base/rect.h"

namespace morvo {

// Screens that use nothing of the game: a small window in the middle of the dimmed screen, with a
// text or some choices. Only one is open at a time, above all other forms.
class LibraryFormBase : public FormBase {
  public:
    enum { FORMID_CONTROLLER = 200, FORMID_LANGUAGESELECT, FORMID_GAMEOVER, FORMID_DIALOG };

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

  protected:
    struct Window {
        int width, height;
        int dark;  // how dark the screen behind it is, up to 255
        std::string title, text = {};
    };
    LibraryFormBase(int id, Window window) : FormBase(id), window_(std::move(window)) {}

    struct Choice;
    void AddChoice(const std::string& text, Point at, int width, Rect touch);
    // The number of the choice; −1: the player went back.
    virtual void OnAnswer(int index) { (void)index; }

    int select_ = 0;
    int current_ = -1;  // the choice that is in use now, which is marked

  private:
    Window window_;
};

class DialogForm final : public LibraryFormBase {
  public:
    using Answer = std::function<void(int answer)>;

    // For a type of Dialog the answer is one of its buttons, for any other type the number of the
    // caption. −1: the player went back.
    static void Start(int type, const std::string& title, const std::string& message,
                      std::vector<std::string> captions = {}, Answer answer = {});
    // For code that does not wait for a call: whether the question is closed, and what was answered
    // to the last one; −99: nothing yet.
    static bool IsEnd();
    static int GetResult() { return dialogResult_; }

  private:
    DialogForm(const std::string& title, const std::string& message)
        : LibraryFormBase(FORMID_DIALOG, {200, 131, 192, title, message}) {}
    void OnAnswer(int index) override;

    std::vector<int> answers_;  // of each button; without one it is the button's number
    Answer answer_;
    static inline int dialogResult_ = -99;
};

// Explains the cursor of a game controller, the first time that it is used.
class ControllerForm final : public LibraryFormBase {
  public:
    static void Start();

  private:
    ControllerForm();
    bool Update() override;
    static inline bool disp = false;  // it was shown
};

// The end of the game: this form never closes.
class GameoverForm final : public LibraryFormBase {
  public:
    GameoverForm();
};

class LanguageSelectForm final : public LibraryFormBase {
  public:
    LanguageSelectForm(const std::vector<std::string>& languages, int current,
                       std::function<void(int index)> choose = {});
    // For code that does not wait for a call: what was chosen; nothing before, or if he went back
    std::optional<int> GetResults() const { return result_; }

  private:
    void OnAnswer(int index) override;
    std::function<void(int index)> choose_;
    std::optional<int> result_;
};

}  // namespace morvo
