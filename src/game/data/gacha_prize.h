/*
 * Identifies a gacha prize by table, record id and rank, and looks its record up on request
 * instead of holding a pointer.
 */
#pragma once
#include <string>

#include "game/data/data.h"
#include "game/data/gacha_data.h"

namespace game {

struct GachaPrize {
    // Rank numbers index RANK_ALPHABETS, so both lists must keep the same order.
    enum { RANK_F, RANK_E, RANK_D, RANK_C, RANK_B, RANK_A, RANK_S, RANK_END };
    static constexpr const char* RANK_ALPHABETS[] = {"F", "E", "D", "C", "B", "A", "S"};

    int DataType = 0, DataId = 0, Rank = 0;
    bool operator==(const GachaPrize&) const = default;

    // T must be the record class of the prize's table.
    template <class T>
    T* GetData() const {
        return static_cast<T*>((*Data::GetData(DataType))[DataId]);
    }
    std::string GetName() const;
    static const char* GetTypeName(GachaType type);
};

}  // namespace game
