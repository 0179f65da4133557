#pragma once
#include <functional>

#include "game/screens/screen_ref.h"
#include "io/stream.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

// Screens that nothing in the game leads to; the developers' menu opens them.
namespace game {

SubFormRef CreateMatch();  // realms of other players
// The own realm is put aside; false if the other one is damaged, then it goes on.
bool GoOnWith(const Bytes& realm);
bool GoHome();  // to the own one
// The best score among everybody's. It can begin with any of its pages.
enum RankState { STATE_TOP, STATE_RANK_MENU, STATE_RANK, STATE_MY_RANK };
SubFormRef CreateRank(RankState state = STATE_TOP);
SubFormRef CreateNews();            // that the service has
SubFormRef CreatePlayBonus();       // diamonds for the hours that friends have played
SubFormRef CreateNewFriendBonus();  // … and for each that is new
SubFormRef CreateLanguagePack();    // another language, or a file for translators
// A button that opens it, for any screen, with its middle at a point or at a corner or edge of the
// view (Graphics::ANCHOR_…). `onChange` is called when another language was chosen.
void DrawLanguageButton(morvo::Graphics& g, int x, int y, std::function<void()> onChange);
void DrawLanguageButton(morvo::Graphics& g, int anchor, std::function<void()> onChange);
bool OnLanguageButton(const morvo::TouchEvent& event);  // false: it was for this button

}  // namespace game
