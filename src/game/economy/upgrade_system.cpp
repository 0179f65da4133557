/*
 * Runs the upgrades that take real time, from the start to the news about the result. Starting one
 * sets an end time and puts a building into upgradingFacilities_; Update watches that list and
 * passes buildings whose time is up to FinishUpgrade. Results then wait in finished_ until
 * Celebrate can show them, while town halls get their own screen at once. When buildings are
 * placed or removed, the event handlers keep one building in the list for each kind. Paying to
 * hurry only changes the end time, so the upgrade still ends through Update.
 */
#include "game/economy/upgrade_system.h"

#include <algorithm>
#include <cstdlib>
#include <span>

#include "app/touch.h"
#include "base/list_util.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/form_manager.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/rank_data.h"
#include "game/economy/define.h"
#include "game/economy/facility_system.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/facility_boards.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/quiet.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

bool IsTownHall(const Entity& e) { return e.mapChip().GetData().IsTownHall(); }
// The end time of an upgrade that the player has paid to finish now. It is earlier than all real
// times. The result is shown at once.
constexpr int64_t kHurried = 1;

bool IsOfKind(const Entity& a, const Entity& b) { return a.mapChip().dataId == b.mapChip().dataId; }

// All buildings of a kind get the new level, except in towns whose rank is too low. The news shows
// one that got it.
Entity& OneThatRose(Entity& e) {
    // The level of the data belongs to the kind, while a building may stay below it. If the kind
    // is at 5 and this one stopped at 3, the search looks for another building at 5.
    int level = e.facility().GetData().level;
    if (e.facility().level() == level) return e;
    for (Entity& other : e.world().GetSubSet(ComponentType::Facility))
        if (other.hasMapChip() && IsOfKind(other, e) && other.facility().level() == level)
            return other;
    // No building has reached the level, so the news shows this one with the level it has.
    return e;
}

// On the front half of a large building, above the timer of a small one, or beside that timer if a
// balloon hangs above it. It always keeps off the signs, balloons and timers of others.
Pos PlaceOfSpeedUpButton(const Entity& e, Pos at) {
    // Width plus height: 2×2 gives 4 and uses the three places around the timer, 3×3 gives 6 and
    // has only the place on its front.
    constexpr int kLarge = 6;
    constexpr Pos kOnFront[] = {{0, 33}}, kAtTimer[] = {{0, -32}, {44, -12}, {-44, -12}};
    Rect ground = Footprint::Of(e),
         icon = GetSpriteRect(Sprites(AppData::RSRES_GAME), RESGAME_SEB_SPEED_UP_ICON, 0);
    std::span<const Pos> places = kOnFront;
    if (ground.width + ground.height < kLarge) places = kAtTimer;
    // The vertical shift that would keep the icon off the others if it were drawn at this place.
    auto aside = [&](Pos place) {
        return GameView::BesideOthers(
            {at.x + place.x + icon.x, at.y + place.y + icon.y, icon.width, icon.height});
    };
    // Takes the place that needs the smallest shift up or down. Of equal ones the first wins, so
    // the order of kAtTimer is a preference: shifts of −20, 0 and 0 choose the place on the right.
    Pos best = *std::ranges::min_element(places, {}, [&](Pos p) { return std::abs(aside(p)); });
    return {at.x + best.x, at.y + best.y + aside(best)};
}

void DrawSpeedUpButton(Graphics& g, const Entity& e, Pos at) {
    at = PlaceOfSpeedUpButton(e, at);
    // The cell travels as the fifth number of the touch option. OnButtonTouch reads it from
    // args[4] to find the building, so the two must change together.
    int cell = AppData::PackXY(e.cell().xi, e.cell().yi);
    DrawTouchButton(
        g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_SPEED_UP_ICON, at.x, at.y,
        {.kind = ID_BUTTON,
         .value = ButtonIds::SpeedUp,
         .sprite = {.frame = 0},
         .touch = TouchOption::Create({AppData::RSRES_GAME, RESGAME_SEB_SPEED_UP_ICON, 0, 0, cell})
                      .Margin(5, 5, 5, 5),
         .inWorld = true});
}

}  // namespace

