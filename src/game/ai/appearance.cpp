/*
 * Keeps pictures in step with what characters hold and stand on, and draws the marks and gauges
 * above them. The image numbers of a person are stored in HumanComponent, and each change is
 * compared with the stored number first, so the layers are rebuilt only when something differs.
 * The AI calls these functions when a state or cell changes; drawing happens separately and
 * changes no character.
 */
#include <algorithm>

#include "game/ai/ai_system.h"
#include "game/combat/fighter_system.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/data/equip_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/terrain_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/view/animation_set.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "graphics/resource_manager.h"

// Pictures of what people hold, and of their feet on different ground.
namespace game {
namespace {

void TakeInHand(Entity& e, int slot, const EquipData* equip) {
    // -2 is stored for an empty hand.
    AISystem::ChangeLayer(e, slot, equip ? equip->img : -2);
}

const MapChipData* GroundOf(const Entity& e) {
    return e.world().system<MapSystem>().RecordAt(At(e));
}

// `sets` and `images` run in parallel: the place of the shoe set in the first list is the place of
// its image in the second. Without a shoe set nothing changes.
void PutOn(const LayerList& sets, LayerList& images, int shoes) {
    auto layer = std::ranges::find(sets, AppData::RSRES_SHOES);
    if (layer != sets.end()) images[layer - sets.begin()] = shoes;
}

}  // namespace

void AISystem::ChangeLayer(Entity& e, int slot, int image) {
    // exchange stores the new number and returns the old one, so repeated calls with the same
    // image cost almost nothing.
    if (std::exchange(e.human().imgIds[slot], image) != image) AnimationSet::SetHumanImgs(e);
}
void AISystem::ChangeWeaponImage(Entity& e, const EquipData* weapon) {
    TakeInHand(e, HumanComponent::IMG_WEAPON, weapon);
}
void AISystem::ChangeShieldImage(Entity& e, const EquipData* shield) {
    TakeInHand(e, HumanComponent::IMG_SHIELD, shield);
}
void AISystem::ShowWornEquipment(Entity& e) {
    const EquipComponent* worn = e.findEquip();
    // Somebody without an EquipComponent gets both hands emptied, which also removes a tool shown
    // by the last state.
    ChangeWeaponImage(e, worn ? worn->weapon() : nullptr);
    ChangeShieldImage(e, worn ? worn->shield() : nullptr);
}

void AISystem::ChangeShoesImage(Entity& e) {
    const MapChipData* ground = GroundOf(e);
    HumanComponent* human = e.findHuman();
    if (!ground || !human) return;
    const TerrainData& terrain = ground->terrainData();
    int shoes = terrain.type != -1 ? terrain.shoesImg : -2;
    // Walking on over the same kind of ground ends here. Otherwise only the shoe layer is replaced
    // on both sides, without building the whole person again.
    if (std::exchange(human->imgIds[HumanComponent::IMG_SHOES], shoes) == shoes) return;
    PutOn(human->frontResIds, human->frontImgIds, shoes);
    PutOn(human->backResIds, human->backImgIds, shoes);
    AnimationSet::ShowSide(e);
}

// Over water a shadow is smaller than the monster.
void AISystem::ChangeShadowImage(Entity& e) {
    const MapChipData* ground = GroundOf(e);
    if (!ground || !e.hasMonster()) return;
    int size = e.monster().data().size;
    bool large = size == MonsterData::SIZE_XL;
    // A log bridge counts as firm ground even where the terrain type is 0.
    bool firm =
        ground->terrainData().type != 0 || ground->category == MapChipData::CATEGORY_LOG_BRIDGE;
    // The ids lie in blocks of four, one id per direction: an XL monster over water with direction
    // 2 gets 8 + 4 + 2 = 14. On firm ground the size itself is the texture number; over water it
    // is 5 for XL and 4 for the others.
    e.seb().id = (firm ? 0 : 8) + (large ? 4 : 0) + e.direction().dir;
    e.image().texIds[0] = firm ? size : large ? 5 : 4;
}

// People who hurry carry a mark, which blinks before it ends. Fighters have gauges.
void AISystem::DrawDynamic(Graphics& g) {
    constexpr int kEnds = 60, kMark = 159, kCentred = 2, kAbove = 57, kInParty = 24;
    int hurry = AppData::Saved(AppData::SAVEI_RESIDENT_SPEED_UP_EFFECT_FRAMES);
    // Above 60 the mark is steady. From 60 down it is drawn at even counts only, so it shows at
    // 60, is hidden at 59, and is gone at 0.
    if (hurry > kEnds || (hurry > 0 && hurry % 2 == 0))
        for (Entity& e : world().GetSubSet(ComponentType::Resident)) {
            if (e.hasInvisible() || Param::GetValue(&e, Param::HP) < 1) continue;
            const PositionComponent& p = e.position();
            Pos at = AppData::ToScreenPos(world(), p.x, p.y + kAbove, p.z, true);
            // Raised by 24 for people on a conquest.
            if (e.human().Check(HumanComponent::FLAG_CONQUEST)) at.y -= kInParty;
            if (AppData::IsInOffscreen(at.x - 16, at.y, 32, 32))
                Sprites(AppData::RSRES_GAME).DrawSebAnchor(g, at.x, at.y, kMark, kCentred);
        }
    for (Entity& e : *characters_) {
        // People and monsters number their states separately, so the battle state has to be chosen
        // by kind before comparing.
        int fights = e.hasHuman()     ? int(HumanComponent::STATE_BATTLE)
                     : e.hasMonster() ? int(MonsterComponent::STATE_BATTLE)
                                      : -1;
        if (e.ai().state != fights) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (AppData::IsInOffscreen(at.x - 9, at.y + 1, 18, 3))
            FighterSystem::DrawGauges(g, at.x, at.y + 1, e);
    }
}

}  // namespace game
