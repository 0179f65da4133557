/*
 * Decodes Shift_JIS byte by byte: a lead byte takes the next byte with it and is looked up in a
 * table, other bytes are converted alone.
 */
#include "base/shift_jis.h"

#include "base/text.h"

namespace morvo {
namespace {

constexpr int kFirstTrail = 0x40, kRow = 0xFD - kFirstTrail;

constexpr char16_t kPairs[] =
#include "base/shift_jis_table.inc"
    ;
// 31 rows for the leads 81 to 9F and 11 for E0 to EA, each with 189 trails from 40 to FC.
static_assert(std::size(kPairs) == 42 * kRow + 1);

char32_t DecodePair(int lead, int trail) {
    if (trail < kFirstTrail || trail >= kFirstTrail + kRow) return 0;
    // Closes the gap between 9F and E0: lead 9F is row 30, lead E0 is row 31.
    int row = lead < 0xA0 ? lead - 0x81 : lead - 0xE0 + (0xA0 - 0x81);
    return kPairs[row * kRow + trail - kFirstTrail];
}

char32_t DecodeSingle(int byte) {
    if (byte < 0x80) return char32_t(byte);
    // B1 gives U+FF71.
    return byte >= 0xA1 && byte <= 0xDF ? char32_t(byte - 0xA1 + 0xFF61)
                                        : 0;  // half-width katakana
}

}  // namespace

std::string DecodeShiftJis(std::string_view bytes) {
    std::string text;
    for (size_t i = 0; i < bytes.size(); i++) {
        // char may be signed, so without the cast bytes from 80 on could be negative.
        int byte = uint8_t(bytes[i]);
        bool lead = (byte >= 0x81 && byte <= 0x9F) || (byte >= 0xE0 && byte <= 0xEA);
        if (!lead)
            AppendCodePoint(text, DecodeSingle(byte));
        else if (i + 1 == bytes.size())
            AppendCodePoint(text, 0xFFFD);
        else
            AppendCodePoint(text, DecodePair(byte, uint8_t(bytes[++i])));
    }
    return text;
}

}  // namespace morvo
