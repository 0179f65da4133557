/*
 * Lets the player feed eggs from the warehouse of a town to a monster that lives there. Chosen
 * offers become meals, each with its own frame count, and every update moves them on and feeds
 * those that have arrived. As long as meals_ is not empty, the choice, the way back and the change
 * of monster are blocked. The effect of the meal is also held as a debt, which finishes whatever
 * the animation has not done yet and removes the eggs. After that the offers are built anew.
 */
#include <algorithm>

#include "base/deref.h"
#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/egg_system.h"
#include "game/view/figures.h"
#include "game/view/library_pictures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

using AppData::Rgb;

// A monster eats eggs from the stores of its town. They fly into it one by one. Eggs that were
// given count in any case, also if the screen closes early.
class AllyMonsterGrow final : public SubForm {
  public:
    explicit AllyMonsterGrow(Entity& monster)
        : SubForm({.type = TYPE_ALLY_MONSTER_GROW, .offsetY = 13}),
          pager_(*this, &monster, NeighboursOf(monster)) {}

  private:
    // The eggs start 5 updates apart and fly for 40. The 20 updates from kArrives to kGone give
    // the last egg time for its fireworks, which also last 20.
    static constexpr int kNext = 5, kArrives = 40, kGone = 60, kSparkles = 20;  // updates
    struct Offer {
        Entity* egg;
        bool chosen = false;
    };
    struct Meal {
        Entity* egg;
        int frame;  // below 0: it waits for its turn
        bool eaten = false;
    };

    // Follows the pager, so it can change between two calls. Eat relies on it too, which is why
    // OnPerson turns the pager back during a meal.
    Entity& monster() const { return *pager_.current(); }
    bool AnyChosen() const { return std::ranges::any_of(offers_, &Offer::chosen); }

    void OnInit() override { FindEggs(); }
    void OnPerson() override {
        meals_.empty() ? FindEggs() : pager_.Show(eater_);  // the eater cannot be changed
    }
    // Starts from an empty list, so all earlier choices are lost. It must run again after a meal,
    // because the old offers point to eggs that are destroyed by then.
    void FindEggs() {
        int own = monster().monster().data().eggId;
        offers_.clear();
        for (Entity* egg : world_->system<EggSystem>().SearchEggsInWarehouse(
                 MonsterSystem::GetMonsterLivingTown(monster())))
            offers_.push_back({egg});
        std::ranges::stable_sort(offers_, {}, [own](const Offer& offer) {
            const EggComponent& egg = offer.egg->egg();
            // Low ranks come first; within a rank the own egg of the monster leads, and the others
            // follow by falling dataId. With own 3, eggs 5, 3 and 7 of one rank are shown as 3, 7,
            // 5.
            return std::tuple(egg.rank, egg.dataId != own, -egg.dataId);
        });
        list_.Show(int(offers_.size()));
    }

    void OnSelect() override {
        if (auto index = list_.chosen(); index && meals_.empty()) offers_[*index].chosen ^= true;
    }
    void OnReturn() override {  // a second time: all chosen eggs are given
        auto index = list_.chosen();
        bool gives = index && meals_.empty() && offers_[*index].chosen;
        // On an egg that is not chosen yet, the key just marks it, as a tap would.
        gives ? OnButton(0) : OnSelect();
    }
    void OnButton(int) override {
        const MonsterComponent& eater = monster().monster();
        // A meal is useful if the monster can still gain levels or if at least one chosen egg
        // raises its limit.
        bool useful = eater.level < eater.maxLevel;
        int frame = 0;
        // Collected in a local list first. If the meal is refused, meals_ stays empty and the
        // player keeps the choice.
        std::vector<Meal> meals;
        for (const Offer& offer : offers_) {
            if (!offer.chosen) continue;
            useful |= EggSystem::CanMonsterMaxLevelUp(*offer.egg, monster());
            meals.push_back({offer.egg, frame});
            // Later eggs start further below 0: three eggs get 0, −5 and −10.
            frame -= kNext;
        }
        if (!useful) return Toast::Add("レベル上限に達しています");
        meals_ = std::move(meals);
        eater_ = &monster();
        if (meals_.empty()) return;
        SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
        // Owed only once meals_ and eater_ are set, because EatUp works on them.
        meal_.Owe([this] { EatUp(); });
    }
    void OnBack() override {
        if (meals_.empty()) Pop();
    }

