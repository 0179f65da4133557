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
// byte arrays a length before them; −1 stands for "none". Nothing tells fields apart: who reads
// must ask for the same types in the same order.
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
void WriteBytes(OutputStream& out, std::span<const uint8_t> bytes);  // behind their length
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

// What a text of a save is called in this edition, by "translate_table.txt" of the content: lines
// of old text, tab, new text. Config::SAVEDATA_LOCALIZE passes every text that is read through it.
std::string ReadTranslate(std::string text);

// ---- By type: what stands in Write(out, value) is read back by Read<Type>(in).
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
// Into a list that keeps its length. At the end of the data, and for a missing list, it stays.
template <class Array>
void ReadArrayInto(InputStream& in, Array& array, int lengthBytes = 4);

// ---- What has to wait until everything is read, such as looking up one another.
void AddFinalDeserialize(std::function<void()> action);
void ExecuteFinalDeserialize();
void ClearFinalDeserialize();
void PushFinalDeserialize();  // actions that come now run at the next Pop
void PopFinalDeserialize();

void WriteLength(OutputStream& out, int64_t length, int lengthBytes,
                 const char* caller = "StreamUtil.WriteArray");
int64_t ReadLength(InputStream& in, int lengthBytes);

}  // namespace StreamUtil

}  // namespace morvo

#include "io/stream_util_inl.h"
