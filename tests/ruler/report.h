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
    void Note(const std::string& name, const std::string& remark = "");  // the first time counts
    bool Has(const std::string& name) const;
    std::vector<std::string> Lamps() const;            // that shine
    void Talked();                                     // somebody had something new to say
    void Earned(Ruler& ruler, const std::string& by);  // all that is more than when last asked
    std::string Text(Ruler& ruler) const;

    std::map<std::string, int> shortOf;         // looks at which it was missing
    std::map<std::string, int> deeds;           // by concern
    std::map<std::string, int> refused;         // what he tried in vain
    std::map<std::string, int> tries;           // against each boss
    std::map<std::string, std::string> levels;  // of those who went there last
    std::map<std::string, int> improved;        // buildings, by kind
    std::set<int> built;                        // kinds of buildings
    int looks = 0;

  private:
    void LookAtPeople(Ruler& ruler);

    std::vector<Milestone> milestones_;
    std::map<std::string, int> held_;                           // by good
    std::map<std::string, std::map<std::string, int>> income_;  // by good and source
    std::map<std::string, int> doing_;                          // looks at people, by state
    std::map<std::string, int> fullOf_;                         // looks at stores, by good
    int64_t now_ = 0, lastTalk_ = 0;
    std::array<int64_t, 2> silence_{};  // the longest: in the first hour, later
    int day_ = 0, days_ = 0, poor_ = 0;
    // Looks at which a store was full, or several people had no work or no bed.
    int full_ = 0, idle_ = 0, homeless_ = 0;
};

}  // namespace game
