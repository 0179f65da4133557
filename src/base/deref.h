#pragma once
#include <stdexcept>

namespace morvo {

// What a pointer points to; null is an error, never undefined.
template <class T>
T& Deref(T* pointer) {
    if (!pointer) throw std::logic_error("there is no object where one is needed");
    return *pointer;
}

}  // namespace morvo
