#pragma once

#include <map>

#include "script/lua_script.h"

namespace morvo {

// The scripts of the content folder "Lua". Each is made once and kept. All run on the UI thread.
class ScriptManager {
  public:
    static constexpr const char* SCRIPTS_PATH = "Lua";
    static ScriptManager& Instance();

    // Every script, also those that are there already, can use this type by its name.
    template <class T>
    ScriptManager& RegisterType() {
        return types_.contains(ScriptType<T>::name) ? *this : RegisterExtensionType<T>();
    }
    // Adds functions to the type that has the same name.
    template <class T>
    ScriptManager& RegisterExtensionType() {
        return Extend(ScriptType<T>::name, ScriptType<T>::functions());
    }

    LuaScript& CreateScript(const std::string& fileName);  // not loaded yet
    // Runs its file again in the same state, then calls its "onReload".
    void ReloadScript(const std::string& path);

  private:
    ScriptManager& Extend(const std::string& type, const LuaScript::Functions& functions);

    std::map<std::string, LuaScript> scriptTable_;  // by path
    std::map<std::string, LuaScript::Functions> types_;
};

}  // namespace morvo
