/*
 * Writes a world to a stream and reads it back by position, so each reading method must take
 * exactly the fields, in the same order, that its writing counterpart puts out. World calls
 * EntityManager first and SystemManager second. Entities go out as a table followed by their
 * components, so that loading can create them all before it reads the first component.
 * UpdateSerializationEntities must have run before a save, as it collects the entities to write.
 * Entity::Clone uses the same serializers to copy an entity through memory.
 */
#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <span>
#include <stdexcept>

#include "base/errors.h"
#include "game/data/parameter.h"
#include "game/ecs/component_table.h"
#include "game/ecs/components.h"
#include "game/ecs/components/former_layouts.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/system_row.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_chip.h"
#include "game/program/systems.h"

// The format of a saved world: the next id, a table of the entities, their components in the same
// order, and then the data of each system, in the order of the systems.
namespace game {
namespace {

// Most of a save are map chips. So their components are written directly, without the table of
// types.
template <class... Component>
struct Components {
    static constexpr int kTypes[] = {ComponentTypeOf<Component>...};

    static void Write(const Entity& chip, SaveWriter& out) {
        uint64_t present = chip.components();
        int bit = 0;
        // One bit for each listed component, the first in bit 0: a chip with only the first and
        // the third gets 1 + 4 = 5. The sixteen of SavedOfChip fill the mask, so a longer list
        // needs a wider type here and in DeserializeComponents.
        uint16_t mask = 0;
        ((mask |= uint16_t((present >> ComponentTypeOf<Component> & 1) << bit++)), ...);
        out(mask);
        // The null pointers only carry the type C into the lambda.
        auto write = [&]<class C>(const C*) {
            if (present >> ComponentTypeOf<C> & 1)
                out(ComponentTypeOf<C>, *static_cast<C*>(chip.GetComponent(ComponentTypeOf<C>)));
        };
        (write(static_cast<const Component*>(nullptr)), ...);
    }
};
// The saved components of a map chip. The order is that of the bits in its mask.
using SavedOfChip =
    Components<MapChipComponent, CellComponent, SebComponent, ImageComponent, ParameterComponent,
               GarbageComponent, ModifyAnimationComponent, GatherableComponent, DirectionComponent,
               ConstructionComponent, MapChipRectComponent, InvisibleComponent, DepthComponent,
               MiningComponent, FacilityComponent, TriggerComponent>;
constexpr auto& kSavedOfChip = SavedOfChip::kTypes;

}  // namespace

void Entity::SerializeComponents(SaveWriter& out) const {
    auto write = [&](int type) { TraitsOf(type).serialize(out, GetComponent(type)); };
    if (IsMapChip()) {
        SavedOfChip::Write(*this, out);
    } else {
        out(int8_t(ComponentType::Counts));
        int next = 0;
        // Each turn clears the lowest set bit. Components 2 and 5 give two zeros, true and
        // component 2, two zeros, true and component 5, then zeros from type 6 up to Counts. The
        // reader takes each zero as the flag of an absent type.
        for (uint64_t left = components(); left; left &= left - 1) {
            int type = std::countr_zero(left);
            out.Zeros(size_t(type - next));
            out(true);
            write(type);
            next = type + 1;
        }
        out.Zeros(size_t(ComponentType::Counts - next));
    }
}

void Entity::ReadComponent(int type, SaveReader& in) { Add(type, TraitsOf(type).deserialize(in)); }

void Entity::DeserializeComponents(SaveReader& in) {
    if (IsMapChip()) {
        uint16_t mask = 0;
        in(mask);
        for (size_t bit = 0; bit < std::size(kSavedOfChip); bit++) {
            if (!(mask >> bit & 1)) continue;
            int8_t type = 0;
            in(type);
            // Another type here means that data and list are out of step; its deserializer would
            // misread all that follows.
            if (type != kSavedOfChip[bit])
                throw IllegalFileException(fmt::format("{} has component {} in the place of {}",
                                                       ToString(), type, kSavedOfChip[bit]));
            ReadComponent(type, in);
        }
        RestoreMapChip(*this);
    } else {
        int8_t count = 0;
        in(count);
        // The count is that of the save: one with fewer types ends sooner, and flags beyond Counts
        // are accepted as long as they are false.
        for (int type = 0; type < count; type++) {
            bool present = false;
            in(present);
            if (!present) continue;
            if (type >= ComponentType::Counts)
                throw IllegalFileException(
                    fmt::format("{} has the unknown component {}", ToString(), type));
            ReadComponent(type, in);
        }
    }
}

void Entity::OnDeserializedComponents() {
    if (IsMapChip()) return TidyMapChip(*this);
    for (int type = 0; type < ComponentType::Counts; type++)
        if (void* component = GetComponent(type)) TraitsOf(type).onDeserialized(component);
}

// What the serializer of a type leaves out is not copied, and neither are the id and the flags of
// the entity.
Entity& Entity::Clone(World& world, bool isDraft) const {
    Entity& clone = world.CreateEntity(type(), isDraft);
    for (int type = 0; type < ComponentType::Counts; type++) {
        if (!Contains(type)) continue;
        SaveWriter out;
        TraitsOf(type).serialize(out, GetComponent(type));
        SaveReader in(out.bytes(), Worlds::Instance().Main);
        clone.ReadComponent(type, in);
    }
    return clone;
}

void EntityManager::UpdateSerializationEntities() {
    serializationEntities_.clear();
    for (const Member& member : entities_)
        if (member.entity && !member.entity->Check(Entity::FLAG_NOT_SERIALIZE))
            serializationEntities_.push_back(member.entity);
    isSnapshotTaken_ = true;
}

// Map chips without a MapChip component are not saved.
void EntityManager::RemoveInvalidMapChips() {
    auto isInvalid = [](const Entity* entity) {
        return entity && entity->IsMapChip() && !entity->hasMapChip();
    };
    // Collected first and destroyed after the loop, which still reads the chips. A chip that stays
    // drops the invalid ones from the children of its cell, so that no pointer to them is left
    // there.
    Entities invalid;
    for (Entity* entity : serializationEntities_) {
        if (!entity->IsMapChip()) continue;
        if (isInvalid(entity))
            invalid.push_back(entity);
        else if (auto* cell = entity->findCell())
            std::erase_if(cell->children, isInvalid);
    }
    DestroyEntities(invalid, nullptr);
}

void EntityManager::WriteEntities(SaveWriter& out, std::span<Entity* const> entities) {
    out.Count(entities);
    for (const Entity* entity : entities)
        out(entity->body_->type, entity->id_, entity->body_->flag);
    for (const Entity* entity : entities) entity->SerializeComponents(out);
}

Entities EntityManager::ReadEntities(SaveReader& in, bool areDrafts) {
    Entities entities;
    in.Count(entities);
    if (!areDrafts) {
        byId_.Reserve(byId_.size() + entities.size());
        entities_.reserve(entities_.size() + entities.size());
    }
    for (Entity*& entity : entities) {
        int8_t type = 0;
        in(type);
        // Create needs the type, so it comes first in the table. The saved id then replaces the
        // -1.
        entity = &Create(type, -1);
        in(entity->id_, entity->body_->flag);
        if (areDrafts) continue;
        Register(*entity);
        entity->body_->registered = false;  // subsets get it after its components were read
    }
    // All entities exist by now, so the data of a component can refer to one further down the
    // table. The hooks wait in turn until every component has been read.
    for (Entity* entity : entities) entity->DeserializeComponents(in);
    for (Entity* entity : entities) entity->OnDeserializedComponents();
    if (!areDrafts)
        for (Entity* entity : entities) Note(*entity), entity->body_->registered = true;
    return entities;
}

void EntityManager::Serialize(SaveWriter& out) {
    if (!isSnapshotTaken_)
        throw std::logic_error("UpdateSerializationEntities was not called before the save");
    RemoveInvalidMapChips();
    out(createdEntitesNum_);
    WriteEntities(out, serializationEntities_);
}

void EntityManager::Deserialize(SaveReader& in) {
    in(createdEntitesNum_);
    ReadEntities(in, false);
}

void SystemManager::Serialize(SaveWriter& out) {
    // rows_ and systems_ run in parallel. Nothing written here tells which system a row belongs
    // to, so loading needs the same systems in the same order.
    for (size_t i = 0; i < systems_.size(); i++) {
        systems_[i]->OnBeforeSerialize();
        rows_[i]->write(*systems_[i], out);
    }
}

void SystemManager::Deserialize(SaveReader& in) {
    for (size_t i = 0; i < systems_.size(); i++) {
        try {
            rows_[i]->read(*systems_[i], in);
            // Runs before the later systems are read, so it cannot count on their saved state.
            systems_[i]->OnDeserialized();
        } catch (const MorvoException& error) {
            throw IllegalFileException(GetSystemName(*systems_[i]) + ": " + error.what(),
                                       error.DisplayMessage());
        }
    }
}

void World::Serialize(OutputStream& stream) {
    SaveWriter out(stream);
    entityManager_.Serialize(out);
    systemManager_.Serialize(out);
    out.Flush();
}

void World::Deserialize(InputStream& stream) {
    size_t start = stream.Position();
    // A stream whose version is 0 is read as the current format.
    int version = stream.version ? stream.version : SaveWriter::version();
    SaveReader in(stream.Take(stream.Available()), *this, version);
    entityManager_.Deserialize(in);
    // SystemManager::Deserialize walks the existing systems to know what to read, so they are
    // created before it.
    Systems::CreateSystems(*this);
    systemManager_.Deserialize(in);
    // The reader was given all the remaining bytes. Going back to the end of what it used, say 100
    // + 5000 = 5100, leaves the rest to whoever reads the stream next.
    stream.Seek(start + in.position());
    isLoaded_ = true;
}

}  // namespace game
