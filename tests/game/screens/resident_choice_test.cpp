/*
 * Checks who can be picked in each mode of the resident list, in what order people are listed and
 * what reason is given for a refusal. The tests share a fixture that adds an empty plot to a first
 * town and settles people by the name of their job. They then set flags, states, land or posts on
 * those people directly, without playing through the events that lead there, and ask the selection
 * functions for their answer.
 */
#include "game/screens/people/resident_choice.h"

#include "game/ai/character_factories.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/first_town.h"
#include "game/screens/people/open.h"

namespace game {
namespace {

class Choice : public FirstTown {
  public:
    Choice() : land(world.CreateEntity().AddLand({})) {}

    Entity& Settle(std::string_view job) {
        for (const JobData& data : Data::jobData)
            if (data.name == job) {
                Entity* human =
                    world.CreateHuman({.job = data.id, .at = Location{80, 80}, .town = &town()});
                return human->AddResident({.town = &town()});
            }
        // FAIL ends the test when no job has this name. The throw after it spares the function a
        // path that returns nothing.
        FAIL("nobody is a ", job);
        throw 0;
    }
    // Goes through the whole table and puts each skill of the wanted type in slot 0, so it is the
    // type that counts and not which skill of that type the person ends up with.
    static void Teach(Entity& human, int skillType) {
        for (const SkillData& skill : Data::skillData)
            if (skill.type == skillType) human.skill().SetSkillAt(0, skill.id, human, true, false);
    }

