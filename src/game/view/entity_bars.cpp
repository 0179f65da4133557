/*
 * Draws the info bars for a resident, a building or a monster. EntityBar::Draw paints the plate,
 * moves the origin to the bar's corner and hands over to DrawContents, which each of the three
 * classes fills in; buildings branch once more by their map chip. Values are read from the entity
 * at each draw, so the bar follows changes without being told. The entity can die while the bar
 * still exists, so Draw tests it before using it, and Wait drops the bar.
 */
#include "game/view/entity_bars.h"

#include <algorithm>

#include "game/combat/dungeon_conquest_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/dungeon_data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/economy/stamina_system.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/screens/widgets/facility_boxes.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/button_system.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game::popupBar {
using namespace AppData;
namespace {

constexpr PopupBar::Kind InfoKind(int type) {
    return {.category = PopupBarIds::CategoryBottomInfoBar,
            .type = type,
            .priority = 98,
            .height = 38,
            .duration = 100,
            .single = true,
            .emphatic = true};
}
// Equals compares kinds by address, so these have to stay single named objects. A Kind built anew
// for each bar would make equal bars look different.
constexpr PopupBar::Kind kResident = InfoKind(PopupBarIds::TypeResidentInfo);
constexpr PopupBar::Kind kFacility = InfoKind(PopupBarIds::TypeFacilityInfo);
constexpr PopupBar::Kind kMonster = InfoKind(PopupBarIds::TypeMonsterInfo);

// In the set game
constexpr int kInfoBar = 97, kMiniButton = 98;
enum { REMOVE, INFO };  // its frames

void DrawOf(Graphics& g, int value, int most, int x, int y, int anchor) {
    DrawNumImage(g, fmt::format("{}/{}", Comma(value), Comma(most)), RESCOM_SEB_NUM_BLUE, x, y,
                 {.anchor = anchor});
}

// The link goes from the town to its hall, so this walks through the towns until one names the
// hall. The result is null if none does.
Entity* TownOf(const Entity& hall) {
    for (Entity& town : hall.world().GetSubSet(ComponentType::Town))
        if (town.town().townhall == &hall) return &town;
    return nullptr;
}

}  // namespace

void EntityBar::Wait() {
    if (!IsAlive(entity)) Drop();
}

void EntityBar::Draw(Graphics& g) {
    Sprites(RSRES_GAME).DrawSeb(g, x, y, kInfoBar);
    // The plate needs no entity, but the contents read its components. They are left out from the
    // moment it dies until Wait drops the bar.
    if (!IsAlive(entity)) return;
    g.PushOrigin(x, y, true);
    DrawContents(g);
    g.PopOrigin();
}

void EntityBar::DrawMiniButton(Graphics& g, int left, int top, int frame, int value) const {
    // The id is or-ed into the value, so one number tells both which button and which bar was
    // meant. This works as long as the VALUE constants leave the bits of the id at 0.
    ButtonSystem::DrawButton(g, left, top, RSRES_GAME, kMiniButton,
                             {.value = value | id,
                              .sprite = {.frame = frame},
                              .touch = TouchOption::Create().Margin(10, 10, 10, 10)});
}

void EntityBar::DrawInfoButton(Graphics& g) const {
    DrawMiniButton(g, 207, 14, INFO, VALUE_POPUP_BAR_INFO_BUTTON);
}

bool EntityBar::Equals(const PopupBar& other) const {
    const auto* bar = dynamic_cast<const EntityBar*>(&other);
    return bar && &bar->kind == &kind && bar->entity == entity;
}

ResidentInfoBar::ResidentInfoBar(int id, Entity* resident) : EntityBar(id, kResident, resident) {}
FacilityInfoBar::FacilityInfoBar(int id, Entity* facility) : EntityBar(id, kFacility, facility) {}
MonsterInfoBar::MonsterInfoBar(int id, Entity* monster) : EntityBar(id, kMonster, monster) {}

// ---- People

void ResidentInfoBar::DrawContents(Graphics& g) {
    const HumanComponent& human = entity->human();
    g.PushImageClip(4, 4, 16, 15);  // only the face
    DrawHuman(g, *entity, 13, 30);
    g.PopImageClip();
    DrawWalkingText(g, human.name,
                    {.x = 21, .y = 13, .width = 99, .frame = frame, .fromLeft = true});
    g.DrawString(human.job().name, 8, 22, kTopLeft, ColorLightBlue);
    // Naming std::pair in the first entry fixes the type of the list; the braces of the second are
    // converted to it.
    for (auto [parameter, y] : {std::pair(Param::HP, 7), {Param::Energy, 22}}) {
        DrawParameterIcon(g, 121, y, parameter);
        DrawOf(g, Param::GetValue(entity, parameter), Param::GetMaxValue(entity, parameter), 135,
               y + 1, kTopLeft);
    }
    DrawInfoButton(g);
}

