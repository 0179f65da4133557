#pragma once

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

// What a script can be given: its name there, and its functions.
//
//     template <>
//     struct ScriptType<Town> {
//         static constexpr const char* name = "Town";
//         static LuaScript::Functions functions() { return {{"people", CountPeople}}; }
//     };
template <class T>
struct ScriptType;

// One Lua script with a world of its own. It reaches what it was given, and of Lua's libraries only
// those that cannot leave it. One that takes too much time or memory ends with an error.
class LuaScript {
  public:
    using Value = std::variant<std::monostate, bool, int64_t, double, std::string>;  // first: nil
    using Function = std::function<Value(std::span<const Value> args)>;
    using Functions = std::vector<std::pair<std::string, Function>>;
    static constexpr size_t kMostMemory = 16 << 20;
    static constexpr int kMostSteps = 20'000'000;  // of one call

    explicit LuaScript(std::string path);
    ~LuaScript();
    LuaScript(const LuaScript&) = delete;

    const std::string& Path() const { return path_; }
    // What a function throws becomes an error of the script.
    LuaScript& SetGlobalValue(const std::string& name, const Value& value);
    LuaScript& SetGlobalValue(const std::string& name, Function function);
    LuaScript& SetGlobalTable(const std::string& name, const Functions& functions);
    template <class T>
    LuaScript& SetGlobalType() {
        return SetGlobalTable(ScriptType<T>::name, ScriptType<T>::functions());
    }
    LuaScript& Load();                        // its file; throws what is wrong with it
    LuaScript& Run(const std::string& text);  // … or this
    // Nil for a function that the script does not have, nothing if it failed: the log tells why.
    std::optional<Value> Call(const std::string& name, std::span<const Value> args = {});

  private:
    struct Limits;
    void Push(const Function& function);
    int CallTop(int args, int results);  // what lies on the stack
    std::string TakeError();

    std::string path_;
    std::unique_ptr<Limits> limits_;
    std::vector<std::unique_ptr<Function>> functions_;
    lua_State* lua_ = nullptr;
};

}  // namespace morvo
