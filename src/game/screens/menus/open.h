#pragma once
#include <array>
#include <string_view>
#include <vector>

#include "game/screens/screen_ref.h"

// Screens of the main menu and of the realm as a whole.
namespace game {
struct ItemData;
struct TrophyData;
enum class GetEventType;

SubFormRef CreateMenu();
SubFormRef CreateSave();
SubFormRef CreateConfig();
SubFormRef CreateManual();
SubFormRef CreateExit();
SubFormRef CreateNewgame();
SubFormRef CreateNameChange();
SubFormRef CreateStartOstrel();
SubFormRef CreateSlotHouse();
SubFormRef CreateReview();
SubFormRef CreateWeb(std::string_view url);
SubFormRef CreateChat();                   // null: there is no chat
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
    int id = -1, num = 1;  // id in the table of this kind
    int message = -1;      // number of an event message
};
SubFormRef CreateGetEvent(const Gain& gain);
SubFormRef CreateOpenProduction(int type, int menuId);

}  // namespace game
