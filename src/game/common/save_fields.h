#pragma once
#include <cstdint>

#include "game/game.h"

// A saved record is described once, for both ways, beside its fields:
//
//     void Saved(auto& io) { io(Short(dataId), exp, parent); }
//
// Numbers, texts, entities, lists and records go in as they are. The wrappers below name what is
// saved narrower than it is held, or with a mark that it is there. What older saves lack or hold in
// another form asks for io.version(), see ecs/save_version.h.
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
    Pointer& pointer;  // null, or an object of its own
    explicit Shared(Pointer& pointer) : pointer(pointer) {}
};

}  // namespace game
