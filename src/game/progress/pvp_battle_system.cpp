/*
 * Runs the arena: it loads opponents from the service, puts one of them on the island, keeps a
 * team for each town and records the matches. Answers of the service arrive later and go through
 * AskService into cache_, defences_ or matchLog_ of the arena that is open by then. An opponent
 * waits in NextRand until GenerateRandomPvP finds a place and moves it to Random. An attack is
 * logged first by AddMatchOffenceLog, still undecided; WinMatch then marks and saves a victory,
 * and SettleMatch moves the rank points, decides the entry and sends it. Versus must hold the
 * opponent during these steps.
 */
#include "game/progress/pvp_battle_system.h"

#include <algorithm>

#include "app/main_panel.h"
#include "app/touch.h"
#include "base/cell_util.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/treasure.h"
#include "game/combat/team.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/treasure_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/material_system.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/online/game_network.h"
#include "game/online/my_friend.h"
#include "game/program/game_save.h"
#include "game/program/save_recorder.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"
#include "game/screens/online/behind_service.h"
#include "game/screens/online/open.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/draw_list.h"
#include "game/view/figures.h"
#include "game/view/info_system.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

using namespace AppData;
// Needed because `Saved` means PvPBattleSystem::Saved inside the class.
static auto& Kept(auto key) { return AppData::Saved(key); }

int AppData::GetPvPTotalWin() {
    return Kept(SAVEI_PVP_ATK_WIN_COUNT) + Kept(SAVEI_PVP_DEF_WIN_COUNT);
}
int AppData::GetPvPTotalLose() {
    return Kept(SAVEI_PVP_ATK_LOSE_COUNT) + Kept(SAVEI_PVP_DEF_LOSE_COUNT);
}

namespace {

// Characters for display only. They are no part of the world and are removed with the last
// reference.
std::shared_ptr<const TeamMember> BuildForDisplay(World& world, const Bytes& data) {
    // Runs when the last copy of the pointer goes. The characters are discarded before the team,
    // because the list of them is inside the team. Those that are already gone are passed over.
    auto discard = [](const TeamMember* team) {
        for (Entity* e : team->Entities)
            if (IsAlive(e)) e->Discard();
        delete team;
    };
    // If the data cannot be read and the constructor throws, no pointer exists yet, so the deleter
    // does not run.
    return {new TeamMember(world, data, true), discard};
}

// `take` gets the arena of the realm that is open when the answer arrives.
template <class Result, class Take>
void AskService(Fetch<Result> fetch, Take take) {
    // Without internet `take` is not called, so callers must not count on an answer.
    if (!Config::INTERNET) return;
    Start(Job<Result>{.fetch = std::move(fetch),
                      .apply =
                          [take](Result result) {
                              // The arena is looked up when the answer is here, because the one
                              // that asked may have gone with its realm. So `take` must work on
                              // its parameter and not capture `this`. Without an arena the answer
                              // is dropped.
                              auto* arena = Worlds::Instance().Main.findSystem<PvPBattleSystem>();
                              if (arena) take(*arena, std::move(result));
                          }},
          Lane::Service);
}

}  // namespace

