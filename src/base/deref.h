#pragma once
#include <stdexcept>

namespace morvo {

// Follows a pointer. Throws for null, where * would be undefined behaviour.
template <class T>
T& Deref(T* pointer) {
    if (!pointer) throw std::logic_error("there is no object where one is needed");
    return *pointer;
}

}  // namespace morvo
