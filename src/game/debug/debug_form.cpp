/*
 * Runs the developer menu in two modes: while page_ is null it shows the list of rows, otherwise
 * page_ gets the updates and the drawing. In the list, Update first lets the selected row act on
 * the keys of this frame and then moves the cursor. Touch input changes the same selection and
 * scroll values as the keys, through GetTouchValue and SetTouchValue. An ordinary error in a row
 * leaves the menu open and becomes a toast, or a cross in the list.
 */
#include "game/debug/debug_form.h"

#include <algorithm>

#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/soft_labels.h"
#include "game/ecs/worlds.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "host/host.h"

namespace game {

namespace {
// VisibleRows in the header repeats the row height of 12 and reserves 78 pixels above and below
// the list. With a game height of 320, 242 / 12 gives 20 rows, which end at 29 + 240 = 269, above
// the arrows at 290.
constexpr int ROW_HEIGHT = 12, TOP = 29, LABEL_X = 25, VALUE_X = 125;

// Null: the list is shown.
std::unique_ptr<DebugPage> MakePage(int state) {
    switch (state) {
        case DebugForm::STATE_ATLAS:
            return MakeAtlasPage();
        case DebugForm::STATE_EVENTS:
            return MakeEventsPage();
        case DebugForm::STATE_MONSTER:
            return MakeMonsterPage();
        case DebugForm::STATE_FRIEND:
            return MakeFriendPage();
        case DebugForm::STATE_USE_FACILITY:
            return MakeFacilityPage();
        case DebugForm::STATE_GACHA:
            return MakeLotteryPage();
        // STATE_MAIN ends here, and so does STATE_CHARA, which has no page.
        default:
            return nullptr;
    }
}

}  // namespace

// Only a reference is kept, so the world has to outlive the menu.
DebugForm::DebugForm(World& world) : MyFormBase(AppData::FORMID_DEBUG), world_(world) {}
DebugForm::DebugForm() : DebugForm(Worlds::Instance().Main) {}
// Stays out of the class body, because DebugPage is only declared there and unique_ptr needs the
// full type to delete it.
DebugForm::~DebugForm() = default;

bool DebugForm::IsAsked() {
    return Config::DEBUG_CMD && Canvas::GetInstance().CheckKeyPulse(KEY_0);
}

void DebugForm::OpenIfAsked() {
    for (int form : {AppData::FORMID_DEBUG, AppData::FORMID_BATTLE, AppData::FORMID_AIRSHIP})
        if (AppData::IsTopForm(form)) return;
    if (IsAsked()) FormManager::GetInstance().Push(std::make_shared<DebugForm>());
}

int DebugForm::CountUpdates(int usual) {
    if (!Config::DEBUG && !Host::Get().PlaysScript()) return usual;
    const Canvas& canvas = Canvas::GetInstance();
    // Checked first, so 250 wins when the keys for 50 are held too.
    if (canvas.CheckKeyState(KEY_0 << 9)) return 250;
    return canvas.CheckKeyState(KEY_0 << 4 | KEY_0 << 6) ? 50 : usual;
}

bool DebugForm::Init() {
    MyFormBase::Init();
    choice.platform = Config::APPLI_TYPE == Config::APPLITYPE_ANDROID ? 0 : 1;
    ChangeState(STATE_MAIN);
    return true;
}

void DebugForm::ChangeState(int state) {
    ShowPage(state);
    select_ = scrollValue_ = 0;
}

void DebugForm::ShowPage(int state) {
    // Destroys the page shown until now. A page that calls this from its own Update must not use
    // its members afterwards.
    page_ = MakePage(state);
    SetSoftLabel(page_ ? page_->LeftLabel() : int(AppData::SOFT_NONE), AppData::SOFT_MODORU);
}

void DebugForm::ReplaceBy(const Ref<MyFormBase>& form) {
    // Has to run before Pop, so that the menu is still open when RunRow shows the error.
    Sys<TownSystem>();  // throws for the world of a battle, which must not start another one
    Pop();
    Push(form);
}

void DebugForm::Message(std::string_view text) { Push(text); }

// ---- Update

bool DebugForm::Update() {
    MyFormBase::Update();
    frame_ = (frame_ + 1) % INT32_MAX;
    bool back = AppData::IsPushSoftLabel(AppData::SOFT_MODORU);
    if (page_) {
        if (!back)
            page_->Update(*this);
        else if (page_->KeepsList())
            ShowPage(STATE_MAIN);
        else
            ChangeState(STATE_MAIN);
    } else {
        RunRow();
        // The row may have closed the menu, for example through ReplaceBy. The cursor and the Pop
        // below are only for a menu that is still open.
        if (!IsAlive()) return true;
        MoveCursor(select_, scrollValue_, int(Rows().size()), VisibleRows());
        if (back) Pop();
    }
    return true;
}

// The world may not have the systems or things that a tool needs.
void DebugForm::RunRow() {
    const Row& row = Rows()[select_];
    // The row is called in every frame, even without a key, and has to test these itself. `decide`
    // reacts to the press, while `decideHeld` repeats.
    Keys keys{.left = canvas_->CheckKeyRepeat(KEY_LEFT),
              .right = canvas_->CheckKeyRepeat(KEY_RIGHT),
              .decide = canvas_->CheckKeyPulse(KEY_SELECT),
              .decideHeld = canvas_->CheckKeyRepeat(KEY_SELECT)};
    try {
        row.act(*this, keys);
    } catch (const IntendedError&) {
        // Goes on to the caller instead of ending as a toast, so this handler has to stand before
        // the wider one.
        throw;
    } catch (const std::exception& error) {
        Toast::Add(error.what());
    }
}

// A negative `select` means that nothing is selected, and the first key then chooses row 0.
// Otherwise the cursor wraps: with 10 rows, up from 0 gives (0 - 1 + 10) % 10 = 9.
int DebugForm::MoveCursor(int& select, int& scroll, int rows, int visible) {
    const Canvas& canvas = Canvas::GetInstance();
    int step = canvas.CheckKeyRepeat(KEY_UP) ? -1 : canvas.CheckKeyRepeat(KEY_DOWN) ? 1 : 0;
    if (select < 0)
        select = step ? 0 : -1;  // no tool is selected
    else if (rows > 0)
        select = (select + step + rows) % rows;
    // Only a key brings the selected row into view, so scrolling by touch may leave it outside.
    // With 20 visible rows, row 25 needs a scroll value from 6 to 25. The next line then limits it
    // to the end of the list, which is 10 for 30 rows.
    if (step) scroll = std::clamp(scroll, std::max(select - visible + 1, 0), std::max(select, 0));
    scroll = std::clamp(scroll, 0, std::max(rows - visible, 0));
    return step;
}

int DebugForm::GetTouchValue(int type, int index) {
    switch (type) {
        case VALUE_SELECT:
            return select_;
        case VALUE_SCROLL:
            return scrollValue_;
        case VALUE_SELECT2:
            return select2_;
        case VALUE_SCROLL2:
            return scrollValue2_;
        default:
            return MyFormBase::GetTouchValue(type, index);
    }
}

void DebugForm::SetTouchValue(int type, int value) {
    switch (type) {
        case VALUE_SELECT:
            select_ = value;
            break;
        case VALUE_SCROLL:
            scrollValue_ = value;
            break;
        case VALUE_SELECT2:
            select2_ = value;
            break;
        case VALUE_SCROLL2:
            scrollValue2_ = value;
            break;
        default:
            MyFormBase::SetTouchValue(type, value);
    }
}

// ---- Picture

void DebugForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    g.FillRect(0, 0, GetGameWidth(), GetGameHeight(), AppData::Rgb(0, 0, 0, 192));
    if (page_)
        page_->Draw(*this, g);
    else
        DrawList(g);
}

