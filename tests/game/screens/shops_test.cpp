// Shops, lotteries and deliveries, as the player uses them.
#include <queue>

#include "expected_errors.h"
#include "game/common/save_keys.h"
#include "game/data/data_types.h"
#include "game/data/equip_data.h"
#include "game/data/gacha_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_shop_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/treasure_info.h"
#include "game/economy/grant.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/progress/gacha_system.h"
#include "game/progress/my_billing.h"
#include "game/screens/menus/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "io/property.h"
#include "io/record_store.h"

namespace game {
namespace {

World& Main() { return Worlds::Instance().Main; }
// Needs a town: call it only after a "Town hall" was built.
Entity& CurrentTown() { return *Main().system<TownSystem>().currentTown(); }

// A town with coin boxes and a goods yard, and with this number of copper coins.
void OpenTown(int copper) {
    // The town hall comes first, because it founds the town that CurrentTown() reads for the
    // deposit below.
    for (const char* name : {"Town hall", "Copper box", "Goods yard", "Goods yard", "Goods yard"})
        Build(Main(), name);
    AppData::AddCoinDeposit(&CurrentTown(), *ItemData::CopperCoinItem(), copper);
}

// Searches by the exact name and throws if there is none, so a misspelt name ends the test at
// once. The result refers to the record in the shared table, not to a copy.
ItemData& Item(std::string_view name) {
    for (ItemData& item : Data::itemData)
        if (item.name == name) return item;
    throw std::out_of_range("no such item");
}

}  // namespace

TEST_CASE("each pack of the timber merchant costs more than the last one") {
    Stage stage;
    OpenTown(100);
    stage.Open(CreateMaterialShopList());
    // The test relies on "Ten nails" being the first record of the table; the price and the item
    // id below are read from it.
    MaterialShopData& nails = *Data::materialShopData.begin();
    const int first = nails.GetPrice(ItemData::Copper);
    for (int i = 0; i < 2; i++) {
        // The first tap chooses the row and the second one buys.
        stage.Tap("Ten nails");
        stage.Tap("Ten nails");
        CHECK(stage.Shows("more in the goods yard"));
        stage.Press(KEY_SELECT);
        stage.Wait();
    }
    int paid = 100 - AppData::GetHeld(&CurrentTown(), *ItemData::CopperCoinItem());
    // Two packs at an unchanged price would cost exactly 2 * first, so only a higher second price
    // makes this true.
    CHECK(paid > 2 * first);
    CHECK(AppData::GetHeld(&CurrentTown(), Data::itemData.Get(nails.saleItemId)) == 20);
    // 100 - paid is what is left of the 100 coins, so this empties the deposit and the third pack
    // cannot be paid.
    AppData::SubCoinDeposit(&CurrentTown(), *ItemData::CopperCoinItem(), 100 - paid);
    stage.Tap("Ten nails");
    stage.Tap("Ten nails");
    CHECK(stage.Shows("not enough"));
}

TEST_CASE("a shop says so if the player does not have enough coins") {
    Stage stage;
    OpenTown(0);
    for (EquipData& equip : Data::equipData) equip.Find(true);
    stage.Open(CreateEquipExchange());
    stage.Tap("For: Long sword");
    stage.Tap("For: Long sword");
    CHECK(stage.Shows("not enough"));
    stage.Leave();
    stage.Open(CreateBuyerShop());
    stage.Tap("Gear");
    stage.Tap("Hammer");
    stage.Press(KEY_SELECT);
    CHECK(stage.Shows("not enough"));
    stage.Leave();
    // The town still has no coins, but now the refusal has to name the lock. The shop must
    // therefore look at the lock before it looks at the price.
    for (EquipData& equip : Data::equipData) equip.isThrowingLocked = true;
    stage.Open(CreateBuyerShop());
    stage.Tap("Gear");
    stage.Tap("Hammer");
    stage.Press(KEY_SELECT);
    CHECK(stage.Shows("You wanted to keep that."));
}

TEST_CASE("a delivery waits for its realm, its town and the player") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    // The post is a single shared object that outlives each test, so deliveries of an earlier test
    // have to be removed first.
    post.NewGame();
    CHECK(post.AddGift("item20_3"));
    // The same gift text is refused while it is already waiting. The next two are refused for
    // their amounts, one far too large and one negative.
    CHECK_FALSE(post.AddGift("item20_3"));
    CHECK_FALSE(post.AddGift("dia_2000000000"));
    CHECK_FALSE(post.AddGift("dia_-50"));
    CHECK(post.AddGift("0\tWait for me_-50 steps"));  // a text with an underscore is not an item
    // A task is found by its gift text alone, so a new task with the same text is enough to remove
    // the waiting one. After this only item20_3 is left.
    CHECK(post.RemoveApplyTask({.gift_ = "0\tWait for me_-50 steps"}));
    post.UpdateApplyTask();
    stage.Wait();
    CHECK(stage.top() == nullptr);  // there is no town yet

