/*
 * Turns nine figures into points and plays them back line by line. The constructor works out the
 * entries and the total at once, so step_ and frame_ decide only what is visible: OnUpdate counts
 * frames, Go moves to the next line, and the drawing derives its state from both. A selection
 * jumps to the end, compares the total with the stored high score and leads through a message to
 * the register. OnFinish stores a better total as well, for the other ways out.
 */
#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/common/system_save.h"
#include "game/data/event_message_data.h"
#include "game/progress/define.h"
#include "game/screens/menus/open.h"
#include "game/screens/menus/peace_rate.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/library_pictures.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Comma;
using Language::LT;

// The values that count for the score, in the order of the nine figures that the screen gets. A
// line without a function is a gap between two groups.
struct Line {
    const char* label;
    std::string (*write)(int value);
    int times = 1, per = 1;  // points for a value: value × times ÷ per

    // Multiplies before dividing to keep the precision, so value × times must fit into an int. The
    // result is at least 1: with times 3 and per 100, a value of 250 gives 7, and a value of 20
    // gives 0, which is raised to 1.
    int PointsFor(int value) const { return std::max(value * times / per, 1); }
};
// The lines with a function must match the figures in number and order, since the constructor
// pairs them by position.
constexpr Line kLines[] = {
    {"世界の平和度", PeaceText, Define::HISCORE_PEACE_RATE, 100},
    {"敵討伐数", [](int n) { return Comma(n); }, Define::HISCORE_MONSTER_DEFEAT_RATE},
    {"", nullptr},
    {"全ポイント合計", [](int n) { return Comma(n); }, Define::HISCORE_MATERIAL_POINT_RATE},
    {"住民の合計能力", [](int n) { return Comma(n); }, Define::HISCORE_RESIDENT_PARAM_RATE, 100},
    {"街のランク", [](int n) { return LT("ﾗﾝｸ <0>", n); }, Define::HISCORE_OSTREL_RANK_RATE},
    {"住民数", [](int n) { return LT("<0>人", n); }, Define::HISCORE_RESIDENT_NUM_RATE},
    {"装備品発見数", [](int n) { return Comma(n); }, Define::HISCORE_EQUIP_FOUND_RATE},
    {"アイテム発見数", [](int n) { return Comma(n); }, Define::HISCORE_ITEM_FOUND_RATE},
    {"家具発見数", [](int n) { return Comma(n); }, Define::HISCORE_FURNITURE_FOUND_RATE},
};
constexpr int kCount = int(std::size(kLines));

// Shows the achievements of the player line by line, and then the total score.
class Highscore final : public SubForm {
  public:
    explicit Highscore(const std::array<int, 9>& figures)
        : SubForm({.type = TYPE_HIGHSCORE, .right = SOFT_NONE, .window = WINDOW_NONE}) {
        auto value = figures.begin();
        for (const Line& line : kLines) {
            Entry entry;
            // The figure advances only for a line with a function. A gap keeps an empty entry with
            // 0 points, so entries_ and kLines share their indices.
            if (line.write) entry = {line.write(*value), line.PointsFor(*value)}, ++value;
            entries_.push_back(entry);
            total_ += entry.points;
        }
    }

  private:
    struct Entry {
        std::string value;  // empty: a gap
        int points = 0;
    };
    // The step after kWaits is line 1, and so on; the sum comes after the last line.
    static constexpr int kWaits = 0, kSum = kCount + 1, kDone = kSum + 1;
    static constexpr int kLineHeight = 16, kRight = Graphics::ANCHOR_RIGHT;

    void OnUpdate() override {
        frame_++;
        // The table stands without values for 15 frames; then each line and the sum take 31. Nine
        // lines and the sum make 15 + 10 * 31 = 325 frames in all.
        if (step_ == kWaits && frame_ >= 15) Go();
        if (step_ == kWaits || step_ >= kDone) return;
        // The check for kSum comes first, because step 11 has no entry and would index past the
        // end.
        if (frame_ == 25 && (step_ == kSum || entries_[step_ - 1].points > 0))
            AppData::PlaySe(step_ == kSum ? AppData::RESSOUND_SND_SE_KIRAN2
                                          : AppData::RESSOUND_SND_SE_KIRAN1);
        if (frame_ >= 31) Go();
    }
    void Go() {
        frame_ = 0;
        // Skips gaps, so they take no time: from step 2 it passes step 3, whose entry is empty,
        // and stops at 4. The test against kCount comes first, as the sum has no entry.
        do step_++;
        while (step_ <= kCount && entries_[step_ - 1].value.empty());
    }

    void OnSelect() override {
        step_ = kDone;  // a key may come before the table is full
        // Runs after either message has closed: the register of scores is opened and this screen
        // is removed.
        auto showBest = [this](SubForm&) {
            Push(CreateHighscoreRegister());
            Pop();
        };
        if (total_ <= AppData::GetHighScore())
            return Await(MakeEvent(EventMessageData::ID_SAD), showBest);
        // Stored before the message, so OnFinish later finds an equal score and does not store it
        // again. An equal score counts as no record above.
        AppData::SetHighScore(total_);
        Await(CreateMessageBox(LT("ハイスコア更新!\n<0>pt", Comma(total_))), showBest);
    }
    // The score also counts if the player closes the screen before the sum appears.
    void OnFinish() override {
        if (total_ > AppData::GetHighScore()) AppData::SetHighScore(total_);
    }

