/*
 * Shows the special bosses waiting in a cave, lets the player page through them and choose a
 * party, and starts the battle right away. OnInit() collects the bosses once, and the current page
 * selects the one that is drawn, priced and fought. Two conquests are involved: a bare one that
 * only serves the choice of members, and the real one that Challenge() builds and passes to the
 * battle. Beside this runs the offer to share a picture, where OfferShare() leads to Reward(),
 * which refills stamina and saves.
 */
#include <algorithm>

#include "app/screen_capture.h"
#include "base/config.h"
#include "game/ai/character_factories.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/define.h"
#include "game/combat/guerrilla_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/guerrilla_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/special_boss_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/program/battle_form.h"
#include "game/program/save_recorder.h"
#include "game/progress/terms.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/parties/party_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// A difficulty outside the list gives an empty text instead of reading past its end.
std::string_view NameOf(std::span<const char* const> names, int difficulty) {
    return difficulty >= 0 && difficulty < int(names.size()) ? names[difficulty] : "";
}

// The two caves with special bosses, which belong to no area of the island. The party does not have
// to walk there: the fight begins at once.
class GuerrillaDungeon final : public SubForm {
  public:
    GuerrillaDungeon(Entity* entrance, std::shared_ptr<BossConquest> conquest)
        : SubForm({.type = TYPE_GUERRILLA_DUNGEON, .offsetY = 13}),
          entrance_(entrance),
          party_(std::move(conquest), false) {}

  private:
    enum Button { MEMBERS, CHALLENGE, SHARE };

    // Needs a living entrance with a map chip. That is why OnInit(), OnUpdate() and OnDraw() look
    // at the entrance before anything else.
    const MapChipData& cave() const { return entrance_->mapChip().GetData(); }
    // Null when no boss is available. Otherwise page_ is a valid index, because OnTurn() wraps it
    // and the list does not change after OnInit().
    const SpecialBossData* guest() const { return guests_.empty() ? nullptr : guests_[page_]; }

    void OnInit() override {
        if (!game::IsAlive(entrance_) || !entrance_->hasMapChip()) return Pop(), void();
        // Normally a boss must belong to this cave and its term must hold now. With openMorvoRoom
        // set every special boss is listed, whatever its cave or term. Only addresses are kept, so
        // the data must stay in place while the form is open.
        for (const SpecialBossData& guest : Data::specialBossData)
            if (GuerrillaSystem::openMorvoRoom ||
                (guest.chipId == cave().id && AppData::CheckTerm(guest.AppearTerm, true)))
                guests_.push_back(&guest);
        MorvoService::FetchTime();
    }
    void OnUpdate() override {
        if (!game::IsAlive(entrance_)) Pop();  // it is open only for a time
    }
    void OnReturn() override { OnButton(party_.members().empty() ? MEMBERS : CHALLENGE); }
    void OnButton(int button) override {
        if (button == MEMBERS) Push(party_.OpenList(true));
        if (button == CHALLENGE && guest()) Challenge(*guest());
        if (button == SHARE) OfferShare();
    }
    void OnTurn(int step) override {
        int count = int(guests_.size());
        // Adding count keeps the sum from going below zero when turning back: from page 0 of 3 a
        // step of -1 gives (0 - 1 + 3) % 3 = 2.
        if (count > 1) page_ = (page_ + step + count) % count;
    }

    // Depends on the size of the party too, so it is asked for anew at each drawing and again at
    // the challenge instead of being stored.
    int Cost(const SpecialBossData& guest) {
        return world_->system<GuerrillaSystem>().GetStaminaCost(cave(), guest,
                                                                int(party_.members().size()));
    }

