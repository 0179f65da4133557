#pragma once

// How often a long trial tries. With sanitizers all takes five times as long: there, a fifth must
// do.
constexpr int Trials(int count) {
#ifdef __SANITIZE_ADDRESS__
    return (count + 4) / 5;
#else
    return count;
#endif
}
