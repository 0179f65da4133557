/*
 * Turns what the game paints into touch areas, and paints the view itself. Registration calls made
 * during painting lead to Add, which draws the widget, applies the margin of its kind, cuts and
 * scales the area, and then divides overlaps with areas registered before it. Areas of the world
 * wait in a list until AddDelayTouches enlarges them and passes them on. EndTouchRegist closes the
 * round: it extends the rows at the ends of a list, adds strips for scrolling and draws the
 * markers. The Get and Set functions link touched values to the top form.
 */
#include "game/view/game_view.h"

#include <algorithm>
#include <utility>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "base/config.h"
#include "base/log.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/debug/profiler_view.h"
#include "game/program/game_form.h"
#include "game/view/game_pad.h"
#include "game/view/game_view_parts.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "graphics/hidden_parts.h"
#include "graphics/seb.h"

namespace game {

namespace {

// The rules for one kind of touch area. Add uses the margin unless the option brings its own, and
// a negative margin makes the area smaller than the picture.
struct KindTraits {
    TouchKind kind;
    TouchOption::Sides margin;  // how much larger the touch area is
    bool sharesSpace;           // divides overlaps with such neighbours
    bool onScreen;              // cut off at the edge of the screen
};
// Indexed directly by the id of an area, so the rows must stand in the order of TouchKind.
constexpr KindTraits kTraits[] = {
    {ID_TITLEMENU, {10, 10, 10, 10}, true, true},
    {ID_DLGPAGE, {120, 120, 120, 20}, true, true},
    {ID_DLGCMD, {31, 31, 18, 18}, true, true},
    {ID_DLGSEL, {16, 16, 8, 8}, true, true},
    {ID_DLGSEL2, {16, 16, 8, 8}, false, true},
    {ID_KEYCLICK, {}, false, true},
    {ID_KEYPRESS, {}, true, true},
    {ID_KEYDOWN, {}, true, true},
    {ID_KEYUP, {}, true, true},
    {ID_MAINMENU, {40, 40, 10, 10}, true, true},
    {ID_SUBMENU, {40, 40, 10, 10}, true, true},
    {ID_LIST, {240, 240, 10, 10}, true, true},
    {ID_SLIST, {80, -10, 3, 3}, true, true},
    {ID_VSCROLLBAR, {20, 40, 0, 0}, false, true},
    {ID_VSCROLLBTN, {}, false, false},
    {ID_VSCROLLBAR2, {20, 40, 0, 0}, false, true},
    {ID_VSCROLLBAR3, {20, 40, 0, 0}, false, true},
    {ID_VSCROLLBAR4, {20, 3, 0, 0}, false, true},
    {ID_UNMARKER, {}, false, true},
    {ID_CAMERA, {}, false, true},
    {ID_ARROW, {}, true, true},
    {ID_TRACKBAR, {}, false, false},
    {ID_PLUS, {}, true, true},
    {ID_MINUS, {}, true, true},
    {ID_OVER, {}, true, true},
    {ID_ARROWPRESS, {}, true, true},
    {ID_ARROWPRESS_L, {}, true, true},
    {ID_ARROWPRESS_R, {}, true, true},
    {ID_NOTES, {}, true, true},
    {ID_CARD, {}, true, true},
    {ID_TARGET, {}, true, true},
    {ID_TAB, {16, 16, 8, 8}, true, true},
    {ID_PLUS2, {}, true, true},
    {ID_MINUS2, {}, true, true},
    {ID_ENTER, {10, 10, 10, 10}, true, false},
    {ID_EXT_BUTTON, {5, 5, 5, 5}, true, false},
    {ID_DRUG_CLICK, {}, true, true},
    {ID_ARROW_UD, {}, true, true},
    {ID_ARROW_UD_PRESS, {}, true, true},
    {ID_BUTTON, {}, false, true},
    {ID_SCROLL_TOP, {10, 10, 10, 10}, true, true},
    {ID_SCROLL_BOTTOM, {10, 10, 10, 10}, true, true},
    {ID_BUTTON_PRESS, {10, 10, 10, 10}, true, true},
    {ID_LIST_REPEAT, {240, 240, 10, 10}, true, true},
};
// Checked while compiling. A kind that is added to the enum without a row here, or with its row in
// another place, stops the build instead of giving areas the margins of a different kind.
constexpr bool InOrder() {
    for (size_t i = 0; i < std::size(kTraits); i++)
        if (kTraits[i].kind != TouchKind(i)) return false;
    return std::size(kTraits) == ID_END;
}
static_assert(InOrder());

// The mask keeps the shift below 32, so ids wrap around: id 33 gives the same bit as id 1.
constexpr uint32_t KindBit(int id) { return uint32_t(1) << (id & 31); }

bool IsScrollBar(int id) {
    return id == ID_VSCROLLBAR || id == ID_VSCROLLBAR2 || id == ID_VSCROLLBAR3 ||
           id == ID_VSCROLLBAR4;
}

// The set of kinds with which this area divides an overlap: its own kind if the table says so, and
// those that its option names.
uint32_t Collides(const TouchComponent& region) {
    return (kTraits[region.id].sharesSpace ? KindBit(region.id) : 0) |
           uint32_t(region.option.collisionBits);
}

// Adds a margin to touch areas that have none.
TouchOption EasyToHit(TouchOption option) {
    // The option is a copy, so the caller's stays as it is. A margin that was set explicitly is
    // kept, even if it is zero.
    return option.hasMargin ? option : option.Margin(10, 10, 10, 10);
}

// Areas that only touch at an edge also meet. Their overlap is then 0, and ShareSpace takes
// nothing from them.
bool Meet(const TouchComponent& a, const TouchComponent& b) {
    return a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height &&
           b.y <= a.y + a.height;
}

}  // namespace

GameView& GameView::GetInstance() {
    // Owned by the surface manager; it exists until the program ends.
    static GameView& view = *new GameView;
    return view;
}

// Needs a current application, so the first call of GetInstance must come after that exists.
GameView::GameView() { SetScaleRatio(IApplication::GetCurrentApp().GetScaleRatio()); }

int GameView::GetSideSoftWidth() const {
    constexpr float kSoftKey = 82;  // of the pad, if it overlaps the corners
    if (GamePad::GetInstance().GetMode() != GamePad::MODE_OVERLAP) return 0;
    // Converts from units of the pad to units of the view. With a pad ratio of 2 and a view ratio
    // of 4, 82 becomes 41. The 0.01 keeps a quotient that falls just short of a whole number from
    // being cut to the next lower one.
    return int(GamePad::GetInstance().GetScaleRatio() * kSoftKey / GetScaleRatio() + 0.01f);
}

// ---- Registration

TouchComponent* GameView::AddTouch(int id, int value, const TouchOption& option) {
    GameView& view = GetInstance();
    // Without a Graphics there is no origin, no scale and no widget: the whole view becomes the
    // area.
    return view.Add(nullptr, id, {0, 0, view.GetGameWidth(), view.GetGameHeight()}, value, option);
}

TouchComponent* GameView::AddTouch(Graphics& g, int id, int x, int y, int w, int h, int value,
                                   const TouchOption& option) {
    return GetInstance().Add(&g, id, {x, y, w, h}, value, option);
}

TouchComponent* GameView::AddTouch(Graphics& g, int id, int x, int y, const Seb& seb, int frame,
                                   int value, const TouchOption& option) {
    GameView& view = GetInstance();
    Rect r = seb.GetBoundingRect(frame);
    Area area{x + r.x, y + r.y, r.width, r.height};
    if (id == ID_DLGPAGE || id == ID_ARROW || id == ID_ARROWPRESS || id == ID_ARROWPRESS_L ||
        id == ID_ARROWPRESS_R) {
        // An arrow drawn here instead of the sprite. Its touch area is larger than the picture.
        bool left = frame == 0 || frame == 3;
        bool pressed = view.CheckTouch(id, value);
        constexpr int kW = 11, kH = 15;
        // Centres the arrow in the bounds of the sprite. In a sprite 21 wide, the arrow of 11
        // begins 5 from the left.
        area = {area.x + (area.w - kW) / 2, area.y + (area.h - kH) / 2, kW, kH};
        DrawImage(g, area.x + 4, area.y + 6,
                  (pressed ? TEX_LEFT_ARW_L : TEX_LEFT_ARW) + (left ? 0 : 1));
        // SetPaint below must get the corner of the arrow, not the position of the sprite that it
        // replaces.
        x = area.x, y = area.y;
        if (id != ID_DLGPAGE) {
            // The larger margin lies on the side to which the arrow belongs. A left arrow reaches
            // 30 to the left and 10 to the right, which makes 11 + 40 = 51 in width; a right arrow
            // has it the other way round. The kinds _L and _R fix the side whatever the frame is.
            bool leftHand = id == ID_ARROWPRESS_L || (id != ID_ARROWPRESS_R && left);
            area = {area.x - (leftHand ? 30 : 10), area.y - 10, area.w + 40, area.h + 20};
        }
    }
    TouchComponent* region = view.Add(&g, id, area, value, option);
    // Replaces the paint position that Add took from the area, which may be enlarged or moved by
    // the bounds of the sprite. The region is null if nothing was registered.
    if (region) region->SetPaint(x + g.GetOriginX(), y + g.GetOriginY(), frame);
    return region;
}

TouchComponent* AddTouch(Graphics& g, int id, const Ref<Image>& image, int x, int y, int u, int v,
                         int w, int h, int value, const TouchOption& option) {
    g.DrawImage(image, x, y, u, v, w, h);
    return GameView::AddTouch(g, id, x, y, w, h, value, option);
}

TouchComponent* GameView::AddButton(Graphics& g, int button, int x, int y, int w, int h,
                                    const TouchOption& option, int anchor) {
    auto [left, top] = Graphics::GetAnchorPosition(x, y, w, h, anchor);
    // The table has no margin for ID_BUTTON, so without EasyToHit the area would be just as small
    // as the picture.
    return AddTouch(g, ID_BUTTON, left, top, w, h, VALUE_BUTTON | button, EasyToHit(option));
}

TouchComponent* GameView::AddButtonPress(Graphics& g, int button, int x, int y, int w, int h,
                                         const TouchOption& option) {
    return AddTouch(g, ID_BUTTON_PRESS, x, y, w, h, VALUE_BUTTON | button, EasyToHit(option));
}

void GameView::BeginList(Graphics& g, int x, int y, int w, int h) {
    // Stored with the origin added, because Add compares it with areas that contain the origin
    // too. There is one list at a time: a second call replaces the first, and buttons are cut off
    // until EndList.
    GetInstance().list_ = Area{x + g.GetOriginX(), y + g.GetOriginY(), w, h};
}
void GameView::EndList() { GetInstance().list_.reset(); }

void GameView::AddTouchDelay(Graphics& g, int id, int x, int y, int w, int h, int value,
                             const TouchOption& option) {
    // The origin is added now, as it may be different when AddDelayTouches registers the entry.
    // That call adds the origin of its own Graphics as well.
    GetInstance().delayTouches_.push_back(
        {id, x + g.GetOriginX(), y + g.GetOriginY(), w, h, value, option});
}

void GameView::AddTouchBehind(Graphics& g, int id, int x, int y, int w, int h, int value,
                              const TouchOption& option) {
    AddTouchDelay(g, id, x, y, w, h, value, option);
    auto& touches = GetInstance().delayTouches_;
    // Brings the new entry to the front and keeps the order of the rest: a, b, c becomes c, a, b.
    // It is therefore registered before the others.
    std::ranges::rotate(touches, touches.end() - 1);
}

void AddTouchDelay(Graphics& g, int id, int x, int y, const Seb& seb, int frame, int value,
                   const TouchOption& option) {
    Rect r = seb.GetBoundingRect(frame);
    GameView::AddTouchDelay(g, id, x + r.x, y + r.y, r.width, r.height, value, option);
}

void GameView::AddWorldButton(Graphics& g, int id, const Rect& area, int value,
                              const TouchOption& option) {
    AddTouchDelay(g, id, area.x, area.y, area.width, area.height, value, option);
    const auto& form = AppData::Get().frmGame_;
    // The touch area is enlarged later with the other delayed ones, but KeepFromGuide expects
    // pixels of the screen, so the scale is applied here.
    KeepFromGuide(area.Scaled(form ? form->GetScale() : 100));
}
void GameView::KeepFromGuide(const Rect& area) { GetInstance().newWorldButtons_.push_back(area); }
const std::vector<Rect>& GameView::WorldButtons() { return GetInstance().worldButtons_; }

void GameView::AddDelayTouches(Graphics& g) {
    GameView& view = GetInstance();
    const auto& form = AppData::Get().frmGame_;
    int zoom = form ? form->GetScale() : 100;
    // The list of the last picture is replaced as a whole, so readers don't see a half filled one
    // while the next is collected. This must run once for each picture: a second call would leave
    // the list empty.
    view.worldButtons_ = std::exchange(view.newWorldButtons_, {});
    // The zoom is in percent and fractions are dropped: at 150, an x of 41 becomes 61.
    for (const Delayed& d : std::exchange(view.delayTouches_, {}))
        AddTouch(g, d.id, d.x * zoom / 100, d.y * zoom / 100, d.w * zoom / 100, d.h * zoom / 100,
                 d.value, d.option);
}

// Compares only with areas delayed so far in this picture, so the result depends on the order of
// registration. The button must have the same coordinates as those entries, before the zoom.
int GameView::BesideOthers(const Rect& button) {
    constexpr int kEven = 2;  // buttons move up and down a little, and must not change places
    int way = 0, before = -1;
    // Moving away from one button can lead onto another that was already passed, so the search
    // repeats until a whole round changes nothing. It ends because a button once left behind is
    // not met again.
    while (std::exchange(before, way) != way)  // it always moves on in the same direction
        for (const Delayed& other : GetInstance().delayTouches_) {
            int room = (other.h + button.height) / 2;
            // A third of both widths, not half: two buttons 60 wide count as beside each other
            // from 40 between their middles, although they still overlap by 20 there.
            int beside = (other.w + button.width) / 3;
            int aside = button.x + button.width / 2 - other.x - other.w / 2;
            int down = button.y + way + button.height / 2 - other.y - other.h / 2;
            if (std::abs(aside) >= beside || std::abs(down) >= room) continue;
            // The first collision decides the direction for all later ones. Otherwise two
            // neighbours could push the button back and forth forever.
            bool goesDown = way ? way > 0 : down > kEven;
            // Moves exactly as far as needed. With two heights of 20, room is 20: a button 5 below
            // the other moves 15 down, one 2 below it moves 22 up.
            way += (goesDown ? room : -room) - down;
        }
    return way;
}

bool GameView::CanRegistComponent() {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!forms) return true;
    const FormBase *form = forms->GetCurrentForm(), *top = forms->GetTopForm();
    // Without any form both pointers are null and equal, which allows registration. A form below
    // the top one needs its own consent.
    return form == top || (form && top && form->CanRegistTouchBelow(*top));
}

