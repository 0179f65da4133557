/*
 * Draws what floats over buildings in the world view: balloons with buttons, boards with names,
 * labels for studies and news, and locks. DrawFacilityBoards() walks the facilities once, draws
 * ordinary balloons and study labels on the spot and puts the boards of special facilities into a
 * list. That list is finished only after the walk, because the news labels must avoid the balloons
 * and overlapping boards compete for their place. GameView holds the areas that are already
 * occupied, so whatever is drawn first keeps its place and later buttons move.
 * DrawTouchedFacility() and DrawLocks() work on one entity each and don't need that pass.
 */
#include "game/view/facility_boards.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <ranges>
#include <utility>
#include <vector>

#include "base/cell_util.h"
#include "base/config.h"
#include "base/deref.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/stamina_system.h"
#include "game/economy/upgrade_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/mission_system.h"
#include "game/progress/trophy_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/draw_list.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/info_system.h"
#include "game/view/land_boards.h"
#include "game/view/library_drawing.h"
#include "game/view/menu_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The given point is the middle of the lower edge, so a picture grows upwards from it.
constexpr int kAboveMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;

// The entity must have a map chip, so code that meets arbitrary facilities tests hasMapChip()
// first.
const MapChipData& ChipOf(const Entity& e) { return e.mapChip().GetData(); }

// Each cell of a large building refers to it. Only the last cell shows the button.
bool CarriesButton(const Entity& e) {
    // Without a rectangle the entity stands on a single cell and carries its own button. With one,
    // xi 4 and width 3 make column 6 the last.
    const MapChipRectComponent* area = e.findMapChipRect();
    return !area || (e.cell().xi == area->xi + area->width - 1 &&
                     e.cell().yi == area->yi + area->height - 1);
}

// Starts at the entity's own position, which for a large building is the cell chosen by
// CarriesButton(), and goes back from there towards the middle. The division width / 2 drops the
// remainder: a width of 1 gives no shift, 2 and 3 give half a step, and 4 gives a whole step.
Pos PlaceOf(const Entity& e) {
    const PositionComponent& at = e.position();
    float x = at.x, z = at.z;
    if (const MapChipRectComponent* area = e.findMapChipRect()) {
        x -= float(e.world().map().stepX * (area->width / 2) / 2);
        z -= float(e.world().map().stepZ * (area->height / 2) / 2);
    }
    return AppData::ToScreenPos(e.world(), x, at.y, z, true);
}

// The highest pixel, relative to the drawing point. The result is stored, because pictures never
// change.
Pos TopOf(const SebComponent& look) {
    // The key is resource set, animation, frame and layer, so each frame of an animated building
    // is measured once.
    static std::map<std::array<int, 4>, Pos> known;
    // A negative layer is measured as layer 0.
    int layer = std::max(look.layer(), 0);
    // Only a new key loads the picture. For a known one `set` stays null, `sprite` stays empty,
    // and the next check returns the stored value. A picture that can't be measured leaves the
    // default Pos in the map and isn't tried again.
    auto [entry, isNew] = known.try_emplace({look.res, look.id, look.frame, layer});
    const ResourceManager* set = isNew ? AppData::GetResourceManager(look.res) : nullptr;
    auto sprite = set ? Deref(set->seb[look.id].get()).GetSprite(look.frame, layer) : std::nullopt;
    if (!sprite || sprite->texId < 0) return entry->second;
    auto pixels =
        set->GetImage(sprite->texId)->GetARGBPixels(sprite->u, sprite->v, sprite->w, sprite->h);
    // The pixels are searched row by row, so the first one that isn't zero lies in the highest row
    // that has any. In a sprite 16 wide, index 35 means row 2, column 3.
    int first = int(std::ranges::find_if(pixels, std::identity()) - pixels.begin());
    int column = first % sprite->w;
    // A mirrored sprite shows that column on the other side: 3 of 16 becomes 12.
    if (sprite->reverseU) column = sprite->w - 1 - column;
    return entry->second = {sprite->transX + column, sprite->transY + first / sprite->w};
}

