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

// A record that writes and reads its own fields, always in the same order.
template <class T>
concept Serializable = requires(const T& saved, T& loaded, OutputStream& out, InputStream& in) {
    saved.Serialize(out);
    loaded.Deserialize(in);
};

// The one encoding of saves, messages and archives. Numbers have their high byte first, texts and
// byte arrays a length before them; −1 stands for "none". The data does not say what a field is: it
// must be read by the same types in the same order.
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
void WriteBytes(OutputStream& out, std::span<const uint8_t> bytes);  // after their length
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
int16_t ReadShortLE(InputStream& in);  // the low byte first
int32_t ReadIntLE(InputStream& in);
int64_t ReadLongLE(InputStream& in);
std::string ReadString(InputStream& in);  // "none" reads as empty
std::optional<std::string> ReadNullableString(InputStream& in);
Bytes ReadBytes(InputStream& in);
std::optional<Bytes> ReadNullableBytes(InputStream& in);
Bytes Read(InputStream& in);  // all that is left

// Translates a text of a save by "translate_table.txt" of the content, whose lines are old text,
// tab, new text. With Config::SAVEDATA_LOCALIZE this is done to every text that is read.
std::string ReadTranslate(std::string text);
inline bool TranslateEnable = true;  // false: texts stay as they are

// ---- By type: Read<Type>(in) reads what Write(out, value) has written.
//  numbers, enumerations (as int32), texts, places and areas
//  records, and optional or pointed-to ones: whether there is one, then its fields
//  lists: whether there is one, its length, its items

template <class T>
void Write(OutputStream& out, const T& value);
template <class T>
T Read(InputStream& in);

// A length of 1, 2, 4 or 8 bytes, then the items; lists within it have lengths as wide. With
// std::optional<List<…>> a missing list stays apart from an empty one.
template <class Array>
void WriteArray(OutputStream& out, const Array& array, int lengthBytes = 4);
template <class Array>
Array ReadArray(InputStream& in, int lengthBytes = 4);
// Reads into a list without changing its length. At the end of the data, or if the list is missing
// there, it stays as it is.
template <class Array>
void ReadArrayInto(InputStream& in, Array& array, int lengthBytes = 4);

// ---- Actions that must wait until everything is read, such as finding other records
using FinalDeserialize = std::function<void()>;
void AddFinalDeserialize(FinalDeserialize action);
void ExecuteFinalDeserialize();
void ClearFinalDeserialize();
void PushFinalDeserialize();  // actions that are added from now on run with the next Pop
void PopFinalDeserialize();

void WriteLength(OutputStream& out, int64_t length, int lengthBytes,
                 const char* caller = "StreamUtil.WriteArray");
int64_t ReadLength(InputStream& in, int lengthBytes);

}  // namespace StreamUtil

}  // namespace morvo

#include "io/stream_util_inl.h"
