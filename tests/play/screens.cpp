// Opens all screens of a grown realm one after the other and saves their pictures in the data
// folder. tools/screens shows them together. The program prints texts that are cut off or drawn
// over each other; some of these texts only move past each other.
//     screens NAME [options]    only screens with NAME in their names; "" for all
//     NIGHT=1 screens …         at night
//     SAVE=1 screens …          in the saved realm of the data folder
#include <cstdio>

#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/debug/screens_by_name.h"
#include "game/fixture/grown_realm.h"
#include "game/fixture/overlaps.h"
#include "game/program/game_form.h"
#include "game/program/main.h"
#include "game/screens/sub_form.h"
#include "graphics/graphics.h"
#include "host/options.h"
#include "host/panels.h"
#include "host/scripted/scripted_host.h"

using namespace morvo;

namespace {

class Photographer : public ScriptedHost {
  public:
    using ScriptedHost::ScriptedHost;
    void ClosePanel() {
        if (panel_) panel_->Press(CANCEL);
    }
};

void JudgeTexts(const std::string& screen) {
    for (const auto& [text, area, isCut] : Graphics::GetDrawnTexts())
        if (isCut) std::printf("%s: '%s' is cut off\n", screen.c_str(), text.c_str());
    for (const game::Overlap& overlap : game::FindOverlaps())
        std::printf("%s: %s\n", screen.c_str(), overlap.what.c_str());
}

// Waits until all animations have ended, and then until only the town is left.
std::function<bool()> Photograph(Photographer& host, const Options& options,
                                 const std::string& name) {
    constexpr int kSlidIn = 30;
    Config::DEBUG = Config::DEBUG_CMD = false;  // hides buttons that players do not see
    try {
        if (auto screen = game::CreateByName(name)) game::FormManager::GetInstance().Push(screen);
    } catch (const std::exception& why) {
        std::printf("%s: %s\n", name.c_str(), why.what());
        return [] { return true; };
    }
    return [&host, file = options.data / (name + ".png"), frame = 0]() mutable {
        if (++frame < kSlidIn) return false;
        if (frame == kSlidIn) {
            host.SavePicture(file);
            JudgeTexts(file.stem());
        }
        host.ClosePanel();
        if (game::AppData::IsTopFormGame()) {
            game::AppData::Get().frmGame_->ChangeState(game::GameForm::STATE_MAIN);
            return true;
        }
        game::AppData::PopAllSubForms();
        return false;
    };
}

}  // namespace

int main(int count, char** arguments) try {
    if (count < 2) return 2;
    std::string_view wanted = arguments[1];
    Options options = ParseOptions({arguments + 2, arguments + count});
    Config::DEBUG = Config::DEBUG_CMD = true;
    Script script =
        ParseScript("realm", std::getenv("SAVE") ? ContinueRealm(options.language) : kGrownRealm);
    if (std::getenv("NIGHT")) script.lines.push_back({.command = "tool", .text = "夜にする"});
    for (std::string_view name : game::ScreenNames())
        if (name.find(wanted) != name.npos)
            script.lines.push_back({.command = "photograph", .text = std::string(name)});
    Photographer host(options, std::move(script));
    host.AddCommand("photograph",
                    [&](const std::string& name) { return Photograph(host, options, name); });
    game::Main program;
    return host.Run(program);
} catch (const std::exception& error) {
    std::fprintf(stderr, "screens: %s\n", error.what());
    return 1;
}
