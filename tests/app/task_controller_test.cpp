/*
 * Runs scripts of tasks and compares the order in which they act. Add puts a task into the queue,
 * BeginChilds and EndChilds enclose tasks that run along with the one before, and Update calls the
 * one function of the controller for the tasks whose turn it is. That function decides through
 * finish when a task ends. Other tests save a queue, read it into another controller and go on
 * there; the function is not part of the saved data.
 */
#include "app/task_controller.h"

#include <doctest/doctest.h>

#include "io/stream_util.h"

using namespace morvo;

namespace {

enum { SAY = 1, WAIT };

// A script. In each update its tasks write a letter, or wait and write nothing.
struct Script {
    std::string said;
    // The function holds a pointer to this Script, so a copied or moved one would go on writing
    // into the old text.
    TaskController tasks{[this](TaskController&, Task& task, bool& finish) {
        if (task.Id.Value == SAY) said += task.S[0];
        // Frame counts from 0: with I[0] = 2 a task acts in frames 0 and 1 and then ends.
        finish = task.Frame + 1 >= task.I[0];
    }};
    // Returns the whole text so far. A space marks the start of an update, so two spaces in a row
    // mean one in which no letter was written.
    std::string Update() {
        said += ' ';
        tasks.Update();
        return said;
    }
};
Task Say(const char* letter, int updates) { return {.Id = {SAY}, .I = {updates}, .S = {letter}}; }

}  // namespace

TEST_CASE("tasks run one after the other or in parallel, and a saved script continues") {
    Script script;
    script.tasks.Add(Say("a", 2));
    script.tasks.BeginChilds();
    script.tasks.Add(Say("x", 1));
    script.tasks.Add(Say("y", 2));
    script.tasks.EndChilds();
    script.tasks.Add(Say("b", 1));
    // x and y belong to a and act before it within an update. x is done now, while y and a have
    // one update left.
    CHECK(script.Update() == " xya");  // the next task begins in the same update
    CHECK(script.tasks.Search(SAY)->S[0] == "a");

    OutputStream saved;
    script.tasks.Serialize(saved);
    Bytes bytes = saved.ToByteArray();
    InputStream in(bytes);
    Script later;
    later.tasks.Deserialize(in);
    // The frames were saved too: y and a act for their second time and end, and b follows at once.
    // Had they begun anew, b would not be here yet.
    CHECK(later.Update() == " yab");
    CHECK(later.tasks.Empty());
}

TEST_CASE("a task can follow one that was removed before it ran") {
    Script script;
    script.tasks.BeginChilds();
    // The block stays open after its only task is gone, over a whole update, and must still be
    // closed properly below.
    TaskController::Remove(script.tasks.Add(Say("a", 1)));
    CHECK(script.Update() == " ");
    script.tasks.EndChilds();
    script.tasks.Add(Say("b", 1));
    CHECK(script.Update() == "  b");
}

TEST_CASE("a task has phases") {
    std::string phases;
    for (Task task{.Frame = 0}; task.Frame < 7; task.Frame++) {
        TaskFrameChecker phase(task);
        // The phases are asked for in order, and each Check that fails takes its length off.
        // Frames 0 and 1 are the first phase, 2 to 4 the second, in which phase.Frame counts 0 to
        // 2. Check(0) still gets frame 5 for itself.
        phases += phase.Check(2)   ? 'a'
                  : phase.Check(3) ? char('0' + phase.Frame)
                  : phase.Check(0) ? '!'
                  : phase.End()    ? 'c'
                                   : '-';
    }
    CHECK(phases == "aa012!c");

    Task task{.Frame = 6};
    TaskFrameChecker phase(task);
    phase.Check(4);
    CHECK(phase.End(5));
    // Four of the six frames were used by Check(4), so the last phase of five is at its frame 2
    // and not finished.
    CHECK(phase == 2);
    CHECK_FALSE(phase.IsFinished());
    // Init goes back to frame 6 of the task; otherwise the four frames taken off above would still
    // be missing.
    phase.Init(task);
    phase.Check(6);
    CHECK(phase.IsFinished());
}

TEST_CASE("tasks can be found, put first, and ended together") {
    Script script;
    TaskController& tasks = script.tasks;
    CHECK(tasks.FirstId() == Id());
    tasks.Add(Say("a", 1));
    tasks.BeginChilds();
    tasks.Add(Say("x", 1));
    tasks.EndChilds();
    tasks.Add(Say("b", 2));
    // The next task goes to the front of the queue instead of the end.
    tasks.BeginInsert();
    tasks.Add(Say("c", 1));
    std::string found;
    for (Task* task : tasks.SearchAll(SAY)) found += task->S[0];
    // The search goes through the queue in order and finds a parent before its children, although
    // children act first. GetTotal leaves x out, as it is a child.
    CHECK(found == "caxb");
    CHECK(tasks.GetTotal() == 3);
    CHECK(tasks.First()->S[0] == "c");
    CHECK(tasks.Last()->S[0] == "b");
    CHECK(script.Update() == " cxab");
    tasks.Clear();
    CHECK(tasks.Empty());

    // A task that inserts another one before itself ends by itself. A task can also end all tasks.
    tasks.Add({.Id = {SAY}});
    std::string order;
    tasks.SetDoTaskMethod([&](TaskController& all, Task& task, bool& finish) {
        order += std::to_string(task.Id.Value);
        finish = true;
        if (task.Id.Value == SAY) {
            all.BeginInsert();
            all.Add({.Id = {WAIT}});
        } else {
            all.Add({.Id = {7}});
            // The task with Id 7 is removed before its turn, so no 7 appears in the order.
            all.Clear();
        }
    });
    tasks.Update();
    CHECK(order == "12");
    CHECK(tasks.Empty());
    // Without a function a task ends in its first update, even if it asks for nine.
    tasks.SetDoTaskMethod({});
    tasks.Add(Say("a", 9));
    tasks.Update();
    CHECK(tasks.Empty());
}

