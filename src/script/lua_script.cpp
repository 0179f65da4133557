/*
 * Runs the source code of one script in a Lua state of its own and keeps it within a budget of
 * memory, steps and time. Values go in and out through PushValue and ReadValue, and host functions
 * become closures with a raw pointer to a Function that the LuaScript keeps. Load and Run compile
 * a text, Call looks up a global, and both ways end in CallTop, which renews the budget for steps
 * and time and starts a protected call. The allocator, the hook and the wrapped library functions
 * share one Limits, which is the user pointer of the allocator.
 */
#include "script/lua_script.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>

#include "base/errors.h"
#include "base/log.h"
#include "io/jar_inflater.h"

// Lua is compiled as C++. So its errors are exceptions, and destructors run.
namespace morvo {
namespace {

using Value = LuaScript::Value;

// Adds exactly one value to the stack, also for nil, so callers can count on it. It does not make
// room; Call does that with lua_checkstack before it pushes the arguments.
void PushValue(lua_State* lua, const Value& value) {
    std::visit(
        [lua](const auto& v) {
            using T = std::decay_t<decltype(v)>;
            if constexpr (std::is_same_v<T, std::monostate>)
                lua_pushnil(lua);
            else if constexpr (std::is_same_v<T, bool>)
                lua_pushboolean(lua, v);
            else if constexpr (std::is_same_v<T, int64_t>)
                lua_pushinteger(lua, v);
            else if constexpr (std::is_same_v<T, double>)
                lua_pushnumber(lua, v);
            else
                lua_pushlstring(lua, v.data(), v.size());
        },
        value);
}

// Leaves the stack as it is. Types without a counterpart in Value, such as tables and functions,
// are read as nil.
Value ReadValue(lua_State* lua, int at) {
    switch (lua_type(lua, at)) {
        case LUA_TBOOLEAN:
            return lua_toboolean(lua, at) != 0;
        case LUA_TNUMBER:
            // Integers stay apart from floats, because a double cannot hold every integer above
            // 2^53.
            if (lua_isinteger(lua, at)) return int64_t(lua_tointeger(lua, at));
            return double(lua_tonumber(lua, at));
        case LUA_TSTRING: {
            size_t length = 0;
            // The length is needed because a Lua string can contain zero bytes. Numbers never get
            // here, so lua_tolstring does not change the value on the stack.
            const char* text = lua_tolstring(lua, at, &length);
            return std::string(text, length);
        }
        default:
            return {};
    }
}

// Reads and writes globals without metatables. A script can set a metatable with functions, and
// nothing would catch their errors here.
int GetGlobal(lua_State* lua, const std::string& name) {
    lua_pushglobaltable(lua);
    lua_pushlstring(lua, name.data(), name.size());
    int type = lua_rawget(lua, -2);
    // lua_rawget has replaced the name by the value. Without the table below it, exactly one value
    // remains, nil if there is no such global.
    lua_remove(lua, -2);
    return type;
}
void SetGlobal(lua_State* lua, const std::string& name) {  // assigns the value on top of the stack
    lua_pushglobaltable(lua);
    lua_pushlstring(lua, name.data(), name.size());
    // Turns "value, table, name" into "table, name, value", the order that lua_rawset expects.
    lua_rotate(lua, -3, -1);
    lua_rawset(lua, -3);
    lua_pop(lua, 1);
}

// While no script is running, the only possible error is missing memory.
int OnPanic(lua_State*) { throw MorvoException("the script has used all its memory"); }

// The C function behind each host function; its upvalue is the pointer from Push. The arguments
// are copied into `args`, and the span that the function receives is valid only during the call.
int CallHost(lua_State* lua) {
    const auto& function =
        *static_cast<LuaScript::Function*>(lua_touserdata(lua, lua_upvalueindex(1)));
    try {
        std::vector<Value> args;
        for (int i = 1; i <= lua_gettop(lua); i++) args.push_back(ReadValue(lua, i));
        PushValue(lua, function(args));
        return 1;
    } catch (const std::exception& error) {  // Lua's own errors have another type
        lua_pushstring(lua, error.what());
    }
    // Stands behind the catch block, so the C++ exception is finished before Lua throws its own.
    // The message was copied into Lua before that.
    return lua_error(lua);
}

int Print(lua_State* lua) {
    std::string line = "[Lua]:";
    for (int i = 1; i <= lua_gettop(lua); i++) {
        line += fmt::format(" {}", luaL_tolstring(lua, i, nullptr));
        // luaL_tolstring has pushed its text. If it stayed, lua_gettop would grow in each round
        // and the loop would also print the copies.
        lua_pop(lua, 1);
    }
    Log::Print(line);
    return 0;
}

}  // namespace

// The budget of one script. It must live as long as the Lua state, which calls Allocate even while
// it closes.
struct LuaScript::Limits {
    using Clock = std::chrono::steady_clock;
    // Bytes in use now. Unlike `steps` and `end`, CallTop does not reset it, since data of the
    // script survives between calls.
    size_t memory = 0;
    int steps = 0;
    Clock::time_point end;  // after this time the functions of Lua's libraries stop, too

