/*
 * Tests a box for web pages, first with no web view, when a page opens in the host's browser, and
 * then with Page in the place of one. Phone installs a factory for Page, so it has to exist before
 * the box. The tests then act as the page: they reach it through Page::shown, call the functions
 * in its events and look at what the box reports.
 */
#include "app/web_box.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"

using namespace morvo;

namespace {

// A web view like that of a phone
struct Page : WebView {
    // One page at a time is expected, since a page that dies clears shown whichever page it points
    // to.
    explicit Page(Events events) : events(std::move(events)) { shown = this; }
    ~Page() override { shown = nullptr; }
    void Load(const std::string& address) override { url = address; }
    void Place(const Rect& at) override { area = at; }
    void Show(bool on) override { visible = on; }
    bool IsShown() const override { return visible; }

    Events events;
    std::string url;
    Rect area;
    bool visible = true;
    static inline Page* shown = nullptr;
};

struct Phone : Screen {
    Phone() {
        WebView::create = [](WebView::Events events) {
            return std::make_unique<Page>(std::move(events));
        };
    }
    // Without this, later tests with a plain Screen would still find a web view.
    ~Phone() { WebView::create = nullptr; }
};

using States = WebBox::LoadingStates;

}  // namespace

TEST_CASE("a page opens in the browser, or over the game if the host supports that") {
    Screen s;
    WebBox box;
    box.LoadUrl("https://a.test/");
    CHECK(s.host.opened.size() == 1);
    CHECK(box.LoadingState() == States::Success);
    CHECK(box.Visible());
    CHECK(box.Fullscreen());
    CHECK(WebBox::Create(nullptr, WebBox::New) != nullptr);
    CHECK(WebBox::Create(nullptr, WebBox::Old) == nullptr);
    // The constructor does not refuse as Create does. The failure comes with the load, and the
    // browser is not opened for it.
    WebBox old(nullptr, WebBox::Old);
    old.LoadUrl("https://a.test/");
    CHECK(old.LoadingState() == States::Failure);
    CHECK(s.host.opened.size() == 1);
}

TEST_CASE("a page over the game has a position, and ends when the player closes it") {
    Phone s;
    s.view->SetLocation(10, 20);
    s.view->SetScaleRatio(150);
    int closed = 0;
    auto box = WebBox::Create([&] { closed++; }, WebBox::Old);
    REQUIRE(box);
    CHECK_FALSE(box->Fullscreen());
    box->SetViewRect(s.view, 0, 0, 100, 50);
    // The view's place and scale are applied: the box starts at 10, 20 and is 100 * 150 / 100 =
    // 150 wide and 50 * 150 / 100 = 75 high.
    CHECK(box->DisplayRect() == Rect{10, 20, 150, 75});
    CHECK(Page::shown->area == box->DisplayRect());
    box->LoadUrl("https://a.test/");
    CHECK(Page::shown->url == "https://a.test/");
    // An Old box counts as loaded at once, with no event from the page.
    CHECK(box->LoadingState() == States::Success);
    CHECK(box->Visible());
    Page::shown->events.closed();
    CHECK(closed == 1);
    CHECK_FALSE(box->Visible());
    box.reset();
    CHECK(Page::shown == nullptr);
}

TEST_CASE("a page tells whether it has loaded, and sends messages") {
    Phone s;
    WebBox box(nullptr, WebBox::Gree);
    std::string heard;
    box.OnLoadSuccess = [&](const std::string& url) { heard += "loaded " + url + " "; };
    box.OnLoadFailure = [&](const std::string& url) { heard += "failed " + url + " "; };
    box.OnMessage = [&](const std::string& text) { heard += text + " "; };
    box.ShowProgress = true;
    auto drawn = [&] {  // quads of one picture
        s.Frame();
        return s.gpu.vertices.size() / 4;
    };
    // Measured before any load, so that the progress display shows as extra quads.
    size_t without = drawn();
    box.LoadUrl("a");
    CHECK_FALSE(box.Visible());
    CHECK(drawn() > without);
    auto events = Page::shown->events;
    // The first report settles the load: the one that follows changes neither the state nor what
    // was heard. The progress display stays after a failure.
    events.failed("a");
    events.loaded("a");  // too late
    CHECK(box.LoadingState() == States::Failure);
    CHECK(drawn() > without);
    // The same page is used again, so the events copied above still reach the box.
    box.LoadUrl("b");
    events.loaded("b");
    CHECK(box.Visible());
    CHECK(drawn() == without);
    events.message("hello");
    events.message("to@b");
    // This prefix opens the address in the browser and the message is not passed on, while other
    // text with an @ is.
    events.message("JUMP@https://a.test/");
    CHECK(heard == "failed a loaded b hello to@b ");
    CHECK(s.host.opened.size() == 1);
    box.Dispose();
    CHECK(Page::shown == nullptr);
}

TEST_CASE("a screen can close its page as soon as it hears from it") {
    Phone s;
    // Each turn sets one callback, so a different one of the steps below closes the box.
    for (auto report : {&WebBox::OnLoadSuccess, &WebBox::OnLoadFailure, &WebBox::OnMessage}) {
        auto box = std::make_unique<WebBox>(nullptr, WebBox::Gree);
        std::string heard;
        (*box).*report = [&, word = std::string("closed")](const std::string&) {
            // Destroys the owner of the callback while it runs, and the captured word is read
            // afterwards. The box has to keep the function alive during the call and must not
            // touch itself after it.
            box = nullptr;
            heard = word;
        };
        box->LoadUrl("a");
        // A copy, since the page and its own events die with the box.
        WebView::Events events = Page::shown->events;
        events.message("a");
        if (box) events.loaded("a");
        // After the success, a new load gives the failure something to belong to. The comma keeps
        // both calls under the condition.
        if (box) box->LoadUrl("b"), events.failed("b");
        CHECK(heard == "closed");
    }
}
