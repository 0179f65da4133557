/*
 * Holds the one list of component types from which enums, tables and methods are generated.
 * GAME_COMPONENTS calls the macro X once for each row, so its user defines X, expands the list and
 * undefines X again. The enum, the names and the function table in component_table.cpp come from
 * the same rows, so a type has the same index in each of them. A new row also needs a struct whose
 * name is the first column followed by Component, such as PositionComponent for Position, with a
 * Saved method for both reading and writing.
 */
#pragma once

// All types of components: constant, accessor, presence test, and the ending of `Add…` and
// `Remove…`.
// The position of a row is its number in saves and filters, so new rows must come last.
#define GAME_COMPONENTS(X)                                                   \
    X(Position, position, hasPosition, Position)                             \
    X(Speed, speed, hasSpeed, Speed)                                         \
    X(Seb, seb, hasSeb, Seb)                                                 \
    X(Camera, camera, hasCamera, Camera)                                     \
    X(Depth, depth, hasDepth, Depth)                                         \
    X(Cell, cell, hasCell, Cell)                                             \
    X(Color, color, hasColor, Color)                                         \
    X(Image, image, hasImage, Image)                                         \
    X(Visible, visible, hasVisible, Visible)                                 \
    X(Equip, equip, hasEquip, Equip)                                         \
    X(Stock, stock, hasStock, Stock)                                         \
    X(MapChip, mapChip, hasMapChip, MapChip)                                 \
    X(Animation, animation, hasAnimation, Animation)                         \
    X(Map, map, hasMap, Map)                                                 \
    X(Direction, direction, hasDirection, Direction)                         \
    X(SyncAnimation, syncAnimation, hasSyncAnimation, SyncAnimation)         \
    X(Land, land, hasLand, Land)                                             \
    X(Resident, resident, hasResident, Resident)                             \
    X(Human, human, hasHuman, Human)                                         \
    X(ModifyAnimation, modifyAnimation, hasModifyAnimation, ModifyAnimation) \
    X(Monster, monster, hasMonster, Monster)                                 \
    X(Button, button, hasButton, Button)                                     \
    X(MapChipRect, mapChipRect, hasMapChipRect, MapChipRect)                 \
    X(Town, town, hasTown, town)                                             \
    X(Construction, construction, hasConstruction, Construction)             \
    X(Queue, queue, hasQueue, Queue)                                         \
    X(Fukidashi, fukidashi, hasFukidashi, Fukidashi)                         \
    X(Gauge, gauge, hasGauge, Gauge)                                         \
    X(AI, ai, hasAI, AI)                                                     \
    X(Material, material, hasMaterial, Material)                             \
    X(Invisible, invisible, hasInvisible, Invisible)                         \
    X(Product, product, hasProduct, Product)                                 \
    X(Garbage, garbage, hasGarbage, Garbage)                                 \
    X(Parameter, parameter, hasParameter, Parameter)                         \
    X(Block, block, hasBlock, Block)                                         \
    X(Area, area, hasArea, Area)                                             \
    X(Enemy, enemy, hasEnemy, Enemy)                                         \
    X(Battle, battle, hasbattle, Battle)                                     \
    X(Effect, effect, hasEffect, Effect)                                     \
    X(Projectile, projectile, hasProjectile, Projectile)                     \
    X(Ostrel, ostrel, hasOstrel, Ostrel)                                     \
    X(Visitor, visitor, hasVisitor, Visitor)                                 \
    X(Mining, mining, hasMining, Mining)                                     \
    X(Facility, facility, hasFacility, facility)                             \
    X(Treasure, treasure, hasTreasure, Treasure)                             \
    X(Trigger, trigger, hasTrigger, Trigger)                                 \
    X(Attack, attack, hasAttack, Attack)                                     \
    X(Gatherable, gatherable, hasGatherable, Gatherable)                     \
    X(OwnerPlayer, ownerPlayer, hasOwnerPlayer, OwnerPlayer)                 \
    X(Ally, ally, hasAlly, Ally)                                             \
    X(Egg, egg, hasEgg, Egg)                                                 \
    X(Skill, skill, hasSkill, Skill)

namespace game::ComponentType {

// Only the first column is used, and the dots take the other three. Numbers start at 0: Position
// is 0, Speed is 1, and Skill in the last row is 51. Counts comes after it and is therefore 52,
// the number of types, and it grows with each new row. MakeSlots in component_slots.h uses it as
// the size of its table, and keeps slot numbers in an int8_t, so they must stay below 128.
#define X(type, ...) type,
// The enum is unscoped, so its constants become int without a cast when they are used as indexes.
// The namespace keeps short names such as Map and Cell apart from others.
enum Id : int { GAME_COMPONENTS(X) Counts };
#undef X

// The # turns the constant into a string, so the entry at index Cell is the text Cell. Counts has
// no entry, so an index must be below it.
#define X(type, ...) #type,
inline constexpr const char* Names[] = {GAME_COMPONENTS(X)};
#undef X

}  // namespace game::ComponentType
