#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/ecs/entity_manager.h"
#include "game/ecs/event_manager.h"
#include "game/ecs/system_manager.h"

namespace morvo {
class InputStream;
class OutputStream;
}  // namespace morvo

namespace game {
struct SkillData;
enum class BalloonFlags : int64_t;

// One self-contained realm: its entities, its systems and what they tell each other. A form drives
// it: Update one to three times a frame, LateUpdate once, then the two draw passes.
class World {
  public:
    explicit World(std::string name);
    ~World();
    World(const World&) = delete;

    const std::string Name;  // decides which systems it gets
    bool Active = true;      // an inactive world stands still, but still receives events

    void Init();
    void Update(int frameCount);
    void LateUpdate();
    void Draw(morvo::Graphics& g);
    void DynamicDraw(morvo::Graphics& g);
    void Destroy();  // empties it; it may then be loaded again

    EntityManager& entityManager() { return entityManager_; }
    SystemManager& systemManager() { return systemManager_; }
    EventManager& eventManager() { return eventManager_; }
    bool isLoaded() const { return isLoaded_; }  // came from a save
    const std::vector<Entity*>& visibleEntities() const { return visibleEntities_; }

    // Entities.
    Entity& CreateEntity(int type = EntityType::Base, bool isDraft = false) {
        return entityManager_.CreateEntity(type, isDraft);
    }
    Entity* GetEntity(int64_t id) const { return entityManager_.GetEntity(id); }
    bool IsNullOrDestroyed(int64_t id) const { return entityManager_.IsNullOrDestroyed(id); }
    void DestroyEntity(int64_t id);
    void DestroyEntities(const Entities& entities, const Entity* exclude = nullptr) {
        entityManager_.DestroyEntities(entities, exclude);
    }
    Subset& GetSubSet(const ComponentFilter& filter) { return entityManager_.GetSubSet(filter); }
    Subset& GetSubSet(int componentType) { return GetSubSet(Filter::And(componentType)); }

    // Systems. The first throws where the world has none of that class, the others answer null.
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
        if (T* system = findSystem<T>()) system->SetEnabled(true);
    }
    template <class T>
    void DisableSystem() {
        if (T* system = findSystem<T>()) system->SetEnabled(false);
    }

    // Events.
    template <auto Method, class Receiver, class... Payload>
    void AddEventHandler(const Event<Payload...>& event, Receiver* receiver) {
        eventManager_.AddEventHandler<Method>(event, receiver);
    }
    template <auto Method, class Receiver, class... Payload>
    void RemoveEventHandler(const Event<Payload...>& event, Receiver* receiver) {
        eventManager_.RemoveEventHandler<Method>(event, receiver);
    }
    template <class... Payload>
    void Send(const Event<Payload...>& event, const std::type_identity_t<Payload>&... payload) {
        eventManager_.Send(event, payload...);
    }

    // What UpdateSerializationEntities() of the entity manager found last.
    void Serialize(morvo::OutputStream& stream);
    void Deserialize(morvo::InputStream& stream);  // into an empty world; Init follows

    // The entities of which a world has one; null or an error while it has none.
    Entity* camera();
    Entity* ostrelEntity();
    MapComponent* findMap();
    MapComponent& map();

