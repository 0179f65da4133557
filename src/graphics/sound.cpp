#include "graphics/sound.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
Ref<SoundBase> SoundBase::Load(const std::string&) { return {}; }
SoundBase::~SoundBase() {}
void SoundBase::SetLoop(int) {}
int SoundBase::GetState() const { return {}; }
void SoundBase::Dispose() {}
SoundPlayer& SoundPlayer::GetInstance() {
    static SoundPlayer x;
    return x;
}
void SoundPlayer::Play(const Ref<SoundBase>&) {}
void SoundPlayer::Stop(const Ref<SoundBase>&) {}
void SoundPlayer::StopAll() {}
void SoundPlayer::PlayJingle(const Ref<SoundBase>&) {}
void SoundPlayer::UpdateJingle() {}
void SoundPlayer::Suspend() {}
void SoundPlayer::Resume() {}
void SoundPlayer::SetVolume(int, int) {}
int SoundPlayer::GetVolume(int) const { return {}; }
void SoundPlayer::SetMute(int, bool) {}
bool SoundPlayer::IsMute(int) const { return {}; }
void SoundPlayer::ReflectVolumeAndMute() {}
}  // namespace morvo
