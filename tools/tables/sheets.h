#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "game/data/table.h"

// The tables as people write them: content/tables/*.tsv. The README in that folder explains the
// format.
namespace game {

// An error that a person has to correct, and its place.
struct Fault {
    std::string sheet;
    int row = 0;
    std::string text;
    bool operator<(const Fault& other) const {
        return std::tie(sheet, row, text) < std::tie(other.sheet, other.row, other.text);
    }
};

// The place where a record was written.
struct Origin {
    std::string sheet;
    int row = 0;
    std::string key, name;
};

class Sheets {
  public:
    enum Language { Japanese, English };

    // Fills all tables of Data from the sheets of a folder. Errors are collected, and the other
    // values of such a record are still used.
    Sheets(const std::filesystem::path& folder, Language language);

    // "price of 'Herring stall' (buildings, row 12): '3O' is not a number"
    void Complain(const BaseTable& table, int id, std::string_view column, std::string_view text);
    void Complain(std::string text) { faults_.push_back({"", 0, std::move(text)}); }
    const std::vector<Fault>& faults() const { return faults_; }

    const Origin* OriginOf(int dataType, int id) const;
    double Number(const std::string& name) const;  // from the section Balance; 0 if it is missing
    int IdOf(int dataType, const std::string& key) const;  // −1 if the key does not exist

  private:
    friend class SheetReader;
    std::vector<Fault> faults_;
    std::map<std::pair<int, int>, Origin> origins_;   // by data type and id
    std::map<std::pair<int, std::string>, int> ids_;  // by data type and key
    std::map<std::string, double> numbers_;           // of the section Balance
};

// Returns a table in the format of the game.
std::string Write(const BaseTable& table);

}  // namespace game