    auto save = std::exchange(AppData::Get().save_, nullptr);  // as on the title screen
    post.AddGift("dia_50");
    CHECK(post.AddGift("dia_7"));
    // The result is the position in the list, counted from 0: item20_3 is at 0, dia_50 at 1 and
    // dia_7 at 2.
    CHECK(post.SearchApplyTask({.gift_ = "dia_7"}) == 2);
    CHECK(post.RemoveApplyTask({.gift_ = "dia_7"}));
    CHECK_FALSE(post.RemoveApplyTask({.gift_ = "dia_7"}));
    CHECK(post.GetApplyTaskList(true) == post.tasks());
    CHECK(post.GetApplyTaskList(false).empty());
    // Without a save the update must neither deliver nor drop anything, so item20_3 and dia_50
    // both remain.
    post.UpdateApplyTask();
    CHECK(post.tasks().size() == 2);
    // The save has to be back before a town is built and the deliveries are given to it.
    AppData::Get().save_ = std::move(save);

    OpenTown(0);
    post.UpdateApplyTask();
    stage.Wait(60);
    OutputStream halfWay;  // the game is saved while the message is open
    post.Write(halfWay, true);
    Bytes saved = halfWay.ToByteArray();
    while (stage.top()) {
        stage.Press(KEY_SELECT);
        stage.Wait(60);
    }
    // Each delivery has left the list and was given once: three loaves from item20_3, and 50 of
    // the 350 coins from dia_50.
    CHECK(post.tasks().empty());
    CHECK(AppData::GetHeld(&CurrentTown(), Item("Round loaf")) == 3);
    CHECK(AppData::GetCoin() == 350);

    // Only the post is loaded, not the stores. Both tasks come back, since they were still in the
    // list when the stream was written with the message open.
    InputStream in(saved);
    post.Load(in, true);
    CHECK(post.tasks().size() == 2);
    post.UpdateApplyTask();
    stage.Wait(2);
    CHECK(stage.Shows("The post"));
    // Leaving without a key press must neither give the goods nor remove the tasks, so the coins
    // stay at 350.
    stage.Leave();
    CHECK(post.tasks().size() == 2);
    CHECK(AppData::GetCoin() == 350);
    post.NewGame();
}

TEST_CASE("a product that the shop takes back counts as not delivered") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    post.items = {{.id = 3, .provisionType = "dia", .provisionValueS = "50", .provision_ = true}};
    // The task points into post.items, so that list must not be changed while the task is in use.
    ApplyTask returned{.item_ = &post.items[0], .type_ = ApplyTask::TYPE_CANCEL};
    CHECK(returned.IsItem());
    CHECK_FALSE(returned.IsGift());
    CHECK(post.AddApplyTask(returned));
    // A returned product needs no town and shows no message: the task is done within this one
    // call, and the product loses its provision_ mark.
    post.UpdateApplyTask();
    CHECK(post.tasks().empty());
    CHECK_FALSE(post.items[0].provision_);
    post.items.clear();
}

