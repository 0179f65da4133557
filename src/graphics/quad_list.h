#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "graphics/mesh_record.h"
#include "host/gpu.h"

namespace morvo {

// Where a quad stands among the others: by layer, then by render queue, then by depth, then as
// issued.
inline int64_t DrawOrder(int layer, int depth, int queue = 0) {
    return int64_t(layer) * (int64_t(1) << 40) + int64_t(queue) * (1 << 24) + depth;
}

// Quads as they were issued. Once sorted, lists can be merged.
class QuadList {
  public:
    struct Item {
        int64_t order;
        uint32_t quad, state;
    };

    // Returns the four corners, to be filled at once, around the edge.
    Gpu::Vertex* Add(const Gpu::Batch& state, int64_t order);
    void Clear();
    void Sort();  // stable

    std::span<const Item> Items() const { return items_; }
    const Gpu::Vertex* Corners(const Item& item) const { return &vertices_[4 * size_t(item.quad)]; }
    const Gpu::Batch& GetState(const Item& item) const { return states_[item.state]; }

    void BeginRecord();
    std::shared_ptr<MeshRecord> EndRecord();  // null without a begin
    void RemoveDeleted();                     // what was deleted through records

    // Keeps a texture as long as the list has quads that show it.
    void Hold(std::shared_ptr<const void> texture) {
        held_.push_back({CountQuads(), std::move(texture)});
    }

  private:
    struct Held {
        uint32_t quad;  // the first that shows it
        std::shared_ptr<const void> texture;
    };

    uint32_t CountQuads() const { return uint32_t(vertices_.size() / 4); }  // with deleted ones
    void CloseGaps();

    std::vector<Item> items_, scratch_;
    std::vector<Gpu::Vertex> vertices_;
    std::vector<Gpu::Batch> states_;  // what quads must share to be drawn together
    std::vector<Held> held_;
    std::shared_ptr<MeshRecord::Layer> records_;
    std::optional<uint32_t> recordBegin_;
};

// What goes to the graphics processor in one call: quads in their final order, cut into batches.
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
        const QuadList::Item* next = nullptr;  // of Merge
    };

    void Append(const QuadList& list, const QuadList::Item& item, const Placement* placement);
    void Append(const QuadList& list);
    // Where they are equal, those of the first layer are drawn first.
    void Merge(std::span<Layer> layers);
    void Clear();
    bool operator==(const DrawBuffer& other) const = default;

    std::vector<Gpu::Vertex> vertices;
    std::vector<Gpu::Batch> batches;
};

}  // namespace morvo