    // How everything in a world is made.
    Entity& CreateCamera();
    Entity& CreateMap(int width, int height, int sizeW, int sizeH, int stepX, int stepZ,
                      int areaWidth, int areaHeight);
    Entity& CreateMapChip(int xi, int yi, int y, int res, int sebId, int sebLayer, int frame,
                          int texId, int stepX, int stepZ, bool animation, int dataId,
                          int extraDepth, int limitLevel);
    Entity& CreateFurniture(int xi, int yi, int y, int res, int sebId, int texId, int stepX,
                            int stepZ, bool animation, int dataId, int dir, int limitLevel);
    Entity& CreateNature(int xi, int yi, float y, int res, int sebId, int texId, int stepX,
                         int stepZ, bool animation);
    Entity& CreateWall(int xi, int yi, int y, int res, int sebId, int texId, int stepX, int stepZ,
                       int dir, bool adjustDepth);
    Entity& CreateBarrier(int xi, int yi, int y, int res, int sebId, int frame, int texId,
                          int stepX, int stepZ);
    Entity& CreateEntranceDoor(int xi, int yi, int y, int res, int sebId, int frame, int texId,
                               int stepX, int stepZ, int dir);
    Entity* CreateHuman(float x, float y, float z, int dir, int jobId, int gender, int flag,
                        Entity* townEntity, bool isDraft, bool isAdventurer, int level,
                        bool isAlly);
    Entity* CreateMonster(float x, float y, float z, int dir, int monsterId, int rank, int level,
                          int maxLevel, int flag, bool isDraft);
    Entity* CreateEnemyMonster(float x, float y, float z, int dir, int monsterId, Entity* enemybase,
                               int rank, int level, int maxLevel, int flag, int areaIndexX,
                               int areaIndexY, bool isDraft);
    Entity* CreateAllyMonster(float x, float y, float z, int dir, int monsterId, int rank,
                              int level, int maxLevel, int flag, bool isDraft);
    Entity* CreateAnimal(float x, float y, float z, int dir, int monsterId, Entity* feed, int rank,
                         int level, int maxLevel, int flag, int areaIndexX, int areaIndexY,
                         bool isDraft);
    Entity& CreateBuilding(int xi, int yi, int y, int res, int sebId, int sebLayer, int texId,
                           int stepX, int stepZ, bool animation, int dataId, int dir,
                           int limitLevel);
    Entity& CreateButton(int x, int y, int res, int sebId, int frame, int id, int value,
                         bool dynamic, bool autoDestroy, int scale, std::string text = {},
                         int textOffsetX = 0, int textOffsetY = 0, Entity* parent = nullptr,
                         int offsetX = 0, int offsetY = 0, bool uniqueValue = false);
    Entity& CreateFukidashi(Entity& target, int fukiType, BalloonFlags flag, int maxFrame);
    Entity& CreateGauge(Entity& target, int gaugeType, int fromPt, int toPt, int maxPt, int imgId,
                        int maxFrame, int flag, int option, int option2);
    Entity* CreateDummyGround(int xi, int yi, int frameToDestroy);
    Entity& CreateMaterial(float x, float y, float z, int dataId, int num);
    Entity& CreateEffect(float x, float y, float z, int type, int value1, int res, int sebId,
                         bool depth, bool loop, int maxFrame, int frame, Entity* parent, int imgId,
                         bool anim, int value2, int scale);
    Entity& CreateEffect(float x, float y, float z, int effectId, bool loop, int scale);
    Entity& CreateGadget(Entity& parent, int res, int sebId, int frame, bool anim, float offsetX,
                         float offsetY, float offsetZ);
    Entity& CreateOstrel();
    Entity& CreateProduct(float x, float y, float z, int dataType, int dataId, int stockNum);
    Entity& CreateTreasure(float x, float y, float z, int dataId);
    Entity& CreateArea(int dataId, int state, int64_t powId);
    Entity& CreateProjectile(float x, float y, float z, int sebId, int imgId);
    Entity& CreateProjectile(float x, float y, float z, const SkillData& skill);
    Entity& CreateEgg(float x, float y, float z, int dataId, int monsterDataId, int monsterLevel);

  private:
    friend class CellCullingSystem;

    EntityManager entityManager_{*this};
    SystemManager systemManager_;
    EventManager eventManager_;
    bool isLoaded_ = false;
    std::vector<Entity*> visibleEntities_;  // what the picture of this frame shows
    Entity* camera_ = nullptr;
    Entity* ostrelEntity_ = nullptr;
    MapComponent* map_ = nullptr;
};

}  // namespace game
