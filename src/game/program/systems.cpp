/*
 * Decides which systems a world gets and in which order. Each kind of world has a constant table
 * with one row per system, and CreateSystems picks the table by the name of the world. The system
 * manager of the world then adds the rows from top to bottom. The two battle worlds are adjusted
 * after that, because their cell and render systems must exist before their rules can be replaced.
 * A new system needs its header here and a row in the table of each world that uses it.
 */
#include "game/program/systems.h"

#include "game/ai/ai_system.h"
#include "game/ai/move_system.h"
#include "game/ai/rotate_system.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/battle_system.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/defeat_bonus_system.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/exp_system.h"
#include "game/combat/expedition_battle_system.h"
#include "game/combat/fighter_system.h"
#include "game/combat/guerrilla_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/combat/monster_system.h"
#include "game/combat/projectile_physics_system.h"
#include "game/combat/projectile_system.h"
#include "game/combat/skill_system.h"
#include "game/debug/astar_visualize_system.h"
#include "game/debug/debug_visualize_system.h"
#include "game/economy/facility_system.h"
#include "game/economy/farming_system.h"
#include "game/economy/garbage_system.h"
#include "game/economy/item_system.h"
#include "game/economy/material_system.h"
#include "game/economy/mining_system.h"
#include "game/economy/queue_system.h"
#include "game/economy/research_system.h"
#include "game/economy/stamina_system.h"
#include "game/economy/stock_system.h"
#include "game/economy/survey_system.h"
#include "game/economy/upgrade_system.h"
#include "game/economy/valuable_system.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/system_row.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/fence_place_system.h"
#include "game/map/fence_remove_system.h"
#include "game/map/grow_system.h"
#include "game/map/height_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_chip_color_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/map/replace_system.h"
#include "game/map/territory_system.h"
#include "game/map/town_nature_system.h"
#include "game/map/trigger_system.h"
#include "game/map/wall_place_system.h"
#include "game/map/wall_remove_system.h"
#include "game/program/patch_system.h"
#include "game/progress/bonus_button_system.h"
#include "game/progress/event_system.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/gacha_system.h"
#include "game/progress/high_speed_mode_system.h"
#include "game/progress/mission_system.h"
#include "game/progress/pvp_battle_system.h"
#include "game/progress/trophy_system.h"
#include "game/progress/tutorial_system.h"
#include "game/town/animal_system.h"
#include "game/town/around_effect_system.h"
#include "game/town/block_system.h"
#include "game/town/coin_system.h"
#include "game/town/egg_system.h"
#include "game/town/inherit_system.h"
#include "game/town/land_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/owner_player_system.h"
#include "game/town/relocation_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/animation_system.h"
#include "game/view/button_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/camera_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/effect_system.h"
#include "game/view/fukidashi_system.h"
#include "game/view/gauge_system.h"
#include "game/view/info_system.h"
#include "game/view/lighting_system.h"
#include "game/view/menu_system.h"
#include "game/view/modify_animatin_system.h"
#include "game/view/render_system.h"
#include "game/view/shortcut_system.h"
#include "game/view/status_render_system.h"
#include "game/view/sub_menu_system.h"
#include "game/view/town_area_render_system.h"

