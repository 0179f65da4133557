#pragma once

#include <bitset>
#include <vector>

#include "graphics/rectangle.h"

namespace morvo {

// For tests: which parts of texts and buttons are covered by pictures that were drawn later in the
// last paint. Only used after Graphics::KeepDrawnTexts(true).
class HiddenParts {
  public:
    struct Thing {
        RectangleF area;           // target pixels
        int id = 0, value = 0;     // of a button
        bool isForeground = true;  // it belongs to the highest screen, not to what lies behind it
        bool isPicture = false;    // a number made of sprites
        std::bitset<64> hidden = {};
        std::vector<RectangleF> lines = {};  // of a text
        float Share() const { return float(hidden.count()) / float(hidden.size()); }
        bool IsVisibleIn(const RectangleF& part) const;
    };
    static const std::vector<Thing>& Texts() { return texts_; }  // in the order of GetDrawnTexts()
    static const std::vector<Thing>& Buttons() { return buttons_; }

    static void Clear();
    static void BeginForeground();  // everything before this was background
    static void AddText(const RectangleF& area, bool isPicture) {
        texts_.push_back({.area = area, .isPicture = isPicture, .lines = {area}});
    }
    static void ExtendText(const RectangleF& whole, const RectangleF& line) {
        texts_.back().area = whole;
        texts_.back().lines.push_back(line);
    }
    static void AddButton(int id, int value, const RectangleF& area, const Rectangle& clip);
    // The texts of a section are drawn after all its pictures.
    static void AddPicture(const RectangleF& area, bool isInSection);
    static void CloseSection() { below_ = texts_.size(); }

  private:
    static inline std::vector<Thing> texts_, buttons_;
    static inline size_t below_ = 0;  // number of texts of earlier sections
};

}  // namespace morvo