void UpgradeSystem::Init(World& world) {
    upgradingFacilities_.clear();
    finished_.clear();
    // The list is not taken over from before but built anew from the state of the facilities.
    for (Entity& e : world.GetSubSet(ComponentType::Facility)) {
        if (!e.facility().isUpgrading()) continue;
        // A town hall never matches, so each hall gets its own entry.
        auto same = std::ranges::find_if(upgradingFacilities_, [&](const Entity* other) {
            return !IsTownHall(e) && IsOfKind(*other, e);
        });
        // The first building of a kind enters the list, but one with FLAG_UPGRADING takes its
        // place, since that flag marks the building that carried the upgrade.
        if (same == upgradingFacilities_.end())
            upgradingFacilities_.push_back(&e);
        else if (e.facility().Check(FacilityComponent::FLAG_UPGRADING) &&
                 !(*same)->facility().Check(FacilityComponent::FLAG_UPGRADING))
            *same = &e;
    }
    world.AddEventHandler<&UpgradeSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&UpgradeSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&UpgradeSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

void UpgradeSystem::Carry(Entity& e) {
    // The flag and the entry in the list belong together: Init uses the flag to pick the same
    // building again.
    e.facility().FlagOn(FacilityComponent::FLAG_UPGRADING);
    AddIfNotContains(upgradingFacilities_, &e);
}

void UpgradeSystem::StartUpgrade(Entity& e) {
    FacilityComponent& facility = e.facility();
    // A second start must not push back the end time of an upgrade that is already running.
    if (facility.isUpgrading()) return;
    FacilityData& data = facility.GetData();
    int64_t now = AppData::GetTimeMillis();
    // A hall keeps the end time in its own component, since towns rise separately. All other
    // buildings write it to the data that their kind shares.
    if (IsTownHall(e)) {
        // Leaves before anything is set, so a hall without a living town does not get stuck in an
        // upgrade.
        if (!IsAlive(facility.belongTown)) return;
        int rank = Param::GetValue(facility.belongTown, Param::Rank);
        facility.upgradeFinishTimeMillis = now + Data::rankData.Get(rank).GetRankupTimeMillis();
    } else {
        data.upgradeFinishTimeMillis = now + data.GetLevelupTimeMillis(facility.limitLevel());
    }
    data.isUpgrading = true;
    Carry(e);
}

void UpgradeSystem::Update(int) {
    // The index moves on only if the building stays. After an erase the next one has slid into the
    // same slot and would otherwise be skipped.
    for (size_t i = 0; i < upgradingFacilities_.size();) {
        Entity* e = upgradingFacilities_[i];
        bool there = IsAlive(e) && e->hasFacility();
        if (there && e->facility().isUpgrading() &&
            e->facility().remainingUpgradeTimeMillis() == 0) {
            FinishUpgrade(*e);
            // A finished building can look different, and the static picture of the town does not
            // change by itself.
            if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
        }
        // Asked again because FinishUpgrade has just cleared the state. Buildings that were
        // destroyed, or whose upgrade has ended in another way, leave the list here too.
        if (there && e->facility().isUpgrading())
            i++;
        else
            std::erase(upgradingFacilities_, e);
    }
    if (!finished_.empty()) Celebrate();
}

// At a quiet moment one screen shows all finished upgrades. Until then lines of text name each new
// one.
void UpgradeSystem::Celebrate() {
    // Results can wait for a long time, and a building may be destroyed meanwhile.
    std::erase_if(finished_, [](const FinishedUpgrade& f) { return !IsAlive(f.facility); });
    if (finished_.empty()) return;
    // Reading the flag also clears it, so one payment skips the wait only once. Emptying finished_
    // in the same step keeps the next Update from opening the screen again.
    if (std::exchange(isHurried_, false) || Quiet::IsMoment())
        return void(AppData::Push(CreateFacilityLevelup(std::exchange(finished_, {}))));
    List<std::string> names;
    for (FinishedUpgrade& finished : finished_) {
        // Marks the entry as told, so that its line appears once although the entry stays for the
        // screen.
        if (std::exchange(finished.isTold, true)) continue;
        const Entity& e = *finished.facility;
        names.push_back(Language::LT(e.mapChip().GetData().name) + " " +
                        Language::LT("Lv.<0>", e.facility().level()));
    }
    // Three names give one line with two and one line with the last alone.
    for (size_t i = 0; i < names.size(); i += 2)  // two in one line
        InfoSystem::AddPopup(world_,
                             i + 1 < names.size() ? names[i] + ", " + names[i + 1] : names[i]);
}

void UpgradeSystem::FinishUpgrade(Entity& e) {
    FacilityComponent& facility = e.facility();
    if (!facility.isUpgrading()) return;
    // Has to be read before the next line clears the time.
    bool isHurried = facility.upgradeFinishTimeMillis == kHurried;
    facility.upgradeFinishTimeMillis = 0;
    facility.GetData().isUpgrading = false;
    facility.FlagOff(FacilityComponent::FLAG_UPGRADING);
    // Halls return early: they never enter finished_, and their screen opens only if the town
    // really got its new rank.
    if (IsTownHall(e)) {  // Rankup applies all other changes
        if (TownSystem::Rankup(world_, facility.belongTown))
            FormManager::GetInstance().Push(CreateFacilityLevelup(&e, false));
        return;
    }
    facility.GetData().upgradeFinishTimeMillis = 0;
    // For a locked building the waiting time was for the unlocking, so its level stays as it is.
    bool unlock = facility.Check(FacilityComponent::FLAG_LOCK);
    if (unlock)
        facility.FlagOff(FacilityComponent::FLAG_LOCK);
    else  // another building of this kind may have started it, in a town of higher rank
        FacilitySystem::Raise(e);
    // Several upgrades can end in one Update; a later one that was not paid for must not cancel
    // the flag of an earlier one.
    isHurried_ |= isHurried;
    // If a kind reaches levels 3 and 4 before a quiet moment, only the later news remains. News of
    // an unlocking is kept.
    std::erase_if(finished_, [&](const FinishedUpgrade& f) {  // replaces the news of its last level
        return !f.unlock && IsAlive(f.facility) && IsOfKind(*f.facility, e);
    });
    // An unlocking concerns this very building, but a new level may show better on another one.
    finished_.push_back({unlock ? &e : &OneThatRose(e), unlock});
    AppData::ReserveAutoSave();
}

void UpgradeSystem::OnPlaceMapChips(const Entities& chips) {
    // When the last building of a kind goes away, the end time stays in the shared data. A newly
    // placed one then takes over the upgrade, unless the list already has one of its kind.
    for (Entity* e : chips)
        if (IsAlive(e) && e->hasFacility() && e->facility().isUpgrading() && !IsTownHall(*e) &&
            std::ranges::none_of(upgradingFacilities_,
                                 [&](const Entity* other) { return IsOfKind(*other, *e); })) {
            Carry(*e);
            Log::Info(
                fmt::format("アップグレード中リストに {0} を追加", e->mapChip().GetData().name));
        }
}

// Moves the end time to another building of the same kind.
void UpgradeSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* e : chips) {
        // A building that is only being moved keeps its entry and its flag.
        if (FacilityComponent::Moves(*e)) continue;
        // Nothing was erased if this building did not carry the upgrade, so there is nothing to
        // hand over. A hall is erased but has no heir.
        if (std::erase(upgradingFacilities_, e) == 0 || IsTownHall(*e)) continue;
        e->facility().FlagOff(FacilityComponent::FLAG_UPGRADING);  // it may go to another house
        // Buildings from the same event are left out because they are going away too. The first
        // one left takes over.
        for (Entity& other : world_.GetSubSet(ComponentType::Facility))
            if (other.hasMapChip() && IsOfKind(other, *e) && !Contains(chips, &other)) {
                Carry(other);
                break;
            }
        Log::Info(
            fmt::format("アップグレード中リストから {0} を削除", e->mapChip().GetData().name));
    }
}

