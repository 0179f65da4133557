#include "game/program/game_form.h"

#include <algorithm>

#include "app/application.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/deref.h"
#include "base/random.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/delay_event.h"
#include "game/data/event_data.h"
#include "game/data/script.h"
#include "game/debug/debug_form.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"
#include "game/map/grow_system.h"
#include "game/map/land_place_system.h"
#include "game/map/replace_system.h"
#include "game/online/game_network.h"
#include "game/online/my_friend.h"
#include "game/online/notify_manager.h"
#include "game/program/game_save.h"
#include "game/program/patch_system.h"
#include "game/program/realm.h"
#include "game/program/save_recorder.h"
#include "game/progress/bonus_button_system.h"
#include "game/progress/delayed_events.h"
#include "game/progress/event_scripts.h"
#include "game/progress/event_system.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/login_bonus.h"
#include "game/progress/my_billing.h"
#include "game/progress/pvp_battle_system.h"
#include "game/progress/terms.h"
#include "game/progress/trophy_system.h"
#include "game/progress/tutorial_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/online/open.h"
#include "game/screens/shops/tapjoy_form.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/draw_list.h"
#include "game/view/game_view.h"
#include "game/view/glide.h"
#include "game/view/menu_system.h"
#include "game/view/quiet.h"
#include "game/view/return_notice.h"
#include "game/view/sprite_drawing.h"
#include "game/view/toast.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kAutoSaveSignFrames = 5, kAutoSaveSignStays = 20;

// For each state: the labels at the bottom of the screen, and the edit mode of the world.
struct StateRow {
    int left, right, third;
    void (*enter)(World&) = nullptr;
    void (*leave)(World&) = nullptr;
};
template <class System>
constexpr StateRow EditMode(int left, int right, int third) {
    return {left, right, third, [](World& w) { w.EnableSystem<System>(); },
            [](World& w) { w.DisableSystem<System>(); }};
}
constexpr StateRow StandStill(int right) {  // for photographs
    return {AppData::SOFT_NONE, right, AppData::SOFT_NONE,
            [](World& w) { w.systemManager().PauseSystems(true); },
            [](World& w) { w.systemManager().PauseSystems(false); }};
}
using namespace AppData;
// Moves one building. A mode for developers swaps two buildings.
constexpr StateRow kReplace = {SOFT_NONE, SOFT_CLOSE, SOFT_MODORU,
                               [](World& w) {
                                   w.system<ReplaceSystem>().isAsked
                                       ? w.EnableSystem<ReplaceSystem>()
                                       : w.EnableSystem<ChipReplaceSystem>();
                               },
                               [](World& w) {
                                   w.system<ReplaceSystem>().enabled()
                                       ? w.DisableSystem<ReplaceSystem>()
                                       : w.DisableSystem<ChipReplaceSystem>();
                               }};
constexpr StateRow kStates[] = {
    {SOFT_SAVE, SOFT_MENU, SOFT_NONE},
    EditMode<ChipPlaceSystem>(SOFT_NONE, SOFT_CLOSE, SOFT_MODORU),
    {SOFT_CLOSE, SOFT_MODORU, SOFT_NONE},
    EditMode<DestructSystem>(SOFT_NONE, SOFT_CLOSE, SOFT_MODORU),
    kReplace,
    EditMode<LandPlaceSystem>(SOFT_NONE, SOFT_CLOSE, SOFT_MODORU),
    EditMode<DispatchAreaSelectSystem>(SOFT_NONE, SOFT_MODORU, SOFT_NONE),
    StandStill(SOFT_MODORU),
    StandStill(SOFT_NONE),
    {SOFT_NONE, SOFT_NONE, SOFT_NONE},
};
static_assert(std::size(kStates) == GameForm::STATE_END);

// A script counts as chatter if it has only texts and presents before its next long delay. The
// player does not wait for these, but for somebody who has promised to come.
bool IsChatter(const Ints2& script, int line) {
    constexpr int kHarmless[] = {
        Script::RandomPickupBegin, Script::Talk,     Script::Delay, Script::Item,
        Script::RandomPickupEnd,   Script::Building, Script::Point, Script::Coin,
        Script::Variable,          Script::String,   Script::Skill, Script::Event};
    for (int first = line; line < int(script.size()); line++) {
        if (line > first && IsLongDelay(script, line)) break;
        if (!script[line].empty() && !std::ranges::count(kHarmless, script[line][0])) return false;
    }
    return !script.empty();  // an empty one only notes what has happened
}

