#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace morvo {

// The translations of one record of a language pack, one for each cell. Several records can share
// them.
using PackTexts = std::shared_ptr<std::vector<std::string>>;

// A translation can refer to another record, "=#12", or combine parts of others with texts:
// "=MID(#12,1,3)&'s'". This function replaces such formulas by their values. Throws if a part is
// outside of its text.
void ResolveFormulas(PackTexts& texts, const std::function<PackTexts(int)>& find);

}  // namespace morvo
