/*
 * Lets the player pick up pieces from a list and throw them to an eater, which gains something
 * from them. Pieces go from held_ through Release and Let into flights_; when they land,
 * Eater::Digest turns them into gains_, and FlowIn passes these to Eater::Learn in portions. The
 * stock shrinks at the throw but the gain comes later, so Let leaves a call of Finish with
 * thrown_, which settles the rest at once. Update moves everything on and drops that call when
 * nothing is under way. Drawing also registers the regions that touches and keys rely on.
 */
#include "game/screens/widgets/throw_board.h"

#include <algorithm>
#include <utility>

#include "app/canvas.h"
#include "base/list_util.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/item_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/entity.h"
#include "game/program/game_save.h"
#include "game/screens/menus/open.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/assistant.h"
#include "game/view/effect_ids.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kCellW = 45, kCellH = 44, kRows = 2, kColumns = 5;
constexpr int kFlight = 10, kFlash = 20;  // updates
constexpr int kSwipe = 10;                // pixels up or down
constexpr int kPatience = 10;             // updates

// The cast of a reference throws if the thing lacks the trait. Things on the board therefore need
// IThrow and IName, and IStock unless they are items.
template <class Trait>
Trait& As(BaseData& thing) {
    return dynamic_cast<Trait&>(thing);
}
// Items are counted in the stock of the town, other things keep their own. Take has to make the
// same distinction, or it would reduce another stock than the one counted here.
int StockOf(BaseData& thing, Entity* town) {
    if (auto* item = dynamic_cast<ItemData*>(&thing)) return AppData::GetItemStock(town, *item);
    return As<IStock>(thing).stock();
}
void Take(BaseData& thing, int count, Entity* town) {
    if (auto* item = dynamic_cast<ItemData*>(&thing))
        AppData::SubItem(town, *item, count);
    else
        As<IStock>(thing).SubStock(count);
}

// A frame equal to end is still kept. With an end of 20, an entry that starts at 0 goes with the
// 21st call.
void Age(std::vector<int>& frames, int end) {
    for (int& frame : frames) frame++;
    std::erase_if(frames, [end](int frame) { return frame > end; });
}

}  // namespace

std::string ThrowBoard::Eater::Caption(const BaseData& thing, int) const {
    return Language::LT(dynamic_cast<const IName&>(thing).name);
}

// Widget is a base and thus ready before the members, so list_ can take over valueType_. Sharing
// it lets OnTouch recognize the cells as its own.
ThrowBoard::ThrowBoard(SubForm& screen, Eater& eater, const Target& target)
    : Widget(screen),
      eater_(eater),
      target_(target),
      list_({.cellW = kCellW, .cellH = kCellH, .rows = kRows, .width = kColumns * kCellW}, 0,
            valueType_),
      thrown_(screen) {}

void ThrowBoard::Show(std::vector<BaseData*> things, Entity* town) {
    // The held thing may be absent from the new list. Flights go on, since they point to things
    // and not to cells; the things must therefore outlive them.
    held_.reset();
    town_ = town;
    // Moves what can be thrown to the front and keeps the order within both groups: A, B, C, D
    // with only B and D available become B, D, A, C. CanHold reads town_, so that must be set
    // before.
    std::ranges::stable_partition(things, [&](BaseData* thing) { return CanHold(*thing); });
    things_ = std::move(things);
    list_.Show(int(things_.size()));
}

bool ThrowBoard::CanHold(BaseData& thing) const {
    return StockOf(thing, town_) > 0 && eater_.Likes(thing);
}

// A thing that is merely held does not count.
bool ThrowBoard::busy() const {
    return !flights_.empty() || !gains_.empty() || !hits_.empty() || !levelUps_.empty();
}

std::optional<int> ThrowBoard::levelFrame() const {
    // New entries are appended, so the last one is the most recent level.
    if (levelUps_.empty()) return {};
    return levelUps_.back();
}

// ---- Holding things

