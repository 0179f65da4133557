#pragma once

#include <string>
#include <string_view>

namespace morvo {

class InputStream;
class JarInflater;
class OutputStream;

// A table of texts by number: from 0 on those of "strtbl.txt", from USERHEAD on those that are
// registered while the game runs. Saves keep the latter.
namespace TextTable {

constexpr int USERHEAD = 1'000'000;

void Load(const JarInflater& archive);
void SetTag(std::string tag);       // the group that Regist and Clear work on
int Regist(std::string_view text);  // the same number for an equal text of the group
const std::string* Get(int id);     // null: there is no such text
void Clear();
void Serialize(OutputStream& out);
void Deserialize(InputStream& in);

}  // namespace TextTable

}  // namespace morvo
