#pragma once
#include "game/common/save_fields.h"
#include "game/data/traits.h"

namespace game {
class BaseData;
struct EquipData;
struct ItemData;

// Goods. They can be a record of any table.
struct ProductComponent {
    int dataType = 0;
    int dataId = 0;

    BaseData* GetData() const;  // null: there is no such record
    template <class T>
    T* GetData() const {
        return dynamic_cast<T*>(GetData());
    }
    // Null if it is another kind of record.
    ItemData* itemData() const;
    EquipData* equipData() const;
    std::string name() const;
    int GetPrice(SellTarget target) const;

    void Saved(auto& io) { io(Byte(dataType), Short(dataId)); }
};

}  // namespace game
