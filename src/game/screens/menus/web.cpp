#include "app/canvas.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"

namespace game {
namespace {

// Opens a page outside the game.
class Web final : public SubForm {
  public:
    explicit Web(std::string_view url) : SubForm(TYPE_WEB), url_(url) {}

  private:
    void OnUpdate() override {
        canvas_->OpenBrowser(url_);
        Pop();
    }

    std::string url_;
};

}  // namespace

SubFormRef CreateWeb(std::string_view url) { return std::make_shared<Web>(url); }

}  // namespace game
