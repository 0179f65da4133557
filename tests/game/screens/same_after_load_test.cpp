// What the player reads about his realm, before it was saved and after it was loaded.
#include <map>

#include "game/common/records.h"
#include "game/data/equip_data.h"
#include "game/data/exchange_data.h"
#include "game/data/mission_data.h"
#include "game/debug/screens_by_name.h"
#include "game/fixture/lived_in.h"
#include "game/online/my_friend.h"
#include "game/screens/screen_ref.h"
#include "game/view/toast.h"

using namespace game;

namespace {

// Nothing is left as a new realm has it.
void UseEverything(World& world) {
    for (EquipData& equip : Data::equipData)
        if (!equip.IsGrowLock()) equip.AddExpAndLevelup(3);
    for (ExchangeData& exchange : Data::exchangeData) exchange.AddExchangedCount(2);
    for (MissionData& errand : Data::missionData) errand.AddNowValue(1);
    for (Research& study : world.system<ResearchSystem>().researches()) study.researchCount = 1;
}

std::map<std::string, std::string> ReadScreens(LivedIn& realm) {
    std::map<std::string, std::string> texts;
    for (std::string_view name : ScreenNames()) {
        if (name == "support") continue;  // it tells how large the saves are
        Random::Seed(1);
        Toast::Clear();
        MyFriend::GetInstance().RefreshFriendList({});  // some screens bring a friend along
        SubFormRef screen;
        try {
            screen = CreateByName(name);
        } catch (const std::exception&) {  // this realm has nothing to show there
        }
        if (!screen) continue;
        realm.stage.Open(screen);
        texts[std::string(name)] = realm.stage.Texts();
        realm.GoHome();
    }
    return texts;
}

}  // namespace

TEST_CASE("every screen says the same when the realm is loaded again") {
    Jobs::SetImmediate(true);  // nobody answers, at once
    {
        LivedIn realm;
        UseEverything(realm.world);
        Bytes saved = AppData::PackGame();
        auto texts = ReadScreens(realm);

        UseEverything(realm.world);  // which will not have happened
        RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, saved);
        AppData::LoadGame();
        realm.world.Init();
        for (const auto& [name, said] : ReadScreens(realm)) {
            CAPTURE(name);
            CHECK(said == texts[name]);
        }
    }
    Jobs::SetImmediate(false);
}
