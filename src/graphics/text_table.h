#pragma once

#include <string>
#include <string_view>

namespace morvo {

class InputStream;
class JarInflater;
class OutputStream;

// Numbers that stand for texts: from 0 on those of "strtbl.txt", from USERHEAD on those registered
// while the game runs, which keep their numbers in a save.
namespace TextTable {

constexpr int USERHEAD = 1'000'000;

void Load(const JarInflater& archive);
void SetTag(std::string tag);       // the group that Regist and Clear work on
int Regist(std::string_view text);  // the same number for an equal text of the group
const std::string* Get(int id);     // null: nothing has this number
void Clear();
void Serialize(OutputStream& out);
void Deserialize(InputStream& in);

}  // namespace TextTable

}  // namespace morvo
