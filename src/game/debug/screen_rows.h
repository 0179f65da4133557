#pragma once
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu that open a screen with example data.
constexpr const char* GAIN_NAMES[] = {"Coin",     "Point", "Chip", "Item",
                                      "valuable", "Equip", "Skill"};
constexpr const char* DEPARTURE_MODE_NAMES[] = {"派遣", "調査", "討伐"};

void OpenScreen(DebugForm& menu, int type);
void ShowEventMessage(DebugForm& menu, int id);
void ShowHighscore(DebugForm& menu, const Keys& keys);
void ShowGain(DebugForm& menu, int kind);
void OpenTestBox(DebugForm& menu, const Keys& keys);
void ShowDeparture(DebugForm& menu, int mode);
void ThankFriend(DebugForm& menu, const Keys& keys);       // the owner of a character that is here
void SharePhoto(DebugForm& menu, int shopItem);            // with the present for sharing
void ShowSmallWindows(DebugForm& menu, const Keys& keys);  // those that need no data of the game

}  // namespace game
