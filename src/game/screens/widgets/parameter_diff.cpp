/*
 * Shows in a popup what a change of equipment does to the parameters, as icons with signed
 * numbers. They do not fit at once, so two pages take turns, driven by the caller's frame.
 */
#include "game/screens/widgets/parameter_diff.h"

#include <algorithm>
#include <vector>

#include "game/common/colors.h"
#include "game/data/equip_data.h"
#include "game/data/param.h"
#include "game/view/assistant.h"
#include "game/view/icons.h"
#include "graphics/graphics.h"

namespace game {

// Zero is handled apart, because the format would write "+0".
std::string Signed(int number) { return number == 0 ? "0" : fmt::format("{:+}", number); }

static void DrawParameterDiff(Graphics& g, int x, int y, int id, int diff) {
    DrawParameterIcon(g, x, y, id);
    g.DrawString(Signed(diff), x + 36, y + 1, Graphics::ANCHOR_RIGHT,
                 diff > 0   ? AppData::ColorBlue
                 : diff < 0 ? AppData::ColorRed
                            : AppData::ColorBlack);
}

void DrawParameterDiffPopup(Graphics& g, int frame, const EquipData* worn, const EquipData* next,
                            Entity* who) {
    static const std::vector<int> kPages[] = {
        {Param::HP, Param::MP, Param::Energy, Param::Attack, Param::Defense, Param::Agility,
         Param::Luck},
        {Param::Intelligence, Param::Dexterity, Param::Gathering, Param::Movement, Param::Love}};
    constexpr int kTurn = 40, kFirstRow = 3, kStepX = 37, kStepY = 15;
    DrawAssistPopup(g, frame, [&](Graphics& panel, int x, int y) {
        panel.PushFont(10);
        int place = 0;
        // Frames 0 to 39 show the first page, 40 to 79 the second, then it starts over.
        for (int id : kPages[frame / kTurn % 2]) {
            // Three places go in the upper row and all others in the lower: place 2 is row 0,
            // column 2, and place 6 is row 1, column 3.
            int row = place / kFirstRow ? 1 : 0, column = place - row * kFirstRow;
            DrawParameterDiff(panel, x + 3 + kStepX * column, y + 2 + kStepY * row, id,
                              EquipData::Diff(worn, next, id, who));
            place++;
        }
        panel.PopFont();
    });
}

}  // namespace game
