#pragma once
#include "app/application.h"
#include "game/game.h"
#include "graphics/sound.h"

namespace game {
class FormManager;

// The program. It sets up everything that the game needs, shows the first form, and continues after
// exceptions in a frame.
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
    static void OnReceiveReferrer(const std::string& referrer);  // how it was installed

  private:
    void Fail(const std::exception& error);
};

}  // namespace game
