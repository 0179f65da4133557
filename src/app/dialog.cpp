/*
 * Shows a message through the host on the UI thread, whichever thread asks, and returns the button
 * that was chosen.
 */
#include "app/dialog.h"

#include "app/application.h"
#include "app/canvas.h"
#include "base/string_util.h"
#include "host/host.h"
#include "language/language.h"

namespace morvo {

Dialog::Dialog(int type, const std::string& title)
    : type_(type), title_(Language::TranslateText(title)) {}

void Dialog::SetText(const std::string& message) {
    List<std::string> parts = StringUtil::Split(message, "\t");
    // Translated before the line breaks are put in, so the translation is looked up with "<br>"
    // still in the text.
    message_ =
        parts.empty() ? "" : StringUtil::Replace(Language::TranslateText(parts[0]), "<br>", "\n");
    url_ = parts.size() > 1 ? parts[1] : "";
}

int Dialog::Show() {
    int answer = 0;
    auto ask = [&] {
        answer = Host::Get().Dialog(type_, title_, message_, captions_);
        if (!url_.empty() && (answer == BUTTON_OK || answer == BUTTON_YES))
            Canvas::OpenBrowser(url_);
        Canvas::GetInstance().ClearKeyBuffer();
    };
    // The call waits for its end, so `ask` can use the local answer by reference.
    IApplication::RunOnUiThread(ask, true);  // worker threads can ask, too
    return answer;
}

}  // namespace morvo