    Entity& land;
};

}  // namespace

TEST_CASE_FIXTURE(Choice, "each mode of the list offers other people") {
    Entity& tower = Build("見張り台");
    using H = HumanComponent;
    struct Kind {
        const char *name, *job;
        void (*change)(Choice&, Entity&);
        const char* modes;  // modes in which the person can be chosen, as hexadecimal digits
    };
    // The newcomer is the row to compare with: a surveyor loses modes 3, 5 and B, and a guest
    // loses 5 but gains 6. Luck at level 5 adds mode A while level 4 does not, and a ruler does
    // not get A even at level 5.
    const Kind kinds[] = {
        {"newcomer", "島民", [](Choice&, Entity&) {}, "012345789B"},
        {"cannot keep watch", "農夫", [](Choice&, Entity&) {}, "01235789B"},
        {"owner of the land", "島民",
         [](Choice& choice, Entity& e) {
             // Land and person refer to each other, so both sides are set. The plot is shared by
             // the whole table and keeps this resident in the rows that follow.
             choice.land.land().residents = {&e};
             e.resident().land = &choice.land;
         },
         "034589B"},
        {"surveyor", "島民", [](Choice&, Entity& e) { e.human().FlagOn(H::FLAG_SURVEY); },
         "0124789"},
        {"lookout", "島民",
         [](Choice&, Entity& e) {
             e.ai().priorityState = H::STATE_LOOKOUT;
             e.human().FlagOn(H::FLAG_LOOKOUT);
         },
         "0125789"},
        {"wounded", "島民", [](Choice&, Entity& e) { e.ai().state = H::STATE_DOWN; }, "0123789"},
        {"has had his lesson", "島民",
         [](Choice&, Entity& e) { Param::SetValue(&e, Param::InhertNum, 1, true); }, "01234578B"},
        {"experienced", "島民", [](Choice&, Entity& e) { e.parameter()[Param::Luck].SetLevel(5); },
         "012345789AB"},
        {"nearly so", "島民", [](Choice&, Entity& e) { e.parameter()[Param::Luck].SetLevel(4); },
         "012345789B"},
        {"ruler", "王様", [](Choice&, Entity& e) { e.parameter()[Param::Luck].SetLevel(5); },
         "01234789B"},
        {"guest", "島民",
         [](Choice&, Entity& e) { e.AddOwnerPlayer({.equipLevels = List<int>(5, 1)}); },
         "012346789B"},
    };
    for (const Kind& kind : kinds) {
        CAPTURE(kind.name);
        Entity& human = Settle(kind.job);
        kind.change(*this, human);
        std::string modes;
        // Each mode that accepts the person adds its digit, so 10 becomes A and 11 becomes B. The
        // digits are in rising order, which the expected strings must follow.
        for (int mode = 0; mode < RESIDENT_LIST_MODE_END; mode++)
            if (CanSelectResident({.mode = mode, .land = &land, .facility = &tower}, human))
                modes += "0123456789AB"[mode];
        CHECK(modes == kind.modes);
    }
}

TEST_CASE_FIXTURE(Choice, "a workplace needs people with its skill") {
    // The last row shows both extremes: one place takes a person without any skill, and the other
    // refuses even a skilled one.
    const struct {
        const char* post;
        int skill;
        bool fits;
    } rows[] = {
        {"鉱山", SkillData::TYPE_NONE, false},      {"鉱山", SkillData::TYPE_MINING, true},
        {"研究所", SkillData::TYPE_NONE, false},    {"研究所", SkillData::TYPE_RESEARCH, true},
        {"荷車置き場", SkillData::TYPE_NONE, true}, {"タウンホール", SkillData::TYPE_MINING, false},
    };
    for (const auto& [post, skill, fits] : rows) {
        Entity& human = Settle("島民");
        if (skill != SkillData::TYPE_NONE) Teach(human, skill);
        Entity& place = world.CreateEntity().Addfacility({});
        place.AddMapChip({.dataId = ChipCalled(post).id});
        CAPTURE(post);
        CAPTURE(skill);
        CHECK(CanSelectResident({.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &place},
                                human) == fits);
        // A destroyed workplace takes nobody, not even a person who fitted a moment ago.
        place.Destroy();
        CHECK_FALSE(CanSelectResident({.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &place},
                                      human));
    }
}

TEST_CASE_FIXTURE(Choice, "available people come first, then explorers with more journeys") {
    Entity& settled = Settle("島民");
    settled.resident().land = &land;
    Entity &idle = Settle("島民"), &travelled = Settle("島民"), &guard = Settle("島民");
    travelled.human().explorerCount = 3;
    guard.human().explorerCount = 9;
    guard.human().FlagOn(HumanComponent::FLAG_LOOKOUT);
    auto order = [&](int mode) {
        Entities found = FindResidents(world, &town(), {.mode = mode});
        // A king is taken out, so that just the four people settled here are compared.
        std::erase_if(found, [](Entity* e) { return e->human().job().isKing(); });
        return found;
    };
    // Whoever has land comes last here. The other three keep the order in which they settled, and
    // their journeys do not matter.
    CHECK(order(RESIDENT_LIST_MODE_LAND_GIVE) == Entities{&idle, &travelled, &guard, &settled});
    // Three journeys put one person ahead of the two with none, who keep their order. The guard
    // has nine but is on lookout, so he still comes last.
    CHECK(order(RESIDENT_LIST_MODE_EXPLORER_SELECT) ==
          Entities{&travelled, &settled, &idle, &guard});
    CHECK(FindResidents(world, nullptr, {}).empty());
}

TEST_CASE_FIXTURE(Choice, "a person without the skill gets another reason than a busy one") {
    ResidentListOptions miners{.mode = RESIDENT_LIST_MODE_STAFF_SELECT, .facility = &Build("鉱山")};
    Entity &cook = Settle("料理人"), &miner = Settle("鉱夫");
    CHECK(CanSelectResident(miners, miner));
    CHECK_FALSE(CanSelectResident(miners, cook));
    // The reason can also be asked for someone who may be chosen. The miner's answer serves as the
    // text without a missing skill, so the test need not know the wording.
    CHECK(WhyNotSelect(miners, cook) != WhyNotSelect(miners, miner));  // the miner has the skill
}

TEST_CASE_FIXTURE(Choice, "who has a post cannot explore, and the reason names the building") {
    Entity &tower = Build("見張り台"), &guard = Settle("衛兵");
    TownSystem::AttachStaff(tower, &guard, 0);
    ResidentListOptions explorers{.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT};
    CHECK_FALSE(CanSelectResident(explorers, guard));
    CHECK(WhyNotSelect(explorers, guard) == "見張り台の担当です");
}

TEST_CASE_FIXTURE(Choice, "who cannot leave the town says which post or journey it is") {
    ResidentListOptions leaving{.mode = RESIDENT_LIST_MODE_RELOCATION_SELECT};
    Entity &tower = Build("見張り台"), &guard = Settle("衛兵"), &cook = Settle("料理人");
    // An empty reason means that nothing keeps the person in town.
    CHECK(WhyNotSelect(leaving, cook).empty());
    cook.human().FlagOn(HumanComponent::FLAG_SURVEY);
    CHECK(WhyNotSelect(leaving, cook) == "調査中");
    TownSystem::AttachStaff(tower, &guard, 0);
    CHECK(WhyNotSelect(leaving, guard) == "見張り台の担当です");
}

TEST_CASE_FIXTURE(Choice, "a lodger who is to get a house hears whose bed has to go first") {
    Entity &host = Settle("島民"), &cook = Settle("料理人");
    // The host stands first in the list of residents and the cook second, which makes the cook the
    // lodger. The names come from the people themselves, so the checks look for the host's name
    // inside the reason.
    land.land().residents = {&host, &cook};
    host.resident().land = cook.resident().land = &land;
    ResidentListOptions plots{.mode = RESIDENT_LIST_MODE_LAND_GIVE};
    CHECK(WhyNotSelect(plots, cook).find(host.human().name) != std::string::npos);
    CHECK(WhyNotSelect(plots, host).find(host.human().name) == std::string::npos);
}

}  // namespace game
