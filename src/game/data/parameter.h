#pragma once
#include <algorithm>
#include <climits>
#include <string>
#include <vector>

#include "game/common/save_fields.h"
#include "game/game.h"

namespace game {
struct JobData;
struct MapChipData;
struct MonsterData;

// One stat or stock of one owner. A maximum of NO_LIMIT means that there is none.
class Parameter {
  public:
    static constexpr int NO_LIMIT = INT_MAX;

    Parameter() = default;
    Parameter(int id, int value, int maxValue, int level, int maxLevel, int exp, int maxExp)
        : id_(id),
          value_(value),
          maxValue_(maxValue),
          level_(level),
          maxLevel_(maxLevel),
          exp_(exp),
          maxExp_(maxExp) {}

    int id() const { return id_; }
    const char* name() const;
    int value() const { return value_ + extraValue_; }
    int maxValue() const { return hasMaxValue() ? maxValue_ + extraMaxValue_ : extraMaxValue_; }
    int storedValue() const { return value_; }
    int storedMaxValue() const { return maxValue_; }
    int extraValue() const { return extraValue_; }
    int extraMaxValue() const { return extraMaxValue_; }
    int level() const { return level_; }
    int maxLevel() const { return maxLevel_; }
    int exp() const { return exp_; }
    int maxExp() const { return maxExp_; }
    int expBuf() const { return expBuf_; }
    bool hasMaxValue() const { return maxValue_ != NO_LIMIT; }
    bool hasMaxLevel() const { return maxLevel_ != NO_LIMIT; }
    bool hasMaxExp() const { return maxExp_ != NO_LIMIT; }
    int rate() const;  // percent of the maximum
    int levelRate() const;
    int expRate() const;  // at least 1 as soon as there is some

    void Set(int value, int maxValue, bool force);
    int Add(int value) { return Add(value, maxValue_); }  // the part that did not fit
    int Add(int value, int maxValue);
    int Sub(int value);  // the part that was not there
    void Store(int value) { value_ = value; }
    void SetExtraValue(int value) { extraValue_ = value; }
    void SetExtraMaxValue(int value) { extraMaxValue_ = value; }
    void AddMaxValue(int value);
    void SetMaxValue(int maxValue) { maxValue_ = maxValue; }
    int AddLevel(int level);  // the levels gained
    int SubLevel(int level);
    void SetLevel(int level);
    void AddMaxLevel(int value);
    void SetMaxLevel(int maxLevel) { maxLevel_ = maxLevel; }
    void SetExp(int exp) { exp_ = exp; }
    void SetMaxExp(int maxExp) { maxExp_ = maxExp; }
    void SetExpBuf(int exp) { expBuf_ = exp; }
    void ChargeExpBuf(int exp) { expBuf_ += exp; }
    void Full();
    void Refill(int maxValue) { value_ = maxValue_ = maxValue; }  // as much as it holds from now on

    // Levels are cut to 16 bits: "no limit" comes back as −1.
    void Saved(auto& io) {
        io(Byte(id_), value_, maxValue_, extraValue_, extraMaxValue_, Short(level_),
           Short(maxLevel_), exp_, maxExp_, expBuf_);
    }

  private:
    int id_ = 0, value_ = 0, maxValue_ = 0, extraValue_ = 0, extraMaxValue_ = 0;
    int level_ = 0, maxLevel_ = 0, exp_ = 0, maxExp_ = 0;
    int expBuf_ = 0;  // earned, not yet moved into exp_
};

// All parameters of one owner, in the order in which they were added. Adding one may move the
// others: code that holds a pointer to one has to look it up anew.
class ParamSet {
  public:
    // Does nothing where the id is present already.
    ParamSet& Add(int id, int value, int maxValue, int level = 1,
                  int maxLevel = Parameter::NO_LIMIT, int exp = 0,
                  int maxExp = Parameter::NO_LIMIT);
    void AddParameter(int id, int value, int maxValue, int level, int maxLevel, int exp,
                      int maxExp) {
        Add(id, value, maxValue, level, maxLevel, exp, maxExp);
    }
    Parameter* Get(int id);  // null where there is none
    const Parameter* Get(int id) const { return const_cast<ParamSet*>(this)->Get(id); }
    bool ContainsId(int id) const { return Get(id) != nullptr; }
    Parameter& operator[](int id);  // throws where there is none
    int count() const { return int(parameters_.size()); }
    auto begin() { return parameters_.begin(); }
    auto end() { return parameters_.end(); }
    auto begin() const { return parameters_.begin(); }
    auto end() const { return parameters_.end(); }

    void Saved(auto& io) {
        io(present_);
        if (!present_) return;
        int count = this->count();
        io(Byte(count));
        parameters_.resize(size_t(std::max(count, 0)));
        for (Parameter& parameter : parameters_) {
            int id = parameter.id();
            io(Byte(id), parameter);
        }
    }
    std::string ToString() const;

  private:
    std::vector<Parameter> parameters_;
    bool present_ = false;  // a set that never got a parameter is saved as missing
};

// What each kind of owner begins with.
ParamSet CreateTownParamSet();
ParamSet CreateParamSet(const MapChipData& data, int limitLevel);
ParamSet CreateParamSet(const JobData& data, int rateBaseLevel, int rateBaseMaxLevel);
ParamSet CreateAdventurerParamSet(const JobData& data, int level);
ParamSet CreateParamSet(const MonsterData& data, int level);
ParamSet CreateOstrelParamSet();  // the realm's own
ParamSet CreateEggParamSet(const MonsterData& data);

}  // namespace game
