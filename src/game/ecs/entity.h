#pragma once
#include <array>
#include <cstdint>
#include <string>

#include "base/list.h"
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

namespace EntityType {
enum : int { Base = 0, MapChip = 1 };
}

// An object of a world: an id and its components, nothing else. What it does stands in the systems.
//
//     Entity& tree = world.CreateEntity();
//     tree.AddPosition({.x = 24}).AddCell({.xi = 1});
//     if (tree.hasCell()) tree.cell().xi++;
//     if (auto* human = tree.findHuman()) Greet(*human);
//
// A pointer may be kept as long as the program runs, and asked IsAlive().
// A component lives until the end of the frame in which it is removed.
class Entity {
  public:
    enum Flag : int8_t { FLAG_NOT_SERIALIZE = 1, FLAG_DESTROYED = 2 };

    int64_t id() const { return id_; }
    World& world() const { return *body_->world; }
    int type() const { return body_->type; }
    bool isDraft() const { return id_ == -1; }  // belongs to its holder, its world does not know it
    bool isDestroyed() const { return Check(FLAG_DESTROYED); }
    bool IsMapChip() const { return type() == EntityType::MapChip; }

    void On(int8_t flag) { body_->flag |= flag; }
    void Off(int8_t flag) { body_->flag &= ~flag; }
    bool Check(int8_t flag) const { return body_->flag & flag; }

    // Tells the world, takes the components away one by one, then forgets the entity.
    void Destroy();
    // For a draft that is not needed any more: no handler runs.
    void Discard();
    // The same components with the same saved fields, in any world.
    Entity& Clone(World& world, bool isDraft) const;

    // human() throws where there is none, findHuman() answers null. AddHuman() leaves a component
    // that is already there alone, Change() puts another one in its place.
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
    // Puts the skills into their slots by the rules of a skill slot; null lists leave them empty.
    Entity& AddSkill(int maxSlotNum, const List<int>* dataIds, const List<int>* invocationLevels);
    void ChangeCell(int xi, int yi);  // the caller also sends `CellChange`

    // The same by number.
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
    uint64_t components() const { return body_->components; }  // one bit for each kind present

    std::string ToString() const;

    // Its record in a save, in which entities are called by their ids.
    void SerializeComponents(SaveWriter& out) const;
    void DeserializeComponents(SaveReader& in);
    void OnDeserializedComponents();  // once all entities have been read

  private:
    friend class CellCullingSystem;
    friend class EntityManager;
    friend class Subset;

    // What an entity needs while it lives; behind it lies a slot for each kind of component. All
    // destroyed entities of a world share one, which is empty.
    struct Body {
        World* world;
        uint64_t components = 0;
        uint32_t place = 0;      // in the list of its world, which follows it if it is registered
        uint32_t seenFrame = 0;  // the last frame that shows it
        int8_t type;
        int8_t flag = 0;
        bool registered = false;
        bool isPicture = false;  // lies in PictureStorage

        void*& slot(int componentType) {
            return reinterpret_cast<void**>(this + 1)[kSlots[type][componentType]];
        }
    };
    struct FullBody;
    struct ChipBody;
    static Body* NewBody(World& world, int type);
    static Body* NewBodyOfDead(World& world, int type);  // never freed, since pointers may be kept

    Entity() = default;
    void*& SlotOf(int componentType) const { return body_->slot(componentType); }
    void* Require(int componentType) const {
        if (void* component = GetComponent(componentType)) return component;
        Missing(componentType);
    }
    [[noreturn]] void Missing(int componentType) const;
    bool CanAdd(int componentType) const;
    void Add(int componentType, void* component);  // takes over a component of the pool
    void Change(int componentType, void* component);
    void ReadComponent(int componentType, SaveReader& in);
    void Drop();                          // no handler runs
    static void ReleaseBody(void* body);  // with the components it still has
    static void ForgetPicture(void* picture);

    // Map chips are many and can hold only some kinds; the others share slot 0, which stays empty.
    static const std::array<std::array<int8_t, ComponentType::Counts>, 2> kSlots;

    Body* body_ = nullptr;
    int64_t id_ = -1;
};

using Entities = List<Entity*>;

inline bool IsAlive(const Entity* entity) { return entity && !entity->isDestroyed(); }
inline bool IsNullOrDestroyed(const Entity* entity) { return !IsAlive(entity); }

}  // namespace game
