/*
 * Lets the player choose a party and a town for a conquest, pay for it with stamina and send the
 * party off. One form serves two kinds of conquest: the constructor tries both casts, and
 * whichever pointer is set decides the size of the party, the way to start and parts of the
 * layout. The choice itself lives in PartyChoice until a start method enlists it into the
 * conquest, which has to happen before anything that reads the conquest's members. Both start
 * methods test their conditions again after payment was requested and return false if nothing was
 * started.
 */
#include <algorithm>

#include "base/list_util.h"
#include "game/ai/duties.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/define.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/monster_system.h"
#include "game/combat/team.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/game_save.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/parties/open.h"
#include "game/screens/parties/party_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/status.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Chooses the party against a boss or for a cave, and its town. The ruler joins fights against
// bosses and costs nothing.
class ConquestMemberSelect final : public SubForm {
  public:
    // The pointer is copied rather than moved because four members are initialised from it. All of
    // them share one conquest object, so a change made through one is seen by the others.
    explicit ConquestMemberSelect(std::shared_ptr<Conquest> conquest)
        : SubForm({.type = TYPE_CONQUEST_MEMBER_SELECT, .right = SOFT_NONE}),
          conquest_(conquest),
          boss_(std::dynamic_pointer_cast<BossConquest>(conquest)),
          dungeon_(std::dynamic_pointer_cast<DungeonConquest>(conquest)),
          party_(conquest, true) {}

  private:
    enum Button { MEMBERS, FRIENDS, START, CANCEL, CLOSE_AREA };

    TownSystem& towns() const { return world_->system<TownSystem>(); }

    void OnInit() override {
        // The limit is written into the conquest that party_ was given too.
        conquest_->maxMembersNum = boss_ ? BossConquestSystem::GetMaxMembersNum()
                                         : DungeonConquestSystem::GetMaxMembersNum();
    }
    // The selected town belongs to the town system and not to this form, so turning the page here
    // changes the selection for other users of that system as well.
    void OnTurn(int step) override {
        step > 0 ? towns().SelectNextTown() : towns().SelectPrevTown();
    }
    // With nobody chosen this leads to the list of members, otherwise straight on to the payment,
    // so a player who has just picked a party need not tap START.
    void OnReturn() override { OnButton(party_.members().empty() ? MEMBERS : START); }
    void OnButton(int button) override {
        switch (button) {
            case MEMBERS:
                // The comma with void() drops the result of Push(), which allows a return from a
                // void method in one statement.
                return Push(party_.OpenList(false)), void();
            case FRIENDS:
                return Push(party_.OpenFriends()), void();
            case START:
                if (party_.members().empty()) return;
                // The cost is worked out at the moment of the tap, from the party as it is then.
                // The start is handed over as a callback and reports with its result whether the
                // conquest has begun.
                return Pay({{party_.CalcTotalConquestCost(), AppData::CURRENCY_STAMINA, 0}},
                           [this] { return boss_ ? StartBoss() : StartDungeon(); });
            case CANCEL:
                return Pop(), void();
            // The button for this is drawn only when boss_ is set, which the callback relies on
            // when it reads the area.
            case CLOSE_AREA:
                return Ask(
                    "このエリアのボスを塞ぎますか?<br>エリアは再び雲に覆われます。",
                    [this] {
                        Pop();
                        world_->system<AreaSystem>().CloseArea(boss_->areaDataId);
                    },
                    {}, "いいえ\t塞ぐ");
        }
    }

    // The window has a button "cancel" of its own and no label "back".
    bool ProcessBackKey() override {
        // While another form lies on top the key is left unhandled here, so that this window does
        // not close underneath it.
        if (!AppData::IsTopForm(this)) return false;
        Pop();
        return true;
    }

