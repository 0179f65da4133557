#include "io/stream_util2.h"

#include <fmt/format.h>

#include "base/log.h"

namespace morvo::StreamUtil2 {
namespace {

template <class Stored>
void WriteAs(OutputStream& out, const MaybeInts& array, int lengthBytes, const char* caller) {
    StreamUtil::WriteLength(out, array ? int64_t(array->size()) : -1, lengthBytes, caller);
    if (array)
        for (int value : *array) {
            if (sizeof(Stored) == 1 && value > INT8_MAX)
                Log::Println(fmt::format("{} : value is out of sbyte range.", caller));
            out.Put(Stored(value));
        }
}

template <class Stored>
MaybeInts ReadAs(InputStream& in, int lengthBytes) {
    int64_t length = StreamUtil::ReadLength(in, lengthBytes);
    if (length == -1) return std::nullopt;
    Ints array(in.CheckCount(length, sizeof(Stored)));
    for (int& value : array) value = in.Get<Stored>();
    return array;
}

}  // namespace

void WriteIntArrayAsByteArray(OutputStream& out, const MaybeInts& array, int lengthBytes) {
    WriteAs<int8_t>(out, array, lengthBytes, "StreamUtil2.WriteIntArrayAsByteArray");
}
void WriteIntArrayAsShortArray(OutputStream& out, const MaybeInts& array, int lengthBytes) {
    WriteAs<int16_t>(out, array, lengthBytes, "StreamUtil2.WriteIntArrayAsShortArray");
}
void WriteIntArray(OutputStream& out, const MaybeInts& array, int lengthBytes) {
    WriteAs<int32_t>(out, array, lengthBytes, "StreamUtil2.WriteIntArray");
}
MaybeInts ReadIntArrayFromByteArray(InputStream& in, int lengthBytes) {
    return ReadAs<int8_t>(in, lengthBytes);
}
MaybeInts ReadIntArrayFromShortArray(InputStream& in, int lengthBytes) {
    return ReadAs<int16_t>(in, lengthBytes);
}
MaybeInts ReadIntArray(InputStream& in, int lengthBytes) {
    return ReadAs<int32_t>(in, lengthBytes);
}

void WriteDoubleIntArray(OutputStream& out, const List<Ints>& rows) {
    StreamUtil::WriteArray(out, rows);
}
void WriteTripleIntArray(OutputStream& out, const List<List<Ints>>& planes) {
    StreamUtil::WriteArray(out, planes);
}
List<Ints> ReadDoubleIntArray(InputStream& in) { return StreamUtil::ReadArray<List<Ints>>(in); }
List<List<Ints>> ReadTripleIntArray(InputStream& in) {
    return StreamUtil::ReadArray<List<List<Ints>>>(in);
}

}  // namespace morvo::StreamUtil2