bool GameView::CanForceRegistTouch(FormBase* form) const {
    const FormBase* top = FormManagerBase::GetInstance()->GetTopForm();
    return top && form->CanRegistTouchBelow(*top);
}

TouchComponent* GameView::Add(Graphics* g, int id, Area area, int value, TouchOption option) {
    if (!IsTouchRegistEnable()) return nullptr;
    if (id == ID_DLGCMD) option.flag |= TouchOption::FLAG_SAME_ID | TouchOption::FLAG_TOUCH_LIGHT;
    // Comes before the check below, so a form that cannot be touched now still shows its widgets.
    // The call may also change the area and the option, which the rest of this method then uses.
    if (g) DrawWidget(*g, id, area, value, option);
    if (!CanRegistComponent() || option.Check(TouchOption::FLAG_CANCEL_COMPONENT)) return nullptr;
    if (value < 0) Log::Info(fmt::format("a touch region of kind {} has the value {}", id, value));

    if (g && Graphics::KeepsDrawnTexts())
        HiddenParts::AddButton(id, value, g->GetTransRect(area.x, area.y, area.w, area.h),
                               g->GetClip());
    int originX = g ? g->GetOriginX() : 0, originY = g ? g->GetOriginY() : 0;
    area.x += originX, area.y += originY;
    if (g) {
        Area glowing = area;
        // Four or more args replace the rectangle that glows by their own x, y, width and height,
        // relative to the origin. The touch area is not affected.
        if (const ShortList& args = option.args; args.size() >= 4)
            glowing = {args[0] + originX, args[1] + originY, args[2], args[3]};
        // Both rectangles contain the origin already; it must not be added again when they are
        // drawn.
        g->PushOrigin(0, 0, false);
        DrawDecorations(*g, area, glowing, id, value, option);
        g->PopOrigin();
    }

    const KindTraits& kind = kTraits[id];
    TouchOption::Sides m = option.hasMargin ? option.margin : kind.margin;
    int left = area.x - m.left, top = area.y - m.top;
    int right = area.x + area.w + m.right, bottom = area.y + area.h + m.bottom;
    // Menu and submenu stand side by side. Their wide margins are dropped where they face each
    // other, so that neither reaches over the other's entries.
    if (id == ID_MAINMENU && FormManagerBase::GetInstance()->GetCurrentForm() !=
                                 FormManagerBase::GetInstance()->GetTopForm())
        right = area.x + area.w;
    if (id == ID_SUBMENU && GetComponentId(ID_MAINMENU)) left = area.x;
    if (id == ID_SLIST && addScrollMargin_) right += 120;
    if (IsScrollBar(id)) {
        // A bar that is held gets priority over its neighbours. Otherwise it is made 20 longer at
        // both ends, to be easier to catch.
        if (CheckFirstTouch(id, value))
            option.flag |= TouchOption::FLAG_TOP_PRIORITY;
        else
            top -= 20, bottom += 20;
    }
    if (id == ID_VSCROLLBTN)  // those above and below a list end at command buttons
        for (const Ref<TouchComponent>& c : GetComponents()) {
            if ((c->id != ID_DLGCMD && c->id != ID_DLGSEL) || c->y > bottom || c->x > right ||
                left > c->x + c->width || top > c->y + c->height)
                continue;
            // Number 1 is the strip below a list and 0 the one above. A strip from 100 to 340 with
            // a command button at 200 ends at 200. Only buttons registered earlier are seen here.
            if (TouchNumberOf(value) == 1) bottom = c->y;
            if (TouchNumberOf(value) == 0) top = c->y + c->height;
        }
    if (id == ID_TRACKBAR && CheckFirstTouch(id, value)) {
        option.flag |= TouchOption::FLAG_TOP_PRIORITY;
        // While the bar is held its area is the whole view, so the finger may leave the picture
        // without losing it.
        left = top = 0, right = GetGameWidth(), bottom = GetGameHeight();
    }
    // Differs from 1 if the caller paints at another scale than the view. Coordinates stay in the
    // caller's units until the end, so the limits of the screen are divided by k: for a width of
    // 240 and k = 2 the limit is 120.
    float k = g ? g->GetScale() / GetScaleRatio() : 1;
    if (kind.onScreen && !option.Check(TouchOption::FLAG_CANCEL_SCREEN_LIMIT)) {
        left = std::max(left, 0), top = std::max(top, 0);
        right = std::min(right, ToInt(float(GetGameWidth()) / k + 0.01f));
        bottom = std::min(bottom, ToInt(float(GetGameHeight()) / k + 0.01f));
    }
    // Done after the margins, so these don't reach out of the list either. In a list from 50 to
    // 150, a button from 140 to 170 keeps 140 to 150. One that lies outside gives null, though its
    // decorations are already drawn.
    if (list_ && id == ID_BUTTON) {
        left = std::max(left, list_->x), top = std::max(top, list_->y);
        right = std::min(right, list_->x + list_->w),
        bottom = std::min(bottom, list_->y + list_->h);
        if (left >= right || top >= bottom) return nullptr;
    }
    int width = right - left, height = bottom - top;
    if (k != 1) {
        left = ToInt(float(left) * k), top = ToInt(float(top) * k);
        width = ToInt(float(width) * k), height = ToInt(float(height) * k);
    }
    TouchComponent* region = AddTouchComponent(id, left, top, width, height, value, option);
    region->SetPaint(area.x, area.y);
    // Comes last, because it needs the final position and size in units of the view. It can also
    // shrink areas that were registered earlier.
    ShareSpace(*region);
    return region;
}

