#include "game/view/render_system.h"

#include <algorithm>
#include <iterator>

#include "base/list_util.h"
#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/faults.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_factories.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/town/town_system.h"
#include "game/view/draw_list.h"
#include "game/view/facility_boards.h"
#include "game/view/lighting_system.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {

namespace {

// Flat ground is drawn before everything that stands near it.
bool IsFlat(const MapChipData& data) {
    return data.type == MapChipData::TYPE_TERRAIN ||
           data.type == MapChipData::TYPE_TERRAIN_BOUNDARY ||
           data.type == MapChipData::TYPE_TOWNHALL_BOUNDARY ||
           data.type == MapChipData::TYPE_ROAD || data.flag & MapChipData::FLAG_TOWN_HALL_WAREHOUSE;
}

bool IsStore(const Entity& e) {
    return e.hasMapChip() && e.mapChip().GetData().category == MapChipData::CATEGORY_WAREHOUSE;
}

bool StandsStill(const Entity& e) {
    constexpr uint64_t kMoves =
        uint64_t(1) << ComponentType::SyncAnimation | uint64_t(1) << ComponentType::Animation |
        uint64_t(1) << ComponentType::Speed | uint64_t(1) << ComponentType::ModifyAnimation |
        uint64_t(1) << ComponentType::Construction | uint64_t(1) << ComponentType::Fukidashi |
        uint64_t(1) << ComponentType::Gauge;
    return !(e.components() & kMoves);
}

bool Replace(AppData::ZSortObject& object, const ImageComponent& image, int layer) {
    object.imgRes = image.resIds.OfLayer(layer);
    object.img = image.texIds.OfLayer(layer);
    if (object.imgRes == -2 || object.img == -2) return false;  // hidden
    auto replace = [&](int& value, const auto& values) {
        if (int other = values.OfLayer(layer); other != -1) value = other;
    };
    replace(object.sx, image.texUList), replace(object.sy, image.texVList);
    replace(object.sw, image.texWList), replace(object.sh, image.texHList);
    object.w = object.sw, object.h = object.sh;
    return true;
}

// The blanket over a sleeper is drawn with him, but is as dark as the bed.
const ColorComponent* ColorOfBed(const Entity& sleeper) {
    const Entity* bed = MapSystem::GetMapChip(sleeper.world(), At(sleeper).x, At(sleeper).y, true);
    return IsAlive(bed) ? bed->findColor() : nullptr;
}

void Move(AppData::ZSortObject& object, const ModifyAnimationComponent& m) {
    int w = ToInt(float(object.w) * m.scaleX), h = ToInt(float(object.h) * m.scaleY);
    object.x += ToInt(m.x) + (m.anchor & Graphics::ANCHOR_CENTER ? (object.w - w) / 2 : 0);
    object.y += ToInt(m.y) + object.h - h;
    if (m.anchor & Graphics::ANCHOR_MIDDLE) object.y -= (object.h - h) / 2;
    object.w = w, object.h = h;
    object.angle = m.angle;
    if (m.alpha != 255) object.alpha = 1000 + m.alpha;
}

// In the evening lamps and windows are switched on one after the other. In the morning they are
// switched off in the same way.
bool IsLit(const CellComponent& cell) {
    constexpr int kFirstToLast = 45;  // minutes
    return LightingSystem::IsDark((cell.xi * 7 + cell.yi * 11) % kFirstToLast);
}

// The lights of picture n are in the picture 1000 + n of the same set. Most pictures have none. −1:
// there is no light now.
int PictureOfLights(const Entity& e, const SebComponent& sprite, const ResourceManager& set) {
    constexpr int kLights = 1000;
    if (sprite.res != AppData::RSRES_BUILDING && sprite.res != AppData::RSRES_FURNITURE) return -1;
    size_t picture = size_t(sprite.id + kLights);
    bool shines = picture < set.img.size() && set.img[picture] && e.hasCell() && IsLit(e.cell());
    return shines ? int(picture) : -1;
}

bool IsTrodden(const Entity& e) {
    const MapChipComponent* chip = e.findMapChip();
    return chip && e.hasCell() && chip->GetData().category == MapChipData::CATEGORY_WASTELAND;
}

// The pattern of the ground continues from cell to cell. Each cell shows a part of it.
constexpr int kRepeats = 4;  // REPEAT in content/art/land.py

int PartOfPattern(const CellComponent& cell) {
    return cell.xi % kRepeats + cell.yi % kRepeats * kRepeats;
}

// The x position of the cell's part in the picture. The picture contains the whole pattern, or one
// cell that is used everywhere.
int PartOfGround(const CellComponent& cell, int picture, int cellWidth) {
    const auto& grounds = Sprites(AppData::RSRES_CHIP).img;
    bool isPattern = picture >= 0 && size_t(picture) < grounds.size() && grounds[picture] &&
                     grounds[picture]->GetWidth() == cellWidth * kRepeats * kRepeats;
    return isPattern ? PartOfPattern(cell) * cellWidth : 0;
}

// The ground between the patches is the original one.
int PictureOfFormerGround(const Entity& e) {
    constexpr int kTurf = 10;
    auto* map = e.world().findSystem<MapSystem>();
    auto former =
        map ? map->GetDefaultMapChipData(e.cell().xi, e.cell().yi) : MapSystem::DefaultChip{};
    bool isLand = former.dataId != -1 && former.texId != -1 &&
                  Data::mapChipData.Get(former.dataId).category != MapChipData::CATEGORY_WATER;
    return isLand ? former.texId : kTurf;
}

// The light on the ground around a lamp. It is drawn over flat things and under all standing ones.
void InsertLamplight(const Entity& lamp, const MapComponent& map, Pos point, int depth,
                     AppData::ZSortType type) {
    constexpr int kLamplight = 169, kReach = 3, kStrength = 3000 + 55;  // cells; see ZSortObject
    const MapChipRectComponent* area = lamp.findMapChipRect();
    int back = area ? (area->width + area->height - 2) * map.stepX / 4 : 0;
    AppData::InsertZSortObject({.res = AppData::RSRES_GAME,
                                .seb = kLamplight,
                                .x = point.x,
                                .y = point.y - back,
                                .depth = depth / 2 + kReach * map.width * 100 / 2,
                                .alpha = kStrength},
                               type);
}

// For instance behind a counter. Whoever lies in a bed or sits on a chair is in its middle.
bool StandsBehind(const PositionComponent& feet, const MapChipRectComponent& area,
                  const MapComponent& map) {
    constexpr int kLeast = 5;
    int middleX = (2 * area.xi + area.width - 1) * map.stepX / 2;
    int middleZ = (2 * area.yi + area.height - 1) * map.stepZ / 2;
    return ToInt(feet.x) - middleX + ToInt(feet.z) - middleZ < -kLeast;
}

// For instance on a bench or the ladder of a tower that was turned away, or before the mouth of
// such a hut
bool IsAtBackOf(const Rect& area, const PositionComponent& feet, const MapComponent& map) {
    constexpr int kEdge = 11;  // the middle of a cell is at 12
    int left = ToInt(feet.x) - area.x * map.stepX + map.stepX / 2;
    int back = ToInt(feet.z) - area.y * map.stepZ + map.stepZ / 2;
    return std::min(left, back) < kEdge;
}

// People and monsters cross lakes on foot. The shore in front of them is dry.
bool Wades(const Entity& e, const MapComponent& map) {
    constexpr int kShore = 7;
    const PositionComponent& feet = e.position();
    if (!e.hasAI() || ToInt(feet.y) > 0) return false;
    for (int right : {0, kShore})
        for (int front : {0, kShore}) {
            int xi = (ToInt(feet.x) + map.stepX / 2 + right) / map.stepX;
            int yi = (ToInt(feet.z) + map.stepZ / 2 + front) / map.stepZ;
            const Entity* chip = MapSystem::GetMapChip(map, xi, yi, true);
            if (!IsAlive(chip) || !chip->hasMapChip() ||
                chip->mapChip().GetData().category != MapChipData::CATEGORY_WATER)
                return false;
        }
    return true;
}

// False: nothing of this piece is above the water.
bool Submerge(AppData::ZSortObject& o, const Sprite& sprite, int surface) {
    constexpr int kDepth = 6;
    o.y += kDepth;
    int below = std::max(o.y + sprite.transY + o.h - surface, 0);
    if (below >= o.h) return false;
    o.sh -= below * o.sh / o.h;
    o.h -= below;
    return true;
}

void InsertStrips(AppData::ZSortObject o, const Sprite& sprite, const MapChipRectComponent& area,
                  const MapComponent& map, const auto& insert) {
    int x = o.x, sx = o.sx, depth = o.depth, step = map.stepX;
    int n = std::min(area.width + area.height, (sprite.w + step - 1) / step);
    o.w = o.sw = step;
    o.sy = 0;
    for (int c = 0; c < n; c++) {
        o.x = x + step * c;
        if (!AppData::IsInOffscreen(o.x + sprite.transX, o.y + sprite.transY, step, o.h)) continue;
        o.sx = sx + step * (sprite.reverseU ? n - 1 - c : c);
        o.depth = depth - RenderSystem::StripBehind(area, map, c);
        insert(o);
    }
}

}  // namespace

