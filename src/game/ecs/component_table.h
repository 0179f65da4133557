#pragma once

namespace game {
class SaveReader;
class SaveWriter;

// What can be done with a component of which only the number is known.
struct ComponentTraits {
    void (*release)(void*);
    void (*serialize)(SaveWriter&, void*);
    void* (*deserialize)(SaveReader&);  // a new one
    void (*onDeserialized)(void*);      // all entities are there
};
const ComponentTraits& TraitsOf(int componentType);

// A component that was taken from its entity stays whole until the world code that may still use it
// has returned.
void RetireComponent(int componentType, void* component);
void ReleaseRetiredComponents();

}  // namespace game
