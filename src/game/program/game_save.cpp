/*
 * Turns the running game into one byte record and back, and starts or clears a game. During play a
 * Property holds the plain numbers and texts, while the world, the tables, the delayed events and
 * the Morvo service keep their own state and are put into its binary blocks only for a save or a
 * load. A new game and a load both go through ClearGame and then start from the same default
 * values. PackGame returns the record without storing it; the bookkeeping in the system save is
 * done separately by GameSaved.
 */
#include "game/program/game_save.h"

#include "app/application.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/data/data.h"
#include "game/data/delay_event.h"
#include "game/economy/define.h"
#include "game/economy/my_coin.h"
#include "game/ecs/component_pool.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/save_version.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/morvo_service.h"
#include "game/program/game_form.h"
#include "game/program/realm.h"
#include "game/progress/event_scripts.h"
#include "io/property.h"
#include "io/stream_util.h"
#include "language/language.h"

namespace game::AppData {
namespace {

// Tables with values that change. For each: its block in the save, and the first version that has
// it.
struct TableBlock {
    BaseTable* table;
    int block;
    // A save of version 130 has the block of exchangeData (125) but not that of houseData (140),
    // so Load skips the latter and the table stays as ClearGame has left it.
    int sinceVersion;
};
// Clearing, loading and saving all loop over this list, so a table that is missing here is left
// out of all three. Saving ignores sinceVersion, because a new record gets the latest version
// anyway.
const TableBlock kTableBlocks[] = {
    {&Data::facilityData, SAVEB_FACILITY, 100}, {&Data::jobData, SAVEB_JOB, 100},
    {&Data::eventData, SAVEB_EVENT, 100},       {&Data::itemData, SAVEB_ITEM, 100},
    {&Data::mapChipData, SAVEB_CHIP, 100},      {&Data::researchData, SAVEB_RESEARCH, 100},
    {&Data::valuableData, SAVEB_VALUABLE, 100}, {&Data::tutorialData, SAVEB_TUTORIAL, 100},
    {&Data::equipData, SAVEB_EQUIP, 100},       {&Data::skillData, SAVEB_SKILL, 100},
    {&Data::campaignData, SAVEB_CAMPAIGN, 100}, {&Data::monsterData, SAVEB_MONSTER, 100},
    {&Data::missionData, SAVEB_MISSION, 100},   {&Data::materialShopData, SAVEB_MATERIAL_SHOP, 100},
    {&Data::trophyData, SAVEB_TROPY, 100},      {&Data::specialBossData, SAVEB_SPECIAL_BOSS, 100},
    {&Data::exchangeData, SAVEB_EXCHANGE, 125}, {&Data::houseData, SAVEB_HOUSE, 140},
    {&Data::surveyData, SAVEB_SURVEY, 140},     {&Data::collectionData, SAVEB_COLLECTION, 152},
};

Property Defaults() {
    Property save;
    save.pros = {Property()};
    save.ints = Section<int32_t>(List<int32_t>(SAVEI_END, 0));
    save.lngs = Section<int64_t>(List<int64_t>(SAVEL_END + 1, 0));
    save.strs = {"", ""};
    save.bins = Section<std::optional<morvo::Bytes>>(
        List<std::optional<morvo::Bytes>>(SAVEB_END, morvo::Bytes()));

    auto& ints = save.ints;
    for (int one :
         {SAVEI_INIT, SAVEI_QUALITY, SAVEI_SAVEDATA_VERSION, SAVEI_BEST_TOWN_RANK, SAVEI_MAP,
          SAVEI_BEST_PVP_BATTLE_RANK, SAVEI_PVP_BATTLE_RANK_STAGE, SAVEI_MONSTER_SHOP_RANK,
          SAVEI_MONSTER_SHOP_LEVEL, SAVEI_INHERITANCE_COMPENSATED})
        ints[one] = 1;
    ints[SAVEI_SEASON] = SEASON_WINTER;
    // The lowest version in kTableBlocks. PackGame replaces it with the current one.
    ints[SAVEI_SAVEDATA_APPLI_VERSION] = 100;
    ints[SAVEI_CHALLENGE_MISSION_ID] = ints[SAVEI_FREE_TRIAL_FRIEND_REST_NUM] = -1;
    return save;
}

morvo::Bytes ToBytes(const SaveWriter& out) { return {out.bytes().begin(), out.bytes().end()}; }

morvo::Bytes PackDelayEvents() {
    SaveWriter out;
    auto& events = Get().delayEvents_;
    out.Count(events);
    for (DelayEvent& event : events) event.Saved(out);
    return ToBytes(out);
}
// Must read in the order in which PackDelayEvents writes. ClearGame has emptied the list, so Count
// has to give it its length before the loop can fill the events.
void UnpackDelayEvents(std::span<const uint8_t> block, int version) {
    SaveReader in(block, Worlds::Instance().Main, version);
    auto& events = Get().delayEvents_;
    in.Count(events);
    for (DelayEvent& event : events) event.Saved(in);
}

// Takes over the memory of room for the stream and hands it back as the result, so the caller's
// buffer is used up by the call.
morvo::Bytes PackWorld(morvo::Bytes&& room) {
    World& world = Worlds::Instance().Main;
    world.entityManager().UpdateSerializationEntities();
    OutputStream out(std::move(room));
    world.Serialize(out);
    return std::move(out).ToByteArray();
}

// An empty record is refused before ClearGame, so the running game survives that error. The other
// checks need the parsed record and come when the old game is already gone.
void Load(std::span<const uint8_t> record) {
    if (record.empty()) throw IllegalFileException("there is no save");
    ClearGame();
    auto& save = Get().save_;
    save = std::make_unique<Property>(Defaults());
    save->Load(record);
    // A bin may hold no value at all, which is an error here, unlike an empty block. The result
    // refers into save->bins, so it has to be used before DisposeBin.
    auto block = [&](int id) -> const morvo::Bytes& {
        const auto& bytes = save->bins[id];
        if (!bytes) throw IllegalFileException(fmt::format("block {} is missing", id));
        return *bytes;
    };
    // Checked before the first block is unpacked, since the layout of the blocks depends on the
    // version.
    int version = Saved(SAVEI_SAVEDATA_APPLI_VERSION);
    if (version > LAST_SAVEDATA_VERSION)
        throw IllegalFileException(
            fmt::format("a save of version {}", version),
            Language::LT("書き込まれているバージョンが新しすぎるため読み込めません。"
                         "アップデートが必要です。"));
    World& world = Worlds::Instance().Main;
    for (const TableBlock& table : kTableBlocks)
        if (version >= table.sinceVersion) table.table->Unpack(world, block(table.block), version);
    ReadRealm(world, block(SAVEB_WORLD), version);
    MorvoService::GetInstance().LoadGame(block(SAVEB_MORVO_SERVICE));
    UnpackDelayEvents(block(SAVEB_DELAY_EVENTS), version);
    save->DisposeBin();
}

}  // namespace

// Leaves save_ null, so the caller must set a new Property before it uses values of the game
// through Saved.
void ClearGame() {
    World& world = Worlds::Instance().Main;
    world.Destroy();
    OrderPools();
    Get().delayEvents_.clear();
    ForgetPickedLines();
    for (const TableBlock& table : kTableBlocks) table.table->Forget(world);
    Data::InitAllData();
    Get().autoSave_ = false;
    Get().save_ = nullptr;
    IApplication::SetResolutionScaleRatio(100);
    ForgetFaults();
}

void NewGame(int map, std::string_view name, int gender) {
    constexpr int kMorning = 7 * 3600;
    ClearGame();
    Get().save_ = std::make_unique<Property>(Defaults());
    Saved(SAVEI_MAP) = map;
    Saved(SAVES_NAME) = name;
    Saved(SAVEI_GENDER) = gender;
    Saved(SAVEI_TIME) = kMorning;
    Saved(SAVEI_QUALITY) = PRIORITY_DRAW;
    MorvoService::GetInstance().NewGame();
    MyCoin::GetInstance().AddCoin(Define::INITIAL_COIN);

    Saved(SYSSAVEI_CURRENT_SAVE) = Saved(SYSSAVEI_YEAR) = 0;
    // Set only while it is still zero, so later new games keep the time of the first one.
    if (int64_t& first = Saved(SYSSAVEL_FIRST_BOOT_TIME_MILLIS); first == 0)
        first = GetTimeMillis();
    Saved(SYSSAVEL_BEGIN_TIME_MILLIS) = GetTimeMillis();
    Saved(SYSSAVEL_PLAY_TIME_MILLIS) = 0;
    ChangeResolution();
}

// ReadSave runs before Load clears anything. The resolution and the atlas setting depend on values
// from the save, so they follow the load.
void LoadGame(SaveFile file) {
    Load(ReadSave(file));
    Saved(SYSSAVEL_BEGIN_TIME_MILLIS) = GetTimeMillis();
    Saved(SYSSAVEI_IMAGE_ATLAS_ENABLE) = IsPriorityDrawing();
    ChangeResolution();
}

morvo::Bytes PackGame() {
    Property& save = Deref(Get().save_.get());
    // Writes the middle of the view into the save values, so it must run before the record is
    // built.
    if (const auto& town = Get().frmGame_) town->RememberView();
    Saved(SAVEI_SAVEDATA_VERSION) = 1;
    Saved(SAVEI_SAVEDATA_APPLI_VERSION) = LAST_SAVEDATA_VERSION;
    Saved(SAVEL_SAVEDATA_DATE) = GetTimeMillis();
    static morvo::Bytes room;  // buffer of the last save; new memory would take longer
    save.bins[SAVEB_WORLD] = PackWorld(std::move(room));
    // These come after the world, because its systems still change them just before they are saved.
    save.bins[SAVEB_MORVO_SERVICE] = MorvoService::GetInstance().WriteGame();
    save.bins[SAVEB_DELAY_EVENTS] = PackDelayEvents();
    for (const TableBlock& table : kTableBlocks) save.bins[table.block] = table.table->Pack();
    morvo::Bytes record = save.ToByteArray();
    // Takes the big buffer back for the next save. This has to wait until ToByteArray has read the
    // block, and must happen before DisposeBin.
    room = std::move(*save.bins[SAVEB_WORLD]);
    save.DisposeBin();
    Log::Println(fmt::format("save:{}byte", record.size()));
    return record;
}

void GameSaved() {
    Saved(SYSSAVEL_BEGIN_TIME_MILLIS) = GetTimeMillis();
    Saved(SYSSAVEI_SAVE_EXISTS) = 0;
    Saved(SYSSAVEI_LAST_SAVE_SLOT) = 0;
    Saved(SYSSAVEL_CREATED_ENTITES_NUM) =
        Worlds::Instance().Main.entityManager().createdEntitesNum();
    Property& slot = Get().sysSave_->pros[0];
    // Puts the date into the decimal places of one number: year 3, month 4, week 2 gives 30402.
    // Month and week must stay below 100 to keep their places apart.
    slot.ints[SYSGAMESAVEI_SAVE_DATE] =
        GetYear() * 10000 + Saved(SAVEI_MONTH) * 100 + Saved(SAVEI_WEEK);
    slot.ints[SYSGAMESAVEI_SAVE_YEAR] = GetYear();
    slot.ints[SYSGAMESAVEI_SAVE_MONTH] = Saved(SAVEI_MONTH);
    slot.strs[SYSGAMESAVES_SAVE_MONEY] = "0";
    Get().saveLine_++;
}

void ReserveAutoSave() { Get().autoSave_ = true; }
bool IsReservedAutoSave() { return Get().autoSave_; }
void ResetAutoSaveReservation() { Get().autoSave_ = false; }

// Can be asked without a game, when save_ is null; the answer is then 0, and false in
// IsPriorityDrawing.
int GetPriority() { return Get().save_ ? Saved(SAVEI_QUALITY) : 0; }
bool IsPriorityDrawing() { return Get().save_ && Saved(SAVEI_QUALITY) == PRIORITY_DRAW; }

void ChangeResolution() {
    constexpr int kPercent[] = {100, 75, 50};
    // The saved value is an index: 1 gives 75 percent. A negative one becomes huge as size_t, so
    // it fails the comparison like one that is too large, and the ratio stays as it was.
    if (size_t chosen = size_t(Saved(SAVEI_RESOLUTION)); chosen < std::size(kPercent))
        IApplication::SetResolutionScaleRatio(kPercent[chosen]);
}

// One bit for each menu from 0 to 31; the mask keeps the shift within the int, so 33 would use the
// bit of menu 1.
void OpenMenu(int menu) { Saved(SAVEI_MANU_FLAG) |= 1 << (menu & 31); }
bool IsMenuOpen(int menu) { return Saved(SAVEI_MANU_FLAG) >> (menu & 31) & 1; }

}  // namespace game::AppData
