/*
 * Drives a stack of forms through an application and a host without a screen, one frame at a time,
 * and compares the hooks that were called with the expected text. Forms, host and application
 * append to one global trace. Fixture puts form a on the stack and gives it its first frame, so a
 * case begins with a running form. Fixture::Frame empties the trace, makes the calls of one frame
 * and returns what they wrote. It paints nothing, so cases about drawing set up a Renderer with a
 * BlindGpu, call OnDraw themselves and shut the Renderer down at the end.
 */
#include <doctest/doctest.h>

#include <chrono>

#include "app/application.h"
#include "app/boot_flags.h"
#include "app/canvas.h"
#include "app/dialog.h"
#include "app/form_manager_base.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/job.h"
#include "base/safe_file.h"
#include "base/text.h"
#include "blind_gpu.h"
#include "expected_errors.h"
#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "graphics/renderer.h"
#include "host/host.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// A form writes its name, one letter or digit and a blank, so "au " is an update of form a. This
// fixed width of three characters lets a case count updates by dividing the length by three. The
// host and the application write whole words.
std::string trace;  // which form was called, and the function, in order

// A machine without a screen. Its player answers every question with yes.
struct TestHost : Host {
    int Dialog(int, const std::string&, const std::string&,
               const std::vector<std::string>&) override {
        askedOnUiThread = Jobs::IsUiThread();
        return trace += "question ", answer;
    }
    std::string EditText(const std::string& text, int, int) override {
        return Jobs::IsUiThread() ? text : "wrong thread";
    }
    void Quit(int) override { trace += "quit "; }
    void Vibrate(const std::vector<int64_t>&) override { trace += "buzz "; }
    Size ScreenSize() override { return {200, 200}; }
    int answer = YES;
    bool askedOnUiThread = false;
};

struct TestForm : FormBase {
    explicit TestForm(char name) : FormBase(0), name(name) {}
    // The old value is compared and then lowered, so initFails = 2 gives false, false, true. Later
    // calls find a negative number and succeed too.
    bool Init() override { return Note('i'), initFails-- <= 0; }
    bool Update() override {
        Note('u');
        // The action is taken out before it runs. It therefore runs in one update only, even if it
        // throws, and the next frame is an ordinary one.
        if (auto action = std::exchange(onUpdate, nullptr)) action(*this);
        return true;
    }
    bool Finish() override {
        Note('f');
        if (onFinish) onFinish();
        return true;
    }
    void Draw(Graphics& g) override {
        if (onDraw) onDraw(g);
    }
    void Suspend() override { Note('s'); }
    bool CheckMainWindow() const override { return !isDialog; }
    bool Resume() override {
        Note('r');
        if (onResume) onResume();
        return true;
    }
    bool ProcessEvent(const AppEvent& event) override {
        // The type becomes one character, which works for types 0 to 9. Returning false leaves the
        // event to the form below, which is why both forms appear in traces such as "b0 a0 ".
        return Note(char('0' + event.Type)), false;
    }
    void Note(char what) { trace += {name, what, ' '}; }

    char name;
    int initFails = 0;
    bool isDialog = false;
    std::function<void(TestForm&)> onUpdate;
    std::function<void()> onFinish, onResume;
    std::function<void(Graphics&)> onDraw;
};

struct TestApp : IApplication {
    void OnLeave() override { trace += "save "; }
};

struct Fixture {
    TestHost host;
    TestApp app;
    FormManagerBase forms;
    Ref<TestForm> a = std::make_shared<TestForm>('a'), b = std::make_shared<TestForm>('b');
    Fixture() {
        Jobs::Init();
        app.Start();
        forms.Push(a);
        // This frame initialises a. Its trace is dropped, so no case has to expect "ai ".
        Frame();
    }
    // Makes all calls of the host for one frame. Nothing is painted.
    std::string Frame() {
        // Calls made since the last frame have written to the trace too. They are dropped here, so
        // a case that wants to see them has to read the trace before the next Frame.
        trace.clear();
        app.Update();
        app.LateUpdate();
        forms.DrawSkip();
        app.Repaint();
        return std::exchange(trace, "");
    }
};

}  // namespace

