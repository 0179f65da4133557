#pragma once
#include <memory>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

namespace game {

// All components of one type, or lists of them, that are in use in any world. Their addresses stay;
// one that is let go is destroyed, and the place that became free last is taken first. Once all are
// free they are taken in order again: a realm that lies in memory as it is visited loads twice as
// fast. Markers without fields are one object for all.
template <class T>
class ComponentPool {
  public:
    static T* New(T&& component) {
        if constexpr (std::is_empty_v<T>) {
            static T marker;
            return &marker;
        } else {
            ComponentPool& pool = Get();
            if (pool.free_.empty()) pool.Grow();
            Place* place = pool.free_.back();
            T* made = new (place) T(std::move(component));
            pool.free_.pop_back();
            return made;
        }
    }
    static void Release(void* component) {
        if constexpr (!std::is_empty_v<T>) {
            ComponentPool& pool = Get();
            static_cast<T*>(component)->~T();
            pool.free_.push_back(static_cast<Place*>(component));
            if (pool.free_.size() == pool.chunks_.size() * kChunk) pool.Order();
        }
    }

  private:
    struct alignas(T) Place {
        char bytes[sizeof(T)];
    };
    static constexpr size_t kChunk = 256;

    static ComponentPool& Get() {
        static ComponentPool& pool = *new ComponentPool;  // outlives all worlds
        return pool;
    }
    void Grow() {
        chunks_.emplace_back(new Place[kChunk]);
        Free(chunks_.back());
    }
    void Order() {
        free_.clear();
        for (size_t i = chunks_.size(); i-- > 0;) Free(chunks_[i]);
    }
    void Free(const std::unique_ptr<Place[]>& chunk) {
        for (size_t i = kChunk; i-- > 0;) free_.push_back(&chunk[i]);
    }

    std::vector<std::unique_ptr<Place[]>> chunks_;
    std::vector<Place*> free_;
};

}  // namespace game