// If the margins of two touch areas overlap, each area loses half of the overlap.
void GameView::ShareSpace(TouchComponent& n) {
    for (const Ref<TouchComponent>& other : GetComponents()) {
        TouchComponent& c = *other;
        // It is enough if one of the two names the other's kind. Areas of different priority keep
        // their overlap.
        if (&c == &n || !(Collides(c) & KindBit(n.id) || Collides(n) & KindBit(c.id)) ||
            c.GetPriority() != n.GetPriority() || !Meet(c, n))
            continue;
        int w = c.x < n.x ? c.x + c.width - n.x : n.x + n.width - c.x;
        int h = c.y < n.y ? c.y + c.height - n.y : n.y + n.height - c.y;
        // Divides along the shorter side of the overlap, with two exceptions: areas in the same
        // column are divided up and down, and areas of the same row from left to right.
        bool across =
            (w < h && (c.x != n.x || c.width != n.width)) || (c.y == n.y && c.height == n.height);
        if (across) {
            TouchComponent &first = c.x < n.x ? c : n, &second = c.x < n.x ? n : c;
            // The two parts always add up to w: of an overlap of 11 the first area loses 5 and the
            // second 6, so no gap or overlap is left.
            first.width -= w / 2;
            second.x += w - w / 2, second.width -= w - w / 2;
        } else {
            TouchComponent &first = c.y < n.y ? c : n, &second = c.y < n.y ? n : c;
            first.height -= h / 2;
            second.y += h - h / 2, second.height -= h - h / 2;
        }
    }
}

