#include "game/program/realm.h"

#include "game/fixture/stage.h"
#include "game/screens/open.h"

using namespace game;

TEST_CASE("a realm ends in a running town or leaves nothing behind") {
    Stage stage;
    FormManager& forms = FormManager::GetInstance();
    World& world = Worlds::Instance().Main;
    SubFormRef news = MakeDialog("news");  // of the realm, while it begins
    auto begin = [&] {
        EnterRealm([&] {
            AppData::NewGame(0, "Bert", 0);
            forms.Push(news);
        });
    };
    AssetReader::SetFolder("nowhere");  // there is no island
    CHECK_THROWS(begin());
    CHECK(forms.GetFormsNum() == 1);
    CHECK(world.entityManager().entitiesCount() == 0);
    CHECK(world.systemManager().Count() == 0);
    CHECK_FALSE(AppData::Get().save_);

    AssetReader::SetFolder(std::getenv("CONTENT_DIR"));
    begin();
    int top = forms.GetFormsNum() - 1;
    CHECK(forms.GetForm(top) == news.get());
    CHECK(forms.GetForm(top - 1) == AppData::Get().frmGame_.get());
    CHECK(world.findMap());
}
