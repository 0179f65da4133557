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
std::string GetUsrObjId();  // the account; empty: not linked
bool IsLogined();
void ResetUsrObjId();

// These open a page, one at a time.
void CheckOpenPage();  // the player's own, or the login
void OpenLoginPage();
void OpenFriendSearch();
void OnResume();  // he may have logged in meanwhile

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

}  // namespace LoginForm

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
