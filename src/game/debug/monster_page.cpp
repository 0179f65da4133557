/*
 * Shows one monster of the table at a time, with its parameters and experience at a chosen level.
 * Update turns key presses into an index and a level, and Draw reads these two fields afresh to
 * look up and print the record. The constructor fills a list of pointers into Data::monsterData,
 * so the records must stay in place as long as the page lives. MakeMonsterPage hands the page out
 * under its base type.
 */
#include <vector>

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/debug/debug_form.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

// A list of all monsters with their values at any level. A button shows how the monster starts a
// fight as a boss.
class MonsterPage final : public DebugPage {
  public:
    MonsterPage() {
        // The loop variable must be a reference: the address of a copy would dangle after each
        // round.
        for (const MonsterData& monster : Data::monsterData) monsters_.push_back(&monster);
    }

    void Update(DebugForm& menu) override {
        Canvas& canvas = Canvas::GetInstance();
        index_ = Cycle(
            index_, int(monsters_.size()),
            {.left = canvas.CheckKeyRepeat(KEY_LEFT), .right = canvas.CheckKeyRepeat(KEY_RIGHT)});
        // Cycle counts from 0 and levels count from 1, hence the shift by one both ways. Down at
        // level 1 gives index 999 and so level 1000; up at level 1000 returns to 1.
        level_ = 1 + Cycle(level_ - 1, kMaxLevel,
                           {.left = canvas.CheckKeyRepeat(KEY_DOWN),
                            .right = canvas.CheckKeyRepeat(KEY_UP)});
        if (canvas.CheckKeyPulse(KEY_USER1)) menu.Push(CreateBossBattleStart(*monsters_[index_]));
    }

    void Draw(DebugForm& menu, Graphics& g) override {
        constexpr int kTop = 34, kRow = 11, kRight = 227;
        constexpr int kCenter = Graphics::ANCHOR_CENTER;
        const MonsterData& monster = *monsters_[index_];
        DrawMonsterEx(g, monster, 50, 90, {.frame = menu.frame()}, {.xl = 50});
        DrawBox(g, 10, 110, 64, 32, {AppData::Rgb(255, 128, 255), AppData::Rgb(200, 200, 255)});
        g.DrawString("演出", 42, 121, kCenter, AppData::ColorBlack);
        // The touch area repeats the rectangle of the box above and stands for the key that Update
        // checks, so move both together.
        GameView::AddTouch(g, ID_KEYCLICK, 10, 110, 64, 32, KEYID_USER1);

        g.PushFont(10);
        g.SetColor(AppData::ColorWhite);
        g.DrawString(fmt::format("#{} {}", monster.id, AppData::LT(monster.name)), 160, 8, kCenter);
        g.DrawString(fmt::format("Lv {}", level_), 160, 20, kCenter);
        int y = kTop;
        // Captures y by reference, so each call prints on the next line.
        auto row = [&](const std::string& label, const std::string& value) {
            g.DrawString(label, 100, y);
            g.DrawString(value, kRight, y, Graphics::ANCHOR_RIGHT);
            y += kRow;
        };
        row(AppData::LT("出現地形"), Terrain(monster));
        for (int id : MonsterData::PARAM_IDS)
            row(AppData::LT(Param::Names[id]), fmt::to_string(monster.GetParameter(id, level_)));
        y += kRow;
        // Runs over the numbers from HP to Love inclusive, so it relies on these ids being
        // consecutive.
        for (int id = Param::HP; id <= Param::Love; id++)
            row(fmt::format("{}  {}", AppData::LT("経験値"), AppData::LT(Param::Names[id])),
                fmt::to_string(monster.GetExp(id, level_)));
        TextLayout::Draw(g, AppData::LT(monster.bossComment), 12, y, 216, 22, AppData::ColorWhite,
                         1, kTopLeft);
        g.PopFont();
        menu.DrawArrowRow(g, menu.GetGameHeight() - 30, 10);
    }

  private:
    static constexpr int kMaxLevel = 1000;

    static std::string Terrain(const MonsterData& monster) {
        constexpr const char* kNames[] = {"水",   "地面", "草原", "砂漠",
                                          "岩場", "火山", "雪原", "沼地"};
        // The cast turns a negative terrain into a huge number, so one comparison rejects values
        // below 0 and above 7.
        bool known = size_t(monster.terrain) < std::size(kNames);
        return AppData::LT(known ? kNames[monster.terrain] : "どこでも");
    }

    std::vector<const MonsterData*> monsters_;
    int index_ = 0, level_ = 1;
};

}  // namespace

std::unique_ptr<DebugPage> MakeMonsterPage() { return std::make_unique<MonsterPage>(); }

}  // namespace game
