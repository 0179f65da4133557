// Part of the kit: this game does not call it.
#pragma once
#include <map>
#include <unordered_map>

#include "base/list.h"
#include "base/list_util.h"
#include "base/rect.h"
#include "game/game.h"

namespace game {

struct IBspObject {
    virtual ~IBspObject() = default;
    virtual bool GetBspRect(RectF& rect) const = 0;  // false: it covers no area
};

// Finds objects by place. Each object is listed in all the buckets that its rectangle touches.
template <class T>
class BspMap {
  public:
    BspMap(int bucketWidth, int bucketHeight) : width_(bucketWidth), height_(bucketHeight) {}

    int Count() const { return int(objects_.size()); }
    T& operator[](int index) const { return *objects_[index]; }

    void Add(T& object) {
        RectF rect;
        if (ranges_.contains(&object) || !object.GetBspRect(rect)) return;
        objects_.push_back(&object);
        Enter(object, RangeOf(rect));
    }
    void Remove(T& object) {
        if (!ranges_.contains(&object)) return;
        Leave(object);
        std::erase(objects_, &object);
    }
    // Call it after the object has moved.
    void Update(T& object) {
        auto known = ranges_.find(&object);
        if (known == ranges_.end()) return Add(object);
        RectF rect;
        if (!object.GetBspRect(rect) || known->second == RangeOf(rect)) return;
        Leave(object);
        Enter(object, RangeOf(rect));
    }
    // All objects in the buckets of that rectangle, each one once.
    List<T*> GetRange(const RectF& rect) const {
        List<T*> found;
        ForEachBucket(RangeOf(rect), [&](int x, int y) {
            if (auto bucket = buckets_.find({x, y}); bucket != buckets_.end())
                for (T* object : bucket->second) AddIfNotContains(found, object);
        });
        return found;
    }

  private:
    struct Range {
        int x1, y1, x2, y2;
        bool operator==(const Range&) const = default;
    };
    Range RangeOf(const RectF& r) const {
        return {int(r.x) / width_, int(r.y) / height_, int(r.x + r.width - 1) / width_,
                int(r.y + r.height - 1) / height_};
    }
    static void ForEachBucket(const Range& range, auto visit) {
        for (int y = range.y1; y <= range.y2; y++)
            for (int x = range.x1; x <= range.x2; x++) visit(x, y);
    }
    void Enter(T& object, const Range& range) {
        ranges_[&object] = range;
        ForEachBucket(range, [&](int x, int y) { buckets_[{x, y}].push_back(&object); });
    }
    void Leave(T& object) {
        ForEachBucket(ranges_[&object], [&](int x, int y) {
            std::erase(buckets_[{x, y}], &object);
        });
        ranges_.erase(&object);
    }

    const int width_, height_;
    List<T*> objects_;
    std::unordered_map<T*, Range> ranges_;
    std::map<std::pair<int, int>, List<T*>> buckets_;
};

}  // namespace game
