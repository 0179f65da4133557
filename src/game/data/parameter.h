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

// One value of one owner, for instance an ability or an amount. NO_LIMIT as the maximum means that
// there is none.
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
    int expRate() const;  // at least 1 if there is any

    void Set(int value, int maxValue, bool force);
    int Add(int value) { return Add(value, maxValue_); }  // returns what did not fit
    int Add(int value, int maxValue);
    int Sub(int value);  // returns the missing part
    void Store(int value) { value_ = value; }
    void SetExtraValue(int value) { extraValue_ = value; }
    void SetExtraMaxValue(int value) { extraMaxValue_ = value; }
    void AddMaxValue(int value);
    void SetMaxValue(int maxValue) { maxValue_ = maxValue; }
    int AddLevel(int level);  // returns the gained levels
    int SubLevel(int level);
    void SetLevel(int level);
    void AddMaxLevel(int value);
    void SetMaxLevel(int maxLevel) { maxLevel_ = maxLevel; }
    void SetExp(int exp) { exp_ = exp; }
    void SetMaxExp(int maxExp) { maxExp_ = maxExp; }
    void SetExpBuf(int exp) { expBuf_ = exp; }
    void ChargeExpBuf(int exp) { expBuf_ += exp; }
    void Full();
    void Refill(int maxValue) { value_ = maxValue_ = maxValue; }  // sets the maximum and fills it

    // Levels are saved with 16 bits, so "no limit" is read as −1.
    void Saved(auto& io) {
        io(Byte(id_), value_, maxValue_, extraValue_, extraMaxValue_, Short(level_),
           Short(maxLevel_), exp_, maxExp_, expBuf_);
    }

  private:
    int id_ = 0, value_ = 0, maxValue_ = 0, extraValue_ = 0, extraMaxValue_ = 0;
    int level_ = 0, maxLevel_ = 0, exp_ = 0, maxExp_ = 0;
    int expBuf_ = 0;  // earned, but not added to exp_ yet
};

// All parameters of one owner, in the order in which they were added. Adding a parameter can move
// the others in memory, so pointers to them are no longer valid.
class ParamSet {
  public:
    // Does nothing if the id is already there.
    ParamSet& Add(int id, int value, int maxValue, int level = 1,
                  int maxLevel = Parameter::NO_LIMIT, int exp = 0,
                  int maxExp = Parameter::NO_LIMIT);
    void AddParameter(int id, int value, int maxValue, int level, int maxLevel, int exp,
                      int maxExp) {
        Add(id, value, maxValue, level, maxLevel, exp, maxExp);
    }
    Parameter* Get(int id);  // null: there is none
    const Parameter* Get(int id) const { return const_cast<ParamSet*>(this)->Get(id); }
    bool ContainsId(int id) const { return Get(id) != nullptr; }
    Parameter& operator[](int id);  // throws if there is none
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
    bool present_ = false;  // false until a parameter is added; then nothing is saved
};

// The parameters of new owners.
ParamSet CreateTownParamSet();
ParamSet CreateParamSet(const MapChipData& data, int limitLevel);
ParamSet CreateParamSet(const JobData& data, int rateBaseLevel, int rateBaseMaxLevel);
ParamSet CreateAdventurerParamSet(const JobData& data, int level);
ParamSet CreateParamSet(const MonsterData& data, int level);
ParamSet CreateOstrelParamSet();  // for the realm itself
ParamSet CreateEggParamSet(const MonsterData& data);

}  // namespace game
