/*
 * Describes one kind of material, tying its type to a Param id and its images to where it is
 * shown.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct MaterialData : BaseData {
    // The values double as Param ids, since GetParamId returns type unchanged: 4 is Param::Iron,
    // and TYPE_STONE shares 3 with Param::Food.
    enum Type : int {
        TYPE_GRASS = 1,
        TYPE_WOOD,
        TYPE_STONE,
        TYPE_IRON,
        TYPE_MAGIC_STONE,
        TYPE_STAMINA,
        TYPE_TREASURE,
        TYPE_ITEM,
        TYPE_EGG,
    };

    // Columns
    std::string name;
    int type = 0, res = 0;
    Ints imgs;
    int seb = 0, groupId = 0;

    int GetParamId() const { return type; }
    int GetDropImgId() const { return imgs[0]; }  // on the ground or carried
    int GetWarehouseImgId() const { return imgs[1]; }
};

}  // namespace game
