#pragma once
#include "game/game.h"
#include "io/record_store.h"

namespace game {

// Frees the largest set of pictures when a record cannot be written, writes once more, and loads
// the set again.
class RecordStoreResume final : public morvo::RecordStoreListener {
  public:
    bool OnWriteRecordError(const std::function<void()>& retry,
                            const std::exception& error) override;
};

}  // namespace game
