/*
 * Lists the scripted events in the debug menu and acts on the selected one. The page has no state
 * of its own: cursor and scroll position live in the menu, where Update moves them and Draw reads
 * them. Both take the number of rows from VisibleRows, so that scrolling and drawing agree.
 */
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/debug/debug_form.h"
#include "game/progress/event_scripts.h"
#include "game/view/game_view.h"
#include "graphics/graphics.h"

namespace game {

namespace {

constexpr int ROW_HEIGHT = 11;

// A list of all scripted events with the number of times that they have run. The right key adds
// one; decide runs the selected event.
class EventsPage final : public DebugPage {
  public:
    void Update(DebugForm& menu) override {
        const Canvas& canvas = Canvas::GetInstance();
        // Comes first, so that the keys below act on the row selected by this update.
        DebugForm::MoveCursor(menu.select2_, menu.scrollValue2_, Data::eventData.size(),
                              VisibleRows(menu));
        EventData* event = Data::eventData.Find(menu.select2_);
        // There may be no event behind the cursor; then the keys do nothing.
        if (!event) return;
        if (canvas.CheckKeyRepeat(KEY_RIGHT)) event->AddExeCount(1);
        if (Canvas::GetInstance().CheckKeyPulse(KEY_SELECT)) AppData::ExecEvent(event->id);
    }

    void Draw(DebugForm& menu, Graphics& g) override {
        int rows = Data::eventData.size(), visible = VisibleRows(menu);
        int width = menu.GetGameWidth(), scroll = menu.scrollValue2_;
        g.PushFont(10);
        // Draws only the rows in view. With 30 events, scroll 20 and 17 visible rows, it stops
        // after row 29.
        for (int i = scroll; i < std::min(scroll + visible, rows); i++) {
            int y = ROW_HEIGHT * (i - scroll);
            auto top = float(y);
            if (i == menu.select2_) {
                g.FillRect(0, top, width, ROW_HEIGHT, AppData::Rgb(0, 255, 128, 128));
                g.DrawString("⇒", 0, top, kTopLeft, AppData::ColorWhite);
            }
            const EventData* event = Data::eventData.Find(i);
            g.SetColor(event && event->isExecuted() ? AppData::ColorOrange : AppData::ColorWhite);
            g.DrawString(fmt::format("{:3}", i), 10, top);
            g.DrawString(TextOf(event), 30, top);
            if (event) g.DrawString("実行", 200, top);
            // The value carries both the kind of selection and the row in one number, so i must
            // not reach into the bits of VALUE_SELECT2.
            GameView::AddTouch(g, ID_SLIST, 0, y, 230, ROW_HEIGHT, VALUE_SELECT2 | i,
                               TouchOption::Create(TouchOption::FLAG_MARKER));
        }
        g.PopFont();
        // Its height leaves out the same 48 pixels as VisibleRows.
        GameView::AddTouch(g, ID_VSCROLLBAR, width - 8, 0, 5, menu.GetGameHeight() - 48,
                           VALUE_SCROLL2,
                           TouchOption::Create({rows, visible, VALUE_SELECT2},
                                               TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN));
        menu.DrawArrowRow(g, menu.GetGameHeight() - 20, 20);
    }

  private:
    static int VisibleRows(const DebugForm& menu) {
        // A row that would fit only partly is dropped: a height of 240 leaves 192 pixels, which
        // gives 17 rows.
        return (menu.GetGameHeight() - 48) / ROW_HEIGHT;
    }
    static std::string TextOf(const EventData* event) {
        // Rows without data stay in the list, so numbers and rows keep matching.
        if (!event) return "← データなし →";
        return fmt::format("← {} ({}) →", AppData::LT("<0>回", event->execNum()),
                           AppData::LT(event->isExecuted() ? "実行済" : "未実行"));
    }
};

}  // namespace

// The caller owns the page and knows it only as a DebugPage.
std::unique_ptr<DebugPage> MakeEventsPage() { return std::make_unique<EventsPage>(); }

}  // namespace game
