#pragma once

#include <string>

#include "base/config.h"
#include "host/host.h"

// The app of the players' club. Desktops do not have it, so its website is used.
namespace morvo::MorvoClub {

inline constexpr const char* APP_NAME = "Brindle Club";
inline constexpr const char* PACKAGE_NAME = "org.brindlecourt.club";
inline constexpr const char* CLASS_NAME = "org.brindlecourt.club.Main";
inline constexpr const char* DIVO_CLASS_NAME = "org.brindlecourt.club.DivoMain";

// Empty without a service.
inline std::string SITE_URL() {
    return Config::PORTAL_SITE.empty() ? "" : Config::PORTAL_SITE + "/club/";
}
inline bool FinishActivity() { return Host::Get().CloseClubApp(); }

}  // namespace morvo::MorvoClub
