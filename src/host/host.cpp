/*
 * Gives the machine that can do nothing its answers: questions are declined, stores stay empty and
 * requests to other programs fail. The constructor puts a new host into `current`, and Get hands
 * that host to all callers. Random bytes, the scale and reading of files do real work here.
 */
#include "host/host.h"

#include <sys/random.h>

#include <algorithm>
#include <fstream>
#include <iterator>

#include "host/offers.h"
#include "host/program.h"

namespace morvo {

static Host* current = nullptr;

// Without a host, the first call creates the fallback, whose constructor makes it current too. A
// host created later takes its place.
Host& Host::Get() {
    if (current) return *current;
    static Host nothing;
    return nothing;
}

Host::Host() { current = this; }
Host::~Host() {
    // An older host must not clear the pointer to a newer one. If the newest host goes, Get
    // returns the fallback, not the host before it.
    if (current == this) current = nullptr;
}

void Host::AddExpectation(const std::string&, Fault, Patience) {}
void Host::AddCommand(const std::string&, Command) {}
void Host::SetTextFinder(TextFinder) {}

void Program::Close() { Host::Get().Quit(); }

std::string Host::RandomBytes(int count) {
    std::string bytes(size_t(std::max(count, 0)), '\0');
    // getrandom may deliver fewer bytes than requested or be interrupted, so each round continues
    // behind the bytes that are already there.
    for (size_t done = 0; done < bytes.size();) {
        ssize_t got = getrandom(bytes.data() + done, bytes.size() - done, 0);
        if (got > 0) done += size_t(got);
    }
    return bytes;
}

float Host::ScaleRatio(int width, int height, int space) {
    Size app = AppSize();
    // The tighter direction decides. A picture of 540 × 800 in an app area of 1080 × 1920 with
    // `space` 120 gives min(200, 225) = 200.
    return std::min(float(app.width) * 100 / float(width),
                    float(app.height - space) * 100 / float(height));
}

const std::vector<Touch>& Host::Touches() {
    static const std::vector<Touch> none;
    return none;
}

int Host::Dialog(int type, const std::string&, const std::string&,
                 const std::vector<std::string>& captions) {
    // CANCEL is the answer wherever that button exists. A question with just two answers gets NO.
    if (captions.size() > 2 || type == DIALOG_YESNOCANCEL) return CANCEL;
    return captions.size() == 2 || type == DIALOG_YESNO ? NO : CANCEL;
}

std::string Host::EditText(const std::string& text, int, int) { return text; }
int Host::Choose(const std::string&, const std::string&, const std::vector<std::string>&) {
    return -1;
}
Host::LanguageChoice Host::PickLanguage(const std::vector<std::string>& names) {
    int chosen = Choose("", "", names);
    if (chosen < 0) return {};
    // The code is the index in `names` written as digits, for example "2" for the third name.
    return {std::to_string(chosen), ""};
}

std::optional<std::string> Host::StorePicture(const std::string&, std::span<const uint8_t>, bool) {
    return std::nullopt;
}
void Host::PutBytes(const std::string&, std::span<const uint8_t>) {}
std::optional<std::vector<uint8_t>> Host::GetBytes(const std::string&) { return std::nullopt; }

bool Host::FileExists(const std::string& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

std::optional<std::vector<uint8_t>> Host::ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    // On Linux a stream can also open a directory, so the file type is checked too. An empty file
    // gives an empty list, not a missing value.
    if (!FileExists(path) || !file) return std::nullopt;
    return std::vector<uint8_t>(std::istreambuf_iterator<char>(file), {});
}

bool Host::OpenMail(const std::string&, const std::string&) { return false; }
void Host::Share(const std::string&, const std::string&, const std::string&) {}
bool Host::StartApp(const std::string&, const std::string&) { return false; }
bool Host::Companion(const std::string&, int) { return false; }
std::vector<std::optional<std::string>> Host::InstallBonus(const std::string&, int) {
    return {"-2", "", std::nullopt};
}
void Host::Notify(int64_t, const std::string&, const std::string&) {}

Offers& Host::GetOffers() {
    static Offers nobody;
    return nobody;
}
Host::Advert Host::CreateBanner(int, const std::string&, int) { return 0; }

}  // namespace morvo
