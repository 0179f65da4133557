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
struct ItemData;

// Something that a shop of the platform has sold. None is configured, so nobody fills the list.
struct BillingItem {
    enum Flag { FLAG_CONSUME = 1, FLAG_GAMEONLY = 2 };
    int id = -1;
    std::string name, productId, provisionType, provisionValueS;
    int flag = 0;
    std::optional<std::string> orderId = {};
    bool provision_ = false;  // has been delivered
};

// Goods on their way to the player: a sold product, or a gift. A gift is a text: "dia_50",
// "item20_3" (three of item 20), "material2_40" (of a Param), "treasure4_1", "job7_2",
// "PlayTimeAdd_30", each perhaps with ",NAME"; or a speaker, a tab and what he says.
struct ApplyTask {
    enum Type { TYPE_PROVISION, TYPE_CANCEL };

    BillingItem* item_ = nullptr;
    SecureString gift_ = {};
    int type_ = TYPE_PROVISION;
    bool notice_ = true;  // the player is told, and says when
    bool lock_ = false;   // he is being told

    bool Enable() const;  // brings anything at all
    bool IsGameApply() const;
    bool IsItem() const { return item_ != nullptr; }
    bool IsGift() const { return !gift_.IsEmpty(); }
    bool IsGiftScript() const { return gift_.Get().starts_with("@"); }
    bool operator==(const ApplyTask& other) const;

    std::string name() const;
    std::string provisionType() const;  // "dia", "item20"
    int provisionValue() const;
    int ObjectId(std::string_view tag) const;  // 20 of "item20"; −1: it is no such thing
};

// Delivers one after the other, at the moments when the town gets the word again. What belongs to a
// realm waits for it, and goods of a town wait until one has room for them.
class MyBilling {
  public:
    using Task = std::shared_ptr<ApplyTask>;

    static MyBilling& GetInstance();

    std::vector<BillingItem> items;

    bool AddApplyTask(const ApplyTask& task, bool force = false);  // false: it is there already
    bool AddGift(std::string_view gift) { return AddApplyTask({.gift_ = gift}); }
    bool AddNotifyBonus(std::string_view value);  // a push notification has promised it
    // Into that town or else any other. What finds no room comes once there is some: false.
    bool Store(Entity* town, ItemData& item, int num);
    bool Store(Entity* town, int material, int num);
    void StoreAndTell(Entity* town, ItemData& item, int num);  // … and the player reads why
    void StoreAndTell(Entity* town, int material, int num);
    void UpdateApplyTask();
    static bool CheckPlayingGame();  // a realm is there that could take them
    void Provisioning(const std::vector<Task>& delivery);
    void Cancel(const Task& task);  // its product counts as not delivered
    bool IsNotifyBonus(const ApplyTask& task) const;

    const std::vector<Task>& tasks() const { return tasks_; }
    std::vector<Task> GetApplyTaskList(bool game) const;  // those of the realm, or the others
    int SearchApplyTask(const ApplyTask& task) const;     // its place among all; −1: it has none
    int SearchApplyTask(BillingItem& item, int type) const {
        return SearchApplyTask({.item_ = &item, .type_ = type});
    }
    bool RemoveApplyTask(const ApplyTask& task);  // it will not come; false: it was not there
    bool RemoveApplyTask(BillingItem& item, int type) {
        return RemoveApplyTask({.item_ = &item, .type_ = type});
    }

    // Those of the realm lie in its save, the others with the settings.
    void NewGame();
    void Write(OutputStream& out, bool game) const;
    void Load(InputStream& in, bool game);

  private:
    bool Keep(std::string_view what, int num);  // "item20", until there is room; false: any
    bool ExecuteApplyTask(const Task& task);
    static bool WaitsForTown(const ApplyTask& task);
    std::vector<Task> DeliveryWith(const Task& first) const;
    void Give(const ApplyTask& task);
    void Remove(const Task& task);
    void Forget(bool game);

    std::vector<Task> tasks_;
};

}  // namespace game
