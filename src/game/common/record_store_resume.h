#pragma once
#include "game/game.h"
#include "io/record_store.h"

namespace game {

// If a record cannot be written, this frees the largest set of pictures, writes again, and loads
// the set again.
class RecordStoreResume final : public morvo::RecordStoreListener {
  public:
    bool OnWriteRecordError(const std::function<void()>& retry,
                            const std::exception& error) override;
};

}  // namespace game
