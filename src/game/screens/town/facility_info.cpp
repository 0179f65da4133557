/*
 * Draws an information window about one building, which changes nothing except that a town hall
 * lets the player rename its town. CreateFacilityInfo picks one of two screens; for buildings
 * other than town halls, ModeOf chooses a pair of functions, one for the line under the title and
 * one for the body, and FacilityInfo calls them on each draw. The values are read from components
 * and data tables while drawing, so they follow changes while the window is open. Missing stock or
 * goods appear as zero or as none.
 */
#include <algorithm>

#include "game/ai/shop.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/screens/people/name_panels.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/facility_boxes.h"
#include "game/screens/widgets/town_overview.h"
#include "game/town/land_system.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kX = 11, kY = 47;  // of the body

const MapChipData& ChipOf(const Entity& facility) { return facility.mapChip().GetData(); }

// ---- The line under the title with the place of the building

int DrawName(Graphics& g, const Entity& facility) {  // returns the free width beside it
    // The name may use 204, and what it leaves is the room for the place at the right. The result
    // is at least 1: a name of width 150 leaves 54, one of 210 leaves 1 instead of -6.
    return std::max(204 - DrawFacilityNameAndLevel(g, kX + 2, 31, facility), 1);
}
void DrawOutdoor(Graphics& g, const Entity& facility) {
    // The name must be drawn first, because its width sets the room for the town's name at the
    // right.
    int room = DrawName(g, facility);
    DrawFacilityTownName(g, kX + 211, 31, room, facility);
}
void DrawIndoor(Graphics& g, const Entity& facility) {
    int room = DrawName(g, facility);
    DrawFacilityHouseName(g, kX + 211, 31, room, facility);
}

// ---- Its effects

void DrawExplanation(Graphics& g, const Entity& facility) {
    g.PushFont(10);
    TextLayout::Draw(g, Language::LT(ChipOf(facility).GetExplain()), kX + 106, kY + 1, 106, 51,
                     AppData::ColorBrown, 4, kMiddle);
    g.PopFont();
}

// Rows are 18 apart, so row 0 is at y 102 and row 2 at 138. The name is translated here; the value
// must be ready to show.
void DrawRow(Graphics& g, int row, std::string_view name, const std::string& value) {
    g.PushFont(10);
    DrawFacilitySpecBox(g, Language::LT(name), value, kX + 2, kY + 55 + 18 * row);
    g.PopFont();
}

void DrawUse(Graphics& g, const Entity& facility) {
    constexpr int kRecovery[] = {Param::HP, Param::MP, Param::Energy};
    constexpr int kFight[] = {Param::Attack, Param::Defense, Param::Agility, Param::Luck,
                              Param::PocketMoney};
    constexpr int kWork[] = {Param::Intelligence, Param::Dexterity, Param::Gathering,
                             Param::Movement, Param::Love};
    DrawFacilityParamterList(g, kX + 107, kY + 2, facility, kRecovery);
    DrawFacilityParamterList(g, kX + 2, kY + 52, facility, kFight);
    DrawFacilityParamterList(g, kX + 107, kY + 52, facility, kWork);
}

void DrawUnuse(Graphics& g, const Entity& facility) {
    DrawExplanation(g, facility);
    DrawFacilityAroundEffectList(g, kX + 2, kY + 55, facility);
}

void DrawWarehouse(Graphics& g, const Entity& facility) {
    DrawExplanation(g, facility);
    // The dataId is taken as a warehouse id, which holds only because ModeOf sends just warehouses
    // and material places here.
    const WarehouseData& store = Data::warehouseData.Get(ChipOf(facility).facilityData().dataId);
    // The entity's own values come first, as they may differ from the table. Without them the row
    // shows 0 and the capacity from the data, for example 0/100.
    const ParameterComponent* holds = facility.findParameter();
    const Parameter* stock = holds ? holds->Get(store.materialType) : nullptr;
    DrawRow(
        g, 0, "容量",
        fmt::format("<pic={}> {}/{}", Param::PicKeys[store.materialType],
                    stock ? stock->value() : 0, stock ? stock->storedMaxValue() : store.capacity));
}

// If the price is in coins, the text names the kind of coin.
std::string PriceOf(const ProductComponent& product, const BaseData& goods) {
    auto* priced = dynamic_cast<const IPrice*>(&goods);
    std::string price = fmt::to_string(priced ? priced->GetPrice(SellTarget::Customer) : 0);
    // This check must stay before the cast: only data of the Item type are ItemData.
    if (product.dataType != DataTypes::Item) return price;
    switch (static_cast<const ItemData&>(goods).type) {
        case ItemData::TYPE_COIN_COPPER:
            return "<pic=coin_copper>" + price;
        case ItemData::TYPE_COIN_SILVER:
            return "<pic=coin_silver>" + price;
        case ItemData::TYPE_COIN_GOLD:
            return "<pic=coin_gold>" + price;
        default:
            return price;
    }
}

void DrawStore(Graphics& g, const Entity& shelf) {
    DrawExplanation(g, shelf);
    const Entity* lying = nullptr;
    for (const Entity* child : shelf.cell().children)
        if (!lying && IsAlive(child) && child->hasProduct()) lying = child;
    const ProductComponent* product = lying ? lying->findProduct() : nullptr;
    // Each lookup passes a null on to the next, so an empty shelf ends up as none, price 0 and
    // stock 0. The dynamic_cast also accepts a null pointer.
    BaseTable* table = product ? Data::GetData(product->dataType) : nullptr;
    const BaseData* goods = table ? table->Find(product->dataId) : nullptr;
    auto* named = dynamic_cast<const IName*>(goods);
    DrawRow(g, 0, "販売商品", Language::LT(named ? std::string_view(named->name) : "なし"));
    DrawRow(g, 1, "価格", goods ? PriceOf(*product, *goods) : "0");
    const StockComponent* stock = lying ? lying->findStock() : nullptr;
    DrawRow(g, 2, "在庫", fmt::format("{}/{}", stock ? stock->num : 0, Ai::RoomOn(shelf)));
}

