// Actions of the buttons above facilities.

#include "app/touch.h"
#include "base/cell_util.h"
#include "base/list_util.h"
#include "game/ai/shop.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/research.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/world.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/monsters/open.h"
#include "game/screens/online/behind_service.h"
#include "game/screens/online/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/open.h"
#include "game/screens/shops/material_shop.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "language/language.h"

namespace game {
namespace {

// An empty reference is dropped here, so the rows of the tables can pass on whatever a factory
// returns.
void Open(const SubFormRef& screen) {
    if (screen) AppData::Push(screen);
}

// The factory is a template argument, which makes each instance a plain function with the
// signature that the tables need. BehindService receives the factory itself, not a finished
// screen.
template <SubFormRef (*create)()>
SubFormRef ToNeighbours(Entity&) {
    return BehindService(create);
}

// One row for each category of building with a screen of its own. The facility is passed to every
// opener, though many ignore it.
struct SpecialFacility {
    int category;
    SubFormRef (*open)(Entity& facility);
};
template <SubFormRef (*create)()>
SubFormRef Simply(Entity&) {
    return create();
}
using Chip = MapChipData;
// ButtonOf offers the SpFacility button for chips with FLAG_AVAILABLE without looking here. A new
// category with that flag needs a row, or its button does nothing. The lambdas must not capture
// anything, since they are stored as function pointers.
constexpr SpecialFacility kSpecialFacilities[] = {
    {Chip::CATEGORY_VALUABLESHOP, Simply<CreateValuableListShop>},
    {Chip::CATEGORY_FRIEND_CENTER, ToNeighbours<CreateFriendMenu>},
    {Chip::CATEGORY_TROPHY, Simply<CreateTrophy>},
    {Chip::CATEGORY_MISSION, Simply<CreateMissionSelect>},
    {Chip::CATEGORY_BLACKSMITH,
     [](Entity&) {
         // The smith is the common item box, opened on the equipment tab in a mode of its own.
         return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP, .mode = ITEM_BOX_MODE_BLACK_SMITH});
     }},
    {Chip::CATEGORY_CAMPAIGN, Simply<CreateCampaign>},
    {Chip::CATEGORY_RANKING, ToNeighbours<CreateBattleScoreRankingSend>},
    {Chip::CATEGORY_JOB, Simply<CreateJobShopList>},
    {Chip::CATEGORY_MATRIAL_SHOP, Simply<CreateMaterialShopList>},
    {Chip::CATEGORY_TRIAL_SHOP, ToNeighbours<CreateTrialShopSelect>},
    {Chip::CATEGORY_COLOSSEUM, ToNeighbours<CreateArenaSelect>},
    {Chip::CATEGORY_INHERIT, Simply<CreateInheritSelect>},
    {Chip::CATEGORY_MONSTER_FARM, [](Entity& e) { return CreateMonsterFarmList(0, &e, nullptr); }},
    {Chip::CATEGORY_COIN_TRADE, Simply<CreateCoinTradeShop>},
    {Chip::CATEGORY_MONSTER_MIX, [](Entity&) { return CreateMonsterGrow(nullptr); }},
    {Chip::CATEGORY_MONSTER_SHOP, Simply<CreateSelectMonsterShop>},
    {Chip::CATEGORY_DUNGEON_MORVO, [](Entity& cave) { return CreateGuerrillaDungeon(&cave); }},
    {Chip::CATEGORY_DUNGEON_TOLLIVER, [](Entity& cave) { return CreateGuerrillaDungeon(&cave); }},
    {Chip::CATEGORY_DUNGEON_ENDLESS, [](Entity& cave) { return CreateEndlessDungeon(&cave); }},
    {Chip::CATEGORY_SLOT_HOUSE, Simply<CreateSlotHouse>},
    {Chip::CATEGORY_RELOCATION_SHOP, [](Entity&) { return CreateRelocationSelect(0, nullptr); }},
    {Chip::CATEGORY_EQUIP_EXCHANGE, Simply<CreateEquipExchange>},
    {Chip::CATEGORY_BUYER_SHOP, Simply<CreateBuyerShop>},
    {Chip::CATEGORY_COLLECTOR_HALL,
     [](Entity&) { return CreateCollectionList(COLLECTION_LIST_MODE_READONLY, nullptr, nullptr); }},
};

void OpenSpecialFacility(Entity& e) {
    int category = e.mapChip().GetData().category;
    if (auto* row = Search(kSpecialFacilities, category, &SpecialFacility::category))
        Open(row->open(e));
}

