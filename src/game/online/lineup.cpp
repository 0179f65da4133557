#include "game/online/lineup.h"

#include <algorithm>

#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/random.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/asset_reader.h"
#include "io/compressor.h"
#include "io/jar_inflater.h"
#include "io/stream_util.h"
#include "language/language.h"

namespace game {

LineupData LineupData::Load(int gameId, std::string_view cell) {
    List<std::string> fields = StringUtil::Split(cell, "@");
    LineupData lineup{.gameId_ = gameId,
                      .explain_ = fields[0],
                      .url_ = fields[1],
                      .file_ = fields[2],
                      .priority_ = ParseInt(fields[3])};
    for (const std::string& pair : StringUtil::Split(fields[4], "&")) {
        List<std::string> row = StringUtil::Split(pair, ",");
        lineup.ratio_.emplace_back(ParseInt(row[0]), ParseInt(row[1]));
    }
    return lineup;
}

int LineupData::GetRatio() const {
    if (explain_.empty() || url_.empty() || gameId_ == Config::PID || ratio_.empty()) return 0;
    auto own = std::find_if(ratio_.begin() + 1, ratio_.end(), [](const auto& row) {
        return row.first == Config::PID && row.second != -1;
    });
    return std::max(own == ratio_.end() ? ratio_[0].second : own->second, 0);
}

// There is no store to look up a package in.
std::string LineupData::GetURL() const {
    return url_.starts_with("http") ? url_ : Config::URL_SITE;
}

std::string LineupData::GetFileName() const { return fmt::format("gm{}{}.png", gameId_, file_); }

LineupManager& LineupManager::GetInstance() {
    static LineupManager manager;
    return manager;
}

std::vector<LineupData> LineupManager::ReadList(std::string_view text) {
    std::vector<LineupData> found;
    for (int language = Language::Get(); language >= 0 && found.empty(); language--)
        for (const std::string& line : StringUtil::Split(text, "\n")) {
            List<std::string> cells = StringUtil::Split(line, "\t");
            int gameId = ParseShort(cells[0]);
            if (gameId < 0) throw FormatException("a game has no such number");
            if (size_t(language) + 1 >= cells.size()) continue;
            LineupData lineup = LineupData::Load(gameId, cells[size_t(language) + 1]);
            if (lineup.GetRatio() > 0) found.push_back(std::move(lineup));
        }
    return found;
}

void LineupManager::Start() {
    constexpr int kFirst = 10'000'000;
    auto data = AssetReader::GetData("lineup.dat");
    if (!data) return;
    try {
        JarInflater archive(*data);
        Bytes list = Compressor::Expand(archive.GetData("list.bin").value_or(Bytes()));
        std::vector<LineupData> lineups = ReadList(std::string(list.begin(), list.end()));
        auto weight = [this](const LineupData& lineup) {
            bool isNew =
                size_t(lineup.gameId_) >= showCount_.size() || !showCount_[size_t(lineup.gameId_)];
            return lineup.GetRatio() + (isNew && lineup.priority_ > 0 ? kFirst : 0);
        };
        int total = 0;
        for (const LineupData& lineup : lineups) total += weight(lineup);
        if (total == 0) return;
        int left = Random::Rand(total);
        auto chosen = lineups.begin();
        while ((left -= weight(*chosen)) >= 0) ++chosen;
        chosen->image_ = Image::Load(archive.GetData(chosen->GetFileName()).value_or(Bytes()));
        auto id = size_t(chosen->gameId_);
        showCount_.resize(std::max(showCount_.size(), id + 1));
        showCount_[id]++;
        showLineup_ = std::move(*chosen);
    } catch (const std::exception& error) {
        Log::Info("lineup.dat", error);
    }
}

Bytes LineupManager::Write() const {
    OutputStream out;
    StreamUtil::WriteShort(out, int(showCount_.size()));
    for (int8_t count : showCount_) out.Put(count);
    return std::move(out).ToByteArray();
}

void LineupManager::Load(const Bytes& record) {
    showCount_.clear();
    if (record.empty()) return;  // by a game that did not count yet
    InputStream in(record);
    showCount_.resize(in.CheckCount(StreamUtil::ReadShort(in)));
    for (int8_t& count : showCount_) count = in.Get<int8_t>();
}

}  // namespace game
