#pragma once
#include <atomic>
#include <deque>
#include <memory>
#include <string>

#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/stream.h"

// Files between the player and the support team: a report with the saves, and a repaired file for
// the player. Both are sent in pieces. An interrupted transfer continues where it stopped.
namespace game::Support {

struct Piece {
    std::string url;
    Bytes body;                 // data to send
    size_t at = 0, length = 0;  // for receiving: part of the file
};
struct Transfer {
    std::deque<Piece> pieces;  // remaining ones
    size_t count = 0;          // total number
    std::atomic<int> percent = 0;
    Bytes file;
};
using TransferRef = std::shared_ptr<Transfer>;

std::string MakeReport(bool withSaves);
size_t SavesSize();  // total size of all records in bytes

// A report, alone or with all records of the save folder. Reports of crashes are stored separately.
TransferRef PlanToSend(bool withSaves, bool isCrash = false);
Fetch<bool> Send(TransferRef transfer);
// Looks for a file by the code that the player got. 0: there is no such file.
Fetch<size_t> Receive(TransferRef transfer, const std::string& code);
Fetch<bool> Remove(const std::string& code);  // call it after the file was stored here

// Sends any file, with a description and an optional error. SpIn receives a file that waits for the
// player.
Fetch<bool> SpOut(const Bytes& data, const std::string& name, const std::string& infomation,
                  const std::exception* error = nullptr);
Fetch<Bytes> SpIn(const std::string& code);  // empty: there is none

enum class Received {
    Realm,      // a saved realm; the old save is kept as the previous one
    Everything  // also settings and identity; used from the next start on
};
// Check throws if the file is damaged. Call it before Take, which changes the saves.
Received Check(const Bytes& file);
void Take(const Bytes& file, bool keepsIdentity);

}  // namespace game::Support