void PvPBattleSystem::Init(World& world) {
    world.AddEventHandler<&PvPBattleSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

// ---- Opponents

// Leaves out teams that cannot be read.
List<PvPUserData> PvPBattleSystem::ReadOpponents(const GameFriendManager::Rows& rows) const {
    List<PvPUserData> opponents;
    for (const GameDataRecord& row : rows.rows) {
        // A row without a team is no opponent.
        auto data = row.GetData("d2");
        if (!data) continue;
        std::string record = row.GetString("s1").value_or("");
        PvPUserData other{.friendId = row.friendId,
                          .name = row.GetString("t_user.name").value_or("") + MainPanel::END_MARK,
                          .data = std::move(*data)};
        // Rank, record and team all come from the row. An error in one of them drops this row
        // alone, and the others are still read. The opponent joins the list after its team was
        // built, so those returned here have a dispTeam_.
        try {
            other.battleRank = PvPBattleData::Known(row.GetInteger("v4", 1));
            other.win = GameNetwork::GetPvPStringInfo(record, "win");
            other.lose = GameNetwork::GetPvPStringInfo(record, "lose");
            other.dispTeam_ = BuildForDisplay(world_, other.data);
        } catch (const MorvoException& error) {
            Log::Info("another player's team", error);
            continue;
        }
        opponents.push_back(std::move(other));
    }
    return opponents;
}

void PvPBattleSystem::ClearPvPCacheData(int friendId) {
    for (PvPUserData& opponent : cache_)
        if (opponent.friendId == friendId) opponent.Clear();
}

// An opponent above the best rank that we ever had gives a better reward.
int PvPBattleSystem::LotPvPReward(const PvPUserData& target) {
    // Two ranks above our best one raise the treasure by one rank. With a best rank of 3, an
    // opponent of rank 8 gives (8 - 3) / 2 = 2. Opponents at or below our best give 0, and 12 or
    // more ranks above it give 6.
    int rare = std::clamp((target.battleRank - Kept(SAVEI_BEST_PVP_BATTLE_RANK)) / 2, 0, 6);
    std::vector<int> fitting, all;
    for (const TreasureData& treasure : Data::treasureData) {
        if (!treasure.Check(TreasureData::FLAG_PVP_REWARD)) continue;
        all.push_back(treasure.id);
        if (treasure.rank == rare) fitting.push_back(treasure.id);
    }
    // When no PvP reward has the wanted rank, the choice is made among the PvP rewards of all
    // ranks.
    return Random::Pick(fitting.empty() ? all : fitting);
}

// ---- The opponent on the island

void PvPBattleSystem::ClearRandomPvPEntity() {
    // The pop-ups are found by the place, so they must go before the place is forgotten.
    if (randomArena_) InfoSystem::DropPopupsAt(world_, *randomArena_);
    randomArena_.reset();
    at(PvPCache::Random).Clear();
    // Restarts the pause: Update counts from here until the next opponent may appear.
    frame_ = 0;
}

bool PvPBattleSystem::NeedsUpdate(int) { return enabled() && CheckStartFlag(ArenaStart); }
// Also decides about LateUpdate, through NeedsLateUpdate. Both methods read *randomArena_ without
// a test, so this one has to check that there is a place.
bool PvPBattleSystem::NeedsDrawDynamic() { return randomArena_ && NeedsUpdate(0); }

void PvPBattleSystem::Update(int) {
    // The remainder keeps both counters below INT32_MAX, so adding 1 cannot overflow.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    frame_ = (frame_ + 1) % INT32_MAX;
    if (!randomArena_) {
        constexpr int kRetry = 20;  // until a place for the first one is found
        // Before the first tent, a place is tried at frames 20, 40, 60 and so on; later once per
        // long interval. If NextRand is empty at such a frame, the chance passes and the next one
        // comes a whole interval later.
        bool isTime = frame_ % (isFirstGeneration_ ? kRetry : PVP_GENERATION_INTERVAL_FRAME) == 0;
        if (isTime && at(PvPCache::NextRand).IsAlive()) GenerateRandomPvP();
    }
}

// Draws just the tent. It goes into the depth-sorted list, so that it is ordered with the other
// objects there, while DrawDynamic draws the button and the name at the same screen position. The
// frame is 1 while IsHourBetween(6, 19) holds and otherwise 0.
void PvPBattleSystem::LateUpdate() {
    constexpr int kTent = 154;
    Spot spot = *randomArena_;
    Pos at = ToScreenPos(world_, spot.x, 0, spot.z, true);
    InsertZSortObject({.res = RSRES_GAME,
                       .seb = kTent,
                       .x = at.x,
                       .y = at.y,
                       .depth = world_.system<RenderSystem>().calcDepth(
                           int(spot.x), 0, int(spot.z), randomArena_->x, randomArena_->y,
                           world_.map().width, 0, 0),
                       .frame = IsHourBetween(6, 19)});
}

// Narrows the cells outside the towns in two steps, then takes one at random and moves the waiting
// opponent there. The first filter is strict; the second is a wish that is dropped when it leaves
// nothing.
void PvPBattleSystem::GenerateRandomPvP() {
    auto& towns = world_.system<TownSystem>();
    std::vector<Location> places = towns.EnumerateLocationsOutOfTownTerritory();
    std::erase_if(places, [&](Location place) {
        const Entity* chip = MapSystem::GetMapChip(world_, place.x, place.y, true);
        if (!IsAlive(chip)) return true;
        const MapChipData& data = chip->mapChip().GetData();
        constexpr int kClouds[] = {1, 2, 3};  // those of the next cells cover this one, too
        // Looks along the diagonal: for a place at (10, 20) these are the cells (11, 21), (12, 22)
        // and (13, 23).
        bool isMisty = std::ranges::any_of(kClouds, [&](int step) {
            return MapHideSystem::GetSmoke(
                MapSystem::GetMapChip(world_, place.x + step, place.y + step, false));
        });
        return isMisty || data.type == MapChipData::TYPE_BUILDING ||
               data.category == MapChipData::CATEGORY_WATER;
    });
    // Trees and rocks would hide the tent.
    std::vector<Location> open = places;
    // Works on a copy, so that `places` still has its cells if no open one remains. A cell without
    // live ground in the 3 x 3 range also rules the place out.
    std::erase_if(open, [&](Location place) {
        return std::ranges::any_of(
            CellUtil::GetRange(place.x, place.y, 3, 3, Direction::DOWN), [&](Location at) {
                const Entity* ground = MapSystem::GetMapChip(world_, at.x, at.y, false);
                return !IsAlive(ground) || MaterialSystem::HasNatureChild(*ground);
            });
    });
    if (!open.empty()) places = std::move(open);
    // Nothing has changed up to here: the opponent stays in NextRand and Update tries again later.
    if (places.empty()) return;
    isFirstGeneration_ = false;
    randomArena_ = Random::Pick(places);
    PvPUserData& opponent = at(PvPCache::Random);
    // The exchange empties NextRand. SetNextRandomPvPData asks for another opponent only while
    // that slot is empty.
    opponent = std::exchange(at(PvPCache::NextRand), {});
    const Entity* town = towns.SearchNearestTown(randomArena_->x, randomArena_->y, false);
    // Must come after the move, which overwrites the whole record. Without a town the id is -1.
    opponent.townId = town ? town->id() : -1;
    InfoSystem::AddPopupAt(world_, Language::LT("<0>が島で対戦を待っています", opponent.name),
                           *randomArena_);
}

void PvPBattleSystem::DrawDynamic(Graphics& g) {
    const PvPUserData& opponent = at(PvPCache::Random);
    Spot spot = *randomArena_;
    Pos at = ToScreenPos(world_, spot.x, 0, spot.z, true);
    // Gives 0 for ten updates and 1 for the next ten, so the button hops by one pixel.
    int bob = loopCounter_ / 10 % 2;
    ButtonSystem::DrawButton(
        g, at.x, at.y + bob - 32, RSRES_GAME, RESGAME_SEB_FACILITY_MENU_BUTTON,
        {.value = ButtonIds::RandomArena, .sprite = {.frame = 0}, .inWorld = true});
    g.SetColor(ColorWhite);
    g.DrawString("対戦する", at.x, at.y + bob - 48, kMiddle);
    // dispTeam_ is null in a slot that was cleared, and then just the button and the name are
    // drawn.
    if (opponent.dispTeam_ && opponent.dispTeam_->Leader->hasHuman())
        DrawHuman(g, *opponent.dispTeam_->Leader, at.x - 28, at.y + 6,
                  {.dir = 2, .frame = loopCounter_});
    g.PushFont(10);
    DrawSprite(g, Sprites(), RESCOM_SEB_CAMPAIGN_TIMER, at.x + 1, at.y + 18,
               {.frame = 0, .anchor = kMiddle});
    g.DrawString(opponent.name, at.x + 1, at.y + 18, kMiddle);
    g.PopFont();
}

void PvPBattleSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    if (ButtonSystem::GetClicked(e) == ButtonIds::RandomArena)
        PushSubFormWithCheckVersionUp(CreateRandomArena);
}