int RenderSystem::StripBehind(const MapChipRectComponent& area, const MapComponent& map,
                              int strip) {
    return 100 * (strip < area.width ? area.width - 1 - strip : (strip - area.width) * map.width);
}

bool RenderSystem::Shines(const Entity& e) {
    const SebComponent* sprite = e.findSeb();
    const ResourceManager* set = sprite ? AppData::GetResourceManager(sprite->res) : nullptr;
    return set && PictureOfLights(e, *sprite, *set) >= 0;
}

void RenderSystem::Init(World& world) { map_ = world.findMap(); }

void RenderSystem::LateUpdate() {
    Entities hidden;
    if (const auto* moving = world().findSystem<ChipReplaceSystem>())
        hidden = moving->behindGhost();
    if (const auto* placing = world().findSystem<ChipPlaceSystem>())
        std::ranges::copy(placing->behindGhost(), std::back_inserter(hidden));
    for (Entity* entity : world().visibleEntities()) try {
            if (Contains(hidden, entity)) continue;
            InsertZSortObject(*entity);
            if (entity->hasFacility()) DrawLocks(*entity);
            if (entity->hasResident()) TownSystem::DrawRescueMark(*entity);
        } catch (const std::exception& e) {  // all others are still drawn
            Faults::Report(fmt::format("[RenderSystem] Error entity ID : {}", entity->id()), e);
        }
}