TEST_CASE("a task can load another script, and change the function for the next tasks") {
    TaskController saved;
    saved.Add({.Id = {7}});
    saved.Add({.Id = {8}});
    OutputStream out;
    saved.Serialize(out);

    std::string order;
    TaskController tasks;
    // The text is long so that the function owns memory outside itself; a short one might be kept
    // inside the string.
    std::string first = "a first worker whose name takes memory of its own";
    tasks.SetDoTaskMethod([&, first](TaskController& all, Task&, bool& finish) {
        InputStream in(out.ToByteArray());
        all.Deserialize(in);
        // This replaces the function that is just running. The old one has to stay alive until it
        // returns, because it still reads its own copy of first below.
        all.SetDoTaskMethod([&](TaskController&, Task& task, bool& done) {
            order += std::to_string(task.Id.Value);
            done = true;
        });
        order += first[0];
        finish = true;
    });
    tasks.Add({.Id = {SAY}});
    tasks.Add({.Id = {WAIT}});
    tasks.Update();
    // Loading replaced the whole queue, so WAIT does not run. The loaded tasks 7 and 8 run in the
    // same update, already with the new function.
    CHECK(order == "a78");
    CHECK(tasks.Empty());
}

TEST_CASE("after an error a task stays in the queue") {
    int runs = 0;
    TaskController tasks([&](TaskController&, Task&, bool& finish) {
        if (runs++ == 0) throw std::runtime_error("no wind");
        finish = true;
    });
    tasks.Add({.Id = {SAY}});
    CHECK_THROWS_WITH(tasks.Update(), "no wind");
    // The run that failed is not counted, and the next update tries the same task again.
    CHECK(tasks.First()->Count == 0);
    tasks.Update();
    CHECK(runs == 2);
    CHECK(tasks.Empty());
}

TEST_CASE("a script with unclosed blocks is saved as long as it can be read again") {
    TaskController tasks, read;
    auto nest = [&](int blocks) {
        for (; blocks > 0; blocks--) {
            // Each task goes into the block of the one before, so the depth grows by one each
            // time. The innermost has Id 1.
            tasks.Add({.Id = {blocks}});
            tasks.BeginChilds();
        }
        OutputStream out;
        tasks.Serialize(out);
        return out.ToByteArray();
    };
    Bytes bytes = nest(500);
    InputStream in(bytes);
    read.Deserialize(in);
    CHECK(read.SearchAll(1).size() == 1);
    // The 500 blocks from before are still open, so this makes 1100 levels, which is too deep to
    // be saved.
    CHECK_THROWS(nest(600));
}

TEST_CASE("all data of a task is saved") {
    struct Cargo : Task::Option {
        int herrings = 0;
        void Serialize(OutputStream& out) const override { StreamUtil::WriteInt(out, herrings); }
        void Deserialize(InputStream& in) override { herrings = StreamUtil::ReadInt(in); }
    };
    struct Secret : Task::Option {};
    // Makes the type known under a name, so that reading can create a Cargo again. Secret is not
    // made known, and its task comes back without an option.
    Task::Know<Cargo>("Cargo");
    auto cargo = std::make_shared<Cargo>();
    cargo->herrings = 12;

    TaskController tasks;
    // 1ll << 40 does not fit into 32 bits, so a value that was cut on saving would be noticed.
    Task& first = tasks.Add({.Id = {3, "town.Tower", "Bell"}, .I = {1, -2}, .L = {1ll << 40}});
    first.F = {0.5f};
    first.Opt = cargo;
    first.Paint = {.Pos = {1, 2, 3}, .Seb = 4, .Args = {5, 6}, .AutoReset = false};
    tasks.BeginChilds();
    tasks.Add({.Id = {8}});
    tasks.EndChilds();
    tasks.Add({.Id = {9}, .Opt = std::make_shared<Secret>()});

    OutputStream out;
    tasks.Serialize(out);
    Bytes bytes = out.ToByteArray();
    InputStream in(bytes);
    TaskController read;
    read.Deserialize(in);
    // Reading must use up exactly what was written, or data stored after the tasks would be read
    // from the wrong place.
    CHECK(in.Available() == 0);
    REQUIRE(read.GetTotal() == 2);
    const Task& task = *read.First();
    CHECK(task.ToString() == "[ID=Tower.Bell(3)] ");
    CHECK(task.I[1] == -2);
    CHECK(task.L[0] == 1ll << 40);
    CHECK(task.F[0] == 0.5f);
    CHECK(dynamic_cast<Cargo&>(*task.Opt).herrings == 12);
    REQUIRE(task.Paint);
    CHECK(task.Paint->Pos == PointF{1, 2, 3});
    CHECK(task.Paint->Args == std::vector<int>{5, 6});
    CHECK_FALSE(task.Paint->AutoReset);
    CHECK(read.Search(8));
    CHECK_FALSE(read.Last()->Opt);
    for (size_t length = 0; length < bytes.size(); length++) {  // incomplete data is refused
        InputStream cut(std::span<const uint8_t>(bytes).first(length));
        CHECK_THROWS(read.Deserialize(cut));
    }
}
