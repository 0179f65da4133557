/*
 * Declares the store of diamonds: sets with an amount and a lifetime, and a log of what changed
 * the balance. The balance itself is not stored; GetCoin adds up the sets that have not expired,
 * and the paid part is that sum less the free set. WriteGame and LoadGame move sets and log
 * together to and from a save.
 */
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "game/game.h"
#include "io/secure_value.h"
#include "io/stream.h"

namespace game {

// The premium currency, "ダイヤ". The first set contains the diamonds that the game has given. Each
// purchase is a set of its own and can expire.
class MyCoin {
  public:
    // Types 0 to 12 match the positions in LOGTYPENAMES and go into the save as numbers, so
    // changing their order would give old records other names. −1 has no name and leaves no
    // record.
    enum LogType {
        LOGTYPE_ETC,
        LOGTYPE_LOGIN,
        LOGTYPE_NET,
        LOGTYPE_SHOP,
        LOGTYPE_GAME,
        LOGTYPE_RECOVERY,
        LOGTYPE_TAKE,
        LOGTYPE_INSTALL,
        LOGTYPE_TAPJOY,
        LOGTYPE_SUPPORT,
        LOGTYPE_EXPIRED,
        LOGTYPE_DEBUG,
        LOGTYPE_PUSH_NOTIFY,
        LOGTYPE_NONE = -1,
    };
    static constexpr const char* LOGTYPENAMES[] = {
        "その他",      "起動ﾎﾞｰﾅｽ", "通信関連", "ｼｮｯﾌﾟ",        "ｹﾞｰﾑ中", "ﾘｶﾊﾞﾘ", "引継",
        "ｲﾝｽﾄｰﾙﾎﾞｰﾅｽ", "Tapjoy",    "ｻﾎﾟｰﾄ",    "有効期間切れ", "",       "通知"};

    struct CoinSet {
        SecureInt ItemId = -1;  // the product that was bought
        std::optional<std::string> OrderId = {};
        SecureInt Num = 0;
        SecureLong PurchaseTime = 0;
        SecureLong RemainDays = -1;  // −1: never expires
        bool Expiration = false;

        void Serialize(OutputStream& out) const;
        void Deserialize(InputStream& in);
    };
    struct CoinLogRecord {
        int Type = 0, Before = 0, After = 0;
        int64_t Time = 0;
        std::optional<std::vector<int>> Params;

        void Serialize(OutputStream& out) const;
        void Deserialize(InputStream& in);
    };
    struct Product {
        int id;
        std::optional<std::string> orderId;
        // True: the set takes expireDays_ as its lifetime. False: it does not expire.
        bool consumable;
    };

    static constexpr int COIN_MAX = -1;  // no limit

    static MyCoin& GetInstance();
    explicit MyCoin(int expireDays);  // expiry of bought sets; −1: none

    void NewGame();
    void LoadGame(std::span<const uint8_t> data);
    morvo::Bytes WriteGame() const;

    void AddCoin(int num, int logType = LOGTYPE_ETC, const Product* product = nullptr);
    void UseCoin(int num, int logType = LOGTYPE_GAME);  // or all, if there are fewer
    int GetCoin() const;
    int GetFreeCoin() const { return sets_.front().Num; }
    int GetPayCoin() const { return GetCoin() - GetFreeCoin(); }
    static int GetCoinMax() { return COIN_MAX; }
    int GetExpireDays() const { return expireDays_; }
    void UpdateExpiration();

    // Spent and expired sets are in this list too; a caller that wants the usable ones must test
    // Num and Expiration.
    const std::vector<CoinSet>& GetCoinList() const { return sets_; }
    const std::vector<CoinLogRecord>& GetLog() const { return log_; }

  private:
    void Read(std::span<const uint8_t> data);
    CoinSet& SetToSpend();
    void AddLog(int type, int before);

    int expireDays_;
    std::vector<CoinSet> sets_;
    std::vector<CoinLogRecord> log_;
};

}  // namespace game
