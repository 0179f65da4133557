/*
 * Provides short notices that lie over the current screen, and an empty screen that only passes
 * time. The box runs through three steps, fading in, waiting for a tap and fading out, and its
 * drawing derives position and opacity from the step and its frame count. The band has no such
 * steps: it fades in with the loop counter, lets the caller draw its content, and closes at once
 * when tapped.
 */
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

// Two messages without a window: a blue box with a few lines, and a band across the screen.
namespace game {
namespace {

class MessageBox final : public SubForm {
  public:
    // The text is translated first and split afterwards, so the line breaks come from the
    // translation. An se of −1 means no sound.
    MessageBox(std::string_view text, int se)
        : SubForm({.type = TYPE_MESSAGE_BOX,
                   .right = SOFT_NONE,
                   .window = WINDOW_NONE,
                   .layer = LAYER_NOTICE}),
          lines_(StringUtil::Split(Language::LT(text), "\n")),
          se_(se) {}

  private:
    enum class Step { FadeIn, Waiting, FadeOut };
    static constexpr int kFade = 3;

    void OnSelect() override {
        // A tap during a fade is ignored; otherwise the fade out could start over.
        if (step_ == Step::Waiting) step_ = Step::FadeOut;
    }

    void OnUpdate() override {
        // While waiting, the first test ends the line early and frame_ stays 0, ready for the fade
        // out. In a fade, frame_ runs 1, 2, 3 and the fourth update moves on to the next step.
        if (step_ == Step::Waiting || ++frame_ <= kFade) return;
        frame_ = 0;
        if (step_ == Step::FadeOut) return void(Pop());
        step_ = Step::Waiting;
        // Reached only at the end of the fade in, so the sound plays once, when the box is fully
        // visible.
        if (se_ != -1) AppData::PlaySe(se_);
    }

    void OnDraw(Graphics& g) override {
        int y = 0, alpha = 255;
        if (step_ == Step::FadeIn) {
            y = Graph::Easing(-10, 0, kFade, frame_, -100);
            alpha = Graph::Easing(0, 255, kFade, frame_, -100);
        } else if (step_ == Step::FadeOut) {
            y = Graph::Easing(0, 10, kFade, frame_, -100);
            alpha = Graph::Easing(255, 0, kFade, frame_, -100);
        }
        SetOffsetPosCenter(g, 225, 48);
        g.SetRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawBox(
            g, 0, y, 225, 48,
            {AppData::Rgb(0x77, 0x98, 0xB2), AppData::ColorWhite, AppData::Rgb(0x26, 0x4D, 0x7A)});
        g.SetColor(AppData::ColorWhite);
        // Keeps the block of lines near the middle of the 48 pixel box. With y at 0, one line
        // stands at 24, two at 17 and 32, three at 10, 25 and 40.
        int lineY = y - 7 * int(lines_.size()) + 31;
        for (const std::string& line : lines_) {
            g.DrawStringBold(line, 112, lineY, AppData::Rgb(0, 0, 0), kMiddle);
            lineY += 15;
        }
        g.SetRenderMode();
        GameView::AddTouch(ID_DLGCMD);
    }

    morvo::List<std::string> lines_;
    int se_;
    Step step_ = Step::FadeIn;
};

class MessageBelt final : public SubForm {
  public:
    explicit MessageBelt(DrawContent content)
        : SubForm({.type = TYPE_MESSAGE_BELT,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE,
                   .layer = LAYER_NOTICE}),
          content_(std::move(content)) {}

  private:
    void OnInit() override { jingle_ = AppData::RESSOUND_SND_SE_KIRAN2; }
    void OnSelect() override {
        constexpr int kDeafFrames = 10;
        // Taps in the first 10 frames do nothing, so one that was meant for the screen before does
        // not close the band unseen.
        if (loopCounter_ > kDeafFrames) Pop();
    }

    void OnDraw(Graphics& g) override {
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        SetOffsetPosCenter(g, 240, 64);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        Sprites().DrawSeb(g, 0, 0, RESCOM_SEB_FRAME_02);
        // The content is code of the caller. If it throws a standard exception, the error is
        // logged and the band goes on, so PopRenderMode below still runs and the fade does not
        // leak into later drawing.
        try {
            if (content_) content_(g, 0, 0);
        } catch (const std::exception& error) {
            Log::Error("message belt", error);
        }
        g.PopRenderMode();
        GameView::AddTouch(ID_DLGCMD);
    }

    DrawContent content_;
};

// Blocks the screens below for a while.
class Wait final : public SubForm {
  public:
    explicit Wait(int frames)
        : SubForm({.type = TYPE_WAIT, .right = SOFT_NONE, .offsetY = 13, .window = WINDOW_NONE}) {
        wait_ = frames;
    }

  private:
    // Closes at its first call and counts nothing itself, so the length of the pause rests on
    // wait_ alone.
    void OnUpdate() override { Pop(); }
};

}  // namespace

SubFormRef CreateMessageBox(std::string_view text, int se) {
    return std::make_shared<MessageBox>(text, se);
}
SubFormRef CreateMessageBelt(DrawContent drawContent) {
    return std::make_shared<MessageBelt>(std::move(drawContent));
}
SubFormRef CreateWait(int wait) { return std::make_shared<Wait>(wait); }

}  // namespace game
