#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ref.h"

namespace morvo {

// A tune or an effect. State and places are those of SoundPlayer.
class SoundBase {
  public:
    enum { NO_DATA = 0, PLAYING = 2, PAUSED = 3 };
    enum { TYPE_MUSIC, TYPE_EFFECT };

    // The path has no extension.
    static Ref<SoundBase> Load(const std::string& path);
    ~SoundBase();

    const std::string& GetName() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    int GetSoundType() const { return type_; }
    void SetSoundType(int type) { type_ = type; }
    int GetLoop() const { return loop_; }
    void SetLoop(int count);  // -1 plays on and on
    int GetState() const;
    void Dispose();

  private:
    std::string name_;
    int type_ = TYPE_EFFECT, loop_ = 0;
    int clip_ = 0;
    friend class SoundPlayer;
};

// Plays up to four sounds at a time, music first.
class SoundPlayer {
  public:
    static SoundPlayer& GetInstance();

    void Play(const Ref<SoundBase>& sound);
    void Stop(const Ref<SoundBase>& sound);
    void StopAll();
    // Interrupts the music, which goes on when the jingle has ended.
    void PlayJingle(const Ref<SoundBase>& sound);
    void UpdateJingle();
    void Suspend();
    void Resume();
    void SetVolume(int type, int volume);  // 0 to 255
    int GetVolume(int type) const;
    void SetMute(int type, bool mute);
    bool IsMute(int type) const;
    void ReflectVolumeAndMute();
    const std::vector<Ref<SoundBase>>& GetPlayingList() const { return playing_; }

  private:
    std::vector<Ref<SoundBase>> playing_;
    int volume_[2] = {255, 255};
    bool mute_[2] = {}, suspended_ = false;
};

}  // namespace morvo
