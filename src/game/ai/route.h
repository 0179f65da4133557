#pragma once
#include <optional>

#include "base/coordinate.h"
#include "game/game.h"

// How characters get from one place to another. A route is a row of straight steps at the front of
// the queue of commands; places are in world units.
namespace game {
class Entity;
struct NodeGraph;
struct SkillData;
struct TerrainData;

enum class Ground { Walk, Attack };  // raiders break through
// False, and a balloon, where no way leads there.
bool MoveStart(Entity& e, Ground ground, int toX, int toZ, int rapid, bool abort);
// One update towards a place: true on arrival. A speed of 0 is the character's own.
bool Move(Entity& e, float x, float z, float rapid);
bool MoveVertical(Entity& e, float y, float rapid);
// The plain steps behind these two: the animation keeps its pace.
bool MoveBase(Entity& e, float x, float z, float rapid);  // near 0: the character's own speed
bool MoveVerticalBase(Entity& e, float y, float rapid);
void Halt(Entity& e);           // drops all that it was to do, and stands on the ground
float GetMoveSpeed(Entity& e);  // also sets the pace of the animation

// What a ground chip gives, which depends on what grows there.
const TerrainData& GetTerrainData(const Entity& chip);

bool IsOnVehicle(const Entity& e);
bool IsOnFlyingVehicle(const Entity& e);
bool IsSpeedAffectedByChip(const Entity& e);  // not up in the air
void GetOn(Entity& e, int vehicleDataId);
void GetOff(Entity& e);
void Mount(Entity& e);          // what a stable has reserved for him, if any (journey.h)
void GiveBackMount(Entity& e);  // gets off for good

// Walks that many jobs need; each is added to what somebody has to do.
void MoveRoute(Entity& e, int xi, int yi);
void MoveTo(Entity& e, morvo::Location cell, int dir);
void MoveToFrontOf(Entity& e, morvo::Location cell, int dir);  // looking at it
void DownLadder(Entity& e);                                    // from the tower on that cell
bool UseTeleportIfSatisfyConditions(Entity& e, int xi, int yi);
// Before the town hall of somebody's town, in world units; with `center` in the middle of its door.
std::optional<morvo::Location> SearchTownhallPosition(const Entity& e, bool center);

// Through the air on an arc; the answer is how many updates it takes. `ProjectileImpact` follows.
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
