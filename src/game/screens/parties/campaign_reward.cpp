/*
 * Draws a banner with the prizes of one campaign as a centred row of boxes, one box for each line
 * of the campaign's bonus script. The first number of a line says what kind of prize it is, and
 * that kind decides how the remaining numbers are read and which picture is drawn. The form holds
 * no state of its own beyond a reference to the campaign, and selecting closes it.
 */
#include "game/common/colors.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/script.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Shows the prize of a campaign before it is won.
class CampaignReward final : public SubForm {
  public:
    explicit CampaignReward(const CampaignData& campaign)
        : SubForm({.type = TYPE_CAMPAIGN_REWARD, .window = WINDOW_NONE}), campaign_(campaign) {}

  private:
    // A step is the width of a box plus a gap of 4 pixels.
    static constexpr int kBoxWidth = 60, kBoxHeight = 36, kStep = 64;

    void OnSelect() override { Pop(); }

    void OnDraw(Graphics& g) override {
        constexpr int kWidth = 240, kHeight = 96;
        SetOffsetPosCenter(g, kWidth, kHeight);
        g.DrawImage(Sprites(AppData::RSRES_EVENT).img[RESEVENT_IMG_BANNER], 0, 0, 0, 0, kWidth,
                    kHeight);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("討伐ボーナス", kWidth / 2, 10, AppData::ColorBlack,
                         Graphics::ANCHOR_CENTER);
        int count = int(campaign_.bonusScript.size());
        // The row is 64 * count - 4 pixels wide, as the last box has no gap after it, and half of
        // what remains of the banner goes to the left. One box starts at 90; three start at 26, 90
        // and 154 and end at 214. A fourth would move the start to -6, so three is the most that
        // fits.
        int x = (kWidth - kStep * count + kStep - kBoxWidth) / 2;
        g.PushFont(8);
        for (const Ints& line : campaign_.bonusScript) {
            DrawBox(g, x, 40, kBoxWidth, kBoxHeight,
                    {Rgb(0xEE, 0x8A, 0x0F), Rgb(0xFC, 0xF4, 0xC8)});
            DrawBonus(g, line, x, 40);
            x += kStep;
        }
        g.PopFont();
    }

    // For coins line[1] is the amount. For the other three kinds line[1] is the id in the matching
    // data table and line[2] the amount, so those lines need at least three numbers. A kind that
    // is not handled here leaves its box empty.
    void DrawBonus(Graphics& g, const Ints& line, int x, int y) const {
        switch (line[0]) {
            case Script::Coin:
                DrawSprite(g, Sprites(), RESCOM_SEB_COIN_MINI, x + 16, y + 18,
                           {.frame = loopCounter_ / 2, .anchor = kMiddle});
                return DrawNote(g, "", line[1], x, y);
            case Script::Job: {
                const JobData& job = Data::jobData.Get(line[1]);
                DrawRank(g, job.jobRank(), x, y);
                // Keeps the figure inside the box; the height is one less so that it does not
                // paint over the bottom edge.
                g.ClipRect(x, y, kBoxWidth, kBoxHeight - 1, true);
                // Until the reward has been received the figure is drawn in another render mode.
                // The same condition guards the pop below, so the two must change together or the
                // stack of modes gets out of step.
                if (!campaign_.IsRewardGet()) g.PushRenderMode(Graphics::OP_REPL, 0, 0);
                DrawHuman(g, job, 0, x + 18, y + 34, {.frame = loopCounter_});
                if (!campaign_.IsRewardGet()) g.PopRenderMode();
                g.PopClip();
                return DrawNote(g, "職業", line[2], x, y);
            }
            case Script::Equip: {
                const EquipData& equip = Data::equipData.Get(line[1]);
                DrawRank(g, equip.rank, x, y);
                DrawEquipIcon(g, x + 18, y + 18, equip, kMiddle);
                return DrawNote(g, "装備", line[2], x, y);
            }
            case Script::Item: {
                const ItemData& item = Data::itemData.Get(line[1]);
                DrawItemIcon(g, x + 16, y + 18, item, kMiddle);
                // Only items have their name written out, 4 pixels below the box. With the box at
                // y 40 that is y 80, still within the banner's height of 96.
                g.SetColor(AppData::ColorWhite);
                g.DrawStringBold(item.name, x + kBoxWidth / 2, y + kBoxHeight + 4,
                                 AppData::ColorBlack, Graphics::ANCHOR_CENTER);
                return DrawNote(g, "ｱｲﾃﾑ", line[2], x, y);
            }
        }
    }
    // The rank serves directly as the frame number of the sprite.
    static void DrawRank(Graphics& g, int rank, int x, int y) {
        DrawSprite(g, Sprites(), RESCOM_SEB_RANK_2X, x + 1, y + 1, {.frame = rank, .scale = 50});
    }
    // Writes the kind above the amount, both ending 4 pixels inside the right edge, so longer
    // texts grow to the left towards the picture. Coins pass an empty kind and show just the
    // amount.
    static void DrawNote(Graphics& g, const char* kind, int count, int x, int y) {
        g.DrawString(kind, x + kBoxWidth - 4, y + 6, Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
        g.DrawString(fmt::format("×{}", count), x + kBoxWidth - 4, y + 20, Graphics::ANCHOR_RIGHT,
                     AppData::ColorBlack);
    }

    // A reference, not a copy, so the campaign data must outlive the form.
    const CampaignData& campaign_;
};

}  // namespace

SubFormRef CreateCampaignReward(int campaignId) {
    return std::make_shared<CampaignReward>(Data::campaignData.Get(campaignId));
}

}  // namespace game
