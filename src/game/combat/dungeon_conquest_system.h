#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "base/rect.h"
#include "game/combat/battle_helper.h"
#include "game/combat/conquest_buttons.h"
#include "game/combat/dungeon_conquest.h"
#include "game/ecs/system.h"

namespace game {

// Parties in dungeons. A cave of the island has a record from the day it opens until it is beaten.
// The endless dungeon has one while a party is inside.
class DungeonConquestSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;  // dungeon_run.cpp
    void DrawDynamic(morvo::Graphics& g) override;

    void AddConquest(const Entity& dungeon);
    void AddConquestTable(std::shared_ptr<DungeonConquest> conquest);
    static std::shared_ptr<DungeonConquest> MakeEndless(const Entity& entrance);
    void StartConquest(DungeonConquest& conquest);  // its party has been chosen
    void CancelConquest(DungeonConquest& conquest);
    void StartAdvancing(DungeonConquest& conquest);  // the party goes in
    void OnHumanDied(Entity* human);                 // the others go on

    const std::vector<std::shared_ptr<DungeonConquest>>& conquests() const { return conquests_; }
    std::shared_ptr<DungeonConquest> SearchConquest(int conquestId) const;
    // A window shows the party while it is inside and goes on.
    static bool HasWindow(const DungeonConquest& conquest);
    std::vector<morvo::Rect> GetWindows() const;    // in the view, above the caves
    Entity* CaveOfWindow(morvo::Pos at) const;      // null: no window is at this point of the land
    bool IsBehindWindow(morvo::Pos at) const;       // a place in the view, with a mark on a monster
    bool HasParty(morvo::Location entrance) const;  // the number of its people stands there
    static bool CanJoin(const Entity& member, bool isFriend);
    static int GetMaxMembersNum();

    void Saved(auto& io) {
        io(createdConquestsNum_);
        io.Count(conquests_);
        for (auto& conquest : conquests_) {
            if (!conquest) conquest = std::make_shared<DungeonConquest>();
            int id = conquest->id;
            bool present = true;
            io(id, present);
            if (present) conquest->Saved(io);
        }
    }

  private:
    using GameObject = conquest::GameObject;

    // ---- Entrances and parties
    void OnPlaceMapChips(const Entities& chips);
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* entity);
    void OnArrivedAtConquestPlace(Entity* member);
    // The others go on.
    void LoseFighters(DungeonConquest& c,
                      const std::function<bool(const GameObject& member)>& isGone);

    // ---- One function for each state of a party
    void UpdateAdvancing(DungeonConquest& c);
    void UpdateEnemyAppearing(DungeonConquest& c);
    void UpdateBattling(DungeonConquest& c);
    void UpdateMemberAttacking(DungeonConquest& c);
    void UpdateEnemyAttacking(DungeonConquest& c);
    void UpdateMemberKnockedOut(DungeonConquest& c);
    void UpdateEnemyKnockedOut(DungeonConquest& c);
    void UpdateFormationToFront(DungeonConquest& c);
    void UpdateGettingTreasure(DungeonConquest& c);
    void UpdateGettingExp(DungeonConquest& c);
    void UpdateLose(DungeonConquest& c);
    void UpdateVictory(DungeonConquest& c);
    void UpdateCompleted(DungeonConquest& c);
    void UpdateFadeShift(DungeonConquest& c);

    void Attack(DungeonConquest& c, GameObject& attacker, GameObject& receiver, bool allysAttack);
    void Release(DungeonConquest& c, const GameObject& member);
    void FireTreasure(const DungeonConquest& c, int treasureDataId);
    void FireAllTreasures(DungeonConquest& c);
    void ResetConquest(DungeonConquest& c);  // the next party meets other monsters
    void CompleteConquest(DungeonConquest& c);
    void Abandon(DungeonConquest& c);  // for an entrance that is gone
    void ReStartEndlessDungeon(DungeonConquest& c);

    int createdConquestsNum_ = 0;  // gives each record its number
    std::vector<std::shared_ptr<DungeonConquest>> conquests_;
    ConquestButtons buttons_;
};

}  // namespace game
