/*
 * Recommends other games: it picks them by weighted chance from a list with one line per game and
 * one cell per language. List and banners go through the same lookup, which tries stored files
 * before the included archive. Start filters the list, draws from it and counts each chosen game
 * in showCount_, the state that Write and Load keep between sessions. CgiRefresh builds a job that
 * downloads newer files but stores nothing itself; its result has to be passed to Take.
 */
#include "game/online/lineup.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "base/config.h"
#include "base/errors.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "game/online/morvo_service.h"
#include "game/view/library_misc.h"
#include "io/asset_reader.h"
#include "io/compressor.h"
#include "io/jar_inflater.h"
#include "io/storage.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

constexpr const char *kFolder = "lineup/", *kList = "list.bin", *kTime = "update.txt";

// Files from the service are preferred to those that are included in the game.
std::optional<Bytes> ReadFile(const std::string& name) {
    if (auto kept = LineupManager::GetPreferences(name)) return kept;
    auto archive = AssetReader::GetData("lineup.dat");
    return archive ? JarInflater(*archive).GetData(name) : std::nullopt;
}

std::string Unpack(const Bytes& list) {
    Bytes text = Compressor::Expand(list);
    return {text.begin(), text.end()};
}

}  // namespace

// The cell "Try it@@ab@1@0,50&7,80" gives the text "Try it", no address, the file "ab", priority 1
// and the weights (0, 50) and (7, 80).
LineupData LineupData::Load(int gameId, std::string_view cell) {
    List<std::string> fields = StringUtil::Split(cell, "@");
    LineupData lineup{.gameId_ = gameId,
                      .explain_ = fields[0],
                      .url_ = fields[1],
                      .file_ = fields[2],
                      .priority_ = ParseInt(fields[3])};
    // Letters, digits, '-' and '_' pass, so a slash or a dot in text from the service cannot lead
    // the path out of the folder. The cast is needed because isalnum is undefined for a negative
    // char.
    for (char c : lineup.file_)  // it is used as a file name
        if (!std::isalnum(uint8_t(c)) && c != '-' && c != '_')
            throw FormatException("a banner has no such name");
    for (const std::string& pair : StringUtil::Split(fields[4], "&")) {
        List<std::string> row = StringUtil::Split(pair, ",");
        lineup.ratio_.emplace_back(ParseInt(row[0]), ParseInt(row[1]));
    }
    return lineup;
}

// The first weight applies in general, and a later pair replaces it in the game whose number it
// names. With (0, 50) and (7, 80), game 7 gets 80 and other games get 50. A weight of -1 in a
// game's own pair means that the general one applies after all.
int LineupData::GetRatio() const {
    // The test for an empty ratio_ must stay in front: the code below reads ratio_[0] and starts
    // its search at the second pair.
    if (explain_.empty() || url_.empty() || gameId_ == Config::PID || ratio_.empty()) return 0;
    std::vector<GameAppli> known = MorvoService::GetAppList(true, true);
    if (!Contains(known, gameId_, &GameAppli::Pid)) return 0;
    auto own = std::find_if(ratio_.begin() + 1, ratio_.end(), [](const auto& row) {
        return row.first == Config::PID && row.second != -1;
    });
    return std::max(own == ratio_.end() ? ratio_[0].second : own->second, 0);
}

// This device has no store, so the website is used for packages.
std::string LineupData::GetURL() const {
    return url_.starts_with("http") ? url_ : Config::URL_SITE;
}

// Game 12 with the file "ab" has the banner "gm12ab.png".
std::string LineupData::GetFileName() const { return fmt::format("gm{}{}.png", gameId_, file_); }

bool LineupData::LoadImage() {
    // A loaded banner is not read twice. A failure is not remembered, so the next call tries
    // again.
    if (image_) return true;
    if (auto banner = ReadFile(GetFileName())) image_ = Image::Load(*banner);
    return image_ != nullptr;
}

LineupManager& LineupManager::GetInstance() {
    static LineupManager manager;
    return manager;
}

// Language n is in cell n + 1. The search starts with the player's language and goes down to 0
// until one of them has a game that can be shown. For language 2, the line "5", "a", "b" has no
// cell 3 and is skipped; in the next round language 1 finds "b".
std::vector<LineupData> LineupManager::ReadList(std::string_view text) {
    std::vector<LineupData> found;
    for (int language = Language::Get(); language >= 0 && found.empty(); language--)
        for (const std::string& line : StringUtil::Split(text, "\n")) {
            List<std::string> cells = StringUtil::Split(line, "\t");
            int gameId = ParseShort(cells[0]);
            // The largest id is 32766. Start then makes 32767 counters, which is the largest
            // number that the short in Write can hold. One bad id rejects the whole list, not just
            // its line.
            if (gameId < 0 || gameId == INT16_MAX)  // limits the number of counters
                throw FormatException("a game has no such number");
            if (size_t(language) + 1 >= cells.size()) continue;
            LineupData lineup = LineupData::Load(gameId, cells[size_t(language) + 1]);
            if (lineup.GetRatio() > 0) found.push_back(std::move(lineup));
        }
    return found;
}

