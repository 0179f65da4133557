/*
 * Answers questions about the form stack and opens or closes forms on it, all through the one
 * FormManager. Index 0 is the bottom form and the last index is the top. Screens are recognised by
 * dynamic_cast, so a null pointer or a form of another class simply does not match.
 */
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/form_manager.h"
#include "game/common/my_form_base.h"
#include "game/common/window_types.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"

namespace game::AppData {
namespace {

FormManager& Stack() { return FormManager::GetInstance(); }
SubForm* AsScreen(FormBase* form) { return dynamic_cast<SubForm*>(form); }

// Looks at `from` up to, but not including, `to`. `test` runs first, so it also sees forms that
// are not alive or not drawn.
bool AnyOf(int from, int to, const FormTest& test) {
    for (int i = from; i < to; i++) {
        auto* form = dynamic_cast<MyFormBase*>(Stack().GetForm(i));
        if (form && test(*form) && form->IsAlive() && form->CheckDraw()) return true;
    }
    return false;
}

}  // namespace

MyFormBase* GetTopForm() { return dynamic_cast<MyFormBase*>(Stack().GetTopForm()); }
bool IsTopForm(const MyFormBase* form) { return Stack().GetTopForm() == form; }
bool IsTopForm(int formId) {
    FormBase* top = Stack().GetTopForm();
    return top && top->GetId() == formId;
}
bool IsTopFormGame() { return IsTopForm(FORMID_GAME); }
bool IsTopFormWorld() {
    return IsTopFormGame() || IsTopForm(FORMID_BATTLE) || IsTopForm(FORMID_EXPEDITION_BATTLE);
}
bool IsTopSubForm(int subFormType) {
    SubForm* top = AsScreen(Stack().GetTopForm());
    return top && top->type_ == subFormType;
}

bool Push(const Ref<MyFormBase>& form) { return Stack().Push(Stack().GetCurrentForm(), form); }

bool PopForms(int num) {
    int count = Stack().GetFormsNum();
    // Goes from the top down: with 5 forms and `num` 2 it pops indexes 4 and 3. A `num` above the
    // count stops at the bottom.
    for (int i = count - 1; i >= 0 && i >= count - num; i--) Stack().GetForm(i)->Pop();
    return true;
}

void RemoveSubForm(int subFormType, const MyFormBase* notRemoveSubForm) {
    for (int i = 0; i < Stack().GetFormsNum(); i++) {
        SubForm* screen = AsScreen(Stack().GetForm(i));
        if (!screen || screen->type_ != subFormType || screen == notRemoveSubForm) continue;
        Stack().RemoveForm(screen);
        // One call removes at most one screen, the lowest match. RemoveForm shortens the stack at
        // once, so the loop must not go on with the old index.
        return;
    }
}

bool PopAllSubForms() {
    for (int i = 0; i < Stack().GetFormsNum(); i++)
        if (SubForm* screen = AsScreen(Stack().GetForm(i))) Stack().Pop(screen);
    return true;
}

int CountSubFormNum() {
    int count = 0;
    for (int i = 0; i < Stack().GetFormsNum(); i++)
        count += AsScreen(Stack().GetForm(i)) != nullptr;
    return count;
}

bool ExistsFormInFront(const MyFormBase* form, const FormTest& test) {
    // The form itself is left out: at index 2 of 5, indexes 3 and 4 are tested.
    return AnyOf(Stack().GetFormIndex(form) + 1, Stack().GetFormsNum(), test);
}
bool ExistsFormInBack(const MyFormBase* form, const FormTest& test) {
    return AnyOf(0, Stack().GetFormIndex(form), test);
}

bool IsWindowTypeOf(const MyFormBase* form, int windowType) {
    auto* screen = dynamic_cast<const SubForm*>(form);
    return screen && screen->winType_ == windowType;
}
bool IsPortrait() {
    GameView& view = GameView::GetInstance();
    // A square view does not count as portrait.
    return view.GetGameWidth() < view.GetGameHeight();
}
bool IsFullScreenForm(const MyFormBase* form) { return IsWindowTypeOf(form, WINDOW_FULL); }

}  // namespace game::AppData
