#include "game/debug/screens_by_name.h"

#include "base/errors.h"
#include "game/ai/senses.h"
#include "game/combat/battle_system.h"
#include "game/combat/monster_system.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/survey.h"
#include "game/data/survey_data.h"
#include "game/data/treasure_info.h"
#include "game/data/valuable_data.h"
#include "game/economy/grant.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/town/inherit_system.h"
#include "game/town/town_system.h"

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
    return Worlds::Instance().Main.GetSubSet(componentType).entity();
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
    return people;
}
// The first monster of the player that lives in a room, and the first egg that lies in one.
Entity* Ally() {
    Entities allies = Worlds::Instance().Main.system<MonsterSystem>().allyMonsters();
    if (allies.empty()) throw MorvoException("nobody has hatched yet");
    return allies.front();
}
Entity* GrowingEgg() {
    for (Entity& e : Worlds::Instance().Main.GetSubSet(ComponentType::Egg))
        if (e.egg().isGrowing()) return &e;
    throw MorvoException("no egg lies in a room yet");
}
Entity* Hut() { return Building(MapChipData::CATEGORY_MONSTER_HUT); }
EntityList Everybody() { return std::make_shared<std::vector<Entity*>>(Residents(INT_MAX)); }
ItemData* SomeGoods() {
    for (ItemData& item : Data::itemData)
        if (item.category == ItemData::CATEGORY_ITEM) return &item;
    return nullptr;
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

EquipData& SomeEquip() {
    for (EquipData& equip : Data::equipData)
        if (equip.isFound() && !equip.Check(EquipData::FLAG_EMPTY) &&
            equip.type != EquipData::TYPE_TOOL)
            return equip;
    throw MorvoException("no equipment is known yet");
}

}  // namespace

