/*
 * Turns refusals, prices and surroundings into the text that the player sees while placing a
 * thing. Trouble returns the first thing that is wrong, from a refused place through the house to
 * the price and mere hints; an empty string means that there is nothing to say. InRed marks
 * refusals and shortages, AsWarning marks things that are possible but of little use. DrawPopup
 * shows such a text below the name of the chip, and without one it adds its own remarks on
 * signposts and gates.
 */
#include <algorithm>
#include <iterator>

#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"

// What the player is told about the place and the price of a thing.
namespace game {
namespace {

using Chip = MapChipData;

constexpr int kSignposts[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                              Chip::CATEGORY_GATE, Chip::CATEGORY_ENTRANCE};
// Differs from the list above by the air depot, which counts as a goal of a signpost but does not
// silence the popup's remark about missing signposts.
constexpr int kReached[] = {Chip::CATEGORY_SIGNBOARD, Chip::CATEGORY_BARRIER_ENTRANCE,
                            Chip::CATEGORY_GATE, Chip::CATEGORY_ENTRANCE, Chip::CATEGORY_AIR_DEPOT};
constexpr int kBarrierEntrance[] = {Chip::CATEGORY_BARRIER_ENTRANCE};

bool LeadsFromBarrier(const Chip& chip) {
    return chip.category == Chip::CATEGORY_WASTELAND_GUIDE ||
           chip.category == Chip::CATEGORY_EXPEDITION_HUT;
}

// The chip's own validRange sets the radius, less 2: a range of 10 searches within 8. Building
// sites count too, so a gate under construction is enough.
Entities Around(World& world, Location at, const Chip& chip, std::span<const int> categories) {
    return MapSystem::GetMapChipsOfCategoriesInRadius(
        world, at.x, at.y, chip.facilityData().validRange - 2,
        {.categories = categories, .includesConstruction = true});
}

// People use only the first counter, workbench and store of a house.
bool IsSecond(const LandComponent& plot, const Chip& chip, const Entity* carried) {
    constexpr int kOnce[] = {Chip::CATEGORY_REGISTER, Chip::CATEGORY_STUDIO,
                             Chip::CATEGORY_MATERIAL_PLACE};
    // A carried piece can still be in the list of the house while it is moved, and it must not
    // count as its own double.
    return Contains(kOnce, chip.category) &&
           std::ranges::any_of(plot.furnitures, [&](const Entity* e) {
               return IsAlive(e) && e != carried &&
                      e->mapChip().GetData().category == chip.category;
           });
}

// Nobody could use another lodger's bed.
bool IsFullFor(const LandComponent& plot, const Chip& chip, const Entity* carried) {
    // The owner takes one place besides the lodgers' beds. In a house for 3 with one such bed, 1 +
    // 1 < 3 leaves room for another; with two, 1 + 2 >= 3 means that it is full.
    constexpr int kOwner = 1;
    auto isLodgersBed = [](const Chip& bed) {
        return bed.category == Chip::CATEGORY_BED &&
               bed.facilityData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE);
    };
    auto beds = std::ranges::count_if(plot.furnitures, [&](const Entity* e) {
        return IsAlive(e) && e != carried && isLodgersBed(e->mapChip().GetData());
    });
    return isLodgersBed(chip) && kOwner + beds >= plot.capacity();
}

// Whether the people of such a house use it. Wanderers look for a bed only in inns.
bool IsOfUseIn(const HouseData& house, const Chip& chip) {
    // A workbench, store or shelf has to be exactly the chip that the house data names. For a
    // counter any will do if the house has one at all, as -1 means none.
    switch (chip.category) {
        case Chip::CATEGORY_STUDIO:
            return house.studioId == chip.id;
        case Chip::CATEGORY_MATERIAL_PLACE:
            return house.storageId == chip.id;
        case Chip::CATEGORY_EXHIBITION_SHELF:
        case Chip::CATEGORY_STORE_SHELF:  // any shop would fill it, but bread hides painted swords
            return house.shelfId == chip.id;
        case Chip::CATEGORY_REGISTER:
            return house.regiId != -1;
    }
    return !chip.facilityData().forAdventurer() || house.category == HouseData::CATEGORY_INN;
}

std::string_view Reason(World& world, Refusal why) {
    // There is no default branch, so that a compiler can point out a new Refusal without a text.
    // The empty texts stay empty in InRed.
    switch (why) {
        case Refusal::None:
        case Refusal::NoChip:
        case Refusal::CannotEvolve:
            return "";
        case Refusal::IsImproved:
            return "レベルアップ中は建てられません";
        case Refusal::BuildingSite:
            return "もう工事が始まっています";
        case Refusal::NoFloor:
        case Refusal::NoPlot:
            return "家の中に置くものです";
        case Refusal::HouseUnfinished:
            return "この家はまだできていません";
        case Refusal::NoDoorYet:
            return "この家には、まず玄関がいります";
        case Refusal::OutsideRealm:
            return "そこはまだもやの中です";
        case Refusal::Occupied:
            return "ほかの物があります";
        case Refusal::NotCleared:
            return "先に撤去してください";
        case Refusal::SameAlready:
            return "もう同じ物があります";
        case Refusal::Water:
            return "水の上には置けません";
        case Refusal::NoWater:
            return "水の上に置くものです";
        case Refusal::NoSoil:
            return "この地面には置けません";
        case Refusal::OutsideTown:
            return world.system<TownSystem>().townsCount() > 0 ? "街の領域外です"
                                                               : "まだ街はありません";
        case Refusal::AlreadyExpanded:
            return "同じ役目の物に近すぎます";
        case Refusal::InsideTown:
            return "もう街の中です";
        case Refusal::NoGround:  // beyond the map
        case Refusal::TooNearTheEdge:
            return "島のはしに近すぎます";
        case Refusal::TooNearTheMist:
            return "もやに近すぎます";
        case Refusal::OutsidePlot:  // only a front door has to be on a certain plot
        case Refusal::NoEntranceHere:
            return "壁か防壁に付けるものです";
        case Refusal::BesideEntrance:
            return "隣に戸があります";
        case Refusal::NoWall:
            return "ここには中の壁がありません。<br>じゅうたんに壁がつきます";
        case Refusal::NoBarrier:
            return "防壁と防壁の間に付けます";
        case Refusal::GapInBarrier:
            return "先にすきまを防壁でふさぎます";
        case Refusal::OnPlot:
            return "敷地には家と家具だけです";
        case Refusal::HouseTooSmall:
            return "もっと広い家がいります";
        case Refusal::NoShop:
            return "お店に置くものです";
    }
    return "";
}

std::string InRed(std::string_view text) {
    // An empty text gets no tags. Callers take an empty string as no trouble, and a pair of tags
    // around nothing would count as one.
    return text.empty() ? "" : fmt::format("<co=ff0000>{}</co>", AppData::LT(text));
}

// Where the player gets each type of point; index: type
constexpr std::string_view kSources[] = {"",
                                         "茂みと探検で手に入ります",
                                         "木とやなぎ畑で取れます",
                                         "畑と木の実で取れます",
                                         "岩と鉱山で取れます",
                                         "歌う岩とヘザー畑で取れます"};

}  // namespace

