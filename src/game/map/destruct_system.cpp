/*
 * Turns the cursor position into a removal, asks before something is lost, and carries it out. On
 * each update LookUnderCursor picks a chip and its area, Update sorts the area into cells_, gates_
 * and sites_ and decides allowed_, and Select acts on these fields when the key is pressed. A chip
 * laid in rows takes two presses: the first fixes start_ and sets drags_, the second clears the
 * removable cells up to end_. Dialogs call Destruct from their callbacks, which read the same
 * fields, so these must still describe the choice when the answer comes.
 */
#include "game/map/destruct_system.h"

#include <algorithm>
#include <iterator>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "base/string_util.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/material_system.h"
#include "game/economy/research_system.h"
#include "game/economy/stamina_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/animal_system.h"
#include "game/town/coin_system.h"
#include "game/town/define.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/cell_marks.h"
#include "game/view/game_view.h"
#include "game/view/library_texts.h"
#include "game/view/touched_building.h"

// The edit mode that removes things.
namespace game {
namespace {

using Chip = MapChipData;

// The first cell of the block that contains `to`. Blocks lie side by side, the first one at `from`.
int FirstOfBlock(int from, int to, int size) {
    // C++ gives the remainder the sign of the dividend, so a `to` before `from` needs one size
    // added. With from 10, to 8 and size 3 the remainder is -2, which becomes 1, and the block
    // starts at 7.
    int inside = (to - from) % size;
    return to - (inside < 0 ? inside + size : inside);
}

// The number of goods in the yards on these cells that do not fit into the other ones of the town.
int GoodsWithoutRoom(World& world, const std::vector<Location>& cells) {
    const Entity* yard = MapSystem::GetMapChip(world, cells[0].x, cells[0].y, true);
    const FacilityComponent* facility = IsAlive(yard) ? yard->findFacility() : nullptr;
    int goods = 0;
    if (facility)
        for (const Entity* e :
             world.system<WarehouseSystem>().Warehouses(facility->belongTown, Param::Item)) {
            int held = Param::GetValue(e, Param::Item);
            // A yard that goes adds all it holds, one that stays subtracts its free space. With 30
            // goods in the removed yard and 50 of 70 in another, 30 - 20 leaves 10 without room.
            // The sum is negative when there is room to spare, so callers test for more than 0.
            goods += Contains(cells, At(*e)) ? held : held - Param::GetMaxValue(e, Param::Item);
        }
    return goods;
}

Entity* OrderAt(World& world, Location at) {
    return ConstructionSystem::FindOrder(DestructSystem::GetTopChip(world, at.x, at.y));
}

// What the stores of the town cannot take back
std::string WithoutRoom(const std::vector<Cost>& price) {
    List<std::string> goods;
    for (const Cost& cost : price) {
        // Only the part above the maximum counts: with 90 points of at most 100, a refund of 25
        // gives 15. A refund that fits gives 0 or less and is not listed.
        int rest =
            AppData::GetPoint(cost.PointType) + cost.Value - AppData::GetMaxPoint(cost.PointType);
        if (rest > 0)
            goods.push_back(fmt::format("{} {}", AppData::LT(Param::Names[cost.PointType]), rest));
    }
    return StringUtil::Join(", ", goods);
}

// The person or the monster that sleeps there
std::string TenantOf(const Entity& thing) {
    const FacilityComponent* bed = thing.findFacility();
    Entity* first = bed && bed->GetData().forMonster() ? thing.facility().GetFirstStaff() : nullptr;
    return IsAlive(first) && first->hasMonster() ? AppData::LT(first->monster().data().name)
                                                 : DestructSystem::SleeperIn(&thing);
}

// Whether it is the last piece of a kind that the shop around it needs.
bool StopsShop(const Entity& thing) {
    const Entity* land = LandSystem::GetLandHits(thing.world(), thing.cell());
    if (!land || thing.mapChip().GetData().type != Chip::TYPE_FURNITURE) return false;
    const LandComponent& plot = land->land();
    const HouseData& house = plot.houseData();
    if (house.regiId == -1) return false;
    int category = thing.mapChip().GetData().category;
    auto isSuch = [&](const Chip* chip) { return chip && chip->category == category; };
    // Pieces are compared by category and not by id, so another model of the same category keeps
    // the shop going. Two living pieces of it on the plot make the answer false.
    int needed[] = {house.regiId, house.shelfId, house.studioId, house.storageId};
    return std::ranges::any_of(needed,
                               [&](int id) { return isSuch(Data::mapChipData.Find(id)); }) &&
           std::ranges::none_of(plot.furnitures, [&](const Entity* e) {
               return e != &thing && IsAlive(e) && isSuch(&e->mapChip().GetData());
           });
}

// What else changes for the town without it
std::string EffectOfLoss(const Entity& thing) {
    if (std::string sleeper = TenantOf(thing); !sleeper.empty())
        return AppData::LT("<0>さんが寝る所です", sleeper);
    return StopsShop(thing) ? AppData::LT("これがないと、店が止まります") : "";
}

}  // namespace

std::string DestructSystem::SleeperIn(const Entity* bed) {
    if (!IsAlive(bed) || !bed->hasFacility() ||
        bed->mapChip().GetData().category != Chip::CATEGORY_BED)
        return "";
    Entities sleepers = bed->facility().EnumerateAssignedStaffs();
    bool isPerson = !sleepers.empty() && IsAlive(sleepers[0]) && sleepers[0]->hasHuman();
    return isPerson ? sleepers[0]->human().name : "";
}

// Forgetting the choice makes the next Look search again, even if the cursor has not moved since
// the mode was left.
void DestructSystem::OnEnabled() {
    BaseCursorSystem::OnEnabled();
    OnlyPoint(true);
    choice_.Forget();
    dir_ = frame_ = 0;
    drags_ = false;
}

void DestructSystem::OnDisabled() {
    BaseCursorSystem::OnDisabled();
    chip_ = nullptr;
    drags_ = false;
}

// Free cells are struck out, and the rest must be nothing but tall grass. A place of 2 x 2 with
// three free cells and one of grass is kept in site_. If another cell is taken by something else,
// or if none is taken, site_ is emptied.
void DestructSystem::SeekRoom(const Rect& site, const std::function<bool(Location)>& isFree) {
    std::vector<Location> taken = CellUtil::GetRange(site, Direction::DOWN);
    std::erase_if(taken, isFree);
    bool lacksOnlyGrass = !taken.empty() && std::ranges::all_of(taken, [&](Location at) {
        return IsTallGrass(world_, at);
    });
    site_ = lacksOnlyGrass ? site : Rect{};
}

Entity* DestructSystem::ThingAt(World& world, const Vector2D<int>& point) {
    if (Entity* seen = BuildingSeenAt(world, point)) return seen;
    Location cell = TouchedCell(world, point);
    return GetTopChip(world, cell.x, cell.y);
}

Entity* DestructSystem::Choice::Look(World& world) {
    Pos cursor = GameForm::GetCursor();
    // std::exchange comes first so that at_ follows the cursor in every case. A new search is made
    // when the cursor has moved or the remembered thing has died, for example after its removal.
    if (std::exchange(at_, cursor) != cursor || !IsAlive(thing_)) thing_ = ThingAt(world, cursor);
    return thing_;
}

bool DestructSystem::IsSelected(const Vector2D<int>& point) const {
    if (drags_) return BaseCursorSystem::IsSelected(point);
    const Entity* thing = ThingAt(world_, point);
    // The cell of the thing is compared, not the one touched, because the upper part of a tall
    // building is drawn over the cells behind it. With nothing there, (-1, -1) stands for no cell.
    Location cell = IsAlive(thing) ? At(*thing) : Location{-1, -1};
    return GetDragRect().Contains(cell.x, cell.y);
}

// Several pieces only go at their far end. All other touches move that end.
bool DestructSystem::Confirms(const Vector2D<int>& point) const {
    if (!drags_ || !chip_) return IsSelected(point);
    Rect last = Footprint::Alone(*chip_, end_, dir_);
    const Entity* thing = ThingAt(world_, point);
    Location cell = TouchedCell(world_, point);
    return last.Contains(cell.x, cell.y) ||
           (IsAlive(thing) && last.Contains(At(*thing).x, At(*thing).y));
}

// Selects the whole building, also if only one of its cells was touched.
void DestructSystem::LookUnderCursor() {
    end_ = cursorLocation();
    // During a drag the kind comes from the cell where it began, so the cursor may pass over other
    // things without changing what is removed.
    const Entity* chip = drags_ ? GetTopChip(world_, start_.x, start_.y) : choice_.Look(world_);
    dir_ = 0;
    chip_ = nullptr;
    houseSite_ = nullptr;
    if (!IsAlive(chip) || !chip->hasMapChip()) return;
    if (!drags_) end_ = At(*chip);
    Location at = drags_ ? start_ : end_;
    const Entity* order = ConstructionSystem::FindOrder(chip);
    if (!order && !drags_) houseSite_ = LandSystem::FindHouseSite(world_, chip->cell());
    chip_ = &ConstructionSystem::KindOf(*chip);
    // Three sources set the area, each replacing the one before: the single cell, then the rect of
    // the order or else of the chip, then the plot of a house that is not built yet.
    area_ = {at.x, at.y, 1, 1};
    if (const auto* rect = (order ? order : chip)->findMapChipRect()) area_ = rect->ToRect();
    if (houseSite_) area_ = houseSite_->land().ToRect();
    // Only the kind is exchanged; area_ stays on the floor. Destruct then sees TYPE_DOOR and calls
    // RemoveDoor for that cell instead of DestructChip.
    if (!drags_ && chip_->type == Chip::TYPE_FLOOR)  // a door in its walls goes first
        if (auto doors =
                ChipPlaceSystem::DoorsOf(Deref(MapSystem::GetMapChip(world_, at.x, at.y, false)));
            !doors.empty())
            chip_ = doors[0].chip;
    if (!drags_) return;
    // Chips wider than one cell are removed in whole blocks counted from start_. With start_.x 4,
    // the cursor at 9 and a unitWidth of 2, end_.x becomes 8, the first cell of the third block.
    end_ = {FirstOfBlock(start_.x, end_.x, chip_->unitWidth),
            FirstOfBlock(start_.y, end_.y, chip_->unitHeight)};
    area_ = Footprint::Laid(*chip_, start_, end_, dir_);
}

void DestructSystem::Update(int) {
    frame_ = (frame_ + 1) % INT32_MAX;
    FollowCursor();
    world_.system<TownSystem>().SelectCurrentTown(GameForm::GetCursor());
    LookUnderCursor();
    cells_.clear();
    if (chip_) cells_ = CellUtil::GetRange(area_, Direction::DOWN);
    auto stays = [&](Location at) {
        return WhyNot(world_, at.x, at.y, chip_, drags_) != Objection::None;
    };
    // Gates are searched in the full area, so this comes before cells_ is thinned out. Each is
    // judged by its own kind, because chip_ is the barrier beside it.
    gates_.clear();
    if (drags_ && chip_->type == Chip::TYPE_BARRIER)
        std::ranges::copy_if(cells_, std::back_inserter(gates_), [&](Location at) {
            const Entity* gate = GetTopChip(world_, at.x, at.y);
            if (!IsAlive(gate)) return false;
            const Chip& data = gate->mapChip().GetData();
            return data.type == Chip::TYPE_BARRIER_ENTRANCE &&
                   WhyNot(world_, at.x, at.y, &data) == Objection::None;
        });
    // A drag passes over cells that cannot be cleared. A single choice keeps them, so that the
    // check of cells_[0] below can refuse it and give the reason.
    if (drags_) std::erase_if(cells_, stays);
    sites_.clear();
    std::ranges::copy_if(cells_, std::back_inserter(sites_),
                         [&](Location at) { return OrderAt(world_, at) != nullptr; });
    // An unbuilt house can be called off without asking WhyNot. Otherwise the first cell answers
    // for the whole choice; in a drag the cells left have passed already, so one of them is
    // enough.
    allowed_ = houseSite_ || (!cells_.empty() && !stays(cells_[0]));
    // The text is renewed only after a refusal, so it may be out of date while allowed_ is true;
    // Draw shows it only when allowed_ is false. If a drag has no cell left, end_ supplies the
    // reason.
    if (Location at = cells_.empty() ? end_ : cells_[0]; !allowed_)
        whyNot_ = Explain(world_, at.x, at.y, WhyNot(world_, at.x, at.y, chip_, drags_));
    rests_ = std::max(rests_ - 1, 0);
    // Destruct sets rests_ after this countdown, so with a start value of 10 the next nine updates
    // ignore a press on an area that holds removed_. A press elsewhere works at once.
    bool isDoubleTap = rests_ > 0 && area_.Contains(removed_.x, removed_.y);
    if (chip_ && Canvas::GetInstance().CheckKeyPulse(KEY_SELECT) && !isDoubleTap) Select();
}

void DestructSystem::Select() {
    // The first press on a chip laid in rows removes nothing, it only fixes one end. If the chip
    // may not go, the press falls through to CheckDestruct, which tells the player why.
    if (!drags_ && allowed_ && !houseSite_ && Footprint::IsLaid(*chip_)) {
        start_ = {area_.x, area_.y};
        drags_ = true;
        PointAt(start_);  // a touch on its upper half lies over the cell behind it
        return;
    }
    // cells_ is empty when a drag left nothing to clear. The far end is then checked, so that the
    // toast has a cell to give a reason for.
    Location at = cells_.empty() ? end_ : cells_[0];
    if (!houseSite_ && !CheckDestruct(world_, at.x, at.y, chip_, drags_, true)) return;
    bool isOrder = IsOrder();
    if (chip_->category == Chip::CATEGORY_ENEMY_GENERATOR && !isOrder &&
        !chip_->facilityData().infiniteStock())
        return AskForRefund();
    if (chip_->category == Chip::CATEGORY_COIN_BOX && !isOrder) {
        const Entity& box = Deref(MapSystem::GetMapChipBuild(world_.map(), at.x, at.y));
        if (int coins = CoinSystem::GetDeposit(box); coins > 0) return AskAboutCoins(coins);
    }
    // What is lost on the cells comes first; the refund of orders is looked at only if nothing is.
    std::string lost = isOrder ? "" : LostOn(world_, cells_);
    if (lost.empty()) lost = WithoutRoom(GetPrice());
    if (!lost.empty()) return AskAboutLoss(lost);
    Destruct(true);
    // Only now, because Destruct passes drags_ on as rangeMode, which decides whether all chips go
    // back into the stock or just one.
    drags_ = false;
}

void DestructSystem::Destruct(bool addStock) {
    for (Location at : cells_)  // the energy in a wind pump is not lost
        world_.system<StaminaSystem>().CollectStaminaFrom(
            MapSystem::GetMapChip(world_, at.x, at.y, true), true, false);
    std::vector<Location> built = cells_;
    std::erase_if(built, [&](Location at) { return std::ranges::count(sites_, at) > 0; });
    bool isOrder = IsOrder();
    for (Location at : sites_)  // the first of them removes the whole site
        if (Entity* order = OrderAt(world_, at)) ConstructionSystem::CallOff(*order);
    if (houseSite_)
        world_.system<LandSystem>().CallOffHouse(*houseSite_);
    else if (!built.empty() && chip_->type == Chip::TYPE_DOOR)
        RemoveDoor(world_, built[0]);
    else if (!built.empty())
        DestructChip(world_, {.xi = built[0].x,
                              .yi = built[0].y,
                              .range = built,
                              .smoke = true,
                              .playSe = true,
                              .rangeMode = drags_,
                              .addStock = addStock,
                              .carpets = true});
    // Each gate needs a call of its own, because the cell given as xi and yi decides what goes
    // into the stock. playSe stays off, so a row with several gates does not repeat the sound.
    for (Location at : gates_)
        DestructChip(world_, {.xi = at.x, .yi = at.y, .smoke = true, .addStock = addStock});
    OnlyPoint(true);  // the next touch must not remove what stands behind it
    rests_ = GameView::kDoubleTap;
    removed_ = cells_[0];
    if (chip_->type != Chip::TYPE_ENTRANCE || isOrder) return;
    // The fence of the plot is closed again. If this was the last door, the player can add another.
    for (Location at : cells_)
        ChipPlaceSystem::PlaceChip(world_, {.xi = at.x,
                                            .yi = at.y,
                                            .chip = Chip::FirstDataTypeOf(Chip::TYPE_LAND_BOUNDARY),
                                            .range = {at},
                                            .constructEnd = true});
}

// sites_ is drawn from cells_, so equal sizes mean that each cell holds an order. One built cell
// among them makes the answer false.
bool DestructSystem::IsOrder() const { return houseSite_ || sites_.size() == cells_.size(); }

std::vector<Cost> DestructSystem::GetPrice() const {
    if (houseSite_) {
        const List<Cost>& price = houseSite_->land().houseData().Costs();
        return {price.begin(), price.end()};
    }
    std::vector<Cost> price;
    Entities orders;
    for (Location at : sites_) {
        Entity* order = OrderAt(world_, at);
        // A site of 2 x 2 cells yields the same order four times, but its price counts once.
        if (!AddIfNotContains(orders, order)) continue;
        for (const Cost& cost : ConstructionSystem::PriceOf(*order)) {
            // Equal kinds are added up, because WithoutRoom compares each entry with the room
            // left. With room for 8, two entries of 5 would both seem to fit, while their sum of
            // 10 shows that 2 are lost.
            auto same = std::ranges::find(price, cost.PointType, &Cost::PointType);
            if (same == price.end())
                price.push_back(cost);
            else
                same->Value += cost.Value;
        }
    }
    return price;
}

// Some things do not go back into the stock, unless the player pays for it.
void DestructSystem::AskForRefund() {
    constexpr int kPrice = Define::ENEMY_GENERATOR_DIA_COST_OF_DESTRUCT_WITH_STOCK;
    // The numbers match the order of the two buttons in the text below, which a tab separates.
    enum { kLose, kKeep };
    std::string buttons =
        fmt::format("{}\t<po=lm><si=9><bo=fefefe>{}</bo></si>&<po=rm><pic=money>{}", "撤去",
                    AppData::LT("手元に戻す"), Lib::NumToPic(kPrice, "num_m_02"));
    // The dialog callback takes a copy of this, as the local is gone by the time the player
    // answers.
    auto keep = [this] {
        Destruct(true);
        return true;
    };
    AppData::Push(MakeDialog(
        AppData::LT("<0>を撤去しますか?<br>※撤去すると失います", chip_->name), buttons,
        [this, keep](int answer) {
            if (answer == kLose) Destruct(false);
            if (answer == kKeep)
                AppData::Push(CreatePayCost(keep, {{kPrice, AppData::CURRENCY_COIN, 0}}));
        }));
}

// Answers with the first loss it finds, in this order: research points, then each thing inside,
// and last the number of goods for sale.
std::string DestructSystem::LostWith(const Entity& building) {
    if (!building.hasMapChip() || !building.hasCell()) return "";
    World& world = building.world();
    if (const Research* study = world.system<ResearchSystem>().SearchFacilityResearch(building);
        study && study->points && std::ranges::any_of(*study->points, std::identity()))
        return AppData::LT("研究の材料");
    int category = building.mapChip().GetData().category;
    bool shows = category == Chip::CATEGORY_EXHIBITION_SHELF;
    bool farmTakes = MonsterSystem::isMonsterFarmAvailable() &&
                     world.system<MonsterSystem>().hasMonsterFarmVacancy();
    Entities inside = building.cell().children;
    if (const FacilityComponent* facility = building.findFacility())
        std::ranges::copy(facility->EnumerateAssignedStaffs(), std::back_inserter(inside));
    int forSale = 0;
    for (const Entity* e : inside) {
        if (!IsAlive(e)) continue;
        // Goods are only added up here; a monster, a piece or an egg found later still returns its
        // own name instead of the number.
        if (Chip::IsShelfForStore(category) && e->hasStock()) forSale += e->stock().num;
        if (e->hasMonster() && (shows || (e->hasAlly() && !farmTakes)))
            return AppData::LT(e->monster().data().name);
        if (const auto* piece =
                shows && e->hasProduct() ? e->product().GetData<CollectionData>() : nullptr)
            return AppData::LT(piece->name);
        if (e->hasEgg() && e->egg().isGrowing()) return AppData::LT(e->egg().data().name);
    }
    return forSale > 0 ? AppData::LT("アイテム<0>個", forSale) : "";
}

// The building on the first cell has priority, then the animals, then the goods. cells must not be
// empty.
std::string DestructSystem::LostOn(World& world, const std::vector<Location>& cells) {
    const Entity* top = GetTopChip(world, cells[0].x, cells[0].y);
    std::string lost = IsAlive(top) ? LostWith(*top) : "";
    Entities animals;  // of a pasture
    for (Location at : cells)
        if (Entity* animal = world.system<AnimalSystem>().GetKeptAnimal(at))
            animals.push_back(animal);
    if (!animals.empty() && lost.empty())
        lost = animals.size() > 1 ? AppData::LT("動物<0>匹", animals.size())
                                  : AppData::LT(animals[0]->monster().data().name);
    int goods = GoodsWithoutRoom(world, cells);
    return goods > 0 && lost.empty() ? AppData::LT("アイテム<0>個", goods) : lost;
}

std::string DestructSystem::QuestionFor(const Entity& thing, const std::string& lost) {
    std::string name = ConstructionSystem::NameOf(thing);
    if (const auto* facility = thing.findFacility(); facility && facility->level() > 1)
        name += " " + AppData::LT("Lv.<0>", facility->level());
    std::string question = AppData::LT("<0>を撤去しますか?", name);
    if (!lost.empty()) return question + "<br>" + AppData::LT("<0>は戻ってきません", lost);
    std::string effect = EffectOfLoss(thing);  // the thing itself comes back, but not its price
    if (effect.empty() && !ChipPlaceSystem::GetCosts(1, thing.mapChip().GetData()).empty())
        effect = AppData::LT("使った材料は戻ってきません");
    return effect.empty() ? question : question + "<br>" + effect;
}

void DestructSystem::AskAboutLoss(const std::string& lost) {
    const Entity& top = Deref(GetTopChip(world_, cells_[0].x, cells_[0].y));
    AppData::Push(MakeDialog(QuestionFor(top, lost), "いいえ\tはい", [this](int answer) {
        if (answer == 1) Destruct(true);
        // Destruct comes first because it reads drags_. The drag also ends when the answer is no.
        if (std::exchange(drags_, false)) OnlyPoint(true);  // the cursor is at the other end
    }));
}

// Coins are lost with their box, because nobody carries them to another one.
void DestructSystem::AskAboutCoins(int coins) {
    AppData::Push(MakeDialog(AppData::LT("<0>を撤去しますか?<br>中の<1>枚もなくなります",
                                         chip_->name, AppData::Comma(coins)),
                             "いいえ\tはい", [this](int answer) {
                                 if (answer == 1) Destruct(true);
                             }));
}

void DestructSystem::Draw(Graphics& g) {
    if (!chip_) return DrawAssistPopup(g, frame_, AppData::LT("何を撤去しますか?"));
    bool isChosen = drags_ || !onlyPoints();  // the middle of the view is no choice
    if (isChosen) {
        bool isLaid = Footprint::IsLaid(*chip_);
        auto [x, y] =
            ButtonPoint(world_, area_, isLaid ? world_.map().stepZ : 0, isLaid ? kBesideLine : 0);
        DrawButtons(g, x, y, allowed_);
    }
    std::string text = AppData::LT(drags_ ? "どこまで撤去しますか?" : "何を撤去しますか?");
    if (isChosen && allowed_) {
        const Entity* top = GetTopChip(world_, cells_[0].x, cells_[0].y);
        bool grows = IsAlive(top) && MaterialSystem::HasNatureChild(*top);
        std::string name =
            AppData::LT(houseSite_ ? houseSite_->land().houseData().name : chip_->name);
        text += "<br>" + (grows ? AppData::LT("<0>と生えている物", name) : name);
    } else if (isChosen && !drags_) {
        text += "<br>" + whyNot_;
    }
    DrawAssistPopup(g, frame_, text);
}

void DestructSystem::DrawDynamic(Graphics& g) {
    // The marks are drawn while at least one cell still has grass. Once the last of it has gone
    // they vanish without site_ being cleared.
    std::vector<Location> site = CellUtil::GetRange(site_, Direction::DOWN);
    auto isGrass = [&](Location at) { return IsTallGrass(world_, at); };
    if (std::ranges::any_of(site, isGrass))
        for (Location at : site) {
            auto [x, y] = GroundPoint(world_, at);
            DrawMark(g, x, y, isGrass(at) ? CellMark::Blocked : CellMark::Free);
        }
    if (!allowed_ || (onlyPoints() && !drags_)) return;
    DrawPick(g, world_, cells_, frame_);
    DrawPick(g, world_, gates_, frame_);
}

}  // namespace game
