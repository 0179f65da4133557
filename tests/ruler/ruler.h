#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/screens/screen_ref.h"
#include "report.h"

// Somebody who plays a whole realm: looks around every few moments, does what seems sensible, and
// lets the town live on. Everything goes through the buttons, keys and edit modes of the player.
//
// Each field of interest is a concern in a file of its own. To teach the ruler something, write it
// there; `ruler.cpp` has the hands.
namespace game {
class SubForm;
class World;
struct Cost;
struct JobData;
struct MapChipData;

// How somebody plays. The same ruler with other numbers.
struct Temper {
    std::string_view name;
    int lookEvery;  // seconds between two looks around
    int deeds;      // at most, each time he looks
    int reserve;    // percent of each store that he keeps for a rainy day
    int courage;    // percent of what he thinks is needed that is enough for him to fight
    int diamonds;   // that he always keeps
    bool tidy;      // lays paths, plants flowers
};
inline constexpr Temper kTempers[] = {
    {.name = "careful",
     .lookEvery = 15,
     .deeds = 3,
     .reserve = 30,
     .courage = 115,
     .diamonds = 100,
     .tidy = true},
    {.name = "greedy",
     .lookEvery = 8,
     .deeds = 5,
     .reserve = 0,
     .courage = 90,
     .diamonds = 0,
     .tidy = false},
    {.name = "lazy",
     .lookEvery = 60,
     .deeds = 2,
     .reserve = 10,
     .courage = 100,
     .diamonds = 50,
     .tidy = false},
};

class Ruler;
struct Concern {
    std::string_view name;
    // Does the most important thing of its kind. False: there was nothing to do.
    bool (*act)(Ruler&);
};

class Ruler {
  public:
    struct Machine {
        std::function<void()> step;                         // one update of the program: 50 ms
        std::function<void(int seconds)> pass;              // real time goes by, the game does not
        std::function<void()> leave, comeBack;              // it goes into the background, and back
        std::function<void(const std::string& name)> keep;  // a save
        std::function<std::string()> read;                  // all that stands on the screen
        std::function<void()> breathe;                      // between two looks around
        std::function<int64_t()> now;  // seconds of real time since the realm began
    };
    Ruler(World& world, const Temper& temper, Machine machine);

    // With the report of the save from which he goes on.
    void Recall(const std::string& text);

    // From one pause to the next: `minutes` of real time at the screen.
    void Sit(int minutes);
    void Rest(int minutes);

    // ---- Eyes
    World& world;
    const Temper& temper;
    Report report;
    Entity* town() const;            // the current one; null before the first
    Entities people() const;         // of all towns
    int Spare(int pointType) const;  // what he would spend of it
    bool Affords(std::span<const Cost> costs) const;
    void SaveFor(std::span<const Cost> costs);  // lesser wishes leave it alone until he looks again
    void Lacks(int pointType);
    bool HasAllHandsFull() const;  // the builders'

    std::set<int> missing;    // items that something waits for
    Entity* needy = nullptr;  // the town that lacked some of them last
    std::set<int> cramped;    // materials of which the stores hold too little for a price
    std::set<std::array<int, 3>> furnished;  // plots, what was to go into their houses, days
    std::set<Entity*> narrow;                // towns without room
    int fights = -1;                         // the conquest of which he awaits the end
    std::map<int, int> waits;                // looks at which a party was not complete, by conquest
    std::map<int, int> known;                // the day since which a boss waits for a fight
    std::set<Entity*> awaited;               // who could win one, but has to rest first
    std::vector<std::string> wanted;         // buildings that were too dear when he looked last
    bool builds = false;                     // he has begun something today
    bool isLonely = false;                   // there is room for people, and nobody comes
    std::set<std::pair<int, int>> barren;    // cells from which explorers got no farther
    int rankedAt = -1, leastOfTheBest = 0;   // the look, and what the fourth best was worth then

    // How strong a party he thinks necessary: after each defeat a good deal stronger.
    int Needs(int conquestId, int first) const;
    void Tried(int conquestId, int strength);
    bool HasTried(int conquestId) const { return tried_.contains(conquestId); }

    // ---- Hands. What opens meanwhile is read and answered.
    void Wait(int updates);
    void CloseAll();                      // screens
    SubForm* top() const;                 // screen
    void Open(const SubFormRef& screen);  // as a menu would
    void Press(int button);               // of the screen on top
    void Pick(int row);                   // in its list
    void Key(int key);
    // In the town: VALUE_… | number, or one that stands over a place
    void TouchButton(int value, Entity* button = nullptr, morvo::Location place = {});

    void PointAt(morvo::Location cell);  // with the cursor of an edit mode

    // A shop, hall or board of the island that can be entered; null: there is none yet.
    Entity* House(int category) const;

    // Places it there by the edit mode. False: it did not come to stand.
    bool Build(const MapChipData& chip, Location at, int width = 1, int height = 1);
    // A free place for it near the middle of the town, with a way around it.
    bool FindPlace(const MapChipData& chip, int width, int height, Location& place) const;
    // If he can afford it. What is laid out over an area comes in blocks.
    bool Place(const MapChipData& chip, int columns = 1, int rows = 1);

    bool IsStreet(int xi, int yi) const;
    bool IsFree(int xi, int yi) const;  // nothing stands there

    bool Seldom(int id, int looks);  // true again only after so many looks

    void Log(std::string_view what);  // into the diary (--log)
    bool talks = false;

    void Step();  // one update; the only way in which time passes

