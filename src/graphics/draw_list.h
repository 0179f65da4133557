#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "host/gpu.h"

namespace morvo {

// Where a quad stands among the others: by layer, then by depth, then as issued.
inline int64_t DrawOrder(int layer, int depth) {
    return int64_t(layer) * (int64_t(1) << 32) + depth;
}

// Quads as they were issued. Once sorted, lists can be merged.
class DrawList {
  public:
    struct Item {
        int64_t order;
        uint32_t quad, state;
    };
    using Quad = Gpu::Vertex[4];

    // The four corners are to be filled at once, around the edge.
    Gpu::Vertex* Add(const Gpu::Batch& state, int64_t order);
    void Clear();
    bool IsEmpty() const { return items_.empty(); }
    size_t Size() const { return items_.size(); }
    void Sort();  // stable

    std::span<const Item> Items() const { return items_; }
    const Gpu::Vertex* Corners(const Item& item) const { return &vertices_[4 * size_t(item.quad)]; }
    const Gpu::Batch& State(const Item& item) const { return states_[item.state]; }

    // Keeps what the quads show as long as the list holds them.
    void Hold(std::shared_ptr<const void> texture) { held_.push_back(std::move(texture)); }

  private:
    std::vector<Item> items_, scratch_;
    std::vector<Gpu::Vertex> vertices_;
    std::vector<Gpu::Batch> states_;
    std::vector<std::shared_ptr<const void>> held_;
};

// What goes to the graphics processor in one call: quads in their final order, cut into batches.
class DrawBuffer {
  public:
    struct Placement {  // scales, then moves
        float x = 0, y = 0, scaleX = 1, scaleY = 1;
        int64_t depth = 0;
        bool operator==(const Placement&) const = default;
    };

    void Append(const DrawList& list, const DrawList::Item& item, const Placement* placement);
    void Append(const DrawList& list);
    // Both sorted; where they are equal, those of `first` are drawn first.
    void Merge(const DrawList& first, const Placement& firstPlacement, const DrawList& then,
               const Placement& thenPlacement);
    void Clear();

    std::vector<Gpu::Vertex> vertices;
    std::vector<Gpu::Batch> batches;
};

}  // namespace morvo
