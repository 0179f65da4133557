/*
 * Builds the self-contained records that dungeons use in place of world entities, and handles
 * their parts by component type. The factories copy values out of an entity or a data table once,
 * so later changes on one side do not reach the other. What remains as a link is an id, and the
 * accessors look it up anew on each call. The functions that take a type at run time walk one
 * tuple of optionals, whose order has to match ComponentType and the Component variant.
 */
#include "game/combat/game_object.h"

#include <algorithm>
#include <stdexcept>
#include <tuple>

#include "base/text.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/game_friend.h"
#include "game/view/effect_ids.h"
#include "game/view/sprites.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game::conquest {
namespace {

// The product is taken in 64 bits, since a value of 30,000,000 times 100 no longer fits an int. A
// limit of 0 gives 0 instead of a division by zero. The result is rounded down, so 1 of 300 gives
// 0 although hp is still above zero: use isAlive() to ask about death.
int Percent(int value, int most) {
    return most == 0 ? 0 : int(std::clamp<int64_t>(int64_t(value) * 100 / most, 0, 100));
}

// An id of −1 skips the search. An entity that is no longer alive also gives null, so callers need
// only the one test.
Entity* InRealm(int64_t id) {
    Entity* e = id == -1 ? nullptr : Worlds::Instance().Main.GetEntity(id);
    return IsAlive(e) ? e : nullptr;
}

// A tuple of references, so writing to an element changes the object itself. A new component needs
// the same position here as in the enum, the variant, HasComponent, kNames and Saved.
auto Parts(auto& o) {
    return std::tie(o.battler, o.human, o.monster, o.treasure, o.effect, o.animation, o.projectile,
                    o.item, o.attack);
}

}  // namespace

int BattlerComponent::hpRate() const { return Percent(hp, maxHp); }
int BattlerComponent::mpRate() const { return Percent(mp, maxMp); }
const EquipData& BattlerComponent::weapon() const { return Data::equipData.Get(weaponId); }
const EquipData& BattlerComponent::shield() const { return Data::equipData.Get(shieldId); }

Entity* HumanComponent::entity() const {
    // The realm's id wins: with entityId 7 and friend 3, the friend is never asked. Only −1
    // together with a positive friend id leads to the friend's character; −1 and no friend ends in
    // InRealm, which gives null.
    if (entityId != -1 || ownerFriendId <= 0) return InRealm(entityId);
    auto sent = GameFriendManager::GetInstance().GetGameFriend(ownerFriendId);
    return sent ? &sent->GetFriendCharaEntity() : nullptr;
}
const JobData& HumanComponent::job() const { return Data::jobData.Get(jobId); }
Entity* MonsterComponent::entity() const { return InRealm(entityId); }
const MonsterData& MonsterComponent::data() const { return Data::monsterData.Get(dataId); }
const TreasureData& TreasureComponent::data() const { return Data::treasureData.Get(dataId); }

Entity* GameObject::entity() const {
    return human ? human->entity() : monster ? monster->entity() : nullptr;
}
int GameObject::distanceRate() const {
    // 0 also stands for an object that is neither monster nor chest, so it does not prove a place
    // at the start of the floor.
    return monster ? monster->distanceRate : treasure ? treasure->distanceRate : 0;
}

// The result is a copy, so changing it leaves the object as it was. A missing part, or a type
// outside the tuple, gives an empty optional.
std::optional<Component> GameObject::GetComponent(ComponentType type) const {
    std::optional<Component> found;
    int slot = 0;
    auto look = [&](const auto& part) {
        // The count comes first in the condition so that empty parts are counted too. With the
        // test of the part in front, every gap would shift the later slots by one.
        if (slot++ == int(type) && part) found = *part;
    };
    std::apply([&](const auto&... part) { (look(part), ...); }, Parts(*this));
    return found;
}

// The variant's index doubles as the ComponentType. The check comes before the write, so an object
// that causes the exception keeps its old part.
GameObject& GameObject::AddComponent(Component component) {
    static constexpr const char* kNames[] = {"Battler",    "Human",  "Monster",
                                             "Treasure",   "Effect", "Animation",
                                             "Projectile", "Item",   "Attack"};
    if (HasComponent(ComponentType(component.index())))
        throw std::runtime_error(
            std::string("[GameObject] GameObject already has the component type of ") +
            kNames[component.index()] + ".");
    // Picks the optional by its type, which compiles only while each component type occurs exactly
    // once in the tuple.
    std::visit(
        [&]<class Part>(const Part& part) { std::get<std::optional<Part>&>(Parts(*this)) = part; },
        component);
    return *this;
}

