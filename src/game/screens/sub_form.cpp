#include "game/screens/sub_form.h"

#include "base/clock.h"
#include "game/ecs/worlds.h"
#include "game/main/app_data.h"
#include "game/main/form_manager.h"
#include "game/main/game_form.h"
#include "game/main/game_save.h"
#include "game/main/resource_sets.h"
#include "game/main/soft_labels.h"
#include "game/main/sound.h"
#include "game/screens/screen_layers.h"
#include "game/screens/screen_table.h"
#include "game/screens/widgets/window.h"
#include "game/view/game_view.h"
#include "game/view/scroll_list.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

constexpr int kFingers[] = {3, 4};  // pointing left and right, in the set com

const ScreenRow& RowOf(int type) { return kScreenRows[type]; }

std::vector<int> StackTypes(FormManager& stack) {
    std::vector<int> types;
    for (int i = 0; i < stack.GetFormsNum(); i++) {
        auto* screen = dynamic_cast<SubForm*>(stack.GetForm(i));
        types.push_back(!screen ? kOtherForm : screen->IsAlive() ? screen->type_ : kHidden);
    }
    return types;
}

}  // namespace

SubForm::SubForm(int type, int x, int y)
    : MyFormBase(AppData::FORMID_SUB), type_(type), x_(x), y_(y) {}

SubForm::~SubForm() = default;

bool SubForm::IsMenu() const { return type_ == TYPE_MENU; }

std::string SubForm::TypeName() const { return fmt::format("SubForm:{}", type_); }

bool SubForm::Init() {
    MyFormBase::Init();
    world_ = &Worlds::Instance().Main;
    jingle_ = -1;
    frame_ = 0;
    blurFrame_ = -1;
    const ScreenRow& row = RowOf(type_);
    SetSoftLabel(row.left, row.right);
    winType_ = row.window;
    winW_ = AppData::WINDOW_SIZES[winType_][0];
    winH_ = AppData::WINDOW_SIZES[winType_][1];
    OnInit();
    return true;
}

bool SubForm::Update() {
    MyFormBase::Update();
    untilActiveHide_ = false;
    if (wait_ > 0) {
        formMan_->DrawAllForms();
        if (--wait_ > 0) return true;
    }
    if (loopCounter_ == 0) ResetImageAnimation();
    UpdateBlur();
    if (std::popcount(
            unsigned(canvas_->GetKeyState() & (KEY_LEFT | KEY_UP | KEY_RIGHT | KEY_DOWN))) > 1)
        canvas_->ClearKeyBuffer();
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    if (int jingle = std::exchange(jingle_, -1); jingle != -1) {
        bool effect =
            jingle == AppData::RESSOUND_SND_SE_KIRAN2 || jingle == AppData::RESSOUND_SND_SE_KIRAN1;
        effect ? AppData::PlaySe(jingle) : AppData::PlayJingle(jingle);
    }
    for (int finger : kFingers)
        AppData::GetResourceManager(AppData::RSRES_COM)->seb[finger]->Frame();
    AppData::ChackTouchSound();
    UpdateImageAnimations();
    if (auto next = std::exchange(next_, nullptr)) next();
    if (IsAlive()) OnUpdate();
    return true;
}

// The town is blurred for three frames, then its picture stays: until the window has another size.
void SubForm::UpdateBlur() {
    auto& game = AppData::Get().frmGame_;
    if (!game) return;
    bool wanted = blur_ && AppData::IsPriorityDrawing();
    if (!wanted) return game->SetBlur(false);
    std::pair size(GetGameWidth(), GetGameHeight());
    if (std::exchange(blurredSize_, size) != size) blurFrame_ = -1;
    if (blurFrame_ == -1) {
        blurFrame_ = 0;
        game->SetBlur(true);
    }
    if (++blurFrame_ > 3) game->SetBlur(false);
}

