/*
 * Captures what Log writes, passes to a listener and counts for drawing. The sink, the listener,
 * Config::PRINT and the error count are global, so the tests put back the first three and compare
 * the count with its earlier value. Drawing is recorded between a Start and an End call, and the
 * End call hands out the result.
 */
#include "base/log.h"

#include <doctest/doctest.h>

#include <cstdio>

#include "base/config.h"
#include "base/errors.h"
#include "base/log_details.h"
#include "expected_errors.h"

using namespace morvo;

namespace {

// Lives outside the test so that the sink needs no capture. The sink ends each line with "|",
// which makes the borders between lines visible.
std::string written;

}  // namespace

TEST_CASE("errors are always written and counted, other lines only if the log is on") {
    Log::SetSink([](const std::string& line) { written += line + "|"; });
    ExpectedErrors errors;
    int before = Log::ErrorCount();

    IllegalFileException damaged("cut short");
    // The text is returned even while nothing is written.
    CHECK(Log::Info("load", damaged) == "IllegalFile:load (cut short)");
    Log::Print("a line");
    CHECK(written == "");
    CHECK(Log::Error("load", damaged) == "IllegalFile:load (cut short)");
    // The detail is left out if it equals the label, so the words do not appear twice.
    CHECK(Log::Error("cut short", damaged) == "IllegalFile:cut short");
    CHECK(Log::Error("plain") == "plain");
    CHECK(written == "IllegalFile:load (cut short)|IllegalFile:cut short|plain|");
    CHECK(Log::ErrorCount() == before + 3);
    CHECK(Log::FirstErrors().back() == "plain");
    CHECK(errors.Count() == 3);

    written.clear();
    Config::PRINT = true;
    Log::Info("note");
    Log::Println("a line");
    Config::PRINT = false;
    CHECK(written == "note|a line|");
    Log::SetSink([](const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); });
}

TEST_CASE("a listener gets only errors") {
    struct Reporter : Log::LogListener {
        std::string received;
        void OnRecvLog(const std::string& log) override { received += log + "|"; }
    } reporter;
    Log::SetListener(&reporter);
    ExpectedErrors errors;
    Log::Info("note");
    Log::Error("load", IllegalFileException("cut"));
    // Has to happen before reporter goes out of scope. The error after it must no longer arrive
    // there.
    Log::SetListener(static_cast<Log::LogListener*>(nullptr));
    Log::Error("later");
    CHECK(reporter.received == Log::GetThrowableLog("load", IllegalFileException("cut")) + "|");
}

TEST_CASE("draws are counted by the name of the picture, between two calls") {
    Log::AddLogDrawCall("before");
    Log::StartLogDrawCall();
    CHECK(Log::IsLoggingDrawCall);
    Log::AddLogDrawCall("tree", 2);
    Log::AddLogDrawCall("house");
    Log::AddLogDrawCall("tree");
    // "tree" adds up to 2 + 1 = 3, as a call without a number counts once; "before" came too
    // early.
    CHECK(Log::EndLogDrawCall() == std::map<std::string, int>{{"house", 1}, {"tree", 3}});
    CHECK_FALSE(Log::IsLoggingDrawCall);
    // The first End took the counts with it.
    CHECK(Log::EndLogDrawCall().empty());

    Log::StartLogMesh();
    CHECK(Log::IsLoggingMesh);
    Log::AddLogMesh("tree", 1, 2, 3);
    Log::AddLogMesh("house", 4, 5, 6);
    std::vector<Log::MeshLog> meshes = Log::EndLogMesh();
    CHECK_FALSE(Log::IsLoggingMesh);
    // Unlike draws, meshes are kept one by one in the order of the calls.
    REQUIRE(meshes.size() == 2);
    CHECK(meshes[1].Image == "house");
    CHECK(meshes[1].Y == 5);
}
