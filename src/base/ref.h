#pragma once

#include <memory>

namespace morvo {

// A shared pointer, for objects that several others hold and that live as long as one of them.
template <class T>
using Ref = std::shared_ptr<T>;

}  // namespace morvo
