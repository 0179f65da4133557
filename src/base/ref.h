#pragma once

#include <memory>

namespace morvo {

// What several holders share by identity and may outlive its place.
template <class T>
using Ref = std::shared_ptr<T>;

}  // namespace morvo
