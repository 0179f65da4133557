// Items that belong to the whole realm: whom they help, how many are used, and when they are kept.
#include "game/economy/item_use.h"

#include "game/ai/ai_system.h"
#include "game/ai/journey.h"
#include "game/common/save_keys.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/town.h"

#include <doctest/doctest.h>

using namespace game;

// A row of the table is one use of one item. The loop gives it a new town with three healthy
// residents, sets the stock, lets before spoil something, calls ExecuteItem and compares the
// result with the row. To add a rule, add a row; a new item also needs its id in the enum.
TEST_CASE("items are used if they help somebody, and kept if they do not") {
    using Human = HumanComponent;
    // Names without a number count on from the one before, so kSoup is 121, kScarf 125 and kBarns
    // 132. A name put in between would shift those after it up to the next written number.
    enum {
        kKettle = 120,
        kSoup,
        kPeppermint,
        kBottle,
        kTea,
        kScarf,
        kEvergreen,
        kBell,
        kCockerel,
        kBarrel,
        kBand,
        kSeeds,
        kBarns,
        kLogs = 134,
        kPocket = 141,
        kTin = 149,
        kNail = 163,
        kHorn = 166,
        kBread = 20,
    };
    // ExecuteItem reports success as FailedEventId -1, so kYes can stand in the same column as the
    // two event ids that explain a refusal.
    constexpr int kNo = EVENT_CAN_NOT_USE_GLOBAL_ITEM, kFew = EVENT_ITEM_NOT_ENOUGH, kYes = -1;
    struct Case {
        std::string what;
        // With a have of 0 the stock is neither set nor checked, as in the bread case.
        int item, have, use;
        char whom;  // a: Ann, f: a friend's character, -: no single person
        // Runs after the residents are filled up and the stock is set. Null means that everybody
        // stays well.
        void (*before)(Town&, Entity& ann, Entity& bob);
        int answer, used;
        // Runs after the stock has been checked, so it may use the item again without disturbing
        // that check.
        bool (*after)(Town&, const Entity& ann, const Entity& bob);
    };
    auto rate = [](const Entity& e, int id) { return Param::GetRate(&e, id); };
    // The table holds plain function pointers, so its lambdas cannot capture anything. A static
    // variable can be used without a capture, the local one above cannot.
    static auto Rate = rate;
    const Case cases[] = {
        {"soup for one", kSoup, 2, 1, 'a',
         [](Town&, Entity& ann, Entity& bob) {
             Param::SetValue(&ann, Param::HP, 1), Param::SetValue(&bob, Param::HP, 1);
         },
         kYes, 1,
         [](Town&, const Entity& ann, const Entity& bob) {
             // One soup adds 80 percent of the maximum to the 1 that was left: with a maximum of
             // 55 that is 1 + 44 = 45. Bob is just as weak and must stay at 1, because the soup
             // was meant for Ann.
             return Param::GetValue(&ann, Param::HP) ==
                        1 + Param::GetMaxValue(&ann, Param::HP) * 80 / 100 &&
                    Param::GetValue(&bob, Param::HP) == 1;
         }},
        {"who is well needs no soup", kSoup, 2, 1, 'a', nullptr, kNo, 0, nullptr},
        {"soup for nobody", kSoup, 2, 1, '-', nullptr, kNo, 0, nullptr},
        {"soup for a friend", kSoup, 2, 1, 'f', nullptr, kNo, 0, nullptr},
        {"soup for one who fights in a cave", kSoup, 2, 1, 'a',
         [](Town&, Entity& ann, Entity&) {
             // Ann has 1 HP and would need the soup, so the refusal must come from the fight and
             // not from her health.
             Param::SetValue(&ann, Param::HP, 1);
             ann.ai().state = Human::STATE_CONQUERING, ann.ai().phase = Ai::PartyPhase::kGone;
         },
         kNo, 0, nullptr},
        {"too little soup", kSoup, 1, 2, 'a',
         [](Town&, Entity& ann, Entity&) { Param::SetValue(&ann, Param::HP, 1); }, kFew, 0,
         nullptr},
        {"a kettle for all, of whom one needs it", kKettle, 5, 3, '-',
         [](Town&, Entity&, Entity& bob) { Param::SetValue(&bob, Param::HP, 1); }, kYes, 1,
         [](Town&, const Entity& ann, const Entity& bob) {
             // Three kettles are offered, but one person needs help, so one is used and 4 of 5
             // stay. That single kettle must bring Bob from 1 HP to at least 60 percent.
             return Rate(ann, Param::HP) == 100 && Rate(bob, Param::HP) >= 60;
         }},
        {"a scarf lengthens a life", kScarf, 1, 1, 'a',
         [](Town&, Entity& ann, Entity&) { Param::SetValue(&ann, Param::Life, 1); }, kYes, 1,
         [](Town&, const Entity& ann, const Entity&) {
             // The life starts at 1, so the scarf adds 20 to 30.
             int life = Param::GetValue(&ann, Param::Life);
             return life >= 21 && life <= 31;
         }},
        {"for ever, once", kEvergreen, 2, 1, 'a', nullptr, kYes, 1,
         [](Town& town, const Entity& ann, const Entity&) {
             // ExecuteItem wants a pointer that is not const. The cast is allowed because the
             // entity behind it, from town.Settle, is not const itself.
             Entity& e = const_cast<Entity&>(ann);
             // A life of -1 stands for one without end. One item is still in stock, so the second
             // use fails because it would change nothing.
             return Param::GetValue(&ann, Param::Life) == -1 &&
                    !AppData::ExecuteItem(town.world, kEvergreen, 1, &e).Succeeded;
         }},
        {"nobody is out", kBell, 1, 1, '-', nullptr, kNo, 0, nullptr},
        {"a horn for one who is out", kHorn, 1, 1, 'a',
         [](Town&, Entity& ann, Entity&) { ann.human().FlagOn(Human::FLAG_DISPATCH); }, kYes, 1,
         [](Town&, const Entity& ann, const Entity&) {
             return ann.human().Check(Human::FLAG_RECALL);
         }},
        {"a horn for one who is out to fight", kHorn, 1, 1, 'a',
         [](Town&, Entity& ann, Entity&) {
             // The same flag as in the case before, plus FLAG_CONQUEST. That second flag alone
             // turns the yes into a no.
             ann.human().FlagOn(Human::FLAG_DISPATCH | Human::FLAG_CONQUEST);
         },
         kNo, 0, nullptr},
        {"a cockerel wakes who sleeps, and one is enough", kCockerel, 2, 1, '-',
         [](Town& town, Entity& ann, Entity&) {
             AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
             AISystem::ChangeState(ann, Human::STATE_SLEEP, 0);
             town.Run(3);
         },
         kYes, 1,
         [](Town& town, const Entity& ann, const Entity&) {
             // Must come before the 100 frames: the second cockerel is refused right after the
             // first, although one is left in stock.
             bool again = AppData::ExecuteItem(town.world, kCockerel, 1).Succeeded;
             town.Run(100);
             // The timer starts at 540 and falls by one a frame, so 440 remain after 100 frames.
             return !again && ann.human().awakeTimer == 3 * 180 - 100 &&
                    ann.ai().state != Human::STATE_SLEEP;
         }},
        {"everybody is up", kCockerel, 1, 1, '-', nullptr, kNo, 0, nullptr},
        {"a barrel fills the realm", kBarrel, 1, 1, '-',
         [](Town&, Entity&, Entity&) { AppData::SubStamina(AppData::GetStamina()); }, kYes, 1,
         [](Town&, const Entity&, const Entity&) {
             return AppData::GetStamina() == AppData::GetMaxStamina();
         }},
        {"it was full", kBarrel, 1, 1, '-',
         [](Town&, Entity&, Entity&) { AppData::AddStamina(AppData::GetMaxStamina()); }, kNo, 0,
         nullptr},
        {"a band plays once at a time", kBand, 2, 1, '-', nullptr, kYes, 1,
         [](Town& town, const Entity&, const Entity&) {
             // The second band is refused while the 2400 frames of the first are still running,
             // and not for lack of stock, since one of two is left.
             return AppData::Saved(AppData::SAVEI_RESIDENT_SPEED_UP_EFFECT_FRAMES) == 2400 &&
                    !AppData::ExecuteItem(town.world, kBand, 1).Succeeded;
         }},
        {"no waste land", kSeeds, 1, 1, '-', nullptr, kNo, 0, nullptr},
        {"logs for the town", kLogs, 1, 1, '-',
         [](Town&, Entity&, Entity&) {
             AppData::SubPoint(Param::Wood, AppData::GetPoint(Param::Wood));
         },
         kYes, 1,
         [](Town&, const Entity&, const Entity&) {
             // The second condition keeps the first from passing with 0 == 0 in a realm that can
             // hold no wood.
             return AppData::GetPoint(Param::Wood) == AppData::GetMaxPoint(Param::Wood) &&
                    AppData::GetMaxPoint(Param::Wood) > 0;
         }},
        {"a pocket more", kPocket, 1, 1, 'a', nullptr, kYes, 1, nullptr},
        {"the tin is for next door", kTin, 1, 1, 'a', nullptr, kNo, 0, nullptr},
        {"a nail neither", kNail, 1, 1, '-', nullptr, kNo, 0, nullptr},
        {"bread is eaten elsewhere", kBread, 0, 0, 'a', nullptr, kNo, 0, nullptr},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        Town town(
            "............\n"
            "............\n"
            "............\n"
            "....H.......\n"
            "............\n"
            "............");
        Entity &ann = town.Settle({1, 0}), &bob = town.Settle({2, 0}),
               &friends = town.Settle({3, 0});
        // An owner with a friendId makes the third resident a friend's character, whom the soup
        // must not help.
        friends.AddOwnerPlayer({.friendId = "4711"});
        // Nobody needs anything at the start, so the refusals for healthy people are real, and a
        // before function has to spoil just the one value its case is about.
        for (Entity& e : town.world.GetSubSet(ComponentType::Resident))
            for (int id : {Param::HP, Param::MP, Param::Energy, Param::Life}) Param::Full(&e, id);
        ItemData& item = Data::itemData.Get(c.item);
        // The difference may be negative: a stock of 5 and a have of 2 adds -3.
        if (c.have) item.AddStock(c.have - item.stock());
        if (c.before) c.before(town, ann, bob);
        Entity* whom = c.whom == 'a' ? &ann : c.whom == 'f' ? &friends : nullptr;
        auto result = AppData::ExecuteItem(town.world, c.item, c.use, whom);
        CHECK(result.Succeeded == (c.answer == kYes));
        CHECK(result.FailedEventId == c.answer);
        CHECK(result.UsedAmount == c.used);
        // Counts what was used and not what was asked for: the kettles go from 5 to 4, although 3
        // were offered.
        if (c.have) CHECK(item.stock() == c.have - c.used);
        if (c.after) CHECK(c.after(town, ann, bob));
    }
}