    // Lua's allocator: a null `block` means new memory, and a `size` of 0 means release. Null as
    // the answer to a request for memory makes Lua collect garbage and, if that does not help,
    // raise a memory error.
    static void* Allocate(void* self, void* block, size_t before, size_t size) {
        size_t& used = static_cast<Limits*>(self)->memory;
        if (!block) before = 0;  // then `before` is a type, not a size
        // Only growth can be refused. Lua relies on being able to release and shrink blocks.
        if (size > before && used + size - before > kMostMemory) return nullptr;
        // When a block shrinks, the unsigned difference wraps around, and the sum is still right:
        // 1000 in use, a block going from 100 to 40 bytes, gives 940.
        used += size - before;
        if (size > 0) return std::realloc(block, size);
        std::free(block);
        return nullptr;
    }
    // After the first error every further step fails. So a script cannot continue with pcall.
    static void CountSteps(lua_State* lua, lua_Debug*) {
        void* self = nullptr;
        lua_getallocf(lua, &self);
        auto& limits = *static_cast<Limits*>(self);
        limits.steps += kStride;
        if (limits.steps < kMostSteps && Clock::now() < limits.end) return;
        // From now on the hook runs after each instruction instead of each hundredth, so code that
        // catches the error gets no further hundred instructions.
        lua_sethook(lua, CountSteps, LUA_MASKCOUNT, 1);
        luaL_error(lua, "the script takes too long");
    }
    static constexpr int kStride = 100;

