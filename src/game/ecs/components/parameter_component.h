#pragma once
#include "base/ref.h"
#include "game/common/save_fields.h"
#include "game/ecs/entity.h"

namespace game {
class ParamSet;
class Parameter;

// The stats of an entity, and others whose stats count with its own: the warehouses of a town, the
// towns of the realm.
struct ParameterComponent {
    Ref<ParamSet> paramSet;
    Entities extras;

    // Its own.
    Parameter& operator[](int id) const;  // throws where it has none
    Parameter* Get(int id) const;         // null where it has none
    bool ContainsId(int id) const { return Get(id); }
    int count() const;

    // Its own with those of the living extras; it must have the parameter itself.
    int GetValue(int id) const;
    int GetMaxValue(int id) const;
    int GetRate(int id) const;  // percent
    int GetValueOrDefault(int id, int defaultValue) const;
    int GetMaxValueOrDefault(int id, int defaultValue) const;
    int GetRateOrDefault(int id, int defaultValue) const;
    int AddIfContainsId(int id, int value) const;  // to its own; returns what did not fit
    std::string ToString() const;

    void Saved(auto& io) { io(Shared(paramSet), extras); }
    void OnDeserialized();

  private:
    int Sum(int id, int (Parameter::*value)() const) const;
};

}  // namespace game
