#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/common/connect_form.h"

namespace game {

// The link between this installation and the player's account. With an account the player can use
// several devices. The game opens a page of the service in the browser, and the player logs in
// there. When the player comes back, the game asks the service for the account of its key.
namespace LoginForm {

std::string GetKey();       // of this installation
void SetKey();              // creates a new one without an account
std::string GetUsrObjId();  // id of the account; empty: not linked
bool IsLogined();
void ResetUsrObjId();

// Each of these opens a page. Only one can be opened at a time.
void CheckOpenPage();  // the page of the player, or the login
void OpenLoginPage();
void OpenMyPage();
void OpenFriendSearch();
bool isOpenLoginPage();  // the player may be logging in now
void OnResume();         // … and has come back

// Opens the page that `ask` returns; a worker thread calls it. If the player can link the game on
// that page, the game asks for the account when the player comes back.
struct Page {
    std::string url;  // empty: none
    bool canLink = false;
};
void OpenPage(Fetch<Page> ask);
std::string MakePageUrl(const std::string& page,
                        const std::vector<std::pair<std::string, std::string>>& values);
// Asks the service to encode a value for use in an address. If this fails, the player sees `code`.
std::string Encrypt(const std::string& value, const char* index, const char* code);
inline constexpr const char *ENC_KEY_0 = "0", *ENC_KEY_1 = "1", *ENC_KEY_2 = "2", *ENC_KEY_3 = "3",
                            *ENC_KEY_4 = "4";
// Empty if there is no answer.
std::string Post(const std::string& script, const std::vector<std::string>& keys);
void ShowError(const std::exception& error);  // tells the player what failed; in any thread

}  // namespace LoginForm

// The same link, for code on a worker thread.
namespace MorvoAccount {

std::string UserObjectId();  // empty: not linked
bool IsLogined();
bool IsOpendLoginPage();
// Returns when the player has come back. True: the game is linked. Throws if there is no page. Do
// not call it in Lane::Service, because the next job there asks for the answer.
bool OpenLoginPage();
void Resume();

}  // namespace MorvoAccount

// A save that is on its way to another device. With an account the other device finds it without a
// code.
namespace MorvoAccountConnect {

struct Move {
    std::string code;
    int64_t time = 0;  // sending time in seconds
};
bool SendMorvoAccountMigData(const std::string& code);  // on a worker; false: not linked, or failed
Fetch<std::optional<Move>> GetMorvoAccountMigData();

}  // namespace MorvoAccountConnect

}  // namespace game
