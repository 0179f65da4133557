// Turns touches into keys and values of the top form.
#include <algorithm>

#include "app/form_manager_base.h"
#include "base/deref.h"
#include "base/numbers.h"
#include "game/common/resource_sets.h"
#include "game/view/game_view_parts.h"
#include "game/view/sprite_drawing.h"
#include "game/view/touch_effect.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {

namespace {

using E = TouchEvent;

// The mask keeps the shift between 0 and 31, so id 33 gives the same bit as id 1. The shift is
// unsigned so that id 31 can reach the top bit.
int KeyMask(int keyId) { return int(uint32_t(1) << (keyId & 31)); }

// Only the first key of the option counts. Regions without keys fall back to the given one.
int KeyOf(const TouchComponent& region, int otherwise = KEY_SELECT) {
    return region.option.keys.empty() ? otherwise : region.option.keys[0];
}

Canvas& TheCanvas() { return Canvas::GetInstance(); }

// TYPE_UP is not part of this, so handlers that must also react to a normal release test for it
// themselves.
bool Ended(const TouchEvent& e) { return e.type == E::TYPE_LOST || e.type == E::TYPE_CANCEL; }

}  // namespace

// The top form sees the event first and stops it by returning false. Events without a component
// end here too, after the form has seen them. Without a form the regions still work, which is why
// `top` is tested again below.
void GameView::OnTouchEvent(const TouchEvent& e) {
    FormBase* top = FormManagerBase::GetInstance()->GetTopForm();
    if ((top && !top->OnTouchEvent(e)) || !e.component) return;
    const TouchComponent& region = *e.component;
    switch (region.id) {
        case ID_TITLEMENU:
            if (e.type == E::TYPE_UP) TheCanvas().KeyClick(KeyOf(region));
            // Sliding onto an item only moves the selection. The key waits until the finger is
            // lifted.
            if (e.type == E::TYPE_ENTER && top) top->SetTouchValue(VALUE_SELMENU, region.value);
            break;
        case ID_DLGPAGE:
        case ID_ARROW:
            OnTouchPage(e);
            break;
        case ID_DLGCMD:
        case ID_SUBMENU:
        case ID_MAINMENU:
            OnTouchSelect(e, false);
            break;
        case ID_DLGSEL:
        case ID_DLGSEL2:
        case ID_LIST:
        case ID_SLIST:
            OnTouchSelect(e, true);
            break;
        case ID_LIST_REPEAT:
            OnTouchListRepeat(e);
            break;
        case ID_KEYCLICK:
        case ID_PLUS:
        case ID_MINUS:
        case ID_KEYPRESS:
        case ID_KEYDOWN:
        case ID_KEYUP:
            OnTouchKey(e);
            break;
        case ID_ARROWPRESS:
        case ID_ARROWPRESS_L:
        case ID_ARROWPRESS_R:
            OnTouchArrowPress(e);
            break;
        case ID_PLUS2:
        case ID_MINUS2:
            OnTouchPlusMinus(e);
            break;
        case ID_BUTTON:
        case ID_BUTTON_PRESS:
            OnTouchButton(e);
            break;
        case ID_OVER:
            if (e.type == E::TYPE_ON) Set(region.value, &region);
            break;
        case ID_TAB:
            if (e.type == E::TYPE_DOWN) Set(region.value, &region);
            break;
        case ID_TRACKBAR:
            // The `dx` of a cell drag is stored as it is: it is the new value, not a change of the
            // old one.
            if (e.type == E::TYPE_CELL_DRAG) Set(region.value, e.dx, &region);
            break;
        case ID_VSCROLLBAR:
        case ID_VSCROLLBAR2:
        case ID_VSCROLLBAR3:
        case ID_VSCROLLBAR4:
            OnTouchVScrollBar(e);
            break;
        case ID_VSCROLLBTN:
            OnTouchVScrollButton(e);
            break;
        case ID_UNMARKER:
            OnTouchUnMarker(e);
            break;
        default:
            break;  // the forms read these themselves
    }
}

// Rows with a safety step: the first tap marks them, the second tap selects them.
bool GameView::Marks(const TouchComponent& region) {
    // Returns true only if this tap has just set the mark. Regions without the flag and the region
    // that is already marked return false, so the caller goes on to the key click.
    if (!region.Check(TouchOption::FLAG_MARKER) || markComponentKey_ == region.GetKey())
        return false;
    // There is one mark for the whole view, so marking another row replaces the old mark.
    markComponentKey_ = region.GetKey();
    return true;
}

