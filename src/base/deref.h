#pragma once
#include <source_location>

namespace morvo {

[[noreturn]] void ThrowMissing(const std::source_location& place);

// Dereferences a pointer. If it is null, this throws with the place in the code; the operator *
// would have undefined behaviour.
template <class T>
T& Deref(T* pointer, const std::source_location& place = std::source_location::current()) {
    if (!pointer) ThrowMissing(place);
    return *pointer;
}

}  // namespace morvo