void OpenBelongTown(Entity& e) {
    // Without a town there is nothing to choose from.
    if (e.world().system<TownSystem>().townsCount() < 1) return;
    // ButtonOf gives this button to a warehouse without a town even if it lacks FLAG_BELONG. A
    // warehouse cannot choose a town, so the player only reads that it lies outside the town's
    // area.
    if (e.mapChip().GetData().category == Chip::CATEGORY_WAREHOUSE)
        Toast::Add(Language::LT("街の領域外です"));
    else
        Open(CreateBelongTownSelect(&e));
}

// The player pays with an item, and the whole facility can be used again.
void UnlockUseCount(Entity& e) {
    World& world = e.world();
    const FacilityComponent& facility = e.facility();
    const FacilityData& data = facility.GetData();
    // An item id of -1 means that no item unlocks this facility. The town must be alive because
    // the item comes out of its stock.
    if (data.useCountLimitUnlockItemId == -1 || !IsAlive(facility.belongTown)) return;
    ItemData& item = Data::itemData.Get(data.useCountLimitUnlockItemId);
    // The payment comes before any change to the facility, so a shortage leaves the lock as it
    // was. The message then shows the stock against the need, such as 2/5.
    if (!AppData::SubItem(facility.belongTown, item, data.useCountLimitUnlockItemNum)) {
        std::string missing = fmt::format("{} {}/{}", Language::LT(item.name),
                                          AppData::GetItemStock(facility.belongTown, item),
                                          data.useCountLimitUnlockItemNum);
        Toast::Add(Language::LT("<0>が足りません", missing), AppData::ColorAqua);
        // The hint about the material shop appears only if some shop offers this item. It is
        // placed one line of 16 below the middle of the screen.
        if (MaterialShopWith(world, item.id)) {
            constexpr int kLine = 16;
            const GameView& view = GameView::GetInstance();
            Toast::Add(Language::LT("素材ショップで買えます"), AppData::ColorAqua,
                       view.GetGameWidth() / 2, view.GetGameHeight() / 2 + kLine);
        }
        return;
    }
    Rect area = Footprint::Of(e);
    // A large facility has an entity on each of its cells, and each one has its own counter and
    // lock, so the whole footprint is visited and not only the pressed part.
    for (Location at : CellUtil::GetRange(area, Direction::DOWN)) {
        Entity* part = MapSystem::GetMapChip(world, at.x, at.y, true);
        // A cell may be empty or hold something that is no facility.
        if (!IsAlive(part) || !part->hasFacility()) continue;
        // The counter and the flag belong together: clearing the flag alone would leave the old
        // number of uses in place.
        Param::SetValue(part, Param::UseCount, 0);
        part->facility().FlagOff(FacilityComponent::FLAG_USE_COUNT_LOCK);
        // A farm also starts its picture again from the first frame.
        if (part->mapChip().GetData().category == Chip::CATEGORY_FARM) part->seb().frame = 0;
        const PositionComponent& p = part->position();
        world.CreateEffect({p.x, p.y + 10, p.z}, EffectIds::KIRAKIRA);
    }
    const PositionComponent& p = e.position();
    // Moves the lock effect from the position of the entity towards the middle of the area. The
    // inner division is of integers: a width of 1 gives no shift, 2 or 3 give half a stepX, and 4
    // gives a whole one. The height works the same way with stepZ.
    const MapComponent& map = world.map();
    world.CreateEffect({.at = {p.x + float(map.stepX * (area.width / 2) / 2), p.y,
                               p.z + float(map.stepZ * (area.height / 2) / 2)},
                        .type = EffectComponent::TYPE_HOWAN,
                        .res = AppData::RSRES_COM,
                        .seb = RESCOM_SEB_LOCK,
                        .anim = true,
                        .maxFrame = 20});
}

