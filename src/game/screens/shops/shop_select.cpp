#include <algorithm>

#include "game/data/data_cache.h"
#include "game/data/job_data.h"
#include "game/main/colors.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_table.h"
#include "game/screens/shops/town_shop.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/assistant.h"
#include "game/screens/widgets/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// The way to the shops: a sign for each. Those of the towns open with the first shop in any of
// them, for good.
class ShopSelect final : public SubForm {
  public:
    ShopSelect() : SubForm(TYPE_SHOP_SELECT) {}

  private:
    enum Sign { COIN, TOWN };
    static constexpr int kWidth = 175, kHeight = 57, kStep = 66, kSlide = 4;

    bool IsOpen() const { return AppData::CheckStartFlag(AppData::TownShopOpen); }
    void OnInit() override {
        for (int tab = 0; tab < TOWN_SHOP_TAB_END; tab++)
            if (IsThereTownShop(tab)) AppData::SetStartFlag(AppData::TownShopOpen, true);
    }
    void OnButton(int sign) override {
        if (loopCounter_ < kSlide || leaving_) return;
        if (sign == COIN)
            Notice("まだ準備中です。");
        else if (IsOpen())
            Push(CreateTownShop());
    }
    void OnBack() override {
        if (loopCounter_ >= kSlide && !leaving_) leaving_ = 1;
    }
    void OnUpdate() override {
        if (leaving_ && leaving_++ == kSlide) Pop();
    }

    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, kWidth, kStep + kHeight);
        int frame = std::max(leaving_ - 1, 0), top = Graph::Easing(0, 10, 3, frame, -100);
        int strength = Graph::Easing(255, 0, 3, frame, -100);
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        DrawSign(g, COIN, top, "ダイヤショップ");
        DrawEventChara(g, 30, top + 43, 0);
        DrawSign(g, TOWN, top + kStep, IsOpen() ? "街にあるお店" : "????");
        if (const JobData* king = DataCache::kingData(); king && IsOpen())
            for (int gender : {JobData::Woman, JobData::Man})
                DrawHuman(g, *king, gender, gender == JobData::Woman ? 21 : 38, top + kStep + 43,
                          {.frame = loopCounter_});
        g.PopRenderMode();
        DrawAssistPopup(g, loopCounter_, "どのお店に行きますか");
    }
    void DrawSign(Graphics& g, int sign, int y, std::string_view caption) {
        DrawSprite(g, Sprites(), RESCOM_SEB_SHOP_SELECT_BOX, 0, float(y));
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(caption, 102, float(y + 28), Graphics::BLACK,
                         Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
        GameView::AddButton(g, sign, 0, y, kWidth, kHeight);
    }

    int leaving_ = 0;  // updates since the player wanted to
};

}  // namespace

SubFormRef CreateShopSelect() { return std::make_shared<ShopSelect>(); }

}  // namespace game
