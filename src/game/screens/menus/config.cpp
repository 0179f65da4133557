/*
 * Draws the settings as rows on two pages and lets keys, taps and drags change them. The table
 * kRows drives it: a row names a value type, which Settings reads and writes, and lists its
 * choices, or none for a level bar. select_ is the row that the keys act on, and page_ follows
 * from it. Drawing also registers the touch areas, whose values carry a row number or a setting,
 * so layout and input change together. OnBack writes the system save before the screen closes.
 */
#include <algorithm>
#include <array>

#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/settings.h"
#include "game/common/system_save.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/game_view.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

struct Row {
    const char* label;
    int type;                            // type of the value, see settings.cpp
    std::array<const char*, 3> choices;  // empty: a level instead of choices
};
constexpr Row kRows[] = {
    {"画面", VALUE_QUALITY, {"描画優先", "速度優先"}},
    {"解像度", VALUE_RESOLUTION, {"高", "中", "低"}},
    {"人", VALUE_DRAW_FUKIDASHI_HUMAN, {"ﾌｷﾀﾞｼON", "ﾌｷﾀﾞｼOFF"}},
    {"夜演出", VALUE_DRAW_NIGHT, {"ON", "OFF"}},
    {"描画", VALUE_DRAW, {"高", "低"}},
    {"ｵｰﾄｾｰﾌﾞ", VALUE_AUTO_SAVE, {"多め", "少なめ"}},
    {"ズーム", VALUE_ZOOM_OUT, {"ON", "OFF"}},
    {"BGM", VALUE_BGM_VOLUME, {}},
    {"効果音", VALUE_SE_VOLUME, {}},
};
// Nine rows at seven a page make two pages, rows 0 to 6 and rows 7 to 8. OnButton knows just these
// two pages, so more than 14 rows need a change there. Levels run from 0 to 5.
constexpr int kCount = int(std::size(kRows)), kPerPage = 7, kLevels = 6;

// Counts up to the first null pointer. "画面" has two texts and then null, so it gives 2. "解像度"
// fills the array, so the search ends at end() and gives 3. "BGM" gives 0, which the callers take
// as a level.
int CountChoices(const Row& row) {
    return int(std::ranges::find(row.choices, nullptr) - row.choices.begin());
}

// The settings. A change takes effect and is stored immediately.
class Config final : public SubForm {
  public:
    Config() : SubForm({.type = TYPE_CONFIG, .offsetY = 12}) {}

  private:
    static constexpr int kLeft = 10, kRight = 212;  // the window's inner box
    static constexpr int kHighlight = AppData::Rgb(255, 225, 159);
    static constexpr int kText = AppData::Rgb(30, 30, 30);

    void OnUpdate() override {
        frame_ = (frame_ + 1) % 40;
        // Adding kCount first keeps the left side of % from going negative: up from row 0 gives (0
        // + 9 - 1) % 9 = 8, which also turns to the second page.
        if (canvas_->CheckKeyRepeat(KEY_UP)) Select((select_ + kCount - 1) % kCount);
        if (canvas_->CheckKeyRepeat(KEY_DOWN)) Select((select_ + 1) % kCount);
    }
    void OnTurn(int step) override {
        const Row& row = kRows[select_];
        int choices = CountChoices(row), count = choices ? choices : kLevels;
        // Wraps at both ends, for levels too. With three choices, a step of -1 from 0 gives (0 - 1
        // + 3) % 3 = 2; a level of 5 with a step of 1 gives (5 + 1 + 6) % 6 = 0.
        Settings::Set(row.type, (Settings::Get(row.type) + step + count) % count);
    }
    // Page 0 leads to row 7 and page 1 to row 0, so the selected row is on the page that is shown.
    void OnButton(int) override { Select((1 - page_) * kPerPage); }  // an arrow beside the title

    // Touching a control also selects its row.
    int GetTouchValue(int type, int index) override {
        // VALUE_SELECT stands for the selected row and not for a stored setting, so it is answered
        // here; the other types go to the base class.
        return type == VALUE_SELECT ? select_ : SubForm::GetTouchValue(type, index);
    }
    void SetTouchValue(int type, int value) override {
        type == VALUE_SELECT ? Select(value) : SubForm::SetTouchValue(type, value);
    }

    // Changes of the row go through here so that page_ stays in step with select_. `row` must be 0
    // to 8, because OnTurn uses it as an index into kRows without a check.
    void Select(int row) {
        select_ = row;
        page_ = row / kPerPage;
    }

    void OnBack() override {
        // A failed save is logged and goes no further, so Pop is still reached and the player is
        // not kept on this screen.
        try {
            AppData::SaveSystem();
        } catch (const std::exception& error) {
            Log::Info("settings", error);
        }
        Pop();
    }