TEST_CASE("a present waits until there is a goods yard") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    Build(Main(), "Town hall");
    ItemData& loaf = Item("Round loaf");
    // Confirms whatever is open until no screen is left. The 60 frames after each key give the
    // next screen time to appear.
    auto goOn = [&] {
        while (stage.top()) {
            stage.Press(KEY_SELECT);
            stage.Wait(60);
        }
    };
    // The present is won while the town has no goods yard, so closing the screen must turn it into
    // a delivery instead of losing it.
    stage.Open(
        CreateGetEvent({.kind = GetEventType::Item, .id = int(loaf.id), .num = 3, .message = 3}));
    goOn();
    post.UpdateApplyTask();
    stage.Wait();
    // The post must stay silent as long as the yard is missing, or the player would see a message
    // for goods that cannot be stored.
    CHECK(stage.top() == nullptr);
    CHECK(AppData::GetHeld(&CurrentTown(), loaf) == 0);

    Build(Main(), "Goods yard");
    post.UpdateApplyTask();
    stage.Wait(60);
    goOn();
    CHECK(AppData::GetHeld(&CurrentTown(), loaf) == 3);
    CHECK(post.tasks().empty());

    // The number after "item" is the id of the record, here that of the loaf. The amounts differ
    // because two equal gift texts would count as one.
    for (const char* present : {"item20_1", "item20_2"}) post.AddGift(present);
    post.UpdateApplyTask();
    stage.Wait();
    // Gifts are shown one at a time, so the second needs another update after the first was
    // confirmed. Together they bring 1 + 2 loaves on top of the 3 held before.
    CHECK(FormManager::GetInstance().GetFormsNum() == 2);  // the town and one present
    goOn();
    post.UpdateApplyTask();
    stage.Wait();
    goOn();
    CHECK(AppData::GetHeld(&CurrentTown(), loaf) == 6);
}

TEST_CASE("the post does not come for each place that gets free in a full yard") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    OpenTown(0);
    Build(Main(), "Goods yard");
    stage.Leave();
    Entity& town = CurrentTown();
    ItemData &loaf = Item("Round loaf"), &jam = Item("Berry jam");
    // Fills the yard with loaves and leaves 6 of them waiting. The 6 jars of jam are then sent to
    // a yard that is already full.
    post.Store(&town, loaf, AppData::GetRoom(&town, loaf) + 6);
    post.Store(&town, jam, 6);
    // Frees places by eating loaves and tells whether the post opens a message. What was eaten
    // stays eaten, so the calls add up.
    auto comes = [&](int eaten) {
        REQUIRE(AppData::SubItem(&town, loaf, eaten));
        post.UpdateApplyTask();
        stage.Wait(2);
        return stage.top() != nullptr;
    };
    // Nine free places bring nothing, although the six waiting loaves alone would fit. One more
    // makes 9 + 1 = 10, and the post comes.
    CHECK_FALSE(comes(9));
    CHECK(comes(1));
    stage.Leave();
    post.NewGame();
}

TEST_CASE("presents that follow each other ask only once for a town") {
    Stage stage;
    OpenTown(0);
    // Only with a second town is there a choice to ask about. It gets a yard of its own so that it
    // can take the presents too.
    Build(Main(), "Town hall");
    Build(Main(), "Goods yard");
    ItemData &loaf = Item("Round loaf"), &jam = Item("Berry jam");
    for (const ItemData* item : {&loaf, &jam})
        stage.Open(CreateGetEvent(
            {.kind = GetEventType::Item, .id = int(item->id), .num = 3, .message = 3}));
    int questions = 0;
    while (stage.top()) {
        // Looks at the top screen once before each key press, so a question that the key does not
        // close would be counted again.
        if (stage.top()->type_ == TYPE_ITEM_ADD_TO_TOWN_SELECT) questions++;
        stage.Press(KEY_SELECT);
        stage.Wait(60);
    }
    CHECK(questions == 1);
    for (const ItemData* item : {&loaf, &jam}) {
        // The test confirms whichever town is preselected, so it adds up the loaves of all towns
        // instead of expecting them in a certain one.
        int held = 0;
        for (const Entity* town : Main().system<TownSystem>().towns())
            held += AppData::GetHeld(town, *item);
        CHECK(held == 3);
    }
}

