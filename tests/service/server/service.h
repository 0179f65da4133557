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

// What the player is told instead of an answer. The words belong to the code, or to whoever throws.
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
    std::string secret;  // from the header
    bool isJapanese = false;
    int64_t now = 0;                   // in seconds
    int64_t userId = 0, friendId = 0;  // who asks; 0: nobody we know

    bool Has(const std::string& name) const { return pairs.contains(name); }
    // Refused where there is none, and where it is no number.
    const std::string& Text(const std::string& name) const;
    int64_t Number(const std::string& name) const;
    int64_t Number(const std::string& name, int64_t otherwise) const;
    int64_t OwnFriendId() const;  // where the question must name the asker himself
};

constexpr size_t kLongestAnswer = 10 << 20;
// Answers in several parts. One that grows beyond all measure is refused.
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
                       const std::string& secret);
    int64_t NowMs() const;
    void MoveClock(int64_t ms) { clockMs_ += ms; }

    // Kept between runs: "maintenance", "version".
    std::string Setting(const std::string& name);
    void Set(const std::string& name, const std::string& value);

    bool isForTests = false;  // then it also does what no player may ask for

    Database players;
    Database saves;  // large, so that writing them holds nobody up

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
    bool isForAnybody = false;  // who has no name here yet
    Work work = Work::Quick;
};
using Scripts = std::vector<Script>;
extern const Scripts playerScripts, rowScripts, friendScripts, arenaScripts, moveScripts;
extern const Scripts houseScripts, accountScripts, testScripts;

// ---- Small things that several of them need

std::string ReadText(morvo::InputStream& in);  // behind its length, whatever its bytes say
std::string RandomText(size_t length, std::string_view letters = "0123456789abcdef");
std::string RandomCode();  // 12 letters and digits that cannot be mistaken for each other
std::string Encode(std::string_view text);                 // for addresses and lists
constexpr uint8_t kPostMark[] = {0x49, 0x96, 0x02, 0xD2};  // ends every body
constexpr int64_t kDay = 86'400, kWeek = 7 * kDay;
constexpr int64_t kPause = 60;  // between two matches, or two thanks, of the same players

}  // namespace service
