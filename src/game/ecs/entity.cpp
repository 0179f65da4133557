/*
 * Implements entities as handles to a separately allocated body, which holds the component
 * pointers and a bit mask of those present. Add and Remove keep slot and mask in step and report
 * to the entity manager once the entity is registered. Discarded components and bodies go to
 * Retire instead of being released directly. After Destroy or Discard the handle points to a
 * shared dead body, so it can still be asked for its type and world.
 */
#include "game/ecs/entity.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <exception>
#include <stdexcept>

#include "game/data/data.h"
#include "game/data/skill_data.h"
#include "game/ecs/component_pool.h"
#include "game/ecs/component_table.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/picture_storage.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/footprint.h"

namespace game {
namespace {

constexpr int kAll = ComponentType::Counts;

}  // namespace

// Both start at a cache line, which also contains the first slots.
struct alignas(64) Entity::FullBody {
    // Must stay the first member, here and in ChipBody: ReleaseBody gives its address to the pool
    // as that of the whole block.
    Body body;
    std::array<void*, kAll> slots{};
};
struct alignas(64) Entity::ChipBody {
    Body body;
    std::array<void*, std::size(kChipTypes) + 1> slots{};
};

Entity::Body* Entity::NewBody(World& world, int type) {
    Body* body = type == EntityType::MapChip ? &ComponentPool<ChipBody>::New()->body
                                             : &ComponentPool<FullBody>::New()->body;
    body->world = &world;
    body->type = int8_t(type);
    return body;
}

// Handles of destroyed entities share these bodies, so they are not released with any single
// entity.
Entity::Body* Entity::NewBodyOfDead(World& world, int type) {
    static auto& all = *new std::vector<Body*>;  // a global list, so that leak checkers find them
    Body body{.world = &world, .type = int8_t(type), .flag = FLAG_DESTROYED};
    return all.emplace_back(type == EntityType::MapChip ? &(new ChipBody{body})->body
                                                        : &(new FullBody{body})->body);
}

void Entity::ReleaseBody(void* released) {
    Body* body = static_cast<Body*>(released);
    // Visits only the set bits, lowest first: for binary 1010 it releases types 1 and 3, since
    // left &= left - 1 clears the lowest set bit.
    for (uint64_t left = body->components; left; left &= left - 1) {
        int componentType = std::countr_zero(left);
        TraitsOf(componentType).release(body->slot(componentType));
    }
    // The type selects the pool, so it must be the same as in NewBody.
    body->type == EntityType::MapChip ? ComponentPool<ChipBody>::Release(body)
                                      : ComponentPool<FullBody>::Release(body);
}

Entity& Entity::AddSkill(int maxSlotNum, const List<int>* dataIds,
                         const List<int>* invocationLevels) {
    SkillComponent skills{.maxSlotNum = maxSlotNum,
                          .dataIds = List<int>(size_t(maxSlotNum), -1),
                          .invocationLevels = List<int>(size_t(maxSlotNum), 1)};
    // Handlers of SetSkill run before the component exists.
    for (size_t slot = 0; dataIds && slot < std::min(dataIds->size(), skills.dataIds.size());
         slot++) {
        int id = skills.dataIds[slot] = (*dataIds)[slot];
        if (id != -1) world().Send(EventType::SetSkill, {this, &Data::skillData.Get(id)});
    }
    // Replaces the whole list; RenewTypes lengthens it again if it is too short.
    if (invocationLevels) skills.invocationLevels = *invocationLevels;
    skills.RenewTypes();
    return AddSkill(std::move(skills));
}

void Entity::ChangeCell(int xi, int yi) {
    CellComponent& component = cell();
    component.xi = xi;
    component.yi = yi;
}

bool Entity::CanAdd(int componentType) const {
    // For a map chip, slot number 0 means that its smaller body has no place for this type.
    return !Contains(componentType) && !isDestroyed() &&
           (!IsMapChip() || kSlots[componentType][type()]);
}

void Entity::Add(int componentType, void* component) {
    // Taken before the bit is set, because OnChanged is told the former mask.
    uint64_t before = components();
    SlotOf(componentType) = component;
    body_->components |= uint64_t(1) << componentType;
    if (body_->registered)
        world().entityManager().OnChanged(*this, before, componentType, component);
}

// The type stays present, so the mask does not change and OnExchanged is reported instead of
// OnChanged.
void Entity::Change(int componentType, void* component) {
    void* former = std::exchange(SlotOf(componentType), component);
    Retire(TraitsOf(componentType).release, former);
    if (body_->registered)
        world().entityManager().OnExchanged(*this, componentType, former, component);
}

Entity& Entity::Remove(int componentType) {
    void*& slot = SlotOf(componentType);
    // Removing a component that is not there does nothing and reports nothing.
    if (!slot) return *this;
    void* component = std::exchange(slot, nullptr);
    uint64_t before = components();
    body_->components &= ~(uint64_t(1) << componentType);
    Retire(TraitsOf(componentType).release, component);
    if (body_->registered)
        world().entityManager().OnChanged(*this, before, componentType, component);
    return *this;
}

// An exception does not stop the loop: the remaining components are removed first, then the first
// error is thrown again.
Entity& Entity::RemoveAll() {
    std::exception_ptr error;
    auto remove = [&](int componentType) {
        if (!Contains(componentType)) return;
        try {
            Remove(componentType);
        } catch (...) {
            if (!error) error = std::current_exception();
        }
    };
    if (IsMapChip())
        for (int componentType : kChipTypes) remove(componentType);
    else
        for (int componentType = 0; componentType < kAll; componentType++) remove(componentType);
    if (error) std::rethrow_exception(error);
    return *this;
}

void Entity::Destroy() {
    if (isDestroyed()) return;
    std::exception_ptr error;
    // Computed first, because RemoveAll takes away the cell and the map chip that it depends on.
    Rect cells = hasMapChip() && hasCell() ? Footprint::Of(*this) : Rect();
    try {
        // Sent while the components are still there, so that handlers can read them. An error in a
        // handler must not leave the entity half destroyed, so it is kept until the end.
        world().Send(EventType::EntityDestroyed, {this});
    } catch (...) {
        error = std::current_exception();
    }
    try {
        RemoveAll();
    } catch (...) {
        if (!error) error = std::current_exception();
    }
    // Has to precede Drop, which exchanges the body.
    world().entityManager().Unregister(*this);
    Drop();
    // world() still works after Drop, because the dead body also points to the world.
    world().entityManager().chipRevisions.OnChange(cells);
    if (error) std::rethrow_exception(error);
}

void Entity::Discard() {
    if (!isDraft()) throw std::logic_error("only a draft can be discarded");
    // Sends no event; components still in the body are released with it by ReleaseBody.
    Drop();
}

void Entity::Drop() {
    if (isDestroyed()) return;
    // The arguments are evaluated before the exchange, so world() and type() still come from the
    // living body. From here on isDestroyed() is true, and a second call does nothing.
    Body* body = std::exchange(body_, world().entityManager().BodyOfDead(type()));
    if (body->isPicture) Retire(&ForgetPicture, this);
    Retire(&ReleaseBody, body);
}

// From the next frame on it is like all destroyed pictures, whose memory may have been released.
void Entity::ForgetPicture(void* picture) {
    Entity& entity = *static_cast<Entity*>(picture);
    entity.id_ = -1;
    entity.body_ = Worlds::Instance().Main.entityManager().BodyOfDead(EntityType::Base);
    PictureStorage::Leave(picture);
}

void Entity::Missing(int componentType) const {
    throw std::logic_error(fmt::format("{} has no {}{}", ToString(),
                                       ComponentType::Names[componentType],
                                       isDestroyed() ? ": it was destroyed" : ""));
}

std::string Entity::ToString() const {
    return fmt::format("{} id : {}", IsMapChip() ? "MapChip" : "BaseEntity", id_);
}

}  // namespace game
