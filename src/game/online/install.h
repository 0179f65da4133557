#pragma once
#include <optional>
#include <vector>

#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/stream.h"

namespace game {

// A present for trying another game of the house: the service lists them on a page and hands out at
// most one bonus a day. Its button in the town comes with the first of those games.
class InstallManager {
  public:
    struct GameAppliState {
        int32_t gid = 0, flag = 0;  // 1: its present has been received
    };
    struct BonusItem {
        int32_t gid = 0, bonusValue = 0;
        int64_t receivedTimeMillis = 0;
        int32_t state = 0, installDataGid = 0;  // for which installation it is paid
        std::vector<GameAppliState> gameAppliStates;

        static BonusItem Read(const Bytes& record);
    };

    static InstallManager& GetInstance();

    bool EnableTodayBonus() const;
    bool EnableBonusItemData(const BonusItem& item) const;  // every installation pays once
    Bytes WriteSendData(const std::string& account) const;

    // Opens the list in the browser, and fetches what it has brought.
    static void OpenInstallList();
    static Fetch<std::optional<BonusItem>> ConnectBonus(const std::string& code);
    void ExecuteApplyBonus(const BonusItem& item);
    static void OpenClubSite();  // of the players' club

    struct InstallDataInfo {
        int32_t gid = 0;
        int64_t gottenTime = 0;
    };
    const InstallDataInfo* SearchInstallDataInfo(int gid) const;  // null: it has not paid yet

    Bytes Write() const;
    void Load(const Bytes& data);
    // Which have paid lies beside the diamonds as well: both are saved, or neither.
    Bytes WriteGame() const;
    void LoadGame(const Bytes& data);

  private:
    static std::vector<InstallDataInfo> ReadInstalls(InputStream& in);
    void FetchTodayBonus(const std::string& code);
    void WriteInstalls(OutputStream& out) const;
    void WriteApplis(OutputStream& out) const;

    int8_t hasReceivedToday_ = 1;  // no
    int64_t lastReceivedTimeMillis_ = 0;
    int32_t state_ = -1;
    std::vector<InstallDataInfo> installs_;
    std::vector<GameAppliState> applis_;
};
using MyInstall = InstallManager;

}  // namespace game
