/*
 * Lets the player meet one arena opponent, pick a team against it and pay stamina to start the
 * battle. The modes share this code and differ in where the opponent comes from: OnInit takes the
 * one kept in the arena system under the mode's slot, or searches for one online. Meet is the
 * common entry point, and until it has run the opponent details and the buttons stay off. The team
 * lives in members_, which the resident list shares, and KeepTeam writes it back to the arena
 * under the town's id.
 */
#include <algorithm>

#include "base/random.h"
#include "game/combat/team.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/param.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/traits.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/world.h"
#include "game/online/game_network.h"
#include "game/online/morvo_service.h"
#include "game/program/battle_form.h"
#include "game/program/save_recorder.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/arena_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/parties/party_choice.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/prizes.h"
#include "game/view/game_view.h"
#include "game/view/status_render_system.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

using AppData::Rgb;
using Slot = PvPBattleSystem::PvPCache;

constexpr const char* kNobody = "対戦相手が見つかりませんでした。<br>時間をおいてお試しください";

// The opponent in the arena, the reward, and the player's team.
class ArenaSelect final : public SubForm {
  public:
    // The values index kSlots in slot(), so both must keep the same order.
    enum Mode { MODE_AREANA_SELECT, MODE_AREANA_RANDOM, MODE_AREANA_TARGET };