// The value follows the finger on TYPE_ENTER and is stored again on TYPE_UP, but only TYPE_UP can
// click the key. The value is stored first, so it is already in place when the key is clicked.
void GameView::OnTouchSelect(const TouchEvent& e, bool marks) {
    if (e.type != E::TYPE_UP && e.type != E::TYPE_ENTER) return;
    Set(e.component->value, e.component.get());
    // `marks` is tested first because Marks() also stores the mark. Menus pass false and must not
    // leave one behind.
    if (e.type == E::TYPE_UP && !(marks && Marks(*e.component)))
        TheCanvas().KeyClick(KeyOf(*e.component));
}

// The key is held from the touch until its end, while the value follows the finger as in
// OnTouchSelect.
void GameView::OnTouchListRepeat(const TouchEvent& e) {
    int key = KeyOf(*e.component);
    if (e.type == E::TYPE_DOWN) TheCanvas().KeyDown(key, true);
    if (e.type == E::TYPE_UP || e.type == E::TYPE_ENTER) Set(e.component->value, e.component.get());
    // The result is ignored: the key already went down with the touch, so the mark cannot hold it
    // back.
    if (e.type == E::TYPE_UP) Marks(*e.component);
    if (e.type == E::TYPE_UP || Ended(e)) TheCanvas().KeyUp(key);
}

// Without a key in the option, the region's value is taken as a key number and turned into its
// bit.
void GameView::OnTouchPage(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    int key = KeyOf(region, KeyMask(region.value));
    // This must come before the test for TYPE_DOWN, which would otherwise return and leave the key
    // pressed.
    if (Ended(e)) TheCanvas().KeyUp(key);
    if (e.type != E::TYPE_DOWN) return;
    TheCanvas().KeyDown(key, true);
    // The painted frame chooses the picture, while the value chooses the direction in which the
    // effect drifts: -10 for left, 10 for the rest.
    AddEffect(e, region.paintFrame == 3 ? TEX_LEFT_ARW_L : TEX_RIGHT_ARW_L,
              region.value == KEYID_LEFT ? -10 : 10);
}

// The region's value has two meanings. If the form has a touch value of that number, the touch
// stores it. Otherwise the number is a key, unless the option names another one.
void GameView::OnTouchKey(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    int value = region.value == 0 ? KEYID_SELECT : region.value;
    int key = KeyOf(region, KeyMask(value));
    bool press = region.id == ID_KEYPRESS;
    // A region with a touch value has pressed no key, so there is nothing to release.
    if (press && Ended(e) && !HasTouchValue(value)) return TheCanvas().KeyUp(key);
    // Each id reacts to one type of event: ID_KEYUP to TYPE_UP, ID_KEYPRESS and ID_KEYDOWN to
    // TYPE_DOWN, and the others, such as ID_PLUS, to TYPE_CLICK.
    int when = region.id == ID_KEYUP              ? E::TYPE_UP
               : press || region.id == ID_KEYDOWN ? E::TYPE_DOWN
                                                  : E::TYPE_CLICK;
    if (e.type != when) return;
    // A touch value goes before the keys, even if the option has some.
    if (HasTouchValue(value))
        Set(value, &region);
    else if (when == E::TYPE_CLICK)
        TheCanvas().KeyClick(key);
    else
        TheCanvas().KeyDown(key, !press);
}

// A region can store a touch value, hold a key, or do both. With a touch value, ID_ARROWPRESS only
// stores it, while the left and right variants also hold a key. For example, ID_ARROWPRESS_R
// without a key in its option stores its value and holds KEY_RIGHT. Without a touch value, all
// three hold a key.
void GameView::OnTouchArrowPress(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    int value = region.value == 0 ? KEYID_SELECT : region.value;
    bool typed = HasTouchValue(value), sided = region.id != ID_ARROWPRESS;
    int sideKey = region.id == ID_ARROWPRESS_R ? KEY_RIGHT : KEY_LEFT;
    // If the value names a touch value, it is no key number, so the side gives the key instead.
    int key = KeyOf(region, typed ? sideKey : KeyMask(value));
    if (e.type == E::TYPE_DOWN) {
        if (typed) Set(value, &region);
        if (!typed || sided) TheCanvas().KeyDown(key, true);
    }
    // The condition is the same as for pressing, so a key is released only if this region would
    // have pressed it.
    if (Ended(e) && (!typed || sided)) TheCanvas().KeyUp(key);
    if (e.type == E::TYPE_CLICK)
        AddEffect(
            e, region.paintFrame == 0 || region.paintFrame == 3 ? TEX_LEFT_ARW_L : TEX_RIGHT_ARW_L,
            value == KEYID_LEFT || region.id == ID_ARROWPRESS_L ? -10 : 10);
}