// Each scenario gets a fixture of its own. `before` prepares the first frame or plays a whole
// story with its own checks; `frames` then holds the exact trace of each frame that follows.
TEST_CASE("the order of hooks in a frame") {
    struct {
        std::string what;
        std::function<void(Fixture&)> before;
        std::vector<std::string> frames;
    } scenarios[] = {
        {"nothing happens", [](Fixture&) {}, {"au ", "au "}},
        {"a form pushed in an update is initialised and updated at once",
         [](Fixture& f) { f.a->onUpdate = [&f](TestForm& form) { form.Push(f.b); }; },
         {"au bi bu ", "bu "}},
        {"so is a form that is uncovered",
         [](Fixture& f) {
             f.forms.Push(f.b);
             f.b->onUpdate = [](TestForm& form) { form.Pop(); };
         },
         {"bi bu bf au ", "au "}},
        {"a form whose Init fails is asked again, and neither updated nor drawn",
         [](Fixture& f) {
             // There are two attempts in each frame: the first frame uses up 3 and 2, the second
             // fails with 1 and succeeds with 0, and b is updated right after that.
             f.b->initFails = 3;
             f.forms.Push(f.b);
         },
         {"bi bi ", "bi bi bu "}},  // each frame looks for new forms twice
        {"a change of the current form finishes all others first",
         [](Fixture& f) { f.a->onUpdate = [&f](TestForm&) { f.forms.ChangeCurrentForm(f.b); }; },
         {"au af bi bu ", "bu "}},
        {"a form that changes to itself begins anew",
         [](Fixture& f) { f.a->onUpdate = [&f](TestForm&) { f.forms.ChangeCurrentForm(f.a); }; },
         {"au ai au ", "au "}},
        {"with async it says first that it is loading, and may begin in several updates",
         [](Fixture& f) {
             f.b->initFails = 2;
             // The first frame ends after the update of a, which is not finished yet. The second
             // finishes a and tries b twice in vain. The third has the attempt that succeeds,
             // followed by the first update.
             f.a->onUpdate = [&f](TestForm&) { f.forms.ChangeCurrentForm(f.b, true); };
         },
         {"au ", "af bi bi ", "bi bu ", "bu "}},
        {"during a wait no form is updated",
         [](Fixture& f) { f.forms.SetWait(3); },
         {"", "", "au "}},
        {"nor during a pause or a lock",
         [](Fixture& f) {
             f.forms.LockUpdate();
             f.forms.SetPause(true);
         },
         {"", ""}},
        {"the player leaves for another program and comes back",
         [](Fixture& f) {
             f.forms.Push(f.b);
             f.Frame();
             f.app.Pause(true);
             f.app.Pause(false);
             CHECK(std::exchange(trace, "") == "b0 a0 bs as b4 a4 br ar ");
         },
         {"bu "}},
        {"the game goes on beside another window, where keys are released without an event",
         [](Fixture& f) {
             Canvas& canvas = Canvas::GetInstance();
             canvas.KeyDown(KEY_UP);
             f.Frame();
             REQUIRE(canvas.GetKeyState() == KEY_UP);
             f.app.Focus(false);
             f.Frame();
             CHECK(canvas.GetKeyState() == 0);
         },
         {"au "}},
        {"the back key asks before it ends the game",
         [](Fixture& f) { f.forms.ProcessBackKey(); },
         {"question a3 af save quit ", ""}},
        {"closing the window asks nothing, also without the focus",
         [](Fixture& f) {
             f.forms.Push(f.b);
             f.Frame();
             f.app.Focus(false);
             f.b->onFinish = [&f] {
                 // It must be finished, although it was never shown.
                 f.forms.Push(std::make_shared<TestForm>('c'));
                 // The error is reported and closing goes on. Form c, pushed while b finishes, is
                 // still initialised and finished before a, and only then come "save " and "quit
                 // ".
                 throw std::runtime_error("broken");
             };
             ExpectedErrors errors;
             f.app.Close();
             CHECK(std::exchange(trace, "") == "b3 a3 bf ci cf af save quit ");
         },
         {"", ""}},
        {"an error outside the forms is shown, then the game ends",
         [](Fixture& f) {
             ExpectedErrors errors;
             f.app.Error(std::runtime_error("broken"));
             // Error asks and sends the event at once, but the forms are finished in the next
             // frame. Close, in the scenario above, does all of it before it returns.
             CHECK(std::exchange(trace, "") == "question a3 ");
         },
         {"af save quit ", ""}},
        {"the player can answer no to that",
         [](Fixture& f) {
             f.host.answer = Host::NO;
             f.forms.ProcessBackKey();
         },
         {"question ", "au "}},
    };
    for (const auto& scenario : scenarios) {
        CAPTURE(scenario.what);
        Fixture f;
        scenario.before(f);
        for (const std::string& frame : scenario.frames) CHECK(f.Frame() == frame);
    }
}

