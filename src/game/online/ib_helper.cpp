/*
 * Passes a bonus request to MorvoPlugin and turns the answer into a result and an optional bonus.
 * The listener, if there is one, is called before LaunchBonusFlow returns.
 */
#include "game/online/ib_helper.h"

#include "base/log.h"
#include "base/text.h"
#include "host/morvo_plugin.h"
#include "io/intent_util.h"

namespace game {

void IbHelper::LaunchBonusFlow(const std::string& data, int requestCode,
                               const OnIbFinished& listener) {
    auto answer = MorvoPlugin::LaunchBonusFlow(data, requestCode);
    // A short answer is filled up with empty values, so the indices 0 to 2 exist.
    answer.resize(3);
    IbResult result;
    std::optional<InstallManager::BonusItem> bonus;
    try {
        result = {ParseInt(answer[0].value_or("")), answer[1].value_or("")};
        if (answer[2])
            bonus = InstallManager::BonusItem::Read(IntentUtil::UnpackReceivedData(*answer[2]));
    } catch (const std::exception& error) {
        Log::Info("install bonus", error);
        // An unreadable bonus replaces even a successful response, and the bonus stays empty.
        result = {IBHELPER_BAD_RESPONSE, "Failed to read install bonus data."};
    }
    if (listener) listener(result, bonus);
}

}  // namespace game
