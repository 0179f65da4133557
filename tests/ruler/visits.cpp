/*
 * Plays a player who goes after small rewards: it turns the wheel of the slot house, collects
 * surveys that are over and starts new ones. Visit tries these in a fixed order and stops at the
 * first that returns true, so one call logs at most one of them. Each action first checks the
 * state of the game, then works through windows, button presses or a touch event, and closes the
 * windows before it reports success.
 */
#include <algorithm>

#include "app/keypad.h"
#include "app/touch.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/survey_data.h"
#include "game/economy/survey_system.h"
#include "game/economy/trade.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"
#include "game/map/area_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/touch_kind.h"
#include "ruler.h"

// What is good for a surprise: the wheel of the lucky hut, and people who look for lost things.
namespace game {
namespace {

// A turn is free for whoever has come back on a few days.
bool TurnWheel(Ruler& ruler) {
    enum { kPlay, kStop };
    constexpr int kTurning = 60, kStopping = 200;
    // Both conditions are checked before a window is opened: a saved count of at least 1 and a
    // slot house in the town. Returning false lets Visit go on to EndSurvey.
    if (AppData::Saved(AppData::SAVEI_SLOT_STOCK_COUNT) < 1 ||
        !ruler.House(MapChipData::CATEGORY_SLOT_HOUSE))
        return false;
    ruler.Open(CreateSlotHouse());
    ruler.Press(kPlay);
    // The waits are fixed at 60 steps before the stop button and 200 more before the select key.
    // Nothing here asks the window whether the wheel has come to rest, so a slower wheel needs
    // larger numbers.
    for (int i = 0; i < kTurning; i++) ruler.Step();
    ruler.Press(kStop);
    for (int i = 0; i < kStopping; i++) ruler.Step();
    ruler.Key(KEY_SELECT);  // the prize
    ruler.CloseAll();
    ruler.Log("turns the wheel of the lucky hut");
    return true;
}

// The button over the tent
bool EndSurvey(Ruler& ruler) {
    const auto& surveys = ruler.world.system<SurveySystem>();
    for (int i = 0; i < surveys.runningSurveysCount(); i++) {
        const Survey& survey = *surveys.GetRunningSurvey(i);
        // A survey is over at 0 or below; one with a single millisecond left is passed over.
        if (survey.RemainingTimeMillis() > 0) continue;
        auto region = std::make_shared<TouchComponent>();
        region->id = ID_BUTTON;
        region->value = ButtonIds::Survey;
        // The place of the survey goes into the fifth and sixth arguments, after four zeros.
        region->option.args = {0, 0, 0, 0, survey.Location.x, survey.Location.y};
        ruler.world.Send(EventType::ButtonTouch,
                         TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = region}, nullptr);
        ruler.CloseAll();
        ruler.Log("hears what a survey has found");
        // Only one survey is ended per call, so the loop never goes on with an index or reference
        // that the click may have made stale.
        return true;
    }
    return false;
}

// Whoever has a survey room at home looks round in the land won last.
bool BeginSurvey(Ruler& ruler) {
    constexpr int kSome = 30, kStart = 0, kFew = 4;  // silver coins
    constexpr int kRested = 60;
    if (!ruler.Seldom(53, kSome)) return false;
    const auto& surveys = ruler.world.system<SurveySystem>();
    const auto& areas = ruler.world.system<AreaSystem>();
    for (Entity* e : ruler.people()) {
        // A person is passed over if any of these holds. The limits are inclusive: an energy rate
        // of 60 and 4 coins are enough, 59 or 3 are not.
        if (!SurveySystem::IsLivingInAvailableSurveyRoom(*e) || surveys.SearchSurvey(e) ||
            e->human().Check(HumanComponent::FLAG_DISPATCH) ||
            Param::GetRate(e, Param::Energy) < kRested ||
            AppData::GetHeld(ruler.town(), *ItemData::SilverCoinItem()) < kFew)
            continue;
        for (int i = 0; i < areas.areasNum(); i++) {
            // Areas are numbered row by row: with 5 columns, number 7 is column 2 of row 1.
            Index index{i % areas.areaColsNum(), i / areas.areaColsNum()};
            Location at = areas.GetCenter(index);
            if (areas.GetAreaState(at.x, at.y) != AreaData::STATE_EXPLORED ||
                !ruler.world.system<DispatchAreaSelectSystem>().CheckDispatch(at.x, at.y, true,
                                                                              false))
                continue;
            ruler.Open(CreateSurveySelect(e, at.x, at.y));
            ruler.Pick(0);
            ruler.Press(kStart);
            ruler.CloseAll();
            // The windows do not report whether the survey began, so the system is asked again. If
            // this person still has none, the next area is tried.
            if (!surveys.SearchSurvey(e)) continue;
            ruler.Log(fmt::format("sends {} on a survey", e->human().name));
            return true;
        }
    }
    return false;
}

}  // namespace

bool Visit(Ruler& ruler) {
    return ruler.town() && (TurnWheel(ruler) || EndSurvey(ruler) || BeginSurvey(ruler));
}

}  // namespace game