    void OnDraw(Graphics& g) override {
        const GameView& view = GameView::GetInstance();
        constexpr int kWidth = 240, kHeight = 320;
        g.PushOrigin(0, 0, false);
        DrawBgPanel(g, loopCounter_);
        g.PopOrigin();
        // Centers a fixed area of 240 by 320, so the numbers in the drawing methods hold for any
        // screen size. A width of 300 moves it right by 30.
        g.PushOrigin((view.GetGameWidth() - kWidth) / 2, (view.GetGameHeight() - kHeight) / 2,
                     false);
        DrawTable(g);
        for (int i = 0; i < kCount; i++) DrawLine(g, i);
        DrawSum(g);
        if (step_ >= kDone) {
            DrawAssistFukidashi(g, "さらなる高みを目指しましょう!", 0, 280, 222, 25, loopCounter_);
            GameView::AddTouch(ID_DLGCMD);
        }
        g.PopOrigin();
    }
    static void DrawTable(Graphics& g) {
        using AppData::Rgb;
        DrawBox(g, 9, 37, 222, 30,
                {Rgb(0x3F, 0x24, 0x18), Rgb(0xC1, 0x77, 0x58), Rgb(0x6A, 0x3B, 0x28)});
        g.DrawString(LT("ランク <0> ハイスコア", AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK)),
                     120, 52, kMiddle, AppData::ColorWhite);
        DrawBox(g, 4, 70, 232, 200, {Rgb(0xF0, 0xC7, 0x5B), Rgb(0xFA, 0xEE, 0xDA)});
        g.SetColor(AppData::ColorWhite);
        // The last rule is at 88 + 16 * 9 = 232, just above the box of the sum at 234. Another
        // line in kLines would run into this box.
        for (int i = 0; i < kCount; i++) g.FillRect(5, 88 + kLineHeight * i, 230, 1);
        DrawBox(g, 6, 234, 228, 34, {Rgb(0xDC, 0xE0, 0xAF), Rgb(0xF8, 0xFF, 0xB6)});
    }
    void DrawLine(Graphics& g, int i) const {
        const Entry& entry = entries_[i];
        if (entry.value.empty()) return;
        int y = 73 + kLineHeight * i;
        g.SetColor(AppData::Rgb(0x3C, 0x3C, 0x3C));
        g.FillRect(176, y - 1, 59, 15);
        g.DrawString(LT(kLines[i].label), 10, y, kTopLeft, AppData::DEF_COLOR_BLUE);
        // The labels are there from the start, but a value only from its own step on.
        if (i >= step_) return;
        bool reveals = i == step_ - 1;  // first the value rises, then the points
        int rise = reveals ? Graph::Easing(14, 0, 8, frame_, 100) : 0;
        // The value starts 14 pixels lower and the clip is 15 high, so it seems to rise out of the
        // lower edge of its row without touching the next one.
        g.PushClip(106, y - 1, 129, 15);
        g.DrawString(entry.value, 172, y + rise, kRight, AppData::DEF_COLOR_BLACK);
        // The points count up from frame 10 to 20, after the value has come to rest at frame 8;
        // the fireworks follow at 20. Earlier lines show their final points.
        int points = reveals ? Graph::Easing(0, entry.points, 10, frame_ - 10, -100) : entry.points;
        g.SetColor(AppData::DEF_COLOR_WHITE);
        if (!reveals || frame_ > 10) g.DrawText(LT("<0>pt", Comma(points)), 178, y, 54, kRight);
        g.PopClip();
        if (reveals && frame_ >= 20) DrawFireWorks(g, frame_ - 20, 202, y + 9);
    }
    void DrawSum(Graphics& g) const {
        g.PushFont(10);
        g.DrawString(LT("合計ポイント"), 10, 253, kTopLeft, AppData::ColorBlue);
        g.PopFont();
        if (step_ < kSum) return;
        // The sum counts up for 25 frames, the frame at which OnUpdate plays its sound. After a
        // jump to kDone the total is shown at once.
        int shown = step_ == kSum ? Graph::Easing(0, total_, 25, frame_, -50) : total_;
        g.PushFont(24);
        g.SetColor(AppData::DEF_DEEP_GREEN);
        g.DrawStringBold(LT("<0>pt", Comma(shown)), 229, 239, AppData::ColorWhite, kRight);
        g.PopFont();
        if (step_ == kSum && frame_ > 22) DrawFireWorks(g, frame_ - 23, 209, 246);
    }

    std::vector<Entry> entries_;
    int total_ = 0, step_ = kWaits;
};

}  // namespace

SubFormRef CreateHighscore(const std::array<int, 9>& figures) {
    return std::make_shared<Highscore>(figures);
}

}  // namespace game
