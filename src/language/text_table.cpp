/*
 * Keeps texts in two vectors whose index is the number of the text: one read from the archive, one
 * filled while the game runs. Get chooses the vector by the size of the number. Regist and Clear
 * work on the group that SetTag set last, and slots that Clear has emptied are used again. Only
 * the second vector is saved and restored; the current tag is not.
 */
#include "language/text_table.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/jar_inflater.h"
#include "io/stream_util.h"

namespace morvo {

namespace {

struct Entry {
    std::string tag, text;
};
using Entries = std::vector<std::optional<Entry>>;  // index: number; some are not used

// The bound is inclusive. It limits how far a single number can make Put grow a table.
constexpr int kLargestId = 1 << 20;

Entries systemTable, userTable;
std::string currentTag;

void Put(Entries& table, int id, Entry entry) {
    if (id < 0 || id > kLargestId) throw FormatException(fmt::format("text number {}", id));
    if (size_t(id) >= table.size()) table.resize(size_t(id) + 1);
    table[id] = std::move(entry);
}

}  // namespace

void TextTable::Load(const JarInflater& archive) {
    // Without strtbl.txt the table is then empty instead of keeping the old texts.
    systemTable.clear();
    auto file = archive.GetData("strtbl.txt");
    if (!file) return;
    for (const std::string& line :
         StringUtil::ToLines({reinterpret_cast<char*>(file->data()), file->size()})) {
        size_t first = line.find('\t'), second = line.find('\t', first + 1);
        if (first == line.npos || second == line.npos) continue;
        auto unescape = [](const std::string& text) {
            return StringUtil::Replace(text, "\\n", "\n");
        };
        try {
            Put(systemTable, ParseInt(line.substr(0, first)),
                {unescape(line.substr(first + 1, second - first - 1)),
                 unescape(line.substr(second + 1))});
        } catch (const FormatException&) {  // this is not a row of the table
        }
    }
}

void TextTable::SetTag(std::string tag) { currentTag = std::move(tag); }

int TextTable::Regist(std::string_view text) {
    // This is the slot behind the end, used if there is no gap. The loop goes on after a gap,
    // because an equal text can follow it. If only slot 1 is free, a new text gets 1000001.
    size_t free = userTable.size();
    for (size_t id = 0; id < userTable.size(); id++) {
        const auto& entry = userTable[id];
        if (!entry)
            free = std::min(free, id);
        else if (entry->tag == currentTag && entry->text == text)
            return USERHEAD + int(id);
    }
    Put(userTable, int(free), {currentTag, std::string(text)});
    return USERHEAD + int(free);
}

// The pointer leads into the table, so it must not be kept across Regist, Clear, Load or
// Deserialize.
const std::string* TextTable::Get(int id) {
    const Entries& table = id >= USERHEAD ? userTable : systemTable;
    if (id >= USERHEAD) id -= USERHEAD;
    if (id < 0 || size_t(id) >= table.size() || !table[id]) return nullptr;
    return &table[id]->text;
}

void TextTable::Clear() {  // texts of other groups keep their numbers
    for (auto& entry : userTable)
        if (entry && entry->tag == currentTag) entry.reset();
}

void TextTable::Serialize(OutputStream& out) {
    auto used =
        std::ranges::count_if(userTable, [](const auto& entry) { return entry.has_value(); });
    StreamUtil::WriteInt(out, int32_t(used));
    for (size_t id = 0; id < userTable.size(); id++) {
        if (!userTable[id]) continue;
        StreamUtil::WriteInt(out, int32_t(id));
        StreamUtil::WriteString(out, userTable[id]->tag);
        StreamUtil::WriteString(out, userTable[id]->text);
    }
}

void TextTable::Deserialize(InputStream& in) {
    // Reading into a new table leaves the old one unchanged if an exception ends the loop.
    Entries read;
    if (in.Available())
        for (size_t count = in.CheckCount(StreamUtil::ReadInt(in), 12); count > 0; count--) {
            int id = StreamUtil::ReadInt(in);
            std::string tag = StreamUtil::ReadString(in);
            Put(read, id, {std::move(tag), StreamUtil::ReadString(in)});
        }
    userTable = std::move(read);
}

}  // namespace morvo