TEST_CASE("won wood that does not fit into the stores arrives when they have room") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    Build(Main(), "Town hall");
    // The post is asked only once, before the loop. What is turned into a delivery while the
    // screens close has to wait for the next call.
    auto goOn = [&] {
        post.UpdateApplyTask();
        while (stage.top()) {
            stage.Wait(60);
            stage.Press(KEY_SELECT);
        }
    };
    // With room for 100, the prize is 50. It cannot enter a full store but fits completely into an
    // empty one.
    int most = AppData::GetMaxPoint(Param::Wood), prize = most / 2;
    AppData::AddPoint(Param::Wood, most);
    stage.Open(CreateGetEvent(
        {.kind = GetEventType::Point, .id = Param::Wood, .num = prize, .message = 3}));
    goOn();
    // The first call closes the prize screen, which hands the wood to the post. This second one
    // lets the post try while the store is still full, and it must keep the prize.
    goOn();
    CHECK(AppData::GetPoint(Param::Wood) == most);
    AppData::SubPoint(Param::Wood, most);
    goOn();
    CHECK(AppData::GetPoint(Param::Wood) == prize);
    CHECK(post.tasks().empty());
}

TEST_CASE("deliveries that are too large for the goods yard arrive in parts") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    Build(Main(), "Town hall");
    Build(Main(), "Goods yard");
    ItemData& loaf = Item("Round loaf");
    int room = AppData::GetRoom(&CurrentTown(), loaf);
    REQUIRE(room > 0);
    // Store returns false if not everything could be put away at once. One part fills the yard,
    // and the other 2 * room loaves wait.
    CHECK_FALSE(post.Store(&CurrentTown(), loaf, 3 * room));
    int eaten = 0;
    // With room for 30, 60 loaves wait and each meal frees 10 places, so six meals are needed. The
    // limit of 20 days only keeps a delivery that never ends from hanging the test.
    for (int day = 0; day < 20 && !post.tasks().empty(); day++) {
        post.UpdateApplyTask();
        while (stage.top()) {
            stage.Wait(60);
            stage.Press(KEY_SELECT);
        }
        int meal = room / 3;
        CHECK(AppData::SubItem(&CurrentTown(), loaf, meal));
        eaten += meal;
    }
    CHECK(post.tasks().empty());
    // Whatever the size of the parts, loaves in the yard and loaves eaten must add up to what was
    // sent, so none is lost or given twice.
    CHECK(AppData::GetHeld(&CurrentTown(), loaf) + eaten == 3 * room);
}

TEST_CASE("waiting deliveries for one goods yard arrive together, and equal items are added up") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    Build(Main(), "Town hall");
    const std::pair<const char*, int> gifts[] = {
        {"Round loaf", 2}, {"Nails", 6}, {"Round loaf", 3}};
    for (auto [name, num] : gifts) CHECK_FALSE(post.Store(&CurrentTown(), Item(name), num));
    // Three calls make two tasks, because the second load of loaves is added to the first: 2 + 3 =
    // 5.
    CHECK(post.tasks().size() == 2);
    // Diamonds sent as an item end up in the coins that GetCoin() returns, so they are counted
    // there and not in the yard.
    post.AddGift(fmt::format("item{}_4", int(Item("Diamond").id)));
    int diamonds = AppData::GetCoin();

    Build(Main(), "Goods yard");
    post.UpdateApplyTask();
    stage.Wait(60);
    CHECK(stage.Shows("Round loaf 5"));
    CHECK(stage.Shows("Nails 6"));
    // One key press must be enough for all goods of this yard, which is why neither the nails nor
    // a task may be left after it.
    stage.Press(KEY_SELECT);
    stage.Wait(60);
    CHECK_FALSE(stage.Shows("Nails"));
    CHECK(post.tasks().empty());
    CHECK(AppData::GetHeld(&CurrentTown(), Item("Round loaf")) == 5);
    CHECK(AppData::GetCoin() == diamonds + 4);
}

