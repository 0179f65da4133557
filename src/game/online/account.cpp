#include "game/online/account.h"

#include <algorithm>
#include <atomic>
#include <cctype>
#include <cstdlib>
#include <stdexcept>

#include "app/web_box.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/job.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "game/common/app_data.h"
#include "game/online/morvo_service.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "host/host.h"
#include "host/player_prefs.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace LoginForm {
namespace {

constexpr const char *kKey = "KEY", *kAccount = "USR_OBJ_ID";

bool isOpening = false;                 // a page was requested
std::atomic<bool> isLoggingIn = false;  // possibly

void Store(const char* key, const std::string& value) {
    PlayerPrefs::SetString(key, value);
    PlayerPrefs::Save();
}

// Without an answer the player keeps the old account. Everything that is no id is ignored, for
// instance a message of a proxy.
void GetUsrObjIdFromSrv() {
    std::string account = Post("getUsrObjId.php", {GetKey()});
    auto isInIds = [](unsigned char letter) {
        return std::isalnum(letter) || letter == '-' || letter == '_';
    };
    if (!account.empty() && std::ranges::all_of(account, isInIds)) Store(kAccount, account);
}

std::string Program(const char* code) {
    return Encrypt(std::to_string(Config::PID), ENC_KEY_0, code);
}
std::string Self(const char* code) {
    return Encrypt(std::to_string(MorvoService::ConnectFriendId()), ENC_KEY_4, code);
}
std::string Account() { return Encrypt(GetUsrObjId(), ENC_KEY_3, "E111"); }

Page LoginPage() {
    std::string program = Program("E101"), self = Self("E121");
    return {MakePageUrl(Config::NUMB_SERVER + "html/login.html",
                        {{"keyword1", program}, {"keyword2", GetKey()}, {"keyword3", self}}),
            true};
}
Page MyPage() {
    std::string account = Account(), program = Program("E102"), self = Self("E122");
    return {MakePageUrl(Config::MORVO_ACOUNT_SERVER + "mypage.php", {{"keyword", account},
                                                                     {"keyword1", program},
                                                                     {"keyword2", GetKey()},
                                                                     {"keyword3", self}}),
            true};
}

}  // namespace

std::string Post(const std::string& script, const std::vector<std::string>& keys) try {
    return MorvoService::ConnectPost(Config::NUMB_SERVER + script, keys);
} catch (const Http::ConnectionException& error) {
    Log::Info("account", error);
    return "";
}

std::string Encrypt(const std::string& value, const char* index, const char* code) {
    std::string hidden = Post("getEncKeyOpenSSL.php", {value, index});
    if (hidden.empty()) throw MorvoException(code);
    return hidden;
}

std::string MakePageUrl(const std::string& page,
                        const std::vector<std::pair<std::string, std::string>>& values) {
    std::string url = page;
    for (const auto& [name, value] : values)
        url += fmt::format("{}{}={}", url.size() == page.size() ? '?' : '&', name,
                           URLEncoder::Encode(value));
    return url;
}

std::string GetKey() {
    if (PlayerPrefs::GetString(kKey).empty()) SetKey();
    return PlayerPrefs::GetString(kKey);
}
void SetKey() {
    constexpr int kBytes = 6;
    Store(kKey, NewNumber(kBytes));
}
std::string GetUsrObjId() { return PlayerPrefs::GetString(kAccount); }
bool IsLogined() { return !GetUsrObjId().empty(); }
void ResetUsrObjId() {
    Store(kAccount, "");
    Log::Info("アカウント連携をリセットしました");
}

void ShowError(const std::exception& error) {
    Log::Info("account", error);
    const auto* noAnswer = dynamic_cast<const Http::ConnectionException*>(&error);
    std::string text = noAnswer ? noAnswer->DisplayMessage()
                                : Language::LT("サーバーエラーが発生しました。") +
                                      fmt::format("\n({})", error.what());
    Jobs::Post([text] { AppData::Push(MakeDialog(text)); });
}

