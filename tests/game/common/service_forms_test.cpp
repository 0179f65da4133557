#include "base/job.h"
#include "expected_errors.h"
#include "game/common/http_form.h"
#include "game/common/keyboard_form.h"
#include "game/fixture/stage.h"
#include "service/http.h"

namespace game {

TEST_CASE("steps of a request hand over what they found, or the player reads why not") {
    Stage stage;
    Jobs::SetImmediate(true);
    FormManager& forms = FormManager::GetInstance();
    std::string got;
    auto ask = [&](HttpMethod connect, bool tells) {
        got = "nothing";
        auto form = std::make_shared<HttpForm>(connect, [&](ResultData& data) {
            got = data.Succeed ? *data.Get<std::string>("name") : "failed";
        });
        form->ProcessError = tells;
        forms.Push(form);
        stage.Wait();
    };
    auto find = [](ResultData& data) { data.Add("name", std::string("Ada")); };
    auto fail = [](ResultData&) { throw Http::ConnectionException(Http::HTTP_NG, "no answer"); };

    ask(find, true);
    CHECK(got == "Ada");
    CHECK(forms.GetFormsNum() == 1);
    ask(fail, false);
    CHECK(got == "failed");
    CHECK(forms.GetFormsNum() == 1);
    ask(fail, true);
    CHECK(got == "nothing");
    stage.Tap("Got it");
    CHECK(forms.GetFormsNum() == 1);
    Jobs::SetImmediate(false);
}

TEST_CASE("a text that is asked for stays as it was if the player backs out") {
    Stage stage;
    auto form = KeyboardForm::MakeKeyboardForm(3, "名前", "Ada", 14);
    FormManager::GetInstance().Push(form);
    stage.Wait();
    CHECK(form->resultText_ == "Ada");
    CHECK(!form->isChange_);
    CHECK(FormManager::GetInstance().GetFormsNum() == 1);
}

}  // namespace game
