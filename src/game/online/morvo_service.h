#pragma once
#include "game/game.h"
#include "service/morvo_base.h"

namespace game {

// The game's own client of the service. It also saves the data of friends, gifts and currency.
class MorvoService final : public MorvoBase {
  public:
    static MorvoService& GetInstance();
    static void FetchTime();  // another day may have begun there
    // With `fetch` it first asks the service for the newest version; call it on a worker thread
    // then.
    static bool IsVersionUpAvailable(bool fetch = false);
    // Opens the page about a translation file that was sent, and about the file from which it was
    // copied.
    static void ConnectLangPackWeb(const std::string& file, const std::string& copyFile = "");

    void Save() override;
    void SaveAll() override;

  private:
    void OnInit() override;
    void OnReset() override;
    void OnNoNetwork() override;
    void OnGameState(bool playing) override;
    void OnWrite(OutputStream& out) override;
    void OnLoad(InputStream& in) override;
    void OnWriteGame(OutputStream& out) override;
    void OnLoadGame(InputStream& in) override;
    void OnNewGame() override;
};

}  // namespace game