// ---- The player's teams

int PvPBattleSystem::PvPJoinMax() {
    return Define::PVP_BATTLE_JOIN_MAX_DEFAULT +
           ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_BOSS_CONQUEST_MEMBERS_NUM_MAX);
}

int PvPBattleSystem::CalcCost(const Entities& members, bool isRandom) {
    // Members that are not human are free, but a team without people still pays for one person.
    // Three people with two others cost three times the rate.
    auto people = std::ranges::count_if(members, [](const Entity* e) { return e->hasHuman(); });
    return std::max(int(people), 1) *
           (isRandom ? Define::PVP_BATTLE_START_COST_RANDOM : Define::PVP_BATTLE_START_COST_SELECT);
}

// Returns those of the registered team who still live in the town, in the order of the residents
// and not in that of the registration. It is empty if the town is gone or has no team.
Entities PvPBattleSystem::GetPvPMember(int64_t townEntityId) const {
    auto team = std::ranges::find(registerMember_, townEntityId, &Registration::townId);
    const Entity* town = world_.GetEntity(townEntityId);
    if (team == registerMember_.end() || !IsAlive(town)) return {};
    Entities members = TownSystem::GetResidents(world_, town);
    // The registration holds ids, not pointers. Members who died or moved away drop out here,
    // while their ids stay registered.
    std::erase_if(members, [&](const Entity* e) {
        return !IsAlive(e) || std::ranges::count(team->members, e->id()) == 0;
    });
    return members;
}