    // Checks, pays, saves and then builds the fight. Both checks come before the payment, so a
    // refused challenge costs nothing.
    void Challenge(const SpecialBossData& guest) {
        int cost = Cost(guest);
        if (!AppData::CheckStamina(cost)) return;
        if (party_.members().empty())
            return Toast::Add("出場メンバーを選択してください", AppData::ColorAqua);
        AppData::SubStamina(cost);
        Pop();
        // Saves after the stamina has been taken and before the boss exists, so quitting during
        // the battle does not bring the stamina back.
        SaveRecorder::SaveGameOrTell();
        auto conquest = std::make_shared<BossConquest>();
        conquest->id = kFightId;
        conquest->spBossDataId = guest.id;
        // The boss grows by one level for every five defeats, rounded down: one with a base level
        // of 20 that has been beaten 12 times comes at level 22.
        conquest->level = guest.level + guest.GetDefeatCount() / kDefeatsPerLevel;
        // The level must be set before this, since the boss is created with it.
        conquest->bossId = Call(guest, conquest->level).id();
        conquest->followerDataIds = BossConquestSystem::GetFollowerIdsGuerrilla(guest);
        // Moves the choice from the form's own conquest to the one that is fought.
        party_.Enlist(*conquest);
        AppData::Push(BattleForm::CreateBossBattle(conquest, true));
    }
    // The boss is not saved, so it does not appear on the island if the player leaves the realm
    // during the fight.
    Entity& Call(const SpecialBossData& guest, int level) {
        // Placed at the entrance, as this fight has no area of its own.
        Entity& boss = Deref(world_->CreateEnemyMonster({.id = guest.boss,
                                                         .at = At(*entrance_),
                                                         .dir = 1,
                                                         .rank = 1,
                                                         .level = level,
                                                         .maxLevel = Define::MAX_MONSTER_LEVEL},
                                                        nullptr, {0, 0}));
        boss.On(Entity::FLAG_NOT_SERIALIZE);
        return boss;
    }

    // For sharing a picture of the cave the player gets all energy back, once in two hours.
    static bool CanShareGuerrilla() {
        // Two hours are 7,200,000 milliseconds. The limit is one less because the comparison is
        // strict, so sharing is possible again after exactly two hours.
        constexpr int64_t kPause = 7'199'999;
        int64_t last = AppData::Saved(AppData::SAVEL_GUERRILLA_SHARED_LAST_TIME_MILLIS);
        return AppData::GetTimeMillis() - last > kPause;
    }
    // Decides both whether the button is drawn and whether a tap on it counts. It takes the right
    // kind of cave, no picture in progress, an appearance that is running now and a pause that is
    // over.
    bool OffersShare() const {
        return cave().IsTolliverDungeon() && !shares_ && GuerrillaSystem::SearchGuerrillaData() &&
               CanShareGuerrilla();
    }
    void OfferShare() {
        // Tested again at the tap, as the conditions depend on the time and may have changed since
        // the button was drawn.
        if (!OffersShare()) return;
        Ask("スクリーンショットのシェアで<br>1度だけ<pic=stamina>が回復します。<br>"
            "お友達に拡散しよう",
            [this] {
                // Hides the offer while the share is under way, so it cannot be begun twice. In
                // this form only Reward() resets it.
                shares_ = true;
                std::string text =
                    "<br>" + Language::LT("トリヴァーダンジョンが出現中!<br>急げ!<br>");
                // The line with the friend id is left out if the player has none yet.
                if (std::string id = MyFriend::GetFriendID(); !id.empty())
                    text += Language::LT("フレンドID：「<0>」", id) + "<br>";
                text += MyFriend::GetFriendPage();
                // The reward is handed over as a callback and not given here, so opening the share
                // alone refills nothing.
                SNSShareUtil::ShareScreenshot(text, Config::URL_SITE, Keep([this] { Reward(); }));
            });
    }
    void Reward() {
        AppData::AddStamina(AppData::GetMaxStamina());
        // The appearance may have ended while the picture was being shared. Then no day is noted,
        // but the stamina is still given.
        if (GuerrillaData* hour = GuerrillaSystem::SearchGuerrillaData())
            hour->SetShareDayNumber(AppData::GetDayNumber());
        AppData::Saved(AppData::SAVEL_GUERRILLA_SHARED_LAST_TIME_MILLIS) = AppData::GetTimeMillis();
        // Comes after the new stamina, the day and the time have been set, so one save holds the
        // refill together with the start of the pause.
        SaveRecorder::SaveGameOrTell();
        shares_ = false;
    }

    void OnDraw(Graphics& g) override {
        // The entrance can vanish before OnUpdate() has closed the form, and cave() would then
        // read a dead entity.
        if (!game::IsAlive(entrance_)) return;
        DrawWindow(g, cave().name);
        if (const SpecialBossData* shown = guest())
            DrawGuest(g, *shown);
        else
            DrawNobody(g);
        DrawEnergyBar(g);
        if (OffersShare()) DrawCornerButton(g, "ｼｪｱで<br>回復", SHARE);
    }

