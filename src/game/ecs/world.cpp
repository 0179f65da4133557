/*
 * Runs a world by passing each call on to its system, entity and event managers. A count of
 * running passes, shared by all worlds, decides when ReleaseRetired may run: only at 0, at the end
 * of LateUpdate or in Destroy. The camera, the ostrel and the map are looked up by component on
 * first use and then kept; Destroy clears these pointers along with everything else.
 */
#include "game/ecs/world.h"

#include <stdexcept>

#include "base/log.h"
#include "game/ecs/component_table.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/worlds.h"

// A setting of the allocator: it keeps the memory of an old realm, because the next one needs it
// again.
extern "C" const char* malloc_conf;
// In jemalloc, -1 turns off the timed return of unused dirty pages to the system.
const char* malloc_conf = "dirty_decay_ms:-1";

namespace game {
namespace {

// The number of running passes of all worlds.
int passes = 0;
// An object on the stack, so that the count also falls when a system throws.
struct Pass {
    Pass() { passes++; }
    ~Pass() { passes--; }
};

}  // namespace

World::World(std::string name) : Name(std::move(name)) {}

World::~World() { Destroy(); }

void World::Init() {
    if (!systemManager_.Count())
        Log::Println(
            "[MorvoEntity] World.Init: システムがありません。システムを追加する場合は、World.Init "
            "を呼び出す前に追加してください。");
    Pass pass;
    systemManager_.Init(*this);
}

void World::Update(int frameCount) {
    if (!Active) return;
    updates_++;
    Pass pass;
    systemManager_.Update(frameCount);
}

void World::LateUpdate() {
    if (!Active) return;
    {
        // The inner block ends this pass before the count is tested; without it the count would
        // never be 0 there.
        Pass pass;
        systemManager_.LateUpdate();
    }
    if (passes) return;
    ReleaseRetired();
    entityManager_.Tidy();
}

void World::Draw(morvo::Graphics& g) {
    Pass pass;
    if (Active) systemManager_.Draw(g);
}

void World::DynamicDraw(morvo::Graphics& g) {
    Pass pass;
    if (Active) systemManager_.DynamicDraw(g);
}

void World::Destroy() {
    updates_++;
    visibleEntities_.clear();
    eventManager_.RemoveAllEventHandlers();  // all entities go: no events for single ones
    entityManager_.DestroyAllEntities();
    systemManager_.RemoveAllSystems();
    entityManager_.RemoveAllSubsets();  // systems have pointers to them
    eventManager_.RemoveAllEventHandlers();
    // If a system destroys a world during a pass, the release waits for a later LateUpdate.
    if (!passes) ReleaseRetired();
    camera_ = ostrelEntity_ = nullptr;
    map_ = nullptr;
    isLoaded_ = false;
}

void World::DestroyEntity(int64_t id) {
    if (Entity* entity = GetEntity(id)) entity->Destroy();
}

Entity* World::camera() {
    if (!camera_)
        camera_ = GetSubSet(Filter::And(ComponentType::Position, ComponentType::Camera)).entity();
    return camera_;
}

Entity* World::ostrelEntity() {
    if (!ostrelEntity_) ostrelEntity_ = GetSubSet(ComponentType::Ostrel).entity();
    return ostrelEntity_;
}

MapComponent* World::LookForMap() {
    if (const Entity* entity = GetSubSet(ComponentType::Map).entity()) map_ = &entity->map();
    return map_;
}

MapComponent& World::RequireMap() {
    if (MapComponent* map = findMap()) return *map;
    throw std::logic_error(Name + " has no map");
}

Worlds& Worlds::Instance() {
    // Neither object is ever deleted, so no destructor runs at exit. The world comes first because
    // the list refers to it.
    static World& main = *new World("Main");
    static Worlds& worlds = *new Worlds{main, {}, {}, {}};
    return worlds;
}

}  // namespace game
