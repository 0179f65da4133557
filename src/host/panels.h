#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/rect.h"
#include "host/host.h"
#include "host/text_editor.h"

namespace morvo {

class PanelPainter;

// A window of the host over the game: a title, a text or an input field, and buttons. It accepts
// fingers, the mouse, the keyboard, and play scripts.
class Panel {
  public:
    struct Choice {
        int answer;  // a Host::Button
        std::string caption;
    };

    virtual ~Panel() = default;

    bool IsDone() const { return done_; }
    int Answer() const { return answer_; }
    void Finish(int answer) { done_ = true, answer_ = answer; }
    // Presses the button with this answer or caption. False: there is none.
    bool Press(int answer);
    bool Press(const std::string& caption);

    void Draw(PanelPainter& painter, bool caretShows);
    // Positions in the event are in units of the painter.
    void Handle(const Event& event);
    virtual TextEditor* Editor() { return nullptr; }
    Rect CaretArea() const { return caret_; }  // an input method shows its suggestions there

  protected:
    Panel(std::string title, std::vector<Choice> choices, int cancel);
    virtual int ContentHeight(int width) = 0;
    virtual void DrawContent(PanelPainter& painter, const Rect& area, bool caretShows) = 0;
    virtual void HandleContent(const Event&) {}
    virtual bool IsComposing() const { return false; }  // an input method is using the keys

    Rect caret_;

  private:
    std::string title_;
    std::vector<Choice> choices_;
    std::vector<Rect> buttons_;
    int cancel_, answer_, pressed_ = -1, focus_ = 0;
    bool done_ = false;
};

std::unique_ptr<Panel> MakeMessageBox(std::string title, const std::string& text,
                                      std::vector<Panel::Choice> choices, int cancel);
// A single line, or a page with many lines.
std::unique_ptr<Panel> MakeTextPanel(std::string title, const std::string& text, bool hasLines,
                                     std::vector<Panel::Choice> choices);

}  // namespace morvo
