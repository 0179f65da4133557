/*
 * Shows small windows with a text, choices or both. A constructor or Start adds the choices, Draw
 * centres the window and lets each choice register its touch area, and a touch becomes a click on
 * KEY_SELECT. Touches and keys therefore meet in LibraryFormBase::Update, which closes the form
 * and passes the index to OnAnswer. The derived forms differ in what they make of that index, such
 * as a button, a stored value or a callback.
 */
#include "app/library_forms.h"

#include "app/form_manager_base.h"
#include "app/rodazivo.h"
#include "app/surface_manager_base.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace morvo {
namespace {

constexpr int kTitleHeight = 21, kMessageHeight = 89;
constexpr int32_t kInk = int32_t(0xFF2C150A), kChosenInk = int32_t(0xFF30B5EC),
                  kTitleInk = int32_t(0xFFFAFAE1);
constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

void DrawText(Graphics& g, const std::string& text, float x, float y, float width, float height,
              int32_t color) {
    TextLayout::Draw(g, text, x, y, width, height, color, 6, kMiddle);
}

}  // namespace

struct LibraryFormBase::Choice final : UIComponent {
    static constexpr int kHeight = 16;
    LibraryFormBase& form;
    int index;
    Rect touch;  // relative to the corner of the window

    // The index is the number of components so far, so a Choice must be made before it is added,
    // and the form may hold nothing but choices.
    Choice(LibraryFormBase& form, const std::string& text, Rect touch)
        : UIComponent(text), form(form), index(int(form.GetComponents().size())), touch(touch) {
        Enable = true;
    }

    void OnDraw(Graphics& g, float x, float y, float width, float) override {
        // A bar that is both selected and current is drawn as CHOSEN, so the mark of the current
        // value shows only after the selection has moved away.
        bool chosen = form.select_ == index;
        Rodazivo::DrawBar(g, x, y, int(width),
                          chosen                   ? Rodazivo::CHOSEN
                          : form.current_ == index ? Rodazivo::IN_USE
                                                   : Rodazivo::PLAIN);
        DrawText(g, Name, x, y, width, kHeight, chosen ? kChosenInk : kInk);
        constexpr int kCommand = 2;
        // The touch area may outlive the form, so it holds a weak pointer and a copy of the index.
        // TYPE_ENTER only moves the selection; TYPE_UP also clicks the key that Update waits for.
        auto answer = [weak = form.weak_from_this(), index = index](const TouchEvent& e) {
            auto form = std::dynamic_pointer_cast<LibraryFormBase>(weak.lock());
            if (!form || (e.type != TouchEvent::TYPE_UP && e.type != TouchEvent::TYPE_ENTER))
                return;
            form->select_ = index;
            if (e.type == TouchEvent::TYPE_UP) Canvas::GetInstance().KeyClick(KEY_SELECT);
        };
        // Draw has moved the origin to the corner of the window; adding it makes the area follow
        // the centred window.
        if (SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface())
            surface->AddTouchComponent(kCommand, touch.x + g.GetOriginX(), touch.y + g.GetOriginY(),
                                       touch.width, touch.height, index,
                                       TouchOption::Create().OnTouchEvent(answer));
    }
};

void LibraryFormBase::AddChoice(const std::string& text, Point at, int width, Rect touch) {
    auto choice = AddComponent(std::make_shared<Choice>(*this, text, touch));
    choice->SetPosition(float(at.x), float(at.y), float(width), Choice::kHeight);
}

bool LibraryFormBase::Init() {
    if (!GetComponents().empty()) SetSoftLabel("", "戻る");  // the pad translates it
    return true;
}

bool LibraryFormBase::Update() {
    Canvas& canvas = Canvas::GetInstance();
    int count = int(GetComponents().size());
    // A form without choices, such as GameoverForm, stops here: keys cannot close it, and the
    // modulo below never sees 0.
    if (count == 0) return true;
    if (canvas.CheckKeyRepeat(KEY_RIGHT | KEY_DOWN)) select_ = (select_ + 1) % count;
    if (canvas.CheckKeyRepeat(KEY_LEFT | KEY_UP)) select_ = (select_ + count - 1) % count;
    bool chosen = canvas.CheckKeyPulse(KEY_SELECT);
    if (!chosen && !canvas.CheckKeyPulse(KEY_SOFT2)) return true;
    // Closes first, because the answer may push the next form. The Ref in UpdateTopForm keeps this
    // one alive meanwhile.
    Pop();
    OnAnswer(chosen ? select_ : -1);
    return true;
}

void LibraryFormBase::Draw(Graphics& g) {
    const SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    int width = surface ? surface->GetGameWidth() : g.GetTargetWidth();
    int height = surface ? surface->GetGameHeight() : g.GetTargetHeight();
    g.FillRect(0, 0, width, height, window_.dark << 24);
    g.PushOrigin((width - window_.width) / 2, (height - window_.height) / 2, false);
    Rodazivo::DrawWindow(g, 0, 0, window_.width, window_.height);
    DrawText(g, window_.title, 0, 0, window_.width, kTitleHeight, kTitleInk);
    DrawText(g, window_.text, 0, kTitleHeight + 4, window_.width, kMessageHeight - 8, kInk);
    DrawComponents(g);
    g.PopOrigin();
}

