#pragma once
#include <functional>
#include <string_view>

namespace morvo {
class Graphics;
}
namespace game {
class GameFriend;
class SubForm;

// What the screens of friends share.

// Asks who they are and whom they have sent. `then` hears whether the list came: the characters may
// be missing all the same.
void FetchFriends(SubForm& screen, std::function<void(bool came)> then);

// A friend in a cell of 40 by 45: whom he has sent, and his name below. There is room for a number
// in the upper right corner.
void DrawFriendCell(morvo::Graphics& g, int x, int y, std::string_view name, GameFriend* sent,
                    int frame);

}  // namespace game
