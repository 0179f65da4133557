#pragma once
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/filter.h"
#include "game/ecs/signal.h"

namespace game {

// The entities of a world that match a filter, in the order in which they came in; it follows every
// change at once. Walk it directly: entities that leave meanwhile are skipped, new ones are met at
// the end. Its first member is `entity()`, where a world holds only one of a kind.
class Subset {
  public:
    explicit Subset(const ComponentFilter& filter) : filter_(filter) {}

    class Iterator {
      public:
        Iterator(const std::vector<Entity*>& members, size_t at) : members_(members), at_(at) {
            Skip();
        }
        Entity& operator*() const { return *members_[at_]; }
        Iterator& operator++() { return ++at_, Skip(), *this; }
        bool operator!=(std::nullptr_t) const { return at_ < members_.size(); }

      private:
        void Skip() {
            while (at_ < members_.size() && !members_[at_]) at_++;
        }
        const std::vector<Entity*>& members_;
        size_t at_;
    };
    Iterator begin() const { return {members_, 0}; }
    std::nullptr_t end() const { return nullptr; }

    int count() const { return count_; }
    Entity* entity() const;
    Entities ToList() const;
    bool Contains(const Entity& entity) const;
    const ComponentFilter& filter() const { return filter_; }
    std::string ToString() const;

    // Told for every component that a member gains or loses, not only when it comes in.
    Signal<Entity*, int /*componentType*/, void* /*component*/> OnEntityAdded;
    Signal<Entity*, int /*componentType*/, void* /*component*/> OnEntityRemoved;

  private:
    friend class EntityManager;

    ComponentFilter filter_;
    std::vector<Entity*> members_;  // null where one has left
    int count_ = 0;
};

}  // namespace game
