#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace morvo {

// Stores what was drawn into the static layer of an offscreen between two calls. So this part can
// be removed later without drawing the whole layer again.
class MeshRecord {
  public:
    struct Range {
        uint32_t first, end;  // in drawing order
    };
    struct Layer {  // valid until it is drawn again
        std::vector<std::weak_ptr<Range>> ranges;
        std::vector<Range> removed;
    };

    MeshRecord() = default;
    MeshRecord(const std::shared_ptr<Layer>& layer, std::shared_ptr<Range> range)
        : parts_{{layer, std::move(range)}} {}

    bool Delete() const;  // false: the layer was drawn again
    void Dispose() { parts_.clear(); }
    void Combine(const MeshRecord& other);
    // Adds the second to the first and returns the first. If one is null, returns the other.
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
