/*
 * Merges and splits piles, and draws the numbers beside them. PushStock and PopStock are static
 * and change only the entities they are given, while DrawDynamic walks the subset that Init
 * fetched, so Init has to come first. The same drawing pass also calls the warehouses and the
 * coins.
 */
#include "game/economy/stock_system.h"

#include <algorithm>

#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_hide_system.h"
#include "game/town/coin_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"

namespace game {

void StockSystem::Init(World& world) { subset_ = &world.GetSubSet(ComponentType::Stock); }

bool StockSystem::PushStock(Entity& from, Entity* to) {
    if (!to || !to->hasStock() || !from.hasStock()) return false;
    // Moves only what the target has room for. If kMost were 10, pushing 5 onto 8 would move 2,
    // leave 3 in `from` and return false.
    int num = std::min(from.stock().num, StockComponent::kMost - to->stock().num);
    to->stock().num += num;
    if (num < from.stock().num) {
        from.stock().num -= num;
        return false;
    }
    from.Destroy();
    return true;
}

Entity* StockSystem::PopStock(Entity* pile, int num, const std::function<Entity*(int)>& clone) {
    if (!pile || !pile->hasStock()) return nullptr;
    pile->stock().num -= num;
    if (pile->stock().num > 0) return clone(num);
    // The pile itself is handed over here, so it must first leave the parent that holds it.
    if (CellComponent* cell = pile->findCell(); cell && cell->parent)
        CellSystem::RemoveChild(cell->parent, pile);
    return pile;
}

void StockSystem::DrawDynamic(Graphics& g) {
    for (const Entity& e : *subset_) {
        auto [num, anchor] = e.stock();
        if (num < 2 || e.hasInvisible()) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        // The anchor has two uses: it shifts the number off the centre and also aligns its text.
        at.x += anchor & Graphics::ANCHOR_LEFT ? -11 : anchor & Graphics::ANCHOR_RIGHT ? 11 : 0;
        at.y += anchor & Graphics::ANCHOR_TOP ? -10 : anchor & Graphics::ANCHOR_BOTTOM ? 10 : 0;
        if (AppData::IsInOffscreen(at.x, at.y, 20, 10) && !MapHideSystem::Covers(e) &&
            !IsBehindBuilding(world_, At(e), at))
            DrawNumImage(g, num, RESCOM_SEB_NUM_S_01, at.x, at.y,
                         {.anchor = anchor, .sign = false});
    }
    if (auto* stores = world_.findSystem<WarehouseSystem>()) stores->DrawDynamic(g);
    if (auto* coins = world_.findSystem<CoinSystem>(); coins && coins->enabled())
        coins->DrawDynamic(g);
}

}  // namespace game
