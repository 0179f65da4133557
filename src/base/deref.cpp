/*
 * Reports a null pointer as an exception naming file and line.
 */
#include "base/deref.h"

#include <stdexcept>
#include <string>

#include <fmt/format.h>

namespace morvo {

void ThrowMissing(const std::source_location& place) {
    std::string file = place.file_name();
    // Without a slash, npos + 1 is 0, keeping the whole name.
    throw std::logic_error(fmt::format("there is no object where one is needed ({}:{})",
                                       file.substr(file.rfind('/') + 1), place.line()));
}

}  // namespace morvo
