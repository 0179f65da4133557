/*
 * Reads the list of games from a table in text form and finds store pages in it. Load chooses
 * between the included list and the stored one by their dates, and Take replaces both the list in
 * memory and the stored file. Both go through Read, which builds a complete new list before
 * anything is replaced.
 */
#include "service/app_list.h"

#include <fmt/format.h>

#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/encrypter.h"
#include "io/storage.h"
#include "io/stream_util.h"
#include "language/language.h"

namespace morvo {
namespace {

constexpr const char *APPLIST_RESOURCE = "applist.txt", *APPLIST_FILE = "app/list.bin";

// Keeps −1, which means "not released", and turns smaller numbers into 0.
int ReadDate(const std::string& cell) {
    int64_t date = ParseLong(cell);
    return date < -1 ? 0 : int(date);
}

void Put(GameAppli& appli, int column, const std::string& cell) {
    constexpr int kColumns = 50;
    switch (column) {
        case 0:
            appli.Pid = ParseInt(cell);
            break;
        case 1:
            appli.Language = ToLower(cell);
            break;
        case 2:
            appli.Name = cell;
            break;
        case 10:
            appli.AndPkg = cell;
            break;
        case 11:
            appli.AndPrice = ParseInt(cell);
            break;
        case 12:
            appli.AndDate = ReadDate(cell);
            break;
        case 20:
            appli.IOSId = cell;
            break;
        case 21:
            appli.IOSPrice = ParseInt(cell);
            break;
        case 22:
            appli.IOSDate = ReadDate(cell);
            break;
        case 23:
            appli.IOSPkg = cell;
            break;
        default:
            // Other numbers from 0 to 49 are ignored, so a list can have columns that this program
            // does not know. Numbers outside that range mean a damaged list.
            if (column < 0 || column >= kColumns) throw FormatException("no such column");
    }
}

}  // namespace

// The first line says which column each cell belongs to: with "0,2,10" the line "7,Town,a.b" sets
// Pid to 7, Name to "Town" and AndPkg to "a.b". Cells are split at each comma, so a name cannot
// contain one.
AppList AppList::Read(std::span<const uint8_t> data) {
    InputStream in(data);
    AppList list{.date = StreamUtil::ReadInt(in)};
    List<std::string> lines = StringUtil::Split(StreamUtil::ReadString(in), "\n");
    List<std::string> columns = StringUtil::Split(lines[0], ",");
    for (size_t i = 1; i < lines.size(); i++) {
        List<std::string> cells = StringUtil::Split(lines[i], ",");
        GameAppli& appli = list.applis.emplace_back();
        for (size_t k = 0; k < columns.size(); k++) Put(appli, ParseInt(columns[k]), cells[k]);
    }
    return list;
}

void AppList::Load() {
    // The try block is inside the loop, so a damaged list does not keep the other one from being
    // used.
    for (int media : {Storage::MEDIA_RESOURCE, Storage::MEDIA_DATAFOLDER}) try {
            bool isOurs = media == Storage::MEDIA_RESOURCE;
            auto data = Storage::Read(media, isOurs ? APPLIST_RESOURCE : APPLIST_FILE);
            if (!data) continue;
            // Only the stored file is encoded; Take writes it that way.
            if (!isOurs) Encrypter::Decode(*data);
            AppList list = Read(*data);
            // With equal dates the included list stays, since it is read first.
            if (list.date > date) *this = std::move(list);
        } catch (const std::exception& error) {
            Log::Info("list of games", error);
        }
}

std::string AppList::StorePage(std::string_view package) const {
    const GameAppli* best = nullptr;
    std::string name = ToLower(std::string(package));
    // For Japanese players this is an entry in "ja", for others an entry in any other language, or
    // in none.
    auto isOurs = [](const GameAppli& a) { return (a.Language == "ja") == Language::Japanese(); };
    for (const GameAppli& appli : applis) {
        bool fits = ToLower(appli.AndPkg) == name || ToLower(appli.IOSPkg) == name;
        if (appli.IOSId.empty() || !fits) continue;
        // The first fitting entry is taken and gives way only to one in the player's language. So
        // a game that exists just in another language still has a page.
        if (!best || (isOurs(appli) && !isOurs(*best))) best = &appli;
    }
    if (!best || Config::URL_APP_STORE.empty()) return "";
    return fmt::format("{}{}/app/id{}?mt=8", Config::URL_APP_STORE,
                       best->Language == "ja" ? "/jp" : "", best->IOSId);
}

void AppList::Take(std::span<const uint8_t> data) {
    *this = Read(data);
    // Reached only if Read did not throw, so damaged data is neither used nor stored. Encode works
    // in place and needs a copy.
    Bytes hidden(data.begin(), data.end());
    Encrypter::Encode(hidden);
    Storage::Write(Storage::MEDIA_DATAFOLDER, APPLIST_FILE, hidden);
}

}  // namespace morvo