// Ties the id of a button to what a press does.
struct Action {
    int button;
    void (*press)(Entity& facility);
};
// Some rows test again what ButtonOf tested when it offered the button, because the facility can
// change between the drawing and the press.
constexpr Action kActions[] = {
    {ButtonIds::BelongTown, OpenBelongTown},
    {ButtonIds::Unlock, [](Entity& e) { Open(CreateFacilityLvupConfirm(&e)); }},
    {ButtonIds::Lvup, [](Entity& e) { Open(CreateFacilityLvupConfirm(&e)); }},
    {ButtonIds::UseCountUnlock, UnlockUseCount},
    {ButtonIds::Unassigned, [](Entity& e) { Open(CreateStaffAssignForm(&e)); }},
    {ButtonIds::FriendCall,
     [](Entity& e) {
         // The bed may have been taken since the button appeared.
         if (!e.facility().HasEmptyStaffSlot()) return;
         // ToNeighbours does not fit here because this factory needs the facility. The lambda
         // holds a reference to it, so the entity must live until BehindService has called the
         // lambda.
         Open(BehindService([&e] { return CreateFriendInvite(&e); }));
     }},
    {ButtonIds::Research,
     [](Entity& e) {
         // StudyIn returns a study that is still marked as running. If its time is over, the press
         // tells the results; otherwise it opens the list in the mode for skipping.
         if (const Research* study = StudyIn(e); study && study->isOver())
             e.world().system<ResearchSystem>().TellResults();
         else
             Open(CreateResearchSelect(RESEARCH_ORDER_MODE_SKIP));
     }},
    {ButtonIds::SpFacility, OpenSpecialFacility},
    {ButtonIds::RankingBoard,
     [](Entity& e) { Open(ToNeighbours<CreateBattleScoreRankingSend>(e)); }},
    {ButtonIds::AssignLodger,
     [](Entity& e) {
         // A lodger needs a house, so nothing opens for a bed that stands on no land.
         if (Entity* land = LandSystem::GetLandHits(e.world(), e.cell().xi, e.cell().yi))
             Open(CreateResidentList(
                 {.mode = RESIDENT_LIST_MODE_LODGER_SELECT, .land = land, .facility = &e}));
     }},
    {ButtonIds::FacilityHint,
     [](Entity& e) {
         if (const EventData* hint = e.facility().hintEvent()) AppData::ExecEvent(hint->id);
     }},
    {ButtonIds::Campaign, [](Entity&) { Open(CreateCampaign()); }},
    {ButtonIds::SetMonsterEgg,
     [](Entity& e) {
         // Both tests matter: the room must hold no egg and nobody may be assigned to it.
         if (!EggIn(e) && e.facility().NotAnyStaff()) Open(CreateSelectEggRoom(&e));
     }},
    {ButtonIds::GrowMonsterEgg,
     [](Entity& e) {
         // Mind the names: this button opens the screen of an egg that is still hatching, while
         // HatchingMonsterEgg below opens the one for the birth.
         if (Entity* egg = EggIn(e)) Open(CreateEggHatching(egg));
     }},
    {ButtonIds::HatchingMonsterEgg,
     [](Entity& e) {
         if (Entity* egg = EggIn(e)) Open(CreateMonsterBorn(egg));
     }},
    {ButtonIds::AdventurerBed,
     [](Entity& e) {
         if (!e.facility().NotAnyStaff()) return;
         const auto& visitors = e.world().system<VisitorSystem>();
         const Entity* inn = LandSystem::GetLandHits(e.world(), e.cell());
         // This button opens no screen. It names the first obstacle on a guest's way to the bed,
         // so the order counts: the port is still hidden, no signs lead from the port to the inn,
         // somebody is already looking for a bed, and at last the advice to call a ship.
         Toast::Add(Language::LT(!visitors.HasExploredPort() ? "港の門は、まだもやの中です"
                                 : inn && !Ai::CanGuestsFind(*inn)
                                     ? "港の門からここまで続く看板がありません"
                                 : visitors.HasAdventurerWithoutBed() ? "泊まる所をさがす人がいます"
                                                                      : "観光船を呼びましょう"),
                    AppData::Rgb(255, 228, 0));
     }},
    {ButtonIds::AssignShelf,
     [](Entity& e) {
         // The shelf goes along with the land under it, so the list knows where the chosen piece
         // will stand.
         Open(CreateCollectionList(COLLECTION_LIST_MODE_EXHIBITION_SELECT, &e,
                                   LandSystem::GetLandHits(e.world(), e.cell().xi, e.cell().yi)));
     }},
};

}  // namespace

void PressFacilityButton(int button, Entity& facility) {
    const FacilityComponent* part = facility.findFacility();
    // Must come before the action, because prices are checked and paid against the current town. A
    // facility without a living town leaves the current one as it is.
    if (Entity* town = part ? part->belongTown : nullptr; IsAlive(town))
        facility.world().system<TownSystem>().TurnTo(town);  // this town pays
    // A button without a row does nothing.
    if (auto* action = Search(kActions, button, &Action::button)) action->press(facility);
}

Entity* GetFacilityFromButton(World& world, const TouchEvent& touch) {
    Entity* facility = ButtonSystem::GetEntityUnder(world, touch);
    // A button can also belong to an entity that is no facility; callers then get null.
    return IsAlive(facility) && facility->hasFacility() ? facility : nullptr;
}

void FacilitySystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int button = ButtonSystem::GetClicked(e);
    // -1 means that this touch clicked no button.
    if (button == -1) return;
    if (Entity* facility = GetFacilityFromButton(world_, e)) PressFacilityButton(button, *facility);
}

}  // namespace game
