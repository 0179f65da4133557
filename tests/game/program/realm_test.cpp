/*
 * Starts a realm with an impossible map size and checks that the failure leaves no entities,
 * systems or save data, then starts it again in the same process with the right size.
 */
#include "game/program/realm.h"

#include "game/fixture/stage.h"
#include "game/screens/open.h"

using namespace game;

TEST_CASE("a realm starts completely, or it leaves nothing in memory") {
    Stage stage;
    FormManager& forms = FormManager::GetInstance();
    World& world = Worlds::Instance().Main;
    SubFormRef news = MakeDialog("news");  // of the realm, during its start
    auto begin = [&] {
        EnterRealm([&] {
            AppData::NewGame(0, "Bert", 0);
            forms.Push(news);
        });
    };
    // The old size is kept for the second attempt.
    int size = std::exchange(AppData::Get().mapSize, 320);  // there are not so many areas
    CHECK_THROWS(begin());
    CHECK(forms.GetFormsNum() == 1);
    CHECK(world.entityManager().entitiesCount() == 0);
    CHECK(world.systemManager().Count() == 0);
    CHECK_FALSE(AppData::Get().save_);

    AppData::Get().mapSize = size;
    begin();
    int top = forms.GetFormsNum() - 1;
    CHECK(forms.GetForm(top) == news.get());
    // The news was pushed during the start, yet the game's own form must end up below it.
    CHECK(forms.GetForm(top - 1) == AppData::Get().frmGame_.get());
    CHECK(world.findMap());
}
