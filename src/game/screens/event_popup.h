#pragma once
#include "game/screens/open.h"

namespace game {

// MakeEvent of open.h for news without a row in the table: the kind (EventMessageData::type),
// title and text apart, so that each may contain "&".
SubFormRef MakeEvent(int kind, std::string_view title, std::string_view text,
                     bool isFullScreen = false, std::string_view arg = "",
                     std::vector<int> scr = {}, std::vector<Entity*> entity = {});

}  // namespace game
