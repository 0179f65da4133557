/*
 * Lists the monsters an egg may become, each with its chance, and hides the identity of those not
 * found yet. Rank and candidates are worked out once in the constructor, and the egg itself is not
 * kept. Opening the form anew after a meal therefore computes fresh chances, while an open form
 * keeps its numbers. OnInit sets the length of the list, and the list calls DrawCandidate for the
 * cells.
 */
#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/entity.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/walking_text.h"
#include "game/town/egg_system.h"
#include "game/view/assistant.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

// The monsters that may come out of an egg, as shadows, and the chance of each.
class MonsterExpectation final : public SubForm {
  public:
    explicit MonsterExpectation(const Entity& egg)
        : SubForm({.type = TYPE_MONSTER_EXPECTATION, .offsetY = 13}),
          rank_(egg.egg().rank),
          candidates_(EggSystem::ChooseBornMonsterCandidates(egg)) {}

  private:
    // The row index is used directly for candidates_, so both must have the same length.
    void OnInit() override { list_.Show(int(candidates_.size())); }
    void OnDraw(Graphics& g) override {
        using AppData::Rgb;
        DrawWindow(g, "中身予想");
        DrawBox(g, 11, 28, 214, 150, {Rgb(0xD1, 0x98, 0x5C), Rgb(0xFC, 0xF4, 0xC8)});
        list_.Draw(
            g, 12, 31, [&](int i, int x, int y) { DrawCandidate(g, candidates_[i], x, y); }, 0);
        g.PushFont(10);
        DrawAssistFukidashi(g, "リストの中のいずれかの<br>モンスターが生まれそうです", 14, 180, 182,
                            28, loopCounter_);
        g.PopFont();
    }
    void DrawCandidate(Graphics& g, const BornMonsterCandidate& candidate, int x, int y) const {
        constexpr int kCell = 144;
        const MonsterData& monster = Data::monsterData.Get(candidate.MonsterDataId);
        // Decides three things below: how dark the figure is, whether a question mark covers it,
        // and whether the name is shown.
        bool unknown = monster.isUnfound();
        DrawSprite(g, Sprites(AppData::RSRES_COM2), kCell, x, y);
        // The figure is limited to an area of 39 by 67 pixels at the left of the cell. An unknown
        // monster gets light 32 instead of 96 and so appears darker.
        DrawMonsterIn(g, {x + 2, y + 2, 39, 67}, monster, x + 21, y + 56,
                      {.frame = loopCounter_, .light = unknown ? 32 : 96});
        g.SetColor(AppData::ColorWhite);
        if (unknown) g.DrawStringBold("?", x + 21, y + 36, Graphics::BLACK, kMiddle);
        // The stars show the rank of the egg and are therefore the same in each cell.
        DrawMonsterStarRank(g, x + 63, y + 4, rank_);
        g.PushFont(8);
        // Centres a line at x + 72 in the right part of the cell. It relies on the small font
        // pushed just before.
        auto write = [&](std::string_view text, int top) {
            g.DrawStringBold(text, x + 72, y + top, Graphics::BLACK, kMiddle);
        };
        if (unknown)
            write("? ? ? ?", 34);
        else
            DrawWalkingText(g, AppData::LT(monster.name),
                            {x + 43, y + 32, 58, loopCounter_, AppData::ColorWhite, 9});
        // The chance is shown for unknown monsters too.
        write(AppData::LT("可能性<0><1>", fmt::format("   \t{}", EggSystem::BornPossibilityToString(
                                                                     candidate.Possibility))),
              51);
        g.PopFont();
    }

    int rank_;
    std::vector<BornMonsterCandidate> candidates_;
    // Two columns of 104 pixels make 208 within the box of 214. The height of 144 holds two rows
    // of 72, so four candidates fit at once.
    ScreenList list_{*this, {.cellW = 104, .cellH = 72, .columns = 2, .height = 144}};
};

}  // namespace

SubFormRef CreateMonsterExpectation(Entity* egg) {
    return std::make_shared<MonsterExpectation>(Deref(egg));
}

}  // namespace game
