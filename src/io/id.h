#pragma once

#include <string>

#include <fmt/format.h>

#include "io/stream_util.h"

namespace morvo {

// A number with an owner. Equal numbers of different owners are different ids, and logs can show
// the owner. Ids are declared as constants: `inline const Id kBell{3, "town.Tower", "Bell"};`
struct Id {
    int32_t Value = -1;  // −1: an empty id; all empty ids are equal
    std::string Type, Name = "Unknown";

    std::string Key() const {
        if (Value == -1) return "";
        return Type.empty() ? std::to_string(Value) : fmt::format("{}.{}", Type, Value);
    }
    operator int32_t() const { return Value; }
    bool operator==(const Id& other) const { return Key() == other.Key(); }
    std::string ToString() const {  // "Tower.Bell(3)"
        size_t dot = Type.rfind('.');
        std::string owner = dot == std::string::npos ? "" : Type.substr(dot + 1) + ".";
        return fmt::format("{}{}({})", owner, Name, Value);
    }

    void Serialize(OutputStream& out) const {
        for (const std::string& text : {Name, Type, Key()}) StreamUtil::WriteString(out, text);
        StreamUtil::WriteInt(out, Value);
    }
    void Deserialize(InputStream& in) {
        Name = StreamUtil::ReadString(in);
        Type = StreamUtil::ReadString(in);
        StreamUtil::ReadString(in);  // the key, which follows from the other values
        Value = StreamUtil::ReadInt(in);
    }
};

}  // namespace morvo
