#include "game/debug/script_words.h"

#include <algorithm>
#include <optional>

#include "app/canvas.h"
#include "app/surface_manager_base.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/number_text.h"
#include "game/common/system_save.h"
#include "game/common/time_units.h"
#include "game/debug/debug_form.h"
#include "game/debug/demo_form.h"
#include "game/debug/rows.h"
#include "game/debug/screens_by_name.h"
#include "game/debug/towns.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/camera_scroll_system.h"
#include "graphics/graphics.h"
#include "graphics/renderer.h"
#include "host/host.h"

namespace game {
namespace {

// If several texts are equal, the one that was drawn last counts, because it is on top. If no text
// is equal, a longer one that contains the words is used.
const Graphics::DrawnText* FindDrawn(std::string_view wanted) {
    const Graphics::DrawnText* found = nullptr;
    for (const Graphics::DrawnText& drawn : Graphics::GetDrawnTexts()) {
        if (drawn.text.find(wanted) == drawn.text.npos) continue;
        if (drawn.text == wanted || !found || found->text != wanted) found = &drawn;
    }
    return found;
}

// A touch area over the whole screen is not a button. It means that a tap anywhere continues.
enum class Touchable { No, Anywhere, Button };
Touchable CanTouch(PointF place) {
    auto best = Touchable::No;
    for (const SurfaceBase* surface : Canvas::GetInstance().GetSurfaceManager()->GetSurfaceList()) {
        auto [x, y] = surface->ScreenTouchToLocal(place.x, place.y);
        for (const auto& region : surface->GetComponents()) {
            if (!region->Contains(x, y)) continue;
            bool all = region->width >= surface->GetGameWidth() &&
                       region->height >= surface->GetGameHeight();
            best = std::max(best, all ? Touchable::Anywhere : Touchable::Button);
        }
    }
    return best;
}

// The place to touch for a text. A button is touched when it stands still, or when it has been
// moving for more than a second. A text that is no button is only touched after the same time,
// because it may become a button.
class TextPlace {
  public:
    std::optional<PointF> operator()(std::string_view text) {
        constexpr int kSecond = Lib::SecToFrame(1);
        const Graphics::DrawnText* drawn = FindDrawn(text);
        if (!drawn) return std::nullopt;
        const RectangleF& area = drawn->area;
        PointF place{(area.left + area.right) / 2, (area.top + area.bottom) / 2};
        bool still = std::exchange(last_, place) == place;
        Touchable touchable = CanTouch(place);
        bool button = touchable == Touchable::Button;
        frames_ = button || (still && touchable != Touchable::No) ? frames_ + 1 : 0;
        if (!(button && still) && frames_ < kSecond) return std::nullopt;
        frames_ = 0;
        last_ = {};
        return place;
    }

