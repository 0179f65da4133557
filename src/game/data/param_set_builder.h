// Part of the kit: this game uses ParamSet::Add instead.
#pragma once
#include <utility>

#include "game/data/parameter.h"

namespace game {

//     ParamSet set = ParamSetBuilder().Add(Param::HP, 10, 20).Add(Param::MP, 5, 5).Build();
class ParamSetBuilder {
  public:
    template <class... Values>
    ParamSetBuilder& Add(int id, int value, int maxValue, Values... levelsAndExp) {
        set_.Add(id, value, maxValue, levelsAndExp...);
        return *this;
    }
    ParamSet Build() { return std::exchange(set_, {}); }

  private:
    ParamSet set_;
};

}  // namespace game
