#pragma once

// Room for the small objects behind pictures that last a moment: balloons, gauges, effects, shots.
// Thousands come in a day. No address serves twice, so a pointer may be kept for ever; but once all
// in a block of them are gone, its memory goes back to the system, and its addresses show a few
// shared pages that are full of destroyed entities.
namespace game::PictureStorage {

void* Take();
void Leave(void* entity);  // by now it is destroyed, and like all others that are

}  // namespace game::PictureStorage
