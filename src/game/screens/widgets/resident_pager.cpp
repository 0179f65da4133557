/*
 * Leafs through people with arrow keys and can limit them to fighters. The full list stays as it
 * was given; Arrange derives the pages from it by filtering and sorting, and FindPage then looks
 * up the current person again. Turning and filtering call Person() at the end, when the page and
 * the current person are both set.
 */
#include "game/screens/widgets/resident_pager.h"

#include <algorithm>

#include "app/canvas.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/subset.h"
#include "game/ecs/worlds.h"
#include "game/screens/screen_ref.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/side_button.h"
#include "game/town/ostrel_system.h"
#include "game/view/game_view.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

bool IsFighter(const Entity* resident) {
    return resident->human().job().category == JobData::CATEGORY_FIGHTER;
}

}  // namespace

// A copy of the residents at this moment: those who come later are not in it.
EntityList OurPeople() {
    return std::make_shared<std::vector<Entity*>>(
        OstrelSystem::GetResidents(Worlds::Instance().Main, false).ToList());
}

ResidentPager::ResidentPager(SubForm& screen, Entity* resident, EntityList all, Order order)
    : Widget(screen), all_(std::move(all)), order_(order), current_(resident) {
    // Arrange and HasFighters read through this pointer, so null becomes an empty list.
    if (!all_) all_ = std::make_shared<std::vector<Entity*>>();
    Arrange();
    if (!current_ && !pages_.empty()) current_ = pages_.front();
}

void ResidentPager::Arrange() {
    pages_ = *all_;
    // The life check comes first, because the fighter check and the sorting below read the
    // person's components.
    std::erase_if(pages_, [this](const Entity* e) {
        return !IsAlive(e) || (fightersOnly_ && !IsFighter(e));
    });
    if (order_ == FAVORITES_FIRST)
        std::ranges::stable_sort(pages_, std::greater{}, [](Entity* e) {
            // Favorites come first, and within each group the higher average level. The stable
            // sort keeps equals in the order of the full list.
            return std::pair(e->human().Check(HumanComponent::FLAG_FAVORITE),
                             Param::AverageHumanParamLevels(e));
        });
    FindPage();
}

void ResidentPager::Show(Entity* resident) {
    current_ = resident;
    FindPage();
}

void ResidentPager::FindPage() {
    auto found = std::ranges::find(pages_, current_);
    // A person who is not among the pages gives page 0, but stays the current one.
    page_ = found == pages_.end() ? 0 : int(found - pages_.begin());
}

void ResidentPager::Turn(int step) {
    int count = int(pages_.size());
    if (count < 2) return;
    // Adding the count keeps the step back in range: from page 0 of 5 it leads to 4.
    page_ = (page_ + step + count) % count;
    current_ = pages_[page_];
    Person();
}

bool ResidentPager::HasFighters() const {
    // Looks at the full list, so the answer does not depend on the filter.
    return std::ranges::any_of(*all_, [](const Entity* e) { return IsAlive(e) && IsFighter(e); });
}

void ResidentPager::ToggleFilter() {
    fightersOnly_ = !fightersOnly_;
    Arrange();
    // The person shown so far may be filtered out, so the pages start again from the first.
    if (!pages_.empty()) Show(pages_.front());
    Person();
}

std::string ResidentPager::Page() const { return fmt::format("{}/{}", page_ + 1, pages_.size()); }

std::string ResidentPager::Title(std::string_view title) const {
    if (pages_.size() < 2) return Language::LT(title);
    return fmt::format("{} {}", Language::LT(title), Page());
}

void ResidentPager::DrawArrows(Graphics& g) {
    if (pages_.size() > 1) DrawTurnArrows(g, 44, 192, 14, frame_);
}

void ResidentPager::DrawFilter(Graphics& g, int place) {
    if (HasFighters())
        DrawSideButton(g, fightersOnly_ ? "戦闘系<br>のみ" : "全員", Side::Before, place, 0,
                       valueType_);
}

void ResidentPager::Update() {
    frame_++;
    // The frame counts even when turning is off, since the arrows take it for their animation.
    if (!turns) return;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyRepeat(KEY_RIGHT))
        Turn(1);
    else if (canvas.CheckKeyRepeat(KEY_LEFT))
        Turn(-1);
}

bool ResidentPager::OnTouch(const TouchEvent& e) {
    if (TouchValueTypeOf(e.component->value) != valueType_) return false;
    // Only a click switches the filter, but the other touches on this button count as handled too.
    if (e.type == TouchEvent::TYPE_CLICK) ToggleFilter();
    return true;
}

}  // namespace game
