#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "app/form_manager_base.h"
#include "base/ref.h"
#include "game/game.h"

namespace game {
class MyFormBase;
class SubForm;

// The game's stack of screens.
class FormManager final : public morvo::FormManagerBase {
  public:
    static FormManager& GetInstance();

    void PreUpdate() override;
    void Updated() override;
    void PreDraw() override;
    void Drawn() override;

    bool RemoveForm(morvo::FormBase* form);
    void DrawBackForm(morvo::Graphics& g);  // the one just below the top
    Ref<SubForm> GetSubForm(int type) const;

    // A screen that closes while the player places something, to be opened again afterwards.
    void PushTmpStack(Ref<MyFormBase> form);
    Ref<MyFormBase> PopTmpStack();
    void ClearTmpStack();

  private:
    FormManager();

    int64_t startTime_ = 0;
    int lastTopFormId_ = -1;
    std::vector<Ref<MyFormBase>> tmpStack_;
};

}  // namespace game
