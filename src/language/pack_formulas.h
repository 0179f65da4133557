#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace morvo {

// The translations of one record of a language pack, one for each cell. Several records can share
// them.
using PackTexts = std::shared_ptr<std::vector<std::string>>;

// A translation may be that of another record, "=#12", or be put together from parts of others and
// letters of its own: "=MID(#12,1,3)&'s'". This puts the values in their place. Throws for a part
// that lies outside its text.
void ResolveFormulas(PackTexts& texts, const std::function<PackTexts(int)>& find);

}  // namespace morvo