void MonsterInfoBar::DrawContents(Graphics& g) {
    // Larger sizes get a smaller scale: size 2 is drawn at 25 percent. The clamp below keeps sizes
    // under 0 or over 3 inside the array.
    constexpr int kScales[] = {100, 50, 25, 20};  // index: size
    const MonsterData& data = entity->monster().data();
    g.PushImageClip(4, 4, 20, 30);
    DrawMonster(g, data, 13, 35,
                {.seb = data.size == MonsterData::SIZE_XL ? MonsterPose::GIANT : 0,
                 .scale = kScales[std::clamp(data.size, 0, 3)]});
    g.PopImageClip();
    DrawWalkingText(g, LT(data.name),
                    {.x = 27, .y = 13, .width = 104, .frame = frame, .fromLeft = true});
    if (data.type == MonsterData::TYPE_MONSTER) {
        g.DrawString("討伐数", 27, 22, kTopLeft, ColorLightBlue);
        g.DrawString(Comma(data.defeatCount()), 128, 22, Graphics::ANCHOR_RIGHT, ColorWhite);
    }
    // A monster that lacks one of these parameters gets no row for it, as Param::Get then gives
    // null.
    for (auto [id, y] : {std::pair(Param::HP, 7), {Param::MP, 22}})
        if (const Parameter* parameter = Param::Get(entity, id)) {
            DrawParameterIcon(g, 133, y, id);
            DrawOf(g, parameter->value(), parameter->maxValue(), 233, y + 1,
                   Graphics::ANCHOR_RIGHT);
        }
}

// ---- Buildings

void FacilityInfoBar::DrawContents(Graphics& g) {
    const ConstructionComponent* site = entity->findConstruction();
    // The site's data counts only if this entity is the parent of the site; otherwise the bar
    // describes the entity's own map chip.
    const MapChipData& chip =
        site && site->IsParent(*entity) ? site->GetData() : entity->mapChip().GetData();
    // The special layouts come first, so a hall or dungeon that also has a facility does not end
    // up in DrawFacility. That method reads entity->facility(), so hasFacility() must hold before
    // the call. Any other chip leaves the plate empty.
    if (chip.IsTownHall())
        DrawTownHall(g);
    else if (chip.category == MapChipData::CATEGORY_DUNGEON)
        DrawDungeon(g);
    else if (entity->hasFacility())
        DrawFacility(g, chip);
}

void FacilityInfoBar::DrawTownHall(Graphics& g) {
    World& world = entity->world();
    Entity* town = TownOf(*entity);
    // Without a town, its name, residents and stock are left out, while the durability and the
    // info button still appear.
    if (town) {
        DrawTownIcon(g, town->town().id - 1, 3, 5);
        g.SetColor(ColorWhite);
        g.DrawText(town->town().name, 20, 7, 96, kTopLeft);
        const RankData* rank = Data::rankData.Find(Param::GetValue(town, Param::Rank));
        int residents = 0;
        // The condition adds 1 or 0. Residents with an owner player do not count: 5 residents, 1
        // of them owned, give 4.
        for (Entity& resident : world.GetSubSet(ComponentType::Resident))
            residents += resident.resident().town == town && !resident.hasOwnerPlayer();
        g.DrawString(fmt::format("{}/{}", residents, rank ? rank->maxResidents : 0), 196, 7,
                     Graphics::ANCHOR_RIGHT, ColorWhite);
        Sprites(RSRES_EFFECT).DrawSeb(g, 8, 20, RESEFFECT_SEB_STAMINA, 0);
        DrawStock(g, 60);
    }
    g.DrawString("仲間", 118, 7, kTopLeft, ColorLightBlue);
    g.DrawString("耐久", 118, 22, kTopLeft, ColorLightBlue);
    // The width of the label depends on the language, so the number's box starts where the label
    // ends and keeps its right edge at 196.
    float left = 120 + g.StringWidth(AppData::LT("耐久"));
    g.SetColor(ColorWhite);
    g.DrawText(fmt::format("{}/{}", Param::GetValue(entity, Param::HP),
                           Param::GetMaxValue(entity, Param::HP)),
               left, 22, 196 - left, Graphics::ANCHOR_RIGHT);
    DrawInfoButton(g);
}