// Guests pay more for a house whose exhibits are worth more.
void DrawGlassCase(Graphics& g, const Entity& glass) {
    DrawExplanation(g, glass);
    std::string_view name = "なし";
    int worth = 0;
    // Unlike in DrawStore, the last match wins. An animal stands here as a monster, other exhibits
    // as a product, and a product that isn't from the collection is skipped.
    for (const Entity* thing : glass.cell().children) {
        if (!IsAlive(thing)) continue;
        if (thing->hasMonster()) {
            const MonsterData& animal = thing->monster().data();
            name = animal.name, worth = animal.silverPrice;
        } else if (auto* piece =
                       thing->hasProduct() ? thing->product().GetData<CollectionData>() : nullptr) {
            name = piece->name, worth = piece->silverPrice;
        }
    }
    DrawRow(g, 0, "展示品", Language::LT(name));
    DrawRow(g, 1, "価値", fmt::to_string(worth));
}

struct Mode {
    void (*drawHeader)(Graphics&, const Entity&);
    void (*drawBody)(Graphics&, const Entity&);
};
// These have static storage, so ModeOf can return references and FacilityInfo can keep one.
constexpr Mode kOutdoorUse{DrawOutdoor, DrawUse}, kOutdoorUnuse{DrawOutdoor, DrawUnuse},
    kIndoorUse{DrawIndoor, DrawUse}, kIndoorUnuse{DrawIndoor, DrawUnuse},
    kWarehouse{DrawIndoor, DrawWarehouse}, kStore{DrawOutdoor, DrawStore},
    kGlassCase{DrawOutdoor, DrawGlassCase};

const Mode& ModeOf(const Entity& facility) {
    const MapChipData& chip = ChipOf(facility);
    // The categories are tested first, so a warehouse or shelf gets its own body even if it is
    // also marked for use. Only for the rest do the flag and the place count.
    if (chip.category == MapChipData::CATEGORY_WAREHOUSE ||
        chip.category == MapChipData::CATEGORY_MATERIAL_PLACE)
        return kWarehouse;
    if (chip.category == MapChipData::CATEGORY_EXHIBITION_SHELF) return kGlassCase;
    if (chip.category == MapChipData::CATEGORY_STORE_SHELF) return kStore;
    bool used = chip.facilityData().Check(FacilityData::FLAG_USE);
    const CellComponent& cell = facility.cell();
    // A land at this cell means that the building stands inside a house, so the header names the
    // house, not the town.
    if (LandSystem::GetLandHits(facility.world(), cell.xi, cell.yi))
        return used ? kIndoorUse : kIndoorUnuse;
    return used ? kOutdoorUse : kOutdoorUnuse;
}

// A building of a town: its picture, its place, and what it gives or stores.
class FacilityInfo final : public SubForm {
  public:
    explicit FacilityInfo(Entity& facility)
        : SubForm({.type = TYPE_FACILITY_INFO}), facility_(facility), mode_(ModeOf(facility)) {}

  private:
    void OnInit() override { AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2); }
    void OnDraw(Graphics& g) override {
        DrawWindow(g, "施設の情報", CLOSE_BUTTON);
        g.SetColor(AppData::ColorBrown);
        mode_.drawHeader(g, facility_);
        // The box is drawn before the picture and the body, which lie inside it and would be
        // covered otherwise.
        DrawBox(g, kX, kY, 213, 166, {AppData::Rgb(209, 152, 92), AppData::Rgb(252, 244, 200)});
        DrawFacilityBox(g, kX + 1, kY + 1, facility_);
        mode_.drawBody(g, facility_);
    }

    // Not owned, so the building must outlive the screen.
    Entity& facility_;
    const Mode& mode_;
};

// For a town hall the screen is about its town.
class TownhallInfo final : public SubForm {
  public:
    explicit TownhallInfo(Entity& hall)
        : SubForm({.type = TYPE_FACILITY_INFO}), hall_(hall), town_(hall.facility().belongTown) {}

  private:
    enum Button { RENAME };
    void OnInit() override { AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2); }
    void OnButton(int) override {
        // RENAME is the only button of this screen, so the number isn't checked. The town may be
        // missing or gone, so it is tested before each use here.
        if (game::IsAlive(town_)) ShowTownNameInputPanel(*town_);
    }
    void OnDraw(Graphics& g) override {
        constexpr int kRoom = 158;  // beside the cross
        std::string title = Language::LT("情報");
        if (game::IsAlive(town_)) title = NameInTitle(town_->town().name, " " + title, kRoom);
        DrawWindow(g, title, CLOSE_BUTTON);
        DrawTownOverview(g, hall_, RENAME, loopCounter_);
    }

    Entity& hall_;
    Entity* town_;
};

}  // namespace

SubFormRef CreateFacilityInfo(Entity* facility) {
    // Town halls are split off before ModeOf is reached. The facility must not be null, as it is
    // dereferenced at once.
    if (ChipOf(*facility).IsTownHall()) return std::make_shared<TownhallInfo>(*facility);
    return std::make_shared<FacilityInfo>(*facility);
}

}  // namespace game
