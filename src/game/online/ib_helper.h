// Part of the kit: this game does not call it.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "game/online/install.h"

namespace game {

struct IbResult {
    int response_ = 0;
    std::string message_;
    bool IsSuccess() const { return response_ == 0; }
};

// Presents for other games of this developer. A program on the device would pass them on; desktops
// have none.
namespace IbHelper {

enum Response {
    RESPONSE_RESULT_OK,
    RESPONSE_RESULT_USER_CANCELED,
    RESPONSE_RESULT_ERROR,
    RESPONSE_RESULT_BONUS_ALREADY_RECEIVED,
    IBHELPER_BAD_RESPONSE = -1,
    IBHELPER_ACTIVITY_NOT_FOUND_EXCEPTION = -2,
    IBHELPER_USER_CANCELLED = -3,
    IBHELPER_UNKNOWN_INSTALL_BONUS_RESPONSE = -4,
    IBHELPER_UNKNOWN_ERROR = -5,
};

using OnIbFinished =
    std::function<void(const IbResult&, const std::optional<InstallManager::BonusItem>&)>;
void LaunchBonusFlow(const std::string& data, int requestCode, const OnIbFinished& listener);

}  // namespace IbHelper

}  // namespace game
