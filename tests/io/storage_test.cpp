/*
 * Checks where files are stored, which names are refused, what happens when the system denies
 * access, and that one process at a time can hold a folder. Storage and Config belong to the whole
 * program, so the tests that use files call Storage::Setup first, and changed settings are put
 * back. The skipped test is the code of a second process, which the last test starts by name.
 */
#include "io/storage.h"

#include <doctest/doctest.h>

#include <csignal>
#include <functional>

#include <spawn.h>
#include <sys/fsuid.h>
#include <unistd.h>

#include "base/config.h"
#include "base/errors.h"
#include "base/job.h"
#include "host/player_prefs.h"
#include "io/fixture/other_process.h"
#include "io/record_store.h"
#include "temporary_folder.h"

using namespace morvo;
namespace fs = std::filesystem;

TEST_CASE("files are stored by medium") {
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    for (int media : {Storage::MEDIA_DATAFOLDER, Storage::MEDIA_HEAP}) {
        CHECK(Storage::GetSize(media, "a/b/c.dat") == -1);
        Storage::Write(media, "a/b/c.dat", Bytes{1});
        Storage::Write(media, "x", {});
        CHECK(Storage::GetFiles(media) == std::vector<std::string>{"a/b/c.dat", "x"});
        CHECK(Storage::Read(media, "a/b/c.dat") == Bytes{1});
        Storage::Delete(media, "x/");  // there is no such folder
        CHECK(Storage::Exists(media, "x"));
        Storage::Delete(media, "x");
        CHECK_FALSE(Storage::Exists(media, "x"));
    }
    // Switches the heap off while it still holds files. The setting is global and must be on again
    // for what follows.
    Config::USE_HEAP_STORAGE = false;
    CHECK_THROWS_WITH(Storage::Read(Storage::MEDIA_HEAP, "x"), "media not found");
    Config::USE_HEAP_STORAGE = true;
    Storage::Delete(Storage::MEDIA_DATAFOLDER, "a");  // deletes a folder only with "/" at the end
    CHECK(Storage::Exists(Storage::MEDIA_DATAFOLDER, "a/b/c.dat"));
    Storage::Delete(Storage::MEDIA_DATAFOLDER, "a/");
    CHECK(Storage::GetFiles(Storage::MEDIA_DATAFOLDER).empty());
    // Each name would leave the folder: by a step upwards, as an absolute path, by more steps up
    // than down, or through a drive letter.
    for (const char* outside : {"../x", "/etc/passwd", "a/../../x", "C:x"})
        CHECK_THROWS_AS(Storage::Write(Storage::MEDIA_DATAFOLDER, outside, {}),
                        IllegalFileException);
}

TEST_CASE("each application in the program has its own files and settings") {
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    // The object works inside a folder named after the application, so its "x" is "Game2/x" for
    // the functions of Storage.
    auto other = Storage::Open(Storage::MEDIA_DATAFOLDER, "Game2");
    REQUIRE(other);
    other->Write("x", Bytes{1, 2});
    CHECK(other->GetSize("x") == 2);
    CHECK(Storage::Read(Storage::MEDIA_DATAFOLDER, "Game2/x") == Bytes{1, 2});
    CHECK(PlayerPrefs::GetKey("k") == "k");
    // The same prefix applies to files and settings, but a settings key gets "Game2_" and not
    // "Game2/".
    Config::ROOT_FOLDER = "Game2/";
    CHECK(Storage::Read(Storage::MEDIA_DATAFOLDER, "x") == Bytes{1, 2});
    CHECK(PlayerPrefs::GetKey("k") == "Game2_k");
    Config::ROOT_FOLDER = "";
    CHECK_FALSE(Storage::Exists(Storage::MEDIA_DATAFOLDER, "x"));
    other->Delete("x");
    CHECK(other->GetFiles().empty());
    CHECK(Storage::GetFolder(Storage::MEDIA_RECORDSTORE) == (folder.Path() / "rs").string());
    // A medium without such files and an unknown number both give null, not an exception.
    CHECK_FALSE(Storage::Open(Storage::MEDIA_MEMORY));
    CHECK_FALSE(Storage::Open(9));
}

