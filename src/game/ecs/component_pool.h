#pragma once
#include <memory>
#include <new>
#include <type_traits>
#include <utility>
#include <vector>

namespace game {

// All components of one type, or lists of them, that are in use in any world. Their addresses stay;
// one that is let go is destroyed, and the place that became free last is taken first. Markers
// without fields are one object for all.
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
            static_cast<T*>(component)->~T();
            Get().free_.push_back(static_cast<Place*>(component));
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
        Place* chunk = chunks_.emplace_back(new Place[kChunk]).get();
        for (size_t i = kChunk; i-- > 0;) free_.push_back(chunk + i);
    }

    std::vector<std::unique_ptr<Place[]>> chunks_;
    std::vector<Place*> free_;
};

}  // namespace game
