#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/ref.h"
#include "host/sound_output.h"

namespace morvo {

// A piece of music or an effect. SoundPlayer decides whether it can be heard, and how loud it is.
class SoundBase : public std::enable_shared_from_this<SoundBase> {
  public:
    enum { NO_DATA, READY, PLAYING, PAUSED };

    static Ref<SoundBase> Load(const std::string& path);  // ignores the extension
    ~SoundBase();

    const std::string& GetName() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    int GetSoundType() const { return type_; }
    void SetSoundType(int type) { type_ = type; }
    int GetLoop() const { return loop_; }
    void SetLoop(int count);  // 0: plays once; else it repeats without end
    int GetState() const;
    void Dispose();

  private:
    friend class SoundPlayer;
    enum Priority { Low, Normal, High };

    std::string name_;
    SoundOutput::Clip clip_ = 0;
    int type_ = 1, loop_ = 0;
    Priority priority_ = Normal;
};

using SoundOGG = SoundBase;  // the only type

// Plays music and effects on the four sources of the host. If all are in use, a new sound replaces
// a less important one: first effects, then music that plays once, and last the background music.
class SoundPlayer {
  public:
    enum { TYPE_BGM, TYPE_SE, TYPE_MAX };
    enum { LOOP_INFINITY = -1, LOOP_NONE = 0 };

    static void Init(SoundOutput& output);
    static void Shutdown();             // call it before the sound output ends
    static SoundPlayer& GetInstance();  // silent before Init and after Shutdown

    void Play(const Ref<SoundBase>& sound);
    void Stop(const Ref<SoundBase>& sound);
    void StopAll();  // stops repeated sounds
    // Mutes the music until one second after the jingle. Null ends it immediately.
    void PlayJingle(const Ref<SoundBase>& sound);
    // Mutes the music until `wait` updates after the end of a sound that other code plays. Null:
    // ends this.
    void SetJingle(const Ref<SoundBase>& sound, int wait = 20);
    const Ref<SoundBase>& GetJingle() const { return jingle_; }
    void UpdateJingle();  // once per update
    void Suspend();       // silent until Resume
    void Resume();

    void SetVolume(int type, int volume);  // 0 to 255
    int GetVolume(int type) const { return volume_.at(size_t(type)); }
    void SetMute(int type, bool mute);
    bool IsMute(int type) const { return mute_.at(size_t(type)); }
    void ReflectVolumeAndMute();
    void SetMasterVolume(int type, int volume);  // 0 or 1
    const std::vector<Ref<SoundBase>>& GetPlayingList() const { return playing_; }
    // How many sounds can play at the same time, if the host has enough sources
    void SetPortMax(int max);
    int GetPortMax() const { return portMax_; }

  private:
    friend class SoundBase;

    int FindSource(const SoundBase& sound) const;
    int TakeSource(int priority);
    void StopSound(SoundBase& sound);
    float Loudness(const SoundBase& sound) const;
    void ApplyVolume(int type);

    SoundOutput* output_ = nullptr;
    std::array<Ref<SoundBase>, SoundOutput::sources> ports_;
    int portMax_ = SoundOutput::sources;
    std::vector<Ref<SoundBase>> playing_;  // repeated sounds
    std::array<int, TYPE_MAX> volume_{127, 127}, master_{1, 1};
    std::array<bool, TYPE_MAX> mute_{};
    bool suspended_ = false;

    Ref<SoundBase> jingle_;
    int musicVolume_ = -1;  // stored while a jingle plays
    int64_t jingleEnd_ = -1;
    int jingleWait_ = 0;
};

}  // namespace morvo
