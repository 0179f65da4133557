#pragma once

// How often a long test repeats something. With sanitizers everything takes five times as long, so
// it is only a fifth.
constexpr int Trials(int count) {
#ifdef __SANITIZE_ADDRESS__
    return (count + 4) / 5;
#else
    return count;
#endif
}
