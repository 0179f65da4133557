/*
 * Follows a person with the view, highlights tapped ground and draws the cursor. A touch chooses
 * focus_; the click after it starts to follow that person through StartCatch, or counts as a tap
 * on the ground if nobody is in focus. Update moves the cursor along with the followed person,
 * counts down the highlight and reports when the cursor enters another cell, and DrawDynamic shows
 * the result. trackingFocus_ means that focus_ is being followed; Update clears it once that
 * entity is no longer alive.
 */
#include "game/view/cursor_render_system.h"

#include "base/deref.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_effect.h"
#include "game/view/touched_building.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {

namespace {

constexpr int kLit = 14;        // updates for which a tapped cell is highlighted
constexpr int kAboveFeet = 30;  // position of the cursor over a followed person

GameForm& Town() { return Deref(AppData::Get().frmGame_.get()); }

// An effect for a marked person: the figure grows for a moment.
void Mark(const Entity& human) {
    // Runs later, when the person may be gone, so it has to check before it uses the reference.
    auto draw = [&human](Graphics& g, float, float, int steps) {
        constexpr int kWaist = 11;  // above the feet
        if (!IsAlive(&human)) return;
        float zoom = float(Town().GetScale()) / 100;
        // At a zoom of 100, step 0 gives twice the normal size and step 5 gives 3.5 times.
        float larger = zoom * (2 + 0.3f * float(steps));
        Pos feet = AppData::ToScreenPos(&human, true);
        // The origin lies at the waist and the feet are drawn kWaist * larger below it, so the
        // figure grows around its middle instead of upwards from the ground.
        g.BeginLocalCoordination(float(feet.x) * zoom,
                                 float(feet.y - kWaist) * zoom + GameForm::VIEW_Y);
        DrawHuman(g, human, 0, int(kWaist * larger),
                  {.dir = human.direction().dir, .scale = int(100 * larger)});
        g.EndLocalCoordination();
    };
    TouchEffectManager::GetInstance().Add(
        {.surface = &GameView::GetInstance(), .draw = draw, .id = TouchEffect::ID_HUMAN});
}

// Who rides or is carried has the head higher up.
int HigherUp(const Entity* human) {
    constexpr int kCarried = 23, kRides = 18;
    if (!IsAlive(human) || !human->hasHuman()) return 0;
    // Being carried wins over riding; the two heights are not added.
    if (IsAlive(human->position().parent)) return kCarried;
    return human->human().Check(HumanComponent::FLAG_HORSE) ? kRides : 0;
}

// The badge of a new level stands where the cursor would be.
bool HasNewLevel(const Entity& human) {
    for (const Entity& e : human.world().GetSubSet(ComponentType::Effect))
        if (e.effect().parent == &human && e.effect().type == EffectComponent::TYPE_LEVEL_UP)
            return true;
    return false;
}

}  // namespace

void CursorRenderSystem::Init(World& world) {
    StopCatch();
    // With the current cursor as the last one, the first Update does not report a change left over
    // from before.
    lastCursorPos_ = GameForm::GetCursor();
    world.AddEventHandler<&CursorRenderSystem::OnCameraTouchDown>(EventType::CameraTouchDown, this);
    world.AddEventHandler<&CursorRenderSystem::OnCameraTouchClick>(EventType::CameraTouchClick,
                                                                   this);
}

void CursorRenderSystem::Update(int frameCount) {
    // The wait for hiding is handled just for frameCount 0, but the highlight below counts down in
    // each call.
    if (frameCount == 0 && AppData::Get().frmGame_) UpdateHideWait();
    if (litFor_ > 0) litFor_--;
    // Has to come before the position of focus_ is used.
    if (trackingFocus_ && !IsAlive(focus_)) trackingFocus_ = false;
    if (trackingFocus_) {
        Pos p = AppData::ToScreenPos(focus_, false);
        // The cursor is moved before it is read below, so a followed person who walks into another
        // cell causes CursorCellChange, too.
        Town().SetCursor(p.x, p.y - kAboveFeet);
        Town().UpdateStaticRender();
        world().Send(EventType::CameraTouchDrag, {p.x, p.y - kAboveFeet});
    }
    Pos cursor = GameForm::GetCursor();
    if (cursor == lastCursorPos_) return;
    Location from = TouchedCell(world(), lastCursorPos_), to = TouchedCell(world(), cursor);
    lastCursorPos_ = cursor;
    // A move within one cell has updated the stored position but sends nothing.
    if (from != to) world().Send(EventType::CursorCellChange, from, to);
}

bool CursorRenderSystem::NeedsDrawDynamic() {
    // The highlight counts as well, or it would not be drawn while the cursor is hidden.
    return enabled() && (Town().cursorHideWait_ > 0 || litFor_ > 0);
}

