/*
 * Sends the player to a web page and closes itself in the same update. One class serves the plain
 * page, the review and the chat; they differ in their traits and address, and the review also runs
 * an event first.
 */
#include "app/canvas.h"
#include "base/config.h"
#include "game/data/event_data.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "language/language.h"

namespace game {
namespace {

// Opens a page outside the game.
class Web final : public SubForm {
  public:
    Web(const ScreenTraits& traits, std::string_view url) : SubForm(traits), url_(url) {}

  private:
    void OnInit() override {
        if (type_ == TYPE_REVIEW) AppData::ExecEvent(EVENT_REVIEW);
    }
    void OnUpdate() override {
        canvas_->OpenBrowser(url_);
        Pop();
    }

    // A copy, because the view given to the constructor may end before OnUpdate uses the address.
    std::string url_;
};

ScreenTraits Page(int type) {
    return {
        .type = type, .right = AppData::SOFT_NONE, .offsetY = 13, .window = AppData::WINDOW_NONE};
}

}  // namespace

SubFormRef CreateWeb(std::string_view url) { return std::make_shared<Web>(Page(TYPE_WEB), url); }
SubFormRef CreateReview() { return std::make_shared<Web>(Page(TYPE_REVIEW), Config::URL_SITE); }

SubFormRef CreateChat() {
    // The address depends on the language. If it is empty, the result is null instead of a screen,
    // so callers must be ready for that.
    const std::string& url = Language::Japanese() ? Config::URL_CHAT : Config::URL_SITE;
    ScreenTraits traits = {.type = TYPE_CHAT, .window = AppData::WINDOW_NONE};
    return url.empty() ? nullptr : std::make_shared<Web>(traits, url);
}

}  // namespace game