void GameView::OnTouchPlusMinus(const TouchEvent& e) {
    // Sliding onto the button stores its value, but only a click presses the key and shows the
    // effect.
    if (e.type == E::TYPE_ENTER) Set(e.component->value, e.component.get());
    if (e.type != E::TYPE_CLICK) return;
    TheCanvas().KeyClick(KeyOf(*e.component));
    AddEffect(e, e.component->id == ID_MINUS2 ? TEX_MINUS_L : TEX_PLUS_L);
}

void GameView::OnTouchButton(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    // KeyOf() is not used here because its fallback would make a button without keys press
    // KEY_SELECT.
    bool press = region.id == ID_BUTTON_PRESS, hasKey = !region.option.keys.empty();
    if (press && Ended(e) && hasKey) TheCanvas().KeyUp(region.option.keys[0]);
    if (e.type != (press ? E::TYPE_DOWN : E::TYPE_CLICK)) return;
    // A press button without a key stores its value. A click button without a key gets only the
    // effect here.
    if (hasKey && press)
        TheCanvas().KeyDown(region.option.keys[0], false);
    else if (hasKey)
        TheCanvas().KeyClick(region.option.keys[0]);
    else if (press)
        Set(region.value, &region);
    AddButtonEffect(region);
}

void GameView::OnTouchVScrollBar(const TouchEvent& e) {
    const TouchComponent& bar = *e.component;
    // The first two values are read before the event type is tested, so every scroll bar region
    // needs them.
    int count = bar.option.args[0], visible = bar.option.args[1], old = Get(bar.value);
    if (e.type != E::TYPE_CELL_DRAG && e.type != E::TYPE_GRID_DRAG) return;
    // A cell drag gives the first row itself, a grid drag gives the change. With 20 rows and 5
    // visible ones, the result stays between 0 and 15.
    int first = Clamp(e.type == E::TYPE_CELL_DRAG ? e.dy : old + e.dy, 0, count - visible);
    if (first == old) return;
    Set(bar.value, first, &bar);
    // The third value is optional, and -1 also means that the list has no selection to move.
    if (bar.option.args.size() < 3 || bar.option.args[2] == -1) return;
    int selection = bar.option.args[2], chosen = Get(selection);  // it moves with the list
    // The selection keeps its place on the screen. If the first row goes from 3 to 5, selection 4
    // becomes 6. With two columns a row holds two entries, so it becomes 8.
    Set(selection,
        bar.id == ID_VSCROLLBAR2 ? std::max(0, chosen + 2 * (first - old))  // two columns
                                 : Clamp(chosen + first - old, 0, count - 1),
        &bar);
}

// The strips above and below a list scroll it by one row in each update while they are touched.
void GameView::OnTouchVScrollButton(const TouchEvent& e) {
    const TouchComponent& strip = *e.component;
    const ShortList& args = strip.option.args;
    if (e.type != E::TYPE_ON || args.size() < 3 || args[2] == -1) return;
    int count = args[0], visible = args[1], selection = args[2];
    // The number of the touched strip gives the direction: 0 moves the selection up, anything else
    // moves it down.
    int chosen = Clamp(Get(selection) + (TouchNumberOf(strip.value) ? 1 : -1), 0, count - 1);
    Set(selection, chosen, &strip);
    int first = Get(strip.value);
    // The list follows the selection only as far as needed. With 5 visible rows from row 3,
    // selection 8 is just below them, so the first row becomes 4.
    if (chosen >= visible + first) first = chosen - visible + 1;
    first = std::min(first, chosen);
    // The lower limit is applied last: 3 rows in a list with room for 5 would give -2, which
    // becomes 0.
    Set(strip.value, std::max(std::min(first, count - visible), 0), &strip);
}

