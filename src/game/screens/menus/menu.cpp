#include <algorithm>

#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/game_save.h"
#include "game/main/save_keys.h"
#include "game/main/soft_labels.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "graphics/graphics.h"

namespace game {
namespace {

struct Row {
    const char* label;
    int type;
    SubFormRef (*create)();
};
constexpr Row kRows[] = {
    {"セーブ", TYPE_SAVE, CreateSave},
    {"住民一覧", TYPE_RESIDENT_LIST, [] { return CreateResidentList(); }},
    {"設定変更", TYPE_CONFIG, CreateConfig},
    {"遊び方", TYPE_MANUAL, CreateManual},
    {"王国の情報", TYPE_OSTREL_INFO, CreateOstrelInfo},
    {"秘宝", TYPE_VALUABLE_LIST, CreateValuableListMenu},
    {"名前変更", TYPE_NAME_CHANGE, CreateNameChange},
    {"ハイスコア", TYPE_HIGHSCORE_RESIGSTER, CreateHighscoreRegister},
    {"ﾓﾝｽﾀｰ図鑑", TYPE_MONSTER_LIST, CreateMonsterList},
    {"ゲーム終了", TYPE_EXIT, CreateExit},
};

// The main menu: rows that open the screens of the realm.
class Menu final : public SubForm {
  public:
    Menu() : SubForm(TYPE_MENU) {}

  private:
    void OnInit() override {
        // A row appears with its screen: the stand-in for a missing one is of another type.
        std::ranges::copy_if(kRows, std::back_inserter(rows_),
                             [](const Row& row) { return row.create()->type_ == row.type; });
        list_.Show(int(rows_.size()));
    }
    void OnSelect() override {
        if (auto row = list_.chosen()) Push(rows_[*row].create());
    }
    void OnLabel() override { Push(CreateSave()); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(AppData::Saved(AppData::SAVES_NAME), 120, 58, AppData::Rgb(81, 45, 27),
                         Graphics::ANCHOR_CENTER);
        list_.Draw(
            g, 24, 78, [&](int i, int x, int y) { DrawMenuListBox(g, rows_[i].label, x, y); }, 5);
    }

    std::vector<Row> rows_;
    ScreenList list_{*this, {.cellW = 94, .cellH = 24, .gapX = 4, .gapY = 4, .columns = 2}};
};

}  // namespace

SubFormRef CreateMenu() { return std::make_shared<Menu>(); }

}  // namespace game
