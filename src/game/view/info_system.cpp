/*
 * Manages the bars over the town view and turns taps on the land into bars, toasts or other
 * screens. popupBars_ is a stack sorted by priority whose first entry stands lowest; slideBars_
 * holds the alarms, listed downwards from the top. Event handlers and other systems add bars,
 * Update gives them their places and erases finished ones, and Draw shows those that have been
 * updated at least once. Both rest while the game form is not in its main state. A bounce draws
 * attention to a bar when an equal message is added again.
 */
#include "game/view/info_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/clock.h"
#include "base/list_util.h"
#include "base/numbers.h"
#include "game/ai/choices.h"
#include "game/ai/duties.h"
#include "game/ai/ranch.h"
#include "game/ai/shop.h"
#include "game/ai/treasure.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/mission_data.h"
#include "game/data/param.h"
#include "game/data/tutorial_data.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/construction_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/screens/menus/open.h"
#include "game/screens/monsters/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/land_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/button_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/entity_bars.h"
#include "game/view/game_view.h"
#include "game/view/projection.h"
#include "game/view/slide_bar.h"
#include "game/view/toast.h"
#include "game/view/touched_building.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using popupBar::FacilityInfoBar;
using popupBar::MonsterInfoBar;
using popupBar::ResidentInfoBar;

// Ids are unique only within one list. A popup and an alarm can share a number, so the kind of
// button must tell which list is meant.
int NextId(const auto& bars) {
    return SearchUnusedId(bars, [](const auto& bar) { return bar->id; });
}

// Gives a plain pointer that the list still owns, or null. Do not keep it beyond the next update,
// which may erase the bar.
template <class Bars, class Test>
auto Find(const Bars& bars, Test test) -> decltype(bars.begin()->get()) {
    return Search(bars, [&](const auto& bar) { return test(*bar); }).get();
}

// Gives the first obstacle found in the making of goods. An empty text means that none was found,
// or that the house makes nothing or has no living owner.
std::string WhyNothingIsMade(const Entity& shop) {
    if (!shop.land().houseData().Check(HouseData::FLAG_CRAFTABLE)) return "";
    if (!LandSystem::GetMaterialPlace(&shop)) return Language::LT("材料を置く場所がありません");
    const Entity* owner = shop.land().owner();
    if (!IsAlive(owner)) return "";
    if (owner->human().Check(HumanComponent::FLAG_DISPATCH))
        return Language::LT("持ち主は探検に出ています");
    // The posts are tried in this order and the first hit is named: an owner with both a tower and
    // a mine is reported for the tower.
    for (int post :
         {MapChipData::CATEGORY_TOWER, MapChipData::CATEGORY_CART_PARK, MapChipData::CATEGORY_MINE})
        if (const Entity* other = Ai::PostIn(*owner, post))
            return Language::LT("持ち主は<0>の担当です",
                                Language::LT(other->mapChip().GetData().name));
    return "";
}