// While something is marked, this area covers the screen. A touch outside of the mark removes it.
void GameView::OnTouchUnMarker(const TouchEvent& e) {
    if (e.type != E::TYPE_DOWN && e.type != E::TYPE_UP && e.type != E::TYPE_DRAG) return;
    // Restarts the blinking of the mark, which DrawMarkers() reads from this counter.
    if (e.type == E::TYPE_DOWN) markComponentFrame_ = 0;
    // The mark stays if an event of the same type belongs to the marked component or, except for
    // drags, to a scroll bar.
    for (const TouchEvent& other : GetTouchEvents()) {
        if (other.type != e.type || !other.component) continue;
        int id = other.component->id;
        // This relies on the ids from ID_VSCROLLBAR2 to ID_VSCROLLBAR4 following each other
        // without others in between.
        bool scrollBar = id == ID_VSCROLLBAR || (id >= ID_VSCROLLBAR2 && id <= ID_VSCROLLBAR4);
        if ((scrollBar && e.type != E::TYPE_DRAG) || other.component->GetKey() == markComponentKey_)
            return;
    }
    markComponentKey_.reset();
}

void GameView::AddEffect(const TouchEvent& e, int texture, float speed) {
    const TouchComponent& region = *e.component;
    float x = float(region.paintX), y = float(region.paintY);
    // The middle leaves out the margins: a width of 40 with margins of 5 on both sides moves x by
    // 15.
    if (region.id == ID_PLUS2 || region.id == ID_MINUS2) {  // drawn around their middle
        const TouchOption::Sides& m = region.option.margin;
        x += float(region.width - m.left - m.right) / 2;
        y += float(region.height - m.top - m.bottom) / 2;
    }
    // Only the size is used here, because DrawImage() adds the offset of the picture itself.
    auto [dx, dy, width, height] = GetImageRect(texture);
    TouchEffectManager::GetInstance().Add(
        {.surface = this,
         .x = x,
         .y = y,
         .speedX = speed,
         .width = width,
         .height = height,
         .draw = [texture](Graphics& g, float x, float y, int) { DrawImage(g, x, y, texture); },
         .key = region.GetKey()});
}

// The option's values are the sprite of the button: set, sprite, frame, layer. The effect has the
// position and size on the screen, because buttons in the world are enlarged.
void GameView::AddButtonEffect(const TouchComponent& region) {
    const ShortList& args = region.option.args;
    if (args.size() < 4 || region.paintX == INT_MAX) return;
    ResourceManager* res = AppData::GetResourceManager(args[0]);
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends.
    if (!res || size_t(args[1]) >= res->seb.size() || !res->seb[args[1]]) return;
    // `whole` covers the complete frame and gives the scale and the origin. `part` covers only the
    // layer that is drawn and gives the size of the effect.
    Rect whole = res->seb[args[1]]->GetBoundingRect(args[2]);
    Rect part = res->seb[args[1]]->GetBRect(args[2], args[3]);
    if (whole.width <= 0 || whole.height <= 0) return;
    const TouchOption::Sides& m = region.option.margin;
    // The larger ratio wins. A region of 60 x 40 without margins and a frame of 30 x 25 give 200
    // and 160 percent, so 200 is used.
    int percent = std::max((region.width - m.left - m.right) * 100 / whole.width,
                           (region.height - m.top - m.bottom) * 100 / whole.height);
    // paintX and paintY are the corner of the frame, but a sprite is drawn from its origin. If the
    // frame starts at -10 and is shown at 200 percent, the origin lies 20 to the right of the
    // corner.
    TouchEffectManager::GetInstance().Add(
        {.surface = this,
         .x = float(region.paintX - whole.x * percent / 100),
         .y = float(region.paintY - whole.y * percent / 100),
         .width = float(part.width * percent / 100),
         .height = float(part.height * percent / 100),
         .draw =
             [set = args[0], seb = args[1],
              option = SpriteOption{.frame = args[2], .layer = args[3], .scale = percent}](
                 Graphics& g, float x, float y, int) {
                 // The function runs later, so it keeps the number of the set and looks the set up
                 // again instead of holding the pointer.
                 DrawSprite(g, Deref(AppData::GetResourceManager(set)), seb, x, y, option);
             },
         .key = region.GetKey()});
}

}  // namespace game
