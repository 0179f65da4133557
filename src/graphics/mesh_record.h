#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace morvo {

// What was drawn into the static layer of an offscreen during a while. It can be taken out again
// without drawing the layer anew.
class MeshRecord {
  public:
    struct Range {
        uint32_t first, end;  // quads, as they were issued
    };
    using Removed = std::vector<Range>;  // of a layer, until it is drawn anew

    MeshRecord() = default;
    MeshRecord(const std::shared_ptr<Removed>& layer, Range range) : parts_{{layer, range}} {}

    bool Delete() const;  // false once the layer was drawn anew
    void Combine(const MeshRecord& other);

  private:
    struct Part {
        std::weak_ptr<Removed> layer;
        Range range;
    };
    std::vector<Part> parts_;
};

}  // namespace morvo
