/*
 * Runs the gallery in a scripted host with a minimal program whose one form is the gallery. The
 * script looks at a page, taps to go on and repeats this for the number of pages, so the last tap
 * has to close the form.
 */
#include "game/debug/gallery.h"

#include <doctest/doctest.h>

#include <cstdlib>

#include "app/application.h"
#include "app/form_manager_base.h"
#include "host/scripted/scripted_host.h"

using namespace morvo;

namespace {

struct GalleryProgram : IApplication {
    FormManagerBase forms;
    void OnCreate() override { forms.Push(std::make_shared<game::Gallery>()); }
};

}  // namespace

// tests/play/gallery.play takes pictures of it.
TEST_CASE("the gallery can be paged through in both languages") {
    for (const char* language : {"en", "ja"}) {
        std::string script;
        for (int page = 0; page < game::Gallery::pages; page++)
            script += "wait 30\nexpect clean\ntap 120 160\n";
        Options options;
        options.content = std::getenv("CONTENT_DIR");
        options.language = language;
        // The taps at 120 160 hit the middle of a screen of this size.
        options.size = {240, 320};
        ScriptedHost host(options, ParseScript("gallery", script));
        GalleryProgram program;
        CHECK(host.Run(program) == 0);
        CHECK(program.forms.GetFormsNum() == 0);  // the last page closed it
    }
}
