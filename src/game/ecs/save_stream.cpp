/*
 * Links the save streams to the world and to the log: drafts pass through the entity manager, ids
 * are looked up in the reader's world, and damaged saves end in an IllegalFileException.
 */
#include "game/ecs/save_stream.h"

#include "base/errors.h"
#include "base/log.h"
#include "game/ecs/save_version.h"
#include "game/ecs/world.h"

namespace game {

int SaveWriter::version() { return AppData::LAST_SAVEDATA_VERSION; }

void SaveWriter::Drafts(const Entities& entities) { EntityManager::WriteEntities(*this, entities); }
void SaveReader::Drafts(Entities& entities) {
    entities = references_.entityManager().ReadEntities(*this, true);
}

// Only logs; the cut value is written all the same.
void SaveWriter::TellCut(int value) {
    Log::Error(fmt::format("{} is too large for its place in a save", value));
}

void SaveReader::Expect(bool holds, const char* otherwise) {
    if (!holds) throw IllegalFileException(otherwise);
}
void SaveReader::NoneYet(const char* what) {
    // The writer puts a 0 here, so another number announces items that cannot be read.
    if (Next<int32_t>() != 0) throw IllegalFileException(fmt::format("{} are unknown yet", what));
}

Entity* SaveReader::FindEntity(int64_t id) const { return references_.GetEntity(id); }

}  // namespace game
