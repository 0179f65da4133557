/*
 * Loads the game's data in two rounds of small steps and drives the states from the first loading
 * picture to the start of a realm. Init reads the two sets needed to draw at all and queues the
 * first round; the second is queued after the player has chosen to play. Update calls LoadNext
 * until a round is done and then moves to the next state, while UpdateTitle handles the title in
 * between. Exceptions from loading end in Fail, which stores the text and sets STATE_ERROR for the
 * next update to show.
 */
#include "game/program/boot_form.h"

#include "base/clock.h"
#include "base/config.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/loading_banner.h"
#include "game/common/pictographs.h"
#include "game/common/records.h"
#include "game/common/resource_sets.h"
#include "game/common/settings.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/common/system_save.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/param.h"
#include "game/map/map.h"
#include "game/map/map_system.h"
#include "game/online/morvo_service.h"
#include "game/program/game_save.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "graphics/sound.h"
#include "graphics/text_layout.h"
#include "host/host.h"
#include "io/asset_reader.h"
#include "io/jar_inflater.h"
#include "io/record_store.h"
#include "language/language.h"

// Loading before and after the title. The title itself is in boot_title.cpp.
namespace game {
namespace {

using namespace AppData;

// Sets for the title and its dialogs. All others are loaded when the player starts a game.
constexpr int kFirstSets[] = {RSRES_COM, RSRES_COM2, RSRES_GAME, RSRES_EVENT};
constexpr int kOtherSets[] = {
    RSRES_SOUND,  RSRES_GAME2,  RSRES_BUILDING, RSRES_FURNITURE, RSRES_WALL,     RSRES_NATURE,
    RSRES_CHIP,   RSRES_BODY,   RSRES_SHADOW,   RSRES_HAND,      RSRES_SHOES,    RSRES_FOOT,
    RSRES_EYE,    RSRES_MOUTH,  RSRES_BODY_EX,  RSRES_CHARA,     RSRES_MATERIAL, RSRES_GAUGE,
    RSRES_NUM,    RSRES_FACE,   RSRES_WEAPON,   RSRES_FUKIDASHI, RSRES_VEHICLE,  RSRES_EFFECT,
    RSRES_GADGET, RSRES_MONSTER};

// Passes on the exception of a broken archive. The caller's member is then not assigned, and Init
// turns the exception into the error state.
Ref<ResourceManager> LoadSet(Bytes archive) {
    auto set = std::make_shared<ResourceManager>();
    set->Load(std::move(archive));
    return set;
}

}  // namespace

BootForm::BootForm() : MyFormBase(FORMID_BOOT), name_(Define::DEFAULT_KING_NAME[0]) {}
BootForm::~BootForm() = default;

std::string BootForm::TypeName() const { return fmt::format("BootForm: {}", state_); }

bool BootForm::Init() {
    MyFormBase::Init();
    OpenSystemSave();
    MorvoService::GetInstance().Start();
    Settings::ApplyVolumes();
    // Holds the name of the file being read, so that the handler below can tell the player which
    // of the two failed.
    std::string_view file = "load";
    try {
        resLoad_ = LoadSet(AssetReader::GetData("load.dat").value_or(Bytes()));
        file = RSFILENAMES[RSRES_TITLE];
        resTitle_ = LoadSet(RecordStore::ReadRecord(RS_RESOURCE, RSRES_TITLE));
    } catch (const std::exception& error) {
        // Init still returns true, so that Update runs and shows the error. The offscreen picture
        // does not exist in this case, and Draw checks for that.
        Fail(file, error);
        return true;
    }
    if (!offscreen_) {
        offscreen_ = Offscreen::CreateOffscreen(
            [this](Graphics& g, Offscreen&) {
                scene_.Draw(g, *resTitle_, GetGameWidth(), GetGameHeight());
                return true;
            },
            nullptr,
            [this] {
                return Offscreen::Layout{GetGameWidth(), GetGameHeight()};
            });
        // The same values with which STATE_BLUR_OUT begins to fade, so the picture does not jump
        // there.
        offscreen_->SetBlur(0.3f, 3);
    }
    PrepareFirstLoad();
    ChangeState(STATE_LOAD);
    return true;
}

// The offscreen picture goes first, because its callback dereferences resTitle_.
bool BootForm::Finish() {
    offscreen_ = nullptr;
    resLoad_ = resTitle_ = nullptr;
    return true;
}

// Sets the soft keys anew as well: outside the menu both are empty. Code that puts up other
// labels, such as UpdateMigration, gets the normal ones back by entering STATE_MENU again.
void BootForm::ChangeState(int state) {
    bool menu = state == STATE_MENU;
    SetSoftLabel(menu && Config::INTERNET ? SOFT_SITE : SOFT_NONE, menu ? SOFT_SYURYOU : SOFT_NONE);
    state_ = state;
    frame_ = 0;
}

// Queues eight steps, so each adds 12.5 percent to the display. The framework set belongs to this
// round because the buttons of the title are drawn from it.
void BootForm::PrepareFirstLoad() {
    done_ = 0;
    steps_ = {{RSFILENAMES[RSRES_SOUND], [] { LoadSoundResource(true); }}};
    AddSteps(kFirstSets);
    steps_.push_back({RSFILENAMES[RSRES_XLS], [] {
                          std::atomic<int> tables = 0;
                          Data::Load(JarInflater(RecordStore::ReadRecord(RS_RESOURCE, RSRES_XLS)),
                                     tables);
                      }});
    steps_.push_back({RSFILENAMES[RSRES_COM], AddPictographs});
    steps_.push_back({RSFILENAMES[RSRES_FUKIDASHI], [] { LoadResource(RSRES_FRAMEWORK); }});
}

void BootForm::PrepareSecondLoad() {
    done_ = 0;
    steps_.clear();
    AddSteps(kOtherSets);
    // The map is needed to check saves. Without it every save would seem to be damaged.
    steps_.push_back({RSFILENAMES[RSRES_MAP], [] { MapSystem::ReadIsland(); }});
}

void BootForm::AddSteps(std::span<const int> sets) {
    for (int set : sets) steps_.push_back({RSFILENAMES[set], [set] { LoadResource(set); }});
}

// Loads as much as possible in the time between two pictures.
bool BootForm::LoadNext() {
    constexpr int kMillis = 50;
    // The call that runs the last step still returns true. The state therefore changes one update
    // later, after the finished count could be drawn.
    if (done_ == steps_.size()) return false;
    int64_t end = Clock::ElapsedMs() + kMillis;
    // The time is checked before a step, never during it, so a long step may exceed the 50 ms.
    // Fail changes state_ inside the loop, which keeps the remaining steps from running.
    while (done_ < steps_.size() && state_ != STATE_ERROR && Clock::ElapsedMs() < end) {
        const Step& step = steps_[done_++];
        try {
            step.load();
        } catch (const std::exception& error) {
            Fail(step.file, error);
        }
    }
    return true;
}

void BootForm::Fail(std::string_view file, const std::exception& error) {
    Log::Error("boot", error);
    error_ = Language::LT("<0>を読み込めません。\nゲームを入れ直してください。", file);
    ChangeState(STATE_ERROR);
}

// Shows the error to the player. Then the player can ask the support team for help, if the service
// can be reached and that screen can be drawn. After that the game ends.
void BootForm::UpdateError() {
    Host::Get().Dialog(Host::DIALOG_ERROR, Language::LT("ｴﾗｰ"), error_);
    // The report screen needs the common set. If Init or an early step failed, that set is missing
    // and the game ends right after the dialog.
    if (Config::INTERNET && AppData::GetResourceManager(RSRES_COM))
        formMan_->ChangeCurrentForm(CreateBootReport(error_));
    else
        formMan_->RemoveAllForms();
}

bool BootForm::Update() {
    MyFormBase::Update();
    switch (state_) {
        case STATE_ERROR:
            UpdateError();
            return true;
        case STATE_LOAD:
            if (LoadNext() || state_ == STATE_ERROR) break;
            scene_.Populate(GetGameWidth(), GetGameHeight(), Data::jobData.size() > 0);
            ChangeState(STATE_BLUR_OUT);
            break;
        case STATE_START_LOAD2:
            PrepareSecondLoad();
            ChangeState(STATE_LOAD2);
            break;
        case STATE_LOAD2:
            banner_->Update();
            // After a failed step LoadNext returns true, so STATE_ERROR is not overwritten here.
            // STATE_FADE_OUT waits for the next update, which lets Draw show the finished banner
            // before StartGame blocks.
            if (!LoadNext()) ChangeState(STATE_FADE_OUT);
            break;
        case STATE_FADE_OUT:
            // On failure StartGame has already pushed a dialog, and the menu is what lies beneath
            // it.
            if (!StartGame()) ChangeState(STATE_MENU);
            return true;
        default:
            break;
    }
    // A higher rate leaves less idle time between two calls of LoadNext.
    if (state_ == STATE_LOAD || state_ >= STATE_LOAD2) formMan_->SetTargetFps(120);
    UpdateTitle();
    return true;
}

}  // namespace game
