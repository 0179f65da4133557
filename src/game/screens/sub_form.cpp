/*
 * Runs the life of a pop-up screen around the hooks that its class overrides. Touches are mostly
 * just noted when they arrive; the next Update carries them out, then looks at the keys, then
 * calls OnUpdate, and it stops acting for the player once another screen lies on top. The hooks
 * for opening, updating, drawing and finishing run inside Guard, which turns an exception into the
 * flag broken_, and Update closes a screen that has it. Finish settles what is left, because a
 * screen can go without Pop. Drawing looks at the whole stack of forms to decide how this screen
 * appears.
 */
#include "game/screens/sub_form.h"
#include "game/screens/debt.h"

#include <algorithm>
#include <bit>

#include "app/application.h"
#include "base/class_name.h"
#include "base/clock.h"
#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/faults.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/sound.h"
#include "game/data/traits.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/screens/open.h"
#include "game/screens/screen_layers.h"
#include "game/screens/screen_types.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/widget.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/status_render_system.h"
#include "game/view/toast.h"
#include "game/view/touch_effect.h"
#include "game/view/touch_kind.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

// Gives one entry per form, so that an index in the stack is also an index here. Null stands for a
// form that is no SubForm, and kClosing for a screen that is no longer alive. The entries point
// into the screens, so use them at once.
std::vector<const ScreenTraits*> TraitsOf(FormManager& stack) {
    std::vector<const ScreenTraits*> forms;
    for (int i = 0; i < stack.GetFormsNum(); i++) {
        auto* screen = dynamic_cast<SubForm*>(stack.GetForm(i));
        forms.push_back(!screen ? nullptr : screen->IsAlive() ? &screen->traits_ : &kClosing);
    }
    return forms;
}

// Screens where a party is chosen have an energy bar of their own.
bool ShowsEnergy(MyFormBase& form) {
    constexpr int kTypes[] = {TYPE_CONQUEST_MEMBER_SELECT, TYPE_GUERRILLA_DUNGEON,
                              TYPE_ARENA_SELECT};
    auto* screen = dynamic_cast<const SubForm*>(&form);
    return screen && Contains(kTypes, screen->type_);
}

}  // namespace

SubForm::SubForm(const ScreenTraits& traits)
    : MyFormBase(AppData::FORMID_SUB), traits_(traits), type_(traits.type) {}

SubForm::~SubForm() = default;

bool SubForm::IsMenu() const { return type_ == TYPE_MENU; }

std::string SubForm::TypeName() const {
    // A negative type has no number to show, so the class name is used. Type 12 gives
    // "SubForm:12".
    return "SubForm:" + (type_ < 0 ? ClassName(typeid(*this)) : std::to_string(type_));
}

// ---- Opening, updates and closing

bool SubForm::Init() {
    MyFormBase::Init();
    // Finish also reads this pointer: null tells it that Init has not run yet.
    world_ = &Worlds::Instance().Main;
    jingle_ = -1;
    frame_ = 0;
    blurFrame_ = -1;
    SetSoftLabel(traits_.left, traits_.right);
    winType_ = traits_.window;
    winW_ = AppData::WINDOW_SIZES[winType_][0];
    winH_ = AppData::WINDOW_SIZES[winType_][1];
    Toast::ClearOld();  // they would lie on this screen
    // Comes last, so that OnInit finds the world and the window size set and can replace the
    // labels. If it throws, Init still returns true, and the first Update closes the screen.
    Guard("Init", [this] { OnInit(); });
    return true;
}

