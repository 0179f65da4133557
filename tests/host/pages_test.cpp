/*
 * Checks that mapping one shared unit over a large filled range gives the range's own memory back,
 * measured by the resident size of the process.
 */
#include "host/pages.h"

#include <doctest/doctest.h>

#include <cstdint>
#include <fstream>
#include <string>

using namespace morvo;

TEST_CASE("freed pages are returned to the system, and views of one page show the same data") {
    constexpr size_t kMany = 4096 * Pages::kUnit, kPage = 4096;
    auto resident = [] {
        size_t size = 0, pages = 0;
        // The second number in statm counts resident pages.
        std::ifstream("/proc/self/statm") >> size >> pages;
        return pages * kPage;
    };
    auto* shared = static_cast<char*>(Pages::ReserveShared(Pages::kUnit));
    std::fill_n(shared, Pages::kUnit, 'x');
    auto* many = static_cast<char*>(Pages::Reserve(kMany));
    size_t before = resident();
    std::fill_n(many, kMany, 'y');
    CHECK(resident() > before + kMany / 2);
    for (size_t i = 0; i < kMany; i += Pages::kUnit) Pages::Show(shared, Pages::kUnit, many + i);
    CHECK(resident() < before + kMany / 2);
    shared[1] = 'z';
    // The last unit shows the z written through shared after the mapping.
    CHECK(std::string(many + kMany - Pages::kUnit, 3) == "xzx");
}
