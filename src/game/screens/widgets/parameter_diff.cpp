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

std::string Signed(int number) { return number == 0 ? "0" : fmt::format("{:+}", number); }

void DrawParameterDiffPopup(Graphics& g, int frame, const EquipData* worn, const EquipData* next,
                            Entity* who) {
    constexpr int kIds[] = {Param::HP,        Param::MP,           Param::Energy,
                            Param::Attack,    Param::Defense,      Param::Agility,
                            Param::Luck,      Param::Intelligence, Param::Dexterity,
                            Param::Gathering, Param::Movement,     Param::Love};
    constexpr int kTurn = 40, kPerPage = 4, kStep = 39;
    std::vector<std::pair<int, int>> changes;
    for (int id : kIds)
        if (int diff = EquipData::Diff(worn, next, id, who)) changes.push_back({id, diff});
    int pages = (int(changes.size()) + kPerPage - 1) / kPerPage;
    int first = pages > 0 ? frame / kTurn % pages * kPerPage : 0;
    DrawAssistPopup(g, frame, [&](Graphics& panel, int x, int y) {
        panel.PushFont(10);
        if (const EquipData* named = next ? next : worn)
            panel.DrawString(named->name, x + 5, y + 3, kTopLeft, AppData::ColorBrown);
        for (int i = first; i < std::min(first + kPerPage, int(changes.size())); i++) {
            auto [id, diff] = changes[i];
            int left = x + 5 + kStep * (i - first), top = y + 18;
            DrawParameterIcon(panel, left, top, id);
            panel.DrawString(Signed(diff), left + 38, top + 1, Graphics::ANCHOR_RIGHT,
                             diff > 0 ? AppData::ColorBlue : AppData::ColorRed);
        }
        panel.PopFont();
    });
}

}  // namespace game