void GameView::EndTouchRegist(Graphics& g) {
    // Must come before the base class ends the registration, as it still changes and adds areas.
    ExtendListEdges();
    DrawMarkers(g);
    SurfaceBase::EndTouchRegist(g);
}

// A finger that stays on the first or last row of a list scrolls the list.
void GameView::ExtendListEdges() {
    TouchComponent *bar = nullptr, *first = nullptr, *last = nullptr;
    bool marked = false;
    for (const auto& region : GetComponents()) {
        if (region->id != ID_VSCROLLBAR2 && IsScrollBar(region->id)) bar = region.get();
        marked = marked || region->Check(TouchOption::FLAG_MARKER);
        if (region->id != ID_SLIST) continue;
        int index = TouchNumberOf(region->value);
        // The rows are found by their numbers, not by the order in which they were registered.
        if (!first || index < TouchNumberOf(first->value)) first = region.get();
        if (!last || index > TouchNumberOf(last->value)) last = region.get();
    }
    if (first) {
        // Copied before the loop below, which changes y and height of these very rows. A row may
        // consist of several areas, and each of them is recognised by these edges.
        int top = first->y, bottom = last->y + last->height;
        int left = INT_MAX, right = INT_MIN;
        // A strip that is already held stays, although the finger has left the row that brought it
        // up.
        bool above = bar && CheckTouch(ID_VSCROLLBTN, bar->value);
        bool below = bar && CheckTouch(ID_VSCROLLBTN, bar->value | 1);
        for (const auto& region : GetComponents()) {
            if (region->id != ID_SLIST) continue;
            bool isFirst = region->y == top, isLast = region->y + region->height == bottom;
            if (!isFirst && !isLast) continue;
            left = std::min(left, region->x), right = std::max(right, region->x + region->width);
            bool touched = CheckTouch(region->id, region->value);
            above = above || (isFirst && touched), below = below || (isLast && touched);
            // Closes the gap to the strips: a first row at 100 now begins at 90, where the strip
            // above ends. A single row is first and last, and grows at both ends.
            if (isFirst) region->y -= 10, region->height += 10;
            if (isLast) region->height += 10;
        }
        if (bar) {
            // The strips carry the args of the bar and its value, with the lowest bit set for the
            // one below. They are added directly, without the margins and cuts of Add.
            TouchOption option = TouchOption::Create(bar->option.args);
            int value = bar->value;
            if (above)
                AddTouchComponent(ID_VSCROLLBTN, left, 0, right - left, top - 10, value, option);
            if (below)
                AddTouchComponent(ID_VSCROLLBTN, left, bottom + 10, right - left, 240, value | 1,
                                  option);
        }
    }
    // With args of 5 and 8 the bar gives way: it moves 20 aside and the rows take over that space.
    // With 9 and 8 it stays.
    if (bar && bar->option.args.size() > 1 && bar->option.args[0] <= bar->option.args[1]) {
        bar->option.flag |= TouchOption::FLAG_MIN_PRIORITY;  // nothing to scroll
        bar->x += 20;
        for (const auto& region : GetComponents())
            if (region->id == ID_SLIST) region->width += 20;
    }
    // Added after all other areas of the view, and only if one of them can be marked.
    if (marked)
        AddTouchComponent(ID_UNMARKER, 0, 0, GetGameWidth(), GetGameHeight(), 0,
                          TouchOption::Create(TouchOption::FLAG_THROUGH));
}

