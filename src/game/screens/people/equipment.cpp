/*
 * Shows what a person wears, one row for each slot, with the bonuses below, and lets the player
 * change it. Each change of gear here runs in the same order: the gear is changed first, then
 * Count refreshes the numbers in others_, then the player is told and a save is reserved. Drawing
 * reads the person from pager_ anew each time, so nothing about the gear is kept except those
 * counts. The chosen row of list_ is shared as well: it decides which slot is filled and which
 * bonuses DrawEffects shows.
 */
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/equip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/gear.h"
#include "game/program/game_save.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/parameter_diff.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kRight = Graphics::ANCHOR_RIGHT;

// The equipment of a person and its effects.
class Equipment final : public SubForm {
  public:
    Equipment(Entity* resident, EntityList all)
        : SubForm({.type = TYPE_EQUIPMENT, .left = SOFT_OMAKASE}),
          pager_(*this, resident, std::move(all)) {}

  private:
    enum Button { SKILLS };

    // The pager must hold a living person, so OnInit and OnDraw test pager_.current() before they
    // come here.
    Entity& who() const { return *pager_.current(); }
    // `row` is an index into EQUIP_SLOTS, not a slot id. A slot with nothing in it is told apart
    // by FLAG_EMPTY on the piece, not by a null pointer.
    const EquipData& Worn(int row) const {
        return Deref(who().equip().GetEquipData(EQUIP_SLOTS[row]));
    }

    // The test for life comes first, because who() needs an entity. People who cannot wear
    // anything close the screen at once.
    void OnInit() override {
        if (!game::IsAlive(pager_.current()) || !who().hasEquip()) return void(Pop());
        OnPerson();
    }
    void OnPerson() override {
        list_.Show(int(std::size(EQUIP_SLOTS)));
        Count();
    }
    // Builds one list per slot merely to take its size, so it runs when the person or the gear
    // changes and not on each draw. A new way to change gear must call it too, or the circles in
    // the rows keep the old numbers.
    void Count() {
        for (int row = 0; row < int(std::size(EQUIP_SLOTS)); row++)
            others_[row] = int(GetEnableEquipList(who(), EQUIP_SLOTS[row]).size());
    }