    void OnDraw(Graphics& g) override {
        // "設定" is also the text of a button that chooses a person, and English needs two
        // different words
        DrawWindow(g, Language::Japanese() ? "設定" : "設定変更", CLOSE_BUTTON);
        for (bool right : {false, true})
            DrawArrow(g, winW_ / 2 + (right ? 42 : -42), 14, right, right, loopCounter_);
        int y = 34;
        for (int i = kPerPage * page_; i < std::min(kCount, kPerPage * (page_ + 1)); i++, y += 22)
            DrawRow(g, i, y);
    }

    void DrawRow(Graphics& g, int i, int y) {
        const Row& row = kRows[i];
        int choices = CountChoices(row);
        if (i == select_) {
            g.SetColor(kHighlight);
            // A level row has its number between the label and the bar, so its mark is wider and
            // covers both.
            g.FillRect(kLeft + 9, y - 1, Language::Japanese() && choices ? 38 : 56, 14);
        }
        // Ends at x = -120 + 170 = 50, just where the first choice or the minus button begins. The
        // start left of the window lets touches beside it count as well.
        GameView::AddTouch(g, ID_KEYDOWN, -120, y - 6, kLeft + 160, 22, VALUE_SELECT | i);
        g.SetColor(kText);
        g.DrawString(row.label, kLeft + 10, y);
        choices ? DrawChoices(g, i, choices, y) : DrawLevel(g, i, y);
    }

    // The choices have equal widths; the chosen one is marked.
    void DrawChoices(Graphics& g, int i, int count, int y) {
        constexpr int kFrom = kLeft + 75, kTo = kRight - 15, kGap = 2;
        const Row& row = kRows[i];
        // The gaps are taken off before dividing: from 85 to 197, two choices get (112 - 2) / 2 =
        // 55 each and three get (112 - 4) / 3 = 36. The marks of 54 and 30 fit into these widths.
        int width = (kTo - kFrom - kGap * (count - 1)) / count, chosen = Settings::Get(row.type);
        int mark = count == 3 ? 30 : 54;
        for (int j = 0; j < count; j++) {
            int left = kFrom + j * (width + kGap), middle = left + width / 2;
            if (j == chosen) {
                g.SetColor(kHighlight);
                g.FillRect(middle - mark / 2, y - 1, mark, 14);
            }
            g.SetColor(kText);
            g.DrawString(row.choices[j], middle, y, Graphics::ANCHOR_CENTER);
            // The outer touch areas are larger than the drawn choices. With two choices the first
            // reaches from 50 to 142, and the last from 140 to 380, far past the right edge of the
            // window.
            int from = j == 0 ? kLeft + 40 : left - kGap;
            int to = j == count - 1 ? from + 240 : left + width + kGap;
            GameView::AddTouch(g, ID_KEYDOWN, from, y - 6, to - from, 22, row.type | j,
                               TouchOption::Create().ExtendValues({VALUE_SELECT | i}));
        }
        // frame_ runs from 0 to 39, so the arrows move outwards by 0 to 3 pixels and then jump
        // back.
        int swing = frame_ / 10;
        DrawSideArrow(g, 0, kLeft + 71 - swing, y);
        DrawSideArrow(g, 1, kRight - 13 + swing, y);
    }

    // A bar with six levels, and buttons for lower and higher at its ends.
    void DrawLevel(Graphics& g, int i, int y) {
        const Row& row = kRows[i];
        g.SetColor(kText);
        g.DrawString(std::to_string(Settings::Get(row.type)), kLeft + 63, y,
                     Graphics::ANCHOR_RIGHT);
        int value = VALUE_SELECT | i;
        // The extended value is that of the left key, so the button works like this key on the row
        // that `value` selects. The plus button does the same with the right key.
        GameView::AddTouch(g, ID_MINUS, kLeft + 40, y - 6, 55, 22, value,
                           TouchOption::Create().ExtendValues({VALUE_KEY | KEYID_LEFT}));
        GameView::AddTouch(g, ID_PLUS, kRight - 35, y - 6, 240, 22, value,
                           TouchOption::Create().ExtendValues({VALUE_KEY | KEYID_RIGHT}));
        constexpr int kBarX = kLeft + 100, kBarWidth = kRight - kLeft - 140;
        // Drag gets no Graphics, so the origin is added to its position by hand, unlike the
        // position passed to AddTouch beside it. The extended value selects the row, too.
        GameView::AddTouch(
            g, ID_TRACKBAR, kBarX, y - 6, kBarWidth, 22, row.type,
            TouchOption::Drag(kBarX + g.GetOriginX(), y - 6 + g.GetOriginY(), kBarWidth, 22,
                              kLevels, 1, TouchOption::FLAG_MAX_PRIORITY)
                .ExtendValues({value}));
    }

    void DrawSideArrow(Graphics& g, int layer, int x, int y) {
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_ARROWS_SETTING, 0, layer);
    }

    int select_ = 0, page_ = 0;
};

}  // namespace

SubFormRef CreateConfig() { return std::make_shared<Config>(); }

}  // namespace game
