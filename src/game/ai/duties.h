#pragma once
#include <cstdint>

#include "game/game.h"

// Who is free? A duty (a party, a survey, a post …) keeps people from other calls, and they return
// to it after any other work. All code that looks for people, and the screens that offer them, ask
// here. The table is in duties.cpp.
namespace game {
class Entity;

namespace Ai {

// What people may be called to. Tables hold several calls in one number.
enum Call : uint32_t {
    kToBuild = 1,             // a building site
    kToFarm = 1 << 1,         // a field
    kToRescue = 1 << 2,       // somebody wounded
    kToFight = 1 << 3,        // a monster nearby
    kToServe = 1 << 4,        // a customer, or a guest of the king
    kToBed = 1 << 5,          // in the evening
    kToBath = 1 << 6,         // a little hurt
    kToHospital = 1 << 7,     // badly hurt
    kToOwnWork = 1 << 8,      // work that people find by themselves
    kToWorkshop = 1 << 9,     // his own, in the morning
    kBackToPost = 1 << 10,    // to the post that the person has
    kToNewPost = 1 << 11,     // a tower, a cart or a mine
    kToLaboratory = 1 << 12,  // a post, too
    kToParty = 1 << 13,       // against a boss or into a cave
    kToHelpParty = 1 << 14,   // … as the ruler or the character of a friend
    kToExplore = 1 << 15,
    kToSurvey = 1 << 16,
    kToStudy = 1 << 17,
    kToLeave = 1 << 18,  // the town, for good
};

// Why this person cannot come, in words for the player; null: the person can. Changes nothing.
const char* WhyNot(const Entity& person, Call call);
inline constexpr char kBusy[] = "今はほかの仕事があります";  // the reason if it is a task or post
inline bool IsFree(const Entity& person, Call call) { return !WhyNot(person, call); }

bool HasFree(const Entity& town, bool (*fits)(const Entity& resident));  // somebody without a task

int TaskOf(const Entity& person);  // the state that his first duty asks for; 0: he has none
// Makes the first duty the state to which the person returns. Call it when a duty begins or ends.
void FollowDuty(Entity& person, int otherwise = 0);
// The building where this person works, if it is of this category (MapChipData::CATEGORY_…).
Entity* PostIn(const Entity& person, int category);

}  // namespace Ai
}  // namespace game
