// The tools of the developer menu, in the order of the screen.
#include "game/debug/rows.h"

#include "base/config.h"
#include "base/log.h"
#include "base/profiler.h"
#include "game/combat/guerrilla_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/keyboard_form.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/event_data.h"
#include "game/data/gacha_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/material_data.h"
#include "game/data/mission_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "game/data/treasure_data.h"
#include "game/data/valuable_data.h"
#include "game/debug/airship_form.h"
#include "game/debug/area_rows.h"
#include "game/debug/arena_rows.h"
#include "game/debug/battles.h"
#include "game/debug/board_rows.h"
#include "game/debug/debug_form.h"
#include "game/debug/debug_visualize_system.h"
#include "game/debug/demo_form.h"
#include "game/debug/expedition_battle_form.h"
#include "game/debug/fight_rows.h"
#include "game/debug/gallery.h"
#include "game/debug/goods_rows.h"
#include "game/debug/house_rows.h"
#include "game/debug/lineup_form.h"
#include "game/debug/monster_rows.h"
#include "game/debug/people_rows.h"
#include "game/debug/screen_rows.h"
#include "game/debug/screens_by_name.h"
#include "game/debug/shop_rows.h"
#include "game/debug/town_rows.h"
#include "game/debug/towns.h"
#include "game/debug/view_rows.h"
#include "game/economy/my_coin.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/construction_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/library_texts.h"
#include "game/view/toast.h"
#include "host/host_page.h"