bool ThrowBoard::OnTouch(const TouchEvent& e) {
    const TouchComponent& region = *e.component;
    // Regions of other widgets are left to them.
    if (TouchValueTypeOf(region.value) != valueType_) return false;
    int number = TouchNumberOf(region.value);
    // One kind of button reacts to the finished click, the other as soon as it is pressed.
    if (region.id == ID_BUTTON || region.id == ID_BUTTON_PRESS) {
        if (e.type == (region.id == ID_BUTTON ? TouchEvent::TYPE_CLICK : TouchEvent::TYPE_DOWN))
            OnButton(number);
        return true;
    }
    if (region.id == ID_LIST) {
        if (e.type == TouchEvent::TYPE_DOWN && CanHold(*things_[number]))
            held_ = Held{.thing = things_[number], .from = {e.x, e.y}, .at = {e.x, e.y}};
        if (e.type == TouchEvent::TYPE_PINCH) list_.OnTouch(e);  // the mouse wheel
        return true;
    }
    // A canceled touch does not move or release the thing. Gather drops it once no region of the
    // board is touched any more.
    if (held_ && e.type != TouchEvent::TYPE_CANCEL) Follow(e);
    // A finger scrolls the list unless it holds something.
    if (!held_ || e.type != TouchEvent::TYPE_GRID_DRAG) list_.OnTouch(e);
    return true;
}

void ThrowBoard::Follow(const TouchEvent& e) {
    constexpr int kSlack = 12;
    // After the release the position is frozen until Gather evaluates it.
    if (held_->released) return;
    held_->at = {e.x, e.y};
    // y grows downwards, so up is positive for a move towards the top. Once set, lifted stays set:
    // by more than 10 pixels up or down at any time, or by more than 12 sideways after the finger
    // has rested for over 10 updates. A quick move sideways can thus still become scrolling.
    int up = held_->from.y - e.y, aside = std::abs(held_->from.x - e.x);
    // It is dragged up to somebody, or down onto the lock.
    held_->lifted =
        held_->lifted || std::abs(up) > kSwipe || (aside > kSlack && held_->updates > kPatience);
    held_->released = e.type == TouchEvent::TYPE_UP;
    // 30 pixels aside and 5 up scroll, since 30 > 12 and 30 > 10; with 20 up they do not. Dropping
    // the thing here lets OnTouch pass the drag on to the list. Up to 10 things fit without
    // scrolling.
    bool scrolls = int(things_.size()) > kRows * kColumns && aside > kSlack && aside > 2 * up;
    if (scrolls && !held_->lifted) held_.reset();
}

void ThrowBoard::OnButton(int button) {
    switch (button) {
        case PREVIOUS:
        case NEXT:
            list_.Scroll(button == NEXT ? 1 : -1);
            break;
        default:
            // The numbers from FIRST_STEP on are positions in kSteps, as DrawSteps registers them.
            step_ = button - FIRST_STEP;
    }
}

int ThrowBoard::AtMost(BaseData& thing, int count) const {
    // An eater that needs nothing still gets one piece. A count of 10 with a stock of 7 and a need
    // of 3 gives 3; with a need of 0 it gives 1. The comparison runs in 64 bits, and the result
    // fits an int because it cannot exceed count.
    int64_t useful = std::max<int64_t>(eater_.Needs(thing), 1);
    return int(std::min<int64_t>({count, StockOf(thing, town_), useful}));
}

// The first piece comes at once, and then more and more while the finger rests.
void ThrowBoard::Gather() {
    if (!held_) return;
    // The chosen step is added in the first update, not in the next nine, and again in each update
    // from the eleventh on. Lifting the thing stops the growth, so the amount stays fixed while
    // aiming.
    if (held_->updates++ == 0 || (held_->updates > kPatience && !held_->lifted))
        held_->count = AtMost(*held_->thing, held_->count + kSteps[step_]);
    bool touched = GameView::GetInstance().CheckTouch([this](const TouchComponent& region) {
        return TouchValueTypeOf(region.value) == valueType_;
    });
    // The release is handled here and not in the touch event, so a quick swipe between two updates
    // has got its first portion above. It is tested before touched, because a raised finger no
    // longer touches anything. The exchange empties held_ before the throw starts.
    if (held_->released)
        Release(*std::exchange(held_, {}));
    else if (!touched)
        held_.reset();
}

