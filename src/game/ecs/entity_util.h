// Part of the kit: the types of this game describe their saved fields in Saved() (save_fields.h).
#pragma once
#include <memory>

#include "game/ecs/save_stream.h"

// Writes and reads single entities and components. An entity that no longer exists is read as null.
namespace game {
namespace EntityUtil {

inline void SerializeEntityRef(SaveWriter& out, Entity* e) { out(e); }
inline Entity* DeserializeEntityRef(SaveReader& in) {
    Entity* e = nullptr;
    in(e);
    return e;
}

// The same for containers. A list that was never written is read as an empty one.
template <class References>
References Deserialize(SaveReader& in) {
    References references;
    in(references);
    return references;
}
inline void SerializeEntityList(SaveWriter& out, const Entities& list) { out(list); }
inline Entities DeserializeEntityList(SaveReader& in) { return Deserialize<Entities>(in); }
inline void SerializeEntityRefArray(SaveWriter& out, const Entities& array) { out(array); }
inline Entities DeserializeEntityRefArray(SaveReader& in) { return Deserialize<Entities>(in); }
inline void SerializeEntityQueue(SaveWriter& out, const std::deque<Entity*>& queue) { out(queue); }
inline std::deque<Entity*> DeserializeEntityQueue(SaveReader& in) {
    return Deserialize<std::deque<Entity*>>(in);
}
inline void SerializeEntityHashSet(SaveWriter& out, const OrderedSet<Entity*>& set) { out(set); }
inline OrderedSet<Entity*> DeserializeEntityHashSet(SaveReader& in) {
    return Deserialize<OrderedSet<Entity*>>(in);
}
// Rows can have different lengths
void SerializeEntityRefDoubleArray(SaveWriter& out, const List<Entities>& rows);
List<Entities> DeserializeEntityRefDoubleArray(SaveReader& in);

// A component, after the number of its type.
void SerializeComponent(SaveWriter& out, int componentType, void* component);
struct AnyComponent {
    int type = -1;
    std::shared_ptr<void> component;  // its class depends on that number
};
AnyComponent DeserializeComponent(SaveReader& in);

}  // namespace EntityUtil

namespace ComponentFactory {
std::shared_ptr<void> Create(int componentType);  // with default values; null: no such type
}

}  // namespace game
