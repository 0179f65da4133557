/*
 * Builds the entities for effects, projectiles, gadgets, gauges, balloons and buttons by chaining
 * components onto a new entity, and returns a reference so that the caller can add more. The short
 * forms fill in a description and pass it to the general ones. What follows another entity stores
 * a plain pointer to it, so the target has to exist when the call is made. Gauges and balloons
 * start with an empty position and are handed to their system once before they are returned.
 */
#include "game/view/effect_factories.h"

#include "game/data/balloon_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/attack_component.h"
#include "game/ecs/components/button_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/fukidashi_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/world.h"
#include "game/view/effect_ids.h"
#include "game/view/fukidashi_system.h"
#include "game/view/gauge_system.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
using namespace AppData;
namespace {

CellComponent CellOf(Spot at) { return {.xi = at.cell().x, .yi = at.cell().y}; }
// Frames count from 0, so a seb with 12 frames gives 11. An unknown set or id gives 0 instead of
// failing, which also covers negative ids.
int LastFrame(int res, int id) {
    const ResourceManager* set = GetResourceManager(res);
    bool known = set && id >= 0 && id < int(set->seb.size()) && set->seb[id];
    return known ? set->seb[id]->GetMaxFrame() - 1 : 0;
}

}  // namespace

Entity& World::CreateEffect(const NewEffect& e) {
    // A given maxFrame wins. A loop keeps its value even if it is 0; only a single run without one
    // takes the length from the seb.
    int maxFrame = e.maxFrame || e.loop ? e.maxFrame : LastFrame(e.res, e.seb);
    Entity& effect = (e.loop ? CreateEntity() : CreatePicture())
                         .AddEffect({.type = e.type,
                                     .value1 = e.value1,
                                     .value2 = e.value2,
                                     .depth = e.depth,
                                     .frame = e.frame,
                                     .maxFrame = maxFrame,
                                     .parent = e.parent,
                                     .scale = e.scale})
                         .AddPosition({.x = e.at.x, .y = e.at.y, .z = e.at.z})
                         .AddSpeed({})
                         .AddSeb({.res = e.res, .id = e.seb, .frame = e.frame});
    // Without the depth flag the effect gets neither a cell nor a depth component, so code that
    // needs them must not expect them on every effect.
    if (e.depth) effect.AddCell(CellOf(e.at)).AddDepth({.extra = 40});
    // The garbage component gets the same last frame as the effect. A loop gets none, so whoever
    // creates one has to end it.
    if (!e.loop) effect.AddGarbage({.frame = maxFrame});
    // The picture is looked up in the same resource set as the seb.
    if (e.img != -1) effect.AddImage({.texIds = {e.img}, .resIds = {e.res}});
    if (e.anim) effect.AddAnimation({});
    return effect;
}

// The id serves twice: it is the number of the picture, and EffectIds derives the seb from it. The
// resource set stays at the default of NewEffect.
Entity& World::CreateEffect(Spot at, int effectId, bool loop, int scale) {
    return CreateEffect({.at = at,
                         .seb = EffectIds::SebId(effectId),
                         .img = effectId,
                         .depth = true,
                         .loop = loop,
                         .anim = true,
                         .scale = scale});
}

// Speed starts at its defaults and no garbage component is added, so the caller sets the flight
// and its end.
Entity& World::CreateProjectile(Spot at, int sebId, int imgId) {
    return CreatePicture()
        .AddPosition({.x = at.x, .y = at.y, .z = at.z})
        .AddCell(CellOf(at))
        .AddSpeed({})
        .AddSeb({.res = RSRES_EFFECT, .id = sebId})
        .AddImage({.texIds = {imgId}, .resIds = {-1}})
        .AddDepth({});
}

// The attack keeps only the id of the skill, not a reference to the data.
Entity& World::CreateProjectile(Spot at, const SkillData& skill) {
    return CreateProjectile(at, skill.seb, skill.img).AddAttack({.skillDataId = skill.id});
}