void PvPBattleSystem::SetPvPMember(int64_t townEntityId, const Entities& members) {
    // The old team is removed and the new one appended, instead of changing it in place. This
    // keeps the town chosen last at the end, where TownOfLastTeam looks for it.
    std::erase_if(registerMember_,
                  [&](const Registration& team) { return team.townId == townEntityId; });
    Registration& team = registerMember_.emplace_back(Registration{.townId = townEntityId});
    for (const Entity* member : members) team.members.push_back(member->id());
}

Entity* PvPBattleSystem::TownOfLastTeam() const {
    if (registerMember_.empty()) return nullptr;
    int64_t town = registerMember_.back().townId;
    // GetPvPMember is empty for a town that is gone, so the town returned here is alive.
    return GetPvPMember(town).empty() ? nullptr : world_.GetEntity(town);
}

void PvPBattleSystem::WaitForOthers() {
    const Entity* town = world_.system<TownSystem>().currentTown();
    if (!IsAlive(town)) return;
    Entities team = GetPvPMember(town->id());
    // A team that the player registered comes first. Otherwise a party is chosen and registered,
    // which also makes this town the last one. If nobody can be chosen, the next call tries again.
    if (team.empty()) {
        ResidentListOptions list{.mode = RESIDENT_LIST_MODE_PVP_SELECT};
        team = ChooseParty(FindResidents(world_, town, list), list);
        SetPvPMember(town->id(), team);
    }
    // The first member becomes the leader, so the list must not be empty.
    if (!team.empty()) SendTeam({team.front(), team});
}

