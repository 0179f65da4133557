#pragma once
#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "game/screens/screen_ref.h"

// Questions, messages and talks.
namespace game {
struct Cost;

struct DialogOptions {
    int defaultSelect = 0;
    std::string_view title = "メッセージ";
    int softLabelLeft = -1;
    std::function<void()> onSoftLabelLeft = {};
    int toRead = 0;  // milliseconds without touches, if a hasty "Yes" would cost much
};
SubFormRef MakeDialog(std::string_view text, std::string_view buttons = "了解",
                      DialogResultMethod method = {}, const DialogOptions& options = {});
// … which also asks for a number from 1 to maxCount. `unitPrice` is in copper coins.
SubFormRef MakeCountDialog(std::string_view text, std::string_view buttons, int maxCount,
                           int unitPrice = 0);
SubFormRef MakeStaminaRecoverDialog(std::string_view text, int cost);
bool HasStaminaFor(int cost);  // if not, offers to buy energy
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
// The building stands a little below the middle, so that the panel does not hide the buttons above
// its roof.
SubFormRef CreateCameraMoveToBuilding(int cellX, int cellY, std::function<void()> cameraMoved = {},
                                      int frameLength = 20);
// `buy` runs after the payment and returns whether the player got the goods. If not, the price is
// given back.
SubFormRef CreatePayCost(std::function<bool()> buy, std::vector<Cost> costs);
struct SubMenuOptions {
    int x, y;              // the point beside which it opens
    std::vector<int> ids;  // of its rows
    bool blur = false;
    DrawContent draw = {};  // drawn above it
};
SubFormRef CreateSubMenu(SubMenuOptions options);

}  // namespace game
