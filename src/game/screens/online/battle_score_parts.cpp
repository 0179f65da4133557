/*
 * Draws the arena building with a label and a score on its plate and two rulers at its foot, all
 * placed relative to the tower's x and y.
 */
#include "game/screens/online/battle_score_parts.h"

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data_cache.h"
#include "game/view/figures.h"
#include "game/view/number_image.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {

void DrawScoreTower(Graphics& g, const ScoreTower& tower) {
    constexpr int kPlate = 114;
    // The names bind by position, so they must follow the order of the members in ScoreTower.
    auto [x, y, label, score, cheers, frame] = tower;
    g.DrawImage(Sprites(AppData::RSRES_BUILDING).GetImage(RESBUILDING_IMG_ARENA), x, y);
    g.DrawImage(Sprites().GetImage(kPlate), x + 12, y + 53);
    g.PushFont(8);
    g.DrawString(Language::LT(label), x + 48, y + 63, kMiddle, AppData::ColorLightBlue);
    g.PopFont();
    DrawNumImage(g, AppData::Comma(score), RESCOM_SEB_NUM_M_02, x + 48, y + 87,
                 {.anchor = Graphics::ANCHOR_CENTER});
    const JobData& ruler = Deref(DataCache::kingData());
    // Both rulers share this pose and so move in step; just the direction is changed between the
    // two calls.
    Pose pose{.seb = cheers ? int(Pose::CHEERS) : int(Pose::WAITS), .frame = frame};
    pose.dir = 1;
    DrawHuman(g, ruler, 0, x + 4, y + 124, pose);
    pose.dir = 2;
    DrawHuman(g, ruler, 1, x + 92, y + 124, pose);
}

}  // namespace game