// Only people of one trade open chests and bring animals, and guests follow signposts. Empty: the
// building is in use, or needs nobody.
std::string WhyNobodyUses(const Entity& building) {
    const FacilityComponent* facility = building.findFacility();
    // Comes before the test of the town, so a missing gate is reported even for a building without
    // a living town.
    if (facility && Ai::WaitsForGate(building)) return Language::LT("近くに防壁玄関がありません");
    const Entity* town = facility ? facility->belongTown : nullptr;
    // From here on facility is not null, since the town came from it. The code for chests below
    // relies on that.
    if (!IsAlive(town)) return "";
    const std::string& townName = town->town().name;
    const MapChipData& data = building.mapChip().GetData();
    // Shelves and counters share one chain of conditions, from the goods to the payment: goods are
    // made, the port is explored, signposts lead here, there is a counter. Only the first broken
    // link is told, so the player can mend them one by one.
    if (data.category == MapChipData::CATEGORY_REGISTER ||
        MapChipData::IsShelfForStore(data.category)) {
        const Entity* shop = LandSystem::GetLandHits(building.world(), building.cell());
        if (!shop || shop->land().houseData().regiId == -1) return "";  // somebody's home
        if (std::string why = WhyNothingIsMade(*shop); !why.empty())
            return why;  // else there is nothing to buy
        if (!building.world().system<VisitorSystem>().HasExploredPort())
            return Language::LT("港の門は、まだもやの中です");
        if (!Ai::CanGuestsFind(*shop))
            return Language::LT("港の門からここまで続く看板がありません");
        return Ai::RegisterIn(shop) ? "" : Language::LT("お金を払うカウンターがありません");
    }
    if (data.category == MapChipData::CATEGORY_PASTURE) {
        // Animals are already here, so the pasture is in use.
        if (Param::GetValue(&building, Param::Animal) > 0) return "";
        const MapChipData* feed = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_FEED);
        // If the data knows no feed at all, this step is skipped and only the shepherd matters.
        if (feed && OstrelSystem::CountBuiltMapChip(building.world(), feed->id) == 0)
            return Language::LT("<0> 動物を呼ぶエサがありません", townName);
        return Ai::HasFreeShepherd(*town)
                   ? ""
                   : Language::LT("<0> 動物を連れてくる羊飼いがいません", townName);
    }
    if (data.type == MapChipData::TYPE_FURNITURE) return "";  // most benches are not for chests
    // A building that holds treasure counts even if its data lacks the flag.
    bool forChests = facility->GetData().Check(FacilityData::FLAG_TREASURE_ANALYZABLE) ||
                     Param::GetValue(&building, Param::Treasure) > 0;
    const char* why = forChests ? WhyChestsWait(*town) : nullptr;
    return why ? Language::LT(why, townName) : "";
}

int GameHeight() { return GameView::GetInstance().GetGameHeight(); }

void Visit(World& world, Location place) {
    auto& towns = world.system<TownSystem>();
    Entity* town = towns.SearchTown(place.x, place.y);
    // The town may be null if the place belongs to none. It is set before the camera starts to
    // move.
    towns.SetCurrentTown(town);  // its materials are shown
    // The callback only asks whether there was a town and never follows the pointer, so it does no
    // harm if the town has gone by then.
    AppData::Push(CreateCameraMoveToBuilding(place.x, place.y, [town] {
        if (town) AppData::Get().frmGame_->KeepTown();
    }));
}

// Update, Draw and GetTopY all ask this, so bars neither move nor show while the game form is in
// another state.
bool IsTownAtRest() {
    const auto& town = AppData::Get().frmGame_;
    return town && town->GetState() == GameForm::STATE_MAIN;
}

}  // namespace

void InfoSystem::Init(World& world) {
    // Bars can refer to entities, so none may remain from an earlier world.
    popupBars_.clear();
    slideBars_.clear();
    emphasizeFrame_ = -1;
    emphasizePopupBar_ = nullptr;
    offsetBottom_ = 0;
    world.AddEventHandler<&InfoSystem::OnCameraTouchClick>(EventType::CameraTouchClick, this);
    world.AddEventHandler<&InfoSystem::OnTouch>(EventType::TouchEvent, this);
    world.AddEventHandler<&InfoSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&InfoSystem::OnTownAttack>(EventType::TownAttack, this);
}

// ---- The stack of bars

void InfoSystem::AddPopup(World& world, std::string_view text, std::optional<Header> header) {
    // Without an InfoSystem or a game form the message is silently lost; callers need not check.
    if (auto* info = world.findSystem<InfoSystem>(); info && AppData::Get().frmGame_)
        info->AddPopupBar(info->CreatePopup(text, header));
}

