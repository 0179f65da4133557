/*
 * Reduces a picture to a coarse grid of average colours and compares it with the accepted grid of
 * the same name. The constructor loads the accepted lines, and Check then either replaces the line
 * and rewrites the file, or counts the areas that differ and throws if they are too many. Colours
 * are rounded when they are stored but not when they are compared.
 */
#include "host/scripted/looks.h"

#include <array>
#include <cmath>
#include <fstream>

#include "base/errors.h"

namespace morvo {
namespace {

constexpr int kBlock = 40;   // pixels
constexpr float kStep = 17;  // levels of a colour for one step of the digit

using Color = std::array<float, 3>;  // in such steps

// Goes row by row from the top left. Check relies on this order to get the place of an area from
// its index.
std::vector<Color> MeanColors(const Pixels& picture) {
    std::vector<Color> colors;
    for (int top = 0; top < picture.height; top += kBlock)
        for (int left = 0; left < picture.width; left += kBlock) {
            int right = std::min(left + kBlock, picture.width);
            int bottom = std::min(top + kBlock, picture.height);
            Color sum{};
            for (int y = top; y < bottom; y++)
                for (int x = left; x < right; x++) {
                    uint32_t pixel = picture.data[y * picture.width + x];
                    for (size_t c = 0; c < 3; c++) sum[c] += float(pixel >> (8 * c) & 255);
                }
            // Areas at the right and bottom edges can be smaller, so their real number of pixels
            // counts. A full channel gives 255 / 17 = 15, the highest digit.
            for (float& c : sum) c /= float((right - left) * (bottom - top)) * kStep;
            colors.push_back(sum);
        }
    return colors;
}

std::string ToDigits(const std::vector<Color>& colors) {
    std::string digits;
    for (const Color& color : colors)
        for (float c : color) digits += "0123456789abcdef"[std::lround(c)];
    return digits;
}

bool IsNear(const Color& color, const char* digits) {
    constexpr float kRounding = 0.5f, kTolerance = 0.4f;
    for (size_t i = 0; i < 3; i++) {
        int kept = digits[i] <= '9' ? digits[i] - '0' : digits[i] - 'a' + 10;
        // Rounding can shift the kept digit by 0.5, which leaves 0.4 for a real change: against a
        // kept 7, 7.8 is near and 8 is not.
        if (std::abs(color[i] - float(kept)) > kRounding + kTolerance) return false;
    }
    return true;
}

}  // namespace

Looks::Looks(std::filesystem::path file)
    : file_(std::move(file)), accepts_(std::getenv("ACCEPT")), exists_(exists(file_)) {
    std::ifstream in(file_);
    for (Line line; in >> line.name >> line.colors;) lines_.push_back(line);
}

void Looks::Check(const std::string& name, const Pixels& picture) {
    if (!exists_ && !accepts_) return;
    std::vector<Color> colors = MeanColors(picture);
    auto line = std::ranges::find_if(lines_, [&](const Line& other) { return other.name == name; });
    if (accepts_) {
        if (line == lines_.end()) line = lines_.insert(line, {name, ""});
        line->colors = ToDigits(colors);
        return Write();
    }
    if (line == lines_.end())
        throw MorvoException("this picture was not accepted yet (ACCEPT=1 accepts it)");
    if (line->colors.size() != colors.size() * 3)
        throw MorvoException("it had another size (ACCEPT=1 accepts it)");

    // Rounds up, because MeanColors also counts a partial column. With 12 columns, area 14 starts
    // at pixel 80,40.
    int columns = (picture.width + kBlock - 1) / kBlock;
    std::string places;
    size_t count = 0;
    for (size_t i = 0; i < colors.size(); i++) {
        if (IsNear(colors[i], &line->colors[i * 3])) continue;
        if (count++ < 5)
            places += fmt::format(" {},{}", int(i) % columns * kBlock, int(i) / columns * kBlock);
    }
    constexpr size_t kFew = 50;  // one area in 50 can change, because people walk past
    // The division rounds down: of 192 areas 3 may differ, and of fewer than 50 none may.
    if (count > colors.size() / kFew)
        throw MorvoException(
            fmt::format("{} of {} parts look different, from pixel{} on: see it "
                        "(KEEP=FOLDER), then ACCEPT=1 accepts it",
                        count, colors.size(), places));
}

void Looks::Write() const {
    std::ofstream out(file_);
    for (const Line& line : lines_) out << line.name << ' ' << line.colors << '\n';
    if (!out.flush()) throw MorvoException("cannot write " + file_.string());
}

}  // namespace morvo
