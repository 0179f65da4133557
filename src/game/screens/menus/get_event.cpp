/*
 * Presents something the player gets and hands it over afterwards. CreateGetEvent picks a window
 * or a show on the whole screen; both build on GetEvent, which counts step_ up to 40 and ignores a
 * selection before that. The drawing takes the course of the show from step_, which a held finger
 * speeds up, and steady motion from loopCounter_, which it does not. The gain is given by Take,
 * which owed_ holds, unless unplaced_ accepts an item first. Several such screens on top of each
 * other pass their unplaced goods down to the last.
 */
#include <algorithm>

#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/event_message_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/grant.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/my_billing.h"
#include "game/screens/debt.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/screens/widgets/unplaced_goods.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Shows for 40 steps what the player gets. The steps are faster while a finger is held on the
// screen. Then a tap takes the thing.
class GetEvent : public SubForm {
  public:
    explicit GetEvent(const Gain& gain) : SubForm({.type = TYPE_GET_EVENT}), gain_(gain) {}

  protected:
    static constexpr int kSteps = 40, kHurry = 4;

    void OnInit() override { paper_.Start(); }
    void OnUpdate() override {
        if (loopCounter_ == 1) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        // The paper moves with each step and so hurries along. When held throughout, the show
        // needs 10 updates instead of 40. step_ stops at kSteps, which the drawing compares with
        // ==, while the paper goes on.
        for (int steps = canvas_->CheckKeyState(KEY_SELECT) ? kHurry : 1; steps > 0; steps--) {
            paper_.Update();
            if (step_ < kSteps) step_++;
        }
        Sprites().seb[RESCOM_SEB_PUSH]->Frame();
    }
    void OnSelect() override {
        // Ignores early taps, so the finger that hurries the show cannot also close it.
        if (step_ < kSteps) return;
        // If unplaced_ takes the item, the debt is dropped, as Take would otherwise give the same
        // item a second time. Other kinds of gain leave the debt as it is.
        if (gain_.kind == GetEventType::Item &&
            unplaced_.Take(Data::itemData.Get(gain_.id), gain_.num))
            owed_.Drop();
        // If the next screen shows a gain, too, the question for a town comes after the last one.
        int below = formMan_->GetFormIndex(this) - 1;
        // The form with the next lower index is the one that appears after Pop. Index 0 has none
        // below it, hence the check for a negative number. The goods must be passed on or asked
        // about before Pop.
        if (auto* next = dynamic_cast<GetEvent*>(below < 0 ? nullptr : formMan_->GetForm(below)))
            unplaced_.PassTo(next->unplaced_);
        else
            unplaced_.AskWhere();
        Pop();
    }
    // Going back is no way to refuse: it obeys the same wait and takes the thing, too.
    void OnBack() override { OnSelect(); }
    // Called through owed_ and not from OnSelect directly. Items and points other than stamina go
    // through StoreAndTell; the rest, stamina included, goes through Grant, whose false result
    // brings up the message. An auto save is reserved in either case.
    void Take() {
        Entity* town = world_->system<TownSystem>().currentTown();
        if (gain_.kind == GetEventType::Item) {
            MyBilling::GetInstance().StoreAndTell(town, Data::itemData.Get(gain_.id), gain_.num);
        } else if (gain_.kind == GetEventType::Point && gain_.id != Param::Stamina) {
            MyBilling::GetInstance().StoreAndTell(town, gain_.id, gain_.num);
        } else if (!AppData::Grant(town, gain_.kind, gain_.id, gain_.num)) {
            Toast::Add(Language::LT("倉庫がいっぱいです"));
        }
        AppData::ReserveAutoSave();
    }
    // During the show the area acts as a pressed key, which OnUpdate reads as KEY_SELECT to hurry.
    // At step 40 it changes to a command that confirms.
    void AddTouch() const { GameView::AddTouch(step_ < kSteps ? ID_KEYPRESS : ID_DLGCMD); }

    const Gain gain_;
    int step_ = 0;
    PaperStorm paper_;
    Debt owed_{*this, [this] { Take(); }};
    UnplacedGoods unplaced_{*this};
};

// Shows anything except treasures, in a window.
class GainWindow final : public GetEvent {
    using GetEvent::GetEvent;

