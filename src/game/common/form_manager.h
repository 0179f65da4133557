#pragma once
#include <vector>

#include "app/form_manager_base.h"
#include "game/game.h"

namespace game {
class MyFormBase;
class SubForm;

// The stack of the game's screens.
class FormManager final : public morvo::FormManagerBase {
  public:
    static FormManager& GetInstance();

    bool RemoveForm(morvo::FormBase* form);   // immediately
    Ref<SubForm> GetSubForm(int type) const;  // the lowest one of this type
    // From bottom to top. Make a copy before a loop that opens or closes forms.
    const std::vector<Ref<morvo::FormBase>>& EnumerateForms() const { return formStack_; }

    void Clear() { formStack_.clear(), tmpStack_.clear(); }  // at the end of the program

    // Stores a screen that is closed while the player places something. It is opened again
    // afterwards.
    void PushTmpStack(Ref<MyFormBase> form) { tmpStack_.push_back(std::move(form)); }
    Ref<MyFormBase> PopTmpStack();
    void ClearTmpStack() { tmpStack_.clear(); }

  protected:
    bool DoTerminationDialog() override;
    bool DoMethod(morvo::FormBase& form, CallMethodType method, morvo::Graphics* g) override;
    void PreUpdate() override;
    void Updated() override;
    void PreDraw() override;
    void Drawn() override;

  private:
    FormManager() = default;

    int64_t startTime_ = 0;
    std::vector<Ref<MyFormBase>> tmpStack_;
};

}  // namespace game