// Points count within the current stage and may be negative. A change moves the stage by at most
// one.
void PvPBattleSystem::AddPvPBattlePoint(int point) {
    int32_t &stage = Kept(SAVEI_PVP_BATTLE_RANK_STAGE), &best = Kept(SAVEI_BEST_PVP_BATTLE_RANK),
            &points = Kept(SAVEI_PVP_BATTLE_RANK_POINT);
    const PvPBattleData& rank = Data::pvPBattleData.Get(stage);
    points += point;
    // With a border of 100, 90 points and a gain of 25 give 115: the stage rises and the points
    // restart at 0, so the surplus of 15 is lost. On the last stage they stop at 100.
    if (points >= rank.levelUpBorder) {
        bool isLast = !Data::pvPBattleData.Find(stage + 1);
        points = isLast ? rank.levelUpBorder : 0;
        stage += !isLast;
        best = std::max(best, stage);
    }
    // The same downwards: with a border of 50, -40 and a loss of 20 give -60, so the stage falls
    // and the points restart at 0. On stage 1 they stop at -50. `best` stays as it is.
    if (points <= -rank.levelDownBorder) {
        bool isFirst = stage <= 1;
        points = isFirst ? -rank.levelDownBorder : 0;
        stage -= !isFirst;
    }
}

// ---- Matches

// A new match counts as lost until the player has won it.
void PvPBattleSystem::AddMatchOffenceLog(const TeamMember& myTeam, const PvPUserData& target) {
    constexpr int kNoKey = -99;
    int rank = Kept(SAVEI_PVP_BATTLE_RANK_STAGE);
    BattleLog log(BattleLog::Offence);
    log.vsFriendid_ = target.friendId;
    // The time also identifies the match: SendMatch finds the confirmed entries by it.
    log.timestamp_ = GetTimeMillis();
    log.data_ = target.data;
    log.key_ = kNoKey;
    log.myInfo_ = BattleLog::MakeInfo(myTeam, MyFriend::GetInstance().GetFriendName(), rank,
                                      GetPvPTotalWin(), GetPvPTotalLose());
    log.vsInfo_ = BattleLog::MakeInfo(target.dispTeam_ ? *target.dispTeam_ : TeamMember(),
                                      target.name, target.battleRank, target.win, target.lose);
    log.UnpackInfo();
    // The score starts as that of a defeat. WinMatch or ProcessPvPBattleResult replaces it.
    log.myScore_ = PvPBattleData::GetExp(false, rank, target.battleRank);
    log.isRevenge_ = target.isRevengeAtk;
    List<BattleLog>& logs = matchLog_[size_t(MatchLog::Offence)];
    logs.push_back(std::move(log));
    // Attacks are kept oldest first, so the 31st pushes out the one at the front. Defences are
    // kept the other way round and are cut at the end.
    if (logs.size() > MATCHLOGLIMITS) logs.erase(logs.begin());
}

void PvPBattleSystem::ProcessPvPBattleResult(int state, int changePt) {
    List<BattleLog>& logs = matchLog_[size_t(MatchLog::Offence)];
    // Just the newest attack can be decided, and just once; a second call changes nothing.
    if (logs.empty() || logs.back().decision_) return;
    BattleLog& log = logs.back();
    log.result_ = state;
    log.myScore_ = changePt;
    log.decision_ = log.isRevenge_ = true;
}

// Saves the victory before its prize and points are shown.
void PvPBattleSystem::WinMatch() {
    List<BattleLog>& logs = matchLog_[size_t(MatchLog::Offence)];
    if (logs.empty() || logs.back().decision_) return;
    // The result is set but decision_ is not. This pair is what ShowVictory looks for if the game
    // is closed before SettleMatch. The prize is drawn before saving, so that the player gets the
    // same one after a restart.
    logs.back().result_ = 1;
    logs.back().myScore_ = PointsFor(true, GetPvPCacheData(PvPCache::Versus));
    Prize();  // is saved, too
    SaveRecorder::SaveGameOrTell();
}

const std::deque<TreasureResult>& PvPBattleSystem::Prize() {
    PvPUserData& opponent = at(PvPCache::Versus);
    // Drawn at the first call and then kept in the slot. The reference that is returned holds
    // until the slot gets another opponent or is cleared.
    if (!opponent.prize) opponent.prize = DrawContents(Data::treasureData.Get(opponent.rewardId));
    return *opponent.prize;
}

