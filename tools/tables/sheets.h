#pragma once
#include <filesystem>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "game/data/table.h"

// The tables as people write them: content/tables/*.tsv. The README there tells how.
namespace game {

// Something that a person has to put right, and where.
struct Fault {
    std::string sheet;
    int row = 0;
    std::string text;
    bool operator<(const Fault& other) const {
        return std::tie(sheet, row, text) < std::tie(other.sheet, other.row, other.text);
    }
};

// Where a record was written.
struct Origin {
    std::string sheet;
    int row = 0;
    std::string key, name;
};

class Sheets {
  public:
    enum Language { Japanese, English };

    // Fills all tables of Data from the sheets of a folder. What is wrong is collected; the rest of
    // its record stands.
    Sheets(const std::filesystem::path& folder, Language language);

    // "price of 'Herring stall' (buildings, row 12): '3O' is not a number"
    void Complain(const BaseTable& table, int id, std::string_view column, std::string_view text);
    void Complain(std::string text) { faults_.push_back({"", 0, std::move(text)}); }
    const std::vector<Fault>& faults() const { return faults_; }

    const Origin* OriginOf(int dataType, int id) const;
    double Number(const std::string& name) const;  // of the section Balance; 0 where it has none
    int IdOf(int dataType, const std::string& key) const;  // −1 where nothing has that key

  private:
    friend class SheetReader;
    std::vector<Fault> faults_;
    std::map<std::pair<int, int>, Origin> origins_;   // by data type and id
    std::map<std::pair<int, std::string>, int> ids_;  // by data type and key
    std::map<std::string, double> numbers_;           // of the section Balance
};

// A table in the game's own format.
std::string Write(const BaseTable& table);

}  // namespace game
