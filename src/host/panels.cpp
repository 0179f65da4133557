/*
 * Lays out and draws the panels of the host and turns input into an answer. The base class handles
 * title, buttons and focus, while its subclasses supply a scrolling text or an editor. Draw
 * computes the layout anew each time and stores the rectangles and wrapped lines that Handle
 * needs, so a click is compared with what was drawn last. Handle looks at closing and the buttons
 * first and passes on what it has not used up. Finish records the answer and marks the panel as
 * done.
 */
#include "host/panels.h"

#include <algorithm>

#include "base/text.h"
#include "host/panel_painter.h"

namespace morvo {

namespace {

constexpr int border = 12, gap = 5, buttonHeight = 20, widest = 300;

// A text. It can be scrolled if it is too long for the screen.
class MessageBox : public Panel {
  public:
    MessageBox(std::string title, std::string text, std::vector<Choice> choices, int cancel)
        : Panel(std::move(title), std::move(choices), cancel), text_(std::move(text)) {}

  protected:
    int ContentHeight(int width) override {
        // lines_ holds views into text_, which therefore must not change in between. Panel::Draw
        // calls this before DrawContent, which relies on the lines.
        lines_ = WrapPanelText(text_, width);
        return int(lines_.size()) * panelLine;
    }
    void DrawContent(PanelPainter& painter, const Rect& area, bool) override {
        int visible = std::max(1, area.height / panelLine);
        // HandleContent moves first_ without limits; it is brought back into range here, where the
        // number of visible lines is known.
        first_ = std::clamp(first_, 0, std::max(0, int(lines_.size()) - visible));
        int left = lines_.size() == 1 ? (area.width - PanelTextWidth(text_)) / 2 : 0;
        for (int i = 0; i < visible && first_ + i < int(lines_.size()); i++)
            painter.Text(area.x + left, area.y + i * panelLine, lines_[first_ + i],
                         PanelPainter::INK);
        if (int(lines_.size()) > visible) {
            // The bar shows which part is visible. With 20 lines and an area 80 high, 5 lines are
            // visible and the bar is 20 high; at the last position, first_ = 15, it starts at 60
            // and ends exactly at the bottom.
            int height = area.height * visible / int(lines_.size());
            int top = area.height * first_ / int(lines_.size());
            painter.Fill({area.Right() + 3, area.y + top, 2, height}, PanelPainter::ROPE_DARK);
        }
    }
    void HandleContent(const Event& event) override {
        if (event.kind == Event::Wheel) first_ -= int(event.y * 3);
        if (event.kind != Event::KeyDown) return;
        if (event.key == Key::Up) first_--;
        if (event.key == Key::Down) first_++;
        if (event.key == Key::PageUp) first_ -= 10;
        if (event.key == Key::PageDown) first_ += 10;
    }

  private:
    std::string text_;
    std::vector<std::string_view> lines_;
    int first_ = 0;
};

// An input field around a TextEditor. Places in the text are counted in code points, not bytes.
// The unfinished text of an input method is kept in composition_ and only mixed in for drawing;
// the editor does not know it until it arrives as Event::Text.
class TextPanel : public Panel {
  public:
    TextPanel(std::string title, const std::string& text, bool hasLines,
              std::vector<Choice> choices)
        : Panel(std::move(title), std::move(choices), Host::CANCEL),
          editor_(text, hasLines),
          hasLines_(hasLines) {
        if (!hasLines) editor_.SelectAll();  // typing replaces the old text
    }
    TextEditor* Editor() override { return &editor_; }

  protected:
    // Panel::Draw cuts the 1000 down to the space on the screen, so a page becomes as high as
    // possible.
    int ContentHeight(int) override { return hasLines_ ? 1000 : panelLine + 6; }