// What is wrong with the place or with the price
std::string ChipPlaceSystem::Trouble() const {
    // A path that has just begun on an older piece can go on from there.
    bool begins = drags_ && ghost_.cells.size() == 1;
    // Only the first match is shown. Refusals come before the house, the house before the price,
    // and hints that need an affordable price come last.
    Refusal why = ghost_.WhyNot();
    if (ShowsNewPiece()) return "";
    if (why == Refusal::Occupied && chip_->type == Chip::TYPE_DOOR)
        return InRed("その壁のそばに家具があります");
    if (why != Refusal::None && !(begins && why == Refusal::SameAlready))
        return Explain(world_, why, ghost_.Refused()->at);
    if (ExceedsWarehouses())
        return InRed(drags_ ? "この街のランクには広すぎます" : "先に街のランクを上げましょう");
    if (chip_->type == Chip::TYPE_ENTRANCE && IsWalledIn(end_))
        return AsWarning("戸の前に物があります。<br>人は柵をまたいで入ります");
    if (std::string elsewhere = ExplainHouse(world_, end_, *chip_); !elsewhere.empty())
        return elsewhere;
    // Without a gate it would be of no use: DrawPopup says so, before the player pays for it.
    if (LacksGate(world_, end_, *chip_)) return "";
    // Once the piece is laid out, the price is for all its cells; before that it is for one.
    std::string shortage = ExplainShortage(IsLaid() ? ghost_.CellCount() : 1, *chip_);
    auto isOutside = [&](const Mark& cell) {
        return world_.system<TownSystem>().IsOutOfTownTerritory(cell.at.x, cell.at.y);
    };
    if (shortage.empty() && chip_->category == Chip::CATEGORY_RECLAIM &&
        std::ranges::any_of(ghost_.cells, isOutside))
        return AsWarning("街の外なので<br>まだ何も建てられません");
    // The player has read the rest at the first corner.
    if (drags_) return shortage.substr(0, shortage.find("<br>"));
    // These hints are left out while a path is drawn, as that case has returned above. Each needs
    // an empty shortage, because it would otherwise hide the missing points.
    if (const auto& towns = world_.system<TownSystem>(); chip_->needsConstruction() &&
                                                         shortage.empty() && towns.currentTown() &&
                                                         towns.residentsCount() == 0)
        return AsWarning("建てる人がまだ住んでいません");
    if (shortage.empty() && chip_->facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND) &&
        !GivesNewLand(world_, *chip_, ghost_.area))
        return AsWarning("ここでは街は広がりません");
    return shortage;
}

