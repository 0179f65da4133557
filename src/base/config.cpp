#include "base/config.h"

#include "base/string_util.h"

namespace morvo {

std::string Config::ConvertExtension(std::string_view file) {
    return StringUtil::Replace(StringUtil::Replace(file, ".gif", ".png"), ".mld", ".ogg");
}

}  // namespace morvo
