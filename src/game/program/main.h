#pragma once
#include "app/application.h"
#include "game/game.h"
#include "graphics/sound.h"

namespace game {
class FormManager;

// The program: sets up what lies below the game, shows the first form, and keeps going whatever a
// frame throws.
class Main final : public IApplication {
  public:
    ~Main() override;
    void Create() override;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDraw() override;
    void OnLeave() override;
    void OnSuspend() override;
    void OnResume() override;
    static FormManager& GetFormManager();
    static void SetJingle(const Ref<SoundBase>& sound, int wait) {
        SoundPlayer::GetInstance().SetJingle(sound, wait);
    }
    static Ref<SoundBase> GetJingle() { return SoundPlayer::GetInstance().GetJingle(); }
    static void OnReceiveReferrer(const std::string& referrer);  // what led to the installation

  private:
    void Fail(const std::exception& error);
};

}  // namespace game