TEST_CASE("forms can be pushed above and below others, and moved") {
    Fixture f;
    auto form = [](char name) { return std::make_shared<TestForm>(name); };
    auto order = [&] {
        std::string names;
        for (int i = 0; i < f.forms.GetFormsNum(); i++)
            names += static_cast<TestForm*>(f.forms.GetForm(i))->name;
        return names;
    };
    auto c = form('c'), d = form('d');
    f.forms.Push(f.b);
    // The first argument is the form beside which the new one goes: c is put above a, giving "acb"
    // from bottom to top, and with true d goes below a, giving "dacb".
    f.forms.Push(f.a.get(), c);
    f.forms.Push(f.a.get(), d, true);
    CHECK(order() == "dacb");
    f.forms.MoveToTop(f.a.get());
    CHECK(order() == "dcba");
    f.forms.MoveToDown(f.b.get());
    CHECK(order() == "bdca");
    CHECK(f.forms.GetTopForm() == f.a.get());
    CHECK(f.forms.GetDownForm() == f.b.get());
    CHECK(f.forms.GetFormIndex(c.get()) == 2);
    auto stranger = form('x');
    CHECK(f.forms.GetFormIndex(stranger.get()) == -1);
    f.forms.MoveToTop(stranger.get());
    f.forms.MoveToDown(stranger.get());
    CHECK(order() == "bdca");

    f.forms.Pop(c.get());
    f.Frame();
    CHECK(order() == "bda");
    f.forms.Push(f.b);  // a form that is already there moves to the top
    CHECK(order() == "dab");
    f.forms.RemoveAllForms();
    f.Frame();
    CHECK(order() == "");
}

// A quote also ends the argument before it, so name="x y"z gives three. Quotes with nothing
// between them make an empty argument, the wide blank U+3000 separates like a normal one, and a
// quote that is not closed runs to the end.
TEST_CASE("arguments are separated by blanks, unless they stand in quotes") {
    struct {
        const char* text;
        std::vector<std::string> arguments;
    } cases[] = {
        {"", {}},
        {"  --dev   town ", {"--dev", "town"}},
        {"--data \"my saves\" \"\"", {"--data", "my saves", ""}},
        {"a\u3000b", {"a", "b"}},
        {"name=\"x y\"z", {"name=", "x y", "z"}},
        {"\"never closed", {"never closed"}},
    };
    for (const auto& c : cases) {
        CAPTURE(c.text);
        CHECK(IApplication::ParseArguments(c.text) == c.arguments);
    }
}

TEST_CASE("an error in a form does not stop the next frame") {
    Fixture f;
    f.a->onUpdate = [](TestForm&) { throw std::runtime_error("broken"); };
    CHECK_THROWS(f.forms.Execute());
    CHECK(f.Frame() == "au ");

    f.forms.Push(f.b);
    f.Frame();
    f.b->onResume = [] { throw std::runtime_error("broken"); };
    // Resume does not throw here. The hook runs in the next Execute, and the error comes out
    // there.
    f.forms.Resume();
    CHECK_THROWS(f.forms.Execute());
    f.forms.Push(f.a);
    CHECK(f.forms.GetCurrentForm() == f.a.get());
}

