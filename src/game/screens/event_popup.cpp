/*
 * Shows a picture of people and a text that is uncovered from top to bottom, for news, sad news
 * and used items. Each MakeEvent() ends in Make(), which picks the popup class from the kind and
 * the numbers. `frame_` drives the uncovering and also decides when a tap may close the popup,
 * while `loopCounter_` moves the people. ItemUsed keeps the base layout, replaces the backdrop and
 * the scene, and can add a second page of text.
 */
#include "game/screens/event_popup.h"

#include "base/string_util.h"
#include "base/text.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/event_message_data.h"
#include "game/data/item_data.h"
#include "game/ecs/entity.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

enum { CHEERING = 0, ITEM_FRAME = 4 };  // in the set event
constexpr int kSad = 91;                // a pose of the set com_2

// A message about an event: a picture of people who react to it, and a text that appears line by
// line. A tap closes it when the whole text is visible.
class EventPopup : public SubForm {
  public:
    EventPopup(std::string_view title, std::string_view text, bool fullScreen, bool sad)
        : SubForm({.type = TYPE_EVENT, .offsetY = 13, .layer = LAYER_NOTICE}),
          text_(text),
          title_(title),
          isFullScreen_(fullScreen),
          sad_(sad) {}

  protected:
    // The text needs 40 updates to appear, or 10 while the select key is held.
    static constexpr int kWipe = 40, kHurry = 4;

    void OnInit() override {
        jingle_ = sad_ ? AppData::RESSOUND_SND_JINGLE_SAD : AppData::RESSOUND_SND_JINGLE_HAPPY;
    }
    void OnUpdate() override {
        // Advances the push sign, which DrawWipedText() draws without passing a frame.
        Sprites().seb[RESCOM_SEB_PUSH]->Frame();
        frame_ = std::min(frame_ + (canvas_->CheckKeyState(KEY_SELECT) ? kHurry : 1), kWipe);
    }
    void OnSelect() override {
        if (frame_ >= kWipe) Pop();
    }
    // A virtual call, so in ItemUsed "back" also turns to the second page first.
    void OnBack() override { OnSelect(); }

    void OnDraw(Graphics& g) override {
        int x = isFullScreen_ ? 0 : 2, y = isFullScreen_ ? 0 : 27;
        // The full screen form has neither window nor backdrop, and its picture starts at the
        // corner instead of at (2, 27).
        if (!isFullScreen_) {
            DrawWindow(g, title_, CLOSE_BUTTON);
            Sprites(AppData::RSRES_EVENT).DrawSeb(g, x, y, Backdrop());
        }
        DrawScene(g, x, y);
        DrawWipedText(g, x, y + 118);
    }
    virtual int Backdrop() const { return RESEVENT_SEB_BG_NORMAL_00; }
    virtual void DrawScene(Graphics& g, int x, int y) {
        if (sad_) return DrawSad(g, x, y);
        // Keeps the people inside the picture while Bounce() moves them.
        g.PushImageClip(x + 1, y + 3, 228, 114);
        for (int i : {0, 1})
            Sprites(AppData::RSRES_EVENT)
                .DrawSeb(g, x + 65 + 100 * i, y + Bounce() + 129, CHEERING, i);
        g.PopImageClip();
    }

    // People rise from below, go down a little, and stand.
    int Bounce() const {
        int f = loopCounter_;
        // A larger value is lower on the screen. Each phase starts at the value where the one
        // before it ended (20, 0, 5, then −10) and counts its own frames from 0, so there is no
        // jolt at frames 15 and 30.
        return f < 15   ? Graph::Easing(20, 0, 15, f, 50)
               : f < 30 ? Graph::Easing(0, 5, 15, f - 15, 50)
                        : Graph::Easing(5, -10, 25, f - 30, 40);
    }

    std::string text_;

  private:
    void DrawSad(Graphics& g, int x, int y) const {
        constexpr int WHO[] = {RESCOM2_IMG_WREN, RESCOM2_IMG_TOWNSMAN, RESCOM2_IMG_TOWNSWOMAN,
                               RESCOM2_IMG_OLD_MAN};
        for (int i = 0; i < 4; i++) DrawChara(g, x + 45 * (i + 1), y + 108, kSad, 0, WHO[i]);
        // Drawn after the people, so that it darkens them too.
        Lib::FillAlpha(g, Graphics::BLACK, x, y, 232, 118, 128);
    }
    void DrawWipedText(Graphics& g, int x, int y) const {
        constexpr int WIDTH = 232, HEIGHT = 69, kMargin = 5;
        // A vertical gradient in stripes of 2 pixels. The height is odd, so the last stripe starts
        // at row 68 and min() cuts it to 69 − 68 = 1.
        for (int row = 0; row < HEIGHT; row += 2) {
            auto mix = [&](int from, int to) { return from + (to - from) * row / HEIGHT; };
            g.FillRect(x, y + row, WIDTH, std::min(2, HEIGHT - row),
                       AppData::Rgb(mix(0xD7, 0xF4), mix(0xDD, 0xF6), mix(0xE2, 0xF7)));
        }
        // The whole text is laid out every time, and only the clip grows with `frame_` up to the
        // full height. So the line breaks do not change while the text appears.
        g.PushClip(x, y, WIDTH, Graph::Easing(0, HEIGHT, kWipe, frame_, 0));
        TextLayout::Draw(g, text_, x + kMargin, y, WIDTH - 2 * kMargin, HEIGHT,
                         AppData::DEF_COLOR_BLACK, 6, kMiddle);
        g.PopClip();
        GameView::AddTouch(frame_ < kWipe ? ID_KEYPRESS : ID_DLGCMD);
        if (frame_ >= kWipe) Sprites().DrawSeb(g, x + 217, y + 60, RESCOM_SEB_PUSH);
    }