void InfoSystem::AddPopupAt(World& world, std::string_view text, Location at) {
    auto* info = world.findSystem<InfoSystem>();
    if (!info || !AppData::Get().frmGame_) return;
    // The bar is built before the search because Equals compares whole bars. If an equal message
    // stands at 5, 5, a new one at 6, 5 is thrown away, while one at 8, 5 goes on to AddPopupBar.
    auto bar = std::make_shared<popupBar::Popup>(NextId(info->popupBars_), text);
    bar->place = at;
    constexpr int kOneThing = 1;  // for instance the two halves of a gate
    for (const Ref<PopupBar>& shown : info->popupBars_)
        if (auto* other = dynamic_cast<popupBar::Popup*>(shown.get());
            other && other->Equals(*bar) && other->place &&
            Distance(*other->place, at) <= kOneThing)
            return;
    info->AddPopupBar(bar);
}

void InfoSystem::DropPopupsAt(World& world, Location at) {
    // Only messages at exactly this place go, not those of neighbours. A message without a place
    // never matches, because an empty optional is unequal to any value.
    if (auto* info = world.findSystem<InfoSystem>())
        for (const Ref<PopupBar>& shown : info->popupBars_)
            if (auto* message = dynamic_cast<popupBar::Popup*>(shown.get());
                message && message->place == at)
                message->Drop();
}

void InfoSystem::DropPopup(World& world, std::string_view text) {
    auto* info = world.findSystem<InfoSystem>();
    if (!info || info->popupBars_.empty()) return;
    // This bar is only a pattern for Equals and never enters the stack.
    popupBar::Popup gone(0, text);
    for (const Ref<PopupBar>& shown : info->popupBars_)
        if (gone.Equals(*shown)) shown->Drop();
}

// Adds a bar in three steps: an equal emphatic bar bounces instead, bars of the same category make
// room for a single one, and then the new bar is put in by priority. With force the first step is
// skipped and the bar is added even if an equal one stands.
void InfoSystem::AddPopupBar(Ref<PopupBar> bar, bool force) {
    // A bar that is already going down does not count, or the message would vanish with it.
    if (!force && bar->kind.emphatic)
        for (const Ref<PopupBar>& shown : popupBars_)
            if (shown->state != PopupBar::STATE_POPDOWN && shown->Equals(*bar)) {
                emphasizeFrame_ = 0;
                // This is a shared reference, so the bar stays valid during the bounce even if it
                // leaves the stack.
                emphasizePopupBar_ = shown;
                return;
            }
    // Must run before the insertion, or the new bar would drop itself. Drop must not erase from
    // the stack, since it is called while looping over it.
    if (bar->kind.single)
        for (const Ref<PopupBar>& shown : popupBars_)
            if (shown->kind.category == bar->kind.category) shown->Drop();
    // Finds the first bar with a lower priority, so a bar of equal priority goes above the older
    // ones: 3 added to 5, 3, 1 gives 5, 3, 3, 1 with the new bar third.
    auto above = std::ranges::find_if(popupBars_, [&](const Ref<PopupBar>& shown) {
        return shown->kind.priority < bar->kind.priority;
    });
    popupBars_.insert(above, std::move(bar));
}

void InfoSystem::AddSlideBar(Ref<SlideBar> bar) { slideBars_.push_back(std::move(bar)); }

// Erases the bar at once, without letting it go down first. The pointer may be invalid afterwards.
void InfoSystem::RemovePopupBar(const PopupBar* bar) {
    std::erase_if(popupBars_, [&](const Ref<PopupBar>& shown) { return shown.get() == bar; });
}

// Accepts null, so the result of a search can be passed on directly.
void InfoSystem::DropPopupBar(PopupBar* bar) {
    if (bar) bar->Drop();
}

void InfoSystem::OnPause() { CloseInfoBar(); }

