#pragma once
#include <bit>
#include <cstdint>
#include <vector>

#include "game/ecs/entity.h"

namespace game {

// The place of a number in a hash table. `places` is a power of two and at least 32. Sixteen
// numbers that follow each other share a cache line, because they are mostly visited one after the
// other.
inline size_t HashPlace(uint64_t number, size_t places) {
    uint64_t block = number / 16 * 0x9E3779B97F4A7C15u;
    return (block >> (std::countl_zero(places) + 5) << 4) + number % 16;
}

// The entities of a world by their ids.
class EntityTable {
  public:
    size_t size() const { return count_; }
    void Reserve(size_t count) {
        if (count * 2 <= places_.size()) return;
        std::vector<Entity*> old(std::bit_ceil(count * 2));
        old.swap(places_);
        for (Entity* entity : old)
            if (entity) places_[PlaceOf(entity->id())] = entity;
    }
    Entity* Find(int64_t id) const { return places_[PlaceOf(id)]; }
    bool Add(Entity& entity) {  // false: the id is taken
        Reserve(count_ + 1);
        Entity*& place = places_[PlaceOf(entity.id())];
        if (place) return false;
        place = &entity;
        return ++count_;
    }
    void Remove(const Entity& entity) {
        size_t gap = PlaceOf(entity.id()), mask = places_.size() - 1;
        if (places_[gap] != &entity) return;
        count_--;
        // Closes the gap, so that entities behind it can still be found.
        for (size_t i = (gap + 1) & mask; places_[i]; i = (i + 1) & mask) {
            if (((i - Home(places_[i]->id())) & mask) < ((i - gap) & mask)) continue;
            places_[gap] = places_[i];
            gap = i;
        }
        places_[gap] = nullptr;
    }

  private:
    size_t Home(int64_t id) const { return HashPlace(uint64_t(id), places_.size()); }
    size_t PlaceOf(int64_t id) const {  // its place, or the place for it
        size_t i = Home(id);
        while (places_[i] && places_[i]->id() != id) i = (i + 1) & (places_.size() - 1);
        return i;
    }

    std::vector<Entity*> places_ = std::vector<Entity*>(1024);
    size_t count_ = 0;
};

}  // namespace game