// The player has just built this house, and may need what comes with the talk about it.
bool IsAboutNewHouse(const EventData& event) {
    return std::ranges::any_of(event.termScript, [](const Ints& line) {
        return !line.empty() && line[0] == Script::HouseBuildNum;
    });
}

bool LeavesChoice(World& world) {
    const BaseCursorSystem* modes[] = {
        &world.system<ChipPlaceSystem>(), &world.system<ChipReplaceSystem>(),
        &world.system<DestructSystem>(), &world.system<LandPlaceSystem>()};
    return std::ranges::any_of(modes, &BaseCursorSystem::leavesChoice);
}

}  // namespace

GameForm::GameForm() : MyFormBase(FORMID_GAME) {}
GameForm::~GameForm() = default;

std::string GameForm::TypeName() const { return fmt::format("GameForm: {}", state_); }

void GameForm::Begin() { hasBegun_ = Init(); }

bool GameForm::Init() {
    if (std::exchange(hasBegun_, false)) return ShowLabels(), true;
    MyFormBase::Init();
    buildLock_ = touchCursorRevision_ = false;
    ChangeState(STATE_MAIN);
    scale_ = 100;
    scaleMin_ = IsPriorityDrawing() ? SCALE_MIN_DRAWING : SCALE_MIN_PERFORMANCE;
    zoomOutScale_ = Saved(SYSSAVEI_ZOOM_OUT) == 0 ? 20 : 0;
    pinchScaleValue_ = 120;
    InitOffscreen();
    Saved(SYSSAVEL_BEGIN_TIME_MILLIS) = GetTimeMillis();
    fpsAve_ = {};
    fpsAveFocus_ = fpsCount_ = 0;
    nextTime_ = 0;
    if (!world_) EnterWorld();
    return true;
}

void GameForm::EnterWorld() {
    ClearReturnTownPopups();
    Quiet::Reset();
    world_ = &Worlds::Instance().Main;
    bool isLoaded = world_->isLoaded();
    if (!isLoaded) CreateRealm(*world_, Get().mapSize);
    world_->system<PatchSystem>().FollowClock();
    SaveRecorder::WorldStep step;
    Pos lookedAt = GetCursor();
    world_->Init();
    if (isLoaded)
        SetCursor(lookedAt.x, lookedAt.y);
    else
        world_->system<GrowSystem>().GrowUp(world_->system<TutorialSystem>().FirstPlace());
    if (int& peace = Deref(world_->ostrelEntity()).ostrel().peaceRate; peace == 0)
        peace = world_->system<AreaSystem>().CalcPeaceRate();
}

bool GameForm::Resume() {
    lastFrame_ = -1;
    if (world_) world_->system<PatchSystem>().FollowClock();
    return true;
}

// Labels are only for forms on the stack.
void GameForm::ShowLabels() {
    const StateRow& row = kStates[state_];
    SetSoftLabel(row.left, row.right, row.third);
}

void GameForm::ChangeState(int state) {
    if (world_ && kStates[state_].leave) kStates[state_].leave(*world_);
    const StateRow& row = kStates[state];
    dialog_ = nullptr;
    state_ = state;
    stateStart_ = Clock::ElapsedMs();
    isPictureOld_ = true;
    // After any edit mode has ended, the player does not return to the build palette.
    if (!IsCursorState()) FormManager::GetInstance().ClearTmpStack();
    ShowLabels();
    if (scale_ != 0 && world_) SetCursor(GetMiddle().x, GetMiddle().y);
    if (world_ && row.enter) row.enter(*world_);
    UpdateStaticRender();
    if (state == STATE_MAIN) ReserveAutoSave();
}

void GameForm::CaptureMode(bool captureDirectly, const TownPhoto::Options& options) {
    photo_ = TownPhoto(options);
    ChangeState(captureDirectly ? STATE_CAPTURE_EXE : STATE_CAPTURE);
}

void GameForm::FinishCapture() {
    UpdateStaticRender();
    ChangeState(STATE_MAIN);
    formMan_->DrawAllForms();
}

void GameForm::TakePhoto() {
    world_->system<CursorRenderSystem>().HideCursor();
    ClearZSortObjects();
    world_->LateUpdate();
    if (!photo_.Take()) return;
    FinishCapture();
    photo_.Reward();
}

