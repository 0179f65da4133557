/*
 * Places buttons that are entities, draws them and turns touches into `ButtonTouch`. Update
 * derives the position of a button from its parent and moves static ones out of the way of menus,
 * bars and selected things. The two draw passes then show the picture and register a touch area
 * with the id and value of the button. OnTouchEvent searches for the entity by this same pair, so
 * both must match what was drawn. The static functions do the same for buttons without an entity,
 * which are recognised by ID_BUTTON instead.
 */
#include "game/view/button_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/bit_util.h"
#include "base/cell_util.h"
#include "base/deref.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/resource_sets.h"
#include "game/common/sound.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/button_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/construction_system.h"
#include "game/program/game_form.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/shortcut_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// At the right edge the menus would cover a button, so it stands beside them.
Pos BesideMenus(Pos at) {
    constexpr int kHalf = 14, kMenus = MenuSystem::kColumn + kHalf;
    const GameView& view = GameView::GetInstance();
    bool isVisible = at.x < view.GetGameWidth() + kHalf && at.y < view.GetGameHeight();
    // A button that lies fully beyond the right or lower edge keeps its place. Otherwise the
    // minimum would pull it into view although its parent is far outside.
    return {isVisible ? std::min(at.x, view.GetGameWidth() - kMenus) : at.x, at.y};
}

// The buttons in the corners at the foot of the view would cover it, so it stands above them.
Pos AboveCorners(Pos at, int foot) {
    constexpr int kHalf = 14;
    int top = foot - MenuSystem::kFootCorner;
    // The button counts as 28 pixels high around its middle, and touching the edge is not yet
    // covering. One that lies wholly below the foot is left there.
    bool isCovered = at.y + kHalf > top && at.y - kHalf < foot &&
                     MenuSystem::ReachesFootCorner(at.x, kHalf, foot);
    return {at.x, isCovered ? top - kHalf : at.y};
}
Pos AboveShortcuts(Pos at, int foot) {
    constexpr int kHalf = 14;
    // While the shortcuts are folded away, the width of one button is still kept free.
    int shown = ShortcutSystem::showsButtons() ? ShortcutSystem::BUTTON_TYPE_END : 1;
    int left = ShortcutSystem::GetLeft(), right = left + shown * ShortcutSystem::BUTTON_WIDTH;
    int top = foot - ShortcutSystem::BUTTON_HEIGHT;
    bool isCovered = at.x + kHalf > left && at.x - kHalf < right && at.y - kHalf < foot;
    // The minimum leaves buttons alone that are already high enough. With a foot at 300 and
    // shortcuts 30 high, a middle at 280 moves to 256, but one at 200 stays.
    return {at.x, isCovered ? std::min(at.y, top - kHalf) : at.y};
}

// Moves the button sideways out of the taken area, to the left if it fits there. An area starting
// at 100 puts the middle at 86; one starting at 20 would give 6, less than half a button, so the
// right side is used.
Pos Beside(Pos at, const Rect& taken) {
    constexpr int kHalf = 14;
    Rect button{at.x - kHalf, at.y - kHalf, 2 * kHalf, 2 * kHalf};
    if (!RectUtil::Overlap(taken, button)) return at;
    int left = taken.x - kHalf;
    return {left >= kHalf ? left : taken.Right() + kHalf, at.y};
}

Pos PlaceOf(const Entity& button) {
    return {button.button().offsetX + ToInt(button.position().x),
            button.button().offsetY + ToInt(button.position().y)};
}
// The rectangle of the picture is relative to the place of the button, so it is scaled first and
// moved afterwards. Text and touch area both follow it.
Rect AreaOf(const Entity& button, const ResourceManager& pictures) {
    auto [x, y] = PlaceOf(button);
    Rect picture =
        GetSpriteRect(pictures, button.seb().id, button.seb().frame).Scaled(button.button().scale);
    return {x + picture.x, y + picture.y, picture.width, picture.height};
}

}  // namespace

// Must run before updates, drawing and touches, which all walk this subset. An entity needs the
// three components together to count as a button here.
void ButtonSystem::Init(World& world) {
    subset_ = &world.GetSubSet(
        Filter::And(ComponentType::Button, ComponentType::Position, ComponentType::Seb));
    world.AddEventHandler<&ButtonSystem::OnTouchEvent>(EventType::TouchEvent, this);
}

bool ButtonSystem::NeedsUpdate(int frameCount) { return enabled() && frameCount == 0; }
void ButtonSystem::Draw(Graphics& g) { DrawButtons(g, false); }
void ButtonSystem::DrawDynamic(Graphics& g) { DrawButtons(g, true); }

void ButtonSystem::Update(int) {
    Entities gone;
    const auto* info = world().findSystem<InfoSystem>();
    const auto* facilities = world().findSystem<FacilitySystem>();
    const auto* sites = world().findSystem<ConstructionSystem>();
    for (Entity& entity : *subset_) {
        const ButtonComponent& button = entity.button();
        // Without a living parent that has a position, the button keeps the position it already
        // has.
        if (IsAlive(button.parent) && button.parent->hasPosition()) {
            Pos point = AppData::ToScreenPos(button.parent, true);
            // Static buttons are placed in zoomed pixels: at a scale of 150 a point at 200 comes
            // to 300. Dynamic ones keep the unzoomed point and skip the evasion below, which works
            // in screen pixels.
            if (const auto& town = AppData::Get().frmGame_; town && !button.dynamic) {
                point = BesideMenus(
                    {point.x * town->GetScale() / 100, point.y * town->GetScale() / 100});
                // The order matters, because each step starts from the result of the one before. A
                // button lifted above the shortcuts is then tested against the corners at its new
                // height.
                if (info)
                    point = AboveCorners(AboveShortcuts(point, info->GetTopY()), info->GetTopY());
                if (sites) point = Beside(point, sites->GetSkipButton());
                if (facilities) point = Beside(point, facilities->selectedArea());
            }
            entity.position().x = float(point.x), entity.position().y = float(point.y);
        }
        // Such a button lasts until the next update, so its owner has to create it again to keep
        // it. It is destroyed after the loop, because that could change the subset being walked.
        if (button.autoDestroy) gone.push_back(&entity);
    }
    for (Entity* entity : gone) entity->Destroy();
}

