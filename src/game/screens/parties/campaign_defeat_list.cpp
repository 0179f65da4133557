#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/main/colors.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/library_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Which friend has driven off how many; places that no friend has taken yet say so.
class CampaignDefeatList final : public SubForm {
  public:
    explicit CampaignDefeatList(const MonsterData& target)
        : SubForm(TYPE_CAMPAIGN_DEFEAT_LIST), target_(target) {}

  private:
    static constexpr int FRIEND_MAX = 30;

    void OnInit() override { list_.Show(FRIEND_MAX); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "フレンド討伐状況");
        g.DrawString(Language::LT("<0>の討伐数", target_.name), 120, 32, Graphics::ANCHOR_CENTER,
                     AppData::ColorBlack);
        DrawBox(g, 14, 48, 212, 168, {Rgb(0xCC, 0x97, 0x57), Rgb(0xFB, 0xF4, 0xC6)});
        list_.Draw(g, 16, 49, [&](int, int x, int y) { DrawFreePlace(g, x, y); });
    }
    static void DrawFreePlace(Graphics& g, int x, int y) {
        DrawHumanListBox(g, x, y, {.empty = true});
        Lib::DrawStringShadow(g, Language::LT("空き"), float(x + 38), float(y + 4),
                              AppData::ColorDarkGray);
        TextLayout::Draw(g, Language::LT("フレンドが増えると<br>討伐しやすくなるかも"), x + 38,
                         y + 17, 166, 24, AppData::ColorBlack, 0, Graphics::ANCHOR_LEFT);
    }

    const MonsterData& target_;
    ScreenList list_{
        *this, {.cellW = HUMAN_LIST_BOX_CHIP_W, .cellH = HUMAN_LIST_BOX_CHIP_H, .height = 166}};
};

}  // namespace

SubFormRef CreateCampaignDefeatList(int campaignId, int number) {
    const CampaignData& campaign = Data::campaignData.Get(campaignId);
    return std::make_shared<CampaignDefeatList>(*campaign.GetDefeatTarget(number));
}

}  // namespace game
