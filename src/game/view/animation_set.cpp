/*
 * Turns the behaviour of a person or monster into a sprite id and, for people, into the layers of
 * pictures that go with it. ChangeAnimation is the centre: it looks up the first sprite of the
 * behaviour, lets Adjust swap it for tiredness, running or riding, picks the resource set and then
 * writes the components. The sprite id carries state that other functions read back: its remainder
 * by 4 is the direction, and its group of four leads back to the behaviour. The layers of a person
 * are therefore refreshed after the id is set.
 */
#include "game/view/animation_set.h"

#include <algorithm>

#include "base/dir.h"
#include "base/random.h"
#include "game/ai/define.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/vehicle_data.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/view/human_resource_set.h"
#include "game/view/sprites.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game::AnimationSet {

namespace {

struct HumanBehavior {
    Behavior behavior;
    int seb;  // for a character that faces up
    HumanResourceSet::Type resourceSet = HumanResourceSet::TYPE_NORMAL;
};
// Indexed directly by Behavior, so the rows must keep the order of the enum. Each number starts a
// group of four sprites and has to be a multiple of 4, because the direction is added to it and
// later recovered with % 4. Some behaviours own further groups behind their first: cooking starts
// at 204 and uses 208 and 212 as well.
constexpr HumanBehavior kHuman[] = {
    {BEHAVIOR_WAIT, 0},
    {BEHAVIOR_WALK, 4},
    {BEHAVIOR_EQUIP_WALK, 8},
    {BEHAVIOR_EQUIP_WAIT, 12},
    {BEHAVIOR_ATTACK, 16},
    {BEHAVIOR_LIFT, 20, HumanResourceSet::TYPE_LIFT},
    {BEHAVIOR_SLEEP, 24, HumanResourceSet::TYPE_SLEEP},
    {BEHAVIOR_DOWN, 28},
    {BEHAVIOR_BANZAI, 36},
    {BEHAVIOR_ATTACK_SPEAR, 72, HumanResourceSet::TYPE_SPEAR},
    {BEHAVIOR_ATTACK_GUN, 56, HumanResourceSet::TYPE_GUN},
    {BEHAVIOR_ATTACK_BOW, 68, HumanResourceSet::TYPE_BOW},
    {BEHAVIOR_EQUIP_TORCH, 92},
    {BEHAVIOR_HORSE_WALK, 60, HumanResourceSet::TYPE_HORSE},
    {BEHAVIOR_RESCUE_WALK, 108, HumanResourceSet::TYPE_RESCUE},
    {BEHAVIOR_TIRED_WALK, 104, HumanResourceSet::TYPE_TIRED},
    {BEHAVIOR_ATTACK_SCOOP, 96, HumanResourceSet::TYPE_SPEAR},
    {BEHAVIOR_EQUIP_CLIMB, 116},
    {BEHAVIOR_EQUIP_LOOKOUT, 124, HumanResourceSet::TYPE_LOOKOUT},
    {BEHAVIOR_EQUIP_LOOKOUT_SLEEP, 140, HumanResourceSet::TYPE_LOOKOUT},
    {BEHAVIOR_CART, 76, HumanResourceSet::TYPE_CART},
    {BEHAVIOR_CART_LOAD, 80, HumanResourceSet::TYPE_CART_LOAD},
    {BEHAVIOR_EQUIP_POW, 144, HumanResourceSet::TYPE_POW},
    {BEHAVIOR_HAND, 40},
    {BEHAVIOR_LIFT_PRODUCT, 152, HumanResourceSet::TYPE_LIFT_PRODUCT},
    {BEHAVIOR_LIFT_ANIMAL, 172, HumanResourceSet::TYPE_LIFT_ANIMAL},
    {BEHAVIOR_WHEELBARROW, 176, HumanResourceSet::TYPE_WHEELBARROW},
    {BEHAVIOR_WHEELBARROW_LOAD, 180, HumanResourceSet::TYPE_WHEELBARROW_LOAD},
    {BEHAVIOR_EQUIP_SIT, 44, HumanResourceSet::TYPE_SIT},
    {BEHAVIOR_BREEDING, 184},
    {BEHAVIOR_DAMAGE, 188},
    {BEHAVIOR_ATTACK_MAGIC, 48},
    {BEHAVIOR_TIRED_WAIT, 192, HumanResourceSet::TYPE_TIRED},
    {BEHAVIOR_EQUIP_DASH, 196},
    {BEHAVIOR_BATH, 52, HumanResourceSet::TYPE_BATH},
    {BEHAVIOR_TALK, 200},
    {BEHAVIOR_COOKING, 204, HumanResourceSet::TYPE_COOKING},
    {BEHAVIOR_EQUIP_LEVELING, 224, HumanResourceSet::TYPE_LEVELING},
    {BEHAVIOR_HORSE_WALK_LOAD, 112, HumanResourceSet::TYPE_HORSE_LOAD},
    {BEHAVIOR_FISHING_START, 244},
    {BEHAVIOR_FISHING_WAIT, 248},
    {BEHAVIOR_FISHING_CAUGHT, 252},
    {BEHAVIOR_FISHING_DRAW, 256},
};
// Checked while compiling: a behaviour that is added, removed or moved in the enum without the
// same change in the table stops the build instead of shifting the sprites of others.
constexpr bool InOrder() {
    for (size_t i = 0; i < std::size(kHuman); i++)
        if (kHuman[i].behavior != Behavior(i)) return false;
    return std::size(kHuman) == BEHAVIOR_END;
}
static_assert(InOrder());

constexpr int kMonsterAttack = 16;  // the other monster sprites are 0 to 3

// The integer division comes first, so sizes 0 to 2 give 0 and sizes 3 to 5 give 4. A monster of
// size 3 thus waits at sprite 4 and attacks at 16 + 4 = 20.
int SizeOffset(int size) { return size / 3 * 4; }  // giants have sprites of their own

// Replaces a behaviour if the character rides, is tired or runs.
int Adjust(Entity& entity, HumanComponent& human, int behavior, int& seb) {
    // Tiredness is tested before running, so a tired character in EQUIP_WALK gets TIRED_WALK even
    // if it should dash. Plain WALK and WAIT have no tired form here.
    bool tired = Param::GetRate(&entity, Param::HP) <= Define::TIRED_WALK_HP_RATE_THRESHOLD;
    if (tired && behavior == BEHAVIOR_EQUIP_WAIT)
        behavior = BEHAVIOR_TIRED_WAIT;
    else if (tired && behavior == BEHAVIOR_EQUIP_WALK)
        behavior = BEHAVIOR_TIRED_WALK;
    else if ((behavior == BEHAVIOR_WALK || behavior == BEHAVIOR_EQUIP_WALK) &&
             human.Check(HumanComponent::FLAG_DASH | HumanComponent::FLAG_DASH_ALWAYS))
        behavior = BEHAVIOR_EQUIP_DASH;
    seb = kHuman[behavior].seb;
    List<int>& imgs = human.imgIds;
    // Tested after the replacements above, so that a tired or running rider still ends up on the
    // horse.
    bool walks = behavior == BEHAVIOR_WALK || behavior == BEHAVIOR_EQUIP_WALK ||
                 behavior == BEHAVIOR_LIFT || behavior == BEHAVIOR_TIRED_WALK ||
                 behavior == BEHAVIOR_EQUIP_DASH;
    if (human.Check(HumanComponent::FLAG_HORSE) && walks) {
        bool loaded = behavior == BEHAVIOR_LIFT;
        behavior = loaded ? BEHAVIOR_HORSE_WALK_LOAD : BEHAVIOR_HORSE_WALK;
        seb = kHuman[behavior].seb;
        // Picture 0 and the sprite from the table serve as the fallback if the entity has no AI or
        // its vehicle id finds no data. Riders return early, so their eyes, body and gadget stay
        // as they were.
        imgs[HumanComponent::IMG_VEHICLE] = 0;
        const AIComponent* ai = entity.findAI();
        const VehicleData* vehicle =
            ai ? Data::vehicleData.Find(ai->bi.GetInt(BKI::VEHICLE_DATA_ID, -1)) : nullptr;
        if (vehicle) {
            seb = loaded ? vehicle->sebLoad : vehicle->seb;
            imgs[HumanComponent::IMG_VEHICLE] = vehicle->img;
        }
        return behavior;
    }
    constexpr int kTiredEyes = 6, kOwnEyes = -1;  // kOwnEyes: those of the pose
    imgs[HumanComponent::IMG_EYE] = human.Check(HumanComponent::FLAG_POW) ? kTiredEyes : kOwnEyes;
    switch (behavior) {
        case BEHAVIOR_TIRED_WALK:
        case BEHAVIOR_TIRED_WAIT:
            imgs[HumanComponent::IMG_GADGET] = 3;
            imgs[HumanComponent::IMG_BODY] = 0;
            imgs[HumanComponent::IMG_EYE] = kTiredEyes;
            break;
        case BEHAVIOR_EQUIP_POW:
            imgs[HumanComponent::IMG_BODY] = 1;
            break;
        case BEHAVIOR_BATH:
            imgs[HumanComponent::IMG_BODY] = 4;
            break;
        default:
            // Puts the clothes of the job back, so that the special body of a bath or a tired pose
            // does not outlast it.
            imgs[HumanComponent::IMG_BODY] = human.job().imgBodys[human.gender];
    }
    return behavior;
}

// For these behaviours ChangeAnimation leaves the vehicle layer alone. Adjust fills that layer
// only for the two horse behaviours; carts and wheelbarrows keep the picture that is already set.
bool KeepsVehicle(int behavior) {
    return behavior == BEHAVIOR_HORSE_WALK || behavior == BEHAVIOR_HORSE_WALK_LOAD ||
           behavior == BEHAVIOR_CART || behavior == BEHAVIOR_CART_LOAD ||
           behavior == BEHAVIOR_WHEELBARROW || behavior == BEHAVIOR_WHEELBARROW_LOAD;
}

}  // namespace