// The item that makes a used-up facility usable again, and whether the town has enough of it.
void DrawUnlockItem(Graphics& g, const Entity& e, Pos at) {
    // `at` is the drawing point of the balloon, with its offset already added, so the item, the
    // word below it and the lock move together with the balloon.
    const FacilityData& data = e.facility().GetData();
    const ItemData& item = Data::itemData.Get(data.useCountLimitUnlockItemId);
    // The stock that counts is that of the town the facility belongs to.
    bool enough =
        AppData::CheckItem(e.facility().belongTown, item, data.useCountLimitUnlockItemNum);
    DrawItemIcon(g, at.x, at.y - 25, item, kAboveMiddle);
    DrawSprite(g, Sprites(), enough ? RESCOM_SEB_USE : RESCOM_SEB_SHORTAGE, at.x,
               at.y - (enough ? 5 : 10), {.anchor = kAboveMiddle});
    DrawSprite(g, Sprites(), RESCOM_SEB_LOCK, at.x, at.y + 1, {.anchor = Graphics::ANCHOR_CENTER});
}

// The rectangle of the label over a laboratory
Rect ResearchLabelOf(Pos at) { return {at.x - 32, at.y - 62, 64, 12}; }

// A study that is over is announced at the next quiet moment, in the screen of studies, or at a tap
// on the laboratory or on this label.
void DrawResearch(Graphics& g, const Entity& lab, const Research& study, Pos at, int dots) {
    // `at` already contains the bobbing, so the balloon, the reserved area and the text move as
    // one.
    constexpr int kRise = -50;
    bool isOver = study.isOver();
    // Only a finished study gets a button that can be tapped. DrawFacilityButton() may move it
    // away from others, and the text below must follow, so its result replaces `at`.
    if (isOver) {
        at = DrawFacilityButton(g, lab, {ButtonIds::Research, RESGAME_SEB_RESEARCH_EXPLAIN, kRise},
                                at);
    } else {
        // A running study shows just the picture. It registers no button, so its area has to be
        // reserved by hand.
        DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_RESEARCH_EXPLAIN, at.x,
                   at.y + kRise, {.frame = 0});
        KeepFree(g, ResearchLabelOf(at));
    }
    constexpr int kRoom = 60;
    // The width is measured with all three dots and the text starts at the left of that width.
    // Otherwise the words would shift sideways each time a dot is added.
    std::string text = Language::LT(isOver ? "研究完了" : "研究中");
    std::string longest = isOver ? text : text + "...";
    bool fits = g.StringWidth(longest) <= kRoom;
    if (!fits) g.PushFont(10);
    // Pads an empty string with dots up to the given width: 2 gives two dots after the text, 0
    // gives none.
    g.DrawString(fmt::format("{}{:.>{}}", text, "", isOver ? 0 : dots),
                 at.x - g.StringWidth(longest) / 2, at.y - 56,
                 Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE, AppData::ColorWhite);
    if (!fits) g.PopFont();
}

// At the foot of a building with a board, a label tells what is new there.
Rect NewsLabelOf(Pos at) { return {at.x - 31, at.y + 2, 64, 12}; }

// Reserves its own area, so a button drawn afterwards moves aside instead of covering the news.
void DrawNews(Graphics& g, Pos at, std::string_view text) {
    DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_RESEARCH_EXPLAIN, at.x + 1, at.y + 14,
               {.frame = 0});
    g.DrawString(text, at.x + 1, at.y + 8, kMiddle, AppData::ColorWhite);
    KeepFree(g, NewsLabelOf(at));
}

// Draws nothing if no campaign is running. Once the reward has been collected, the label says so
// in place of the remaining time.
void DrawCampaignNews(Graphics& g, const Entity& board, Pos at) {
    const auto& campaigns = board.world().system<FriendCampaignSystem>();
    const CampaignData* campaign = campaigns.GetCurrentCampaignData();
    if (!campaign) return;
    if (campaigns.clearAnnounce())
        DrawFacilityButton(g, board, {ButtonIds::Campaign, RESGAME_SEB_CAMPAIGN_COMPLATE, -16}, at);
    std::string rest =
        AppData::FormatDateTime(campaigns.GetRestCampaignTime(), 0, true, true, false);
    DrawSprite(g, Sprites(), RESCOM_SEB_CAMPAIGN_TIMER, at.x + 1, at.y + 8, {.anchor = kMiddle});
    // This font lies on top of the one that DrawSpecialSign() has pushed, and must be popped here
    // so that the caller's own pop meets the right one.
    g.PushFont(10);
    g.DrawString(campaign->IsRewardGet() ? Language::LT("達成 / また次回")
                                         : Language::LT("期日") + " " + rest,
                 at.x + 1, at.y + 8, kMiddle, AppData::ColorWhite);
    g.PopFont();
}

