#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "game/ecs/chip_revisions.h"
#include "game/ecs/entity_table.h"
#include "game/ecs/subset.h"

namespace game {
class SaveReader;
class SaveWriter;

// Creates the entities of a world, finds them by id and updates its subsets.
class EntityManager {
  public:
    explicit EntityManager(World& world) : world_(world) {}

    Entity& CreateEntity(int type, bool isDraft);
    Entity& CreatePicture();
    Entity* GetEntity(int64_t id) const;
    bool IsNullOrDestroyed(int64_t id) const { return game::IsNullOrDestroyed(GetEntity(id)); }
    void DestroyEntities(const Entities& entities, const Entity* exclude);
    void DestroyAllEntities();  // the next id will be 0
    void RemoveAllSubsets();

    // Equal filters share one subset.
    Subset& GetSubSet(const ComponentFilter& filter);
    int subsetsCount() const { return int(subsets_.size()); }
    void PrintSubsets() const;

    int entitiesCount() const { return int(byId_.size()); }
    int64_t createdEntitesNum() const { return createdEntitesNum_; }
    Entities ToList() const;  // all entities, oldest first

    // A save contains the entities that existed when UpdateSerializationEntities() was called.
    void UpdateSerializationEntities();
    void Serialize(SaveWriter& out);
    void Deserialize(SaveReader& in);
    // For complete entities in the saved state of a system, for instance drafts.
    static void WriteEntities(SaveWriter& out, std::span<Entity* const> entities);
    Entities ReadEntities(SaveReader& in, bool areDrafts);

    // Call it after a change of a chip that no component shows, for instance of its record.
    void OnChipChanged(const Entity& chip);
    ChipRevisions chipRevisions;

    void Tidy();  // call it between frames; removes empty places from the lists

  private:
    friend class Entity;
    friend class Subset;

    struct FilterHash {
        size_t operator()(const ComponentFilter& filter) const { return filter.Hash(); }
    };

    static Entity& NewLasting();
    Entity& Create(int type, int64_t id, bool isPicture = false);
    Entity::Body* BodyOfDead(int type);
    void Register(Entity& entity);
    void Unregister(Entity& entity);
    void Note(const Entity& entity);  // stores the types of its components
    void OnChanged(Entity& entity, uint64_t before, int componentType, void* component);
    void OnExchanged(Entity& entity, int componentType, void* former, void* component);
    void IndexSubsets();
    void RemoveInvalidMapChips();

    World& world_;
    int64_t createdEntitesNum_ = 0;  // the next id
    struct Member {
        Entity* entity;  // null: it was removed
        uint64_t components;
    };
    static constexpr uint32_t kBlock = 64;
    std::vector<Member> entities_;  // oldest first
    std::vector<uint64_t> blocks_;  // all types that any of kBlock members has had
    EntityTable byId_;
    Entity::Body* bodyOfDead_[2] = {};
    std::vector<Entity*> serializationEntities_;
    bool isSnapshotTaken_ = false;

    std::vector<std::unique_ptr<Subset>> subsets_;
    std::unordered_map<ComponentFilter, Subset*, FilterHash> byFilter_;
    // Index: type of component. The subsets whose filter contains it, or which listen to all
    // changes.
    std::array<std::vector<Subset*>, ComponentType::Counts> concerned_;
};

}  // namespace game
