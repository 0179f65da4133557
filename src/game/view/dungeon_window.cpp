/*
 * Paints what belongs to the conquest of a cave, from its current state, without changing it.
 * DrawDungeonParties goes through the conquests and decides which parts appear; for the window, a
 * Scene is built for one paint and reads the queues of members and objects. Index 0 of either
 * queue is the one that acts, so fights, knockouts and treasure are shown on it alone. Two
 * counters drive the motion: the frame of the conquest for the steps of a state, and the loop
 * counter for animations that simply go on.
 */
#include "game/view/dungeon_window.h"

#include <algorithm>

#include "game/combat/conquest_buttons.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/effect_manager.h"
#include "game/common/colors.h"
#include "game/data/equip_data.h"
#include "game/data/monster_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/survey_system.h"
#include "game/ecs/world.h"
#include "game/map/footprint.h"
#include "game/view/animation_set.h"
#include "game/view/conquest_marks.h"
#include "game/view/facility_boards.h"
#include "game/view/fighter_marks.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "language/language.h"

namespace game {
namespace {

using C = DungeonConquest;
using conquest::GameObject;
// The window starts 96 pixels above the foot of the cave and is 64 high, which leaves 32 pixels
// below it.
constexpr int kWidth = 120, kHeight = 64, kAboveCave = 96;
constexpr int kFootMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;

bool Fights(const C& c) {
    return c.state == C::Battling || c.state == C::MemberAttacking || c.state == C::EnemyAttacking;
}

void DrawGauges(Graphics& g, const conquest::BattlerComponent& fighter, int x, int y) {
    DrawFighterGauges(g, x, y,
                      {.health = fighter.hpRate(),
                       .magic = fighter.mpRate(),
                       .agility = fighter.agility,
                       .gauge = fighter.attackGauge});
}

// Beaten fighters fly away and turn while they fly.
struct Flight {
    int x = 0, y = 0, dir;
};
// A negative frame means that the fighter stays: no offset, and its usual direction. Otherwise it
// moves to the given side and 100 pixels up within 10 frames, and the direction changes with the
// counter: turn 6 gives direction 2.
Flight FlyAway(int frame, int side, int dir, int turn) {
    if (frame < 0) return {.dir = dir};
    return {Graph::Easing(0, side, 10, frame, -100), Graph::Easing(0, -100, 10, frame, -100),
            turn % 4};
}

// The dungeon from the side. Its window stands at x, y on the view.
class Scene {
  public:
    Scene(Graphics& g, const C& c, Pos at, int loopCounter)
        : g_(g), c_(c), x_(at.x), y_(at.y), loopCounter_(loopCounter) {}

    void DrawMembers() const {
        // At most two members are shown; a shorter queue is fine.
        for (size_t i = 0; i < std::min<size_t>(c_.memberQueue.size(), 2); i++)
            DrawMember(c_.memberQueue[i], i == 0);
    }
    void DrawObjects() const {
        // Runs from the back so that the nearest object is painted last, over the others. The test
        // comes before the decrement, so the unsigned index is safe to use for an empty queue.
        for (size_t i = c_.dungeonObjectQueue.size(); i-- > 0;) {
            const GameObject& object = c_.dungeonObjectQueue[i];
            if (object.x > kWidth + 40) continue;  // too far ahead to be seen
            if (object.treasure)
                DrawTreasure(object, i == 0);
            else
                DrawOpponent(object, i == 0);
        }
    }
    void DrawEffects() const {
        for (const GameObject& object : c_.effectList)
            DrawEffect(*object.effect, x_ + object.x, y_ + object.y);
    }

  private:
    void DrawMember(const GameObject& member, bool first) const {
        bool flies = first && c_.state == C::MemberKnockedOut;
        // Only the first member can be knocked out; -1 keeps the others in place. The friend mark
        // below uses the unmoved position and does not fly along.
        Flight flight = FlyAway(flies ? c_.frame : -1, -50, 1, loopCounter_);
        int x = x_ + member.x, y = y_ + member.y;
        if (member.human)
            DrawPerson(member, first, x + flight.x, y + flight.y, flight.dir);
        else
            DrawBeast(member, x + flight.x, y + flight.y, flight.dir);
        if (first && Fights(c_)) DrawGauges(g_, *member.battler, x, y);
        if (member.human && member.human->ownerFriendId != -1)
            Sprites().DrawSebAnchor(g_, x + 14, y - 34, RESCOM_SEB_FRIEND_MARK,
                                    Graphics::ANCHOR_CENTER);
    }

