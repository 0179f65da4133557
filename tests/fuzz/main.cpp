// Feeds a target with damaged inputs. An input that makes it crash or fail is kept in a file.
//     fuzz TARGET COUNT [SEED]     tries this many inputs, or for a time like 600s
//     fuzz TARGET FILE             tries one input again
//
// The preset "fuzz" records which code an input reaches, and changes those further that reach new
// code:
//     cmake --preset fuzz && ninja -C build/fuzz fuzz && build/fuzz/tests/fuzz record 600s
#include <chrono>
#include <cstdio>
#include <cstring>
#include <random>

#include <fmt/format.h>

#include "base/errors.h"
#include "base/safe_file.h"
#include "base/text.h"
#include "fuzz/targets.h"

using namespace morvo;

namespace {

void Run(const FuzzTarget& target, std::span<const uint8_t> input) {
    try {
        target.run(input);
    } catch (const std::runtime_error&) {
    }
}

const FuzzTarget& Find(std::string_view name) {
    for (const FuzzTarget& target : fuzzTargets)
        if (target.name == name) return target;
    throw MorvoException(fmt::format("there is no target '{}'", name));
}

}  // namespace

// The code that the last input has reached, by a hash of its address. Only used in the preset
// "fuzz".
static std::array<uint8_t, 1 << 14> reached;

extern "C" [[gnu::no_sanitize_coverage]] void __sanitizer_cov_trace_pc() {
    auto place = reinterpret_cast<uintptr_t>(__builtin_return_address(0));
    reached[place * 0x9E3779B97F4A7C15 >> 50] = 1;
}
extern "C" [[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());

namespace {

class Mutator {
  public:
    Mutator(std::vector<Bytes> seeds, uint32_t seed) : seeds_(std::move(seeds)), random_(seed) {}

    void Add(Bytes seed) { seeds_.push_back(std::move(seed)); }
    size_t SeedCount() const { return seeds_.size(); }
    Bytes Next() {
        Bytes input = Pick(seeds_);
        for (size_t changes = 1 + Draw(4); changes > 0; changes--) Change(input);
        return input;
    }

  private:
    size_t Draw(size_t count) { return count == 0 ? 0 : random_() % count; }
    template <class Items>
    auto Pick(const Items& items) -> decltype(items[0]) {
        return items[Draw(std::size(items))];
    }

    void Change(Bytes& input) {
        size_t at = Draw(input.size()), length = Draw(std::min<size_t>(input.size() - at, 16) + 1);
        auto from = input.begin() + long(at), to = from + long(length);
        switch (Draw(6)) {
            case 0:
                if (!input.empty()) *from ^= uint8_t(1 << Draw(8));
                break;
            case 1:  // a number where a length may be
                if (input.size() - at >= 4) {
                    constexpr uint32_t numbers[] = {0,          1,          5,         255,
                                                    0x7FFFFFFF, 0x80000000, 0xFFFFFFFF};
                    uint32_t number = SwapBigEndian(Pick(numbers));
                    std::memcpy(&*from, &number, 4);
                }
                break;
            case 2:
                input.erase(from, to);
                break;
            case 3: {
                Bytes twice(from, to);
                input.insert(from, twice.begin(), twice.end());
                break;
            }
            case 4:
                input.insert(from, uint8_t(Pick(std::string_view("\t\n-0199,|\0\x80\xff"))));
                break;
            case 5: {  // the end of another input
                const Bytes& other = Pick(seeds_);
                input.erase(from, input.end());
                input.insert(input.end(), other.begin() + long(Draw(other.size())), other.end());
                break;
            }
        }
    }

    std::vector<Bytes> seeds_;
    std::mt19937 random_;
};

Bytes input;  // the one being read
std::string kept;

void Keep() { WriteFileSafely(kept, input); }

// Whether the last input has reached new code.
bool IsNew(std::vector<uint8_t>& known) {
    bool found = false;
    for (size_t i = 0; i < known.size(); i++) {
        found |= reached[i] > known[i];
        known[i] |= std::exchange(reached[i], 0);
    }
    return found;
}

void Search(const FuzzTarget& target, const std::string& length, uint32_t seed) {
    using Clock = std::chrono::steady_clock;
    bool timed = length.ends_with('s');
    int limit = ParseInt(std::string_view(length).substr(0, length.size() - timed));
    auto end = Clock::now() + std::chrono::seconds(limit);

    kept = fmt::format("./{}.input", target.name);
    if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(Keep);
    Mutator mutator(target.seeds(), seed);
    std::vector<uint8_t> known(reached.size());
    int count = 0;
    for (; timed ? Clock::now() < end : count < limit; count++) {
        input = mutator.Next();
        try {
            Run(target, input);
        } catch (const std::exception& error) {
            Keep();
            throw std::runtime_error(fmt::format("{} (the input is in {})", error.what(), kept));
        }
        if (IsNew(known)) mutator.Add(input);
    }
    std::printf("%s: %d inputs from %zu seeds\n", target.name, count, mutator.SeedCount());
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc < 3) {
        std::fputs("usage: fuzz TARGET COUNT [SEED]   or   fuzz TARGET FILE\n", stderr);
        return 2;
    }
    const FuzzTarget& target = Find(argv[1]);
    if (auto input = ReadWholeFile(argv[2]))
        Run(target, *input);
    else
        Search(target, argv[2], argc > 3 ? uint32_t(ParseLong(argv[3])) : 1);
} catch (const std::exception& error) {
    std::fprintf(stderr, "fuzz: %s\n", error.what());
    return 1;
}