    void OnSelect() override {
        auto row = list_.chosen();
        if (!row) return;
        int slot = EQUIP_SLOTS[*row];
        // The box answers after this method has returned, so row and slot are captured by value.
        Await(CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP,
                             .mode = ITEM_BOX_MODE_EQUIP,
                             .who = &who(),
                             .equipSlot = slot}),
              [this, row = int(*row), slot](SubForm& box) {
                  // Comes before the test of the result, so the list is shown again even when the
                  // box gives -1 and nothing is changed.
                  list_.Show(list_.GetCount());
                  if (box.GetResult() == -1) return;
                  ChangeEquipment(who(), slot, box.GetResult());
                  Count();
                  // Worn(row) is read after ChangeEquipment, so the message names the new piece
                  // and not the one taken off.
                  Push(CreateMessageBox(
                      Language::LT("<0> <1>を\n装備しました。", Language::LT(EQUIP_SLOT_NAMES[row]),
                                   Language::LT(Worn(row).name)),
                      AppData::RESSOUND_SND_SE_1_DO_SP));
                  AppData::ReserveAutoSave();
              });
    }
    // The pieces are picked for the person without a box. When ChooseEquipment returns false there
    // is no notice, no sound and no save.
    void OnLabel() override {
        if (!ChooseEquipment(who())) return;
        Count();
        Notice("装備を変更しました");
        AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
        AppData::ReserveAutoSave();
    }
    // The number of the button is ignored because SKILLS is the one button here. The whole list of
    // the pager goes along with the person.
    void OnButton(int) override { Push(CreateSkillSlot(&who(), pager_.all())); }

    void OnDraw(Graphics& g) override {
        // The person can be gone while the screen is open, and all that follows dereferences them.
        if (!game::IsAlive(pager_.current())) return;
        DrawWindow(g, pager_.Title("装備する"));
        pager_.Draw(g);
        DrawResidentLine(g, who());
        DrawBox(g, 11, 47, 213, 103, {Rgb(0xD4, 0x97, 0x56), AppData::ColorWhite});
        list_.Draw(
            g, 12, 48, [&](int row, int x, int y) { DrawPiece(g, row, x, y); }, 0);
        DrawEffects(g);
        DrawResidentInCorner(g, who(), loopCounter_);
        DrawButton(g, "技を変更", 83, 195, SKILLS,
                   {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 12});
    }

    void DrawPiece(Graphics& g, int row, int x, int y) {
        const EquipData& piece = Worn(row);
        bool empty = piece.Check(EquipData::FLAG_EMPTY);
        g.PushFont(10);
        g.DrawString(EQUIP_SLOT_NAMES[row], x + 2, y + 10, Graphics::ANCHOR_MIDDLE,
                     AppData::ColorBlue);
        DrawEquipIcon(g, x + 62, y + 10, piece, kMiddle);
        DrawAttributeIconTile(g, x + 65, y + 1, piece.attribute, kTopLeft, 50);
        // A worn piece has its name at y + 5 to leave room for the level at y + 11; an empty slot
        // has no second line, so its text sits in the middle of the row. The width is 171 - 73 - 2
        // = 96, which ends just before the effect icons.
        DrawWalkingText(g, Language::LT(piece.name),
                        {.x = x + kLeft,
                         .y = y + (empty ? 10 : 5),
                         .width = kEffects - kLeft - 2,
                         .frame = loopCounter_,
                         .color = empty ? AppData::ColorGray : AppData::ColorBlack,
                         .fromLeft = true});
        g.PopFont();
        g.PushFont(8);
        if (!empty) DrawLevelAndFit(g, piece, x, y);
        g.PopFont();
        // A count of zero draws no circle.
        if (others_[row] > 0) DrawNumberCircle(g, x + 47, y + 10, others_[row], 0);
    }
    void DrawLevelAndFit(Graphics& g, const EquipData& piece, int x, int y) {
        g.DrawString(fmt::format("Lv{}", piece.level()), x + kLeft, y + 11, kTopLeft,
                     AppData::ColorGray);
        if (FitOf(who(), piece) == Fit::Badly)
            g.DrawString("苦手", x + kEffects - 4, y + 10, kRight, AppData::ColorRed);
        DrawEffectIcons(g, piece, x + kEffects, y);
    }
    // Up to three icons have full size, since 3 * 13 = 39 just fits. A fourth would need 52, so
    // all are then halved, placed 13 / 2 = 6 pixels apart and moved down a little. Effects of
    // value 0 are left out before the counting.
    void DrawEffectIcons(Graphics& g, const EquipData& piece, int x, int y) {
        constexpr int kWidth = 39, kIcon = 13;
        List<int> ids;
        for (int id : EquipData::CategoryParamIds(piece.category))
            if (EffectOf(piece, id) != 0) ids.push_back(id);
        bool fit = int(ids.size()) * kIcon <= kWidth;
        for (int i = 0; i < int(ids.size()); i++)
            DrawParameterIcon(g, x + i * (fit ? kIcon : kIcon / 2), y + (fit ? 4 : 7), ids[i],
                              false, fit ? 100 : 50);
    }

    // In a row: where the name and the icons of the effects begin.
    static constexpr int kLeft = 73, kEffects = 171;

    // ---- The bonuses of one piece or of all pieces, alternating with the current values

    int EffectOf(const EquipData& piece, int paramId) {
        // The person is part of the question, so a bonus belongs to a pair of person and piece and
        // must not be kept when the pager moves on.
        return EquipData::GetParamValue(&who(), piece, paramId, 0);
    }
    int EffectOfAll(int paramId) {
        int sum = 0;
        for (const EquipData* piece : who().equip().EnumerateEquip())
            sum += EffectOf(Deref(piece), paramId);
        return sum;
    }
    // Abilities with a maximum show that maximum, so a wounded person does not look weaker here.
    // An ability the person lacks counts as 0.
    int ValueOf(int paramId) {
        const Parameter* parameter = Param::Get(&who(), paramId);
        return !parameter                 ? 0
               : parameter->hasMaxValue() ? Param::GetMaxValue(&who(), paramId)
                                          : Param::GetValue(&who(), paramId);
    }
    void DrawEffects(Graphics& g) {
        // The lines hold 3, 4 and 5 abilities, and the unused places are filled with zeros. The
        // loop below relies on this shape through `line + 3`; a line of another length needs
        // another bound.
        constexpr int kIds[][5] = {{Param::HP, Param::MP, Param::Energy},
                                   {Param::Attack, Param::Defense, Param::Agility, Param::Luck},
                                   {Param::Intelligence, Param::Dexterity, Param::Gathering,
                                    Param::Movement, Param::Love}};
        constexpr int kTurn = 30;
        // With no row chosen, counts 0 to 29 show the person's values, 30 to 59 the sum of all
        // bonuses, and so on in turn. A chosen row stops the change and shows the bonuses of that
        // piece alone.
        bool own = !list_.chosen() && loopCounter_ / kTurn % 2 == 0;
        DrawBox(g, 2, 151, 232, 43, {Rgb(0x54, 0x61, 0x68)});
        g.PushFont(10);
        for (int line = 0; line < int(std::size(kIds)); line++)
            for (int i = 0; i < line + 3; i++) {
                int id = kIds[line][i], x = 6 + 46 * i, y = 153 + 14 * line;
                int number = own              ? ValueOf(id)
                             : list_.chosen() ? EffectOf(Worn(int(*list_.chosen())), id)
                                              : EffectOfAll(id);
                DrawParameterIcon(g, x, y, id);
                // Bonuses carry a sign and are pale at zero, while the person's own values are
                // plain and stay white at zero. This tells the two views apart.
                g.DrawString(own ? fmt::to_string(number) : Signed(number), x + 42, y, kRight,
                             number < 0          ? AppData::ColorRed
                             : own || number > 0 ? AppData::ColorWhite
                                                 : AppData::ColorLightSilver);
            }
        g.PopFont();
    }

    ResidentPager pager_;
    ScreenList list_{*this, {.cellW = 211, .cellH = 20, .height = 101}};
    int others_[std::size(EQUIP_SLOTS)] = {};  // the number of other pieces that fit
};

}  // namespace

SubFormRef CreateEquipment(Entity* resident, EntityList residents) {
    return std::make_shared<Equipment>(resident, std::move(residents));
}

}  // namespace game
