#pragma once

#include <map>

#include "script/lua_script.h"

namespace morvo {

// The scripts of the content folder "Lua". Each is made once and kept. All run on the UI thread.
class ScriptManager {
  public:
    static constexpr const char* SCRIPTS_PATH = "Lua";
    static ScriptManager& Instance();

    LuaScript& CreateScript(const std::string& fileName);  // not loaded yet
    // Runs its file again in the same state, then calls its "onReload".
    void ReloadScript(const std::string& path);

  private:
    std::map<std::string, LuaScript> scriptTable_;  // by path
};

}  // namespace morvo
