/*
 * Shows samples of popups, bars, gauges and effects, so that their look can be checked without
 * playing up to them. Each row waits for the decide key, fills a sample from the first records of
 * the data tables or from fixed text, and hands it to the system that displays it. Rows whose
 * result appears on the map or over it close the menu afterwards; the others report with a
 * message. EveryEffect only describes the effects, while ShowAllEffects gives them their places
 * and creates them.
 */
#include "game/debug/view_rows.h"

#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/common/resource_sets.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/treasure_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/debug/towns.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/town/town_system.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"

namespace game {
namespace {

// The first record of a table
template <class T>
int First(Table<T>& table) {
    for (const T& record : table) return record.id;
    // An empty table gives 0 instead of an error.
    return 0;
}

// Returns a reference into the table, so there is nothing to give back when no chip matches, and
// it throws instead.
const MapChipData& FirstChip(int category) {
    for (const MapChipData& chip : Data::mapChipData)
        if (chip.category == category) return chip;
    throw std::out_of_range("no chip is of that category");
}

// One gauge of each kind above the first three people
void ShowGauges(World& world) {
    using G = GaugeComponent;
    // What option means depends on the gauge: the first two carry FLAG_PARAMETER and name a
    // parameter, while the last leaves the flag out and holds the id of an equipment.
    const NewGauge gauges[] = {
        {.type = G::TYPE_EXP,
         .img = RESGAUGE_IMG_EXP,
         .maxFrame = 60,
         .flag = G::FLAG_PARAMETER | G::FLAG_LINKAGE,
         .option = Param::HP,
         .option2 = 25},
        {.type = G::TYPE_RECOVERY,
         .img = RESGAUGE_IMG_RECOVERY,
         .maxFrame = 60,
         .flag = G::FLAG_PARAMETER | G::FLAG_LINKAGE,
         .option = Param::Energy},
        {.type = G::TYPE_EQUIP_EXP,
         .img = RESGAUGE_IMG_EQIUP_EXP,
         .maxFrame = 60,
         .flag = G::FLAG_LINKAGE,
         .option = First(Data::equipData),
         .option2 = 5},
    };
    // Moves on by one gauge per person, so each gets a different one. With two people the last
    // gauge is left out, and from the fourth person on nothing is created.
    const NewGauge* next = std::begin(gauges);
    for (Entity* human : world.GetSubSet(ComponentType::Human).ToList())
        if (next != std::end(gauges)) world.CreateGauge(*human, *next++);
}

}  // namespace

void ShowPopups(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (const char* text : {"ﾎﾟｯﾌﾟｱｯﾌﾟは<co=ff0000>ﾁｭｰﾄﾘｱﾙ</co>の上にでるんだよ。",
                             "ﾎﾟｯﾌﾟｱｯﾌﾟは<co=ff0000>ﾁｭｰﾄﾘｱﾙ</co>の上にでるんだす。",
                             "ﾎﾟｯﾌﾟｱｯﾌﾟは<co=ff0000>ﾁｭｰﾄﾘｱﾙ</co>の上にでるんだで。"})
        InfoSystem::AddPopup(menu.world(), text);
    menu.Pop();
}

void ShowTutorialBar(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& bars = menu.Sys<InfoSystem>();
    // Uses the first tutorial record, so the table must not be empty.
    bars.AddPopupBar(bars.CreateTutorialBar(*Data::tutorialData.begin()));
    menu.Pop();
}

void ShowMissionBar(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& bars = menu.Sys<InfoSystem>();
    bars.AddPopupBar(bars.CreateMissionBar("学生男子  が  50人駅を利用する"));
    menu.Pop();
}

// Mixes a fixed text with a picture picked at random from all treasures, so repeated calls can
// look different.
void ShowTreasurePopup(DebugForm& menu, const Keys& keys) {
    constexpr int kChests = 2;  // of the set material
    if (!keys.decide) return;
    List<int> pictures;
    for (const TreasureData& chest : Data::treasureData) pictures.push_back(chest.img);
    InfoSystem::AddPopup(
        menu.world(),
        AppData::LT("から<0>｢<1>｣を<2>個ゲット",
                    fmt::format("{}\t{}\t{}", "施設", "上級倉庫 宝物", 1)),
        InfoSystem::Header{AppData::RSRES_MATERIAL, kChests, Random::Pick(pictures)});
}

void ShowSlideBar(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    Entity* town = menu.Sys<TownSystem>().currentTown();
    // Without a town the menu stays open, as only the successful way reaches Pop.
    if (!IsAlive(town)) return Toast::Add("ﾀｳﾝﾎｰﾙなし");
    auto& bars = menu.Sys<InfoSystem>();
    bars.AddSlideBar(bars.CreateAttackNoticeBar(*town));
    menu.Pop();
}

void OpenAllMenus(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // The ids start at 1, so kCount itself is included. The menu is reset once, after all of them
    // are open.
    for (int id = 1; id <= MenuSystem::kCount; id++) AppData::OpenMenu(id);
    menu.Sys<MenuSystem>().ResetMenu(menu.world());
    menu.Message("全メニューを開放しました。");
}

// All effects get the same position, and the caller moves them apart. The meaning of value1 and
// value2 changes with the type: a number to show, a parameter or the id of a record. Only the
// level-up effect uses the parent.
std::vector<NewEffect> EveryEffect(Spot at, Entity* parent) {
    using E = EffectComponent;
    using namespace AppData;
    int store = FirstChip(MapChipData::CATEGORY_WAREHOUSE).id;
    // For effects that show something gained: the amount goes into value1 and the id into value2.
    // The amount is 3 unless given, as with the 25 for stamina.
    auto gain = [&](int type, int id, int count = 3) {
        return NewEffect{.at = at, .type = type, .value1 = count, .value2 = id, .maxFrame = 40};
    };
    return {
        {.at = at, .res = RSRES_COM, .seb = RESCOM_SEB_EFFECT_00, .maxFrame = 40},
        {.at = at,
         .type = E::TYPE_DAMAGE_NUM,
         .value1 = 120,
         .res = RSRES_COM,
         .seb = RESCOM_SEB_NUM_RED,
         .maxFrame = 30,
         .scale = 150},
        {.at = at, .type = E::TYPE_TIME, .value1 = 2400, .maxFrame = 40},
        {.at = at,
         .type = E::TYPE_NUMBER,
         .value1 = 42,
         .res = RSRES_COM,
         .seb = RESCOM_SEB_NUM_BLUE,
         .maxFrame = 40},
        {.at = at, .type = E::TYPE_LEVEL_UP, .value1 = Param::HP, .maxFrame = 30, .parent = parent},
        {.at = at,
         .type = E::TYPE_JUMP_NUM,
         .value1 = 7,
         .res = RSRES_NUM,
         .seb = RESNUM_SEB_JUMPING,
         .maxFrame = 40},
        {.at = at, .type = E::TYPE_WAREHOUSE_BALLOON, .value1 = store, .maxFrame = 100},
        gain(E::TYPE_COLLECT_STAMINA, 0, 25),
        gain(E::TYPE_GET_POINT, Param::Wood),
        gain(E::TYPE_GET_EQUIP, First(Data::equipData)),
        gain(E::TYPE_GET_FURNITURE, store),
        {.at = at, .type = E::TYPE_HOWAN, .res = RSRES_COM, .seb = RESCOM_SEB_LOCK, .maxFrame = 20},
        {.at = at,
         .type = E::TYPE_ATTACK_STR,
         .value1 = 4,
         .res = RSRES_GAME,
         .seb = RESGAME_SEB_HIT_WORDS,
         .maxFrame = 30},
        gain(E::TYPE_GET_ITEM, First(Data::itemData)),
        gain(E::TYPE_GET_VALUABLE, First(Data::valuableData)),
        {.at = at,
         .type = E::TYPE_SKILL_BALLOON,
         .value1 = First(Data::skillData),
         .res = RSRES_GAME,
         .seb = RESGAME_SEB_SKILL_BALLOON,
         .maxFrame = 20},
        gain(E::TYPE_GET_SKILL, First(Data::skillData)),
        {.at = at, .type = E::TYPE_TRAIL, .maxFrame = 10},
        {.at = at,
         .type = E::TYPE_EQUIP_LEVEL_UP,
         .res = RSRES_COM,
         .seb = RESCOM_SEB_LEVEL_UP,
         .maxFrame = 40},
        {.at = at,
         .type = E::TYPE_RECOVERY_NUM,
         .value1 = 8,
         .res = RSRES_COM,
         .seb = RESCOM_SEB_NUM_M_02_GREEN,
         .maxFrame = 30},
        gain(E::TYPE_GET_JOB, First(Data::jobData)),
        gain(E::TYPE_GET_COLLECTION, First(Data::collectionData)),
        {.at = at,
         .type = E::TYPE_AROUND_EFFECT,
         .value1 = Param::HP,
         .value2 = 10,
         .res = RSRES_GAME,
         .seb = RESGAME_SEB_AROUND_BALLOON,
         .maxFrame = 40},
    };
}

void FoundTown(DebugForm& menu, const Keys& keys) {
    if (keys.decide)
        menu.Message(BuildTown(menu.world(), "hall") ? "役場が建ちました。" : "場所がありません。");
}

// In rows of four around the cursor
void ShowAllEffects(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    constexpr int COLUMNS = 4, WIDTH = 52, HEIGHT = 48;
    World& world = menu.world();
    Entity* somebody = world.GetSubSet(ComponentType::Human).entity();
    Pos middle = GameForm::GetCursor();
    int i = 0;
    // The list is a fresh copy for each call, so its entries can be changed here before they are
    // created.
    for (NewEffect& effect : EveryEffect({0, 0, 0}, somebody)) {
        // Centres the four columns on the cursor, at -78, -26, 26 and 78, while the rows start 96
        // above it. Effect 5 is in column 1 and row 1, so it lands 26 to the left and 48 above.
        int x = middle.x + (i % COLUMNS) * WIDTH - COLUMNS * WIDTH / 2 + WIDTH / 2;
        int y = middle.y + (i / COLUMNS) * HEIGHT - 2 * HEIGHT;
        // The grid is laid out in screen directions, but effects are placed in the top view.
        // Without the conversion the rows would come out slanted.
        effect.at = {float(Coordinate::IsometricToTopViewX(x, y)), 0,
                     float(Coordinate::IsometricToTopViewY(x, y))};
        // A trail also needs a second point in its values, here 30 to the right of its cell. It
        // stays in the coordinates of the grid and is not converted.
        if (effect.type == EffectComponent::TYPE_TRAIL) effect.value1 = x + 30, effect.value2 = y;
        world.CreateEffect(effect);
        i++;
    }
    ShowGauges(world);
    menu.Pop();
}

}  // namespace game