// ---- Touched and marked areas

bool GameView::CheckTouch(const std::function<bool(const TouchComponent&)>& predicate) const {
    auto touched = GetTouched();
    return std::ranges::any_of(touched, [&](const auto& region) { return predicate(*region); });
}

Ref<TouchComponent> GetComponent(int id, int value, int optionKey) {
    for (const Ref<TouchComponent>& region : GameView::GetInstance().GetComponents())
        if (region->id == id && region->value == value && !region->option.keys.empty() &&
            region->option.keys[0] == optionKey)
            return region;
    return nullptr;
}

bool GameView::CheckMarker(int id, int value) {
    // The marker is kept as a key of id and value, not as a pointer to an area. Without a marker
    // the optional is empty and equals no key.
    return GetInstance().markComponentKey_ == TouchComponent::GetKey(id, value);
}

void GameView::ClearMarker() {
    GetInstance().markComponentKey_.reset();
    GetInstance().markComponentFrame_ = 0;
}

FormBase* GetTouchValueAccessor() { return FormManagerBase::GetInstance()->GetTopForm(); }

int Get(FormBase& form, int type) { return form.GetTouchValue(TouchValueTypeOf(type), 0); }
int GameView::Get(int type) {
    FormBase* top = GetTouchValueAccessor();
    return top ? game::Get(*top, type) : 0;
}

