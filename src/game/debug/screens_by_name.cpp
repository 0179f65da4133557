#include "game/debug/screens_by_name.h"

#include "game/ecs/world.h"
#include "game/ecs/worlds.h"

// Called like their factories. One that needs arguments gets such as a player would come with.
namespace game {

SubFormRef CreateByName(std::string_view name) {
    constexpr struct {
        std::string_view name;
        SubFormRef (*create)();
    } kScreens[] = {
        {"area open", CreateAreaOpen},
        {"arena result request", CreateArenaResultRequest},
        {"arena select", CreateArenaSelect},
        {"battle score history", CreateBattleScoreHistory},
        {"battle score ranking result", CreateBattleScoreRankingResult},
        {"battle score ranking send", CreateBattleScoreRankingSend},
        {"build", CreateBuild},
        {"building list", CreateBuildingList},
        {"buyer shop", CreateBuyerShop},
        {"campaign", CreateCampaign},
        {"campaign defeat list", CreateCampaignDefeatList},
        {"campaign reward", CreateCampaignReward},
        {"cart setting res", CreateCartSettingRes},
        {"coin trade shop", CreateCoinTradeShop},
        {"config", CreateConfig},
        {"equip exchange", CreateEquipExchange},
        {"exit", CreateExit},
        {"friend present", CreateFriendPresent},
        {"gacha type select", CreateGachaTypeSelect},
        {"highscore register", CreateHighscoreRegister},
        {"inherit select", CreateInheritSelect},
        {"job recruit chance list", CreateJobRecruitChanceList},
        {"job shop list", CreateJobShopList},
        {"land setting",
         [] {
             World& world = Worlds::Instance().Main;
             return CreateLandSetting(world.GetSubSet(ComponentType::Resident).entity(),
                                      world.GetSubSet(ComponentType::Land).entity());
         }},
        {"manual", CreateManual},
        {"material shop list", CreateMaterialShopList},
        {"menu", CreateMenu},
        {"mission select", CreateMissionSelect},
        {"monster list", CreateMonsterList},
        {"monster shop", CreateMonsterShop},
        {"name change", CreateNameChange},
        {"newgame", CreateNewgame},
        {"ostrel info", CreateOstrelInfo},
        {"researcher select", CreateResearcherSelect},
        {"review", CreateReview},
        {"save", CreateSave},
        {"select monster shop", CreateSelectMonsterShop},
        {"shop select", CreateShopSelect},
        {"slot house", CreateSlotHouse},
        {"start ostrel", CreateStartOstrel},
        {"town shop", CreateTownShop},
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