void ButtonSystem::DrawButtons(Graphics& g, bool dynamic) {
    g.SetColor(AppData::DEF_COLOR_BLACK);
    const auto* info = world().findSystem<InfoSystem>();
    // Without an info system there are no bars, and the limit hides nothing.
    int bars = info ? info->GetTopY() : INT_MAX;
    for (Entity& entity : *subset_) {
        const ButtonComponent& button = entity.button();
        if (button.dynamic != dynamic || entity.hasInvisible()) continue;
        const SebComponent& sprite = entity.seb();
        ResourceManager* res = AppData::GetResourceManager(sprite.res);
        if (!res) continue;
        auto [x, y] = PlaceOf(entity);
        auto [left, top, w, h] = AreaOf(entity, *res);
        // A button of something that the bars hide would hide their text.
        if (!dynamic && button.parent && top + h > bars) continue;
        // A window that opens under the finger keeps the end of the touch to itself.
        bool isLit = button.isHover && GameView::GetInstance().CheckTouch(button.id, button.value);
        // Lights up the picture by adding it to the background. The mode ends before the text is
        // drawn, so the text keeps its normal colour.
        if (isLit) g.PushRenderMode(Graphics::OP_ADD, 255, 255);
        DrawSprite(g, *res, sprite.id, x, y, {.frame = sprite.frame, .scale = button.scale});
        if (isLit) g.PopRenderMode();
        if (!button.text.empty())
            g.DrawString(button.text, left + w / 2 + button.textOffsetX,
                         top + h / 2 + button.textOffsetY, kMiddle);
        if (dynamic)
            GameView::AddWorldButton(g, button.id, {left, top, w, h}, button.value);
        else
            GameView::AddTouch(g, button.id, left, top, w, h, button.value,
                               TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY));
        if (!dynamic && button.parent) GameView::KeepFromGuide({left, top, w, h});
    }
}

void ButtonSystem::DrawButton(Graphics& g, int x, int y, int resId, int sebId,
                              ButtonOption button) {
    // Replaces whatever kind the caller has set, because GetClicked accepts no other id.
    button.kind = ID_BUTTON;
    DrawTouchButton(g, Deref(AppData::GetResourceManager(resId)), sebId, x, y, button);
}

void ButtonSystem::DrawGameButton(Graphics& g, int x, int y, int sebId, int frame, int buttonId,
                                  bool enabled, const morvo::ShortList& args) {
    constexpr int kAnchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
    SpriteOption sprite{.frame = frame, .anchor = kAnchor};
    // An enabled button returns here. The rest draws a plain sprite at about half strength and
    // registers no touch area, which is what makes it untouchable.
    if (enabled)
        return DrawButton(g, x, y, AppData::RSRES_GAME, sebId,
                          {.value = buttonId,
                           .sprite = sprite,
                           .touch = TouchOption::Create(args).Margin(5, 5, 5, 5),
                           .inWorld = true});
    g.PushRenderMode(Graphics::OP_ADD, 128, 127);
    DrawSprite(g, Sprites(AppData::RSRES_GAME), sebId, x, y, sprite);
    g.PopRenderMode();
}

void ButtonSystem::DrawGameButton(Graphics& g, int x, int y, int sebId, int frame, int buttonId,
                                  const Entity& over) {
    // The id of the entity travels in two halves at the indices 4 and 5, where GetEntityUnder
    // joins them again. Change the order in both places.
    auto [high, low] = BitUtil::Split(over.id());
    DrawGameButton(g, x, y, sebId, frame, buttonId, true,
                   {AppData::RSRES_GAME, sebId, frame, 0, high, low});
}

// −1 stands for "no click", so it cannot serve as the value of a button.
int ButtonSystem::GetClicked(const TouchEvent& e) {
    bool clicked = e.type == TouchEvent::TYPE_CLICK && e.component && e.component->id == ID_BUTTON;
    return clicked ? e.component->value : -1;
}

Entity* ButtonSystem::GetEntityUnder(World& world, const TouchEvent& e) {
    // A shorter list belongs to a button drawn without an entity, such as one with the default
    // empty `args`.
    if (!e.component || e.component->option.args.size() < 6) return nullptr;
    const auto& args = e.component->option.args;
    return world.GetEntity(BitUtil::Join(args[4], args[5]));
}

void ButtonSystem::OnTouchEvent(const TouchEvent& e) {
    if (!e.component) return;
    Entity* touched = nullptr;
    for (Entity& entity : *subset_) {
        ButtonComponent& button = entity.button();
        if (button.id != e.component->id || button.value != e.component->value) continue;
        // Every event other than TYPE_ON ends the highlight of the touched button.
        button.isHover = e.type == TouchEvent::TYPE_ON;
        touched = &entity;
        break;
    }
    // Sent even if no entity matches, with null, so that handlers also hear of buttons that are
    // drawn directly.
    world().Send(EventType::ButtonTouch, e, touched);
    if (GetClicked(e) != -1) AppData::PlaySe(AppData::RESSOUND_SND_SE_CLICK_LOW);
}

}  // namespace game
