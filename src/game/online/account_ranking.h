#pragma once
#include <string>

#include "game/game.h"

namespace morvo {
class Graphics;
struct TouchEvent;
}  // namespace morvo

// High scores on the service's pages, for everybody with an account.
namespace game::RankingForm {

enum Proc {
    PROC_TYPE_OPEN = 10,  // shows the ranking
    PROC_TYPE_OPEN_ALL,   // without a meaning yet, as PROC_TYPE_SET_OPEN_ALL
    PROC_TYPE_SET = 20,   // registers the score,
    PROC_TYPE_SET_VIEW,   // … and shows the player's place
    PROC_TYPE_SET_OPEN,   // … or the whole ranking
    PROC_TYPE_SET_OPEN_ALL,
};
// `type` is the ranking's number. Without an account nothing is registered. A place that could not
// be shown is kept for the next PROC_TYPE_SET_VIEW.
void DoProcRanking(int proc, const std::string& type, const std::string& value);
void OpenAllRankPage();  // all rankings

// The button does what the last picture of it says.
void DrawButton(Graphics& g, int x, int y, int type, const std::string& value, int proc);
bool OnTouchEvent(const TouchEvent& e);  // false: it was for the button

}  // namespace game::RankingForm