bool GameForm::Update() {
    MyFormBase::Update();
    world_->system<PatchSystem>().FollowClock();
    from_ = shown_;
    Glide::BeginStep(*world_);
    FollowWindow();
    result_ = 0;
    PlayBgm();
    GreetOnReturn();
    // Parcels, thanks and news of the arena have to wait while the player is placing a building, in
    // a fight or a scene, or before today's present.
    if (state_ == STATE_MAIN && IsTopForm(this) && !IsInScene()) {
        if (std::exchange(postIsDue_, false)) TakeNotices();
        ShowFriendPresent();
        world_->system<PvPBattleSystem>().ShowVictory();
        world_->system<PvPBattleSystem>().ShowDefences();
    }
    MyFriend::GetInstance().UpdatePlayTime();
    if (state_ == STATE_CAPTURE_EXE) return TakePhoto(), true;
    if (ProcessSoftKeys()) return true;
    if (state_ == STATE_MAIN && IsTopForm(this) && TapjoyForm::AcquireBalance()) return true;
    if (state_ == STATE_CAPTURE && canvas_->CheckKeyPulse(KEY_SELECT))
        ChangeState(STATE_CAPTURE_EXE);

    int count = Saved(SYSSAVEI_GAME_SPEED) == GAME_SPEED_HIGH_SPEED ? 3 : 1;
    CheckFpsBoost();
    count = DebugForm::CountUpdates(count * NextFrameSkip());
    ClearZSortObjects();
    bool watches = state_ == STATE_MAIN && IsTopForm(this);
    Quiet::BeginUpdate();
    for (int i = 0; i < count && IsTopForm(this) && UpdateWorld(i); i++) {
    }
    Quiet::EndUpdate(watches && !IsTopForm(this));
    anyoneMoves_ = Glide::AnyoneMoved(*world_);
    world_->LateUpdate();  // creates the draw list
    if (world_->systemManager().TakeStandstill()) Toast::Add("島のどこかが止まったままです");

    if (autoSaveDispTime_ > 0) autoSaveDispTime_--;
    if (zoomShown_ > 0) zoomShown_--;
    if (state_ == STATE_MAIN) {
        UpdateReturnTownpPopup();         // the player would miss it while placing something
        if (IsTopForm(this)) AutoSave();  // not now: a present may not have been given yet
    }
    if (state_ == STATE_CAMERA_SCROLL) {
        UpdateStaticRender();
        if (!CameraScrollSystem::IsScrollingCamera()) ChangeState(STATE_MAIN);
    }
    if (auto* menu = world_->findSystem<MenuSystem>())
        state_ == STATE_MAIN ? menu->DrawMenuOn() : menu->DrawMenuOff();
    return true;
}

// After a change of the window's size the middle of the view stays the same. What the player is
// placing stays where it is, and the view goes there.
void GameForm::FollowWindow() {
    if (!view_) return;  // not opened yet
    Size now{view_->GetGameWidth(), view_->GetGameHeight()};
    Size before = std::exchange(window_, now);
    if (before == now) return;
    if (before.width > 0 && IsCursorState())
        SetCursor(GetCursor().x, GetCursor().y);
    else if (before.width > 0)
        SetCameraPosition(camX_ - (now.width - before.width) * 50 / scale_,
                          camY_ - (now.height - before.height) * 50 / scale_);
    UpdateStaticRender();
    world_->Send(EventType::ScreenOrientate, 0);
}

// Returns true if a screen was opened; then the world is not updated.
bool GameForm::ProcessSoftKeys() {
    if (IsPushSoftLabel(SOFT_MENU)) return Push(CreateMenu());
    if (IsPushSoftLabel(SOFT_SAVE)) return Push(CreateSave());
    if (IsPushSoftLabel(SOFT_MODORU)) {
        if (state_ == STATE_BUILD &&
            Worlds::Instance().Main.system<ChipPlaceSystem>().CancelConfirm())
            return false;
        if (state_ == STATE_BUILD || state_ == STATE_DESTRUCT || state_ == STATE_REPLACE ||
            state_ == STATE_LAND_PLACE)
            if (Ref<MyFormBase> opener = formMan_->PopTmpStack()) Push(opener);
        ChangeState(STATE_MAIN);
    } else if (IsPushSoftLabel(SOFT_CLOSE)) {
        if (LeavesChoice(*world_))
            Toast::Add(Language::LT("チェックを押すまで、何も変わりません"), Toast::COLOR_AQUA);
        ChangeState(STATE_MAIN);
    }
    return false;
}

