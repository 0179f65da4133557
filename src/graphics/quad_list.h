#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "graphics/mesh_record.h"
#include "host/gpu.h"

namespace morvo {

// The position of a quad in the drawing order: sorted by layer, then by render queue, then by
// depth. Equal ones keep their order.
inline int64_t DrawOrder(int layer, int depth, int queue = 0) {
    return int64_t(layer) * (int64_t(1) << 40) + int64_t(queue) * (1 << 24) + depth;
}

// Quads in the order of their calls. Sorted lists can be merged.
class QuadList {
  public:
    struct Item {
        int64_t order;
        uint32_t quad, state;
    };

    // Returns the four corners, in the order of the outline. Fill them immediately.
    Gpu::Vertex* Add(const Gpu::Batch& state, int64_t order);
    void Clear();
    void Sort();  // stable

    std::span<const Item> Items() const { return items_; }
    const Gpu::Vertex* Corners(const Item& item) const { return &vertices_[4 * size_t(item.quad)]; }
    const Gpu::Batch& GetState(const Item& item) const { return states_[item.state]; }

    void BeginRecord();
    std::shared_ptr<MeshRecord> EndRecord();  // null if no record was started
    void RemoveDeleted();                     // those that were deleted through records

    // Keeps a texture as long as the list has quads with it.
    void Hold(std::shared_ptr<const void> texture) {
        held_.push_back({CountQuads(), std::move(texture)});
    }

  private:
    struct Held {
        uint32_t quad;  // the first one with this texture
        std::shared_ptr<const void> texture;
    };

    uint32_t CountQuads() const { return uint32_t(vertices_.size() / 4); }  // also deleted ones
    void CloseGaps();

    std::vector<Item> items_, scratch_;
    std::vector<Gpu::Vertex> vertices_;
    std::vector<Gpu::Batch> states_;  // quads with equal states can be drawn together
    std::vector<Held> held_;
    std::shared_ptr<MeshRecord::Layer> records_;
    std::optional<uint32_t> recordBegin_;
};

// The data for one call of the graphics processor: quads in their final order, divided into
// batches.
class DrawBuffer {
  public:
    struct Placement {  // scales, then moves
        float x = 0, y = 0, scaleX = 1, scaleY = 1;
        int64_t depth = 0;
        bool operator==(const Placement&) const = default;
    };

    struct Layer {
        const QuadList* quads;  // sorted
        Placement place;
        const QuadList::Item* next = nullptr;  // used by Merge
    };

    void Append(const QuadList& list, const QuadList::Item& item, const Placement* placement);
    void Append(const QuadList& list);
    // If quads have the same position, those of the first layer are drawn first.
    void Merge(std::span<Layer> layers);
    void Clear();
    bool operator==(const DrawBuffer& other) const = default;

    std::vector<Gpu::Vertex> vertices;
    std::vector<Gpu::Batch> batches;
};

}  // namespace morvo