    // The target is a friend id that is read in MODE_AREANA_TARGET; the other modes leave it at
    // -1.
    explicit ArenaSelect(Mode mode, int target = -1)
        : SubForm({.type = TYPE_ARENA_SELECT,
                   .left = SOFT_RIREKI,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          mode_(mode),
          target_(target) {}

  private:
    // CHANGE serves two buttons: another opponent in select mode, a refusal in random mode.
    enum Button { MEMBERS, CHANGE, FIGHT };

    PvPBattleSystem& arena() const { return world_->system<PvPBattleSystem>(); }
    Slot slot() const {
        constexpr Slot kSlots[] = {Slot::Select, Slot::Random, Slot::Target};
        return kSlots[mode_];
    }
    // Without a town the team is read and stored under the id -1.
    int64_t townId() const { return town() ? town()->id() : -1; }
    // Worked out from the current members at each call, so the price on the button follows the
    // selection.
    int Cost() const {
        return PvPBattleSystem::CalcCost({members_->begin(), members_->end()},
                                         mode_ == MODE_AREANA_RANDOM);
    }

    // A living opponent in the slot is met again without a search, so reopening the form does not
    // bring a new one.
    void OnInit() override {
        AppData::SetStartFlag(AppData::ArenaStart, true);
        if (mode_ == MODE_AREANA_TARGET) SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU);
        ReadTeam();
        arena().UpdateServerMatchLog();
        const PvPUserData& known = arena().GetPvPCacheData(slot());
        // The target slot may still hold an earlier target, so it counts only if its friend id is
        // the wanted one.
        if (known.IsAlive() && (mode_ != MODE_AREANA_TARGET || known.friendId == target_))
            return Meet(known);
        // Random mode does not search. With nothing in its slot the form tells the player and
        // closes.
        if (mode_ == MODE_AREANA_RANDOM) return Notice(kNobody, [this] { Pop(); });
        FindOpponent([this](const PvPUserData& found) { Meet(found); },
                     [this] {
                         arena().WaitForOthers();
                         Pop();
                     });
        // Stands outside the callbacks, so it runs whether or not the search finds anyone.
        arena().SetNextRandomPvPData();
    }

    void OnFinish() override {  // the player may fight later
        // An empty list is not written, so the team stored for the town stays as it was.
        if (!members_->empty()) KeepTeam();
    }
    // Fills the existing vector and does not replace the pointer, because the resident list may
    // hold the same one.
    void ReadTeam() {
        Entities team = arena().GetPvPMember(townId());
        members_->assign(team.begin(), team.end());
    }
    void KeepTeam() { arena().SetPvPMember(townId(), {members_->begin(), members_->end()}); }
    void OnUpdate() override {
        // Destroyed entities must go first: the check below reads each member's resident
        // component.
        std::erase_if(*members_, &IsNullOrDestroyed);
        // A revenge may have been fought by another town.
        if (std::ranges::any_of(*members_,
                                [&](const Entity* e) { return e->resident().town != town(); }))
            ReadTeam();
        arena().ShowDefences();
    }

    // ---- The opponent

    void FindOpponent(std::function<void(const PvPUserData&)> meet, std::function<void()> nobody) {
        // More than one row is requested because the current opponent may be among them and is
        // skipped. If friend 7 is shown and the rows are 7, 12 and 30, then 12 is met.
        constexpr int kChoice = 3;
        auto ask = mode_ == MODE_AREANA_TARGET ? GameNetwork::GetSearchPvPUsers({target_})
                                               : GameNetwork::GetSearchPvPDataList(kChoice);
        // The callbacks are captured by value, since the parameters may be gone by the time the
        // answer arrives.
        Online(*this, ask, [=, this](std::optional<GameFriendManager::Rows> rows) {
            // No rows at all means that the request failed, which is told apart from an answer
            // without a usable opponent. Both end in the nobody callback.
            if (!rows) return Notice(Http::GetErrorText(), nobody);
            for (const PvPUserData& found : arena().ReadOpponents(*rows))
                if (found.friendId != opponent_.friendId) return meet(found);
            Notice(kNobody, nobody);
        });
    }
    // Makes the given user the current opponent. The reward is drawn once and isValidReward is
    // stored with it in the slot, so opening the form again shows the same reward and not a fresh
    // draw.
    void Meet(const PvPUserData& opponent) {
        opponent_ = opponent;
        opponent_.isRevengeAtk = mode_ == MODE_AREANA_TARGET && arena().IsRevengeTarget(target_);
        if (!opponent_.isValidReward) {
            opponent_.rewardId = PvPBattleSystem::LotPvPReward(opponent_);
            opponent_.isValidReward = true;
        }
        // Must come after the reward is settled, or the slot would keep an opponent without one.
        arena().SetPvPCacheData(opponent_, slot());
        DrawLots();
    }
    // An example of the chest's contents. They are drawn again after a victory.
    void DrawLots() {
        const List<TreasureChance>& all =
            Data::treasureData.Get(opponent_.rewardId).treasureChanceList();
        prizes_.clear();
        // Each entry is rolled on its own, so anything from no entry to the whole list can come
        // up.
        for (const TreasureChance& chance : all)
            if (Random::Hits(chance.Rate)) prizes_.push_back(chance);
        // If every roll misses, the likeliest entry stands in: with rates 30, 10 and 5 it is the
        // one with 30. An empty list leaves prizes_ empty, and the check keeps the end iterator
        // from being read.
        if (prizes_.empty() && !all.empty())
            prizes_.push_back(*std::ranges::max_element(all, {}, &TreasureChance::Rate));
    }
    // The price for another opponent is only paid after one was found.
    void Change() {
        // If the search fails, nothing is paid and the current opponent stays.
        FindOpponent(
            [this](const PvPUserData& found) {
                // The opponent is copied into the callback, as the reference need not outlive the
                // search. The comma expression runs Meet and then returns true.
                Pay({{Define::PVP_BATTLE_CHANGE_COST, AppData::CURRENCY_STAMINA, 0}},
                    [this, found] { return Meet(found), true; });
            },
            {});
    }
    // Costs nothing, unlike Change, and closes the form, since this mode has no search to bring a
    // replacement.
    void Decline() {
        Ask("対戦をお断りします。<br>よろしいですか。", [this] {
            arena().ClearRandomPvPEntity();
            arena().SetNextRandomPvPData();
            Pop();
        });
    }

    // ---- The fight

    void OnButton(int button) override {
        // No opponent has been met yet, so there is nothing to change or fight.
        if (!opponent_.IsAlive()) return;
        if (button == MEMBERS)
            Push(CreateResidentList({.mode = RESIDENT_LIST_MODE_PVP_SELECT, .members = members_}));
        else if (button == CHANGE)
            mode_ == MODE_AREANA_SELECT ? Change() : Decline();
        else
            Challenge();
    }
    void OnLabel() override {
        OnFinish();  // keeps the team, since a revenge chooses one, too
        // The history may have stored another team for this town, so members_ is read again
        // afterwards.
        Await(CreateArenaHistory(0), [this](SubForm&) { ReadTeam(); });
    }

    // Stores the selection and reads it back, so the team that fights is the one the arena
    // returns. The check for an empty team comes before Pay, so that case costs nothing.
    void Challenge() {
        KeepTeam();
        Entities team = arena().GetPvPMember(townId());
        if (team.empty())
            return Toast::Add(Language::LT("出場メンバーを選択してください"), Toast::COLOR_AQUA);
        Pay({{Cost(), AppData::CURRENCY_STAMINA, 0}}, [this, team] { return Fight(team), true; });
    }
    // Sets up both sides in a world of their own, records the match and swaps this form for the
    // battle. The team must not be empty, because its first fighter is passed separately to
    // TeamMember; Challenge ensures that.
    void Fight(const Entities& team) {
        auto world = BattleForm::CreateWorld();
        TeamMember opponents(*world, opponent_.data, false);
        Entities fighters = BattleForm::StandIns(*world, team);
        TeamMember own(fighters.front(), fighters);
        // The braces copy the lists, but they hold pointers, so the fighters themselves are filled
        // up.
        for (const Entities& side : {own.Entities, opponents.Entities})
            for (Entity* e : side) Param::Full(e, Param::HP), Param::Full(e, Param::MP);

        AppData::Saved(AppData::SAVEI_PVP_ATK_LOSE_COUNT)++;  // removed again after a victory
        arena().AddMatchOffenceLog(own, opponent_);
        if (mode_ == MODE_AREANA_TARGET) arena().ProcessPvPRevenge(target_);
        AppData::Saved(AppData::SYSSAVEI_LAST_PVP_FRIEND_ID) = opponent_.friendId;
        arena().SetPvPCacheData(opponent_, Slot::Versus);
        MorvoService::GetInstance().AccessCounter(MorvoService::ACCESSCOUNT_COMMON, "pvp_battle");
        arena().SendTeam(own);
        // The form is closed before the battle is pushed. From here on the code uses just local
        // variables and no members of the form.
        Pop();
        AppData::Push(BattleForm::CreatePvPBattle(world, own, opponents));
        SaveRecorder::SaveGameOrTell();  // the player cannot quit and fight again
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        constexpr int kPanel = 110, kWidth = 240, kHeight = 210;
        g.PushOrigin(0, 0, false);
        world_->system<StatusRenderSystem>().Draw(g);
        g.PopOrigin();
        DrawEnergyBar(g);
        SetOffsetPosCenter(g, kWidth, kHeight);
        g.DrawImage(Sprites(AppData::RSRES_COM2).GetImage(kPanel), 0, 0);
        // Also protects the drawing below, which needs the opponent's team.
        if (!opponent_.IsAlive()) return;
        DrawOpponent(g);
        DrawPrizes(g, 10, 52);
        DrawTeam(g, 10, 136);
        std::string price = " <pic=stamina>";
        if (mode_ == MODE_AREANA_SELECT)
            DrawButton(
                g,
                Language::LT("相手変更") + price + fmt::to_string(Define::PVP_BATTLE_CHANGE_COST),
                14, 178, CHANGE, {.fontSize = 10});
        if (mode_ == MODE_AREANA_RANDOM) DrawButton(g, "お断りする", 14, 178, CHANGE);
        DrawButton(g, Language::LT("対戦する") + price + fmt::to_string(Cost()), 124, 178, FIGHT,
                   {.fontSize = 10});
    }

    void DrawOpponent(Graphics& g) {
        DrawArenaLine(g, 10, 8, opponent_.name, opponent_.battleRank);
        constexpr int kLeft = 122, kTop = 34, kWidth = 108, kHeight = 98;
        DrawBox(g, kLeft, kTop, kWidth, kHeight, {kArenaEdge, Rgb(174, 203, 208)});
        // The picture starts 40 pixels above the box, so it is clipped to the inside of the frame.
        g.ClipRect(kLeft + 1, kTop + 1, kWidth - 2, kHeight - 2, true);
        g.SetColor(Rgb(235, 202, 142));
        g.FillRect(kLeft + 1, kTop + 62, kWidth - 2, kHeight - 63);
        DrawArenaPicture(g, kLeft + 6, kTop - 40);
        const Entities& team = opponent_.dispTeam_->Entities;
        // Up to three fighters stand 24 pixels apart; larger teams move closer, such as 12 pixels
        // for six. The size is the divisor, so the team must not be empty.
        int step = std::min(24, 72 / int(team.size()));
        // Centres the row on x = 176: three fighters stand at 152, 176 and 200.
        int x = kLeft + kWidth / 2 - step * (int(team.size()) - 1) / 2;
        for (const Entity* e : team) {
            DrawFighter(g, *e, x, kTop + kHeight - 6, {.dir = 1, .frame = loopCounter_});
            x += step;
        }
        g.PopClip();
    }
    void DrawPrizes(Graphics& g, int x, int y) {
        constexpr int kWidth = 108, kLine = 13, kMost = 4;
        DrawBox(g, x, y - 18, kWidth, 98, {kArenaEdge, kArenaPaper});
        g.SetColor(AppData::ColorBrown);
        g.DrawString(Language::LT("報酬"), x + kWidth / 2, y - 13, Graphics::ANCHOR_CENTER);
        g.PushFont(10);
        // The box has room for four lines above the points, though prizes_ may hold more.
        for (int i = 0; i < std::min(int(prizes_.size()), kMost); i++)
            g.DrawString(GetTresureName(prizes_[i].Info), x + 6, y + 3 + kLine * i,
                         Graphics::ANCHOR_LEFT, AppData::ColorBlack);
        int points = PvPBattleSystem::PointsFor(true, opponent_);
        g.DrawString(Language::LT("ﾊﾞﾄﾙpt +<0>", points), x + kWidth / 2, y + 64,
                     Graphics::ANCHOR_CENTER, AppData::ColorBlack);
        g.PopFont();
    }
    void DrawTeam(Graphics& g, int x, int y) {
        constexpr int kWidth = 220, kHeight = 38;
        DrawBox(g, x, y, kWidth, kHeight, {kArenaEdge, Rgb(255, 241, 204), Rgb(246, 219, 160)});
        g.SetColor(AppData::ColorBrown);
        g.DrawString(
            Language::LT("出場メンバー <0>/<1>", members_->size(), PvPBattleSystem::PvPJoinMax()),
            x + 8, y + kHeight / 2, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
        if (members_->empty())
            g.DrawString(Language::LT("選ぶ"), x + kWidth - 12, y + kHeight / 2,
                         Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE);
        // Members are placed from the right edge to the left, so the first one stands rightmost.
        int at = x + kWidth - 18;
        for (const Entity* e : *members_) {
            DrawFighter(g, *e, at, y + kHeight - 5, {.dir = 1, .frame = loopCounter_});
            at -= 24;
        }
        // The whole box is the button that opens the member list.
        GameView::AddTouch(g, ID_BUTTON, x, y, kWidth, kHeight, VALUE_BUTTON | MEMBERS);
    }

    Mode mode_;
    int target_;
    // Not alive until Meet sets it; OnDraw and OnButton test that.
    PvPUserData opponent_;
    // Shared with the resident list, which edits the selection. The pointers do not own the
    // entities, so OnUpdate drops those that were destroyed.
    EntityList members_ = std::make_shared<std::vector<Entity*>>();
    List<TreasureChance> prizes_;  // possible contents of the chest
};

}  // namespace

SubFormRef CreateArenaSelect() {
    return std::make_shared<ArenaSelect>(ArenaSelect::MODE_AREANA_SELECT);
}
SubFormRef CreateRandomArena() {
    return std::make_shared<ArenaSelect>(ArenaSelect::MODE_AREANA_RANDOM);
}
// Reuses the opponent in the target slot if it has this friend id, else asks for exactly this one.
SubFormRef CreateTargetArena(int friendId) {
    return std::make_shared<ArenaSelect>(ArenaSelect::MODE_AREANA_TARGET, friendId);
}

}  // namespace game
