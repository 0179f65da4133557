#include "base/log.h"

#include <doctest/doctest.h>

#include <cstdio>

#include "base/config.h"
#include "base/errors.h"
#include "expected_errors.h"

using namespace morvo;

namespace {

std::string written;

}  // namespace

TEST_CASE("errors are always written and counted, all else only if it is asked for") {
    Log::SetSink([](const std::string& line) { written += line + "|"; });
    ExpectedErrors errors;
    int before = Log::ErrorCount();

    IllegalFileException damaged("cut short");
    CHECK(Log::Info("load", damaged) == "IllegalFile:load (cut short)");
    Log::Print("a line");
    CHECK(written == "");
    CHECK(Log::Error("load", damaged) == "IllegalFile:load (cut short)");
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

TEST_CASE("draws are counted by the name of the picture, between two calls") {
    Log::AddLogDrawCall("before");
    Log::StartLogDrawCall();
    CHECK(Log::IsLoggingDrawCall);
    Log::AddLogDrawCall("tree", 2);
    Log::AddLogDrawCall("house");
    Log::AddLogDrawCall("tree");
    CHECK(Log::EndLogDrawCall() == std::map<std::string, int>{{"house", 1}, {"tree", 3}});
    CHECK_FALSE(Log::IsLoggingDrawCall);
    CHECK(Log::EndLogDrawCall().empty());
}
