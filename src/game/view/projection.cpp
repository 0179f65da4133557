/*
 * Maps places of the world to screen pixels and screen points to cells, and tests whether
 * something lies within the form being shown. The versions for entities look up the place or
 * sprite and pass it to the plain ones. GravityMoving stands apart: it computes a bouncing fall.
 */
#include "game/view/projection.h"

#include <cmath>

#include "base/numbers.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"
#include "game/view/glide.h"
#include "game/view/render_system.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {

namespace {

// Not owned: it has to be set to null again before that form is destroyed, since Viewer prefers it
// to the game's own form.
const MyFormBase* fight = nullptr;

Pos FromCamera(World& world, Pos point, bool camera) {
    const Entity* entity = camera ? world.camera() : nullptr;
    if (!entity) return point;
    const PositionComponent& eye = entity->position();
    return {point.x - ToInt(eye.x), point.y - ToInt(eye.y)};
}

}  // namespace

Pos AppData::TopViewToScreenPos(World& world, float x, float y, float z, bool camera) {
    return FromCamera(world, {ToInt(x - z), ToInt((x + z) * 0.5f - y)}, camera);
}

Pos AppData::ToScreenPos(World& world, float x, float y, float z, bool camera) {
    const RenderSystem* render = world.findSystem<RenderSystem>();
    if (!render || render->viewType == RenderSystem::Isometric)
        return TopViewToScreenPos(world, x, y, z, camera);
    return FromCamera(world, {ToInt(z - 0.5f * x), ToInt(x - y + float(render->offsetY))}, camera);
}

Pos AppData::ToScreenPos(const Entity* entity, bool camera) {
    const PositionComponent* p = IsAlive(entity) ? entity->findPosition() : nullptr;
    if (!p) return {};
    Vector3 place = Glide::PlaceOf(*p);
    return ToScreenPos(entity->world(), place.x, place.y, place.z, camera);
}

Location AppData::GetCellLocation(int x, int y, int stepX, int stepY) {
    // Shifted by a hundred cells. Otherwise the divisions would round up for points west and north
    // of the map.
    int across = x + stepX * 99 + y * stepX / stepY;
    int down = y + stepY * 101 - x * stepY / stepX;
    // With steps 20 and 10, the point (60, 50) gives across 2140 and down 1030. The divisions make
    // that 107 and 103, then 7 and 3 without the shift, and the result is {3, 1}.
    return {(across / stepX - 100) / 2, (down / stepY - 100) / 2};
}

const MyFormBase* AppData::Viewer() { return fight ? fight : Get().frmGame_.get(); }
const MyFormBase* AppData::Fight() { return fight; }
void AppData::SetViewer(const MyFormBase* form) { fight = form; }

// True if the rectangle overlaps or touches the view, false if there is no form.
bool AppData::IsInOffscreen(int x, int y, int width, int height) {
    const MyFormBase* form = Viewer();
    return form && x <= form->GetGameWidth() && x + width >= 0 && y <= form->GetGameHeight() &&
           y + height >= 0;
}

bool AppData::IsInOffscreen(const Entity* entity, int anchor) {
    const SebComponent* sprite = IsAlive(entity) ? entity->findSeb() : nullptr;
    const ResourceManager* res = sprite ? GetResourceManager(sprite->res) : nullptr;
    // The cast turns a negative id into a huge one, which the size check rejects.
    if (!res || size_t(sprite->id) >= res->seb.size() || !res->seb[sprite->id]) return false;
    Pos point = ToScreenPos(entity, true);
    Rect r = res->seb[sprite->id]->GetBoundingRect();
    const auto [x, y] =
        Graphics::GetAnchorPosition(point.x + r.x, point.y + r.y, r.width, r.height, anchor);
    return IsInOffscreen(x, y, r.width, r.height);
}

// Keeps no state: each call replays the fall from p1, and frame 0 already contains one step. p2 is
// the floor, at the larger value. With bounce 0.5, a landing at v = 6 goes back up at −3, while
// one at 1.5 ends there, as 0.75 is below 1.
int AppData::GravityMoving(int p1, int p2, float bounce, int frame, float speed, float gravity) {
    float time = 0;
    int p = p1;
    for (int i = 0; i < 1000; i++) {
        time += 0.05f;
        float v = time * gravity + speed;
        p = ToInt(float(p) + v);
        if (p >= p2) {
            if (std::abs(v * bounce) < 1) return p2;  // it has stopped
            p = p2;
            speed = -v * bounce;
            time = 0;
        }
        if (i == frame) break;
    }
    return p;
}

}  // namespace game
