#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/ecs/entity_manager.h"
#include "game/ecs/event_manager.h"
#include "game/ecs/spot.h"
#include "game/ecs/system_manager.h"

namespace morvo {
class InputStream;
class OutputStream;
}  // namespace morvo

namespace game {
struct NewButton;
struct NewChip;
struct NewEffect;
struct NewGadget;
struct NewGauge;
struct NewHuman;
struct NewMonster;
struct SkillData;
enum class BalloonFlags : int64_t;

// A realm with all its entities, systems and events. It does not depend on other worlds. A form
// runs it: Update one to three times per frame, LateUpdate once, and then the two drawing passes.
class World {
  public:
    explicit World(std::string name);
    ~World();
    World(const World&) = delete;

    const std::string Name;  // decides which systems it gets
    bool Active = true;      // false: it stands still but still receives events

    void Init();
    void Update(int frameCount);
    void LateUpdate();
    void Draw(morvo::Graphics& g);
    void DynamicDraw(morvo::Graphics& g);
    void Destroy();  // removes everything; it can be loaded again

    EntityManager& entityManager() { return entityManager_; }
    SystemManager& systemManager() { return systemManager_; }
    EventManager& eventManager() { return eventManager_; }
    bool isLoaded() const { return isLoaded_; }   // came from a save
    int64_t updates() const { return updates_; }  // always increases, also when a save is loaded
    const std::vector<Entity*>& visibleEntities() const { return visibleEntities_; }

    // Entities.
    Entity& CreateEntity(int type = EntityType::Base, bool isDraft = false) {
        return entityManager_.CreateEntity(type, isDraft);
    }
    // For short-lived things of which there are thousands. It works like any other entity.
    Entity& CreatePicture() { return entityManager_.CreatePicture(); }
    Entity* GetEntity(int64_t id) const { return entityManager_.GetEntity(id); }
    bool IsNullOrDestroyed(int64_t id) const { return entityManager_.IsNullOrDestroyed(id); }
    void DestroyEntity(int64_t id);
    void DestroyEntity(Entity& entity) { entity.Destroy(); }
    void DestroyEntities(const Entities& entities, const Entity* exclude = nullptr) {
        entityManager_.DestroyEntities(entities, exclude);
    }
    Subset& GetSubSet(const ComponentFilter& filter) { return entityManager_.GetSubSet(filter); }
    Subset& GetSubSet(int componentType) { return GetSubSet(Filter::And(componentType)); }

    // Systems. system() throws if the world has none of that class; the others return null.
    template <class T>
    T& system() const {
        return systemManager_.system<T>();
    }
    template <class T>
    T* findSystem() const {
        return systemManager_.GetSystem<T>();
    }
    template <class T>
    T* GetSystem() const {
        return findSystem<T>();
    }
    template <class T>
    void EnableSystem() {
        systemManager_.EnableSystem<T>();
    }
    template <class T>
    void DisableSystem() {
        systemManager_.DisableSystem<T>();
    }

    // Events.
    template <auto Method, class Receiver, class... Payload>
    void AddEventHandler(const Event<Payload...>& event, Receiver* receiver) {
        eventManager_.AddEventHandler<Method>(event, receiver);
    }
    template <auto Function, class... Payload>
    void AddEventHandler(const Event<Payload...>& event) {
        eventManager_.AddEventHandler<Function>(event);
    }
    template <auto Method, class Receiver, class... Payload>
    void RemoveEventHandler(const Event<Payload...>& event, Receiver* receiver) {
        eventManager_.RemoveEventHandler<Method>(event, receiver);
    }
    template <class... Payload>
    void Send(const Event<Payload...>& event, const std::type_identity_t<Payload>&... payload) {
        eventManager_.Send(event, payload...);
    }

    // Writes the entities from the last call of UpdateSerializationEntities() (entity manager).
    void Serialize(morvo::OutputStream& stream);   // world_save.cpp
    void Deserialize(morvo::InputStream& stream);  // the world must be empty; call Init afterwards

    // Entities of which a world has only one. If it has none, the result is null or an error.
    Entity* camera();
    Entity* ostrelEntity();
    MapComponent* findMap() { return map_ ? map_ : LookForMap(); }
    MapComponent& map() { return map_ ? *map_ : RequireMap(); }

    // Functions that create things in a world. They are in the files …_factories.cpp of map, ai,
    // economy and view. If the record does not exist, no person or monster is created.
    Entity& CreateCamera();
    Entity& CreateMap(const MapComponent& measures);
    Entity& CreateArea(int dataId, int state, int64_t powId);
    Entity& CreateOstrel();

    Entity& CreateMapChip(const NewChip& chip);
    Entity& CreateFurniture(const NewChip& chip);
    Entity& CreateBuilding(const NewChip& chip);
    Entity& CreateNature(const NewChip& chip);
    Entity& CreateWall(const NewChip& chip, bool adjustDepth);
    Entity& CreateBarrier(const NewChip& chip);
    Entity& CreateEntranceDoor(const NewChip& chip);
    Entity* CreateDummyGround(Location at, int frameToDestroy);

    Entity* CreateHuman(const NewHuman& human);
    Entity* CreateMonster(const NewMonster& monster);
    Entity* CreateAllyMonster(const NewMonster& monster);
    Entity* CreateEnemyMonster(const NewMonster& monster, Entity* enemyBase, Index area);
    Entity* CreateAnimal(const NewMonster& monster, Entity* feed);

    Entity& CreateMaterial(Spot at, int dataId, int num);
    Entity& CreateProduct(Spot at, int dataType, int dataId, int stockNum);
    Entity& CreateTreasure(Spot at, int dataId);
    Entity& CreateEgg(Spot at, int dataId, int monsterDataId, int monsterLevel);

    Entity& CreateEffect(const NewEffect& effect);
    Entity& CreateEffect(Spot at, int effectId, bool loop = false, int scale = 100);
    Entity& CreateProjectile(Spot at, int sebId, int imgId);
    Entity& CreateProjectile(Spot at, const SkillData& skill);
    Entity& CreateGadget(Entity& parent, const NewGadget& gadget);
    Entity& CreateGauge(Entity& target, const NewGauge& gauge);
    Entity& CreateFukidashi(Entity& target, int fukiType, BalloonFlags flag, int maxFrame);
    Entity& CreateButton(const NewButton& button);

  private:
    friend class CellCullingSystem;

    MapComponent* LookForMap();
    MapComponent& RequireMap();

    EntityManager entityManager_{*this};
    SystemManager systemManager_;
    EventManager eventManager_;
    bool isLoaded_ = false;
    int64_t updates_ = 0;
    std::vector<Entity*> visibleEntities_;  // entities in the picture of this frame
    Entity* camera_ = nullptr;
    Entity* ostrelEntity_ = nullptr;
    MapComponent* map_ = nullptr;
};

}  // namespace game
