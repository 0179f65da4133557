/*
 * Follows applications through registration, start, change and end, and checks what the manager
 * does for them: folders, static fields, records, keys and plugins. Game writes its creation and
 * destruction into the shared trace, so the order of events can be compared as text. Registrations
 * and Config are global and outlast a test, so some tests set values back at their end.
 */
#include "app/application_manager.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/job.h"
#include "graphics/image.h"
#include "hex.h"
#include "io/record_store.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

std::string trace;  // the application that was called, and the function

struct Game : IApplication {
    explicit Game(std::string name) : name(std::move(name)) {}
    ~Game() override { trace += "end " + name + " "; }
    void OnCreate() override {
        trace += "begin " + name + " ";
        forms.Push(std::make_shared<FormBase>(0));
    }
    std::string name;
    FormManagerBase forms;
};
// The returned factory keeps only the pointer to the name, so the name must live as long as the
// registration. The literals used here do.
auto Make(const char* name) {
    return [name] { return std::make_unique<Game>(name); };
}

// Returns the current root folder under the name of the first argument. This way a test sees which
// folder was set during the call.
struct Plugin : IContainerPlugin {
    std::map<std::string, std::any> GetGamePlayData(const std::vector<std::string>& args) override {
        return {{args.at(0), Config::ROOT_FOLDER}};
    }
    SecureByteArray GetEncryptionKey() override { return Bytes{1, 2, 3}; }
};
struct Purse : IRootPlugin {
    int GetCoin() override { return coins; }
    bool CheckCoin(int num) override { return num <= coins; }
    // Subtracts only if there are enough coins; the comma then makes the result true. With 10
    // coins, 11 are refused and nothing changes, while 4 leave 6.
    bool UseCoin(int num) override { return CheckCoin(num) && (coins -= num, true); }
    int coins = 10;
};

}  // namespace

TEST_CASE("after the end of an application the first one starts again") {
    using namespace ApplicationManager;
    CHECK_THROWS_AS(Boot("Game2", BootFlags::Default), MorvoException);  // there is no other
    Register({.Name = "Game2", .createMain = Make("second")});
    // This one is known but has no createMain, so booting it fails with another message than an
    // unknown name does.
    Register({.Name = "Empty"});
    BlindGpu gpu;
    PlayedMachine host;
    host.gpu = &gpu;
    trace.clear();
    MainObject main(Make("first"));
    // Runs one whole frame, then returns the trace and empties it, so each check sees only what
    // happened since the last one.
    auto frame = [&] {
        main.Update(), main.LateUpdate(), main.Repaint();
        return std::exchange(trace, "");
    };
    main.Create();
    main.Start();
    CHECK(frame() == "begin first ");
    CHECK(IsRootApplication());
    CHECK_THROWS_WITH(Boot("Game3", BootFlags::Default), "「Game3」のDLLが見つかりません。");
    CHECK_THROWS_WITH(Boot("Empty", BootFlags::Default),
                      "「Empty」の Main クラスが見つかりません。");
    // The first application is already running, so it is neither ended nor created again. Only the
    // boot flag changes.
    Boot("", BootFlags::Default);
    CHECK(frame() == "");  // it never ended
    CHECK(BootFlagsExtension::HasFlag(BootFlag(), BootFlags::BackToRoot));

    // The test keeps its pointer to this image while the application ends. The image must be
    // disposed of nevertheless, together with its application.
    auto photo = Image::CreateImage(2, 2);
    auto g = Image::CreateImage(2, 2)->GetGraphics();
    g->SetBlendMode(Graphics::BLEND_GRAYSCALE, 0);
    g->DrawImage(photo, 0, 0);  // makes a grey copy, which is its own
    g = nullptr;
    // The request is still open when its application is destroyed. The frames below let it finish
    // under the second application, which must not touch the first one.
    JobHandle request = main.Application().DoProcOnSrv("http://127.0.0.1:1/", {});
    // The old application must be destroyed before the new one is created, as the trace shows. The
    // 7 is handed over as the boot argument.
    Boot("Game2", 7, BootFlags::Default);
    CHECK(frame() == "end first begin second ");
    while (!request.IsDone()) frame();  // its application no longer exists
    CHECK(photo->IsDisposed());
    CHECK(Current()->Name == "Game2");
    CHECK(BootArg() == 7);
    CHECK(Config::ROOT_FOLDER == "Game2/");
    CHECK_FALSE(Config::ADMOB_ENABLE);

    // The end takes one more frame than a boot: the first frame changes nothing, and the second
    // one goes back to the first application.
    IApplication::GetCurrentApp().Terminate();  // does not end the program
    CHECK(frame() == "");
    CHECK(frame() == "end second begin first ");
    CHECK(IsRootApplication());
    CHECK(static_cast<Game&>(main.Application()).name == "first");
    CHECK(Config::ROOT_FOLDER == "");
    CHECK(CurrentAssemblyName() == kRootAssembly);
    ResetBootFlag();
    CHECK(BootFlag() == BootFlags::Default);
    // It was switched off for the second application, and later tests need the first value.
    Config::ADMOB_ENABLE = true;
}

