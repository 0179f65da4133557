#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace game {
class World;

// What a realm has come to, and when.
class Report {
  public:
    struct Milestone {
        std::string name;
        int day = 0;
        double hours = 0;  // at the screen
        std::string remark;
    };

    static int Day();                                                    // from 1 on
    void Look(World& world, double hours);                               // now and then
    void Note(const std::string& name, const std::string& remark = "");  // the first time counts
    bool Has(const std::string& name) const;
    std::string Text(World& world) const;

    std::vector<Milestone> milestones;
    double hours = 0;
    std::map<std::string, int> shortOf;  // looks at which it was missing
    std::map<std::string, int> deeds;    // by concern
    std::map<std::string, int> refused;  // what he tried in vain
    int looks = 0;
    int quietLooks = 0, longestQuiet = 0;  // since something new happened
};

}  // namespace game