    void DrawContent(PanelPainter& painter, const Rect& area, bool caretShows) override {
        painter.Fill(area, PanelPainter::INK);
        painter.Fill({area.x + 1, area.y + 1, area.width - 2, area.height - 2},
                     PanelPainter::WHITE);
        field_ = {area.x + 4, area.y + 3, area.width - 8, area.height - 6};
        painter.SetClip(&field_);

        std::string shown = editor_.Text();
        size_t caret = editor_.Caret();
        // insert needs a position in bytes. After two Japanese characters of three bytes each, the
        // caret is 2 but before.size() is 6.
        std::string before(FirstCodePoints(shown, int(caret)));
        if (!composition_.empty()) shown.insert(before.size(), composition_);
        size_t composed = size_t(CountCodePoints(composition_));

        lines_.clear();
        size_t place = 0;
        // The lines are copied because `shown` ends with this method, while key and mouse events
        // still need lines_ later. The huge width keeps a single line from being broken.
        for (std::string_view line : WrapPanelText(shown, hasLines_ ? field_.width : 1 << 20)) {
            lines_.push_back({place, std::string(line)});
            place += size_t(CountCodePoints(line));
        }
        int caretLine = LineOf(caret + composed), visible = std::max(1, field_.height / panelLine);
        int caretX = XOf(caretLine, caret + composed);
        if (follow_) {  // the caret stays visible unless the player scrolls
            first_ = std::clamp(first_, caretLine - visible + 1, caretLine);
            int end =
                XOf(caretLine, CountCodePoints(shown));  // a shorter text moves back into view
            left_ = std::min(left_, std::max(0, end - field_.width + 2));
            // Keeps the caret two units inside the right edge, or shows eight units of text before
            // it when it moves out on the left. With a field 100 wide and the caret at 150, left_
            // goes from 0 to 52 and the caret appears at 98.
            left_ = std::clamp(left_, caretX - field_.width + 2, std::max(0, caretX - 8));
            if (hasLines_) left_ = 0;
        }
        // Needed without follow_ too, since the wheel changes first_ without limits and the text
        // may have become shorter.
        first_ = std::clamp(first_, 0, std::max(0, int(lines_.size()) - visible));

        // One line more than fits, so that a partly visible one fills the lower edge; the clip
        // cuts it off.
        for (int i = first_; i < std::min(int(lines_.size()), first_ + visible + 1); i++) {
            int y = field_.y + (i - first_) * panelLine;
            // Fills the part of the range from begin to end that lies in line i, and nothing if
            // they do not meet. A selection over three lines is thus drawn in three pieces.
            auto mark = [&](size_t begin, size_t end, int top, int height, uint32_t color) {
                const Line& line = lines_[i];
                size_t lineEnd = line.begin + size_t(CountCodePoints(line.text));
                begin = std::max(begin, line.begin);
                end = std::min(end, lineEnd);
                if (begin >= end) return;
                int x = XOf(i, begin), right = XOf(i, end);
                painter.Fill({field_.x + x - left_, y + top, right - x, height}, color);
            };
            // The selection counts places in the editor's text, which do not fit `shown` while a
            // composition is inserted. It is drawn before the letters so that they stay readable.
            if (composition_.empty())
                mark(editor_.SelectionBegin(), editor_.SelectionEnd(), 0, panelLine - 2,
                     0xFFD0CDAE);
            painter.Text(field_.x - left_, y + 1, lines_[i].text, PanelPainter::INK);
            mark(caret, caret + composed, panelLine - 2, 1, PanelPainter::SEA);
        }
        // Stored even while the caret is blinked off, because CaretArea reports it to the input
        // method.
        caret_ = {field_.x + caretX - left_, field_.y + (caretLine - first_) * panelLine, 1,
                  panelLine - 2};
        if (caretShows) painter.Fill(caret_, PanelPainter::SEA_DARK);
        painter.SetClip(nullptr);
    }

    bool IsComposing() const override { return !composition_.empty(); }

    void HandleContent(const Event& event) override {
        auto place = [&] { return PlaceAt(int(event.x), int(event.y)); };
        switch (event.kind) {
            case Event::Text:
                editor_.Insert(event.text);
                // The finished text takes the place of the composition, which would otherwise
                // still be drawn beside it.
                composition_.clear();
                follow_ = true;
                break;
            case Event::Composition:
                composition_ = event.text;
                follow_ = true;
                break;
            case Event::FingerDown:
            case Event::MouseDown:
                // Only a press that begins inside the field starts a drag. Later moves may leave
                // the field and still extend the selection, as if Shift were held.
                dragging_ = field_.Contains(int(event.x), int(event.y));
                if (dragging_) editor_.MoveTo(place(), event.shift);
                break;
            case Event::FingerMove:
            case Event::MouseMove:
                if (dragging_) editor_.MoveTo(place(), true);
                break;
            case Event::FingerUp:
            case Event::MouseUp:
                dragging_ = false;
                break;
            case Event::Wheel:
                first_ -= int(event.y * 3);
                // Otherwise the next drawing would jump back to the caret. Typing or a key that is
                // used turns following on again.
                follow_ = false;
                break;
            case Event::KeyDown:
                HandleKey(event);
                break;
            default:
                break;
        }
    }