void ThrowBoard::ThrowByKey() {
    Canvas& canvas = Canvas::GetInstance();
    int count = int(things_.size());
    int step = int(canvas.CheckKeyRepeat(KEY_DOWN)) - int(canvas.CheckKeyRepeat(KEY_UP));
    // The first key press marks element 0, later ones move and wrap around: with 6 things, up from
    // 0 gives (0 − 1 + 6) % 6 = 5. Both keys together cancel out.
    if (step != 0 && count > 0)
        list_.Choose(list_.chosen() ? (*list_.chosen() + step + count) % count : 0);
    auto marked = list_.chosen();
    if (!marked) return;
    // The throw starts at the region of the marked cell, so without such a region the select key
    // does nothing.
    auto cell = GameView::GetInstance().GetComponent(ID_LIST, valueType_ | *marked);
    if (!cell || !canvas.CheckKeyPulse(KEY_SELECT)) return;
    BaseData& thing = *things_[*marked];
    if (!CanHold(thing)) return;
    // Imitates a swipe of 20 pixels, twice what Release asks for, so that keys and fingers share
    // the same path from there on.
    Point from{cell->x + cell->width / 2, cell->y + cell->height}, to{from.x, from.y - 2 * kSwipe};
    Release({.thing = &thing, .from = from, .at = to, .count = AtMost(thing, kSteps[step_])});
}

void ThrowBoard::Release(const Held& held) {
    // The lock is tested first, because a drop on it needs no upward move and must not become a
    // throw.
    auto lock = GameView::GetInstance().GetComponent(ID_BUTTON, VALUE_BUTTON | kLock);
    if (lock && lock->Contains(held.at.x, held.at.y)) return ToggleLock(*held.thing, *lock);
    // A move of 10 pixels or less throws nothing. Nothing has to be given back either, as the
    // stock is reduced only in Let.
    if (held.from.y - held.at.y <= kSwipe) return;
    if (As<IThrow>(*held.thing).isThrowingLocked)
        return Toast::Add(Language::LT("ロックしました"), Toast::COLOR_AQUA);
    Throw thrown{.thing = held.thing, .count = held.count, .from = held.at};
    if (eater_.Takes(thrown)) Let(thrown);
}

void ThrowBoard::ToggleLock(BaseData& thing, const TouchComponent& lock) {
    // A reference, so the flag of the thing itself changes.
    bool& locked = As<IThrow>(thing).isThrowingLocked;
    locked = !locked;
    Toast::Add(Language::LT(locked ? "ロックしました" : "ロック解除しました"), Toast::COLOR_AQUA,
               lock.x + lock.width / 2, lock.y + lock.height / 2);
}

// ---- Throwing

void ThrowBoard::Let(const Throw& thrown) {
    constexpr int kRise = 60;  // above the finger
    // Taken at once and not on landing, so that the next grab cannot count pieces that are already
    // in the air.
    Take(*thrown.thing, thrown.count, town_);
    flights_.push_back({thrown});
    // DrawHeld shows the heap 50 pixels above the finger, so the flight has to start near there
    // and not at the finger.
    flights_.back().thrown.from.y -= kRise;
    thrown_.Owe([this] { Finish(); });
    AppData::ReserveAutoSave();
    AppData::PlaySe(AppData::RESSOUND_SND_SE_MISS);
}

