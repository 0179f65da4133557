/*
 * Checks calls in both directions between the program and Lua, types that are registered for
 * scripts, and the limits on a script's running time and memory. Run loads text and throws
 * MorvoException if that fails; Call then reaches the functions the text has defined, and an error
 * inside one of them gives a value that counts as false. Several tests use a script again after an
 * error, because a failure must not spoil it for later calls.
 */
#include "script/lua_script.h"

#include <doctest/doctest.h>

#include "base/errors.h"
#include "expected_errors.h"
#include "script/script_manager.h"

using namespace morvo;
using Value = LuaScript::Value;

namespace {
// These two empty types carry no data. They only select the ScriptType specializations below.
struct Bay {};
struct BayByNight {};
}  // namespace

template <>
struct morvo::ScriptType<Bay> {
    static constexpr const char* name = "Bay";
    static LuaScript::Functions functions() {
        return {{"boats", [](auto) { return int64_t(3); }}};
    }
};
template <>
struct morvo::ScriptType<BayByNight> {
    // The name is the same as for Bay on purpose: as an extension, this type must add lamps to the
    // existing Bay and not replace it.
    static constexpr const char* name = "Bay";
    static LuaScript::Functions functions() {
        return {{"lamps", [](auto) { return int64_t(4); }}};
    }
};

TEST_CASE("a script can be called, and it can call functions of the program") {
    LuaScript script("Lua/test.lua");
    script.SetGlobalValue("town", std::string("Herring Bay"))
        .SetGlobalValue("double", [](std::span<const Value> args) -> Value {
            // The number stays an integer on its way through Lua, so 21 comes back as 42 and is
            // joined to the text as "42", not "42.0".
            return std::get<int64_t>(args[0]) * 2;
        });
    script.Run("function greet(n) return town .. ' ' .. double(n) end");
    const Value args[] = {int64_t(21)};
    CHECK(script.Call("greet", args) == Value("Herring Bay 42"));
    CHECK(script.Call("nobody") == Value());  // nil
    script.Run("function count(...) return select('#', ...) end");
    // Lua promises a C caller only 20 free stack slots, so a call with 1000 arguments works only
    // if the stack is enlarged first. The arguments are all nil, and select('#') counts those too.
    CHECK(script.Call("count", std::vector<Value>(1000)) == Value(int64_t(1000)));
    script.Run("function fail() error('why not') end");
    // This must exist before the failing call, since it counts the errors reported from here on.
    ExpectedErrors errors;
    CHECK_FALSE(script.Call("fail"));
    CHECK(errors.Count() == 1);
    CHECK(script.Call("greet", args) == Value("Herring Bay 42"));
}

TEST_CASE("the program continues if a script forbids unknown globals or fills its memory") {
    LuaScript strict("Lua/test.lua");
    // From here on, reading an unknown global or creating a new one raises a Lua error. Looking up
    // onReload must still give nil, and SetGlobalValue must still get through.
    strict.Run(
        "setmetatable(_G, {__index = function(_, name) error('no ' .. name) end, "
        "__newindex = function(_, name) error('no ' .. name) end})");
    CHECK(strict.Call("onReload") == Value());
    strict.SetGlobalValue("town", std::string("Herring Bay"));

    LuaScript full("Lua/test.lua");
    // The pcall catches the memory error, so the script lives on with its memory nearly full and
    // the table kept still holding it.
    full.Run(
        "kept = {} pcall(function() while true do kept[#kept + 1] = ('x'):rep(999) .. #kept end "
        "end)"
        "function size() return #kept end");
    // The argument alone is as large as all the memory a script may have, so passing it must fail
    // with an exception. The call without arguments afterwards still works.
    const Value args[] = {std::string(LuaScript::kMostMemory, 'x')};
    CHECK_THROWS_AS(full.Call("size", args), MorvoException);
    CHECK(full.Call("size") > Value(int64_t(1000)));
}

