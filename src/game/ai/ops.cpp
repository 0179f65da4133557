/*
 * Carries out the commands in an entity's script queue. RunCommands finds the row of kOps for the
 * front command, calls its function, and decides from the result and the row's flow whether to
 * remove the command and whether to go on in this update. The words of a command are its arguments
 * and also its memory: functions keep counters and flags there from one update to the next.
 * Functions that rebuild the queue remove their own command and return false, so nothing is popped
 * twice.
 */
#include "game/ai/ops.h"

#include "base/bit_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/define.h"
#include "game/ai/fight.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/define.h"
#include "game/combat/exp_system.h"
#include "game/combat/skill_system.h"
#include "game/common/resource_sets.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/queue_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"

// What each command does. RunCommands removes finished commands from the queue.
namespace game {
namespace {

bool ScrMove(Entity& e, Command& c) {
    if (!Move(e, c.w[1], c.w[2], c.w[3])) return false;
    // MoveSystem adds the speed in every update, so the entity would slide on past its goal if
    // this were left out.
    e.speed().vx = e.speed().vz = 0;
    // The energy is taken once for each finished move, not for each update on the way.
    if (HumanComponent* human = e.findHuman();
        human && human->Check(HumanComponent::FLAG_DASH | HumanComponent::FLAG_DASH_ALWAYS))
        e.parameter()[Param::Energy].Sub(Define::kRunTires);
    return true;
}

// The steps of the way take the place of this command, so it is removed first.
bool WalkRoute(Entity& e, Command& command, Ground ground) {
    // The reference dies with pop_front below, so the words are read from a copy.
    Command c = command;
    AIComponent& ai = e.ai();
    const MapComponent& map = e.world().map();
    ai.scripts.pop_front();
    if (ground == Ground::Walk) {
        // The command holds world coordinates, but teleports work with cells. With a step of 24, x
        // = 120 is cell 5.
        if (UseTeleportIfSatisfyConditions(e, c.w[1] / map.stepX, c.w[2] / map.stepZ)) return false;
        if (IsOnFlyingVehicle(e)) {
            const PositionComponent& p = e.position();
            // Words 4 to 6 keep the starting point, from which ScrFly measures its progress. Word
            // 7 starts as the same height and is rewritten during the climb.
            ai.scripts.push_front(
                {SCR_FLY, c.w[1], c.w[2], c.w[3], int(p.x), int(p.y), int(p.z), int(p.y)});
            return false;
        }
    }
    MoveStart(e, ground, c.w[1], c.w[2], c.w[3], c.w[5] == 0);
    return false;
}
bool ScrMoveRoute(Entity& e, Command& c) { return WalkRoute(e, c, Ground::Walk); }
bool ScrMoveAttackRoute(Entity& e, Command& c) { return WalkRoute(e, c, Ground::Attack); }

// To turn right round, a character first shows its front for one update.
bool ScrRotate(Entity& e, Command& c) {
    int& dir = e.direction().dir;
    // Word 2 is the pause after the first half of a turn. The direction stays as it is while this
    // counts down.
    if (c.w[2] > 0) return c.w[2]--, false;
    // Opposite directions differ by 2. From 0 to 2, the first update shows 1, the second uses up
    // the pause and the third sets 2. The direction in between is always next to the goal, so this
    // test does not match a second time.
    if (dir != c.w[1] && (dir + 2) % 4 == c.w[1]) {
        dir = dir % 2 == 0 ? 1 : 2;
        c.w[2] = 1;
        return false;
    }
    dir = c.w[1];
    return true;
}

// The new state may change the queue, so the command is removed first. The same change may have
// been requested several times, but the state begins only once: otherwise it would also plan its
// steps several times.
bool ScrChangeState(Entity& e, Command& command) {
    // The loop below compares with this copy, as its first pop destroys the original. Only equal
    // requests directly behind one another are dropped; one further back stays.
    Command c = command;
    std::deque<Command>& queue = e.ai().scripts;
    while (!queue.empty() && queue.front().w == c.w) queue.pop_front();
    AISystem::ChangeState(e, c.w[1], c.w[2]);
    return false;
}
// A wait of 3 ends in the third update, and the next command starts in that same update. Values of
// 1 or less end at once.
bool ScrWait(Entity&, Command& c) { return --c.w[1] <= 0; }
bool ScrFukidashi(Entity& e, Command& c) {
    // Shorter commands hold the flags in one word. Plan::Say splits them into two, which are
    // joined again here.
    int64_t flags = c.n < 3 ? c.w[1] : BitUtil::Join(c.w[1], c.w[2]);
    e.world().CreateFukidashi(e, 0, BalloonFlags(flags), 20);
    return true;
}
bool ScrQueue(Entity& e, Command& c) {
    e.RemoveQueue();
    e.AddQueue({.queueModelId_ = c.w[1],
                .queueXi_ = c.w[2],
                .queueYi_ = c.w[3],
                .queueWiatFrame_ = c.w[4]});
    return true;
}
bool ScrReturnQueue(Entity& e, Command&) {
    e.RemoveQueue();
    return true;
}
bool ScrFlagOn(Entity& e, Command& c) { return e.human().FlagOn(c.w[1]), true; }
bool ScrFlagOff(Entity& e, Command& c) { return e.human().FlagOff(c.w[1]), true; }
bool ScrSleep(Entity&, Command&) { return true; }
bool ScrChangeAnime(Entity& e, Command& c) {
    return AnimationSet::ChangeAnimation(e, c.w[1], false), true;
}
bool ScrPlayAnime(Entity& e, Command& c) {
    // Word 2 counts the updates, and 0 marks the first one. Only then is the length looked up and
    // the animation started, or it would begin again each time.
    if (c.w[2] == 0) {
        c.w[3] = AnimationSet::GetLength(e, c.w[1]);
        AnimationSet::ChangeAnimation(e, c.w[1], true);
    }
    return ++c.w[2] >= c.w[3];
}
bool ScrChangePhase(Entity& e, Command& c) { return e.ai().phase = c.w[1], true; }
bool ScrClimb(Entity& e, Command& c) {
    if (!MoveVertical(e, c.w[1], 0)) return false;
    // Without this, MoveSystem would go on lifting the entity.
    e.speed().vy = 0;
    return true;
}
bool ScrExp(Entity& e, Command& c) {
    // Word 1 tells whether the experience has been given; after that only the display time runs.
    // Plan::Exp with 50 points sets 50 / 5 + 35 = 45 further updates.
    if (c.w[1] == 1) return c.w[4]-- <= 1;
    // Set before the award, because an event sent by it may empty the queue that holds this
    // command.
    c.w[1] = 1;
    ExpSystem::Award(e, c.w[2], c.w[3]);
    return false;
}
// Replaces a fade that is still running. It is done at once, so the next commands run while the
// picture fades.
bool Fade(Entity& e, ModifyAnimationComponent::Type type, int length) {
    e.RemoveModifyAnimation();
    e.AddModifyAnimation({.type = type, .maxFrame = length});
    return true;
}
bool ScrFadeIn(Entity& e, Command& c) {
    return Fade(e, ModifyAnimationComponent::Type::ShowAndFadeIn, c.w[1]);
}
bool ScrFadeOut(Entity& e, Command& c) {
    return Fade(e, ModifyAnimationComponent::Type::FadeOutAndHide, c.w[1]);
}
// Rises steeply and comes down gently. Seen from above the way is straight.
bool ScrFly(Entity& e, Command& c) {
    PositionComponent& p = e.position();
    // Distances are the sum of both axes. From (0, 0) to (300, 100) the total is 400, so the climb
    // ends after 200, and total / 10 makes longer flights go higher.
    int total = std::abs(c.w[1] - c.w[4]) + std::abs(c.w[2] - c.w[6]);
    int left = std::abs(c.w[1] - int(p.x)) + std::abs(c.w[2] - int(p.z));
    int flown = total - left, half = total / 2;
    if (flown < half) {
        // The last height of the climb stays in word 7, and the descent starts from it without a
        // jump.
        c.w[7] = Easing::BackOut(c.w[5], total / 10, half, flown);
        p.y = float(c.w[7]);
    } else {
        p.y = Easing::SineInOut(c.w[7], 0, half, flown - half);
    }
    // Words 1 to 3 mean the same as in a plain move, so ScrMove does the travelling and decides
    // when the flight is over.
    return ScrMove(e, c);
}
bool ScrPickUp(Entity& e, Command& c) {
    Entity* thing = e.world().GetEntity(c.w[1]);
    // The thing may have vanished since the command was queued. It then counts as done, so the
    // queue does not get stuck.
    if (!IsAlive(thing) || !thing->hasPosition()) return true;
    if (HumanComponent* human = e.findHuman(); human && thing->hasMaterial()) {
        // A human shows the material as part of its own picture, while the thing itself is hidden
        // below.
        human->imgIds[HumanComponent::IMG_LIFT] = thing->material().GetData().GetDropImgId();
        AnimationSet::SetHumanImgs(e);
    }
    // If the thing has a speed component, MoveSystem now keeps it with its carrier.
    thing->position().parent = &e;
    thing->AddInvisible();
    return true;
}
bool ScrEquipExp(Entity& e, Command& c) {
    EquipData* gear = Data::equipData.Find(c.w[2]);
    if (!gear) return true;
    // The first update only creates the gauge, while the gear still has its old experience to
    // start from.
    if (c.w[1] == 0) {
        constexpr int kGauge = 6;
        c.w[1] = 1;
        e.world().CreateGauge(e, {.type = kGauge,
                                  .from = gear->exp(),
                                  .to = gear->exp() + c.w[3],
                                  .most = gear->maxExp(),
                                  .img = RESGAUGE_IMG_EQIUP_EXP,
                                  .maxFrame = c.w[3] + 20,
                                  .flag = 2,
                                  .option = c.w[2],
                                  .option2 = c.w[3]});
        return false;
    }
    // One point is added per update, so each level-up shows its effect at the moment it is
    // reached.
    if (c.w[3] > 0) {
        c.w[3]--;
        if (gear->AddExpAndLevelup(1)) {
            const PositionComponent& p = e.position();
            e.world().CreateEffect({.at = {p.x, p.y + 48, p.z},
                                    .type = EffectComponent::TYPE_EQUIP_LEVEL_UP,
                                    .res = AppData::RSRES_COM,
                                    .seb = RESCOM_SEB_LEVEL_UP,
                                    .maxFrame = 40});
        }
    }
    // Both the display time and the points must have run out. Plan::EquipExp gives 20 points 39
    // updates, so the time decides; 50 points get 45, so the command lasts until the 50th point.
    return c.w[4]-- <= 1 && c.w[3] == 0;
}
bool ScrDropOff(Entity& e, Command&) { return AISystem::DropOff(e), true; }

// A single blow falls in the middle of the movement. Several blows follow each other quickly.
bool ScrSkill(Entity& e, Command& c) {
    constexpr int kInterval = Define::SKILL_CONTINUITY_ATTACK_INTERVAL;
    const SkillData* skill = Data::skillData.Find(c.w[3]);
    if (!skill) return true;
    // A count of 0 is treated as many but is never open, so the command ends without a blow.
    bool many = skill->count != 1;
    int frame = c.w[4]++, hits = c.w[6], length = c.w[5];
    bool open = many ? hits < skill->count : hits < 1;
    auto show = [&](int behavior, int rate) {
        AnimationSet::ChangeAnimation(e, behavior, false);
        if (e.hasAnimation()) e.animation().rate = rate;
    };
    // A series restarts the motion for each blow, four times as fast if there is more than one.
    if (frame == 0 || (many && open && frame % kInterval == 0))
        show(skill->motion, skill->count > 1 ? 4 : 1);
    // The last kSwing updates of a series are spent in the waiting pose, after the time for the
    // blows is over.
    if (many && length == frame + Ai::kSwing && frame > 0)
        show(AnimationSet::BEHAVIOR_EQUIP_WAIT, 1);
    // In a series each blow falls one update after its motion starts: with three blows and the
    // interval i, at frames 1, i + 1 and 2i + 1. A single blow falls at kBlow.
    bool strikes = open && (many ? frame % kInterval == 1 : frame == Ai::kBlow);
    // A series does not end on time alone; all its blows must have fallen, too.
    bool done = length < frame + 1 && (!open || !many);
    if (strikes) {
        Entity* opponent = e.world().GetEntity(BitUtil::Join(c.w[1], c.w[2]));
        c.w[6]++;  // counted first: after the blow the queue may be another one
        SkillSystem::UseSkill(e, opponent, *skill, hits, 0);
        // The command may be gone after the blow, so it is not touched again, and false keeps
        // RunCommands from popping whatever stands in front now.
        return false;
    }
    if (!done) return false;
    // The faster rate of a series must not carry over to the next animation.
    if (e.hasAnimation()) e.animation().rate = 1;
    if (e.hasSeb()) e.seb().frame = 0;
    return true;
}

}  // namespace

// In the order of the command numbers.
const Ai::Op Ai::kOps[] = {
    {"直進 (MOVE)", 4, ScrMove, Flow::ByResult},
    {"2段階曲り移動 (MOVE_STEP)"},
    {"経路移動 (MOVE_ROUTE)", 6, ScrMoveRoute, Flow::GoOn},
    {"加減速直進 (MOVE_ACL)"},
    {"回転 (ROTATE)", 3, ScrRotate, Flow::ByResult},
    {"状態 (STATE)", 3, ScrChangeState, Flow::GoOn},
    {"削除 (REMOVE)", 1},
    {"ｳｪｲﾄ (WAIT)", 3, ScrWait, Flow::ByResult},
    {"ｱｸｼｮﾝ (ACTION)", 1},
    {"ふきだし (FUKIDASHI)", 3, ScrFukidashi, Flow::GoOn},
    {"並ぶ (QUEUE)", 5, ScrQueue, Flow::EndFrame},
    {"ﾌﾗｸﾞ ON (FLAG_ON)", 2, ScrFlagOn, Flow::GoOn},
    {"ﾌﾗｸﾞ OFF (FLAG_OFF)", 2, ScrFlagOff, Flow::GoOn},
    {"帰る (RETURN)", 2},
    {"ｱｸｼｮﾝ (VISIT_ACITON)"},
    {"並び解除/帰宅 (RETURN_QUEUE)", 1, ScrReturnQueue, Flow::GoOn},
    {"寝る (SLEEP)", 1, ScrSleep, Flow::GoOn},
    {"起きる (WAKE_UP)", 1},
    {"採集する (GATHER)", 4, ScrGather, Flow::ByResult},
    {"ｱﾆﾒ変更 (CHANGE_ANIME)", 2, ScrChangeAnime, Flow::GoOn},
    {"拾う (PICK_UP)", 2, ScrPickUp, Flow::GoOn},
    {"降ろす (DROP_OFF)", 2, ScrDropOff, Flow::GoOn},
    {"運ぶ (LIFT)", 2, ScrLift, Flow::ByResult},
    {"ﾌｪｰｽﾞ変更 (PHASE)", 2, ScrChangePhase, Flow::GoOn},
    {"襲撃経路移動 (MOVE_ATTACK)", 6, ScrMoveAttackRoute, Flow::GoOn},
    {"昇る (CLIMB)", 2, ScrClimb, Flow::ByResult},
    {"ｹﾞｰｼﾞ (EXP)", 5, ScrExp, Flow::ByResult},
    {"ﾌｪｰﾄﾞｲﾝ (FADE_IN)", 2, ScrFadeIn, Flow::GoOn},
    {"ﾌｪｰﾄﾞｱｳﾄ (FADE_OUT)", 2, ScrFadeOut, Flow::GoOn},
    {"ｽｷﾙ (SKILL)", 7, ScrSkill, Flow::ByResult},
    {"装備経験値 (EQUIP_EXP)", 5, ScrEquipExp, Flow::ByResult},
    {"飛ぶ (FLY)", 8, ScrFly, Flow::ByResult},
    {"ｱﾆﾒ再生(PLAY_ANIME)", 4, ScrPlayAnime, Flow::ByResult},
};

void Ai::RunCommands(Entity& e) {
    std::deque<Command>& queue = e.ai().scripts;
    while (!queue.empty()) {
        Command& command = queue.front();
        // Converted to size_t, a negative code becomes huge, so it falls back to the row of
        // SCR_REMOVE like any code that is too large.
        const Op& op = kOps[size_t(command.code()) < SCR_END ? command.code() : SCR_REMOVE];
        // Rows with this flow have no function to call. The queue stands still until something
        // else clears the command.
        if (op.flow == Flow::Hold) return;
        bool done = op.run(e, command);
        // A command that returns false either goes on, or has changed the queue itself.
        if (done && !queue.empty()) queue.pop_front();
        // A function with Flow::GoOn that returns false must have removed its command, or this
        // loop would never end. That is how the steps of a route can begin in the same update in
        // which it is planned.
        if (op.flow == Flow::EndFrame || (op.flow == Flow::ByResult && !done)) return;
    }
}

}  // namespace game
