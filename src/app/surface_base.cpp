/*
 * Turns the motion of fingers and mouse into events for rectangular touch areas, and converts
 * between screen and game pixels. Drawing code registers the areas in components_, and
 * OnReceiveTouchEvent collects motion in start_ and last_. An update needs DoBegin, DoEvent for
 * the areas and DoEnd, in this order: DoEvent fills tasks_, FinishMotion moves them to
 * touchEvents_, and Dispatch hands them out. Between updates lastTouchList_ holds the touched
 * areas and startTouchList_ those on which the finger was pressed. Both are matched by key,
 * because the same area can be a different object after the next drawing.
 */
#include "app/surface_base.h"

#include <algorithm>
#include <cmath>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "base/morvo_math.h"
#include "base/numbers.h"
#include "graphics/graphics.h"
#include "host/host.h"
#include "host/morvo_plugin.h"

namespace morvo {

namespace {

constexpr int CLICK_DISTANCE = 15;  // longer movements are drags
constexpr int kUnseen = -1;  // value of invalidTouchFrames_: the finger may have been released

bool IsHeld() { return !Host::Get().Touches().empty() || Host::Get().GetMouse().left; }

int Distance2(float dx, float dy) { return ToInt(dx * dx + dy * dy); }

}  // namespace

// ---- Touch areas

TouchComponent* SurfaceBase::AddTouchComponent(int id, int x, int y, int width, int height,
                                               int value, const TouchOption& option) {
    if (!registTouch_) return nullptr;
    // Reuses an area that no touch and no event refers to.
    auto free = std::ranges::find_if(
        pool_, [](const Ref<TouchComponent>& region) { return region.use_count() == 1; });
    // A use count of 1 means that just the pool holds the area. If none is free, the pool grows by
    // one.
    if (free == pool_.end()) free = pool_.insert(free, std::make_shared<TouchComponent>());
    TouchComponent& region = **free;
    // A reused area still has its old owner, which would otherwise stay when no component is
    // current.
    region = {};
    region.surface_ = this;
    region.id = id;
    region.value = value;
    region.x = x, region.y = y, region.width = width, region.height = height;
    region.option = option;
    if (UIComponent* component = UIComponent::Current())
        region.component = component->weak_from_this();
    // Must come before the rotation, after which free points to another element. region refers to
    // the object itself and stays valid.
    components_.push_back(*free);
    std::rotate(free, free + 1, pool_.end());  // the next search starts with the oldest one
    return &region;
}

TouchComponent* SurfaceBase::AddTouchComponent(const TouchComponent& region) {
    TouchComponent* added = AddTouchComponent(region.id, region.x, region.y, region.width,
                                              region.height, region.value, region.option);
    if (!added) return nullptr;
    *added = region;
    // The copy has brought along the surface of the source, which can be another one.
    added->surface_ = this;
    return added;
}

bool SurfaceBase::ExistTouchComponent(const TouchComponent& region) const {
    return GetComponent(region.id, region.value) != nullptr;
}

Ref<TouchComponent> SurfaceBase::GetComponent(int id, int value) const {
    for (const auto& region : components_)
        if (region->id == id && region->value == value) return region;
    return nullptr;
}

Ref<TouchComponent> SurfaceBase::GetComponentId(int id) const {
    for (const auto& region : components_)
        if (region->id == id) return region;
    return nullptr;
}

Ref<TouchComponent> SurfaceBase::Registered(const TouchComponent& region) const {
    return GetComponent(region.id, region.value);
}

int SurfaceBase::Find(const Points& points, int64_t key) {
    for (size_t i = 0; i < points.size(); i++)
        if (points[i].component->GetKey() == key) return int(i);
    return -1;
}

bool SurfaceBase::CheckTouch(int id, int value) const {
    return Find(lastTouchList_, TouchComponent::GetKey(id, value)) >= 0;
}

bool SurfaceBase::CheckFirstTouch(int id, int value) const {
    return Find(startTouchList_, TouchComponent::GetKey(id, value)) >= 0;
}

// Several components can use the same id. Each one only knows its own areas.
static bool IsOwn(const TouchComponent& region, int id) {
    // Outside of any component both sides are null, so areas without an owner match there.
    return region.id == id && region.component.lock().get() == UIComponent::Current();
}

bool SurfaceBase::CheckTouch(int id) const {
    return std::ranges::any_of(
        lastTouchList_, [&](const TouchPoint& point) { return IsOwn(*point.component, id); });
}

std::vector<Ref<TouchComponent>> SurfaceBase::GetTouched() const {
    std::vector<Ref<TouchComponent>> regions;
    for (const TouchPoint& point : lastTouchList_) regions.push_back(point.component);
    return regions;
}

bool SurfaceBase::CheckFirstTouch(int id) const {
    return std::ranges::any_of(
        startTouchList_, [&](const TouchPoint& point) { return IsOwn(*point.component, id); });
}

namespace {

template <class Fits>
const TouchEvent* First(const std::vector<TouchEvent>& events, int type, Fits fits) {
    for (const TouchEvent& event : events)
        if (event.component && fits(*event.component) && (type == -1 || event.type == type))
            return &event;
    return nullptr;
}
template <class Fits>
std::vector<TouchEvent> All(const std::vector<TouchEvent>& events, int type, Fits fits) {
    std::vector<TouchEvent> all;
    for (const TouchEvent& event : events)
        if (event.component && fits(*event.component) && (type == -1 || event.type == type))
            all.push_back(event);
    return all;
}
auto HasId(int id) {
    return [=](const TouchComponent& region) { return region.id == id; };
}
auto HasKey(int64_t key) {
    return [=](const TouchComponent& region) { return region.GetKey() == key; };
}
auto HasFlag(int flag) {
    return [=](const TouchComponent& region) { return region.Check(flag); };
}

}  // namespace

// The pointer leads into touchEvents_ and is valid until that list changes. In a handler the list
// holds the events still to come, without the one being handled.
const TouchEvent* SurfaceBase::GetTouchEventId(int id, int type) const {
    return First(touchEvents_, type, HasId(id));
}
const TouchEvent* SurfaceBase::GetTouchEventKey(int64_t key, int type) const {
    return First(touchEvents_, type, HasKey(key));
}
const TouchEvent* SurfaceBase::GetTouchEventFlag(int flag, int type) const {
    return First(touchEvents_, type, HasFlag(flag));
}
std::vector<TouchEvent> SurfaceBase::GetTouchEventsId(int id, int type) const {
    return All(touchEvents_, type, HasId(id));
}
std::vector<TouchEvent> SurfaceBase::GetTouchEventsKey(int64_t key, int type) const {
    return All(touchEvents_, type, HasKey(key));
}
std::vector<TouchEvent> SurfaceBase::GetTouchEventsFlag(int flag, int type) const {
    return All(touchEvents_, type, HasFlag(flag));
}

void SurfaceBase::RegistTouchEventHook(const Ref<FormBase>& form, OnTouchEventDelegate method) {
    hooks_.push_back({form, std::move(method)});
}

void SurfaceBase::UnregistTouchEventHook(const FormBase* form) {
    std::erase_if(hooks_, [&](const Hook& hook) { return hook.form.lock().get() == form; });
}

// ---- Motion

std::array<int, 2> SurfaceBase::GetLastTouch() const {
    // DoEnd empties last_ before the handlers run, so they get the position from last2_.
    const MotionEvent& touch = last_.IsEmpty() ? last2_ : last_;
    return ScreenTouchToLocal(touch.GetX(), touch.GetY());
}

void SurfaceBase::OnReceiveTouchEvent(const MotionEvent& received) {
    MotionEvent event = received;
    // If another finger is pressed or released, this counts as a movement of the first one.
    int kind = event.action & 0xFF;
    // The mask takes off the number of the finger, which Android keeps in the higher bits. When a
    // finger is lifted, the pointerCount of 1 makes TrackPinch end the pinch.
    if (event.action >= 0 &&
        (kind == MotionEvent::ACTION_POINTER_DOWN || kind == MotionEvent::ACTION_POINTER_UP)) {
        event.action = MotionEvent::ACTION_MOVE;
        if (kind == MotionEvent::ACTION_POINTER_UP) event.pointerCount = 1;
    }
    // start_ keeps the first motion since the last update and last_ the newest, so DoEvent can see
    // that a press and its release came together.
    if (start_.IsEmpty()) start_ = event;
    last_ = event;
    // Stays true after the second finger is lifted until the next press, so that the end of a
    // pinch is no click.
    pinched_ = event.pointerCount > 1 || (pinched_ && event.action != MotionEvent::ACTION_DOWN);
    TrackPinch(event);
}

void SurfaceBase::TrackPinch(const MotionEvent& event) {
    if (event.pointerCount < 2 || event.action == MotionEvent::ACTION_UP ||
        event.action == MotionEvent::ACTION_CANCEL) {
        pinching_ = pinchStart_ = false;
        pinchDistance_ = 0;
        return;
    }
    auto length = [](const TouchEvent::Points& p) {
        return MorvoMath::GetDistance(p[0][0], p[0][1], p[1][0], p[1][1]);
    };
    // Must be measured before the points are overwritten. The differences add up until AddPinch
    // reports them: from 100 to 120 and on to 125 gives 25.
    float before = length(pinchNowPoint_);
    for (size_t i = 0; i < 2; i++)
        pinchNowPoint_[i] = {ToInt(event.pointers[i].x), ToInt(event.pointers[i].y)};
    if (pinching_) {
        pinchDistance_ += length(pinchNowPoint_) - before;
        return;
    }
    pinching_ = pinchStart_ = true;
    pinchStartPoint_ = pinchNowPoint_;
    if (event.isMousePointer) pinchStartPoint_[1] = pinchStartPoint_[0];  // position of the wheel
    pinchDistance_ = 0;
}

void SurfaceBase::DoBegin() {
    touchEvents_.clear();
    tasks_.clear();
    CancelLostPoints(startTouchList_);
    CancelLostPoints(lastTouchList_);
}

// Cancels touches on areas that are no longer drawn.
void SurfaceBase::CancelLostPoints(Points& points) {
    bool anyLeft = std::ranges::any_of(
        components_, [&](const auto& region) { return Find(points, region->GetKey()) >= 0; });
    // One area that is still registered keeps the whole list.
    if (anyLeft) return;
    for (size_t i = points.size(); i-- > 0;)
        touchEvents_.push_back({.type = TouchEvent::TYPE_CANCEL, .component = points[i].component});
    points.clear();
}

void SurfaceBase::AddTask(int type, const Ref<TouchComponent>& region, int dx, int dy) {
    tasks_.push_back({.type = type, .component = region, .dx = dx, .dy = dy});
    if (type != TouchEvent::TYPE_DOWN) return;
    touchDownComponentId_ = region->id;
    delayEraseTouchDownComponentId_ = false;  // it was for the last touch
}

// Compares the motion of this update with the touch lists and adds the events that follow from it
// for one area. True means that the area keeps the motion for itself; false means that it was not
// hit, is barred by FLAG_SAME_ID or lets the motion through.
bool SurfaceBase::DoEvent(const Ref<TouchComponent>& region) {
    if (last_.IsEmpty()) return false;
    auto [u, v] = ScreenTouchToLocal(last_.GetX(), last_.GetY());
    if (!region->Contains(u, v)) return false;
    auto [su, sv] = ScreenTouchToLocal(start_.GetX(), start_.GetY());
    int64_t key = region->GetKey();
    // touched: the finger was already on the area after the last motion. startPoint: its entry if
    // the finger was pressed there, or -1. tapped: the press came since the last update.
    bool touched = Find(lastTouchList_, key) >= 0;
    int startPoint = Find(startTouchList_, key);
    bool tapped = region->Contains(su, sv) && start_.action == MotionEvent::ACTION_DOWN;
    // A finger that was pressed on an area with another id has no effect here, but a new press is
    // let through.
    if (region->Check(TouchOption::FLAG_SAME_ID) && last_.action != MotionEvent::ACTION_DOWN &&
        touchDownComponentId_ != -1 && touchDownComponentId_ != region->id)
        return false;

    size_t firstTask = tasks_.size();
    auto add = [&](std::initializer_list<int> types) {
        for (int type : types) AddTask(type, region);
    };
    auto beginHere = [&](int x, int y) {
        if (startPoint >= 0) startTouchList_.erase(startTouchList_.begin() + startPoint);
        startTouchList_.push_back({region, float(x), float(y), float(x), float(y)});
    };
    using E = TouchEvent;
    switch (last_.action) {
        case MotionEvent::ACTION_MOVE:
            if (!touched) {
                add({E::TYPE_ENTER});
                // Press and movement came in one update: the way so far is reported as a drag, and
                // later drags are measured from here.
                if (tapped) {
                    add({E::TYPE_DOWN});
                    AddTask(E::TYPE_DRAG, region, u - su, v - sv);
                    beginHere(u, v);
                }
            } else if (startPoint >= 0) {
                AddDrag(region, u, v);
            } else {
                add({E::TYPE_MOVE});
            }
            break;
        case MotionEvent::ACTION_UP:
            if (touched && startPoint >= 0) {
                const TouchPoint& p = startTouchList_[startPoint];
                // Both sides are squares: 9 and 12 pixels from the start give 225, which is a
                // drag, while 9 and 11 give 202, which is a click unless there was a pinch.
                if (Distance2(p.x - float(u), p.y - float(v)) >= CLICK_DISTANCE * CLICK_DISTANCE)
                    AddDrag(region, u, v);
                else if (!pinched_)
                    add({E::TYPE_CLICK});
                add({E::TYPE_UP});
            } else if (touched) {
                add({E::TYPE_UP});
            } else if (tapped) {  // pressed and released between two updates
                // LeaveRegions cannot add LEAVE and LOST here, as the area is not in
                // lastTouchList_.
                add({E::TYPE_DOWN, E::TYPE_CLICK, E::TYPE_UP, E::TYPE_LEAVE, E::TYPE_LOST});
            } else {
                add({E::TYPE_ENTER, E::TYPE_UP, E::TYPE_LEAVE});
            }
            break;
        case MotionEvent::ACTION_DOWN:
            if (!touched) {
                add({E::TYPE_ENTER});
                if (startPoint < 0) {
                    add({E::TYPE_DOWN});
                    beginHere(u, v);
                }
            }
            break;
        default:
            break;
    }
    AddPinch(region, firstTask);
    return !region->Check(TouchOption::FLAG_THROUGH);
}

// Needs an entry of the area in startTouchList_. Grid steps are counted from the drag base, which
// moves along, while DRAG gives the whole way from the start point.
void SurfaceBase::AddDrag(const Ref<TouchComponent>& region, int u, int v) {
    TouchPoint& p = startTouchList_[Find(startTouchList_, region->GetKey())];
    const TouchOption& o = region->option;
    // With a dragGridW of 20, a press at 100 and the finger at 145, 45 / 20 gives 2 steps. The
    // base moves to 140, so the remaining 5 pixels count towards the next step.
    int stepsX = o.dragGridW > 0 ? ToInt((float(u) - p.dragBaseX) / o.dragGridW) : 0;
    int stepsY = o.dragGridH > 0 ? ToInt((float(v) - p.dragBaseY) / o.dragGridH) : 0;
    if (stepsX || stepsY) {
        p.dragBaseX += float(stepsX) * o.dragGridW;
        p.dragBaseY += float(stepsY) * o.dragGridH;
        return AddTask(TouchEvent::TYPE_GRID_DRAG, region, stepsX, stepsY);
    }
    if (o.dragCell.empty())
        return AddTask(TouchEvent::TYPE_DRAG, region, ToInt(float(u) - p.x), ToInt(float(v) - p.y));

    // dragCell holds the left and top edge, the width and height, the numbers of columns and rows,
    // and possibly the first cell and the size of a thumb. With an edge at 100, a length of 200
    // and 10 cells, position 145 gives cell 45 / 20 = 2.
    auto cell = [&](int at, size_t axis) {
        int count = o.dragCell[4 + axis], length = o.dragCell[2 + axis];
        if (count < 2 || length < 1) return 0;
        int index = ToInt(float(at - o.dragCell[axis]) / (float(length) / float(count)));
        // For a thumb that covers several cells: the first of these cells.
        if (o.dragCell.size() >= 8) {
            // For a thumb on cells 2 to 4, a finger on cell 6 gives 6 + 1 - 3 = 4, so the thumb
            // ends under the finger. A finger on cell 3 leaves it at 2.
            int thumb = o.dragCell[6], size = o.dragCell[7];
            if (index >= thumb + size)
                index += 1 - size;
            else if (index > thumb)
                index = thumb;
        }
        return Clamp(index, 0, count - 1);
    };
    AddTask(TouchEvent::TYPE_CELL_DRAG, region, cell(u, 0), cell(v, 1));
}

void SurfaceBase::AddPinch(const Ref<TouchComponent>& region, size_t firstTask) {
    if (!pinching_ || pinchDistance_ == 0) return;
    // A button in a list leaves the wheel to the list.
    if (region->Check(TouchOption::FLAG_THROUGH) && region->option.dragGridW == 0) return;
    for (const auto& point : pinchStartPoint_) {
        auto [x, y] = ScreenTouchToLocal(point[0], point[1]);
        if (!region->Contains(x, y)) return;
    }
    // Searches the events of this area, so that the pinch comes before the first one that is not
    // positive.
    auto at = std::find_if(tasks_.begin() + std::ptrdiff_t(firstTask), tasks_.end(),
                           [](const TouchEvent& event) { return !event.IsPositive(); });
    TouchEvent event{.type = TouchEvent::TYPE_PINCH_START, .component = region};
    event.pinchPointBegin_ = pinchStartPoint_;
    event.pinchPointNow_ = pinchNowPoint_;
    if (std::exchange(pinchStart_, false)) at = tasks_.insert(at, event) + 1;
    event.type = TouchEvent::TYPE_PINCH;
    // 30 screen pixels at a scaleRatio_ of 300 are 10 game pixels. The distance is set back to 0
    // afterwards, so it is not reported again to another area.
    event.pinch = ToInt(pinchDistance_ * 100 / scaleRatio_);
    tasks_.insert(at, event);
    pinchDistance_ = 0;
}

// Ends the update: completes the events and hands them out. While invalidTouchFrames_ is above 0
// it first discards motion and events. If a touch was still going on when the count ends, kUnseen
// waits until new motion arrives or the finger is found released.
void SurfaceBase::DoEnd() {
    if (invalidTouchFrames_ > 0) {
        last_ = {};
        touchEvents_.clear();
        if (--invalidTouchFrames_ == 0 && touch_) invalidTouchFrames_ = kUnseen;
    } else if (invalidTouchFrames_ == kUnseen && (!last_.IsEmpty() || !IsHeld())) {
        invalidTouchFrames_ = 0;
        // No motion told of the release, so a made-up cancel at the last known position lets
        // FinishMotion clear the touch lists.
        if (last_.IsEmpty())
            last_ = {.action = MotionEvent::ACTION_CANCEL,
                     .pointers = {{{.x = last2_.GetX(), .y = last2_.GetY()}}},
                     .pointerCount = 1};
    }
    // The events up to here come from CancelLostPoints and stay in front.
    size_t cancelled = touchEvents_.size();
    if (!last_.IsEmpty()) FinishMotion();

    // ON is also sent in an update without motion, while the finger rests. If the area was drawn
    // again, the event refers to the new object.
    for (const TouchPoint& point : lastTouchList_) {
        auto region = Registered(*point.component);
        auto at = std::find_if(touchEvents_.begin() + std::ptrdiff_t(cancelled), touchEvents_.end(),
                               [](const TouchEvent& event) { return event.IsPositive(); });
        if (at != touchEvents_.end()) ++at;
        touchEvents_.insert(
            at, {.type = TouchEvent::TYPE_ON, .component = region ? region : point.component});
    }
    if (const MotionEvent& record = last_.IsEmpty() ? last2_ : last_; !record.IsEmpty()) {
        auto [x, y] = ScreenTouchToLocal(record.GetX(), record.GetY());
        const MotionEvent::Pointer& p = record.pointers[0];
        for (TouchEvent& event : touchEvents_) {
            if (event.type == TouchEvent::TYPE_CANCEL) continue;
            event.x = x, event.y = y;
            if (p.dt > 0) event.speedX = p.dx / p.dt, event.speedY = p.dy / p.dt;
        }
    }

    std::erase_if(hooks_, [](const Hook& hook) {
        auto form = hook.form.lock();
        return !form || form->GetProcessMode() == FormManagerBase::MODE_FINISH;
    });
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const OnTouchEventDelegate* filter = nullptr;
    // There is no break: if the top form has several hooks, the last one counts.
    for (const Hook& hook : hooks_)
        if (forms && hook.form.lock().get() == forms->GetTopForm()) filter = &hook.method;
    OnTouchEventDelegate chosen = filter ? *filter : nullptr;  // a copy: it can remove its hook

    if (!last_.IsEmpty()) last2_ = last_;
    start_ = last_ = {};
    while (!touchEvents_.empty()) {  // handlers can read the remaining events
        TouchEvent event = std::move(touchEvents_.front());
        // Taken off the list first, so that a handler that changes the list does not affect the
        // event in hand.
        touchEvents_.erase(touchEvents_.begin());
        Dispatch(event, chosen ? &chosen : nullptr);
    }

    // Kept for one more update after the finger was released.
    if (delayEraseTouchDownComponentId_) touchDownComponentId_ = -1;
    // Set in the update in which the touch ends, so that the next one erases the id, unless
    // AddTask has stored a new press by then.
    delayEraseTouchDownComponentId_ = touchDownComponentId_ != -1 && !touch_;
}

// An area with its own handler gives the event to nobody else. Otherwise the owner comes first,
// then the hook of the top form, then the surface; if the owner or the hook returns false, the
// event stops there.
void SurfaceBase::Dispatch(const TouchEvent& event, const OnTouchEventDelegate* filter) {
    if (event.component && event.component->option.onTouchEvent)
        return event.component->option.onTouchEvent(event);
    auto owner = event.component ? event.component->component.lock() : nullptr;
    if (owner && !owner->DoTouchEvent(event)) return;
    if (!filter || (*filter)(event)) OnTouchEvent(event);
}

void SurfaceBase::FinishMotion() {
    // Comes first, because it needs the areas touched before this motion. The list is then rebuilt
    // from the areas that have a positive event.
    LeaveRegions();
    auto [x, y] = ScreenTouchToLocal(last_.GetX(), last_.GetY());
    lastTouchList_.clear();
    for (const auto& region : components_) {
        bool on = std::ranges::any_of(tasks_, [&](const TouchEvent& event) {
            return event.IsPositive() && event.component->GetKey() == region->GetKey();
        });
        if (on) lastTouchList_.push_back({region, float(x), float(y), float(x), float(y)});
    }
    // Leaving an area ends its press: a finger that comes back causes ENTER and MOVE, but no drag
    // or click.
    std::erase_if(startTouchList_, [&](const TouchPoint& point) {
        return Find(lastTouchList_, point.component->GetKey()) < 0;
    });
    std::move(tasks_.begin(), tasks_.end(), std::back_inserter(touchEvents_));
    tasks_.clear();
    touch_ = last_.action == MotionEvent::ACTION_DOWN || last_.action == MotionEvent::ACTION_MOVE;
    if (!touch_) startTouchList_.clear(), lastTouchList_.clear();
}

// Adds LEAVE events for areas that are no longer touched, except during a pinch.
void SurfaceBase::LeaveRegions() {
    for (size_t i = lastTouchList_.size(); i-- > 0;) {
        int64_t key = lastTouchList_[i].component->GetKey();
        // Looks for the last event of the area in this update. If it is positive, the finger is
        // still there; otherwise LEAVE goes right behind it, or to the end if there is none.
        auto at = tasks_.end();
        for (auto task = tasks_.begin(); task != tasks_.end(); ++task)
            if (task->component->GetKey() == key && task->type != TouchEvent::TYPE_PINCH_START &&
                task->type != TouchEvent::TYPE_PINCH)
                at = task;
        if (at != tasks_.end() && at->IsPositive()) continue;
        auto region = Registered(*lastTouchList_[i].component);
        if (!region) continue;
        at = tasks_.insert(at == tasks_.end() ? at : at + 1,
                           {.type = TouchEvent::TYPE_LEAVE, .component = region});
        if (Find(startTouchList_, key) >= 0)
            tasks_.insert(at + 1, {.type = TouchEvent::TYPE_LOST, .component = region});
    }
}

// ---- Position and drawing

std::array<int, 2> SurfaceBase::ScreenTouchToLocal(float x, float y) const {
    // scaleRatio_ is a percentage: at 300 and with an x_ of 10, screen position 310 becomes 300 /
    // 3 = 100.
    float ratio = scaleRatio_ / 100;
    return {ToInt((x - float(x_)) / ratio), ToInt((y - float(y_)) / ratio)};
}

std::array<int, 2> SurfaceBase::LocalTouchToScreen(int x, int y) const {
    float ratio = scaleRatio_ / 100;
    return {ToInt(float(x) * ratio + float(x_)), ToInt(float(y) * ratio + float(y_))};
}

int SurfaceBase::GetGameWidth() const {
    // While drawing, the scale set by BeginWindow counts: a width_ of 960 is 320 game pixels at
    // 300 and 640 at 150.
    float scale = graphics_ ? graphics_->GetScale() : scaleRatio_;
    return ToInt(float(width_) * 100 / scale + 0.01f);
}

int SurfaceBase::GetGameHeight() const {
    float scale = graphics_ ? graphics_->GetScale() : scaleRatio_;
    return ToInt(float(height_) * 100 / scale + 0.01f);
}

bool SurfaceBase::IsBezelless() const {
    return MorvoPlugin::IsBezelless() && y_ + height_ >= Canvas::GetInstance().GetHeight();
}
Alignment SurfaceBase::GetSensorHousing() const {
    return IsBezelless() ? MorvoPlugin::GetSensorHousing() : Alignment::None;
}
Padding SurfaceBase::GetBezellessSafeArea() const {
    auto area = MorvoPlugin::GetSafeArea();
    if (!IsBezelless() || !area) return {};
    constexpr int kCorner = 14;  // the round corners of the picture can touch this part of the area
    // Negative sizes become 0. A size of 30 gives 30 at a scaleRatio_ of 300 and 60 at 150.
    auto gamePixels = [&](int size) { return ToInt(float(std::max(size, 0)) * 300 / scaleRatio_); };
    const Canvas& canvas = Canvas::GetInstance();
    Padding padding;
    if (GetSensorHousing() == Alignment::Right)
        padding.right = gamePixels((*area)[MorvoPlugin::SAFEAREA_RIGHT] - kCorner);
    if (GetSensorHousing() == Alignment::Left)
        padding.left = gamePixels((*area)[MorvoPlugin::SAFEAREA_LEFT] - kCorner);
    if (canvas.GetHeight() < canvas.GetWidth())
        padding.bottom = gamePixels((*area)[MorvoPlugin::SAFEAREA_BOTTOM]);
    return padding;
}

void SurfaceBase::BeginWindow(Graphics& g) {
    Size viewport = IApplication::GetCurrentApp().GetViewport();
    // Shrinks the drawing until the viewport fits: 320x480 game pixels for a viewport of 640x480
    // give 50 percent, so a scaleRatio_ of 300 leads to a scale of 150. The old scale is kept for
    // EndWindow.
    int percent = std::min(
        {100, GetGameWidth() * 100 / viewport.width, GetGameHeight() * 100 / viewport.height});
    if (percent == 100) return;
    windows_.push_back({&g, g.GetScale()});
    g.Scale(float(percent) * scaleRatio_ / 100);
}

void SurfaceBase::EndWindow() {
    if (windows_.empty()) return;
    windows_.back().g->Scale(windows_.back().scale);
    windows_.pop_back();
}

void SurfaceBase::OnDraw(Graphics& g) {
    // The destructor also runs if Draw throws. Afterwards GetGameWidth and GetGameHeight use
    // scaleRatio_ again, and no window stays open for the next drawing.
    struct Drawing {
        SurfaceBase& surface;
        ~Drawing() { surface.graphics_ = nullptr, surface.windows_.clear(); }
    } drawing{*this};
    graphics_ = &g;
    windows_.clear();
    Draw(g);
}

}  // namespace morvo
