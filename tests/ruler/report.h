#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace game {
class Ruler;

// What a realm has come to, and when: the table that its designers read.
class Report {
  public:
    struct Milestone {
        std::string name;
        int day = 0;
        double hours = 0;  // at the screen
        std::string remark;
    };

    static int Day();                          // from 1 on
    void Look(Ruler& ruler, int64_t seconds);  // now and then; seconds at the screen
    void Glance(Ruler& ruler);                 // every few seconds, while people go about
    void Note(const std::string& name, const std::string& remark = "");  // the first time counts
    bool Has(const std::string& name) const;
    std::vector<std::string> Lamps() const;            // that shine
    void Talked();                                     // somebody had something new to say
    void Interrupted(int screenType);                  // this stopped the game while he watched
    void Earned(Ruler& ruler, const std::string& by);  // all that is more than when last asked
    std::string Text(Ruler& ruler) const;
    void Recall(const std::string& text);  // such a text: what has been reached, and when
    double hours() const { return double(now_) / 3600; }

    std::map<std::string, int> shortOf;         // looks at which it was missing
    std::map<std::string, int> deeds;           // by concern
    std::map<std::string, int> refused;         // what he tried in vain
    std::map<std::string, int> tries;           // against each boss
    std::map<std::string, std::string> levels;  // of those who went there last
    std::map<std::string, int> improved;        // buildings, by kind
    std::set<int> built;                        // kinds of buildings
    int looks = 0;

  private:
    struct Hours {  // glances at somebody who is up, on one day
        int awake = 0, idle = 0;
    };
    void LookForHomeless(Ruler& ruler);
    void EndDay();

    std::vector<Milestone> milestones_;
    std::map<std::string, int> held_;                           // by good
    std::map<std::string, std::map<std::string, int>> income_;  // by good and source
    std::map<std::string, int> doing_;                          // looks at people, by state
    // Points on somebody's way home; those for which the town has no room are lost.
    int carried_ = 0, lost_ = 0;
    std::map<std::string, int> lostOf_;  // by good
    std::map<int64_t, Hours> today_;     // by person
    int workdays_ = 0, idleDays_ = 0;    // of all people; on which they strolled half the time
    int64_t now_ = 0, lastTalk_ = 0;
    std::array<int64_t, 2> silence_{};  // the longest: in the first hour, later
    int64_t silenceEnd_ = 0;            // of that later one
    struct Stage {                      // from one lamp to the next
        std::string lamp = "lamp 1";
        int64_t since = 0;
        std::map<std::string, int> stops{};  // by what stopped the game
        int fights = 0;                      // for which he had sent somebody
    };
    std::vector<Stage> stages_{{}};
    int day_ = 0, days_ = 0, poor_ = 0;
    int homeless_ = 0;  // looks at which several people had no bed
};

}  // namespace game