// Unlike InRed this does not test for an empty text, so callers have to pass one that says
// something.
std::string ChipPlaceSystem::AsWarning(std::string_view text) {
    return fmt::format("<co=b06000>{}</co>", AppData::LT(text));
}

std::string ChipPlaceSystem::Explain(World& world, Refusal why, Location at) {
    const Entity* there = MapSystem::GetMapChip(world, at.x, at.y, true);
    // An empty store looks like a floor.
    if (why == Refusal::Occupied && IsAlive(there) && there->hasFacility())
        return InRed(AppData::LT("<0>があります", AppData::LT(there->mapChip().GetData().name)));
    if (why == Refusal::NotCleared && IsAlive(there))  // paths in sand hardly show
        return InRed(fmt::format("{}: {}", AppData::LT(there->mapChip().GetData().name),
                                 AppData::LT(Reason(world, why))));
    return InRed(Reason(world, why));
}

// Signposts reach other signposts, gates and air depots; chips that start from the barrier reach
// only barrier entrances. Any other chip gets an empty list without a search.
Entities ChipPlaceSystem::GoalsInReach(World& world, Location at, const Chip& chip) {
    if (chip.category == Chip::CATEGORY_SIGNBOARD) return Around(world, at, chip, kReached);
    return LeadsFromBarrier(chip) ? Around(world, at, chip, kBarrierEntrance) : Entities{};
}

bool ChipPlaceSystem::LacksGate(World& world, Location at, const Chip& chip) {
    return LeadsFromBarrier(chip) && Around(world, at, chip, kBarrierEntrance).empty();
}

