#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "io/stream.h"
#include "service/http.h"
#include "service/server/database.h"

// A small game service: one program and two files of tables.
namespace service {

using morvo::Bytes;
using namespace morvo::ErrorCode;

// This exception is sent as an error instead of an answer. Without a text, the text of the code is
// used.
struct Refusal {
    int code;
    std::string text = "";
};

using Pairs = std::map<std::string, std::string>;
Pairs ReadPairs(std::string_view query);  // "a=1&b=%32"

struct Question {
    std::string script;  // "friend/friend_get.php"
    Pairs pairs;
    std::string_view body;
    std::string secret;   // from the header
    std::string address;  // of the sender
    bool isJapanese = false;
    int64_t now = 0;                   // in seconds
    int64_t userId = 0, friendId = 0;  // of the player; 0: unknown

    bool Has(const std::string& name) const { return pairs.contains(name); }
    // These functions throw a Refusal if the argument is missing or is not a number.
    const std::string& Text(const std::string& name) const;
    int64_t Number(const std::string& name) const;
    int64_t Number(const std::string& name, int64_t otherwise) const;
    int64_t OwnFriendId() const;  // throws if the request names another player
};

constexpr size_t kLongestAnswer = 10 << 20;
// An answer in several parts. Throws if it gets too large.
class Parts {
  public:
    void Add(std::string_view part);
    std::string Text() const { return out_.ToString(); }

  private:
    morvo::OutputStream out_;
};

class Service {
  public:
    explicit Service(const std::string& folder);

    // Returns the complete answer with its "OK" or "NG". `query` is the part after the "?".
    std::string Answer(const std::string& path, const Pairs& query, std::string_view body,
                       const std::string& secret, const std::string& address = "");
    int64_t NowMs() const;
    void MoveClock(int64_t ms) { clockMs_ += ms; }

    // A setting that is saved for later runs: "maintenance", "version", "download" or "contact".
    std::string Setting(const std::string& name);
    void Set(const std::string& name, const std::string& value);

    bool isForTests = false;  // allows requests that players may not send

    Database players;
    Database saves;  // in a separate file, because writing saves takes long

  private:
    std::string Do(Question& question);
    std::string DoOnce(const struct Script& script, const Question& question);
    void Recognise(Question& question);

    std::atomic<int64_t> clockMs_ = 0;  // the clock change of the tests
};

// ---- The scripts. Each is in the file of its area.

enum class Work {
    Quick,  // one transaction for the players' tables, done once for each "n"
    Large,  // saves, with their own transactions
};
struct Script {
    std::string_view name;
    std::string (*answer)(Service& service, const Question& question);
    bool isForAnybody = false;  // also for players without a name
    Work work = Work::Quick;
};
using Scripts = std::vector<Script>;
extern const Scripts playerScripts, rowScripts, friendScripts, arenaScripts, moveScripts;
extern const Scripts houseScripts, accountScripts, testScripts;

// ---- Functions that several scripts need

std::string ReadText(morvo::InputStream& in);  // after its length, without a conversion
std::string RandomText(size_t length, std::string_view letters = "0123456789abcdef");
std::string RandomCode();                   // 12 letters and digits, without those that look alike
std::string Encode(std::string_view text);  // for addresses and lists
constexpr uint8_t kPostMark[] = {0x49, 0x96, 0x02, 0xD2};  // ends every body
constexpr int64_t kDay = 86'400, kWeek = 7 * kDay;
constexpr int64_t kPause = 60;  // between two matches, or two thanks, of the same players

}  // namespace service
