#pragma once

#include "service/server/service.h"

namespace service {

// Makes a file of a player's last backup, which can be received in the support screen. Returns the
// code for it, or an empty text if there is no backup.
std::string GiveBack(Service& service, int64_t friendId);

// Reports that games send, and files that they fetch. These requests have neither checksum nor
// login, since the save of the game may be broken.
std::string SupportFile(Service& service, const Pairs& pairs, std::string_view body,
                        const std::string& address = "");

}  // namespace service
