// Plays a realm from the first town hall on and prints a report. The simulated player is called the
// ruler.
//     ruler [--days N] [--temper careful|greedy|lazy] [--seed N] [--log] [options of the game]
//           [--save FOLDER]    saves at every lamp; the game can load this: --data FOLDER/"lamp 2"
//           [--load SAVE]      continues from such a save: --load FOLDER/"lamp 2"
//           [--reload]         loads the realm again after each pause of the ruler,
//                              and fails if any data has changed
//           [--expect NAME]    fails without this milestone; also fails after each logged error
//           [--until NAME]     the same, and ends when the milestone is reached
//           [--beyond N]       … but plays this number of days more
//           [--order]          fails if a person keeps an old task or thing (fixture/order.h)
//           [--company]        starts a service with other players, who are friends of the ruler
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <optional>
#include <set>
#include <string_view>

#include "base/log.h"
#include "blind_gpu.h"
#include "company.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/form_manager.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/fixture/derived.h"
#include "game/fixture/order.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/program/main.h"
#include "game/program/realm.h"
#include "game/program/save_recorder.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "graphics/graphics.h"
#include "host/options.h"
#include "host/scripted/scripted_host.h"
#include "host/sound_output.h"
#include "ruler.h"

using namespace morvo;

namespace {

struct Wish {
    int days = 3, beyond = 0;
    const game::Temper* temper = &game::kTempers[0];
    std::string save, load, expected;  // a missing milestone gives exit code 1
    bool log = false, untilExpected = false, reloads = false, order = false, company = false;
};

// Discards all sounds; without this they would fill the memory.
struct Silence final : SoundOutput {
    Clip Load(const std::string&) override { return 1; }
    void Free(Clip) override {}
    void Play(int, Clip, bool, float) override {}
    void Stop(int) override {}
    void SetVolume(int, float) override {}
    void SetLoop(int, bool) override {}
    bool IsPlaying(int) const override { return false; }
};

// A device without a screen. Its clock advances with each update, or by hours.
class Machine final : public ScriptedHost {
  public:
    Machine(const Options& options, const Wish& wish, game::Company* company)
        : ScriptedHost(options, Beginning(options, wish)), company_(company) {
        if (company) company->KeepTime(WallMs());
        if (!wish.load.empty()) std::filesystem::copy(wish.load, DataDir(), kAll);
        AddCommand("rule", [this, wish](const std::string&) {
            Rule(wish);
            return [] { return true; };
        });
    }
    int64_t WallMs() override { return ScriptedHost::WallMs() + passed_; }
    int64_t ElapsedMs() override { return ScriptedHost::ElapsedMs() + passed_; }
    Gpu* GetGpu() override { return &gpu_; }
    SoundOutput* GetSound() override { return &silence_; }
    int Run(Program& program) override {
        program_ = &program;
        return ScriptedHost::Run(program);
    }

  private:
    static constexpr auto kAll = std::filesystem::copy_options::recursive |
                                 std::filesystem::copy_options::overwrite_existing;
    static constexpr const char* kReport = "report.txt";

    static Script Beginning(const Options& options, const Wish& wish) {
        constexpr const char* kRegisters =
            "expect shows \"Before we begin\"\ntap \"Tap here\"\ntype Ada\nanswer ok\nwait 3\n"
            "tap \"I agree. Let me in!\"\nwait 3\n";
        bool goesOn =
            !wish.load.empty() || (!options.data.empty() && std::filesystem::exists(options.data));
        Script script = ParseScript("ruler", std::string(wish.company ? kRegisters : "") +
                                                 (goesOn ? "tap \"Start\"\nwait 100" : "town"));
        script.lines.push_back({.command = "rule"});
        script.lines.push_back({.command = "quit"});
        return script;
    }
    void Rule(const Wish& wish) {
        int64_t begin = passed_, away = 0;
        game::World& world = game::Worlds::Instance().Main;
        game::Ruler ruler(world, *wish.temper,
                          {.step =
                               [&] {
                                   passed_ += 50;
                                   program_->Update();
                                   program_->LateUpdate();
                                   game::FormManager& forms = game::FormManager::GetInstance();
                                   forms.DrawSkip();  // the picture is not needed
                                   forms.OnDraw();
                                   if (wish.order) LookForDisorder(world);
                               },
                           .pass = [&](int seconds) { passed_ += seconds * 1000; },
                           .leave =
                               [&] {
                                   away -= passed_;
                                   program_->Pause(true);
                               },
                           .comeBack =
                               [&] {
                                   program_->Pause(false);
                                   away += passed_;
                               },
                           .keep = [&](const std::string& name) { Keep(wish.save, name, ruler); },
                           .read = [&] { return Read(); },
                           .breathe =
                               [&] {
                                   if (wish.reloads && HasNewPartyInside(world)) Reload(world);
                               },
                           .now = [&] { return (passed_ - begin - away) / 1000; }});
        ruler.talks = wish.log;
        if (!wish.load.empty()) {
            std::ifstream file(std::filesystem::path(wish.load) / kReport);
            ruler.Recall({std::istreambuf_iterator<char>(file), {}});
            begin -= int64_t(ruler.report.hours() * 3'600'000);
        }
        world.DisableSystem<game::RenderSystem>();
        game::AppData::Get().debugAutoSaveOff = true;  // the ruler saves at each pause
        int last = wish.days;
        for (bool awaits = wish.untilExpected; game::Report::Day() <= last;) {
            ruler.Sit(40);
            ruler.Rest(11 * 60);
            if (company_) {
                company_->KeepTime(WallMs());
                company_->Visit(world);
            }
            if (wish.reloads) Reload(world);
            if (awaits && ruler.report.Has(wish.expected)) {
                awaits = false;
                last = std::min(last, game::Report::Day() + wish.beyond - 1);
            }
        }
        std::fputs(ruler.report.Text(ruler).c_str(), stdout);
        for (const std::string& error : Log::FirstErrors())
            std::printf("an error was caught: %s\n", error.c_str());
        if (!Log::FirstErrors().empty()) exitCode_ = 1;
        if (!wish.expected.empty() && !ruler.report.Has(wish.expected)) {
            std::printf("he never came to: %s\n", wish.expected.c_str());
            exitCode_ = 1;
        }
    }