    // Starts only a conquest that has not begun and whose dungeon still exists. The members are
    // enlisted before StartConquest(), which gets nothing but the conquest.
    bool StartDungeon() {
        if (party_.members().empty() || dungeon_->state != DungeonConquest::None ||
            !dungeon_->dungeon())
            return false;
        party_.Enlist(*dungeon_);
        Pop();
        world_->system<DungeonConquestSystem>().StartConquest(*dungeon_);
        AppData::ReserveAutoSave();
        return true;
    }
    // The boss must be in the state Found, and no other boss conquest may be under way, so there
    // is one such fight at a time.
    bool StartBoss() {
        auto& conquests = world_->system<BossConquestSystem>();
        if (party_.members().empty() || boss_->state != BossConquest::Found ||
            conquests.ExistsStartedConquest())
            return false;
        // The ruler is added here and not through the choice, so he is missing from the cost shown
        // and paid. FindKing() may return null, and then the party goes without him.
        party_.Enlist(*boss_, FindKing());
        // Reads the members from the conquest, so it must follow Enlist().
        ShowToNeighbours();
        Pop();
        conquests.StartConquest(*boss_);
        // Pushed after Pop(), so the departure scene takes the place of this window instead of
        // lying above it.
        AppData::Push(CreateBossConquestDeparture(*boss_));
        AppData::ReserveAutoSave();
        return true;
    }
    // Sends the party to the arena as the team that others meet, if it is the best one so far.
    void ShowToNeighbours() {
        const AreaData& arena = Data::areaData.Get(Define::ARENA_AREA_NUMBER);
        // Nothing is sent until the area of the arena has been explored.
        if (world_->system<AreaSystem>().GetAreaState(arena) != AreaData::STATE_EXPLORED) return;
        Entities team = boss_->Members();
        // The loop below dereferences each entry, so null and destroyed members have to go first.
        std::erase_if(team, &IsNullOrDestroyed);
        // The number of people is fixed before the loop because the loop appends to the same list;
        // otherwise the monsters just added would be searched for monsters of their own. Two
        // people with one monster each give two rounds and a team of four. An index is used since
        // growing the vector would invalidate iterators.
        for (size_t i = 0, people = team.size(); i < people; i++)
            std::ranges::copy(MonsterSystem::SearchAllyMonstersInHouse(*team[i]),
                              std::back_inserter(team));
        // The first remaining member is passed separately as well, which needs a team that is not
        // empty.
        if (!team.empty()) world_->system<PvPBattleSystem>().SendTeam({team.front(), team});
    }
    Entity* FindKing() const {  // null: the town has no ruler, or he is wounded or away
        Entities residents = TownSystem::GetResidents(*world_, town());
        Entity* king = Search(residents, [](const Entity* e) { return e->human().job().isKing(); });
        // The ruler found must also be free to help a party at this moment, or he counts as
        // absent.
        return king && Ai::IsFree(*king, Ai::kToHelpParty) ? king : nullptr;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "討伐に出発");
        DrawAssistCaption(g, "ﾒﾝﾊﾞｰを選んで出発しましょう", 9, 26, loopCounter_);
        // The whole strip with the figures acts as the button for choosing members.
        GameView::AddTouch(g, ID_BUTTON, 0, 110, winW_, 53, VALUE_BUTTON | MEMBERS);
        DrawBackdrop(g, [&] {
            Lib::FillAlpha(g, Lib::WHITE, 0, 45, winW_, 118);
            constexpr int kOneRow = 145, kTwoRows = 140;  // as many as a boss may need
            // A boss party starts 5 pixels higher than one for a dungeon, to leave room for its
            // second row.
            party_.DrawFigures(g, 118, dungeon_ ? kOneRow : kTwoRows, loopCounter_, MEMBERS,
                               FRIENDS);
        });
        party_.DrawBoxes(g, 51, MEMBERS, FRIENDS);
        DrawStaminaBox(g, fmt::to_string(party_.CalcTotalConquestCost()), 84, 91, 70, 16,
                       Rgb(0x98, 0x6C, 0x3A), Rgb(0xFD, 0xF7, 0xCB));
        DrawTown(g, 13, 164);
        DrawButton(g, "ｷｬﾝｾﾙ", 14, 196, CANCEL);
        // Disabled on the same condition that makes OnButton() ignore START.
        DrawButton(g, "出発", 124, 196, START, {.enabled = !party_.members().empty()});
        DrawEnergyBar(g);
        if (boss_) DrawCornerButton(g, "一旦<br>塞ぐ", CLOSE_AREA);
    }

    // Without a town just the empty box appears. Otherwise the box shows the name and the number
    // of residents, and a tap on it opens the list of members.
    void DrawTown(Graphics& g, int x, int y) {
        constexpr int kWidth = 210, kHeight = 30;
        DrawBox(g, x, y, kWidth, kHeight,
                {Rgb(139, 94, 40), Rgb(255, 241, 204), Rgb(253, 247, 203)});
        if (!town()) return;
        GameView::AddTouch(g, ID_BUTTON, x, y, kWidth, kHeight, VALUE_BUTTON | MEMBERS);
        int people = TownSystem::CountResidents(*world_, town());
        std::string count =
            people == 1 ? Language::LT("住民 1人") : Language::LT("住民 <0>人", people);
        g.DrawString(count, x + kWidth - 24, y + 15,
                     Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE, AppData::ColorBrown);
        g.SetColor(AppData::ColorBrown);
        // The name gets what the count leaves over: 24 pixels of margin on either side and a gap
        // of 6 make up the 54. With a count 40 pixels wide the name may take 116.
        g.DrawText(town()->town().name, x + 24, y + 15, kWidth - 54 - g.StringWidth(count),
                   Graphics::ANCHOR_MIDDLE);
        // The arrows appear only if there is another town to turn to.
        if (towns().townsCount() > 1)
            DrawTurnArrows(g, x + 4, x + kWidth - 4, y + 15, loopCounter_);
    }

    std::shared_ptr<Conquest> conquest_;
    std::shared_ptr<BossConquest> boss_;        // one of these two is set
    std::shared_ptr<DungeonConquest> dungeon_;  // … see above
    PartyChoice party_;
};

}  // namespace

SubFormRef CreateConquestMemberSelect(std::shared_ptr<Conquest> conquest) {
    return std::make_shared<ConquestMemberSelect>(std::move(conquest));
}

}  // namespace game
