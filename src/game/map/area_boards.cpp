/*
 * Answers touches on chests, eggs and the smoke over hidden land, and draws the level balloons and
 * the buttons of chests. A click on the view goes to AnswerAtChest first and only then to the
 * smoke, whose balloon lives in touchedHide_ and frame_: the click sets them, Update counts them
 * down and DrawDynamic shows them. A chest that CanOpen is opened by a touch on its picture or on
 * its button, and both ways end in OpenTreasure, which destroys it. For other chests and eggs,
 * helpers choose a text that tells what they wait for.
 */
#include <algorithm>

#include "game/ai/treasure.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/area_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"
#include "game/program/game_form.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/effect_factories.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

// Boards and effects of areas, and the touch on chests in them.
namespace game {
namespace {

// Why a chest that lies in this town is not put away, with <0> for the town's name
const char* WhyItLies(const Entity& town) {
    // Null means that the town has room, so the chest only has to be fetched. Otherwise a reason
    // from WhyChestsWait goes before the general one, that there are too few chest yards.
    const auto& stores = town.world().system<WarehouseSystem>();
    if (stores.SearchEmptyWarehousePosition(&town, Param::Treasure)) return nullptr;
    const char* why = WhyChestsWait(town);
    return why ? why : "<0> 宝箱置き場が足りません";
}

// Whether somebody explores around it, and will come past
bool IsLookedFor(const Entity& chest) {
    // Explorers without a goal are passed over. The chest must lie strictly within the range of
    // the explorer, measured from the goal and not from where the explorer is now.
    const auto& system = chest.world().system<DispatchSystem>();
    return std::ranges::any_of(system.explorers(), [&](const Entity* explorer) {
        const Dispatch* goal = system.SearchDispatch(*explorer);
        return goal && Distance(At(chest), {goal->xi, goal->yi}) <
                           DispatchAreaSelectSystem::GetDispatchRange(*explorer);
    });
}

void Answer(const Entity& touched, const std::string& text) {
    InfoSystem::AddPopupAt(touched.world(), text, At(touched));
}

// Chests of land that was won can be opened after somebody has been there. Others that lie outside
// of the towns are taken home by explorers who come past, and those in a town to a chest yard.
// Returns whether there was something to tell.
bool TellWhoIsNeededFor(const Entity& chest) {
    if (chest.hasColor()) return false;
    Location at = At(chest);
    const Entity* town = chest.world().system<TownSystem>().SearchTown(at.x, at.y);
    // Nobody has claimed it yet and it can be seen. The rest of the method uses this to tell a
    // waiting chest from one that is being fetched.
    bool isLoose = chest.hasGatherable() && chest.gatherable().isFree() && !chest.hasInvisible();
    const char* hint = nullptr;
    if (!chest.treasure().isOpenable && chest.treasure().GetData().isSpecial())
        hint = chest.world().system<TownSystem>().towns().empty()
                   ? "近くに街ができると、<br>この宝箱を開けられます。"
                   : "だれかを派遣して見つけると、<br>この宝箱を開けられます。";
    else if (isLoose && !town)
        hint = "ここにだれかを派遣すると、<br>この宝箱を持ち帰ります。";
    // A hint asks the player to act, so it gives way to the news that an explorer is already on
    // the way to that place.
    if (hint && IsLookedFor(chest)) {
        Answer(chest, Language::LT("すでに調査中です"));
        return true;
    }
    if (hint) {
        auto& info = chest.world().system<InfoSystem>();
        info.AddPopupBar(info.CreateAssistCommentBar(Language::LT(hint)));
        return true;
    }
    // With a Gatherable component and no Invisible one, not being loose can only mean that isFree
    // is false: somebody has claimed the chest. Without a living parent it is still waiting to be
    // picked up.
    if (chest.hasGatherable() && !isLoose && !chest.hasInvisible() &&
        !IsAlive(chest.position().parent)) {
        Answer(chest, Language::LT("だれかが取りに向かっています"));
        return true;
    }
    if (!isLoose) return false;
    // The town cannot be null here: a loose chest outside of the towns has got a hint above, and
    // the method has returned.
    const char* why = WhyItLies(*town);
    Answer(chest, why ? Language::LT(why, town->town().name)
                      : Language::LT("そのうち、宝箱置き場に運ばれます"));
    return true;
}

// An egg lies where it fell until a town has room for it.
bool TellWhyItLies(const Entity& egg) {
    if (egg.hasInvisible() || !egg.hasGatherable() || !egg.gatherable().isFree()) return false;
    const auto& stores = egg.world().system<WarehouseSystem>();
    // One town with room is enough to say nothing. Without any town the loop does not run, and the
    // message is shown.
    for (const Entity* town : egg.world().system<TownSystem>().towns())
        if (stores.SearchEmptyWarehousePosition(town, Param::Egg)) return false;
    Answer(egg, Language::LT("タマゴの巣箱が足りません"));
    return true;
}

bool CanOpen(const Entity& chest) {
    return chest.treasure().GetData().isSpecial() && chest.treasure().isOpenable;
}

void DrawLevel(Graphics& g, const AreaData& area, int x, int y) {
    constexpr int kBalloon = 101;
    if (!AppData::IsInOffscreen(x, y - 30, 102, 30)) return;
    Sprites(AppData::RSRES_GAME).DrawSeb(g, x, y - 30, kBalloon);
    g.DrawString(fmt::format("Lv.{} {}", area.level, Language::LT("未開拓地")), x, y - 47, kMiddle,
                 AppData::ColorBrown);
}

}  // namespace

void AreaSystem::OnEnabled() {
    // Each handler added here has its counterpart in OnDisabled; the two lists must stay alike.
    world_.AddEventHandler<&AreaSystem::OnCameraTouchClick>(EventType::CameraTouchClick, this);
    world_.AddEventHandler<&AreaSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}
void AreaSystem::OnDisabled() {
    world_.RemoveEventHandler<&AreaSystem::OnCameraTouchClick>(EventType::CameraTouchClick, this);
    world_.RemoveEventHandler<&AreaSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

void AreaSystem::Update(int) {
    constexpr int HIDE_BALLOON_FRAME = 60;
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    // A frame_ of -1 means that no balloon is counted. A touch sets it to 0, and the 60th update
    // after that clears both fields.
    if (frame_ >= 0 && ++frame_ >= HIDE_BALLOON_FRAME) touchedHide_ = nullptr, frame_ = -1;
}

void AreaSystem::OnCameraTouchClick(const Vector2D<int>& point) {
    touchedHide_ = nullptr;
    bool choosesPlace = world_.systemManager().isPause;  // for a building, or to send somebody
    // While the systems are paused, a click belongs to the choice of a place and must not open a
    // chest. Otherwise a chest that answers uses the click up, and the smoke is not asked.
    if (choosesPlace || AnswerAtChest(point)) return;
    Entity* smoke = MapHideSystem::GetSmoke(TouchedBuilding(world_, point));
    if (!smoke) return;
    touchedHide_ = smoke;
    frame_ = 0;
    auto& info = world_.system<InfoSystem>();
    if (const Entity* area = GetArea(smoke->cell().xi, smoke->cell().yi); IsAlive(area))
        info.AddPopupBar(info.CreateAssistCommentBar(area->area().GetData().comment));
}

// Returns whether there is a chest that opens, or a chest or an egg about which there is something
// to tell.
bool AreaSystem::AnswerAtChest(const Vector2D<int>& point) {
    auto isTouched = [&](const Entity& e) {
        constexpr Rect kPicture{-16, -28, 32, 36};
        if (MapHideSystem::Covers(e)) return false;
        const PositionComponent& at = e.position();
        // World to screen: x - z across and half of x + z down. A chest at x 240, z 120 stands at
        // (120, 180); a touch at (110, 160) is off by (-10, -20) and hits the picture.
        return kPicture.Contains(point.x - int(at.x - at.z), point.y - int((at.x + at.z) / 2));
    };
    for (Entity& e : world_.GetSubSet(ComponentType::Treasure)) {
        if (!isTouched(e)) continue;
        // Opening destroys the chest, so the loop over the subset must end here.
        if (CanOpen(e)) return OpenTreasure(e), true;
        // A touched chest with nothing to tell does not end the search: one behind it, or an egg,
        // may still answer.
        if (TellWhoIsNeededFor(e)) return true;
    }
    for (const Entity& e : world_.GetSubSet(ComponentType::Egg))
        if (isTouched(e) && TellWhyItLies(e)) return true;
    return false;
}

void AreaSystem::DrawLevels(Graphics& g) {
    for (int y = 0; y < areaRowsNum(); y++)
        for (int x = 0; x < areaColsNum(); x++) {
            const Entity* area = GetArea(Index{x, y});
            // Only areas that are still closed get a level.
            if (!IsAlive(area) || area->area().state != AreaData::STATE_CLOSED) continue;
            Spot center = GetCenter({x, y});
            Pos at = AppData::ToScreenPos(world_, center.x, center.y, center.z, true);
            DrawLevel(g, area->area().GetData(), at.x, at.y);
        }
}

void AreaSystem::DrawDynamic(Graphics& g) {
    // Moves the balloon by one pixel every ten updates: 0 for frames 0 to 9, 1 for 10 to 19, then
    // 0 again. The max keeps -1 out.
    int bob = std::max(frame_, 0) / 10 % 2;
    if (!world_.systemManager().isPause) DrawTreasureButtons(g);
    if (IsAlive(touchedHide_) && AppData::IsInOffscreen(touchedHide_) &&
        !world_.system<DispatchAreaSelectSystem>().enabled()) {
        const Entity* area = GetArea(touchedHide_->cell().xi, touchedHide_->cell().yi);
        Pos at = AppData::ToScreenPos(touchedHide_, true);
        constexpr int kHalf = 51, kHeight = 58;  // of the balloon
        constexpr int kArrow = 12, kPanel = 62;  // heights of the cursor and the panel above
        const GameForm& town = *AppData::Get().frmGame_;
        int right = town.GetGameWidth() - town.OnLand(MenuSystem::kColumn) - kHalf;
        // Keeps the whole balloon between the left edge and the menu column. In a very narrow view
        // right could fall below kHalf, and std::clamp needs its bounds in order, hence the max.
        at.x = std::clamp(at.x, kHalf, std::max(right, kHalf));
        // Below the touched place if the panel is above it
        int top = town.OnLand(kPanel) + kHeight;
        // If OnLand(kPanel) is 62, top is 120. A place at 100 then moves the balloon to 100 + 58 +
        // 12 = 170, and one at 20 would get 90 and is held at 120.
        if (at.y < top) at.y = std::max(at.y + kHeight + kArrow, top);
        if (IsAlive(area)) DrawLevel(g, area->area().GetData(), at.x, at.y + bob);
    }
}

void AreaSystem::DrawTreasureButtons(Graphics& g) {
    constexpr int kOpen = 130, kSize = 38, kLower = 22;  // its picture points at the lid
    for (const Entity& e : world_.GetSubSet(ComponentType::Treasure)) {
        if (!CanOpen(e)) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (!AppData::IsInOffscreen(at.x - 25, at.y - 40, 50, 46)) continue;
        // Puts the button 40 or 39 above the chest, changing every ten updates.
        at.y += loopCounter_ / 10 % 2 - 40;
        // The rectangle is the button's own, from 16 above at.y to 22 below it and 19 to each
        // side. The result is added to the height alone, so a button never moves sideways from its
        // chest.
        at.y += GameView::BesideOthers({at.x - kSize / 2, at.y - kSize + kLower, kSize, kSize});
        // The chest is handed over with the button, and OnButtonTouch gets it back through
        // GetEntityUnder.
        ButtonSystem::DrawGameButton(g, at.x, at.y, kOpen, 0, ButtonIds::Treasure, e);
    }
}

void AreaSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    if (ButtonSystem::GetClicked(e) != ButtonIds::Treasure) return;
    Entity* chest = ButtonSystem::GetEntityUnder(world_, e);
    // The chest may have gone since its button was drawn. Whether it can be opened was settled in
    // DrawTreasureButtons.
    if (IsAlive(chest) && chest->hasTreasure()) OpenTreasure(*chest);
}

void AreaSystem::OpenTreasure(Entity& chest) {
    const TreasureData& data = chest.treasure().GetData();
    auto contents = DrawContents(data);
    AppData::Push(CreateTreasureBoxOpen(data.name, std::queue(std::move(contents))));
    // The position belongs to the chest, so the effect is created before Destroy, which has to
    // stay last.
    const PositionComponent& p = chest.position();
    constexpr int kVanish = 13;
    world_.CreateEffect({p.x, p.y + 20, p.z}, kVanish);
    chest.Destroy();
}

}  // namespace game
