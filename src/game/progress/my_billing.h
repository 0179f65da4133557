#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/economy/my_coin.h"
#include "game/game.h"
#include "io/secure_value.h"
#include "io/stream.h"

namespace game {

class Entity;
struct Goods;
struct ItemData;

// A product that was bought in a shop of the platform. There is no such shop yet, so the list is
// empty.
struct BillingItem {
    enum Flag { FLAG_CONSUME = 1, FLAG_GAMEONLY = 2 };
    int id = -1;
    std::string name, productId, provisionType, provisionValueS;
    int flag = 0;
    std::optional<std::string> orderId = {};
    bool provision_ = false;  // was delivered
};

// Something that the player will get: a bought product or a gift. A gift is a text: "dia_50",
// "item20_3" (three of item 20), "material2_40" (40 of Param::Wood), "treasure4_1", "job7_2",
// "PlayTimeAdd_30", and ",NAME" can follow. It can also be a message: the speaker, a tab and the
// words.
struct ApplyTask {
    enum Type { TYPE_PROVISION, TYPE_CANCEL };

    BillingItem* item_ = nullptr;
    SecureString gift_ = {};
    int type_ = TYPE_PROVISION;
    bool notice_ = true;  // the player is told and confirms it
    bool lock_ = false;   // the screen for it is open

    bool Enable() const;  // it contains something valid
    bool IsGameApply() const;
    bool IsItem() const { return item_ != nullptr; }
    bool IsGift() const { return !gift_.IsEmpty(); }
    bool IsGiftScript() const { return gift_.Get().starts_with("@"); }
    bool operator==(const ApplyTask& other) const;

    std::string name() const;
    std::string provisionType() const;  // "dia", "item20"
    int provisionValue() const;
    int ObjectId(std::string_view tag) const;  // 20 of "item20"; −1: another kind of thing
};

// Delivers one thing after the other whenever the town screen is on top. Things for a realm wait
// until a realm is loaded. Goods for towns wait until a town has room for them.
class MyBilling {
  public:
    using Task = std::shared_ptr<ApplyTask>;

    static MyBilling& GetInstance();

    std::vector<BillingItem> items;

    bool AddApplyTask(const ApplyTask& task, bool force = false);  // false: it was there already
    bool AddGift(std::string_view gift) { return AddApplyTask({.gift_ = gift}); }
    static std::vector<std::string> AsGifts(const std::vector<Goods>& items);
    bool AddNotifyBonus(std::string_view value);  // a gift that a push notification has promised
    // Stores goods in this town, or else in any other. False: some did not fit and will arrive
    // later by post.
    bool Store(Entity* town, ItemData& item, int num);
    bool Store(Entity* town, int material, int num);
    void StoreAndTell(Entity* town, ItemData& item, int num);  // … and tells the player why
    void StoreAndTell(Entity* town, int material, int num);
    static void TellThatGoodsWait(std::string_view name = "");
    void UpdateApplyTask();
    static bool CheckPlayingGame();  // a realm is loaded
    void Provisioning(const std::vector<Task>& delivery);
    void Cancel(const Task& task);  // the product counts as not delivered
    bool IsNotifyBonus(const ApplyTask& task) const;

    const std::vector<Task>& tasks() const { return tasks_; }
    std::vector<Task> GetApplyTaskList(bool game) const;  // those for the realm, or all others
    int SearchApplyTask(const ApplyTask& task) const;     // its index in the queue, or −1
    int SearchApplyTask(BillingItem& item, int type) const {
        return SearchApplyTask({.item_ = &item, .type_ = type});
    }
    bool RemoveApplyTask(const ApplyTask& task);  // false: it was not there
    bool RemoveApplyTask(BillingItem& item, int type) {
        return RemoveApplyTask({.item_ = &item, .type_ = type});
    }

    // Tasks for the realm are stored in its save, all others with the settings.
    void NewGame();
    void Write(OutputStream& out, bool game) const;
    void Load(InputStream& in, bool game);

  private:
    bool Keep(std::string_view what, int num);  // "item20"; true: nothing was left to keep
    bool ExecuteApplyTask(const Task& task);
    bool WaitsForTown(const ApplyTask& task) const;
    std::vector<Task> DeliveryWith(const Task& first) const;
    void Give(const ApplyTask& task);
    void Remove(const Task& task);
    void Forget(bool game);

    std::vector<Task> tasks_;
};

}  // namespace game
