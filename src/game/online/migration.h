#pragma once
#include <optional>
#include <string>

#include "base/config.h"
#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/stream.h"
#include "service/morvo_base.h"

namespace game {

// A save on its way to another device. At every moment one device holds the whole game: the new one
// writes what it gets beside its own saves, and only when the service has made it the player do
// these files take their places, at its next start. The old one is closed as soon as somebody may
// have taken the save, and opened again when that can no longer happen.
class Migration {
  public:
    using enum MorvoBase::MigrationState;

    static Migration& GetInstance();

    // ---- The old device
    // Where there is no service, nobody else can take the save.
    bool IsMigrationStarted() const {
        return (state_ == MIGRATION_START && Config::INTERNET) || IsComplete();
    }
    bool IsComplete() const { return state_ == MIGRATION_COMPLETE; }
    const std::string& code() const { return code_; }  // that the player types on the new one
    Fetch<std::string> ConnectMigrationStart();
    void Start(const std::string& code);
    Fetch<int> ConnectMigrationCancel() const;
    Fetch<int> ConnectMigrationState() const;
    void SetState(int state);  // as the service answered

    // ---- The new device
    // Fetches the save and asks to become its player. MIGRATION_COMPLETE: the game must be started
    // again. An answer that got lost is asked for at the next start, or before another save is
    // fetched.
    static Fetch<int> Receive(const std::string& code);
    static bool IsReceiving();  // nobody has answered yet
    static Fetch<int> ReceiveAgain();
    static void AskForRestart();  // tells that the save is here, and ends the game

    Bytes Write() const;
    void Load(const Bytes& data);

  private:
    int state_ = MIGRATION_NONE;
    std::string code_;
};

// Saves that replace those of this device when it starts the next time. What was there stays beside
// them.
void KeepForNextStart(const Bytes& system, const Bytes& realm);
void TakeReceivedSaves();  // at that start, before anybody reads the saves

}  // namespace game
