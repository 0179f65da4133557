#pragma once
#include <string_view>

#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class DebugForm;
class Entity;
class World;
struct Keys;

// Prepared realms for development and tests. A play script starts with one by `town village`. In
// the developer menu each has a row.
// "hall" only has a town hall. False: there is no town of that name, or no room for it.
bool BuildTown(World& world, std::string_view name);

// A house on its plot, finished and furnished immediately. Its door is on the lower side.
struct NewHouse {
    morvo::Location at;
    int plot, house;  // ids in mapChipData and houseData
    Entity& owner;
};
Entity& BuildHouse(World& world, const NewHouse& house);  // returns the plot

void BuildVillageHere(DebugForm& menu, const Keys& keys);
void BuildFrontierHere(DebugForm& menu, const Keys& keys);  // frontier.cpp
void PrepareFrontier(World& world);                         // around a village
void PrepareIsland(World& world);                           // without mist, except in one area
void PrepareSeventhLamp(World& world);                      // only the last areas are missing
void PrepareLastDays(World& world);                         // with five towns

// Connects the nearest port and the current town with a road and signposts. Null: there is no town
// (harbour.cpp).
Entity* OpenHarbour(World& world);
void PaveWay(World& world, morvo::Location from, morvo::Location to);
void OpenHarbourHere(DebugForm& menu, const Keys& keys);
void CallShipNow(DebugForm& menu, const Keys& keys);  // free of charge
void ShowGuest(DebugForm& menu, const Keys& keys);    // somebody who visits a resident, if possible

}  // namespace game
