#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/list.h"
#include "game/game.h"

namespace game {

// Reads the cells of a text one by one. An array is the number of its items, followed by the items.
// Throws if a cell is not a number of the expected type, or after the last cell. The text must
// exist longer than the reader.
class StringArrayStream {
  public:
    explicit StringArrayStream(std::string_view text, std::string_view separator = "\t") {
        Init(text, separator);
    }
    void Init(std::string_view text, std::string_view separator);
    void Close() { cells_.clear(), pos_ = 0; }
    void skip() { Next(); }

    // The index of the next cell, and the number of cells.
    int position() const { return int(pos_); }
    int size() const { return int(cells_.size()); }

    int32_t GetInt();
    int16_t GetShort();
    int8_t GetByte();  // the low 8 bits of an int
    int64_t GetLong();
    bool GetBool() { return GetByte() == 0; }  // 0 means true
    std::string GetString() { return std::string(Next()); }

    // A negative count means that there is no array.
    template <class T>
    using Array = std::optional<List<T>>;
    Array<int8_t> GetByteArray();
    Array<int16_t> GetShortArray();
    Array<int32_t> GetIntArray();
    Array<std::string> GetStringArray();
    Array<List<int32_t>> GetIntDoubleArray();
    Array<List<int16_t>> GetShortDoubleArray();
    Array<List<int64_t>> GetLongDoubleArray();
    Array<List<List<int32_t>>> GetIntTripleArray();

  private:
    std::string_view Next();
    template <class T>
    T Read();
    template <class T>
    List<T> Items(int count);
    template <class T>
    Array<T> ReadArray();

    List<std::string_view> cells_;
    size_t pos_ = 0;
};

}  // namespace game
