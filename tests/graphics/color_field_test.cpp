/*
 * Checks that a colour field of an object takes its start value from text.
 */
#include "graphics/color_field.h"

#include <doctest/doctest.h>

using namespace morvo;

namespace {

struct Lamp : InterfaceBase<Lamp> {
    Lamp() { Field("light_", &light_); }
    ColorF light_;
};

}  // namespace

TEST_CASE("a colour can be one of the start values of an object") {
    // -65281 is 0xFFFF00FF: alpha, red and blue are full, green is zero.
    InterfaceObject::readText = [](const std::string&) { return std::optional("light_ = -65281"); };
    Lamp& lamp = Lamp::Instantiate();
    lamp.OnCreate();
    InterfaceObject::readText = {};
    CHECK(lamp.light_ == ColorF{1, 0, 1, 1});
}