    // The name that goes into the message text. Coins have no name, so their amount takes its
    // place; a kind without a case gives an empty text.
    std::string NameOf() const {
        switch (gain_.kind) {
            case GetEventType::Coin:
                return fmt::to_string(gain_.num);
            case GetEventType::Point:
                return Param::Names[gain_.id];
            case GetEventType::Chip:
                return Data::mapChipData.Get(gain_.id).name;
            case GetEventType::Item:
                return Data::itemData.Get(gain_.id).name;
            case GetEventType::Equip:
                return Data::equipData.Get(gain_.id).name;
            case GetEventType::Skill:
                return Data::skillData.Get(gain_.id).name;
            default:
                return "";
        }
    }
    void OnInit() override {
        GetEvent::OnInit();
        const EventMessageData& message = Data::eventMessageData.Get(gain_.message);
        title_ = message.title;
        // The name fills the first placeholder of the message and the amount the second, so for
        // coins both hold the same number.
        text_ = Language::LT(message.text, NameOf(), gain_.num);
    }

    void OnDraw(Graphics& g) override {
        constexpr int kBottom = 148, kHeight = 66;
        bool chip = gain_.kind == GetEventType::Chip;
        DrawWindow(g, title_, CLOSE_BUTTON);
        Sprites(AppData::RSRES_EVENT).DrawSeb(g, 2, 29, RESEVENT_SEB_BG_NORMAL_01);
        // Keeps flash, figures and paper inside the picture, from y = 32 to 144. The figures stand
        // at 152, so their lowest part is cut off. The clip has to be popped before the text box
        // below is drawn.
        g.ClipRect(3, 32, 230, 112, true);
        DrawFlash(g, winW_ / 2, chip ? 110 : 89, loopCounter_,
                  Graph::Easing(0, chip ? 150 : 100, 10, loopCounter_, 80));
        DrawChara(g, 38, 152, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_TOWNSWOMAN, 200);
        DrawChara(g, 196, 152, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_WREN, 200);
        DrawGoods(g, winW_ / 2);
        paper_.Draw(g);
        g.PopClip();

        DrawBox(g, 3, kBottom, 230, kHeight,
                {AppData::Rgb(0xD1, 0x98, 0x5C), AppData::Rgb(0xFC, 0xF4, 0xC8)});
        // The clip grows from 0 to 66 pixels over the 40 steps and uncovers the text from the top.
        // The text itself is laid out in the full box from the start, so its lines do not move.
        g.ClipRect(3, kBottom, 230, Graph::Easing(0, kHeight, kSteps, step_, 0), true);
        TextLayout::Draw(g, text_, 3, kBottom, 230, kHeight, AppData::ColorBlack, 6, kMiddle);
        g.PopClip();
        // A white flash that fades over the first 10 steps. The two weights add up to 255: at 255
        // and 0 only white is seen, and at the end only the picture.
        if (int white = Graph::Easing(255, 0, 10, step_, -100); white > 0) {
            g.PushRenderMode(Graphics::OP_ADD, white, 255 - white);
            g.FillRect(2, 29, 232, 118, Graphics::WHITE);
            g.PopRenderMode();
        }
        // The sign to push appears at the same step from which OnSelect accepts a tap.
        if (step_ == kSteps) Sprites().DrawSeb(g, 219, 205, RESCOM_SEB_PUSH);
        AddTouch();
    }

    // Small pictures are drawn at 200 percent. A map chip is fitted into a box of 120 by 106
    // around x instead, as its model has no fixed size here.
    void DrawGoods(Graphics& g, int x) const {
        constexpr int kTwice = 200;
        switch (gain_.kind) {
            case GetEventType::Coin:
                return DrawSprite(g, Sprites(), RESCOM_SEB_COIN_MINI, x - 10, 79,
                                  {.frame = loopCounter_, .scale = kTwice});
            case GetEventType::Point:
                return DrawSprite(g, Sprites(), RESCOM_SEB_POINTS, x - 14, 79,
                                  {.frame = gain_.id, .scale = kTwice});
            case GetEventType::Chip:
                return DrawFittingChipModel(g, Data::mapChipData.Get(gain_.id),
                                            {x - 60, 34, 120, 106});
            case GetEventType::Item:
                return DrawItemIcon(g, x, 75, Data::itemData.Get(gain_.id), Graphics::ANCHOR_CENTER,
                                    kTwice);
            case GetEventType::Equip:
                return DrawEquipIcon(g, x, 75, Data::equipData.Get(gain_.id),
                                     Graphics::ANCHOR_CENTER, kTwice);
            case GetEventType::Skill:
                return DrawSkillIcon(g, x, 75, Data::skillData.Get(gain_.id),
                                     Graphics::ANCHOR_CENTER, kTwice);
            default:
                return;
        }
    }

