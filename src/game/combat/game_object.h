#pragma once
#include <cstdint>
#include <optional>
#include <variant>

#include "game/game.h"

// Dungeons do not use a world with entities. A fighter there is a copy of a person or monster.
namespace game {
class Entity;
struct EquipData;
struct JobData;
struct MonsterData;
struct TreasureData;
}  // namespace game

namespace game::conquest {

enum class ComponentType : int {
    Battler,
    Human,
    Monster,
    Treasure,
    Effect,
    Animation,
    Projectile,
    Item,
    Attack,
    Count,
};

struct BattlerComponent {
    int maxHp = 0, hp = 0, maxMp = 0, mp = 0;
    int attack = 0, defense = 0, agility = 0, dexterity = 0, luck = 0;
    int attackGauge = 0;                                      // in updates; at the limit he strikes
    int frame = 0, state = 0, teamId = 0, grid = 0, dir = 0;  // saved, but dungeons do not use them
    int weaponId = 0, shieldId = 0;
    bool isLeader = false;

    int hpRate() const;  // percent
    int mpRate() const;
    const EquipData& weapon() const;
    const EquipData& shield() const;
    bool isAlive() const { return hp > 0; }
    void Saved(auto& io) {
        io(maxHp, hp, maxMp, mp, attack, defense, agility, dexterity, luck, attackGauge, frame,
           state, teamId, grid, dir, weaponId, shieldId, isLeader);
    }
};

// The person whom a fighter stands for, from the realm or lent by a friend.
struct HumanComponent {
    int64_t entityId = -1;  // −1: this person is not in the realm
    int jobId = 0, gender = 0;
    int ownerFriendId = -1;  // the friend who lent the character; −1: the player's own

    Entity* entity() const;  // may be null
    const JobData& job() const;
    void Saved(auto& io) { io(entityId, jobId, gender, ownerFriendId); }
};

struct MonsterComponent {
    enum Flag : int { FLAG_BOSS = 1 };
    int dataId = 0;
    int64_t entityId = -1;  // of a monster that came with its owner; −1: it lives in the dungeon
    int level = 0;
    int distanceRate = 0;  // its place, in percent of the floor
    int flag = 0, state = 0;

    Entity* entity() const;
    const MonsterData& data() const;
    void Saved(auto& io) { io(dataId, entityId, level, distanceRate, flag, state); }
};

struct TreasureComponent {
    int dataId = 0, distanceRate = 0;

    const TreasureData& data() const;
    void Saved(auto& io) { io(dataId, distanceRate); }
};

enum class EffectType : int {
    Normal,       // shows a sprite of the set effect once
    DamageValue,  // a number with the digits of `sebId`
    AttackStr,    // a word: frame number `value` of a sprite
};
struct EffectComponent {
    EffectType effectType = EffectType::Normal;
    int sebId = 0, imgId = -1;
    int frame = 0, maxFrame = 0;
    int value = 0, layer = -1, scale = 100;

    void Saved(auto& io) { io(effectType, sebId, imgId, frame, maxFrame, value, layer, scale); }
};

// These components have a place in the save, but no code uses them yet.
struct AnimationComponent {
    int sebId = 0, resSetType = 0;
    void Saved(auto& io) { io(sebId, resSetType); }
};
struct ProjectileComponent {
    struct Point {
        int x = 0, y = 0, h = 0;
        void Saved(auto& io) { io(x, y, h); }
    };
    Point start, end;
    int speed = 0, maxFrame = 0, maxHeight = 0, frame = 0;
    void Saved(auto& io) { io(start, end, speed, maxFrame, maxHeight, frame); }
};
struct ItemComponent {
    void Saved(auto&) {}
};
struct AttackComponent {
    void Saved(auto&) {}
};

// In the order of ComponentType
using Component = std::variant<BattlerComponent, HumanComponent, MonsterComponent,
                               TreasureComponent, EffectComponent, AnimationComponent,
                               ProjectileComponent, ItemComponent, AttackComponent>;

// A member of a party, a monster or chest on its way, or a number that rises.
struct GameObject {
    int x = 0, y = 0, h = 0;  // in pixels of the dungeon's window

    std::optional<BattlerComponent> battler;
    std::optional<HumanComponent> human;
    std::optional<MonsterComponent> monster;
    std::optional<TreasureComponent> treasure;
    std::optional<EffectComponent> effect;
    std::optional<AnimationComponent> animation;
    std::optional<ProjectileComponent> projectile;
    std::optional<ItemComponent> item;
    std::optional<AttackComponent> attack;

    bool HasComponent(ComponentType type) const {
        const bool has[] = {battler.has_value(),    human.has_value(),  monster.has_value(),
                            treasure.has_value(),   effect.has_value(), animation.has_value(),
                            projectile.has_value(), item.has_value(),   attack.has_value()};
        return has[int(type)];
    }
    // For code that knows the type of the component only at run time.
    std::optional<Component> GetComponent(ComponentType type) const;
    GameObject& AddComponent(Component component);  // throws if it already has one of this type
    GameObject& RemoveComponent(ComponentType type);
    GameObject& AddProjectile(ProjectileComponent::Point start, ProjectileComponent::Point end,
                              int speed, int maxHeight, int maxFrame);

    static GameObject CreateHuman(Entity& e);
    static GameObject CreateMonster(const MonsterData& data, int level, const Entity* e = nullptr);
    static GameObject CreateTreasure(int treasureDataId);
    static GameObject CreateItem(int x, int y);
    static GameObject CreateEffect(int x, int y, const EffectComponent& effect);
    static GameObject CreateEffect(int x, int y, int effectId, int scale);  // of effect_ids.h

    Entity* entity() const;    // the entity of the realm that it stands for; may be null
    int distanceRate() const;  // of a monster or a chest
    bool isBoss() const { return monster && monster->flag & MonsterComponent::FLAG_BOSS; }

    void Saved(auto& io) {
        io(x, y, h);
        int slots = int(ComponentType::Count), slot = 0;
        io(slots);
        io.Expect(slots == int(ComponentType::Count), "a thing in a dungeon has unknown parts");
        auto part = [&](auto& component) {
            int type = slot++;
            bool present = component.has_value();
            io(present);
            if (!present) return component.reset();
            int saved = type;
            io(saved);
            io.Expect(saved == type, "a thing in a dungeon has unknown parts");
            if (!component) component.emplace();
            io(*component);
        };
        part(battler), part(human), part(monster), part(treasure), part(effect), part(animation),
            part(projectile), part(item), part(attack);
    }
};

// Sorts by distance: the object that the party meets first comes first.
struct GameObjectComparer {
    static int Compare(const GameObject& a, const GameObject& b) { return b.x - a.x; }
    bool operator()(const GameObject& a, const GameObject& b) const { return Compare(a, b) > 0; }
};

}  // namespace game::conquest
