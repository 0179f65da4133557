/*
 * Moves and draws the pictures and numbers that float in front of the world. The table kKinds
 * pairs a step with a look for each effect type, and KindOf picks the row. Update runs the step,
 * which may change frame and position, and then destroys effects whose parent has died.
 * DrawDynamic turns positions into view coordinates, shifts overlapping texts apart and calls the
 * look, which only reads the effect. Init has to run first, because it sets the subset that
 * updating, drawing and searching walk through.
 */
#include "game/view/effect_system.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <vector>

#include "base/deref.h"
#include "base/numbers.h"
#include "game/combat/battle_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/time_units.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"

namespace game {
using namespace AppData;
namespace {

constexpr int kCenter = Graphics::ANCHOR_CENTER, kRight = Graphics::ANCHOR_RIGHT;

// ---- Updating effects

using Step = void (*)(EffectComponent&, PositionComponent&);

void Stay(EffectComponent&, PositionComponent&) {}
void Age(EffectComponent& e, PositionComponent&) { e.frame++; }
// A negative frame serves as a delay: it counts up to 0 first. With maxFrame 3, a start at -2 runs
// -2, -1, 0, 1, 2, 0. The lower bound of 1 keeps a maxFrame of 0 from dividing by zero.
void Repeat(EffectComponent& e, PositionComponent&) {
    if (e.depth) return;  // its sprite is animated with the world
    e.frame = e.frame < 0 ? e.frame + 1 : (e.frame + 1) % std::max(e.maxFrame, 1);
}
void Rise(EffectComponent& e, PositionComponent& at) { at.y++, e.frame++; }
// The eased value is a speed, not a height: y gains about 5 at first and less and less within ten
// frames, then the text rests where it arrived.
void Hop(EffectComponent& e, PositionComponent& at) {
    at.y += float(Graph::Easing(5, 0, 10, e.frame, 80)), e.frame++;
}
// Sets y from the frame, where Rise and Hop add to it, so the y given at creation is lost. It goes
// from 48 at frame 0 to 85 at frame 20.
void Emerge(EffectComponent& e, PositionComponent& at) {
    at.y = float(Easing::BackOut(0, 37, 20, e.frame) + 48), e.frame++;
}

// ---- Drawing effects

struct Shown {
    Graphics& g;
    const Entity& entity;
    const EffectComponent& effect;
    const SebComponent& seb;
    int x, y;  // in the view

    ResourceManager& Set() const { return Deref(GetResourceManager(seb.res)); }
};
using Look = void (*)(const Shown&);

// While this object exists, all drawing is transparent.
class Fade {
  public:
    // New pixels get the weight strength and those below get the rest of 255: 255 draws solid, 0
    // leaves the picture as it was. Values outside that range would make a weight negative.
    Fade(Graphics& g, int strength) : g_(g) {
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
    }
    // Copies are forbidden because each would pop once more. Modes pushed while this object exists
    // must be popped before it ends.
    ~Fade() { g_.PopRenderMode(); }
    Fade(const Fade&) = delete;

