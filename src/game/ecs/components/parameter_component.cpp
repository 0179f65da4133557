/*
 * Reads an entity's parameters together with those of its extras. GetValue and GetMaxValue hand
 * Sum the getter that it should add up, and GetRate divides those two sums. The OrDefault versions
 * ask first whether the entity's own set has the id, because Sum requires it.
 */
#include "game/ecs/components/parameter_component.h"

#include <algorithm>

#include "game/data/parameter.h"

namespace game {

Parameter& ParameterComponent::operator[](int id) const { return (*paramSet)[id]; }
Parameter* ParameterComponent::Get(int id) const { return paramSet ? paramSet->Get(id) : nullptr; }
int ParameterComponent::count() const { return paramSet ? paramSet->count() : 0; }

// Reads its own value through operator[], which dereferences paramSet, so the set must exist here.
// An extra without the id adds nothing.
int ParameterComponent::Sum(int id, int (Parameter::*value)() const) const {
    int sum = ((*this)[id].*value)();
    for (const Entity* extra : extras)
        if (IsAlive(extra) && extra->hasParameter())
            if (const Parameter* parameter = extra->parameter().Get(id))
                sum += (parameter->*value)();
    return sum;
}

int ParameterComponent::GetValue(int id) const { return Sum(id, &Parameter::value); }
int ParameterComponent::GetMaxValue(int id) const { return Sum(id, &Parameter::maxValue); }

int ParameterComponent::GetRate(int id) const {
    int max = GetMaxValue(id);
    // 64 bits, because 30,000,000 * 100 would overflow an int; with a maximum of 40,000,000 the
    // result is 75. A maximum of 0 gives 0.
    return max ? int(std::clamp<int64_t>(int64_t(GetValue(id)) * 100 / max, 0, 100)) : 0;
}

int ParameterComponent::GetValueOrDefault(int id, int defaultValue) const {
    return ContainsId(id) ? GetValue(id) : defaultValue;
}
int ParameterComponent::GetMaxValueOrDefault(int id, int defaultValue) const {
    return ContainsId(id) ? GetMaxValue(id) : defaultValue;
}
int ParameterComponent::GetRateOrDefault(int id, int defaultValue) const {
    return ContainsId(id) ? GetRate(id) : defaultValue;
}

int ParameterComponent::AddIfContainsId(int id, int value) const {
    Parameter* parameter = Get(id);
    return parameter ? parameter->Add(value) : value;
}

std::string ParameterComponent::ToString() const { return paramSet ? paramSet->ToString() : ""; }

void ParameterComponent::OnDeserialized() { std::erase_if(extras, &IsNullOrDestroyed); }

}  // namespace game