    // Whether a party is in a cave for the first time since the last load.
    bool HasNewPartyInside(game::World& world) {
        std::set<int> inside;
        for (const auto& party : world.system<game::DungeonConquestSystem>().conquests())
            if (party->isInside()) inside.insert(party->id);
        return !std::ranges::includes(std::exchange(inside_, inside), inside);
    }
    void Reload(game::World& world) {
        auto left = game::Derived(world);
        // While a screen owes something, nothing is saved, and an older save would be loaded.
        if (!game::SaveRecorder::SaveGame()) return;
        game::EnterRealm([] { game::AppData::LoadGame(); });
        world.DisableSystem<game::RenderSystem>();
        for (const std::string& change : game::Changes(left, game::Derived(world))) {
            std::printf("day %d: %s\n", game::Report::Day(), change.c_str());
            exitCode_ = 1;
        }
    }

    Program* program_ = nullptr;
    // Copies the whole data folder, so that the game can start with --data FOLDER/NAME.
    void Keep(const std::string& folder, const std::string& name, game::Ruler& ruler) {
        if (folder.empty()) return;
        if (const game::Entity* town = ruler.town()) {  // shows this town after loading
            Pos hall = game::AppData::ToScreenPos(town->town().townhall, false);
            auto& view = *game::AppData::Get().frmGame_;
            view.SetCameraPosition(hall.x - view.GetGameWidth() / 2,
                                   hall.y - view.GetGameHeight() / 2);
        }
        game::SaveRecorder::SaveGame();
        std::filesystem::path copy = std::filesystem::path(folder) / name;
        std::filesystem::remove_all(copy);
        std::filesystem::create_directories(copy);
        std::filesystem::copy(DataDir(), copy, kAll);
        std::ofstream(copy / kReport) << ruler.report.Text(ruler);
    }
    void LookForDisorder(game::World& world) {
        if (std::exchange(hour_, game::AppData::GetHour()) == game::AppData::GetHour()) return;
        for (const std::string& wrong : order_.Broken(world)) {
            std::printf("day %d: %s\n", game::Report::Day(), wrong.c_str());
            exitCode_ = 1;
        }
    }
    // Drawing must not change the realm, so the result is the same with and without this call.
    std::string Read() {
        program_->Repaint();
        std::string all;
        for (const auto& drawn : Graphics::GetDrawnTexts())
            if (std::ranges::any_of(drawn.text, [](char c) { return std::isalpha(c); }))
                all += drawn.text + " | ";
        return all;
    }

    game::Company* company_;
    std::set<int> inside_;  // parties in caves, by number
    game::Order order_{3};
    int hour_ = -1;
    BlindGpu gpu_;
    Silence silence_;
    int64_t passed_ = 0;
};

}  // namespace

int main(int count, char** arguments) try {
    Wish wish;
    std::vector<std::string> rest;
    for (int i = 1; i < count; i++) {
        std::string_view word = arguments[i];
        auto next = [&]() -> std::string { return ++i < count ? arguments[i] : ""; };
        if (word == "--days")
            wish.days = std::atoi(next().c_str());
        else if (word == "--beyond")
            wish.beyond = std::atoi(next().c_str());
        else if (word == "--order")
            wish.order = true;
        else if (word == "--company")
            wish.company = true;
        else if (word == "--log")
            wish.log = true;
        else if (word == "--expect" || word == "--until")
            wish.expected = next(), wish.untilExpected = word == "--until";
        else if (word == "--reload")
            wish.reloads = true;
        else if (word == "--save")
            wish.save = next();
        else if (word == "--load")
            wish.load = next();
        else if (word == "--temper") {
            std::string name = next();
            for (const game::Temper& temper : game::kTempers)
                if (temper.name == name) wish.temper = &temper;
        } else
            rest.emplace_back(word);
    }
    Options options = ParseOptions(rest);
    if (const char* folder = std::getenv("CONTENT_DIR"); folder && options.content.empty())
        options.content = folder;
    Log::SetSink([](const std::string&) {});  // the errors are printed at the end
    std::optional<game::Company> company;
    if (wish.company) options.service = company.emplace().address();
    Machine host(options, wish, company ? &*company : nullptr);
    game::Main program;
    return host.Run(program);
} catch (const std::exception& error) {
    std::fprintf(stderr, "ruler: %s\n", error.what());
    return 1;
}