  private:
    struct Line {
        size_t begin;
        std::string text;
    };

    void HandleKey(const Event& event) {
        int page = std::max(1, field_.height / panelLine);
        int lines = event.key == Key::Up         ? -1
                    : event.key == Key::Down     ? 1
                    : event.key == Key::PageUp   ? -page
                    : event.key == Key::PageDown ? page
                                                 : 0;
        // Moves by lines as they are drawn, so a wrapped paragraph counts as several, and aims for
        // the same x in the new line. In a single-line field these keys go to the editor instead.
        if (lines && hasLines_ && !lines_.empty()) {
            int line = LineOf(editor_.Caret());
            int x = XOf(line, editor_.Caret());
            int goal = std::clamp(line + lines, 0, int(lines_.size()) - 1);
            editor_.MoveTo(PlaceIn(goal, x), event.shift);
        } else if (hasLines_ && event.key == Key::Return) {
            editor_.Insert("\n");
        } else if (!editor_.HandleKey(event)) {
            // A key without effect leaves the scroll position as it is.
            return;
        }
        follow_ = true;
    }

    int LineOf(size_t place) const {
        // Searches from the end, so a place on the border of two lines belongs to the later one:
        // if lines begin at 0 and 10, place 10 is the start of the second. Without lines the
        // result is -1, so callers make sure that there is one.
        int line = int(lines_.size()) - 1;
        while (line > 0 && lines_[line].begin > place) line--;
        return line;
    }
    int XOf(int line, size_t place) const {
        const Line& l = lines_[line];
        return PanelTextWidth(FirstCodePoints(l.text, int(place - l.begin)));
    }
    size_t PlaceIn(int line, int x) const {
        const Line& l = lines_[line];
        std::string_view rest = l.text;
        size_t place = l.begin;
        // Stops before the line feed, since the place after it already belongs to the next line.
        while (!rest.empty() && rest.front() != '\n') {
            std::string_view character = FirstCodePoints(rest, 1);
            int width = PanelTextWidth(character);
            // The nearer side of a character counts. With widths of 6 and x = 8, the first
            // character is passed and leaves 2; this is less than 3, so the result is the place
            // between the first and the second.
            if (x < width / 2) break;
            x -= width;
            place++;
            rest.remove_prefix(character.size());
        }
        return place;
    }
    size_t PlaceAt(int x, int y) const {
        if (lines_.empty()) return 0;
        // Division rounds towards zero, so a point 5 units above the field would count as its
        // first line. The explicit -1 lets a drag above the field reach the line before.
        int line = first_ + (y < field_.y ? -1 : (y - field_.y) / panelLine);
        return PlaceIn(std::clamp(line, 0, int(lines_.size()) - 1), x - field_.x + left_);
    }

