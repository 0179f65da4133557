#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class FighterSystem;

// Bars for health, magic and the time to the next blow.
struct FighterCondition {
    int health, magic;   // percent
    int agility, gauge;  // in updates until the next blow
};
void DrawFighterGauges(morvo::Graphics& g, int x, int y, const FighterCondition& fighter);

// Gauges and marks of all fighters of a team battle. `atFirst` also shows ranks and suitable
// ground.
void DrawFighterMarks(morvo::Graphics& g, const FighterSystem& fighters, int frame, bool atFirst);
// Fighters on ground that suits their weapon glow.
void InsertFighterAuras(const FighterSystem& fighters, int frame);

}  // namespace game
