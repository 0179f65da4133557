/*
 * Keeps one LuaScript for each path and the functions of each type. Scripts and types can come in
 * any order: CreateScript gives a new script the known types, and Extend gives a changed type to
 * the existing scripts.
 */
#include "script/script_manager.h"

#include "base/log.h"
#include "io/asset_reader.h"

namespace morvo {

ScriptManager& ScriptManager::Instance() {
    static ScriptManager instance;
    return instance;
}

// The reference stays valid, because a std::map does not move its entries and none is removed
// here. A second call with the same name returns the same script.
LuaScript& ScriptManager::CreateScript(const std::string& fileName) {
    std::string path = fmt::format("{}/{}", SCRIPTS_PATH, fileName);
    if (!AssetReader::Exist(path))
        Log::Info("Lua script file does not exists. Path : " + path);  // it may come later
    auto [script, isNew] = scriptTable_.try_emplace(path, path);
    if (isNew)
        for (const auto& [type, functions] : types_) script->second.SetGlobalTable(type, functions);
    return script->second;
}

ScriptManager& ScriptManager::Extend(const std::string& type,
                                     const LuaScript::Functions& functions) {
    LuaScript::Functions& all = types_[type];
    all.insert(all.end(), functions.begin(), functions.end());
    // Passes the whole list, not just the new functions, because SetGlobalTable replaces the
    // table.
    for (auto& [path, script] : scriptTable_) script.SetGlobalTable(type, all);
    return *this;
}

void ScriptManager::ReloadScript(const std::string& path) {
    auto script = scriptTable_.find(path);
    if (script == scriptTable_.end())
        return Log::Print("Lua script reloaded is not exists in script table. Path : " + path);
    try {
        // If Load throws, "onReload" is not called. An error inside "onReload" does not throw;
        // Call logs it.
        script->second.Load().Call("onReload");
        Log::Print("[ScriptManager Reloaded] " + path);
    } catch (const std::exception& error) {
        Log::Print(fmt::format("Lua script reload failed. {}", error.what()));
    }
}

}  // namespace morvo
