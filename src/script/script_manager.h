#pragma once

#include <map>

#include "script/lua_script.h"

namespace morvo {

// The scripts in the content folder "Lua". Each one is created once and kept. All run on the UI
// thread.
class ScriptManager {
  public:
    static constexpr const char* SCRIPTS_PATH = "Lua";
    static ScriptManager& Instance();

    // All scripts can use this type by its name, including those that exist already.
    template <class T>
    ScriptManager& RegisterType() {
        return types_.contains(ScriptType<T>::name) ? *this : RegisterExtensionType<T>();
    }
    // Adds functions to the type with the same name.
    template <class T>
    ScriptManager& RegisterExtensionType() {
        return Extend(ScriptType<T>::name, ScriptType<T>::functions());
    }

    LuaScript& CreateScript(const std::string& fileName);  // does not load it yet
    // Runs the file again in the same state, and then calls its function "onReload".
    void ReloadScript(const std::string& path);

  private:
    ScriptManager& Extend(const std::string& type, const LuaScript::Functions& functions);

    std::map<std::string, LuaScript> scriptTable_;  // index: path
    std::map<std::string, LuaScript::Functions> types_;
};

}  // namespace morvo
