/*
 * Keeps a table of screens, each with a name, a function that creates it with example arguments
 * and, for many, a number. A lookup by name or number walks the table and calls the function of
 * the first match, so nothing is built before a screen is asked for. The helpers above the table
 * find the arguments in the Main world and the data tables, and many throw a MorvoException if the
 * realm has nothing that fits. Some helpers change the game to get their example: they move
 * monsters, set eggs, open areas or register a friend.
 */
#include "game/debug/screens_by_name.h"

#include "base/errors.h"
#include "game/combat/battle_system.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/gacha_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/survey.h"
#include "game/data/survey_data.h"
#include "game/data/traits.h"
#include "game/data/treasure_info.h"
#include "game/data/trophy_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/grant.h"
#include "game/economy/research_system.h"
#include "game/economy/upgrade_system.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/area_system.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/progress/my_billing.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/menus/open.h"
#include "game/screens/monsters/open.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/town/open.h"
#include "game/town/egg_system.h"
#include "game/town/inherit_system.h"
#include "game/town/town_system.h"
#include "graphics/graphics.h"
#include "language/language.h"

// The names are those of the functions that create the screens. Arguments are similar to those in
// the game.
namespace game {
namespace {

// Throws instead of returning null, so the callers can use the result directly.
Entity* Town() {
    Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    if (!town) throw MorvoException("there is no town yet");
    return town;
}
// Town() throws first if there is no town, so the component can be read without a check.
Entity* Hall() { return Town()->town().townhall; }
// The first entity with this component. The screens that need some resident or some piece of land
// use it, and it does not matter which one they get.
Entity* FirstOf(int componentType) {
    Entity* first = Worlds::Instance().Main.GetSubSet(componentType).entity();
    if (!first) throw MorvoException("there is none yet");
    return first;
}
Entity* Building(int category) {
    // Some facilities may have no map chip, so hasMapChip() has to come before the category is
    // read. The first match is returned, even if several buildings have the category.
    for (Entity& building : Worlds::Instance().Main.GetSubSet(ComponentType::Facility))
        if (building.hasMapChip() && building.mapChip().GetData().category == category)
            return &building;
    throw MorvoException("there is no such building yet");
}
// One building for each of five categories. Building() throws at the first category that is
// missing, so the screen for several upgrades opens only if the town has all five.
std::vector<FinishedUpgrade> SomeUpgrades() {
    std::vector<FinishedUpgrade> upgrades;
    for (int category :
         {MapChipData::CATEGORY_TOWER, MapChipData::CATEGORY_GATE, MapChipData::CATEGORY_MINE,
          MapChipData::CATEGORY_FEED, MapChipData::CATEGORY_BED})
        upgrades.push_back({Building(category)});
    return upgrades;
}
// Returns at least one person and at most `most`, or throws. So at(0) and back() need no check by
// the caller, but higher indexes do. For example, Residents(2).back() is the second resident, or
// the first if only one lives here.
std::vector<Entity*> Residents(int most) {
    std::vector<Entity*> people;
    for (Entity& e : Worlds::Instance().Main.GetSubSet(ComponentType::Resident))
        if (int(people.size()) < most) people.push_back(&e);
    // An empty list is an error here, so that the table entries do not have to handle it.
    if (people.empty()) throw MorvoException("nobody lives here yet");
    return people;
}
// If all huts are occupied, one of the monsters goes to the farm.
Entity& FreeHut() {
    // Can change the world: if no hut has an empty slot, the first ally monster is moved to the
    // farm to make room.
    World& world = Worlds::Instance().Main;
    // The map chip is checked first because the category is read from it. The building must be a
    // monster hut and also have an empty staff slot.
    for (Entity& building : world.GetSubSet(ComponentType::Facility))
        if (building.hasMapChip() && building.facility().HasEmptyStaffSlot() &&
            building.mapChip().GetData().category == MapChipData::CATEGORY_MONSTER_HUT)
            return building;
    // The count is tested before front() is read, since front() needs a list that is not empty.
    // The error is thrown if there is no monster to move or if the farm does not take it.
    auto& monsters = world.system<MonsterSystem>();
    if (monsters.allyMonstersNum() == 0 ||
        !monsters.AddMonsterToFarmAndDestroy(*monsters.allyMonsters().front()))
        throw MorvoException("there is no free hut");
    // Searches again to find the slot that has become free. A round that finds no hut either moves
    // another monster out or throws, so the calls end at the latest when no monster is left to
    // move.
    return FreeHut();
}
// A monster that lives in a hut. If there is none, one is taken from the farm.
Entity* Ally() {
    // Changes the game only if there is no ally monster yet; otherwise the first one is returned
    // as it is.
    auto& monsters = Worlds::Instance().Main.system<MonsterSystem>();
    if (monsters.allyMonstersNum() == 0) {
        Entities farm = monsters.GetMonstersInFarm();
        if (farm.empty()) throw MorvoException("nobody has hatched yet");
        // FreeHut() runs before the monster is restored. Since there is no ally monster at this
        // point, it has none to move out: it finds a hut that is already free, or it throws and
        // the farm stays as it was.
        monsters.RestoreMonsterEntity(*farm.front(), &FreeHut());
        // The entry is removed after the restore because the restore reads from it.
        monsters.RemoveMonsterFromFarm(*farm.front());
    }
    // There is at least one ally monster here: either the count was not zero, or one has just come
    // from the farm.
    return monsters.allyMonsters().front();
}
// An egg in a hut. If there is none, one is taken from the store.
Entity* GrowingEgg() {
    // An egg that is already growing is preferred, so the store is left alone when there is one.
    World& world = Worlds::Instance().Main;
    for (Entity& e : world.GetSubSet(ComponentType::Egg))
        if (e.egg().isGrowing()) return &e;
    Entities eggs = world.system<EggSystem>().SearchEggsInWarehouse(Town());
    // The order of the conditions matters: without an egg in the store FreeHut() is not called, so
    // no monster is sent to the farm for nothing. A failed SetEgg ends in the same error.
    if (eggs.empty() || !EggSystem::SetEgg(FreeHut(), *eggs.front()))
        throw MorvoException("there is no egg yet");
    // The egg that was just set is found by the loop above, which returns the entity in the world
    // that is growing.
    return GrowingEgg();
}
// Any monster hut will do here, occupied or not. Use FreeHut() if something has to be put into it.
Entity* Hut() { return Building(MapChipData::CATEGORY_MONSTER_HUT); }
// A shared copy of the list. The entities in it are still those of the world, not copies.
EntityList Everybody() { return std::make_shared<std::vector<Entity*>>(Residents(INT_MAX)); }
// The first record of the plain item category, or null if the table has none. Entries that read
// its id rely on the table having one.
ItemData* SomeGoods() {
    for (ItemData& item : Data::itemData)
        if (item.category == ItemData::CATEGORY_ITEM) return &item;
    return nullptr;
}

// The goods for screens that sell whatever the caller passes
bool GiveSomething() {
    // Really grants one of the first skill in the table. Two entries pass it on as the action of
    // their screen, so using those screens to the end changes the save data.
    return AppData::Grant(nullptr, GetEventType::Skill, (*Data::skillData.begin()).id, 1);
}

// Builds a survey from the first three records, led by the first resident, with the town hall as
// its place. It needs a town and a resident; without them the helpers below throw.
Survey SomeSurvey() {
    std::vector<SurveyData*> surveys;
    for (SurveyData& data : Data::surveyData) {
        // The check comes before DecideResult, so a fourth record is not touched.
        if (surveys.size() == 3) break;
        // This is called on the record in the table, not on a copy. It has to come first, because
        // the result screen shows what was decided.
        data.DecideResult(50, nullptr);
        surveys.push_back(&data);
    }
    Location hall = At(*Hall());
    return Survey(surveys, *Residents(1).at(0), 0, {hall.x, hall.y});
}

// The first boss that was found. If there is none, one is found now.
std::shared_ptr<BossConquest> Boss() {
    // If the list of conquests is empty, areas with a boss are opened one after another until a
    // conquest appears. The areas stay open afterwards.
    World& world = Worlds::Instance().Main;
    auto& conquests = world.system<BossConquestSystem>();
    for (const AreaData& area : Data::areaData) {
        // Tested at the start of each round, so no area is opened if there is a conquest already,
        // and no further one after the first success.
        if (!conquests.conquests().empty()) break;
        // A `boss` of -1 means that the area has none, and such areas are not opened. After an
        // area opens, the creation system is updated at once, so that the next check can already
        // see the new conquest.
        if (area.boss != -1 && world.system<AreaSystem>().OpenArea(area.id))
            world.system<LazyEntityCreationSystem>().Update(0);
    }
    // Needed after the loop too: the list is still empty if no area with a boss could be opened.
    if (conquests.conquests().empty()) throw MorvoException("there is no boss");
    // The state is set whatever it was before, so a conquest that had gone further is put back to
    // Found. The pointer is shared with the system, so this changes the real conquest.
    conquests.conquests()[0]->state = BossConquest::Found;
    return conquests.conquests()[0];
}

// Goes through all residents, because the ruler can be anywhere in the list. Residents() throws
// its own error first if nobody lives here.
Entity* Ruler() {
    for (Entity* person : Residents(INT_MAX))
        if (person->human().job().isKing()) return person;
    throw MorvoException("nobody rules yet");
}

// A reference to the first entry of the list, so the screen works on the real research. The list
// must have an entry.
Research& SomeResearch() {
    return Worlds::Instance().Main.system<ResearchSystem>().researches()[0];
}

// Fixed data that needs nothing from the world, so the entries for applying, approving and
// refusing can use it in any realm.
Friend SomeFriend() { return {.friendId = 107, .name = "Maude", .minute = 125}; }
// A friend who has sent a character like the first resident.
int Helper() {
    // The friend is entered in two places under the same id: in the friend list and, with the
    // character, in the manager of characters from friends. The screens get the id 107 back and
    // look up the rest themselves.
    Friend other = SomeFriend();
    other.state = Friend::STATE_FRIEND;
    MyFriend::GetInstance().RefreshFriendList({.friends = {other}});
    GameDataRecord row(other.friendId, 0);
    row.Add("t_user.name", other.name);
    // The first resident is written in the upload format, because TakeFriends expects rows like
    // those that a friend has sent.
    row.Add("d0", GameFriend::UploadSerialize(*Residents(1).at(0)));
    GameFriendManager::GetInstance().TakeFriends({.rows = {row}});
    return other.friendId;
}

// The first equipment that was found, is not marked as empty and is not a tool. In a new game
// there may be none, and then the error is thrown.
EquipData& SomeEquip() {
    for (EquipData& equip : Data::equipData)
        if (equip.isFound() && !equip.Check(EquipData::FLAG_EMPTY) &&
            equip.type != EquipData::TYPE_TOOL)
            return equip;
    throw MorvoException("no equipment is known yet");
}

// To add a screen, add a line with a new name. For a number or a name that appears twice, the
// lookups reach only the first entry.
constexpr struct {
    std::string_view name;
    // A plain function pointer without parameters, so the lambdas cannot capture anything. A
    // function that takes arguments, even optional ones, needs a lambda around it, as for "item
    // box".
    SubFormRef (*create)();
    // An entry without a number keeps -1 and is meant to be opened by name. Often it is a second
    // example of a screen, such as "gacha people", where "gacha items" already has the number.
    int type = -1;  // for CreateByNumber
} kScreens[] = {
    {"ally monster grow", [] { return CreateAllyMonsterGrow(Ally()); }, TYPE_ALLY_MONSTER_GROW},
    {"ally monster profile", [] { return CreateAllyMonsterProfile(Ally()); },
     TYPE_ALLY_MONSTER_PROFILE},
    {"area open", CreateAreaOpen, TYPE_AREA_OPEN},
    {"arena history", [] { return CreateArenaHistory(0); }, TYPE_ARENA_HISTORY},
    {"arena result point", [] { return CreateArenaResultPoint(1); }, TYPE_ARENA_RESULT_POINT},
    {"arena result request", CreateArenaResultRequest, TYPE_ARENA_RESULT_REQUEST},
    {"arena result reward", [] { return CreateArenaResultReward(true); }, TYPE_ARENA_RESULT_REWARD},
    {"arena select", CreateArenaSelect, TYPE_ARENA_SELECT},
    {"battle score history", CreateBattleScoreHistory, TYPE_BATTLE_SCORE_HISTORY},
    {"battle score ranking result", CreateBattleScoreRankingResult, TYPE_BATTLE_SCORE_RESULT},
    {"battle score ranking send", CreateBattleScoreRankingSend, TYPE_BATTLE_SCORE_SEND},
    {"belong town select", [] { return CreateBelongTownSelect(Hall()); }, TYPE_BELONG_TOWN_SELECT},
    {"boss battle start", [] { return CreateBossBattleStart(*Data::monsterData.begin()); },
     TYPE_BOSS_BATTLE_START},
    {"boss conquest departure",
     [] {
         // The ids are added to the real conquest, after any members it already has. Residents(3)
         // gives one to three people, so this also works in a small realm.
         auto boss = Boss();
         for (Entity* member : Residents(3)) boss->memberIds.push_back(member->id());
         return CreateBossConquestDeparture(*boss);
     },
     TYPE_DEPARTURE},
    {"build", CreateBuild, TYPE_BUILD},
    {"build complete", [] { return CreateBuildComplete(143); }, TYPE_BUILD_COMPLETE},
    {"building list", CreateBuildingList, TYPE_BUILDING_LIST},
    {"buyer shop", CreateBuyerShop, TYPE_BUYER_SHOP},
    {"campaign", CreateCampaign, TYPE_CAMPAIGN},
    {"campaign defeat list", [] { return CreateCampaignDefeatList(0, 0); },
     TYPE_CAMPAIGN_DEFEAT_LIST},
    {"campaign reward", [] { return CreateCampaignReward(1); }, TYPE_CAMPAIGN_REWARD},
    {"capture", [] { return CreateCapture(SomeGoods()); }, TYPE_CAPTURE},
    {"cart setting", [] { return CreateCartSetting(Hall()); }, TYPE_CART_SETTING},
    {"cart setting res", CreateCartSettingRes, TYPE_CART_SETTING_RES},
    {"cart setting target", [] { return CreateCartSettingTarget(nullptr); },
     TYPE_CART_SETTING_TARGET},
    {"coin trade shop", CreateCoinTradeShop, TYPE_COIN_TRADE_SHOP},
    {"collection choice",
     [] {
         // The hall and the first piece of land are passed because something is chosen for them
         // here. The read-only entry below passes null for both.
         return CreateCollectionList(COLLECTION_LIST_MODE_EXHIBITION_SELECT, Hall(),
                                     FirstOf(ComponentType::Land));
     },
     TYPE_COLLECTION_LIST},
    {"collection list",
     [] { return CreateCollectionList(COLLECTION_LIST_MODE_READONLY, nullptr, nullptr); }},
    {"config", CreateConfig, TYPE_CONFIG},
    {"conquest member select", [] { return CreateConquestMemberSelect(Boss()); },
     TYPE_CONQUEST_MEMBER_SELECT},
    {"delivery notice",
     [] {
         // Only the gift is set in this task; its other fields keep their defaults.
         return CreateDeliveryNotice(
             {std::make_shared<ApplyTask>(ApplyTask{.gift_ = SecureString("item20_3")})});
     },
     TYPE_DELIVERY_NOTICE},
    {"departure", [] { return CreateDeparture(0, Residents(3), {}); }},
    {"dialog",
     [] {
         // The last string holds both answers, separated by a tab.
         return MakeDialog("担当中の研究がリセットされます。<br>よろしいですか", "いいえ\tはい");
     },
     TYPE_DIALOG},
    {"egg hatching", [] { return CreateEggHatching(GrowingEgg()); }, TYPE_EGG_HATCHING},
    {"egg list", [] { return CreateEggList(Hut()); }, TYPE_EGG_LIST},
    {"end of life", [] { return CreateEndOfLife(Residents(2).back()); }, TYPE_END_OF_LIFE},
    {"endless dungeon", [] { return CreateEndlessDungeon(Hall()); }},
    {"equip exchange", CreateEquipExchange, TYPE_EQUIP_EXCHANGE},
    {"equip grow", [] { return CreateEquipGrow(SomeEquip().id); }, TYPE_EQUIP_GROW},
    {"equipment", [] { return CreateEquipment(Residents(1).at(0), Everybody()); }, TYPE_EQUIPMENT},
    {"event", [] { return MakeEvent(0); }, TYPE_EVENT},
    {"event new resident", [] { return CreateEventNewResident(Residents(1).at(0), 0); },
     TYPE_EVENT_NEW_RESIDENT},
    {"exit", CreateExit, TYPE_EXIT},
    {"exp get",
     [] {
         // Attack appears twice, with 120 and 40, and HP stands between them. So the screen gets
         // two separate prizes for the same parameter.
         constexpr BattlePrize kPrizes[] = {
             {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 120},
             {.type = PrizeType::Exp, .paramId = Param::HP, .value = 30},
             {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 40}};
         return CreateExpGet(Residents(3), {std::begin(kPrizes), std::end(kPrizes)}, false);
     },
     TYPE_EXP_GET},
    {"facility info", [] { return CreateFacilityInfo(Hall()); }, TYPE_FACILITY_INFO},
    {"facility levelup", [] { return CreateFacilityLevelup(Hall(), false); },
     TYPE_FACILITY_LEVELUP},
    {"facility levelup of several", [] { return CreateFacilityLevelup(SomeUpgrades()); }},
    {"facility lvup confirm", [] { return CreateFacilityLvupConfirm(Hall()); },
     TYPE_FACILITY_LVUP_CONFIRM},
    {"friend apply", [] { return CreateFriendApply(SomeFriend()); }},
    {"friend approve", [] { return CreateFriendApprove(SomeFriend()); }},
    {"friend bye", [] { return CreateFriendBye(Helper()); }, TYPE_FRIEND_BYE},
    {"friend call select",
     [] { return CreateFriendCallSelect(std::make_shared<std::vector<int>>(1, Helper()), Boss()); },
     TYPE_FRIEND_CALL_SELECT},
    {"friend list", CreateFriendList},
    {"friend menu", CreateFriendMenu},
    {"friend present", [] { return CreateFriendPresent(7); }, TYPE_FRIEND_PRESENT},
    {"friend refuse", [] { return CreateFriendRefuse(SomeFriend()); }},
    {"friend requests", CreateFriendRequests},
    {"friend search", CreateFriendSearch},
    {"friend thank", [] { return CreateFriendThank(Helper(), Town()); }, TYPE_FRIEND_THANK},
    {"gacha count select", [] { return CreateGachaCountSelect(GachaType::Item); },
     TYPE_GACHA_COUNT_SELECT},
    {"gacha items", [] { return CreateGacha(GachaType::Item, 10); }, TYPE_GACHA},
    {"gacha people", [] { return CreateGacha(GachaType::Job, 1); }},
    {"gacha prize list", [] { return CreateGachaPrizeList(GachaType::Job); },
     TYPE_GACHA_PRIZE_LIST},
    {"gacha result", CreateGachaResult, TYPE_GACHA_RESULT},
    {"gacha type select", CreateGachaTypeSelect, TYPE_GACHA_TYPE_SELECT},
    {"get building",
     [] {
         // `num` is not set, so it keeps its default. The id is read from the first record, so it
         // is valid whatever the table contains.
         return CreateGetEvent(
             {.kind = GetEventType::Chip, .id = (*Data::mapChipData.begin()).id, .message = 1});
     },
     TYPE_GET_EVENT},
    {"get item",
     [] {
         return CreateGetEvent(
             {.kind = GetEventType::Item, .id = SomeGoods()->id, .num = 3, .message = 3});
     }},
    {"get valuable",
     [] {
         return CreateGetEvent(
             {.kind = GetEventType::valuable, .id = (*Data::valuableData.begin()).id});
     }},
    {"guerrilla dungeon", [] { return CreateGuerrillaDungeon(Hall()); }, TYPE_GUERRILLA_DUNGEON},
    {"highscore",
     [] {
         // The same nine fields as in ShowHighscore, but all of them fixed, so this entry needs no
         // data from the realm.
         return CreateHighscore({1234, 56, 7890, 12345, 15, 20, 31, 26, 40});
     },
     TYPE_HIGHSCORE},
    {"highscore register", CreateHighscoreRegister, TYPE_HIGHSCORE_RESIGSTER},
    {"house policy",
     [] {
         // The first resident and the first piece of land are looked up separately, so the land
         // need not belong to this resident.
         return CreateHousePolicy(FirstOf(ComponentType::Resident), FirstOf(ComponentType::Land));
     },
     TYPE_HOUSE_POLICY},
    {"inherit production",
     [] {
         // This needs three residents. With fewer, at(2) throws std::out_of_range before anybody
         // retires, and OpenScreen does not catch that type.
         auto people = Residents(3);
         auto& masters = Worlds::Instance().Main.system<InheritSystem>();
         // The third resident really retires. This has to come before the next line, which takes
         // the last of the masters and pairs that one with the second resident, who is still
         // active.
         masters.Retire(*people.at(2));
         return CreateInheritProdction(masters.masterHumans().back(), people[1]);
     },
     TYPE_INHERIT_PRODUCTION},
    {"inherit select", CreateInheritSelect, TYPE_INHERIT_SELECT},
    {"item add to town select", [] { return CreateItemAddToTownSelect(SomeGoods(), 5); },
     TYPE_ITEM_ADD_TO_TOWN_SELECT},
    {"item box", [] { return CreateItemBox(); }, TYPE_ITEM_BOX},
    {"item box for an egg",
     [] {
         // The list of feed starts empty. GrowingEgg() may first move an egg from the store into a
         // hut.
         return CreateItemBox({.mode = ITEM_BOX_MODE_EGG_HATCH,
                               .who = GrowingEgg(),
                               .feed = std::make_shared<std::vector<std::array<int, 2>>>()});
     }},
    {"item box for somebody",
     [] {
         // The first resident and slot 0 stand for the person and the slot that get the equipment.
         return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP,
                               .mode = ITEM_BOX_MODE_EQUIP,
                               .who = Residents(1).at(0),
                               .equipSlot = 0});
     }},
    {"item box for the smith",
     [] { return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP, .mode = ITEM_BOX_MODE_BLACK_SMITH}); }},
    {"job recruit chance list", CreateJobRecruitChanceList, TYPE_JOB_RECRUIT_CHANCE_LIST},
    {"job shop list", CreateJobShopList, TYPE_JOB_SHOP_LIST},
    {"king rank up", [] { return CreateKingRankUp(Ruler()); }, TYPE_KING_RANK_UP},
    {"land setting",
     [] {
         // As for the house policy, the two are simply the first of their kind and need not belong
         // together.
         return CreateLandSetting(FirstOf(ComponentType::Resident), FirstOf(ComponentType::Land));
     },
     TYPE_LAND_SETTING},
    {"lookout setting", [] { return CreateLookoutSetting(Building(MapChipData::CATEGORY_TOWER)); },
     TYPE_LOOKOUT_SETTING},
    {"lose", [] { return CreateLose(Town()->town().name); }, TYPE_LOSE},
    {"manual", CreateManual, TYPE_MANUAL},
    {"material buy", [] { return CreateMaterialBuy(SomeGoods()->id, 5); }, TYPE_MESSAGE_BELT},
    {"material shop list", CreateMaterialShopList, TYPE_MATERIAL_SHOP_LIST},
    {"menu", CreateMenu, TYPE_MENU},
    {"message belt",
     [] {
         // This screen takes a function that draws the content instead of a text. The position is
         // relative to the belt: at x 0 and y 100 the text is centred on 120, 126.
         return CreateMessageBelt([](Graphics& g, int x, int y) {
             g.DrawString("装備を変更しました", x + 120, y + 26, Graphics::ANCHOR_CENTER,
                          AppData::ColorWhite);
         });
     }},
    {"message box", [] { return CreateMessageBox("装備を変更しました"); }, TYPE_MESSAGE_BOX},
    {"migration", CreateMigration},
    {"miner setting", [] { return CreateMinerSetting(Building(MapChipData::CATEGORY_MINE)); },
     TYPE_MINER_SETTING},
    {"mission select", CreateMissionSelect, TYPE_MISSION_SELECT},
    {"mix",
     [] { return CreateMonsterFarmList(2, Ally(), std::make_shared<std::vector<Entity*>>()); },
     TYPE_MONSTER_FRAM_LIST},
    {"monster born", [] { return CreateMonsterBorn(GrowingEgg()); }, TYPE_MONSTER_BORN},
    {"monster expectation", [] { return CreateMonsterExpectation(GrowingEgg()); },
     TYPE_MONSTER_EXPECTATION},
    {"monster farm list", [] { return CreateMonsterFarmList(0, nullptr, nullptr); }},
    {"monster grow", [] { return CreateMonsterGrow(nullptr); }, TYPE_MONSTER_GROW},
    {"monster list", CreateMonsterList, TYPE_MONSTER_LIST},
    {"monster shop", CreateMonsterShop, TYPE_MONSTER_SHOP},
    {"name change", CreateNameChange, TYPE_NAME_CHANGE},
    {"new friend bonus", CreateNewFriendBonus},
    {"new job find", [] { return CreateNewJobFind(2, 3); }, TYPE_NEW_JOB_FIND},
    {"new resident", [] { return CreateNewResident(Residents(2).back(), Town()); },
     TYPE_NEW_RESIDENT},
    {"new resident finding way select", [] { return CreateNewResidentFindingWaySelect(Town()); },
     TYPE_NEW_RESIDENT_FINDING_WAY_SELECT},
    {"new resident select", [] { return CreateNewResidentSelect(Town()); },
     TYPE_NEW_RESIDENT_SELECT},
    {"new townhall", [] { return CreateNewTownhall(Town()); }, TYPE_NEW_TOWN_HALL},
    {"newgame", CreateNewgame, TYPE_NEW_GAME},
    {"nickname", [] { return CreateNickname(); }},
    {"number dialog", [] { return MakeCountDialog("いくつ購入しますか?", "購入\t戻る", 20, 30); }},
    {"open production", [] { return CreateOpenProduction(2, -1); }, TYPE_OPEN_PRODUCTION},
    {"ostrel info", CreateOstrelInfo, TYPE_OSTREL_INFO},
    {"pay cost",
     [] {
         // The price is a list with one entry, 999999 wood. GiveSomething is passed as a function
         // and is not called here.
         return CreatePayCost(GiveSomething, {{999999, AppData::CURRENCY_POINT, Param::Wood}});
     },
     TYPE_PAY_COST},
    {"peace rate", [] { return CreatePeaceRate(200); }, TYPE_PEACE_RATE},
    {"play bonus", CreatePlayBonus},
    {"potential up", [] { return CreatePotentialUp(Residents(1).at(0), 1, 1); }, TYPE_POTENTIAL_UP},
    {"rank up", [] { return CreateRankUp(10, 2); }, TYPE_RANK_UP},
    {"relocation choice", [] { return CreateRelocationSelect(1, Town()); }, TYPE_RELOCATION_SHOP},
    {"relocation select", [] { return CreateRelocationSelect(0, nullptr); }},
    {"research find", [] { return CreateResearchFind(SomeResearch()); }, TYPE_RESEARCH_FIND},
    {"research notice", [] { return CreateResearchNotice(SomeResearch()); }, TYPE_RESEARCH_NOTICE},
    {"research select", [] { return CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL); },
     TYPE_RESEARCH_SELECT},
    {"researcher select", CreateResearcherSelect, TYPE_RESEARCHER_SELECT},
    {"researcher setting",
     [] { return CreateResearcherSetting(Building(MapChipData::CATEGORY_LAB)); },
     TYPE_RESEARCHER_SETTING},
    {"resident grow",
     [] {
         // At most 99 people. The list is never empty, because Residents() throws if nobody lives
         // here.
         return CreateResidentGrow(nullptr, std::make_shared<std::vector<Entity*>>(Residents(99)),
                                   false);
     },
     TYPE_RESIDENT_GROW},
    {"resident list", [] { return CreateResidentList(); }, TYPE_RESIDENT_LIST},
    {"resident list for a tower",
     [] {
         // The list is opened to choose staff, so it needs the building they are for. Without a
         // tower, Building() throws.
         return CreateResidentList({.mode = RESIDENT_LIST_MODE_STAFF_SELECT,
                                    .facility = Building(MapChipData::CATEGORY_TOWER)});
     }},
    {"resident list of explorers",
     [] { return CreateResidentList({.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT}); }},
    {"resident menu", [] { return CreateResidentMenu(Residents(2).back()); }, TYPE_RESIDENT_MENU},
    {"resident profile", [] { return CreateResidentProfile(nullptr); }, TYPE_RESIDENT_PROFILE},
    {"return from survey", [] { return CreateReturnFromSurvey(Residents(1).at(0)); },
     TYPE_RETURN_FROM_SURVEY},
    {"review", CreateReview, TYPE_REVIEW},
    {"revival", [] { return CreateRevival(Residents(2).back(), Residents(1).at(0)); },
     TYPE_REVIVAL},
    {"save", CreateSave, TYPE_SAVE},
    {"select egg room", [] { return CreateSelectEggRoom(Hut()); }, TYPE_SELECT_FORM},
    {"select monster farm", [] { return CreateSelectMonsterFarm(Ally(), Hut()); }},
    {"select monster shop", CreateSelectMonsterShop},
    {"shop select", CreateShopSelect, TYPE_SHOP_SELECT},
    {"skill select", [] { return CreateSkillSelect(Residents(1).at(0), 0); }, TYPE_SKILL_SELECT},
    {"skill slot", [] { return CreateSkillSlot(Residents(1).at(0), Everybody()); },
     TYPE_SKILL_SLOT},
    {"slot house", CreateSlotHouse, TYPE_SLOT_HOUSE},
    {"stamina",
     [] {
         // <0> is replaced by the second argument. The name of the parameter goes through LT
         // itself first, so both parts are in the current language.
         return MakeStaminaRecoverDialog(
             Language::LT("<0>を最大まで回復します", Language::LT(Param::Names[Param::Stamina])),
             10);
     }},
    {"start ostrel", CreateStartOstrel, TYPE_START_OSTREL},
    {"sub menu",
     [] {
         return CreateSubMenu({.x = 60, .y = 60, .ids = {0, 1, 2, 3}, .blur = true});
     },
     TYPE_SUB_MENU},
    {"support", CreateSupport},
    {"survey result", [] { return CreateSurveyResult(SurveyResult(SomeSurvey())); },
     TYPE_SURVEY_RESULT},
    {"survey select",
     [] {
         // The survey goes to the place of the town hall, since that is a position that any realm
         // with a town has.
         Location hall = At(*Hall());
         return CreateSurveySelect(Residents(1).at(0), hall.x, hall.y);
     },
     TYPE_SURVEY_SELECT},
    {"talk", [] { return MakeTalkForm(0, Language::LT("ダイヤ")); }, TYPE_TALK},
    {"tapjoy", [] { return CreateTapjoy(MyTapjoy::CONTENT_TYPE_OFFERWALL); }, TYPE_TAPJOY},
    {"tapjoy video", [] { return CreateTapjoy(MyTapjoy::CONTENT_TYPE_MOVIE); }},
    {"time shortening",
     [] {
         // The first function always returns 3725 here, so the value does not count down. The
         // second one drops the result of GiveSomething.
         return MakeTimeShorteningDialog(
             Language::LT("<0>を<br>すぐに完了します", Language::LT("調査")), 12,
             [] { return int64_t(3725); }, [] { GiveSomething(); });
     }},
    {"town shop", CreateTownShop, TYPE_TOWN_SHOP},
    {"treasure box open",
     [] {
         // Three prizes of different types. The job id 8 is fixed, while the other two ids come
         // from records that are in the tables.
         return CreateTreasureBoxOpen(
             "宝箱", std::queue<TreasureResult>(
                         {{{DataTypes::Item, SomeGoods()->id}, 3},
                          {{DataTypes::Valuable, (*Data::valuableData.begin()).id}, 1},
                          {{DataTypes::Job, 8}, 1}}));
     },
     TYPE_TREASURE_BOX_OPEN},
    {"trial shop list", [] { return CreateTrialShopList(3, 0); }, TYPE_TRIAL_SHOP_LIST},
    {"trial shop select", CreateTrialShopSelect, TYPE_TRIAL_SHOP_SELECT},
    {"trophy", CreateTrophy, TYPE_TROPHY},
    {"trophy bonus",
     [] {
         std::vector<TrophyData*> trophies;
         // The loop goes on after the third trophy but adds no more. The pointers lead to the
         // records in the table, not to copies.
         for (TrophyData& trophy : Data::trophyData)
             if (trophies.size() < 3) trophies.push_back(&trophy);
         return CreateTrophyBonus(trophies);
     },
     TYPE_TROPY_BONUS},
    {"valuable confirm", [] { return CreateValuableConfirm((*Data::valuableData.begin()).id); },
     TYPE_VALUABLE_CONFIRM},
    {"valuable list menu", CreateValuableListMenu, TYPE_VALUABLE_LIST},
    {"valuable list shop", CreateValuableListShop},
    {"world domination", CreateWorldDomination, TYPE_WORLD_DOMINATION},
};

}  // namespace

// The name must match exactly, including upper and lower case. Null means that there is no such
// name; if the name exists but its data is missing, the exception of the helper goes on to the
// caller.
SubFormRef CreateByName(std::string_view name) {
    for (const auto& screen : kScreens)
        if (screen.name == name) return screen.create();
    return nullptr;
}

// Works like CreateByName, with null for a number that has no entry. OpenScreen relies on this
// null to show its toast.
SubFormRef CreateByNumber(int type) {
    for (const auto& screen : kScreens)
        if (screen.type == type) return screen.create();
    return nullptr;
}

// The names are in the order of the table. They point to string literals, so they stay valid after
// the vector is gone.
std::vector<std::string_view> ScreenNames() {
    std::vector<std::string_view> names;
    for (const auto& screen : kScreens) names.push_back(screen.name);
    return names;
}

}  // namespace game