// Tells whether this call closed anything. Bars already going down are passed over, so a second
// call right after the first gives false.
bool InfoSystem::CloseInfoBar() {
    bool closes = false;
    for (const Ref<PopupBar>& bar : popupBars_) {
        if (bar->kind.category != PopupBarIds::CategoryBottomInfoBar ||
            bar->state == PopupBar::STATE_POPDOWN)
            continue;
        bar->Drop();
        closes = true;
    }
    return closes;
}

PopupBar* InfoSystem::SearchPopupBar(int id) const {
    return Find(popupBars_, [&](const PopupBar& bar) { return bar.id == id; });
}
PopupBar* InfoSystem::SearchPopupBarTypeOf(int type) const {
    return Find(popupBars_, [&](const PopupBar& bar) { return bar.kind.type == type; });
}
PopupBar* InfoSystem::SearchSamePopupBar(const PopupBar& bar) const {
    return Find(popupBars_, [&](const PopupBar& shown) { return shown.Equals(bar); });
}
popupBar::TutorialBar* InfoSystem::SearchTutorialBar(const TutorialData& tutorial) const {
    // The static_cast is valid because the test lets only tutorial bars through; null stays null.
    return static_cast<popupBar::TutorialBar*>(Find(popupBars_, [&](PopupBar& bar) {
        auto* shown = dynamic_cast<popupBar::TutorialBar*>(&bar);
        return shown && shown->Tutorial().id == tutorial.id;
    }));
}
popupBar::MissionBar* InfoSystem::SearchMissionBar(const MissionData* mission) const {
    // The bar shows the current mission, so asking for another mission gives null even while a
    // mission bar stands.
    if (!mission || popupBar::MissionBar::Mission() != mission) return nullptr;
    return static_cast<popupBar::MissionBar*>(SearchPopupBarTypeOf(PopupBarIds::TypeMission));
}
SlideBar* InfoSystem::SearchSlideBar(int id) const {
    return Find(slideBars_, [&](const SlideBar& bar) { return bar.id == id; });
}
int InfoSystem::GetPopupBarIndex(const PopupBar* bar) const {
    return IndexOf(popupBars_, bar, &Ref<PopupBar>::get);
}

PopupBar* InfoSystem::GetPopupBar(int index) const {
    // The cast turns a negative index into a huge one, so a single comparison rejects both ends.
    return size_t(index) < popupBars_.size() ? popupBars_[index].get() : nullptr;
}

// The Create functions only build a bar; AddPopupBar shows it. The id is chosen from the bars in
// the stack at that moment, so add each bar before creating the next, or both can get the same id.
Ref<PopupBar> InfoSystem::CreateResidentInfo(Entity* resident) const {
    return std::make_shared<ResidentInfoBar>(NextId(popupBars_), resident);
}
Ref<PopupBar> InfoSystem::CreateFacilityInfo(Entity* facility) const {
    return std::make_shared<FacilityInfoBar>(NextId(popupBars_), facility);
}
Ref<PopupBar> InfoSystem::CreateMonsterInfo(Entity* monster) const {
    return std::make_shared<MonsterInfoBar>(NextId(popupBars_), monster);
}
Ref<PopupBar> InfoSystem::CreatePopup(std::string_view text, std::optional<Header> header) const {
    return std::make_shared<popupBar::Popup>(NextId(popupBars_), text, header);
}
Ref<PopupBar> InfoSystem::CreateTutorialBar(TutorialData& tutorial) const {
    return std::make_shared<popupBar::TutorialBar>(NextId(popupBars_), tutorial);
}
Ref<PopupBar> InfoSystem::CreateMissionBar(std::string_view text) const {
    return std::make_shared<popupBar::MissionBar>(NextId(popupBars_), text);
}
Ref<PopupBar> InfoSystem::CreateAssistCommentBar(std::string_view comment) const {
    return std::make_shared<popupBar::AssistCommentBar>(NextId(popupBars_), comment);
}
// Takes its id from the alarms, not from the popups.
Ref<SlideBar> InfoSystem::CreateAttackNoticeBar(Entity& town) const {
    return std::make_shared<AttackNoticeBar>(NextId(slideBars_), town);
}

