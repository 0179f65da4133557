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

// Thrown to send an error instead of an answer. The text is that of the code, unless another one is
// given.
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
    // Throw a Refusal if the argument is missing, or no number.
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

    // The whole answer, with its "OK" or "NG". `query` is what stands behind the "?".
    std::string Answer(const std::string& path, const Pairs& query, std::string_view body,
                       const std::string& secret, const std::string& address = "");
    int64_t NowMs() const;
    void MoveClock(int64_t ms) { clockMs_ += ms; }

    // Kept between runs: "maintenance", "version".
    std::string Setting(const std::string& name);
    void Set(const std::string& name, const std::string& value);

    bool isForTests = false;  // allows requests that players may not send

    Database players;
    Database saves;  // in a file of their own, since writing them takes long

  private:
    std::string Do(Question& question);
    std::string DoOnce(const struct Script& script, const Question& question);
    void Recognise(Question& question);

    std::atomic<int64_t> clockMs_ = 0;  // how far the tests have moved it
};

// ---- The scripts, each in the file of its field

enum class Work {
    Quick,  // one transaction over the players' tables, done once for each "n" that is sent
    Large,  // saves: it makes its transactions itself
};
struct Script {
    std::string_view name;
    std::string (*answer)(Service& service, const Question& question);
    bool isForAnybody = false;  // players without a name, too
    Work work = Work::Quick;
};
using Scripts = std::vector<Script>;
extern const Scripts playerScripts, rowScripts, friendScripts, arenaScripts, moveScripts;
extern const Scripts houseScripts, accountScripts, testScripts;

// ---- Small things that several of them need

std::string ReadText(morvo::InputStream& in);  // after its length, without a conversion
std::string RandomText(size_t length, std::string_view letters = "0123456789abcdef");
std::string RandomCode();                   // 12 letters and digits, without those that look alike
std::string Encode(std::string_view text);  // for addresses and lists
constexpr uint8_t kPostMark[] = {0x49, 0x96, 0x02, 0xD2};  // ends every body
constexpr int64_t kDay = 86'400, kWeek = 7 * kDay;
constexpr int64_t kPause = 60;  // between two matches, or two thanks, of the same players

}  // namespace service
