/*
 * Clears the "new" mark throughout the given tables, walking ids from 0 and skipping those without
 * a record.
 */
#include "game/data/news.h"

#include "game/data/table.h"

namespace game {

void AppData::DeleteNew(std::initializer_list<BaseTable*> tables) {
    for (BaseTable* table : tables)
        for (int id = 0; id < table->size(); id++)
            if (BaseData* record = table->Find(id)) record->ClearNew();
}

}  // namespace game