void RenderSystem::UpdateDepth(Entity& e) const {
    const CellComponent* cell = e.findCell();
    DepthComponent* depth = e.findDepth();
    if (!cell || !depth || !map_) return;
    const PositionComponent& p = e.position();
    int xi = cell->xi, yi = cell->yi, add = 0;
    if (e.hasSpeed()) {  // the depth depends on the feet; what is in a building is in front of it
        int step = e.hasAI() ? 4 : 0;  // a loose chest does not reach into the next cell
        xi = (ToInt(p.x) + map_->stepX / 2 + step) / map_->stepX;
        yi = (ToInt(p.z) + map_->stepZ / 2 + step) / map_->stepZ;
        const Entity* store = cell->parent;
        bool isStored = store && (e.hasGatherable() || IsStore(*store));
        if (!isStored) store = nullptr;
        const Entity* building = store ? store : MapSystem::GetMapChipBuild(*map_, xi, yi);
        if (const auto* area = building ? building->findMapChipRect() : nullptr) {
            bool isFurniture = building->mapChip().GetData().type == MapChipData::TYPE_FURNITURE;
            if (isFurniture && e.hasAI() && StandsBehind(p, *area, *map_)) {
                constexpr int kBody = 13;  // layers; the floor lies below them
                depth->depth = building->depth().depth - kBody;
                return;
            }
            bool isHouse = building->mapChip().GetData().type == MapChipData::TYPE_BUILDING;
            if (isHouse && !store && e.hasAI() && IsAtBackOf(area->ToRect(), p, *map_)) {
                constexpr int kBehind = 50;  // … and still before the next building
                int strips = std::max(StripBehind(*area, *map_, 0),
                                      StripBehind(*area, *map_, area->width + area->height - 1));
                depth->depth = building->depth().depth - strips - kBehind;
                return;
            }
            xi = area->xi + area->width - 1, yi = area->yi + area->height - 1;
            // The wall or fence in front hides the foot of a bed, and what lies on open ground.
            bool isOpen = building->mapChip().GetData().layer == MapChipData::LAYER_BOTTOM;
            add = isFurniture || store || isOpen ? 50 : 100;
        }
    }
    if (add == 0 && !e.hasMapChip()) {
        // The mist must not hide the feet, but where it ends, others stand in front.
        constexpr int kBillow = 4;  // rows that the mist of a cell covers
        // A boss is seen whole, also if the mist begins before him.
        bool isBoss = e.hasMonster() && e.monster().Check(MonsterComponent::FLAG_BOSS);
        int rows = 0;
        for (int row = 0; row < kBillow; row++) {
            if (MapHideSystem::GetSmoke(MapSystem::GetMapChip(*map_, xi + row, yi + row, false)))
                rows = row + 1;
            else if (!isBoss)
                break;
        }
        add = rows * map_->width * 100;
    }
    if (e.hasFukidashi() || e.hasGauge()) add = UI_RENDER_DEPTH;
    const MapChipComponent* chip = e.findMapChip();
    bool isFurniture = chip && chip->GetData().type == MapChipData::TYPE_FURNITURE;
    int extra = isFurniture ? kFurnitureDepth : depth->extra;  // older realms have less
    depth->depth = calcDepth(ToInt(p.x), ToInt(p.y), ToInt(p.z), xi, yi, map_->width,
                             extra * AppData::Get().depthRate_ / 100, add);
    if (!chip) return;
    constexpr int kUnderFurniture = 7;
    if (IsFlat(chip->GetData()))
        depth->depth /= 2;
    else if (chip->GetData().type == MapChipData::TYPE_FLOOR && cell->parent)  // a carpet
        depth->depth -= kUnderFurniture;
}