TEST_CASE("if a form cannot be drawn, the others are still drawn") {
    BlindGpu gpu;
    Renderer::Init(gpu);
    Fixture f;
    f.forms.Push(f.b);
    f.Frame();
    // Form a is at the bottom and drawn first. It leaves behind a GL section, a clip of one pixel,
    // a shifted origin and a scale of 300, which would move or hide the rectangle of b if they
    // were not undone after the error.
    f.a->onDraw = [](Graphics& g) {
        g.BeginGLRender(true);
        g.PushClip(0, 0, 1, 1);
        g.SetOrigin(50, 50);
        g.Scale(300);
        throw std::runtime_error("a picture is missing");
    };
    f.b->onDraw = [](Graphics& g) { g.FillRect(10, 20, 5, 5, Graphics::RED); };
    f.forms.DrawAllForms();
    ExpectedErrors errors;
    f.forms.OnDraw();
    CHECK(errors.Count() == 1);
    REQUIRE(gpu.batches.size() == 1);
    CHECK(gpu.batches[0].right > 15);
    REQUIRE(gpu.vertices.size() == 8);  // first the empty window
    // Each rectangle has four vertices: 0 to 3 are the window, 4 to 7 belong to b. A corner at
    // exactly 10, 20 shows that origin and scale were set back.
    CHECK(gpu.vertices[4].x == 10);
    CHECK(gpu.vertices[4].y == 20);
    Renderer::Shutdown();
}

TEST_CASE("while a form waits, forms above it are not drawn yet") {
    BlindGpu gpu;
    Renderer::Init(gpu);
    Fixture f;
    std::string drawn;
    f.a->onDraw = [&](Graphics&) { drawn += 'a'; };
    f.b->onDraw = [&](Graphics&) { drawn += 'b'; };
    // A wait of 2 holds back one frame. Form b is already pushed but left out of the first
    // picture, "a"; the second frame ends the wait and adds "ab".
    f.forms.SetWait(2);
    f.forms.Push(f.b);
    f.Frame();
    f.forms.OnDraw();
    CHECK(drawn == "a");
    f.Frame();
    f.forms.OnDraw();
    CHECK(drawn == "aab");
    Renderer::Shutdown();
}

TEST_CASE("while forms change, an offscreen keeps its picture") {
    BlindGpu gpu;
    Renderer::Init(gpu);
    Fixture f;
    int drawn = 0;
    auto offscreen =
        Offscreen::CreateOffscreen([&](Graphics&, Offscreen&) { return drawn++, true; }, nullptr,
                                   [] {
                                       return Offscreen::Layout{8, 8};
                                   });
    f.Frame();
    CHECK(drawn == 1);
    int64_t waited = -1;
    f.forms.SetAsyncMethod([&](Graphics&, int64_t ms) { waited = ms; });
    f.forms.ChangeCurrentForm(f.b, true);
    f.Frame();
    CHECK(f.forms.IsFormChanging());
    CHECK(drawn == 1);
    f.forms.OnDraw();
    CHECK(waited >= 0);
    // The limit keeps a change that never ends from looping for ever.
    for (int i = 0; i < 9 && f.forms.IsFormChanging(); i++) f.Frame(), f.forms.OnDraw();
    f.Frame();
    CHECK(drawn > 1);
    offscreen->Dispose();
    Renderer::Shutdown();
}

TEST_CASE("a form can be drawn above the whole stack") {
    BlindGpu gpu;
    Renderer::Init(gpu);
    Fixture f;
    std::string drawn;
    f.a->onDraw = [&](Graphics&) { drawn += 'a'; };
    f.b->onDraw = [&](Graphics&) { drawn += 'b'; };
    f.forms.SetPrintForm(f.b);
    CHECK(f.forms.GetFormsNum() == 1);
    f.Frame();
    f.forms.OnDraw();
    CHECK(drawn == "ab");
    f.forms.SetPrintForm(nullptr);
    // The last Frame left the trace empty, so SetPrintForm(nullptr) wrote this itself: b is
    // finished at once, without waiting for a frame.
    CHECK(trace == "bf ");
    f.forms.OnDraw();
    CHECK(drawn == "aba");

    auto once = std::make_shared<TestForm>('c');  // it removes itself
    // The name lives in the closure, and the closure lives in the form. It is read after the form
    // has removed itself, so the form must be kept alive until its Draw returns. The test gives
    // away its own reference below, so that it does not do this itself.
    once->onDraw = [&, name = std::string("c")](Graphics&) {
        f.forms.SetPrintForm(nullptr);
        drawn += name;
    };
    f.forms.SetPrintForm(std::exchange(once, nullptr));
    f.forms.OnDraw();
    CHECK(drawn == "abaac");
    Renderer::Shutdown();
}

