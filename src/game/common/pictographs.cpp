/*
 * Fills the text layout with icons from two tables, so that a text can name an icon by its key. A
 * row of the first table covers consecutive frames of one animation, and the second table adds the
 * digits 0 to 9 for each family of numbers. The animations are looked up in the resource sets at
 * the time of the call.
 */
#include "game/common/pictographs.h"

#include <vector>

#include "game/common/resource_sets.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"

namespace game::AppData {
namespace {

struct Pictographs {
    // The key at position i shows frame + i. For example, "attack" is at position 3 of a row that
    // starts at frame 10, so it shows frame 13.
    int set, seb, frame;  // of the first icon
    int wait, x, y, margin;
    std::vector<const char*> keys;
};
// The order of the keys must follow the frames of the animation. A key inserted in the middle
// moves all later keys of its row to the next frame.
const Pictographs kPictographs[] = {
    {RSRES_COM, RESCOM_SEB_COIN_MINI, 0, 0, 0, 1, 0, {"money"}},
    {RSRES_COM,
     RESCOM_SEB_POINTS,
     1,
     1,
     0,
     1,
     0,
     {"grass", "wood", "food", "iron", "magic", "stamina", "treasure", "item", "ticket0", "ticket1",
      "ticket2", "ticket3", "ticket4", "egg"}},
    {RSRES_GAME,
     RESGAME_SEB_PARAMETERS,
     10,
     1,
     0,
     1,
     0,
     {"hp", "mp", "energy", "attack", "defense", "agility", "luck", "pocket_money", "intelligence",
      "dexterity", "gathering", "movement", "love"}},
    {RSRES_COM, RESCOM_SEB_COINS, 0, 1, 2, 1, -2, {"coin_copper", "coin_silver", "coin_gold"}},
    {RSRES_COM, RESCOM_SEB_LOCK, 0, 1, -1, -3, 2, {"lock"}},
};
// The digit is appended to the family and is also the frame, so "num_blue_7" shows frame 7.
constexpr struct {
    const char* family;
    int seb;
} kDigits[] = {{"num_blue_", RESCOM_SEB_NUM_BLUE}, {"num_m_02_", RESCOM_SEB_NUM_M_02}};

}  // namespace

void AddPictographs() {
    Graphics::SetAutoTextLayout(true);
    // The set is used without a check for null, so it has to be loaded by now.
    auto seb = [](int set, int id) { return GetResourceManager(set)->seb[id]; };
    for (const Pictographs& p : kPictographs)
        for (int i = 0; i < int(p.keys.size()); i++)
            TextLayout::AddPictograph(p.keys[i], seb(p.set, p.seb), p.frame + i, p.wait, p.x, p.y,
                                      p.margin);
    for (auto [family, id] : kDigits)
        for (int digit = 0; digit < 10; digit++)
            TextLayout::AddPictograph(family + std::to_string(digit), seb(RSRES_COM, id), digit, 1,
                                      2, 1, -2);
}

}  // namespace game::AppData
