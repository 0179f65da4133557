#pragma once
#include <memory>
#include <optional>

#include "game/data/base_data.h"

namespace game {

// A script that waits: where it goes on, after how many updates of the world, with what arguments.
struct DelayEvent {
    std::shared_ptr<const Ints2> script_;  // shared with the record that it came from
    int line_ = 0, wait_ = 0;
    std::optional<Ints> argi_;

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

}  // namespace game
