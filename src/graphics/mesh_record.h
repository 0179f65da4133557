#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace morvo {

// Remembers what was drawn into the static layer of an offscreen between two calls. It can be
// removed again without drawing the whole layer.
class MeshRecord {
  public:
    struct Range {
        uint32_t first, end;  // quads, as they were issued
    };
    struct Layer {  // until it is drawn anew
        std::vector<std::weak_ptr<Range>> ranges;
        std::vector<Range> removed;
    };

    MeshRecord() = default;
    MeshRecord(const std::shared_ptr<Layer>& layer, std::shared_ptr<Range> range)
        : parts_{{layer, std::move(range)}} {}

    bool Delete() const;  // false once the layer was drawn anew
    void Dispose() { parts_.clear(); }
    void Combine(const MeshRecord& other);
    // Adds the second to the first and returns that; if one is missing, returns the other.
    static std::shared_ptr<MeshRecord> Combine(const std::shared_ptr<MeshRecord>& first,
                                               const std::shared_ptr<MeshRecord>& second);

  private:
    struct Part {
        std::weak_ptr<Layer> layer;
        std::shared_ptr<Range> range;
    };
    std::vector<Part> parts_;
};

}  // namespace morvo
