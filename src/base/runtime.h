#pragma once

#include <cstdlib>

#include "base/compat_plugin.h"

namespace morvo {

// What the program runs on.
class JRuntime {
  public:
    static JRuntime& GetRuntime() {
        static JRuntime instance;
        return instance;
    }
    int64_t FreeMemory() const { return CompatPlugin::FreeMemory(); }
    int64_t TotalMemory() const { return CompatPlugin::TotalMemory(); }
    void Gc() const {}  // memory is given back as soon as nobody needs it
    void Exit(int status) const { std::exit(status); }
};

}  // namespace morvo