// For humans the behaviour is used as an index without a check, so it must lie below BEHAVIOR_END
// and not be negative. Monsters share one group for everything except the attack.
int GetSebId(Type type, int behavior, int size) {
    int seb = type == TYPE_HUMAN            ? kHuman[behavior].seb
              : behavior == BEHAVIOR_ATTACK ? kMonsterAttack
                                            : 0;
    return seb + SizeOffset(size);
}

int GetBehaviorBySebId(Type type, int sebId, int size) {
    // Removes the size and the direction: for a monster of size 3, sprite 21 gives (21 - 4) / 4 *
    // 4 = 16, the attack. The search takes the first behaviour that fits, so any other monster
    // group 0 is reported as BEHAVIOR_WAIT. The extra groups of lookout and cooking are not in the
    // table and give −1.
    int group = (sebId - SizeOffset(size)) / 4 * 4;
    for (int behavior = 0; behavior < BEHAVIOR_END; behavior++)
        if (GetSebId(type, behavior) == group) return behavior;
    return -1;
}

int GetHumanResourceSetType(int behavior) {
    return behavior >= 0 && behavior < BEHAVIOR_END ? kHuman[behavior].resourceSet
                                                    : HumanResourceSet::TYPE_NORMAL;
}

// The resource sets of the layers are saved. Types with equal sets have equal pictures, too.
void RecallAnimType(Entity& entity) {
    HumanComponent& human = entity.human();
    // Front and back must both match, and the first match wins. If none does, animType keeps its
    // value.
    for (int type = 0; type < HumanResourceSet::TYPE_END; type++)
        if (std::ranges::equal(human.frontResIds, HumanResourceSet::FRONT_RES_IDS[type]) &&
            std::ranges::equal(human.backResIds, HumanResourceSet::BACK_RES_IDS[type])) {
            human.animType = type;
            return;
        }
}