// ---- A question

void DialogForm::Start(int type, const std::string& title, const std::string& message,
                       std::vector<std::string> captions, Answer answer) {
    Ref<DialogForm> form(new DialogForm(Language::LT(title), Language::LT(message)));
    form->answer_ = std::move(answer);
    // The result is shared by all dialogs, so a new question discards the previous answer.
    dialogResult_ = -99;
    std::vector<std::string> usual = {"了解"};
    if (type == Dialog::DIALOG_YESNO || type == Dialog::DIALOG_YESNOCANCEL) {
        form->answers_ = {Dialog::BUTTON_YES, Dialog::BUTTON_NO, Dialog::BUTTON_CANCEL};
        usual = {"はい", "いいえ"};
        if (type == Dialog::DIALOG_YESNOCANCEL) usual.push_back("中止");
    } else if (captions.empty() || (type >= Dialog::DIALOG_INFO && type <= Dialog::DIALOG_ERROR)) {
        form->answers_ = {Dialog::BUTTON_OK};
    }
    if (captions.empty()) captions = std::move(usual);
    // captions is not empty here, so count is at least 1. One button is 100 wide and starts at 50;
    // three are 64 wide and start at 4.
    int count = int(captions.size()), width = std::min(100, 192 / count);
    int left = (200 - width * count) / 2, top = kTitleHeight + kMessageHeight + 1;
    for (int i = 0; i < count; i++) {
        Rect touch{left + i * width, top - 12, width, 40};
        if (count == 1) touch = {-2000, -2000, 4000, 4000};  // anywhere on the screen
        form->AddChoice(Language::LT(captions[i]), {left + i * width, top}, width, touch);
    }
    FormManagerBase::GetInstance()->Push(form);
}

void DialogForm::OnAnswer(int index) {
    // −1 becomes a huge size_t and so passes through unchanged, as does an index without an entry
    // in answers_.
    dialogResult_ = size_t(index) < answers_.size() ? answers_[index] : index;
    // The result is stored before the call, as the callback may start another dialog, which sets
    // it back to −99.
    if (answer_) answer_(dialogResult_);
}

bool DialogForm::IsEnd() {
    const FormBase* top = FormManagerBase::GetInstance()->GetTopForm();
    return !top || top->GetId() != FORMID_DIALOG;
}

// ---- The cursor of a game controller

ControllerForm::ControllerForm()
    : LibraryFormBase(FORMID_CONTROLLER,
                      {310, 150, 128, "",
                       Language::LT("＋ボタンを押すとカーソルモードになります。<br>"
                                    "左コントローラーのアナログスティックと<br>"
                                    "十字キーでカーソルを移動して<br>"
                                    "Ｙ・Ａボタンでタッチしたのと同じ動きをするよ<br>"
                                    "もう一度　＋ボタンを押すと元に戻ります。")}) {
    AddChoice(Language::LT("了解"), {105, 128}, 100, {-2000, -2000, 4000, 4000});
}

void ControllerForm::Start() {
    // disp is never reset, so the explanation is pushed at most once while the program runs.
    if (std::exchange(disp, true)) return;
    FormManagerBase::GetInstance()->Push(Ref<ControllerForm>(new ControllerForm));
}

bool ControllerForm::Update() {
    if (!Canvas::GetInstance().IsScreenCursor()) return Pop();
    return LibraryFormBase::Update();
}

// ---- The end of the game

GameoverForm::GameoverForm()
    : LibraryFormBase(FORMID_GAMEOVER, {200, 110, 192, Language::LT("メッセージ"),
                                        Language::LT("ゲームを再起動して下さい。")}) {}

// ---- Languages, each with its name in that language

LanguageSelectForm::LanguageSelectForm(const std::vector<std::string>& languages, int current,
                                       std::function<void(int index)> choose)
    : LibraryFormBase(FORMID_LANGUAGESELECT,
                      {152, int(languages.size()) * 28 + 32, 128, "Select Language"}),
      choose_(std::move(choose)) {
    select_ = current_ = current;
    // Rows are 28 high below a head of 32, as in the window height above. The bar of 16 sits 6
    // below the top of its row, while the touch area fills the whole row.
    int y = 32;
    for (const std::string& language : languages) {
        AddChoice(language, {16, y + 6}, 120, {0, y, 152, 28});
        y += 28;
    }
}

void LanguageSelectForm::OnAnswer(int index) {
    result_ = index < 0 ? std::nullopt : std::optional(index);
    // Going back leaves result_ empty and does not call choose_.
    if (result_ && choose_) choose_(index);
}

}  // namespace morvo
