/*
 * Offers to befriend the opponent of the match just played. The factory copies the opponent out of
 * the Versus slot, so the screen no longer depends on it when ArenaResultPoint clears it. Choosing
 * the request first looks the opponent up online and then hands the found friend to the
 * application screen.
 */
#include "game/combat/team.h"
#include "game/common/app_data.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/my_friend.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/arena_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "service/http.h"

namespace game {
namespace {

// Asks whether to send a friend request to the opponent of a match.
class ArenaResultRequest final : public SubForm {
  public:
    explicit ArenaResultRequest(PvPUserData opponent)
        : SubForm({.type = TYPE_ARENA_RESULT_REQUEST,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          opponent_(std::move(opponent)) {}

  private:
    enum Button { LATER, REQUEST };

    void OnButton(int button) override {
        if (button == LATER) return void(Pop());
        // The outer optional is empty when the search itself failed: the error is shown and this
        // screen is not closed, so the player can choose again. The inner one is empty when the
        // search worked but found nobody; then the screen just closes.
        Online(*this, MyFriend::CgiSearchFriend(opponent_.friendId),
               [this](std::optional<std::optional<Friend>> found) {
                   if (!found) return Notice(Http::GetErrorText());
                   if (*found) Push(CreateFriendApply(**found));
                   Pop();
               });
    }

    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, 236, 216);
        DrawArenaStage(g, false);
        DrawArenaLine(g, 8, 47, opponent_.name, opponent_.battleRank);
        // An opponent may come without a team, and then the place on the left stays empty.
        if (opponent_.dispTeam_)
            DrawFighter(g, *opponent_.dispTeam_->Leader, 62, 156,
                        {.dir = 1, .frame = loopCounter_, .scale = 200});
        DrawButton(g, "フレンド申請", 122, 92, REQUEST);
        DrawButton(g, "また今度", 122, 126, LATER);
    }

    PvPUserData opponent_;
};

}  // namespace

SubFormRef CreateArenaResultRequest() {
    // No form exists yet at this point, so the arena system is taken from the main world and not
    // from world_. Call this while the Versus slot still holds the opponent.
    const auto& arena = Worlds::Instance().Main.system<PvPBattleSystem>();
    return std::make_shared<ArenaResultRequest>(
        arena.GetPvPCacheData(PvPBattleSystem::PvPCache::Versus));
}

}  // namespace game
