#pragma once
#include <string>
#include <typeinfo>

namespace morvo {

std::string ClassName(const std::type_info& type);  // without namespaces; for reports

}  // namespace morvo
