#include "script/script_manager.h"

#include "base/log.h"
#include "io/asset_reader.h"

namespace morvo {

ScriptManager& ScriptManager::Instance() {
    static ScriptManager instance;
    return instance;
}

LuaScript& ScriptManager::CreateScript(const std::string& fileName) {
    std::string path = fmt::format("{}/{}", SCRIPTS_PATH, fileName);
    if (!AssetReader::Exist(path))
        Log::Info("Lua script file does not exists. Path : " + path);  // it may come later
    return scriptTable_.try_emplace(path, path).first->second;
}

void ScriptManager::ReloadScript(const std::string& path) {
    auto script = scriptTable_.find(path);
    if (script == scriptTable_.end())
        return Log::Print("Lua script reloaded is not exists in script table. Path : " + path);
    try {
        script->second.Load().Call("onReload");
        Log::Print("[ScriptManager Reloaded] " + path);
    } catch (const std::exception& error) {
        Log::Print(fmt::format("Lua script reload failed. {}", error.what()));
    }
}

}  // namespace morvo