TEST_CASE("dialogs close together, updates pause, and the machine vibrates once") {
    Fixture f;
    auto c = std::make_shared<TestForm>('c');
    // CheckMainWindow now returns false for both. RemoveAllDialogs finishes them from the top
    // down, c before b, and leaves a.
    f.b->isDialog = c->isDialog = true;
    f.forms.Push(f.b);
    f.forms.Push(c);
    f.Frame();
    f.forms.RemoveAllDialogs();
    CHECK(f.Frame() == "cf bf au ");
    CHECK(f.forms.GetTopForm() == f.a.get());

    f.forms.SetSlow(true);
    std::string updates;
    for (int i = 0; i < 40; i++) updates += f.Frame();
    // Two updates in 40 frames: while slow, one frame in 20 updates the form.
    CHECK(updates == "au au ");
    f.forms.SetSlow(false);

    f.forms.StartVibrator(0);
    CHECK(f.Frame() == "au buzz ");
    CHECK(f.Frame() == "au ");
    f.forms.StartVibrator(0);
    f.forms.StopVibrator();
    CHECK(f.Frame() == "au ");
}

TEST_CASE("with FRAMEWORK nothing is drawn below a form that fills the screen") {
    BlindGpu gpu;
    Renderer::Init(gpu);
    Fixture f;
    std::string drawn;
    f.a->onDraw = [&](Graphics&) { drawn += 'a'; };
    f.b->onDraw = [&](Graphics&) { drawn += 'b'; };
    f.forms.Push(f.b);
    for (bool framework : {false, true}) {
        Config::FRAMEWORK = framework;
        f.Frame();
        f.forms.OnDraw();
        drawn += ' ';
    }
    Config::FRAMEWORK = false;
    CHECK(drawn == "ab b ");
    Renderer::Shutdown();
}

TEST_CASE("after a slow frame there are more updates, for up to a tenth of a second") {
    // The clock source has no captures and is not taken back at the end of this case, so its
    // variable must be static.
    static int64_t now;
    now = 0;
    Clock::SetSource({[] { return now; }, [] { return now; }});
    Fixture f;
    // 20 updates a second make steps of 50 ms. A gap of 96 ms is nearly two steps and gives two.
    // 150 ms would be three, but no more than 100 ms are made up for, which gives two. After 1200
    // ms there is a single update.
    f.a->SetFrameRate(20, -1, true);
    auto updates = [&](int ms) {
        now += ms;
        return f.Frame().size() / 3;
    };
    CHECK(updates(50) == 1);
    CHECK(updates(96) == 2);  // nearly two steps
    CHECK(updates(150) == 2);
    CHECK(updates(1200) == 1);
}

