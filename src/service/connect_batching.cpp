#include "service/connect_batching.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>

#include "base/config.h"
#include "base/errors.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/url.h"
#include "host/host.h"
#include "host/player_prefs.h"
#include "io/checksum.h"
#include "io/encrypter.h"
#include "io/stream_util.h"
#include "service/http.h"

namespace morvo {
namespace {

using namespace StreamUtil;

constexpr const char* kKept = "BATCH_CONNECTION";
constexpr size_t kMost = 50;  // the service accepts this many in one request
constexpr const char* kUsual[] = {
    R"(login\.php\?userid=[0-9]+)",
    R"(counter\.php\?values=boot\+1&)",
    R"(appli\.php\?mode=update)",
    R"(regist_friend\.php)",
    R"(friend_get\.php)",
    R"(arena_log\.php\?mode=list)",
    R"(gamedata\.php\?mode=get)",
    ("1\t"
     R"(lineup\.php\?mode=list)"),
    R"(friend_random\.php)",
};

bool Fits(const std::string& url, const std::string& pattern) {
    return std::regex_search(url, std::regex(pattern));
}

std::vector<ConnectBatching::ConnectCommand> ReadKept() try {
    Bytes kept = Base64::Decode(PlayerPrefs::GetString(kKept));
    if (kept.empty()) return {};
    InputStream in(kept);
    std::vector<ConnectBatching::ConnectCommand> commands(in.CheckCount(ReadInt(in), 12));
    for (auto& command : commands) {
        command.url = ReadString(in);
        command.decodeUrl = ReadString(in);
        command.send = ReadNullableBytes(in);
    }
    return commands;
} catch (const MorvoException& error) {
    Log::Info(kKept, error);
    return {};
}

Bytes Pack(const std::vector<ConnectBatching::ConnectCommand>& commands, bool forUs) {
    OutputStream out;
    WriteInt(out, int(commands.size()));
    for (const auto& command : commands) {
        WriteString(out, command.url);
        if (forUs) WriteString(out, command.decodeUrl);
        WriteNullableBytes(out, command.send);
    }
    return std::move(out).ToByteArray();
}

}  // namespace

bool ConnectBatching::ConnectCommand::Equals(const std::string& otherUrl,
                                             const std::optional<Bytes>& otherSend) const {
    return url == otherUrl && send == otherSend;
}

std::string ConnectBatching::DecodeUrl(const std::string& url) {
    std::string plain = url;
    if (size_t at = url.find("_1="); at != url.npos) {
        size_t end = std::min(url.find('&', at), url.size());
        Bytes hidden = Base64::Decode(URLDecoder::Decode(url.substr(at + 3, end - at - 3)));
        Encrypter::Decode(hidden, Config::QUERY_KEY);
        plain.replace(at, end - at, std::string(hidden.begin(), hidden.end()));
    }
    plain = URLDecoder::Decode(plain);
    size_t mark = std::min(plain.find('?'), plain.size());
    List<std::string> pairs;
    for (const std::string& pair : StringUtil::Split(plain.substr(mark).erase(0, 1), "&")) {
        bool isNoise = pair.starts_with("_2=") || pair.starts_with("hl=") ||
                       pair.starts_with("log=") || Contains(pairs, pair);
        if (!isNoise) pairs.push_back(pair);
    }
    return plain.substr(0, mark) + "?" + StringUtil::Join("&", pairs);
}

void ConnectBatching::Start(const std::string& host, const Patterns& extCgiList,
                            const CgiBatch& ask) {
    std::vector<std::pair<bool, std::string>> expected;
    Patterns patterns(std::begin(kUsual), std::end(kUsual));
    patterns.insert(patterns.end(), extCgiList.begin(), extCgiList.end());
    for (const std::string& text : patterns) {
        List<std::string> parts = StringUtil::Split(text, "\t");
        bool isKept = parts.size() > 1 && (ParseInt(parts[0]) & 1);
        expected.emplace_back(isKept, "\\b" + parts.back() + "\\b");
    }
    std::vector<ConnectCommand> commands = ReadKept();
    // Requests for another service must not be sent to this one.
    std::erase_if(commands, [&](const auto& command) { return !command.url.starts_with(host); });
    if (!commands.empty()) {
        int64_t start = Host::Get().ElapsedMs();
        std::vector<Bytes> answers = ask(Pack(commands, false));
        if (answers.size() > commands.size())
            throw Http::ConnectionException(Http::HTTP_NG, "answers that nobody asked for");
        std::string log =
            fmt::format("通信バッチの実行結果({}ms)", Host::Get().ElapsedMs() - start);
        for (size_t i = 0; i < answers.size(); i++) {
            log += fmt::format("\n#{} {}\n\t[{:3} bytes]", i + 1, commands[i].decodeUrl,
                               answers[i].size());
            commands[i].result = std::move(answers[i]);
        }
        Log::Info(log);
    }
    std::scoped_lock lock(mutex_);
    patterns_ = std::move(expected);
    new_.clear();
    commands_ = std::move(commands);
    isStart_ = true;
}

std::optional<std::vector<Bytes>> ConnectBatching::RegistConnectBatching(
    const std::string& url, const std::optional<Bytes>& send, bool split) {
    std::scoped_lock lock(mutex_);
    if (!isStart_ || url.find(".php") == url.npos) return std::nullopt;
    auto isThis = [&](const ConnectCommand& command) { return command.Equals(url, send); };
    if (std::ranges::none_of(new_, isThis)) {
        std::string plain = DecodeUrl(url);
        bool isUsual =
            std::ranges::any_of(patterns_, [&](const auto& p) { return Fits(plain, p.second); });
        if (isUsual) new_.push_back({url, plain, send});
        seen_ += fmt::format("\n{}\t{}", isUsual ? "○" : "×", plain);
    }
    auto kept = std::ranges::find_if(
        commands_, [&](const auto& command) { return command.result && isThis(command); });
    if (kept == commands_.end()) return std::nullopt;
    Bytes answer = *std::exchange(kept->result, std::nullopt);
    try {
        return Http::ReadReply(answer, true, split);
    } catch (const MorvoException&) {  // refused: ask again, the reason may be gone
        return std::nullopt;
    }
}

void ConnectBatching::End() {
    std::scoped_lock lock(mutex_);
    if (!std::exchange(isStart_, false)) return;
    for (const auto& [isKept, pattern] : patterns_) {
        auto fits = [&](const ConnectCommand& command) { return Fits(command.decodeUrl, pattern); };
        if (!isKept || std::ranges::any_of(new_, fits)) continue;
        auto before = std::ranges::find_if(commands_, fits);
        if (before != commands_.end()) new_.push_back(*before);
    }
    if (new_.size() > kMost) new_.resize(kMost);
    PlayerPrefs::SetString(kKept, Base64::Encode(Pack(new_, true)));
    PlayerPrefs::Save();
    if (!seen_.empty()) Log::Info("バッチ記録\t接続先" + std::exchange(seen_, ""));
}

}  // namespace morvo