    static int CountWork(lua_State* lua);
    // Counts steps in advance, for work that the hook cannot interrupt.
    static void Spend(lua_State* lua, double steps) {
        void* self = nullptr;
        lua_getallocf(lua, &self);
        int& spent = static_cast<Limits*>(self)->steps;
        bool isTooMuch = !(steps <= kMostSteps - spent);  // true for NaN, too
        // The cast is reached only for numbers that fit into the rest of the budget. Negative ones
        // count as 0, for example table.move with an end before its start.
        spent = isTooMuch ? kMostSteps : spent + int(std::max(steps, 0.));
        if (isTooMuch) luaL_error(lua, "the script takes too long");
    }
};

namespace {

// The longest time that a search can take. Repeated parts of a pattern try all ways to divide the
// text between them.
double CountSearch(lua_State* lua) {
    size_t length = 0, patternLength = 0;
    if (!lua_tolstring(lua, 1, &length)) return 0;  // the library will report the error
    const char* text = lua_tolstring(lua, 2, &patternLength);
    if (!text) return 0;
    std::string_view pattern(text, patternLength);
    int stretches = !pattern.starts_with('^');  // without "^" a match can start anywhere
    for (size_t i = 0; i < pattern.size(); i++) {
        bool isSpecial = i > 0 && pattern[i - 1] == '%';  // "%b()", "%1"
        std::string_view longer = isSpecial ? "*+-?b0123456789" : "*+-?";
        stretches += longer.find(pattern[i]) != longer.npos;
    }
    double ways = 1;
    for (int i = 1; i <= stretches; i++) ways *= double(length + size_t(i)) / i;
    return ways / 16;
}
// With fewer than `top` arguments there is no position, so the function works at the end of the
// list and shifts nothing. Otherwise the full length counts, wherever the position is.
double CountShifted(lua_State* lua, int top) {
    return lua_gettop(lua) < top ? 0 : double(luaL_len(lua, 1));
}

// Functions of Lua's libraries that can take long, and the number of steps that they count.
struct Work {
    const char *library, *function;
    double (*steps)(lua_State* lua);
};
constexpr Work kWork[] = {
    {"string", "find", CountSearch},
    {"string", "match", CountSearch},
    {"string", "gmatch", CountSearch},
    {"string", "gsub", CountSearch},
    {"string", "rep", [](lua_State* lua) { return lua_tonumber(lua, 2) / 16; }},
    {"table", "move", [](lua_State* lua) { return lua_tonumber(lua, 3) - lua_tonumber(lua, 2); }},
    {"table", "insert", [](lua_State* lua) { return CountShifted(lua, 3); }},
    {"table", "remove", [](lua_State* lua) { return CountShifted(lua, 2); }},
    {"_G", "setmetatable",
     [](lua_State* lua) {  // __gc functions would run while no steps are counted
         // Lua looks for __gc at the moment when a metatable is set, so this is the place to find
         // it. HUGE_VAL exceeds any budget and ends the script.
         bool runsUnseen = lua_istable(lua, 2) && lua_getfield(lua, 2, "__gc") != LUA_TNIL;
         // Drops the field that lua_getfield may have pushed; otherwise it would be passed on as a
         // third argument.
         lua_settop(lua, 2);
         return runsUnseen ? HUGE_VAL : 0.;
     }},
};

}  // namespace

// Runs instead of such a function, which is its first upvalue.
int LuaScript::Limits::CountWork(lua_State* lua) {
    Spend(lua, static_cast<const Work*>(lua_touserdata(lua, lua_upvalueindex(2)))->steps(lua));
    lua_pushvalue(lua, lua_upvalueindex(1));
    lua_insert(lua, 1);
    lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
    return lua_gettop(lua);
}

LuaScript::LuaScript(std::string path)
    : path_(std::move(path)),
      limits_(std::make_unique<Limits>()),
      lua_(lua_newstate(Limits::Allocate, limits_.get())) {
    if (!lua_) throw std::bad_alloc();
    // Comes before the first call that can raise an error, because opening the libraries already
    // needs memory.
    lua_atpanic(lua_, OnPanic);
    constexpr luaL_Reg kLibraries[] = {
        {LUA_GNAME, luaopen_base},       {LUA_COLIBNAME, luaopen_coroutine},
        {LUA_TABLIBNAME, luaopen_table}, {LUA_STRLIBNAME, luaopen_string},
        {LUA_MATHLIBNAME, luaopen_math}, {LUA_UTF8LIBNAME, luaopen_utf8}};
    for (const auto& [name, open] : kLibraries) {
        // Makes the library a global and also leaves it on the stack, therefore the pop.
        luaL_requiref(lua_, name, open, 1);
        lua_pop(lua_, 1);
    }
    // Replaces each function by a closure over the original and its Work entry. Calls like
    // text:find() are counted as well, because the methods of strings are looked up in this same
    // table "string".
    for (const Work& work : kWork) {
        lua_getglobal(lua_, work.library);
        lua_getfield(lua_, -1, work.function);
        lua_pushlightuserdata(lua_, const_cast<Work*>(&work));
        lua_pushcclosure(lua_, Limits::CountWork, 2);
        lua_setfield(lua_, -2, work.function);
        lua_pop(lua_, 1);
    }
    // `load` would accept bytecode, which Run refuses, and `loadfile` and `dofile` read files.
    for (const char* name : {"load", "loadfile", "dofile", "collectgarbage"}) {
        lua_pushnil(lua_);
        lua_setglobal(lua_, name);
    }
    lua_register(lua_, "print", Print);
    // With a fixed seed, math.random gives the same sequence in each new state.
    Run("math.randomseed(1)");
}

// Closes the state while `limits_` and `functions_` still exist; members are destroyed only after
// this body.
LuaScript::~LuaScript() { lua_close(lua_); }

// Leaves a closure on the stack. Lua keeps only the address, so each Function has its own
// allocation, which stays in place when the vector grows. Entries remain until the script is
// destroyed, even if their global is replaced.
void LuaScript::Push(const Function& function) {
    functions_.push_back(std::make_unique<Function>(function));
    lua_pushlightuserdata(lua_, functions_.back().get());
    lua_pushcclosure(lua_, CallHost, 1);
}

LuaScript& LuaScript::SetGlobalValue(const std::string& name, const Value& value) {
    PushValue(lua_, value);
    SetGlobal(lua_, name);
    return *this;
}
LuaScript& LuaScript::SetGlobalValue(const std::string& name, Function function) {
    Push(function);
    SetGlobal(lua_, name);
    return *this;
}
// Builds a new table and replaces the global as a whole; functions of an earlier table are not
// carried over. If a key occurs twice, the last one wins.
LuaScript& LuaScript::SetGlobalTable(const std::string& name, const Functions& functions) {
    lua_newtable(lua_);
    for (const auto& [key, function] : functions) {
        Push(function);
        lua_setfield(lua_, -2, key.c_str());
    }
    SetGlobal(lua_, name);
    return *this;
}

// Splits the path at its last slash: "Lua/a/b.lua" is the file "b.lua" in the directory "Lua/a".
LuaScript& LuaScript::Load() {
    size_t slash = path_.rfind('/');
    auto text = JarInflater::OpenDirectory(path_.substr(0, slash)).GetData(path_.substr(slash + 1));
    if (!text) throw MorvoException("there is no script " + path_);
    return Run({text->begin(), text->end()});
}

// Accepts only source code, because bytecode could do anything.
LuaScript& LuaScript::Run(const std::string& text) {
    // The "@" tells Lua that the name is a file, so error messages begin with the path and the
    // line number.
    int status = luaL_loadbufferx(lua_, text.data(), text.size(), ("@" + path_).c_str(), "t");
    if (status == LUA_OK) status = CallTop(0, 0);
    if (status == LUA_OK) return *this;
    std::string why = TakeError();
    throw MorvoException(why);
}

std::optional<Value> LuaScript::Call(const std::string& name, std::span<const Value> args) {
    // Outside of a running function Lua does not enlarge its stack by itself, so many arguments
    // could write past its end.
    if (!lua_checkstack(lua_, int(args.size()) + LUA_MINSTACK))
        throw MorvoException("too many arguments for a script");
    // Only nil counts as missing. Another value that cannot be called, such as a number, fails in
    // CallTop and gives no value.
    if (GetGlobal(lua_, name) == LUA_TNIL) return lua_pop(lua_, 1), Value();
    for (const Value& arg : args) PushValue(lua_, arg);
    if (CallTop(int(args.size()), 1) != LUA_OK) {
        Log::Error(fmt::format("Error in function '{}': {}", name, TakeError()));
        return std::nullopt;
    }
    Value result = ReadValue(lua_, -1);
    lua_pop(lua_, 1);
    return result;
}

// Expects the function and above it its arguments. They are replaced by the results or by one
// error value. The hook must be set each time, because CountSteps leaves a stride of 1 after an
// error.
int LuaScript::CallTop(int args, int results) {
    limits_->steps = 0;
    limits_->end = Limits::Clock::now() + patience;
    lua_sethook(lua_, Limits::CountSteps, LUA_MASKCOUNT, Limits::kStride);
    return lua_pcall(lua_, args, results, 0);
}

std::string LuaScript::TakeError() {
    const char* text = lua_tostring(lua_, -1);
    // A script can raise any value, for example a table, and then there is no text. The copy is
    // made before the stack is cleared, because the text belongs to Lua.
    std::string why = text ? text : "an error without words";
    lua_settop(lua_, 0);
    return why;
}

}  // namespace morvo
