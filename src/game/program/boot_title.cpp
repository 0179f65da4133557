/*
 * Runs the title from its blurred first picture to the menu and turns the player's choice into a
 * loaded realm. UpdateTitle moves the picture, logo and button by frame_ and hands over to
 * UpdateMenu in STATE_MENU. Touches store an item in selMenu_, which the next select key press
 * carries out. StartLoading leads to the second loading round, after which StartGame enters the
 * realm or, if that fails, goes back to the menu and offers an older save or a new realm. A save
 * that is being moved to another device blocks the normal menu.
 */
#include <algorithm>

#include "app/canvas.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/common/loading_banner.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/common/system_save.h"
#include "game/data/hints_data.h"
#include "game/online/account.h"
#include "game/online/migration.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/program/boot_form.h"
#include "game/program/game_save.h"
#include "game/program/realm.h"
#include "game/screens/menus/new_game.h"
#include "game/screens/menus/open.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "host/host.h"
#include "io/property.h"
#include "language/language.h"
#include "service/http.h"

// The title: the logo and the buttons slide in over a moving picture. Then the player begins or
// continues a game.
namespace game {
namespace {

using namespace AppData;

// The button and the logo are pictures of resTitle_, the spinner is one of resLoad_.
constexpr int kMenuButton = 1, kLogo = 2, kSpinner = 0;
constexpr int kMoveButton = 11;  // in the set for online functions
constexpr int kLinked = 6, kUnlinked = 7, kPrivacy = 15;
constexpr int kRealmItem = 0, kMoveItem = 1, kAccountItem = 2, kPrivacyItem = 3;  // of the menu
constexpr int kLogoHidden = -175, kSlideFrames = 50;

}  // namespace

// The comparisons below depend on the order of the State enum: a new state has to be inserted
// where they still hold.
void BootForm::UpdateTitle() {
    int height = GetGameHeight();
    if (state_ >= STATE_BLUR_OUT) {
        AppData::PlayBgm(RESSOUND_SND_BGM_TITLE);
        scene_.PlayOpening();
    }
    scene_.Update(GetGameWidth(), height, loop_, state_ >= STATE_TITLE_IN);
    // Wraps to 0 before the addition could overflow.
    loop_ = (loop_ + 1) % INT32_MAX;
    // In STATE_MENU the select key belongs to UpdateMenu, so it is not read here.
    bool tapped = state_ <= STATE_TITLE_IN && canvas_->CheckKeyPulse(KEY_SELECT);
    switch (state_) {
        case STATE_BLUR_OUT:
            // Frame 40 lies behind the end of the fade, which takes 20 frames. A tap therefore
            // shows the sharp picture at once and enters the next state in this same update.
            if (tapped) frame_ = 40;
            darkAlpha_ = Graph::Easing(128, 0, 20, frame_, 100);
            offscreen_->SetBlur(Graph::Easing(0.3f, 0.f, 20.f, float(frame_), 100.f),
                                Graph::Easing(3, 0, 20, frame_, 100));
            if (frame_++ < 40) break;
            offscreen_->SetBlur(false);
            // Just below the view, where PlaceMenu lets the button start.
            menuY_ = height + 30;
            ChangeState(STATE_TITLE_IN);
            break;
        case STATE_TITLE_IN:
            if (tapped) {  // this only ends the movement
                frame_ = kSlideFrames;
                scene_.SkipOpening();
            }
            PlaceMenu(frame_);
            if (++frame_ >= kSlideFrames) ChangeState(STATE_MENU);
            break;
        case STATE_MENU:
            PlaceMenu(kSlideFrames);  // the size of the window may have changed
            // Has to run before UpdateAccountButton. When the button is released after a long
            // hold, UpdateMenu still needs to see -1 in accountHeldSince_, which the other call
            // then replaces by the current time.
            UpdateMenu();
            UpdateAccountButton();
            break;
        default:
            break;
    }
}

// The button starts 20 frames after the logo and ends midway between the lower edge of the logo,
// 175 below its top, and the bottom of the view, raised by 25. In a portrait view 480 high the
// logo ends at 20 and the button at 480 - 25 - 142 = 313.
void BootForm::PlaceMenu(int frame) {
    int height = GetGameHeight(), top = IsPortrait() ? 20 : -5;
    logoY_ = Graph::Easing(kLogoHidden, top, kSlideFrames, frame, 100);
    menuY_ = height + Graph::Easing(30, -25 + (top + 175 - height) / 2, 20, frame - 20, 100);
}

void BootForm::UpdateMenu() {
    if (!UpdateMigration()) return;
    AskForNickname();
    if (canvas_->CheckKeyPulse(KEY_SELECT)) {
        ChackTouchSound();
        // Falls back to the realm item after each use, so a select key press without a new touch
        // means the start button.
        int item = std::exchange(selMenu_, kRealmItem);
        if (item == kMoveItem) return void(FormBase::Push(CreateMigration()));
        if (item == kPrivacyItem)
            return void(Canvas::OpenBrowser(
                fmt::format("{}/privacy.html?pid={}", Config::PORTAL_SITE, Config::PID)));
        if (item == kAccountItem) {
            // A long hold has already opened the login page, so its release must not do so again.
            if (accountHeldSince_ != -1) LoginForm::CheckOpenPage();
            return;
        }
        // Without a save the ruler is chosen first, and loading begins after that choice. With
        // one, loading begins at once and StartGame reads save_.
        if (SaveDataExists())
            StartLoading();
        else
            AskForRuler();
    } else if (IsPushSoftLabel(SOFT_SYURYOU)) {
        FormBase::Push(CreateExit());
    } else if (canvas_->CheckKeyPulse(KEY_SOFT3)) {  // the website key was held
        FormBase::Push(CreateSupport());
    } else if (IsPushSoftLabel(SOFT_SITE)) {
        MyFormBase::Push(MakeDialog("リンドヘイブンへ接続します", "はい\tいいえ", [](int answer) {
            if (answer == 0) Host::Get().OpenUrl(Config::URL_SITE);
        }));
    }
}

// Holding this button for five seconds removes the link to the account and starts a new login.
void BootForm::UpdateAccountButton() {
    constexpr int64_t kLong = 5000;
    int64_t now = Clock::ElapsedMs();
    if (!GameView::GetInstance().CheckTouch(ID_MAINMENU, VALUE_SELMENU | kAccountItem)) {
        // Keeps the time of the last update without a touch. If that was 12000, the hold counts as
        // long from 17001 on.
        accountHeldSince_ = now;
    } else if (accountHeldSince_ != -1 && now - accountHeldSince_ > kLong) {
        // Marks the hold as used up, so the login page opens once and not in each further update.
        accountHeldSince_ = -1;
        LoginForm::ResetUsrObjId();
        LoginForm::OpenLoginPage();
    }
}

// Asks once, as soon as the service knows the player. Without a nickname the first screen for
// friends asks again.
void BootForm::AskForNickname() {
    // Does nothing if the agreement flag is already set or the service has not logged in yet. In
    // the second case the next update of the menu tries again.
    if (Saved(SYSSAVEI_AGREE_KIYAKU) || !MorvoService::GetInstance().IsLogin()) return;
    if (!MyFriend::GetInstance().CheckRegistFriend()) FormBase::Push(CreateNickname());
}

// While a save moves to another device, the service is asked every ten seconds whether that device
// has taken it.
bool BootForm::UpdateMigration() {
    constexpr int64_t kPause = 10'000;
    Migration& move = Migration::GetInstance();
    int64_t now = Clock::ElapsedMs();
    bool isTimeToAsk = now - migrationCheckTime_ > kPause;
    if (Migration::IsReceiving() && (isTimeToAsk || migrationCheckTime_ == 0)) {  // at once first
        migrationCheckTime_ = now;
        Start(Job<int>{.fetch = Migration::ReceiveAgain(),
                       .apply =
                           [](int state) {
                               if (state == Migration::MIGRATION_COMPLETE)
                                   Migration::AskForRestart();
                           }},
              Lane::Service);
    }
    if (!move.IsMigrationStarted()) {
        // The flag limits this to the first update after a move has ended. Doing it each time
        // would reset frame_ and the labels again and again.
        if (std::exchange(isMoving_, false)) ChangeState(STATE_MENU);  // changes the keys, too
        return true;
    }
    isMoving_ = true;
    // The move screen and the exit are the two ways left. The selection is read only together with
    // the key, as in UpdateMenu.
    if (move.IsComplete()) {  // this device can only play a realm that is moved back
        SetSoftLabel(SOFT_NONE, SOFT_SYURYOU);
        if (canvas_->CheckKeyPulse(KEY_SELECT) && std::exchange(selMenu_, kRealmItem) == kMoveItem)
            FormBase::Push(CreateMigration());
        else if (IsPushSoftLabel(SOFT_SYURYOU))
            FormBase::Push(CreateExit());
        return false;
    }
    SetSoftLabel(SOFT_NONE, SOFT_CANCEL);
    // An empty state means that the request failed: the player sees the error, and the move stays
    // as it was.
    auto take = [this](std::optional<int> state) {
        if (!state) return void(MyFormBase::Push(Http::GetErrorText()));
        Migration::GetInstance().SetState(*state);
    };
    if (IsPushSoftLabel(SOFT_CANCEL)) {
        // The second answer is preselected, so a hasty key press does not cancel the move.
        MyFormBase::Push(MakeDialog("データ移行を中止します", "はい\tいいえ",
                                    [this, take](int answer) {
                                        Migration& move = Migration::GetInstance();
                                        if (answer == 0)
                                            Online(*this, move.ConnectMigrationCancel(), take);
                                    },
                                    {.defaultSelect = 1}));
    } else if (isTimeToAsk) {
        // Set when the question is sent, not when it is answered, so a slow answer does not lead
        // to a new question in each update.
        migrationCheckTime_ = now;
        // The player may have left the title before the answer arrives.
        Start(Job<int>{.fetch = move.ConnectMigrationState(),
                       .apply = [](int state) { Migration::GetInstance().SetState(state); }},
              Lane::Service);
    }
    return false;
}

// The box is 210 wide and therefore starts 105 left of the middle. The text keeps 5 from each
// edge, which leaves 200 by 70.
void BootForm::DrawMigration(Graphics& g) {
    int x = GetGameWidth() / 2 - 105, y = GetGameHeight() / 2 + 40;
    const Migration& move = Migration::GetInstance();
    DrawBox(g, x, y, 210, 80, {ColorWhite, ColorWhite, Rgb(0, 60, 120)});
    std::string text = Language::LT(
        move.IsComplete()
            ? "データの移行が完了しました。\nこちらのアプリは削除して下さい。\nﾃﾞｰﾀｺｰﾄﾞ『<0>』"
            : "移行先の端末を起動して、\nﾃﾞｰﾀｺｰﾄﾞを入力してください。\n\nﾃﾞｰﾀｺｰﾄﾞ『<co=255,255,0><"
              "0></co>』",
        move.code());
    TextLayout::Draw(g, text, x + 5, y + 5, 200, 70, ColorWhite, 6, kMiddle);
}

void BootForm::StartLoading(bool firstGame) {
    offscreen_->SetBlur(true);
    try {
        // The banner has to exist before the state changes, because Update and Draw dereference it
        // from STATE_LOAD2 on. If it cannot be created, the state becomes STATE_ERROR instead.
        banner_.emplace(firstGame ? HintsData::FLAG_FIXED_AT_FIRST_GAME : 0);
        ChangeState(STATE_START_LOAD2);
    } catch (const std::exception& error) {
        Fail("connect", error);
    }
}

void BootForm::AskForRuler() {
    auto screen = std::static_pointer_cast<game::NewGame>(CreateNewgame());
    // The callback holds the screen weakly. A strong reference would let the screen own itself
    // through its callback and never be freed. Any result but 0 leaves the player at the menu with
    // nothing changed.
    MyFormBase::Push(screen, [this, ruler = std::weak_ptr(screen)](int result) {
        auto chosen = ruler.lock();
        if (result != 0 || !chosen) return;
        newRealm_ = true;
        name_ = chosen->Name();
        gender_ = chosen->Gender();
        StartLoading(true);
    });
}

// Starts the game. If this fails, no part of the realm is left, and another save or a new realm is
// offered.
bool BootForm::StartGame() {
    // Cleared before the attempt, so if the new realm fails, the next start does not create one
    // unasked.
    bool isNew = std::exchange(newRealm_, false);
    try {
        EnterRealm([&] { isNew ? AppData::NewGame(0, name_, gender_) : LoadGame(save_); });
    } catch (const std::exception& error) {
        Log::Info("realm", error);
        offscreen_->SetBlur(false);
        if (isNew)
            MyFormBase::Push("エラーが発生しました。");
        else
            OfferAnotherWay(error);
        return false;
    }
    // Reached only after a successful start, so a failed attempt leaves the files where they were.
    // End stands for a new realm, which continues none of the saves.
    SetAsideNewerThan(isNew ? SaveFile::End : save_);
    return true;
}

// Offers the save before this one, or a new realm. No file is moved until one of them has started.
void BootForm::OfferAnotherWay(const std::exception& error) {
    // The earlier save is looked up now, while save_ still names the one that failed. Each further
    // failure thus goes back by one more save, until End says that none is left.
    auto offer = [this, earlier = FindSaveBefore(save_)](int) {
        // If the player declines everything, the next press of the start button tries the current
        // save again.
        save_ = SaveFile::Current;
        if (earlier == SaveFile::End) return OfferNewRealm();
        MyFormBase::Push(MakeDialog("ロードに失敗しました\n１つ前のデータへ戻しますか？",
                                    "はい\tいいえ", [this, earlier](int answer) {
                                        if (answer != 0) return OfferNewRealm();
                                        save_ = earlier;
                                        StartLoading();
                                    }));
    };
    // Only a message written for the player is shown before the offer; it is recognized by being
    // different from what(). The offer ignores the answer to that dialog.
    auto* told = dynamic_cast<const MorvoException*>(&error);
    if (told && told->DisplayMessage() != told->what())
        MyFormBase::Push(MakeDialog(told->DisplayMessage(), "了解", offer));
    else
        offer(0);
}

void BootForm::OfferNewRealm() {
    // Answering no is preselected and leaves the player at the menu, where save_ is the current
    // file again.
    MyFormBase::Push(MakeDialog("ロードに失敗しました\n新しい王国をはじめますか？", "はい\tいいえ",
                                [this](int answer) {
                                    if (answer == 0) AskForRuler();
                                },
                                {.defaultSelect = 1}));
}

int BootForm::GetTouchValue(int type, int index) {
    // The upper 16 bits name the kind of value and the lower 16 the item, so all buttons of the
    // menu share selMenu_. Other kinds go to the base class.
    return (type & ~0xFFFF) == VALUE_SELMENU ? selMenu_ : MyFormBase::GetTouchValue(type, index);
}
void BootForm::SetTouchValue(int type, int value) {
    if ((type & ~0xFFFF) == VALUE_SELMENU)
        selMenu_ = value;
    else
        MyFormBase::SetTouchValue(type, value);
}

void BootForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    // There is no offscreen picture if Init has failed, and then nothing is drawn behind the error
    // dialog.
    if (!offscreen_ || offscreen_->IsEmpty()) return;
    g.DrawImage(offscreen_->GetImage(), 0, 0);
    if (state_ < STATE_BLUR_OUT) {
        DrawLoading(g);
    } else if (state_ == STATE_BLUR_OUT) {
        DrawScreenFilter(g, Graphics::BLACK, darkAlpha_);
        GameView::AddTouch(ID_DLGCMD);
    } else if (state_ <= STATE_MENU) {
        DrawMenu(g);
    } else {
        // In STATE_FADE_OUT the banner gets -1 instead of a percentage. Before that, 9 of 27 steps
        // give 33.
        bool loaded = state_ == STATE_FADE_OUT;
        banner_->Draw(g, loaded ? LoadingBanner::DISP_TYPE_MAP : LoadingBanner::DISP_TYPE_LOAD,
                      loaded || steps_.empty() ? -1 : int(done_ * 100 / steps_.size()));
    }
}