// Prepares both sides at once, with DOWN standing for the front and UP for the back. A later turn
// then needs only ShowSide, which picks between the finished lists.
void SetHumanImgs(Entity& entity) {
    HumanComponent& human = entity.human();
    SetImgIds(human.frontImgIds, human.animType, human.imgIds, Dir::DOWN);
    SetImgIds(human.backImgIds, human.animType, human.imgIds, Dir::UP);
    ShowSide(entity);
}

void ShowSide(Entity& person) {
    const SebComponent* sprite = person.findSeb();
    ImageComponent* image = person.findImage();
    if (!sprite || !image) return;
    const HumanComponent& human = person.human();
    // Groups start at multiples of 4, so the remainder is the direction: sprite 6 is walking, 4,
    // in direction 2.
    int dir = sprite->id % 4;
    bool front = dir == Dir::RIGHT || dir == Dir::DOWN;
    image->resIds = front ? human.frontResIds : human.backResIds;
    image->texIds = front ? human.frontImgIds : human.backImgIds;
}

void SetImgIds(LayerList& imgIds, int set, const List<int>& imgs, int dir) {
    bool front = dir == Dir::RIGHT || dir == Dir::DOWN;
    imgIds = HumanResourceSet::Dress(
        front ? HumanResourceSet::FRONT_IMG_IDS[set] : HumanResourceSet::BACK_IMG_IDS[set], imgs);
}