  private:
    PointF last_;
    int frames_ = 0;  // frames in which it could be touched
};

std::string Is(const std::string& wanted, const std::string& found) {
    return found == wanted ? "" : "it is " + found;
}

std::string Shows(const std::string& text) {
    if (FindDrawn(text)) return "";
    std::string all;
    for (const auto& drawn : Graphics::GetDrawnTexts()) all += "\n    " + drawn.text;
    return "there stands:" + all;
}

std::string TopForm(const std::string& id) {
    FormBase* top = FormManager::GetInstance().GetTopForm();
    return Is(id, std::to_string(top ? top->GetId() : -1));
}

std::string TopScreen(const std::string& type) {
    auto* top = dynamic_cast<SubForm*>(FormManager::GetInstance().GetTopForm());
    return Is(type, std::to_string(top ? top->type_ : -1));
}

// Goes through the title, the choice of a ruler and the first talks as fast as possible. With a
// name it prepares the town of that name.
std::function<bool()> BeginTown(const std::string& name) {
    return [name = std::string(name), frame = 0, quiet = 0]() mutable {
        if (AppData::IsTopFormGame()) {
            if (CameraScrollSystem::IsScrollingCamera()) quiet = 0;
            if (++quiet <= 10) return false;  // a talk would have started by now
            if (name.empty()) return true;
            if (!BuildTown(Worlds::Instance().Main, name))
                throw MorvoException("there is no such town");
            name.clear();
        }
        quiet = 0;
        if (AppData::IsTopForm(AppData::FORMID_BOOT) && AppData::Get().sysSave_ &&
            AppData::SaveDataExists() && !AppData::Get().save_)
            throw MorvoException("there is a realm here already");
        if (++frame % 2) Canvas::GetInstance().KeyClick(KEY_SELECT);
        return false;
    };
}

std::string Clock() { return fmt::format("{}:{:02}", AppData::GetHour(), AppData::GetMinute()); }

// After midnight time moves in larger steps, so the script continues with the first update after
// the given time.
std::function<bool()> PassTime(const std::string& time) {
    constexpr int kDay = 24 * 60, kNear = 60;
    constexpr int kFast = KEY_0 << 4;  // key for fast time (GameForm::Update)
    auto now = [] { return AppData::GetHour() * 60 + AppData::GetMinute(); };
    int hour = 0, minute = 0;
    if (std::sscanf(time.c_str(), "%d:%d", &hour, &minute) != 2)
        throw MorvoException("a time looks like 9:30");
    return [=, last = now(), frame = 0]() mutable {
        // Time stands still during a talk, so it is skipped
        if (!AppData::IsTopFormGame() && ++frame % 2) Canvas::GetInstance().KeyClick(KEY_SELECT);
        int left = (hour * 60 + minute - last + kDay) % kDay;
        int passed = (now() - std::exchange(last, now()) + kDay) % kDay;
        bool isFar = left - passed > kNear && AppData::IsTopFormGame();
        isFar ? Canvas::GetInstance().KeyDown(kFast) : Canvas::GetInstance().KeyUp(kFast);
        return left <= passed;
    };
}

// Continues all talks until the text appears. So a script does not have to list them.
std::function<bool()> Reach(const std::string& text) {
    constexpr int kReading = 20;
    return [=, frame = 0]() mutable {
        if (FindDrawn(text)) return true;
        auto* top = dynamic_cast<SubForm*>(FormManager::GetInstance().GetTopForm());
        if (top && top->type_ == TYPE_TALK && ++frame % kReading == 0)
            Canvas::GetInstance().KeyClick(KEY_SELECT);
        return false;
    };
}

std::function<bool()> OpenScreen(const std::string& name) {
    SubFormRef screen = CreateByName(name);
    if (!screen) throw MorvoException("there is no screen with this name");
    FormManager::GetInstance().Push(screen);
    return [screen] { return screen->GetProcessMode() != FormManager::MODE_INIT; };
}

// Runs an event of the tables by its number, without checking its conditions
std::function<bool()> RunEvent(const std::string& id) {
    return [event = ParseInt(id)] {
        if (!AppData::IsTopFormGame()) return false;
        AppData::ExecEvent(event);
        return true;
    };
}

// Runs a tool of the developer menu
std::function<bool()> RunTool(const std::string& name) {
    std::span<const Row> rows = Rows();
    auto row = std::ranges::find_if(
        rows, [&](const Row& r) { return r.label == name || AppData::LT(r.label) == name; });
    if (row == rows.end()) throw MorvoException("there is no tool with this name");
    auto menu = std::make_shared<DebugForm>();
    FormManager::GetInstance().Push(menu);
    return [menu, row = int(row - rows.begin()), hasRun = false]() mutable {
        if (menu->GetProcessMode() == FormManager::MODE_INIT) return false;
        if (!std::exchange(hasRun, true)) {
            menu->select_ = row;
            Canvas::GetInstance().KeyClick(KEY_SELECT);
            return false;
        }
        // The tool may have opened a dialog.
        AppData::RemoveSubForm(TYPE_DIALOG);
        if (menu->IsAlive()) menu->Pop();
        return true;
    };
}

}  // namespace

void TeachScriptWords() {
    Host& host = Host::Get();
    if (!host.PlaysScript()) return;
    Graphics::KeepDrawnTexts(true);
    host.AddCommand("town", BeginTown);
    host.AddCommand("open", OpenScreen);
    host.AddCommand("until", PassTime);
    host.AddCommand("reach", Reach);
    host.AddCommand("tool", RunTool);
    host.AddCommand("event", RunEvent);
    host.AddExpectation("shows", Shows, Host::SOON);
    host.AddExpectation("form", TopForm, Host::SOON);
    host.AddExpectation("screen", TopScreen, Host::SOON);
    host.AddExpectation("clock", [](const std::string& wanted) { return Is(wanted, Clock()); });
    host.AddExpectation("drawcalls", [](const std::string& most) {
        int calls = Renderer::Get().drawCalls;
        return calls > std::atoi(most.c_str()) ? fmt::format("there are {}", calls) : "";
    });
    host.SetTextFinder(TextPlace());
    if (Config::DEBUG_CMD) DemoForm::AddExpectation();
}

}  // namespace game
