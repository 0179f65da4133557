#include "io/storage.h"

#include <doctest/doctest.h>

#include <csignal>

#include <spawn.h>
#include <unistd.h>

#include "base/errors.h"
#include "io/fixture/other_process.h"
#include "temporary_folder.h"

using namespace morvo;

TEST_CASE("files by medium") {
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    for (int media : {Storage::MEDIA_DATAFOLDER, Storage::MEDIA_HEAP}) {
        CHECK(Storage::GetSize(media, "a/b/c.dat") == -1);
        Storage::Write(media, "a/b/c.dat", Bytes{1});
        Storage::Write(media, "x", {});
        CHECK(Storage::GetFiles(media) == std::vector<std::string>{"a/b/c.dat", "x"});
        CHECK(Storage::Read(media, "a/b/c.dat") == Bytes{1});
        Storage::Delete(media, "x");
        CHECK_FALSE(Storage::Exists(media, "x"));
    }
    Storage::Delete(Storage::MEDIA_DATAFOLDER, "a/");
    CHECK(Storage::GetFiles(Storage::MEDIA_DATAFOLDER).empty());
    for (const char* outside : {"../x", "/etc/passwd", "a/../../x", "C:x"})
        CHECK_THROWS_AS(Storage::Write(Storage::MEDIA_DATAFOLDER, outside, {}),
                        IllegalFileException);
}

TEST_CASE("takes the folder and opens a browser" * doctest::skip()) {
    Storage::Setup(OtherProcess::Folder());
    bool isOurs = Storage::TakeFolder();
    OtherProcess::Tell(isOurs);
    if (!isOurs) return;
    pid_t browser = 0;
    std::string name = "sleep", time = "100";
    char* arguments[] = {name.data(), time.data(), nullptr};
    posix_spawnp(&browser, "sleep", nullptr, nullptr, arguments, environ);
    OtherProcess::Tell(browser);
    pause();
}

TEST_CASE("a folder belongs to one running game, until that ends") {
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    const char* play = "takes the folder and opens a browser";
    {
        OtherProcess first(play, folder.Path());
        REQUIRE(first.Hear() == 1);
        pid_t browser = first.Hear().value();
        CHECK_FALSE(Storage::TakeFolder());
        first.Kill();
        CHECK(Storage::TakeFolder());
        kill(browser, SIGKILL);
    }
    CHECK(OtherProcess(play, folder.Path()).Hear() == 0);
    CHECK(Storage::TakeFolder());
}
