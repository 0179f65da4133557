#pragma once
#include <optional>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/game.h"

// How characters get from one place to another. A route is a list of straight steps at the front of
// the command queue. Places are in world units.
namespace game {
class Entity;
class World;
struct SkillData;
struct TerrainData;

enum class Ground { Walk, Attack };  // Attack: for raiders, who break through
// False if no way leads there; then a balloon says so.
bool MoveStart(Entity& e, Ground ground, int toX, int toZ, int rapid, bool abort);
// Moves one update towards a place; true on arrival. Speed 0: the usual speed of the character.
bool Move(Entity& e, float x, float z, float rapid);
bool MoveVertical(Entity& e, float y, float rapid);
// The plain steps behind these two. They do not change the pace of the animation.
bool MoveBase(Entity& e, float x, float z, float rapid);  // near 0: the character's own speed
bool MoveVerticalBase(Entity& e, float y, float rapid);
// The things on these cells were moved. People who are on the way there, or queue there, follow.
void FollowThings(World& world, const morvo::Rect& from, morvo::Location step);
void Halt(Entity& e);           // removes all queued commands; the character stands on the ground
float GetMoveSpeed(Entity& e);  // also sets the pace of the animation

// What a ground chip gives. That depends on what grows there.
const TerrainData& GetTerrainData(const Entity& chip);

bool IsOnVehicle(const Entity& e);
bool IsOnFlyingVehicle(const Entity& e);
bool IsSpeedAffectedByChip(const Entity& e);  // false for those that fly
void GetOn(Entity& e, int vehicleDataId);
void GetOff(Entity& e);
void Mount(Entity& e);          // takes the mount that a stable has reserved, if any (journey.h)
void GiveBackMount(Entity& e);  // returns the mount to its stable

// Ways that many jobs need. Each is added to the queued commands.
void MoveRoute(Entity& e, int xi, int yi);
void MoveTo(Entity& e, morvo::Location cell, int dir);
void MoveToFrontOf(Entity& e, morvo::Location cell, int dir);  // and look at that cell
void DownLadder(Entity& e);                                    // from the tower on that cell
void StepBeside(Entity& e, const Entity& building);            // at once; to its front if possible
bool UseTeleportIfSatisfyConditions(Entity& e, int xi, int yi);
// Before the hall of this person's town, in world units; `center`: in the middle of its door.
std::optional<morvo::Location> SearchTownhallPosition(const Entity& e, bool center);

// Flies on an arc. Returns the number of updates that it takes; `ProjectileImpact` follows.
struct Shot {
    morvo::Vector3 start, end;
    int speed = 10;
    Entity* parent = nullptr;
    bool anim = false;
    const SkillData* skill = nullptr;
};
int FireProjectile(Entity& projectile, const Shot& shot);
int FlyToTown(Entity& resident);

}  // namespace game
