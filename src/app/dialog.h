#pragma once

#include <string>
#include <vector>

namespace morvo {

// A message of the host, which works without pictures of the game. Waits for the answer.
class Dialog {
  public:
    enum { DIALOG_INFO, DIALOG_WARNING, DIALOG_ERROR, DIALOG_YESNO, DIALOG_YESNOCANCEL };
    enum { BUTTON_OK = 1, BUTTON_CANCEL = 2, BUTTON_YES = 4, BUTTON_NO = 8 };

    Dialog(int type, const std::string& title);
    // The text can contain an address after a tab. It is opened if the answer is OK or yes.
    void SetText(const std::string& message);
    void SetButtons(std::vector<std::string> captions) { captions_ = std::move(captions); }
    int Show();

  private:
    int type_;
    std::string title_, message_, url_;
    std::vector<std::string> captions_;
};

}  // namespace morvo
