#include "game/screens/screen_layers.h"

#include <algorithm>

namespace game {
namespace {

using Form = const ScreenTraits*;

bool IsFull(Form form) { return form && form->window == AppData::WINDOW_FULL; }
bool IsWindow(Form form) { return form && form->window == AppData::WINDOW_BASE; }
bool Is(Form form, LayerRule rule) { return form && form->layer == rule; }

}  // namespace

ScreenLayer LayerOf(std::span<const Form> forms, int index) {
    constexpr ScreenLayer kNotDrawn = {.drawn = false};
    Form form = forms[index], top = forms.back();
    auto below = forms.first(index), above = forms.subspan(index + 1);
    bool isTop = above.empty(), topIsScreen = top && top != &kClosing;
    bool overFull = std::ranges::any_of(below, IsFull);

    if (std::ranges::any_of(above, IsFull)) return kNotDrawn;
    ScreenLayer layer;
    if (IsWindow(form) && !isTop) {
        if (std::ranges::any_of(above, IsWindow)) return kNotDrawn;
        layer.curtain = Is(top, LAYER_MENU) && overFull;
    }
    if (IsFull(form)) {
        if (!isTop && topIsScreen && !Is(top, LAYER_NOTICE)) return kNotDrawn;
    } else if (overFull && !Is(form, LAYER_MENU)) {
        layer.curtain |= isTop ? !Is(form, LAYER_NOTICE) : topIsScreen && Is(top, LAYER_NOTICE);
    }
    layer.dimmed = !Is(form, LAYER_CAMERA) &&
                   std::ranges::count_if(forms, [](Form other) { return other != nullptr; }) >= 2;
    return layer;
}

}  // namespace game
