/*
 * Adapts ConnectForm, the form stack and the error text to simpler calls.
 */
#include "game/common/form_help.h"

#include "game/common/connect_form.h"
#include "game/common/form_manager.h"
#include "game/program/game_save.h"
#include "language/language.h"

namespace game {

Ref<ConnectForm> MakeConnectForm(std::function<void()> func, int hintFlag, int label,
                                 std::function<void(int result)> onPop) {
    // The comma expression returns true after `func`, because the job needs a result. If `func`
    // throws, `done` is empty and `onPop` gets −1.
    return ConnectForm::Make<bool>([func = std::move(func)] { return func(), true; },
                                   [onPop = std::move(onPop)](std::optional<bool> done) {
                                       if (onPop) onPop(done ? 0 : -1);
                                   },
                                   label, hintFlag);
}

void DrawBackForm(Graphics& g) {
    const FormManager& forms = FormManager::GetInstance();
    // The last index is count - 1, so with 3 forms this draws index 1. A single form would give
    // −1, hence the test.
    if (int count = forms.GetFormsNum(); count > 1) forms.GetForm(count - 2)->Draw(g);
}

std::string AppData::GetHttpErrorText() {
    std::string text = Http::GetErrorText();
    return text.empty() ? Language::LT("通信を許可し電波状況<br>を確認して下さい") : text;
}

bool AppData::IsPriorityPerformance() { return !IsPriorityDrawing(); }

}  // namespace game
