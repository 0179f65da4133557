/*
 * Shows two signs. The one for diamonds only explains how they are earned, while the other opens
 * the town shop once the TownShopOpen flag is set. OnInit sets that flag as soon as
 * IsThereTownShop finds a shop for any tab, and the buttons and the drawing both read it through
 * IsOpen, so they agree. Until then HasPlotsForShops decides which hint the player gets.
 */
#include <algorithm>

#include "base/deref.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/land_component.h"
#include "game/map/land_place_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/shops/town_shop.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/button_column.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// A shop needs more than the smallest plot.
bool HasPlotsForShops() {
    const MapChipData* smallest = LandPlaceSystem::GetPlotChip(LandComponent::SIZE_S);
    // Looks for land that has been found and is wider than the smallest plot; a plot of equal
    // width does not count. The width is compared last, only for chips that passed the first two
    // tests.
    return Data::mapChipData.First([&](const MapChipData& chip) {
        return chip.category == MapChipData::CATEGORY_LAND && chip.isFound() &&
               chip.sizeWidth > Deref(smallest).sizeWidth;
    });
}

// The list of shops, with a sign for each. The shop for goods of the towns appears when any town
// has its first shop, and then stays.
class ShopSelect final : public SubForm {
  public:
    ShopSelect() : SubForm({.type = TYPE_SHOP_SELECT, .window = WINDOW_NONE}) {}

  private:
    // The values are positions in the list of signs given to Draw, so both orders must match.
    enum Sign { COIN, TOWN };
    bool IsOpen() const { return AppData::CheckStartFlag(AppData::TownShopOpen); }
    void OnInit() override {
        // The flag is only ever set here, not cleared, which keeps the shop open even if its house
        // disappears later.
        for (int tab = 0; tab < TOWN_SHOP_TAB_END; tab++)
            if (IsThereTownShop(tab)) AppData::SetStartFlag(AppData::TownShopOpen, true);
    }
    void OnButton(int sign) override {
        if (sign == COIN)
            Notice(AppData::CheckStartFlag(AppData::GachaStart)
                       ? "ダイヤは、トロフィのごほうびです。<br>左下の星のボタンで使えます。"
                       : "ダイヤは、お金では買えません。<br>トロフィを取ると、もらえます。");
        else if (IsOpen())
            Push(CreateTownShop());
        else
            Notice(HasPlotsForShops()
                       ? "まだお店がありません。<br>広めの敷地を仕事のある人に<br>"
                         "与えると、お店になります。"
                       : "まだお店がありません。<br>お店には広めの敷地がいります。<br>"
                         "研究所で見つかります。");
    }
    void OnBack() override { signs_.Leave(); }

    void OnDraw(Graphics& g) override {
        constexpr int kBesideFigures = 102;
        signs_.Draw(g, {{.caption = "ダイヤショップ",
                         .note = Language::LT("お金では買えません"),
                         .captionX = kBesideFigures,
                         .draw = [](Graphics& sign, int x,
                                    int y) { DrawEventChara(sign, x + 30, y + 43, 0); }},
                        {.caption = IsOpen() ? "街にあるお店" : "????",
                         .captionX = kBesideFigures,
                         .draw = [this](Graphics& sign, int x, int y) {
                             if (IsOpen()) DrawShopkeepers(sign, x, y);
                         }}});
        DrawAssistPopup(g, loopCounter_, "どのお店に行きますか");
    }
    void DrawShopkeepers(Graphics& g, int x, int y) const {
        const JobData* king = DataCache::kingData();
        // Without data for the king the sign is left without figures.
        if (!king) return;
        // The woman is drawn first, at 21, and the man at 38, so he covers her where they overlap.
        for (int gender : {JobData::Woman, JobData::Man})
            DrawHuman(g, *king, gender, x + (gender == JobData::Woman ? 21 : 38), y + 43,
                      {.frame = loopCounter_});
    }

    ButtonColumn signs_{*this, 9};
};

}  // namespace

SubFormRef CreateShopSelect() { return std::make_shared<ShopSelect>(); }

}  // namespace game
