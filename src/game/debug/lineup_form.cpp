/*
 * Shows one recommended app on the whole screen and lets the player open its page or leave. The
 * update counter uncovers the text in parts, and only after the last part do the choices react.
 * Keys and touches both work on `select_`, which Draw uses for the highlight and Update for the
 * action. RecommendGame picks the entry and creates the form.
 */
#include "game/debug/lineup_form.h"

#include "app/canvas.h"
#include "base/config.h"
#include "base/job.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_ids.h"
#include "game/common/soft_labels.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kTextWidth = 160, kTextHeight = 58, kStep = 10;  // updates

}  // namespace

LineupForm::LineupForm(LineupData lineup)
    : MyFormBase(AppData::FORMID_LINEUP), lineup_(std::move(lineup)) {}

bool LineupForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU);
    lay_.SetSize(kTextWidth, kTextHeight);
    lay_.SetAnchor(kMiddle);
    lay_.SetColor(AppData::ColorWhite);
    lay_.SetLineSpace(8);
    lay_.SetText(Language::LT(lineup_.explain_));
    lay_.Flush();
    return true;
}

bool LineupForm::Update() {
    MyFormBase::Update();
    // The back key works at any time, even while the text is still appearing.
    if (AppData::IsPushSoftLabel(AppData::SOFT_MODORU)) return Pop();
    if (!IsReady()) return true;
    // There are just two choices, so up and down both switch to the other one.
    if (canvas_->CheckKeyPulse(KEY_UP | KEY_DOWN)) select_ = select_ == CLOSE ? GAME : CLOSE;
    if (!canvas_->CheckKeyPulse(KEY_SELECT)) return true;
    if (select_ == CLOSE) return Pop();
    Canvas::OpenBrowser(lineup_.GetURL());
    return true;
}

// The touch areas from Draw carry VALUE_SELMENU together with GAME or CLOSE, and these two methods
// connect that value with `select_`. Other values belong to the base class.
int LineupForm::GetTouchValue(int type, int index) {
    return type == VALUE_SELMENU ? select_ : MyFormBase::GetTouchValue(type, index);
}
void LineupForm::SetTouchValue(int type, int value) {
    if (type == VALUE_SELMENU)
        select_ = value;
    else
        MyFormBase::SetTouchValue(type, value);
}

// Text from 37 to 46 pixels high appears in two parts, any other in three: 40 gives 2, while 36
// and 58 give 3.
int LineupForm::CountSteps() const {
    return lay_.GetHeight() > 36 && lay_.GetHeight() <= 46 ? 2 : 3;
}
// The comparison is strict, so the buttons wait one more step after the text is complete. With
// three parts the text is full from update 30 and this becomes true at 40.
bool LineupForm::IsReady() const { return update_ / kStep > CountSteps(); }

void LineupForm::Draw(Graphics& g) {
    using AppData::Rgb;
    MyFormBase::Draw(g);
    int width = GetGameWidth(), top = (GetGameHeight() - 107) / 2, left = (width - 240) / 2;
    g.FillRect(0, 0, width, GetGameHeight(), Graphics::BLACK);
    g.DrawString("オススメアプリ情報", width / 2, top - 31, Graphics::ANCHOR_CENTER,
                 AppData::ColorWhite);
    g.FillRect(0, top, width, 77, Rgb(79, 110, 140));
    if (IsReady() && select_ == GAME)
        g.FillRect(left + 73, top + 8, kTextWidth, 61, Rgb(255, 187, 76));
    if (lineup_.image_) g.DrawImage(lineup_.image_, left + 5, top + 9);
    int steps = CountSteps();
    // The clip grows with the counter: 0, 19, 38 and 58 pixels with three parts, or 0, 29 and 58
    // with two. The minimum stops it at the full height.
    g.PushClip(0, top + 10, width, std::min(update_ / kStep, steps) * kTextHeight / steps);
    lay_.Draw(g, left + 73, top + 10);
    g.PopClip();
    // Touch areas are added only while this form is on top, so a form above it does not share its
    // touches with them.
    if (!IsReady() || !AppData::IsTopForm(this)) return;
    GameView::AddTouch(g, ID_DLGCMD, 0, top, width, 77, VALUE_SELMENU | GAME);
    g.FillRect(left + 49, top + 109, 148, 37, Rgb(79, 79, 79));
    g.FillRect(left + 50, top + 110, 146, 1, Rgb(217, 237, 255));
    g.FillRect(left + 50, top + 111, 146, 34, Rgb(108, 167, 255));
    g.SetColor(AppData::ColorWhite);
    DrawCommand(g, "タイトル画面へ", left + 120, top + 123, Graphics::ANCHOR_CENTER,
                select_ == CLOSE, this, 5);
    GameView::AddTouch(g, ID_DLGCMD, left + 49, top + 109, 148, 37, VALUE_SELMENU | CLOSE);
}

Ref<LineupForm> RecommendGame() {
    LineupManager& manager = LineupManager::GetInstance();
    morvo::Start(Job<LineupManager::Files>{.fetch = LineupManager::CgiRefresh(),  // for later
                                           .apply = LineupManager::Take,
                                           .fail = [](const auto& error) { Log::Info(error); }},
                 Lane::Service);
    manager.Start();
    LineupData sample{.explain_ = "小さな王国と、たくさんのご近所さん。", .url_ = Config::URL_SITE};
    // The choice is made now from what the manager already has, without waiting for the job above.
    // The form keeps its own copy, so a list that arrives later does not change what is shown.
    const std::vector<LineupData>& picked = manager.GetShowableLineups();
    return std::make_shared<LineupForm>(picked.empty() ? sample : picked[0]);
}

}  // namespace game