bool SubForm::Update() {
    MyFormBase::Update();
    // From now on DrawLayer may call OnDraw. Before the first update, the content stays hidden.
    untilActiveHide_ = false;
    if (broken_) return CloseBroken();
    // With wait_ = 2, this update returns early and the next one reaches 0 and goes on. Until then
    // DrawLayer leaves out the content, and neither keys nor noted taps are handled.
    if (wait_ > 0) {
        formMan_->DrawAllForms();
        if (--wait_ > 0) return true;
    }
    if (loopCounter_ == 0) ResetImageAnimation();
    UpdateBlur();
    // Two arrow keys at once, such as left and up, give no clear direction, so the keys are
    // dropped before the actions below read them.
    if (std::popcount(
            unsigned(canvas_->GetKeyState() & (KEY_LEFT | KEY_UP | KEY_RIGHT | KEY_DOWN))) > 1)
        canvas_->ClearKeyBuffer();
    // Goes back to 0 instead of overflowing.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    // Taking the value out makes the sound play once. The two listed sounds are played as effects,
    // others as jingles.
    if (int jingle = std::exchange(jingle_, -1); jingle != -1) {
        bool effect =
            jingle == AppData::RESSOUND_SND_SE_KIRAN2 || jingle == AppData::RESSOUND_SND_SE_KIRAN1;
        effect ? AppData::PlaySe(jingle) : AppData::PlayJingle(jingle);
    }
    for (int finger : {RESCOM_SEB_FINGER_L, RESCOM_SEB_FINGER_R}) Sprites().seb[finger]->Frame();
    AppData::ChackTouchSound();
    UpdateImageAnimations();
    // An action of the player may have closed the screen, so OnUpdate needs the second look at
    // IsAlive.
    Guard("Update", [this] {
        TellWhatPlayerDid();
        if (IsAlive()) OnUpdate();
    });
    // A failure in this update closes the screen right away; one in Draw is found at the top of
    // the next update.
    return broken_ ? CloseBroken() : true;
}

// Runs the actions one by one, until one of them opens or closes a screen.
void SubForm::TellWhatPlayerDid() {
    // Waits until the screens above have closed. The action leaves the list before it runs,
    // because it may call Await itself and so change awaited_.
    while (IsOnTop() && !awaited_.empty()) {
        Action next = std::move(awaited_.front());
        awaited_.erase(awaited_.begin());
        next();
    }
    for (Widget* widget : widgets_) widget->Update();
    // Reset after the widgets have updated, because Widget::Select reads it and may be called from
    // there.
    tapsButton_ = false;
    // The taps move to a list of their own, so an action may add new ones or close the screen,
    // which clears taps_, without disturbing this loop. If the first of two taps opens a screen,
    // the second is dropped.
    for (const Action& tap : std::exchange(taps_, {})) {
        if (!IsOnTop()) return;
        AppData::PlaySe(AppData::RESSOUND_SND_SE_CLICK_LOW);
        tap();
    }
    RepeatButton();
    // Right and left together give 1 - 1 = 0, so nothing turns.
    int step = canvas_->CheckKeyRepeat(KEY_RIGHT) - canvas_->CheckKeyRepeat(KEY_LEFT);
    if (IsOnTop() && step != 0) OnTurn(step);
    // IsOnTop is asked anew before each key, because the hook before it may have opened or closed
    // a screen.
    if (IsOnTop() && canvas_->CheckKeyPulse(KEY_SELECT)) OnReturn();
    if (IsOnTop() && AppData::IsPushSoftLabel(rightLabel_)) OnBack();
    if (IsOnTop() && AppData::IsPushSoftLabel(leftLabel_)) OnLabel();
}

bool SubForm::IsOnTop() const { return IsAlive() && AppData::IsTopForm(this); }

// Runs a hook and reports an exception under a name like "SubForm:12.Draw". It just sets broken_
// and leaves the closing to Update, since the hook may have been called in the middle of drawing.
// Exceptions not derived from std::exception pass through.
template <class Hook>
void SubForm::Guard(std::string_view name, Hook hook) {
    try {
        hook();
    } catch (const std::exception& error) {
        Faults::Report(fmt::format("{}.{}", TypeName(), name), error);
        broken_ = true;
    }
}

// Gives steps that are started from outside the same handling of exceptions as the hooks.
void SubForm::Proceed(const std::function<void()>& step) { Guard("Proceed", step); }

// Whoever set OnPop expects a proper end, so it is dropped and does not run after a failure. A
// dialog that fails is closed without a message, otherwise a fault in dialogs would open one after
// another.
bool SubForm::CloseBroken() {
    broken_ = false;
    OnPop = nullptr;
    if (type_ != TYPE_DIALOG) Push(MakeDialog("エラーのため、この画面を閉じました。"));
    return Pop();
}

bool SubForm::Pop() {
    ShowTown();
    return MyFormBase::Pop();
}

// Called if the screen has no label "back". A screen without buttons only tells something, so the
// back key continues it, like a touch anywhere. Others wait for an answer and ignore it.
bool SubForm::ProcessBackKey() {
    constexpr int kEverywhere[] = {ID_DLGCMD, ID_OVER, ID_UNMARKER};  // regions that are no buttons
    bool hasButtons = std::ranges::any_of(view_->GetComponents(), [&](const auto& region) {
        return !Contains(kEverywhere, region->id);
    });
    // The click comes back as the select key in TellWhatPlayerDid and ends in OnReturn.
    if (!hasButtons) canvas_->KeyClick(KEY_SELECT);
    return true;
}

