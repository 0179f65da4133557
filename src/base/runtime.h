#pragma once

#include <cstdlib>

#include "base/compat_plugin.h"

namespace morvo {

// Information about the machine.
class JRuntime {
  public:
    static JRuntime& GetRuntime() {
        static JRuntime instance;
        return instance;
    }
    int64_t FreeMemory() const { return CompatPlugin::FreeMemory(); }
    int64_t TotalMemory() const { return CompatPlugin::TotalMemory(); }
    void Gc() const {}  // memory is released automatically
    void Exit(int status) const { std::exit(status); }
};

}  // namespace morvo