TEST_CASE("prizes that need a goods yard wait as deliveries if the town has none") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    Build(Main(), "Town hall");
    // Counts what a draw puts directly into the realm. The other prizes of this test can only be
    // found in the post.
    auto ofTheRealm = [] {  // these items need no goods yard
        int sum = 0;
        for (const ItemData& item : Data::itemData)
            if (item.category == ItemData::CATEGORY_GLOBAL_ITEM) sum += item.stock();
        return sum;
    };
    for (bool begun : {true, false}) {  // false: closed in the update that opened it
        CAPTURE(begun);
        int before = ofTheRealm();
        AppData::Push(CreateGacha(GachaType::Item, 10));
        if (begun) stage.Wait();
        // Closes the draw before the player has seen the prizes; they must be given all the same.
        AppData::PopAllSubForms();
        stage.Wait();
        int posted = 0;
        for (const MyBilling::Task& task : post.tasks()) posted += task->provisionValue();
        CHECK(posted > 0);
        // Each of the ten prizes is either posted or in the realm. If 7 were posted, the realm
        // must have gained 3.
        CHECK(posted + ofTheRealm() - before == 10);
        // Empties the post so that the next round counts only its own prizes. The stock of the
        // realm stays, which is why before is read anew each time.
        post.NewGame();
    }
    stage.Open(CreateGacha(GachaType::Item, 10));
    for (int taps = 0; stage.top() && taps < 50; taps++) {  // the best prizes take longer
        stage.Wait(50);
        stage.Press(KEY_SELECT);
    }
    CHECK(stage.Shows("The post keeps it until you have a goods yard"));
    post.NewGame();
}