// The result must be stored before closing, because the function that waits for this screen reads
// it with GetResult.
void SubForm::Close(int result) {
    result_ = result;
    Pop();
}

// Goes from the top down, so removing a screen does not shift the indexes still to come. Forms
// that are no SubForm stay. If there is no screen of this type, each SubForm in the stack is
// closed.
void SubForm::BackTo(int type) {
    for (int i = formMan_->GetFormsNum() - 1; i >= 0; i--) {
        auto* screen = dynamic_cast<SubForm*>(formMan_->GetForm(i));
        if (!screen) continue;
        if (screen->type_ == type) break;
        formMan_->Pop(screen);
    }
}

Entity* SubForm::town() const {
    auto* towns = world_->findSystem<TownSystem>();
    return towns ? towns->currentTown() : nullptr;
}

bool SubForm::Finish() {
    if (!world_) Init();  // closed in the update that opened it; its debts still have to be paid
    ShowTown();           // closing all screens at once does not call Pop
    Guard("Finish", [this] { Debt::GiveAll(*this); });
    // Has a Guard of its own, so OnFinish still runs if handing out the debts has failed.
    Guard("Finish", [this] { OnFinish(); });
    broken_ = false;
    taps_.clear();
    // Each waiting action holds a reference to the screen that it waits for, so clearing the list
    // also lets go of those screens.
    awaited_.clear();
    OnPop = nullptr;
    return true;
}

// The labels are also kept here, because TellWhatPlayerDid compares key presses with them.
void SubForm::SetSoftLabel(int left, int right) {
    leftLabel_ = left;
    rightLabel_ = right;
    MyFormBase::SetSoftLabel(left, right);
}

// ---- Questions

void SubForm::Ask(std::string_view question, std::function<void()> yes, std::function<void()> no,
                  std::string_view buttons) {
    // The tab character separates the buttons, which count from 0, so 1 is the second. Another
    // result counts as no, and an empty function for no is skipped.
    Await(MakeDialog(question, buttons),
          [yes = std::move(yes), no = std::move(no)](SubForm& dialog) {
              if (dialog.GetResult() == 1)
                  yes();
              else if (no)
                  no();
          });
}

void SubForm::Notice(std::string_view text, std::function<void()> then) {
    Await(MakeDialog(text), [then = std::move(then)](SubForm&) {
        if (then) then();
    });
}

// Unlike the answers in Ask, `buy` does not wait in awaited_; it is handed to the payment screen.
void SubForm::Pay(std::vector<Cost> costs, std::function<bool()> buy) {
    Push(CreatePayCost(std::move(buy), std::move(costs)));
}

// ---- Touches

bool SubForm::OnTouchEvent(const TouchEvent& e) {
    // Widgets come first, and one that takes the touch ends the search. After them come numbered
    // buttons and the energy bar, and OnTouch is called last, even if a button was hit. Nothing is
    // decided for a touch without a region.
    if (!e.component) return true;
    if (e.type == TouchEvent::TYPE_CLICK) AddRipple(e);
    for (Widget* widget : widgets_)
        if (widget->OnTouch(e)) return false;
    const TouchComponent& region = *e.component;
    int button = TouchNumberOf(region.value);
    if (TouchValueTypeOf(region.value) == VALUE_BUTTON) {
        if (region.id == ID_BUTTON && e.type == TouchEvent::TYPE_CLICK) {
            taps_.push_back([this, button] { OnButton(button); });
            tapsButton_ = true;
        }
        // This kind of button acts from the moment it is pressed, not when it is released.
        // RepeatButton takes over in the next update.
        if (region.id == ID_BUTTON_PRESS && e.type == TouchEvent::TYPE_DOWN) {
            heldButton_ = button;
            heldFor_ = 0;
        }
    }
    if (ButtonSystem::GetClicked(e) == ButtonIds::PlusStamina << 16)  // of a screen's energy bar
        taps_.push_back([this] { world_->system<StaminaSystem>().OfferRefill(); });
    return OnTouch(e);
}

