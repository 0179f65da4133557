/*
 * Keeps a list of all living debts, so that the static functions can find those of one screen or
 * those that matter to a save.
 */
#include "game/screens/debt.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "game/common/form_manager.h"
#include "game/screens/sub_form.h"

namespace game {
namespace {

std::vector<Debt*>& All() {
    // Never deleted, so a debt destroyed at program exit can still remove itself.
    static auto& all = *new std::vector<Debt*>;
    return all;
}

}  // namespace

Debt::Debt(SubForm& screen, std::function<void()> give, std::function<Gifts()> gifts)
    : screen_(screen), give_(std::move(give)), gifts_(std::move(gifts)) {
    All().push_back(this);
}
// Gives nothing; the debt only leaves the list.
Debt::~Debt() { std::erase(All(), this); }

void Debt::Give() {
    // Emptied before the call, so a nested Give() does nothing.
    if (auto give = std::exchange(give_, {})) give();
}

// A function can open another screen with debts of its own. They are added at the end of the list.
void Debt::GiveAll(const SubForm& screen) {
    // An index, since a new debt may move the vector's storage.
    for (size_t i = 0; i < All().size(); i++)
        if (&All()[i]->screen_ == &screen) All()[i]->Give();
}

// Only debts not yet given, on screens that FormManager still lists.
std::vector<const Debt*> Debt::Open() {
    const FormManager& forms = FormManager::GetInstance();
    std::vector<const Debt*> open;
    std::ranges::copy_if(All(), std::back_inserter(open), [&](const Debt* debt) {
        return debt->give_ && forms.GetFormIndex(&debt->screen_) >= 0;
    });
    return open;
}

bool Debt::DelaysSave() {
    return std::ranges::any_of(Open(), [](const Debt* debt) { return !debt->gifts_; });
}

Debt::Gifts Debt::GiftsToSave() {
    Gifts all;
    for (const Debt* debt : Open())
        if (debt->gifts_) std::ranges::copy(debt->gifts_(), std::back_inserter(all));
    return all;
}

}  // namespace game