// The score of the day. The player can send it to the ranking.
void DrawRanking(Graphics& g, Pos at) {
    // Anchored at the right, so a longer score grows to the left and its last digit stays in
    // place.
    DrawNumImage(g, AppData::Comma(BattleScoreSystem::GetBattleScore()), RESCOM_SEB_NUM_BLUE,
                 at.x + 36, at.y - 30, {.anchor = Graphics::ANCHOR_RIGHT});
    // The score is shown in any case. The invitation to send it appears only with a connection
    // configured and until the score has been sent today.
    if (!Config::INTERNET || BattleScoreSystem::IsSentBattleScoreToday()) return;
    DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_RANKING_BOARD, at.x + 1, at.y - 100,
               {.frame = 0});
    g.PushFont(10);
    g.DrawString(Language::LT("本日分を登録"), at.x + 1, at.y - 100, kMiddle, AppData::ColorBlack);
    g.PopFont();
}

// A board that waits until all facilities have been visited. The pointer is borrowed from the
// world and is used only within one call of DrawFacilityBoards().
struct Sign {
    const Entity* building;
    Pos at;
    int lower;  // the board with the name, so that it hides no furniture of a house behind it
    Pos news;   // beside the balloons of other buildings
};

// The rectangle of the board with the building's name
Rect BoardOf(Pos at) { return {at.x - 44, at.y - 84, 88, 22}; }
Rect BoardOf(const Sign& sign) { return BoardOf({sign.at.x, sign.at.y + sign.lower}); }

// The balloon and the board are lowered by `lower`, but the news stays at the foot of the
// building.
void DrawSpecialSign(Graphics& g, const Sign& sign, bool isTouched) {
    const Entity& e = *sign.building;
    Pos at = sign.at;
    Rect board = BoardOf(sign);
    // DrawFacilityButton() doesn't move buttons of this kind, so the balloon stays in line with
    // the board rectangle computed above.
    DrawFacilityButton(g, e, {ButtonIds::SpFacility, RESGAME_SEB_FACILITY_MENU_BUTTON, -56},
                       {at.x, at.y + sign.lower});
    g.PushFont(8);
    TextLayout::Draw(g, Language::LT(ChipOf(e).name), board.x + 3, board.y + 4, 82, 16,
                     AppData::ColorWhite, 0, kMiddle);
    // The font is still pushed here, so each way out of this method has to pop it.
    int category = ChipOf(e).category;
    // Below a touched building, the button that moves it is in the place of the news.
    if (isTouched && category != MapChipData::CATEGORY_RANKING) return g.PopFont();
    if (category == MapChipData::CATEGORY_MISSION) {
        auto [completed, open] = MissionSystem::ToDayMissionCount();
        DrawNews(g, sign.news, fmt::format("{}/{}", completed, open));
    } else if (category == MapChipData::CATEGORY_CAMPAIGN) {
        DrawCampaignNews(g, e, at);
    } else if (category == MapChipData::CATEGORY_RANKING) {
        DrawRanking(g, at);
    } else if (category == MapChipData::CATEGORY_TROPHY) {
        // With nothing to receive there is no label at all, rather than one with a zero.
        if (int won = e.world().system<TrophySystem>().ReceivableCount())
            DrawNews(g, sign.news, Language::LT("達成 <0>件", won));
    }
    g.PopFont();
}

// The sprite's rectangle is relative to its drawing point, so it has to be moved by the place and
// by the button's own offset. The result must match what DrawFacilityButton() draws, as it serves
// for avoiding collisions.
Rect AreaOf(const FacilityButton& button, Pos at) {
    Rect area = GetSpriteRect(Sprites(button.set), button.seb, button.frame);
    area.x += at.x, area.y += at.y + button.offsetY;
    constexpr int kLock = 9;  // hangs below the balloon
    if (button.button == ButtonIds::UseCountUnlock) area.height += kLock;
    return area;
}

