/*
 * Hands a save to the service and fetches it again by the code that the service returned. Apart
 * from the start, each request sends this code to the same script with a different mode. Offline,
 * nothing is sent and the caller gets an empty value, MIGRATION_NONE or −1. ConnectMigrationStart
 * sends the data as given, while ConnectMigrationRead unpacks it with Expand.
 */
#include "base/errors.h"
#include "base/log.h"
#include "base/text.h"
#include "io/compressor.h"
#include "service/morvo_base.h"

// The functions of MorvoBase that move a save to another device.
namespace morvo {
namespace {

// Expand recognises packed data only by these three bytes, so an unpacked save must not begin with
// them.
constexpr std::string_view kPacked = "ZIP";  // at the start of a packed save

std::string Ask(const char* mode, const std::string& code) {
    return "migration.php" + MakeQuery("mode", mode) + MakeQuery("pw", code);
}
int AskForState(const std::string& cgi) {
    return MorvoBase::OfflineMode() ? MorvoBase::MIGRATION_NONE
                                    : ParseInt(MorvoBase::ConnectText(cgi));
}

}  // namespace

std::string MorvoBase::ConnectMigrationStart(const Bytes& data) {
    if (OfflineMode()) return "";
    Bytes reply = Connect(Ask("start", ""), data);
    return std::string(AsText(reply));
}
Bytes MorvoBase::ConnectMigrationRead(const std::string& code) {
    return OfflineMode() ? Bytes() : Expand(Connect(Ask("read", code)));
}
int MorvoBase::ConnectMigrationComplete(const std::string& code, const std::string& device) {
    return AskForState(Ask("complete", code) + MakeQuery("n", device));
}
int MorvoBase::ConnectMigrationCancel(const std::string& code) {
    return AskForState(Ask("cancel", code));
}
int MorvoBase::ConnectMigrationState(const std::string& code) {
    return AskForState(Ask("state", code));
}
int64_t MorvoBase::ConnectMigrationCheck(const std::string& code, int userId) {
    if (OfflineMode()) return -1;
    std::string reply = ConnectText(Ask("check", code) + MakeQuery("back_userid", userId));
    // Text that is not a number, 0 and negative values all become −1. A failed connection still
    // throws, because the request is outside the try block.
    try {
        int64_t time = ParseLong(reply);
        return time > 0 ? time : -1;
    } catch (const FormatException&) {
        return -1;
    }
}

// A failure while packing is only logged, and the save is then used unpacked.
Bytes MorvoBase::Compress(const Bytes& data, bool verify) try {
    Bytes packed = Compressor::Compress(data);
    if (packed.empty() || packed.size() >= data.size()) return data;
    if (verify && Compressor::Expand(packed) != data) return data;
    packed.insert(packed.begin(), kPacked.begin(), kPacked.end());
    return packed;
} catch (const std::exception& error) {
    Log::Info("packing", error);
    return data;
}
Bytes MorvoBase::Expand(const Bytes& data) {
    // Compress can return a save without the mark, so such data passes unchanged.
    if (data.size() <= kPacked.size() || !AsText(data).starts_with(kPacked)) return data;
    return Compressor::Expand(std::span(data).subspan(kPacked.size()));
}

}  // namespace morvo