SubFormRef CreateByName(std::string_view name) {
    constexpr struct {
        std::string_view name;
        SubFormRef (*create)();
    } kScreens[] = {
        {"ally monster grow", [] { return CreateAllyMonsterGrow(Ally()); }},
        {"ally monster profile", [] { return CreateAllyMonsterProfile(Ally()); }},
        {"area open", CreateAreaOpen},
        {"arena history", [] { return CreateArenaHistory(0); }},
        {"arena result request", CreateArenaResultRequest},
        {"arena select", CreateArenaSelect},
        {"battle score history", CreateBattleScoreHistory},
        {"battle score ranking result", CreateBattleScoreRankingResult},
        {"battle score ranking send", CreateBattleScoreRankingSend},
        {"belong town select", [] { return CreateBelongTownSelect(Hall()); }},
        {"build", CreateBuild},
        {"building list", CreateBuildingList},
        {"buyer shop", CreateBuyerShop},
        {"campaign", CreateCampaign},
        {"campaign defeat list", [] { return CreateCampaignDefeatList(0, 0); }},
        {"campaign reward", [] { return CreateCampaignReward(0); }},
        {"cart setting", [] { return CreateCartSetting(Hall()); }},
        {"cart setting res", CreateCartSettingRes},
        {"coin trade shop", CreateCoinTradeShop},
        {"collection list",
         [] { return CreateCollectionList(COLLECTION_LIST_MODE_READONLY, nullptr, nullptr); }},
        {"config", CreateConfig},
        {"egg hatching", [] { return CreateEggHatching(GrowingEgg()); }},
        {"egg list", [] { return CreateEggList(Hut()); }},
        {"end of life", [] { return CreateEndOfLife(Residents(2).back()); }},
        {"endless dungeon", [] { return CreateEndlessDungeon(Hall()); }},
        {"equip exchange", CreateEquipExchange},
        {"equipment", [] { return CreateEquipment(Residents(1).at(0), Everybody()); }},
        {"equip grow", [] { return CreateEquipGrow(SomeEquip().id); }},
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
        {"facility lvup confirm", [] { return CreateFacilityLvupConfirm(Hall()); }},
        {"friend list", CreateFriendList},
        {"friend menu", CreateFriendMenu},
        {"friend present", [] { return CreateFriendPresent(7); }},
        {"friend requests", CreateFriendRequests},
        {"friend search", CreateFriendSearch},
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
        {"inherit production",
         [] {
             auto people = Residents(3);
             auto& masters = Worlds::Instance().Main.system<InheritSystem>();
             masters.Retire(*people.at(2));
             return CreateInheritProdction(masters.masterHumans().back(), people[1]);
         }},
        {"inherit select", CreateInheritSelect},
        {"item box", [] { return CreateItemBox(); }},
        {"item add to town select", [] { return CreateItemAddToTownSelect(SomeGoods(), 5); }},
        {"job recruit chance list", CreateJobRecruitChanceList},
        {"job shop list", CreateJobShopList},
        {"land setting",
         [] {
             return CreateLandSetting(FirstOf(ComponentType::Resident),
                                      FirstOf(ComponentType::Land));
         }},
        {"lookout setting",
         [] { return CreateLookoutSetting(Building(MapChipData::CATEGORY_TOWER)); }},
        {"lose", [] { return CreateLose(Town()->town().name); }},
        {"manual", CreateManual},
        {"material shop list", CreateMaterialShopList},
        {"menu", CreateMenu},
        {"migration", CreateMigration},
        {"miner setting", [] { return CreateMinerSetting(Building(MapChipData::CATEGORY_MINE)); }},
        {"mission select", CreateMissionSelect},
        {"monster born", [] { return CreateMonsterBorn(GrowingEgg()); }},
        {"monster expectation", [] { return CreateMonsterExpectation(GrowingEgg()); }},
        {"monster farm list", [] { return CreateMonsterFarmList(0, nullptr, nullptr); }},
        {"monster grow", [] { return CreateMonsterGrow(nullptr); }},
        {"monster list", CreateMonsterList},
        {"monster shop", CreateMonsterShop},
        {"name change", CreateNameChange},
        {"new job find", [] { return CreateNewJobFind(2, 3); }},
        {"new resident finding way select",
         [] { return CreateNewResidentFindingWaySelect(Town()); }},
        {"new resident select", [] { return CreateNewResidentSelect(Town()); }},
        {"newgame", CreateNewgame},
        {"nickname", CreateNickname},
        {"ostrel info", CreateOstrelInfo},
        {"peace rate", [] { return CreatePeaceRate(200); }},
        {"potential up", [] { return CreatePotentialUp(Residents(1).at(0), 1, 1); }},
        {"relocation select", [] { return CreateRelocationSelect(0, nullptr); }},
        {"research select", [] { return CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL); }},
        {"researcher select", CreateResearcherSelect},
        {"researcher setting", [] { return CreateResearcherSetting(Hall()); }},
        {"resident grow",
         [] {
             return CreateResidentGrow(
                 nullptr, std::make_shared<std::vector<Entity*>>(Residents(99)), false);
         }},
        {"resident list", [] { return CreateResidentList(); }},
        {"resident profile", [] { return CreateResidentProfile(nullptr); }},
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
        {"start ostrel", CreateStartOstrel},
        {"support", CreateSupport},
        {"survey result", [] { return CreateSurveyResult(SurveyResult(SomeSurvey())); }},
        {"survey select",
         [] {
             Location hall = At(*Hall());
             return CreateSurveySelect(Residents(1).at(0), hall.x, hall.y);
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
        {"trial shop select", CreateTrialShopSelect},
        {"trophy", CreateTrophy},
        {"valuable list menu", CreateValuableListMenu},
        {"valuable list shop", CreateValuableListShop},
        {"world domination", CreateWorldDomination},
    };
    for (const auto& screen : kScreens)
        if (screen.name == name) return screen.create();
    return nullptr;
}

}  // namespace game
