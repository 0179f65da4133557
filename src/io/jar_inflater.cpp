/*
 * Reads and creates archives: a table of names, offsets, sizes and flags, followed by a block with
 * the entries. A requested name gets its extension converted and is tried in its variants against
 * a map of lower-case names, which leads to a row of the table. Reading data first tries the
 * folder of the jar, then a replacement from the custom folder, then the archive. The constructor
 * fills the table and the map together, and the map holds indexes into the table, so the order of
 * the rows must not change afterwards.
 */
#include "io/jar_inflater.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/asset_reader.h"
#include "io/stream_util.h"

namespace morvo {

constexpr uint8_t FLAG_DEFLATE = 1;

JarInflater::JarInflater(Bytes data) : data_(std::move(data)) {
    // The stream must view the member, because the parameter was moved into it and no longer holds
    // the bytes.
    InputStream in{std::span<const uint8_t>(data_)};
    StreamUtil::ReadInt(in);  // unused
    int32_t blockSize = StreamUtil::ReadInt(in);
    // An entry takes at least 13 bytes of the table: 4 for its name, 4 for the offset, 4 for the
    // size and 1 for the flag.
    size_t count = in.CheckCount(StreamUtil::ReadInt(in), 13);
    files_.resize(count);
    // The table is stored by columns, first all names, then all offsets and so on, so these loops
    // can't be joined into one.
    for (FileInfo& file : files_) file.name = StreamUtil::ReadString(in);
    for (FileInfo& file : files_) file.offset = StreamUtil::ReadUnsignedInt(in);
    for (FileInfo& file : files_) file.size = StreamUtil::ReadInt(in);
    for (FileInfo& file : files_) file.flag = StreamUtil::ReadUnsignedByte(in);
    block_ = in.Position();
    in.CheckCount(blockSize);
    // Cuts off what follows the block, so that no entry can reach into it.
    data_.resize(block_ + size_t(blockSize));
    // If names are equal, the last entry is used.
    for (size_t i = 0; i < files_.size(); i++) places_[ToLower(files_[i].name)] = i;
}

JarInflater JarInflater::OpenDirectory(std::string_view directory) {
    std::string prefix(directory);
    if (!prefix.ends_with('/')) prefix += '/';
    // "sound" and "sound/" both lead to "sound.dat" and, if that is missing, to "sound/sound.dat".
    // With neither, the jar serves the folder alone.
    std::string archive = prefix.substr(0, prefix.size() - 1) + ".dat";
    auto data = GetResourceAsStream(archive);
    if (!data) data = GetResourceAsStream(prefix + archive);
    JarInflater jar = data ? JarInflater(StreamUtil::Read(*data)) : JarInflater();
    jar.directory_ = std::move(prefix);
    return jar;
}

JarInflater JarInflater::OpenAssembly(const Resources& resources, std::string_view name) {
    for (const auto& [fullName, data] : resources) {
        std::string_view own = fullName;
        if (own.ends_with(".bytes")) own.remove_suffix(std::string_view(".bytes").size());
        // The dot makes the name match whole parts: "sound.dat" fits "Game.sound.dat" but not
        // "Game.mysound.dat".
        if (!own.ends_with(fmt::format(".{}", name))) continue;
        JarInflater jar(data);
        jar.customFolder_ = fmt::format("lib/{}", name.substr(0, name.rfind('.')));
        return jar;
    }
    if (auto data = AssetReader::GetData(name)) return JarInflater(std::move(*data));
    throw IllegalFileException(fmt::format("No resource assmbly. \"{}\"", name));
}

std::optional<InputStream> JarInflater::GetResourceAsStream(std::string_view file) {
    auto stream = AssetReader::GetInputStream(file);
    return stream ? std::move(stream) : AssetReader::GetInputStream(fmt::format("{}.bytes", file));
}

bool JarInflater::CheckResourceAsStream(std::string_view file) {
    return AssetReader::Exist(file) || AssetReader::Exist(fmt::format("{}.bytes", file));
}

std::string JarInflater::ConvertExtension(std::string_view name) const {
    std::string file = Config::ConvertExtension(name);
    // A shorter name can't have such an extension, and size() - 4 would wrap around for it.
    std::string extension = file.size() < 4 ? "" : ToLower(file.substr(file.size() - 4));
    if (!directory_.empty() && (extension == ".inf" || extension == ".ini"))
        file.replace(file.size() - 4, 4, ".txt");
    return file;
}

const JarInflater::FileInfo* JarInflater::Search(std::string_view name) const {
    if (places_.empty()) return nullptr;
    std::string plain = ToLower(ConvertExtension(Trim(name)));
    // The order of the variants decides: the first one that is in the archive is used.
    for (const std::string& variant : AssetReader::GetAccessFilesList(plain)) {
        auto found = places_.find(ToLower(variant));
        if (found != places_.end()) return &files_[found->second];
    }
    return nullptr;
}

std::optional<Bytes> JarInflater::Override(const FileInfo& file) const {
    if (customFolder_.empty()) return std::nullopt;
    return AssetReader::GetCustomResource(customFolder_, file.name);
}

std::optional<std::span<const uint8_t>> JarInflater::Find(std::string_view name) const {
    const FileInfo* file = Search(name);
    if (!file) return std::nullopt;
    if ((file->flag & FLAG_DEFLATE) && file->size > 0)
        throw IllegalFileException("JarInflater.getInputStream() 圧縮には対応していません");
    InputStream in(std::span<const uint8_t>(data_).subspan(block_));
    in.Seek(file->offset);
    // The length comes from the number in front of the entry, not from the table. The result views
    // data_, so it is valid only while the jar keeps its bytes.
    return in.Take(in.CheckCount(StreamUtil::ReadInt(in)));
}

std::optional<Bytes> JarInflater::GetData(std::string_view name) const {
    if (!directory_.empty())
        if (auto data = AssetReader::GetData(directory_ + ConvertExtension(name))) return data;
    if (const FileInfo* file = Search(name))
        if (auto data = Override(*file)) return data;
    auto entry = Find(name);
    if (!entry) {
        Log::Info(fmt::format("JarInflater.getData: [{}]が見つかりません", name));
        return std::nullopt;
    }
    Bytes data(entry->begin(), entry->end());
    // Files from the folder or the custom folder were returned above, so only entries of the
    // archive reach this hook.
    auto convert = AssetReader::languageHooks.convert;
    return convert ? convert(ConvertExtension(name), std::move(data)) : data;
}

std::optional<InputStream> JarInflater::GetInputStream(std::string_view name) const {
    if (!directory_.empty())
        if (auto file = GetResourceAsStream(directory_ + ConvertExtension(name))) return file;
    // Checking the size first avoids the message that GetData logs for a missing entry.
    if (GetSize(name) < 0) return std::nullopt;
    return InputStream(GetData(name).value_or(Bytes()));
}

bool JarInflater::Exist(std::string_view name) const {
    if (!directory_.empty()) return CheckResourceAsStream(directory_ + ConvertExtension(name));
    return Search(name) != nullptr;
}

int64_t JarInflater::GetSize(std::string_view name) const {
    if (!directory_.empty())
        if (auto data = AssetReader::GetData(directory_ + ConvertExtension(name)))
            return int64_t(data->size());
    const FileInfo* file = Search(name);
    if (!file) return -1;
    auto data = Override(*file);
    return data ? int64_t(data->size()) : file->size;
}

std::vector<std::string> JarInflater::GetFiles() const {
    std::vector<std::string> names;
    for (size_t i = 0; i < files_.size(); i++) {
        std::string name = ToLower(files_[i].name);
        // For equal names the map holds the last index. With "A.txt" at 0 and "a.txt" at 2, place
        // 0 is skipped and the name is listed once.
        if (places_.at(name) == i) names.push_back(std::move(name));
    }
    return names;
}

std::optional<List<std::string>> LoadStringArray(const JarInflater& jar, std::string_view name,
                                                 bool skipEmpty) {
    auto data = jar.GetData(name);
    if (!data) return std::nullopt;
    return StringUtil::ToLines(AsText(*data), skipEmpty);
}

Bytes PackArchive(const std::vector<std::pair<std::string, Bytes>>& entries) {
    OutputStream names, offsets, sizes, block;
    for (const auto& [name, data] : entries) {
        StreamUtil::WriteString(names, name);
        // The offset is taken before the entry is added. After a first entry of 3 bytes the second
        // one starts at 7, because a length of 4 bytes precedes the data.
        StreamUtil::WriteInt(offsets, int32_t(block.Size()));
        StreamUtil::WriteInt(sizes, int32_t(data.size()));
        StreamUtil::WriteBytes(block, data);
    }
    OutputStream out;
    StreamUtil::WriteInt(out, 0);
    StreamUtil::WriteInt(out, int32_t(block.Size()));
    StreamUtil::WriteInt(out, int32_t(entries.size()));
    for (const OutputStream* part : {&names, &offsets, &sizes}) out.Write(part->ToByteArray());
    out.Write(Bytes(entries.size(), 0));  // no flags
    out.Write(block.ToByteArray());
    return std::move(out).ToByteArray();
}

}  // namespace morvo
