#pragma once
#include "game/game.h"

// Music and sound effects. The forms request effects during the update. Then the last request of
// the frame is played.
namespace game {
class Entity;
}
namespace game::AppData {

enum Sound {
    RESSOUND_SND_BGM_MAIN = 0,
    RESSOUND_SND_BGM_TITLE,
    RESSOUND_SND_BGM_BATTLE,
    RESSOUND_SND_BGM_MELANCHOLIC,
    RESSOUND_SND_JINGLE_FANFARE_USHIRO,
    RESSOUND_SND_JINGLE_SAD,
    RESSOUND_SND_JINGLE_HAPPY,
    RESSOUND_SND_JINGLE_FANFARE_MAE,
    RESSOUND_SND_JINGLE_BATTLEINTRO,
    RESSOUND_SND_SE_BIRD_OH,
    RESSOUND_SND_SE_LVUP,
    RESSOUND_SND_SE_KIRAN2,
    RESSOUND_SND_SE_CAPSTONE_B_HP,
    RESSOUND_SND_SE_KIRAN1,
    RESSOUND_SND_SE_TEKKYO,
    RESSOUND_SND_SE_DECIDE,
    RESSOUND_SND_SE_HEAL,
    RESSOUND_SND_SE_1_DO_SP,
    RESSOUND_SND_SE_MISS,
    RESSOUND_SND_SE_SECCHI,
    RESSOUND_SND_SE_BU,
    RESSOUND_SND_SE_WAVE,
    RESSOUND_SND_SE_CLICK_HIGH,
    RESSOUND_SND_SE_CLICK_LOW,
    RESSOUND_SND_SE_BTL_ARROW,
    RESSOUND_SND_SE_BTL_SLASH,
    RESSOUND_SND_SE_BTL_ATTACK_ENEMY,
    RESSOUND_SND_SE_BTL_CRITICAL,
    RESSOUND_SND_SE_BTL_MAGIC,
    RESSOUND_SND_SE_BTL_RUNAWAY,
    RESSOUND_SND_SE_BTL_GUARD,
    RESSOUND_END,
    RESSOUND_SND_SE01 = RESSOUND_SND_SE_KIRAN1,
};

void PlayBgm(int bgm);  // -1: silence
void StopBgm(int bgm);
void StopSe(int se);
void StopAllBGM();
void StopAllSe();

void PlaySe(int se);
void PlaySe(int se, const Entity& entity);  // only if the entity is visible
void PlayJingle(int jingle);                // the music pauses until it has ended
void PlaySeFinal();                         // once per frame, after the update of the forms
void ChackTouchSound();                     // plays a click when a touch area is pressed

}  // namespace game::AppData
