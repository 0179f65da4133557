#include "game/ecs/save_stream.h"

#include <fmt/format.h>

#include "game/ecs/world.h"

namespace game {

const uint8_t* SaveReader::Take(size_t count) {
    const size_t left = bytes_.size() - at_;
    if (count > left) throw std::runtime_error(fmt::format("request[{}] read[{}]", count, left));
    return bytes_.data() + std::exchange(at_, at_ + count);
}

size_t SaveReader::ReadCount() {
    const int count = Next<int32_t>();
    if (count <= 0) return 0;
    const size_t left = bytes_.size() - at_;
    if (size_t(count) > left)
        throw std::runtime_error(fmt::format("request[{}] read[{}]", count, left));
    return size_t(count);
}

void SaveReader::Read(std::string& text) {
    const size_t size = ReadCount();
    text.assign(reinterpret_cast<const char*>(Take(size)), size);
}

Entity* SaveReader::FindEntity(int64_t id) const { return references_.GetEntity(id); }

}  // namespace game
