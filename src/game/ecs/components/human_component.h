#pragma once
#include <cstdint>
#include <span>
#include <string>

#include "base/list.h"
#include "game/common/save_fields.h"
#include "game/ecs/layer_list.h"
#include "game/game.h"

namespace game {
struct JobData;
struct JobGroupData;

// A person: looks, name, job and flags.
struct HumanComponent {
    enum State : int;  // ecs/components/human_states.h
    static const std::span<const char* const> STATE_NAMES;

    enum Flag : int {
        FLAG_NO_ROUTE = 0x1,
        FLAG_EXPLORED_ROUND = 0x2,
        FLAG_HORSE = 0x4,
        FLAG_SWEAT = 0x8,
        FLAG_LOOKOUT = 0x10,
        FLAG_HEIGHT_NO_EFFECT = 0x20,
        FLAG_CART = 0x40,
        FLAG_POW = 0x80,
        FLAG_FARMING = 0x100,
        FLAG_RECOVERY = 0x200,
        FLAG_TENT = 0x400,
        FLAG_SLEEPY = 0x800,
        FLAG_CONQUEST = 0x1000,
        FLAG_EXPLORE_SUSPENDED = 0x2000,
        FLAG_DASH = 0x8000,
        FLAG_DISPATCH = 0x10000,
        FLAG_RECALL = 0x20000,
        FLAG_FAVORITE = 0x40000,
        FLAG_MASTER = 0x80000,
        FLAG_SURVEY = 0x100000,
        FLAG_DASH_ALWAYS = 0x200000,
        FLAG_RAID = 0x400000,
    };
    static const char* const FLAG_NAMES[23];   // index: number of the bit
    static const char* const FLAG_OMMITS[23];  // one character each

    enum : int {
        IMG_SHADOW,
        IMG_BODY,
        IMG_FOOT,
        IMG_SHOES,
        IMG_FACE,
        IMG_MOUTH,
        IMG_EYE,
        IMG_HAIR,
        IMG_HAT,
        IMG_ACCESSARY,
        IMG_HAND,
        IMG_WEAPON,
        IMG_SHIELD,
        IMG_LIFT,
        IMG_FURNITURE,
        IMG_VEHICLE,
        IMG_GADGET,
        IMG_END,
    };

    int flag = 0;
    int awakeTimer = 0;                // updates until the person can sleep
    int targetXi_ = 0, targetYi_ = 0;  // target of the current action
    List<int> imgIds;                  // index: IMG_…; below 0: not drawn
    // Layers of the current animation, seen from the front (right, down) and from behind.
    LayerList frontResIds, frontImgIds, backResIds, backImgIds;
    int animType = 0;  // only for drawing
    std::string name;
    int gender = 0;
    int jobId = 0;
    int explorerId = -1;  // while exploring
    int dispatchXi = 0, dispatchYi = 0;
    int explorerCount = 0;
    int64_t staffId = -1;  // the workplace, and its cell
    int assignedXi = 0, assignedYi = 0;

    bool Check(int bits) const { return flag & bits; }  // any of these
    void FlagOn(int bits) { flag |= bits; }
    void FlagOff(int bits) { flag &= ~bits; }
    bool IsDontSleep() const { return awakeTimer > 0; }
    bool isFavorite() const { return Check(FLAG_FAVORITE); }
    JobData& job() const;
    JobGroupData* jobGroup() const;

    void Saved(auto& io) {
        io(flag, targetXi_, targetYi_, ShortList(imgIds), ByteList(frontResIds),
           ShortList(frontImgIds), ByteList(backResIds), ShortList(backImgIds), name, gender, jobId,
           explorerId, dispatchXi, dispatchYi, explorerCount, staffId, assignedXi, assignedYi,
           awakeTimer);
    }
};

}  // namespace game
