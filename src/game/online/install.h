#pragma once
#include <optional>
#include <vector>

#include "game/common/connect_form.h"
#include "game/game.h"
#include "io/stream.h"

namespace game {

// A present for trying another game of this developer. The service shows them on a page and gives
// at most one bonus per day. The button in the town appears when there is such a game.
class InstallManager {
  public:
    struct GameAppliState {
        int32_t gid = 0, flag = 0;  // 1: the present was received
    };
    struct BonusItem {
        int32_t gid = 0, bonusValue = 0;
        int64_t receivedTimeMillis = 0;
        int32_t state = 0, installDataGid = 0;  // the installation that was rewarded
        std::vector<GameAppliState> gameAppliStates;

        static BonusItem Read(const Bytes& record);
    };

    static InstallManager& GetInstance();

    bool EnableTodayBonus() const;
    bool EnableBonusItemData(const BonusItem& item) const;  // only one bonus for each installation
    Bytes WriteSendData(const std::string& account) const;

    // Opens the list in the browser, or loads the bonus for a visit.
    static void OpenInstallList();
    static Fetch<std::optional<BonusItem>> ConnectBonus(const std::string& code);
    void ExecuteApplyBonus(const BonusItem& item);
    static void OpenClubSite();  // website of the players' club

    struct InstallDataInfo {
        int32_t gid = 0;
        int64_t gottenTime = 0;
    };
    const InstallDataInfo* SearchInstallDataInfo(int gid) const;  // null: no bonus yet

    Bytes Write() const;
    void Load(const Bytes& data);
    // The rewarded installations are saved together with the diamonds: either both are saved, or
    // none.
    Bytes WriteGame() const;
    void LoadGame(const Bytes& data);

  private:
    static std::vector<InstallDataInfo> ReadInstalls(InputStream& in);
    void FetchTodayBonus(const std::string& code);
    void WriteInstalls(OutputStream& out) const;
    void WriteApplis(OutputStream& out) const;

    int8_t hasReceivedToday_ = 1;  // 1 means no
    int64_t lastReceivedTimeMillis_ = 0;
    int32_t state_ = -1;
    std::vector<InstallDataInfo> installs_;
    std::vector<GameAppliState> applis_;
};
using MyInstall = InstallManager;

}  // namespace game
