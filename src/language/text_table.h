#pragma once

#include <string>
#include <string_view>

namespace morvo {

class InputStream;
class JarInflater;
class OutputStream;

// A table of texts by number. Numbers from 0 on are for "strtbl.txt"; numbers from USERHEAD on are
// for texts that the game adds while it runs. Saves contain the second kind.
namespace TextTable {

constexpr int USERHEAD = 1'000'000;

void Load(const JarInflater& archive);
void SetTag(std::string tag);       // the group for Regist and Clear
int Regist(std::string_view text);  // equal texts of a group have the same number
const std::string* Get(int id);     // null: there is none
void Clear();
void Serialize(OutputStream& out);
void Deserialize(InputStream& in);

}  // namespace TextTable

}  // namespace morvo