// Alternates between the contents and the time until it is full.
void FacilityInfoBar::DrawStock(Graphics& g, int x) {
    constexpr int kTurn = 50;
    int64_t seconds = StaminaSystem::SecondsUntilFull(*entity);
    // Of 50 frames, 0 to 25 show the contents and 26 to 49 the time. With 0 seconds left there is
    // no time to show, so the contents stay.
    if (!seconds || frame % kTurn < kTurn / 2 + 1)
        return g.DrawString(fmt::format("{}/{}", Param::GetValue(entity, Param::StaminaStock),
                                        Param::GetMaxValue(entity, Param::StaminaStock)),
                            x, 22, Graphics::ANCHOR_CENTER, ColorWhite);
    g.PushFont(10);
    g.DrawString(LT("満タン") + " " + FormatDateTime(seconds, 2, true, false, true), x, 22,
                 Graphics::ANCHOR_CENTER, ColorWhite);
    g.PopFont();
}

void FacilityInfoBar::DrawDungeon(Graphics& g) {
    const CellComponent& cell = entity->cell();
    const Entity* area = entity->world().system<AreaSystem>().GetArea(cell.xi, cell.yi);
    if (!IsAlive(area)) return;
    // The name that the party's window has, too
    std::string_view name = entity->mapChip().GetData().name;
    for (const auto& conquest : entity->world().system<DungeonConquestSystem>().conquests())
        if (conquest->dungeon() == entity) name = conquest->data().name;
    constexpr int kLeft = 8, kRight = 232, kGap = 3;
    std::string health = fmt::format("{}/{}", Param::GetValue(entity, Param::HP),
                                     Param::GetMaxValue(entity, Param::HP));
    g.DrawString(health, kRight, 6, Graphics::ANCHOR_RIGHT, ColorWhite);
    // The line is laid out from right to left, and the name gets what remains. With health 40 wide
    // and the label 20, end becomes 189 and then 166, which leaves 166 - 8 = 158 pixels.
    int end = kRight - g.StringWidth(health) - kGap;
    g.DrawString("耐久", end, 6, Graphics::ANCHOR_RIGHT, ColorLightBlue);
    end -= g.StringWidth(LT("耐久")) + kGap;
    g.SetColor(ColorWhite);
    g.DrawText(fmt::format("{} Lv.{}", LT(name), area->area().GetData().level), kLeft, 6,
               end - kLeft, kTopLeft);
    g.DrawString("敵が定期的に出現する", 8, 22, kTopLeft, ColorLightGray);
}

void FacilityInfoBar::DrawFacility(Graphics& g, const MapChipData& chip) {
    constexpr int kCenter = 118;
    const FacilityData& data = chip.facilityData();
    g.SetColor(ColorWhite);
    DrawFacilityNameAndLevel(g, 120, 7, *entity, Graphics::ANCHOR_CENTER);
    if (data.Check(FacilityData::FLAG_USE)) {
        int x = 43;
        // Relies on HP to Love having consecutive numbers. PocketMoney is skipped before x moves
        // on, so it leaves no gap: the icons stand at 43, 56, 69 and so on.
        for (int parameter = Param::HP; parameter <= Param::Love; parameter++) {
            if (parameter == Param::PocketMoney) continue;
            DrawParameterIcon(g, x, 22, parameter, !entity->facility().HasBonusParam(parameter));
            x += 13;
        }
    }
    // The flag against destruction outweighs the other two conditions, of which one is enough for
    // the button.
    if (!chip.Check(MapChipData::FLAG_NO_DESTRUCT) &&
        (chip.Check(MapChipData::FLAG_AREA_MERGE) ||
         chip.category == MapChipData::CATEGORY_BARRIER_ENTRANCE))
        DrawMiniButton(g, 2, 21, REMOVE, VALUE_POPUP_BAR_DESTRUCT_BUTTON);
    DrawInfoButton(g);
    // SearchTenant gives null for a stable that nobody rents, and the line is then left out.
    if (chip.category == MapChipData::CATEGORY_STABLE)
        if (const Entity* tenant =
                entity->world().system<VehicleRentalSystem>().SearchTenant(*entity))
            g.DrawString(LT("利用者 ") + tenant->human().name, kCenter, 19, Graphics::ANCHOR_CENTER,
                         ColorWhite);
    if (chip.category == MapChipData::CATEGORY_STAMINA_PUMP) DrawStock(g, kCenter);
}

}  // namespace game::popupBar