TEST_CASE("file names that older phones allow") {
    // Up to eight characters, then optionally a dot and up to three more. The ending may be empty,
    // as in "A.", but the part before the dot may not.
    for (const char* name : {"ABCDEFGH.TXT", "A", "A.", "A.B"})
        CHECK(Storage::_filenameCheck(name));
    for (const char* name : {"ABCDEFGHI", ".TXT", "A.TEXT", "", "ABCDEFGHI.T"})
        CHECK_FALSE(Storage::_filenameCheck(name));
}

TEST_CASE("if the system refuses access, the player is told how to allow it") {
    constexpr int media = Storage::MEDIA_DATAFOLDER;
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    RecordStore::Setup(folder.Path() / "rs");
    RecordStore store(0);
    store.WriteRecord(0, {1});
    Storage::Write(media, "x", {});

    // The files must exist before this, because nothing can be created afterwards.
    fs::permissions(folder.Path(), fs::perms::none);
    // Returns the previous user, which is needed to change back. On Linux the change applies to
    // the calling thread only.
    int user = setfsuid(65534);  // because root may read every file
    Jobs::SetImmediate(true);    // because worker threads would still run as root
    const std::function<void()> refused[] = {
        [&] { Storage::Read(media, "x"); },       [&] { Storage::Write(media, "x", {}); },
        [&] { Storage::Write(media, "a/", {}); }, [&] { Storage::Exists(media, "x"); },
        [&] { Storage::Delete(media, "x"); },     [&] { Storage::Delete(media, "a/"); },
        [&] { Storage::GetFiles(media); },        [&] { store.ReadRecord(0); },
        [&] { store.WriteRecord(0, {2}); },       [&] { store.ExistRecord(0); },
        [&] { store.RemoveAllRecord(); },         [&] { store.ReadPreviousRecord(0, 0); },
    };
    for (const auto& access : refused) {
        CAPTURE(&access - refused);
        CHECK_THROWS_AS(access(), NotPermitException);
    }
    Jobs::SetImmediate(false);
    // The user comes back first, because only the owner or root may change the permissions of the
    // folder.
    setfsuid(uid_t(user));
    fs::permissions(folder.Path(), fs::perms::owner_all);
    // The refused calls, among them one that removes all records, have changed nothing.
    CHECK(store.ReadRecord(0) == Bytes{1});
}

// Runs only as a second process. It reports 1 or 0 for the folder, then the number of its child
// process.
TEST_CASE("takes the folder and opens a browser" * doctest::skip()) {
    Storage::Setup(OtherProcess::Folder());
    bool isOurs = Storage::TakeFolder();
    OtherProcess::Tell(isOurs);
    if (!isOurs) return;
    pid_t browser = 0;
    std::string name = "sleep", time = "100";
    char* arguments[] = {name.data(), time.data(), nullptr};
    // The child outlives its parent and could inherit open files from it, and a claim on the
    // folder must not pass to it that way.
    posix_spawnp(&browser, "sleep", nullptr, nullptr, arguments, environ);
    OtherProcess::Tell(browser);
    // Keeps the claim until the process is killed.
    pause();
}

TEST_CASE("a folder can be used by one running game at a time") {
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    // Must be exactly the title of the skipped test.
    const char* play = "takes the folder and opens a browser";
    {
        OtherProcess first(play, folder.Path());
        // Waiting for the answer ensures that the other process holds the folder before this one
        // tries.
        REQUIRE(first.Hear() == 1);
        pid_t browser = first.Hear().value();
        CHECK_FALSE(Storage::TakeFolder());
        // The killed process cannot tidy up, and its child still runs. The folder must be free all
        // the same.
        first.Kill();
        CHECK(Storage::TakeFolder());
        kill(browser, SIGKILL);
    }
    // Now this process holds the folder: another is refused, but the holder may take it again.
    CHECK(OtherProcess(play, folder.Path()).Hear() == 0);
    CHECK(Storage::TakeFolder());
}
