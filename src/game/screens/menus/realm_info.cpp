/*
 * Shows play time and peace rate above a list of five counts. OnInit() collects the counts once
 * and tells list_ how many rows there are, and OnDraw() hands list_ a function that draws row i
 * with DrawRow(). Play time and peace rate are read at each drawing instead, so these two can
 * change while the window is open.
 */
#include <array>
#include <numeric>

#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/world.h"
#include "game/screens/menus/open.h"
#include "game/screens/menus/peace_rate.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/land_system.h"
#include "game/town/ostrel_system.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// Figures about the realm.
class RealmInfo final : public SubForm {
  public:
    RealmInfo() : SubForm({.type = TYPE_OSTREL_INFO}) {}

  private:
    struct Row {
        // Points to a string literal, so there is nothing to copy or free.
        const char* label;
        int value;
    };
    static constexpr int kRowWidth = 211, kRowHeight = 17;

    void OnInit() override {
        int skills = 0, defeated = 0;
        for (const SkillData& skill : Data::skillData) skills += skill.isFound();
        // Adds up the defeats over all monster data, so a monster beaten five times counts five,
        // not one.
        for (const MonsterData& monster : Data::monsterData) defeated += monster.defeatCount();
        // The order here is the order on the screen. A sixth figure needs a larger array below,
        // and with fewer than five the last rows would keep a null label.
        rows_ = {{{"施設の数", OstrelSystem::CountFacilities(*world_, -1)},
                  {"土地の数", world_->system<LandSystem>().landsCount()},
                  {"仲間の人数", OstrelSystem::CountResidnets(*world_, true)},
                  {"発見した技", skills},
                  {"敵討伐数", defeated}}};
        list_.Show(int(rows_.size()));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "王国の情報", CLOSE_BUTTON);
        DrawFigure(g, "ﾌﾟﾚｲ時間", AppData::GetFormattedPlayTime(), 12, 120);
        DrawFigure(g, "平和度", PeaceText(world_->ostrelEntity()->ostrel().peaceRate), 138, 223);
        g.SetColor(AppData::Rgb(0xD5, 0x97, 0x56));
        // This frame lies one pixel outside the list, which starts at 12, 48: 211 + 2 wide and 164
        // + 2 high.
        g.DrawRect(11, 47, 213, 166);
        list_.Draw(g, 12, 48, [&](int i, int x, int y) { DrawRow(g, rows_[i], x, y); });
    }
    static void DrawFigure(Graphics& g, const char* label, std::string_view value, int x,
                           int right) {
        g.DrawString(label, x, 32, Graphics::ANCHOR_LEFT, AppData::ColorBrown);
        g.DrawString(value, right, 32, Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
    }
    static void DrawRow(Graphics& g, const Row& row, int x, int y) {
        using AppData::Rgb;
        constexpr int kLabelWidth = 111;
        // The box is one pixel higher than a row, so its last line, at y + 17, is also the first
        // line of the next row. The two lighter boxes fill the 16 pixels between these lines.
        DrawBox(g, x, y, kRowWidth, kRowHeight + 1, {Rgb(0xE6, 0xD5, 0x8B)});
        DrawBox(g, x, y + 1, kLabelWidth, kRowHeight - 1, {Rgb(0xFC, 0xF4, 0xC8)});
        DrawBox(g, x + kLabelWidth, y + 1, kRowWidth - kLabelWidth, kRowHeight - 1,
                {Rgb(0xFF, 0xF7, 0xE8)});
        g.DrawString(row.label, x + 9, y + 9, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE,
                     AppData::ColorBlue);
        g.DrawString(std::to_string(row.value), x + 205, y + 9,
                     Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE, AppData::ColorBlack);
    }

    std::array<Row, 5> rows_{};
    // Five rows of 17 take 85 of the 164 pixels. A change of position or height here must be
    // repeated in the frame that OnDraw() draws.
    ScreenList list_{*this, {.cellW = kRowWidth, .cellH = kRowHeight, .height = 164}};
};

}  // namespace

SubFormRef CreateOstrelInfo() { return std::make_shared<RealmInfo>(); }

}  // namespace game
