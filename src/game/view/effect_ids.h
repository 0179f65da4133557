#pragma once

// Numbers of effects. Each stands for a sprite that animates the effect and for the picture with
// the same number.
namespace game::EffectIds {

enum : int {
    ATTACK_HIT_01 = 1,
    ATTACK_HIT_02 = 2,
    SMOKE = 6,
    ATTACK_HIT_07 = 7,
    PUFF = 13,  // somebody or something appears or vanishes
    EXCLAMATION = 14,
    FIREWORK_00 = 15,
    FIREWORK_01 = 16,
    PIYOPIYO = 17,
    ATTACK_HIT_03 = 18,
    SWEAT = 19,
    FIRE_HIT = 20,
    ICE_HIT = 21,
    THUNDER_HIT = 22,
    GROUND_DIG = 23,
    TORCH_FLAME = 24,
    GRASS_MOW = 25,
    EXPLOSION = 26,
    KIRAKIRA = 32,
    LEVEL_UP = 33,
    GET_COIN = 35,
    LEVEL_UP_LARGE = 36,
    WATER_SPLASH = 39,
    DESTROY = 40,
    MONSTER_AURA = 45,
};

// Most effects use the same sprite with different pictures.
constexpr int SebId(int effectId) {
    switch (effectId) {
        case PIYOPIYO:
        case SWEAT:
        case TORCH_FLAME:
        case GET_COIN:
            return effectId;
    }
    return 0;
}

}  // namespace game::EffectIds
