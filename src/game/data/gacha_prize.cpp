/*
 * Gives the display names of a lottery prize and of a lottery type, with an empty string for those
 * without one.
 */
#include "game/data/gacha_prize.h"

#include "game/data/traits.h"

namespace game {

std::string GachaPrize::GetName() const {
    switch (DataType) {
        case DataTypes::Job:
        case DataTypes::Equip:
        case DataTypes::MapChip:
        case DataTypes::Item:
            // The cast throws std::bad_cast if the row has no IName base.
            return dynamic_cast<IName&>(Data::GetData(DataType)->Get(DataId)).name;
        default:
            return "";
    }
}

const char* GachaPrize::GetTypeName(GachaType type) {
    static constexpr const char* kNames[] = {"職業", "装備", "施設", "アイテム", "フレンドガチャ"};
    // Follows the order of GachaType.
    return size_t(type) < std::size(kNames) ? kNames[size_t(type)] : "";
}

}  // namespace game
