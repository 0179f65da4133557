#pragma once
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "game/ecs/subset.h"

namespace morvo {
class InputStream;
class OutputStream;
}  // namespace morvo

namespace game {

// Makes the entities of a world, finds them by id and keeps its subsets.
class EntityManager {
  public:
    explicit EntityManager(World& world) : world_(world) {}

    Entity& CreateEntity(int type, bool isDraft);
    Entity* GetEntity(int64_t id) const;
    bool IsNullOrDestroyed(int64_t id) const { return game::IsNullOrDestroyed(GetEntity(id)); }
    void DestroyAllEntities();

    Subset& GetSubSet(const ComponentFilter& filter);

    int entitiesCount() const;
    int subsetsCount() const { return int(subsets_.size()); }
    int64_t createdEntitesNum() const { return createdEntitesNum_; }
    void PrintSubsets() const;

    // A save holds the entities of the last UpdateSerializationEntities().
    void UpdateSerializationEntities();
    void Serialize(morvo::OutputStream& stream);
    void Deserialize(morvo::InputStream& stream);

  private:
    friend class Entity;

    World& world_;
    int64_t createdEntitesNum_ = 0;  // the next id
    std::vector<std::unique_ptr<Subset>> subsets_;
};

}  // namespace game
