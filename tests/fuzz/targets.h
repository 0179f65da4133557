#pragma once

#include <span>
#include <vector>

#include "io/stream.h"

// What reads bytes that the outside can have changed. Any input is either read or refused with a
// std::runtime_error.
struct FuzzTarget {
    const char* name;
    void (*run)(std::span<const uint8_t> input);
    std::vector<morvo::Bytes> (*seeds)();  // sound inputs to begin with
};

extern const std::vector<FuzzTarget> fuzzTargets;

namespace game {  // what the service answers
void RunReply(std::span<const uint8_t> input);
std::vector<morvo::Bytes> ReplySeeds();
}  // namespace game