// ---- The places of the bars

void InfoSystem::Update(int) {
    if (!IsTownAtRest()) return;
    UpdatePopupBars();
    UpdateSlideBars();
}

void InfoSystem::UpdatePopupBars() {
    // Runs before the places are set, so a bounce that ends in this update no longer shifts any
    // bar.
    if (emphasizeFrame_ >= 0 && ++emphasizeFrame_ >= EMPHASIZE_LENGTH) {
        emphasizeFrame_ = -1;
        emphasizePopupBar_ = nullptr;
    }
    int emphasized = GetPopupBarIndex(emphasizePopupBar_.get());
    // The index grows only if the bar stays. After an erase the next bar has moved to the same
    // index.
    for (size_t i = 0; i < popupBars_.size();) {
        PopupBar& bar = *popupBars_[i];
        // A waiting message gets no Update. It is restarted each time, so its showing begins only
        // when there is room.
        if (Waits(bar)) {
            bar.Restart();
            i++;
            continue;
        }
        // The place is worked out anew in each update: the lower edge of the view, the shift of a
        // bounce, then the offsets of the bars below. With a height of 320, offsetBottom_ 20 and a
        // lower bar whose offsetY is −24, bottom becomes 276.
        bar.bottom = GameHeight() - offsetBottom_;
        // Only bars above the bouncing one make way for it. Without a bounce the offset is 0, so
        // the index has no effect then.
        if (int(i) > emphasized) bar.bottom += int(EmphasisOffset());
        // A bar that replaces another one rises from the place of the old one.
        for (size_t j = 0; j < i; j++)
            if (!bar.kind.single || popupBars_[j]->kind.category != bar.kind.category)
                bar.bottom += popupBars_[j]->offsetY();
        // The bars below were updated earlier in this loop, so their offsets are already those of
        // this update. True means that the bar is finished.
        if (bar.Update())
            popupBars_.erase(popupBars_.begin() + ptrdiff_t(i));
        else
            i++;
    }
}

// Several messages must not cover the buttons at the right edge. So the upper ones wait until there
// is room, but one can always stand.
bool InfoSystem::Waits(const PopupBar& message) const {
    // With messages 30 high, the second needs 60 and may stand, while the third would need 90 and
    // waits.
    constexpr int kHighest = 86;
    if (message.kind.category != PopupBarIds::CategoryPopup ||
        message.state == PopupBar::STATE_POPDOWN)
        return false;
    int height = message.kind.height;
    bool isFirst = true;
    for (const Ref<PopupBar>& below : popupBars_) {
        // Only bars below this one take away room; the stack is ordered from the bottom up.
        if (below.get() == &message) break;
        // Bars that have not appeared yet or are going down leave their room free.
        if (below->frame == 0 || below->state == PopupBar::STATE_POPDOWN) continue;
        height += below->kind.height;
        // Other kinds of bars add to the height, but only another message ends the right to stand
        // regardless of it.
        isFirst &= below->kind.category != PopupBarIds::CategoryPopup;
    }
    return !isFirst && height > kHighest;
}

void InfoSystem::UpdateSlideBars() {
    constexpr int kTop = 65;
    for (size_t i = 0; i < slideBars_.size();) {
        // Alarms are listed downwards without gaps, which relies on equal heights: with 20 each
        // they stand at 65, 85 and 105. When one is erased, the next moves up in the same update.
        slideBars_[i]->y = int(i) * slideBars_[i]->Height() + kTop;
        if (slideBars_[i]->Update())
            slideBars_.erase(slideBars_.begin() + ptrdiff_t(i));
        else
            i++;
    }
}

void InfoSystem::EndAlarms() {
    // The alarms leave the list later, when their Update reports that they are finished.
    for (const Ref<SlideBar>& bar : slideBars_) bar->ChangeState(SlideBar::STATE_SLIDE_OUT);
}

