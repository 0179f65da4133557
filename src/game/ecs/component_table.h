#pragma once

namespace game {
class SaveReader;
class SaveWriter;

// Functions for a component if only the number of its type is known.
struct ComponentTraits {
    void (*release)(void*);
    void (*serialize)(SaveWriter&, void*);
    void* (*deserialize)(SaveReader&);  // returns a new one
    void (*onDeserialized)(void*);      // after all entities were read
};
const ComponentTraits& TraitsOf(int componentType);

// A component that was removed stays valid until the running code of the world has returned,
// because that code may still use it. The same is true for all components of an entity whose world
// ends.
void Retire(void (*release)(void*), void* object);
void ReleaseRetired();

}  // namespace game
