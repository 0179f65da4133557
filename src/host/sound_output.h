#pragma once

#include <cstdint>
#include <string>

namespace morvo {

// Four sources. Each plays one Ogg Vorbis file at a time.
class SoundOutput {
  public:
    using Clip = uint32_t;  // 0: none
    static constexpr int sources = 4;

    virtual ~SoundOutput() = default;

    virtual Clip Load(const std::string& path) = 0;  // without extension; 0: there is no such file
    virtual void Free(Clip clip) = 0;

    // Plays from the start. With volume 0 the source continues without sound. Volumes are 0 to 1.
    virtual void Play(int source, Clip clip, bool loop, float volume) = 0;
    virtual void Stop(int source) = 0;
    virtual void SetVolume(int source, float volume) = 0;
    virtual void SetLoop(int source, bool loop) = 0;
    virtual bool IsPlaying(int source) const = 0;
};

}  // namespace morvo