void ChangeAnimation(Entity& entity, int behavior, bool playsOnce) {
    SebComponent* sprite = entity.findSeb();
    HumanComponent* human = entity.findHuman();
    MonsterComponent* monster = entity.findMonster();
    if (!sprite || (!human && !monster)) return;
    Type type = human ? TYPE_HUMAN : TYPE_MONSTER;
    int size = human ? 0 : monster->data().size;
    int seb = GetSebId(type, behavior, size);
    if (human) {
        behavior = Adjust(entity, *human, behavior, seb);
        // Has to follow Adjust, which may have turned a walk into a ride.
        if (!KeepsVehicle(behavior)) human->imgIds[HumanComponent::IMG_VEHICLE] = -2;
        if (behavior == BEHAVIOR_EQUIP_LOOKOUT || behavior == BEHAVIOR_EQUIP_LOOKOUT_SLEEP)
            human->imgIds[HumanComponent::IMG_GADGET] = RESGADGET_IMG_SPYGLASS;
        if (behavior == BEHAVIOR_EQUIP_LOOKOUT) seb += 4 * Random::Rand(4);
        if (behavior == BEHAVIOR_COOKING) {
            // One draw decides both sprite and gadget, so that they show the same pot: 2 gives
            // sprite 204 + 8 = 212 and gadget 8.
            int pot = Random::Rand(3);
            seb += 4 * pot;
            human->imgIds[HumanComponent::IMG_GADGET] = 6 + pot;
        }
        // Uses the behaviour after Adjust, so a rider gets the resources for horses. The type and
        // both resource lists must be in place before SetHumanImgs reads them below.
        human->animType = GetHumanResourceSetType(behavior);
        const auto& front = HumanResourceSet::FRONT_RES_IDS[human->animType];
        const auto& back = HumanResourceSet::BACK_RES_IDS[human->animType];
        human->frontResIds.assign(std::begin(front), std::end(front));
        human->backResIds.assign(std::begin(back), std::end(back));
    }
    // Must run before the sprite id is overwritten, since the old id tells which behaviour to
    // return to. A second one-off animation during the first keeps the stored behaviour, so the
    // character does not return to the first one-off. A lasting animation clears it.
    if (AnimationComponent* animation = entity.findAnimation()) {
        if (!playsOnce)
            animation->backupBehavior = -1;
        else if (animation->backupBehavior == -1)
            animation->backupBehavior = GetBehaviorBySebId(type, sprite->id, size);
    }
    // Without a direction component the character faces up, direction 0.
    sprite->id = seb + (entity.hasDirection() ? entity.direction().dir : 0);
    sprite->frame = 0;
    // Comes after the new sprite id, because ShowSide reads the direction from it.
    if (human) SetHumanImgs(entity);
}

void Show(Entity& entity, int behavior) {
    const SebComponent* sprite = entity.findSeb();
    Type type = entity.hasHuman() ? TYPE_HUMAN : TYPE_MONSTER;
    // The direction is ignored in the comparison, so a turned character does not start again.
    // Without a sprite, ChangeAnimation does nothing.
    if (!sprite || GetBehaviorBySebId(type, sprite->id) != behavior)
        ChangeAnimation(entity, behavior, false);
}

// Measures the first sprite of the group, whatever the direction, and leaves out the replacements
// of Adjust. The result is 1 if the sprite component, its resources or the animation itself is
// absent.
int GetLength(const Entity& entity, int behavior) {
    const SebComponent* sprite = entity.findSeb();
    const ResourceManager* set = sprite ? AppData::GetResourceManager(sprite->res) : nullptr;
    int seb = GetSebId(entity.hasHuman() ? TYPE_HUMAN : TYPE_MONSTER, behavior);
    return set && set->seb[seb] ? set->seb[seb]->GetMaxFrame() : 1;
}

}  // namespace game::AnimationSet