// A held arrow button repeats like a held key: from the eleventh update on, in every update.
void SubForm::RepeatButton() {
    if (heldButton_ < 0) return;
    // A copy, because the next line may clear heldButton_. A finger that has already been lifted
    // by the first update still gives one press, since heldFor_ is 0 then.
    int button = heldButton_;
    if (!view_->CheckTouch(ID_BUTTON_PRESS, VALUE_BUTTON | button)) heldButton_ = -1;
    if (heldFor_++ == 0 || (heldButton_ >= 0 && heldFor_ > 10)) OnButton(button);
}

// Centers a square of 60 on the finger: a touch at (100, 50) gives a corner at (70, 20).
void SubForm::AddRipple(const TouchEvent& e) {
    constexpr int kHalf = 30;
    TouchEffectManager::GetInstance().Add({.surface = view_,
                                           .x = float(e.x - kHalf),
                                           .y = float(e.y - kHalf),
                                           .width = 2 * kHalf,
                                           .height = 2 * kHalf,
                                           .draw = [](Graphics& g, float x, float y, int) {
                                               GameView::DrawImage(g, x, y, GameView::TEX_TOUCH);
                                           }});
}

// The time starts now; DrawLayer removes the touch regions until it is over. A call with 500 at
// 2000 ms blocks touches before 2500 ms.
void SubForm::IgnoreTouches(int milliseconds) {
    touchInvalidTime2_ = Clock::ElapsedMs();
    touchInvalidLength_ = milliseconds;
}

// ---- Drawing

void SubForm::ShowTown() {
    // There may be no game form, and then there is nothing to restore.
    if (auto& game = AppData::Get().frmGame_) {
        game->SetBlur(false);
        game->UpdateStaticRender();
    }
}

// The town is drawn blurred for three frames. Then this picture is kept until the size of the
// window changes.
void SubForm::UpdateBlur() {
    auto& game = AppData::Get().frmGame_;
    if (!game) return;
    bool wanted = blur_ && AppData::IsPriorityDrawing();
    if (!wanted) return game->SetBlur(false);
    std::pair size(GetGameWidth(), GetGameHeight());
    // A new size makes the kept picture useless, so the count starts again.
    if (std::exchange(blurredSize_, size) != size) blurFrame_ = -1;
    if (blurFrame_ == -1) {
        blurFrame_ = 0;
        game->SetBlur(true);
    }
    // The update that switches the blur on counts to 1. The fourth counts to 4 and switches it off
    // again.
    if (++blurFrame_ > 3) game->SetBlur(false);
}

void SubForm::Draw(Graphics& g) {
    Guard("Draw", [&] { DrawLayer(g); });
}

void SubForm::DrawLayer(Graphics& g) {
    int index = formMan_->GetFormIndex(this);
    if (index < 0) return;
    int64_t frame = IApplication::GetCurrentApp().GetTotalFrames();
    // Moves along while another form is on top, so the pause for touches at the end of this
    // function starts when this screen is uncovered, not when it was opened.
    if (!AppData::IsTopForm(this) || coveredAt_ == 0) coveredAt_ = frame;
    ScreenLayer layer = LayerOf(TraitsOf(*formMan_), index);
    bool isBehindFight = AppData::ExistsFormInFront(
        this, [](MyFormBase& form) { return form.GetId() == AppData::FORMID_BATTLE; });
    if (!layer.drawn || isBehindFight) return;
    if (layer.curtain) DrawCurtain(g);
    int width = GetGameWidth(), height = GetGameHeight();
    if (layer.dimmed)
        DrawScreenFilter(g, Graphics::BLACK, Graph::Easing(0, 64, 5, loopCounter_, 80));

    bool overTown = formMan_->GetDownForm()->GetId() == AppData::FORMID_GAME;
    int x = 0, y = overTown ? traits_.offsetY : 0;
    // Screens are laid out for 240 by 240 and centered in a larger area: 320 by 400 shifts them by
    // 40 and 80. The main menu directly over the town keeps its place.
    if ((width > 240 || height > 240) && !(overTown && IsMenu())) {
        x += (width - 240) / 2;
        y += (height - 240) / 2;
        if (type_ == TYPE_CONFIG && y + 235 >= height) y = (height - 238) / 2;
    }
    g.PushOrigin(x, y, false);
    g.BeginGLRender(true);
    // Just the content is held back here; the curtain and the darkening are already drawn.
    if (!untilActiveHide_ && wait_ == 0) {
        DrawStatus(g);
        OnDraw(g);
    }
    g.EndGLRender(false);
    g.SetOrigin(0, 0);
    // Drawing has just registered the touch regions, so they are taken away afterwards. This stops
    // a tap meant for the previous screen from hitting a button that has just appeared. The first
    // limit counts frames, the second milliseconds.
    if (frame - coveredAt_ < GameView::kDoubleTap ||
        (touchInvalidTime2_ != 0 && Clock::ElapsedMs() - touchInvalidTime2_ < touchInvalidLength_))
        view_->ClearTouchComponent();
}