  private:
    void Answer();
    void LookAround();
    void TellDay();
    std::string TownMap() const;
    enum class Effort { None, Dig, Clear, TearDown, TooMuch };
    Effort EffortFor(int xi, int yi) const;
    bool FindPlot(const MapChipData& chip, morvo::Location& place) const;
    bool FindSite(const MapChipData& chip, int width, int height, morvo::Location& place) const;
    void Remove(morvo::Location from, morvo::Location to);
    bool Dig(morvo::Rect plot);  // until it is soil
    void GiveToNeedy();
    int64_t PlaceKey(const MapChipData& chip) const;  // a chip, a town, a day
    morvo::Location NextTown() const;
    bool IsNearHall(morvo::Location at) const;

    Machine machine_;
    int64_t sittingEnd_ = 0;
    int frame_ = 0, stoppedUntil_ = -1000, day_ = 0;
    bool flew_ = false;  // the view, and nothing has opened there yet
    size_t kept_ = 0;    // lamps of which there is a save
    std::string lastScreen_;
    int stuck_ = 0;
    std::set<std::pair<int, int>> noHall_;        // areas where none came to stand
    mutable std::set<int64_t> noRoom_;            // for a chip, on a day
    int savedFor_ = 0;                            // wishes
    using Savings = std::array<int, 10>;          // by type of point
    mutable std::map<Entity*, Savings> savings_;  // of each town
    std::map<int, int> seldom_;
    std::map<int, int> tried_;  // the strength of the last party, by conquest
};

// A fountain, a bench: what stands there to be looked at (build.cpp).
bool IsOrnament(const MapChipData& chip);

// In the order of their weight
bool Found(Ruler&);         // build.cpp: the first town hall, and more of them
bool Sow(Ruler&);           // build.cpp: the first field of a town
bool Raise(Ruler&);         // build.cpp: the hall to its next rank
bool Tend(Ruler&);          // build.cpp: what the buttons over buildings ask for
bool Build(Ruler&);         // build.cpp
bool CanGetWell(Ruler&);    // build.cpp: in this town
bool Improve(Ruler&);       // improve.cpp: what stands already
bool UseUp(Ruler&);         // improve.cpp: what no store can hold
bool Spend(Ruler&);         // improve.cpp: coins that lie about
bool Pave(Ruler&);          // streets.cpp: from door to door
int CountHomeless(Ruler&);  // people.cpp: in this town
bool House(Ruler&);         // people.cpp
// people.cpp: a home that lacks it, or this one
bool Furnish(Ruler&, const MapChipData* furniture, const Entity* home = nullptr);
bool Hire(Ruler&);                      // people.cpp
bool Care(Ruler&);                      // people.cpp: food, gear, skills
bool Feed(Ruler&, const Entity* town);  // people.cpp: what lies in its goods yards; null: anywhere
bool Study(Ruler&);                     // study.cpp
void PayForStudies(Ruler&);             // study.cpp: that have been taken up in this town
bool RunsOver(int pointType);           // improve.cpp: a store of this town, soon
bool Guests(Ruler&);                    // guests.cpp: ports, signposts, ships
bool Explore(Ruler&);                   // explore.cpp
bool LookAfterExplorers(Ruler&);        // explore.cpp: every few minutes
bool SurveyLand(Ruler&);                // surveys.cpp
bool Fight(Ruler&);                     // battles.cpp: bosses and caves
bool Trade(Ruler&);                     // trade.cpp: shops, tickets, diamonds
bool BuyMaterial(Ruler&);               // trade.cpp: what is missing, for the town's coins
bool BuyGoods(Ruler&, const std::set<int>& items);  // trade.cpp: for the town's coins
bool BuyRight(Ruler&);                              // trade.cpp: to hire somebody more
bool BuyRightTo(Ruler&, const std::function<bool(const JobData&)>& isMeant);  // trade.cpp
bool OpenShop(Ruler&);      // shops.cpp: for those who make arms
Entities Heroes(Ruler&);    // moves.cpp: who goes against bosses, the best first
bool Awaken(Ruler&);        // moves.cpp: who cannot learn any more
bool Gather(Ruler&);        // moves.cpp: the best fighters in one town
bool UseGoods(Ruler&);      // goods.cpp: what lies in the box, and supper from the shops
bool Haul(Ruler&);          // carts.cpp: from town to town
bool TurnWheel(Ruler&);     // lucky_hut.cpp
bool KeepMonsters(Ruler&);  // monsters.cpp
bool Collect(Ruler&);       // talks.cpp: prizes, errands, trophies
bool MeetOthers(Ruler&);    // others.cpp: friends and the arena, where there is a service

inline constexpr Concern kConcerns[] = {
    {"use up", UseUp},
    {"found", Found},
    {"collect", Collect},
    {"others", MeetOthers},
    {"fight", Fight},
    {"sow", Sow},
    {"shops", OpenShop},
    {"raise", Raise},
    {"house", House},
    {"awaken", Awaken},
    {"hire", Hire},
    {"explorers", LookAfterExplorers},
    {"monsters", KeepMonsters},
    {"tend", Tend},
    {"haul", Haul},
    {"build", Build},
    {"study", Study},
    {"spend", Spend},
    {"guests", Guests},
    {"explore", Explore},
    {"surveys", SurveyLand},
    {"lucky hut", TurnWheel},
    {"care", Care},
    {"trade", Trade},
    {"improve", Improve},
    {"gather", Gather},
    {"goods", UseGoods},
    {"pave", Pave},
};

}  // namespace game
