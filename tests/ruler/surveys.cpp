/*
 * Fetches the results of finished surveys and sends residents on new ones. SurveyLand does at most
 * one of these in a call, and results come first. SendOut looks for the place with the most offers
 * and then uses cursor, key and form as a player would. The list from Offers must therefore match
 * the rows of the form.
 */
#include <algorithm>

#include "app/keypad.h"
#include "app/touch.h"
#include "base/cell_util.h"
#include "game/ai/duties.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/survey_data.h"
#include "game/data/terrain_data.h"
#include "game/economy/holdings.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "ruler.h"

// People with a map table at home can go on surveys. A survey costs silver and brings chests.
namespace game {
namespace {

bool CanGo(const Entity& e) {
    return SurveySystem::IsLivingInAvailableSurveyRoom(e) && Ai::IsFree(e, Ai::kToSurvey) &&
           e.ai().state != HumanComponent::STATE_DOWN;
}

// The surveys that the screen offers for this place.
std::vector<const SurveyData*> Offers(Ruler& ruler, Location cell) {
    std::vector<const SurveyData*> offers;
    const Entity* area = ruler.world.system<AreaSystem>().GetArea(cell.x, cell.y);
    const Entity* chip = MapSystem::GetMapChip(ruler.world, cell.x, cell.y, true);
    if (!IsAlive(area) || !IsAlive(chip)) return offers;
    // The order of the data is kept, because SendOut uses the position as the row. A terrain of -1
    // means that the survey fits any ground.
    for (const SurveyData& survey : Data::surveyData)
        if (survey.isFound() && survey.isRemainingEarnableRewardCount() && survey.canSurvey() &&
            area->area().GetData().level >= survey.minAreaLevel &&
            (survey.terrain == -1 ||
             survey.terrain == chip->mapChip().GetData().terrainData().type))
            offers.push_back(&survey);
    return offers;
}

// The place with the largest number of surveys.
Location RichestPlace(Ruler& ruler, Location home) {
    constexpr int kFar = 70;
    const auto& choice = ruler.world.system<DispatchAreaSelectSystem>();
    Location best = home;
    size_t most = 0;
    for (const auto& [cell, _] : CellUtil::GetRange(home.x, home.y, kFar, false)) {
        if (!choice.CheckDispatch(cell.x, cell.y, true, false)) continue;
        size_t count = Offers(ruler, cell).size();
        // Only a larger number replaces the best place, so the first of equals stays. If no place
        // offers anything, the result is the home cell, and SendOut finds no offers there.
        if (count > most) most = count, best = cell;
    }
    return best;
}

bool HearResult(Ruler& ruler) {
    const auto& surveys = ruler.world.system<SurveySystem>();
    for (int i = 0; i < surveys.runningSurveysCount(); i++) {
        const Survey& survey = *surveys.GetRunningSurvey(i);
        // Only surveys whose time has run out have a result to hear.
        if (survey.RemainingTimeMillis() > 0) continue;
        auto [x, y] = survey.Location;
        ruler.TouchButton(ButtonIds::Survey, nullptr, {x, y});
        ruler.CloseAll();
        ruler.Log("hears what a survey has found");
        // The loop is left after one result, since hearing it may change the list of running
        // surveys that the index refers to.
        return true;
    }
    return false;
}

bool SendOut(Ruler& ruler, Entity& surveyor) {
    constexpr int kStart = 0;
    const Entity* town = surveyor.resident().town;
    Location place = RichestPlace(ruler, At(*town->town().townhall));
    auto offers = Offers(ruler, place);
    // The silver is that of the surveyor's town, which need not be the current one.
    int silver = AppData::GetCoinDeposit(town, *DataCache::silverCoin());
    // The first offer must be payable, so that the form is not opened in vain.
    if (offers.empty() || offers[0]->GetSilverCoinCost() > silver) return false;
    const MapComponent& map = ruler.world.map();
    // The cursor works with positions on the screen plane, so the cell has to be converted first.
    Pos at = Coordinate::CellLocationToIsometric(place.x, place.y, map.stepX, map.stepZ);
    AppData::Get().frmGame_->SetCursor(at.x, at.y);
    ruler.world.system<DispatchAreaSelectSystem>().SetExplorer(surveyor, false);
    // The order matters: cursor and explorer are set, the game runs a step with them, and only
    // then does the key confirm the place.
    ruler.Step();
    ruler.Key(KEY_USER1);
    if (ruler.top() && ruler.top()->type_ == TYPE_SURVEY_SELECT) {
        // The price is subtracted even if a survey is not picked, so the first one that is too
        // dear ends the choice. With 10 silver and prices of 4, 5, 3 and 1 the rest is 6, 1, -2
        // and -3, and only the first two are picked.
        for (int i = 0; i < int(offers.size()); i++)
            if ((silver -= offers[size_t(i)]->GetSilverCoinCost()) >= 0) ruler.Pick(i);
        ruler.Press(kStart);
    }
    ruler.CloseAll();
    // The flag of the person shows whether the departure worked, whatever happened on the screen.
    bool left = surveyor.human().Check(HumanComponent::FLAG_SURVEY);
    ruler.Log(fmt::format("{} {} on a survey of {}, {}", left ? "sends" : "cannot send",
                          surveyor.human().name, place.x, place.y));
    return left;
}

}  // namespace

bool SurveyLand(Ruler& ruler) {
    constexpr int kSome = 10;
    if (!ruler.town()) return false;
    // Results are looked for on every call. Only the sending is held back by Seldom, which also
    // spares the search over all places.
    if (HearResult(ruler)) return true;
    if (!ruler.Seldom(70, kSome)) return false;
    for (Entity* e : ruler.people())
        if (CanGo(*e) && SendOut(ruler, *e)) return true;
    return false;
}

}  // namespace game
