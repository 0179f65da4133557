/*
 * Plays the scene in which a party walks off to the left, with its supporters behind it. The
 * constructor puts everybody into one line that starts beyond the right edge, and OnUpdate() moves
 * them all by the same amount, so order and gaps stay as they were and the last one alone shows
 * when the line has passed. A tap makes them hurry, after which the form closes by itself; without
 * one it waits for a tap once the strip is empty. CreateBossConquestDeparture() works out the two
 * groups for a boss fight and hands them to the general scene.
 */
#include <algorithm>

#include "game/combat/conquest.h"
#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/status.h"
#include "game/town/visitor_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The members of a party walk past, and behind them others who join them. A tap makes them run.
class Departure final : public SubForm {
  public:
    Departure(int mode, const std::vector<Entity*>& residents,
              const std::vector<Entity*>& supporters)
        : SubForm({.type = TYPE_DEPARTURE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          mode_(mode),
          leaving_(int(residents.size())) {
        // The strip is 240 wide, so 270 is out of sight. Three residents stand at 270, 294 and
        // 318, and after the extra gap of 32 the supporters begin at 374.
        int x = 270;
        for (Entity* e : residents) actors_.push_back({e, x, 86}), x += 24;
        x += 32;
        for (Entity* e : supporters) {
            // Half the width is added before and after each supporter so that large monsters do
            // not overlap their neighbours. From 374 a human stands at 386, and a monster of size
            // L behind him at 398 + 48 = 446.
            int half = e->hasMonster() ? HalfWidth(*e) : 12;
            actors_.push_back({e, x + half, 95});
            x += 2 * half;
        }
    }

  private:
    struct Actor {
        Entity* who;
        int x, y;
    };
    // Anything that is not a large monster counts as 24, humans included, which is wider than the
    // 12 they get when the line is set up.
    static int HalfWidth(const Entity& e) {
        int size = e.hasMonster() ? e.monster().data().size : 0;
        return size == MonsterData::SIZE_XL ? 72 : size == MonsterData::SIZE_L ? 48 : 24;
    }
    // True once the last one is fully past the left edge; everybody else is further ahead. A lone
    // resident needs to get from 270 to -24, which takes 147 updates at a walk and 15 at a run. An
    // empty scene counts as over from the start.
    bool AreGone() const {
        return actors_.empty() || actors_.back().x <= -HalfWidth(*actors_.back().who);
    }

    void OnSelect() override {
        // When hurrying, the closing is left to OnUpdate(), so the form is not popped from two
        // places.
        if (!hurry_ && AreGone()) return Pop(), void();
        hurry_ = true;
    }
    void OnUpdate() override {
        for (Actor& actor : actors_) actor.x -= hurry_ ? 20 : 2;
        frame_++;
        Sprites().seb[RESCOM_SEB_PUSH]->Frame();
        if (hurry_ && AreGone()) Pop();
    }

    void OnDraw(Graphics& g) override {
        constexpr int32_t kGold = AppData::Rgb(215, 204, 79);
        // Indexed by mode_, like the words in Message(), so both lists need the same order and the
        // mode must be from 0 to 2.
        constexpr const char* kTitles[] = {"初の出発", "出発", "討伐に出発"};
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        SetOffsetPosCenter(g, 240, 202, Graph::Easing(15, 0, 5, loopCounter_, 80));
        // The two weights add up to 255, so the scene fades in over what lies behind while it
        // slides the last 15 pixels into place.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        Sprites().DrawSeb(g, 16, 0, RESCOM_SEB_TITLE_PLATE, 0);
        g.DrawString(kTitles[mode_], 120, 15, kMiddle, kGold);
        Sprites().DrawSeb(g, 0, 34, RESCOM_SEB_SCENERY, 0);
        // Cuts the walkers off at the edges of the scenery, so they come in and go out there.
        g.ClipRect(0, 34, 240, 68, true);
        for (const Actor& actor : actors_) DrawActor(g, actor);
        g.PopClip();
        Speak(g, 0, leaving_, 80, 160, "いってきます!");
        Speak(g, leaving_, int(actors_.size()), 120, 176, "私も行きます!");
        Sprites().DrawSeb(g, 16, 102, RESCOM_SEB_TEXT_PANEL, 0);
        // Message() reads the first actor as a member of the party, which holds only if the party
        // is not empty.
        if (leaving_ > 0)
            TextLayout::Draw(g, Message(), 16, 102, 208, 99, AppData::ColorBrown, 0, kMiddle);
        if (AreGone()) Sprites().DrawSeb(g, 206, 184, RESCOM_SEB_PUSH);
        g.PopRenderMode();
        GameView::AddTouch(ID_DLGCMD);
    }
    // Someone who has died in the meantime is skipped but keeps his place in the line. Humans
    // switch to another pose when they run, while monsters just play their frames five times as
    // fast.
    void DrawActor(Graphics& g, const Actor& actor) const {
        constexpr int kLeft = 2;
        if (!game::IsAlive(actor.who)) return;
        if (actor.who->hasHuman())
            DrawHuman(g, *actor.who, actor.x, actor.y,
                      {.seb = hurry_ ? Pose::RUNS : Pose::WALKS, .dir = kLeft, .frame = frame_});
        else if (actor.who->hasMonster())
            DrawMonsterEx(g, actor.who->monster().data(), actor.x, actor.y,
                          {.dir = kLeft, .frame = frame_ * (hurry_ ? 10 : 2)}, {});
    }
    // The first member of each group speaks while he is in the middle.
    void Speak(Graphics& g, int first, int end, int from, int to, std::string_view text) const {
        // An empty group has first equal to end, and this must be tested before actors_[first] is
        // read.
        if (first >= end || actors_[first].x < from || actors_[first].x > to) return;
        constexpr int kHat = 38;  // the highest one ends there
        g.PushFont(8);
        // The last term is 0 for ten frames and 1 for the next ten, which makes the bubble bob by
        // one pixel.
        DrawFukidashiMini(g, text, actors_[first].x, actors_[first].y - kHat + frame_ / 10 % 2);
        g.PopFont();
    }
    // Names the first of the party; the wording differs for one person and for several. The dashes
    // remain if that entity is neither a human nor a monster.
    std::string Message() const {
        constexpr const char* kModes[] = {"派遣", "調査", "討伐"};
        const Entity& first = *actors_[0].who;
        std::string name = "---";
        if (first.hasHuman())
            name = first.human().name;
        else if (first.hasMonster())
            name = Language::LT(first.monster().data().name);
        return Language::LT(
            leaving_ == 1 ? "<0>さん\n<1>先に出発します!" : "<0>さん達\n<1>先に出発します!", name,
            Language::LT(kModes[mode_]));
    }

    // leaving_ is the number of party members and also the index of the first supporter in
    // actors_.
    int mode_, leaving_;
    std::vector<Actor> actors_;  // first the party, then those who join it
    bool hurry_ = false;
};

}  // namespace

SubFormRef CreateDeparture(int mode, std::vector<Entity*> residents,
                           std::vector<Entity*> supporters) {
    return std::make_shared<Departure>(mode, residents, supporters);
}

// The ruler says goodbye and joins the party, followed by friends, monsters and guests.
SubFormRef CreateBossConquestDeparture(const BossConquest& conquest) {
    constexpr int kConquest = 2;
    // Two copies are needed: the ruler is taken out of leaving, but members keeps him so that the
    // monsters in his house are found as well.
    Entities members = conquest.Members(), leaving = members, supporters;
    auto isKing = [](const Entity* e) { return e->hasHuman() && e->human().job().isKing(); };
    if (auto king = std::ranges::find_if(leaving, isKing); king != leaving.end()) {
        supporters.push_back(*king);
        leaving.erase(king);
    }
    auto join = [&](const Entities& others) {
        supporters.insert(supporters.end(), others.begin(), others.end());
    };
    // The order of these calls is the order in which the groups walk: the ruler, friends,
    // monsters, guests.
    join(conquest.Friends());
    for (const Entity* member : members) join(MonsterSystem::SearchAllyMonstersInHouse(*member));
    // Without a town there is nobody to look for, so the guests are left out.
    if (const Entity* town = conquest.town())
        join(town->world().system<VisitorSystem>().SearchStayingAdventurers(town));
    return CreateDeparture(kConquest, leaving, supporters);
}

}  // namespace game
