/*
 * Keeps the list of running surveys from departure to result. StartSurvey adds an entry with a
 * finish time on the real clock, and sets the surveyor's state and that of the survey data.
 * Nothing ends by itself when the time is over: the balloon changes its look, and only a touch on
 * it makes OnButtonTouch remove the entry and call CompleteSurvey. A touch before that opens the
 * dialog that shortens the wait. Update merely counts frames for the bobbing balloon.
 */
#include "game/economy/survey_system.h"

#include <algorithm>
#include <climits>

#include "app/touch.h"
#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/survey_data.h"
#include "game/economy/define.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/draw_list.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using Human = HumanComponent;

constexpr int kButton = 20, kTime = 39;  // heights: above the place, and above the button

Pos PlaceOf(World& world, const Survey& survey) {
    Spot spot = Location{survey.Location.x, survey.Location.y};
    return AppData::ToScreenPos(world, spot.x, 0, spot.z, true);
}

}  // namespace

void SurveySystem::Init(World& world) {
    world.AddEventHandler<&SurveySystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

// ---- Surveys in progress

const Survey* SurveySystem::GetRunningSurvey(int index) const {
    // The pointer leads into the list itself, so it must not be kept once a survey is started or
    // removed.
    return index >= 0 && index < runningSurveysCount() ? &runningSurveys_[index] : nullptr;
}

const Survey* SurveySystem::SearchSurvey(int xi, int yi) const {
    return Search(runningSurveys_, SurveyLocation{xi, yi}, &Survey::Location);
}

const Survey* SurveySystem::SearchSurvey(const Entity* surveyor) const {
    // A missing surveyor is searched for as id -1, which gives null as long as no entry carries
    // that id.
    return Search(runningSurveys_, surveyor ? surveyor->id() : -1, &Survey::SurveyorEntityId);
}

bool SurveySystem::AnySurveyCompleted() const {
    return std::ranges::any_of(runningSurveys_,
                               [](const Survey& s) { return s.RemainingTimeMillis() == 0; });
}

bool SurveySystem::IsLivingInAvailableSurveyRoom(const Entity& resident) {
    // Must come first, because the loop reads the resident's land without a check. The first
    // living piece of furniture that allows surveys then decides alone; if it is locked, a second
    // one is not looked at.
    if (!LandSystem::IsHouseowner(&resident)) return false;
    for (const Entity* thing : resident.resident().land->land().furnitures)
        if (IsAlive(thing) && thing->hasFacility() &&
            thing->facility().GetData().Check(FacilityData::FLAG_SURVEYABLE))
            return !thing->facility().isUseCountLocked();
    return false;
}

// ---- Start and end of a survey

void SurveySystem::StartSurvey(const std::vector<SurveyData*>& surveys, Entity& surveyor,
                               SurveyLocation location) {
    // The times of all chosen surveys are added up: 60 and 90 seconds make one trip of 150
    // seconds.
    int64_t now = AppData::GetTimeMillis(), seconds = 0;
    for (const SurveyData* data : surveys) seconds += data->GetAdditionTimeSeconds();
    runningSurveys_.push_back(Survey(surveys, surveyor, now + seconds * 1000, location));
    Human& human = surveyor.human();
    for (SurveyData* data : surveys) {
        // The result is decided at departure, with the Love and job group the surveyor has at this
        // moment, and not when the trip ends.
        data->DecideResult(Param::GetValue(&surveyor, Param::Love), human.jobGroup());
        data->ChangeSubState(SurveyData::Running);
        // The cooldown starts now and so runs during the trip, not after it. The cast comes before
        // the multiplication because an int would overflow above 2,147,483 seconds, about 24 days.
        data->cooldownFinishTimeMillis = now + int64_t(data->cooldownTimeSeconds) * 1000;
    }
    surveyor.ai().priorityState = surveyor.ai().nextState = Human::STATE_SURVEYING;
    human.FlagOn(Human::FLAG_SURVEY);
    if (const auto& form = AppData::Get().frmGame_) form->ChangeState(GameForm::STATE_MAIN);
    AppData::Push(CreateDeparture(1, {&surveyor}, {}));
}

void SurveySystem::CompleteSurvey(const Survey& survey) {
    // The result is built before the loop below resets the survey data, while what StartSurvey
    // decided still stands.
    AppData::Push(CreateSurveyResult(SurveyResult(survey)));
    for (int id : survey.DataIds)
        if (SurveyData* data = Data::surveyData.Find(id)) {
            data->ResetResult();
            data->ChangeSubState(SurveyData::Idling);
        }
    Entity* surveyor = survey.Surveyor();
    if (!IsAlive(surveyor)) return;  // the results count, even if the surveyor is gone
    AppData::Push(CreateReturnFromSurvey(surveyor));
    InfoSystem::AddPopup(world_, Language::LT("<0>さん 調査完了", surveyor->human().name));
    surveyor->human().FlagOff(Human::FLAG_SURVEY);
    Ai::FollowDuty(*surveyor);
    AIComponent& ai = surveyor->ai();
    // Takes back a switch to surveying that StartSurvey requested and that has not happened yet.
    // In that case the surveyor is still busy with something else and keeps its commands.
    ai.nextState = 0;
    if (ai.state != Human::STATE_SURVEYING) return;
    // The surveyor is really out surveying: the old commands and any movement must go before it
    // starts to think again, or it would carry them into the new state.
    ai.RemoveAllCommands();
    if (SpeedComponent* speed = surveyor->findSpeed()) speed->vx = speed->vy = speed->vz = 0;
    AISystem::ChangeState(*surveyor, Human::STATE_THINKING, 0);
}

// Charges full steps of the remaining time, but at least one. If a step were 30 minutes for 2
// coins, then 95 minutes would cost 95 / 30 * 2 = 6, and 20 minutes would still cost 2.
int SurveySystem::CalcCostToCompleteImmediately(const Survey& survey) {
    const auto& [minutes, coins] = Define::SURVEY_SKIP_COST_RATE;
    int steps = int(survey.RemainingTimeSeconds() / 60) / minutes;
    return AppData::DiscountCoinCost(std::max(coins * steps, coins));
}

// ---- Drawing and touches

bool SurveySystem::NeedsUpdate(int) {
    // The dispatch state counts as well, so the balloons keep bobbing there while the system is
    // disabled.
    const auto& form = AppData::Get().frmGame_;
    return enabled() || (form && form->GetState() == GameForm::STATE_DISPATCH);
}

void SurveySystem::Update(int) { loopCounter_ = (loopCounter_ + 1) % INT32_MAX; }

void SurveySystem::LateUpdate() {
    constexpr int kTent = 96, kFront = 90;  // before the trees and rocks of its cell
    for (const Survey& survey : runningSurveys_) {
        Pos at = PlaceOf(world_, survey);
        if (!AppData::IsInOffscreen(at.x, at.y - 30, 60, 30)) continue;
        auto [xi, yi] = survey.Location;
        const MapComponent& map = world_.map();
        // The tent goes into the depth-sorted list instead of being drawn directly, so that things
        // in front can cover it. The result of IsHourBetween serves as the frame number: 1 by day
        // and 0 by night.
        AppData::InsertZSortObject(
            {.res = AppData::RSRES_GAME,
             .seb = kTent,
             .x = at.x,
             .y = at.y,
             .depth = world_.system<RenderSystem>().calcDepth(xi * map.stepX, 0, yi * map.stepZ, xi,
                                                              yi, map.width, kFront, 0),
             .frame = AppData::IsHourBetween(6, 19)});
    }
}

// Gives the highest screen line that balloons and timers over these cells reach, or INT_MAX if
// there is no survey. A place at y = 300 gives 300 - 20 - 39 - 8 = 233. The timer's height is
// included even when the time is over and no timer is drawn.
int SurveySystem::TopOver(const Rect& cells) const {
    constexpr int kDigits = 8;
    int top = INT_MAX;
    for (const Survey& survey : runningSurveys_)
        if (cells.Contains(survey.Location.x, survey.Location.y))
            top = std::min(top, PlaceOf(world_, survey).y - kButton - kTime - kDigits);
    return top;
}

void SurveySystem::DrawDynamic(Graphics& g) {
    constexpr int kSign = 165;
    for (const Survey& survey : runningSurveys_) {
        Pos at = PlaceOf(world_, survey);
        if (!AppData::IsInOffscreen(at.x - 25, at.y - 20, 50, 46)) continue;
        bool over = survey.RemainingTimeMillis() == 0;
        int y = at.y - kButton + loopCounter_ / 10 % 2;
        auto [xi, yi] = survey.Location;
        // The cell goes into the arguments at positions 4 and 5, where OnButtonTouch reads it to
        // find the survey again. The order and number of these six values must stay in step with
        // the check there.
        ButtonSystem::DrawGameButton(g, at.x, y, kSign, over, ButtonIds::Survey, true,
                                     {AppData::RSRES_GAME, kSign, over, 0, xi, yi});
        if (!over)
            DrawTimer(g, at.x, y - kTime, survey.RemainingTimeSeconds());  // above its balloon
    }
}

void SurveySystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    if (ButtonSystem::GetClicked(e) != ButtonIds::Survey || e.component->option.args.size() < 6)
        return;
    const auto& args = e.component->option.args;
    const Survey* touched = SearchSurvey(args[4], args[5]);
    if (!touched) return;
    if (touched->RemainingTimeMillis() > 0) return AskToShorten(*touched);
    // The copy is needed because `touched` points into the list and is no longer valid after the
    // erase. Subtracting data() turns the pointer into the index to erase.
    Survey over = *touched;
    runningSurveys_.erase(runningSurveys_.begin() + (touched - runningSurveys_.data()));
    CompleteSurvey(over);
}

void SurveySystem::AskToShorten(const Survey& survey) {
    constexpr int64_t kLongAgo = 1;
    // The dialog stays open after this method returns, and the list can change meanwhile. The
    // callbacks therefore keep the surveyor's id and search anew each time; if the survey is gone,
    // the remaining time is 0 and nothing is shortened.
    auto find = [this, id = survey.SurveyorEntityId]() -> Survey* {
        return Search(runningSurveys_, id, &Survey::SurveyorEntityId);
    };
    auto remaining = [find] { return find() ? find()->RemainingTimeSeconds() : 0; };
    auto finish = [find] {
        // Puts the finish time far into the past, so the remaining time is 0 at once. The survey
        // stays in the list, and the player still collects the result with a touch on the balloon.
        if (Survey* running = find()) running->FinishTimeMillis = kLongAgo;
        AppData::ReserveAutoSave();
    };
    AppData::Push(
        MakeTimeShorteningDialog(Language::LT("<0>を<br>すぐに完了します", Language::LT("調査")),
                                 CalcCostToCompleteImmediately(survey), remaining, finish));
}

}  // namespace game
