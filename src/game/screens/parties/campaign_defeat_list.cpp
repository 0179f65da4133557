/*
 * Ranks the player's friends by how many of one campaign's target monsters they have defeated. The
 * constructor gathers the name, character and count of each friend and sorts them once, so drawing
 * only reads the finished list and the order stays fixed while the form is open. The list widget
 * asks for its cells one by one: those with an index below the number of friends show a friend,
 * the rest a placeholder.
 */
#include <algorithm>
#include <functional>

#include "game/common/colors.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// How many monsters each friend has driven off, highest number first. Places without a friend are
// marked as free.
class CampaignDefeatList final : public SubForm {
  public:
    // The number picks both the target monster and the slot in defeatCount, so it must belong to
    // an existing target of this campaign: the result of GetDefeatTarget() is dereferenced at
    // once.
    CampaignDefeatList(const CampaignData& campaign, int number)
        : SubForm({.type = TYPE_CAMPAIGN_DEFEAT_LIST}), target_(*campaign.GetDefeatTarget(number)) {
        for (const Friend& other : MyFriend::GetInstance().friendList()) {
            const auto& manager = GameFriendManager::GetInstance();
            const CampaignFriend* part = manager.GetPartIn(campaign, other.friendId);
            // A friend without a record in this campaign still gets a row, with a count of 0.
            hunters_.push_back({other.name, manager.GetGameFriend(other.friendId),
                                part ? part->defeatCount[number] : 0});
        }
        // Stable, so friends with equal counts keep the order of the friend list: counts of 3, 0,
        // 5, 3 become 5, 3, 3, 0 with the first 3 still ahead of the other.
        std::ranges::stable_sort(hunters_, std::greater(), &Hunter::defeats);
    }

  private:
    struct Hunter {
        std::string name;
        std::shared_ptr<GameFriend> sent;  // null: the friend has sent no character
        int defeats;
    };

    // The number of cells is the limit for friends, not their present number, which leaves room
    // for the free places.
    void OnInit() override { list_.Show(MyFriend::FRIEND_MAX); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "フレンド討伐状況");
        g.DrawString(Language::LT("<0>の討伐数", target_.name), 120, 32, Graphics::ANCHOR_CENTER,
                     AppData::ColorBlack);
        DrawBox(g, 14, 48, 212, 168, {Rgb(0xCC, 0x97, 0x57), Rgb(0xFB, 0xF4, 0xC6)});
        list_.Draw(g, 16, 49, [&](int i, int x, int y) {
            i < int(hunters_.size()) ? DrawHunter(g, hunters_[i], x, y) : DrawFreePlace(g, x, y);
        });
    }
    void DrawHunter(Graphics& g, const Hunter& hunter, int x, int y) const {
        HumanListBox box{.name = hunter.name};
        // Without a character the box keeps its default rank and gets no figure, only the name and
        // the count.
        if (hunter.sent) {
            box.rank = hunter.sent->rank;
            // The lambda refers to the hunter, which stays in hunters_, and is used by the call
            // below in this same method. Its own g, x and y hide the outer ones.
            box.drawFigure = [&](Graphics& g, int x, int y) {
                DrawHuman(g, hunter.sent->GetFriendCharaEntity(), x, y,
                          {.dir = 1, .frame = loopCounter_});
            };
        }
        DrawHumanListBox(g, x, y, box);
        g.DrawString(Language::LT("討伐数:<0>体", hunter.defeats), x + HUMAN_LIST_BOX_CHIP_W - 6,
                     y + 24, Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
    }
    static void DrawFreePlace(Graphics& g, int x, int y) {
        DrawHumanListBox(g, x, y, {.empty = true});
        Lib::DrawStringShadow(g, Language::LT("空き"), x + 38, y + 4, AppData::ColorDarkGray);
        g.PushFont(10);
        TextLayout::Draw(g, Language::LT("フレンドが増えると<br>討伐しやすくなるかも"), x + 38,
                         y + 17, 166, 22, AppData::ColorBlack, 1, Graphics::ANCHOR_LEFT);
        g.PopFont();
    }

    const MonsterData& target_;
    std::vector<Hunter> hunters_;
    // The height of 166 is the frame's 168 less one pixel above and below, which is why the list
    // is drawn at y 49 and the frame at 48.
    ScreenList list_{
        *this, {.cellW = HUMAN_LIST_BOX_CHIP_W, .cellH = HUMAN_LIST_BOX_CHIP_H, .height = 166}};
};

}  // namespace

SubFormRef CreateCampaignDefeatList(int campaignId, int number) {
    return std::make_shared<CampaignDefeatList>(Data::campaignData.Get(campaignId), number);
}

}  // namespace game
