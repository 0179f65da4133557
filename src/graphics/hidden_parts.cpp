/*
 * Estimates how much of each text and button lies under pictures, by testing 64 sample points per
 * area instead of computing exact overlaps. A picture marks points only in things that are already
 * recorded, so the calls must arrive in painting order. All calls work on the same static lists
 * until Clear empties them.
 */
#include "graphics/hidden_parts.h"

namespace morvo {
namespace {

constexpr size_t kColumns = 16, kRows = 4;

bool HasPoint(const RectangleF& area, float x, float y) {
    return x > area.left && x < area.right && y > area.top && y < area.bottom;
}

// Calls `visit` for each of the 64 points that lies in this part.
void VisitPoints(const RectangleF& area, const RectangleF& part, auto visit) {
    if (part.left >= area.right || part.right <= area.left || part.top >= area.bottom ||
        part.bottom <= area.top)
        return;
    // The points are the middles of 16 by 4 cells. In an area of 160 x 40 at the origin, i = 17 is
    // column 1, row 1, so its point is (15, 15).
    for (size_t i = 0; i < kColumns * kRows; i++)
        if (HasPoint(part, area.left + area.Width() * (float(i % kColumns) + 0.5f) / kColumns,
                     area.top + area.Height() * (float(i / kColumns) + 0.5f) / kRows))
            visit(i);
}

// Marks and numbers on a button belong to it.
bool BelongsTo(const RectangleF& button, const RectangleF& picture) {
    constexpr float kEdge = 4;
    return picture.left > button.left - kEdge && picture.right < button.right + kEdge &&
           picture.top > button.top - kEdge && picture.bottom < button.bottom + kEdge;
}

}  // namespace

bool HiddenParts::Thing::IsVisibleIn(const RectangleF& part) const {
    bool isVisible = false;
    VisitPoints(area, part, [&](size_t i) { isVisible |= !hidden[i]; });
    return isVisible;
}

void HiddenParts::Clear() {
    texts_.clear(), buttons_.clear();
    below_ = 0;
}

void HiddenParts::BeginForeground() {
    for (auto* things : {&texts_, &buttons_})
        for (Thing& thing : *things) thing.isForeground = false;
}

void HiddenParts::AddButton(int id, int value, const RectangleF& area, const Rectangle& clip) {
    RectangleF visible{float(clip.left), float(clip.top), float(clip.right), float(clip.bottom)};
    // Only the middle decides: a button clipped there is left out, one clipped elsewhere keeps its
    // full area.
    if (HasPoint(visible, (area.left + area.right) / 2, (area.top + area.bottom) / 2))
        buttons_.push_back({area, id, value});
}

void HiddenParts::AddPicture(const RectangleF& area, bool isInSection) {
    auto hide = [&](Thing& thing) {
        VisitPoints(thing.area, area, [&](size_t i) { thing.hidden.set(i); });
    };
    // Texts from index below_ on belong to the open section and are painted above this picture, so
    // they stay unmarked unless they are made of sprites.
    for (size_t i = 0; i < texts_.size(); i++)
        if (!isInSection || i < below_ || texts_[i].isPicture) hide(texts_[i]);
    for (Thing& button : buttons_)
        if (!BelongsTo(button.area, area)) hide(button);
}

}  // namespace morvo