    void DrawGuest(Graphics& g, const SpecialBossData& guest) {
        // The boss stands on the left and the party to the right of it at x 165. The label for a
        // boss already beaten is centred on the same x as the boss.
        constexpr int kBossX = 62, kFloor = 150;
        const MonsterData& boss = Data::monsterData.Get(guest.boss);
        DrawInsideCave(g, false, [&] {
            DrawMonsterEx(g, boss, kBossX, kFloor, {.dir = 1, .frame = loopCounter_}, {.xl = 50});
            party_.DrawFigures(g, 165, 148, loopCounter_, MEMBERS);
        });
        g.PushFont(10);
        g.SetColor(AppData::ColorWhite);
        g.DrawString(
            Language::LT("難易度  <0>", Language::LT(NameOf(Define::GUERRILLA_DUNGEON_DIFFICULTY,
                                                            guest.difficulty))),
            10, 49);
        g.DrawString(Language::LT("報酬 <0>", Language::LT(NameOf(Define::GUERRILLA_DUNGEON_REAWRD,
                                                                  guest.difficulty))),
                     226, 49, Graphics::ANCHOR_RIGHT);
        TextLayout::Draw(g, Language::LT(guest.comment), 112, 78, 114, kMiddle, AppData::ColorWhite,
                         2, kMiddle);
        g.PopFont();
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(Language::LT(guest.title), 118, 63, AppData::ColorBrown,
                         Graphics::ANCHOR_CENTER);
        if (guest.IsClear())
            g.DrawStringBold(Language::LT("ｸﾘｱ済"), kBossX, 80, AppData::ColorAqua,
                             Graphics::ANCHOR_CENTER);
        DrawHeader(g);
        party_.DrawMemberBox(g, 8, 170, MEMBERS);
        // Worked out once so that the price on the button and its enabled state agree. That state
        // looks only at the stamina; an empty party can still tap and gets the message from
        // Challenge().
        int cost = Cost(guest);
        DrawChallenge(g, 132, 166, cost, CHALLENGE, AppData::CheckStamina(cost));
    }
    // Why the bosses are there (a certain day of the week, or a surprise), and the page number.
    void DrawHeader(Graphics& g) {
        g.PushFont(10);
        // One kind of cave names the present weekday, taken from the real date; any other is
        // announced as a surprise.
        std::string when =
            cave().IsMorvoDungeon()
                ? Language::LT("<0>限定",
                               Language::LT(AppData::WEEK_NAME[AppData::GetRealDayOfWeek()]))
                : Language::LT("ゲリラ出現");
        g.DrawString(when, 10, 32, 0, AppData::ColorBrown);
        // Pages count from 0 inside and from 1 on the screen, so the first of three reads 1 / 3.
        g.DrawString(fmt::format("{} / {}", page_ + 1, guests_.size()), 192, 32,
                     Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        g.PopFont();
        // Shown under the same condition that lets OnTurn() change the page.
        if (guests_.size() > 1) DrawTurnArrows(g, 164, 220, 37, loopCounter_);
    }

    // Takes the place of the boss, the party and the challenge button when OnInit() found no boss.
    void DrawNobody(Graphics& g) {
        constexpr int kCaretaker = 17;
        DrawInsideCave(g, false, [&] { DrawEventChara(g, 118, 150, kCaretaker); });
        TextLayout::Draw(g, Language::LT("今日は開催してないよ。<br>違う日にまた来てね。"), 10, 168,
                         216, 40, AppData::ColorBrown, 4, kMiddle);
    }

    // Every fight started here carries the same id, so the id cannot tell one from another.
    static constexpr int kFightId = 99999, kDefeatsPerLevel = 5;
    Entity* entrance_;
    // Built on the bare conquest from CreateGuerrillaDungeon(), not on the one that is fought.
    PartyChoice party_;
    std::vector<const SpecialBossData*> guests_;
    int page_ = 0;
    bool shares_ = false;  // the picture is being taken
};

}  // namespace

SubFormRef CreateGuerrillaDungeon(Entity* entrance) {
    auto conquest = std::make_shared<BossConquest>();  // needed by the list of residents
    conquest->level = 1;
    conquest->spBossDataId = 0;
    // The limit on members is set on this conquest because the choice is made against it. Its
    // level and boss id are mere placeholders: Challenge() sets its own.
    conquest->maxMembersNum = BossConquestSystem::GetMaxMembersNum();
    return std::make_shared<GuerrillaDungeon>(entrance, std::move(conquest));
}

}  // namespace game