void RenderSystem::InsertZSortObject(Entity& e) {
    const PositionComponent* p = e.findPosition();
    const SebComponent* sprite = e.findSeb();
    if (!p || !sprite || e.hasInvisible()) return;
    if (sprite->res == AppData::RSRES_WALL && e.hasDirection() && e.hasCell() &&
        WallPlaceSystem::IsBehindLowWall(e))
        return;
    if (MapHideSystem::Covers(e)) return;
    ResourceManager* res = AppData::GetResourceManager(sprite->res);
    if (!res || size_t(sprite->id) >= res->seb.size() || !res->seb[sprite->id]) return;
    const Seb& seb = *res->seb[sprite->id];

    UpdateDepth(e);
    Pos point = AppData::ToScreenPos(&e, true);
    int depth = e.hasDepth() ? e.depth().depth : 0;
    int frame =
        std::min(e.hasSyncAnimation() ? seb.GetCurFrame() : sprite->frame, seb.GetMaxFrame() - 1);
    bool still =
        AppData::Get().sysSave_ && AppData::Saved(AppData::SYSSAVEI_DRAW) != 0 && StandsStill(e);
    auto type = still ? AppData::ZSOP_TYPE_STATIC : AppData::ZSOP_TYPE_DYNAMIC;
    const ImageComponent* image = e.findImage();
    const ColorComponent* color = e.findColor();
    const ModifyAnimationComponent* movement = e.findModifyAnimation();

    const CellComponent* cell = e.findCell();
    const MapChipRectComponent* area =
        e.hasMapChip() && cell && cell->parent ? e.findMapChipRect() : nullptr;
    bool strips = area && map_ && (area->width > 1 || area->height > 1);

    bool isTrodden = IsTrodden(e);
    if (isTrodden) frame = std::min(PartOfPattern(*cell), seb.GetMaxFrame() - 1);

    bool wades = map_ && Wades(e, *map_);
    int lights = PictureOfLights(e, *sprite, *res);
    bool isInside = sprite->res == AppData::RSRES_FURNITURE;  // see MapChipColorSystem
    if (lights >= 0 && map_ && !isInside) InsertLamplight(e, *map_, point, depth, type);

    bool all = sprite->layers.size() == 1 && sprite->layers[0] == -1;
    int count = all ? seb.GetLayersNum() : int(sprite->layers.size());
    for (int i = 0; i < count; i++) {
        int layer = all ? i : sprite->layers[i];
        if (layer < 0 || layer >= seb.GetLayersNum()) continue;
        auto s = seb.GetSprite(frame, layer);
        if (!s) continue;
        AppData::ZSortObject o{.res = sprite->res,
                               .seb = sprite->id,
                               .x = point.x,
                               .y = point.y,
                               .depth = depth + layer,
                               .frame = frame,
                               .layer = layer,
                               .w = s->w,
                               .h = s->h,
                               .sx = s->u,
                               .sy = s->v,
                               .sw = s->w,
                               .sh = s->h};
        if (image && !Replace(o, *image, layer)) continue;
        if (sprite->res == AppData::RSRES_CHIP && cell && !isTrodden)
            o.sx += PartOfGround(*cell, o.img, o.sw);
        bool isBlanket = e.hasHuman() && o.imgRes == AppData::RSRES_FURNITURE;
        if (const ColorComponent* tint = isBlanket ? ColorOfBed(e) : color)
            o.color = AppData::Rgb(tint->r, tint->g, tint->b), o.alpha = tint->a;
        if (movement) Move(o, *movement);
        bool isShadow = e.hasMonster() ? layer == 0 : o.imgRes == AppData::RSRES_SHADOW;
        if (isShadow) o.angle = 0;  // it stays on the ground when somebody is thrown
        if (wades && (isShadow || !Submerge(o, *s, point.y))) continue;
        auto insert = [&](const AppData::ZSortObject& piece) {
            AppData::InsertZSortObject(piece, type);
            if (lights < 0 || (piece.img != -1 && piece.img != sprite->id)) return;
            AppData::ZSortObject shining = piece;
            shining.img = lights, shining.color = -1, shining.depth++;
            AppData::InsertZSortObject(shining, type);
        };
        if (isTrodden) {
            AppData::ZSortObject former = o;
            former.img = PictureOfFormerGround(e), former.depth--;
            former.sx = PartOfGround(*cell, former.img, former.sw);
            insert(former);
        }
        if (strips)
            InsertStrips(o, *s, *area, *map_, insert);
        else
            insert(o);
    }
}

}  // namespace game
