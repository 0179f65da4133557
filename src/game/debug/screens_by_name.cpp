#include "game/debug/screens_by_name.h"

#include "base/errors.h"
#include "game/ai/senses.h"
#include "game/combat/battle_system.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/combat/monster_system.h"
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
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/main/colors.h"
#include "game/main/currency.h"
#include "game/map/area_system.h"
#include "game/online/my_friend.h"
#include "game/progress/my_billing.h"
#include "game/screens/online/late_forms.h"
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
    SubFormRef (*create)();
} kScreens[] = {
    {"ally monster grow", [] { return CreateAllyMonsterGrow(Ally()); }},
    {"ally monster profile", [] { return CreateAllyMonsterProfile(Ally()); }},
    {"area open", CreateAreaOpen},
    {"arena history", [] { return CreateArenaHistory(0); }},
    {"arena result point", [] { return CreateArenaResultPoint(1); }},
    {"arena result request", CreateArenaResultRequest},
    {"arena result reward", [] { return CreateArenaResultReward(true); }},
    {"arena select", CreateArenaSelect},
    {"battle score history", CreateBattleScoreHistory},
    {"battle score ranking result", CreateBattleScoreRankingResult},
    {"battle score ranking send", CreateBattleScoreRankingSend},
    {"belong town select", [] { return CreateBelongTownSelect(Hall()); }},
    {"boss battle start", [] { return CreateBossBattleStart(*Data::monsterData.begin()); }},
    {"boss conquest departure",
     [] {
         auto boss = Boss();
         for (Entity* member : Residents(3)) boss->memberIds.push_back(member->id());
         return CreateBossConquestDeparture(*boss);
     }},
    {"build", CreateBuild},
    {"build complete", [] { return CreateBuildComplete(143); }},
    {"building list", CreateBuildingList},
    {"buyer shop", CreateBuyerShop},
    {"campaign", CreateCampaign},
    {"campaign defeat list", [] { return CreateCampaignDefeatList(0, 0); }},
    {"campaign reward", [] { return CreateCampaignReward(0); }},
    {"capture", [] { return CreateCapture(SomeGoods()); }},
    {"cart setting", [] { return CreateCartSetting(Hall()); }},
    {"cart setting res", CreateCartSettingRes},
    {"cart setting target", [] { return CreateCartSettingTarget(nullptr); }},
    {"coin trade shop", CreateCoinTradeShop},
    {"collection choice",
     [] {
         return CreateCollectionList(COLLECTION_LIST_MODE_EXHIBITION_SELECT, Hall(),
                                     FirstOf(ComponentType::Land));
     }},
    {"collection list",
     [] { return CreateCollectionList(COLLECTION_LIST_MODE_READONLY, nullptr, nullptr); }},
    {"config", CreateConfig},
    {"conquest member select", [] { return CreateConquestMemberSelect(Boss()); }},
    {"delivery notice",
     [] {
         return CreateDeliveryNotice(
             {std::make_shared<ApplyTask>(ApplyTask{.gift_ = SecureString("item20_3")})});
     }},
    {"departure", [] { return CreateDeparture(0, Residents(3), {}); }},
    {"dialog",
     [] {
         return MakeDialog("担当中の研究がリセットされます。<br>よろしいですか", "いいえ\tはい");
     }},
    {"egg hatching", [] { return CreateEggHatching(GrowingEgg()); }},
    {"egg list", [] { return CreateEggList(Hut()); }},
    {"end of life", [] { return CreateEndOfLife(Residents(2).back()); }},
    {"endless dungeon", [] { return CreateEndlessDungeon(Hall()); }},
    {"equip exchange", CreateEquipExchange},
    {"equip grow", [] { return CreateEquipGrow(SomeEquip().id); }},
    {"equipment", [] { return CreateEquipment(Residents(1).at(0), Everybody()); }},
    {"event", [] { return MakeEvent(0); }},
    {"event new resident", [] { return CreateEventNewResident(Residents(1).at(0), 0); }},
    {"exit", CreateExit},
    {"exp get",
     [] {
         constexpr BattlePrize kPrizes[] = {
             {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 120},
             {.type = PrizeType::Exp, .paramId = Param::HP, .value = 30},
             {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 40}};
         return CreateExpGet(Residents(3), {std::begin(kPrizes), std::end(kPrizes)}, false);
     }},
    {"facility info", [] { return CreateFacilityInfo(Hall()); }},
    {"facility levelup", [] { return CreateFacilityLevelup(Hall(), false); }},
    {"facility lvup confirm", [] { return CreateFacilityLvupConfirm(Hall()); }},
    {"friend apply", [] { return CreateFriendApply(SomeFriend()); }},
    {"friend approve", [] { return CreateFriendApprove(SomeFriend()); }},
    {"friend list", CreateFriendList},
    {"friend menu", CreateFriendMenu},
    {"friend present", [] { return CreateFriendPresent(7); }},
    {"friend refuse", [] { return CreateFriendRefuse(SomeFriend()); }},
    {"friend requests", CreateFriendRequests},
    {"friend search", CreateFriendSearch},
    {"friend thank", [] { return CreateFriendThank(SomeFriend().friendId, Town()); }},
    {"gacha count select", [] { return CreateGachaCountSelect(GachaType::Item); }},
    {"gacha items", [] { return CreateGacha(GachaType::Item, 10); }},
    {"gacha people", [] { return CreateGacha(GachaType::Job, 1); }},
    {"gacha prize list", [] { return CreateGachaPrizeList(GachaType::Job); }},
    {"gacha type select", CreateGachaTypeSelect},
    {"get building",
     [] {
         return CreateGetEvent(
             {.kind = GetEventType::Chip, .id = (*Data::mapChipData.begin()).id, .message = 1});
     }},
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
    {"guerrilla dungeon", [] { return CreateGuerrillaDungeon(Hall()); }},
    {"highscore",
     [] {
         return CreateHighscore({1234, 56, 7890, 12345, 15, 20, 31, 26, 40});
     }},
    {"highscore register", CreateHighscoreRegister},
    {"house policy",
     [] {
         return CreateHousePolicy(FirstOf(ComponentType::Resident), FirstOf(ComponentType::Land));
     }},
    {"inherit production",
     [] {
         auto people = Residents(3);
         auto& masters = Worlds::Instance().Main.system<InheritSystem>();
         masters.Retire(*people.at(2));
         return CreateInheritProdction(masters.masterHumans().back(), people[1]);
     }},
    {"inherit select", CreateInheritSelect},
    {"item add to town select", [] { return CreateItemAddToTownSelect(SomeGoods(), 5); }},
    {"item box", [] { return CreateItemBox(); }},
    {"item box for an egg",
     [] {
         return CreateItemBox({.mode = ITEM_BOX_MODE_EGG_HATCH,
                               .who = GrowingEgg(),
                               .feed = std::make_shared<std::vector<std::array<int, 2>>>()});
     }},
    {"item box for somebody",
     [] {
         return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP,
                               .mode = ITEM_BOX_MODE_EQUIP,
                               .who = Residents(1).at(0),
                               .equipSlot = 0});
     }},
    {"item box for the smith",
     [] { return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP, .mode = ITEM_BOX_MODE_BLACK_SMITH}); }},
    {"job recruit chance list", CreateJobRecruitChanceList},
    {"job shop list", CreateJobShopList},
    {"king rank up", [] { return CreateKingRankUp(Ruler()); }},
    {"land setting",
     [] {
         return CreateLandSetting(FirstOf(ComponentType::Resident), FirstOf(ComponentType::Land));
     }},
    {"lookout setting", [] { return CreateLookoutSetting(Building(MapChipData::CATEGORY_TOWER)); }},
    {"lose", [] { return CreateLose(Town()->town().name); }},
    {"manual", CreateManual},
    {"material buy", [] { return CreateMaterialBuy(SomeGoods()->id, 5); }},
    {"material shop list", CreateMaterialShopList},
    {"menu", CreateMenu},
    {"message belt",
     [] {
         return CreateMessageBelt([](Graphics& g, int x, int y) {
             g.DrawString("装備を変更しました", x + 120, y + 26, Graphics::ANCHOR_CENTER,
                          AppData::ColorWhite);
         });
     }},
    {"message box", [] { return CreateMessageBox("装備を変更しました"); }},
    {"migration", CreateMigration},
    {"miner setting", [] { return CreateMinerSetting(Building(MapChipData::CATEGORY_MINE)); }},
    {"mission select", CreateMissionSelect},
    {"mix",
     [] { return CreateMonsterFarmList(2, Ally(), std::make_shared<std::vector<Entity*>>()); }},
    {"monster born", [] { return CreateMonsterBorn(GrowingEgg()); }},
    {"monster expectation", [] { return CreateMonsterExpectation(GrowingEgg()); }},
    {"monster farm list", [] { return CreateMonsterFarmList(0, nullptr, nullptr); }},
    {"monster grow", [] { return CreateMonsterGrow(nullptr); }},
    {"monster list", CreateMonsterList},
    {"monster shop", CreateMonsterShop},
    {"name change", CreateNameChange},
    {"new friend bonus", CreateNewFriendBonus},
    {"new job find", [] { return CreateNewJobFind(2, 3); }},
    {"new resident", [] { return CreateNewResident(Residents(2).back(), Town()); }},
    {"new resident finding way select", [] { return CreateNewResidentFindingWaySelect(Town()); }},
    {"new resident select", [] { return CreateNewResidentSelect(Town()); }},
    {"new townhall", [] { return CreateNewTownhall(Town()); }},
    {"newgame", CreateNewgame},
    {"nickname", [] { return CreateNickname(); }},
    {"number dialog", [] { return MakeCountDialog("いくつ購入しますか?", "購入\t戻る", 20, 30); }},
    {"open production", [] { return CreateOpenProduction(2, -1); }},
    {"ostrel info", CreateOstrelInfo},
    {"pay cost",
     [] {
         return CreatePayCost(GiveSomething, {{999999, AppData::CURRENCY_POINT, Param::Wood}});
     }},
    {"peace rate", [] { return CreatePeaceRate(200); }},
    {"play bonus", CreatePlayBonus},
    {"potential up", [] { return CreatePotentialUp(Residents(1).at(0), 1, 1); }},
    {"rank up", [] { return CreateRankUp(10, 2); }},
    {"relocation choice", [] { return CreateRelocationSelect(1, Town()); }},
    {"relocation select", [] { return CreateRelocationSelect(0, nullptr); }},
    {"research find", [] { return CreateResearchFind(SomeResearch()); }},
    {"research notice", [] { return CreateResearchNotice(SomeResearch()); }},
    {"research select", [] { return CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL); }},
    {"researcher select", CreateResearcherSelect},
    {"researcher setting", [] { return CreateResearcherSetting(Hall()); }},
    {"resident grow",
     [] {
         return CreateResidentGrow(nullptr, std::make_shared<std::vector<Entity*>>(Residents(99)),
                                   false);
     }},
    {"resident list", [] { return CreateResidentList(); }},
    {"resident list for a tower",
     [] {
         return CreateResidentList({.mode = RESIDENT_LIST_MODE_STAFF_SELECT,
                                    .facility = Building(MapChipData::CATEGORY_TOWER)});
     }},
    {"resident list of explorers",
     [] { return CreateResidentList({.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT}); }},
    {"resident menu", [] { return CreateResidentMenu(Residents(2).back()); }},
    {"resident profile", [] { return CreateResidentProfile(nullptr); }},
    {"return from survey", [] { return CreateReturnFromSurvey(Residents(1).at(0)); }},
    {"review", CreateReview},
    {"revival", [] { return CreateRevival(Residents(2).back(), Residents(1).at(0)); }},
    {"save", CreateSave},
    {"select egg room", [] { return CreateSelectEggRoom(Hut()); }},
    {"select monster farm", [] { return CreateSelectMonsterFarm(Ally(), Hut()); }},
    {"select monster shop", CreateSelectMonsterShop},
    {"shop select", CreateShopSelect},
    {"skill select", [] { return CreateSkillSelect(Residents(1).at(0), 0); }},
    {"skill slot", [] { return CreateSkillSlot(Residents(1).at(0), Everybody()); }},
    {"slot house", CreateSlotHouse},
    {"stamina",
     [] {
         return MakeStaminaRecoverDialog(
             Language::LT("<0>を最大まで回復します", Language::LT(Param::Names[Param::Stamina])),
             10);
     }},
    {"start ostrel", CreateStartOstrel},
    {"sub menu",
     [] {
         return CreateSubMenu({.x = 60, .y = 60, .ids = {0, 1, 2, 3}, .blur = true});
     }},
    {"support", CreateSupport},
    {"survey result", [] { return CreateSurveyResult(SurveyResult(SomeSurvey())); }},
    {"survey select",
     [] {
         Location hall = At(*Hall());
         return CreateSurveySelect(Residents(1).at(0), hall.x, hall.y);
     }},
    {"talk", [] { return MakeTalkForm(0, Language::LT("ダイヤ")); }},
    {"time shortening",
     [] {
         return MakeTimeShorteningDialog(
             Language::LT("<0>を<br>すぐに完了します", Language::LT("調査")), 12,
             [] { return int64_t(3725); }, [] { GiveSomething(); });
     }},
    {"town shop", CreateTownShop},
    {"treasure box open",
     [] {
         return CreateTreasureBoxOpen(
             "宝箱", std::queue<TreasureResult>(
                         {{{DataTypes::Item, SomeGoods()->id}, 3},
                          {{DataTypes::Valuable, (*Data::valuableData.begin()).id}, 1},
                          {{DataTypes::Job, 8}, 1}}));
     }},
    {"trial shop list", [] { return CreateTrialShopList(3, 0); }},
    {"trial shop select", CreateTrialShopSelect},
    {"trophy", CreateTrophy},
    {"trophy bonus",
     [] {
         std::vector<TrophyData*> trophies;
         for (TrophyData& trophy : Data::trophyData)
             if (trophies.size() < 3) trophies.push_back(&trophy);
         return CreateTrophyBonus(trophies);
     }},
    {"valuable confirm", [] { return CreateValuableConfirm((*Data::valuableData.begin()).id); }},
    {"valuable list menu", CreateValuableListMenu},
    {"valuable list shop", CreateValuableListShop},
    {"world domination", CreateWorldDomination},
};

}  // namespace

SubFormRef CreateByName(std::string_view name) {
    for (const auto& screen : kScreens)
        if (screen.name == name) return screen.create();
    return nullptr;
}

std::vector<std::string_view> ScreenNames() {
    std::vector<std::string_view> names;
    for (const auto& screen : kScreens) names.push_back(screen.name);
    return names;
}

}  // namespace game