void ThrowBoard::Update() {
    frame_++;
    list_.Update(false);
    Gather();
    ThrowByKey();
    // A flight lands when its frame reaches 11. The same condition then removes it, so that it is
    // digested once. Landing comes before FlowIn, so a new gain can start in the same update.
    for (Flight& flight : flights_)
        if (++flight.frame > kFlight) Land(flight.thrown);
    std::erase_if(flights_, [](const Flight& flight) { return flight.frame > kFlight; });
    Age(hits_, kFlash);
    FlowIn();
    Age(levelUps_, 2 * target_.flow);
    // Everything has been learned by now, so Finish has nothing left to settle.
    if (flights_.empty() && gains_.empty()) thrown_.Drop();
}

void ThrowBoard::Land(const Throw& thrown) {
    for (const Gain& gain : eater_.Digest(*thrown.thing, thrown.count)) Await(gain);
    hits_.push_back(0);
    AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
}

// Gains of the same kind that have not started yet are added up, so that the player does not wait
// long.
void ThrowBoard::Await(const Gain& gain) {
    // A gain that already flows is left alone, because its portions are computed from its amount.
    // For a waiting one amount and rest must grow together: 5 and 3 more make both 8.
    Inflow* same = Search(gains_, [&](const Inflow& flow) {
        return flow.frame == 0 && flow.gain.paramId == gain.paramId;
    });
    if (!same) return gains_.push_back({gain});
    same->gain.amount += gain.amount;
    same->rest += gain.amount;
}

void ThrowBoard::FlowIn() {
    if (gains_.empty()) return;
    Inflow& flow = gains_.front();
    // The rest falls from the full amount to 0 during target_.flow, and Learn gets what it lost
    // since the last update: from 10 to 7 it gets 3. Taking differences of whole numbers loses
    // nothing to rounding.
    int rest = Graph::Easing(flow.gain.amount, 0, target_.flow, flow.frame, 80);
    // A copy, since pop_front below destroys the entry while Celebrate still needs the gain.
    Gain gain = flow.gain;
    bool rises = eater_.Learn(gain, std::exchange(flow.rest, rest) - rest);
    // With lingers, the last gain in the queue stays for twice the time, and busy() remains true
    // as long. A flow of 20 then ends after frame 40.
    int last = target_.lingers && gains_.size() == 1 ? 2 * target_.flow : target_.flow;
    if (++flow.frame > last) gains_.pop_front();
    if (!rises) return;
    levelUps_.push_back(0);
    AppData::PlaySe(AppData::RESSOUND_SND_SE_LVUP);
    eater_.Celebrate(gain);
}

void ThrowBoard::Finish() {
    // Flights come first, because their gains are added to gains_, which the next loop empties.
    // Both lists are exchanged for empty ones before use, so that nothing can be settled twice.
    for (const Flight& flight : std::exchange(flights_, {}))
        for (const Gain& gain : eater_.Digest(*flight.thrown.thing, flight.thrown.count))
            Await(gain);
    // Only the rest is learned, as earlier portions have already been passed on. Level ups are not
    // celebrated here.
    for (const Inflow& flow : std::exchange(gains_, {})) eater_.Learn(flow.gain, flow.rest);
    held_.reset();
    hits_.clear();
    levelUps_.clear();
}

// ---- Drawing

void ThrowBoard::DrawSteps(Graphics& g, int x, int y) {
    constexpr int w = 48, h = 16;
    g.PushFont(10);
    for (int i = 0; i < int(std::size(kSteps)); i++, y += h) {
        bool chosen = i == step_;
        DrawBox(g, x, y, w, h,
                {chosen ? Rgb(255, 203, 5) : Rgb(123, 141, 24),
                 chosen ? Rgb(233, 193, 138) : Rgb(147, 207, 105)});
        g.DrawString(Language::LT("<0>個ずつ", kSteps[i]), x + w - 3, y + h / 2,
                     Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE,
                     chosen ? Rgb(206, 103, 27) : AppData::ColorBlack);
        // OnButton subtracts FIRST_STEP again to get the position in kSteps.
        GameView::AddTouch(g, ID_BUTTON, x, y, w, h, valueType_ | (FIRST_STEP + i),
                           TouchOption::Create().Margin(120, 4, 0, 0));
    }
    g.PopFont();
}

