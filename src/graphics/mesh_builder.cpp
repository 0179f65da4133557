#include "graphics/mesh_builder.h"

#include <algorithm>
#include <array>

namespace morvo {

Gpu::Vertex* MeshBuilder::Add(const Material& material, int64_t order) {
    if (materials_.empty() || !materials_.back().SameState(material))
        materials_.push_back(material);
    items_.push_back({order, CountQuads(), uint32_t(materials_.size() - 1)});
    vertices_.resize(vertices_.size() + 4);
    return &vertices_[vertices_.size() - 4];
}

void MeshBuilder::Clear() {
    items_.clear();
    vertices_.clear();
    materials_.clear();
    held_.clear();
    removed_.reset();
    recordBegin_.reset();
}

void MeshBuilder::BeginRecord() { recordBegin_ = CountQuads(); }

std::shared_ptr<MeshRecord> MeshBuilder::EndRecord() {
    if (!recordBegin_) return nullptr;
    if (!removed_) removed_ = std::make_shared<MeshRecord::Removed>();
    MeshRecord::Range range{*recordBegin_, CountQuads()};
    recordBegin_.reset();
    return std::make_shared<MeshRecord>(removed_, range);
}

void MeshBuilder::RemoveDeleted() {
    if (!removed_) return;
    for (auto [first, end] : *removed_)
        std::erase_if(items_, [=](const Item& i) { return i.quad >= first && i.quad < end; });
    removed_->clear();
}

bool MeshRecord::Delete() const {
    bool deleted = false;
    for (const Part& part : parts_)
        if (auto layer = part.layer.lock()) {
            layer->push_back(part.range);
            deleted = true;
        }
    return deleted;
}

void MeshRecord::Combine(const MeshRecord& other) {
    auto more = other.parts_;
    parts_.insert(parts_.end(), more.begin(), more.end());
}

// Sorts by the digits of the order that differ at all: mostly two or three passes.
void MeshBuilder::Sort() {
    auto less = [](const Item& a, const Item& b) { return a.order < b.order; };
    if (std::is_sorted(items_.begin(), items_.end(), less)) return;
    constexpr int kDigitBits = 11;
    constexpr uint64_t kMask = (1 << kDigitBits) - 1;
    constexpr uint64_t kSign = uint64_t(1) << 63;
    uint64_t all = 0;
    for (const Item& item : items_) all |= uint64_t(item.order ^ items_[0].order);
    scratch_.resize(items_.size());
    for (int shift = 0; shift < 64; shift += kDigitBits) {
        if (!(all >> shift & kMask)) continue;
        auto digit = [&](const Item& item) {
            return ((uint64_t(item.order) ^ kSign) >> shift) & kMask;
        };
        std::array<uint32_t, kMask + 1> start{};
        for (const Item& item : items_) start[digit(item)]++;
        uint32_t sum = 0;
        for (uint32_t& count : start) sum += std::exchange(count, sum);
        for (const Item& item : items_) scratch_[start[digit(item)]++] = item;
        items_.swap(scratch_);
    }
}

void DrawBuffer::Append(const MeshBuilder& list, const MeshBuilder::Item& item,
                        const Placement* placement) {
    const Material& material = list.GetMaterial(item);
    if (batches.empty() || !batches.back().SameState(material)) {
        batches.push_back(material);
        batches.back().firstQuad = uint32_t(vertices.size() / 4);
        batches.back().quads = 0;
    }
    batches.back().quads++;
    const Gpu::Vertex* corners = list.Corners(item);
    vertices.insert(vertices.end(), corners, corners + 4);
    if (!placement) return;
    for (auto vertex = vertices.end() - 4; vertex != vertices.end(); ++vertex) {
        vertex->x = vertex->x * placement->scaleX + placement->x;
        vertex->y = vertex->y * placement->scaleY + placement->y;
    }
}

void DrawBuffer::Append(const MeshBuilder& list) {
    for (const MeshBuilder::Item& item : list.Items()) Append(list, item, nullptr);
}

void DrawBuffer::Merge(const MeshBuilder& first, const Placement& firstPlacement,
                       const MeshBuilder& then, const Placement& thenPlacement) {
    static constexpr Placement kNone;
    auto a = first.Items(), b = then.Items();
    auto moved = [](const Placement& p) {
        return Placement{p.x, p.y, p.scaleX, p.scaleY, 0} == kNone ? nullptr : &p;
    };
    const Placement *moveA = moved(firstPlacement), *moveB = moved(thenPlacement);
    size_t i = 0, j = 0;
    while (i < a.size() || j < b.size()) {
        bool takeFirst = j == b.size() || (i < a.size() && a[i].order + firstPlacement.depth <=
                                                               b[j].order + thenPlacement.depth);
        if (takeFirst)
            Append(first, a[i++], moveA);
        else
            Append(then, b[j++], moveB);
    }
}

void DrawBuffer::Clear() {
    vertices.clear();
    batches.clear();
}

}  // namespace morvo
