#pragma once
#include <stdexcept>

namespace morvo {

// Dereferences a pointer. Throws if it is null; the operator * would have undefined behaviour.
template <class T>
T& Deref(T* pointer) {
    if (!pointer) throw std::logic_error("there is no object where one is needed");
    return *pointer;
}

}  // namespace morvo
