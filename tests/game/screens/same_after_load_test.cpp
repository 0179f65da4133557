// Compares the texts of all screens before saving and after loading.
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

// Gives all saved values other values than in a new realm.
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
        if (name == "support") continue;  // shows the size of the saves
        Random::Seed(1);
        Toast::Clear();
        MyFriend::GetInstance().RefreshFriendList({});  // some screens add a friend
        SubFormRef screen;
        try {
            screen = CreateByName(name);
        } catch (const std::exception&) {  // this screen has nothing to show in this realm
        }
        if (!screen) continue;
        realm.stage.Open(screen);
        texts[std::string(name)] = realm.stage.Texts();
        realm.GoHome();
    }
    return texts;
}

}  // namespace

TEST_CASE("every screen shows the same texts after the realm was loaded again") {
    Jobs::SetImmediate(true);  // all requests fail at once, because there is no service
    {
        LivedIn realm;
        UseEverything(realm.world);
        Bytes saved = AppData::PackGame();
        auto texts = ReadScreens(realm);

        UseEverything(realm.world);  // loading must undo these changes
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
