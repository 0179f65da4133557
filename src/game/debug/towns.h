#pragma once
#include <string_view>

#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class DebugForm;
class Entity;
class World;
struct Keys;

// Realms that have come a long way already, to look at and to test with. In a play script
// `town village` begins with one, in the developers' menu each is a row.
// "hall" has its hall, and that is all. False: there is none of that name, or no room.
bool BuildTown(World& world, std::string_view name);

// A house on its plot, built and furnished at once. Its door faces down.
struct NewHouse {
    morvo::Location at;
    int plot, house;  // records of MapChip and House
    Entity& owner;
};
Entity& BuildHouse(World& world, const NewHouse& house);  // the plot

void BuildVillageHere(DebugForm& menu, const Keys& keys);
void BuildFrontierHere(DebugForm& menu, const Keys& keys);  // frontier.cpp
void PrepareFrontier(World& world);                         // around a village
void PrepareIsland(World& world);                           // no mist is left, but for the last one
void PrepareSeventhLamp(World& world);                      // all is won but for the last rings
void PrepareLastDays(World& world);                         // between five towns

// The nearest port joins the current town, with a road and signposts between them. Null: there is
// no town (harbour.cpp).
Entity* OpenHarbour(World& world);
void PaveWay(World& world, morvo::Location from, morvo::Location to);
void OpenHarbourHere(DebugForm& menu, const Keys& keys);
void CallShipNow(DebugForm& menu, const Keys& keys);  // costs nothing
void ShowGuest(DebugForm& menu, const Keys& keys);    // one who visits somebody, if any does

}  // namespace game
