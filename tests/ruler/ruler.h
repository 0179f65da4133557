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

// The simulated player of a whole realm. Every few moments the ruler looks around, does the most
// useful things, and then lets the town continue. All actions use the buttons, keys and edit modes
// of a real player.
// Each area of interest has its own function and file. New abilities of the ruler belong there;
// `ruler.cpp` contains the shared functions.
namespace game {
class SubForm;
class World;
struct Cost;
struct JobData;
struct MapChipData;

// The numbers that make one ruler play differently from another.
struct Temper {
    std::string_view name;
    int lookEvery;  // seconds between two looks around
    int deeds;      // highest number of actions at each look
    int reserve;    // percent of each store that is not used
    int courage;    // percent of the needed strength that is enough for a fight
    int diamonds;   // number of diamonds that are always kept
    bool tidy;      // builds streets and decorations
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
    // Does the most important thing of its kind. Returns false if there was nothing to do.
    bool (*act)(Ruler&);
};

class Ruler {
  public:
    struct Machine {
        std::function<void()> step;             // one update of the program: 50 ms
        std::function<void(int seconds)> pass;  // real time passes, but not the time of the game
        std::function<void()> leave, comeBack;  // the game goes into the background and returns
        std::function<void(const std::string& name)> keep;  // saves the game
        std::function<std::string()> read;                  // returns all texts on the screen
        std::function<void()> breathe;                      // called between two looks
        std::function<int64_t()> now;  // seconds of real time since the realm began
    };
    Ruler(World& world, const Temper& temper, Machine machine);

    // Continues with the report of a loaded save.
    void Recall(const std::string& text);

    // Plays for some minutes of real time between two pauses.
    void Sit(int minutes);
    void Rest(int minutes);

    // ---- The state of the realm
    World& world;
    const Temper& temper;
    Report report;
    Entity* town() const;            // the current town; null before the first one
    Entities people() const;         // of all towns
    int Spare(int pointType) const;  // the amount that the ruler may use
    bool Affords(std::span<const Cost> costs) const;
    void SaveFor(std::span<const Cost> costs);  // keeps this amount until the next look
    void Lacks(int pointType);
    bool HasAllHandsFull() const;  // no more buildings can be started

    std::set<int> missing;    // items that are needed for something
    Entity* needy = nullptr;  // the last town that needed some of them
    std::set<int> cramped;    // materials whose price is higher than the limit of the stores
    std::set<std::array<int, 3>> furnished;  // plot, furniture and day of each attempt
    std::set<Entity*> narrow;                // towns without room
    int fights = -1;                         // id of the conquest whose result is not known yet
    std::map<int, int> waits;               // number of looks with an incomplete party, by conquest
    std::map<int, int> known;               // the day on which a boss was found
    std::set<Entity*> awaited;              // people who must recover before a fight
    std::vector<std::string> wanted;        // buildings that cost too much at the last look
    bool builds = false;                    // something was started today
    bool isLonely = false;                  // there is room for people, but no applicants
    std::set<std::pair<int, int>> barren;   // cells where exploring had no result
    int rankedAt = -1, leastOfTheBest = 0;  // the last ranking, and the fourth best evaluation

    // The needed strength for a fight, which rises after each defeat.
    int Needs(int conquestId, int first) const;
    void Tried(int conquestId, int strength);
    bool HasTried(int conquestId) const { return tried_.contains(conquestId); }

    // ---- Actions. They also close all messages that appear.
    void Wait(int updates);
    void CloseAll();  // all screens
    // The next screen is the answer to an action of the ruler, and no interruption.
    void ExpectScreen() { stoppedUntil_ = frame_; }
    SubForm* top() const;                 // the screen on top
    void Open(const SubFormRef& screen);  // opens a screen like a menu
    void Press(int button);               // a button of the top screen
    void Pick(int row);                   // a row of its list
    void Key(int key);
    // A button in the town: VALUE_… | number, or a button above a place.
    void TouchButton(int value, Entity* button = nullptr, morvo::Location place = {});

    void PointAt(morvo::Location cell);  // moves the cursor of an edit mode

    // A shop, hall or board on the island that can be opened; null: there is none yet.
    Entity* House(int category) const;

    // Builds with the edit mode. Returns false if the building was not placed.
    bool Build(const MapChipData& chip, Location at, int width = 1, int height = 1);
    // Finds a free place near the centre of the town that people can walk around.
    bool FindPlace(const MapChipData& chip, int width, int height, Location& place) const;
    // Finds a place and builds, if the ruler can pay. Fields and similar things are built in
    // blocks.
    bool Place(const MapChipData& chip, int columns = 1, int rows = 1);

