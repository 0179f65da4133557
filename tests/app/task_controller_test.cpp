#include "app/task_controller.h"

#include <doctest/doctest.h>

using namespace morvo;

namespace {

enum { SAY = 1, WAIT };

// A script whose tasks write a letter for each of their updates, or wait in silence.
struct Script {
    std::string said;
    TaskController tasks{[this](TaskController&, Task& task, bool& finish) {
        if (task.Id == SAY) said += task.S[0];
        finish = task.Frame + 1 >= task.I[0];
    }};
    std::string Update() {
        said += ' ';
        tasks.Update();
        return said;
    }
};
Task Say(const char* letter, int updates) { return {.Id = SAY, .I = {updates}, .S = {letter}}; }

}  // namespace

TEST_CASE("tasks follow each other, others run beside them, and a saved script goes on") {
    Script script;
    script.tasks.Add(Say("a", 2));
    script.tasks.BeginChilds();
    script.tasks.Add(Say("x", 1));
    script.tasks.Add(Say("y", 2));
    script.tasks.EndChilds();
    script.tasks.Add(Say("b", 1));
    CHECK(script.Update() == " xya");  // the next task begins in the same update
    CHECK(script.tasks.Search(SAY)->S[0] == "a");

    OutputStream saved;
    script.tasks.Serialize(saved);
    Bytes bytes = saved.ToByteArray();
    InputStream in(bytes);
    Script later;
    later.tasks.Deserialize(in);
    CHECK(later.Update() == " yab");
    CHECK(later.tasks.Empty());
}

TEST_CASE("a task has phases") {
    std::string phases;
    for (Task task{.Frame = 0}; task.Frame < 7; task.Frame++) {
        TaskFrameChecker phase(task);
        phases += phase.Check(2)   ? 'a'
                  : phase.Check(3) ? char('0' + phase.Frame)
                  : phase.Check(0) ? '!'
                  : phase.End()    ? 'c'
                                   : '-';
    }
    CHECK(phases == "aa012!c");
}