TEST_CASE("registered types can be used by all scripts, also by older ones") {
    ScriptManager& scripts = ScriptManager::Instance();
    LuaScript& before = scripts.CreateScript("before.lua");
    // One script exists before this line and one is created after it; both must see 3 boats and 4
    // lamps. Registering Bay a second time must not remove the lamps.
    scripts.RegisterType<Bay>().RegisterExtensionType<BayByNight>().RegisterType<Bay>();
    for (LuaScript* script : {&before, &scripts.CreateScript("after.lua")}) {
        script->Run("function count() return Bay.boats() + Bay.lamps() end");
        CHECK(script->Call("count") == Value(int64_t(7)));
    }
    // A known name gives back the same object, so references handed out earlier stay in use.
    CHECK(&scripts.CreateScript("before.lua") == &before);
}

TEST_CASE("a harmful script ends with an error, and the next script works") {
    constexpr const char* kLoop = "while true do end";
    // Each script is paired with a part of the message it must cause; an empty part accepts any
    // message. Some loops catch errors with pcall, also inside coroutines, so the limit must hold
    // even if a script swallows it. A tail call does not grow the stack and so runs out of time,
    // while plain recursion runs out of memory. The long find, rep, table.move and table.insert
    // calls spend their time inside one library function, where counting Lua instructions does not
    // help.
    const struct {
        const char *text, *why;
    } kScripts[] = {
        {kLoop, "too long"},
        {"while true do pcall(function() while true do end end) end", "too long"},
        {"while true do coroutine.wrap(function() pcall(function() while true do end end) end)() "
         "end",
         "too long"},
        {"local function f() return f() end f()", "too long"},
        {"local function f() f() end f()", "memory"},
        {"local t = {} while true do t[#t + 1] = ('x'):rep(1000) .. #t end", "memory"},
        {"local s = ('x'):rep(1 << 40)", ""},
        {"('a'):rep(30000):find(('.-'):rep(12) .. 'b')", "too long"},
        {"(''):rep(1 << 62)", "too long"},
        {"table.move({}, 1, 1 << 62, 2)", "too long"},
        {"table.insert(setmetatable({}, {__len = function() return 1 << 62 end}), 1, 0)",
         "too long"},
        {"setmetatable({}, {__gc = function() while true do end end})", "too long"},
        {"collectgarbage()", "'collectgarbage'"},
        {"local s = 'x' while true do s = s .. s end", "memory"},
        {"os.exit()", "'os'"},
        {"io.open('/etc/passwd')", "'io'"},
        {"require 'os'", "'require'"},
        {"load('return 1')()", "'load'"},
        {"dofile('x')", "'dofile'"},
        {"debug.getregistry()", "'debug'"},
        {"\x1bLua", "binary"},
        {"host()", "the host has no time"},
        {"this is no Lua", "syntax"},
    };
    for (const auto& [text, why] : kScripts) {
        CAPTURE(std::string(text));
        LuaScript script("Lua/test.lua");
        script.SetGlobalValue("host", [](std::span<const Value>) -> Value {
            throw MorvoException("the host has no time");
        });
        // This stays empty if Run does not throw, and the check below then fails.
        std::string told;
        try {
            script.Run(text);
        } catch (const MorvoException& error) {
            told = error.what();
        }
        CHECK(told != "");
        CHECK_MESSAGE(told.find(why) != told.npos, told);
        // The same script is used again: the limit that ended the last run must not count against
        // this one.
        script.Run("function answer() return 42 end");
        CHECK(script.Call("answer") == Value(int64_t(42)));
        // Ordinary pattern matching has to work in spite of the limit on long searches.
        script.Run("function trim(s) return s:match('^%s*(.-)%s*$') end");
        const Value args[] = {std::string("  Herring Bay ")};
        CHECK(script.Call("trim", args) == Value("Herring Bay"));
    }
}

// Time is limited, too, because a single step can call a slow Lua function.
TEST_CASE("a script ends when its time is over, even after a few steps") {
    LuaScript script("Lua/test.lua");
    // The patience is shared by all scripts, so the old value is put back below. CHECK_THROWS_AS
    // goes on after a failure, so that line is reached even then.
    auto before = std::exchange(LuaScript::patience, std::chrono::milliseconds(0));
    const char* sorts = "for i = 1, 1000 do table.sort({2, 1}) end";
    CHECK_THROWS_AS(script.Run(sorts), MorvoException);
    LuaScript::patience = before;
    // With the usual patience the same text runs to its end, so it was the time that stopped it
    // before.
    script.Run(sorts);
}
