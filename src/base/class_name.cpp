/*
 * Makes a type's name readable and keeps what follows the last colon: morvo::JDate becomes JDate.
 */
#include "base/class_name.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace morvo {

std::string ClassName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> readable(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    std::string name = readable ? readable.get() : type.name();
    // Without a colon, npos + 1 is 0 and the name stays whole.
    return name.substr(name.rfind(':') + 1);
}

}  // namespace morvo
