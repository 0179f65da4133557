#include "service/build_info.h"

namespace morvo {

const char* const BuildInfo::BUILD_TIMESTAMP = BUILD_TIME;

}
