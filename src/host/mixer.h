#pragma once

#include <array>
#include <map>
#include <memory>
#include <mutex>
#include <vector>

#include "host/sound_output.h"

struct stb_vorbis;

namespace morvo {

// Decodes and mixes the four sources. A sound device calls Mix for the samples that it plays.
// Without a device, Skip is called once per frame, so that sounds still come to their end.
class Mixer : public SoundOutput {
  public:
    static constexpr int rate = 44100;

    ~Mixer() override;

    Clip Load(const std::string& path) override;
    void Free(Clip clip) override;
    void Play(int source, Clip clip, bool loop, float volume) override;
    void Stop(int source) override;
    void SetVolume(int source, float volume) override;
    void SetLoop(int source, bool loop) override;
    bool IsPlaying(int source) const override;

    void Mix(int16_t* stereo, int frames);
    void Skip(int frames);  // decodes nothing

  private:
    using File = std::vector<uint8_t>;
    struct Source {
        std::shared_ptr<const File> file;  // null: nothing is playing
        Clip clip = 0;
        stb_vorbis* decoder = nullptr;  // created before the first sample
        bool loop = false;
        float volume = 1, heard = 1;  // `heard` approaches `volume` slowly, to avoid clicks
        double step = 1, place = 0;   // position in `decoded`, in frames
        std::vector<int16_t> decoded;
        unsigned read = 0;  // position of the decoder in samples of the file
        float ending = 0;   // volume that it loses per frame while it fades out
    };
    static void Open(Source& source);
    static void Close(Source& source);
    static bool Decode(Source& source);
    void Add(Source& source, int frames);  // to the sum
    void FadeOut(Source& source);
    double LengthOf(const Source& source);

    mutable std::mutex mutex_;  // the sound device has its own thread
    std::map<Clip, std::shared_ptr<const File>> clips_;
    Clip lastClip_ = 0;
    std::map<Clip, unsigned> left_;   // stopped music and the sample where it continues
    std::map<Clip, double> lengths_;  // in frames; only of clips that were skipped
    std::array<Source, sources> sources_;
    std::vector<Source> fading_;  // stopped sources that fade out, to avoid clicks
    std::vector<float> sum_;
};

}  // namespace morvo