void ThrowBoard::DrawLock(Graphics& g) {
    constexpr int x = 11;
    // Release finds this button by kLock to notice a drop on it, so both places must use the same
    // number.
    DrawButton(g, "ロック", x, kButtonsY, kLock,
               {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});
    DrawSprite(g, Sprites(), RESCOM_SEB_LOCK_MINI, x + 5, kButtonsY + 5);
}

void ThrowBoard::DrawSparks(Graphics& g) const {
    constexpr int kBanner = 182, kPause = 9;
    int x = target_.at.x, y = target_.at.y;
    for (int frame : hits_) DrawSprite(g, Sprites(), RESCOM_SEB_EFFECT_00, x, y, {.frame = frame});
    // The rays of several levels at the same time would hide the figure.
    if (auto frame = levelFrame())
        DrawEffectSeb(g, *frame, x, y + 10, EffectIds::SebId(EffectIds::LEVEL_UP_LARGE),
                      EffectIds::LEVEL_UP_LARGE);
    for (int frame : levelUps_) {
        if (frame <= kPause) continue;
        // The banner waits for 9 frames. At frame 10 it starts with an alpha of 255 at y = 39, and
        // it fades to 0 at y = 15 over the next 30.
        int alpha = Graph::Easing(255, 0, 30, frame - kPause - 1, -100);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        g.DrawImage(Sprites().GetImage(kBanner), x - 32,
                    Graph::Easing(39, 15, 30, frame - kPause - 1, 0));
        g.PopRenderMode();
    }
}

void ThrowBoard::Draw(Graphics& g, std::string_view hint) {
    constexpr int x = 6, y = 98, w = kColumns * kCellW, h = kRows * kCellH;
    DrawBox(g, 5, y - 2, 226, h + 14, {Rgb(0xD5, 0x97, 0x56), Rgb(0xFC, 0xF4, 0xC8)});
    if (things_.empty())
        DrawAssistFukidashi(g, "まだ発見されていません…", 36, 130, 164, 24, frame_);
    list_.Draw(g, x, y,
               [&](int i, int cellX, int cellY) { DrawElement(g, *things_[i], cellX, cellY); });
    // Ten things fill the two rows; arrows appear from the eleventh on.
    if (int(things_.size()) > kRows * kColumns) {
        DrawArrow(g, x + 12, y + h + 18, false, PREVIOUS, frame_, valueType_);
        DrawArrow(g, x + w - 12, y + h + 18, true, NEXT, frame_, valueType_);
    }
    g.DrawString(hint, 118, 200, Graphics::ANCHOR_CENTER, AppData::ColorBlack);
    if (held_ || !flights_.empty()) g.FlushGLRender(false);  // they cover texts, too
    // Drawn after the list and the hint, and the held heap last of all, so that it lies on top.
    for (const Flight& flight : flights_) DrawFlight(g, flight);
    if (held_) DrawHeld(g);
}