int InfoSystem::GetAlarmsEnd() const {
    // The lower edge of the last alarm, or 0 without alarms. y is set by UpdateSlideBars, so a new
    // alarm counts properly only after that.
    return slideBars_.empty() ? 0 : slideBars_.back()->y + slideBars_.back()->Height();
}

// The bounce gets larger for three frames and smaller for three.
float InfoSystem::EmphasisScale() const {
    constexpr int kHalf = EMPHASIZE_LENGTH / 2;
    // No bounce means the plain size, so callers can use the scale without a test.
    if (emphasizeFrame_ < 0) return 1;
    auto ease = [](float from, float to, int frame) {
        return Graph::Easing(from, to, float(kHalf), float(frame), 100.0f);
    };
    // Both halves meet at 1.1: the first one ends there and the second starts from there with its
    // own frame 0.
    return emphasizeFrame_ < kHalf ? ease(1, 1.1f, emphasizeFrame_)
                                   : ease(1.1f, 1, emphasizeFrame_ - kHalf);
}

float InfoSystem::EmphasisOffset() const {
    if (!emphasizePopupBar_) return 0;
    float height = float(emphasizePopupBar_->kind.height);
    // Negative while the bar is enlarged, which moves the bars above it up: a height of 30 at
    // scale 1.1 gives −3.
    return height - height * EmphasisScale();
}

// While one bar replaces another, the higher one counts. A new bar has no place before its first
// update.
int InfoSystem::GetTopY() const {
    // Outside the main state no bar is drawn, so the edge where the stack begins is given instead.
    if (!IsTownAtRest()) return GameHeight() - offsetBottom_;
    int top = GameHeight();
    for (const Ref<PopupBar>& bar : popupBars_)
        if (bar->frame > 0) top = std::min(top, bar->y);
    return top;
}

void InfoSystem::OnTouch(const TouchEvent& e) {
    if (!e.component) return;
    // The end of a touch on a button may reach the land, if the button has gone meanwhile.
    if (e.type == TouchEvent::TYPE_DOWN) landTouched_ = e.component->id == ID_CAMERA;
    // The click counts only if the finger also went down on the land; landTouched_ keeps that from
    // the earlier event.
    if (!landTouched_ || e.type != TouchEvent::TYPE_CLICK) return;
    landTouch_ = {e.x, e.y};
    landTouchAt_ = Clock::ElapsedMs();
}

// A bar that opens after a tap on the land can lift a button to the very place of that tap. A
// quick second tap there was still meant for the land, so the touch of the button gets a flag that
// marks it as such.
TouchOption InfoSystem::LiftedTouch(TouchOption touch, const Rect& button) const {
    constexpr int64_t kSecondTouch = 4000;  // ms
    // Three things must hold: a bar stands, the last tap on the land lies within the button, and
    // it is less than four seconds old.
    bool isLands = GetTopY() < GameHeight() && button.Contains(landTouch_.x, landTouch_.y) &&
                   Clock::ElapsedMs() - landTouchAt_ < kSecondTouch;
    if (isLands) touch.flag |= TouchOption::FLAG_CANCEL_COMPONENT;
    return touch;
}

bool InfoSystem::NeedsDraw() { return enabled() && !AppData::IsTopForm(AppData::FORMID_SUB); }

