#pragma once

// Memory for the entities of short-lived pictures: balloons, gauges, effects, shots. There are
// thousands of them in a day. An address is never used twice, so that old pointers stay valid. When
// all entities in a block are destroyed, its memory goes back to the system. Its addresses then
// show a few shared pages with destroyed entities.
namespace game::PictureStorage {

void* Take();
void Leave(void* entity);  // call it for a destroyed entity; it then looks like all others

}  // namespace game::PictureStorage
