/*
 * Draws one row of a list, for a person or a free place. Name and note share the upper line, so
 * their widths are measured first and decide the fonts of both.
 */
#include "game/screens/widgets/person_row.h"

#include "game/common/colors.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/view/figures.h"
#include "graphics/graphics.h"

namespace game {

void DrawPersonRow(Graphics& g, int x, int y, const PersonRow& row) {
    // Measured in the caller's font, before any other is pushed. A name of 60 pixels leaves 94 for
    // the note; a free place leaves all 154.
    int room = row.person ? 154 - g.GetFont().StringWidth(row.person->human().name) : 154;
    bool isTight = g.GetFont().StringWidth(row.note) > room;  // the note does not fit beside it
    if (row.person) {
        const HumanComponent& human = row.person->human();
        // In a tight row the name shrinks to 10 and the note further down to 8.
        if (isTight) g.PushFont(10);
        DrawHumanListBox(g, x, y,
                         {.name = human.name, .drawFigure = [&](Graphics& box, int at, int ground) {
                              DrawHuman(box, *row.person, at, ground, {.frame = row.frame});
                          }});
        if (isTight) g.PopFont();
        // The job has this size in every row, tight or not.
        g.PushFont(10);
        g.DrawString(human.job().name, x + 38, y + 26, kTopLeft, AppData::ColorBlack);
        g.PopFont();
    } else {
        DrawHumanListBox(g, x, y, {.name = "空き", .empty = true});
    }
    if (isTight) g.PushFont(8);
    g.DrawString(row.note, x + 202, y + 6, Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
    if (isTight) g.PopFont();
    if (!row.button.empty()) DrawRequestButton(g, row.button, x + 145, y + 22);
}

}  // namespace game