int UpgradeSystem::CalcSpeedUpCost(int remainingTimeSeconds) {
    // Whole divisions, so only full steps count. At 2 diamonds for each 10 minutes, 59 minutes
    // give 5 steps and cost 10, and 5 minutes give 0 and are raised to 2. The discount comes after
    // that.
    auto [minutes, coins] = Define::TOWN_RANK_UP_SKIP_COST_RATE;
    return AppData::DiscountCoinCost(std::max(remainingTimeSeconds / 60 / minutes * coins, coins));
}

// ---- The timer above a building

bool UpgradeSystem::ShowsTimer(const Entity& facility) const {
    // True only for the building that carries the upgrade; others of its kind show no timer.
    return Contains(upgradingFacilities_, &facility);
}

void UpgradeSystem::DrawDynamic(Graphics& g) {
    // The buttons wait until all timers have reserved their space. Otherwise a button could take a
    // place where a later timer belongs.
    std::vector<std::pair<const Entity*, Pos>> hurryable;
    for (const Entity* e : upgradingFacilities_) {
        // A building can be destroyed after the last Update and still be in the list.
        if (!IsAlive(e) || !e->hasFacility()) continue;
        Pos at = AppData::ToScreenPos(e, true);
        if (!AppData::IsInOffscreen(at.x, at.y - 31, 40, 63)) continue;
        int seconds = e->facility().remainingUpgradeTimeSeconds();
        Rect timer{at.x - 27, at.y - 31, 54, 12};
        // The space is reserved where the timer really ends up, after the shift.
        timer.y += GameView::BesideOthers(timer);
        DrawTimer(g, at.x, timer.y + 6, seconds);
        KeepFree(g, timer);
        if (seconds > Define::MIN_TIME_SHORTENING_SECOND) hurryable.emplace_back(e, at);
    }
    for (auto [e, at] : hurryable) DrawSpeedUpButton(g, *e, at);
}

void UpgradeSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    const auto& button = e.component;
    // The size check protects the access to args[4] below.
    if (!button || button->id != ID_BUTTON || e.type != TouchEvent::TYPE_CLICK ||
        button->value != ButtonIds::SpeedUp || button->option.args.size() < 5)
        return;
    Pos cell = AppData::UnPackXY(button->option.args[4]);
    Entity* touched = MapSystem::GetMapChipBuild(world_.map(), cell.x, cell.y);
    // The button was drawn earlier, and the upgrade may have ended or the building gone since
    // then.
    if (!IsAlive(touched) || !touched->hasFacility() || !touched->facility().isUpgrading()) return;
    // Ends the upgrade through the building that stores the end time of its kind.
    auto remaining = [touched]() -> int64_t {
        return IsAlive(touched) ? touched->facility().remainingUpgradeTimeSeconds() : 0;
    };
    // Runs later from the dialog, so the building is checked again. It only leaves the mark;
    // Update then ends the upgrade, and FinishUpgrade knows by the mark that the result should be
    // shown at once.
    auto finish = [touched] {
        if (IsAlive(touched)) touched->facility().upgradeFinishTimeMillis = kHurried;
    };
    // Several may be in the view, so the last line names this one.
    std::string text = Language::LT("<0>を<br>すぐに完了します", Language::LT("ランクアップ")) +
                       "<br>" + Language::LT(touched->mapChip().GetData().name);
    AppData::Push(
        MakeTimeShorteningDialog(text, CalcSpeedUpCost(int(remaining())), remaining, finish));
}

}  // namespace game
