/*
 * Adds up the prizes of a set of trophies and shows them in one box. The constructor does all the
 * counting and leaves a vector whose first entry is the diamonds and whose other entries are one
 * item each. The drawing relies on that layout: the first entry gets the large box at the top, and
 * the list below it covers the rest. Nothing is paid out here; opening the screen only reserves an
 * automatic save, and a selection closes it.
 */
#include <algorithm>

#include "base/list_util.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/trophy_data.h"
#include "game/program/game_save.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/shape.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The sum of the prizes that the player just got from trophies: first the diamonds, then the
// things.
class TrophyBonus final : public SubForm {
  public:
    // The trophies are read only here, so the vector of the caller need not outlive the
    // constructor.
    explicit TrophyBonus(const std::vector<TrophyData*>& trophies)
        : SubForm({.type = TYPE_TROPY_BONUS, .offsetY = 13, .window = WINDOW_NONE}) {
        // The entry for the diamonds must exist before the loop, which adds to prizes_[0]. It
        // stays even if the sum is 0.
        prizes_.push_back({});
        for (const TrophyData* trophy : trophies) {
            prizes_[0].num += trophy->num;
            // A rewardId of −1 means that the trophy brings diamonds only.
            if (trophy->rewardId != -1) Add(Data::itemData.Get(trophy->rewardId));
        }
    }

  private:
    struct Prize {
        const ItemData* item = nullptr;  // null: diamonds
        int num = 0;
    };
    // Equal items are found by the address of their data, not by name. Three trophies with the
    // same item make one entry with num 3. The first entry has a null item, so it cannot match.
    void Add(const ItemData& item) {
        if (Prize* same = Search(prizes_, &item, &Prize::item))
            same->num++;
        else
            prizes_.push_back({&item, 1});
    }

    void OnInit() override {
        // The diamonds are not part of the list, hence one less. With no items the list gets 0
        // rows.
        list_.Show(int(prizes_.size()) - 1);
        AppData::ReserveAutoSave();
    }
    void OnUpdate() override {
        // The test for one exact counter value keeps the sound from starting again at each update.
        if (loopCounter_ == 1) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
    }
    void OnSelect() override { Pop(); }

    void OnDraw(Graphics& g) override {
        constexpr int kWidth = 180, kLargeBox = 60, kMost = 3;
        // The box grows by one row of 36 for each item, up to three: one item gives 96, three or
        // more give 168. Further items are reached through the list, whose height of 108 is just
        // these three rows.
        int height = kLargeBox + 36 * std::min(int(prizes_.size()) - 1, kMost);
        SetOffsetPosCenter(g, kWidth, height);
        DrawBox(g, 0, 0, kWidth, height, {Rgb(0xFD, 0xD5, 0x28), Rgb(0xB5, 0x2D, 0x00)});
        g.PushFont(10);
        g.DrawString("副賞を受け取った", 90, 3, Graphics::ANCHOR_CENTER, AppData::ColorWhite);
        g.PopFont();
        DrawTrophyPrizeBox(g, 2, 16, 176, 42, prizes_[0]);
        GameView::AddTouch(ID_DLGCMD);
        list_.Draw(g, 2, 58, [&](int i, int x, int y) {
            // Row 0 of the list is prizes_[1], because the diamonds have their own box above.
            DrawTrophyPrizeBox(g, x, y, 176, 35, prizes_[size_t(i) + 1]);
        });
    }

    static void DrawTrophyPrizeBox(Graphics& g, int x, int y, int w, int h, const Prize& prize) {
        g.SetColor(Rgb(0xEE, 0xAA, 0x0F));
        g.DrawRect(x, y, w, h);
        Shape::FillGradationRectV(g, x + 1, y + 1, w - 2, h - 2, Rgb(0xB3, 0x69, 0x00),
                                  Rgb(0xE2, 0x96, 0x23), 2);
        int middle = y + h / 2;
        auto write = [&](const std::string& text, int line) {
            Lib::DrawStringShadow(g, text, x + 172, line, AppData::ColorWhite,
                                  Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE,
                                  AppData::ColorBlack);
        };
        std::string amount = Language::LT("<0>個", prize.num) + " " + Language::LT("入手!");
        g.SetColor(AppData::ColorWhite);
        // An item needs two lines, its name above the middle and the amount below. Diamonds have
        // no item to name, so their amount stands alone in the middle.
        if (prize.item) {
            DrawItemIcon(g, x + 25, middle, *prize.item, kMiddle);
            write(Language::LT(prize.item->name), middle - 7);
            write(amount, middle + 8);
        } else {
            DrawSprite(g, Sprites(), RESCOM_SEB_COIN_LARGE, x + 25, middle + 1,
                       {.anchor = kMiddle});
            write(amount, middle);
        }
    }

    std::vector<Prize> prizes_;
    ScreenList list_{*this, {.cellW = 176, .cellH = 35, .gapY = 1, .height = 108}};
};

}  // namespace

SubFormRef CreateTrophyBonus(std::vector<TrophyData*> trophies) {
    return std::make_shared<TrophyBonus>(trophies);
}

}  // namespace game
