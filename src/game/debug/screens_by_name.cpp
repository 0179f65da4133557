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
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/area_system.h"
#include "game/online/my_friend.h"
#include "game/progress/my_billing.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/menus/open.h"
#include "game/screens/monsters/open.h"
#include "game/screens/online/late_forms.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_table.h"
#include "game/screens/shops/open.h"
#include "game/screens/town/open.h"
#include "game/town/egg_system.h"
#include "game/town/inherit_system.h"
#include "game/town/town_system.h"
#include "graphics/graphics.h"
#include "language/language.h"

// Called like their factories. One that needs arguments gets such as a player would come with.
namespace game {
namespace {

Entity* Town() {
    Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    if (!town) throw MorvoException("there is no town yet");
    return town;
}
Entity* Hall() { return Town()->town().townhall; }
Entity* FirstOf(int componentType) {
    Entity* first = Worlds::Instance().Main.GetSubSet(componentType).entity();
    if (!first) throw MorvoException("there is none yet");
    return first;
}
Entity* Building(int category) {
    for (Entity& building : Worlds::Instance().Main.GetSubSet(ComponentType::Facility))
        if (building.hasMapChip() && building.mapChip().GetData().category == category)
            return &building;
    throw MorvoException("there is no such building yet");
}
std::vector<Entity*> Residents(int most) {
    std::vector<Entity*> people;
    for (Entity& e : Worlds::Instance().Main.GetSubSet(ComponentType::Resident))
        if (int(people.size()) < most) people.push_back(&e);
    if (people.empty()) throw MorvoException("nobody lives here yet");
    return people;
}
// Where all are taken, a monster goes to the farm.
Entity& FreeHut() {
    World& world = Worlds::Instance().Main;
    for (Entity& building : world.GetSubSet(ComponentType::Facility))
        if (building.hasMapChip() && building.facility().HasEmptyStaffSlot() &&
            building.mapChip().GetData().category == MapChipData::CATEGORY_MONSTER_HUT)
            return building;
    auto& monsters = world.system<MonsterSystem>();
    if (monsters.allyMonstersNum() == 0 ||
        !monsters.AddMonsterToFarmAndDestroy(*monsters.allyMonsters().front()))
        throw MorvoException("there is no free hut");
    return FreeHut();
}
// A monster that lives in a hut; else one comes from the farm.
Entity* Ally() {
    auto& monsters = Worlds::Instance().Main.system<MonsterSystem>();
    if (monsters.allyMonstersNum() == 0) {
        Entities farm = monsters.GetMonstersInFarm();
        if (farm.empty()) throw MorvoException("nobody has hatched yet");
        monsters.RestoreMonsterEntity(*farm.front(), &FreeHut());
        monsters.RemoveMonsterFromFarm(*farm.front());
    }
    return monsters.allyMonsters().front();
}
// An egg that lies in a hut; else one comes from the store.
Entity* GrowingEgg() {
    World& world = Worlds::Instance().Main;
    for (Entity& e : world.GetSubSet(ComponentType::Egg))
        if (e.egg().isGrowing()) return &e;
    Entities eggs = world.system<EggSystem>().SearchEggsInWarehouse(Town());
    if (eggs.empty() || !EggSystem::SetEgg(FreeHut(), *eggs.front()))
        throw MorvoException("there is no egg yet");
    return GrowingEgg();
}
Entity* Hut() { return Building(MapChipData::CATEGORY_MONSTER_HUT); }
EntityList Everybody() { return std::make_shared<std::vector<Entity*>>(Residents(INT_MAX)); }
ItemData* SomeGoods() {
    for (ItemData& item : Data::itemData)
        if (item.category == ItemData::CATEGORY_ITEM) return &item;
    return nullptr;
}

// What is paid for on screens that sell whatever their opener says
bool GiveSomething() {
    return AppData::Grant(GetEventType::Skill, (*Data::skillData.begin()).id, 1);
}

Survey SomeSurvey() {
    std::vector<SurveyData*> surveys;
    for (SurveyData& data : Data::surveyData) {
        if (surveys.size() == 3) break;
        data.DecideResult(50, nullptr);
        surveys.push_back(&data);
    }
    Location hall = At(*Hall());
    return Survey(surveys, *Residents(1).at(0), 0, {hall.x, hall.y});
}

// The first boss who has been seen; else one is found now.
std::shared_ptr<BossConquest> Boss() {
    World& world = Worlds::Instance().Main;
    auto& conquests = world.system<BossConquestSystem>();
    for (const AreaData& area : Data::areaData) {
        if (!conquests.conquests().empty()) break;
        if (area.boss != -1 && world.system<AreaSystem>().OpenArea(area.id))
            world.system<LazyEntityCreationSystem>().Update(0);
    }
    if (conquests.conquests().empty()) throw MorvoException("there is no boss");
    conquests.conquests()[0]->state = BossConquest::Found;
    return conquests.conquests()[0];
}

Entity* Ruler() {
    for (Entity* person : Residents(INT_MAX))
        if (person->human().job().isKing()) return person;
    throw MorvoException("nobody rules yet");
}

Research& SomeResearch() {
    return Worlds::Instance().Main.system<ResearchSystem>().researches()[0];
}

Friend SomeFriend() { return {.friendId = 107, .name = "Maude", .minute = 125}; }

EquipData& SomeEquip() {
    for (EquipData& equip : Data::equipData)
        if (equip.isFound() && !equip.Check(EquipData::FLAG_EMPTY) &&
            equip.type != EquipData::TYPE_TOOL)
            return equip;
    throw MorvoException("no equipment is known yet");
}

constexpr struct {
    std::string_view name;
    int type;
    SubFormRef (*create)();
} kScreens[] = {
    {"ally monster grow", TYPE_ALLY_MONSTER_GROW, [] { return CreateAllyMonsterGrow(Ally()); }},
    {"ally monster profile", TYPE_ALLY_MONSTER_PROFILE,
     [] { return CreateAllyMonsterProfile(Ally()); }},
    {"area open", TYPE_AREA_OPEN, CreateAreaOpen},
    {"arena history", TYPE_ARENA_HISTORY, [] { return CreateArenaHistory(0); }},
    {"arena result point", TYPE_ARENA_RESULT_POINT, [] { return CreateArenaResultPoint(1); }},
    {"arena result request", TYPE_ARENA_RESULT_REQUEST, CreateArenaResultRequest},
    {"arena result reward", TYPE_ARENA_RESULT_REWARD, [] { return CreateArenaResultReward(true); }},
    {"arena select", TYPE_ARENA_SELECT, CreateArenaSelect},
    {"battle score history", TYPE_BATTLE_SCORE_HISTORY, CreateBattleScoreHistory},
    {"battle score ranking result", TYPE_BATTLE_SCORE_RESULT, CreateBattleScoreRankingResult},
    {"battle score ranking send", TYPE_BATTLE_SCORE_SEND, CreateBattleScoreRankingSend},
    {"belong town select", TYPE_BELONG_TOWN_SELECT, [] { return CreateBelongTownSelect(Hall()); }},
    {"boss battle start", TYPE_BOSS_BATTLE_START,
     [] { return CreateBossBattleStart(*Data::monsterData.begin()); }},
    {"boss conquest departure", TYPE_DEPARTURE,
     [] {
         auto boss = Boss();
         for (Entity* member : Residents(3)) boss->memberIds.push_back(member->id());
         return CreateBossConquestDeparture(*boss);
     }},
    {"build", TYPE_BUILD, CreateBuild},
    {"build complete", TYPE_BUILD_COMPLETE, [] { return CreateBuildComplete(143); }},
    {"building list", TYPE_BUILDING_LIST, CreateBuildingList},
    {"buyer shop", TYPE_BUYER_SHOP, CreateBuyerShop},
    {"campaign", TYPE_CAMPAIGN, CreateCampaign},
    {"campaign defeat list", TYPE_CAMPAIGN_DEFEAT_LIST,
     [] { return CreateCampaignDefeatList(0, 0); }},
    {"campaign reward", TYPE_CAMPAIGN_REWARD, [] { return CreateCampaignReward(0); }},
    {"capture", TYPE_CAPTURE, [] { return CreateCapture(SomeGoods()); }},
    {"cart setting", TYPE_CART_SETTING, [] { return CreateCartSetting(Hall()); }},
    {"cart setting res", TYPE_CART_SETTING_RES, CreateCartSettingRes},
    {"cart setting target", TYPE_CART_SETTING_TARGET,
     [] { return CreateCartSettingTarget(nullptr); }},
    {"coin trade shop", TYPE_COIN_TRADE_SHOP, CreateCoinTradeShop},
    {"collection choice", TYPE_COLLECTION_LIST,
     [] {
         return CreateCollectionList(COLLECTION_LIST_MODE_EXHIBITION_SELECT, Hall(),
                                     FirstOf(ComponentType::Land));
     }},
    {"collection list", TYPE_COLLECTION_LIST,
     [] { return CreateCollectionList(COLLECTION_LIST_MODE_READONLY, nullptr, nullptr); }},
    {"config", TYPE_CONFIG, CreateConfig},
    {"conquest member select", TYPE_CONQUEST_MEMBER_SELECT,
     [] { return CreateConquestMemberSelect(Boss()); }},
    {"delivery notice", TYPE_DELIVERY_NOTICE,
     [] {
         return CreateDeliveryNotice(
             {std::make_shared<ApplyTask>(ApplyTask{.gift_ = SecureString("item20_3")})});
     }},
    {"departure", TYPE_DEPARTURE, [] { return CreateDeparture(0, Residents(3), {}); }},
    {"dialog", TYPE_DIALOG,
     [] {
         return MakeDialog("担当中の研究がリセットされます。<br>よろしいですか", "いいえ\tはい");
     }},
    {"egg hatching", TYPE_EGG_HATCHING, [] { return CreateEggHatching(GrowingEgg()); }},
    {"egg list", TYPE_EGG_LIST, [] { return CreateEggList(Hut()); }},
    {"end of life", TYPE_END_OF_LIFE, [] { return CreateEndOfLife(Residents(2).back()); }},
    {"endless dungeon", TYPE_CONQUEST_MEMBER_SELECT, [] { return CreateEndlessDungeon(Hall()); }},
    {"equip exchange", TYPE_EQUIP_EXCHANGE, CreateEquipExchange},
    {"equip grow", TYPE_EQUIP_GROW, [] { return CreateEquipGrow(SomeEquip().id); }},
    {"equipment", TYPE_EQUIPMENT, [] { return CreateEquipment(Residents(1).at(0), Everybody()); }},
    {"event", TYPE_EVENT, [] { return MakeEvent(0); }},
    {"event new resident", TYPE_EVENT_NEW_RESIDENT,
     [] { return CreateEventNewResident(Residents(1).at(0), 0); }},
    {"exit", TYPE_EXIT, CreateExit},
    {"exp get", TYPE_EXP_GET,
     [] {
         constexpr BattlePrize kPrizes[] = {
             {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 120},
             {.type = PrizeType::Exp, .paramId = Param::HP, .value = 30},
             {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 40}};
         return CreateExpGet(Residents(3), {std::begin(kPrizes), std::end(kPrizes)}, false);
     }},
    {"facility info", TYPE_FACILITY_INFO, [] { return CreateFacilityInfo(Hall()); }},
    {"facility levelup", TYPE_FACILITY_LEVELUP,
     [] { return CreateFacilityLevelup(Hall(), false); }},
    {"facility lvup confirm", TYPE_FACILITY_LVUP_CONFIRM,
     [] { return CreateFacilityLvupConfirm(Hall()); }},
    {"friend apply", TYPE_FRIEND_QUESTION, [] { return CreateFriendApply(SomeFriend()); }},
    {"friend approve", TYPE_FRIEND_QUESTION, [] { return CreateFriendApprove(SomeFriend()); }},
    {"friend list", TYPE_FRIEND_LIST, CreateFriendList},
    {"friend menu", TYPE_FRIEND_MENU, CreateFriendMenu},
    {"friend present", TYPE_FRIEND_PRESENT, [] { return CreateFriendPresent(7); }},
    {"friend refuse", TYPE_FRIEND_QUESTION, [] { return CreateFriendRefuse(SomeFriend()); }},
    {"friend requests", TYPE_FRIEND_REQUESTS, CreateFriendRequests},
    {"friend search", TYPE_FRIEND_SEARCH, CreateFriendSearch},
    {"friend thank", TYPE_FRIEND_THANK,
     [] { return CreateFriendThank(SomeFriend().friendId, Town()); }},
    {"gacha count select", TYPE_GACHA_COUNT_SELECT,
     [] { return CreateGachaCountSelect(GachaType::Item); }},
    {"gacha items", TYPE_GACHA, [] { return CreateGacha(GachaType::Item, 10); }},
    {"gacha people", TYPE_GACHA, [] { return CreateGacha(GachaType::Job, 1); }},
    {"gacha prize list", TYPE_GACHA_PRIZE_LIST,
     [] { return CreateGachaPrizeList(GachaType::Job); }},
    {"gacha type select", TYPE_GACHA_TYPE_SELECT, CreateGachaTypeSelect},
    {"get building", TYPE_GET_EVENT,
     [] {
         return CreateGetEvent(
             {.kind = GetEventType::Chip, .id = (*Data::mapChipData.begin()).id, .message = 1});
     }},
    {"get item", TYPE_GET_EVENT,
     [] {
         return CreateGetEvent(
             {.kind = GetEventType::Item, .id = SomeGoods()->id, .num = 3, .message = 3});
     }},
    {"get valuable", TYPE_GET_EVENT,
     [] {
         return CreateGetEvent(
             {.kind = GetEventType::valuable, .id = (*Data::valuableData.begin()).id});
     }},
    {"guerrilla dungeon", TYPE_GUERRILLA_DUNGEON, [] { return CreateGuerrillaDungeon(Hall()); }},
    {"highscore", TYPE_HIGHSCORE,
     [] {
         return CreateHighscore({1234, 56, 7890, 12345, 15, 20, 31, 26, 40});
     }},
    {"highscore register", TYPE_HIGHSCORE_RESIGSTER, CreateHighscoreRegister},
    {"house policy", TYPE_HOUSE_POLICY,
     [] {
         return CreateHousePolicy(FirstOf(ComponentType::Resident), FirstOf(ComponentType::Land));
     }},
    {"inherit production", TYPE_INHERIT_PRODUCTION,
     [] {
         auto people = Residents(3);
         auto& masters = Worlds::Instance().Main.system<InheritSystem>();
         masters.Retire(*people.at(2));
         return CreateInheritProdction(masters.masterHumans().back(), people[1]);
     }},
    {"inherit select", TYPE_INHERIT_SELECT, CreateInheritSelect},
    {"item add to town select", TYPE_ITEM_ADD_TO_TOWN_SELECT,
     [] { return CreateItemAddToTownSelect(SomeGoods(), 5); }},
    {"item box", TYPE_ITEM_BOX, [] { return CreateItemBox(); }},
    {"item box for an egg", TYPE_ITEM_BOX,
     [] {
         return CreateItemBox({.mode = ITEM_BOX_MODE_EGG_HATCH,
                               .who = GrowingEgg(),
                               .feed = std::make_shared<std::vector<std::array<int, 2>>>()});
     }},
    {"item box for somebody", TYPE_ITEM_BOX,
     [] {
         return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP,
                               .mode = ITEM_BOX_MODE_EQUIP,
                               .who = Residents(1).at(0),
                               .equipSlot = 0});
     }},
    {"item box for the smith", TYPE_ITEM_BOX,
     [] { return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP, .mode = ITEM_BOX_MODE_BLACK_SMITH}); }},
    {"job recruit chance list", TYPE_JOB_RECRUIT_CHANCE_LIST, CreateJobRecruitChanceList},
    {"job shop list", TYPE_JOB_SHOP_LIST, CreateJobShopList},
    {"king rank up", TYPE_KING_RANK_UP, [] { return CreateKingRankUp(Ruler()); }},
    {"land setting", TYPE_LAND_SETTING,
     [] {
         return CreateLandSetting(FirstOf(ComponentType::Resident), FirstOf(ComponentType::Land));
     }},
    {"lookout setting", TYPE_LOOKOUT_SETTING,
     [] { return CreateLookoutSetting(Building(MapChipData::CATEGORY_TOWER)); }},
    {"lose", TYPE_LOSE, [] { return CreateLose(Town()->town().name); }},
    {"manual", TYPE_MANUAL, CreateManual},
    {"material buy", TYPE_MESSAGE_BELT, [] { return CreateMaterialBuy(SomeGoods()->id, 5); }},
    {"material shop list", TYPE_MATERIAL_SHOP_LIST, CreateMaterialShopList},
    {"menu", TYPE_MENU, CreateMenu},
    {"message belt", TYPE_MESSAGE_BELT,
     [] {
         return CreateMessageBelt([](Graphics& g, int x, int y) {
             g.DrawString("装備を変更しました", x + 120, y + 26, Graphics::ANCHOR_CENTER,
                          AppData::ColorWhite);
         });
     }},
    {"message box", TYPE_MESSAGE_BOX, [] { return CreateMessageBox("装備を変更しました"); }},
    {"migration", TYPE_MIGRATION, CreateMigration},
    {"miner setting", TYPE_MINER_SETTING,
     [] { return CreateMinerSetting(Building(MapChipData::CATEGORY_MINE)); }},
    {"mission select", TYPE_MISSION_SELECT, CreateMissionSelect},
    {"mix", TYPE_MONSTER_FRAM_LIST,
     [] { return CreateMonsterFarmList(2, Ally(), std::make_shared<std::vector<Entity*>>()); }},
    {"monster born", TYPE_MONSTER_BORN, [] { return CreateMonsterBorn(GrowingEgg()); }},
    {"monster expectation", TYPE_MONSTER_EXPECTATION,
     [] { return CreateMonsterExpectation(GrowingEgg()); }},
    {"monster farm list", TYPE_MONSTER_FRAM_LIST,
     [] { return CreateMonsterFarmList(0, nullptr, nullptr); }},
    {"monster grow", TYPE_MONSTER_GROW, [] { return CreateMonsterGrow(nullptr); }},
    {"monster list", TYPE_MONSTER_LIST, CreateMonsterList},
    {"monster shop", TYPE_MONSTER_SHOP, CreateMonsterShop},
    {"name change", TYPE_NAME_CHANGE, CreateNameChange},
    {"new friend bonus", TYPE_FRIEND_PRESENT, CreateNewFriendBonus},
    {"new job find", TYPE_NEW_JOB_FIND, [] { return CreateNewJobFind(2, 3); }},
    {"new resident", TYPE_NEW_RESIDENT,
     [] { return CreateNewResident(Residents(2).back(), Town()); }},
    {"new resident finding way select", TYPE_NEW_RESIDENT_FINDING_WAY_SELECT,
     [] { return CreateNewResidentFindingWaySelect(Town()); }},
    {"new resident select", TYPE_NEW_RESIDENT_SELECT,
     [] { return CreateNewResidentSelect(Town()); }},
    {"new townhall", TYPE_NEW_TOWN_HALL, [] { return CreateNewTownhall(Town()); }},
    {"newgame", TYPE_NEW_GAME, CreateNewgame},
    {"nickname", TYPE_NICKNAME, [] { return CreateNickname(); }},
    {"number dialog", TYPE_DIALOG,
     [] { return MakeCountDialog("いくつ購入しますか?", "購入\t戻る", 20, 30); }},
    {"open production", TYPE_OPEN_PRODUCTION, [] { return CreateOpenProduction(2, -1); }},
    {"ostrel info", TYPE_OSTREL_INFO, CreateOstrelInfo},
    {"pay cost", TYPE_PAY_COST,
     [] {
         return CreatePayCost(GiveSomething, {{999999, AppData::CURRENCY_POINT, Param::Wood}});
     }},
    {"peace rate", TYPE_PEACE_RATE, [] { return CreatePeaceRate(200); }},
    {"play bonus", TYPE_FRIEND_PRESENT, CreatePlayBonus},
    {"potential up", TYPE_POTENTIAL_UP, [] { return CreatePotentialUp(Residents(1).at(0), 1, 1); }},
    {"rank up", TYPE_RANK_UP, [] { return CreateRankUp(10, 2); }},
    {"relocation choice", TYPE_RELOCATION_SHOP, [] { return CreateRelocationSelect(1, Town()); }},
    {"relocation select", TYPE_RELOCATION_SHOP, [] { return CreateRelocationSelect(0, nullptr); }},
    {"research find", TYPE_RESEARCH_FIND, [] { return CreateResearchFind(SomeResearch()); }},
    {"research notice", TYPE_RESEARCH_NOTICE, [] { return CreateResearchNotice(SomeResearch()); }},
    {"research select", TYPE_RESEARCH_SELECT,
     [] { return CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL); }},
    {"researcher select", TYPE_RESEARCHER_SELECT, CreateResearcherSelect},
    {"researcher setting", TYPE_RESEARCHER_SETTING, [] { return CreateResearcherSetting(Hall()); }},
    {"resident grow", TYPE_RESIDENT_GROW,
     [] {
         return CreateResidentGrow(nullptr, std::make_shared<std::vector<Entity*>>(Residents(99)),
                                   false);
     }},
    {"resident list", TYPE_RESIDENT_LIST, [] { return CreateResidentList(); }},
    {"resident list for a tower", TYPE_RESIDENT_LIST,
     [] {
         return CreateResidentList({.mode = RESIDENT_LIST_MODE_STAFF_SELECT,
                                    .facility = Building(MapChipData::CATEGORY_TOWER)});
     }},
    {"resident list of explorers", TYPE_RESIDENT_LIST,
     [] { return CreateResidentList({.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT}); }},
    {"resident menu", TYPE_RESIDENT_MENU, [] { return CreateResidentMenu(Residents(2).back()); }},
    {"resident profile", TYPE_RESIDENT_PROFILE, [] { return CreateResidentProfile(nullptr); }},
    {"return from survey", TYPE_RETURN_FROM_SURVEY,
     [] { return CreateReturnFromSurvey(Residents(1).at(0)); }},
    {"review", TYPE_REVIEW, CreateReview},
    {"revival", TYPE_REVIVAL,
     [] { return CreateRevival(Residents(2).back(), Residents(1).at(0)); }},
    {"save", TYPE_SAVE, CreateSave},
    {"select egg room", TYPE_SELECT_FORM, [] { return CreateSelectEggRoom(Hut()); }},
    {"select monster farm", TYPE_SELECT_FORM,
     [] { return CreateSelectMonsterFarm(Ally(), Hut()); }},
    {"select monster shop", TYPE_SELECT_FORM, CreateSelectMonsterShop},
    {"shop select", TYPE_SHOP_SELECT, CreateShopSelect},
    {"skill select", TYPE_SKILL_SELECT, [] { return CreateSkillSelect(Residents(1).at(0), 0); }},
    {"skill slot", TYPE_SKILL_SLOT,
     [] { return CreateSkillSlot(Residents(1).at(0), Everybody()); }},
    {"slot house", TYPE_SLOT_HOUSE, CreateSlotHouse},
    {"stamina", TYPE_DIALOG,
     [] {
         return MakeStaminaRecoverDialog(
             Language::LT("<0>を最大まで回復します", Language::LT(Param::Names[Param::Stamina])),
             10);
     }},
    {"start ostrel", TYPE_START_OSTREL, CreateStartOstrel},
    {"sub menu", TYPE_SUB_MENU,
     [] {
         return CreateSubMenu({.x = 60, .y = 60, .ids = {0, 1, 2, 3}, .blur = true});
     }},
    {"support", TYPE_SUPPORT, CreateSupport},
    {"survey result", TYPE_SURVEY_RESULT,
     [] { return CreateSurveyResult(SurveyResult(SomeSurvey())); }},
    {"survey select", TYPE_SURVEY_SELECT,
     [] {
         Location hall = At(*Hall());
         return CreateSurveySelect(Residents(1).at(0), hall.x, hall.y);
     }},
    {"talk", TYPE_TALK, [] { return MakeTalkForm(0, Language::LT("ダイヤ")); }},
    {"tapjoy", TYPE_TAPJOY, [] { return CreateTapjoy(MyTapjoy::CONTENT_TYPE_OFFERWALL); }},
    {"tapjoy video", TYPE_TAPJOY, [] { return CreateTapjoy(MyTapjoy::CONTENT_TYPE_MOVIE); }},
    {"time shortening", TYPE_DIALOG,
     [] {
         return MakeTimeShorteningDialog(
             Language::LT("<0>を<br>すぐに完了します", Language::LT("調査")), 12,
             [] { return int64_t(3725); }, [] { GiveSomething(); });
     }},
    {"town shop", TYPE_TOWN_SHOP, CreateTownShop},
    {"treasure box open", TYPE_TREASURE_BOX_OPEN,
     [] {
         return CreateTreasureBoxOpen(
             "宝箱", std::queue<TreasureResult>(
                         {{{DataTypes::Item, SomeGoods()->id}, 3},
                          {{DataTypes::Valuable, (*Data::valuableData.begin()).id}, 1},
                          {{DataTypes::Job, 8}, 1}}));
     }},
    {"trial shop list", TYPE_TRIAL_SHOP_LIST, [] { return CreateTrialShopList(3, 0); }},
    {"trial shop select", TYPE_TRIAL_SHOP_SELECT, CreateTrialShopSelect},
    {"trophy", TYPE_TROPHY, CreateTrophy},
    {"trophy bonus", TYPE_TROPY_BONUS,
     [] {
         std::vector<TrophyData*> trophies;
         for (TrophyData& trophy : Data::trophyData)
             if (trophies.size() < 3) trophies.push_back(&trophy);
         return CreateTrophyBonus(trophies);
     }},
    {"valuable confirm", TYPE_VALUABLE_CONFIRM,
     [] { return CreateValuableConfirm((*Data::valuableData.begin()).id); }},
    {"valuable list menu", TYPE_VALUABLE_LIST, CreateValuableListMenu},
    {"valuable list shop", TYPE_VALUABLE_LIST, CreateValuableListShop},
    {"world domination", TYPE_WORLD_DOMINATION, CreateWorldDomination},
};

}  // namespace

SubFormRef CreateByName(std::string_view name) {
    for (const auto& screen : kScreens)
        if (screen.name == name) return screen.create();
    return nullptr;
}

SubFormRef CreateByNumber(int type) {
    for (const auto& screen : kScreens)
        if (screen.type == type) return screen.create();
    return nullptr;
}

std::vector<std::string_view> ScreenNames() {
    std::vector<std::string_view> names;
    for (const auto& screen : kScreens) names.push_back(screen.name);
    return names;
}

}  // namespace game
