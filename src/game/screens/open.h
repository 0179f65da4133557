#pragma once
#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "game/screens/screen_ref.h"

// Questions, notices and talk.
namespace game {
struct Cost;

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
struct SubMenuOptions {
    int x, y;              // what it opens beside
    std::vector<int> ids;  // its rows
    bool blur = false;
    DrawContent draw = {};  // over it
};
SubFormRef CreateSubMenu(SubMenuOptions options);

}  // namespace game