void PvPBattleSystem::ShowVictory() {
    const List<BattleLog>& logs = GetPvPLogData(MatchLog::Offence);
    if (logs.empty() || logs.back().decision_ || logs.back().result_ != 1) return;
    const BattleLog& log = logs.back();
    // Of the Versus slot only the reward and the prize are in the save. The rest of the opponent
    // is rebuilt from the log. Both must be copied before SetPvPCacheData overwrites the slot.
    PvPUserData loser{.friendId = log.vsFriendid_,
                      .name = log.vsBattleInfo_.name_,
                      .battleRank = log.vsBattleInfo_.rank_,
                      .rewardId = at(PvPCache::Versus).rewardId,
                      .prize = at(PvPCache::Versus).prize,
                      .isRevengeAtk = log.isRevenge_};
    if (!loser.prize) loser.rewardId = LotPvPReward(loser);  // saved by an older version
    SetPvPCacheData(std::move(loser), PvPCache::Versus);
    Push(CreateArenaResultReward(true));
}

int PvPBattleSystem::PointsFor(bool won, const PvPUserData& opponent) {
    int points = PvPBattleData::GetExp(won, Kept(SAVEI_PVP_BATTLE_RANK_STAGE), opponent.battleRank);
    // The rate is a percentage and applies to defeats, too: at 200, a gain of 15 becomes 30 and a
    // loss of 7 becomes a loss of 14.
    return opponent.isRevengeAtk ? points * Define::PVP_BATTLE_REVENGE_RATE / 100 : points;
}

int PvPBattleSystem::SettleMatch(bool won) {
    // The points depend on the player's stage, so they are computed before AddPvPBattlePoint can
    // change it. The log is decided before SendMatch copies it for the service.
    int points = PointsFor(won, GetPvPCacheData(PvPCache::Versus));
    AddPvPBattlePoint(points);
    ProcessPvPBattleResult(won, points);
    SendMatch();
    return points;
}

bool PvPBattleSystem::IsRevengeTarget(int friendId) const {
    return std::ranges::any_of(GetPvPLogData(MatchLog::Defence), [&](const BattleLog& log) {
        return log.vsFriendid_ == friendId && log.GetRevangeRemainTime() > 0;
    });
}

void PvPBattleSystem::ProcessPvPRevenge(int friendId) {
    for (BattleLog& log : matchLog_[size_t(MatchLog::Defence)])
        if (log.vsFriendid_ == friendId) log.isRevenge_ = true;
}

void PvPBattleSystem::TakeDefences(List<BattleLog> logs) {
    List<BattleLog>& known = matchLog_[size_t(MatchLog::Defence)];
    // known[0] is the newest defence. If its time is 500, arrivals of 450 and 500 are dropped and
    // 620 stays.
    if (!known.empty())  // a second request may have started before the first answer
        std::erase_if(logs, [newest = known[0].timestamp_](const BattleLog& log) {
            return log.timestamp_ <= newest;
        });
    if (logs.empty()) return;
    // Must be counted before the logs are moved away. Counting before the list is cut also keeps
    // matches in the totals that do not fit into the list.
    int wins = int(std::ranges::count(logs, 1, &BattleLog::result_));
    int losses = int(logs.size()) - wins;
    std::ranges::move(logs, std::back_inserter(known));
    // Restores newest first, on which the test above and UpdateServerMatchLog rely. The cut then
    // removes the oldest.
    std::ranges::stable_sort(known, std::greater(), &BattleLog::timestamp_);
    if (known.size() > MATCHLOGLIMITS) known.resize(MATCHLOGLIMITS);
    Kept(SAVEI_PVP_DEF_WIN_COUNT) += wins;
    Kept(SAVEI_PVP_DEF_LOSE_COUNT) += losses;
    Push(CreateArenaResultPointSrever(wins, losses));
    ReserveAutoSave();  // not now: a screen may still have to give what was paid for
}

