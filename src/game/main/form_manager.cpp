/*
 * Keeps the game's side of the screen stack: it times each update and each drawing for AppData,
 * moves sounds, view and touch effects on after an update, and looks up or sets aside screens.
 * PreUpdate and PreDraw share startTime_, so each must be followed by its own Updated or Drawn
 * before the other begins.
 */
#include "game/main/form_manager.h"

#include "base/clock.h"
#include "game/main/app_data.h"
#include "game/main/resource_sets.h"
#include "game/main/save_recorder.h"
#include "game/main/sound.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/touch_effect.h"

namespace game {

FormManager& FormManager::GetInstance() {
    static FormManager manager;
    return manager;
}

FormManager::FormManager() {
    FrameHooks hooks;
    hooks.endPass = SaveRecorder::RunReserved;
    SetFrameHooks(std::move(hooks));
    SetTargetFps(20);
}

// The back key comes here where no screen has a use for it.
bool FormManager::DoTerminationDialog() {
    if (!AppData::GetResourceManager(AppData::RSRES_COM)) return true;  // nothing has begun yet
    // A second press of the back key finds the open dialog and adds no other.
    if (!GetSubForm(TYPE_EXIT)) Push(CreateExit());
    return false;
}

void FormManager::PreUpdate() {
    FormManagerBase::PreUpdate();
    startTime_ = Clock::ElapsedMs();
}

void FormManager::Updated() {
    AppData::Get().updateTime_ = Clock::ElapsedMs() - startTime_;
    AppData::PlaySeFinal();
    GameView::GetInstance().NextFrame();
    TouchEffectManager::GetInstance().Frame();
}

void FormManager::PreDraw() { startTime_ = Clock::ElapsedMs(); }
void FormManager::Drawn() { AppData::Get().drawTime_ = Clock::ElapsedMs() - startTime_; }

bool FormManager::RemoveForm(FormBase* form) { return RemoveFormNow(form); }

Ref<SubForm> FormManager::GetSubForm(int type) const {
    // Forms that are no SubForm fail the cast and are passed over; of several with this type the
    // first in the stack is returned.
    for (const Ref<FormBase>& form : formStack_)
        if (auto screen = std::dynamic_pointer_cast<SubForm>(form); screen && screen->type_ == type)
            return screen;
    return nullptr;
}

Ref<MyFormBase> FormManager::PopTmpStack() {
    if (tmpStack_.empty()) return nullptr;
    // Last in, first out. The reference is moved out before its slot is removed.
    Ref<MyFormBase> form = std::move(tmpStack_.back());
    tmpStack_.pop_back();
    return form;
}

}  // namespace game
