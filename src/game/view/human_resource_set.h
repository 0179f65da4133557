#pragma once
#include <cstdint>

#include "base/list.h"
#include "game/ecs/layer_list.h"

namespace game {

// People are drawn with 14 layers. The picture of each layer depends on the person's activity, and
// on whether we see the front or the back. A layer has a resource set and one of the person's own
// pictures (HumanComponent::IMG_…). −2 means that the layer is not drawn.
namespace HumanResourceSet {

enum Type : int {
    TYPE_NORMAL,
    TYPE_LIFT,
    TYPE_SLEEP,
    TYPE_DOWN,
    TYPE_SPEAR,
    TYPE_BOW,
    TYPE_GUN,
    TYPE_HORSE,
    TYPE_RESCUE,
    TYPE_TIRED,
    TYPE_LOOKOUT,
    TYPE_CART,
    TYPE_CART_LOAD,
    TYPE_POW,
    TYPE_LIFT_PRODUCT,
    TYPE_LIFT_ANIMAL,
    TYPE_WHEELBARROW,
    TYPE_WHEELBARROW_LOAD,
    TYPE_SIT,
    TYPE_BATH,
    TYPE_LEVELING,
    TYPE_COOKING,
    TYPE_HORSE_LOAD,
    TYPE_END,
};
using Row = int8_t[14];
extern const Row FRONT_RES_IDS[TYPE_END];
extern const Row FRONT_IMG_IDS[TYPE_END];
extern const Row BACK_RES_IDS[TYPE_END];
extern const Row BACK_IMG_IDS[TYPE_END];

// Fills a row with the pictures of one person.
LayerList Dress(const Row& row, const List<int>& imgIds);

}  // namespace HumanResourceSet
}  // namespace game
