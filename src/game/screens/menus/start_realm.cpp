/*
 * Plays the opening scene of a new realm on a card over the darkened view. OnUpdate() counts
 * frame_, moves the confetti and plays one sound, and OnDraw() derives each figure's place,
 * strength and pose from the same counter. The ruler arrives first, then the townsfolk, the
 * headline and the cheering, each from its own value of Frame. Later parts are drawn over earlier
 * ones, so the confetti falls in front of the people.
 */
#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data_cache.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/view/figures.h"
#include "game/view/fukidashi_system.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

// A new realm begins: the ruler comes from far away, people come from both sides, and confetti
// falls.
class StartRealm final : public SubForm {
  public:
    StartRealm()
        : SubForm({.type = TYPE_START_OSTREL, .right = SOFT_NONE, .window = WINDOW_NONE}) {}

  private:
    static constexpr int kWidth = 240, kHeight = 180;
    // The values depend on each other: the folk walk for 20 frames, so they arrive at 70, just
    // when the headline opens and they start to cheer.
    enum Frame { ARRIVES = 40, FOLK = 50, HEADLINE = 70, CHEERS = 80, CAN_CLOSE = 100 };

    void OnInit() override { paper_.Start({6, 28, 228, 140}); }
    void OnUpdate() override {
        // Compares the value before the increase, while the next line uses the one after it. The
        // confetti therefore first moves in the update that makes frame_ 41, and the sound plays
        // when it becomes 80.
        if (frame_++ >= ARRIVES) paper_.Update();
        if (frame_ == CHEERS) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        Sprites().seb[RESCOM_SEB_PUSH]->Frame();
    }
    void OnSelect() override { Pop(); }

    void OnDraw(Graphics& g) override {
        constexpr int kCard = 278;  // in the set com
        g.PushOrigin(0, 0, false);
        DrawScreenFilter(g, Graphics::BLACK, 128);
        g.PopOrigin();
        // The filter was drawn from the origin of the view. From here on, coordinates count from
        // the corner of the centred card.
        SetOffsetPosCenter(g, kWidth, kHeight);
        Sprites().DrawSeb(g, 0, 0, kCard);
        if (frame_ >= HEADLINE) DrawHeadline(g);
        DrawRuler(g);
        if (frame_ >= FOLK) DrawFolk(g);
        paper_.Draw(g);
        if (frame_ < CAN_CLOSE) return;
        Sprites().DrawSeb(g, 222, 164, RESCOM_SEB_PUSH);
        GameView::AddTouch(ID_DLGCMD);
    }

    // The headline appears from its middle
    void DrawHeadline(Graphics& g) const {
        constexpr int kAxis = kWidth / 2;
        g.PushFont(20);
        std::string text = AppData::LT("建国開始!");
        // Measured after PushFont(), since the width depends on the font. The 10 extra pixels
        // leave some room beside the text.
        int shown = Graph::Easing(0, g.StringWidth(text) + 10, 20, frame_ - HEADLINE, 100);
        // The clip stays centred on the axis: with shown at 100 it runs from x 70 to 170.
        g.PushClip(kAxis - shown / 2, 40, shown, 40);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(text, kAxis, 56, AppData::ColorBlack, Graphics::ANCHOR_CENTER);
        g.PopClip();
        g.PopFont();
    }

    // The figure is built from the king data and the saved gender, not from an entity in the
    // world.
    void DrawRuler(Graphics& g) const {
        int strength = Graph::Easing(10, 255, 30, frame_, 0);
        // Uses the same 40 frames and the same curve as the scale below. Growing from 10 to 100
        // while moving down 35 pixels makes the ruler seem to come nearer.
        int down = Graph::Easing(0, 35, ARRIVES, frame_, -20);
        // For 10 frames, while the folk come in, the ruler faces the other way.
        bool looksRound = frame_ >= FOLK && frame_ < FOLK + 10;
        // The two strengths add up to 255, so the figure blends in: at 55 the background still
        // counts 200. It is solid from frame 30 on.
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        DrawHuman(g, Deref(DataCache::kingData()), AppData::Saved(AppData::SAVEI_GENDER),
                  kWidth / 2, down + 125,
                  {.seb = frame_ <= ARRIVES ? Pose::RUNS
                          : frame_ < CHEERS ? Pose::STANDS
                                            : Pose::REJOICES,
                   .dir = looksRound ? 2 : 1,
                   .frame = loopCounter_,
                   .scale = Graph::Easing(10, 100, ARRIVES, frame_, -20)});
        g.PopRenderMode();
        // Drawn after PopRenderMode(), so the bubble is not blended. The ruler has stopped by
        // then, which puts it at y 122, above the feet at 160.
        if (frame_ >= CHEERS)
            FukidashiSystem::DrawFukidashi(g, kWidth / 2, down + 87, AppData::LT("がんばります!"),
                                           AppData::ColorBlue, 9);
    }

    void DrawFolk(Graphics& g) const {
        int since = frame_ - FOLK, strength = Graph::Easing(0, 255, 20, since, -100);
        // One pair walks in from the left edge to 55 and the other from the right edge to 195. The
        // second of each pair stands 16 pixels further out and lower, and is drawn later so that
        // it is in front.
        int left = Graph::Easing(0, 55, 20, since, 0),
            right = Graph::Easing(240, 195, 20, since, 0);
        bool cheer = frame_ >= HEADLINE;
        int toRight = cheer ? RESCOM2_SEB_CHARA_CHEER_R : RESCOM2_SEB_CHARA_TALK_R;
        int toLeft = cheer ? RESCOM2_SEB_CHARA_CHEER_L : RESCOM2_SEB_CHARA_TALK_L;
        // Hides whoever is still beyond the card's edge: the outer two start at x -16 and 256,
        // while 8 to 232 is visible.
        g.PushImageClip(8, 125, 224, 64);
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        DrawChara(g, left, 152, toRight, loopCounter_, RESCOM2_IMG_TOWNSWOMAN);
        DrawChara(g, left - 16, 168, toRight, loopCounter_, RESCOM2_IMG_WREN);
        DrawChara(g, right, 152, toLeft, loopCounter_, RESCOM2_IMG_TOWNSMAN);
        DrawChara(g, right + 16, 168, toLeft, loopCounter_, RESCOM2_IMG_OLD_MAN);
        g.PopRenderMode();
        g.PopImageClip();
    }

    PaperStorm paper_;
};

}  // namespace

SubFormRef CreateStartOstrel() { return std::make_shared<StartRealm>(); }

}  // namespace game
