/*
 * Shows an animated report of delivered goods and hands them over when the player confirms. The
 * constructor turns the tasks into one text of names; OnUpdate then advances frame_, and OnDraw
 * decides from it which parts are visible and how far they have moved. A press during the first 50
 * frames jumps to frame 50, and a press after that closes the notice and calls Provisioning.
 */
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/progress/my_billing.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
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

// Tells the player that something has arrived by post. It stays in the queue and in the save until
// the player takes it.
class DeliveryNotice final : public SubForm {
  public:
    // `delivery` must hold at least one task, since the first one decides whether the whole notice
    // speaks of a bonus. The later initializers read delivery_, as the parameter has been moved
    // from by then. This relies on delivery_ being declared before names_ and isBonus_.
    explicit DeliveryNotice(std::vector<MyBilling::Task> delivery)
        : SubForm({.type = TYPE_DELIVERY_NOTICE,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_DIALOG}),
          delivery_(std::move(delivery)),
          names_(Names(delivery_)),
          isBonus_(MyBilling::GetInstance().IsNotifyBonus(*delivery_[0])) {}

  private:
    static constexpr int MAKET_ITEM_GET_END_FRAME = 25, MAKET_ITEM_GET_END_FRAME2 = 50;

    // Fits the names into three lines. Three tasks give three names; with four, two are named and
    // the last line counts the other two, so that line does not stand for a single task.
    static std::string Names(const std::vector<MyBilling::Task>& delivery) {
        constexpr size_t kLines = 3;
        size_t named = delivery.size() > kLines ? kLines - 1 : delivery.size();
        std::string names;
        for (size_t i = 0; i < named; i++) names += (i ? "<br>" : "") + delivery[i]->name();
        if (size_t rest = delivery.size() - named)
            names += "<br>" + Language::LT("ほか<0>種類", std::to_string(rest));
        return names;
    }

    void OnUpdate() override {
        // A press before the second sound moves frame_ past 4, and that sound is left out.
        if (frame_ == 0 || frame_ == 4) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
        frame_++;
        Sprites().seb[RESCOM_SEB_PUSH]->Frame();
    }
    void OnSelect() override {
        if (frame_ < MAKET_ITEM_GET_END_FRAME2) return void(frame_ = MAKET_ITEM_GET_END_FRAME2);
        Pop();
        MyBilling::GetInstance().Provisioning(delivery_);
    }
    // Back follows the same path, so it too ends in Provisioning and does not just close the
    // notice.
    void OnBack() override { OnSelect(); }
    void OnFinish() override {
        // The elements are shared pointers, so this releases the caller's own tasks and not
        // copies. OnSelect leaves lock_ alone.
        for (const MyBilling::Task& task : delivery_) task->lock_ = false;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "報告");
        DrawBox(g, 8, 30, winW_ - 16, winH_ - 40,
                {AppData::Rgb(0xD1, 0x98, 0x5C), AppData::Rgb(0xFC, 0xF4, 0xC8)});
        // std::min holds the last value of the easing: the flash keeps its size from frame 12, and
        // the names below rest from frame 10.
        int grown = int(Easing::BackOut(0.0f, 100.0f, 12.0f, float(std::min(frame_, 12))));
        DrawFlash(g, 50, 74, loopCounter_, grown);
        DrawChara(g, 50, 112, RESCOM2_SEB_CHARA_JUMP, loopCounter_, RESCOM2_IMG_WREN, 200);
        int slide = Graph::Easing(-80, 0, 10, std::min(frame_, 10), 80);
        constexpr int kLeft = 86, kWidth = 132;
        // For a bonus the names wait until frame 25 and come as part of the message, which
        // therefore starts higher, at 44 and not at 68.
        if (!isBonus_)
            TextLayout::Draw(g, names_, kLeft + slide, 32, kWidth, 40, AppData::Rgb(0, 128, 255), 2,
                             kMiddle);
        if (frame_ >= MAKET_ITEM_GET_END_FRAME)
            TextLayout::Draw(
                g,
                isBonus_ ? Language::LT("ﾌﾟｯｼｭ通知により<br>ﾎﾞｰﾅｽが届きました") + "<br>" + names_
                         : Language::LT("アイテムが無事に<br>届きました"),
                kLeft, isBonus_ ? 44 : 68, kWidth, 48, AppData::ColorBlack, 4, kMiddle);
        if (frame_ >= MAKET_ITEM_GET_END_FRAME2)
            Sprites().DrawSeb(g, winW_ - 20, winH_ - 22, RESCOM_SEB_PUSH);
        GameView::AddTouch(ID_DLGCMD);
    }

    std::vector<MyBilling::Task> delivery_;
    std::string names_;
    bool isBonus_;
};

}  // namespace

SubFormRef CreateDeliveryNotice(std::vector<std::shared_ptr<ApplyTask>> delivery) {
    return std::make_shared<DeliveryNotice>(std::move(delivery));
}

}  // namespace game