void SubForm::Draw(Graphics& g) {
    auto types = StackTypes(*formMan_);
    int index = formMan_->GetFormIndex(this);
    if (index < 0) return;
    ScreenLayer layer = LayerOf(types, index);
    if (!layer.drawn) return;
    if (layer.curtain) DrawCurtain(g);
    int width = GetGameWidth(), height = GetGameHeight();
    if (layer.dimmed)
        DrawScreenFilter(g, Graphics::BLACK, Graph::Easing(0, 64, 5, loopCounter_, 80));

    bool overTown = formMan_->GetDownForm()->GetId() == AppData::FORMID_GAME;
    int x = x_, y = y_ + (overTown ? RowOf(type_).offsetY : 0);
    if ((width > 240 || height > 240) && !(overTown && IsMenu())) {
        x += (width - 240) / 2;
        y += (height - 240) / 2;
        if (type_ == TYPE_CONFIG && y + 235 >= height) y = (height - 238) / 2;
    }
    g.PushOrigin(x, y, false);
    try {
        g.BeginGLRender(true);
        DrawScreen(g);
        g.EndGLRender(false);
    } catch (...) {
        g.SetOrigin(0, 0);
        throw;
    }
    g.SetOrigin(0, 0);
    if (touchInvalidTime2_ != 0 && Clock::ElapsedMs() - touchInvalidTime2_ < touchInvalidLength_)
        view_->ClearTouchComponent();
}

void SubForm::DrawScreen(Graphics& g) {
    if (untilActiveHide_ || wait_ > 0) return;
    OnDraw(g);
}

bool SubForm::Pop() {
    if (auto& game = AppData::Get().frmGame_) {
        game->SetBlur(false);
        game->UpdateStaticRender();
    }
    return MyFormBase::Pop();
}

void SubForm::DrawWindow(Graphics& g, std::string_view title, int flags, Backdrop backdrop) {
    DrawWindowFrame(g, winType_, title, flags, backdrop, loopCounter_);
}

bool SubForm::OnTouchEvent(const TouchEvent& e) {
    if (!e.component) return true;
    OnTouchFirst(e);
    switch (e.component->id) {
        case ID_LIST:
        case ID_LIST_REPEAT:
            if (scrollList_) scrollList_->OnTouchList(e);
            return true;
        case ID_CAMERA:
            if (scrollList_) scrollList_->OnTouchCamera(e);
            return false;
        default:
            return OnTouch(e);
    }
}

int* SubForm::FindTouchValue(int type) {
    switch (TouchValueTypeOf(type)) {
        case VALUE_SELECT:
            return &select_;
        case VALUE_SELECT2:
            return &select2_;
        case VALUE_SELECT3:
            return &select3_;
        case VALUE_SCROLL:
            return &scrollValue_;
        case VALUE_PAGE:
            return &page_;
        case VALUE_FOCUS:
            return &focus_;
        case VALUE_1:
            return &value1_;
        default:
            return nullptr;
    }
}
int SubForm::GetTouchValue(int type, int index) {
    int* value = FindTouchValue(type);
    return value ? *value : MyFormBase::GetTouchValue(type, index);
}
void SubForm::SetTouchValue(int type, int value) {
    if (int* own = FindTouchValue(type))
        *own = value;
    else
        MyFormBase::SetTouchValue(type, value);
}

void SubForm::Close(int result) {
    result_ = result;
    Pop();
}

void SubForm::BackTo(int type) {
    for (int i = formMan_->GetFormsNum() - 1; i >= 0; i--) {
        auto* screen = dynamic_cast<SubForm*>(formMan_->GetForm(i));
        if (!screen) continue;
        if (screen->type_ == type) break;
        formMan_->Pop(screen);
    }
}

bool SubForm::Finish() {
    // Closing all screens at once passes Pop by.
    if (auto& game = AppData::Get().frmGame_) {
        game->SetBlur(false);
        game->UpdateStaticRender();
    }
    OnFinish();
    next_ = nullptr;
    OnPop = nullptr;
    return true;
}

}  // namespace game
