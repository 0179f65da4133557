#include "game/common/form_manager.h"

#include "base/clock.h"
#include "base/profiler.h"
#include "game/common/app_data.h"
#include "game/common/faults.h"
#include "game/common/form_ids.h"
#include "game/common/resource_sets.h"
#include "game/common/sound.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/save_recorder.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/touch_effect.h"

namespace game {

FormManager& FormManager::GetInstance() {
    static FormManager manager;
    return manager;
}

// Called if the back key was pressed and no screen has used it.
bool FormManager::DoTerminationDialog() {
    if (!AppData::GetResourceManager(AppData::RSRES_COM)) return true;  // the game has not started
    if (AppData::IsTopFormGame())
        if (auto* info = Worlds::Instance().Main.findSystem<InfoSystem>();
            info && info->CloseInfoBar())
            return false;
    if (!GetSubForm(TYPE_EXIT)) Push(CreateExit());
    return false;
}

// If a form throws, one message is shown and only this form is closed, as with screens
// (sub_form.cpp). The town is never closed. The boot form has no form below it, so the exception
// ends the game there. The same happens when developers force an error.
bool FormManager::DoMethod(FormBase& form, CallMethodType method, Graphics* g) {
    constexpr const char* kMethods[] = {"Init", "Update", "Draw", "Resume", "Suspend", "Finish"};
    auto sample = Profiler::BeginSample(
        [&] { return fmt::format("{}.{}", form.TypeName(), kMethods[int(method)]); });
    int id = form.GetId();
    bool town = id == AppData::FORMID_GAME;
    if (id == AppData::FORMID_BOOT || id == AppData::FORMID_DEBUG ||
        !(method == CallMethodType::Update || (method == CallMethodType::Init && !town)))
        return FormManagerBase::DoMethod(form, method, g);
    try {
        return FormManagerBase::DoMethod(form, method, g);
    } catch (const std::exception& error) {
        Faults::Report(form.TypeName(), error);
        if (town) return true;
        Push(MakeDialog("エラーのため、この画面を閉じました。"));
        return Pop(&form);
    }
}

void FormManager::PreUpdate() {
    FormManagerBase::PreUpdate();
    MyTapjoy::GetInstance().Update();
    startTime_ = Clock::ElapsedMs();
}

void FormManager::Updated() {
    SaveRecorder::RunReserved();
    AppData::Get().updateTime_ = Clock::ElapsedMs() - startTime_;
    AppData::PlaySeFinal();
    GameView::GetInstance().NextFrame();
    TouchEffectManager::GetInstance().Frame();
}

void FormManager::PreDraw() { startTime_ = Clock::ElapsedMs(); }
void FormManager::Drawn() { AppData::Get().drawTime_ = Clock::ElapsedMs() - startTime_; }

bool FormManager::RemoveForm(FormBase* form) {
    int at = GetFormIndex(form);
    if (at < 0) return false;
    Ref<FormBase> kept = formStack_[at];
    if (form->GetProcessMode() != MODE_INIT) DoMethod(*form, CallMethodType::Finish, nullptr);
    return RemoveFormNow(form);
}

Ref<SubForm> FormManager::GetSubForm(int type) const {
    for (const Ref<FormBase>& form : formStack_)
        if (auto screen = std::dynamic_pointer_cast<SubForm>(form); screen && screen->type_ == type)
            return screen;
    return nullptr;
}

Ref<MyFormBase> FormManager::PopTmpStack() {
    if (tmpStack_.empty()) return nullptr;
    Ref<MyFormBase> form = std::move(tmpStack_.back());
    tmpStack_.pop_back();
    return form;
}

}  // namespace game
