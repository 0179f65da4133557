/*
 * Shows a book of monster kinds with the number of times each was beaten. OnInit collects the
 * kinds once from Data::monsterData, sorts them and tells the grid how many there are; OnDraw then
 * goes through kinds_ by index and does not look for new ones. The counts themselves are read from
 * the data at every draw.
 */
#include <fmt/format.h>

#include <algorithm>

#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/shape.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The book of all kinds of monsters that were beaten or have joined the realm.
class MonsterList final : public SubForm {
  public:
    MonsterList() : SubForm({.type = TYPE_MONSTER_LIST, .offsetY = 13}) {}

  private:
    void OnInit() override {
        Entities allies = world_->system<MonsterSystem>().allyMonsters();
        // Compares by kind, so a single ally is enough, whatever its rank or level.
        auto isFriend = [&](const MonsterData& kind) {
            return std::ranges::any_of(allies,
                                       [&](Entity* e) { return e->monster().dataId == kind.id; });
        };
        // Allies are searched only for kinds with a count of 0, since a beaten kind is in the book
        // anyway.
        for (const MonsterData& kind : Data::monsterData)
            if (kind.type == MonsterData::TYPE_MONSTER &&
                (kind.defeatCount() > 0 || isFriend(kind)))
                kinds_.push_back(&kind);
        // The highest count comes first. The sort is stable, so equal counts keep the order of the
        // data: A 0, B 3, C 0, D 3 becomes B, D, A, C.
        std::ranges::stable_sort(kinds_, std::greater{}, &MonsterData::defeatCount);
        list_.Show(int(kinds_.size()));
    }

    void OnDraw(Graphics& g) override {
        std::string title = AppData::LT("モンスター図鑑");
        if (!kinds_.empty()) title += " " + AppData::LT("<0>体", int64_t(kinds_.size()));
        DrawWindow(g, title);
        DrawBox(g, 11, 31, 214, 178, {Rgb(233, 173, 73), Rgb(213, 160, 98), Rgb(253, 247, 203)});
        if (kinds_.empty())
            DrawAssistFukidashi(g, "まだ発見されていません…", 36, 108, 164, 24, loopCounter_);
        list_.Draw(
            g, 12, 34, [&](int i, int x, int y) { DrawKind(g, *kinds_[i], x, y); }, 0);
    }
    void DrawKind(Graphics& g, const MonsterData& kind, int x, int y) const {
        DrawBox(g, x, y, 104, 60, {Rgb(129, 102, 62), Rgb(236, 184, 123), Rgb(253, 247, 203)});
        DrawBox(g, x + 2, y + 2, 100, 40, {Rgb(0, 176, 240), Rgb(127, 218, 255)});
        Shape::FillGradationRectV(g, x + 3, y + 3, 98, 38, Rgb(67, 200, 255), Rgb(129, 221, 255),
                                  1);
        // The picture may be larger than its panel, so it is cut to the 98 × 38 inside the frame.
        // The clip ends before the name is written over the lower part of the picture.
        g.ClipRect(x + 3, y + 3, 98, 38, true);
        DrawMonsterEx(g, kind, x + 32, y + 39, {.frame = loopCounter_}, {.l = 75, .xl = 50});
        g.PopClip();
        g.PushFont(8);
        TextLayout::Draw(g, fmt::format("<bo=000000>{}</bo>", Language::LT(kind.name)), x + 4,
                         y + 21, 96, 19, AppData::ColorWhite, 1,
                         Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
        g.PopFont();
        g.PushFont(10);
        g.DrawString("討伐数", x + 4, y + 46, kTopLeft, Rgb(0, 176, 240));
        g.DrawString(std::to_string(kind.defeatCount()), x + 99, y + 46, Graphics::ANCHOR_RIGHT,
                     AppData::ColorBlack);
        g.PopFont();
    }

    // Points into Data::monsterData, so the entries there must stay in place while the screen is
    // open.
    std::vector<const MonsterData*> kinds_;
    ScreenList list_{*this, {.cellW = 104, .cellH = 60, .columns = 2, .height = 172}};
};

}  // namespace

SubFormRef CreateMonsterList() { return std::make_shared<MonsterList>(); }

}  // namespace game