void BootForm::DrawLoading(Graphics& g) {
    int width = GetGameWidth(), height = GetGameHeight();
    DrawScreenFilter(g, Graphics::BLACK, darkAlpha_);
    // Sixteen turns of 22.5 degrees make a full circle, so the spinner runs on without a jump.
    g.PushMatrix(Matrix::Rotate(loop_ % 16 * 22.5f, 8, 8));
    DrawSprite(g, *resLoad_, kSpinner, width / 2 - 8, height / 2 - 8, {.frame = 0, .scale = 25});
    g.PopMatrix();
    float percent = steps_.empty() ? 0.f : done_ * 100.f / steps_.size();
    g.SetColor(ColorWhite);
    g.DrawString(Language::LT("読み込み中(<0>%)", fmt::format("{:.2f}", percent)), width / 2,
                 height / 2 + 32, Graphics::ANCHOR_CENTER);
}

void BootForm::DrawMenu(Graphics& g) {
    int width = GetGameWidth(), height = GetGameHeight();
    // One swing takes 36 updates, in steps of 10 degrees, and moves the logo by 2 at most.
    int sway = int(2 * FastMath::Sin(loop_ % 36 * 10.f));
    DrawSprite(g, *resTitle_, kLogo, width / 2, logoY_ + sway, {.frame = 0, .scale = 50});
    // Under a dialog just the logo stays, and no button is registered for touches.
    if (!IsTopForm(this)) return;
    if (Config::DEBUG && Config::SHOW_DEBUG && !Config::PTW) {
        g.SetColor(ColorRed);
        g.DrawString("DEBUG MODE", width - 2, 2, Graphics::ANCHOR_RIGHT);
    }
    auto button = [&](int picture, int x, int y, int item, int scale = 50) {
        DrawTouchButton(g, Deref(GetResourceManager(RSRES_FRAMEWORK)), picture, x, y,
                        {.kind = ID_MAINMENU,
                         .value = VALUE_SELMENU | item,
                         .sprite = {.frame = 0, .scale = scale}});
    };
    const Migration& move = Migration::GetInstance();
    // Hidden while the other device has yet to take the save, since UpdateMigration then accepts
    // nothing but cancel. Shown again after the move, when this button is the way to get a realm
    // back.
    if (state_ == STATE_MENU && Config::INTERNET &&
        (!move.IsMigrationStarted() || move.IsComplete()))
        button(kMoveButton, width - 22, 22, kMoveItem);
    // Leaves out the start, account and privacy buttons, which UpdateMenu would not handle during
    // a move.
    if (move.IsMigrationStarted()) return DrawMigration(g);
    if (state_ == STATE_MENU && Config::INTERNET) {
        button(LoginForm::IsLogined() ? kLinked : kUnlinked, width - 58, 22, kAccountItem);
        button(kPrivacy, 5, 5, kPrivacyItem, 100);
    }

    if (state_ == STATE_MENU) {
        DrawTouchButton(
            g, *resTitle_, kMenuButton, width / 2, menuY_,
            {.kind = ID_MAINMENU, .value = VALUE_SELMENU | kRealmItem, .sprite = {.frame = 0}});
    } else {
        // While it slides in, the button is a mere picture without an item, so it cannot start the
        // game early.
        resTitle_->DrawSeb(g, width / 2, menuY_, kMenuButton, 0);
        GameView::AddTouch(ID_DLGCMD);
    }
    g.PushFont(16);
    g.SetColor(Rgb(50, 50, 50));
    g.DrawStringBold("スタート", width / 2, menuY_, ColorWhite, kMiddle);
    g.PopFont();
    if (state_ != STATE_MENU) return;
    g.PushFont(10);
    g.SetColor(ColorWhite);
    // The last two digits are padded: 205 becomes "2.05".
    g.DrawStringBold(fmt::format("ver {}.{:02}", APPLI_VERSION / 100, APPLI_VERSION % 100),
                     width / 2, height - 22, Graphics::BLACK, Graphics::ANCHOR_CENTER);
    if (std::string id = MyFriend::GetFriendID(); !id.empty())
        g.DrawStringBold(Language::LT("フレンドID：「<0>」", id), width / 2, height - 50,
                         Graphics::BLACK, Graphics::ANCHOR_CENTER);
    g.PopFont();
}

}  // namespace game