// The sign appears one frame before the save, because saving can stop the picture for a moment.
void GameForm::AutoSave() {
    if (!IsReservedAutoSave()) return;
    if (autoSaveDispTime_ == 0) {
        autoSaveDispTime_ = kAutoSaveSignFrames;
        return;
    }
    if (Get().debugAutoSaveOff) return;
    ResetAutoSaveReservation();
    SaveRecorder::AutoSaveGame();
    autoSaveDispTime_ = kAutoSaveSignStays;  // else it would only flicker
}

bool GameForm::UpdateWorld(int frameCount) {
    if (dialog_) return true;
    UpdateImageAnimations();
    auto runs = [this] { return state_ == STATE_MAIN && !world_->systemManager().isPause; };
    bool isQuiet = Quiet::IsMoment();
    if (runs()) {
        if (GetDayNumber() != Saved(SAVEI_BATTLE_SCORE_ADD_DAY))
            BattleScoreSystem::ResetBattleScore();
        ProgressTime(GetAddTime(), frameCount);
        // The game was closed between the last victory and its celebration.
        if (Saved(SAVEI_ENDING) && Quiet::IsMoment())
            return Push(CreatePeaceRate(world_->system<AreaSystem>().GetPeaceRaiseRatePerArea()));
        // First of all: other news would take each quiet moment.
        if (world_->system<TownSystem>().ShowNewStores()) return true;
        if (!isQuiet && ContinueStory()) return true;
    }
    MoveCursor();
    SelectTownInView();
    {
        SaveRecorder::WorldStep step;
        world_->Update(frameCount);
    }
    // At a quiet moment all other news is shown first, then a talk, and directly after it its gift.
    if (isQuiet && runs()) ContinueStory();
    if (frameCount == 0) ExecEvent(EVENT_FIRST_TALK);  // last, so that a save still contains it
    backScroll_ = (backScroll_ + 1) % INT32_MAX;
    ChackTouchSound();
    return true;
}

// Begins or continues talks and scenes. True: a new one has begun.
bool GameForm::ContinueStory() {
    // An event can change the conditions of the next one, so they are checked again.
    for (int id : world_->system<EventSystem>().executableEventIds()) {
        if (IsInScene()) break;
        const EventData& event = Data::eventData.Get(id);
        if (!Quiet::IsMomentForTalk() && IsChatter(event.execScript, 0) && !IsAboutNewHouse(event))
            continue;
        if (!CheckTerm(id) || !ExecEvent(id)) continue;
        Quiet::Talk();
        return true;
    }
    ExecDelayEvent();
    world_->system<TrophySystem>().Execute();
    return false;
}

void GameForm::ProgressTime(int seconds, int frameCount) {
    if (frameCount == 0) Saved(SYSSAVEL_PLAY_TIME_MILLIS) += 50;
    int oldHour = GetHour();
    AppData::ProgressTime(*world_, seconds);
    int hour = GetHour();
    if (oldHour == hour) return;
    // A new store has room for what the post keeps.
    int stores = int(world_->system<WarehouseSystem>().GetAllWarehouses().size());
    if (std::exchange(stores_, stores) < stores) postIsDue_ = true;

    constexpr int kSeldom = 3;  // every third morning
    if (hour == HOUR_EARLY_MORNING &&
        (Saved(SYSSAVEI_AUTO_SAVE) == AUTO_SAVE_HIGH || GetMonth() % kSeldom == 0)) {
        ReserveAutoSave();
        PlaySe(RESSOUND_SND_SE_BIRD_OH);
    }
}

// Events that a script adds in this loop run in the next update.
void GameForm::ExecDelayEvent() {
    auto& events = Get().delayEvents_;
    std::erase_if(events, &DelayEvent::isTold_);
    size_t i = 0;
    for (size_t left = events.size(); left > 0 && i < events.size(); left--) {
        const DelayEvent& next = events[i];
        bool waits = --events[i].wait_ > 0;
        if (!waits && IsLongDelay(next.script_, next.line_ - 1) &&
            IsChatter(next.script_, next.line_))
            waits = !Quiet::IsMomentForTalk() || IsInScene();
        if (waits) {
            i++;
            continue;
        }
        DelayEvent due = std::move(events[i]);
        events.erase(events.begin() + i);
        if (ExecuteScript(due.script_, due.argi_ ? &*due.argi_ : nullptr, due.line_))
            IsLongDelay(due.script_, due.line_ - 1) ? Quiet::Talk() : Quiet::Present();
    }
}