void ThrowBoard::DrawElement(Graphics& g, BaseData& thing, int x, int y) {
    constexpr int kLine = 10;  // height of a small kanji
    DrawBox(g, x, y, kCellW, kCellH, {Rgb(203, 203, 154), Rgb(238, 238, 218)});
    // From here on, coordinates count from the corner of the cell, also for the eater's own
    // drawing.
    g.PushOrigin(x, y, true);
    g.PushFont(8);
    // A long name needs two lines, so the picture above it moves up.
    std::string name = Language::LT(dynamic_cast<const IName&>(thing).name);
    // The width must be measured in the small font pushed above. The eater can refuse the second
    // line.
    bool isLong = eater_.MayMoveUp(thing) && g.StringWidth(name) > kCellW;
    // The dark band for the name starts at 44 − 1 − 10 = 33 for one line and at 23 for two.
    int band = kCellH - 1 - (isLong ? 2 * kLine : kLine);
    eater_.DrawThing(g, thing, kCellW / 2, isLong ? 14 : 23);
    eater_.DrawMarks(g, thing, band);
    g.FillRect(1, band, kCellW - 1, kCellH - band, Rgb(63, 63, 50));
    DrawWalkingText(g, eater_.Caption(thing, frame_),
                    {.x = 1,
                     .y = band + (isLong ? kLine : 5),
                     .width = kCellW - 1,
                     .frame = frame_,
                     .lineStep = isLong ? kLine : 0});
    g.PopFont();
    DrawNumImage(g, fmt::format("x{}", StockOf(thing, town_)), RESCOM_SEB_NUM_S_01, kCellW - 2, 2,
                 {.anchor = Graphics::ANCHOR_RIGHT});
    // The veil comes before the lock, so that the lock stays bright on a thing that cannot be
    // held.
    if (!CanHold(thing)) Lib::FillAlpha(g, Graphics::BLACK, 0, 0, kCellW, kCellH);
    if (As<IThrow>(thing).isThrowingLocked)
        DrawSprite(g, Sprites(), RESCOM_SEB_LOCK_MINI, 28, band - 12 + frame_ / 10 % 2);
    g.PopOrigin();
}

// Draws at most five pieces on top of each other. The number shows how many there are.
void ThrowBoard::DrawHeap(Graphics& g, const BaseData& thing, int count, Point at) {
    constexpr Point kPlaces[] = {{0, 0}, {-7, 3}, {7, 3}, {-4, -6}, {5, -6}};
    // Counts down, so that the piece in the middle is drawn last and lies on top. A count of 12
    // draws five pieces, and 0 still draws one.
    for (int i = std::clamp(count, 1, int(std::size(kPlaces))); i-- > 0;)
        eater_.DrawThing(g, thing, at.x + kPlaces[i].x, at.y + kPlaces[i].y);
}

void ThrowBoard::DrawFlight(Graphics& g, const Flight& flight) {
    // The start is a touch position in the view, while the target counts from the current origin.
    // With an origin of 30, a finger at 200 becomes 170.
    Point from{flight.thrown.from.x - g.GetOriginX(), flight.thrown.from.y - g.GetOriginY()};
    // The opposite easing of x and y bends the path into an arc.
    DrawHeap(g, *flight.thrown.thing, flight.thrown.count,
             {Graph::Easing(from.x, target_.at.x, kFlight, flight.frame, -100),
              Graph::Easing(from.y, target_.at.y, kFlight, flight.frame, 100)});
}

void ThrowBoard::DrawHeld(Graphics& g) {
    // The position of the finger belongs to the view, so the origin of the window is set aside
    // while drawing.
    g.PushOrigin(0, 0, false);
    int x = held_->at.x, y = held_->at.y;
    DrawHeap(g, *held_->thing, held_->count, {x, y - 50});
    DrawSprite(g, Sprites(), RESCOM_SEB_BUTTON_01, x - 12, y - 37);
    DrawNumImage(g, held_->count, RESCOM_SEB_NUM_BLUE, x, y - 30, {.anchor = kMiddle});
    g.PushFont(8);
    g.SetColor(AppData::ColorYellow);
    g.DrawStringBold(eater_.Praise(*held_->thing), x, y - 18, Graphics::BLACK, kMiddle);
    g.PopFont();
    // This region reaches far beyond the view and has priority, so the board keeps getting the
    // moves of the finger wherever it goes. It carries valueType_, which Gather looks for; without
    // it the thing would be dropped as no longer touched.
    if (held_->lifted)  // the finger has left the cell
        GameView::AddTouch(g, ID_CARD, -1000, -1000, 4000, 4000, valueType_,
                           TouchOption::Create(TouchOption::FLAG_TOP_PRIORITY |
                                               TouchOption::FLAG_CANCEL_SCREEN_LIMIT));
    g.PopOrigin();
}

}  // namespace game
