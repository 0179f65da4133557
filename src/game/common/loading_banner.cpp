/*
 * Draws a panel with the current task, moving dots and a hint. The constructor loads the picture
 * and chooses the first hint. Update counts the frames that drive the label, the dots and the
 * change of hints, so it must run regularly; Draw changes nothing in the banner.
 */
#include "game/common/loading_banner.h"

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/hints_data.h"
#include "game/view/game_view.h"
#include "game/view/library_misc.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "io/asset_reader.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kWidth = 240, kHeight = 120, kBackground = 0;
constexpr int kHintFrames = 60, kConnectFrames = 40;

const char* LabelText(int label, int frame) {
    switch (label) {
        case LoadingBanner::DISP_TYPE_CONNECT:
            // The text changes after 40 frames, whatever the request is doing.
            return frame < kConnectFrames ? "通信中" : "読込中";
        case LoadingBanner::DISP_TYPE_GET_TIME:
            return "時刻取得中";
        case LoadingBanner::DISP_TYPE_MAP:
            return "まもなく到着します";
        default:
            return "読込中";
    }
}

}  // namespace

LoadingBanner::LoadingBanner(int hintFlag) : hintFlag_(hintFlag) {
    // Without this archive pictures_ stays null, and Draw leaves out the background.
    if (auto archive = AssetReader::GetData("connect.dat")) {
        pictures_ = std::make_shared<ResourceManager>();
        pictures_->Load(std::move(*archive));
    }
    DrawLots();
}

void LoadingBanner::Update() {
    // Counts first, so the first change comes at frame 60 and not right after the constructor's
    // choice.
    if (++frame_ % kHintFrames == 0) DrawLots();
}

// Each hint has a chance of its own. In the first game hints for beginners get all of the chance.
void LoadingBanner::DrawLots() {
    bool first = hintFlag_ & HintsData::FLAG_FIXED_AT_FIRST_GAME;
    auto weight = [&](const HintsData& hint) {
        // Weight 0 rules a hint out. If hintFlag_ is 0, this filter is skipped and each hint
        // counts with its own rate.
        if (hintFlag_ != 0 && !hint.Check(hintFlag_)) return 0;
        return first && hint.Check(HintsData::FLAG_FIXED_AT_FIRST_GAME) ? 1000 : hint.rate;
    };
    // If no hint is chosen, the previous one stays.
    if (const HintsData* hint = Lib::GetLottayArray(Data::hintsData, weight)) hintId_ = hint->id;
}

void LoadingBanner::Draw(Graphics& g, int label, int percent) const {
    GameView& view = GameView::GetInstance();
    g.PushOrigin((view.GetGameWidth() - kWidth) / 2, (view.GetGameHeight() - kHeight) / 2, false);
    if (pictures_) pictures_->DrawSeb(g, 0, 0, kBackground, 0);
    std::string text = Language::LT(LabelText(label, frame_));
    g.PushFont(10);
    // Centres the label alone. The percentage and the dots are added afterwards, so the start of
    // the line stays in place while they change.
    int x = (kWidth - g.StringWidth(text)) / 2;
    // The default of −1 hides the number, but 0 is shown.
    if (percent >= 0) text += fmt::format(" {}%", percent);
    // Adds 0 to 3 dots and starts with one: frame 0 gives 1, frame 8 gives 3, and frame 12 gives
    // none.
    text.append((frame_ + 4) / 4 % 4, '.');
    g.DrawString(text, x, 7, Graphics::ANCHOR_LEFT, AppData::Rgb(240, 240, 240));
    if (const HintsData* hint = Data::hintsData.Find(hintId_)) {
        g.DrawString("～ひつじさんのヒント日誌～", kWidth / 2, 30, Graphics::ANCHOR_CENTER,
                     AppData::Rgb(32, 32, 32));
        TextLayout::Draw(g, fmt::format("<bo=181818>{}</bo>", hint->text), 14, 46, 212, 64,
                         AppData::Rgb(240, 240, 240), 2, kMiddle);
    }
    g.PopFont();
    g.PopOrigin();
}

}  // namespace game
