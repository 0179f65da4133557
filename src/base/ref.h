#pragma once

#include <memory>

namespace morvo {

// A shared pointer, for objects that several others use. The object exists as long as one of these.
template <class T>
using Ref = std::shared_ptr<T>;

}  // namespace morvo
