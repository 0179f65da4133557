#pragma once

#include <span>
#include <vector>

#include "io/stream.h"

// Code that reads data from outside. It must read any input, or throw a std::runtime_error.
struct FuzzTarget {
    const char* name;
    void (*run)(std::span<const uint8_t> input);
    std::vector<morvo::Bytes> (*seeds)();  // undamaged inputs to start with
};

extern const std::vector<FuzzTarget> fuzzTargets;

namespace game {  // answers of the service
void RunReply(std::span<const uint8_t> input);
std::vector<morvo::Bytes> ReplySeeds();
}  // namespace game