  private:
    Graphics& g_;
};

// Fades out in the last ten frames
int Tail(const EffectComponent& e) {
    // With a maxFrame of 40, frame 30 gives step 0 and so 255, and frame 40 gives step 10 and so
    // 0. Earlier steps are negative and leave the effect solid.
    return Graph::Easing(255, 0, 10, e.frame - e.maxFrame + 10, 100);
}

void DrawNumber(const Shown& s, std::string_view text, bool sign, int scale = 100, int dy = 0) {
    DrawNumImage(s.g, text, s.seb.id, s.x, s.y + dy,
                 {.anchor = kCenter, .scale = scale, .sign = sign});
}

void DrawNormal(const Shown& s) {
    // Negative frames are the delay that Repeat counts through. Effects with depth would appear
    // twice, since the renderer of the world draws them.
    if (s.effect.frame >= 0 && !s.effect.depth)
        DrawSprite(s.g, s.Set(), s.seb.id, s.x, s.y,
                   {.frame = s.effect.frame, .scale = s.effect.scale});
}

void DrawDamage(const Shown& s) {
    constexpr int kShake[] = {-12, 10, -8, 6, -4, 2};
    int f = s.effect.frame;
    int shake = f >= 0 && f < int(std::size(kShake)) ? kShake[f] : 0;
    // Grows from 50 towards 200 percent in frames 0 to 2, then shrinks to 100 over five frames.
    // The second part starts at the 200 where the first one ends, so the size does not jump.
    int size = f < 3 ? Graph::Easing(50, 200, 3, f, 100) : Graph::Easing(200, 100, 5, f - 3, 80);
    Fade fade(s.g, Tail(s.effect));
    DrawNumber(s, std::to_string(s.effect.value1), true, size * s.effect.scale / 100, shake);
}

void DrawRecovery(const Shown& s) {
    int size = Graph::Easing(200, 100, 10, s.effect.frame, 80);
    Fade fade(s.g, Tail(s.effect));
    DrawNumber(s, std::to_string(s.effect.value1), true, size * s.effect.scale / 100);
}

void DrawTime(const Shown& s) {
    constexpr int kMinute = Lib::SecToFrame(60), kSecond = Lib::SecToFrame(1);
    // value1 counts frames. An amount worth 95 seconds gives 1 minute and 95 - 60 = 35 seconds,
    // shown as 1:35. Division drops fractions, so the last second shows as 0.
    int left = s.effect.value1, minutes = left / kMinute, seconds = left / kSecond - minutes * 60;
    std::string text =
        minutes == 0 ? std::to_string(seconds) : fmt::format("{}:{:02}", minutes, seconds);
    // White digits need a dark ground: people also fall in the mist and on sand.
    constexpr int kHigh = 9;
    // Leaves one pixel of ground on either side of the digits. kHigh equals the line of 9 that
    // DrawDynamic uses for times, so stacked grounds touch without overlapping; change both
    // together.
    int width = GetNumImageWidth(Sprites(), text, RESCOM_SEB_NUM_S_02) + 2;
    Lib::FillAlpha(s.g, Lib::BLACK, s.x - width / 2, s.y - 1, width, kHigh, 176);
    DrawNumImage(s.g, text, RESCOM_SEB_NUM_S_02, s.x, s.y, {.anchor = kCenter, .sign = false});
}

void DrawPlainNumber(const Shown& s) { DrawNumber(s, std::to_string(s.effect.value1), false); }

void DrawLevelUp(const Shown& s) {
    if (!IsAlive(s.effect.parent)) return;
    Pos parent = ToScreenPos(s.effect.parent, true);
    const Parameter* parameter = Param::Get(s.effect.parent, s.effect.value1);
    EffectSystem::DrawLevelUpEffect(s.g, parent.x - 30, parent.y - 55, s.effect.frame,
                                    s.effect.value1, parameter ? parameter->level() : 1);
}

void DrawJumpingNumber(const Shown& s) {
    Fade fade(s.g, Tail(s.effect));
    DrawNumImage(s.g, s.Set(), std::to_string(s.effect.value1), s.seb.id, s.x, s.y,
                 {.anchor = kCenter});
}

void DrawWarehouse(const Shown& s) {
    constexpr int kBalloon = 100;  // in the set game
    const MapChipData* chip = Data::mapChipData.Find(s.effect.value1);
    const WarehouseData* store =
        chip ? Data::warehouseData.Find(chip->facilityData().dataId) : nullptr;
    int y = s.y + s.effect.frame / 10 % 2;
    if (!store || !IsInOffscreen(s.x - 24, y - 45, 48, 40)) return;
    DrawSprite(s.g, Sprites(RSRES_GAME), kBalloon, s.x, y - 5);
    TextLayout::Draw(s.g, fmt::format("<pic={}>", Param::PicKeys[store->materialType]), s.x - 20,
                     y - 36, ColorBlack, kTopLeft);
    s.g.PushFont(10);
    s.g.DrawString("上限", s.x - 6, y - 35, kTopLeft, ColorBlack);
    s.g.PopFont();
    // The capacity counts per cell: 50 on a chip of 2 by 2 cells shows +200.
    DrawNumImage(s.g, fmt::format("+{}", store->capacity * chip->unitWidth * chip->unitHeight),
                 RESCOM_SEB_NUM_BLUE, s.x, y - 23, {.anchor = kCenter});
}

void DrawStamina(const Shown& s) {
    std::string number = std::to_string(s.effect.value1);
    int width = GetNumImageWidth(Sprites(), number, RESCOM_SEB_NUM_BLUE) + 16;
    if (!IsInOffscreen(s.x - width / 2, s.y, width, 12)) return;
    Fade fade(s.g, Graph::Easing(255, 0, 10, s.effect.frame - 30, 80));
    Sprites(RSRES_EFFECT).DrawSeb(s.g, s.x - width / 2 + 7, s.y + 5, RESEFFECT_SEB_STAMINA, 0);
    DrawNumImage(s.g, number, RESCOM_SEB_NUM_BLUE, s.x + width / 2, s.y, {.anchor = kRight});
}

// A gain: its icon and the number.
template <auto DrawThing>
void DrawGain(const Shown& s) {
    // Look is a plain function pointer, so the thing to draw arrives as a template argument and
    // not as a captured value. value1 is the amount, value2 the id for the icon.
    if (!IsInOffscreen(s.x - 15, s.y, 30, 12)) return;
    EffectSystem::DrawIconAndNum(s.g, s.x, s.y, s.effect.value1, s.effect.frame,
                                 [&](int x, int y) { DrawThing(s.g, x, y, s.effect.value2); });
}
template <auto& table, auto DrawRecord>
void Icon(Graphics& g, int x, int y, int id) {
    if (const auto* record = table.Find(id)) DrawRecord(g, x, y, *record, kTopLeft, 100);
}
void PointIcon(Graphics& g, int x, int y, int id) {
    DrawSprite(g, Sprites(), RESCOM_SEB_POINTS, x, y, {.frame = id});
}

// Draws a man and a woman with this job
void JobIcon(Graphics& g, int x, int y, int id) {
    const JobData* job = Data::jobData.Find(id);
    if (!job) return;
    DrawHuman(g, *job, 0, x + 11, y + 11, {.seb = Pose::STANDS});
    DrawHuman(g, *job, 1, x + 26, y + 11, {.seb = Pose::STANDS});
}
void CollectionIcon(Graphics& g, int x, int y, int id) {
    if (auto* exhibit = Data::collectionData.Find(id)) DrawCollectionIcon(g, x, y, *exhibit);
}

// An expanding ring
void DrawHowan(const Shown& s) {
    Rect r = GetSpriteRect(s.Set(), s.seb.id, s.effect.frame);
    if (!IsInOffscreen(s.x + r.x, s.y + r.y, r.width, r.height)) return;
    int length = s.effect.maxFrame, frame = s.effect.frame;
    // BackOut runs past its target before it settles, here below 0, which Fade cannot use as a
    // weight. The scale passes 400 at the same time, when the ring is already invisible.
    Fade fade(s.g, std::clamp(Easing::BackOut(255, 0, length, frame), 0, 255));
    DrawSprite(s.g, s.Set(), s.seb.id, s.x, s.y,
               {.frame = frame,
                .scale = ToInt(Easing::BackOut(100.0f, 400.0f, float(length), float(frame))),
                .anchor = kMiddle});
}

// "Miss" falls down, hits jump up.
void DrawAttackWord(const Shown& s) {
    constexpr int kMiss = 0, kCritical = 4;
    int word = s.effect.value1;
    float frame = float(s.effect.frame);
    // Word 0 starts in place and ends 10 pixels lower; words 1 to 4 start 10 lower and end in
    // place. Other words keep still.
    int dy = word == kMiss                       ? int(Easing::ElasticOut(0, 10, 15, frame))
             : word > kMiss && word <= kCritical ? int(Easing::ElasticOut(10, 0, 15, frame))
                                                 : 0;
    DrawSprite(s.g, Sprites(RSRES_GAME), s.seb.id, s.x, s.y + dy,
               {.frame = word, .layer = s.seb.layer(), .anchor = kMiddle});
}

// In a fight with many people a plate would hide them, so only the name is drawn.
void DrawSkill(const Shown& s) {
    const SkillData* skill = Data::skillData.Find(s.effect.value1);
    if (!skill) return;
    int frame = s.effect.frame, y = s.y + Graph::Easing(0, -5, 5, frame, 80);
    int strength = Graph::Easing(0, 255, 5, frame, 80);
    Fade fade(s.g, strength);
    if (!s.entity.world().findSystem<BattleSystem>())
        DrawSprite(s.g, Sprites(RSRES_GAME), s.seb.id, s.x, y,
                   {.frame = s.effect.value2, .anchor = kCenter});
    s.g.PushFont(9);
    // value2 has two uses: it is the frame of the plate and it picks the colour of the name.
    s.g.SetColor(s.effect.value2 ? ColorWhite : ColorYellow);
    s.g.DrawStringBold(LT(skill->name) + "!", s.x, y + 11, ColorBlack, kMiddle);
    s.g.PopFont();
}

void DrawTrail(const Shown& s) {
    // value1 and value2 hold the far end in world coordinates, while s.x and s.y are already in
    // the view. With the camera at 300, a value1 of 340 becomes 40.
    const PositionComponent& camera = Deref(s.entity.world().camera()).position();
    int alpha = Graph::Easing(128, 0, s.effect.maxFrame, s.effect.frame, -100);
    s.g.DrawLine(s.x, s.y, float(s.effect.value1) - camera.x, float(s.effect.value2) - camera.y, 2,
                 Rgb(255, 255, 255, alpha));
}

void DrawEquipLevelUp(const Shown& s) {
    if (!IsInOffscreen(&s.entity, kMiddle)) return;
    Fade fade(s.g, Graph::Easing(255, 0, s.effect.maxFrame, s.effect.frame, -100));
    DrawSprite(s.g, Sprites(), s.seb.id, s.x, s.y, {.frame = s.effect.frame, .anchor = kMiddle});
}

// The effect of a building on its neighbours: first its kind, then its value.
void DrawAround(const Shown& s) {
    using Around = FacilityData::AroundEffect;
    if (s.effect.frame < 0 || !IsInOffscreen(&s.entity, kCenter)) return;
    // value1 packs two numbers, the category above the lower 16 bits and the parameter in them:
    // 131077 is 2 * 65536 + 5, so category 2 and parameter 5. Whoever creates the effect must pack
    // them this way.
    int category = s.effect.value1 >> 16, parameter = s.effect.value1 & 0xFFFF;
    ResourceManager& game = Sprites(RSRES_GAME);
    DrawSprite(s.g, game, RESGAME_SEB_AROUND_BALLOON, s.x, s.y, {.anchor = kCenter});
    s.g.PushFont(8);
    s.g.SetColor(ColorBlack);
    float y = float(s.y + 19);
    // Emerge takes 20 frames, so the name shows while the balloon moves and the value once it has
    // arrived.
    if (s.effect.frame < 20) {
        s.g.DrawString(LT(Around::GetCategoryName(category)), s.x, y, kMiddle);
    } else {
        std::string amount = LT(Around::GetCategoryValueFormat(category), s.effect.value2);
        if (category == Around::CategoryExp) {
            // The icon takes 14 pixels of the centred line. A text 20 wide gives a half of 17: the
            // icon goes to x - 17 and the text fills x - 3 to x + 17.
            int half = (s.g.StringWidth(amount) + 14) / 2;
            DrawParameterIcon(s.g, s.x - half, s.y + 13, parameter, false);
            s.g.DrawString(amount, s.x + half, y, kRight | Graphics::ANCHOR_MIDDLE);
        } else {
            s.g.DrawString(amount, s.x, y, kMiddle);
        }
    }
    s.g.PopFont();
}

// Index: type
struct Kind {
    Step step;
    Look draw;
};
// The type of an effect is its row number, so the rows must keep the order of the TYPE constants
// in EffectComponent.
constexpr Kind kKinds[] = {
    {Repeat, DrawNormal},
    {Rise, DrawDamage},
    {Stay, DrawTime},
    {Stay, DrawPlainNumber},
    {Age, DrawLevelUp},
    {Age, DrawJumpingNumber},
    {Age, DrawWarehouse},
    {Hop, DrawStamina},
    {Hop, DrawGain<PointIcon>},
    {Hop, DrawGain<Icon<Data::equipData, DrawEquipIcon>>},
    {Hop, DrawGain<Icon<Data::mapChipData, DrawMapChipIcon>>},
    {Age, DrawHowan},
    {Age, DrawAttackWord},
    {Hop, DrawGain<Icon<Data::itemData, DrawItemIcon>>},
    {Hop, DrawGain<Icon<Data::valuableData, DrawValuable>>},
    {Age, DrawSkill},
    {Hop, DrawGain<Icon<Data::skillData, DrawSkillIcon>>},
    {Age, DrawTrail},
    {Rise, DrawEquipLevelUp},
    {Rise, DrawRecovery},
    {Hop, DrawGain<JobIcon>},
    {Hop, DrawGain<CollectionIcon>},
    {Emerge, DrawAround},
};
// Catches a missing or surplus row, but not two rows that changed places, because it compares
// nothing but the count.
static_assert(std::size(kKinds) == EffectComponent::TYPE_AROUND_EFFECT + 1);

// The times of people who lie in the same place are drawn below each other, and so are the names of
// skills that neighbours use.
void PlaceBelowOthers(Pos& text, int width, int line, std::vector<Pos>& others) {
    auto covers = [&](Pos other) {
        return std::abs(other.x - text.x) < width && std::abs(other.y - text.y) < line;
    };
    // Moving below one text can land on another, so the search starts over after each move. With a
    // line of 9 and texts at 100 and 108, one at 102 goes to 109, which 108 still covers, and then
    // to 117. Each move increases y, so the loop ends.
    for (auto other = std::ranges::find_if(others, covers); other != others.end();
         other = std::ranges::find_if(others, covers))
        text.y = other->y + line;
    others.push_back(text);
}

const Kind& KindOf(const EffectComponent& effect) {
    // A type outside the table must not index it. Such effects stand still and show value1 as a
    // time, but DrawDynamic compares the raw type and does not stack them with the real times.
    bool known = effect.type >= 0 && effect.type < int(std::size(kKinds));
    return kKinds[known ? effect.type : EffectComponent::TYPE_TIME];
}

}  // namespace

void EffectSystem::Init(World& world) {
    subset_ = &world.GetSubSet(Filter::And(ComponentType::Effect).Nor(ComponentType::Depth));
}

void EffectSystem::Update(int) {
    Entities gone;
    for (Entity& entity : *subset_) {
        EffectComponent& effect = entity.effect();
        // Destroying the effect here could change the subset while the loop walks through it, so
        // it is noted and destroyed afterwards. It still gets its step. Effects without a parent
        // are left alone.
        if (effect.parent && !IsAlive(effect.parent)) gone.push_back(&entity);
        KindOf(effect).step(effect, entity.position());
    }
    for (Entity* entity : gone) entity->Destroy();
}

void EffectSystem::DrawDynamic(Graphics& g) {
    const auto* caves = world().findSystem<DungeonConquestSystem>();
    std::vector<Pos> times, skills;
    for (Entity& entity : *subset_) {
        Pos at = ToScreenPos(&entity, true);
        const EffectComponent& effect = entity.effect();
        if (effect.type == EffectComponent::TYPE_TIME) {
            // Comes before the test for the window, so a hidden time still takes its line and the
            // visible ones keep their places.
            PlaceBelowOthers(at, 26, 9, times);
            if (caves && caves->IsBehindWindow(at)) continue;
        }
        if (effect.type == EffectComponent::TYPE_SKILL_BALLOON)
            PlaceBelowOthers(at, 80, 11, skills);
        KindOf(effect).draw({g, entity, effect, entity.seb(), at.x, at.y});
    }
}

Entities EffectSystem::SearchEffects(const Entity* parent) const {
    Entities found;
    for (Entity& entity : *subset_)
        if (entity.effect().parent == parent) found.push_back(&entity);
    return found;
}

void EffectSystem::RemoveEffects(const Entity* parent) {
    // SearchEffects returns a list of its own, so destroying does not disturb this loop. A null
    // parent selects the effects that have none.
    for (Entity* entity : SearchEffects(parent)) entity->Destroy();
}

void EffectSystem::DrawLevelUpEffect(Graphics& g, int x, int y, int frame, int paramId,
                                     int newLevel) {
    constexpr int kTurns = 4;  // the frame that shows the new level
    ResourceManager& game = Sprites(RSRES_GAME);
    game.DrawSeb(g, x, y, RESGAME_SEB_LEVEL_UP, frame);
    const Seb& badge = Deref(game.seb[RESGAME_SEB_LEVEL_UP].get());
    // The icon and the number follow the badge as it moves, by the shift of its sprite in this
    // frame. After the end of the animation the last frame's shift stays in use.
    if (auto sprite = badge.GetSprite(std::min(frame, badge.GetMaxFrame() - 1), 0))
        x += sprite->transX, y += sprite->transY;
    DrawParameterIcon(g, x + 8, y + 18, paramId);
    bool turned = frame >= kTurns;
    // For a new level of 7, frames 0 to 3 show 6 in blue and later frames 7 in gold.
    DrawNumImage(g, turned ? newLevel : newLevel - 1,
                 turned ? RESCOM_SEB_NUM_GOLD : RESCOM_SEB_NUM_BLUE, x + 35, y + 21,
                 {.anchor = Graphics::ANCHOR_LEFT, .sign = false});
}

void EffectSystem::DrawIconAndNum(Graphics& g, int x, int y, int num, int effectFrame,
                                  const std::function<void(int x, int y)>& drawIcon) {
    std::string number = std::to_string(num);
    int width = GetNumImageWidth(Sprites(), number, RESCOM_SEB_NUM_BLUE) + 16;
    // Solid up to frame 30, gone at 40. It covers drawIcon too, which must therefore leave the
    // render modes as it found them.
    Fade fade(g, Graph::Easing(255, 0, 10, effectFrame - 30, 80));
    drawIcon(x - width / 2, y);
    DrawNumImage(g, number, RESCOM_SEB_NUM_BLUE, x + width / 2, y + 1, {.anchor = kRight});
}

}  // namespace game