void DebugForm::DrawList(Graphics& g) {
    auto rows = Rows();
    int width = GetGameWidth(), visible = VisibleRows();
    g.PushFont(10);
    for (int i = scrollValue_; i < std::min(scrollValue_ + visible, int(rows.size())); i++) {
        int y = TOP + ROW_HEIGHT * (i - scrollValue_);
        auto line = float(y + 1);
        if (i == select_) {
            g.FillRect(0, y, width, ROW_HEIGHT, AppData::Rgb(0, 255, 128, 128));
            g.DrawString("⇒", -(frame_ / 10 % 2), line, kTopLeft, AppData::ColorWhite);
        }
        g.SetColor(AppData::ColorWhite);
        g.DrawString(fmt::format("{:3}", i), 5, line);
        const Row& row = rows[i];
        int valueX = *row.label ? VALUE_X : LABEL_X;
        g.DrawText(row.label, LABEL_X, line, VALUE_X - LABEL_X - 2, kTopLeft);
        g.DrawText(TextOf(row), valueX, line, width - valueX - 8, kTopLeft);
        // The type and the row number share one int, so the number has to fit below the bits of
        // VALUE_SELECT.
        GameView::AddTouch(g, ID_SLIST, 0, y, width, ROW_HEIGHT, VALUE_SELECT | i,
                           TouchOption::Create(TouchOption::FLAG_MARKER));
    }
    g.PopFont();
    GameView::AddTouch(g, ID_VSCROLLBAR, width - 6, 30, 5, ROW_HEIGHT * visible, VALUE_SCROLL,
                       TouchOption::Create({int(rows.size()), visible, VALUE_SELECT},
                                           TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN));
    DrawArrowRow(g, GetGameHeight() - 30, 10);
}

std::string DebugForm::TextOf(const Row& row) {
    // Each row is caught by itself, so one that fails does not stop the drawing of the others.
    try {
        return row.value(*this);
    } catch (const std::exception&) {
        return "×";  // not available in this world
    }
}

void DebugForm::DrawTouchArrow(Graphics& g, std::string_view text, int x, int y, int keyId,
                               const TouchOption& option) const {
    g.SetColor(AppData::ColorBlack);
    g.DrawStringBold(text, x, y, AppData::DEF_COLOR_WHITE);
    GameView::AddTouch(g, ID_ARROWPRESS, x, y, -1, 0, keyId, option);
}

void DebugForm::DrawArrowRow(Graphics& g, int y, int marginTop) const {
    // Changes between 0 and 1 every ten updates. The touch areas move along, since DrawTouchArrow
    // adds them at the same point.
    int bob = frame_ / 10 % 2;
    auto margins = [&](int left, int right) {
        return TouchOption::Create().Margin(left, right, marginTop, 20);
    };
    DrawTouchArrow(g, "←", 20 - bob, y, KEYID_LEFT, margins(30, 10));
    DrawTouchArrow(g, "↑", 60, y - bob, KEYID_UP, margins(15, 15));
    DrawTouchArrow(g, "↓", 100, y + bob, KEYID_DOWN, margins(15, 15));
    DrawTouchArrow(g, "→", 140 + bob, y, KEYID_RIGHT, margins(10, 20));
}

}  // namespace game
