#pragma once
#include <cstdint>

#include "base/list.h"
#include "game/ecs/layer_list.h"

namespace game {
class Entity;

// The animations of characters. Each behaviour has four sprites in a row, one for each direction of
// the character.
namespace AnimationSet {

enum Type { TYPE_HUMAN, TYPE_MONSTER };
enum Behavior {
    BEHAVIOR_WAIT,
    BEHAVIOR_WALK,
    BEHAVIOR_EQUIP_WALK,
    BEHAVIOR_EQUIP_WAIT,
    BEHAVIOR_ATTACK,
    BEHAVIOR_LIFT,
    BEHAVIOR_SLEEP,
    BEHAVIOR_DOWN,
    BEHAVIOR_BANZAI,
    BEHAVIOR_ATTACK_SPEAR,
    BEHAVIOR_ATTACK_GUN,
    BEHAVIOR_ATTACK_BOW,
    BEHAVIOR_EQUIP_TORCH,
    BEHAVIOR_HORSE_WALK,
    BEHAVIOR_RESCUE_WALK,
    BEHAVIOR_TIRED_WALK,
    BEHAVIOR_ATTACK_SCOOP,
    BEHAVIOR_EQUIP_CLIMB,
    BEHAVIOR_EQUIP_LOOKOUT,
    BEHAVIOR_EQUIP_LOOKOUT_SLEEP,
    BEHAVIOR_CART,
    BEHAVIOR_CART_LOAD,
    BEHAVIOR_EQUIP_POW,
    BEHAVIOR_HAND,
    BEHAVIOR_LIFT_PRODUCT,
    BEHAVIOR_LIFT_ANIMAL,
    BEHAVIOR_WHEELBARROW,
    BEHAVIOR_WHEELBARROW_LOAD,
    BEHAVIOR_EQUIP_SIT,
    BEHAVIOR_BREEDING,
    BEHAVIOR_DAMAGE,
    BEHAVIOR_ATTACK_MAGIC,
    BEHAVIOR_TIRED_WAIT,
    BEHAVIOR_EQUIP_DASH,
    BEHAVIOR_BATH,
    BEHAVIOR_TALK,
    BEHAVIOR_COOKING,
    BEHAVIOR_EQUIP_LEVELING,
    BEHAVIOR_HORSE_WALK_LOAD,
    BEHAVIOR_FISHING_START,
    BEHAVIOR_FISHING_WAIT,
    BEHAVIOR_FISHING_CAUGHT,
    BEHAVIOR_FISHING_DRAW,
    BEHAVIOR_END
};

int GetSebId(Type type, int behavior, int size = 0);         // for a character that faces up
int GetBehaviorBySebId(Type type, int sebId, int size = 0);  // −1: none
int GetHumanResourceSetType(int behavior);

// With playsOnce the character returns to its last animation.
void ChangeAnimation(Entity& entity, int behavior, bool playsOnce);
void Show(Entity& entity, int behavior);  // does not restart an animation that is already shown
int GetLength(const Entity& entity, int behavior);  // in frames
void RecallAnimType(Entity& entity);                // after loading, because animType is not saved
void SetHumanImgs(Entity& entity);  // call it after a change of clothes or of animType
void ShowSide(Entity& person);      // … of a single picture, or of the direction of the sprite
// Sets the pictures for all layers of a person who faces in this direction (Dir). `set` is a
// HumanResourceSet::Type.
void SetImgIds(LayerList& imgIds, int set, const List<int>& imgs, int dir);

}  // namespace AnimationSet
}  // namespace game
