#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "base/list.h"
#include "game/ecs/component_slots.h"
#include "game/ecs/component_type.h"
#include "game/game.h"

namespace game {
class SaveReader;
class SaveWriter;
class World;

#define X(type, ...) struct type##Component;
GAME_COMPONENTS(X)
#undef X

template <class Component>
inline constexpr int8_t ComponentTypeOf = -1;
#define X(type, ...) \
    template <>      \
    inline constexpr int8_t ComponentTypeOf<type##Component> = ComponentType::type;
GAME_COMPONENTS(X)
#undef X

// An object of a world. It has an id and components, nothing else. Its behaviour is in the systems.
//
//     Entity& tree = world.CreateEntity();
//     tree.AddPosition({.x = 24}).AddCell({.xi = 1});
//     if (tree.hasCell()) tree.cell().xi++;
//     if (auto* human = tree.findHuman()) Greet(*human);
//
// You can keep a pointer to an entity until the program ends, and ask it IsAlive().
// A component that was removed exists until the end of the frame.
class Entity {
  public:
    enum Flag : int8_t { FLAG_NOT_SERIALIZE = 1, FLAG_DESTROYED = 2 };

    int64_t id() const { return id_; }
    World& world() const { return *body_->world; }
    int type() const { return body_->type; }
    bool isDraft() const { return id_ == -1; }  // its owner holds it; it is not part of the world
    bool isDestroyed() const { return Check(FLAG_DESTROYED); }
    bool IsMapChip() const { return type() == EntityType::MapChip; }

    void On(int8_t flag) { body_->flag |= flag; }
    void Off(int8_t flag) { body_->flag &= ~flag; }
    bool Check(int8_t flag) const { return body_->flag & flag; }

    // Sends the event, removes the components one by one, and then removes the entity from the
    // world.
    void Destroy();
    // For a draft that is no longer needed. No handler runs.
    void Discard();
    // Copies the components with their saved fields, into any world.
    Entity& Clone(World& world, bool isDraft) const;

    // human() throws if there is no such component; findHuman() returns null. AddHuman() does not
    // change a component that is already there; Change() replaces it.
#define X(type, accessor, has, name)                                             \
    type##Component& accessor() const {                                          \
        return *static_cast<type##Component*>(Require(ComponentType::type));     \
    }                                                                            \
    type##Component* find##type() const {                                        \
        return static_cast<type##Component*>(GetComponent(ComponentType::type)); \
    }                                                                            \
    bool has() const { return Contains(ComponentType::type); }                   \
    Entity& Add##name(type##Component component);                                \
    Entity& Change(type##Component component);                                   \
    Entity& Remove##name() { return Remove(ComponentType::type); }
    GAME_COMPONENTS(X)
#undef X
    Entity& AddVisible();
    Entity& AddSyncAnimation();
    Entity& AddInvisible();
    Entity& AddAlly();
    // Puts the skills into their slots if the rules allow it. If the lists are null, the slots stay
    // empty.
    Entity& AddSkill(int maxSlotNum, const List<int>* dataIds, const List<int>* invocationLevels);
    void ChangeCell(int xi, int yi);  // the caller must also send `CellChange`

    // The same, by the number of the type.
    bool Contains(int componentType) const { return components() >> componentType & 1; }
    template <class... Type>
    bool ContainsAll(Type... componentTypes) const {
        return (Contains(componentTypes) && ...);
    }
    template <class... Type>
    bool ContainsAny(Type... componentTypes) const {
        return (Contains(componentTypes) || ...);
    }
    void* GetComponent(int componentType) const { return SlotOf(componentType); }
    Entity& Remove(int componentType);
    Entity& RemoveAll();
    uint64_t components() const { return body_->components; }  // one bit for each type

    std::string ToString() const;

    // The record of the entity in a save. References to other entities are saved as ids.
    void SerializeComponents(SaveWriter& out) const;
    void DeserializeComponents(SaveReader& in);
    void OnDeserializedComponents();  // call it after all entities were read

  private:
    friend class CellCullingSystem;
    friend class EntityManager;
    friend class Subset;

    // The data of a living entity. It is followed by a slot for each type of component. All
    // destroyed entities of a world share one empty body.
    struct Body {
        World* world;
        uint64_t components = 0;
        uint32_t place = 0;      // index in the world's list of registered entities
        uint32_t seenFrame = 0;  // the last frame in which it was visible
        int8_t type;
        int8_t flag = 0;
        bool registered = false;
        bool isPicture = false;  // it is in PictureStorage

        void*& slot(int componentType) {
            // For a known component this is faster than a look into the table.
            const auto& places = kSlots[componentType];
            int place = type == EntityType::Base ? places[0] : places[1];
            return reinterpret_cast<void**>(this + 1)[place];
        }
    };
    struct FullBody;
    struct ChipBody;
    static Body* NewBody(World& world, int type);
    static Body* NewBodyOfDead(World& world, int type);  // never freed: pointers may still exist

    Entity() = default;
    void*& SlotOf(int componentType) const { return body_->slot(componentType); }
    void* Require(int componentType) const {
        if (void* component = GetComponent(componentType)) return component;
        Missing(componentType);
    }
    [[noreturn]] void Missing(int componentType) const;
    bool CanAdd(int componentType) const;
    void Add(int componentType, void* component);  // the component must come from the pool
    void Change(int componentType, void* component);
    void ReadComponent(int componentType, SaveReader& in);
    void Drop();                          // no handler runs
    static void ReleaseBody(void* body);  // and the components that it still has
    static void ForgetPicture(void* picture);

    Body* body_ = nullptr;
    int64_t id_ = -1;
};

using Entities = List<Entity*>;

inline bool IsAlive(const Entity* entity) { return entity && !entity->isDestroyed(); }
inline bool IsNullOrDestroyed(const Entity* entity) { return !IsAlive(entity); }

}  // namespace game