    std::string title_, text_;
};

// Shows a treasure on the whole screen: it grows out of the dark, flashes, and its name appears.
class ValuableShow final : public GetEvent {
  public:
    explicit ValuableShow(const Gain& gain)
        : GetEvent(gain), valuable_(Data::valuableData.Get(gain.id)) {}

  private:
    void OnInit() override {
        GetEvent::OnInit();
        SetSoftLabel(0, 0);
        winType_ = AppData::WINDOW_NONE;
    }

    // Fades a text in over the 10 steps after `since`; before that nothing is drawn. The width is
    // measured in font 20, and a text wider than the window gets font 16. At step since + 10 the
    // font is one larger for a moment, so a name with `since` 15 jumps at step 25.
    void DrawRising(Graphics& g, std::string_view text, int y, int since) const {
        if (step_ <= since) return;
        int strength = Graph::Easing(0, 255, 10, step_ - since, -50);
        g.PushFont(20);
        int size = g.GetFont().StringWidth(text) <= winW_ ? 20 : 16;
        g.PopFont();
        g.PushFont(step_ == since + 10 ? size + 1 : size);
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(text, winW_ / 2, y, AppData::ColorBlack, Graphics::ANCHOR_CENTER);
        g.PopRenderMode();
        g.PopFont();
    }

    void OnDraw(Graphics& g) override {
        constexpr int kGrown = 15, kBelowGet = 200;
        GameView& view = GameView::GetInstance();
        // The curtain covers the whole screen, so it is drawn from the screen's corner and not
        // from the origin of this form.
        g.PushOrigin(0, 0, false);
        DrawCurtain(g);
        g.PopOrigin();
        // The lower edge of the screen in this form's coordinates, so that figures and explanation
        // stay at the bottom for any screen height.
        int x = winW_ / 2, bottom = view.GetGameHeight() - g.GetOriginY();
        if (step_ > kGrown) DrawFlash(g, x, 110, loopCounter_, 250);
        DrawRising(g, Language::LT(valuable_.name), 35 + Graph::Easing(0, 8, 10, step_ - 15, 100),
                   15);

        int strength = Graph::Easing(0, 255, kGrown, step_, 0);
        // BackOut goes a little beyond its end value and returns, so the treasure swells past full
        // size before it settles. It is drawn at 2 * scale, from 20 up to 200 percent.
        int scale = step_ < kGrown ? Easing::BackOut(10, 100, kGrown, step_) : 100;
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        DrawValuable(g, x, 110, valuable_, kMiddle, 2 * scale);
        g.PopRenderMode();
        DrawRising(g, "GET!", 185 - Graph::Easing(0, 8, 10, step_ - 25, 100), 25);

        DrawChara(g, 28, bottom, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_TOWNSWOMAN, 200);
        DrawChara(g, 210, bottom, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_WREN, 200);
        // The explanation stays below "GET!" and gets lower in height on a short screen. With
        // bottom = 320 it starts at 232 and is 80 high; with bottom = 270 it would start at 182,
        // so 200 is used and 62 remain.
        int top = std::max(bottom - 88, kBelowGet), height = bottom - 8 - top;
        Lib::FillAlpha(g, Graphics::BLACK, 45, top, 148, height, 96);
        TextLayout::Draw(g, Language::LT(valuable_.explain), 47, top, 144, height,
                         AppData::ColorWhite, 6, kMiddle);
        paper_.Draw(g);
        // White builds up from step 9 to 15 and is gone at step 16, when the light behind the
        // treasure begins. BackIn dips below 0 at its start, hence the clamp; a strength of 0
        // draws nothing.
        if (step_ >= 9 && step_ <= kGrown)
            if (int white = std::clamp(Easing::BackIn(0, 255, 6, step_ - 9), 0, 255))
                DrawScreenFilter(g, Graphics::WHITE, white);
        AddTouch();
    }

    // Refers to the entry in the table and is no copy, so the table must keep the entry while this
    // screen exists.
    const ValuableData& valuable_;
};

}  // namespace

// Treasures need their own class, because GainWindow has neither a name nor a picture for them.
SubFormRef CreateGetEvent(const Gain& gain) {
    if (gain.kind == GetEventType::valuable) return std::make_shared<ValuableShow>(gain);
    return std::make_shared<GainWindow>(gain);
}

}  // namespace game
