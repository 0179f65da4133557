#pragma once
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
struct JobData;

// Drawing of the facts about one person. `frame` animates the figure.

// The parts of a parameter to show.
enum ParameterDisplayOption {
    PARAM_VALUE = 1,
    PARAM_MAX_VALUE = 2,
    PARAM_LEVEL = 4,
    PARAM_EXP = 8
};
void DrawResidentParam(morvo::Graphics& g, Entity& resident, int paramId, int x, int y, int option);
void DrawResidentStatusBox(morvo::Graphics& g, Entity& resident, int x, int y, int option);
void DrawResidentParamBox(morvo::Graphics& g, Entity& resident, int x, int y, int option);
void DrawResidentExplainBox(morvo::Graphics& g, const Entity& resident, int x, int y);

struct ResidentBox {
    int frame = 0;
    bool dispNew = false;  // marks a new job, which is no longer new after that
    bool regist = false;   // the character for friends
};
void DrawResidentBox(morvo::Graphics& g, Entity& resident, int x, int y, const ResidentBox& box);
// For the top and the lower left corner of windows about a person.
// Town, name and job. Candidates have no town yet.
void DrawResidentLine(morvo::Graphics& g, const Entity& resident, const Entity* town);
void DrawResidentLine(morvo::Graphics& g, const Entity& resident);
void DrawResidentInCorner(morvo::Graphics& g, const Entity& resident, int frame);
void DrawLife(morvo::Graphics& g, Entity& resident, int x, int y, int frame);
void DrawEquipSlotMini(morvo::Graphics& g, int x, int y, const Entity& resident);

void DrawUnderCaption(morvo::Graphics& g, std::string_view text);  // at the lower edge of the view
void DrawRequestButton(morvo::Graphics& g, std::string_view text, int x, int y);  // only a picture
void DrawFindingJob(morvo::Graphics& g, const JobData& job, int x, int y, int frame,
                    bool isNew = true);

// Moves a picture up and down by one pixel: 0 or 1, for ten frames each.
inline int Bob(int frame) { return frame / 10 % 2; }

}  // namespace game
