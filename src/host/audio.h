#pragma once

#include <cstdint>
#include <span>

namespace morvo {

// Sounds are decoded whole and played by four sources. Without a sound device everything goes on,
// silently and in the same time.
class Audio {
  public:
    using Clip = int;  // 0: none
    static constexpr int SOURCES = 4;

    virtual ~Audio() = default;

    virtual Clip Load(std::span<const uint8_t> oggVorbis) = 0;  // throws where it cannot be read
    virtual void Free(Clip clip) = 0;                           // stops it first

    virtual void Play(int source, Clip clip, bool loop) = 0;  // from its beginning
    virtual void Stop(int source) = 0;
    virtual void Pause(int source, bool pause) = 0;
    virtual void SetVolume(int source, float volume) = 0;  // 0 to 1
    virtual bool IsPlaying(int source) const = 0;          // also while it pauses
    virtual float Position(int source) const = 0;          // seconds
};

}  // namespace morvo
