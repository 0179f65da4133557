#pragma once
#include <span>
#include <variant>

#include "game/data/base_data.h"
#include "game/data/data_types.h"
#include "game/data/enum_names.h"

namespace game {

// The meaning of the numbers in a column. Printing, packing and checking use it.
struct Meaning {
    enum Kind : char {
        Plain,
        Value,    // one of `names`
        Bits,     // a combination of `names`
        Record,   // a record of `dataType`; −1: none. In an array, all of them
        First,    // the same, but only the first number of each row
        Term,     // lines of Script::Type with its operands: a condition
        Command,  // the same, for actions
    };
    Kind kind = Plain;
    int dataType = -1;
    std::span<const NamedValue> names;
    std::span<const NamedValue>
        places;  // names for the items of an array, in order: costs by kind, stats by name
};

// One column of a table. The reader, the printer, the packer and the checker all use it.
struct Column {
    using Field =
        std::variant<std::monostate, int BaseData::*, bool BaseData::*, std::string BaseData::*,
                     Ints BaseData::*, Ints2 BaseData::*, Ints3 BaseData::*, Texts BaseData::*>;

    const char* name;
    Field field;  // field of the record; empty: the cell is ignored
    Meaning meaning;
};

// The columns of a table, in the order of its file.
template <class T>
std::span<const Column> ColumnsOf();

}  // namespace game
