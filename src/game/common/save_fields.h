#pragma once
#include <cstdint>

#include "game/game.h"

// The function Saved() of a record describes its saved fields for both reading and writing:
//
//     void Saved(auto& io) { io(Short(dataId), exp, parent); }
//
// Numbers, texts, entities, lists and records are passed as they are. The wrappers below are for
// values that are saved with fewer bytes, or with a mark that tells whether they exist. If older
// saves lack a value or store it in another way, check io.version(), see ecs/save_version.h.
namespace game {

template <class Narrow>
struct NarrowInt {
    int& value;
};
inline NarrowInt<int8_t> Byte(int& value) { return {value}; }
inline NarrowInt<uint8_t> UnsignedByte(int& value) { return {value}; }
inline NarrowInt<int16_t> Short(int& value) { return {value}; }

template <class Narrow, class Values>
struct NarrowInts {
    Values& values;  // at most 126
};
template <class Values>
NarrowInts<int8_t, Values> ByteList(Values& values) {
    return {values};
}
template <class Values>
NarrowInts<int16_t, Values> ShortList(Values& values) {
    return {values};
}

template <class Record>
struct Optional {
    Record& record;
    explicit Optional(Record& record) : record(record) {}
};
template <class Records>
struct Optionals {
    Records& records;
    explicit Optionals(Records& records) : records(records) {}
};
template <class Pointer>
struct Shared {
    Pointer& pointer;  // null, or an object that only this pointer owns
    explicit Shared(Pointer& pointer) : pointer(pointer) {}
};

}  // namespace game
