#pragma once
#include <atomic>
#include <deque>
#include <memory>
#include <string>

#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/stream.h"

// What passes between the player and those who help him: a report with his saves, and a file that
// they have mended for him. Both go in pieces; a transfer that broke off goes on where it stopped.
namespace game::Support {

struct Piece {
    std::string url;
    Bytes body;                 // to be sent
    size_t at = 0, length = 0;  // of the file, when it comes
};
struct Transfer {
    std::deque<Piece> pieces;  // that are left
    size_t count = 0;          // of all
    std::atomic<int> percent = 0;
    Bytes file;
};
using TransferRef = std::shared_ptr<Transfer>;

std::string MakeReport(bool withSaves);
size_t SavesSize();  // of all records, in bytes

// The report alone, or with every record of the save folder. Those of a crash are kept apart.
TransferRef PlanToSend(bool withSaves, bool isCrash = false);
Fetch<bool> Send(TransferRef transfer);
// By the code that the player was told. 0: there is no such file.
Fetch<size_t> Receive(TransferRef transfer, const std::string& code);
Fetch<bool> Remove(const std::string& code);  // once the file is safe here

// Any file, with some words about it and about what went wrong; and one that waits for the player.
Fetch<bool> SpOut(const Bytes& data, const std::string& name, const std::string& infomation,
                  const std::exception* error = nullptr);
Fetch<Bytes> SpIn(const std::string& code);  // empty: there is none

enum class Received {
    Realm,      // a save of the realm; the one before it stays as the previous one
    Everything  // settings and identity as well: it counts from the next start on
};
// Looks whether the file is sound, before anything is touched.
Received Check(const Bytes& file);
void Take(const Bytes& file, bool keepsIdentity);

}  // namespace game::Support