// Each piece of furniture counts as a box of 40 by 36 pixels that stands on its foot point,
// whatever its picture looks like.
bool HidesFurniture(World& world, const Rect& board) {
    constexpr int kHalf = 20, kHeight = 36;
    auto isHidden = [&](const Entity* thing) {
        if (!IsAlive(thing)) return false;
        Pos foot = AppData::ToScreenPos(thing, true);
        return RectUtil::Overlap(board, {foot.x - kHalf, foot.y - kHeight, 2 * kHalf, kHeight});
    };
    return std::ranges::any_of(LandSystem::GetLandsInView(world), [&](const Entity* land) {
        return std::ranges::any_of(land->land().furnitures, isHidden);
    });
}

// Plots without a sign add nothing to the list.
std::vector<Rect> SignsOfPlots(World& world) {
    std::vector<Rect> areas;
    for (const Entity* land : LandSystem::GetLandsInView(world))
        if (auto signs = BoardAreaOf(*land)) areas.push_back(*signs);
    return areas;
}

// The windows of caves, the energy balloons, the buttons above town halls and the signs of plots
std::vector<Rect> MoreImportantThanBoards(World& world) {
    std::vector<Rect> areas;
    // This assignment replaces the whole vector, so it has to come before the others, which
    // append. Both this system and the one for stamina may be absent from a world.
    if (const auto* caves = world.findSystem<DungeonConquestSystem>()) areas = caves->GetWindows();
    std::ranges::copy(ButtonsAboveHalls(world), std::back_inserter(areas));
    if (const auto* stamina = world.findSystem<StaminaSystem>())
        for (const auto& balloon : stamina->GetBalloons()) areas.push_back(balloon.area);
    std::ranges::copy(SignsOfPlots(world), std::back_inserter(areas));
    return areas;
}

// Moves a board or a button out of these areas by the shortest way.
Pos FreeOf(const std::vector<Rect>& areas, Pos at, const auto& rectangleOf) {
    for (const Rect& area : areas) {
        Rect board = rectangleOf(at);
        if (!RectUtil::Overlap(board, area)) continue;
        // The four distances that would just clear the area. A board from 10 to 98 and an area
        // from 90 to 130 give left 8 and right 120, so sideways it would go 8 to the left.
        int left = board.Right() - area.x, right = area.Right() - board.x,
            up = board.Bottom() - area.y, down = area.Bottom() - board.y;
        // On equal distances, vertical beats sideways, up beats down and left beats right, so the
        // choice is the same in each update.
        if (std::min(up, down) <= std::min(left, right))
            at.y += up <= down ? -up : down;
        else
            at.x += left <= right ? -left : right;
    }
    return at;
}

// If boards overlap, only the nearest one is drawn, but the board of a building that was touched
// just now comes first. Boards in front of a town hall are half transparent.
void DrawSigns(Graphics& g, World& world, std::vector<Sign> signs, const Entity* touched) {
    constexpr int kThin = 150, kHallWidth = 80;
    // Sorts in descending order: the touched building first, then by y from the bottom of the
    // screen upwards. The stable sort leaves boards at the same height in the order they came in.
    std::ranges::stable_sort(signs, std::greater(), [&](const Sign& sign) {
        return std::pair(sign.building == touched, sign.at.y);
    });
    std::vector<Sign> shown;
    // A board is kept only if it overlaps none of those kept before, so the order of the sort
    // decides who wins. A board that was dropped blocks nobody.
    for (const Sign& sign : signs)
        if (std::ranges::none_of(shown, [board = BoardOf(sign)](const Sign& nearer) {
                return RectUtil::Overlap(board, BoardOf(nearer));
            }))
            shown.push_back(sign);
    std::vector<Rect> halls;
    for (const Entity* town : world.system<TownSystem>().towns()) {
        const Entity* hall = town->town().townhall;
        if (!IsAlive(hall)) continue;
        // The hall counts as a box 80 wide that reaches from its highest pixel down to its foot.
        Pos foot = PlaceOf(*hall), roof = RoofOf(*hall);
        halls.push_back({foot.x - kHallWidth / 2, roof.y, kHallWidth, foot.y - roof.y});
    }
    // Drawn in reverse, so the farthest sign comes first and that of the touched building ends on
    // top. Boards don't overlap here, but the news and balloons around them still may.
    for (const Sign& sign : std::views::reverse(shown)) {
        bool thin = std::ranges::any_of(halls, [board = BoardOf(sign)](const Rect& hall) {
            return RectUtil::Overlap(board, hall);
        });
        // The two weights, 150 and 105, add up to 255. The mode must be popped after each thin
        // sign, or the next one would be thin as well.
        if (thin) g.PushRenderMode(Graphics::OP_ADD, kThin, 255 - kThin);
        DrawSpecialSign(g, sign, sign.building == touched);
        if (thin) g.PopRenderMode();
    }
}

}  // namespace

