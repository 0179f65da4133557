#pragma once
#include "game/screens/screen_ref.h"
#include "io/stream.h"

// Screens that nothing in the game leads to; the developers' menu opens them.
namespace game {

SubFormRef CreateMatch();  // realms of other players
// The own realm is put aside; false if the other one is damaged, then it goes on.
bool GoOnWith(const Bytes& realm);
bool GoHome();                      // to the own one
SubFormRef CreateRank();            // the best score among everybody's
SubFormRef CreateNews();            // that the service has
SubFormRef CreatePlayBonus();       // diamonds for the hours that friends have played
SubFormRef CreateNewFriendBonus();  // … and for each that is new
SubFormRef CreateLanguagePack();    // another language, or a file for translators

}  // namespace game
