#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace game {
class Ruler;

// Records what a realm has reached and when, as a table for the game designers.
class Report {
  public:
    struct Milestone {
        std::string name;
        int day = 0;
        double hours = 0;  // in front of the screen
        std::string remark;
    };

    static int Day();                          // begins with 1
    void Look(Ruler& ruler, int64_t seconds);  // at each look; seconds at the screen
    void Glance(Ruler& ruler);                 // called every few seconds of the game
    void Note(const std::string& name, const std::string& remark = "");  // counts only once
    bool Has(const std::string& name) const;
    std::vector<std::string> Lamps() const;            // those that were reached
    void Talked();                                     // a person had something new to say
    void Interrupted(int screenType);                  // this screen has stopped the game
    void Earned(Ruler& ruler, const std::string& by);  // records the gains since the last call
    std::string Text(Ruler& ruler) const;
    void Recall(const std::string& text);  // continues the report from such a text
    double hours() const { return double(now_) / 3600; }

    std::map<std::string, int> shortOf;         // number of looks at which it was missing
    std::map<std::string, int> deeds;           // by kind of action
    std::map<std::string, int> refused;         // actions without success
    std::map<std::string, int> tries;           // number of fights against each boss
    std::map<std::string, std::string> levels;  // levels of the last party
    std::map<std::string, int> improved;        // buildings by kind
    std::set<int> built;                        // kinds of buildings
    int looks = 0;

  private:
    struct Hours {  // number of looks at a person who was awake on one day
        int awake = 0, idle = 0;
    };
    void LookForHomeless(Ruler& ruler);
    void EndDay();

    std::vector<Milestone> milestones_;
    std::map<std::string, int> held_;                           // by kind
    std::map<std::string, std::map<std::string, int>> income_;  // by kind and source
    std::map<std::string, int> doing_;  // number of looks at people, by state
    // Materials that people bring home, and the part that does not fit into the stores.
    int carried_ = 0, lost_ = 0;
    std::map<std::string, int> lostOf_;  // by material
    std::map<int64_t, Hours> today_;     // by id of the person
    int workdays_ = 0, idleDays_ = 0;    // of all people; idle: without work for half of the day
    int64_t now_ = 0, lastTalk_ = 0;
    std::array<int64_t, 2> silence_{};  // longest time without a new talk: first hour, later
    int64_t silenceEnd_ = 0;            // end of the later one
    struct Stage {                      // the time from one lamp to the next
        std::string lamp = "lamp 1";
        int64_t since = 0;
        std::map<std::string, int> stops{};  // by name of the screen
        int fights = 0;                      // with bosses, ordered by the ruler
        int flights = 0;                     // of the view, to things that were found
    };
    std::vector<Stage> stages_{{}};
    int day_ = 0, days_ = 0, poor_ = 0;
    int homeless_ = 0;  // number of looks with several people without a bed
};

}  // namespace game
