#pragma once

#include <algorithm>
#include <string>

#include "host/input.h"

namespace morvo {

// A text with a caret and a selection. Positions count characters.
class TextEditor {
  public:
    TextEditor(const std::string& text, bool hasLines);

    std::string Text() const;
    bool HasLines() const { return hasLines_; }
    size_t Caret() const { return caret_; }
    size_t SelectionBegin() const { return std::min(caret_, anchor_); }
    size_t SelectionEnd() const { return std::max(caret_, anchor_); }
    std::string Selection() const;

    void Insert(const std::string& text);  // replaces the selection
    void MoveTo(size_t place, bool select);
    void SelectAll();
    bool HandleKey(const Event& event);  // true: it had an effect

  private:
    void Erase(size_t begin, size_t end);

    std::u32string text_;
    size_t caret_ = 0, anchor_ = 0;
    bool hasLines_;
};

}  // namespace morvo