// The panel of the town stays visible behind windows, questions and talks, because these are often
// about energy.
void SubForm::DrawStatus(Graphics& g) {
    bool asks = type_ == TYPE_TALK || type_ == TYPE_DIALOG;
    // Only the top screen draws the panel, so it does not appear twice, and a full screen further
    // back rules it out.
    if ((winType_ != AppData::WINDOW_BASE && !asks) || !AppData::IsTopForm(this) ||
        AppData::ExistsFormInBack(this,
                                  [](MyFormBase& f) { return AppData::IsFullScreenForm(&f); }))
        return;
    auto* status = world_->findSystem<StatusRenderSystem>();
    if (!status) return;
    g.PushOrigin(0, 0, false);
    status->Draw(g);
    // The energy bar is left out if a screen behind has its own, or if a talk lies over a window
    // of the base type. It also needs a current town.
    bool hasRoom = !AppData::ExistsFormInBack(this, [this](MyFormBase& f) {  // above a window
        return ShowsEnergy(f) ||
               (type_ == TYPE_TALK && AppData::IsWindowTypeOf(&f, AppData::WINDOW_BASE));
    });
    if (auto* energy = world_->findSystem<StaminaSystem>(); energy && asks && town() && hasRoom)
        energy->DrawBehindQuestion(g);
    g.PopOrigin();
    g.FlushGLRender(false);  // a high window covers its texts, too
}

void SubForm::DrawWindow(Graphics& g, std::string_view title, int flags) {
    // A full window must not slide in. The area beside it is not drawn again and would keep traces
    // of it.
    bool slides = winType_ != AppData::WINDOW_NONE && winType_ != AppData::WINDOW_FULL;
    int offsetY = slides ? Graph::Easing(15, 0, 5, loopCounter_, 80) : 0;
    int alpha = slides ? Graph::Easing(0, 255, 5, loopCounter_, 80) : 255;
    if (winType_ == AppData::WINDOW_FULL) {
        g.PushOrigin(0, 0, false);
        flags& TILES ? DrawBgPanel(g, loopCounter_) : DrawCurtain(g);
        g.PopOrigin();
    }
    // The prefix is needed, because the name alone would find this member function, not the free
    // one.
    game::DrawWindow(g, AppData::WindowType(winType_), title, offsetY, alpha,
                     flags & CLOSE_BUTTON ? AppData::WINDOW_FLAG_CANCEL_BUTTON : 0);
}

// ---- Widgets

Widget::Widget(SubForm& screen)
    : valueType_(VALUE_WIDGET + (int(screen.widgets_.size()) << 16)), screen_(screen) {
    // The number in valueType_ was taken from the count before this line: the first widget adds 0,
    // the second 1 << 16. So widgets of one screen can tell their touches apart. The list keeps a
    // bare pointer, so a widget has to live as long as its screen uses it.
    screen.widgets_.push_back(this);
}

// The touch of a button in a row also reaches the row, but it is only meant for the button.
void Widget::Select() {
    if (screen_.tapsButton_) return;
    screen_.taps_.push_back([this] { screen_.OnSelect(); });
}

// Like the similar functions here, this notes the action. If it is called while the widgets
// update, the action still runs in the same update; after a touch, it runs in the next one.
void Widget::Button(int button) {
    screen_.taps_.push_back([this, button] { screen_.OnButton(button); });
}

void Widget::Town() {
    screen_.taps_.push_back([this] { screen_.OnTown(); });
}

// Closes at once and does not wait in taps_.
void Widget::Close() { screen_.Pop(); }

void Widget::Person() {
    screen_.taps_.push_back([this] { screen_.OnPerson(); });
}

void Widget::Tab(int tab) {
    screen_.taps_.push_back([this, tab] { screen_.OnTab(tab); });
}

}  // namespace game