TEST_CASE("workers reach the UI thread and do not wait for ever when the game ends") {
    Fixture f;
    std::atomic<bool> ran = false;
    // The worker waits until the UI thread has run its function, and that happens in a frame. The
    // loop must therefore go on making frames; just waiting for the job would never end.
    JobHandle job = Start(Job<void>{
        .fetch = [&] { IApplication::RunOnUiThread([&] { ran = Jobs::IsUiThread(); }, true); }});
    while (!job.IsDone()) f.Frame();
    CHECK(ran);

    job = Start(Job<void>{.fetch = [&] { f.forms.BeginSynchronize(); }});
    while (!job.IsDone()) f.Frame();
    CHECK(f.Frame() == "");  // no form is updated
    job = Start(Job<void>{.fetch = [&] { f.forms.EndSynchronize(); }});
    while (!job.IsDone()) f.Frame();
    CHECK(f.Frame() == "au ");

    std::atomic<bool> isOpen = false;
    job = Start(Job<void>{.fetch = [&] { isOpen = f.forms.Push(f.b); }});
    // Gives the worker time to reach Push, which does not return as long as no frame is made.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    CHECK_FALSE(isOpen);  // the stack changes between two steps of a frame
    std::string called;
    while (!job.IsDone()) called += f.Frame();
    CHECK(isOpen);
    CHECK(called.find("bi bu ") != std::string::npos);

    std::atomic<int> answer = 0;
    job = Start(Job<void>{.fetch = [&] { answer = Dialog(Dialog::DIALOG_YESNO, "").Show(); }});
    while (!job.IsDone()) f.Frame();
    CHECK(answer == Dialog::BUTTON_YES);
    CHECK(f.host.askedOnUiThread);

    std::string typed;
    job = Start(Job<void>{.fetch = [&] {
        Canvas::GetInstance().DecideKeyState();
        typed = Canvas::ImeOnBlock("Tarn", 0, 0);
    }});
    while (!job.IsDone()) f.Frame();
    CHECK(typed == "Tarn");

    std::atomic<bool> waits = false, told = false;
    Start(Job<void>{.fetch = [&] {
        // Set before the call, so Quit may come before or after the function is queued. No frame
        // is made any more, so the wait has to end through Quit, with a future_error in both
        // cases. The check right after Quit means that Quit waits for the worker too.
        waits = true;
        try {
            IApplication::RunOnUiThread([] {}, true);
        } catch (const std::future_error&) {
            told = true;
        }
    }});
    while (!waits) std::this_thread::yield();
    f.app.Quit();
    CHECK(told);
}

TEST_CASE("a worker waits for the end of an update and learns how long updates waited for it") {
    static std::atomic<int64_t> now;
    now = 1000;
    Clock::SetSource({[] { return now.load(); }, [] { return now.load(); }});
    Fixture f;
    CHECK(f.forms.WaitLateUpdate());  // on the UI thread there is nothing to wait for
    std::atomic<bool> ended = false;
    JobHandle job = Start(Job<void>{.fetch = [&] { ended = f.forms.WaitLateUpdate(); }});
    while (!job.IsDone()) f.Frame();
    CHECK(ended);

    // Locks are counted. The frame at 1000 finds updates locked, and the last unlock at 1070
    // returns the 70 ms since then. The first unlock returns 0, because one lock is left.
    f.forms.LockUpdate();
    f.forms.LockUpdate();
    f.Frame();
    now += 70;
    CHECK(f.forms.UnlockUpdate() == 0);
    CHECK(f.forms.UnlockUpdate() == 70);
    f.forms.LockUpdate();
    CHECK(f.forms.UnlockUpdate() == 0);  // no update has come
    CHECK(f.Frame() == "au ");
}

TEST_CASE("other libraries can add steps to a frame, and each screen keeps the state of its game") {
    Fixture f;
    bool isPlaying = true;
    f.forms.SetFrameHooks({
        .beginPass = [] { trace += "[ "; },
        .endPass = [] { trace += "] "; },
        .serviceUpdate = [] { trace += "service "; },
        .serviceSave = [] { trace += "save "; },
        .isGamePlaying = [&] { return isPlaying; },
        .setGameState = [&](bool playing) { isPlaying = playing; },
    });
    // The passes are not traced in pairs: beginPass comes twice, endPass once and serviceSave
    // twice, around one update. OnLeave writes "save " as well, but the game is not left here, so
    // both come from the hook.
    CHECK(f.Frame() == "[ service au save [ ] save ");
    f.a->onUpdate = [](TestForm&) { throw std::runtime_error("broken"); };
    CHECK_THROWS(f.forms.Execute());
    CHECK(trace.ends_with("save "));
    f.forms.ChangeCurrentForm(f.b);
    f.Frame();
    isPlaying = false;
    f.forms.ChangeCurrentForm(f.a);
    f.Frame();
    CHECK_FALSE(isPlaying);
    f.forms.ChangeCurrentForm(f.b);
    // No frame comes between, so ChangeCurrentForm itself calls setGameState.
    CHECK(isPlaying);
}

