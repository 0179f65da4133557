/*
 * Writes and reads lists of rows of entity references, and single components preceded by the
 * number of their type. Each reader must take the values in exactly the order in which its writer
 * puts them.
 */
#include "game/ecs/entity_util.h"

#include "game/ecs/component_table.h"
#include "game/ecs/components.h"

namespace game {

void EntityUtil::SerializeEntityRefDoubleArray(SaveWriter& out, const List<Entities>& rows) {
    // The flag says that a list follows. The reader takes false as an empty list.
    out(true, int32_t(rows.size()));
    for (const Entities& row : rows) {
        out.Count(row);
        for (Entity* e : row) out(e);
    }
}

List<Entities> EntityUtil::DeserializeEntityRefDoubleArray(SaveReader& in) {
    List<Entities> rows;
    bool present = false;
    in(present);
    if (!present) return rows;
    in.Count(rows);
    for (Entities& row : rows) {
        in.Count(row);
        for (Entity*& e : row) in(e);
    }
    return rows;
}

void EntityUtil::SerializeComponent(SaveWriter& out, int componentType, void* component) {
    out(int8_t(componentType));
    TraitsOf(componentType).serialize(out, component);
}

EntityUtil::AnyComponent EntityUtil::DeserializeComponent(SaveReader& in) {
    int8_t type = -1;
    in(type);
    // Must come before TraitsOf(), because the number comes from the save.
    in.Expect(type >= 0 && type < ComponentType::Counts, "there is no such component");
    const ComponentTraits& traits = TraitsOf(type);
    // The pointer has no class, so it carries the release function of its type along.
    return {type, {traits.deserialize(in), traits.release}};
}

std::shared_ptr<void> ComponentFactory::Create(int componentType) {
    switch (componentType) {
#define X(type, ...)          \
    case ComponentType::type: \
        return std::make_shared<type##Component>();
        GAME_COMPONENTS(X)
#undef X
    }
    return nullptr;
}

}  // namespace game
