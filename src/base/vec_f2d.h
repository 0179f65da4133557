#pragma once

#include "base/coordinate.h"

namespace morvo {

using VecF2D = Vector2D<float>;

}  // namespace morvo
