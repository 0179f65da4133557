#include "io/stream_util.h"

#include <fmt/format.h>

#include "base/config.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo::StreamUtil {

namespace {

template <class T>
T ReadLittleEndian(InputStream& in) {
    static_assert(std::endian::native == std::endian::little);
    T value;
    std::memcpy(&value, in.Take(sizeof(T)).data(), sizeof(T));
    return value;
}

using Actions = std::vector<std::function<void()>>;
Actions actions;
std::vector<Actions> savedActions;

}  // namespace

int16_t ReadShortLE(InputStream& in) { return ReadLittleEndian<int16_t>(in); }
int32_t ReadIntLE(InputStream& in) { return ReadLittleEndian<int32_t>(in); }
int64_t ReadLongLE(InputStream& in) { return ReadLittleEndian<int64_t>(in); }

void WriteBytes(OutputStream& out, std::span<const uint8_t> bytes) {
    if (bytes.size() > INT32_MAX) throw std::length_error("too many bytes to write");
    WriteInt(out, int32_t(bytes.size()));
    out.Write(bytes);
}
void WriteNullableBytes(OutputStream& out, const std::optional<Bytes>& bytes) {
    if (bytes)
        WriteBytes(out, *bytes);
    else
        WriteInt(out, -1);
}
void WriteString(OutputStream& out, std::string_view text) { WriteBytes(out, AsBytes(text)); }
void WriteNullableString(OutputStream& out, const std::optional<std::string>& text) {
    if (text)
        WriteString(out, *text);
    else
        WriteInt(out, -1);
}

std::optional<Bytes> ReadNullableBytes(InputStream& in) {
    int32_t length = ReadInt(in);
    if (length == -1) return std::nullopt;
    auto bytes = in.Take(in.CheckCount(length));
    return Bytes(bytes.begin(), bytes.end());
}

std::optional<std::string> ReadNullableString(InputStream& in) {
    int32_t length = ReadInt(in);
    if (length == -1) return std::nullopt;
    std::string text = StringUtil::GetString(AsText(in.Take(in.CheckCount(length))));
    return Config::SAVEDATA_LOCALIZE ? ReadTranslate(std::move(text)) : text;
}
Bytes ReadBytes(InputStream& in) { return ReadNullableBytes(in).value_or(Bytes()); }
std::string ReadString(InputStream& in) { return ReadNullableString(in).value_or(""); }

Bytes Read(InputStream& in) {
    auto bytes = in.Take(in.Available());
    return {bytes.begin(), bytes.end()};
}

void WriteLength(OutputStream& out, int64_t length, int lengthBytes, const char* caller) {
    int64_t limit = lengthBytes == 1 ? INT8_MAX : lengthBytes == 2 ? INT16_MAX : INT32_MAX;
    if (lengthBytes != 8 && length >= limit)
        throw std::length_error(fmt::format("{} : out of range {} >= {}", caller, length, limit));
    if (lengthBytes == 1)
        out.Put(int8_t(length));
    else if (lengthBytes == 2)
        out.Put(int16_t(length));
    else if (lengthBytes == 8)
        out.Put(length);
    else
        out.Put(int32_t(length));
}

int64_t ReadLength(InputStream& in, int lengthBytes) {
    if (lengthBytes == 1) return in.Get<int8_t>();
    if (lengthBytes == 2) return in.Get<int16_t>();
    if (lengthBytes == 8) return in.Get<int64_t>();
    return in.Get<int32_t>();
}

void AddFinalDeserialize(std::function<void()> action) { actions.push_back(std::move(action)); }
void ExecuteFinalDeserialize() {
    for (size_t i = 0; i < actions.size(); i++) {
        auto action = actions[i];  // a copy, because it can add actions
        action();
    }
    actions.clear();
}
void ClearFinalDeserialize() { actions.clear(); }
void PushFinalDeserialize() { savedActions.push_back(std::exchange(actions, {})); }
void PopFinalDeserialize() {
    if (savedActions.empty()) return;
    ExecuteFinalDeserialize();
    actions = std::move(savedActions.back());
    savedActions.pop_back();
}

}  // namespace morvo::StreamUtil
