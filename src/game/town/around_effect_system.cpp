#include "game/town/around_effect_system.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "base/cell_util.h"
#include "base/list_util.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/program/game_save.h"
#include "game/town/define.h"
#include "game/view/effect_factories.h"
#include "game/view/projection.h"

namespace game {
namespace {

using AroundEffect = FacilityData::AroundEffect;

// In stores and pastures each cell is a facility of its own.
bool Merges(const Entity& e) { return e.mapChip().GetData().Check(MapChipData::FLAG_AREA_MERGE); }
const MapChipRectComponent* BuildingArea(const Entity& e) {
    return Merges(e) ? nullptr : e.findMapChipRect();
}
Rect AreaOf(const Entity& e) {
    const MapChipRectComponent* area = BuildingArea(e);
    return area ? area->ToRect() : Rect{e.cell().xi, e.cell().yi, 1, 1};
}

bool IsOneBuilding(const Entity& a, const Entity& b) {
    const MapChipRectComponent *one = a.findMapChipRect(), *other = b.findMapChipRect();
    return one && other && one->xi == other->xi && one->yi == other->yi;
}

// A road has its effects under a signpost, too.
void VisitFacilitiesAt(World& world, Location at, auto visit) {
    const MapComponent& map = world.map();
    Entity* ground = MapSystem::GetMapChip(map, at.x, at.y, false);
    Entity* top = MapSystem::GetMapChipBuild(map, at.x, at.y);
    if (IsAlive(ground) && ground->hasFacility() && ground->hasMapChip()) visit(*ground);
    if (top != ground && IsAlive(top) && top->hasFacility() && top->hasMapChip()) visit(*top);
}

// Whether neighbours find it. Caves are no buildings, so they neither give nor receive effects.
bool IsFound(const Entity& e) {
    bool found = false;
    VisitFacilitiesAt(e.world(), At(e), [&](const Entity& other) { found |= &other == &e; });
    return found;
}

Entities FacilitiesAround(const Entity& e) {
    Rect area = AreaOf(e);
    Entities found;
    for (Location at : RectUtil::EnumerateLocationsInRangeRect(
             area.x, area.y, area.width, area.height, Define::FACILITY_EFFECT_RANGE_RADIUS, true))
        VisitFacilitiesAt(e.world(), at, [&](Entity& other) {
            if (&other == &e || IsOneBuilding(e, other) || Contains(found, &other)) return;
            // All cells of a field receive an effect if one of them is near enough.
            for (Location cell : CellUtil::GetRange(AreaOf(other), Direction::DOWN))
                VisitFacilitiesAt(e.world(), cell, [&](Entity& part) {
                    if (&part == &other || IsOneBuilding(other, part))
                        AddIfNotContains(found, &part);
                });
        });
    return found;
}

bool IsFacility(const Entity* e) {
    return IsAlive(e) && e->hasFacility() && e->hasMapChip() && e->hasCell();
}

// The effects of a facility. A building of several cells has them in its last cell only.
List<AroundEffect> EffectsOf(const Entity& e) {
    const FacilityComponent& facility = e.facility();
    const MapChipRectComponent* area = BuildingArea(e);
    bool speaks =
        !area || At(e) == Location{area->xi + area->width - 1, area->yi + area->height - 1};
    if (!speaks || !facility.GetData().HasAroundEffect()) return {};
    return facility.GetData().EnumerateAroundEffects(facility.limitLevel());
}

bool CanUse(const Entity& e, const AroundEffect& effect) {
    const FacilityData& data = e.facility().GetData();
    auto limit = [&] { return e.facility().limitLevel(); };
    switch (effect.Category) {
        case AroundEffect::CategoryExp:
            return data.GetBonusParamExp(effect.Type, limit()) > 0;
        case AroundEffect::CategoryRecovery:
            return data.HasAvailableRecoveryRate();
        case AroundEffect::CategoryHpMax:
            return data.GetMaxHp(limit()) > 0;
    }
    return true;
}
bool IsOpenTo(const Entity& e) {
    return !e.facility().GetData().Check(FacilityData::FLAG_NO_AROUND_EFFECT);
}

// When the balloons with the words appear
class Turns {
  public:
    int Take(Pos at, int length) {
        int begin = 0;
        auto covers = [&](const Turn& other) {
            return std::abs(other.at.x - at.x) < kWidth && std::abs(other.at.y - at.y) < kHeight &&
                   begin < other.end && other.begin < begin + length;
        };
        for (auto other = std::ranges::find_if(turns_, covers); other != turns_.end();
             other = std::ranges::find_if(turns_, covers))
            begin = other->end;
        turns_.push_back({at, begin, begin + length});
        return begin;
    }

