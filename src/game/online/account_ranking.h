#pragma once
#include <string>

#include "game/game.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

// Rankings on the pages of the service, for players with an account.
namespace game::RankingForm {

enum Proc {
    PROC_TYPE_OPEN = 10,  // shows the ranking
    PROC_TYPE_OPEN_ALL,   // has no meaning yet, like PROC_TYPE_SET_OPEN_ALL
    PROC_TYPE_SET = 20,   // registers the score,
    PROC_TYPE_SET_VIEW,   // … and shows the player's place
    PROC_TYPE_SET_OPEN,   // … or the whole ranking
    PROC_TYPE_SET_OPEN_ALL,
};
// `type` is the number of the ranking. Without an account no score is registered. If the player's
// place could not be shown, it is kept for the next PROC_TYPE_SET_VIEW.
void DoProcRanking(int proc, const std::string& type, const std::string& value);
void OpenAllRankPage();  // all rankings

// A touch does what the last drawn button was for.
void DrawButton(Graphics& g, int x, int y, int type, const std::string& value, int proc);
bool OnTouchEvent(const TouchEvent& e);  // false: the touch was for the button

}  // namespace game::RankingForm
