#pragma once
#include <functional>
#include <string>
#include <string_view>

namespace morvo {
class Graphics;
}
namespace game {
class GameFriend;
class SubForm;

// Functions that several friend screens use.

// Loads the list of friends and their characters. Some characters may be missing. If the list does
// not arrive, the player reads why, and the screen closes.
void FetchFriends(SubForm& screen, std::function<void()> then);

// A friend in a cell of 40 × 45 pixels: the character, and the name below. There is space for a
// number in the upper right corner.
void DrawFriendCell(morvo::Graphics& g, int x, int y, std::string_view name, GameFriend* sent,
                    int frame);

// Lists of friends have pages with three rows of five cells.
struct FriendPages {
    static constexpr int kCells = 15, kPages = 2;
    int page = 0;

    void Turn(int step) { page = (page + kPages + step) % kPages; }
    size_t IndexOf(int cell) const { return size_t(cell + page * kCells); }
    std::string Title() const;
    void DrawArrows(morvo::Graphics& g, int frame) const;
};

}  // namespace game