TEST_CASE("the program knows these facts about its device") {
    struct Tablet : TestHost {
        Size ScreenSize() override { return size; }
        int Resolution() override { return resolution; }
        std::string Model() override { return "Slate"; }
        Size size;
        int resolution = 100;
    } host;
    // At full resolution, 66.667 % of 1080 is 720, while 50 % of 480 and 75 % of 320 are 240. A
    // width of 200 is not enlarged beyond 100 %.
    for (auto [side, resolution, half] :
         std::initializer_list<std::array<float, 3>>{{1080, 100, 66.667f},
                                                     {480, 100, 50},
                                                     {320, 100, 75},
                                                     {200, 100, 100},
                                                     {240, 50, 50}}) {
        CAPTURE(side);
        host.size = {int(side), 2000};
        host.resolution = int(resolution);
        CHECK(IApplication::GetHalfResolutionScaleRatio() == doctest::Approx(half));
    }
    CHECK(IApplication::GetWidth() == 240);
    CHECK(IApplication::GetWidth2() == 480);
    CHECK_FALSE(IApplication::GetProperty("colour"));

    TestApp app;
    FormManagerBase forms;
    app.PermissionChangeReboot(false);
    app.OnPermit("camera");
    app.OnNotPermit("contacts");
    CHECK(app.GetLastPermitPermissionName() == "camera");
    CHECK(app.GetLastNotPermitPermissionName() == "contacts");
    CHECK(BootFlagsExtension::HasFlag(BootFlags::AdMob | BootFlags::Default, BootFlags::AdMob));
    CHECK_FALSE(BootFlagsExtension::HasFlag(BootFlags::Default, BootFlags::AdMob));

    TemporaryFolder folder;
    WriteFileSafely(folder.Path() / "old/a/b", AsBytes("text"));
    IApplication::CopyDirectory(folder.Path() / "old", folder.Path() / "new");
    IApplication::CopyDirectory(folder.Path() / "missing", folder.Path() / "other");
    CHECK(ReadWholeFile(folder.Path() / "new/a/b")->size() == 4);
    CHECK_FALSE(std::filesystem::exists(folder.Path() / "other"));

    auto begin = std::chrono::steady_clock::now();
    IApplication::Sleep(20);
    CHECK(std::chrono::steady_clock::now() - begin >= std::chrono::milliseconds(20));
}

TEST_CASE("work can wait for the next update, or for its time") {
    static int64_t now;
    now = 5000;
    Clock::SetSource({[] { return now; }, [] { return now; }});
    Fixture f;
    auto note = [](const char* what) { return [what] { trace += what; }; };
    // Work handed over during an update runs after it in the same frame. Work from outside a
    // frame, like "next ", runs before the next update.
    f.a->onUpdate = [&](TestForm&) { f.app.RunOnUpdate(note("now ")); };
    CHECK(f.Frame() == "au now ");
    f.app.RunOnUpdate(note("next "));
    f.app.GetHandler().PostDelayed(note("later "), 100);
    // 4000 lies before the present 5000, so this is due at once. "later " is due at 5100 and runs
    // in the frame at exactly that time.
    f.app.GetHandler().PostAtTime(note("earlier "), 4000);
    CHECK(f.Frame() == "earlier next au ");
    now += 100;
    CHECK(f.Frame() == "later au ");
    int runs = 0;
    f.app.OnUpdated([&app = f.app, &runs] {
        // Adding to the list while it is being worked through must neither destroy the running
        // function, which still needs its captures afterwards, nor call it twice.
        for (int i = 0; i < 9; i++) app.OnUpdated([] {});
        runs++;
    });
    f.Frame();
    CHECK(runs == 1);

    ExpectedErrors errors;
    f.app.GetHandler().PostDelayed([] { throw MorvoException("too late"); }, 0);
    f.app.GetHandler().PostDelayed(note("after "), 0);
    CHECK(f.Frame() == "after au ");
    CHECK(errors.Count() == 1);
}