// Adds the measured top pixel to the drawing point and goes 6 pixels down into the building. A
// foot at (200, 300) with its top at (-4, -60) gives (196, 246).
Pos RoofOf(const Entity& e) {
    constexpr int kInto = 6;  // the tip of a balloon
    Pos at = AppData::ToScreenPos(&e, true), top = TopOf(e.seb());
    return {at.x + top.x, at.y + top.y + kInto};
}

std::vector<Rect> ButtonsAboveHalls(World& world) {
    // A world without this system simply has no energy balloons.
    const auto* stamina = world.findSystem<StaminaSystem>();
    auto balloons = stamina ? stamina->GetBalloons() : std::vector<StaminaSystem::Balloon>();
    const auto& towns = world.system<TownSystem>();
    std::vector<Rect> areas;
    for (const Entity* town : towns.towns()) {
        const Entity* hall = town->town().townhall;
        if (!IsAlive(hall)) continue;
        auto buttons = towns.GetHallButtons(*town);
        bool hasBalloon = std::ranges::any_of(
            balloons, [&](const auto& balloon) { return balloon.pump == hall; });
        // The flags count as 0 or 1, so the sum is zero only if nothing stands above this hall.
        if (buttons.count() + buttons.isFull + hasBalloon == 0) continue;
        Pos roof = RoofOf(*hall);
        // The row is centered on the roof. At least one place is counted, since a balloon without
        // buttons takes the middle itself.
        int half = kButtonStep * std::max(buttons.count(), 1) / 2;
        int left = half, right = half;
        // Beside buttons, the balloon takes one more place on the left, and a full town one on the
        // right. Two buttons with both give 40 + 40 on each side, so the area is 160 wide.
        if (hasBalloon && buttons.count() > 0) left += kButtonStep;
        if (buttons.isFull) right += kButtonStep;
        areas.push_back({roof.x - left, roof.y - kButtonStep, left + right, kButtonStep});
    }
    return areas;
}

// `at` is the place before the button's own offset is added. Callers that draw something next to
// the button must go on with the returned place, because the button may have moved vertically.
Pos DrawFacilityButton(Graphics& g, const Entity& e, const FacilityButton& button, Pos at) {
    Rect area = AreaOf(button, at);
    // The signs of special facilities have found their places before.
    if (button.button != ButtonIds::SpFacility) at.y += GameView::BesideOthers(area);
    // The touch data names the sprite and the facility. The id has 64 bits and is split into two
    // ints, upper half first, so the receiver must put them together in that order.
    DrawTouchButton(g, Sprites(button.set), button.seb, at.x, at.y + button.offsetY,
                    {.kind = ID_BUTTON,
                     .value = button.button,
                     .sprite = {.frame = button.frame},
                     .touch = TouchOption::Create({button.set, button.seb, button.frame, 0,
                                                   int(e.id() >> 32), int(uint32_t(e.id()))})
                                  .Margin(5, 5, 5, 5),
                     .inWorld = true});
    return at;
}

// Registers an area in the list of world buttons without drawing anything. It works only for what
// is drawn afterwards.
void KeepFree(Graphics& g, const Rect& area) {
    GameView::AddWorldButton(g, ID_BUTTON, area, 0,
                             TouchOption::Create(TouchOption::FLAG_CANCEL_COMPONENT));
}

