/*
 * Lets the player throw pieces of equipment at one chosen piece, which turns them into experience
 * until its level is locked. The ThrowBoard handles the throwing and asks this form, as its Eater,
 * what may be thrown, how many are useful and what they yield. Once the piece is locked and the
 * board is at rest, the lock panel takes the board's place, and the lock is opened with another
 * piece of equipment or with diamonds. Both ways end in OpenLock, after which the board is drawn
 * again.
 */
#include <algorithm>

#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/economy/gear.h"
#include "game/screens/menus/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/throw_board.h"
#include "game/view/gauge_system.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The smithy. A piece of equipment gets experience from others, up to a level with a lock. Then the
// lock has to be opened.
class EquipGrow final : public SubForm, ThrowBoard::Eater {
  public:
    explicit EquipGrow(EquipData& base)
        : SubForm({.type = TYPE_EQUIP_GROW, .window = WINDOW_NONE}), base_(base) {}

  private:
    enum Button { OPEN_WITH_EQUIP, OPEN_WITH_DIAMONDS };

    void OnInit() override {
        std::vector<BaseData*> pieces;
        // The piece being improved is in this list too; Likes rules it out.
        for (EquipData& equip : Data::equipData)
            if (equip.isFound() && equip.type != EquipData::TYPE_TOOL &&
                !equip.Check(EquipData::FLAG_EMPTY))
                pieces.push_back(&equip);
        board_.Show(pieces, nullptr);
    }
    void OnUpdate() override {
        // The label for going back disappears while the board is busy, matching the test in
        // OnBack.
        SetSoftLabel(AppData::SOFT_NONE, board_.busy() ? AppData::SOFT_NONE : AppData::SOFT_MODORU);
    }
    void OnBack() override {
        if (!board_.busy()) Pop();
    }

    // ---- The lock

    bool IsLocked() const { return base_.IsGrowLock() && !board_.busy(); }
    void OnReturn() override {
        const EquipData* key = base_.equipDataForUnlock();
        // Equipment is preferred if there is enough of it, otherwise diamonds are offered.
        bool hasKey = key && key->stock() >= base_.GetOpenEquipCost();
        OnButton(hasKey ? OPEN_WITH_EQUIP : OPEN_WITH_DIAMONDS);
    }
    void OnButton(int button) override {
        // OnReturn comes here without checking anything about the lock, so the test is made here
        // for both ways. At the highest level there is nothing left to open.
        if (!IsLocked() || base_.IsMaxLevel()) return;
        if (button == OPEN_WITH_EQUIP) OpenWithEquip();
        if (button == OPEN_WITH_DIAMONDS) OpenWithDiamonds();
    }
    void OpenWithEquip() {
        EquipData* key = base_.equipDataForUnlock();
        int cost = base_.GetOpenEquipCost();
        // A button press can arrive without enough stock, so the amount is checked again before
        // the question.
        if (!key || key->stock() < cost) return;
        Ask(Language::LT("<0>を<1>個<br>消費してロックを解除します<br>所持数<2>個になります",
                         Language::LT(key->name), cost, key->stock() - cost),
            [this, key, cost] {
                key->SubStock(cost);
                base_.OpenLock();
            });
    }
    void OpenWithDiamonds() {
        int cost = base_.GetOpenCoinCost();
        Ask(Language::LT("ダイヤを<0>個<br>消費してロックを解除します", cost), [this, cost] {
            // The lock opens inside the purchase, so it stays shut if the payment does not go
            // through. Returning true reports that the goods were given.
            Pay({{.Value = cost, .Currency = AppData::CURRENCY_COIN}}, [this] {
                base_.OpenLock();
                return true;
            });
        });
    }

    // ---- Giving equipment to it

