#pragma once

#include "base/interface_base.h"
#include "base/text.h"
#include "graphics/color_f.h"

namespace morvo {

// Start values for fields that are colours: 0xAARRGGBB as a decimal number
inline void ReadStartValue(std::string_view text, ColorF& field) {
    field = ArgbToColor(ParseInt(text));
}

}  // namespace morvo