    TextEditor editor_;
    bool hasLines_, dragging_ = false, follow_ = true;
    std::string composition_;
    std::vector<Line> lines_;
    Rect field_;
    int first_ = 0, left_ = 0;
};

}  // namespace

// The answer is that of cancelling until Finish sets another.
Panel::Panel(std::string title, std::vector<Choice> choices, int cancel)
    : title_(std::move(title)), choices_(std::move(choices)), cancel_(cancel), answer_(cancel) {}

bool Panel::Press(int answer) {
    // Works with the choices and not with the drawn rectangles, so a script can press buttons
    // before the first Draw. If two captions are equal, the first one counts.
    for (const Choice& choice : choices_)
        if (choice.answer == answer) return Finish(answer), true;
    return false;
}
bool Panel::Press(const std::string& caption) {
    for (const Choice& choice : choices_)
        if (choice.caption == caption) return Finish(choice.answer), true;
    return false;
}

void Panel::Draw(PanelPainter& painter, bool caretShows) {
    // The painter's size is rounded down to whole units. At scale 2, 721 pixels give 360 units,
    // and the extra one covers the last pixel.
    painter.Fill({0, 0, painter.Width() + 1, painter.Height() + 1}, PanelPainter::VEIL);
    int width = std::min(painter.Width() - 12, widest), inner = width - 2 * border;
    std::vector<std::string_view> title = WrapPanelText(title_, inner);
    // Wrapping an empty title still gives one empty line, which would take up space.
    if (title_.empty()) title.clear();
    int titleHeight = title.empty() ? 0 : int(title.size()) * panelLine + gap;

    // Buttons are side by side if there is enough space for their captions, else one below the
    // other.
    int count = int(choices_.size()), widestCaption = 44;
    for (const Choice& choice : choices_)
        widestCaption = std::max(widestCaption, PanelTextWidth(choice.caption, true) + 12);
    // With an inner width of 276, three buttons for captions of 90 need 3 * 90 + 2 * 5 = 280 and
    // go into a column.
    bool isColumn = widestCaption * count + gap * (count - 1) > inner;
    int buttonRows = isColumn ? count : 1;
    // The height of everything but the content. It must match the steps of y below, including the
    // 2 extra units above the buttons, or the lower border gets a different width.
    int frame = 2 * border + titleHeight + buttonRows * (buttonHeight + gap) + 2;
    // Long content is cut so that the sheet leaves 12 units of the screen free, but one line
    // always remains.
    int content =
        std::min(ContentHeight(inner), std::max(panelLine, painter.Height() - 12 - frame));
    int height = frame + content;
    Rect sheet{(painter.Width() - width) / 2, (painter.Height() - height) / (Editor() ? 4 : 2),
               width, height};
    painter.Sheet(sheet);

    int x = sheet.x + border, y = sheet.y + border;
    for (std::string_view line : title) {
        painter.Text(x + (inner - PanelTextWidth(line, true)) / 2, y, line, PanelPainter::SEA_DARK,
                     true);
        y += panelLine;
    }
    y = sheet.y + border + titleHeight;
    DrawContent(painter, {x, y, inner, content}, caretShows);

    y += content + gap + 2;
    buttons_.clear();
    // There must be at least one choice, as count is a divisor here and in Handle. A single button
    // in a width of 276 is limited to 90 and starts at (276 - 90) / 2 = 93.
    int buttonWidth = isColumn ? inner : std::min((inner - gap * (count - 1)) / count, 90);
    int left = x + (inner - (isColumn ? inner : buttonWidth * count + gap * (count - 1))) / 2;
    for (int i = 0; i < count; i++) {
        Rect button{left + (isColumn ? 0 : i * (buttonWidth + gap)),
                    y + (isColumn ? i * (buttonHeight + gap) : 0), buttonWidth, buttonHeight};
        buttons_.push_back(button);
        painter.Button(button, choices_[i].caption, i == focus_, i == pressed_);
    }
}

void Panel::Handle(const Event& event) {
    int over = -1;
    for (int i = 0; i < int(buttons_.size()); i++)
        if (buttons_[i].Contains(int(event.x), int(event.y))) over = i;
    switch (event.kind) {
        case Event::Close:
            return Finish(cancel_);
        case Event::FingerDown:
        case Event::MouseDown:
            pressed_ = over;
            break;
        case Event::FingerUp:
        case Event::MouseUp:
            // A button counts only if the press began on it as well; sliding off before letting go
            // cancels. The test for over >= 0 is needed because -1 also equals -1 when both
            // happened outside.
            if (over >= 0 && over == pressed_) return Finish(choices_[over].answer);
            pressed_ = -1;
            break;
        case Event::KeyDown: {
            // Return and Escape now belong to the input method and must not close the panel.
            if (IsComposing()) return;
            int count = int(choices_.size());
            // With an editor, Left and Right move the caret, so only Tab changes the focus.
            bool sideways = !Editor() && (event.key == Key::Left || event.key == Key::Right);
            if (event.key == Key::Escape) return Finish(cancel_);
            if (event.key == Key::Tab || sideways) {
                bool back = event.key == Key::Left || event.shift;
                // Adding count - 1 is a step back without negative numbers: from button 0 of 3, (0
                // + 2) % 3 gives 2.
                focus_ = (focus_ + (back ? count - 1 : 1)) % count;
                return;
            }
            bool enters = event.key == Key::Return || event.key == Key::KeypadEnter;
            // On a page Return starts a new line, and only with Control does it press the focused
            // button.
            bool isPage = Editor() && Editor()->HasLines() && !event.control;
            if (enters && !isPage) return Finish(choices_[focus_].answer);
            break;
        }
        default:
            break;
    }
    HandleContent(event);
}

std::unique_ptr<Panel> MakeMessageBox(std::string title, const std::string& text,
                                      std::vector<Panel::Choice> choices, int cancel) {
    return std::make_unique<MessageBox>(std::move(title), text, std::move(choices), cancel);
}

std::unique_ptr<Panel> MakeTextPanel(std::string title, const std::string& text, bool hasLines,
                                     std::vector<Panel::Choice> choices) {
    return std::make_unique<TextPanel>(std::move(title), text, hasLines, std::move(choices));
}

}  // namespace morvo
