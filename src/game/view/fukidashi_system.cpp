/*
 * Ages, places and draws the text balloons that hang above entities. Update counts up the frames,
 * destroys balloons that have run out, lost their parent or been replaced, and copies the position
 * of the parent to the rest. DrawDynamic reads that position, but changes no balloon: one that
 * finds no free room is left out of this picture and keeps ageing. Both walk the subset stored by
 * Init, so Init has to run first.
 */
#include "game/view/fukidashi_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/balloon_data.h"
#include "game/data/data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/fukidashi_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/town/land_system.h"
#include "game/view/land_boards.h"
#include "game/view/projection.h"
#include "graphics/balloon.h"
#include "graphics/font.h"

namespace game {
namespace {

constexpr int kFontSize = 9;
constexpr int32_t kTextColor = AppData::Rgb(50, 150, 240);

// The area a balloon is taken to cover, centred on x and reaching up from y. A text 40 wide at
// (100, 80) gives 74 to 126 across and 62 to 80 down.
RectangleF PlaceOf(std::string_view text, Pos at) {
    constexpr int kEdge = 6, kHeight = 18;
    float half = Font(kFontSize).StringWidthF(text) / 2 + kEdge;
    return {float(at.x) - half, float(at.y - kHeight), float(at.x) + half, float(at.y)};
}

}  // namespace

void FukidashiSystem::Init(World& world) { subset_ = &world.GetSubSet(ComponentType::Fukidashi); }

void FukidashiSystem::Update(int) {
    Entities gone, speakers;
    for (Entity& entity : *subset_) {
        FukidashiComponent& balloon = entity.fukidashi();
        // A frameMax of −1 means no time limit. With a frameMax of 2 the balloon stays while frame
        // is 1 or 2 and goes when it becomes 3.
        if (!IsAlive(balloon.parent) ||
            (++balloon.frame > balloon.frameMax && balloon.frameMax != -1))
            gone.push_back(&entity);
        else
            updateDispInfo(entity);
    }
    // A new balloon replaces the last one of the same speaker.
    Entities balloons = subset_->ToList();
    // Walked from the back, so the last balloon in the list claims the speaker and the earlier
    // ones go.
    for (auto it = balloons.rbegin(); it != balloons.rend(); ++it) {
        Entity* speaker = (*it)->fukidashi().parent;
        if (!AddIfNotContains(speakers, speaker)) gone.push_back(*it);
    }
    // A balloon that has run out and was also replaced is in this list twice, hence the check
    // before each Destroy.
    for (Entity* entity : gone)
        if (IsAlive(entity)) entity->Destroy();
}

void FukidashiSystem::updateDispInfo(Entity& entity) {
    const FukidashiComponent& fukidashi = entity.fukidashi();
    if (!IsAlive(fukidashi.parent)) return;
    const PositionComponent& parent = fukidashi.parent->position();
    entity.position().Set(int(parent.x) + fukidashi.offX, int(parent.y) + fukidashi.offY,
                          int(parent.z) + fukidashi.offZ);
    if (entity.hasCell() && fukidashi.parent->hasCell())
        entity.ChangeCell(fukidashi.parent->cell().xi, fukidashi.parent->cell().yi);
}

bool AppData::IsDrawingHumanBalloon() {
    // The saved value is inverted: 0 means shown. Without a save the balloons are shown too.
    return !Get().save_ || Saved(SAVEI_DRAW_FUKIDASHI_HUMAN) == 0;
}

void FukidashiSystem::DrawDynamic(Graphics& g) {
    if (!AppData::IsDrawingHumanBalloon()) return;
    // Balloons that would overlap each other or the boards of plots wait for their turn. All
    // letters are drawn above all balloons, so overlapping texts would not be readable.
    std::vector<RectangleF> taken;
    // Boards are entered first, so they win over balloons. Among balloons the earlier one in the
    // subset wins.
    for (const Entity* land : LandSystem::GetLandsInView(world_))
        if (auto board = BoardAreaOf(*land))
            taken.push_back(
                {float(board->x), float(board->y), float(board->Right()), float(board->Bottom())});
    for (Entity& entity : *subset_) {
        const FukidashiComponent& balloon = entity.fukidashi();
        if (balloon.type != FukidashiComponent::TYPE_HUMAN) continue;
        Pos at = AppData::ToScreenPos(&entity, true);
        const BalloonData* line = Data::balloonData.Find(balloon.dataId);
        // A rough box, tested before the text is fetched and measured.
        if (!line || !AppData::IsInOffscreen(at.x - 50, at.y - 50, 100, 50)) continue;
        std::string text = AppData::LT(line->text);
        RectangleF place = PlaceOf(text, at);
        // Rectangles that merely share an edge do not overlap.
        if (std::ranges::any_of(taken, [&](const RectangleF& other) {
                return other.left < place.right && place.left < other.right &&
                       other.top < place.bottom && place.top < other.bottom;
            }))
            continue;
        // Only a balloon that is drawn takes up room.
        taken.push_back(place);
        DrawFukidashi(g, at.x, at.y, text, kTextColor, kFontSize);
    }
}

void FukidashiSystem::DrawFukidashi(Graphics& g, int x, int y, std::string_view text,
                                    int32_t textColor, int fontSize) {
    Balloon balloon(text, textColor);
    balloon.FontSize = fontSize;
    balloon.Draw(g, x, y);
}

}  // namespace game
