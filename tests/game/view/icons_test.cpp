/*
 * Checks that the records of the game tables lead to a visible picture. IconOf turns a record into
 * a sprite set, an image and a cell of that image, and HasPicture looks at the pixels of the cell.
 * The Stage has to exist first because it loads the sprites.
 */
#include "game/view/icons.h"

#include <algorithm>

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/data/trophy_data.h"
#include "game/data/valuable_data.h"
#include "game/fixture/stage.h"
#include "game/view/sprites.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"

using namespace game;

namespace {

bool HasPicture(const IconCell& icon) {
    const auto& sheet = Sprites(AppData::ResourceSet(icon.set)).GetImage(icon.image);
    // u and v count whole cells, so with u = 3 and w = 24 the sheet must be at least 96 wide. This
    // also keeps the read below inside the sheet.
    if ((icon.u + 1) * icon.w > sheet->GetWidth() || (icon.v + 1) * icon.h > sheet->GetHeight())
        return false;
    auto pixels = sheet->GetARGBPixels(icon.u * icon.w, icon.v * icon.h, icon.w, icon.h);
    // A single pixel that is not zero is enough; a cell of zeros counts as no picture.
    return std::ranges::any_of(pixels, [](auto pixel) { return pixel != 0; });
}

}  // namespace

TEST_CASE("everything that a player can own has an icon") {
    Stage stage;
    auto look = [](const auto& table) {
        for (const auto& record : table) {
            CAPTURE(record.name);
            CHECK(HasPicture(IconOf(record)));
        }
    };
    for (const EquipData& equip : Data::equipData) {
        CAPTURE(equip.name);
        if (!equip.Check(EquipData::FLAG_EMPTY)) CHECK(HasPicture(IconOf(equip)));
    }
    look(Data::itemData);
    look(Data::skillData);
    look(Data::valuableData);
    look(Data::researchData);
    look(Data::trophyData);
    for (const MapChipData& chip : Data::mapChipData) {
        CAPTURE(chip.name);
        if (chip.Check(MapChipData::FLAG_PLACABLE)) CHECK(HasPicture(IconOf(chip)));
    }
}