void OpenPage(Fetch<Page> ask) {
    if (std::exchange(isOpening, true)) return;
    Start(Job<Page>{.fetch = std::move(ask),
                    .apply =
                        [](Page page) {
                            isOpening = false;
                            if (page.canLink) isLoggingIn = true;
                            if (!page.url.empty()) WebBox().LoadUrl(page.url);
                        },
                    .fail =
                        [](const std::exception& error) {
                            isOpening = false;
                            ShowError(error);
                        }},
          Lane::Service);
}
void CheckOpenPage() {
    OpenPage([] {
        GetUsrObjIdFromSrv();
        return IsLogined() ? MyPage() : LoginPage();
    });
}
void OpenLoginPage() { OpenPage(LoginPage); }
void OpenMyPage() { OpenPage(MyPage); }
void OpenFriendSearch() {
    if (!IsLogined()) return CheckOpenPage();
    OpenPage([] {
        std::string account = Account(), program = Program("E102");
        return Page{
            MakePageUrl(Config::MORVO_ACOUNT_SERVER + "friend_find.php",
                        {{"keyword", account}, {"keyword1", program}, {"keyword2", GetKey()}})};
    });
}
bool isOpenLoginPage() { return isLoggingIn; }
void OnResume() {
    if (!isLoggingIn) return;
    auto ask = [] {
        struct End {
            ~End() { isLoggingIn = false; }
        } end;
        GetUsrObjIdFromSrv();
    };
    Start(Job<void>{.fetch = ask}, Lane::Service);
}

}  // namespace LoginForm

namespace MorvoAccount {

std::string UserObjectId() { return LoginForm::GetUsrObjId(); }
bool IsLogined() { return LoginForm::IsLogined(); }
bool IsOpendLoginPage() { return LoginForm::isOpenLoginPage(); }
void Resume() { LoginForm::OnResume(); }

bool OpenLoginPage() {
    constexpr int kPause = 100;
    if (Jobs::IsUiThread()) throw std::logic_error("UIスレッドからは開けません");
    std::string url = LoginForm::LoginPage().url;
    LoginForm::isLoggingIn = true;
    Jobs::Post([url] { WebBox().LoadUrl(url); });
    while (IsOpendLoginPage()) Jobs::Sleep(kPause);
    return IsLogined();
}

}  // namespace MorvoAccount

namespace MorvoAccountConnect {
namespace {

std::string Ask(const std::string& query) {
    std::string account = LoginForm::GetUsrObjId();
    Bytes reply = MorvoService::Connect("external_morvogame/morvogame_migration.php" + query,
                                        Bytes(account.begin(), account.end()));
    return {reply.begin(), reply.end()};
}

// "17,abcdefgh2345,1900000000": the player's number, the code, and the sending time. Then the
// service is asked whether the save is still there.
std::optional<Move> Find() {
    constexpr int64_t kTolerance = 59;
    List<std::string> parts = StringUtil::Split(Ask(MakeQuery("mode", "read")), ",");
    if (parts.size() != 3) return std::nullopt;
    int64_t time = MorvoService::ConnectMigrationCheck(parts[1], ParseInt(parts[0]));
    if (time <= 0 || std::abs(time - ParseLong(parts[2])) > kTolerance) return std::nullopt;
    return Move{parts[1], time};
}

}  // namespace

bool SendMorvoAccountMigData(const std::string& code) try {
    return LoginForm::IsLogined() &&
           !Ask(MakeQuery("mode", "start") + MakeQuery("pw", code)).empty();
} catch (const MorvoException& error) {
    Log::Info("the account does not know of the move", error);
    return false;
}

Fetch<std::optional<Move>> GetMorvoAccountMigData() {
    return []() -> std::optional<Move> {
        try {
            return LoginForm::IsLogined() ? Find() : std::nullopt;
        } catch (const MorvoException& error) {
            Log::Info("moves of the account", error);
            return std::nullopt;
        }
    };
}

}  // namespace MorvoAccountConnect

}  // namespace game
