/*
 * Loads sounds and shares the sources of the host among them. ports_ holds the sound on each
 * source, and playing_ lists the repeated ones, whose volume follows later changes. Play finds or
 * takes a source, and StopSound clears both places. A jingle sets the music volume to 0 and keeps
 * the old one in musicVolume_ until UpdateJingle, called regularly, sees that the jingle and the
 * wait are over.
 */
#include "graphics/sound.h"

#include <algorithm>

#include "graphics/renderer.h"

namespace morvo {

Ref<SoundBase> SoundBase::Load(const std::string& path) {
    auto sound = std::make_shared<SoundBase>();
    size_t slash = path.find_last_of('/'), dot = path.find_last_of('.');
    // A dot counts only after the last slash: "a.b/title" stays whole, while "a/title.ogg" becomes
    // "a/title".
    bool hasExtension = dot != path.npos && (slash == path.npos || dot > slash);
    if (SoundOutput* output = SoundPlayer::GetInstance().output_)
        sound->clip_ = output->Load(hasExtension ? path.substr(0, dot) : path);
    return sound;
}

SoundBase::~SoundBase() {
    SoundOutput* output = SoundPlayer::GetInstance().output_;
    if (clip_ && output) output->Free(clip_);
}

void SoundBase::SetLoop(int count) {
    loop_ = count;
    SoundPlayer& player = SoundPlayer::GetInstance();
    if (int source = player.FindSource(*this); source >= 0)
        player.output_->SetLoop(source, count != 0);
}

int SoundBase::GetState() const {
    if (!clip_) return NO_DATA;
    const SoundPlayer& player = SoundPlayer::GetInstance();
    int source = player.FindSource(*this);
    // A sound that has ended or was never started also counts as PAUSED.
    return source >= 0 && player.output_->IsPlaying(source) ? PLAYING : PAUSED;
}

void SoundBase::Dispose() {
    SoundPlayer& player = SoundPlayer::GetInstance();
    // The source must stop before its clip is freed. Setting clip_ to 0 afterwards keeps the
    // destructor from freeing it again and makes Play ignore the sound.
    player.StopSound(*this);
    if (clip_ && player.output_) player.output_->Free(clip_);
    clip_ = 0;
    type_ = 0;
}

SoundPlayer& SoundPlayer::GetInstance() {
    // Never destroyed, because sounds may use it until the program ends.
    static SoundPlayer& player = *new SoundPlayer;
    return player;
}

void SoundPlayer::Init(SoundOutput& output) {
    Shutdown();
    GetInstance().output_ = &output;
}

void SoundPlayer::Shutdown() {
    // Stopping needs output_, so it comes before the reset, which also returns volumes, mutes and
    // ports to their defaults.
    GetInstance().StopAll();
    GetInstance() = SoundPlayer();
}

// Returns -1 if the sound has no source. Ports are filled only while output_ is set, so callers
// may use output_ unchecked after a result of 0 or more.
int SoundPlayer::FindSource(const SoundBase& sound) const {
    for (int i = 0; i < SoundOutput::sources; i++)
        if (ports_[i].get() == &sound) return i;
    return -1;
}

int SoundPlayer::TakeSource(int priority) {
    for (int i = 0; i < SoundOutput::sources; i++)
        if (ports_[i] && !output_->IsPlaying(i)) ports_[i].reset();
    for (int i = 0; i < portMax_; i++)
        if (!ports_[i]) return i;
    // All ports are taken here. The least important sound gives way, but only if its priority is
    // not above the new one: a Low sound can replace only another Low one.
    for (int least = 0; least <= priority; least++)
        for (int i = 0; i < portMax_; i++)
            if (ports_[i]->priority_ == least) return i;
    return -1;
}

void SoundPlayer::SetPortMax(int max) {
    portMax_ = std::clamp<int>(max, 0, SoundOutput::sources);
    // The copy keeps the sound alive while StopSound empties its port.
    for (int i = portMax_; i < SoundOutput::sources; i++)
        if (auto sound = ports_[i]) StopSound(*sound);
}

float SoundPlayer::Loudness(const SoundBase& sound) const {
    auto type = size_t(sound.type_);
    return mute_[type] || suspended_ ? 0 : float(volume_[type] * master_[type]) / 255;
}

void SoundPlayer::Suspend() {
    if (!std::exchange(suspended_, true)) ReflectVolumeAndMute();
}
void SoundPlayer::Resume() {
    if (std::exchange(suspended_, false)) ReflectVolumeAndMute();
}

void SoundPlayer::Play(const Ref<SoundBase>& sound) {
    if (!sound || !sound->clip_ || !output_) return;
    int source = FindSource(*sound);
    if (source < 0 || !output_->IsPlaying(source)) {
        // Removes an old entry from playing_, so that a sound is never listed twice.
        StopSound(*sound);
        // A muted effect takes no source, but muted music does, so that it can be heard once the
        // mute ends.
        if (sound->type_ == TYPE_SE && mute_[TYPE_SE]) return;
        sound->priority_ = sound->loop_               ? SoundBase::High
                           : sound->type_ == TYPE_BGM ? SoundBase::Normal
                                                      : SoundBase::Low;
        source = TakeSource(sound->priority_);
        if (source < 0) return;
        ports_[source] = sound;
        if (sound->loop_) playing_.push_back(sound);
    }
    output_->Play(source, sound->clip_, sound->loop_ != 0, Loudness(*sound));
}

void SoundPlayer::Stop(const Ref<SoundBase>& sound) {
    if (sound) StopSound(*sound);
}

void SoundPlayer::StopSound(SoundBase& sound) {
    if (int source = FindSource(sound); source >= 0) {
        output_->Stop(source);
        ports_[source].reset();
    }
    std::erase_if(playing_, [&](const auto& other) { return other.get() == &sound; });
}

void SoundPlayer::StopAll() {
    // StopSound erases from playing_, which would break a loop over that list, so the loop runs
    // over a moved copy.
    for (auto playing = std::move(playing_); const auto& sound : playing) StopSound(*sound);
    playing_.clear();
}

void SoundPlayer::ApplyVolume(int type) {
    // A repeated sound may have lost its source to another one in TakeSource.
    for (const auto& sound : playing_)
        if (int source = FindSource(*sound); sound->type_ == type && source >= 0)
            output_->SetVolume(source, Loudness(*sound));
}
void SoundPlayer::SetVolume(int type, int volume) {
    // During a jingle, the new volume of the music is used later.
    bool waits = type == TYPE_BGM && musicVolume_ >= 0;
    (waits ? musicVolume_ : volume_.at(size_t(type))) = volume;
    ApplyVolume(type);
}
void SoundPlayer::SetMute(int type, bool mute) {
    mute_.at(size_t(type)) = mute;
    ApplyVolume(type);
}
void SoundPlayer::SetMasterVolume(int type, int volume) {
    master_.at(size_t(type)) = std::clamp(volume, 0, 1);
    ApplyVolume(type);
}
void SoundPlayer::ReflectVolumeAndMute() {
    ApplyVolume(TYPE_BGM);
    ApplyVolume(TYPE_SE);
}

void SoundPlayer::PlayJingle(const Ref<SoundBase>& sound) {
    if (!sound && jingle_) StopSound(*jingle_);
    SetJingle(sound);
    if (sound) Play(sound);
}

void SoundPlayer::SetJingle(const Ref<SoundBase>& sound, int wait) {
    jingle_ = sound;
    jingleEnd_ = -1;
    jingleWait_ = wait;
    if (sound) {
        // If a second jingle follows the first, the stored volume stays; otherwise the 0 of the
        // first would be stored.
        if (musicVolume_ < 0) musicVolume_ = std::exchange(volume_[TYPE_BGM], 0);
        ApplyVolume(TYPE_BGM);
    } else if (int volume = std::exchange(musicVolume_, -1); volume >= 0) {
        // musicVolume_ is already -1 here. Otherwise SetVolume would store the volume again
        // instead of using it.
        SetVolume(TYPE_BGM, volume);
    }
}

void SoundPlayer::UpdateJingle() {
    if (musicVolume_ < 0) return;
    int64_t now = Renderer::Now();
    if (jingle_ && jingle_->GetState() == SoundBase::PLAYING) return;
    // The end is noted once; after that musicVolume_ alone shows that the wait still runs. The
    // default wait of 20 gives 20 * 50 = 1000.
    if (jingle_) jingle_.reset(), jingleEnd_ = now;
    if (now - jingleEnd_ >= jingleWait_ * 50) PlayJingle(nullptr);
}

}  // namespace morvo
