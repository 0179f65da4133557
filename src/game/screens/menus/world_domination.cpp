/*
 * Plays the celebration for a conquered island. On opening, the residents without the king are
 * split into two processions, which send pairs of walkers in from both sides in turn. Each update
 * adds new pairs, removes those that have left, and then moves the rest; drawing only reads the
 * walkers and sorts them by depth. People come round again for as long as the screen is open. It
 * ends when the player confirms the question, which also clears the saved ending mark.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/town/ostrel_system.h"
#include "game/view/figures.h"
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

double Radians(int degrees) { return degrees * std::numbers::pi / 180; }

// The whole island is at peace: the ruler waves, and all residents walk past under falling
// confetti.
class WorldDomination final : public SubForm {
  public:
    WorldDomination()
        : SubForm({.type = TYPE_WORLD_DOMINATION,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}) {}

  private:
    static constexpr int kSize = 240, kEvery = 72;  // kEvery: frames between people of one side
    // Limits for Walker::x. DrawParade adds 32, so they become −4 and 248 on the picture, both
    // outside the clip from 12 to 228. Walkers thus appear and vanish out of sight.
    static constexpr int kLeft = -36, kRight = 216;

    struct Walker {
        Entity* resident;
        float x;
        int step;  // 1 to the right, −1 to the left
        float y = 0, circleX = 0, circleY = 0;
        int dir = 0, frame = 0;

        // The height on the picture without the fixed base of 203. A larger value is lower down
        // and so nearer to the viewer.
        float depth() const { return y + circleY; }
    };
    // Half of the residents. They come from the same side, two at a time.
    struct Procession {
        std::vector<Entity*> people;
        size_t next = 0;
    };

    void OnInit() override {
        std::vector<Entity*> people;
        // The king is left out because DrawRuler shows him in the middle.
        for (Entity& e : OstrelSystem::GetResidents(*world_, false))
            if (!e.human().job().isKing()) people.push_back(&e);
        // With an odd number the left side gets one more: five people make 2 and 3. A single
        // resident leaves the right side empty, which SendNext has to allow.
        auto middle = people.begin() + people.size() / 2;
        fromRight_.people.assign(people.begin(), middle);
        fromLeft_.people.assign(middle, people.end());
        paper_.Start({10, 90, 220, 140});
        AppData::PlayBgm(AppData::RESSOUND_SND_JINGLE_FANFARE_USHIRO);
    }
    void OnUpdate() override {
        // The sides take turns: the right one sends at counters 0, 72, 144, the left one at 36,
        // 108, 180.
        if (loopCounter_ % kEvery == 0) SendNext(fromRight_, kRight, -1);
        if (loopCounter_ % kEvery == kEvery / 2) SendNext(fromLeft_, 2 * kLeft, 1);
        // Dead residents go first of all, before Dance touches the list. The limit depends on the
        // direction: people from the left start at −72, beyond kLeft, and would be removed at once
        // if both limits held for everybody.
        std::erase_if(walkers_, [](const Walker& walker) {
            float x = walker.x + float(walker.step);
            return !game::IsAlive(walker.resident) || (walker.step < 0 ? x < kLeft : x > kRight);
        });
        for (size_t i = 0; i < walkers_.size(); i++) Dance(walkers_[i], int(i));
        paper_.Update();
    }
    void SendNext(Procession& procession, int x, int step) {
        if (procession.people.empty()) return;
        for (int i = 0; i < 2; i++) {
            // The index wraps round, so three people are sent as 0 and 1, then 2 and 0. If a side
            // has just one person, both walkers of the pair are the same resident. Both also start
            // at the same x; only the circle in Dance keeps them apart.
            walkers_.push_back({procession.people[procession.next], float(x), step});
            procession.next = (procession.next + 1) % procession.people.size();
        }
    }
    // Everybody moves in a small circle. Neighbours are half a turn apart.
    void Dance(Walker& walker, int index) const {
        // The circle takes 36 updates. At counter 9 an even index has angle 90 and an odd one 270.
        // A pair leaves together, so the others keep their odd or even place; if a single resident
        // dies, those behind jump by half a turn.
        int angle = (index % 2 * 180 + 10 * loopCounter_) % 360;
        walker.x += float(walker.step);
        walker.y = float(5 * std::sin(Radians(5 * walker.frame++)));
        walker.circleX = float(8 * std::cos(Radians(angle)));
        walker.circleY = float(2 * std::sin(Radians(angle)));
        // The direction follows the quarter of the circle: angle 90 gives 0, angle 270 gives 2.
        walker.dir = (angle / 90 + 3) % 4;
    }
    void OnSelect() override {
        Ask("王国へ戻りますか?", [this] {
            // Cleared inside the answer, not before the question, so a player who stays keeps the
            // mark.
            AppData::Saved(AppData::SAVEI_ENDING) = 0;
            Pop();
        });
    }

    void OnDraw(Graphics& g) override {
        constexpr int kScene = 22;
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        SetOffsetPosCenter(g, kSize, kSize, Graph::Easing(15, 0, 5, loopCounter_, 80));
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        Sprites(AppData::RSRES_EVENT).DrawSeb(g, 0, 0, kScene, 0);
        DrawHeadline(g);
        DrawRuler(g);
        DrawCrowd(g);
        DrawParade(g);
        paper_.Draw(g);
        g.PopRenderMode();
        // Drawn after the render mode is restored, so the hint does not take part in the fade.
        DrawTapToGoOn(g, loopCounter_);
    }
    static void DrawHeadline(Graphics& g) {
        g.PushFont(16);
        TextLayout::Draw(g, Language::LT("<bo=1e1e1e>全エリア制覇<br>おめでとう!</bo>"), 17, 42,
                         208, 42, AppData::ColorWhite, 4, kMiddle);
        g.PopFont();
    }
    void DrawRuler(Graphics& g) const {
        Entity* king = OstrelSystem::GetKing(*world_);
        if (!king) return;
        const Seb& waving = Deref(Sprites(AppData::RSRES_CHARA).seb[Pose::MOVES_HANDS].get());
        // At least 1, because the length is a divisor below. The direction changes between 1 and 2
        // after each full run of the animation.
        int frames = std::max(waving.GetMaxFrame(), 1);
        DrawHuman(g, *king, 119, 165,
                  {.seb = Pose::MOVES_HANDS,
                   .dir = loopCounter_ / frames % 2 + 1,
                   .frame = loopCounter_});
    }
    static void DrawCrowd(Graphics& g) {
        constexpr struct {
            int x, y, figure;
        } kCrowd[] = {{77, 190, 10}, {57, 191, 11},  {37, 192, 15},
                      {163, 190, 8}, {183, 191, 14}, {203, 192, 9}};
        for (auto [x, y, figure] : kCrowd) DrawEventChara(g, x, y, figure, x > kSize / 2);
    }
    void DrawParade(Graphics& g) {
        constexpr int kDances = 260;
        std::vector<const Walker*> order;
        for (const Walker& walker : walkers_) order.push_back(&walker);
        // The far walkers are drawn first and the near ones over them. The sort is stable, so
        // walkers of equal depth do not swap places from one frame to the next. It works on
        // pointers and leaves walkers_ itself in order, as Dance depends on the index.
        std::ranges::stable_sort(order, {}, &Walker::depth);
        g.PushImageClip(12, 90, 216, 140);
        for (const Walker* walker : order)
            if (game::IsAlive(walker->resident))
                DrawHuman(g, *walker->resident, int(walker->x + 32 + walker->circleX),
                          int(203 + walker->depth()),
                          {.seb = kDances, .dir = walker->dir, .frame = walker->frame});
        g.PopImageClip();
    }

    Procession fromRight_, fromLeft_;
    std::vector<Walker> walkers_;
    PaperStorm paper_;
};

}  // namespace

SubFormRef CreateWorldDomination() { return std::make_shared<WorldDomination>(); }

}  // namespace game
