/*
 * Runs the scripts of events: lists of lines that start with a code, followed by its arguments.
 * ExecEvent finds an event, counts it and passes its script to ExecuteScript, which looks up the
 * code of a line in kActions. A delay or camera scroll line ends the run and puts the rest into
 * delayEvents_ for later. Lines of a random selection are first collected in pickup and run when
 * the selection ends. Variable and String lines fill the two tag tables, from which Replace puts
 * values into texts.
 */
#include "game/progress/event_scripts.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>

#include "base/coordinate.h"
#include "base/log.h"
#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/delay_event.h"
#include "game/data/event_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/data/string_data.h"
#include "game/economy/grant.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/area_system.h"
#include "game/program/game_form.h"
#include "game/progress/delayed_events.h"
#include "game/progress/terms.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"
#include "language/language.h"

namespace game::AppData {

// Values for the tags <v0> to <v9>. They outlast the script that set them, so a text shows the
// last value written until another line replaces it.
std::array<int, 10> VariableTagReplacementTable;
std::array<std::string, 10> StringTagReplacementTable;

namespace {

// Owns copies of the line and the argument, because a collected line runs after the call that
// delivered it has returned. Call below can borrow them, as it lives only while its action runs.
struct EventScript {
    Ints line;
    std::string arg;
    int charaIndex;
};
// The lines between RandomPickupBegin and RandomPickupEnd. Some of them will run.
struct {
    bool on = false;
    int num = 0;
    std::vector<EventScript> lines;
} pickup;

// The middle of the view, before a scene moved it
std::optional<Location> cameFrom;

struct Call {
    const Ints& line;
    std::string_view arg;
    int charaIndex;