    void DrawPerson(const GameObject& member, bool first, int x, int y, int dir) const {
        const Entity* e = member.entity();
        if (!e) return;
        // Without a matching state the pose keeps its default seb. Walking applies to both
        // members, the other motions just to the first.
        Pose pose{.dir = dir, .frame = loopCounter_};
        if (c_.state == C::Advancing || c_.state == C::FormationToFront) {
            pose.seb = Pose::WALKS;
        } else if (first && c_.state == C::GettingTreasure) {
            pose.seb = Pose::MOVES_HANDS, pose.frame = c_.frame;
        } else if (first && c_.state == C::MemberAttacking) {
            // The motion of the weapon chooses both the seb and the resource set that holds it, so
            // the two must be set together. The frame comes from the conquest, to keep the swing
            // in step with the attack.
            int motion = member.battler->weapon().motion;
            pose.seb = AnimationSet::GetSebId(AnimationSet::TYPE_HUMAN, motion);
            pose.animType = AnimationSet::GetHumanResourceSetType(motion);
            pose.frame = c_.frame;
        }
        DrawHuman(g_, *e, x, y, pose);
    }

    void DrawBeast(const GameObject& beast, int x, int y, int dir) const {
        DrawMonsterEx(g_, beast.monster->data(), x, y, {.dir = dir, .frame = loopCounter_},
                      {.xl = 70});  // else the window cuts off its head
    }

    void DrawOpponent(const GameObject& monster, bool next) const {
        int x = x_ + monster.x, y = y_ + monster.y;
        bool flies = next && c_.state == C::EnemyKnockedOut;
        Flight flight = FlyAway(flies ? c_.frame : -1, 50, 2, loopCounter_);
        DrawBeast(monster, x + flight.x, y + flight.y, flight.dir);
        // In a fight the gauges replace the level box of the front opponent; those behind it keep
        // theirs.
        if (next && Fights(c_)) return DrawGauges(g_, *monster.battler, x, y);
        if (!monster.battler->isAlive()) return;
        Sprites(AppData::RSRES_GAME)
            .DrawSebAnchor(g_, x, y - 3, RESGAME_SEB_LEVEL_BOX, Graphics::ANCHOR_CENTER);
        DrawNumImage(g_, monster.monster->level, RESCOM_SEB_NUM_S_02, x + 15, y - 2,
                     {.anchor = Graphics::ANCHOR_RIGHT});
    }

    // The chest being opened rises by 50 pixels between frames 25 and 30 of its state. Other
    // chests stay on the ground.
    void DrawTreasure(const GameObject& chest, bool next) const {
        int up = next && c_.state == C::GettingTreasure
                     ? Graph::Easing(0, -50, 5, c_.frame - 25, -100)
                     : 0;
        DrawSprite(g_, Sprites(AppData::RSRES_MATERIAL), RESMATERIAL_SEB_MATERIAL_00, x_ + chest.x,
                   y_ + chest.y + up, {.picture = chest.treasure->data().img, .flip = true});
    }

    // Numbers grow while they rise, because there is little room.
    void DrawEffect(const conquest::EffectComponent& effect, int x, int y) const {
        // Only damage numbers are animated here. Their growth is multiplied by the scale of the
        // effect: once the easing reaches 100, an effect scale of 80 gives 80.
        if (effect.effectType != conquest::EffectType::DamageValue)
            return EffectManager::Draw(g_, x, y, effect);
        DrawNumImage(g_, effect.value, effect.sebId, x,
                     y + int(Easing::ElasticOut(0, -15, 20, effect.frame)),
                     {.anchor = kFootMiddle,
                      .scale = Easing::BackOut(0, 100, 15, effect.frame) * effect.scale / 100});
    }

