#pragma once

#include <string>

#include "base/config.h"

namespace morvo::MorvoClub {

// The page of the players' club; empty without a service.
inline std::string GetSiteUrl() {
    return Config::PORTAL_SITE.empty() ? "" : Config::PORTAL_SITE + "/club/";
}

}  // namespace morvo::MorvoClub