void Set(FormBase& form, int value, const TouchComponent* region) {
    Set(form, TouchValueTypeOf(value), TouchNumberOf(value), region);
}
void Set(FormBase& form, int type, int number, const TouchComponent* region) {
    // A value of type 0 sets nothing itself, but the further values of the region are still passed
    // to the form.
    if (GameView::HasTouchValue(type)) form.SetTouchValue(TouchValueTypeOf(type), number);
    if (region)
        for (int value : region->option.extendValues)
            form.SetTouchValue(TouchValueTypeOf(value), TouchNumberOf(value));
}
void GameView::Set(int value, const TouchComponent* region) {
    Set(TouchValueTypeOf(value), TouchNumberOf(value), region);
}
void GameView::Set(int type, int number, const TouchComponent* region) {
    // Without a top form the values are dropped.
    if (FormBase* top = GetTouchValueAccessor()) game::Set(*top, type, number, region);
}

// ---- Drawing

// For developers
static void DrawFrameRate(Graphics& g) {
    constexpr int kTop = 24, kHeight = 24;
    std::string rate = std::to_string(FormManagerBase::GetInstance()->GetFps());
    g.PushFont(20);
    // The width is measured after PushFont, so the box fits the digits of that font.
    g.FillRect(0, kTop, g.StringWidth(rate) + 2, kHeight, int32_t(0x80000000));
    g.DrawString(rate, 1, kTop + 1, kTopLeft, Graphics::WHITE);
    g.PopFont();
}
static void DrawLastTouch(Graphics& g, const GameView& view) {
    auto [x, y] = view.GetLastTouch();
    g.FillRect(0, y, view.GetGameWidth(), 1, Graphics::RED);
    g.FillRect(x, 0, 1, view.GetGameHeight(), Graphics::RED);
}

void GameView::Draw(Graphics& g) {
    g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
    g.Scale(GetScaleRatio());
    g.PushFont(font_);
    // Undoes the settings in reverse order at each way out, also at the early return below. It
    // must be created after PushFont, or it would pop a font that was not pushed.
    struct Restore {
        Graphics& g;
        ~Restore() {
            g.PopFont();
            g.Scale(100);
            g.ClearRenderRect();
        }
    } restore{g};
    FormManagerBase::GetInstance()->Draw(g);
    Toast::Draw(g);
    DrawProfiler(g);
    const GamePad& pad = GamePad::GetInstance();
    // Toasts and the profiler are drawn by now, so this leaves out only the frame rate and the
    // lines of the last touch.
    if (pad.hide_ || FormManagerBase::GetInstance()->IsPause()) return;
    if (Config::DEBUG) DrawFrameRate(g);
    if (pad.visibleTouchRange_) DrawLastTouch(g, *this);
}

}  // namespace game