GameObject& GameObject::RemoveComponent(ComponentType type) {
    int slot = 0;
    auto remove = [&](auto& part) {
        if (slot++ == int(type)) part.reset();
    };
    std::apply([&](auto&... part) { (remove(part), ...); }, Parts(*this));
    return *this;
}

// Height comes before frames in the arguments but after them in the struct. Both are ints, so a
// swap would compile unnoticed. Throws, like AddComponent, if a projectile is already there.
GameObject& GameObject::AddProjectile(ProjectileComponent::Point start,
                                      ProjectileComponent::Point end, int speed, int maxHeight,
                                      int maxFrame) {
    return AddComponent(ProjectileComponent{
        .start = start, .end = end, .speed = speed, .maxFrame = maxFrame, .maxHeight = maxHeight});
}

// Takes the current HP and MP, so a wounded person enters wounded. Without an equip component the
// ids of the empty weapon and shield are used, which keeps weapon() and shield() on real entries.
GameObject GameObject::CreateHuman(Entity& e) {
    auto value = [&](int id) { return Param::GetValue(&e, id); };
    const EquipComponent* equip = e.findEquip();
    const auto& who = e.human();
    GameObject object;
    object.battler = {.maxHp = Param::GetMaxValue(&e, Param::HP),
                      .hp = value(Param::HP),
                      .maxMp = Param::GetMaxValue(&e, Param::MP),
                      .mp = value(Param::MP),
                      .attack = value(Param::Attack),
                      .defense = value(Param::Defense),
                      .agility = value(Param::Agility),
                      .dexterity = value(Param::Dexterity),
                      .luck = value(Param::Luck),
                      .weaponId = (equip ? equip->weapon() : DataCache::emptyWeapon())->id,
                      .shieldId = (equip ? equip->shield() : DataCache::emptyShield())->id};
    object.human = {.entityId = e.id(), .jobId = who.jobId, .gender = who.gender};
    if (e.hasOwnerPlayer()) object.human->ownerFriendId = ParseInt(e.ownerPlayer().friendId);
    object.animation.emplace();
    return object;
}

// HP and MP start at the full table value of the level, even if the given entity is hurt, because
// only its id is taken from it. A null or dead entity gives −1.
GameObject GameObject::CreateMonster(const MonsterData& data, int level, const Entity* e) {
    auto value = [&](int id) { return data.GetParameter(id, level); };
    GameObject object;
    object.battler = {.maxHp = value(Param::HP),
                      .hp = value(Param::HP),
                      .maxMp = value(Param::MP),
                      .mp = value(Param::MP),
                      .attack = value(Param::Attack),
                      .defense = value(Param::Defense),
                      .agility = value(Param::Agility),
                      .dexterity = value(Param::Dexterity),
                      .luck = value(Param::Luck)};
    object.monster = {.dataId = data.id, .entityId = IsAlive(e) ? e->id() : -1, .level = level};
    object.animation.emplace();
    return object;
}

GameObject GameObject::CreateTreasure(int treasureDataId) {
    GameObject object;
    object.treasure = {.dataId = treasureDataId};
    return object;
}

GameObject GameObject::CreateItem(int x, int y) {
    GameObject object{.x = x, .y = y};
    object.item.emplace();
    return object;
}

GameObject GameObject::CreateEffect(int x, int y, const EffectComponent& effect) {
    GameObject object{.x = x, .y = y};
    object.effect = effect;
    return object;
}
GameObject GameObject::CreateEffect(int x, int y, int effectId, int scale) {
    constexpr int kNoPicture = 10;  // in tests without a screen
    int sebId = EffectIds::SebId(effectId);
    const ResourceManager* set = AppData::GetResourceManager(AppData::RSRES_EFFECT);
    // With resources loaded the effect lasts as long as its sprite, otherwise 10 frames. Here
    // imgId carries the effect's id, while sebId is the sprite found for it.
    return CreateEffect(x, y,
                        {.sebId = sebId,
                         .imgId = effectId,
                         .maxFrame = set ? Deref(set->seb[sebId].get()).GetMaxFrame() : kNoPicture,
                         .scale = scale});
}

}  // namespace game::conquest
