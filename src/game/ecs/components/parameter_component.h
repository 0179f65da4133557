#pragma once
#include "base/ref.h"
#include "game/common/save_fields.h"
#include "game/ecs/entity.h"

namespace game {
class ParamSet;
class Parameter;

// The parameters of an entity. `extras` are other entities whose values are added: the warehouses
// of a town, or the towns of the realm.
struct ParameterComponent {
    Ref<ParamSet> paramSet;
    Entities extras;

    // Without the extras.
    Parameter& operator[](int id) const;  // throws if it has none
    Parameter* Get(int id) const;         // null if it has none
    bool ContainsId(int id) const { return Get(id); }
    int count() const;

    // The sum of its own value and those of the living extras. The entity itself must have the
    // parameter.
    int GetValue(int id) const;
    int GetMaxValue(int id) const;
    int GetRate(int id) const;  // in percent
    int GetValueOrDefault(int id, int defaultValue) const;
    int GetMaxValueOrDefault(int id, int defaultValue) const;
    int GetRateOrDefault(int id, int defaultValue) const;
    int AddIfContainsId(int id, int value) const;  // changes only its own; returns what did not fit
    std::string ToString() const;

    void Saved(auto& io) { io(Shared(paramSet), extras); }
    void OnDeserialized();

  private:
    int Sum(int id, int (Parameter::*value)() const) const;
};

}  // namespace game
