/*
 * Edits a text held as code points, so that one position is one code point whatever its length in
 * UTF-8. The selection lies between caret_ and anchor_, in either order, and is empty when they
 * are equal. Changes go through Insert and Erase, which leave both at the same place.
 */
#include "host/text_editor.h"

#include <algorithm>

#include "base/text.h"

namespace morvo {

TextEditor::TextEditor(const std::string& text, bool hasLines) : hasLines_(hasLines) {
    Insert(text);
}

std::string TextEditor::Text() const { return FromCodePoints(text_); }

std::string TextEditor::Selection() const {
    return FromCodePoints(
        std::u32string_view(text_).substr(SelectionBegin(), SelectionEnd() - SelectionBegin()));
}

void TextEditor::Erase(size_t begin, size_t end) {
    // Needs begin <= end, or the length would wrap round and the rest of the text would go.
    text_.erase(begin, end - begin);
    caret_ = anchor_ = begin;
}

void TextEditor::Insert(const std::string& text) {
    std::u32string added = ToCodePoints(text);
    // Drops control characters such as tabs. "a\r\nb" becomes "a\nb" with lines and "ab" without.
    std::erase_if(added, [&](char32_t c) { return c < ' ' && !(hasLines_ && c == '\n'); });
    // This also moves the caret to the start of the old selection, where the new text belongs.
    Erase(SelectionBegin(), SelectionEnd());
    text_.insert(caret_, added);
    caret_ = anchor_ = caret_ + added.size();
}

void TextEditor::MoveTo(size_t place, bool select) {
    caret_ = std::min(place, text_.size());
    // With select the anchor stays, so the selection grows or shrinks with the caret.
    if (!select) anchor_ = caret_;
}

void TextEditor::SelectAll() {
    anchor_ = 0;
    caret_ = text_.size();
}

bool TextEditor::HandleKey(const Event& event) {
    bool selected = caret_ != anchor_;
    // Goes to the next border of a word, or moves by one character.
    auto step = [&](int by) {
        size_t place = caret_;
        auto canMove = [&] { return by < 0 ? place > 0 : place < text_.size(); };
        auto next = [&] { return text_[by < 0 ? place - 1 : place]; };
        // Adding size_t(-1) wraps round and so subtracts 1. With Control, blanks are skipped first
        // and then the word: in "ab  cd" Left goes from 6 to 4 and then to 0.
        if (!event.control) return canMove() ? place + size_t(by) : place;
        while (canMove() && next() == ' ') place += size_t(by);
        while (canMove() && next() != ' ' && next() != '\n') place += size_t(by);
        return place;
    };
    switch (event.key) {
        case Key::Left:
            // Without Shift a selection collapses to its edge: with 2 to 5 selected, Left goes to
            // 2 and Right to 5.
            MoveTo(selected && !event.shift ? SelectionBegin() : step(-1), event.shift);
            return true;
        case Key::Right:
            MoveTo(selected && !event.shift ? SelectionEnd() : step(1), event.shift);
            return true;
        case Key::Home:
            MoveTo(0, event.shift);
            return true;
        case Key::End:
            MoveTo(text_.size(), event.shift);
            return true;
        case Key::Backspace:
            selected ? Erase(SelectionBegin(), SelectionEnd()) : Erase(step(-1), caret_);
            return true;
        case Key::Delete:
            selected ? Erase(SelectionBegin(), SelectionEnd()) : Erase(caret_, step(1));
            return true;
        case Key::A:
            if (event.control) SelectAll();
            // A plain A is left to the caller.
            return event.control;
        default:
            return false;
    }
}

}  // namespace morvo
