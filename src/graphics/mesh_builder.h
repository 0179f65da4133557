#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "graphics/mesh_record.h"
#include "host/gpu.h"

namespace morvo {

// What quads must share to be drawn together
using Material = Gpu::Batch;

// Where a quad stands among the others: by layer, then by depth, then as issued.
inline int64_t DrawOrder(int layer, int depth) {
    return int64_t(layer) * (int64_t(1) << 32) + depth;
}

// Quads as they were issued. Once sorted, lists can be merged.
class MeshBuilder {
  public:
    struct Item {
        int64_t order;
        uint32_t quad, material;
    };

    // The four corners are to be filled at once, around the edge.
    Gpu::Vertex* Add(const Material& material, int64_t order);
    void Clear();
    void Sort();  // stable

    std::span<const Item> Items() const { return items_; }
    const Gpu::Vertex* Corners(const Item& item) const { return &vertices_[4 * size_t(item.quad)]; }
    const Material& GetMaterial(const Item& item) const { return materials_[item.material]; }

    void BeginRecord();
    std::shared_ptr<MeshRecord> EndRecord();  // null without a begin
    void RemoveDeleted();                     // what records were told to delete

    // Keeps what the quads show as long as the list holds them.
    void Hold(std::shared_ptr<const void> texture) { held_.push_back(std::move(texture)); }

  private:
    uint32_t CountQuads() const { return uint32_t(vertices_.size() / 4); }  // with deleted ones

    std::vector<Item> items_, scratch_;
    std::vector<Gpu::Vertex> vertices_;
    std::vector<Material> materials_;
    std::vector<std::shared_ptr<const void>> held_;
    std::shared_ptr<MeshRecord::Removed> removed_;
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

    void Append(const MeshBuilder& list, const MeshBuilder::Item& item, const Placement* placement);
    void Append(const MeshBuilder& list);
    // Both sorted; where they are equal, those of `first` are drawn first.
    void Merge(const MeshBuilder& first, const Placement& firstPlacement, const MeshBuilder& then,
               const Placement& thenPlacement);
    void Clear();
    bool operator==(const DrawBuffer& other) const = default;

    std::vector<Gpu::Vertex> vertices;
    std::vector<Gpu::Batch> batches;
};

}  // namespace morvo