    // A missing argument reads as 0, so actions can use a short line without checking its length:
    // for [code, 5], index 2 gives 0.
    int operator[](size_t index) const { return index < line.size() ? line[index] : 0; }
};

// Shows the screen and hands it back, so that an action can return what it opened in one
// expression.
FormRef Open(SubFormRef screen) {
    Push(screen);
    return screen;
}

// Tells a talk again after the next start, with the present texts for its tags.
DelayEvent SavedTalk(const Ints& talk) {
    // Marked as told, so IsInScene does not count this entry as a running scene.
    DelayEvent event{.isTold_ = true};
    // Variables that are 0 are left out. The others become script lines that set them again.
    for (int i = 0; i < int(VariableTagReplacementTable.size()); i++)
        if (int value = VariableTagReplacementTable[i])
            event.script_.push_back({Script::Variable, i, value});
    // A text is stored as the ID of the string data with the same words; one that matches no entry
    // is not stored.
    for (int i = 0; i < int(StringTagReplacementTable.size()); i++)
        for (const StringData& string : Data::stringData)
            if (StringTagReplacementTable[i] == string.text)
                event.script_.push_back({Script::String, i, string.id});
    // The talk goes last, because the lines before it must have filled the tags when it runs.
    event.script_.push_back(talk);
    return event;
}

FormRef RunPickedUp() {
    // Switched off before the lines run; otherwise ExecuteScript would collect them again instead
    // of running them.
    pickup.on = false;
    auto lines = std::exchange(pickup.lines, {});
    Random::Shuffle(lines);
    // After the shuffle the first lines are a random choice: with num 2 and five lines, three are
    // dropped. A num above the number of lines runs them all in random order, and a negative one
    // runs none.
    if (int(lines.size()) > pickup.num) lines.resize(std::max(pickup.num, 0));
    FormRef last;
    for (const EventScript& script : lines)
        last = ExecuteScript(script.line, script.arg, script.charaIndex);
    return last;
}

// The player gets the thing when the screen closes. A line is [code, id, amount, message].
template <GetEventType kind>
FormRef Give(const Call& c) {
    return Open(CreateGetEvent({.kind = kind, .id = c[1], .num = c[2], .message = c[3]}));
}

// Moves the camera to the n-th candidate that fits, or to the first one if there are fewer.
template <class Fits>
void FlyTo(Subset& candidates, int n, Fits fits) {
    Entities found;
    for (Entity& e : candidates)
        if (fits(e) && e.hasCell()) found.push_back(&e);
    if (found.empty()) return;
    // A negative n turns into a huge size_t and so also falls back to the first candidate.
    const Entity& goal = *found[size_t(n) < found.size() ? n : 0];
    const CellComponent& cell = goal.cell();
    World& world = goal.world();
    auto& towns = world.system<TownSystem>();
    towns.SetCurrentTown(towns.SearchTown(cell.xi, cell.yi));  // its materials are shown
    // The present middle is noted as a map cell before the scroll starts, because ScrollTo uses it
    // for the way back. A further flight overwrites it.
    if (const auto& town = Get().frmGame_) {
        const MapComponent& map = world.map();
        Pos middle = town->GetMiddle();
        cameFrom = Coordinate::IsometricToCellLocation(float(middle.x), float(middle.y), map.stepX,
                                                       map.stepZ);
    }
    world.system<CameraScrollSystem>().StartScrollCamera(cell.xi, cell.yi);
}

// Numbers below 0 lead back to where the player was before the scene.
void ScrollTo(Location cell) {
    if (CameraScrollSystem::IsScrollingCamera()) return;
    // Going back empties cameFrom, so a second line with a negative x does nothing until FlyTo has
    // noted a new place. Only x is tested.
    std::optional<Location> to = cell.x < 0 ? std::exchange(cameFrom, {}) : cell;
    if (to) Worlds::Instance().Main.system<CameraScrollSystem>().StartScrollCamera(to->x, to->y);
}

// The flag is a template argument because kActions holds plain function pointers, which cannot
// carry a captured value.
template <int flag>
FormRef Start(const Call&) {
    SetStartFlag(flag, true);
    return nullptr;
}
// Returns null although a screen is shown. If this is the last line of an event, the ExecEvent
// that goes through the event data therefore continues with the next event.
template <int flag, int production>
FormRef Present(const Call&) {
    Open(CreateOpenProduction(production, -1));
    SetStartFlag(flag, true);
    return nullptr;
}

// Codes without a row do nothing.
constexpr auto kActions = [] {
    // The braces set all entries to null, and ExecuteScript checks for null before it calls. The
    // lambdas must capture nothing, or they would not convert to function pointers.
    std::array<FormRef (*)(const Call&), Script::Count> a{};
    a[Script::Coin] = [](const Call& c) {
        return Open(CreateGetEvent({.kind = GetEventType::Coin, .num = c[1], .message = 2}));
    };
    a[Script::Point] = [](const Call& c) {
        return Open(
            CreateGetEvent({.kind = GetEventType::Point, .id = c[1], .num = c[2], .message = 3}));
    };
    a[Script::Item] = Give<GetEventType::Item>;
    a[Script::Building] = Give<GetEventType::Chip>;
    a[Script::Equip] = Give<GetEventType::Equip>;
    a[Script::Skill] = Give<GetEventType::Skill>;
    a[Script::Valuable] = Give<GetEventType::valuable>;
    // The same line has two effects: a job not yet found opens the screen for its discovery, and a
    // known one gets a better chance of recruitment by the third number.
    a[Script::Job] = [](const Call& c) -> FormRef {
        JobData* job = Data::jobData.Find(c[1]);
        if (!job) return nullptr;
        if (!job->isFound()) return Open(CreateNewJobFind(c[1], c[2]));
        job->AddRecruitChance(c[2]);
        return nullptr;
    };
    a[Script::Stamina] = [](const Call& c) -> FormRef {
        // The argument is a percentage of the maximum: 30 with a maximum of 150 gives 45. The
        // product is taken in 64 bits so that it cannot overflow, and the division drops
        // fractions, so 1 percent of 50 adds nothing.
        int gain = int(int64_t(c[1]) * GetMaxStamina() / 100);
        if (gain > 0 && AddStamina(gain) >= gain) StaminaSystem::TellFull();
        return nullptr;
    };
    a[Script::FindResearch] = [](const Call& c) -> FormRef {
        auto& researches = Worlds::Instance().Main.system<ResearchSystem>();
        const Research* research = researches.SearchResearch(c[1]);
        // A research that was found before is left alone, so the line can run repeatedly.
        if (research && research->data()->isUnfound()) researches.FindResearch(*research);
        return nullptr;
    };
    // A line is [code, facility ID, n], with n counted from 0 among the facilities of that ID that
    // have a cell.
    a[Script::CameraMoveFacility] = [](const Call& c) -> FormRef {
        FlyTo(Worlds::Instance().Main.GetSubSet(ComponentType::Facility), c[2],
              [&](const Entity& e) { return e.facility().dataId == c[1]; });
        return nullptr;
    };
    a[Script::CameraMoveResident] = [](const Call& c) -> FormRef {
        FlyTo(Worlds::Instance().Main.GetSubSet(
                  Filter::And(ComponentType::Resident, ComponentType::Human)),
              c[2], [&](const Entity& e) { return e.human().jobId == c[1]; });
        return nullptr;
    };
    a[Script::Talk] = [](const Call& c) {
        const auto& town = Get().frmGame_;
        // Decided before the talk is opened, since that puts another screen on top of the game. A
        // talk with an argument is not kept, because SavedTalk stores just the line and the tags.
        if (town && town->GetState() == GameForm::STATE_MAIN && IsTopFormGame() && c.arg.empty())
            Get().delayEvents_.push_back(SavedTalk(c.line));
        return Open(c.charaIndex == -1 ? MakeTalkForm(c[1], c.arg)
                                       : MakeTalkForm(c[1], c.charaIndex, c.arg));
    };
    a[Script::Event] = [](const Call& c) -> FormRef {
        ExecEvent(c[1]);
        return nullptr;
    };
    a[Script::EventMsg] = [](const Call& c) { return Open(MakeEvent(c[1], c.arg)); };
    a[Script::EnableDangeon] = Start<DungeonGeneration>;
    a[Script::EnableRankExpGet] = Start<RankPointGet>;
    a[Script::EnableVisitor] = Start<VisitorGeneration>;
    a[Script::EnableResident] = Start<ResidentAdd>;
    a[Script::EnableBuildSkip] = Start<BuildSkip>;
    a[Script::EnableHighSpeed] = Present<HighSpeed, 3>;
    a[Script::EnableGacha] = Present<GachaStart, 2>;
    a[Script::MenuOpen] = [](const Call& c) -> FormRef {
        Open(CreateOpenProduction(1, c[1]));
        return nullptr;
    };
    a[Script::EnableOstrel] = [](const Call&) -> FormRef {
        Open(CreateStartOstrel());
        SetStartFlag(OstrelStart, true);
        return nullptr;
    };
    a[Script::Variable] = [](const Call& c) -> FormRef {
        // The cast makes a negative index huge, so one comparison rejects both ends of the range.
        if (size_t(c[1]) < VariableTagReplacementTable.size())
            VariableTagReplacementTable[c[1]] = c[2];
        else
            Log::Println(fmt::format("変数スクリプトの変数置換タグ <v{}> は、未対応です。", c[1]));
        return nullptr;
    };
    a[Script::String] = [](const Call& c) -> FormRef {
        auto* string = Data::stringData.Find(c[2]);
        // The string ID is checked before the tag number, so a line with both wrong reports the
        // string. In either case the table stays as it was.
        if (!string)
            Log::Println(
                fmt::format("文字列スクリプトの文字列 ID {} は、文字列データの範囲外です。", c[2]));
        else if (size_t(c[1]) >= StringTagReplacementTable.size())
            Log::Println(
                fmt::format("文字列スクリプトの文字列置換タグ <s{}> は、未対応です。", c[1]));
        else
            StringTagReplacementTable[c[1]] = string->text;
        return nullptr;
    };
    a[Script::RandomPickupBegin] = [](const Call& c) -> FormRef {
        // Replaces the whole record, so lines left from an earlier selection cannot slip into this
        // one.
        pickup = {.on = true, .num = c[1]};
        return nullptr;
    };
    a[Script::RandomPickupEnd] = [](const Call&) { return RunPickedUp(); };
    a[Script::OpenFlag] = [](const Call& c) -> FormRef {
        // The argument is a bit number, not a mask: 3 sets the value 8. Masking with 31 keeps the
        // shift within the 32 bits, so 35 means bit 3 as well.
        SetSaveFlag(1 << (c[1] & 31), true);
        return nullptr;
    };
    a[Script::AreaGroupOpen] = [](const Call& c) -> FormRef {
        Worlds::Instance().Main.system<AreaSystem>().ToPlayable(c[1]);
        return nullptr;
    };
    a[Script::House] = [](const Call& c) -> FormRef {
        if (auto* house = Data::houseData.Find(c[1])) house->Find(true);
        return nullptr;
    };
    return a;
}();

// Leaves the other bits alone: clearing flag 4 in 5 gives 1. A flag may combine several bits,
// which are then set or cleared together.
void SetBits(int32_t& bits, int flag, bool value) { bits = value ? bits | flag : bits & ~flag; }

}  // namespace

// Both variables are globals that outlast a script. Without this reset, a half-collected selection
// or an old camera place would carry over into whatever runs next.
void ForgetPickedLines() {
    pickup = {};
    cameFrom.reset();
}

// With several bits in flag, one that is set is enough for true.
bool CheckStartFlag(int flag) { return (Saved(SAVEI_START_FLAG) & flag) != 0; }
void SetStartFlag(int flag, bool value) { SetBits(Saved(SAVEI_START_FLAG), flag, value); }
bool CheckSaveFlag(int flag) { return (Saved(SAVEI_FLAG) & flag) != 0; }
void SetSaveFlag(int flag, bool value) { SetBits(Saved(SAVEI_FLAG), flag, value); }

FormRef ExecEvent(int id, const Ints* argi, std::string_view arg, int charaIndex) {
    auto* event = Data::eventData.Find(id);
    if (!event) {
        bool isInside = id >= 0 && id < Data::eventData.size();
        Log::Println(isInside ? fmt::format("ID[{}] のイベントは、null です。", id)
                              : fmt::format("ID[{}] のイベントのサイズが 0 です。", id));
        return nullptr;
    }
    if (event->onceLimit && event->isExecuted()) return nullptr;
    // Counted before the script runs, so whatever the script starts already finds this event
    // counted.
    event->AddExeCount(1);
    return ExecuteScript(event->execScript, argi, 0, arg, charaIndex);
}

// Runs events in the order of the data until one returns a screen. Events that return none have
// run as well, so one call can execute several of them.
FormRef ExecEvent() {
    for (const EventData& event : Data::eventData)
        if (CheckTerm(event.id))
            if (FormRef opened = ExecEvent(event.id)) return opened;
    return nullptr;
}

void ExecDelayEvent(int id) {
    auto* event = Data::eventData.Find(id);
    if (!event || (event->onceLimit && event->isExecuted())) return;
    // Counted when it is queued, not when it starts.
    event->AddExeCount(1);
    if (event->execScript.empty())
        Log::Println(fmt::format("ID[{}] の実行イベントは存在しません。", id));
    Get().delayEvents_.push_back({.script_ = event->execScript});
}
void ExecDelayEvent(const Ints2& script) {
    if (script.empty()) return Log::Println("実行イベントは存在しません。");
    Get().delayEvents_.push_back({.script_ = script});
}

bool IsLongDelay(const Ints2& script, int line) {
    constexpr int kLong = 200;  // updates
    return line >= 0 && line < int(script.size()) && script[line].size() > 1 &&
           script[line][0] == Script::Delay && (line == 0 || script[line][1] >= kLong);
}

bool IsInScene() {
    return std::ranges::any_of(Get().delayEvents_, [](const DelayEvent& rest) {
        // line_ is the line to continue with, so the delay that the script waits for is one before
        // it. For line_ 0 this asks about −1, which is not a long delay, so the entry counts as a
        // scene.
        return !rest.isTold_ && !IsLongDelay(rest.script_, rest.line_ - 1);
    });
}

bool IsFirstExecEvent(int id) {
    auto* event = Data::eventData.Find(id);
    return event && !event->isExecuted();
}

FormRef ExecuteScript(const Ints2& script, const Ints* argi, int line, std::string_view arg,
                      int charaIndex) {
    FormRef opened;
    for (size_t i = std::max(line, 0); i < script.size(); i++) {
        Ints current = script[i];
        if (current.empty()) continue;
        // argi replaces the whole line, not single arguments, wherever the script has a line with
        // the same code.
        if (argi && !argi->empty() && argi->front() == current.front()) current = *argi;
        int code = current.front();
        if (code == Script::Delay || code == Script::CameraScroll) {
            // Continues after this line: a delay of 60 at index 2 is stored with line_ 3 and wait_
            // 60. The script is copied, so the entry does not depend on the caller's data.
            DelayEvent rest{.script_ = script, .line_ = int(i) + 1};
            if (code == Script::Delay)
                rest.wait_ = current.size() > 1 ? current[1] : 0;
            else if (current.size() > 2)
                ScrollTo({current[1], current[2]});
            if (argi) rest.argi_ = *argi;
            Get().delayEvents_.push_back(std::move(rest));
            break;
        }
        // Overwritten by each line, so the caller gets the result of the last one: a talk followed
        // by a Variable line returns null.
        opened = ExecuteScript(current, arg, charaIndex);
    }
    // If the end line is missing, the selection ends here. Otherwise it would also take all lines
    // that run later.
    if (pickup.on) opened = RunPickedUp();
    return opened;
}

FormRef ExecuteScript(const Ints& line, std::string_view arg, int charaIndex) {
    if (line.empty()) return nullptr;
    int code = line.front();
    // While a selection is open, lines are stored instead of run. The end line must pass through,
    // as it is what runs them.
    if (pickup.on && code != Script::RandomPickupEnd) {
        pickup.lines.push_back({line, std::string(arg), charaIndex});
        return nullptr;
    }
    // The range is checked before the table is read. Unknown codes and codes without an action
    // both end in null.
    auto action = code >= 0 && code < Script::Count ? kActions[code] : nullptr;
    return action ? action({line, arg, charaIndex}) : nullptr;
}

std::string Replace(std::string_view text, std::string_view args) {
    std::string result = args.empty() ? std::string(text) : Language::LT(text, args);
    auto fill = [&](std::string_view tag, std::string_view value) {
        // Continues behind the inserted value, so a value that contains its own tag, such as a
        // player name of "<name>", cannot cause an endless loop.
        for (size_t at = 0; (at = result.find(tag, at)) != std::string::npos; at += value.size())
            result.replace(at, tag.size(), value);
    };
    // Without a loaded save the name is empty, and the tag simply disappears from the text.
    fill("<name>", Get().save_ ? Saved(SAVES_NAME) : std::string());
    fill("<point>", " ");
    for (size_t i = 0; i < VariableTagReplacementTable.size(); i++) {
        fill(fmt::format("<v{}>", i), std::to_string(VariableTagReplacementTable[i]));
        fill(fmt::format("<s{}>", i), StringTagReplacementTable[i]);
    }
    return result;
}

}  // namespace game::AppData
