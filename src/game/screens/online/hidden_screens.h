#pragma once
#include <functional>

#include "game/screens/screen_ref.h"
#include "io/stream.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

// Screens that are not reachable in the game. The developers' menu opens them.
namespace game {

SubFormRef CreateMatch();  // realms of other players
// Stores the player's own realm and opens another one. False: the other one is damaged, and nothing
// has changed.
bool GoOnWith(const Bytes& realm);
bool GoHome();  // back to the player's own realm
// The ranking of best scores of all players. It can start with any of its pages.
enum RankState { STATE_TOP, STATE_RANK_MENU, STATE_RANK, STATE_MY_RANK };
SubFormRef CreateRank(RankState state = STATE_TOP);
SubFormRef CreateNews();            // news from the service
SubFormRef CreatePlayBonus();       // diamonds for the hours that friends have played
SubFormRef CreateNewFriendBonus();  // … and for each new friend
SubFormRef CreateLanguagePack();    // choice of a language, or a file for translators
// A button that opens it, for any screen. Its middle is at a point, or at a corner or edge of the
// view (Graphics::ANCHOR_…). `onChange` is called when the player has chosen another language.
void DrawLanguageButton(morvo::Graphics& g, int x, int y, std::function<void()> onChange);
void DrawLanguageButton(morvo::Graphics& g, int anchor, std::function<void()> onChange);
bool OnLanguageButton(const morvo::TouchEvent& event);  // false: the touch was for this button

}  // namespace game