void DrawFacilityBoards(Graphics& g, World& world, const Entity* touched, int counter) {
    // Switches between 0 and 1 every ten updates: 9 gives 0, 10 gives 1, 20 gives 0 again.
    int bob = counter / 10 % 2;
    // The pump buttons come first, so the balloons of facilities give way to them.
    if (const auto* stamina = world.findSystem<StaminaSystem>()) stamina->DrawPumpButtons(g);
    // Boards and study labels avoid everything in `taken`, while ordinary balloons avoid only the
    // signs of plots and whatever GameView has registered.
    std::vector<Rect> taken = MoreImportantThanBoards(world), plots = SignsOfPlots(world);
    std::vector<Sign> signs;
    std::vector<Rect> balloons;
    if (world.system<TownSystem>().townsCount() > 0)
        for (const Entity& e : world.GetSubSet(ComponentType::Facility)) {
            if (!e.hasMapChip() || !CarriesButton(e)) continue;
            Pos at = PlaceOf(e);
            // Despite its name, IsInOffscreen() returns true for what has to be drawn. The box is
            // larger than the building's foot, so that a balloon doesn't vanish while part of it
            // is still in view.
            if (!AppData::IsInOffscreen(at.x - 70, at.y - 32, 140, 78)) continue;
            auto button = ButtonOf(e);
            if (!button) {
                // A facility without a button may still have a study. A finished one is shown even
                // while the improvement's timer runs.
                const Research* study = StudyIn(e);
                // The timer of an improvement would look like the study's.
                if (!study || (!study->isOver() && world.system<UpgradeSystem>().ShowsTimer(e)))
                    continue;
                // The free place is looked for without the bobbing, which is added only for
                // drawing.
                at = FreeOf(taken, at, ResearchLabelOf);
                DrawResearch(g, e, *study, {at.x, at.y + bob}, counter / 10 % 4);
                continue;
            }
            at.y += bob;
            if (button->button == ButtonIds::SpFacility) {
                constexpr int kOntoWall = 50;
                // The board isn't drawn yet, as a nearer one may still displace it.
                Pos place = FreeOf(taken, at, [](Pos to) { return BoardOf(to); });
                // The bobbing is taken out again, or a board at the edge of some furniture could
                // jump by 50 pixels every ten updates.
                bool hides = HidesFurniture(world, BoardOf({place.x, place.y - bob}));
                signs.push_back({&e, place, hides ? kOntoWall : 0, {}});
                continue;
            }
            // If the roof is higher than the balloon's usual point, the balloon goes up to the
            // roof. With at.y 200, offset -40 and a roof at 140, at.y becomes 180, and adding the
            // offset gives 140 again. The bobbing is left out of the comparison and added back
            // afterwards.
            if (Pos roof = RoofOf(e); roof.y < at.y - bob + button->offsetY)
                at = {roof.x, roof.y + bob - button->offsetY};
            at = FreeOf(plots, at, [&](Pos place) { return AreaOf(*button, place); });
            // The order matters: first the roof, then the plots, then the buttons drawn before.
            // The final place is what goes into `balloons`.
            at = DrawFacilityButton(g, e, *button, at);
            balloons.push_back(AreaOf(*button, at));
            if (button->button == ButtonIds::UseCountUnlock)
                DrawUnlockItem(g, e, {at.x, at.y + button->offsetY});
        }
    // Possible only now that each balloon has its final place.
    for (Sign& sign : signs) sign.news = FreeOf(balloons, sign.at, NewsLabelOf);
    DrawSigns(g, world, std::move(signs), touched);
}