namespace game {

// Left adds count - 1 instead of subtracting 1, so the sum never goes below zero and the remainder
// wraps it: with 5 things, left at index 0 gives (0 + 4) % 5 = 4. Right wins if both keys are set.
// With no key, an index of count or more is still folded back into range. An empty list gives 0,
// which avoids a division by zero but is no valid index then. The index passed in must not be
// negative.
int Cycle(int index, int count, const Keys& keys) {
    if (count <= 0) return 0;
    int step = keys.right ? 1 : keys.left ? count - 1 : 0;
    return (index + step) % count;
}

namespace {

using Menu = DebugForm;
using V = DebugVisualizeSystem;

// ---- The right column

std::string Open(Menu&) { return "開く"; }
std::string Run(Menu&) { return "決定で実行"; }
std::string Empty(Menu&) { return ""; }
// The arrows tell the player that left and right change the value.
template <class T>
std::string Between(const T& value) {
    return fmt::format("← {} →", value);
}
std::string OnOff(bool on) { return fmt::format("←  {} →", on ? "ON" : "OFF"); }
// The field is a template argument, not a captured value. Each use therefore becomes a plain
// function that can stand in the constant table of rows.
template <int Menu::Choices::*choice>
std::string Chosen(Menu& menu) {
    return Between(menu.choice.*choice);
}

// The number and name of the chosen record of a table
template <int Menu::Choices::*choice, auto& table>
std::string Named(Menu& menu) {
    // Uses the choice as a record id. Ids may have gaps, so Find can give null, and the row then
    // shows the number without a name.
    int id = menu.choice.*choice;
    const auto* record = table.Find(id);
    return Between(fmt::format("#{} {}", id, record ? AppData::LT(record->name) : ""));
}

// ---- Functions for several rows

// A text that can be a template argument.
template <size_t size>
struct Literal {
    // Has to stay public: the language allows a class as the type of a template argument only if
    // all its members are public.
    char text[size];
    // The size includes the closing zero, so the copy is still a proper C string. The constructor
    // is not explicit, which lets a row pass a quoted text directly as a template argument.
    constexpr Literal(const char (&from)[size]) { std::copy_n(from, size, text); }
};

// The action of rows that only show text, such as the separators and the clock; it ignores the
// keys.
void Heading(Menu&, const Keys&) {}

template <int state>
void ShowPage(Menu& menu, const Keys& keys) {
    if (keys.decide) menu.ChangeState(state);
}

// Takes a function or a lambda without captures, and calls it at each press, so the form is made
// when it is needed and not with the table. The menu stays below the new form, unlike in
// ReplaceByForm.
template <auto make>
void OpenForm(Menu& menu, const Keys& keys) {
    if (keys.decide) menu.Push(make());
}

template <class Form>
void ReplaceByForm(Menu& menu, const Keys& keys) {
    if (keys.decide) menu.ReplaceBy(std::make_shared<Form>());
}

// Left and right choose one of `count` things; decide calls `act` for it.
template <int Menu::Choices::*choice, auto count, auto act>
void Choose(Menu& menu, const Keys& keys) {
    // A reference into menu.choice, so the choice outlasts the call and the text function of the
    // row sees it. Moving comes first: if a direction and decide arrive together, only the choice
    // changes. The count is asked for at each step and not stored, because tables get their size
    // at run time. Several rows hand the index on as a record id.
    int& index = menu.choice.*choice;
    if (keys.left || keys.right)
        index = Cycle(index, count(), keys);
    else if (keys.decide)
        act(menu, index);
}
template <auto& things>
int CountOf() {
    // std::size accepts plain arrays as well as tables with a size method, so one function serves
    // both.
    return int(std::size(things));
}

// ---- The tables

void FindAll(const BaseTable& table, int stock) {
    // Walks over ids from 0 to size - 1 and skips those without a record.
    for (int id = 0; id < table.size(); id++) {
        BaseData* record = table.Find(id);
        if (!record) continue;
        record->Find(true);
        // Not every record keeps a stock. The cast gives null for those, and they are merely
        // marked as found. For the others each press adds the stock again.
        if (auto* stocked = dynamic_cast<IStock*>(record)) stocked->AddStock(stock);
    }
}

template <auto& table, int stock, Literal done>
void FindTable(Menu& menu, const Keys& keys) {
    if (!keys.decide) return;
    FindAll(table, stock);
    menu.Message(done.text);
}

void FindEverything(Menu& menu, const Keys& keys) {
    if (!keys.decide) return;
    // The gacha tables are left out. A table doesn't tell its record type, so a spare record is
    // made just for the test and dropped right after it; this works for an empty table too.
    for (const BaseTable* table : Data::Tables())
        if (!dynamic_cast<BaseGacha*>(table->make().get())) FindAll(*table, 10);
    menu.Message("全てのデータを発見しました。");
}

void FindGlobalItems(Menu& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (ItemData& item : Data::itemData) {
        if (item.category != ItemData::CATEGORY_GLOBAL_ITEM) continue;
        // Only the mark depends on the state of the item; the stock grows by 10 at each press,
        // also for items found long ago.
        if (item.isUnfound()) item.Find(true);
        item.AddStock(10);
    }
    menu.Message("全てのアイテムを発見しました。");
}

void FindJobs(Menu&, const Keys& keys) {
    if (!keys.decide) return;
    for (JobData& job : Data::jobData) {
        if (job.isUnfound()) job.Find(true);
        // Outside the condition, so jobs that are already found get their 99 chances as well, and
        // get them again at each press.
        job.AddRecruitChance(99);
    }
    Toast::Add("全職業を発見しました。<br>雇用権利を99回増やしました。");
}

// ---- Time. The clock of the game differs from that of the machine by the values of four rows.

template <int AppData::State::*offset, Literal unit>
constexpr Row ClockRow(const char* label) {
    // The lambdas use the template arguments without capturing them, so the whole row can be built
    // at compile time.
    return {label,
            [](Menu&) {
                // The unit is translated at each drawing, since the constant table can hold only
                // the raw text.
                return fmt::format("  ←  {} {} →", AppData::Get().*offset, AppData::LT(unit.text));
            },
            [](Menu&, const Keys& keys) {
                // Both keys together cancel out to 0. The offset has no limits and may become
                // negative, which sets the game clock back.
                AppData::Get().*offset += int(keys.right) - int(keys.left);
            }};
}

template <ItemData::CoinType type>
constexpr Row CoinRow(const char* label) {
    return {label, [](Menu& menu) { return Between(CoinsInTown(menu, type)); },
            [](Menu& menu, const Keys& keys) { ChangeCoins(menu, type, keys); }};
}

void AskForText(Menu& menu, const Keys& keys) {
    if (!keys.decide) return;
    // The callback below holds a bare pointer to this form, so the form has to exist until the
    // callback has run. It pushes the dialog through AppData and doesn't touch the menu.
    auto ask = KeyboardForm::MakeKeyboardForm(0, "文字入力", "", 14);
    menu.Push(ask, [form = ask.get()](int) {  // the menu may be closed before the answer
        AppData::Push(MakeDialog(form->isChange_ ? form->resultText_ : "変更なし"));
    });
}

std::string GameClock(Menu&) {
    return Lib::FormatDateString(AppData::GetTimeMillis(), "(yyyy-MM-dd HH:mm:ss)");
}

void ChangeMonth(Menu&, const Keys& keys) {
    // A reference to the saved value, so the new month is stored at once. It runs from 0 to 11 and
    // wraps without changing a year. Unlike ChangeHour, this sends no event.
    int32_t& month = AppData::Saved(AppData::SAVEI_MONTH);
    month = Cycle(month, 12, keys);
}

void ChangeHour(Menu& menu, const Keys& keys) {
    // Leaves early without a key, because going on would cut the time back to the full hour and
    // send an event at each call.
    if (!keys.left && !keys.right) return;
    int before = AppData::GetHour(), after = Cycle(before, 24, keys);
    // The time is saved in seconds of the day: hour 17 becomes 61200. Minutes and seconds are
    // lost, and stepping from 23 to 0 stays within the same day, since no date is changed here.
    AppData::Saved(AppData::SAVEI_TIME) = after * 3600;
    // Sent after the time is stored, so that receivers who ask for the hour get the new one.
    menu.world().Send(EventType::ChangeHour, before, after);
}

// ---- Screens

void ChoosePlatform(Menu& menu, const Keys& keys) {
    // Switches between 0 and 1, so left and right do the same.
    if (keys.left || keys.right) menu.choice.platform ^= 1;
    // Set at each call, not only after a key, so the configuration follows the menu's choice as
    // soon as the row is handled. Init comes last because it has to see the new type.
    Config::APPLI_TYPE =
        menu.choice.platform ? Config::APPLITYPE_IPHONE : Config::APPLITYPE_ANDROID;
    Config::Init();
}

// Distances of a camera that this game does not have
template <int Menu::Choices::*distance, int step>
constexpr Row PlaneRow(const char* label) {
    return {label, Chosen<distance>, [](Menu& menu, const Keys& keys) {
                menu.choice.*distance += step * (int(keys.right) - int(keys.left));
            }};
}

template <int shopItem>
void Share(Menu& menu, const Keys& keys) {
    if (keys.decide) SharePhoto(menu, shopItem);
}

template <int flag>
constexpr Row Overlay(const char* label) {
    return {label, [](Menu& menu) { return Between(menu.Sys<V>().CheckDebug(flag) ? "○" : "×"); },
            [](Menu& menu, const Keys& keys) {
                // One condition for all the keys: two of them at once switch the flag once and not
                // back again. The state lives in the visualize system, from which the text of the
                // row reads it.
                if (keys.decideHeld || keys.left || keys.right) menu.Sys<V>().SwitchDebug(flag);
            }};
}

// ---- Sounds

struct NamedSound {
    // Only shown in the menu; playing and stopping go by the id.
    const char* name;
    int id;
};
// The position in this list is what menu.choice.bgm stores, and the rows for music and for effects
// both look it up here.
constexpr NamedSound MUSIC[] = {
    {"main", AppData::RESSOUND_SND_BGM_MAIN},
    {"title", AppData::RESSOUND_SND_BGM_TITLE},
    {"battle", AppData::RESSOUND_SND_BGM_BATTLE},
    {"melancholic", AppData::RESSOUND_SND_BGM_MELANCHOLIC},
    {"jingle_fanfare_ushiro", AppData::RESSOUND_SND_JINGLE_FANFARE_USHIRO},
};
// The first entry is also the last of MUSIC. From there it plays through PlayBgm, from here
// through PlaySe.
constexpr NamedSound EFFECTS[] = {
    {"jingle_fanfare_ushiro", AppData::RESSOUND_SND_JINGLE_FANFARE_USHIRO},
    {"jingle_sad", AppData::RESSOUND_SND_JINGLE_SAD},
    {"jingle_happy", AppData::RESSOUND_SND_JINGLE_HAPPY},
    {"jingle_fanfare_mae", AppData::RESSOUND_SND_JINGLE_FANFARE_MAE},
    {"se_bird_oh", AppData::RESSOUND_SND_SE_BIRD_OH},
    {"se_lvup", AppData::RESSOUND_SND_SE_LVUP},
    {"se_kiran2", AppData::RESSOUND_SND_SE_KIRAN2},
    {"se_capstone_b_hp", AppData::RESSOUND_SND_SE_CAPSTONE_B_HP},
    {"se_kiran1", AppData::RESSOUND_SND_SE_KIRAN1},
    {"se_tekkyo", AppData::RESSOUND_SND_SE_TEKKYO},
    {"se_decide", AppData::RESSOUND_SND_SE_DECIDE},
    {"se_heal", AppData::RESSOUND_SND_SE_HEAL},
    {"se_1_do_sp", AppData::RESSOUND_SND_SE_1_DO_SP},
    {"se_miss", AppData::RESSOUND_SND_SE_MISS},
    {"se_secchi", AppData::RESSOUND_SND_SE_SECCHI},
    {"se_bu", AppData::RESSOUND_SND_SE_BU},
    {"se_wave", AppData::RESSOUND_SND_SE_WAVE},
    {"se_click_high", AppData::RESSOUND_SND_SE_CLICK_HIGH},
    {"se_click_low", AppData::RESSOUND_SND_SE_CLICK_LOW},
    {"se_btl_arrow", AppData::RESSOUND_SND_SE_BTL_ARROW},
    {"se_btl_slash", AppData::RESSOUND_SND_SE_BTL_SLASH},
    {"se_btl_attack_enemy", AppData::RESSOUND_SND_SE_BTL_ATTACK_ENEMY},
    {"se_btl_critical", AppData::RESSOUND_SND_SE_BTL_CRITICAL},
    {"se_btl_magic", AppData::RESSOUND_SND_SE_BTL_MAGIC},
    {"se_btl_runaway", AppData::RESSOUND_SND_SE_BTL_RUNAWAY},
    {"se_btl_guard", AppData::RESSOUND_SND_SE_BTL_GUARD},
};

// The index is the number on the screen. Never insert a row; add new tools at the end.
constexpr Row ROWS[] = {
    /*   0 */ {"遠征バトル", Open, ReplaceByForm<ExpeditionBattleForm>},
    /*   1 */ {"施設利用確認", Open, ShowPage<Menu::STATE_USE_FACILITY>},
    /*   2 */ {"イベント確認一覧", Open, ShowPage<Menu::STATE_EVENTS>},
    /*   3 */ {"モンスター", Open, ShowPage<Menu::STATE_MONSTER>},
    /*   4 */
    {"BGM テスト", [](Menu& menu) { return Between(MUSIC[menu.choice.bgm].name); },
     Choose<&Menu::Choices::bgm, CountOf<MUSIC>,
            [](Menu&, int index) {
                // Silences effects that are still sounding, such as a long jingle started from the
                // next row, before the music begins.
                AppData::StopAllSe();
                AppData::PlayBgm(MUSIC[index].id);
            }>},
    /*   5 */
    {"SE  テスト", [](Menu& menu) { return Between(EFFECTS[menu.choice.se].name); },
     Choose<&Menu::Choices::se, CountOf<EFFECTS>,
            [](Menu& menu, int index) {
                // The piece to stop comes from the choice in row 4, so the two rows share
                // menu.choice.bgm.
                AppData::StopBgm(MUSIC[menu.choice.bgm].id);
                AppData::StopAllSe();
                AppData::PlaySe(EFFECTS[index].id);
            }>},
    /*   6 */
    {"オートセーブ ", [](Menu&) { return OnOff(!AppData::Get().debugAutoSaveOff); },
     [](Menu&, const Keys& keys) {
         // The field says that saving is off while the row shows whether it is on, hence the
         // negation in the text above.
         if (keys.left || keys.right) AppData::Get().debugAutoSaveOff ^= true;
     }},
    /*   7 */ {"ｹﾞｰﾑ内ﾘｱﾙﾀｲﾑの変動", Empty, Heading},
    /*   8 */ ClockRow<&AppData::State::debugRealTimeChangeYears, "年">("年"),
    /*   9 */ ClockRow<&AppData::State::debugRealTimeChangeDays, "日">("日"),
    /*  10 */ ClockRow<&AppData::State::debugRealTimeChangeHours, "時間">("時"),
    /*  11 */ ClockRow<&AppData::State::debugRealTimeChangeMinutes, "分">("分"),
    /*  12 */ {"", GameClock, Heading},
    /*  13 */
    {"<pic=money>", [](Menu&) { return Between(MyCoin::GetInstance().GetCoin()); },
     [](Menu&, const Keys& keys) {
         // Right wins if both keys are set. Both branches go through MyCoin with the log type of
         // the game instead of setting the amount directly.
         if (keys.right)
             MyCoin::GetInstance().AddCoin(100, MyCoin::LOGTYPE_GAME);
         else if (keys.left)
             MyCoin::GetInstance().UseCoin(100, MyCoin::LOGTYPE_GAME);
     }},
    /*  14 */ {"ポイント最大", Run, FillPoints},
    /*  15 */ {"スタミナ最大", Run, FillStamina},
    /*  16 */ {"全ﾃﾞｰﾀ 全発見", Run, FindEverything},
    /*  17 */ {"ﾁｯﾌﾟ 全発見", Run, FindTable<Data::mapChipData, 10, "全てのチップを発見しました。">},
    /*  18 */ {"装備 全発見", Run, FindTable<Data::equipData, 10, "全ての装備を発見しました。">},
    /*  19 */ {"全体用ｱｲﾃﾑ 全発見", Run, FindGlobalItems},
    /*  20 */
    {"ｱｲﾃﾑ 取得",
     [](Menu& menu) {
         // Null means that there is no item for this choice, and the row then shows nothing at
         // all.
         const ItemData* item = TownItem(menu.choice.item);
         return item ? fmt::format("←#{} {}→", item->id, AppData::LT(item->name)) : "";
     },
     Choose<&Menu::Choices::item, CountTownItems, GetTownItem>},
    /*  21 */ {"技 全発見", Run, FindTable<Data::skillData, 10, "全ての技を発見しました。">},
    /*  22 */ {"ﾄﾛﾌｨ 全発見", Run, FindTable<Data::trophyData, 1, "全てのﾄﾛﾌｨを発見しました。">},
    /*  23 */ {"住居 全発見", Run, FindTable<Data::houseData, 1, "全ての住居を発見しました。">},
    /*  24 */ {"全職業発見 & 権利+99", Run, FindJobs},
    /*  25 */ {"ｽﾗｲﾄﾞﾊﾞｰ確認", Run, ShowSlideBar},
    /*  26 */
    {"プラットフォーム",
     [](Menu& menu) { return Between(menu.choice.platform ? "iOS" : "Android"); }, ChoosePlatform},
    /*  27 */
    {"サブフォーム", Chosen<&Menu::Choices::subForm>,
     Choose<&Menu::Choices::subForm, [] { return int(TYPE_END); }, OpenScreen>},
    /*  28 */ {"ハイスコア", Open, ShowHighscore},
    /*  29 */
    {"イベント", Chosen<&Menu::Choices::event>,
     Choose<&Menu::Choices::event, CountOf<Data::eventData>,
            [](Menu&, int id) { AppData::ExecEvent(id); }>},
    /*  30 */
    {"会話", Chosen<&Menu::Choices::talk>,
     Choose<&Menu::Choices::talk, CountOf<Data::talkData>,
            [](Menu& menu, int id) { menu.Push(MakeTalkForm(id, "")); }>},
    /*  31 */
    {"ｲﾍﾞﾝﾄﾒｯｾｰｼﾞ", Chosen<&Menu::Choices::eventMessage>,
     Choose<&Menu::Choices::eventMessage, CountOf<Data::eventMessageData>, ShowEventMessage>},
    /*  32 */ {"ポップアップ", Empty, ShowPopups},
    /*  33 */ {"チュートリアル", Empty, ShowTutorialBar},
    /*  34 */ {"ミッション", Empty, ShowMissionBar},
    /*  35 */
    {"取得イベント", [](Menu& menu) { return Between(GAIN_NAMES[menu.choice.getEvent]); },
     Choose<&Menu::Choices::getEvent, CountOf<GAIN_NAMES>, ShowGain>},
    /*  36 */
    {"ｲﾒｰｼﾞｱﾄﾗｽ", Empty,
     [](Menu& menu, const Keys& keys) {
         if (keys.decideHeld) menu.ShowPage(Menu::STATE_ATLAS);
     }},
    /*  37 */ Overlay<V::DEBUG_DISP_ASTAR>("経路探索可視化"),
    /*  38 */ Overlay<V::DEBUG_DISP_NODE_COST>("ノードコスト表示"),
    /*  39 */ Overlay<V::DEBUG_DISP_NODE_CONNECT>("ノード接続表示"),
    /*  40 */ Overlay<V::DEBUG_DISP_ATTACK_NODE_CONNECT>("襲撃ノード接続表示"),
    /*  41 */ Overlay<V::DEBUG_DISP_HUMAN_INFO>("人間の情報表示"),
    /*  42 */ Overlay<V::DEBUG_DISP_MAPCHIP_INFO>("ﾏｯﾌﾟﾁｯﾌﾟの情報表示"),
    /*  43 */ Overlay<V::DEBUG_DISP_TOWN_AREA_INFO>("街領域表示"),
    /*  44 */ Overlay<V::DEBUG_DISP_FARM_INFO>("農業情報表示"),
    /*  45 */ Overlay<V::DEBUG_DISP_BLOCK_INFO>("ブロック情報表示"),
    /*  46 */ Overlay<V::DEBUG_DISP_CONSTRUCTION>("工事情報表示"),
    /*  47 */ Overlay<V::DEBUG_DISP_MAP_CHIP_RECT>("MapChipRect 情報表示"),
    /*  48 */ Overlay<V::DEBUG_DISP_MATERIAL_INFO>("資源情報表示"),
    /*  49 */ Overlay<V::DEBUG_DISP_ENTITY_INFO>("ｴﾝﾃｨﾃｨ情報表示"),
    /*  50 */ Overlay<V::DEBUG_DISP_TERRITORY_INFO>("領地情報表示"),
    /*  51 */ Overlay<V::DEBUG_DISP_MAP_MODIFY_INFO>("ﾏｯﾌﾟ変更情報表示"),
    /*  52 */ Overlay<V::DEBUG_DISP_MAP_CHIP_COLOR_INFO>("ﾏｯﾌﾟﾁｯﾌﾟｶﾗｰ情報表示"),
    /*  53 */ Overlay<V::DEBUG_DISP_CELL_INFO>("セル情報表示"),
    /*  54 */ Overlay<V::DEBUG_DISP_ANIMAL_INFO>("動物情報表示"),
    /*  55 */ Overlay<V::DEBUG_DISP_AREA_INFO>("エリア情報表示"),
    /*  56 */ Overlay<V::DEBUG_DISP_NATURE_INFO>("自然物情報表示"),
    /*  57 */ Overlay<V::DEBUG_DISP_ATTACK_NODE_COST>("襲撃ノードコスト表示"),
    /*  58 */ Overlay<V::DEBUG_DISP_PROJECTILE_INFO>("発射物情報表示"),
    /*  59 */ Overlay<V::DEBUG_DISP_ROUTE_INFO>("経路情報表示"),
    /*  60 */ Overlay<V::DEBUG_DISP_AI_INFO>("AI 情報表示"),
    /*  61 */ Overlay<V::DEBUG_DISP_QUEUE>("待ち行列情報表示"),
    /*  62 */ Overlay<V::DEBUG_DISP_TRIGGER>("トリガー情報表示"),
    /*  63 */ Overlay<V::DEBUG_DISP_TOWN_NATURE_INFO>("街の自然物情報表示"),
    /*  64 */ Overlay<V::DEBUG_DISP_AROUND_EFFECT_INFO>("周囲効果情報表示"),
    /*  65 */ {"マップ保存", Empty, SaveMap},
    /*  66 */
    {"全職見つける", Empty,
     [](Menu& menu, const Keys& keys) {
         if (!keys.decide) return;
         // Like row 24, but without adding recruit chances.
         for (JobData& job : Data::jobData)
             if (job.isUnfound()) job.Find(true);
         menu.Message("すべての職業を発見しました。");
     }},
    /*  67 */ {"全職移住", Run, SettleAllJobs},
    /*  68 */ {"1人移住",
     [](Menu& menu) {
         // A job id without a record gives null and shows as an empty name between the arrows.
         const JobData* job = Data::jobData.Find(menu.choice.job);
         return Between(job ? AppData::LT(job->name) : "");
     },
     Choose<&Menu::Choices::job, CountOf<Data::jobData>, SettleOne>},
    /*  69 */ {"全員ダウン", Run, KnockAllDown},
    /*  70 */ {"全員 HP・MP・元気 20%", Run, TireAll},
    /*  71 */ {"全エリア開放", Run, OpenAllAreas},
    /*  72 */
    {"エリア探索済みにする", Chosen<&Menu::Choices::area>,
     Choose<&Menu::Choices::area, CountOf<Data::areaData>, ExploreArea>},
    /*  73 */ {"全ｴﾘｱ探索済みにする", Run, ExploreAllAreas},
    /*  74 */ {"街ランク", TownRank, ChangeTownRank},
    /*  75 */
    {"加算深度値倍率",
     [](Menu&) { return Between(fmt::format("x{}", AppData::Get().depthRate_ / 100)); },
     [](Menu&, const Keys& keys) {
         // The stored rate is a hundred times the number shown. It moves in steps of 1000 between
         // 1000 and 100,000, so the row goes from x10 to x1000 in steps of 10.
         int& rate = AppData::Get().depthRate_;
         if (keys.right) rate = std::min(rate + 1000, 100'000);
         if (keys.left) rate = std::max(rate - 1000, 1000);
     }},
    /*  76 */ PlaneRow<&Menu::Choices::nearPlane, 10>("Clipping Plane Near"),
    /*  77 */ PlaneRow<&Menu::Choices::farPlane, 10'000>("Clipping Plane Far"),
    /*  78 */ {"ｽｸｼｮｼｪｱ / ﾎﾞｰﾅｽ あり", Run, Share<21>},
    /*  79 */ {"ｽｸｼｮｼｪｱ / ﾎﾞｰﾅｽ なし", Run, Share<23>},
    /*  80 */ {"飛空艇", Open, ReplaceByForm<AirshipForm>},
    /*  81 */
    {"ボス戦", Chosen<&Menu::Choices::battleArea>,
     Choose<&Menu::Choices::battleArea, CountOf<Data::areaData>, FightBoss>},
    /*  82 */
    {"PvP", [](Menu& menu) { return Between(AppData::LT(BATTLE_PATTERN_NAMES[menu.choice.battlePattern])); },
     Choose<&Menu::Choices::battlePattern, CountOf<BATTLE_PATTERN_NAMES>, FightInArena>},
    /*  83 */
    {"", [](Menu& menu) { return Between(AppData::LT("<0>人", menu.choice.battleMembers)); },
     [](Menu& menu, const Keys& keys) {
         constexpr int kMost = 1024;
         int& members = menu.choice.battleMembers;
         // The keys count as 0 or 1, so both together change nothing. The clamp keeps at least one
         // member and at most 1024.
         members = std::clamp(members + keys.right - keys.left, 1, kMost);
         // Starts the same fight as row 82, with the pattern chosen there. The empty label marks
         // this row as a continuation of that one.
         if (keys.decide) FightInArena(menu, menu.choice.battlePattern);
     }},
    /*  84 */ {"メニュー全開放", Run, OpenAllMenus},
    /*  85 */ {"街中宝箱", Run, ScatterTreasures},
    /*  86 */
    {"ﾀｳﾝﾎｰﾙ前宝箱出現", Named<&Menu::Choices::treasure, Data::treasureData>,
     Choose<&Menu::Choices::treasure, CountOf<Data::treasureData>, DropTreasure>},
    /*  87 */ {"街中ｱｲﾃﾑ", Run, ScatterItems},
    /*  88 */
    {"研究発見", Named<&Menu::Choices::research, Data::researchData>,
     Choose<&Menu::Choices::research, CountOf<Data::researchData>, FindSubject>},
    /*  89 */
    {"街中資源", Named<&Menu::Choices::material, Data::materialData>,
     Choose<&Menu::Choices::material, CountOf<Data::materialData>, ScatterMaterial>},
    /*  90 */ {"街中コイン", Run, ScatterCoins},
    /*  91 */ {"街中タマゴ", Run, ScatterEggs},
    /*  92 */
    {"ﾀｳﾝﾎｰﾙ前タマゴ出現", Named<&Menu::Choices::egg, Data::eggData>,
     Choose<&Menu::Choices::egg, CountOf<Data::eggData>, DropEgg>},
    /*  93 */ {"月変更", [](Menu&) { return Between(AppData::GetMonth()); }, ChangeMonth},
    /*  94 */
    {"夜にする", Run,
     [](Menu&, const Keys& keys) {
         if (!keys.decide) return;
         // This is 71999 seconds or 19:59:59. No event is sent here, so the step to hour 20 is
         // left to the running clock, while ChangeHour reports its step itself.
         AppData::Saved(AppData::SAVEI_TIME) = 20 * 3600 - 1;
         Toast::Add("夜になりました。");
     }},
    /*  95 */ {"家主寿命尽きる", Run, EndOwnersLife},
    /*  96 */ {"全施設壊れかけ", Run, WearFacilities},
    /*  97 */ {"=====================================", Empty, Heading},
    /*  98 */
    {"※強制ｴﾗｰ(SP送信確認用)※", [](Menu&) -> std::string { return "実行"; },
     [](Menu& menu, const Keys& keys) {
         if (!keys.decide) return;
         // Has to come before the throw, which leaves the function at once. The cursor is then
         // back at the top and no longer on the row that fails.
         menu.select_ = 0;
         throw IntendedError("element 99 of an empty array");
     }},
    /*  99 */ {"*ｶﾞﾁｬｼﾐｭﾚｰﾀ*", Open, ShowPage<Menu::STATE_GACHA>},
    /* 100 */ {"*強制フレンド締結*", Open, ShowPage<Menu::STATE_FRIEND>},
    /* 101 */ {"ダンジョンの生成", Run, OpenCave},
    /* 102 */ {"トリヴァーダンジョンの生成", Run, OpenTolliversCave},
    /* 103 */
    {"モルヴォの間 全員出現", [](Menu&) { return OnOff(GuerrillaSystem::openMorvoRoom); },
     [](Menu&, const Keys& keys) {
         // A static member, so the switch isn't bound to this menu or to one world and remains set
         // after the menu closes.
         if (keys.left || keys.right) GuerrillaSystem::openMorvoRoom ^= true;
     }},
    /* 104 */
    {"ﾄﾘｳﾞｧｰﾀﾞﾝｼﾞｮﾝ常時開放", [](Menu&) { return OnOff(GuerrillaSystem::isAlwaysOpen); },
     [](Menu&, const Keys& keys) {
         if (keys.left || keys.right) GuerrillaSystem::isAlwaysOpen ^= true;
     }},
    /* 105 */
    {"<pic=ticket0><pic=ticket1><pic=ticket2><pic=ticket3><pic=ticket4>",
     [](Menu&) -> std::string { return "全ガチャチケット +10"; }, AddTickets},
    /* 106 */
    {"スタートフラグ全開放", Run,
     [](Menu& menu, const Keys& keys) {
         if (!keys.decide) return;
         // The flags are single bits, so the loop doubles from 1 up to and including SlotHouse. A
         // flag with a higher bit would be left out unless the end of the loop moves with it.
         for (int flag = 1; flag <= AppData::SlotHouse; flag <<= 1)
             AppData::SetStartFlag(flag, true);
         menu.Message("全ての開始フラグを立てました。");
     }},
    /* 107 */
    {"全秘宝(貴重品) +1", Run,
     [](Menu& menu, const Keys& keys) {
         if (!keys.decide) return;
         // Raises only the stock; unlike FindAll, it makes no call to mark the records as found.
         for (ValuableData& treasure : Data::valuableData) treasure.AddStock(1);
         menu.Message("全秘宝を追加しました。");
     }},
    /* 108 */ {"協力討伐 全+500", Run, HuntAll},
    /* 109 */ {"協力討伐 ﾗﾝﾀﾞﾑ+500", Run, HuntOneKind},
    /* 110 */
    {"全ミッション開放", Run,
     [](Menu& menu, const Keys& keys) {
         if (!keys.decide) return;
         // Missions that are already open are skipped, so they are not started a second time.
         for (MissionData& mission : Data::missionData)
             if (!mission.IsOpen()) mission.StartMission();
         menu.Message("ミッションを開放しました");
     }},
    /* 111 */ CoinRow<ItemData::Gold>("<pic=coin_gold>"),
    /* 112 */ CoinRow<ItemData::Silver>("<pic=coin_silver>"),
    /* 113 */ CoinRow<ItemData::Copper>("<pic=coin_copper>"),
    /* 114 */ {"ランクアップ", Run, OpenForm<[] { return CreateRankUp(10, 2); }>},
    /* 115 */ {"PVPログ削除", Run, ClearArenaLog},
    /* 116 */
    {"スロット小屋 回数",
     [](Menu&) { return Between(AppData::Saved(AppData::SAVEI_SLOT_STOCK_COUNT)); },
     [](Menu&, const Keys& keys) {
         // A reference to the saved count, so the change is stored directly. Right wins over left;
         // the count stops at 0 and has no upper limit here.
         int32_t& count = AppData::Saved(AppData::SAVEI_SLOT_STOCK_COUNT);
         count = std::max(count + (keys.right ? 1 : keys.left ? -1 : 0), 0);
     }},
    /* 117 */ {"国王ランクアップ", Run, PromoteRuler},
    /* 118 */ {"フレンドお礼", Run, ThankFriend},
    /* 119 */ {"街ﾗﾝｸ経験値満タン", Run, FillRankPoints},
    /* 120 */
    {"新規住民選択", Run,
     [](Menu& menu, const Keys& keys) {
         // Replaces the menu instead of opening above it, so closing the new screen doesn't lead
         // back here.
         if (keys.decide) menu.ReplaceBy(CreateByName("new resident select"));
     }},
    /* 121 */
    {"ゲーム内時間", [](Menu&) { return fmt::format("← {} {} →", AppData::GetHour(), AppData::LT("時")); }, ChangeHour},
    /* 122 */ {"PvPﾒﾝﾊﾞｰ送信ﾃｽﾄ", Run, SendArenaTeam},
    /* 123 */ {"ｴﾘｱﾌﾟﾚｲ可にする", AreaGroup, RaiseAreaGroup},
    /* 124 */ {"リベンジ確認用", Run, OpenForm<[] { return CreateArenaHistory(1); }>},
    /* 125 */ {"特殊宝箱開封", Run, OpenTestBox},
    /* 126 */ {"ﾃﾞｰﾀ指定ﾈｯﾄﾊﾞﾄﾙ", Run, FightStoredTeam},
    /* 127 */ {"平和度 100 %", Run, BringPeace},
    /* 128 */ {"全エリア制覇", Run, OpenForm<CreateWorldDomination>},
    /* 129 */ {"宝箱ポップアップ", Run, ShowTreasurePopup},
    /* 130 */
    {"出発画面",
     [](Menu& menu) {
         return Between(AppData::LT(DEPARTURE_MODE_NAMES[menu.choice.departureMode]));
     },
     Choose<&Menu::Choices::departureMode, CountOf<DEPARTURE_MODE_NAMES>, ShowDeparture>},

    // ---- More tools
    {"=====================================", Empty, Heading},
    {"端末の機能", Open,
     [](Menu&, const Keys& keys) {
         if (keys.decide) ShowHostPage();
     }},
    {"部品見本", Open, OpenForm<[] { return std::make_shared<DemoForm>(); }>},
    {"描画見本", Open, OpenForm<[] { return std::make_shared<Gallery>(); }>},
    {"全工事完了", Run,
     [](Menu& menu, const Keys& keys) {
         if (keys.decide) menu.Sys<ConstructionSystem>().CompleteAll();
     }},
    {"効果見本", Run, ShowAllEffects},
    {"街をつくる", Run, FoundTown},
    {"土地の移動・住民入替え", Open, ChangeLand},
    {"村をつくる", Run, BuildVillageHere},
    {"港をひらく", Run, OpenHarbourHere},
    {"船を呼ぶ", Run, CallShipNow},
    {"モンスター出現", Run, CallMonster},
    {"襲撃開始", Run, BeginRaid},
    {"全員 全回復", Run, HealAll},
    {"観光客を見る", Run, ShowGuest},
    {"ボスを見つける", Run, FindNearestBoss},
    {"魔物小屋をひらく", Run, KeepMonstersHere},
    {"卵がすぐかえる", Run, RipenEggs},
    {"収集品 全+1", Run,
     [](Menu&, const Keys& keys) {
         if (!keys.decide) return;
         for (CollectionData& piece : Data::collectionData) piece.AddStock(1);
         // Only animals with the zoo flag count as pieces of a collection here; the other monsters
         // keep their stock.
         for (MonsterData& animal : Data::monsterData)
             if (animal.Check(MonsterData::FLAG_FOR_ZOO)) animal.AddStock(1);
     }},
    {"食べ物いっぱい", Run, FillLarders},
    {"掲示板を置く", Run, PlaceBoards},
    {"お店の準備", Run, PrepareShops},
    {"闘技場と番付を置く", Run, PlaceArena},
    {"島の対戦相手を見る", Run, ShowChallenger},
    {"贈り物を送る", GiftChoice, SendGift},
    {"辺境の村をつくる", Run, BuildFrontierHere},
    {"ほこらをひらく", Run, OpenChapel},
    {"スクリプト", Run, DescribeTown},
    {"計測", [](Menu&) { return Between(Profiler::Title()); },
     [](Menu&, const Keys& keys) {
         // ChangePattern takes no direction, so all three keys do the same, and the title on the
         // right shows the result.
         if (keys.left || keys.right || keys.decide) Profiler::ChangePattern();
     }},
    {"建物の入替え", Run, SwapBuildings},
    {"全国の旅館", Open, OpenForm<CreateMatch>},
    {"スコアランキング", Open, OpenForm<[] { return CreateRank(); }>},
    {"サービスのお知らせ", Open, OpenForm<CreateNews>},
    {"言語パック", Open, OpenForm<CreateLanguagePack>},
    {"技をおまかせ", Run, ChooseSkillsForAll},
    {"おすすめのゲーム", Open, OpenForm<RecommendGame>},
    {"描画の内訳を記録", Run,
     [](Menu& menu, const Keys& keys) {
         if (!keys.decide) return;
         // The menu closes before logging starts, so that the record is about the screen below and
         // not about the menu.
         menu.Pop();
         Log::StartLogDrawCall();
     }},
    {"小さな窓", Open, ShowSmallWindows},
    {"オファーのダイヤ", Run, EarnDiamonds},
    {"カレンシーセール", Run, TellSale},
    {"文字入力", Open, AskForText},
};
// The index of the first row without a number in front, right after rows 0 to 130.
constexpr int FIRST_OWN_ROW = 131;
// Guards the fixed numbers: a row inserted or removed before this one shifts the label and stops
// the build. Two earlier rows that trade places are not noticed. The string_view makes this a
// comparison of texts and not of pointers.
static_assert(ROWS[FIRST_OWN_ROW - 1].label == std::string_view("出発画面"));

}  // namespace

// The span refers to the constant table itself, which exists for the whole run, so callers may
// keep it.
std::span<const Row> Rows() { return ROWS; }

}  // namespace game