    bool IsStreet(int xi, int yi) const;
    bool IsFree(int xi, int yi) const;  // no building is there

    bool Seldom(int id, int looks);  // returns true only once in this number of looks

    void Log(std::string_view what);  // printed with --log
    bool talks = false;

    void Step();  // one update; time passes only here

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
    bool Dig(morvo::Rect plot);  // until the place is soil
    void GiveToNeedy();
    int64_t PlaceKey(const MapChipData& chip) const;  // from map chip, town and day
    morvo::Location NextTown() const;
    bool IsNearHall(morvo::Location at) const;

    Machine machine_;
    int64_t sittingEnd_ = 0;
    int frame_ = 0, stoppedUntil_ = -1000, day_ = 0;
    bool flew_ = false;  // the view has moved, and no screen has opened since
    size_t kept_ = 0;    // number of lamps that were saved
    std::string lastScreen_;
    const SubForm* talk_ = nullptr;  // the one that is open
    int stuck_ = 0;
    std::set<std::pair<int, int>> noHall_;        // areas where a hall could not be built
    mutable std::set<int64_t> noRoom_;            // by map chip, town and day
    int savedFor_ = 0;                            // number of things that the ruler saves for
    using Savings = std::array<int, 10>;          // by material
    mutable std::map<Entity*, Savings> savings_;  // of each town
    std::map<int, int> seldom_;
    std::map<int, int> tried_;  // the strength of the last party, by conquest
};

// A thing that is only a decoration, like a fountain or a bench (build.cpp).
bool IsOrnament(const MapChipData& chip);

// The areas of interest, with the most important first.
bool Found(Ruler&);         // build.cpp: town halls
bool Sow(Ruler&);           // build.cpp: the first field of a town
bool Raise(Ruler&);         // build.cpp: the next rank of a town hall
bool Tend(Ruler&);          // build.cpp: buttons above buildings
bool Build(Ruler&);         // build.cpp
bool CanGetWell(Ruler&);    // build.cpp: whether the town has a place to recover
bool Improve(Ruler&);       // improve.cpp: new levels of buildings
bool UseUp(Ruler&);         // improve.cpp: materials of nearly full stores
bool Spend(Ruler&);         // improve.cpp: spare coins
bool Pave(Ruler&);          // streets.cpp: streets between doors and the hall
int CountHomeless(Ruler&);  // people.cpp: in this town
bool House(Ruler&);         // people.cpp
// people.cpp: a full house can have a free bed.
bool HasRoomForLodger(const Entity& bed);
// people.cpp: in this house, or in any house without such furniture.
bool Furnish(Ruler&, const MapChipData* furniture, const Entity* home = nullptr);
bool Hire(Ruler&);                      // people.cpp
bool Care(Ruler&);                      // people.cpp: food, gear, skills
bool Feed(Ruler&, const Entity* town);  // people.cpp: items of the town; null: of all towns
bool Study(Ruler&);                     // study.cpp
void PayForStudies(Ruler&);             // study.cpp: for research that was started in this town
bool RunsOver(int pointType);           // improve.cpp: whether a store of this town is nearly full
bool Guests(Ruler&);                    // guests.cpp: ports, signposts, ships
bool Explore(Ruler&);                   // explore.cpp
bool LookAfterExplorers(Ruler&);        // explore.cpp: every few minutes
bool SurveyLand(Ruler&);                // surveys.cpp
bool Fight(Ruler&);                     // battles.cpp: bosses and caves
bool Trade(Ruler&);                     // trade.cpp: shops, tickets, diamonds
bool BuyMaterial(Ruler&);               // trade.cpp: missing items, for coins
bool BuyGoods(Ruler&, const std::set<int>& items);  // trade.cpp: for coins
bool BuyRight(Ruler&);                              // trade.cpp: for a new resident
bool BuyRightTo(Ruler&, const std::function<bool(const JobData&)>& isMeant);  // trade.cpp
bool OpenShop(Ruler&);      // shops.cpp: for people who make equipment
Entities Heroes(Ruler&);    // moves.cpp: people who fight bosses, the best first
bool Awaken(Ruler&);        // moves.cpp: people whose abilities are at their limit
bool Gather(Ruler&);        // moves.cpp: the best fighters in one town
bool UseGoods(Ruler&);      // goods.cpp: items of the box, and meals
bool Haul(Ruler&);          // carts.cpp: between towns
bool TurnWheel(Ruler&);     // lucky_hut.cpp
bool KeepMonsters(Ruler&);  // monsters.cpp
bool Collect(Ruler&);       // talks.cpp: prizes, errands, trophies
bool MeetOthers(Ruler&);    // others.cpp: friends and the arena, if there is a service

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
