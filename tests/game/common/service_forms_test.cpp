/*
 * Pushes the forms that wait for a service, and a keyboard form, onto the shared FormManager and
 * drives them through a Stage with waits, key presses and taps. The work given to a connecting
 * form comes back to a callback as data, an optional or a number, and an exception in it ends as a
 * failure there or as a message to the player. The number of open forms shows whether a form has
 * closed itself. Job mode and the internet switch are global, so the cases that turn them on turn
 * them off at their end.
 */
#include "base/config.h"
#include "base/job.h"
#include "game/common/connect_form.h"
#include "game/common/form_help.h"
#include "game/common/http_form.h"
#include "game/common/keyboard_form.h"
#include "game/common/save_keys.h"
#include "game/fixture/stage.h"
#include "service/http.h"
#include "service/online_service.h"

namespace game {

TEST_CASE("the steps of a request return their results, or the player is told the reason") {
    Stage stage;
    Jobs::SetImmediate(true);
    FormManager& forms = FormManager::GetInstance();
    std::string got;
    auto ask = [&](HttpMethod connect, bool tells) {
        // Set back before each request, so that a callback that did not run can be told from one
        // that reported a failure.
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
    // With ProcessError set, the player is told instead of the callback: got keeps "nothing", and
    // after the tap on the message the form count is back at 1.
    ask(fail, true);
    CHECK(got == "nothing");
    stage.Tap("Got it");
    CHECK(forms.GetFormsNum() == 1);
    Jobs::SetImmediate(false);
}

TEST_CASE("after ten seconds the player can stop waiting for a service that does not answer") {
    Stage stage;
    std::string told = "nothing";
    // The comma expression sleeps and then yields true. The callback asks whether the optional
    // holds a value, not whether that value is true, so an empty optional means failure.
    FormManager::GetInstance().Push(ConnectForm::Make<bool>(
        [] { return Jobs::Sleep(60'000), true; },
        [&](std::optional<bool> done) { told = done ? "an answer" : "a failure"; }));
    // This early press must have no effect. The same key after the wait gives up, although the job
    // would sleep for a minute.
    stage.Press(KEY_SOFT2);
    CHECK(told == "nothing");
    stage.Wait(200);
    stage.Press(KEY_SOFT2);
    CHECK(told == "a failure");
}

TEST_CASE("when the player stops waiting, no request from the background delays the next one") {
    OnlineService service;
    // The handler runs on a thread of the server and stays there until isOver is set, so the
    // request gets no answer in the meantime. Each wait(false) needs both the new value and the
    // notify to wake up.
    std::atomic<bool> isAsked = false, isOver = false;
    service.server.Get("/silent", [&](const httplib::Request&, httplib::Response&) {
        isAsked = true;
        isAsked.notify_all();
        isOver.wait(false);
    });
    // If no port can be opened, the case ends here without a check.
    if (!service.Listen()) return;
    Stage stage;
    Config::INTERNET = true;
    std::string error;
    JobHandle background = Start(
        Job<void>{.fetch = [url = service.address + "/silent"] { Http::Connect({.url = url}); },
                  .fail = [&](const std::exception& e) { error = e.what(); }},
        Lane::Service);
    // Goes on once the request has reached the server, so the background job is really in the
    // middle of it when the form is pushed.
    isAsked.wait(false);
    FormManager::GetInstance().Push(
        ConnectForm::Make<bool>([] { return true; }, [](std::optional<bool>) {}));
    stage.Wait(202);
    stage.Press(KEY_SOFT2);
    while (!background.IsDone()) Jobs::Update();
    // isOver is still false here, so the request cannot have ended with an answer; it was broken
    // off. Only then is the handler released, as it uses variables of this case.
    CHECK(error == "interrupted");
    isOver = true;
    isOver.notify_all();
    Config::INTERNET = false;
}

TEST_CASE("work behind a covered screen reports errors, and the screen below can be drawn") {
    Stage stage;
    Jobs::SetImmediate(true);
    for (bool fails : {false, true}) {
        // 7 is neither of the expected results, 0 for success and -1 after an exception, so a
        // callback that is not called shows up.
        int told = 7, worked = 0;
        auto work = [&] {
            worked++;
            if (fails) throw Http::ConnectionException(Http::HTTP_NG, "no answer");
        };
        FormManager::GetInstance().Push(MakeConnectForm(work, 0, LoadingBanner::DISP_TYPE_CONNECT,
                                                        [&](int result) { told = result; }));
        stage.Wait();
        CHECK(worked == 1);
        CHECK(told == (fails ? -1 : 0));
        CHECK_FALSE(AppData::GetHttpErrorText().empty());
    }
    Jobs::SetImmediate(false);

    AppData::Saved(AppData::SAVEI_QUALITY) = AppData::PRIORITY_DRAW;
    CHECK_FALSE(AppData::IsPriorityPerformance());
    AppData::Saved(AppData::SAVEI_QUALITY) = AppData::PRIORITY_PERFORMANCE;
    CHECK(AppData::IsPriorityPerformance());

    struct Seen final : MyFormBase {
        Seen() : MyFormBase(77) {}
        void Draw(Graphics&) override { drawn++; }
        int drawn = 0;
    };
    auto below = std::make_shared<Seen>();
    FormManager::GetInstance().Push(below);
    stage.Wait();
    FormManager::GetInstance().Push(std::make_shared<Seen>());
    stage.Wait();
    // Taken when the second form already covers the first, so the one additional drawing comes
    // from DrawBackForm.
    int before = below->drawn;
    Graphics g;
    DrawBackForm(g);
    CHECK(below->drawn == before + 1);
}

TEST_CASE("a text does not change if the player cancels the input") {
    Stage stage;
    // The shared pointer keeps the form alive after it has closed, so its result can still be
    // read: the text it was given, marked as unchanged.
    auto form = KeyboardForm::MakeKeyboardForm(3, "名前", "Ada", 14);
    FormManager::GetInstance().Push(form);
    stage.Wait();
    CHECK(form->resultText_ == "Ada");
    CHECK(!form->isChange_);
    CHECK(FormManager::GetInstance().GetFormsNum() == 1);
}

}  // namespace game
