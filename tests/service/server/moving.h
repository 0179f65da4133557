#pragma once

#include "service/server/service.h"

namespace service {

// Turns a player's last backup into a file that his game fetches in the support screen; answers the
// code that he types there, or nothing if there is no backup.
std::string GiveBack(Service& service, int64_t friendId);

// Reports that games send and files that they fetch. These questions have no frame and no player:
// they come from games that may be broken.
std::string SupportFile(Service& service, const Pairs& pairs, std::string_view body,
                        const std::string& address = "");

}  // namespace service
