#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/common/connect_form.h"

namespace game {

// The link between this installation and the player's account, with which he is himself on all his
// devices. He logs in on a page of the service, in his browser; the game opens it, and asks when he
// comes back which account its key belongs to now.
namespace LoginForm {

std::string GetKey();       // of this installation
void SetKey();              // makes a new one; no account knows it yet
std::string GetUsrObjId();  // the account; empty: not linked
bool IsLogined();
void ResetUsrObjId();

// These open a page, one at a time.
void CheckOpenPage();  // the player's own, or the login
void OpenLoginPage();
void OpenMyPage();
void OpenFriendSearch();
bool isOpenLoginPage();  // he may be logging in
void OnResume();         // … and has come back

// Opens what `ask` answers; it is called by a worker. A player who may link his game there is asked
// for when he comes back.
struct Page {
    std::string url;  // empty: none
    bool canLink = false;
};
void OpenPage(Fetch<Page> ask);
std::string MakePageUrl(const std::string& page,
                        const std::vector<std::pair<std::string, std::string>>& values);
// What the service makes of a value, so that it can stand in an address. `code` is what the player
// reads where it fails.
std::string Encrypt(const std::string& value, const char* index, const char* code);
inline constexpr const char *ENC_KEY_0 = "0", *ENC_KEY_1 = "1", *ENC_KEY_2 = "2", *ENC_KEY_3 = "3",
                            *ENC_KEY_4 = "4";
std::string Post(const std::string& script, const std::vector<std::string>& keys);
void ShowError(const std::exception& error);  // the player reads what failed; from any thread

}  // namespace LoginForm

// The same link for code that runs on a worker.
namespace MorvoAccount {

std::string UserObjectId();  // empty: not linked
bool IsLogined();
bool IsOpendLoginPage();
// Returns when the player has come back: whether he has linked his game. Throws if there is no
// page. Not in Lane::Service, whose next job has to ask for the answer.
bool OpenLoginPage();
void Resume();

}  // namespace MorvoAccount

// A save that moves to another device can be found there through the account, without its code.
namespace MorvoAccountConnect {

struct Move {
    std::string code;
    int64_t time = 0;  // in seconds, when it was sent
};
bool SendMorvoAccountMigData(const std::string& code);  // on a worker; false: not linked, or failed
Fetch<std::optional<Move>> GetMorvoAccountMigData();

}  // namespace MorvoAccountConnect

}  // namespace game