void InfoSystem::Draw(Graphics& g) {
    if (!IsTownAtRest()) return;
    int width = GameView::GetInstance().GetGameWidth();
    // The bars use coordinates relative to a centred column. Their touch areas are added under the
    // same origin, so both fit together.
    g.PushOrigin((width - PopupBar::Width) / 2, 0, false);
    auto hasPlace = [](const auto& bar) { return bar->frame > 0; };  // set by its first update
    // Goes from the top of the stack to the bottom, so lower bars are painted over the higher
    // ones.
    for (auto bar = popupBars_.rbegin(); bar != popupBars_.rend(); ++bar) {
        if (!hasPlace(*bar)) continue;
        // All texts are drawn after all boxes. So a bar that rises behind another one must be
        // clipped there.
        auto below = std::find_if(std::next(bar), popupBars_.rend(), hasPlace);
        // During a bounce nothing is clipped, because a bar that dips would lose its lower part at
        // the edge of its neighbour.
        bool isCovered = below != popupBars_.rend() && !emphasizePopupBar_;
        if (isCovered) g.ClipRect(0, 0, PopupBar::Width, float((*below)->y), true);
        // A bouncing bar moves down and up, together with all bars above it.
        constexpr float kDip = 244;
        bool bounces = *bar == emphasizePopupBar_;
        // At scale 1.1 the dip is 244 × 0.1, about 24 pixels.
        g.PushOrigin(0, bounces ? float(ToInt(kDip * (EmphasisScale() - 1))) : 0, true);
        // A tap on a bar is not for what stands behind it.
        GameView::AddTouch(g, ID_OVER, (*bar)->x, (*bar)->y, PopupBar::Width, (*bar)->kind.height,
                           0);
        (*bar)->Draw(g);
        g.PopOrigin();
        if (isCovered) g.PopClip();
    }
    // The alarms are drawn in the coordinates of the whole view, so the centred origin must be
    // gone by now.
    g.PopOrigin();
    for (const Ref<SlideBar>& bar : slideBars_)
        if (hasPlace(bar)) bar->Draw(g);
}

// ---- Taps

// The frontmost thing counts: people first, then monsters, then buildings.
void InfoSystem::OnCameraTouchClick(const Vector2D<int>& tap) {
    if (world().systemManager().isPause) return;
    // Somebody may have walked on since the finger came down.
    auto* cursor = world().findSystem<CursorRenderSystem>();
    // The cursor remembers what was touched. Only if that is missing or dead is the place of the
    // tap searched again.
    Entity* touched = cursor ? cursor->GetTouched() : nullptr;
    if (!IsAlive(touched)) touched = TouchedCharacter(world(), tap);
    // Residents come before the test for monsters, since the first match ends the handling of the
    // tap.
    if (touched && touched->hasResident()) return AddPopupBar(CreateResidentInfo(touched));
    if (touched && touched->hasHuman() && touched->human().Check(HumanComponent::FLAG_POW))
        return AddPopupBar(CreateAssistCommentBar(Language::LT("ボスを倒すと、助けられます。")));
    // From here on touched is either a monster or null.
    if (touched && !touched->hasMonster()) return;  // the camera follows visitors; they have no bar
    if (Entity* monster = touched) {
        if (!monster->hasAlly()) return AddPopupBar(CreateMonsterInfo(monster));
        Entity* farm = Recall(*monster, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
        // An ally opens the choice of its farm only while it stands on the farm's own cell.
        // Elsewhere the tap does nothing, and the building behind is not tried either.
        if (farm && farm->cell().xi == monster->cell().xi && farm->cell().yi == monster->cell().yi)
            AppData::Push(CreateSelectMonsterFarm(monster, farm));
        return;
    }
    Entity* chip = TouchedBuilding(world(), tap);
    if (!IsAlive(chip) || !chip->hasMapChip()) return;
    // A building under construction has its own message and must be caught before the questions
    // about its finished use.
    if (chip->hasConstruction()) return world().system<ConstructionSystem>().TellAbout(*chip);
    const MapChipData& data = chip->mapChip().GetData();
    if (!data.Check(MapChipData::FLAG_SELECTABLE)) {
        // A house has a button of its own. The bar is about another building.
        if (LandSystem::GetLandHits(world(), chip->cell().xi, chip->cell().yi)) OnPause();
        return;
    }
    // The hint comes in addition to the bar or profile that follows.
    if (std::string why = WhyNobodyUses(*chip); !why.empty()) Toast::Add(why);
    if (!chip->hasFacility() || !data.facilityData().forMonster())
        return AddPopupBar(CreateFacilityInfo(chip));
    // Farms for monsters have no bar: the tap opens the profile of the first monster there, and an
    // empty farm shows nothing.
    const Entities& staff = chip->facility().staffs;
    if (!staff.empty() && IsAlive(staff[0])) AppData::Push(CreateAllyMonsterProfile(staff[0]));
}

void InfoSystem::OnTownAttack(Entity* town) {
    if (IsAlive(town)) AddSlideBar(CreateAttackNoticeBar(*town));
}

void InfoSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    // One number carries both the kind of button and the id of its bar, and the two helpers take
    // it apart.
    int value = ButtonSystem::GetClicked(e), id = TouchNumberOf(value);
    // Can be null, as the bar may have gone since the touch. For alarm buttons this result is not
    // used, because their ids belong to the other list.
    const PopupBar* bar = SearchPopupBar(id);
    switch (TouchValueTypeOf(value)) {
        case VALUE_POPUP_BAR_INFO_BUTTON:
            if (bar) OpenInfo(*bar);
            break;
        case VALUE_POPUP_BAR_DESTRUCT_BUTTON:
            if (bar) AskToRemove(*bar);
            break;
        case VALUE_MISSION_CANCEL_BUTTON:
            AskToCancelMission();
            break;
        case VALUE_MISSION_COMPLETE:
            AppData::Push(CreateMissionSelect());
            break;
        case VALUE_TOWN_ATTACK_NOTICE_BUTTON:
            // kAttackers stands in the place of an alarm's id and leads to the raiders. Without a
            // raid there is no place and nothing happens.
            if (id == kAttackers) {
                if (auto place = world().system<EnemyBaseSystem>().PlaceOfRaid())
                    Visit(world(), *place);
            } else if (auto* notice = dynamic_cast<AttackNoticeBar*>(SearchSlideBar(id))) {
                // The camera goes to the town hall, so both the town and its hall must still be
                // alive.
                if (IsAlive(&notice->town) && IsAlive(notice->town.town().townhall))
                    Visit(world(), At(*notice->town.town().townhall));
            }
            break;
    }
}

