#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/circle.h"
#include "base/coordinate.h"
#include "base/list.h"
#include "base/point.h"
#include "base/rect.h"
#include "io/secure_value.h"
#include "io/stream.h"

namespace morvo {

// A record that writes and reads its fields, always in the same order.
template <class T>
concept Serializable = requires(const T& saved, T& loaded, OutputStream& out, InputStream& in) {
    saved.Serialize(out);
    loaded.Deserialize(in);
};

// The common format of saves, messages and archives. In numbers the high byte comes first. Texts
// and byte arrays start with their length; −1 means that there is none. The data does not contain
// the types of the fields. So it must be read with the same types in the same order.
namespace StreamUtil {

inline void WriteByte(OutputStream& out, int value) { out.Write(value); }
inline void WriteShort(OutputStream& out, int value) { out.Put(int16_t(value)); }
inline void WriteInt(OutputStream& out, int32_t value) { out.Put(value); }
inline void WriteLong(OutputStream& out, int64_t value) { out.Put(value); }
inline void WriteBoolean(OutputStream& out, bool value) { out.Put(value); }
inline void WriteFloat(OutputStream& out, float value) { out.Put(value); }
inline void WriteDouble(OutputStream& out, double value) { out.Put(value); }
void WriteString(OutputStream& out, std::string_view text);
void WriteNullableString(OutputStream& out, const std::optional<std::string>& text);
void WriteBytes(OutputStream& out, std::span<const uint8_t> bytes);  // starts with their length
void WriteNullableBytes(OutputStream& out, const std::optional<Bytes>& bytes);

inline int8_t ReadByte(InputStream& in) { return in.Get<int8_t>(); }
inline uint8_t ReadUnsignedByte(InputStream& in) { return in.Get<uint8_t>(); }
inline int16_t ReadShort(InputStream& in) { return in.Get<int16_t>(); }
inline uint16_t ReadUnsignedShort(InputStream& in) { return in.Get<uint16_t>(); }
inline int32_t ReadInt(InputStream& in) { return in.Get<int32_t>(); }
inline uint32_t ReadUnsignedInt(InputStream& in) { return in.Get<uint32_t>(); }
inline int64_t ReadLong(InputStream& in) { return in.Get<int64_t>(); }
inline uint64_t ReadUnsignedLong(InputStream& in) { return in.Get<uint64_t>(); }
inline bool ReadBoolean(InputStream& in) { return in.Get<bool>(); }  // only 1 is true
inline float ReadFloat(InputStream& in) { return in.Get<float>(); }
inline double ReadDouble(InputStream& in) { return in.Get<double>(); }
int16_t ReadShortLE(InputStream& in);  // low byte first
int32_t ReadIntLE(InputStream& in);
int64_t ReadLongLE(InputStream& in);
std::string ReadString(InputStream& in);  // a missing text is read as an empty one
std::optional<std::string> ReadNullableString(InputStream& in);
Bytes ReadBytes(InputStream& in);
std::optional<Bytes> ReadNullableBytes(InputStream& in);
Bytes Read(InputStream& in);  // all the rest

// Translates a text of a save with "translate_table.txt" of the content. Each of its lines has the
// old text, a tab and the new text. With Config::SAVEDATA_LOCALIZE every text is translated while
// it is read.
std::string ReadTranslate(std::string text);
inline bool TranslateEnable = true;  // false: texts are not translated

// ---- By type: Read<Type>(in) reads what Write(out, value) has written.
//  numbers, enumerations (as int32), texts, places and areas
//  records, and optional or pointed-to ones: whether there is one, then its fields
//  lists: whether there is one, its length, its items

template <class T>
void Write(OutputStream& out, const T& value);
template <class T>
T Read(InputStream& in);

// Writes the length in 1, 2, 4 or 8 bytes and then the items. Lists inside it have lengths of the
// same size. Use std::optional<List<…>> if a missing list must be different from an empty one.
template <class Array>
void WriteArray(OutputStream& out, const Array& array, int lengthBytes = 4);
template <class Array>
Array ReadArray(InputStream& in, int lengthBytes = 4);
// Reads into a list without changing its length. At the end of the data, or if the data has no list
// there, the list is not changed.
template <class Array>
void ReadArrayInto(InputStream& in, Array& array, int lengthBytes = 4);

// ---- Actions that have to wait until everything was read, for instance finding other records
using FinalDeserialize = std::function<void()>;
void AddFinalDeserialize(FinalDeserialize action);
void ExecuteFinalDeserialize();
void ClearFinalDeserialize();
void PushFinalDeserialize();  // new actions will run with the next Pop
void PopFinalDeserialize();

void WriteLength(OutputStream& out, int64_t length, int lengthBytes,
                 const char* caller = "StreamUtil.WriteArray");
int64_t ReadLength(InputStream& in, int lengthBytes);

}  // namespace StreamUtil

}  // namespace morvo

#include "io/stream_util_inl.h"
