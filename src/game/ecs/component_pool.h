#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

#include "host/pages.h"

namespace game {

// Call OrderPools after a realm has ended. Then the components of the next realm lie in memory in
// the order of their creation, and it loads twice as fast.
inline std::vector<void (*)()>& PoolOrders() {
    static auto& orders = *new std::vector<void (*)()>;
    return orders;
}
inline void OrderPools() {
    for (auto order : PoolOrders()) order();
}

// Takes memory that is never given back. It uses large pages: each update visits all entities, and
// with small pages most of the time would be spent on address translation. `size` is a power of
// two, and the address is a multiple of it.
inline void* TakeLargePages(size_t size) {
    constexpr size_t kPage = 2 << 20;
    static char *next = nullptr, *end = nullptr;
    next += -reinterpret_cast<uintptr_t>(next) & (size - 1);
    if (next + size > end) {
        size_t taken = std::max(size, kPage);
        next = static_cast<char*>(::operator new(taken, std::align_val_t(taken)));
        end = next + taken;
        Pages::PreferLarge(next, taken);
    }
    return std::exchange(next, next + size);
}

// All components of one type, or lists of them, that any world uses. Their addresses do not change.
// A released component is destroyed, and the place that became free last is used first. Components
// without fields are all the same object.
template <class T>
class ComponentPool {
  public:
    static T* New(T&& component) { return Make(std::move(component)); }
    static T* New() { return Make(); }  // with its default values
    static void Release(void* component) {
        if constexpr (!std::is_empty_v<T>) {
            static_cast<T*>(component)->~T();
            Get().free_.push_back(static_cast<Place*>(component));
        }
    }

  private:
    template <class... Component>
    static T* Make(Component&&... component) {
        if constexpr (std::is_empty_v<T>) {
            static T marker;
            return &marker;
        } else {
            ComponentPool& pool = Get();
            if (pool.free_.empty()) pool.Grow();
            Place* place = pool.free_.back();
            T* made = new (place) T(std::forward<Component>(component)...);
            pool.free_.pop_back();
            return made;
        }
    }

    struct alignas(T) Place {
        char bytes[sizeof(T)];
    };
    // The address of a chunk is a multiple of its size, so the chunk of a place can be found from
    // the address.
    static constexpr size_t kSize = std::bit_ceil(sizeof(T) * 256);
    static constexpr size_t kPlaces = (kSize - alignof(T)) / (sizeof(T) + 1);
    struct alignas(kSize) Chunk {
        std::array<Place, kPlaces> places;
        std::array<bool, kPlaces> isFree;  // only used while the pool is being ordered
    };
    static_assert(sizeof(Chunk) == kSize);

    ComponentPool() {
        PoolOrders().push_back([] { Get().Order(); });
    }
    static ComponentPool& Get() {
        static ComponentPool& pool = *new ComponentPool;  // exists longer than all worlds
        return pool;
    }
    void Grow() {
        chunks_.push_back(new (TakeLargePages(kSize)) Chunk);
        chunks_.back()->isFree.fill(true);
        Gather(*chunks_.back());
    }
    void Order() {
        for (Place* place : free_) {
            auto& chunk = *reinterpret_cast<Chunk*>(reinterpret_cast<uintptr_t>(place) & -kSize);
            chunk.isFree[size_t(place - chunk.places.data())] = true;
        }
        free_.clear();
        for (size_t i = chunks_.size(); i-- > 0;) Gather(*chunks_[i]);
    }
    void Gather(Chunk& chunk) {
        for (size_t i = kPlaces; i-- > 0;)
            if (std::exchange(chunk.isFree[i], false)) free_.push_back(&chunk.places[i]);
    }

    std::vector<Chunk*> chunks_;
    std::vector<Place*> free_;
};

}  // namespace game