namespace game {
namespace {

// The rows of the town. The place of a row is its turn, so a new system belongs where its turn is
// right and not simply at the end. PatchSystem has to stay last, because it repairs what the
// systems before it have set up when a realm starts. Rows with Off, such as those for placing land
// and chips, are not enabled from the start, so other code has to enable them when they are
// needed. RenderSystem comes after the systems for cells, heights and animation, and before
// gauges, effects and the cursor.
constexpr SystemRow kMain[] = {
    On<EventSystem>,
    Pausable<ResearchSystem>,
    Pausable<SurveySystem>,
    On<CameraSystem>,
    On<TerritorySystem>,
    On<MapSystem>,
    On<MapHideSystem>,
    PausableOnTop<LandSystem>,
    Off<LandPlaceSystem>,
    Off<ChipPlaceSystem>,
    Off<DestructSystem>,
    Off<ChipReplaceSystem>,
    Off<ReplaceSystem>,
    On<FencePlaceSystem>,
    On<FenceRemoveSystem>,
    On<WallPlaceSystem>,
    On<WallRemoveSystem>,
    On<BlockSystem>,
    On<ValuableSystem>,
    Pausable<AISystem>,
    On<SkillSystem>,
    Pausable<ExpSystem>,
    On<OstrelSystem>,
    On<QueueSystem>,
    On<PathFindingSystem>,
    Pausable<ProjectileSystem>,
    On<StockSystem>,
    Pausable<MoveSystem>,
    Pausable<RotateSystem>,
    Pausable<GrowSystem>,
    On<TownSystem>,
    On<TownNatureSystem>,
    Pausable<OwnerPlayerSystem>,
    On<FacilitySystem>,
    On<AroundEffectSystem>,
    On<WarehouseSystem>,
    On<ItemSystem>,
    Pausable<EggSystem>,
    On<MonsterSystem>,
    Pausable<CoinSystem>,
    On<VehicleRentalSystem>,
    Pausable<DungeonConquestSystem>,
    Pausable<BossConquestSystem>,
    Pausable<EnemyBaseSystem>,
    On<AreaSystem>,
    Pausable<ConstructionSystem>,
    Pausable<UpgradeSystem>,
    On<FarmingSystem>,
    Pausable<AnimalSystem>,
    On<MiningSystem>,
    Pausable<VisitorSystem>,
    Pausable<MaterialSystem>,
    On<FukidashiSystem>,
    On<CellSystem>,
    On<HeightSystem>,
    On<ModifyAnimatinSystem>,
    Pausable<AnimationSystem>,
    On<TriggerSystem>,
    On<CellCullingSystem>,
    On<MapChipColorSystem>,
    On<RenderSystem>,
    On<LightingSystem>,
    OnGround<TownAreaRenderSystem>,  // its lines would cross out names and times
    On<DispatchSystem>,
    Off<DispatchAreaSelectSystem>,  // its board lies over the numbers of flags
    On<GaugeSystem>,
    On<EffectSystem>,
    On<CursorRenderSystem>,
    Off<AstarVisualizeSystem>,
    On<InfoSystem>,
    On<ButtonSystem>,
    On<SubMenuSystem>,
    Pausable<MenuSystem>,
    Pausable<TutorialSystem>,
    On<StatusRenderSystem>,
    On<DebugVisualizeSystem>,
    On<GarbageSystem>,
    On<TrophySystem>,
    Pausable<HighSpeedModeSystem>,
    On<ShortcutSystem>,
    Pausable<BonusButtonSystem>,
    On<StaminaSystem>,
    On<FriendCampaignSystem>,
    On<DefeatBonusSystem>,
    Pausable<GachaSystem>,
    Pausable<MissionSystem>,
    On<BattleScoreSystem>,
    Pausable<PvPBattleSystem>,
    On<InheritSystem>,
    On<RelocationSystem>,
    Pausable<GuerrillaSystem>,
    On<CameraScrollSystem>,
    On<LazyEntityCreationSystem>,
    On<PatchSystem>,
};
// The rows of a normal battle. BattleSystem and FighterSystem are not in the table of the town;
// the other systems are, with the same kind of row and in the same relative order. If two of these
// shared rows are swapped in one table, check whether the other tables need the same change.
// CellSystem and RenderSystem must stay in this table, because ApplyBattleRules changes both.
constexpr SystemRow kBattle[] = {
    On<EventSystem>,
    On<CameraSystem>,
    Pausable<BattleSystem>,
    On<FighterSystem>,
    On<SkillSystem>,
    Pausable<ExpSystem>,
    Pausable<ProjectileSystem>,
    Pausable<MoveSystem>,
    Pausable<RotateSystem>,
    On<FukidashiSystem>,
    On<CellSystem>,
    On<HeightSystem>,
    On<ModifyAnimatinSystem>,
    Pausable<AnimationSystem>,
    On<CellCullingSystem>,
    On<MapChipColorSystem>,
    On<RenderSystem>,
    On<LightingSystem>,
    On<GaugeSystem>,
    On<EffectSystem>,
    On<CursorRenderSystem>,
    Off<AstarVisualizeSystem>,
    On<ButtonSystem>,
    On<DebugVisualizeSystem>,
    On<GarbageSystem>,
};
// The rows of an expedition battle, read from left to right and then down. It differs from the
// normal battle in a few places: ExpeditionBattleSystem stands in for BattleSystem and
// FighterSystem, ProjectilePhysicsSystem for ProjectileSystem, and there is no HeightSystem. Code
// that is shared by both battles must not count on these. CellSystem and RenderSystem are needed
// here too.
constexpr SystemRow kExpeditionBattle[] = {
    On<EventSystem>,          On<CameraSystem>,          On<ExpeditionBattleSystem>,
    On<SkillSystem>,          Pausable<ExpSystem>,       Pausable<ProjectilePhysicsSystem>,
    Pausable<MoveSystem>,     Pausable<RotateSystem>,    On<FukidashiSystem>,
    On<CellSystem>,           On<ModifyAnimatinSystem>,  Pausable<AnimationSystem>,
    On<CellCullingSystem>,    On<MapChipColorSystem>,    On<RenderSystem>,
    On<LightingSystem>,       On<GaugeSystem>,           On<EffectSystem>,
    On<CursorRenderSystem>,   Off<AstarVisualizeSystem>, On<ButtonSystem>,
    On<DebugVisualizeSystem>, On<GarbageSystem>,
};
// No system for cells, moving or rendering is added here, so the battle rules cannot be applied to
// this world.
constexpr SystemRow kAirship[] = {
    On<EventSystem>,
    Pausable<MenuSystem>,
};

// Battles have a larger picture and a small map of their own.
void ApplyBattleRules(World& world) {
    // A cell is found by plain division on each axis. With steps of 24, the point x = 50, z = 30
    // lies in the cell 2, 1. Division cuts towards zero, so x from -23 to -1 also gives cell 0,
    // and callers cannot detect a point just outside of the map by its cell. The steps must not be
    // 0.
    world.system<CellSystem>().calcCell = [](int x, int z, int stepX, int stepZ) {
        return Location{x / stepX, z / stepZ};
    };
    // The depth is the plain sum of the position and the two additions; the four unnamed values
    // play no part. A thing at x = 48, y = 0, z = 24 with an extra depth of 0 and an addition of 1
    // gets 73.
    world.system<RenderSystem>().calcDepth = [](int x, int y, int z, int, int, int, int extraDepth,
                                                int add) { return x + y + z + extraDepth + add; };
}

}  // namespace

// The names are compared exactly, and a world with any other name gets no systems from here. A new
// kind of world therefore needs a line here as well as its own table.
void Systems::CreateSystems(World& world) {
    if (world.Name == "Main") return CreateMainSystems(world);
    if (world.Name == "Battle") return CreateBattleSystems(world);
    if (world.Name == "ExpeditionBattle") return CreateExpeditionBattleSystems(world);
    if (world.Name == "Airship") return CreateAirShipSystems(world);
}

void Systems::CreateMainSystems(World& world) { world.systemManager().AddSystems(world, kMain); }
void Systems::CreateBattleSystems(World& world) {
    world.systemManager().AddSystems(world, kBattle);
    // This has to follow AddSystems, because it looks up systems that the table has just added.
    ApplyBattleRules(world);
}
void Systems::CreateExpeditionBattleSystems(World& world) {
    world.systemManager().AddSystems(world, kExpeditionBattle);
    ApplyBattleRules(world);
    // Only this battle is set to the side view. The normal battle shares the rules for cells and
    // depth but leaves the view type as RenderSystem has it.
    world.system<RenderSystem>().viewType = RenderSystem::Side;
}
void Systems::CreateAirShipSystems(World& world) {
    world.systemManager().AddSystems(world, kAirship);
}

}  // namespace game