    bool Likes(const BaseData& thing) const override { return &thing != &base_; }
    int64_t Needs(const BaseData& thing) const override {
        // Rounded up: with 100 experience to the lock and 30 for each piece, (100 + 29) / 30 gives
        // 4. The minimum of 1 prevents a division by zero for a piece that yields nothing.
        int each = std::max(CalcEquipExp(base_, dynamic_cast<const EquipData&>(thing), 1), 1);
        return (base_.GetNextLockRestExp() + each - 1) / each;
    }
    bool Takes(const ThrowBoard::Throw& thrown) override {
        constexpr int kPrecious = 5;
        if (base_.IsGrowLock()) return false;
        if (dynamic_cast<const EquipData&>(*thrown.thing).rank < kPrecious) return true;
        // Rank 5 and above needs the player's consent. The throw is refused for now and handed to
        // the board by Let if the answer is yes. `thrown` is copied, because the answer comes
        // after this call has ended.
        Ask("ランクの高い装備です<br>消費しますか?", [this, thrown] { board_.Let(thrown); });
        return false;
    }
    List<ThrowBoard::Gain> Digest(const BaseData& thing, int count) override {
        int exp = CalcEquipExp(base_, dynamic_cast<const EquipData&>(thing), count);
        // Experience beyond the lock is lost. If four pieces yield 120 and 100 are missing, the
        // gain is 100.
        return {{.amount = std::min(exp, base_.GetNextLockRestExp())}};
    }
    bool Learn(const ThrowBoard::Gain&, int part) override {
        // The lock is tested for each part, since an earlier part may have reached it. In that
        // case no more experience is added.
        return !base_.IsGrowLock() && base_.AddExpAndLevelup(part);
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        DrawWindow(g, base_.name);
        DrawSprite(g, Sprites(), RESCOM_SEB_BG_02, 2, 27);
        board_.DrawSteps(g, 4, 29);
        DrawBase(g);
        DrawFigures(g);
        board_.DrawSparks(g);
        // Returning here leaves the board undrawn, so the panel has the lower part of the window
        // to itself.
        if (IsLocked()) {
            DrawLock(g);
            return;
        }
        if (!board_.busy()) board_.DrawLock(g);
        board_.Draw(g, "装備品にスワイプしましょう");
    }

    void DrawBase(Graphics& g) {
        constexpr int x = 104, y = 64;
        DrawEquipIcon(g, x, y, base_, kMiddle, 200);
        // A locked piece shows a lock in place of its experience, but at the highest level it
        // shows neither.
        if (IsLocked()) {
            if (!base_.IsMaxLevel())
                DrawSprite(g, Sprites(), RESCOM_SEB_LOCK, x, y, {.anchor = kMiddle});
        } else {
            DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_EXP_MINI, x - 26, 34,
                       {.anchor = Graphics::ANCHOR_RIGHT});
            GaugeSystem::DrawGauge(g, x - 24, 34, RESGAUGE_IMG_EXP,
                                   base_.exp() * 100 / base_.maxExp());
            DrawNumImage(g, base_.exp(), RESCOM_SEB_NUM_S_01, x + 1, 35,
                         {.anchor = Graphics::ANCHOR_CENTER});
        }
        // -1 stands for no attribute, so the label and its icon are left out.
        if (base_.attribute == -1) return;
        g.PushFont(8);
        g.DrawString("属性", x - 4, 85, Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
        g.PopFont();
        DrawAttributeIconTile(g, x, 81, base_.attribute);
    }

    void DrawFigures(Graphics& g) const {
        constexpr int kStepX = 44, kStepY = 15;
        DrawBox(g, 141, 30, 91, 63, {Rgb(0x2B, 0x21, 0x39), Rgb(0x4F, 0x42, 0x5F)});
        g.PushFont(8);
        g.DrawString(fmt::format("Lv{}/{}", base_.level(), base_.maxLevel()), 143, 37, kTopLeft,
                     AppData::ColorYellow);
        // Cells run down four rows and then to the next column. The level text fills cell 0, so
        // values start at cell 1, at 143, 50, and cell 4 opens the second column at 187, 35. Cell
        // 7 is the last one that fits in the box.
        int place = 1;
        for (int id : EquipData::CategoryParamIds(base_.category)) {
            int x = 143 + place / 4 * kStepX, y = 35 + place % 4 * kStepY;
            DrawParameterIcon(g, x, y, id);
            g.DrawString(fmt::to_string(base_.GetParamValue(id, 0)), x + 40, y + 2,
                         Graphics::ANCHOR_RIGHT, AppData::ColorWhite);
            place++;
        }
        g.PopFont();
    }

