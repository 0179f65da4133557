/*
 * Takes a series of screen pictures over many frames, and passes texts and pictures to other
 * programs. The constructor parses the tables into entries_; Update sets the aspect ratio for an
 * entry, waits, and has Take read, fit and store the picture; Finish then gives the paths to the
 * callback. Update has to run once per frame until it returns true. ShareScreenshot requests a
 * single picture and opens the chooser from its callback.
 */
#include "app/screen_capture.h"

#include <fmt/format.h>

#include "app/canvas.h"
#include "app/form_manager_base.h"
#include "base/config.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/numbers.h"
#include "base/string_util.h"
#include "graphics/image.h"
#include "host/gpu.h"
#include "host/host.h"
#include "host/morvo_plugin.h"
#include "host/png.h"
#include "language/language.h"

namespace morvo {
namespace {

constexpr int kSettling = 10;  // frames to wait after a change
const std::vector<std::string> kShopSizes = {
    "1242:2688,_1242_2688_65inch", "1242:2208,_1242_2208_55inch", "2048:2732,_2048_2732_129inch"};
const std::vector<std::string> kLandscapeShopSizes = {
    "2688:1242,_2688_1242_65inch", "2208:1242,_2208_1242_55inch", "2732:2048,_2732_2048_129inch"};

Ref<Image> GrabScreen() {
    Size size = Host::Get().ScreenSize();
    Pixels pixels{size.width, size.height, std::vector<uint32_t>(size_t(size.width * size.height))};
    Deref(Host::Get().GetGpu()).ReadPixels(0, 0, 0, size.width, size.height, pixels.data.data());
    // Makes the picture opaque, whatever alpha the screen holds.
    for (uint32_t& pixel : pixels.data) pixel |= 0xFF000000;
    return Image::Load(EncodePng(pixels), Image::Format::ARGB32, Image::Filter::Trilinear);
}

// Cuts the picture off at the lower edge, or adds a black strip there.
Ref<Image> Fit(const Ref<Image>& screen, int width, int height) {
    // The number of rows that gives the wanted proportions at full width: for a screen of
    // 1080x2400 and a target of 1242x2688 it is 2337, so 63 rows are cut off. Resize then makes
    // the exact size.
    int wanted = ToInt(float(screen->GetWidth()) * float(height) / float(width) + 0.1f);
    Ref<Image> cut = Image::CreateImage(screen->GetWidth(), wanted, Image::Format::ARGB32);
    cut->Clear(int32_t(0xFF000000));
    int rows = std::min(wanted, screen->GetHeight());
    cut->SetARGBPixels(0, 0, screen->GetWidth(), rows,
                       screen->GetARGBPixels(0, 0, screen->GetWidth(), rows));
    cut->Resize(width, height, Image::Filter::Bilinear);
    return cut;
}

}  // namespace

ScreenCapture::ScreenCapture(std::vector<std::string> tables, OnCaptureCompleted method,
                             bool temporary)
    : method_(std::move(method)), temporary_(temporary) {
    if (tables.empty()) tables = Config::LANDSCAPE_GAME ? kLandscapeShopSizes : kShopSizes;
    for (const std::string& table : tables) entries_.push_back(Parse(table));
}

// Also runs if the capture ends early, so that the size of the last entry does not stay.
ScreenCapture::~ScreenCapture() { Canvas::GetInstance().SetAspectRatio(); }

ScreenCapture::Entry ScreenCapture::Parse(const std::string& table) {
    std::vector<std::string> parts = StringUtil::Split(table, ",");
    Entry entry{.name = parts.size() > 1 ? parts[1] : ""};
    if (parts.empty() || parts[0].empty()) return entry;
    std::vector<std::string> size = StringUtil::Split(parts[0], ":");
    // atoi gives 0 for what is no number, so wrong letters end in the exception below, just like a
    // missing half.
    if (size.size() == 2)
        entry.width = std::atoi(size[0].c_str()), entry.height = std::atoi(size[1].c_str());
    if (entry.width < 1 || entry.height < 1)
        throw MorvoException(fmt::format("'{}' is no size of a picture", parts[0]));
    return entry;
}

bool ScreenCapture::Update() {
    if (next_ == entries_.size()) return true;
    const Entry& entry = entries_[next_];
    // frames_ goes from 1 to 10 in the first ten calls, and the eleventh takes the picture. An
    // entry without a size leaves the ratio as it is.
    if (frames_++ == 0 && entry.width > 0)
        Canvas::GetInstance().SetAspectRatio(entry.width, entry.height);
    if (frames_ <= kSettling) return false;
    try {
        Take(entry);
    } catch (const std::exception& error) {
        // A failed picture does not stop the others, so paths_ can be shorter than entries_.
        Log::Info("capture", error);
        MorvoPlugin::ShowToast(Language::LT("画像を保存できませんでした。"));
    }
    frames_ = 0;
    return ++next_ == entries_.size();
}

void ScreenCapture::Take(const Entry& entry) {
    Ref<Image> picture = GrabScreen();
    if (entry.width > 0) picture = Fit(picture, entry.width, entry.height);
    auto store = temporary_ ? MorvoPlugin::SaveToTmpCaptureDirectory : MorvoPlugin::SaveToSd;
    auto path = store("{date}" + entry.name + ".png", picture->EncodeToPNG());
    if (!path) throw MorvoException("the picture cannot be written");
    paths_.push_back(*path);
}

void ScreenCapture::Finish() const {
    if (method_) method_(paths_);
}

// ---- Sharing

namespace {

std::string Prepare(const std::string& text) {
    return text.empty() ? text : StringUtil::Replace(Language::LT(text), "<br>", "\n");
}

}  // namespace

void SNSShareUtil::ShareText(const std::string& text, const std::string& url) {
    MorvoPlugin::ShowShareChooser(Prepare(text), url, "");
}

void SNSShareUtil::ShareScreenshot(const std::string& text, const std::string& url,
                                   std::function<void()> captured) {
    const Canvas& canvas = Canvas::GetInstance();
    // Removes the pictures of earlier shares before a new one is taken.
    MorvoPlugin::DeleteTmpCaptureDirectory();
    FormManagerBase::GetInstance()->Capture(
        {fmt::format("{}:{},_share_screenshot", canvas.GetWidth(), canvas.GetHeight())},
        [text = Prepare(text), url, captured](const std::vector<std::string>& paths) {
            // Also called when no picture could be written; the chooser then stays closed.
            if (captured) captured();
            if (!paths.empty()) MorvoPlugin::ShowShareChooser(text, url, paths[0]);
        });
}

}  // namespace morvo
