#include <algorithm>

#include "game/ai/treasure.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "language/language.h"

// What chests and eggs on the ground answer to a touch.
namespace game {
namespace {

// Why a chest that lies in this town is not put away, with <0> for the town's name
const char* WhyItLies(const Entity& town) {
    const auto& stores = town.world().system<WarehouseSystem>();
    if (stores.SearchEmptyWarehousePosition(&town, Param::Treasure)) return nullptr;
    const char* why = WhyChestsWait(town);
    return why ? why : "<0> 宝箱置き場が足りません";
}

// Whether somebody explores around it, and will come past
bool IsLookedFor(const Entity& chest) {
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
    bool isLoose = chest.hasGatherable() && chest.gatherable().isFree() && !chest.hasInvisible();
    const char* hint = nullptr;
    if (!chest.treasure().isOpenable && chest.treasure().GetData().isSpecial())
        hint = chest.world().system<TownSystem>().towns().empty()
                   ? "近くに街ができると、<br>この宝箱を開けられます。"
                   : "だれかを派遣して見つけると、<br>この宝箱を開けられます。";
    else if (isLoose && !town)
        hint = "ここにだれかを派遣すると、<br>この宝箱を持ち帰ります。";
    if (hint && IsLookedFor(chest)) {
        Answer(chest, Language::LT("すでに調査中です"));
        return true;
    }
    if (hint) {
        auto& info = chest.world().system<InfoSystem>();
        info.AddPopupBar(info.CreateAssistCommentBar(Language::LT(hint)));
        return true;
    }
    if (chest.hasGatherable() && !isLoose && !chest.hasInvisible() &&
        !IsAlive(chest.position().parent)) {
        Answer(chest, Language::LT("だれかが取りに向かっています"));
        return true;
    }
    if (!isLoose) return false;
    const char* why = WhyItLies(*town);
    Answer(chest, why ? Language::LT(why, town->town().name)
                      : Language::LT("そのうち、宝箱置き場に運ばれます"));
    return true;
}

// An egg lies where it fell until a town has room for it.
bool TellWhyItLies(const Entity& egg) {
    if (egg.hasInvisible() || !egg.hasGatherable() || !egg.gatherable().isFree()) return false;
    const auto& stores = egg.world().system<WarehouseSystem>();
    for (const Entity* town : egg.world().system<TownSystem>().towns())
        if (stores.SearchEmptyWarehousePosition(town, Param::Egg)) return false;
    Answer(egg, Language::LT("タマゴの巣箱が足りません"));
    return true;
}

}  // namespace

bool AreaSystem::CanOpen(const Entity& chest) {
    return chest.treasure().GetData().isSpecial() && chest.treasure().isOpenable;
}

// Returns whether there is a chest that opens, or a chest or an egg about which there is something
// to tell.
bool AreaSystem::AnswerAtChest(const Vector2D<int>& point) {
    auto isTouched = [&](const Entity& e) {
        constexpr Rect kPicture{-16, -28, 32, 36};
        if (MapHideSystem::Covers(e)) return false;
        const PositionComponent& at = e.position();
        return kPicture.Contains(point.x - int(at.x - at.z), point.y - int((at.x + at.z) / 2));
    };
    for (Entity& e : world_.GetSubSet(ComponentType::Treasure)) {
        if (!isTouched(e)) continue;
        if (CanOpen(e)) return OpenTreasure(e), true;
        if (TellWhoIsNeededFor(e)) return true;
    }
    for (const Entity& e : world_.GetSubSet(ComponentType::Egg))
        if (isTouched(e) && TellWhyItLies(e)) return true;
    return false;
}

void AreaSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    if (ButtonSystem::GetClicked(e) != ButtonIds::Treasure) return;
    Entity* chest = ButtonSystem::GetEntityUnder(world_, e);
    if (IsAlive(chest) && chest->hasTreasure()) OpenTreasure(*chest);
}

void AreaSystem::OpenTreasure(Entity& chest) {
    const TreasureData& data = chest.treasure().GetData();
    auto contents = DrawContents(data);
    AppData::Push(CreateTreasureBoxOpen(data.name, std::queue(std::move(contents))));
    const PositionComponent& p = chest.position();
    world_.CreateEffect({p.x, p.y + 20, p.z}, EffectIds::PUFF);
    chest.Destroy();
}

}  // namespace game