  private:
    static constexpr int kWidth = 60, kHeight = 28;  // of a balloon
    struct Turn {
        Pos at;
        int begin, end;
    };
    std::vector<Turn> turns_;
};

}  // namespace

void AroundEffectSystem::Init(World& world) {
    Refresh();
    world.AddEventHandler<&AroundEffectSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&AroundEffectSystem::OnDestructMapChips>(EventType::DestructMapChips,
                                                                   this);
    world.AddEventHandler<&AroundEffectSystem::OnLeveledFacilityUp>(EventType::LeveledFacilityUp,
                                                                    this);
    world.AddEventHandler<&AroundEffectSystem::OnBelongToTown>(EventType::BelongToTown, this);
}

void AroundEffectSystem::Refresh() {
    const Subset& facilities = world_.GetSubSet(ComponentType::Facility);
    for (Entity& e : facilities) e.facility().ClearAroundEffects();
    for (Entity& e : facilities)
        if (IsFacility(&e)) Give(e, false);
}

void AroundEffectSystem::Give(const Entity& from, bool shows) {
    List<AroundEffect> effects = EffectsOf(from);
    if (effects.empty()) return;
    for (Entity* e : FacilitiesAround(from)) Add(effects, *e, shows);
}
void AroundEffectSystem::Receive(Entity& to, bool shows) {
    if (!IsFound(to)) return;
    for (const Entity* from : FacilitiesAround(to)) Add(EffectsOf(*from), to, shows);
}

void AroundEffectSystem::Add(const List<AroundEffect>& effects, Entity& to, bool shows) {
    if (!IsOpenTo(to)) return;
    for (const AroundEffect& effect : effects) {
        if (!CanUse(to, effect)) continue;
        to.facility().AddAroundEffect(effect);
        if (shows) Announce(to, effect);
    }
}

void AroundEffectSystem::OnPlaceMapChips(const Entities& chips) {
    bool widens = false;
    for (Entity* e : chips) {
        if (!IsFacility(e)) continue;
        Receive(*e, true);
        Give(*e, true);
        widens |= e->facility().GetData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND) ||
                  e->mapChip().GetData().IsTownHall();
    }
    // Buildings that joined the town on this land have already brought a Refresh with the effects
    // of the new one.
    if (widens) Refresh();
}

void AroundEffectSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* e : chips) {
        if (!IsFacility(e)) continue;
        e->facility().ClearAroundEffects();  // it has other neighbours at its new place
        List<AroundEffect> effects = EffectsOf(*e);
        if (effects.empty()) continue;
        for (Entity* other : FacilitiesAround(*e))
            if (IsOpenTo(*other))
                for (const AroundEffect& effect : effects)
                    other->facility().RemoveAroundEffect(effect);
    }
}

// ---- Messages about new effects

void AroundEffectSystem::Announce(Entity& facility, const AroundEffect& effect) {
    auto news = std::ranges::find(news_, &facility, &News::facility);
    if (news == news_.end())
        news = news_.insert(news_.end(), {&facility, AppData::ToScreenPos(&facility, true).y, {}});
    auto same = std::ranges::find_if(news->effects, [&](const AroundEffect& other) {
        return other.Category == effect.Category && other.Type == effect.Type;
    });
    if (same == news->effects.end())
        news->effects.push_back(effect);
    else
        same->Value += effect.Value;
}

bool AroundEffectSystem::NeedsUpdate(int frameCount) {
    return frameCount == 0 && enabled() && !news_.empty();
}

// Draws from back to front, and all effects on one facility one after the other. Neighbours whose
// words would cover each other take turns. Of a field, and of all stores, only one cell has words.
void AroundEffectSystem::Update(int) {
    constexpr int kBoost = 43, kWhile = 40;
    List<News> all = std::exchange(news_, {});
    if (!AppData::IsPriorityDrawing()) return;
    std::ranges::stable_sort(all, {}, &News::depth);
    Turns turns;
    for (bool inWords : {false, true})
        for (const News& news : all) {
            if (!IsAlive(news.facility)) continue;
            auto isSame = [&](const News& other) {
                const Entity &one = *other.facility, &e = *news.facility;
                return &other == &news ||
                       (IsAlive(&one) && (IsOneBuilding(one, e) || (Merges(one) && Merges(e))));
            };
            if (inWords && &*std::ranges::find_if(all, isSame) != &news) continue;
            const PositionComponent& p = news.facility->position();
            int delay = 0;
            if (inWords)
                delay = turns.Take(AppData::ToScreenPos(news.facility, false),
                                   kWhile * int(news.effects.size()));
            for (const AroundEffect& effect : news.effects) {
                NewEffect look{.at = {p.x, p.y, p.z}, .anim = true, .parent = news.facility};
                if (inWords) {
                    look.type = EffectComponent::TYPE_AROUND_EFFECT;
                    look.value1 = effect.Category << 16 | (effect.Type & 0xFFFF);  // it can be -1
                    look.value2 = effect.Value;
                    look.maxFrame = kWhile;
                } else {
                    look.seb = kBoost;
                }
                Entity& shown = world_.CreateEffect(look);
                shown.effect().frame = -delay;
                shown.garbage().frame += delay;
                delay += kWhile;
            }
        }
}

}  // namespace game
