#pragma once

namespace morvo::BuildInfo {

extern const char* const BUILD_TIMESTAMP;  // "2030/01/31 12:00:00", when the build was configured

}
