#include "game/screens/debt.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "game/common/form_manager.h"
#include "game/screens/sub_form.h"

namespace game {
namespace {

std::vector<Debt*>& All() {
    static auto& all = *new std::vector<Debt*>;
    return all;
}

}  // namespace

Debt::Debt(SubForm& screen, std::function<void()> give) : screen_(screen), give_(std::move(give)) {
    All().push_back(this);
}
Debt::~Debt() { std::erase(All(), this); }

void Debt::Give() {
    if (auto give = std::exchange(give_, {})) give();
}

// A function can open another screen with debts of its own. They are added at the end of the list.
void Debt::GiveAll(const SubForm& screen) {
    for (size_t i = 0; i < All().size(); i++)
        if (&All()[i]->screen_ == &screen) All()[i]->Give();
}

bool Debt::IsAnyOpen() {
    const FormManager& forms = FormManager::GetInstance();
    return std::ranges::any_of(All(), [&](const Debt* debt) {
        return debt->give_ && forms.GetFormIndex(&debt->screen_) >= 0;
    });
}

}  // namespace game
