/*
 * Fills a strip of the screen with a picture from banner.dat until an advertisement takes over.
 * Draw drives it all: it creates the advertisement after a delay, drops the picture while the
 * strip is not visible and calls Load when a new one is due. The index chosen by Load travels
 * through the touch area to OnTouchEvent, which decides by it whether a click opens the site.
 */
#include "game/view/game_banner.h"

#include "app/canvas.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/log.h"
#include "base/random.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"

namespace game {

namespace {

constexpr const char* FILENAMES[] = {"friend_banner_00.png", "banner_00.png", "banner_01.png",
                                     "banner_02.png",        "banner_03.png", "banner_04.png"};
constexpr int kFriends = 0, kChangeMs = 20000, kAdvertMs = 10000;

}  // namespace

GameBanner& GameBanner::GetInstance() {
    static GameBanner& banner = *new GameBanner;
    return banner;
}

GameBanner::GameBanner() : begin_(Clock::ElapsedMs()) {}

bool GameBanner::Visible() const { return GetHeight() > 0 && !(advert_ && advert_->IsLoad()); }

bool GameBanner::IsAdvertComing() const { return advert_ && advert_->Exists(); }

// The advertisement is created first, because some know their height only after they have arrived.
void GameBanner::Draw(Graphics& g) {
    int64_t now = Clock::ElapsedMs();
    // The delay counts from the first GetInstance. advert_ stays set afterwards, so this happens
    // once.
    if (!advert_ && now - begin_ >= kAdvertMs && Host::Get().HasAdverts()) {
        advert_ = std::make_unique<AdMobView>();
        if (!advert_->IsStart()) advert_->Start();
    }
    if (!Visible()) return Unload();
    // A changed_ of 0 means that no picture was ever tried. While an advertisement is on its way
    // the current picture stays.
    if (!IsAdvertComing() && (!changed_ || now - changed_ > kChangeMs)) Load();

    auto x = float(GetX()), y = float(GetY());
    g.FillRect(x, y, GetWidth(), GetHeight(), Graphics::BLACK);
    if (!image_) return;
    // Keeps the proportions: a picture of 640 by 100 in a strip 50 high becomes 320 wide, and a
    // strip 400 wide leaves 40 on each side.
    int width = image_->GetWidth() * GetHeight() / std::max(image_->GetHeight(), 1);
    int left = (GetWidth() - width) / 2;
    bool pressed = CheckFirstTouch(0);
    if (!pressed) g.PushRenderMode(Graphics::OP_ADD, 240, 15);
    g.DrawScaledImage(image_, x + float(left), y, width, GetHeight(), 0, 0, image_->GetWidth(),
                      image_->GetHeight());
    if (!pressed) g.PopRenderMode();
    // Relative to the strip, so x and y are not added as they are for drawing.
    AddTouchComponent(0, left, 0, width, GetHeight(), current_);
}

// The first picture is the one about friends. After that they are chosen at random.
void GameBanner::Load() {
    // Set before the attempt, so that a failure also waits for the next change instead of reading
    // the archive again on each frame.
    changed_ = Clock::ElapsedMs();
    try {
        auto data = AssetReader::GetData("banner.dat");
        if (!data) return Unload();
        JarInflater archive(*data);
        std::vector<int> candidates;
        for (int i = 0; i < int(std::size(FILENAMES)); i++)
            if ((i == kFriends || image_) && i != current_ && archive.Exist(FILENAMES[i]))
                candidates.push_back(i);
        if (candidates.empty()) return;  // there is no other picture
        current_ = Random::Pick(candidates);
        image_ = Image::Load(*archive.GetData(FILENAMES[current_]));
    } catch (const std::exception& error) {
        Unload();
        Log::Error("banner.dat", error);
    }
}

void GameBanner::Unload() {
    image_ = nullptr;
    current_ = -1;
}

void GameBanner::OnTouchEvent(const TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_CLICK && e.component->value != kFriends &&
        !Config::URL_SITE.empty())
        Canvas::OpenBrowser(Config::URL_SITE);
}

}  // namespace game