std::string ChipPlaceSystem::ExplainHouse(World& world, Location at, const Chip& chip,
                                          const Entity* carried) {
    const Entity* land = LandSystem::GetLandHits(world, at.x, at.y);
    if (!land) return "";
    if (LandSystem::IsSpareBed(land->land(), chip, carried)) {
        // A lodger's bed is named only if one has been found by the player; otherwise the text
        // stays at one line.
        const Chip* lodgers = Data::mapChipData.First([](const Chip& bed) {
            return bed.category == Chip::CATEGORY_BED && bed.isFound() &&
                   bed.facilityData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE);
        });
        std::string text = AsWarning(AppData::LT("家主のベッドはもうあります"));
        return lodgers ? text + "<br>" + AppData::LT("下宿人には：<0>", AppData::LT(lodgers->name))
                       : text;
    }
    if (IsFullFor(land->land(), chip, carried))
        return AsWarning(Reason(world, Refusal::HouseTooSmall));
    // A fitting chip gets a remark only if it is a second one of a kind that is used once. Below
    // this line the chip is of no use in this house.
    if (IsOfUseIn(land->land().houseData(), chip))
        return IsSecond(land->land(), chip, carried)
                   ? AsWarning(AppData::LT("この家にはもうあります"))
                   : "";
    if (chip.category == Chip::CATEGORY_REGISTER) return AsWarning(Reason(world, Refusal::NoShop));
    constexpr size_t kMost = 2;  // there is no room for more
    List<std::string> right;
    for (const HouseData& house : Data::houseData)
        if (IsOfUseIn(house, chip)) right.push_back(AppData::LT(house.name));
    if (right.empty()) return "";
    // Two names and then the dots: four houses A, B, C and D become A / B / ….
    if (right.size() > kMost) right.resize(kMost), right.push_back("…");
    return AsWarning(AppData::LT("<0>に置くものです", StringUtil::Join(" / ", right)));
}

std::string ChipPlaceSystem::ExplainShortage(int cells, const Chip& chip) {
    for (const Cost& cost : GetCosts(cells, chip)) {
        // Passes over costs that are covered and those in another currency; only the first type of
        // point that is short is named.
        if (AppData::CheckCost(cost) || cost.Currency != AppData::CURRENCY_POINT) continue;
        std::string missing =
            AppData::LT("<0>が足りません", AppData::LT(Param::Names[cost.PointType]));
        // The cast turns a negative type into a huge number, so this one test catches both ends
        // and the index below stays in range. Types beyond the table get no second line.
        if (size_t(cost.PointType) >= std::size(kSources)) return InRed(missing);
        return InRed(missing) + "<br>" + AppData::LT(kSources[size_t(cost.PointType)]);
    }
    return "";
}

void ChipPlaceSystem::DrawPopup(Graphics& g, World& world, int xi, int yi, const Chip& chip,
                                int frame, bool isRangeMode, std::string_view trouble) {
    std::string name = AppData::LT(chip.name), line = AppData::LT(chip.GetExplain());
    if (chip.type == Chip::TYPE_ROAD) {
        line = AppData::LT(isRangeMode ? "どこまで敷きますか" : "どこから敷きますか");
        // While a path is drawn, a trouble of one line takes the second line, so the question
        // moves up in place of the name. A trouble with its own line break leaves the name as it
        // is.
        if (isRangeMode && !trouble.empty() && trouble.find("<br>") == trouble.npos) name = line;
    }
    // Trouble wins over the popup's own remarks. Those are for signposts with no other near and
    // for chips that lack a gate, where Trouble returns an empty text on purpose.
    if (!trouble.empty())
        line = trouble;
    else if (chip.category == Chip::CATEGORY_SIGNBOARD &&
             Around(world, {xi, yi}, chip, kSignposts).empty())
        line = AppData::LT("<co=ff0000>近くに看板がありません</co>");
    else if (LacksGate(world, {xi, yi}, chip))
        line = AppData::LT("<co=ff0000>近くに防壁玄関がありません</co>");
    DrawAssistPopup(g, frame, fmt::format("{}<br>{}", name, line));
}

}  // namespace game
