/*
 * Turns Ogg Vorbis files held in memory into one stereo stream of 16-bit samples. Play only notes
 * what a source has to play; the next Mix opens the decoder, adds up the playing and the fading
 * sources as floats and clips the sum at the end. A source that is stopped while it can be heard
 * moves to fading_, so its slot is free at once. Apart from the destructor, the public methods
 * take mutex_, and the private helpers rely on their caller holding it.
 */
#include "host/mixer.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>

#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

namespace morvo {

// A Source holds its decoder as a plain pointer, so decoders that are still open must be closed
// here.
Mixer::~Mixer() {
    for (Source& source : sources_) Close(source);
    for (Source& source : fading_) Close(source);
}

SoundOutput::Clip Mixer::Load(const std::string& path) {
    std::ifstream in(path + ".ogg", std::ios::binary);
    if (!in) return 0;
    // Read before the lock is taken, so that a slow disk does not hold up Mix.
    auto file = std::make_shared<File>(std::istreambuf_iterator<char>(in),
                                       std::istreambuf_iterator<char>());
    std::lock_guard lock(mutex_);
    clips_[++lastClip_] = std::move(file);
    return lastClip_;
}

void Mixer::Free(Clip clip) {
    std::lock_guard lock(mutex_);
    auto found = clips_.find(clip);
    if (found == clips_.end()) return;
    for (Source& source : sources_)
        if (source.file == found->second) FadeOut(source);
    clips_.erase(found);
    // Must come after the loop, because FadeOut writes the position of looped music into left_.
    // Sources that still fade share the file, so their decoders keep their data.
    left_.erase(clip);
    lengths_.erase(clip);
}

void Mixer::Close(Source& source) {
    if (source.decoder) stb_vorbis_close(source.decoder);
    source = {};
}

void Mixer::FadeOut(Source& source) {
    constexpr float kSeconds = 0.02f;
    if (source.loop && source.file) {
        // Frames that are decoded but not yet played are taken off: with read 4096, 2048 frames in
        // decoded and place 1000, ahead is 1048 and the music continues at 3048. Just after a
        // loop, read can be smaller than ahead; then it continues at 0.
        unsigned ahead = unsigned(source.decoded.size() / 2) - unsigned(source.place);
        left_[source.clip] = source.read > ahead ? source.read - ahead : 0;
    }
    if (source.heard <= 0 || !source.decoder) return Close(source);
    source.ending = source.heard / (kSeconds * rate);
    // The exchange leaves an empty source behind, so that only the copy in fading_ owns the
    // decoder.
    fading_.push_back(std::exchange(source, {}));
}

void Mixer::Play(int index, Clip clip, bool loop, float volume) {
    std::lock_guard lock(mutex_);
    Source& source = sources_.at(index);
    // Comes before the lookup in left_, so looped music that is played again on the same source
    // continues where it was. It also stops the old sound if the new clip is unknown.
    FadeOut(source);
    auto found = clips_.find(clip);
    if (found == clips_.end()) return;
    source.file = found->second;
    source.clip = clip;
    source.loop = loop;
    source.volume = source.heard = volume;
    if (auto left = left_.find(clip); loop && left != left_.end()) {
        source.read = left->second;
        source.heard = 0;  // fades in, because the sound starts in the middle of a wave
    }
}

// Slow, so it runs on the thread of the sound device.
void Mixer::Open(Source& source) {
    int error = 0;
    source.decoder =
        stb_vorbis_open_memory(source.file->data(), int(source.file->size()), &error, nullptr);
    if (!source.decoder) return Close(source);
    if (source.read > 0) stb_vorbis_seek(source.decoder, source.read);
    // File frames per output frame: a file with 22050 Hz gives 0.5, so each of its frames lasts
    // for two.
    source.step = double(stb_vorbis_get_info(source.decoder).sample_rate) / rate;
}

void Mixer::Stop(int index) {
    std::lock_guard lock(mutex_);
    FadeOut(sources_.at(index));
}
void Mixer::SetVolume(int index, float volume) {
    std::lock_guard lock(mutex_);
    sources_.at(index).volume = volume;
}
void Mixer::SetLoop(int index, bool loop) {
    std::lock_guard lock(mutex_);
    sources_.at(index).loop = loop;
}
bool Mixer::IsPlaying(int index) const {
    std::lock_guard lock(mutex_);
    return sources_.at(index).file != nullptr;
}

// Replaces the played part by the next one. False: the end was reached.
bool Mixer::Decode(Source& source) {
    constexpr int piece = 2048;
    auto used = std::min(size_t(source.place), source.decoded.size() / 2);
    source.decoded.erase(source.decoded.begin(), source.decoded.begin() + std::ptrdiff_t(used * 2));
    source.place -= double(used);
    // Frames not yet played stay in front of the new ones, so Add can also interpolate across the
    // seam of a loop.
    size_t kept = source.decoded.size();
    source.decoded.resize(kept + piece * 2);
    int16_t* to = source.decoded.data() + kept;
    int got = stb_vorbis_get_samples_short_interleaved(source.decoder, 2, to, piece * 2);
    // A second read without samples, as from an empty file, returns false, so a loop cannot spin
    // here forever.
    if (!got && source.loop) {
        stb_vorbis_seek_start(source.decoder);
        source.read = 0;
        got = stb_vorbis_get_samples_short_interleaved(source.decoder, 2, to, piece * 2);
    }
    source.read += unsigned(got);
    source.decoded.resize(kept + size_t(got) * 2);
    return got > 0;
}

void Mixer::Add(Source& source, int frames) {
    if (source.file && !source.decoder) Open(source);
    for (int i = 0; i < frames && source.decoder; i++) {
        auto at = size_t(source.place);
        // Interpolation needs the frames at and at + 1. For place 10.25 that is 12 frames or 24
        // values, and the result lies a quarter of the way from frame 10 to frame 11. Decode
        // shifts place, so at is computed anew.
        while (source.decoder && source.decoded.size() < (at + 2) * 2) {
            if (!Decode(source)) Close(source);
            at = size_t(source.place);
        }
        if (!source.decoder) return;
        auto part = float(source.place - double(at));
        if (source.ending == 0)
            source.heard += (source.volume - source.heard) * 0.005f;
        else if ((source.heard -= source.ending) <= 0)
            return Close(source);
        for (size_t side = 0; side < 2; side++) {
            float now = source.decoded[at * 2 + side], next = source.decoded[at * 2 + 2 + side];
            sum_[size_t(i) * 2 + side] += (now + (next - now) * part) * source.heard;
        }
        source.place += source.step;
    }
}

void Mixer::Mix(int16_t* stereo, int frames) {
    std::lock_guard lock(mutex_);
    sum_.assign(size_t(frames) * 2, 0);
    for (Source& source : sources_) Add(source, frames);
    for (Source& source : fading_) Add(source, frames);
    std::erase_if(fading_, [](const Source& source) { return !source.decoder; });
    for (size_t i = 0; i < sum_.size(); i++)
        stereo[i] = int16_t(std::clamp(sum_[i], -32768.0f, 32767.0f));
}

double Mixer::LengthOf(const Source& source) {
    // The length is kept even if the file cannot be opened; it is then 0, and the sound ends with
    // the first Skip.
    auto [length, isNew] = lengths_.try_emplace(source.clip, 0);
    if (!isNew) return length->second;
    Source whole{.file = source.file};
    Open(whole);
    if (whole.decoder)
        length->second = stb_vorbis_stream_length_in_samples(whole.decoder) / whole.step;
    Close(whole);
    return length->second;
}

void Mixer::Skip(int frames) {
    std::lock_guard lock(mutex_);
    // Here place counts output frames, as LengthOf does. Looped sources are left alone, since they
    // have no end.
    for (Source& source : sources_)
        if (source.file && !source.loop && (source.place += frames) >= LengthOf(source))
            Close(source);
}

}  // namespace morvo
