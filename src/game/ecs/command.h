#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>
#include <stdexcept>

#include "game/game.h"

namespace game {

// Commands for characters. They are carried out one after the other. Ai::kOps (ops.h) defines each
// of them.
enum Scr : int {
    SCR_MOVE = 0,
    SCR_MOVE_ROUTE = 2,
    SCR_ROTATE = 4,
    SCR_STATE,
    SCR_REMOVE,
    SCR_WAIT,
    SCR_ACTION,
    SCR_FUKIDASHI,
    SCR_QUEUE,
    SCR_FLAG_ON,
    SCR_FLAG_OFF,
    SCR_RETURN,
    SCR_VISIT_ACITON,
    SCR_RETURN_QUEUE,
    SCR_SLEEP,
    SCR_WAKE_UP,
    SCR_GATHER,
    SCR_CHANGE_ANIME,
    SCR_PICK_UP,
    SCR_DROP_OFF,
    SCR_LIFT,
    SCR_PHASE,
    SCR_MOVE_ATTACK_ROUTE,
    SCR_CLIMB,
    SCR_EXP,
    SCR_FADE_IN,
    SCR_FADE_OUT,
    SCR_SKILL,
    SCR_EQUIP_EXP,
    SCR_FLY,
    SCR_PLAY_ANIME,
    SCR_END,
};

// An opcode and its fields. Some fields count while the command runs. Commands are saved, so the
// order of the fields must not change.
struct Command {
    static constexpr int kMost = 8;
    std::array<int32_t, kMost> w{};
    int n = 0;

    Command() = default;
    Command(std::initializer_list<int32_t> words) : n(int(words.size())) {
        std::copy(words.begin(), words.end(), w.begin());
    }
    int code() const { return w[0]; }
    bool Is(int scr, int first) const { return w[0] == scr && w[1] == first; }
    bool operator==(const Command&) const = default;

    void Saved(auto& io) {
        bool missing = false;
        io(missing, n);
        if (n < 0 || n > kMost) throw std::out_of_range("a command is too long");
        for (int i = 0; i < n; i++) io(w[i]);
    }
};

}  // namespace game
