/*
 * Creates entities, enters each one under its id in a table and in a list from oldest to newest,
 * and keeps the subsets, which group entities by a filter on their components, up to date. Changes
 * of components arrive in OnChanged() or OnExchanged(), which correct the subsets and call their
 * handlers. A removed entity leaves an empty place in the list. Tidy() closes these places and
 * renumbers the rest, so no loop over the list may be running then.
 */
#include "game/ecs/entity_manager.h"

#include <fmt/format.h>

#include <exception>
#include <new>

#include "base/errors.h"
#include "base/log.h"
#include "game/ecs/picture_storage.h"
#include "game/ecs/world.h"
#include "game/map/footprint.h"

namespace game {
namespace {

// The MapChip component counts on an entity of any type, but a cell or a position counts only on a
// chip.
bool IsAboutChips(const Entity& entity, int componentType) {
    return componentType == ComponentType::MapChip ||
           (entity.IsMapChip() &&
            (componentType == ComponentType::Cell || componentType == ComponentType::Position));
}

}  // namespace

// This memory is never given back, because IsAlive() must work for any old pointer. Many entities
// are allocated at once, because the hash tables of subsets work best with addresses that follow
// each other.
Entity& EntityManager::NewLasting() {
    constexpr size_t kChunk = 16384;
    // The vector is created with new and never deleted, so old pointers also work while the
    // program shuts down. All worlds share it.
    static auto& chunks = *new std::vector<Entity*>;
    // Starts as if a chunk were full, so the first call allocates one.
    static size_t used = kChunk;
    if (used == kChunk) chunks.push_back(new Entity[kChunk]), used = 0;
    return chunks.back()[used++];
}

Entity& EntityManager::Create(int type, int64_t id, bool isPicture) {
    // Checked before anything is allocated, so a bad type leaves no half-made entity behind.
    if (type != EntityType::Base && type != EntityType::MapChip)
        throw IllegalFileException(fmt::format("Entity type ({}) is undefined.", type));
    Entity& entity = isPicture ? *new (PictureStorage::Take()) Entity : NewLasting();
    entity.id_ = id;
    entity.body_ = Entity::NewBody(world_, type);
    entity.body_->isPicture = isPicture;
    if (type == EntityType::MapChip) entity.On(Entity::FLAG_NOT_SERIALIZE);
    return entity;
}

Entity& EntityManager::CreateEntity(int type, bool isDraft) {
    // A draft gets -1 and uses up no number. It is not registered either, so GetEntity() cannot
    // find it.
    Entity& entity = Create(type, isDraft ? -1 : createdEntitesNum_++);
    if (!isDraft) Register(entity);
    return entity;
}

Entity& EntityManager::CreatePicture() {
    Entity& entity = Create(EntityType::Base, createdEntitesNum_++, true);
    Register(entity);
    return entity;
}

Entity::Body* EntityManager::BodyOfDead(int type) {
    Entity::Body*& body = bodyOfDead_[type];
    if (!body) body = Entity::NewBodyOfDead(world_, type);
    return body;
}

// The id is tested first, so a duplicate throws before the list changes. The member starts without
// component types. Note() fills them in later.
void EntityManager::Register(Entity& entity) {
    if (!byId_.Add(entity))
        throw IllegalFileException(fmt::format("Two entities have the id {}.", entity.id_));
    entity.body_->place = uint32_t(entities_.size());
    // Each block describes 64 members: the member at place 64 opens the second block.
    if (entities_.size() % kBlock == 0) blocks_.push_back(0);
    entities_.push_back({&entity, 0});
    entity.body_->registered = true;
}

// The entity must be registered. The place of a draft is still 0, which belongs to another entity.
void EntityManager::Note(const Entity& entity) {
    uint32_t place = entity.body_->place;
    entities_[place].components = entity.components();
    // Bits are only added here. A block may therefore name a type that none of its members has any
    // more, which costs a search some time but never hides a member.
    blocks_[place / kBlock] |= entity.components();
}

void EntityManager::Unregister(Entity& entity) {
    // A second call does nothing.
    if (!std::exchange(entity.body_->registered, false)) return;
    // The place is emptied, not erased, because erasing it would shift the places stored in all
    // later bodies.
    entities_[entity.body_->place].entity = nullptr;
    byId_.Remove(entity);
}

Entity* EntityManager::GetEntity(int64_t id) const { return byId_.Find(id); }

Entities EntityManager::ToList() const {
    Entities list;
    list.reserve(byId_.size());
    for (const Member& member : entities_)
        if (member.entity) list.push_back(member.entity);
    return list;
}

void EntityManager::DestroyEntities(const Entities& entities, const Entity* exclude) {
    // Tested just before each call, since the handlers of one destruction may already have
    // destroyed a later entity of the list.
    for (Entity* entity : entities)
        if (IsAlive(entity) && entity != exclude) entity->Destroy();
}

void EntityManager::DestroyAllEntities() {
    for (const auto& subset : subsets_) subset->Clear();
    // The table must be empty before ids start at 0 again, or Register() would report duplicates.
    byId_ = {};
    blocks_.clear();
    for (const Member& member : std::exchange(entities_, {}))
        if (member.entity) member.entity->Drop();
    serializationEntities_.clear();
    isSnapshotTaken_ = false;
    createdEntitesNum_ = 0;
}

void EntityManager::RemoveAllSubsets() {
    // The map and the index hold plain pointers to the subsets, so they are emptied before the
    // owners. References from GetSubSet() are invalid afterwards.
    byFilter_.clear();
    for (auto& subsets : concerned_) subsets.clear();
    subsets_.clear();
}

void EntityManager::Tidy() {
    // Waits until more than a quarter as many places are empty as are in use: with 100 entities,
    // 125 places are left alone and 126 are tidied.
    if (entities_.size() > byId_.size() + byId_.size() / 4) {
        std::erase_if(entities_, [](const Member& member) { return !member.entity; });
        // Rounds up, so 100 members get 2 blocks. The bits are collected anew, which drops types
        // that are no longer present.
        blocks_.assign((entities_.size() + kBlock - 1) / kBlock, 0);
        for (uint32_t place = 0; place < entities_.size(); place++) {
            entities_[place].entity->body_->place = place;
            blocks_[place / kBlock] |= entities_[place].components;
        }
    }
    for (const auto& subset : subsets_) subset->Compact();
}

Subset& EntityManager::GetSubSet(const ComponentFilter& filter) {
    Subset*& subset = byFilter_[filter];
    if (subset) return *subset;
    subset = subsets_.emplace_back(new Subset(*this, filter)).get();
    for (size_t i = 0; i < entities_.size(); i++) {
        if (i % kBlock == 0 && !filter.MayMatchAny(blocks_[i / kBlock])) {
            // Together with the i++ of the loop this moves on by 64, to the start of the next
            // block.
            i += kBlock - 1;
            continue;
        }
        if (entities_[i].entity && filter.Matches(entities_[i].components))
            subset->members_.push_back(entities_[i].entity);
    }
    subset->count_ = int(subset->members_.size());
    // Without this OnChanged() would not know the new subset.
    IndexSubsets();
    return *subset;
}

void EntityManager::PrintSubsets() const {
    for (const auto& subset : subsets_) Log::Println(subset->ToString());
}

void EntityManager::OnChipChanged(const Entity& chip) {
    // A chip that has no cell yet is skipped. Adding the cell later reports it.
    if (chip.hasCell()) chipRevisions.OnChange(Footprint::Of(chip));
}

void EntityManager::IndexSubsets() {
    for (int type = 0; type < ComponentType::Counts; type++) {
        concerned_[type].clear();
        // A subset with handlers for added or removed is entered under each type, as these also
        // run for types outside its filter. The index must therefore be rebuilt when a subset gets
        // its first such handler.
        for (const auto& subset : subsets_)
            if (subset->filter().mask() >> type & 1 || !subset->added_.empty() ||
                !subset->removed_.empty())
                concerned_[type].push_back(subset.get());
    }
}

void EntityManager::OnChanged(Entity& entity, uint64_t before, int componentType, void* component) {
    // A handler can change the entity again, so each subset uses the components of this moment. All
    // subsets are updated, even if a handler of one of them throws.
    std::exception_ptr error;
    // Comes before the handlers, so that a subset which one of them requests is filled from the
    // current types.
    Note(entity);
    if (IsAboutChips(entity, componentType)) OnChipChanged(entity);
    const auto& concerned = concerned_[componentType];
    // Counts by index, because a handler that requests a new subset rebuilds this vector.
    for (size_t i = 0; i < concerned.size(); i++) {
        Subset& subset = *concerned[i];
        bool was = subset.filter().Matches(before);
        bool is = subset.filter().Matches(entity.components());
        if (!was && !is) continue;
        if (is && !was) subset.Add(entity);
        // Only an entity that really left is signalled. Suppose a handler of the first subset
        // removes the component that was just added: the nested call finds that the second subset
        // never received the entity, so its removed handlers stay silent.
        bool left = !is && subset.Remove(entity);
        // An entity that matched before and still matches is signalled as added again, with the
        // component that changed.
        const auto& signal = is ? subset.added_ : subset.removed_;
        if ((is || left) && !signal.empty()) try {
                signal(&entity, componentType, component);
            } catch (...) {
                // Only the first error is kept. It is thrown again after the last subset.
                if (!error) error = std::current_exception();
            }
    }
    if (error) std::rethrow_exception(error);
}

// The members of all subsets stay the same.
void EntityManager::OnExchanged(Entity& entity, int componentType, void* former, void* component) {
    if (IsAboutChips(entity, componentType)) OnChipChanged(entity);
    // All subsets are renewed before the first handler runs, so no handler meets one that is still
    // out of date.
    for (const auto& subset : subsets_) subset->Renew(entity);
    for (size_t i = 0; i < subsets_.size(); i++)
        subsets_[i]->changed_(&entity, componentType, former, component);
}

}  // namespace game
