#pragma once
#include <cstdint>

#include "game/game.h"

// Who is free? People have duties: a party, a survey, a post … A duty keeps somebody from other
// calls, and he goes back to it after everything else. All who look for people, and the screens
// that offer them, ask here; duties.cpp has the table.
namespace game {
class Entity;

namespace Ai {

// What somebody may be called to. Tables hold several in one number.
enum Call : uint32_t {
    kToBuild = 1,             // a building site
    kToFarm = 1 << 1,         // a field
    kToRescue = 1 << 2,       // somebody wounded
    kToFight = 1 << 3,        // a monster that he sees
    kToServe = 1 << 4,        // a customer, or a guest of the king
    kToBed = 1 << 5,          // in the evening
    kToBath = 1 << 6,         // a little hurt
    kToHospital = 1 << 7,     // badly hurt
    kToOwnWork = 1 << 8,      // what he finds by himself
    kToWorkshop = 1 << 9,     // his own, in the morning
    kBackToPost = 1 << 10,    // the one that he has
    kToNewPost = 1 << 11,     // a tower, a cart or a mine
    kToLaboratory = 1 << 12,  // a post, too
    kToParty = 1 << 13,       // against a boss or into a cave
    kToHelpParty = 1 << 14,   // … as the character of a friend
    kToExplore = 1 << 15,
    kToSurvey = 1 << 16,
    kToStudy = 1 << 17,
    kToLeave = 1 << 18,  // the town, for good
};

// What keeps a person from it, in words for the player; null: he may come. Changes nothing.
const char* WhyNot(const Entity& person, Call call);
inline bool IsFree(const Entity& person, Call call) { return !WhyNot(person, call); }

int TaskOf(const Entity& person);  // the state that his first duty asks for; 0: he has none
// His first duty is what he goes on with from now on. Call it when one has begun or ended.
void FollowDuty(Entity& person, int otherwise = 0);
// Where he works, if that is a building of this category (MapChipData::CATEGORY_…).
Entity* PostIn(const Entity& person, int category);

}  // namespace Ai
}  // namespace game
