/*
 * Loads the friends and their characters for the friend screens, and draws the cells and titles
 * that these share. FetchFriends chains its requests: first the friend list, then the characters,
 * and the list once more if the second answer reports a refusal. `then` runs at the end of the
 * chain.
 */
#include "game/screens/online/friend_parts.h"

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/figures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

// `then` runs only after a list has arrived. On failure the message opens and the screen closes,
// so callers need no error handling. The screen is held by reference and has to exist until the
// answer comes.
void FetchList(SubForm& screen, std::function<void()> then) {
    Online(screen, MyFriend::CgiGetFriendList(),
           [&screen, then](std::optional<MyFriend::Lists> lists) {
               if (!lists) {
                   screen.Push(MakeDialog(Http::GetErrorText()));
                   return void(screen.Pop());
               }
               MyFriend::GetInstance().RefreshFriendList(std::move(*lists));
               then();
           });
}

}  // namespace

void FetchFriends(SubForm& screen, std::function<void()> then) {
    FetchList(screen, [&screen, then] {
        // Keeps the highest count: with 12 saved and 9 friends now, it stays 12.
        int& best = AppData::Saved(AppData::SAVEI_BEST_FRIEND_NUM);
        best = std::max(best, int(MyFriend::GetInstance().friendList().size()));
        Online(screen, GameFriendManager::CgiRefreshFriend(true),
               [&screen, then](std::optional<GameFriendManager::Rows> rows) {
                   // A failure here does not stop the chain. The screen goes on with the
                   // characters that are already loaded.
                   if (rows) GameFriendManager::GetInstance().TakeFriends(*rows);
                   auto goOn = [then] {
                       // Has to follow the last refresh of the friend list, or characters of
                       // people who have just left it would stay.
                       GameFriendManager::GetInstance().RemoveNotFriend();
                       then();
                   };
                   rows && rows->hasRefused ? FetchList(screen, goOn) : goOn();
               });
    });
}

void DrawFriendCell(Graphics& g, int x, int y, std::string_view name, GameFriend* sent, int frame) {
    DrawSprite(g, Sprites(), RESCOM_SEB_FRIEND_FRAME, x, y, {.frame = 0});
    if (sent) DrawHuman(g, sent->GetFriendCharaEntity(), x + 14, y + 32, {.frame = frame});
    g.PushFont(8);
    // A width of 36 from x + 2 leaves 2 free on both sides of a cell that is 40 wide.
    DrawWalkingText(g, std::string(name), {x + 2, y + 39, 36, frame, AppData::ColorBlack});
    g.PopFont();
}

// Each possible friend needs a place, so a change of FRIEND_MAX needs other pages or cells, too.
static_assert(FriendPages::kPages * FriendPages::kCells == MyFriend::FRIEND_MAX);

std::string FriendPages::Title() const {
    // Pages count from 0, so the first one is shown as 1.
    return Language::LT("フレンド　<0>/<1>", page + 1, int(kPages));
}

void FriendPages::DrawArrows(Graphics& g, int frame) const {
    DrawTurnArrows(g, 12, 224, 112, frame);
}

}  // namespace game
