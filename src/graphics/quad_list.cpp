/*
 * Collects quads, brings them into drawing order and packs them into vertices and batches for the
 * graphics processor. An Item refers to its corners and state by number, so sorting moves only the
 * small items. Lists are filled with Add, then sorted, then combined by DrawBuffer::Merge. Records
 * name ranges of quad numbers; these numbers stay fixed until CloseGaps changes both together.
 */
#include "graphics/quad_list.h"

#include <algorithm>
#include <array>

namespace morvo {

Gpu::Vertex* QuadList::Add(const Gpu::Batch& state, int64_t order) {
    if (states_.empty() || !states_.back().SameState(state)) states_.push_back(state);
    // Comes before the resize, while CountQuads() is still the number of the new quad. The resize
    // may move all vertices, so pointers from earlier calls become invalid.
    items_.push_back({order, CountQuads(), uint32_t(states_.size() - 1)});
    vertices_.resize(vertices_.size() + 4);
    return &vertices_[vertices_.size() - 4];
}

void QuadList::Clear() {
    items_.clear();
    vertices_.clear();
    states_.clear();
    held_.clear();
    records_.reset();
    recordBegin_.reset();
}

void QuadList::BeginRecord() { recordBegin_ = CountQuads(); }

std::shared_ptr<MeshRecord> QuadList::EndRecord() {
    if (!recordBegin_) return nullptr;
    if (!records_) records_ = std::make_shared<MeshRecord::Layer>();
    // The end is exclusive: a record begun at 3 with five quads added is {3, 8}.
    auto range =
        std::make_shared<MeshRecord::Range>(MeshRecord::Range{*recordBegin_, CountQuads()});
    recordBegin_.reset();
    records_->ranges.push_back(range);
    return std::make_shared<MeshRecord>(records_, range);
}

void QuadList::RemoveDeleted() {
    if (!records_ || records_->removed.empty()) return;
    for (auto [first, end] : records_->removed)
        std::erase_if(items_, [=](const Item& i) { return i.quad >= first && i.quad < end; });
    records_->removed.clear();
    // Until here only items are gone, so the quad numbers in records stay valid. Packing waits
    // until fewer than half are left, for instance 49 of 100.
    if (items_.size() < CountQuads() / 2) CloseGaps();
}

// Removes deleted quads and gives new numbers to the others, also in the records.
void QuadList::CloseGaps() {
    std::vector<const Item*> alive(CountQuads());
    for (const Item& item : items_) alive[item.quad] = &item;
    QuadList packed;
    // The new number for each old one, and one more for the end. If quad 1 of the quads 0 to 3 is
    // deleted, this is 0, 1, 1, 2, 3, and a record {1, 3} becomes {1, 2}.
    std::vector<uint32_t> places;
    for (const Item* item : alive) {
        places.push_back(packed.CountQuads());
        if (item) std::copy_n(Corners(*item), 4, packed.Add(GetState(*item), item->order));
    }
    places.push_back(packed.CountQuads());
    // A texture covers the quads up to the start of the next held one. If none of them is left,
    // the list lets go of it.
    for (size_t i = 0; i < held_.size(); i++) {
        uint32_t first = places[held_[i].quad];
        uint32_t end = i + 1 < held_.size() ? places[held_[i + 1].quad] : places.back();
        if (first < end) packed.held_.push_back({first, held_[i].texture});
    }
    std::erase_if(records_->ranges, [&](const std::weak_ptr<MeshRecord::Range>& weak) {
        auto range = weak.lock();
        if (range) *range = {places[range->first], places[range->end]};
        return !range;
    });
    packed.records_ = std::move(records_);
    *this = std::move(packed);
    // The quads were added again by their old numbers, so the stable sort also restores the
    // sequence of equal orders.
    Sort();
}

// A radix sort. It skips digits that are equal in all numbers, so it mostly needs two or three
// passes.
void QuadList::Sort() {
    auto less = [](const Item& a, const Item& b) { return a.order < b.order; };
    if (std::is_sorted(items_.begin(), items_.end(), less)) return;
    constexpr int kDigitBits = 11;
    constexpr uint64_t kMask = (1 << kDigitBits) - 1;
    constexpr uint64_t kSign = uint64_t(1) << 63;
    uint64_t all = 0;
    // Collects the bits in which some order differs from the first. A digit without such bits
    // needs no pass.
    for (const Item& item : items_) all |= uint64_t(item.order ^ items_[0].order);
    scratch_.resize(items_.size());
    for (int shift = 0; shift < 64; shift += kDigitBits) {
        if (!(all >> shift & kMask)) continue;
        // Flipping the sign bit puts negative orders before positive ones when compared as
        // unsigned.
        auto digit = [&](const Item& item) {
            return ((uint64_t(item.order) ^ kSign) >> shift) & kMask;
        };
        std::array<uint32_t, kMask + 1> start{};
        for (const Item& item : items_) start[digit(item)]++;
        uint32_t sum = 0;
        // Turns counts into start positions: 2, 0, 3 becomes 0, 2, 2.
        for (uint32_t& count : start) sum += std::exchange(count, sum);
        // Going forward keeps items with equal digits in sequence, which preserves the work of the
        // earlier passes.
        for (const Item& item : items_) scratch_[start[digit(item)]++] = item;
        items_.swap(scratch_);
    }
}

void DrawBuffer::Append(const QuadList& list, const QuadList::Item& item,
                        const Placement* placement) {
    const Gpu::Batch& state = list.GetState(item);
    if (batches.empty() || !batches.back().SameState(state)) {
        batches.push_back(state);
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

void DrawBuffer::Append(const QuadList& list) {
    for (const QuadList::Item& item : list.Items()) Append(list, item, nullptr);
}

// Repeatedly takes the lowest next item of all layers. The lists must be sorted and must not
// change meanwhile, because next points into their items. The depth of a place shifts a whole
// list: 1 << 40 lifts it by one layer of DrawOrder.
void DrawBuffer::Merge(std::span<Layer> layers) {
    for (Layer& layer : layers) layer.next = layer.quads->Items().data();
    for (;;) {
        Layer* first = nullptr;
        int64_t lowest = 0;
        for (Layer& layer : layers) {
            if (layer.next == layer.quads->Items().data() + layer.quads->Items().size()) continue;
            int64_t order = layer.next->order + layer.place.depth;
            // Strictly lower, so the earlier layer wins a tie.
            if (!first || order < lowest) first = &layer, lowest = order;
        }
        if (!first) return;
        auto [x, y, scaleX, scaleY, depth] = first->place;
        bool moves = x != 0 || y != 0 || scaleX != 1 || scaleY != 1;
        Append(*first->quads, *first->next++, moves ? &first->place : nullptr);
    }
}

void DrawBuffer::Clear() {
    vertices.clear();
    batches.clear();
}

}  // namespace morvo