    void DrawLock(Graphics& g) {
        DrawBox(g, 5, 96, 226, 102, {Rgb(0xD5, 0x97, 0x56), Rgb(0xFC, 0xF4, 0xC8)});
        if (base_.IsMaxLevel()) {
            TextLayout::Draw(g, Language::LT("この装備品は既に限界まで<br>鍛えられています。"), 5,
                             96, 226, 102, AppData::ColorBrown, 4, kMiddle);
            return;
        }
        ButtonLook wide{.seb = RESCOM_SEB_BUTTON_WIDE, .width = 200};
        // Without a piece that fits the lock, only the diamond button is drawn.
        if (const EquipData* key = base_.equipDataForUnlock()) {
            int cost = base_.GetOpenEquipCost();
            // The note changes every 30 counts between the number needed and the number in stock.
            std::string note = loopCounter_ % 60 < 30
                                   ? Language::LT("<0>個で解除", cost)
                                   : fmt::format("{}: {}", Language::LT("所持数"),
                                                 Language::LT("<0>個", key->stock()));
            ButtonLook look = wide;
            // Uses the same comparison as OpenWithEquip. `look` is a copy, so the diamond button
            // below is not disabled with it.
            look.enabled = key->stock() >= cost;
            DrawButton(g, fmt::format("<po=lm>{}&<po=rm>{}", Language::LT(key->name), note), 18,
                       114, OPEN_WITH_EQUIP, look);
        }
        DrawButton(
            g,
            fmt::format("<pic=money> {} {}", base_.GetOpenCoinCost(), Language::LT("ロック解除")),
            18, 154, OPEN_WITH_DIAMONDS, wide);
        g.DrawString("ロックの解除方法を選んでください", winW_ / 2, 200, Graphics::ANCHOR_CENTER,
                     AppData::ColorBlack);
    }

    void DrawThing(Graphics& g, const BaseData& thing, int x, int y) override {
        DrawEquipIcon(g, x, y, dynamic_cast<const EquipData&>(thing), kMiddle, 200);
    }
    bool MayMoveUp(const BaseData&) const override { return true; }
    void DrawMarks(Graphics& g, const BaseData& thing, int floor) override {
        const auto& equip = dynamic_cast<const EquipData&>(thing);
        DrawAttributeIconTile(g, 1, 1, equip.attribute);
        DrawSprite(g, Sprites(), RESCOM_SEB_NUM_S_01_LV, 1, floor - 7);
        DrawNumImage(g, equip.level(), RESCOM_SEB_NUM_S_01, 10, floor - 7);
    }
    // First its name, then its value for this piece.
    std::string Caption(const BaseData& thing, int frame) const override {
        constexpr int kTurn = 160;
        // Of every 160 frames, the first 120 show the name and the other 40 the experience. The
        // value is cut at 0 here, not at 1 as in Needs, so a piece that yields nothing shows +0.
        if (frame % kTurn < 120) return Eater::Caption(thing, frame);
        return fmt::format(
            "+{}", std::max(CalcEquipExp(base_, dynamic_cast<const EquipData&>(thing), 1), 0));
    }

    std::string_view Praise(const BaseData& thing) const override {
        bool alike = dynamic_cast<const EquipData&>(thing).attribute == base_.attribute;
        return alike ? "相性◎" : "";
    }

    // Refers to the entry in the equipment data, so growth and opened locks change that entry
    // directly.
    EquipData& base_;
    // Gets this object twice, as the form and as the Eater whose answers it asks for.
    ThrowBoard board_{*this, *this, {.at = {104, 70}, .flow = 15, .lingers = true}};
};

}  // namespace

SubFormRef CreateEquipGrow(int equipId) {
    return std::make_shared<EquipGrow>(Data::equipData.Get(equipId));
}

}  // namespace game
