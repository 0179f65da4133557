#pragma once
#include "game/screens/open.h"

namespace game {

// Like MakeEvent of open.h, but for messages without a row in the table. `kind` is
// EventMessageData::type. Title and text are separate, so both can contain "&".
SubFormRef MakeEvent(int kind, std::string_view title, std::string_view text,
                     bool isFullScreen = false, std::string_view arg = "",
                     std::vector<int> scr = {}, std::vector<Entity*> entity = {});

}  // namespace game
