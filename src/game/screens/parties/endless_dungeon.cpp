/*
 * Lets the player choose a party for the endless dungeon and start it for stamina. The conquest is
 * made together with the form, but it enters the system's table only in Start(), so closing the
 * window before that adds nothing there. The chosen members stay in PartyChoice until Start()
 * enlists them.
 */
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/save_keys.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/parties/open.h"
#include "game/screens/parties/party_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/assistant.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// Chooses the party for the cave without an end. Also shows the deepest floor that anybody has
// reached.
class EndlessDungeon final : public SubForm {
  public:
    explicit EndlessDungeon(std::shared_ptr<DungeonConquest> conquest)
        : SubForm({.type = TYPE_CONQUEST_MEMBER_SELECT, .right = SOFT_NONE}),
          conquest_(conquest),
          party_(conquest, true) {}

  private:
    enum Button { MEMBERS, FRIENDS, START };

    void OnInit() override { SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU); }
    // Goes on to the payment if a party has been chosen, otherwise back to the list of members.
    void OnReturn() override { OnButton(party_.members().empty() ? MEMBERS : START); }
    void OnButton(int button) override {
        if (button == MEMBERS) return Push(party_.OpenList(true)), void();
        if (button == FRIENDS) return Push(party_.OpenFriends()), void();
        // What remains here is START. An empty party gets a message instead of a request for
        // payment.
        if (party_.members().empty())
            return Toast::Add("出場メンバーを選択してください", AppData::ColorAqua);
        Pay({{party_.CalcTotalConquestCost(), AppData::CURRENCY_STAMINA, 0}},
            [this] { return Start(); });
    }
    bool Start() {
        auto& conquests = world_->system<DungeonConquestSystem>();
        // Also refuses if the table already holds a conquest with this id, so the same one is not
        // entered twice.
        if (party_.members().empty() || !conquest_->dungeon() ||
            conquests.SearchConquest(conquest_->id))
            return false;
        // The members come first, then the entry in the table, and the start last, so the system
        // begins with a complete conquest.
        party_.Enlist(*conquest_);
        Pop();
        conquests.AddConquestTable(conquest_);
        conquests.StartConquest(*conquest_);
        AppData::ReserveAutoSave();
        return true;
    }

    void OnDraw(Graphics& g) override {
        // May be null; the title is then empty, and Start() refuses to begin.
        const Entity* entrance = conquest_->dungeon();
        DrawWindow(g, entrance ? entrance->mapChip().GetData().name : std::string());
        int best = AppData::Saved(AppData::SAVEI_BEST_ENDLESS_DUNGEON);
        // The record is stored counting from 0: a value of 4 is shown as B5F. As 0 stands for no
        // record, the lowest floor ever shown is B2F.
        DrawAssistCaption(g,
                          best > 0 ? Language::LT("最高記録 B<0>F", best + 1)
                                   : Language::LT("どこまで下りられるでしょうか"),
                          9, 26, loopCounter_);
        DrawInsideCave(g, true,
                       [&] { party_.DrawFigures(g, 118, 140, loopCounter_, MEMBERS, FRIENDS); });
        party_.DrawBoxes(g, 58, MEMBERS, FRIENDS);
        DrawChallenge(g, 68, 166, party_.CalcTotalConquestCost(), START);
        DrawEnergyBar(g);
    }

    std::shared_ptr<DungeonConquest> conquest_;
    PartyChoice party_;
};

}  // namespace

// The entrance is dereferenced, so it must not be null.
SubFormRef CreateEndlessDungeon(Entity* entrance) {
    return std::make_shared<EndlessDungeon>(DungeonConquestSystem::MakeEndless(*entrance));
}

}  // namespace game
