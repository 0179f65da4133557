/*
 * Carries the program from setup through its frames to its end. Create hands the folders, locale
 * and service address of the host to the storage and configuration classes, and OnCreate then
 * takes the data folder and puts both forms into the shared AppData state. In each frame OnUpdate
 * runs the form manager and passes an exception on to Fail, which offers a report or ends the
 * game, while OnDraw merely logs one. Suspending and resuming are counterparts for the
 * notifications. OnLeave saves the realm if one is loaded, otherwise the system save alone.
 */
#include "game/program/main.h"

#include "app/canvas.h"
#include "app/keypad.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/record_store_resume.h"
#include "game/common/resource_sets.h"
#include "game/common/system_save.h"
#include "game/debug/script_words.h"
#include "game/online/account.h"
#include "game/online/migration.h"
#include "game/online/morvo_service.h"
#include "game/online/notify_manager.h"
#include "game/program/boot_form.h"
#include "game/program/game_form.h"
#include "game/program/save_recorder.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "game/view/surface_manager.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"
#include "host/host.h"
#include "io/property.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "language/language.h"
#include "service/analytics_sender.h"
#include "service/analytics_tracker.h"
#include "service/app_list.h"
#include "service/morvo_base.h"

namespace game {

void Main::Create() {
    Host& host = Host::Get();
    CompatPlugin::Init(host.Locale(), host.TimeZone());
    Storage::Setup(host.DataDir());
    RecordStore::Setup(host.DataDir() / "rs");
    Config::PORTAL_SITE = host.ServiceAddress();
    // The network is on exactly when the host gives an address. OnResume and CanReport rely on
    // this flag.
    Config::INTERNET = !Config::PORTAL_SITE.empty();
    RecordStore::SetResourceFiles(
        {std::begin(AppData::RSFILENAMES), std::end(AppData::RSFILENAMES)});
    RecordStore::SetListener(std::make_shared<RecordStoreResume>());
    // The base class goes last, when the paths, the configuration and the record store listener
    // are in place.
    IApplication::Create();
}

// Everything with pictures must be destroyed before the renderer.
Main::~Main() {
    // The form manager lets go of its forms first, then the two shared pointers in AppData. As
    // long as one reference is left, a form and its pictures live on.
    FormManager::GetInstance().Clear();
    AppData::Get().frmBoot_ = nullptr;
    AppData::Get().frmGame_ = nullptr;
    AppData::ReleaseResources();
}

void Main::OnCreate() {
    // This must come before received saves are taken in and before a form exists, because two
    // running games would work on the same files.
    if (!Storage::TakeFolder()) {
        Host::Get().Dialog(Host::DIALOG_INFO, "",
                           Language::LT("このゲームはもう開いています。\n"
                                        "ひとつの王国に、王様はひとりです。"));
        return Host::Get().Quit(1);
    }
    TakeReceivedSaves();
    AnalyticsTracker::Setup();
    SetViewport(240, 320);
    FormManager& forms = FormManager::GetInstance();
    SurfaceManager::Setup();
    Canvas::GetInstance().SetBackColor(Graphics::BLACK);
    for (const char* label : {"決定", "Confirm"})  // labels that close a multiple choice
        Canvas::GetInstance().RegistBackSoftLabel(label);
    // The list is requested inside the callback, not captured, so that each lookup works with the
    // list of that moment.
    Canvas::findStorePage = [](const std::string& package) {
        return AppList{.applis = MorvoService::GetInstance().GetAppList(false, false)}.StorePage(
            package);
    };
    TeachScriptWords();
    MyNotify::GetInstance();
    MyTapjoy::GetInstance().Start();
    AppData::State& state = AppData::Get();
    state.frmBoot_ = std::make_shared<BootForm>();
    state.frmGame_ = std::make_shared<GameForm>();
    forms.ChangeCurrentForm(state.frmBoot_);
}

void Main::OnUpdate() {
    FormManager& forms = FormManager::GetInstance();
    int keys = Canvas::GetInstance().GetKeyState();
    // The first condition that holds wins: with DEBUG_SLOW, the asterisk key gives 2 frames per
    // second even if FPS_UNLIMITED is set. Without these settings the rate is 20.
    forms.SetTargetFps(Config::DEBUG_SLOW && keys & KEY_ASTERISK ? 2
                       : Config::DEBUG_FAST && keys & KEY_0 << 4 ? 400
                       : Config::FPS_UNLIMITED                   ? 120
                                                                 : 20);
    try {
        forms.Execute();
    } catch (const std::exception& error) {
        Fail(error);
    }
    MorvoService::GetInstance().Update();
    // The rate is read back after Execute, so a rate that was set during the frame counts for the
    // next one.
    Host::Get().SetFrameRate(forms.GetTargetFps());
}

// Textures are allocated in blocks of 64 MB. If all pictures fit into two blocks, freeing unused
// ones saves nothing, and after each menu the whole town would have to be decoded again.
static void DropPicturesIfCrowded() {
    if (!Renderer::IsReady()) return;
    // The limit itself still counts as roomy. With exactly 2 * kPagesInTexture pages the value
    // stays 0, and one more page switches it to 10 frames.
    int roomy = 2 * TexturePages::kPagesInTexture;
    Image::SetSourceImageValidateFrames(Renderer::Get().pages.GetPageCount() > roomy ? 10 : 0);
}

void Main::OnDraw() {
    DropPicturesIfCrowded();
    // A failed drawing does not end the game, unlike a failed update. The next frame simply draws
    // again.
    try {
        FormManager::GetInstance().OnDraw();
    } catch (const std::exception& error) {
        Log::Error("picture", error);
    }
}

void Main::OnSuspend() {
    MyNotify::GetInstance().DoNotify();
    AnalyticsTracker::DispatchPageView();
}

void Main::OnResume() {
    MyNotify::GetInstance().DoCancel();
    AnalyticsTracker::DispatchPageView();
    // Without a service address the login, the connects and the time request are left out; the
    // notifications above are cancelled in either case.
    if (!Config::INTERNET) return;
    LoginForm::OnResume();
    MorvoBase::ExecuteAsyncConnects();
    MorvoService::FetchTime();
}

FormManager& Main::GetFormManager() { return FormManager::GetInstance(); }

void Main::OnReceiveReferrer(const std::string& referrer) {
    AnalyticsSender::OnReceiveReferrer(referrer);
}

// If the realm cannot be saved, the player can free some space first.
void Main::OnLeave() {
    MyTapjoy::GetInstance().OnApplicationQuit();
    const AppData::State& state = AppData::Get();
    // Without a system save nothing has been loaded yet, so there is nothing to write.
    if (!state.sysSave_) return;
    bool hasRealm = state.save_ && state.frmGame_ && state.frmGame_->GetWorld();
    if (!hasRealm) return AppData::SaveSystem();
    while (true) {
        try {
            // An exception skips this return, so the loop ends here only after SaveGame has
            // succeeded.
            return void(SaveRecorder::SaveGame());
        } catch (const std::exception& error) {
            int answer =
                Host::Get().Dialog(Host::DIALOG_WARNING, "", SaveRecorder::FailureText(error),
                                   {Language::LT("もう一度"), Language::LT("終了")});
            // YES starts another attempt. With other answers the game ends and the realm keeps its
            // last saved state.
            if (answer != Host::YES) return;
        }
    }
}

namespace {

bool CanReport() {
    return Config::INTERNET && MorvoService::GetInstance().IsStart() && AppData::Get().sysSave_ &&
           JLocale::GetDefault().country != "CN";
}

bool WantsToReport() {
    std::string question = Language::LT(
        "エラーが発生しました\n問題解決の為にエラー情報を送信して頂けませんか？\n"
        "（※個人情報は送信されません）");
    return Host::Get().Dialog(Host::DIALOG_YESNO, Language::LT("ｴﾗｰ"), question) == Host::YES;
}

}  // namespace

// For exceptions that nothing else has caught. The player sees the error and can send a report with
// the last screen. Then the game ends.
void Main::Fail(const std::exception& error) {
    Log::Error("frame", error);
    // The names of the open forms are collected before ChangeCurrentForm can replace them. The log
    // entry needs the system save, because it is stored through AppData.
    FormManager& forms = FormManager::GetInstance();
    std::string screens;
    for (int i = 0; i < forms.GetFormsNum(); i++) screens += forms.GetForm(i)->TypeName() + "\n";
    if (AppData::Get().sysSave_) AppData::AddErrorLog(fmt::format("{}:{}", error.what(), screens));
    auto* refused = dynamic_cast<const NotPermitException*>(&error);
    // A NotPermitException never leads to a report; its own message is shown further down. With a
    // report the game goes on in the report form, and if the player declines, it ends without a
    // second dialog.
    if (!refused && CanReport())
        return WantsToReport() ? void(forms.ChangeCurrentForm(CreateErrorReport(error.what())))
                               : Terminate();
    std::string text = refused ? StringUtil::Replace(refused->DisplayMessage(), "<br>", "\n")
                               : Language::LT("エラーが発生しました。");
    if (Config::DEBUG) text += fmt::format("\n{}", error.what());
    Host::Get().Dialog(Host::DIALOG_ERROR, Language::LT("ｴﾗｰ"), text);
    Terminate();
}

}  // namespace game
