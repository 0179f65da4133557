#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/dialog.h"
#include "app/form_base.h"
#include "base/rect.h"

namespace morvo {

// Screens that need nothing of the game: a small window in the middle of the darkened screen, with
// a text or some choices. Only one can be open at a time. It is above all other forms.
class LibraryFormBase : public FormBase {
  public:
    enum { FORMID_CONTROLLER = 200, FORMID_LANGUAGESELECT, FORMID_GAMEOVER, FORMID_DIALOG };

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;

  protected:
    struct Window {
        int width, height;
        int dark;  // darkness of the screen behind it, up to 255
        std::string title, text = {};
    };
    LibraryFormBase(int id, Window window) : FormBase(id), window_(std::move(window)) {}

    struct Choice;
    void AddChoice(const std::string& text, Point at, int width, Rect touch);
    // The index of the choice. −1: the player went back.
    virtual void OnAnswer(int index) { (void)index; }

    int select_ = 0;
    int current_ = -1;  // index of the current value, which is marked

  private:
    Window window_;
};

class DialogForm final : public LibraryFormBase {
  public:
    using Answer = std::function<void(int answer)>;

    // If `type` is a type of Dialog, the answer is one of its buttons. Otherwise it is the index of
    // the caption. −1: the player went back.
    static void Start(int type, const std::string& title, const std::string& message,
                      std::vector<std::string> captions = {}, Answer answer = {});
    // For code without a callback: whether the question is closed, and the last answer. −99: none
    // yet.
    static bool IsEnd();
    static int GetResult() { return dialogResult_; }

  private:
    DialogForm(const std::string& title, const std::string& message)
        : LibraryFormBase(FORMID_DIALOG, {200, 131, 192, title, message}) {}
    void OnAnswer(int index) override;

    std::vector<int> answers_;  // for each button; if empty, the index is the answer
    Answer answer_;
    static inline int dialogResult_ = -99;
};

// Explains the cursor of a game controller when it is used for the first time.
class ControllerForm final : public LibraryFormBase {
  public:
    static void Start();

  private:
    ControllerForm();
    bool Update() override;
    static inline bool disp = false;  // it was already shown
};

// The end of the game. This form never closes.
class GameoverForm final : public LibraryFormBase {
  public:
    GameoverForm();
};

class LanguageSelectForm final : public LibraryFormBase {
  public:
    LanguageSelectForm(const std::vector<std::string>& languages, int current,
                       std::function<void(int index)> choose = {});
    // For code without a callback: the choice. Empty before it, or if the player went back
    std::optional<int> GetResults() const { return result_; }

  private:
    void OnAnswer(int index) override;
    std::function<void(int index)> choose_;
    std::optional<int> result_;
};

}  // namespace morvo