// A damaged list counts as an empty one, so the callers need no error handling of their own.
std::vector<LineupData> LineupManager::GetLineups() try {
    std::optional<Bytes> list = ReadFile(kList);
    return list ? ReadList(Unpack(*list)) : std::vector<LineupData>();
} catch (const std::exception& error) {
    Log::Info("list of games to recommend", error);
    return {};
}

// Chooses at random, but games that nobody has seen yet come first.
void LineupManager::Start(size_t num) {
    // With weights 50 and 80, a new game with 80 weighs 10,000,080 and nearly always wins against
    // the other. It remains a matter of chance, not a fixed order.
    constexpr int kFirst = 10'000'000;
    std::vector<LineupData> lineups = GetLineups(), picked;
    // The weight function reads showCount_ by id, so there must be a counter for each candidate
    // before the first draw.
    for (const LineupData& lineup : lineups)
        showCount_.resize(std::max(showCount_.size(), size_t(lineup.gameId_) + 1));
    auto weight = [this](const LineupData& lineup) {
        bool isNew = !showCount_[lineup.gameId_] && lineup.priority_ > 0;
        // The sum is made in 64 bits because a large weight from the list plus kFirst could
        // overflow an int.
        return int64_t(lineup.GetRatio()) + (isNew ? kFirst : 0);
    };
    while (picked.size() < num) {
        LineupData* chosen = Lib::GetLottayArray(lineups, weight);
        // With fewer than num usable games the whole choice is given up: neither showLineups_ nor
        // the counters have changed yet.
        if (!chosen) return;
        if (chosen->LoadImage()) picked.push_back(*chosen);
        // The candidate is removed whether or not its banner could be loaded. Thus no entry is
        // picked twice and the loop ends. The copy into picked must come first, since erasing
        // invalidates the pointer.
        lineups.erase(lineups.begin() + (chosen - lineups.data()));
    }
    for (const LineupData& lineup : picked) showCount_[lineup.gameId_]++;
    showLineups_ = std::move(picked);
}

void LineupManager::UnloadImage() {
    for (LineupData& lineup : showLineups_) lineup.UnloadImage();
}

// ---- Loading newer ones

Fetch<LineupManager::Files> LineupManager::CgiRefresh() {
    Bytes time = ReadFile(kTime).value_or(Bytes());
    return [time = std::string(time.begin(), time.end())] {
        Files files;
        std::vector<Bytes> answer = MorvoService::ConnectLineupList(time);
        // A newer answer has the list first and its time second. With fewer parts the present list
        // stays, and the job just looks for banners that it still lacks.
        bool isNewer = answer.size() >= 2;
        std::optional<Bytes> list = isNewer ? answer[0] : ReadFile(kList);
        if (!list) return files;
        // Several languages can name the same banner; the set makes that one request.
        std::set<std::string> banners;
        for (const std::string& line : StringUtil::Split(Unpack(*list), "\n")) {
            List<std::string> cells = StringUtil::Split(line, "\t");
            // Cells of other languages are read too, so their banners are there after a change of
            // language. A malformed cell throws here, before anything of the new list has been
            // handed over.
            for (size_t i = 1; i < cells.size(); i++)
                banners.insert(LineupData::Load(ParseShort(cells[0]), cells[i]).GetFileName());
        }
        for (const std::string& name : banners) {
            if (ReadFile(name)) continue;
            try {
                for (Bytes& banner : MorvoService::ConnectLineupImage(name))
                    files.emplace_back(name, std::move(banner));
            } catch (const Http::ConnectionException& error) {
                // Throwing again drops the files collected so far, including a newer list. After
                // other connection errors the job goes on with the next banner.
                if (error.code() == Http::HTTP_NG) throw;  // the service cannot be reached
                Log::Info("banner", error);                // it will be requested again next time
            }
        }
        if (!isNewer) return files;
        // List and time go last because Take writes in this order. If it is interrupted among the
        // banners, the old time is still stored and the service will send the list again.
        files.emplace_back(kList, std::move(answer[0]));
        files.emplace_back(kTime, std::move(answer[1]));
        return files;
    };
}
void LineupManager::Take(const Files& files) {
    for (const auto& [name, data] : files) PutPreferences(name, data);
}

bool LineupManager::ExistPreferences(const std::string& key) {
    return Storage::Exists(Storage::MEDIA_DATAFOLDER, kFolder + key);
}
std::optional<Bytes> LineupManager::GetPreferences(const std::string& key) {
    return Storage::Read(Storage::MEDIA_DATAFOLDER, kFolder + key);
}
void LineupManager::PutPreferences(const std::string& key, const Bytes& data) {
    Storage::Write(Storage::MEDIA_DATAFOLDER, kFolder + key, data);
}

// The record is a short with the number of counters, then one byte for each id. The counters 0, 0,
// 3 become the length 3 and the bytes 0, 0, 3.
Bytes LineupManager::Write() const {
    OutputStream out;
    StreamUtil::WriteShort(out, int(showCount_.size()));
    for (int8_t count : showCount_) out.Put(count);
    return std::move(out).ToByteArray();
}

void LineupManager::Load(const Bytes& record) {
    showCount_.clear();
    if (record.empty()) return;  // the save is older than this feature
    InputStream in(record);
    showCount_.resize(in.CheckCount(StreamUtil::ReadShort(in)));
    for (int8_t& count : showCount_) count = in.Get<int8_t>();
}

}  // namespace game
