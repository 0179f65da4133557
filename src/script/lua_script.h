#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <variant>
#include <vector>

struct lua_State;

namespace morvo {

// To be specialised for a type that scripts can use: its name there, and its functions.
//
//     template <>
//     struct ScriptType<Town> {
//         static constexpr const char* name = "Town";
//         static LuaScript::Functions functions() { return {{"people", CountPeople}}; }
//     };
template <class T>
struct ScriptType;

// A Lua script with a state of its own. It can use the values and functions that it was given, and
// those parts of Lua's libraries that have no access to the machine. If it uses too much time or
// memory, it ends with an error.
class LuaScript {
  public:
    using Value = std::variant<std::monostate, bool, int64_t, double, std::string>;  // first: nil
    using Function = std::function<Value(std::span<const Value> args)>;
    using Functions = std::vector<std::pair<std::string, Function>>;
    static constexpr size_t kMostMemory = 16 << 20;
    static constexpr int kMostSteps = 20'000'000;              // for one call
    static inline std::chrono::milliseconds patience{10'000};  // time limit for one call

    explicit LuaScript(std::string path);
    ~LuaScript();
    LuaScript(const LuaScript&) = delete;

    const std::string& Path() const { return path_; }
    // If a function throws, the script gets an error.
    LuaScript& SetGlobalValue(const std::string& name, const Value& value);
    LuaScript& SetGlobalValue(const std::string& name, Function function);
    LuaScript& SetGlobalTable(const std::string& name, const Functions& functions);
    template <class T>
    LuaScript& SetGlobalType() {
        return SetGlobalTable(ScriptType<T>::name, ScriptType<T>::functions());
    }
    LuaScript& Load();                        // runs its file; throws if it fails
    LuaScript& Run(const std::string& text);  // the same for a text
    // Nil: the script has no such function. No value: the function has failed, and the reason was
    // logged.
    std::optional<Value> Call(const std::string& name, std::span<const Value> args = {});

  private:
    struct Limits;
    void Push(const Function& function);
    int CallTop(int args, int results);  // calls the function on the Lua stack
    std::string TakeError();

    std::string path_;
    std::unique_ptr<Limits> limits_;
    std::vector<std::unique_ptr<Function>> functions_;
    lua_State* lua_ = nullptr;
};

}  // namespace morvo
