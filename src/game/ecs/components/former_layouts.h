#pragma once
#include "game/common/save_fields.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/save_version.h"

// Usually a component describes its saved fields in its own header. If older saves store them in
// another way, the description is here, because only here save_version.h is included. Half of the
// game includes the components and would have to be compiled again after each new version.
namespace game {

void AIComponent::Saved(auto& io) {
    io(state, priorityState, nextState, phase, phaseBackup, subject, subject2, subject3, subject4,
       work1, work2, work3, loopCounter, Optional(bi), Optional(bl), path);
    if (io.version() < kSaveEmptyIsNotNone) path.reset();  // there was no path
    io.Count(scripts);
    for (Command& command : scripts) io(command);
}

void MapComponent::Saved(auto& io) {
    io(width, height, sizeW, sizeH, stepX, stepZ, areaWidth, areaHeight);
    if (io.version() < kSaveAreasWithoutMarks) {
        io(areas);
    } else {
        bool present = true;
        io(present);
        io.Count(areas);
        for (Entities& row : areas) {
            io.Count(row);
            for (Entity*& area : row) io(area);
        }
    }
    io.Count(modifyStates);
    for (ModifyState& state : modifyStates) io(state);
}

void TreasureComponent::Saved(auto& io) {
    io(Short(dataId), isOpenable, Optionals(resultQueue));
    if (io.version() < kSaveEmptyIsNotNone) resultQueue.reset();  // nobody has looked
}

}  // namespace game
