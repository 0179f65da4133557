/*
 * Turns points, sizes, rectangles, margins, circles and cylinders into one line of text. Each
 * public ToString picks a TextOf function, which lists names and numbers for Join. The TextOf
 * functions are templates, so the integer and the float variant of a shape share one, as long as
 * their fields have the same names.
 */
#include "base/shape_util.h"

#include <fmt/format.h>

namespace morvo {
namespace {

// An integer or a float as text for logs.
struct Number {
    std::string text;
    // Both constructors are implicit, so the lists for Join can hold plain ints and floats.
    Number(int n) : text(fmt::to_string(n)) {}
    // Seven significant digits: 0.1f gives "0.1", and 16777216 gives "1.677722e+07".
    Number(float n) : text(fmt::format("{:.7g}", n)) {}
};

std::string Join(std::initializer_list<std::pair<const char*, Number>> fields) {
    std::string text = "(";
    // Each field brings its own space before it. A rectangle 1, 2, 3, 4 gives "( X:1 Y:2 Width:3
    // Height:4 )".
    for (const auto& [name, number] : fields) text += fmt::format(" {}:{}", name, number.text);
    return text + " )";
}

std::string TextOfRect(const auto& r) {
    return Join({{"X", r.x}, {"Y", r.y}, {"Width", r.width}, {"Height", r.height}});
}
std::string TextOfPadding(const auto& p) {
    return Join({{"Left", p.left}, {"Top", p.top}, {"Right", p.right}, {"Bottom", p.bottom}});
}
std::string TextOfPoint(const auto& p) { return Join({{"X", p.x}, {"Y", p.y}, {"H", p.h}}); }
std::string TextOfSize(const auto& s) { return Join({{"Width", s.width}, {"Height", s.height}}); }
std::string TextOfCircle(const auto& c) {
    // The centre is written without inner brackets, as if X, Y and H were fields of the circle.
    const auto& p = c.position;
    return Join({{"X", p.x}, {"Y", p.y}, {"H", p.h}, {"Radius", c.radius}});
}
std::string TextOfCylinder(const auto& c) {
    const auto& p = c.circle.position;
    return Join(
        {{"X", p.x}, {"Y", p.y}, {"H", p.h}, {"Height", c.height}, {"Radius", c.circle.radius}});
}

}  // namespace

std::string ToString(const Point& p) { return TextOfPoint(p); }
std::string ToString(const PointF& p) { return TextOfPoint(p); }
std::string ToString(const Size& s) { return TextOfSize(s); }
std::string ToString(const SizeF& s) { return TextOfSize(s); }
std::string ToString(const Rect& r) { return TextOfRect(r); }
std::string ToString(const RectF& r) { return TextOfRect(r); }
std::string ToString(const Padding& p) { return TextOfPadding(p); }
std::string ToString(const PaddingF& p) { return TextOfPadding(p); }
std::string ToString(const Circle& c) { return TextOfCircle(c); }
std::string ToString(const CircleF& c) { return TextOfCircle(c); }
std::string ToString(const Cylinder& c) { return TextOfCylinder(c); }
std::string ToString(const CylinderF& c) { return TextOfCylinder(c); }

}  // namespace morvo