// On a slow machine some frames update the world twice, so that time does not slow down.
void GameForm::CheckFpsBoost() {
    int64_t now = Clock::ElapsedMs();
    if (now < nextTime_) {
        fpsCount_++;
        return;
    }
    nextTime_ = now + 1000;
    fpsAve_[fpsAveFocus_] = std::exchange(fpsCount_, 1);
    fpsAveFocus_ = (fpsAveFocus_ + 1) % int(fpsAve_.size());
    int sum = 1, n = 0;
    for (int fps : fpsAve_)
        if (fps > 0) sum += fps, n++;
    if (n == 0) return;
    int average = sum / n;
    if (average <= 12) {
        frameSkipList_ = {2};
        return;
    }
    frameSkipCount_ = 0;
    frameSkipList_.assign(average < 18 ? average : 1, 1);
    if (average >= 18) return;
    std::fill_n(frameSkipList_.begin(), (20 - average) / 2, 2);
    Random::Shuffle(frameSkipList_);
}

int GameForm::NextFrameSkip() {
    frameSkipCount_ = (frameSkipCount_ + 1) % int(frameSkipList_.size());
    return frameSkipList_[frameSkipCount_];
}

// When the player comes back to the town, from a screen or from another program, a new day may have
// started.
void GameForm::GreetOnReturn() {
    if (IsTopForm(this)) world_->system<TownSystem>().TurnBack();  // some screens miss no frame
    int64_t frame = IApplication::GetCurrentApp().GetTotalFrames();
    bool stayed = std::exchange(lastFrame_, frame) == frame - 1;
    if (stayed) return;
    fpsAve_ = {};  // time under another screen tells nothing about the speed of the machine
    fpsCount_ = 0;
    nextTime_ = 0;
    CheckLoginBonus();
    if (IsTopForm(this)) world_->system<BattleScoreSystem>().CheckRanking(false);  // or next time
    world_->system<BonusButtonSystem>().LotExContents();
    postIsDue_ = true;
    MeetNeighbours();
}

// Gives the rewards of notifications, newest first: diamonds, a sale, and a video for players who
// got diamonds and a video. Diamonds are saved before the notifications are deleted.
void GameForm::TakeNotices() {
    MyNotify& notify = MyNotify::GetInstance();
    notify.UpdateValues();
    bool isPaid = false, hasVideo = false;
    for (int i = notify.GetValuesNum(); i-- > 0;) {
        std::string value = notify.GetValue(i).value_or("");
        isPaid |= MyBilling::GetInstance().AddNotifyBonus(value);
        if (value.starts_with("currencysale")) TapjoyForm::ShowCurrencySale(value);
        hasVideo |= value.starts_with("movie_");
    }
    if (isPaid) SaveRecorder::SaveGameOrTell();
    if (notify.GetValuesNum() > 0) notify.ClearValues();
    MyBilling::GetInstance().UpdateApplyTask();
    if (isPaid && hasVideo) TapjoyForm::ShowFreeMovie();
}

// Runs once per session: sends the state of the realm to other players and receives their thanks.
void GameForm::MeetNeighbours() {
    if (!Config::INTERNET || std::exchange(hasMetNeighbours_, true)) return;
    const CampaignData* campaign =
        CheckStartFlag(Campaign) ? world_->system<FriendCampaignSystem>().GetCurrentCampaignData()
                                 : nullptr;
    std::optional<Bytes> defeats;
    if (campaign) defeats = campaign->GetSendByteData();
    Start(Job<bool>{.fetch = GameNetwork::UpdateUserGameData(FindHelper(*world_), defeats)},
          Lane::Service);
    CheckCreateFriendPresent();
    Start(Job<MyFriend::Lists>{.fetch = MyFriend::CgiGetFriendList(),
                               .apply =
                                   [](MyFriend::Lists lists) {
                                       MyFriend::GetInstance().RefreshFriendList(std::move(lists));
                                   }},
          Lane::Service);
    if (CheckStartFlag(ArenaStart)) world_->system<PvPBattleSystem>().MeetNeighbours();
}

void GameForm::PlayBgm() {
    bool day = IsDaylight() || GetHour() == HOUR_EARLY_MORNING;
    bool raid = world_->system<EnemyBaseSystem>().IsAttacking();
    AppData::PlayBgm(raid  ? RESSOUND_SND_BGM_BATTLE
                     : day ? RESSOUND_SND_BGM_MAIN
                           : RESSOUND_SND_BGM_MELANCHOLIC);
}

}  // namespace game
