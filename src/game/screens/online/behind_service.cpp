#include "game/screens/online/behind_service.h"

#include "base/clock.h"
#include "base/config.h"
#include "base/job.h"
#include "game/common/app_data.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "host/host.h"

namespace game {

namespace {

// Checks for a newer version once an hour, for players who never close the game. The next screen
// that needs the service uses the result.
void AskForVersion() {
    constexpr int64_t kHour = 3'600'000;
    static int64_t last = Clock::ElapsedMs();  // the login has checked it, too
    if (Clock::ElapsedMs() - last < kHour) return;
    last = Clock::ElapsedMs();
    Start(Job<void>{.fetch = MorvoService::ConnectVersion}, Lane::Service);
}

}  // namespace

SubFormRef BehindService(std::function<SubFormRef()> create) {
    if (!Config::INTERNET) return MakeDialog("近くに隣人がいません");
    AskForVersion();
    if (MorvoService::GetInstance().IsVersionUpAvailable())
        return MakeDialog("ｱﾌﾟﾘの更新が必要です<br>ｱﾝｲﾝｽﾄｰﾙしないで下さい",
                          "了解\t「更新できない場合」", [](int answer) {
                              if (answer == 1) Host::Get().OpenUrl(Config::URL_SITE);
                          });
    if (!MyFriend::GetInstance().CheckRegistFriend()) return CreateNickname(std::move(create));
    return create();
}

bool PushSubFormWithCheckVersionUp(std::function<SubFormRef()> create) {
    return AppData::Push(BehindService(std::move(create)));
}

}  // namespace game
