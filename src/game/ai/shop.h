#pragma once
#include "game/ecs/entity.h"

namespace game {
struct ItemData;

// Steps that residents and guests share in a shop. They take something from a shelf, stand in line
// at the register, put it down there and leave coins on the floor, which the town collects.
namespace Ai {

// Phases of a customer that other code sets: the line moves its first customer from kQueueing to
// kFirst, the clerk moves a customer from kWaiting to kServed.
namespace ShopPhase {
enum : int32_t { kTaking = 4, kQueueing, kFirst, kWaiting, kServed, kLaidDown, kPaying, kPaid };
}

// Phases of a clerk or a host, who runs to the counter or the throne when called.
namespace HostPhase {
enum : int32_t { kRuns, kInPlace };
}

Entity* RegisterIn(const Entity* land);
Entity* EntranceOf(const Entity* land);
Entity* GoodsOn(const Entity& shelf);  // the first pile on it
int RoomOn(const Entity& shelf);       // the number of pieces that fit there
bool ServesItself(const Entity* counter);
Entity* ClerkOf(const Entity& counter, const Entity& land);  // who stands there, else the owner
bool IsAtWork(const Entity& clerk);                          // at a register
bool AwaitsClerk(const Entity* customer);

bool CanGuestsFind(const Entity& land);  // from a port, from one signpost or door to the next

Entity* TakeOne(Entity& pile);               // the last piece is the pile itself
void TakeAlong(Entity& e, Entity& product);  // hidden: the customer carries it
void LayOnCounter(Entity& product, const Entity& counter);
void DropCoins(const Entity& e, const ItemData& coin, int num);

void WalkToCounter(Entity& e, const Entity& counter);
void GoToCounter(Entity& e, const Entity& counter);    // and stand in line
void TakeToCounter(Entity& e, const Entity& counter);  // … with the goods just chosen
void LeaveLine(Entity& e);                             // at once, in any phase

// For a customer who has reached the head of the line, calls a clerk, or wants to see the king.
void OnArrivedAtQueue(Entity* customer);
void OnBillingCall(Entity* customer, Entity* clerk);
void OnKingCall(Entity* guest, Entity* host);

}  // namespace Ai
}  // namespace game
