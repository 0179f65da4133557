#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"

namespace game {
struct ItemData;

// What residents and guests do alike in a shop: take something off a shelf, stand in line at the
// register, put it down there and pay with coins on the floor, which the town gathers.
namespace Ai {

// A customer's way through a shop, as far as others see it: the line sends the first one from
// kQueueing to kFirst, whoever serves him from kWaiting to kServed.
namespace ShopPhase {
enum : int32_t { kTaking = 4, kQueueing, kFirst, kWaiting, kServed, kLaidDown, kPaying, kPaid };
}

// A clerk, or whoever receives guests: once called he runs to his place.
namespace HostPhase {
enum : int32_t { kRuns, kInPlace };
}

Entity* RegisterIn(const Entity* land);
Entity* EntranceOf(const Entity* land);
Entity* GoodsOn(const Entity& shelf);  // the first pile on it
bool ServesItself(const Entity* counter);
Entity* ClerkOf(const Entity& counter, const Entity& land);  // who stands there, else the owner
bool IsAtWork(const Entity& clerk);                          // at a register
bool AwaitsClerk(const Entity* customer);

Entity* TakeOne(Entity& pile);               // the last one is the pile itself
void TakeAlong(Entity& e, Entity& product);  // hidden, in his hands
void LayOnCounter(Entity& product, const Entity& counter);
void DropCoins(const Entity& e, const ItemData& coin, int num);

void WalkToCounter(Entity& e, const Entity& counter);
void GoToCounter(Entity& e, const Entity& counter);    // and stand in line
void TakeToCounter(Entity& e, const Entity& counter);  // … with what he has just chosen
void LeaveLine(Entity& e);                             // at once, whatever he was about

// Somebody has come to the head of the line, calls a clerk, or wants to see the king.
void OnArrivedAtQueue(Entity* customer);
void OnBillingCall(Entity* customer, Entity* clerk);
void OnKingCall(Entity* guest, Entity* host);

}  // namespace Ai
}  // namespace game
