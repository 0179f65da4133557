#pragma once
#include <string>

#include "base/list.h"
#include "game/screens/sub_form.h"

namespace game {
struct DialogOptions;

// A question or a notice: title, message and up to three buttons. `result_` is the button, −1 after
// "back".
class Dialog : public SubForm {
  public:
    Dialog(std::string_view text, std::string_view buttons, DialogResultMethod method,
           const DialogOptions& options);

  protected:
    void OnInit() override;
    void OnSelect() override { Answer(select_); }
    void OnBack() override { Answer(-1); }
    void OnLabel() override;
    void OnButton(int button) override { Answer(button); }
    void OnTurn(int step) override;
    void OnDraw(morvo::Graphics& g) override;
    virtual void DrawMessage(morvo::Graphics& g);

    void Answer(int button);

    std::string title_, text_;
    morvo::List<std::string> buttons_;

  private:
    bool TouchAnywhere() const;

    DialogResultMethod method_;
    int select_;           // the button that the arrow keys have selected
    bool byKeys_ = false;  // the arrow keys were used, so that button is marked
    int softLabelLeft_;
    std::function<void()> onSoftLabelLeft_;
    int toRead_;
};

// Also asks for a number. The first button confirms.
class CountDialog final : public Dialog {
  public:
    CountDialog(std::string_view text, std::string_view buttons, int maxCount, int unitPrice);
    int Count() const { return count_; }

  private:
    enum Button { FEWER = 10, MORE };

    void OnButton(int button) override;
    void OnUpdate() override;
    void DrawMessage(morvo::Graphics& g) override;
    void Change(int step);

    int count_ = 1, maxCount_, unitPrice_;
};

// Tells the player that coins were received. Two people beside the text jump for joy.
SubFormRef MakeGetCoinDialog(int coins = 5);
// Draws two people who wait on both sides of a message box, for dialogs about building together.
void DialogBuildInvestRender(morvo::Graphics& g, int x, int y, int frame);

// The white panel with a message in dialogs and in the save screen.
void DrawMessageBox(morvo::Graphics& g, std::string_view text);

}  // namespace game
