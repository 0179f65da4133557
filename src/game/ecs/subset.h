#pragma once
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/filter.h"
#include "game/ecs/signal.h"

namespace game {
class EntityManager;

// The entities of a world that match a filter, oldest first. Every change takes effect immediately.
// You can change entities during a loop over a subset: removed ones are skipped, new ones come at
// the end. `entity()` is the first member, for types of which a world has only one.
class Subset {
  public:
    class Iterator {
      public:
        Iterator(const std::vector<Entity*>& members) : members_(members) { Skip(); }
        Entity& operator*() const { return *members_[at_]; }
        Iterator& operator++() { return ++at_, Skip(), *this; }
        bool operator!=(std::nullptr_t) const { return at_ < members_.size(); }

      private:
        void Skip() {
            while (at_ < members_.size() && !members_[at_]) at_++;
        }
        const std::vector<Entity*>& members_;
        size_t at_ = 0;
    };
    Iterator begin() const { return members_; }
    std::nullptr_t end() const { return nullptr; }

    // A fast loop for code that runs in every update. It passes the components of the filter's
    // list, in the same order, from a flat table.
    //     movers.Each([](Entity& entity, PositionComponent& position, SpeedComponent& speed) {});
    template <class F>
    void Each(F f) {
        using Function = decltype(&F::operator());
        EachOf(f, Function());  // only its type is used: f itself can be inlined
    }

    int count() const { return count_; }
    Entity* entity() const { return count_ ? &*begin() : nullptr; }
    Entities ToList() const;
    bool Contains(const Entity& entity) const { return Find(&entity); }
    const ComponentFilter& filter() const { return filter_; }
    std::string ToString() const;

    // Calls a method (Entity*, int componentType, void* component) when an entity joins the subset,
    // and for every component that a member gains or loses …
    template <auto Method, class Receiver>
    void OnEntityAdded(Receiver* receiver) {
        added_.Add<Method>(receiver), Listen();
    }
    // … or after an entity has left.
    template <auto Method, class Receiver>
    void OnEntityRemoved(Receiver* receiver) {
        removed_.Add<Method>(receiver), Listen();
    }
    // Calls (Entity*, int componentType, void* former, void* component) when a component of any
    // entity in the world is replaced. The entity does not have to be a member.
    template <auto Method, class Receiver>
    void OnEntityComponentChanged(Receiver* receiver) {
        changed_.Add<Method>(receiver);
    }

  private:
    friend class EntityManager;

    Subset(EntityManager& manager, const ComponentFilter& filter)
        : manager_(manager), filter_(filter) {}
    Subset(const Subset&) = delete;

    void Listen();
    void Add(Entity& entity);
    bool Remove(const Entity& entity);  // false: it was not a member
    void Compact();                     // not during a loop
    void Clear();                       // no handler runs

    template <class F, class... Component>
    void EachOf(F& f, void (F::*)(Entity&, Component&...) const) {
        constexpr int8_t types[] = {ComponentTypeOf<std::remove_const_t<Component>>...};
        AskFor(types);
        for (size_t i = 0; i < members_.size(); i++)
            if (members_[i]) Visit<Component...>(f, i, std::index_sequence_for<Component...>());
    }
    template <class... Component, class F, size_t... K>
    void Visit(F& f, size_t member, std::index_sequence<K...>) {
        f(*members_[member], *static_cast<Component*>(table_[member * width_ + K])...);
    }
    void AskFor(std::span<const int8_t> types);  // throws if the filter does not start with them
    void FillRow(size_t member);
    void Renew(const Entity& entity);  // its row

    size_t Home(const Entity* entity) const;
    uint32_t* Find(const Entity* entity) const;
    void Rehash() const;

    EntityManager& manager_;
    const ComponentFilter filter_;
    std::vector<Entity*> members_;  // null: it was removed
    // Hash table: 1 + index of a member; 0: free. Empty until somebody looks for a member.
    mutable std::vector<uint32_t> places_;
    int count_ = 0;
    size_t width_ = 0;          // of the table; 0: not used yet
    std::vector<void*> table_;  // the components of each member
    Signal<Entity*, int, void*> added_, removed_;
    Signal<Entity*, int, void*, void*> changed_;
};

}  // namespace game
