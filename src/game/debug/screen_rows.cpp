/*
 * Opens screens of the game with example data, taken from the current world and the data tables or
 * fixed in the code. A tool gathers what its screen needs and pushes the screen on top of the
 * menu; the tools that take the keys do nothing until decide is pressed. Screens that are asked
 * for by number come from CreateByNumber, and a missing town or missing data ends in a toast
 * there. The capture tool pops the menu instead, and the small windows go through DialogForm and
 * FormManager.
 */
#include "game/debug/screen_rows.h"

#include <algorithm>
#include <queue>

#include "app/library_forms.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/script.h"
#include "game/data/skill_data.h"
#include "game/data/treasure_info.h"
#include "game/data/valuable_data.h"
#include "game/debug/debug_form.h"
#include "game/debug/screens_by_name.h"
#include "game/economy/grant.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/worlds.h"
#include "game/online/my_friend.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/screens/menus/open.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"
#include "game/view/toast.h"
#include "language/language.h"

namespace game {
namespace {

// If there is no record with this id, the first one is used.
template <class T>
int SomeId(const Table<T>& table, int id) {
    // The table must have at least one record, because the fallback reads begin().
    return table.Find(id) ? id : (*table.begin()).id;
}

// Null means that the number has no entry or that there is no resident to pick. OpenScreen then
// shows a toast.
SubFormRef Create(DebugForm& menu, int type) {
    // Both special cases come before the table, which has its own examples for them: a rate of 200
    // and the last of the first two residents.
    if (type == TYPE_PEACE_RATE) return CreatePeaceRate(25);
    if (type != TYPE_END_OF_LIFE) return CreateByNumber(type);
    Entities residents = OstrelSystem::GetResidents(menu.world(), true).ToList();
    return residents.empty() ? nullptr : CreateEndOfLife(Random::Pick(residents));
}

}  // namespace

// The try block covers the whole body, so a MorvoException from a helper behind CreateByNumber
// also becomes a toast. Other exceptions go on to the caller.
void OpenScreen(DebugForm& menu, int type) try {
    if (!Worlds::Instance().Main.system<TownSystem>().currentTown())  // most screens need a town
        Toast::Add("ﾀｳﾝﾎｰﾙなし");
    else if (SubFormRef screen = Create(menu, type))
        menu.Push(screen);
    else
        Toast::Add("この画面は番号だけでは開けません");
} catch (const MorvoException& error) {  // this realm has nothing to show there
    Toast::Add(error.what());
}

void ShowEventMessage(DebugForm& menu, int id) {
    constexpr int kAboutArea = 6;  // this one also needs an explorer
    if (id != kAboutArea) return void(menu.Push(MakeEvent(id)));
    Entities people = OstrelSystem::GetResidents(menu.world(), true).ToList();
    // Keeps one person at most. The min matters when the list is empty: resize(1) would then add a
    // null pointer.
    people.resize(std::min<size_t>(people.size(), 1));
    menu.Push(MakeEvent(id, "", {Script::AreaOpen, 1}, people));
}

void ShowHighscore(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    int defeated = 0;
    for (const MonsterData& monster : Data::monsterData) defeated += monster.defeatCount();
    // Real values are mixed with fixed ones: the peace rate, the sum of all defeats, the best rank
    // and the number of residents come from the player's data.
    menu.Push(CreateHighscore({Deref(menu.world().ostrelEntity()).ostrel().peaceRate, defeated,
                               100'000, 10'000, AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK),
                               OstrelSystem::CountResidnets(menu.world(), true), 0, 12, 12}));
}

void ShowGain(DebugForm& menu, int kind) {
    // `kind` is an index from 0 to 6 in the order of GAIN_NAMES, so 3 gives an item. All the ids
    // are looked up before one entry is chosen, so none of these tables may be empty.
    const Gain gains[] = {
        {GetEventType::Coin, -1, 1, 2},
        {GetEventType::Point, Param::Grass, 1, 3},
        {GetEventType::Chip, SomeId(Data::mapChipData, 113), 1, 1},
        {GetEventType::Item, SomeId(Data::itemData, 58), 1, 3},
        {GetEventType::valuable, SomeId(Data::valuableData, 0), 1, 3},
        {GetEventType::Equip, SomeId(Data::equipData, 17), 1, 3},
        {GetEventType::Skill, SomeId(Data::skillData, 0), 1, 3},
    };
    // This compares the lengths, not the order.
    static_assert(std::size(gains) == std::size(GAIN_NAMES));
    menu.Push(CreateGetEvent(gains[kind]));
}

