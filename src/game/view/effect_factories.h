#pragma once
#include <string>

#include "game/common/resource_sets.h"
#include "game/ecs/spot.h"

namespace game {
class Entity;

struct NewEffect {
    Spot at;
    int type = 0;  // EffectComponent::TYPE_…
    int value1 = 0, value2 = 0;
    int res = AppData::RSRES_EFFECT;
    int seb = 0;
    int img = -1;
    bool depth = false;  // in the world; else in front of it
    bool loop = false;
    bool anim = false;
    int frame = 0;
    int maxFrame = 0;  // 0: the length of its sprite
    Entity* parent = nullptr;
    int scale = 100;
};

struct NewGauge {
    int type = 0;  // GaugeComponent::TYPE_…
    int from = 0, to = 0, most = 0;
    int img = 0;
    int maxFrame = 0;
    int flag = 0;
    int option = 0, option2 = 0;
};

struct NewButton {
    int x = 0, y = 0;
    int res = AppData::RSRES_GAME2;
    int seb = 0, frame = 0;
    int id = 0, value = 0;
    bool dynamic = false;
    bool autoDestroy = false;
    int scale = 100;
    std::string text = {};
    int textOffsetX = 0, textOffsetY = 0;
    Entity* parent = nullptr;
    int offsetX = 0, offsetY = 0;
    bool uniqueValue = false;  // replaces another button with the same value
};

struct NewGadget {
    int res = 0, seb = 0, frame = 0;
    bool anim = false;
    Vector3 offset;
};

}  // namespace game
