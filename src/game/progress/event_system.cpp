/*
 * Init collects the events that have conditions, and later updates pick out those that are due, as
 * the list that executableEventIds gives out. Nothing is checked while the game form is outside
 * its main state.
 */
#include "game/progress/event_system.h"

#include <algorithm>
#include <iterator>

#include "game/common/app_data.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/program/game_form.h"
#include "game/progress/terms.h"

namespace game {

// Events without conditions are not checked here. Other code starts them by id.
void EventSystem::Init(World&) {
    checkingEventIds_.clear();
    for (const EventData& event : Data::eventData)
        if (!event.termScript.empty() && !(event.onceLimit && event.isExecuted()))
            checkingEventIds_.push_back(event.id);
}

bool EventSystem::NeedsUpdate(int frameCount) {
    return enabled() && frameCount == 0 && AppData::IsTopFormGame();
}

void EventSystem::Update(int) {
    constexpr int kQuietUpdates = 5;  // after a start
    // The counter stops at 6, so it can't overflow. The first 5 updates find nothing.
    loopCounter_ = std::min(loopCounter_ + 1, kQuietUpdates + 1);
    if (loopCounter_ <= kQuietUpdates ||
        AppData::Get().frmGame_->GetState() != GameForm::STATE_MAIN)
        return;
    CheckEvents();
}

void EventSystem::CheckEvents() {
    executableEventIds_.clear();
    AppData::TermPass pass;
    std::ranges::copy_if(checkingEventIds_, std::back_inserter(executableEventIds_), CheckEvent);
}

// An id without a record is not due, and CheckTerm is not asked about it.
bool EventSystem::CheckEvent(int id) { return Data::eventData.Find(id) && AppData::CheckTerm(id); }

}  // namespace game