    std::string title_;
    bool isFullScreen_, sad_;
};

// Tells who has used an item, how many pieces, and the effect.
class ItemUsed final : public EventPopup {
  public:
    // One bonus value is fetched here and multiplied by the amount, so 3 pieces at 20 give 60. The
    // product only fills in the text of the second page. `item` is held by reference and must
    // outlive the popup.
    ItemUsed(std::string_view title, std::string_view text, std::string_view effect,
             bool fullScreen, const ItemData& item, int amount, Entity* user)
        : EventPopup(
              title,
              fmt::format("{}<br>{}", Language::LT(text, Language::LT(item.name), amount), effect),
              fullScreen, false),
          item_(item),
          bonus_(amount * item.GetRandomBonusValue()),
          user_(user) {}

  private:
    void OnInit() override { AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2); }
    void OnSelect() override {
        if (frame_ < kWipe) return;
        // The first tap turns to `explain2` and restarts the uncovering, and the second closes the
        // popup. If `explain2` is empty or has only spaces, the first tap closes it.
        if (std::exchange(hasExplained_, true) ||
            item_.explain2.find_first_not_of(' ') == std::string::npos)
            return void(Pop());
        text_ = Language::LT(item_.explain2, bonus_);
        frame_ = 0;
    }
    int Backdrop() const override { return RESEVENT_SEB_BG_NORMAL_01; }
    void DrawScene(Graphics& g, int x, int y) override {
        Sprites(AppData::RSRES_EVENT).DrawSebAnchor(g, x + 115, y + 40, ITEM_FRAME, kMiddle);
        DrawItemIcon(g, x + 115, y + 40, item_, kMiddle);
        // `user_` is null if Make() got no entity.
        if (game::IsAlive(user_))
            DrawHuman(g, *user_, x + 115, y + 112,
                      {.seb = Pose::STANDS, .dir = 2, .frame = loopCounter_});
        g.PushImageClip(x + 1, y + 3, 228, 114);
        DrawChara(g, x + 35, y + Bounce() + 136, RESCOM2_SEB_CHARA_JUMP, 5, RESCOM2_IMG_TOWNSWOMAN,
                  200);
        DrawChara(g, x + 195, y + Bounce() + 136, RESCOM2_SEB_CHARA_JUMP, 5, RESCOM2_IMG_WREN, 200);
        g.PopImageClip();
    }

    const ItemData& item_;
    int bonus_;
    Entity* user_;
    bool hasExplained_ = false;
};

SubFormRef Make(int kind, std::string_view title, std::string_view text, bool fullScreen,
                std::string_view arg, const std::vector<int>& numbers,
                const std::vector<Entity*>& entities) {
    constexpr int SAD_NEWS = 4, ITEM_USE = 5;
    std::string heading = Language::LT(title, arg);
    // ITEM_USE needs an item id and an amount, in this order: {7, 3} means 3 pieces of item 7.
    // With fewer numbers the event becomes a plain popup. `arg` goes into the title and is also
    // the line about the effect.
    if (kind == ITEM_USE && numbers.size() >= 2)
        return std::make_shared<ItemUsed>(heading, text, arg, fullScreen,
                                          Data::itemData.Get(numbers[0]), numbers[1],
                                          entities.empty() ? nullptr : entities[0]);
    return std::make_shared<EventPopup>(heading, AppData::Replace(text, arg), fullScreen,
                                        kind == SAD_NEWS);
}

}  // namespace

SubFormRef MakeEvent(int id, std::string_view arg, std::vector<int> scr,
                     std::vector<Entity*> entity) {
    const EventMessageData& message = Data::eventMessageData.Get(id);
    return Make(message.type, message.title, message.text, message.isFullScreen(), arg, scr,
                entity);
}

SubFormRef MakeEvent(int kind, std::string_view title, std::string_view text, bool isFullScreen,
                     std::string_view arg, std::vector<int> scr, std::vector<Entity*> entity) {
    return Make(kind, title, text, isFullScreen, arg, scr, entity);
}

// `eventData` is "kind&title&text&1"; 0 at the end means the whole screen
SubFormRef MakeEvent(std::string_view eventData, std::string_view arg, std::vector<int> scr,
                     std::vector<Entity*> entity) {
    // All four pieces must be there. "4&Flood&Text&0" gives the sad popup on the whole screen, and
    // anything but "0" at the end gives the window.
    auto pieces = StringUtil::Split(eventData, "&");
    return Make(ParseInt(pieces[0]), pieces[1], pieces[2], pieces[3] == "0", arg, scr, entity);
}

}  // namespace game