// ---- Communication with the service

void PvPBattleSystem::ShowDefences() { TakeDefences(std::exchange(defences_, {})); }

void PvPBattleSystem::MeetNeighbours() {
    SendMatch();
    UpdateServerMatchLog();
    SetNextRandomPvPData();
    FetchUsersPvPData();
}

void PvPBattleSystem::SetNextRandomPvPData() {
    constexpr int kChoice = 4;
    // Keeps the opponent that is already waiting, and saves a request.
    if (at(PvPCache::NextRand).IsAlive()) return;
    AskService(GameNetwork::GetSearchPvPDataList(kChoice),
               [](PvPBattleSystem& arena, const GameFriendManager::Rows& rows) {
                   // Several are requested because some may be unreadable and one may be standing
                   // on the island already. The last one that fits remains in the slot. If none
                   // fits, the slot stays empty and a later call asks again.
                   for (PvPUserData& other : arena.ReadOpponents(rows))
                       if (other.friendId != arena.at(PvPCache::Random).friendId)
                           arena.at(PvPCache::NextRand) = std::move(other);
               });
}

void PvPBattleSystem::FetchUsersPvPData() {
    AskService(GameNetwork::FetchUsersPvPData(),
               [](PvPBattleSystem& arena, const std::optional<Bytes>& team) {
                   // An answer without a team does not take back an earlier confirmation.
                   arena.isSentUsersPvPData_ |= team.has_value();
               });
}

void PvPBattleSystem::SendTeam(const TeamMember& team) {
    int power = 0;
    for (Entity* e : team.Entities) power += ResidentEvaluation(*e);
    // A team of equal or lower power is not sent again. As long as the service has not confirmed a
    // team, the power does not matter.
    if (isSentUsersPvPData_ && power <= Kept(SAVEI_PVP_HIGHEST_POWER)) return;
    // The service only finds players who lend a helper. Until the player chooses one, the leader is
    // sent as the helper.
    Entity* helper = Kept(SAVEL_HELPER_ENTITY_ID) > 0 ? nullptr : team.Leader;
    AskService(GameNetwork::SendPvPTeamData(team.UploadSerialize(), helper),
               [power](PvPBattleSystem& arena, bool isSent) {
                   // After a failure neither value changes, so the next call sends again.
                   if (!isSent) return;
                   arena.isSentUsersPvPData_ = true;
                   Kept(SAVEI_PVP_HIGHEST_POWER) = power;
               });
}

void PvPBattleSystem::UpdateServerMatchLog() {
    // Asks for what came after the newest known defence, or from 0 if there is none. The answer
    // waits in defences_ until ShowDefences takes it.
    const List<BattleLog>& known = GetPvPLogData(MatchLog::Defence);
    AskService(
        GameNetwork::ConnectArenaLogList(known.empty() ? 0 : known[0].timestamp_),
        [](PvPBattleSystem& arena, List<BattleLog> logs) { arena.defences_ = std::move(logs); });
}

void PvPBattleSystem::SendMatch() {
    // This is a copy, so removing the entries that were already sent leaves the player's list
    // whole.
    List<BattleLog> waiting = GetPvPLogData(MatchLog::Offence);
    std::erase_if(waiting, [](const BattleLog& log) { return log.sendLog_; });
    if (waiting.empty()) return;
    AskService(GameNetwork::ConnectArenaLogInsert(std::move(waiting)),
               [](PvPBattleSystem& arena, const List<int64_t>& done) {
                   // The list may have changed since the request, so entries are found by their
                   // time and not by their position. Those that are not confirmed are sent again
                   // by a later call.
                   for (BattleLog& log : arena.matchLog_[size_t(MatchLog::Offence)])
                       log.sendLog_ |= std::ranges::count(done, log.timestamp_) > 0;
                   if (!done.empty()) ReserveAutoSave();
               });
}

}  // namespace game