void InfoSystem::OpenInfo(const PopupBar& bar) {
    // A message with a place leads the camera there; one without a place falls through and opens
    // nothing.
    if (const auto* message = dynamic_cast<const popupBar::Popup*>(&bar); message && message->place)
        return Visit(world(), *message->place);
    const auto* shown = dynamic_cast<const popupBar::EntityBar*>(&bar);
    if (!shown || !IsAlive(shown->entity)) return;
    // The facility screen is named with game:: because the member function CreateFacilityInfo,
    // which makes a bar, would hide it. Monster bars open no screen here.
    if (bar.kind.type == PopupBarIds::TypeResidentInfo)
        AppData::Push(CreateResidentProfile(shown->entity));
    else if (bar.kind.type == PopupBarIds::TypeFacilityInfo)
        AppData::Push(game::CreateFacilityInfo(shown->entity));
}

void InfoSystem::AskToCancelMission() {
    AppData::Push(MakeDialog("今日のミッションを中断しますか？", "はい\tいいえ",
                             [this](int answer) {
                                 // Any answer but yes leaves the mission as it is, and "no" is
                                 // preselected so that a hasty tap cancels nothing.
                                 if (answer != AppData::YES) return;
                                 // −1 is stored as the id for no mission, and after that the bar
                                 // is sent away. If no bar stands, DropPopupBar gets null and does
                                 // nothing.
                                 AppData::Saved(AppData::SAVEI_CHALLENGE_MISSION_ID) = -1;
                                 DropPopupBar(SearchPopupBarTypeOf(PopupBarIds::TypeMission));
                             },
                             {.defaultSelect = AppData::NO}));
}

}  // namespace game
