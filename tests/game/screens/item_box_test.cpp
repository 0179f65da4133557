// The choice of equipment and skills, and the end of a life.
#include "base/deref.h"
#include "game/ai/character_factories.h"
#include "game/data/equip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/my_coin.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"

namespace game {
namespace {

class People : public Stage {
  public:
    // The base class is constructed before town_, so the stage is ready when the hall is built in
    // the main world. The hall brings the town to which the test persons belong.
    People() : town_(*Build(world(), "Town hall").facility().belongTown) {}

    static World& world() { return Worlds::Instance().Main; }
    // Gives back the finished resident. Several people may be settled, as the revival test does,
    // and they then start on the same cell.
    Entity& Settle(int job) {
        return world()
            .CreateHuman({.job = job, .at = Location{80, 80}, .town = &town_})
            ->AddResident({.town = &town_});
    }
    // Looks for the goods by their full name and adds a single piece. The tests count on this: the
    // stock is 0 while somebody uses the piece and 1 after it was put back.
    template <class T>
    static T& Give(Table<T>& table, std::string_view name) {
        T& goods = Deref(table.First([&](const T& data) { return data.name == name; }));
        goods.Find(false);
        goods.AddStock(1);
        return goods;
    }

  private:
    Entity& town_;
};
constexpr int kGuard = 13;

}  // namespace

TEST_CASE("a weapon from the box is used by one person, and the box shows the current user") {
    People stage;
    Entity& guard = stage.Settle(kGuard);
    EquipData& knife = People::Give(Data::equipData, "Bread knife");
    stage.Open(CreateEquipment(&guard, nullptr));
    stage.Tap("Weapon");
    REQUIRE(stage.top()->type_ == TYPE_ITEM_BOX);
    // The beginning of the name is enough to find the text.
    stage.Tap("Bread k");
    CHECK(stage.top()->type_ == TYPE_ITEM_BOX);  // the first tap only selects it
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(guard.equip().weapon() == &knife);
    // The piece in use is taken out of the stock, so a second person could not take it as well.
    CHECK(knife.stock() == 0);
    stage.Press(KEY_SELECT);  // closes the message
    stage.Wait();

    // The knife has no stock now, but the box must still list it, because the guard holds it.
    stage.Tap("Weapon");
    stage.Press(KEY_SELECT);  // the current weapon is selected
    stage.Wait();
    // Choosing the weapon in use opens a talk instead of changing anything.
    CHECK(stage.top()->type_ == TYPE_TALK);
    CHECK(guard.equip().weapon() == &knife);
    stage.Wait(30);           // for the whole text
    stage.Press(KEY_SELECT);  // closes it
    stage.Wait();
    // The talk lies above the box, so the box has to be back before the next tap can find its
    // entry.
    REQUIRE(stage.top()->type_ == TYPE_ITEM_BOX);
    stage.Tap("Bare h");  // the weapon can always be put down
    stage.Press(KEY_SELECT);
    stage.Wait();
    // Bare hands are an entry of the equipment table with its own flag, not a null pointer.
    CHECK(Deref(guard.equip().weapon()).Check(EquipData::FLAG_EMPTY));
    CHECK(knife.stock() == 1);
}

TEST_CASE("a skill is removed from the stock when it is learnt, and it can be put back") {
    People stage;
    Entity& guard = stage.Settle(kGuard);
    SkillData& skill = People::Give(Data::skillData, "Stand firm");
    // The guard may know skills from the start, so the test compares with this number and not with
    // zero.
    int known = guard.skill().usingSlotNum();
    stage.Open(CreateSkillSlot(&guard, nullptr));
    stage.Tap("Free place");
    // The first tap may only move the selection to the free slot. In that case the slot screen is
    // still on top and needs another tap.
    if (stage.top()->type_ == TYPE_SKILL_SLOT) stage.Tap("Free place");
    REQUIRE(stage.top()->type_ == TYPE_SKILL_SELECT);
    stage.Tap("Stand firm");
    // The first tap selects the skill and the second one learns it.
    stage.Tap("Stand firm");
    CHECK(skill.stock() == 0);
    CHECK(guard.skill().usingSlotNum() == known + 1);
    stage.Press(KEY_SELECT);
    stage.Wait();
    constexpr float kLine = 6;  // lowest distance between two lines
    // The skill now fills a line of the slot screen. The line with the MP must start more than 6
    // below it, or the two texts would run into each other.
    CHECK(stage.Drawn("MP ").area.top > stage.Drawn("Stand firm").area.top + kLine);
    // This key clears the slot: the piece returns to the stock and the number of used slots falls
    // back to its first value.
    stage.Press(KEY_SOFT1);
    CHECK(skill.stock() == 1);
    CHECK(guard.skill().usingSlotNum() == known);
}

TEST_CASE("a revived person has three lives, and the price is paid once") {
    struct Ending {
        const char* what;
        // Says whether the revival is bought, and whether its scene is watched before everything
        // is closed.
        bool pays, waits;
    };
    const Ending endings[] = {{"watched to the end", true, true},
                              {"closed in the middle", true, false},
                              {"given up", false, false}};
    for (const auto& [what, pays, waits] : endings) {
        CAPTURE(what);
        People stage;
        Entity &dead = stage.Settle(kGuard), &keeper = stage.Settle(kGuard);
        // Without lives and HP the person is at the point where the revival screen decides between
        // return and end.
        Param::SetValue(&dead, Param::Life, 0);
        Param::SetValue(&dead, Param::HP, 0);
        MyCoin::GetInstance().AddCoin(500);
        // Read after the gift, so the check below sees nothing but the price of the revival.
        int coins = MyCoin::GetInstance().GetCoin();
        stage.Open(CreateRevival(&dead, &keeper));
        stage.Tap(pays ? "Lives +3" : "Give up");
        if (!pays) {  // the game asks, because this is final
            stage.Tap("No");
            // Refusing the question must leave the person in the world; only the later Yes removes
            // them.
            CHECK(IsAlive(&dead));
            stage.Tap("Give up");
            stage.Tap("Yes");
        }
        if (waits) {
            stage.Wait(110);
            stage.Press(KEY_SELECT);
        }
        // In the second row this is what ends the scene. The lives and the price must be settled
        // then just as if the player had watched it.
        AppData::PopAllSubForms();
        stage.Wait();
        CHECK(IsAlive(&dead) == pays);
        CHECK(MyCoin::GetInstance().GetCoin() == coins - (pays ? 100 : 0));
        if (!pays) continue;
        // The person was not carried home. Waking up without help costs a life.
        dead.ai().phase = 1;
        dead.ai().state = HumanComponent::STATE_DOWN;
        // The lives are read after these updates, so whatever happens when the person wakes up is
        // already included.
        for (int i = 0; i < 3; i++) People::world().Update(i);
        CHECK(Param::GetValue(&dead, Param::Life) == 3);
    }
}

TEST_CASE("the last life is lost even if the game is left during the farewell; a ruler keeps it") {
    constexpr int kRuler = 0;
    People stage;
    for (int job : {kGuard, kRuler}) {
        CAPTURE(job);
        Entity& e = stage.Settle(job);
        Param::SetValue(&e, Param::Life, 1);
        Param::SetValue(&e, Param::HP, 0);
        // The second round starts with the lives that the first one left: none for the guard,
        // whose farewell must then appear again, and still one for the ruler.
        for (int i = 0; i < 2; i++) {
            e.ai().phase = 1;
            e.ai().state = HumanComponent::STATE_DOWN;
            People::world().Update(0);
            stage.Wait();
            // The ruler gets no farewell, so there may be no screen at all and the pointer is
            // tested first.
            bool ends = stage.top() && stage.top()->type_ == TYPE_END_OF_LIFE;
            CHECK(ends == (job != kRuler));
            stage.Leave();  // during the farewell
            // The comparison yields 1 for the ruler and 0 for the guard, which is the expected
            // number of lives.
            CHECK(Param::GetValue(&e, Param::Life) == (job == kRuler));
        }
        // Takes the guard out of the world before the ruler has his turn.
        e.Destroy();
    }
}

}  // namespace game
