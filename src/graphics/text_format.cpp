/*
 * Splits a format into its four fields from left to right, then applies them to a given position
 * and anchor. An empty or absent field becomes a value that changes nothing: -1 for size and
 * anchor, op 0 for x and y.
 */
#include "graphics/text_format.h"

#include <charconv>

namespace morvo {

namespace {

// Takes the first field off the front of `text`. After the last one `text` is empty, so further
// calls give empty fields.
std::string_view NextField(std::string_view& text) {
    size_t comma = text.find(',');
    std::string_view field = text.substr(0, comma);
    text = comma == text.npos ? std::string_view() : text.substr(comma + 1);
    size_t from = field.find_first_not_of(' ');
    if (from == field.npos) return {};
    return field.substr(from, field.find_last_not_of(' ') - from + 1);
}

int ToNumber(std::string_view field) {
    // from_chars leaves this value alone if it finds no number.
    int value = -1;
    std::from_chars(field.data(), field.data() + field.size(), value);
    return value;
}

// "-5" means 5 less than before, not the position -5; "12.57" becomes '=' with 12.5.
TextFormat::Rule ToRule(std::string_view field) {
    if (field.empty()) return {};
    TextFormat::Rule rule{'=', 0};
    if (std::string_view("+-*/").find(field[0]) != std::string_view::npos)
        rule.op = field[0], field.remove_prefix(1);
    std::from_chars(field.data(), field.data() + field.size(), rule.value);
    rule.value = float(int(rule.value * 10)) / 10;  // cut off after one decimal
    return rule;
}

}  // namespace

TextFormat::TextFormat(std::string_view text) {
    font = ToNumber(NextField(text));
    x = ToRule(NextField(text));
    y = ToRule(NextField(text));
    anchor = ToNumber(NextField(text));
}

float TextFormat::Rule::Apply(float basis) const {
    switch (op) {
        case '=':
            return value;
        case '+':
            return basis + value;
        case '-':
            return basis - value;
        case '*':
            return basis * value;
        case '/':
            return value == 0 ? basis : basis / value;
        default:
            return basis;
    }
}

// Replaces only the directions that the format names: 0x12 with the format's 0x04 gives 0x14.
int TextFormat::GetAnchor(int given) const {
    constexpr int kHorizontal = 0x07, kVertical = 0x70;
    if (anchor == -1) return given;
    if (anchor & kHorizontal) given &= ~kHorizontal;
    if (anchor & kVertical) given &= ~kVertical;
    return given | anchor;
}

}  // namespace morvo
