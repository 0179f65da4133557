#pragma once

namespace game {
class SaveReader;
class SaveWriter;

// What can be done with a component when only its number is known.
struct ComponentTraits {
    void (*release)(void*);
    void (*serialize)(SaveWriter&, void*);
    void* (*deserialize)(SaveReader&);  // a new one
    void (*onDeserialized)(void*);      // all entities are there
};
const ComponentTraits& TraitsOf(int componentType);

// A component that was taken from its entity stays whole until the world code that may still use it
// has returned; so do all those of an entity whose world ends.
void Retire(void (*release)(void*), void* object);
void ReleaseRetired();

}  // namespace game
