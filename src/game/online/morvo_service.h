#pragma once
#include "game/game.h"
#include "service/morvo_base.h"

namespace game {

// The game's own client of the service: what the managers of friends, gifts and currency keep in
// the saves goes through it.
class MorvoService final : public MorvoBase {
  public:
    static MorvoService& GetInstance();
    static void FetchTime();  // another day may have begun there
    // With `fetch` a worker asks for the newest version first.
    static bool IsVersionUpAvailable(bool fetch = false);
    // Opens the page about a file of translations that was sent, and the one it was copied from.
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