    Graphics& g_;
    const C& c_;
    int x_, y_, loopCounter_;
};

void DrawPartySize(Graphics& g, const C& c, Pos foot) {
    if (!AppData::IsInOffscreen(foot.x, foot.y - 30, 60, 40)) return;
    Sprites(AppData::RSRES_GAME)
        .DrawSebAnchor(g, foot.x, foot.y + 1, RESGAME_SEB_RESEARCH_EXPLAIN, kFootMiddle);
    g.SetColor(AppData::ColorWhite);
    g.DrawString(Language::LT("参加 <0>人", c.membersNum()), foot.x, foot.y + 1, kFootMiddle);
}

// The order matters: the clipped scene first, then the frame over its edges, then effects and
// figures on top. Each clip pushed here must be popped before the next part, or that part is cut
// as well.
void DrawWindow(Graphics& g, const C& c, Pos foot, int loopCounter) {
    constexpr int kFrame = 124, kChests = 236, kChestDigits = RESCOM_SEB_NUM_S_01;
    int left = foot.x - kWidth / 2, top = foot.y - kAboveCave;
    if (!AppData::IsInOffscreen(left, top, kWidth, kHeight)) return;
    ResourceManager& game = Sprites(AppData::RSRES_GAME);
    // The border takes 3 pixels on each side, which leaves 114 by 58 for the scene. Positions in
    // the queues count from this inner corner.
    int x = left + 3, y = top + 3;

    int width = kWidth - 6, height = kHeight - 6;
    g.PushClipEnable(true);
    g.PushClip(x, y, width, height);
    // The picture of the rock moves past and is repeated.
    int length = GetSpriteRect(game, RESGAME_SEB_DUNGEON).width;
    // Starts left of the window by the part already passed. With a picture 100 wide and a distance
    // of 250, copies stand at -50 and 50; the next would start at 150, beyond the inner width of
    // 114.
    for (int at = -(c.travelDistance % std::max(length, 1)); at < width; at += length)
        DrawSprite(g, game, RESGAME_SEB_DUNGEON, x + at, y, {.frame = c.isEndlessDungeon()});
    Scene scene(g, c, {x, y}, loopCounter);
    scene.DrawMembers();
    scene.DrawObjects();
    g.PopClip();
    game.DrawSeb(g, left, top, kFrame);
    // Drawn after PopClip, so that rising numbers are not cut at the inner edge of the window.
    scene.DrawEffects();

    DrawNumImage(g, Language::LT("<0>%", c.progressRate()), RESCOM_SEB_NUM_BLUE, left + 2, top + 1);
    if (c.isEndlessDungeon())
        g.DrawStringBold(Language::LT("B<0>F", c.travelDepth + 1), left + width - 1, y,
                         AppData::ColorBlack, Graphics::ANCHOR_RIGHT);
    auto boss = std::ranges::find_if(c.dungeonObjectQueue, &GameObject::isBoss);
    if (boss != c.dungeonObjectQueue.end()) {
        // This clip begins 4 pixels higher than the window, so the mark may stick out at the top
        // but still vanishes at the sides while the boss is outside the view.
        g.PushClip(x, top - 4, width, height);
        game.DrawSebAnchor(g, x + boss->x, top - 4, RESGAME_SEB_BOSS, Graphics::ANCHOR_CENTER);
        g.PopClip();
    }
    g.PopClipEnable();
    if (!c.gotTreasureDataIds.empty()) {
        DrawSprite(g, Sprites(), kChests, left + 34, top + 1, {.frame = 0});
        DrawNumImage(g, int64_t(c.gotTreasureDataIds.size()), kChestDigits, left + 46, top + 3);
    }
    if (c.state != C::FadeShift) return;
    // Black grows to full strength at frame 20 and is gone again at frame 40. The two weights add
    // up to 255, so at frame 20 nothing of the scene shows through.
    int dark = c.frame < 20 ? Graph::Easing(0, 255, 20, c.frame, -100)
                            : Graph::Easing(255, 0, 20, c.frame - 20, -100);
    g.PushRenderMode(Graphics::OP_ADD, dark, 255 - dark);
    g.SetColor(AppData::ColorBlack);
    g.FillRect(left + 1, top + 1, width, height);
    g.PopRenderMode();
}

}  // namespace

// Uses the same constants as DrawWindow, so the rectangle matches the painted window. The argument
// is the foot of the cave on the screen.
Rect DungeonWindowAbove(Pos cave) {
    return {cave.x - kWidth / 2, cave.y - kAboveCave, kWidth, kHeight};
}

void DrawDungeonParties(Graphics& g, const DungeonConquestSystem& caves,
                        const ConquestButtons& buttons) {
    for (const auto& conquest : caves.conquests()) {
        const C& c = *conquest;
        const Entity* cave = c.dungeon();
        if (!cave) continue;
        Pos foot = AppData::ToScreenPos(cave, true);
        if (!c.isInside() && !ConquestButtons::AreHidden()) {
            Pos roof = RoofOf(*cave);
            // The smaller y is the higher one, so the buttons also clear what the survey shows
            // over the cave. With the foot at 200, a roof at 150 and a survey top at 130, the
            // height passed on is 70.
            roof.y = std::min(roof.y,
                              caves.world().system<SurveySystem>().TopOver(Footprint::Of(*cave)));
            DrawConquestButtons(g, buttons, c, {roof.x, foot.y}, foot.y - roof.y,
                                c.state == C::WaitingForMember);
        }
        // An open menu hides the size of the party but not the window.
        if (c.state != C::None && !buttons.IsMenuOpen(c)) DrawPartySize(g, c, foot);
        if (DungeonConquestSystem::HasWindow(c)) DrawWindow(g, c, foot, buttons.loopCounter());
    }
}

}  // namespace game
