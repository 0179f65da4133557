#pragma once
#include "game/ecs/entity.h"
#include "io/stream.h"

namespace game {
class ParamSet;
struct SkillComponent;

// One side of a fight. Its leader need not be among those who fight.
struct TeamMember {
    static constexpr int DATA_VERSION = 100, MONSTER_DATA_ID_OFFSET = 10000;

    Entity* Leader = nullptr;
    game::Entities Entities;

    TeamMember() = default;
    TeamMember(Entity* leader, game::Entities entities)
        : Leader(leader), Entities(std::move(entities)) {}
    // The team of another player, as he has sent it; refuses what our tables do not know.
    TeamMember(World& world, const Bytes& teamData, bool isDraft);

    Bytes UploadSerialize() const;
};
// What another player has sent of somebody's abilities and skills, as far as our tables go.
void TakeAbilities(Entity& e, const ParamSet& sent);
void TakeSkills(SkillComponent& skills, int slots, List<int> ids, List<int> invocationLevels);

struct Team {
    int Id = 0;
    TeamMember Member;
};

}  // namespace game
