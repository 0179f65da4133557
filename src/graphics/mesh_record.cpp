/*
 * Queues recorded ranges of a static layer for removal and joins records.
 */
#include "graphics/mesh_record.h"

#include <utility>

namespace morvo {

bool MeshRecord::Delete() const {
    bool deleted = false;
    for (const Part& part : parts_)
        if (auto layer = part.layer.lock()) {
            // Leaves an empty range behind, so a second call does not queue the same quads again.
            layer->removed.push_back(std::exchange(*part.range, {}));
            deleted = true;
        }
    return deleted;
}

void MeshRecord::Combine(const MeshRecord& other) {
    // Copied first, because other can be this record, and inserting can move its elements.
    auto more = other.parts_;
    parts_.insert(parts_.end(), more.begin(), more.end());
}

std::shared_ptr<MeshRecord> MeshRecord::Combine(const std::shared_ptr<MeshRecord>& first,
                                                const std::shared_ptr<MeshRecord>& second) {
    if (first && second) first->Combine(*second);
    return first ? first : second;
}

}  // namespace morvo
