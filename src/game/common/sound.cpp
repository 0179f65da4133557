/*
 * Plays music and jingles at once, but collects effects and plays at most one of them per call of
 * PlaySeFinal. PlaySe gives a request its order, and PlaySeFinal picks the highest, clears all
 * requests and remembers the time of the chosen one. The loops and ranges depend on the order of
 * the enum: music, then jingles, then effects.
 */
#include "game/common/sound.h"

#include <array>

#include "app/canvas.h"
#include "base/clock.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/view/projection.h"
#include "graphics/resource_manager.h"
#include "graphics/sound.h"

namespace game::AppData {
namespace {

// Includes the first jingle, so StopAllBGM stops 0 to 4. StopAllSe starts at that jingle, so both
// stop it.
constexpr int kBgmEnd = RESSOUND_SND_JINGLE_FANFARE_USHIRO + 1;
constexpr int kQuietMillis = 150;  // shortest pause before the same effect

struct Request {
    int order = 0;  // order of the requests in this frame; 0: not requested
    // Far enough in the past for the first request to pass. Half the minimum is used because now −
    // INT64_MIN would overflow.
    int64_t lastPlayed = INT64_MIN / 2;
};
std::array<Request, RESSOUND_END> requests;
int requestCount = 0;

Ref<SoundBase> Find(int sound) {
    ResourceManager* set = GetResourceManager(RSRES_SOUND);
    return set && sound >= 0 && sound < int(set->sound.size()) ? set->sound[sound] : nullptr;
}

SoundPlayer& Player() { return SoundPlayer::GetInstance(); }
bool IsPlaying(const Ref<SoundBase>& sound) {
    return sound && sound->GetState() == SoundBase::PLAYING;
}

}  // namespace

void PlayBgm(int bgm) {
    if (bgm == -1) return StopAllBGM();
    Ref<SoundBase> sound = Find(bgm);
    // Music that is already playing goes on and does not start again. If the new piece is not
    // loaded, the old one continues, because nothing has been stopped yet.
    if (!sound || IsPlaying(sound)) return;
    StopAllBGM();
    Player().Play(sound);
}

void StopBgm(int bgm) {
    if (auto sound = Find(bgm)) Player().Stop(sound);
}
void StopSe(int se) { StopBgm(se); }
void StopAllBGM() {
    for (int i = 0; i < kBgmEnd; i++)
        if (auto sound = Find(i); IsPlaying(sound)) Player().Stop(sound);
}
void StopAllSe() {
    for (int i = RESSOUND_SND_JINGLE_FANFARE_USHIRO; i < RESSOUND_END; i++) StopSe(i);
}

// A click is replaced by any effect that is requested after it.
void PlaySe(int se) {
    if (se < 0 || se >= RESSOUND_END) return;
    requestCount++;
    bool click = se == RESSOUND_SND_SE_CLICK_HIGH || se == RESSOUND_SND_SE_CLICK_LOW;
    // A click before KIRAN1 has order 1 and KIRAN1 has 2, so KIRAN1 is played. A click that comes
    // third still gets 1 and loses to the second request.
    requests[se].order = click ? 1 : requestCount;
}

void PlaySe(int se, const Entity& entity) {
    if (IsInOffscreen(&entity)) PlaySe(se);
}

void PlayJingle(int jingle) {
    if (auto sound = Find(jingle)) Player().PlayJingle(sound);
}

void PlaySeFinal() {
    int64_t now = Clock::ElapsedMs();
    int latest = -1, latestOrder = 0;
    for (int se = 0; se < RESSOUND_END; se++) {
        // The order is cleared even if the effect is skipped below, so a request is dropped and
        // not played in a later frame.
        int order = std::exchange(requests[se].order, 0);
        // After an effect at 1000 ms, the same one is refused up to 1150 and accepted from 1151.
        // Another effect of this frame can then be chosen.
        if (order == 0 || now - requests[se].lastPlayed <= kQuietMillis) continue;
        // If two orders are equal, the effect with the higher number wins.
        if (order >= latestOrder) latest = se, latestOrder = order;
    }
    // Numbering has to start again for the next frame, so that its orders are compared only with
    // each other.
    requestCount = 0;
    if (latest == -1) return;
    requests[latest].lastPlayed = now;
    if (auto sound = Find(latest)) Player().Play(sound);
}

void ChackTouchSound() {
    constexpr int kTouchKeys = KEY_SELECT | KEY_USER1 | KEY_USER1 << 1 | KEY_USER1 << 2 |
                               KEY_USER1 << 3 | KEY_USER1 << 4 | KEY_USER6;
    if (Canvas::GetInstance().CheckKeyState(kTouchKeys)) PlaySe(RESSOUND_SND_SE_CLICK_LOW);
}

}  // namespace game::AppData
