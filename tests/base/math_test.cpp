#include "base/morvo_math.h"

#include <doctest/doctest.h>

#include "base/bit_util.h"
#include "base/numbers.h"

using namespace morvo;
using namespace morvo::MorvoMath;

TEST_CASE("which borders belong to a shape") {
    CHECK_FALSE(CheckHitPointRect(0, 5, 0, 0, 10, 10));
    CHECK(CheckHitPointRect(1, 1, 0, 0, 10, 10));
    CHECK_FALSE(CheckHitPointRect(10, 5, 0, 0, 10, 10));
    CHECK(CheckHitRect(0, 0, 10, 10, 10, 0, 5, 5));
    CHECK_FALSE(CheckHitRect(0, 0, 10, 10, 11, 0, 5, 5));
}

TEST_CASE("numbers that would be undefined elsewhere") {
    CHECK_THROWS_AS(Div(1, 0), std::domain_error);
    CHECK(Div(INT32_MIN, -1) == INT32_MIN);
    CHECK(Mod(-7, 3) == -1);
    CHECK(ToInt(1e20) == INT32_MAX);
    CHECK(ToInt(-1e20) == INT32_MIN);
    CHECK(ToInt(-1.9) == -1);
    CHECK(ToInt(std::nan("")) == 0);
    CHECK(BitUtil::Join(1, -1) == 0x1FFFFFFFF);
    CHECK(BitUtil::Split(int64_t(0x1FFFFFFFF)) == BitUtil::Halves<int32_t>{1, -1});
}
