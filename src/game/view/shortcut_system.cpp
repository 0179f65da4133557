/*
 * Draws a centred row of buttons and moves the camera to the next target of the one that is
 * pressed. Draw gives each button a value, OnButtonTouch takes the button type out of it, and
 * JumpTo picks a place from GetTargets. The slide rests on two pieces of state: the saved setting
 * gives its direction and frame_ its position. Init must run first, since it attaches the touch
 * handler.
 */
#include "game/view/shortcut_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/clock.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/survey.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_system.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kSprite = 163;  // in the set game: frames hidden, shown, then the buttons
constexpr int kStripWidth = 100;
constexpr int kShown = -ShortcutSystem::BUTTON_HEIGHT;  // above the lower edge of the strip
// The low 16 bits are free, so Draw can put the button type there with a bitwise or.
constexpr auto kValue = TouchValueType(36 << 16);

}  // namespace

void ShortcutSystem::Init(World& world) {
    std::ranges::fill(index_, 0);
    frame_ = showsButtons() ? 0 : -1;  // slides in at every start
    world.AddEventHandler<&ShortcutSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

bool ShortcutSystem::showsButtons() { return AppData::Saved(AppData::SAVEI_SHORTCUT_SHOW) == 0; }

// During the slide it changes its direction at the current place.
void ShortcutSystem::ToggleShowHide() {
    // A saved 0 means shown, so storing the present state flips it: true becomes 1, which is
    // hidden. The check below already reads the new setting.
    AppData::Saved(AppData::SAVEI_SHORTCUT_SHOW) = showsButtons();
    if (!isSliding()) frame_ = showsButtons() ? 0 : SLIDE_FRAME_LENGTH;
}

bool ShortcutSystem::NeedsUpdate(int) { return enabled() && AppData::IsTopFormGame(); }

void ShortcutSystem::Update(int) {
    if (!isSliding()) return;
    // Showing counts up from 0 and ends when 6 is turned into −1. Hiding counts down from 5 and
    // reaches −1 by itself. Both take six updates.
    frame_ += showsButtons() ? 1 : -1;
    if (frame_ > SLIDE_FRAME_LENGTH) frame_ = -1;
}

std::vector<Location> ShortcutSystem::GetTargets(int type) const {
    std::vector<Location> targets;
    if (type == BUTTON_TYPE_TOWN) {
        // Keeps the order of towns(), because JumpTo passes an index into this list to
        // SetCurrentTown.
        for (const Entity* town : world().system<TownSystem>().towns())
            targets.push_back(At(*town->town().townhall));
    } else if (type == BUTTON_TYPE_DISPATCH) {
        const auto& dispatchs = world().system<DispatchSystem>();
        for (int i = 0; i < dispatchs.dispatchsCount(); i++)
            targets.push_back({dispatchs.GetDispatch(i)->xi, dispatchs.GetDispatch(i)->yi});
        // Surveys follow the dispatches in the same list, so one count and one round of presses
        // cover both.
        const auto& surveys = world().system<SurveySystem>();
        for (int i = 0; i < surveys.runningSurveysCount(); i++) {
            const SurveyLocation& at = surveys.GetRunningSurvey(i)->Location;
            targets.push_back({at.x, at.y});
        }
    } else if (type == BUTTON_TYPE_DUNGEON) {
        for (const Entity* dungeon : world().system<EnemyBaseSystem>().EnumerateDungeons(true))
            targets.push_back({dungeon->cell().xi, dungeon->cell().yi});
    }
    return targets;
}

// ---- The strip

bool ShortcutSystem::NeedsDraw() {
    if (!enabled() || !AppData::IsTopFormGame()) return false;
    const GameForm& town = *AppData::Get().frmGame_;
    return !town.IsCursorState() && town.GetState() != GameForm::STATE_CAPTURE &&
           town.GetState() != GameForm::STATE_CAPTURE_EXE;
}

int ShortcutSystem::GetButtonSebFrame(int type) const {
    // The toggle takes frames 0 and 1, so the other types move up by one: town 2, dispatch 3,
    // dungeon 4.
    return type == BUTTON_TYPE_TOGGLE_SHOW_HIDE ? int(showsButtons()) : type + 1;
}

// The town button has a mark if the player can raise the rank of a town.
int ShortcutSystem::GetButtonSebLayer(int type) const {
    if (type == BUTTON_TYPE_TOWN) return world().system<TownSystem>().AnyTownCanRankup();
    return type == BUTTON_TYPE_DISPATCH && world().system<SurveySystem>().AnySurveyCompleted();
}

int ShortcutSystem::GetButtonOffsetY(int type) const {
    if (type == BUTTON_TYPE_TOGGLE_SHOW_HIDE) return kShown;
    if (!isSliding()) return showsButtons() ? kShown : 0;
    // frame_ runs backwards while hiding, so one curve serves both directions: frame 0 gives 0 and
    // frame 5 gives −22.
    return int(Easing::CubicInOut(0, kShown, SLIDE_FRAME_LENGTH, frame_));
}

int ShortcutSystem::GetLeft() { return (GameView::GetInstance().GetGameWidth() - kStripWidth) / 2; }

void ShortcutSystem::Draw(Graphics& g) {
    int left = GetLeft();
    const auto& bars = world().system<InfoSystem>();
    int foot = bars.GetTopY();
    g.PushClip(left, foot + kShown, kStripWidth, BUTTON_HEIGHT);
    for (int type = 0; type < BUTTON_TYPE_END; type++) {
        int x = left + BUTTON_WIDTH * type, y = foot + GetButtonOffsetY(type);
        // Such a button lies wholly below the clip. Skipping it also means that it gets no touch
        // area.
        if (y >= foot) continue;
        // The toggle gets −1 and so shows no number. A target button with 0 is drawn dark, also
        // without a number.
        int count = GetTargetsNum(type);
        DrawTouchButton(
            g, Sprites(AppData::RSRES_GAME), kSprite, x, y,
            {.kind = ID_BUTTON,
             .value = kValue | type,
             .sprite = {.frame = GetButtonSebFrame(type), .layer = GetButtonSebLayer(type)},
             .touch = bars.LiftedTouch(
                 TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY).Margin(0, 0, 5, 0),
                 {x, y, BUTTON_WIDTH, BUTTON_HEIGHT}),
             .dark = type != BUTTON_TYPE_TOGGLE_SHOW_HIDE && count == 0});
        if (count > 0) DrawNumImage(g, count, RESCOM_SEB_NUM_S_01, x + 3, y + 4);
    }
    g.PopClip();
}

