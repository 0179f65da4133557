/*
 * Carries reports and saves to the support server and back, cut into pieces. A Transfer holds the
 * pieces still to do and is shared between the caller and the returned function; a piece leaves it
 * only after success, so calling the function again after an error resumes there. For sending,
 * PlanToSend builds the report and, if wanted, a file of all system records, and Send uploads
 * them. For receiving, Receive fills the file of the Transfer, and Take stores it after Check has
 * accepted it.
 */
#include "game/online/support.h"

#include "base/calendar.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/text.h"
#include "base/url.h"
#include "game/common/app_data.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/online/migration.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/view/library_texts.h"
#include "host/host.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/stream_util.h"
#include "language/language.h"
#include "service/http.h"
#include "service/request.h"

namespace game::Support {
namespace {

using namespace AppData;

constexpr size_t kPieceSize = 5'120'000;
// The format of a support file: these letters, the version of the format, the type of device, the
// kind of contents, and then the records.
constexpr std::string_view kMark = "save";
// Four letters and three single bytes; the last one, at index 6, is the kind of contents.
constexpr size_t kHead = 7;
constexpr int kAllRecords = 0xFF, kLastRealm = 0x7F;  // lower values: a single realm

// Callers append more "&name=value" parts, so URL_SP must already contain the start of a query.
std::string Address() { return fmt::format("{}&ver={}", Config::URL_SP, APPLI_VERSION); }

std::string Now() {
    JCalendar now = JCalendar::GetInstance();
    // The calendar counts months from 0, hence the + 1. The result looks like
    // "2030.01.05_09.07.00", without spaces, since it becomes part of a URL.
    return fmt::format("{}.{:02}.{:02}_{:02}.{:02}.{:02}", now.Get(JCalendar::YEAR),
                       now.Get(JCalendar::MONTH) + 1, now.Get(JCalendar::DATE),
                       now.Get(JCalendar::HOUR_OF_DAY), now.Get(JCalendar::MINUTE),
                       now.Get(JCalendar::SECOND));
}

// A report may come from a broken game, so values that cannot be read stay empty.
std::optional<Property> ReadRealm() try {
    Property save;
    save.Load(RecordStore::ReadRecord(RS_SYSTEM, RSSYS_SAVE1));
    save.DisposeBin();
    // An older save may have fewer values; after this, MakeReport can use each SAVEI and SAVEL
    // index.
    save.ints.resize(SAVEI_END);
    save.lngs.resize(SAVEL_END);
    return save;
} catch (const std::exception& error) {
    Log::Info("report", error);
    return std::nullopt;
}

Bytes PackRecords() {
    OutputStream out;
    for (char letter : kMark) out.Write(letter);
    out.Write('0');
    out.Write(Config::APPLI_TYPE);
    out.Write(kAllRecords);
    RecordStore records(RS_SYSTEM);
    for (int i = 0; i < records.GetNumRecords(); i++) {
        // Stays empty if reading fails, but is written all the same. Otherwise the later records
        // would move up, and Check and Take find records by their index.
        Bytes record;
        try {
            record = records.ReadRecord(i);
        } catch (const MorvoException& error) {
            Log::Info("report", error);
        }
        StreamUtil::WriteBytes(out, record);
    }
    return std::move(out).ToByteArray();
}

// The position in the result equals the record number in the store. Call it only for a file whose
// head ContentOf has recognized.
std::vector<Bytes> ReadRecords(const Bytes& file) {
    InputStream in(file);
    in.Skip(kHead);
    std::vector<Bytes> records;
    while (in.Available() > 0) records.push_back(StreamUtil::ReadBytes(in));
    return records;
}
// The kind of contents of a support file; −1: it is a plain save of a realm.
int ContentOf(const Bytes& file) {
    bool marked = file.size() >= kHead && std::equal(kMark.begin(), kMark.end(), file.begin());
    return marked ? file[kHead - 1] : -1;
}
// Gives the bytes that Property can load: the first record behind the head for a single realm, or
// the whole file if it has no head.
Bytes RealmOf(const Bytes& file) {
    int content = ContentOf(file);
    if (content < 0 || content > kLastRealm) return file;
    InputStream in(file);
    in.Skip(kHead);
    return StreamUtil::ReadBytes(in);
}

// "NG", with the reason in the second line. −200: there is no such file.
bool IsMissing(const Bytes& reply) {
    if (reply.size() < 2 || reply[0] != 'N' || reply[1] != 'G') return false;
    std::string text(reply.begin(), reply.end());
    // A missing file is a normal answer that Receive reports as size 0; any other "NG" ends the
    // request with an exception.
    if (text.find("-200") != text.npos) return true;
    throw Http::ConnectionException(Http::HTTP_NG, text);
}

std::string FileOf(const std::string& code) { return URLEncoder::Encode(code + ".bin"); }

Bytes Get(const std::string& url) { return Http::Connect({.url = url, .check = false}).at(0); }

// The report is the first piece, and the data follows with its own index from 0. Date and user are
// put together once, so all pieces of a transfer carry the same ones. With empty data just the
// report is left, so `count` is at least 1.
TransferRef Plan(const std::string& report, const Bytes& data, const std::string& more,
                 size_t pieceSize) {
    auto transfer = std::make_shared<Transfer>();
    std::string country = JLocale::GetDefault().country;
    std::string from = fmt::format("&date=({})&uid={}&country={}{}", Now(),
                                   MorvoService::GetInstance().GetUserId(),
                                   country.empty() ? "other" : country, more);
    transfer->pieces.push_back(
        {Address() + "&file=info&index=0" + from, Bytes(report.begin(), report.end())});
    for (size_t at = 0; at < data.size(); at += pieceSize) {
        auto begin = data.begin() + std::ptrdiff_t(at);
        size_t length = std::min(pieceSize, data.size() - at);
        transfer->pieces.push_back(
            {fmt::format("{}&file=save&index={}{}", Address(), at / pieceSize, from),
             Bytes(begin, begin + std::ptrdiff_t(length))});
    }
    transfer->count = transfer->pieces.size();
    return transfer;
}

void CountPieces(Transfer& transfer) {
    // With 4 pieces planned and 1 left this gives (4 - 1) * 100 / 4 = 75. `count` cannot be 0
    // here, as the callers have just finished a piece.
    transfer.percent = int((transfer.count - transfer.pieces.size()) * 100 / transfer.count);
}

}  // namespace

size_t SavesSize() {
    RecordStore records(RS_SYSTEM);
    size_t size = 0;
    for (int i = 0; i < records.GetNumRecords(); i++)
        size += size_t(std::max(records.GetRecordSize(i), 0));
    return size;
}

std::string MakeReport(bool withSaves) {
    std::string version = "e", appliVersion, date, rank;
    // If the realm cannot be read, the report is still made: the version stays "e" and the other
    // values of the realm stay empty.
    if (auto realm = ReadRealm()) {
        version = std::to_string(realm->ints[SAVEI_SAVEDATA_VERSION]);
        appliVersion = std::to_string(realm->ints[SAVEI_SAVEDATA_APPLI_VERSION]);
        date = Lib::FormatDateString(realm->lngs[SAVEL_SAVEDATA_DATE], "yyyy-MM-dd HH:mm:ss");
        rank = std::to_string(realm->ints[SAVEI_BEST_TOWN_RANK]);
    }
    const char* language = Language::Japanese()  ? "Japanese"
                           : Language::English() ? "English"
                                                 : "Other";
    // In seconds; 3725 appears below as 1:2:5, without leading zeros.
    int64_t played = GetPlayTimeMillis() / 1000;
    MorvoService& service = MorvoService::GetInstance();
    return fmt::format(
        "dev={}\nlanguage={}\npkg={}\nfirst{}\nver{},{}\nsavever={}\nsavedate={}\nerr={}\n"
        "saveErr={}\n{}\nplayTime={}:{}:{}\ntownRank={}\nuserId={}\nfriendId={}\nfriendName={}\n"
        "lastPvpFriendId={}\ncreatedEntitesNum={}",
        Host::Get().Model(), language, Host::Get().PackageName(), Saved(SYSSAVEI_FIRST_VERSION),
        APPLI_VERSION, version, appliVersion, date, Saved(SYSSAVES_ERROR),
        Saved(SYSSAVES_SAVE_ERROR), withSaves ? "system" : "save1", played / 3600, played / 60 % 60,
        played % 60, rank, service.GetUserId(), service.GetFriendId(),
        MyFriend::GetInstance().GetFriendName(), Saved(SYSSAVEI_LAST_PVP_FRIEND_ID),
        Saved(SYSSAVEL_CREATED_ENTITES_NUM));
}

// ---- Sending

TransferRef PlanToSend(bool withSaves, bool isCrash) {
    // Used just for a crash. Without saves the data is empty, and the plan consists of the report
    // alone.
    std::string folder = (withSaves ? "crash_" : "info_crash_") + Host::Get().PackageName();
    return Plan(MakeReport(withSaves), withSaves ? PackRecords() : Bytes(),
                isCrash ? MakeQuery("folder", folder) : "", kPieceSize);
}

Fetch<bool> Send(TransferRef transfer) {
    return [transfer] {
        while (!transfer->pieces.empty()) {
            const Piece& piece = transfer->pieces.front();
            Http::Connect({.url = piece.url, .body = piece.body});
            // Only after Connect has returned: if it throws, the piece stays in front and is sent
            // again by the next call. `piece` refers to this element and must not be used
            // afterwards.
            transfer->pieces.pop_front();
            CountPieces(*transfer);
        }
        return true;
    };
}

// ---- Receiving

Fetch<size_t> Receive(TransferRef transfer, const std::string& code) {
    return [transfer, load = Address() + "&load=" + FileOf(code)]() -> size_t {
        // No plan yet: ask for the size and divide the file. A repeated call after an error skips
        // this and fetches the remaining pieces. An empty file leaves `count` at 0 and returns 0,
        // just like a missing one.
        if (transfer->count == 0) {
            Bytes reply = Get(load + "&size=1");
            if (IsMissing(reply)) return 0;
            int size = ParseInt(std::string(reply.begin(), reply.end()));
            constexpr int kLargest = 64 << 20;
            // Checked before the memory is reserved, because the number comes from the reply. The
            // limit is 64 MiB.
            if (size < 0 || size > kLargest)
                throw Http::ConnectionException(Http::HTTP_NG, "a file of impossible size");
            transfer->file.resize(size_t(size));
            // A file of 12,000,000 bytes gives pieces at 0, 5,120,000 and 10,240,000, the last
            // with 1,760,000 bytes. Each one remembers its place for the copying below.
            for (size_t at = 0; at < size_t(size); at += kPieceSize) {
                size_t length = std::min(kPieceSize, size_t(size) - at);
                transfer->pieces.push_back(
                    {fmt::format("{}&pos={}&len={}", load, at, length), {}, at, length});
            }
            transfer->count = transfer->pieces.size();
        }
        while (!transfer->pieces.empty()) {
            const Piece& piece = transfer->pieces.front();
            Bytes part = Get(piece.url);
            // A shorter part would leave zeros in the file, and a longer one would write beyond
            // its place.
            if (part.size() != piece.length)
                throw Http::ConnectionException(Http::HTTP_NG, "a piece of the file is missing");
            std::ranges::copy(part, transfer->file.begin() + std::ptrdiff_t(piece.at));
            transfer->pieces.pop_front();
            CountPieces(*transfer);
        }
        return transfer->file.size();
    };
}
Fetch<bool> Remove(const std::string& code) {
    // The URL is built now, because `code` is a reference that may be gone when the function runs.
    return [remove = Address() + "&delete=" + FileOf(code)] {
        Http::Connect({.url = remove});
        return true;
    };
}

// ---- Any file, also without a screen

Fetch<bool> SpOut(const Bytes& data, const std::string& name, const std::string& infomation,
                  const std::exception* error) {
    // Smaller pieces than for the saves. Plan copies the data and the error is turned into text
    // here, so neither has to outlive this call.
    constexpr size_t kPiece = 1 << 20;
    std::string report = fmt::format(
        "dev={}\nver={}\nuserid={}\nlocale={}\n{}\n", Host::Get().Model(), APPLI_VERSION,
        MorvoService::GetInstance().GetUserId(), Host::Get().Locale(), infomation);
    if (error) report += fmt::format("error={},{}", Http::GetErrorCode(), Log::Info(*error));
    return Send(Plan(report, data, (error ? "&err=1" : "") + MakeQuery("name", name), kPiece));
}
Fetch<Bytes> SpIn(const std::string& code) {
    auto transfer = std::make_shared<Transfer>();
    return [transfer, receive = Receive(transfer, code), remove = Remove(code)] {
        // Deletes the file on the server only once all of it has arrived, since Receive throws
        // otherwise. If the deletion fails, another call finds no pieces left and just tries to
        // delete again. A missing file gives empty bytes.
        if (receive() > 0) remove();
        return transfer->file;
    };
}

// Loads the contents into temporary objects to see whether they can be read, and stores nothing. A
// file that does not pass causes an exception, not a return value.
Received Check(const Bytes& file) {
    if (ContentOf(file) != kAllRecords) {
        Property().Load(RealmOf(file));
        return Received::Realm;
    }
    std::vector<Bytes> records = ReadRecords(file);
    // PackRecords writes an empty record for one it could not read, so the two needed ones are
    // tested for that as well.
    if (records.size() < 2 || records[RSSYS_SYSSAVE].empty() || records[RSSYS_SAVE1].empty())
        throw IllegalFileException("the support file lacks a record");
    for (int record : {RSSYS_SYSSAVE, RSSYS_SAVE1}) Property().Load(records[record]);
    return Received::Everything;
}

void Take(const Bytes& file, bool keepsIdentity) {
    // Runs before anything is written, so a file that fails leaves the present saves untouched. It
    // also ensures that the records used below exist.
    if (Check(file) == Received::Realm) {
        RecordStore::WriteRecord(RS_SYSTEM, RSSYS_SAVE1, RealmOf(file));
        Saved(SYSSAVEI_SAVE_EXISTS) = 0;
        return SaveSystem();
    }
    std::vector<Bytes> records = ReadRecords(file);
    // A reference, so that the changed save gets into `records` and from there to
    // KeepForNextStart.
    Bytes& system = records[RSSYS_SYSSAVE];
    if (keepsIdentity) {
        Property save;
        save.Load(system);
        // Puts the service data of this device in place of that from the file. A save with too few
        // entries for this slot is left as it is.
        if (save.bins.size() > SYSSAVEB_MORVO_SERVICE)
            save.bins[SYSSAVEB_MORVO_SERVICE] = MorvoService::GetInstance().Write();
        system = save.ToByteArray();
    }
    KeepForNextStart(system, records[RSSYS_SAVE1]);
}

}  // namespace game::Support
