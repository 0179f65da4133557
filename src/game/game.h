#pragma once

// The game lives in `game` and sees the names of the framework below it.
namespace morvo {
namespace Lib {}
}  // namespace morvo
namespace game {
using namespace morvo;
namespace Lib {
using namespace morvo::Lib;
}
}  // namespace game
