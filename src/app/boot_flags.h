#pragma once

namespace morvo {

// Options for the start of an application (application_manager.h).
enum class BootFlags { Default = 1, AdMob = 4, BackToRoot = 32 };
constexpr BootFlags operator|(BootFlags a, BootFlags b) { return BootFlags(int(a) | int(b)); }

namespace BootFlagsExtension {
// Whether all bits of the flag are set.
constexpr bool HasFlag(BootFlags source, BootFlags flag) {
    return (int(source) & int(flag)) == int(flag);
}
}  // namespace BootFlagsExtension

}  // namespace morvo