// ---- Moving the camera

void ShortcutSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    int value = ButtonSystem::GetClicked(e), type = TouchNumberOf(value);
    if (TouchValueTypeOf(value) != kValue) return;
    // The toggle works even during a slide, the others only when fully shown. The range check also
    // keeps the type valid for index_.
    if (type == BUTTON_TYPE_TOGGLE_SHOW_HIDE)
        ToggleShowHide();
    else if (type > 0 && type < BUTTON_TYPE_END && showsButtons() && !isSliding())
        JumpTo(type);
}

bool ShortcutSystem::IsInUse() const {
    constexpr int64_t kNextPress = 6000;  // ms
    // Before the first jump this is false. Each further jump starts the six seconds again.
    return jumpedAt_ && Clock::ElapsedMs() - *jumpedAt_ < kNextPress;
}

// Each press goes to the next target.
void ShortcutSystem::JumpTo(int type) {
    constexpr int kLength = 15;
    std::vector<Location> targets = GetTargets(type);
    // Leaves before the time is noted, and keeps the modulo below from dividing by zero.
    if (targets.empty()) return;
    jumpedAt_ = Clock::ElapsedMs();
    int& index = index_[type];
    // From a stored 0, three targets are visited as 1, 2, 0. The modulo also brings an old index
    // back into range when the list has shrunk: 4 with two targets left gives 5 % 2 = 1.
    index = (index + 1) % int(targets.size());
    Location to = targets[index];
    if (type == BUTTON_TYPE_TOWN) world().system<TownSystem>().SetCurrentTown(index);
    std::function<void()> arrived;
    if (type == BUTTON_TYPE_TOWN)  // the view ends above the hall, maybe on a neighbour's land
        arrived = [] { AppData::Get().frmGame_->KeepTown(); };
    AppData::Push(CreateCameraMoveToBuilding(to.x, to.y, std::move(arrived), kLength));
}

}  // namespace game
