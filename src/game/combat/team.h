#pragma once
#include "game/ecs/entity.h"
#include "io/stream.h"

namespace game {
class ParamSet;
struct SkillComponent;

// One side of a fight. The leader does not have to be one of the fighters.
struct TeamMember {
    static constexpr int DATA_VERSION = 100, MONSTER_DATA_ID_OFFSET = 10000;

    Entity* Leader = nullptr;
    game::Entities Entities;

    TeamMember() = default;
    TeamMember(Entity* leader, game::Entities entities)
        : Leader(leader), Entities(std::move(entities)) {}
    // Reads the team that another player has sent. Data that our tables do not know is refused.
    TeamMember(World& world, const Bytes& teamData, bool isDraft);

    Bytes UploadSerialize() const;
};
// Takes over abilities and skills that another player has sent, within the limits of our tables.
void TakeAbilities(Entity& e, const ParamSet& sent);
void TakeSkills(SkillComponent& skills, int slots, List<int> ids, List<int> invocationLevels);

struct Team {
    int Id = 0;
    TeamMember Member;
};

}  // namespace game