void OpenTestBox(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // Nine prizes in the end. The queue hands them out in the order in which they are added here.
    std::queue<TreasureResult> prizes;
    for (int id : {174, 310}) prizes.push({{DataTypes::Equip, SomeId(Data::equipData, id)}, 1});
    prizes.push({{DataTypes::Item, SomeId(Data::itemData, 40)}, Random::Rand(3, 5)});
    for (int id : {59, 65}) prizes.push({{DataTypes::Item, SomeId(Data::itemData, id)}, 1});
    prizes.push({{DataTypes::MapChip, SomeId(Data::mapChipData, 251)}, 1});
    prizes.push({{DataTypes::Valuable, SomeId(Data::valuableData, 0)}, 1});
    prizes.push({{DataTypes::Skill, SomeId(Data::skillData, 38)}, 1});
    prizes.push({{DataTypes::Job, SomeId(Data::jobData, 132)}, 1});
    menu.Push(CreateTreasureBoxOpen("デバッグ箱", std::move(prizes)));
}

// Against a boss there are ten members, the ruler, and all monsters of the realm.
void ShowDeparture(DebugForm& menu, int mode) {
    constexpr int kConquest = 2;
    World& world = menu.world();
    Entities residents = OstrelSystem::GetResidents(world, false).ToList(), supporters;
    // With 25 residents a boss gets 10 of them and the other modes 1; with 4 residents a boss gets
    // 4.
    residents.resize(std::min<size_t>(residents.size(), mode == kConquest ? 10 : 1));
    if (mode == kConquest) {
        if (Entity* king = OstrelSystem::GetKing(world)) supporters.push_back(king);
        // An entity needs both components, so a monster without Ally is left out.
        for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Monster, ComponentType::Ally)))
            supporters.push_back(&e);
    }
    menu.Push(CreateDeparture(mode, residents, supporters));
}

void ThankFriend(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    Entity* guest = menu.world().GetSubSet(ComponentType::OwnerPlayer).entity();
    // hasResident() is checked here because the town of the guest is read from that component
    // below.
    if (!guest || !guest->hasResident()) return Toast::Add("フレンドのキャラがいません");
    menu.Push(CreateFriendThank(FriendIdOf(*guest), guest->resident().town));
}

void SharePhoto(DebugForm& menu, int shopItem) {
    // The menu leaves the stack before the capture mode starts.
    menu.Pop();
    AppData::Get().frmGame_->CaptureMode(false, {.sharing = true, .shopItemId = shopItem});
}

static void SelectLanguage() {
    const auto& packs = Language::GetSystemLanguagePackFiles();
    std::vector<std::string> titles;
    int current = 0;
    for (const Language::PackFile& pack : packs) {
        // The size before push_back is the index of this pack: for the third pack it is 2. Without
        // a match the first title stays selected.
        if (pack.file == Language::GetLanguagePackFile()) current = int(titles.size());
        Language::AddPlayerText(pack.title);  // the name in its own language
        titles.push_back(pack.title);
    }
    // The callback has its own copy of the packs, so it can run after this function has returned.
    // Its index fits because `titles` has the same order as `packs`.
    FormManager::GetInstance().Push(std::make_shared<LanguageSelectForm>(
        titles, current,
        [packs](int index) { Language::SetLanguagePack(packs[index].file, {}, true); }));
}

void ShowSmallWindows(DebugForm&, const Keys& keys) {
    if (!keys.decide) return;
    constexpr int kOwnAnswers = -1;
    // The answer is the index in the list, from 0 to 2; other values do nothing.
    DialogForm::Start(
        kOwnAnswers, "小さな窓", "どれを見ますか?", {"質問", "言語", "終了"}, [](int answer) {
            if (answer == 0)
                DialogForm::Start(Dialog::DIALOG_YESNOCANCEL, "質問", "にしんはいかが?");
            if (answer == 1) SelectLanguage();
            if (answer == 2) FormManager::GetInstance().Push(std::make_shared<GameoverForm>());
        });
}

}  // namespace game