TEST_CASE("static fields of an application can be set back to their first values") {
    using namespace ApplicationManager;
    List<int> prices = {1, 2};
    auto shared = std::make_shared<int>(5);
    std::string name = "a";
    Register({.Name = "Fields",
              .fields = {StaticField::Of("Shop", "prices", prices),
                         StaticField::Of("Shop", "shared", shared),
                         StaticField::Of("Shop", "name", name)}});
    const Assembly* assembly = Find("Fields");
    CHECK_FALSE(CheckBackupedStaticFields(assembly));
    // Without a backup this must leave the fields as they are. The backup below would otherwise
    // store wrong values, and the checks after it would fail.
    RestoreStaticFields(assembly);
    BackupStaticFields(assembly);
    CHECK(CheckBackupedStaticFields(assembly));
    prices[0] = 9, name = "b", *shared = 6;
    // The field is null now, but the object lives on in this variable. Restoring must bring back
    // the same pointer, and the object keeps its 6.
    auto held = std::exchange(shared, nullptr);
    RestoreStaticFields(assembly);
    CHECK(prices == List<int>{1, 2});
    CHECK(name == "a");
    CHECK(shared == held);  // the object behind the pointer is not copied
    CHECK(*shared == 6);
    // Replaces the registration by one without fields, because the old one refers to variables
    // that end with this test.
    Register({.Name = "Fields"});
}

TEST_CASE("the records of another application are read and written together") {
    using namespace ApplicationManager;
    Screen s;
    Jobs::Init();
    TemporaryFolder folder;
    RecordStore::Setup(folder.Path());
    auto createPlugin = [] { return std::make_unique<Plugin>(); };
    Register({.Name = "Old", .createContainerPlugin = createPlugin});
    Register({.Name = "New", .createContainerPlugin = createPlugin});
    CHECK_FALSE(ReadSystemRecord("Unknown"));
    // Writing for an unknown application is ignored and does not throw.
    WriteSystemRecord("Unknown", FromHex("00000000"));

    CHECK(ReadSystemRecord("Old") == FromHex("00000000"));
    const Bytes bundle = FromHex("00000002 00000001 05 00000000");
    WriteSystemRecord("Old", bundle);
    CHECK(ReadSystemRecord("Old") == bundle);
    CHECK(RecordStore::OpenRecordStore(0, "Old", Bytes{1, 2, 3}).ReadRecord(0) == Bytes{5});
    CHECK_THROWS_AS(WriteSystemRecord("Old", FromHex("00000002 00000001 07")), EOFException);
    CHECK(ReadSystemRecord("Old") == bundle);  // incomplete data changes nothing
    // The records went to the store of "Old" and not to that of the running application.
    CHECK(RecordStore(0).GetNumRecords() == 0);

    // One record still has the key of another known application.
    RecordStore::OpenRecordStore(0, "Old", Bytes{9}).WriteRecord(1, {6});
    // The key of "Old" does not fit record 1, and the key {9} is not registered yet, so reading
    // fails as a whole.
    CHECK_THROWS_AS(ReadSystemRecord("Old"), IllegalFileException);
    RegisterEncryptionKey("New");
    // A key can be registered for a name that is no registered application. A blank name is
    // ignored, which is why {7} is not found below.
    RegisterEncryptionKey("Somebody", SecureByteArray(Bytes{9}));
    RegisterEncryptionKey("Somebody", SecureByteArray(Bytes{8}));  // the first key is kept
    RegisterEncryptionKey(" ", SecureByteArray(Bytes{7}));
    CHECK(ReadSystemRecord("Old") == FromHex("00000002 00000001 05 00000001 06"));
    CHECK(SearchKeyAssembly(Bytes{9}) == "Somebody");
    // "Old" has the same key from its plugin, but only "New" was registered with it. For the same
    // reason GetEncryptionKey finds nothing for "Old".
    CHECK(SearchKeyAssembly(Bytes{1, 2, 3}) == "New");
    CHECK_FALSE(SearchKeyAssembly(Bytes{7}));
    CHECK_FALSE(GetEncryptionKey("Old"));

    auto data = GetGamePlayData("New", {"folder"});
    // The folder is that of the called application during the call, and the caller's again
    // afterwards.
    CHECK(std::any_cast<std::string>(data->at("folder")) == "New/");
    CHECK(Config::ROOT_FOLDER == "");
}

TEST_CASE("the first application gives the others access to its coins") {
    using namespace ApplicationManager;
    Screen s;
    Register({.Name = kRootAssembly, .createRootPlugin = [] { return std::make_unique<Purse>(); }});
    Config::ROOT_FOLDER = "Game2/";
    int left = 0;
    // The plugin works in the folder of the first application, which is empty. The caller's folder
    // is back after the call.
    InvokeRootPlugin([&](IRootPlugin* root) {
        CHECK(Config::ROOT_FOLDER == "");
        CHECK_FALSE(root->UseCoin(11));
        CHECK(root->UseCoin(4));
        left = root->GetCoin();
    });
    CHECK(left == 6);
    CHECK(Config::ROOT_FOLDER == "Game2/");
    CHECK_THROWS_AS(InvokeRootPlugin(nullptr), std::invalid_argument);
    // An exception of the callback reaches the caller unchanged.
    CHECK_THROWS_AS(InvokeRootPlugin([](IRootPlugin*) { throw MorvoException("no purse"); }),
                    MorvoException);
    Config::ROOT_FOLDER = "";
}
