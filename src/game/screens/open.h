#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <queue>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/game.h"

// How every screen is opened. A factory only makes the screen; who opens it pushes it, keeps it
// when it wants to read the answer later, and never needs to know its class.
namespace morvo {
class Graphics;
}
namespace game {
class BossConquest;
class Conquest;
class Entity;
class SubForm;
struct ApplyTask;
struct BattlePrize;
struct Cost;
struct Dispatch;
struct Friend;
struct Goods;
struct ItemData;
struct MonsterData;
struct Research;
struct SurveyResult;
struct TreasureResult;
struct TrophyData;
enum class GachaType;
enum class GetEventType;

using SubFormRef = std::shared_ptr<SubForm>;
using DialogResultMethod = std::function<void(int result)>;  // the button, −1 after "back"
using DrawContent = std::function<void(morvo::Graphics&, int x, int y)>;
using EntityList = std::shared_ptr<std::vector<Entity*>>;  // edited in place by both screens
using FeedList = std::shared_ptr<std::vector<std::array<int, 2>>>;  // {item, count} as chosen

// Questions, notices and talk.
struct DialogOptions {
    int defaultSelect = 0;
    std::string_view title = "メッセージ";
    int softLabelLeft = -1;
    std::function<void()> onSoftLabelLeft = {};
};
SubFormRef MakeDialog(std::string_view text, std::string_view buttons = "了解",
                      DialogResultMethod method = {}, const DialogOptions& options = {});
// … and how many: from 1 to maxCount, at so many copper coins each.
SubFormRef MakeCountDialog(std::string_view text, std::string_view buttons, int maxCount,
                           int unitPrice = 0);
SubFormRef MakeStaminaRecoverDialog(std::string_view text, int cost);
bool HasStaminaFor(int cost);  // if not, it offers to fill the realm up
SubFormRef MakeTimeShorteningDialog(std::string_view text, int cost,
                                    std::function<int64_t()> getRemainingTimeSeconds,
                                    std::function<void()> execute, bool isReconfirmation = false);
SubFormRef MakeTalkForm(int talkId, std::string_view arg);
SubFormRef MakeTalkForm(int talkId, int charaIndex, std::string_view arg);
SubFormRef MakeTalkForm(int charaIndex, std::string_view text, std::string_view arg, int charaType);
SubFormRef MakeEvent(int id, std::string_view arg = "", std::vector<int> scr = {},
                     std::vector<Entity*> entity = {});
SubFormRef MakeEvent(std::string_view eventData, std::string_view arg, std::vector<int> scr = {},
                     std::vector<Entity*> entity = {});
SubFormRef CreateMessageBox(std::string_view text, int se = 11);
SubFormRef CreateMessageBelt(DrawContent drawContent);
SubFormRef CreateWait(int wait);
SubFormRef CreateCameraMove(int cursorTargetX, int cursorTargetY,
                            std::function<void()> cameraMoved = {}, int frameLength = 20);
// `buy` runs when all is paid, and answers whether the goods came; if not, the price goes back.
SubFormRef CreatePayCost(std::function<bool()> buy, std::vector<Cost> costs);

// Menus and the realm.
SubFormRef CreateMenu();
SubFormRef CreateSave();
SubFormRef CreateConfig();
SubFormRef CreateManual();
SubFormRef CreateExit();
SubFormRef CreateNewgame();
SubFormRef CreateNameChange();
SubFormRef CreateStartOstrel();
struct SubMenuOptions {
    int x, y;              // what it opens beside
    std::vector<int> ids;  // its rows
    bool blur = false;
    DrawContent draw = {};  // over it
};
SubFormRef CreateSubMenu(SubMenuOptions options);
SubFormRef CreateSlotHouse();
SubFormRef CreateReview();
SubFormRef CreateWeb(std::string_view url);
SubFormRef CreateChat();                   // null where there is none
SubFormRef CreateTapjoy(int contentType);  // offers or a video (MyTapjoy::ContentType)
SubFormRef CreateOstrelInfo();
SubFormRef CreateHighscore(const std::array<int, 9>& figures);
SubFormRef CreateHighscoreRegister();
SubFormRef CreatePeaceRate(int raiseRate);
SubFormRef CreateCapture(const ItemData* itemData);
SubFormRef CreateRankUp(int bonusCoins, int residentExtraNum);
SubFormRef CreateKingRankUp(Entity* king);
SubFormRef CreateLose(std::string_view townName);
SubFormRef CreateWorldDomination();
SubFormRef CreateTrophy();
SubFormRef CreateTrophyBonus(std::vector<TrophyData*> trophies);
SubFormRef CreateMissionSelect();
struct Gain {
    GetEventType kind;
    int id = -1, num = 1;  // of the kind's table
    int message = -1;      // an event message
};
SubFormRef CreateGetEvent(const Gain& gain);

// Residents.
enum ResidentListMode : int {
    RESIDENT_LIST_MODE_NORMAL,
    RESIDENT_LIST_MODE_LAND_GIVE,
    RESIDENT_LIST_MODE_RESIDENTS_SWAP,
    RESIDENT_LIST_MODE_EXPLORER_SELECT,
    RESIDENT_LIST_MODE_STAFF_SELECT,
    RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT,
    RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND,
    RESIDENT_LIST_MODE_LODGER_SELECT,
    RESIDENT_LIST_MODE_PVP_SELECT,
    RESIDENT_LIST_MODE_INHERRIT_SELECT,
    RESIDENT_LIST_MODE_MASTER_CREATE,
    RESIDENT_LIST_MODE_RELOCATION_SELECT,
    RESIDENT_LIST_MODE_END,
};
struct ResidentListOptions {
    int mode = RESIDENT_LIST_MODE_NORMAL;         // what for
    Entity *land = nullptr, *facility = nullptr;  // that somebody is chosen for
    EntityList members = {};                      // who has been chosen already
    std::shared_ptr<Conquest> conquest = {};
    std::shared_ptr<Dispatch> dispatch = {};
    bool townSwitch = true;
};
SubFormRef CreateResidentList(ResidentListOptions options = {});
Entity* GetChosenResident(const SubForm& residentList);  // once it has closed; null: nobody
enum ResidentControl {
    RESIDENT_CTRL_NONE,
    RESIDENT_CTRL_ITEM_SELECT,        // an item is for him
    RESIDENT_CTRL_FRIEND_DECIDE,      // friends shall meet him
    RESIDENT_CTRL_FRIEND_CHECK,       // a friend's character
    RESIDENT_CTRL_APPLAY,             // only to look at
    RESIDENT_CTRL_INHERIT,            // a master
    RESIDENT_CTRL_MASTER,             // … who becomes one
    RESIDENT_CTRL_RELOCATION,         // who leaves for the agency
    RESIDENT_CTRL_RELOCATOR_DETAIL,   // … waits there
    RESIDENT_CTRL_DECIDE_RELOCATION,  // … and moves into `town`
};
struct ResidentProfileOptions {
    int ctrl = RESIDENT_CTRL_NONE;
    int itemId = -1, amount = 0;  // that he is to get
    Entity* town = nullptr;
};
SubFormRef CreateResidentProfile(Entity* resident, const ResidentProfileOptions& options = {});
SubFormRef CreateResidentMenu(Entity* resident);
SubFormRef CreateSkillSlot(Entity* resident, EntityList residents);
SubFormRef CreateSkillSelect(Entity* who, int slot);
SubFormRef CreateEquipment(Entity* resident, EntityList residents);
SubFormRef CreateResidentGrow(Entity* resident, EntityList residents, bool cacheTry);
SubFormRef CreateEquipGrow(int equipId);
SubFormRef CreatePotentialUp(Entity* entity, int dataId, int gender);
SubFormRef CreateExpGet(std::vector<Entity*> members, std::vector<BattlePrize> exps,
                        bool allowWounded);
SubFormRef CreateNewResident(Entity* human, Entity* town);
SubFormRef CreateNewResidentSelect(Entity* town);
SubFormRef CreateNewResidentFindingWaySelect(Entity* town);
enum ArrivalMode { EVENT_NEW_RESIDENT_MODE_NORMAL, EVENT_NEW_RESIDENT_MODE_RELOCATION };
SubFormRef CreateEventNewResident(Entity* resident, int mode);
SubFormRef CreateNewJobFind(int jobId, int extraRecruitChance);
SubFormRef CreateJobRecruitChanceList();
SubFormRef CreateEndOfLife(Entity* entity);
SubFormRef CreateRevival(Entity* daiResident, Entity* monk);
SubFormRef CreateInheritSelect();
SubFormRef CreateInheritProdction(Entity* master, Entity* pupil);
SubFormRef CreateRelocationSelect(int mode, Entity* town);

// Monsters and eggs.
SubFormRef CreateMonsterFarmList(int mode, Entity* entity1, EntityList entities);
SubFormRef CreateSelectForm(int mode, Entity* entity1, Entity* entity2);
SubFormRef CreateSelectMonsterFarm(Entity* monster, Entity* room);
SubFormRef CreateSelectMonsterRecover(Entity* monster);
SubFormRef CreateSelectMonsterShop();
SubFormRef CreateSelectEggRoom(Entity* room);
SubFormRef CreateMonsterList();
SubFormRef CreateMonsterShop();
SubFormRef CreateEggHatching(Entity* egg);
SubFormRef CreateEggList(Entity* setPlace);
SubFormRef CreateMonsterExpectation(Entity* egg);
SubFormRef CreateMonsterBorn(Entity* egg);
SubFormRef CreateAllyMonsterProfile(Entity* monster);
SubFormRef CreateAllyMonsterGrow(Entity* monster);
SubFormRef CreateMonsterGrow(Entity* baseMonster);

// Towns, buildings and production.
SubFormRef CreateBuild();
SubFormRef CreateBuildingList();
SubFormRef CreateBuildComplete(int chipId);
SubFormRef CreateNewTownhall(Entity* town);
SubFormRef CreateAreaOpen();
SubFormRef CreateOpenProduction(int type, int menuId);
SubFormRef CreateFacilityInfo(Entity* facility);
SubFormRef CreateFacilityLevelup(Entity* facility, bool unlock);
SubFormRef CreateFacilityLvupConfirm(Entity* facility);
SubFormRef CreateBelongTownSelect(Entity* facility);
SubFormRef CreateStaffAssignForm(Entity* building);  // null where nobody is assigned
SubFormRef CreateLookoutSetting(Entity* facility);
SubFormRef CreateMinerSetting(Entity* facility);
SubFormRef CreateResearcherSetting(Entity* facility);
SubFormRef CreateCartSetting(Entity* cartPark);
SubFormRef CreateCartSettingTarget(Entity* fromTown);
SubFormRef CreateCartSettingRes();
SubFormRef CreateLandSetting(Entity* resident, Entity* land);
SubFormRef CreateHousePolicy(Entity* resident, Entity* land);
enum ResearchOrderMode { RESEARCH_ORDER_MODE_NORMAL, RESEARCH_ORDER_MODE_SKIP };  // running first
SubFormRef CreateResearchSelect(int orderMode);
SubFormRef CreateResearcherSelect();
SubFormRef CreateResearchNotice(const Research& research);
SubFormRef CreateResearchFind(const Research& research);

// Items, shops and the lottery.
enum ItemBoxTab {
    ITEM_BOX_TAB_GENERAL_ITEM,
    ITEM_BOX_TAB_ITEM,
    ITEM_BOX_TAB_EQUIP,
    ITEM_BOX_TAB_SKILL,
    ITEM_BOX_TAB_END,
};
enum ItemBoxMode {
    ITEM_BOX_MODE_NORMAL,       // to look at things, use them or hand them out
    ITEM_BOX_MODE_EQUIP,        // its result is a piece for `equipSlot`
    ITEM_BOX_MODE_BLACK_SMITH,  // a piece to work on
    ITEM_BOX_MODE_EGG_HATCH,    // food for the egg `who`, into `feed`
};
struct ItemBoxOptions {
    int tab = ITEM_BOX_TAB_GENERAL_ITEM, mode = ITEM_BOX_MODE_NORMAL;
    Entity* who = nullptr;  // for whom something is chosen
    int equipSlot = -1;     // … and where he will wear it
    FeedList feed = {};     // what has been chosen already
    bool townSwitch = true;
};
SubFormRef CreateItemBox(ItemBoxOptions options = {});
SubFormRef CreateItemAddToTownSelect(const ItemData* itemData, int num);
SubFormRef CreateItemAddToTownSelect(std::vector<Goods> items);  // all into one town
SubFormRef CreateShopSelect();
SubFormRef CreateTownShop();
SubFormRef CreateJobShopList();
SubFormRef CreateMaterialShopList();
SubFormRef CreateMaterialBuy(int itemId, int num);
SubFormRef CreateCoinTradeShop();
SubFormRef CreateBuyerShop();
SubFormRef CreateEquipExchange();
SubFormRef CreateValuableListMenu();
SubFormRef CreateValuableListShop();
SubFormRef CreateValuableConfirm(int id);
enum CollectionListMode { COLLECTION_LIST_MODE_READONLY, COLLECTION_LIST_MODE_EXHIBITION_SELECT };
SubFormRef CreateCollectionList(int mode, Entity* shelf, Entity* land);
SubFormRef CreateGacha(GachaType type, int count);
SubFormRef CreateGachaTypeSelect();
SubFormRef CreateGachaCountSelect(GachaType type);
SubFormRef CreateGachaPrizeList(GachaType type);
SubFormRef CreateDeliveryNotice(std::vector<std::shared_ptr<ApplyTask>> delivery);

// Expeditions, battles and friends.
SubFormRef CreateDeparture(int mode, std::vector<Entity*> residents,
                           std::vector<Entity*> supporters);
SubFormRef CreateBossConquestDeparture(const BossConquest& conquest);
SubFormRef CreateConquestMemberSelect(std::shared_ptr<Conquest> conquest);
SubFormRef CreateEndlessDungeon(Entity* entrance);
SubFormRef CreateGuerrillaDungeon(Entity* entrance);
SubFormRef CreateBossBattleStart(const MonsterData& boss);
SubFormRef CreateTreasureBoxOpen(std::string_view title, std::queue<TreasureResult> results);
SubFormRef CreateSurveySelect(Entity* surveyor, int xi, int yi);
SubFormRef CreateSurveyResult(const SurveyResult& result);
SubFormRef CreateReturnFromSurvey(Entity* surveyor);
SubFormRef CreateArenaSelect();
SubFormRef CreateRandomArena();              // against whoever stands on the island
SubFormRef CreateTargetArena(int friendId);  // … whom one remembers
SubFormRef CreateArenaHistory(int page);
SubFormRef CreateArenaResultReward(bool won);
SubFormRef CreateArenaResultPoint(int won);
SubFormRef CreateArenaResultPointSrever(int winCount, int loseCount);  // of attacks by others
SubFormRef CreateArenaResultRequest();
SubFormRef CreateBattleScoreRankingSend();
SubFormRef CreateBattleScoreRankingResult();
SubFormRef CreateBattleScoreHistory();
SubFormRef CreateCampaign();
SubFormRef CreateCampaignReward(int campaignId);
SubFormRef CreateCampaignDefeatList(int campaignId, int number);  // of one of its targets
SubFormRef CreateFriendCallSelect(std::shared_ptr<std::vector<int>> friends,
                                  std::shared_ptr<Conquest> conquest);
SubFormRef CreateFriendThank(int friendId, Entity* town);
SubFormRef CreateFriendPresent(int count);  // thanks that have come
SubFormRef CreateFriendBye(int friendId);
SubFormRef CreateTrialShopSelect();
SubFormRef CreateTrialShopList(int count, int cost);

// The service.
SubFormRef CreateFriendMenu();
SubFormRef CreateFriendList();
SubFormRef CreateFriendRequests();
SubFormRef CreateFriendSearch();
SubFormRef CreateFriendInvite(Entity* bed);           // to stay at an inn
SubFormRef CreateFriendApply(const Friend& other);    // asks him
SubFormRef CreateFriendApprove(const Friend& other);  // who has asked
SubFormRef CreateFriendRefuse(const Friend& other);   // him, or a friend
SubFormRef CreateNickname(std::function<SubFormRef()> next = {});
SubFormRef CreateMigration();
SubFormRef CreateSupport();
SubFormRef CreateErrorReport(std::string error);  // the last screen of a game that has failed

}  // namespace game