// Other facilities show their lock through DrawUnlockItem(). Here nothing is drawn directly: the
// locks are queued to be sorted by depth among the other objects.
void DrawLocks(const Entity& e) {
    if (!e.facility().isUseCountLocked() || !e.hasMapChip() || !e.hasMapChipRect() ||
        ChipOf(e).type != MapChipData::TYPE_FURNITURE)
        return;
    for (Location at : CellUtil::GetRange(e.mapChipRect().ToRect(), Direction::DOWN)) {
        // A cell without ground is skipped, and the others still get their lock.
        const Entity* ground = MapSystem::GetMapChip(e.world(), at.x, at.y, false);
        if (!ground) continue;
        Pos p = AppData::ToScreenPos(ground, true);
        // Raised ground lifts the lock by its height.
        p.y -= ChipOf(*ground).height;
        if (!AppData::IsInOffscreen(p.x - 24, p.y - 50, 48, 50)) continue;
        // The lock is sorted 50 past the depth of its own cell, so locks on different cells keep
        // the order of the ground below them.
        int depth = ground->hasDepth() ? ground->depth().depth + ground->depth().extra : 0;
        AppData::InsertZSortObject({.res = AppData::RSRES_GAME,
                                    .seb = RESGAME_SEB_FACILITY_LOCK,
                                    .x = p.x,
                                    .y = p.y,
                                    .depth = depth + 50});
    }
}

Rect DrawTouchedFacility(Graphics& g, const Entity& e, int counter) {
    constexpr int kHalf = 18, kButtons = 21;  // the row of buttons above the bars
    // The zoom is in percent. `bars`, `lowest` and the returned rectangle are in screen pixels,
    // while `at` and `foot` are in unscaled view pixels, so values have to be converted whenever
    // they meet.
    int zoom = AppData::Get().frmGame_->GetScale();
    int bars = e.world().system<InfoSystem>().GetTopY();
    Pos at = PlaceOf(e);
    bool isInCorner = MenuSystem::ReachesFootCorner(at.x * zoom / 100, kHalf, bars);
    int lowest = bars - (isInCorner ? MenuSystem::kFootCorner : kButtons);
    // Keeps the buttons above the info bars even if the building lies behind them. With bars at
    // 400, no corner and zoom 200, the limit is 379 on the screen, which is 189 here.
    at.y = std::min(at.y, lowest * 100 / zoom) + counter / 10 % 2;
    int category = ChipOf(e).category;
    bool isGate = category == MapChipData::CATEGORY_GATE;
    bool canLevelUp = FacilitySystem::CanLevelUp(&e);
    if (isGate)
        DrawFacilityButton(g, e, {ButtonIds::BelongTown, RESGAME_SEB_BELONG_BUTTON, -85}, at);
    // The button for the shelf moves up from -30 to -50 when the one for the next level is below
    // it.
    if (category == MapChipData::CATEGORY_EXHIBITION_SHELF)
        DrawFacilityButton(
            g, e, {ButtonIds::AssignShelf, RESGAME_SEB_ASSIGN_TANA_BUTTON, canLevelUp ? -50 : -30},
            at);
    if (!canLevelUp) {
        const Research* study = StudyIn(e);  // while it is raised, the diamond there is for that
        if (study && !study->isOver() && !e.facility().isUpgrading())
            DrawFacilityButton(g, e, {ButtonIds::Research, RESGAME_SEB_SPEED_UP_ICON, 0}, at);
        // Without the level button there is no arrow and no name, which the empty rectangle tells
        // the caller.
        return {};
    }
    DrawFacilityButton(g, e, {ButtonIds::Lvup, RESGAME_SEB_RANKUP_BUTTON, isGate ? -40 : 0}, at);
    std::string label = Language::LT(ChipOf(e).name) + " " +
                        Language::LT("Lv.<0>", std::to_string(e.facility().GetData().level));
    Pos foot = AppData::ToScreenPos(&e, true);
    constexpr int kHeight = 14, kArrow = 40;
    // Leaves 9 pixels free on each side of the text.
    int width = int(g.GetFont().StringWidth(label)) + 18;
    int top = at.y - kArrow;
    // Reaches from 40 above the button's place down to the lower edge of the name: a top of 100
    // and a foot at 150 give a height of 64 before scaling.
    Rect area = Rect{foot.x - width / 2, top, width, foot.y + kHeight - top}.Scaled(zoom);
    if ((foot.y + kHeight) * zoom / 100 > lowest) return area;  // the bar has the name, too
    Lib::FillAlpha(g, Lib::BLACK, foot.x - width / 2, foot.y, width, kHeight);
    g.DrawString(label, foot.x, foot.y + 7, kMiddle, AppData::ColorWhite);
    return area;
}

}  // namespace game