void CursorRenderSystem::DrawDynamic(Graphics& g) {
    if (!trackingFocus_ && !AppData::IsTopFormWorld()) return;  // the place of a button, perhaps
    const PositionComponent& camera = Deref(world().camera()).position();
    if (litFor_ > 0) {
        const MapComponent& map = world().map();
        Pos cell = Coordinate::CellLocationToIsometric(tapped_.x, tapped_.y, map.stepX, map.stepZ);
        g.PushRenderMode(Graphics::OP_ADD, Graph::Easing(0, 220, kLit, litFor_, 0), 255);
        DrawSprite(g, Sprites(AppData::RSRES_CHIP), RESCHIP_SEB_GROUND, cell.x - ToInt(camera.x),
                   cell.y - ToInt(camera.y), {.frame = 0, .picture = RESCHIP_IMG_CURSOR});
        g.PopRenderMode();
    }
    Pos cursor = GameForm::GetCursor();
    int x = cursor.x - ToInt(camera.x), y = cursor.y - ToInt(camera.y);
    if (trackingFocus_) {
        constexpr int kHalf = 15, kArrow = 25;
        // The cursor is 30 pixels above the feet: at (100, 80) the box begins at (85, 55) and ends
        // at y = 110, where the feet are.
        Rect person{x - kHalf, y - kArrow, 2 * kHalf, kArrow + kAboveFeet};
        GameView::KeepFromGuide(person.Scaled(Town().GetScale()));
    }
    if (Town().cursorHideWait_ <= 0 || (IsAlive(focus_) && HasNewLevel(*focus_))) return;
    // While nobody is followed the cursor marks a place, so it is not raised.
    int higher = trackingFocus_ ? HigherUp(focus_) : 0;
    Sprites().DrawSeb(g, x, y - higher, RESCOM_SEB_CURSOR);
}

void CursorRenderSystem::HideCursor() { Town().cursorHideWait_ = 0; }

Entity* CursorRenderSystem::GetHuman(int x, int y) const {
    Entity* touched = TouchedCharacter(world_, {x, y});
    // A touched character that is not human counts as nobody.
    return touched && touched->hasHuman() ? touched : nullptr;
}

void CursorRenderSystem::OnCameraTouchDown(const Vector2D<int>& point) {
    bool onButton = GameView::GetInstance().CheckTouch(
        [](const TouchComponent& region) { return region.id == ID_BUTTON; });
    if (onButton) return;  // for instance the one that makes the day of this person pass faster
    if (Town().GetState() != GameForm::STATE_MAIN) return;  // one touches places there, not people
    Entity* human = GetHuman(point.x, point.y);
    // Touching the person in focus again changes nothing, so following goes on. Touching someone
    // else or the ground ends it, and following the new person takes a click.
    if (human && human == focus_) return;
    focus_ = human;
    trackingFocus_ = false;
    if (human)
        Mark(*human);
    else
        catchHuman_ = nullptr;
}

void CursorRenderSystem::OnCameraTouchClick(const Vector2D<int>& point) {
    // OnCameraTouchDown has normally set focus_ by now. This line needs nobody alive there and the
    // next one somebody, so a click either answers the ground or starts to follow. Who is followed
    // already gets no second glide.
    if (Town().GetState() == GameForm::STATE_MAIN && !IsAlive(focus_)) AnswerTap(point);
    if (Town().GetState() == GameForm::STATE_MAIN && IsAlive(focus_) && !trackingFocus_)
        StartCatch(*focus_);
}

// Highlights the tapped ground; a plant there moves.
void CursorRenderSystem::AnswerTap(const Pos& point) {
    const Entity* touched = TouchedBuilding(world(), point);
    if (!IsAlive(touched)) return;
    // The highlight goes to the cell of the touched building, not to the exact point, and it
    // starts even if no ground chip is found there.
    tapped_ = {touched->cell().xi, touched->cell().yi};
    litFor_ = kLit;
    const Entity* ground = MapSystem::GetMapChip(world(), tapped_.x, tapped_.y, false);
    if (!IsAlive(ground)) return;
    // A plant that already has an animation is left alone, so quick taps do not add a second one.
    for (Entity* child : ground->cell().children)
        if (IsAlive(child) && child->hasGatherable() && !child->hasModifyAnimation())
            child->AddModifyAnimation(
                {.type = ModifyAnimationComponent::Type::Swing, .maxFrame = 20});
}

void CursorRenderSystem::UpdateHideWait() const {
    GameForm& town = Town();
    // Here the wait is refilled, so the cursor stays visible. Otherwise it runs down to 0, and
    // then DrawDynamic leaves the cursor out.
    if (town.GetState() == GameForm::STATE_LAND_PLACE || trackingFocus_)
        town.cursorHideWait_ = CURSOR_HIDE_WAIT;
    else if (town.cursorHideWait_ > 0)
        town.cursorHideWait_--;
}

// At first the view moves to the person smoothly.
void CursorRenderSystem::StartCatch(Entity& human) {
    constexpr int kGlide = 6;  // frames
    focus_ = catchHuman_ = &human;
    trackingFocus_ = true;
    Pos p = AppData::ToScreenPos(&human, false);
    // Aims at the same point above the feet as Update, so the view need not jump when it begins to
    // follow.
    AppData::Push(CreateCameraMove(p.x, p.y - kAboveFeet, {}, kGlide));
}

void CursorRenderSystem::Follow(Entity& resident) {
    World& world = resident.world();
    // Closed first, because StartCatch pushes the camera move, and closing the forms after that
    // could remove it again.
    AppData::PopAllSubForms();
    world.system<CursorRenderSystem>().StartCatch(resident);
    auto& info = world.system<InfoSystem>();  // as after a touch
    info.AddPopupBar(info.CreateResidentInfo(&resident));
}

void CursorRenderSystem::StopCatch() {
    focus_ = catchHuman_ = nullptr;
    trackingFocus_ = false;
}

}  // namespace game
