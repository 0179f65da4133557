#pragma once
#include <optional>
#include <string>

#include "base/config.h"
#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/stream.h"
#include "service/morvo_base.h"

namespace game {

// Moves a save to another device. At every moment exactly one device has the valid game. The new
// device writes the received files beside its own saves. When the service has confirmed the move,
// these files replace the old ones at the next start. The old device is locked as soon as the other
// one may have taken the save. It is unlocked when this is no longer possible.
class Migration {
  public:
    using enum MorvoBase::MigrationState;

    static Migration& GetInstance();

    // ---- The old device
    // Without a service nobody else can take the save.
    bool IsMigrationStarted() const {
        return (state_ == MIGRATION_START && Config::INTERNET) || IsComplete();
    }
    bool IsComplete() const { return state_ == MIGRATION_COMPLETE; }
    const std::string& code() const { return code_; }  // the player types it on the new device
    Fetch<std::string> ConnectMigrationStart();        // the code
    void Start(const std::string& code);               // locks this device and tells the account
    Fetch<int> ConnectMigrationCancel() const;
    Fetch<int> ConnectMigrationState() const;
    void SetState(int state);  // the answer of the service

    // ---- The new device
    // Loads the save and asks the service to confirm the move. MIGRATION_COMPLETE: the game must be
    // restarted. If the answer was lost, the game asks again at the next start, or before it loads
    // another save.
    static Fetch<int> Receive(const std::string& code);
    static bool IsReceiving();  // there is no answer yet
    static Fetch<int> ReceiveAgain();
    static void AskForRestart();  // tells the player that the save has arrived, and ends the game

    Bytes Write() const;
    void Load(const Bytes& data);

  private:
    int state_ = MIGRATION_NONE;
    std::string code_;
};

// Stores saves that will replace those of this device at the next start. The old files are kept
// under other names.
void KeepForNextStart(const Bytes& system, const Bytes& realm);
void TakeReceivedSaves();  // at that start, before the saves are read

}  // namespace game