    // ---- Eating

    void OnUpdate() override {
        for (int& frame : sparkles_) frame++;
        std::erase_if(sparkles_, [](int frame) { return frame > kSparkles; });
        if (meals_.empty()) return;
        // An egg that has arrived is passed to Eat at each further update; its eaten mark makes
        // the repeats do nothing.
        for (Meal& meal : meals_)
            if (++meal.frame >= kArrives) Eat(meal);
        // The last egg started latest, so it decides for all. With three eggs it starts at −10 and
        // passes 60 at the 71st update.
        if (meals_.back().frame <= kGone) return;
        // Settles the debt through EatUp, which empties meals_. FindEggs has to come after it, or
        // the eaten eggs would be offered again.
        meal_.Give();
        FindEggs();
        SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU);
    }
    // Eggs still in flight are eaten now, those already eaten are skipped. If the monster is dead,
    // nobody gains anything, but the eggs are used up all the same.
    void EatUp() {
        for (Meal& meal : meals_)
            if (game::IsAlive(&monster())) Eat(meal);
        ClearTable();
    }
    void Eat(Meal& meal) {
        if (std::exchange(meal.eaten, true)) return;
        MonsterComponent& eater = monster().monster();
        // The limit is raised before the experience is added, so AddExp already meets the new
        // maxLevel. One egg can bring two sparkles, one for the limit and one for a level.
        if (EggSystem::CanMonsterMaxLevelUp(*meal.egg, monster())) {
            eater.maxLevel++;
            sparkles_.push_back(0);
        }
        // A result below 1 means no new level, so the parameters need no update and no sound
        // plays.
        if (eater.AddExp(meal.egg->egg().expWhenChargeToMonster()) < 1) return;
        MonsterSystem::UpdateMonsterParameter(monster());
        sparkles_.push_back(0);
        AppData::PlaySe(AppData::RESSOUND_SND_SE_LVUP);
    }
    void ClearTable() {
        // Takes the list out of meals_ first, so the screen counts as idle while the eggs go.
        for (const Meal& meal : std::exchange(meals_, {})) {
            // The egg leaves its warehouse before it is destroyed, so the store keeps no pointer
            // to a dead entity. The parent has to be read while the egg still exists.
            Entity* store = meal.egg->cell().parent;
            if (game::IsAlive(store)) EggSystem::PopEggFromWarehouse(*store, *meal.egg);
            meal.egg->Destroy();
        }
    }

    // ---- The picture

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(&monster())) return;
        const MonsterComponent& m = monster().monster();
        DrawWindow(g, pager_.Title("モンスター育成"));
        if (meals_.empty()) pager_.DrawArrows(g);
        g.DrawString("倉庫にあるタマゴを投入できます", winW_ / 2, 37, kMiddle, AppData::ColorBrown);
        DrawBox(g, 11, 47, 213, 142, {Rgb(0xD5, 0x97, 0x56), Rgb(0xFC, 0xF4, 0xC8)});
        DrawMonsterBox(g, 13, 49, monster(), loopCounter_);
        // Cuts the flying eggs at the edge of the monster box, so they do not cover the list
        // beside it.
        g.ClipRect(14, 50, 88, 118, true);
        for (const Meal& meal : meals_) DrawMeal(g, meal);
        g.PushFont(8);
        TextLayout::Draw(g, m.data().name, 15, 50, 86, 20, AppData::ColorBrown, 1, kMiddle);
        g.PopFont();
        g.PopClip();
        g.PushFont(10);
        DrawMonsterLvAndExpGauge(g, 58, 71, monster(), Graphics::ANCHOR_CENTER);
        g.PopFont();
        for (int frame : sparkles_) DrawFireWorks(g, frame, 31, 76);
        DrawEggMaterial(g, 24, 164, Data::eggData.Get(m.data().eggId));
        DrawMonsterStarRank(g, 82, 147, m.rank);

        g.FillRect(104, 49, 118, 120, Rgb(0xDE, 0xDB, 0xC5));
        if (offers_.empty())
            g.DrawString("タマゴがありません", 163, 109, kMiddle, AppData::ColorBlack);
        list_.Draw(
            g, 104, 50, [&](int i, int x, int y) { DrawOffer(g, offers_[i], x, y); }, 0);
        g.PushFont(10);
        TextLayout::Draw(g, AppData::LT("同ﾗﾝｸ未満の同色のﾀﾏｺﾞでﾚﾍﾞﾙ上限1UP"), 13, 170, 209, 18,
                         AppData::ColorBrown, 2, kMiddle);
        g.PopFont();
        if (meals_.empty()) DrawButton(g, "与える", 69, 191, 0, {.enabled = AnyChosen()});
    }
    // The egg flies in a spiral that gets narrower.
    static void DrawMeal(Graphics& g, const Meal& meal) {
        // Frames below 1 belong to eggs that wait for their turn; they are not shown yet.
        if (meal.frame < 1 || !game::IsAlive(meal.egg)) return;
        float angle = float(30 * meal.frame);
        // The radius shrinks from 35 to 0 around x 58, while y goes from 49 down to 149. At frame
        // 40 the egg is at (58, 149), fully faded and at scale 20, and the fireworks take its
        // place.
        int x = 58 +
                int(float(Graph::Easing(35, 0, kArrives, meal.frame, -100)) * FastMath::Cos(angle));
        int y = Graph::Easing(49, 149, kArrives, meal.frame, 80);
        int alpha = Graph::Easing(255, 0, kArrives, meal.frame, -100);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawEggMaterial(g, x, y, meal.egg->egg().data(),
                        {.scale = Graph::Easing(100, 20, kArrives, meal.frame, -100)});
        g.PopRenderMode();
        if (meal.frame >= kArrives) DrawFireWorks(g, meal.frame - kArrives, x, y - 5);
    }
    void DrawOffer(Graphics& g, const Offer& offer, int x, int y) const {
        const EggComponent& egg = offer.egg->egg();
        DrawBox(g, x, y, 56, 38, {Rgb(205, 200, 163), Rgb(210, 241, 232)});
        g.FillRect(x + 1, y + 28, 54, 9, Graphics::WHITE);
        g.PushFont(8);
        g.DrawString(fmt::format("EXP +{}", egg.expWhenChargeToMonster()), x + 28, y + 33, kMiddle,
                     AppData::ColorBlack);
        g.PopFont();
        DrawEggMaterial(g, x + 15, y + 26, egg.data());
        if (EggSystem::CanMonsterMaxLevelUp(*offer.egg, monster())) {  // this egg glows
            float beat = FastMath::Sin(loopCounter_ * 10);
            // Turns the wave from −1 to 1 into a strength from 0 to 128: a beat of 0 gives 64. The
            // egg is drawn a second time with it, added to the first.
            g.PushRenderMode(Graphics::OP_ADD, int((beat + 1) / 2 * 128), 255);
            DrawEggMaterial(g, x + 15, y + 26, egg.data());
            g.PopRenderMode();
        }
        DrawMonsterStarRank(g, x + 34, y + 3, egg.rank);
        if (offer.chosen)
            DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 1, y + 1, {.frame = 0});
    }

    ResidentPager pager_;
    Entity* eater_ = nullptr;  // the monster that eats them
    std::vector<Offer> offers_;
    std::vector<Meal> meals_;    // from giving until the last egg is eaten
    std::vector<int> sparkles_;  // updates since a value has risen
    // Has to stay below pager_, meals_ and sparkles_. Members are destroyed from last to first, so
    // an EatUp that runs at the end of meal_ still finds them.
    Debt meal_{*this};
    // The height of 116 shows exactly three rows: 3 × 38 plus two gaps of 1.
    ScreenList list_{*this,
                     {.cellW = 56, .cellH = 38, .gapX = 1, .gapY = 1, .columns = 2, .height = 116}};
};

}  // namespace

SubFormRef CreateAllyMonsterGrow(Entity* monster) {
    return std::make_shared<AllyMonsterGrow>(Deref(monster));
}

}  // namespace game