TEST_CASE("deliveries without room are stored completely, however many they are") {
    Stage stage;
    MyBilling& post = MyBilling::GetInstance();
    post.NewGame();
    Build(Main(), "Town hall");
    CHECK_FALSE(post.Store(Main().system<TownSystem>().currentTown(), *ItemData::CopperCoinItem(),
                           250'000));
    // The amount may be spread over several tasks, so the test checks their sum and not their
    // number.
    int posted = 0;
    for (const MyBilling::Task& task : post.tasks()) posted += task->provisionValue();
    CHECK(posted == 250'000);
    post.NewGame();
}

TEST_CASE("a draw is shown and given once, also when the disk is full") {
    Stage stage;
    OpenTown(0);
    // No folder can be created below /proc, so each attempt to save fails as it would on a full
    // disk.
    RecordStore::Setup("/proc/no such folder");
    ExpectedErrors errors;
    auto rights = [] {
        int sum = 0;
        for (const JobData& job : Data::jobData) sum += job.stock();
        return sum;
    };
    int before = rights();
    stage.Open(CreateGacha(GachaType::Job, 10));
    // The ten rights are there as soon as the screen opens, before a key is pressed, and the
    // failed save does not take them back.
    CHECK(rights() == before + 10);
    CHECK(stage.Shows("could not be saved"));
    stage.Press(KEY_SELECT);
    stage.Wait();
    // The key closes only the message about the save. The draw must still be open below it, so
    // that the player sees what was won.
    REQUIRE(stage.top());
    CHECK(stage.top()->type_ == TYPE_GACHA);
}

// The player presses keys quickly, then closes the window. Paid goods must have arrived, and
// promised ones must still wait.
TEST_CASE("everything is given once if the player leaves while prizes are shown") {
    Stage stage;
    OpenTown(10'000);
    Build(Main(), "Town hall");  // some goods ask for a town
    Build(Main(), "Goods yard");
    ItemData& loaf = Item("Round loaf");
    // Empties the goods of all towns before each round. Otherwise the many rounds would fill the
    // yards, and prizes would go to the post, where goodsOf does not count them.
    auto clearStores = [] {
        for (Entity* town : Main().system<TownSystem>().towns())
            for (ItemData& item : Data::itemData)
                if (item.category == ItemData::CATEGORY_ITEM)
                    AppData::SubItem(town, item, AppData::GetItemStock(town, item));
    };
    // Adds up what is held of all records in a table: goods of a town for each town, all others
    // once.
    auto goodsOf = [](const BaseTable& table) {
        int sum = 0;
        for (int id = 0; id < table.size(); id++) {
            const BaseData* record = table.Find(id);
            if (!record) continue;
            for (Entity* town : Main().system<TownSystem>().towns()) {
                auto* item = dynamic_cast<const ItemData*>(record);
                bool ofTown = item && item->category == ItemData::CATEGORY_ITEM;
                // Coins and tickets add nothing to the sum. The continue only goes on to the next
                // town, where the same record is skipped again.
                if (item && (item->IsCoinItem() || item->IsTicket())) continue;
                sum += AppData::GetHeld(town, *record);
                // A stock of the whole realm is the same for each town. With two towns, 3 pieces
                // would be counted as 6 without this break.
                if (!ofTown) break;
            }
        }
        return sum;
    };
    // count is read before and after a show and must grow by exactly given. The player leaves
    // after 0, 1, 2 and so on up to frames - 1 frames, so frames should cover the whole show.
    struct Show {
        const char* what;
        std::function<void()> begin;
        std::function<int()> count;
        int given, frames;
    };
    MyBilling& post = MyBilling::GetInstance();
    const Show shows[] = {
        {"people by ship", [&] { stage.Open(CreateGacha(GachaType::Job, 10)); },
         [&] { return goodsOf(Data::jobData); }, 10, 40},
        {"goods that ask for a town", [&] { stage.Open(CreateGacha(GachaType::Item, 10)); },
         [&] { return goodsOf(Data::itemData); }, 10, 12},
        {"a town for three loaves", [&] { stage.Open(CreateItemAddToTownSelect(&loaf, 3)); },
         [&] { return goodsOf(Data::itemData); }, 3, 6},
        {"a chest of loaves",
         [&] {
             stage.Open(CreateTreasureBoxOpen(
                 "", std::queue<TreasureResult>({{{DataTypes::Item, loaf.id}, 3}})));
         },
         [&] { return goodsOf(Data::itemData); }, 3, 60},
        {"two presents, one after the other",
         [&] {
             for (int i = 0; i < 2; i++)
                 stage.Open(CreateGetEvent(
                     {.kind = GetEventType::Item, .id = int(loaf.id), .num = 3, .message = 3}));
         },
         [&] { return goodsOf(Data::itemData); }, 6, 60},
        {"a right to invite", [&] { stage.Open(CreateNewJobFind(7, 2)); },
         [&] { return goodsOf(Data::jobData); }, 2, 8},
        {"a gift",
         [&] {
             post.AddGift("dia_7");
             post.UpdateApplyTask();
         },
         [&] {
             // The gift counts whether it has arrived or still waits. This must be read before
             // NewGame, which empties the post so that the same gift is accepted in the next
             // round.
             int waiting = post.tasks().empty() ? 0 : 7;
             post.NewGame();
             return AppData::GetCoin() + waiting;
         },
         7, 70},
    };
    // Plays each show again for each moment of leaving: "people by ship" runs 40 times, with 0 to
    // 39 frames before the player goes.
    for (const Show& show : shows)
        for (int frames = 0; frames < show.frames; frames++) {
            CAPTURE(show.what);
            CAPTURE(frames);
            // Has to come before the first count, or the removed goods would look like a loss.
            clearStores();
            int before = show.count();
            show.begin();
            for (int i = 0; i < frames; i++) {
                Canvas::GetInstance().KeyClick(KEY_SELECT);
                stage.Wait(1);
            }
            stage.Leave();
            // An exact sum finds both mistakes: a prize lost on leaving gives less, and one given
            // by the key and again on closing gives more.
            CHECK(show.count() == before + show.given);
        }
}

TEST_CASE("the long name of a chest stands on one plate") {
    Stage stage;
    stage.Open(CreateTreasureBoxOpen(
        "The tin behind the tins",
        std::queue<TreasureResult>({{{DataTypes::Item, Item("Round loaf").id}, 1}})));
    const RectangleF& name = stage.Drawn("The tin behind the tins").area;
    CHECK(name.right - name.left > 100);
}

TEST_CASE("a sold-out job can be restocked for copper") {
    Stage stage;
    OpenTown(1000);
    Param::SetValue(&CurrentTown(), Param::Rank, 20, true);
    AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = 20;
    JobData& professor =
        *Data::jobData.First([](const JobData& job) { return job.name == "Professor"; });
    while (!professor.IsBuyLimit()) professor.AddPurchaseCount();
    const ItemData& copper = *ItemData::CopperCoinItem();
    // Read after the purchases that used up the job, so the difference below is the price of the
    // restocking alone.
    int before = AppData::GetHeld(&CurrentTown(), copper);
    stage.Open(CreateJobShopList());
    for (int key : {KEY_UP, KEY_UP, KEY_SELECT}) stage.Press(key);  // the last job of the list
    CHECK(AppData::GetHeld(&CurrentTown(), copper) == before - professor.restockCopperCoinCost);
    CHECK_FALSE(professor.IsBuyLimit());
}

}  // namespace game