// The parent needs a position, a cell and a depth, as all three are read here. Position and cell
// are copies from this moment; the offset and the parent pointer are stored beside them. The extra
// depth is 10 more than that of the parent, so 40 becomes 50.
Entity& World::CreateGadget(Entity& parent, const NewGadget& g) {
    const PositionComponent& at = parent.position();
    Entity& gadget = CreateEntity()
                         .AddPosition({.x = at.x,
                                       .y = at.y,
                                       .z = at.z,
                                       .offsetX = g.offset.x,
                                       .offsetY = g.offset.y,
                                       .offsetZ = g.offset.z,
                                       .parent = &parent})
                         .AddSpeed({})
                         .AddCell({.xi = parent.cell().xi, .yi = parent.cell().yi})
                         .AddDepth({.extra = parent.depth().extra + 10})
                         .AddSeb({.res = g.res, .id = g.seb, .frame = g.frame});
    if (g.anim) gadget.AddAnimation({});
    return gadget;
}

Entity& World::CreateGauge(Entity& target, const NewGauge& g) {
    // The type is the row of a table with three offsets, so it must be a valid gauge type. The
    // balloon below uses fukiType in the same way.
    const int(&offset)[3] = GaugeComponent::DEFUALT_OFFSET[g.type];
    Entity& gauge = CreatePicture()
                        .AddGauge({.gaugeType = g.type,
                                   .fromPt = g.from,
                                   .toPt = g.to,
                                   .maxPt = g.most,
                                   .frameMax = g.maxFrame,
                                   .offX = offset[0],
                                   .offY = offset[1],
                                   .offZ = offset[2],
                                   .flag = g.flag,
                                   .option = g.option,
                                   .option2 = g.option2,
                                   .parent = &target})
                        .AddPosition({})
                        .AddSeb({.res = RSRES_GAUGE})
                        .AddImage({.texIds = {g.img},
                                   .resIds = {RSRES_GAUGE},
                                   .texUList = {0, 0},
                                   .texVList = {0, 0},
                                   .texWList = {0, 0},
                                   .texHList = {0, 0}})
                        .AddCell({.xi = target.cell().xi, .yi = target.cell().yi})
                        .AddDepth({.extra = 10000});
    // Must come last, since the position, the cell and the texture lists it may work on have to be
    // attached before.
    GaugeSystem::updateDispInfo(gauge);
    return gauge;
}

Entity& World::CreateFukidashi(Entity& target, int fukiType, BalloonFlags flag, int maxFrame) {
    // There may be no line for these flags; the balloon is then still created, with data id 0.
    const BalloonData* line = BalloonData::GetRandData(flag);
    const int(&offset)[3] = FukidashiComponent::DEFUALT_OFFSET[fukiType];
    Entity& balloon = CreatePicture()
                          .AddFukidashi({.dataId = line ? line->id : 0,
                                         .type = fukiType,
                                         .frameMax = maxFrame,
                                         .offX = offset[0],
                                         .offY = offset[1],
                                         .offZ = offset[2],
                                         .parent = &target})
                          .AddPosition({})
                          .AddSeb({.res = -1, .id = 3});
    FukidashiSystem::updateDispInfo(balloon);
    return balloon;
}

// Position values come in as whole numbers and are turned into floats. The parent and its offsets
// are only stored here and do not change the starting position.
Entity& World::CreateButton(const NewButton& b) {
    // Runs before the new button exists, otherwise the search could find the new one. It removes
    // the first button with the same value and stops, so further ones with that value would stay.
    if (b.uniqueValue)
        for (Entity& other : GetSubSet(ComponentType::Button))
            if (other.button().value == b.value) {
                other.Destroy();
                break;
            }
    return CreateEntity()
        .AddPosition({.x = float(b.x), .y = float(b.y)})
        .AddSeb({.res = b.res, .id = b.seb, .frame = b.frame})
        .AddButton({.id = b.id,
                    .value = b.value,
                    .dynamic = b.dynamic,
                    .autoDestroy = b.autoDestroy,
                    .scale = b.scale,
                    .text = b.text,
                    .textOffsetX = b.textOffsetX,
                    .textOffsetY = b.textOffsetY,
                    .parent = b.parent,
                    .offsetX = b.offsetX,
                    .offsetY = b.offsetY});
}

}  // namespace game
