/*
 * Writes and reads the state of a world as a plain sequence of big-endian fields without names. A
 * record passes its fields to the stream in Saved(), which serves both directions, so order and
 * widths must agree between SaveWriter and SaveReader. The writer adds up Most() for the fields of
 * a call, makes room once and places them with Lay(); other fields take the slower way through
 * Write(). The reader does the same with SizeOf() and Fetch(), or else with Read(). Bytes wait in
 * the writer's block until Flush().
 */
#pragma once
#include <array>
#include <bit>
#include <concepts>
#include <cstring>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/coordinate.h"
#include "base/ordered_set.h"
#include "base/text.h"
#include "game/common/save_fields.h"
#include "game/ecs/entity.h"
#include "game/ecs/layer_list.h"
#include "io/stream_util.h"

namespace game {
// Only the writer is tested here, but Read() calls the same Saved() with a SaveReader, so it has
// to accept both.
template <class T>
concept Record = requires(T& record, class SaveWriter& io) {
    record.Saved(io);
};
template <class T>
concept Number = std::is_arithmetic_v<T> || std::is_enum_v<T>;

// Writes the state of a world. Entities are written as their ids. The function Saved() of a record
// tells its fields (save_fields.h). A save has millions of fields. So they are first collected in a
// small block, and its free space is checked only once for all fields of a call.
class SaveWriter {
  public:
    SaveWriter() = default;
    // Call Flush() before you use the stream.
    explicit SaveWriter(OutputStream& into) : out_(into) {}
    // out_ may refer to the writer's own stream, and a copy would go on writing into the stream of
    // the first writer.
    SaveWriter(const SaveWriter&) = delete;

    template <class... Field>
    void operator()(Field&&... fields) {
        // A single field without Most() sends the whole call to Write(), field by field. So does a
        // sum above the block: a list of 2000 int32_t needs 1 + 4 + 8000 bytes.
        if constexpr (requires { (Most(fields) + ...); }) {
            if (size_t most = (Most(fields) + ...); most <= kBlock) {
                uint8_t* at = Room(most);
                ((at = Lay(at, fields)), ...);
                // Counts what was really laid down, which can be less than the room made: a null
                // entity has room for 9 bytes and takes 1.
                used_ = size_t(at - block_.data());
                return;
            }
        }
        (Write(fields), ...);
    }
    template <class List>
    void Count(const List& list) {
        (*this)(int32_t(list.size()));
    }
    void Raw(std::span<const uint8_t> bytes) {
        if (bytes.size() > kBlock) {
            // The collected bytes are older and must reach the stream first. The large piece then
            // goes there directly, without passing through the block.
            Flush();
            out_.Write(bytes);
        } else if (!bytes.empty()) {
            std::memcpy(Room(bytes.size()), bytes.data(), bytes.size());
            used_ += bytes.size();
        }
    }
    void Zeros(size_t count) {  // at most kZeros
        // Clears 64 bytes each time but counts only those asked for. After Zeros(10) the next
        // field overwrites the other 54.
        std::memset(Room(kZeros), 0, kZeros);
        used_ += count;
    }
    static constexpr size_t kZeros = 64;
    void Drafts(const Entities& entities);  // complete entities that are not in a world
    // Does nothing, but lets one Saved() serve both directions; the check belongs to reading.
    void Expect(bool, const char*) {}
    void NoneYet(const char*) { (*this)(int32_t(0)); }
    // used_ is mutable so that bytes() can flush a const writer.
    void Flush() const { out_.Write(std::span(block_).first(std::exchange(used_, 0))); }
    // Drops the bytes still in the block too, or they would turn up at the start of the next save.
    void Reset() { used_ = 0, out_.Reset(); }
    const Bytes& bytes() const { return Flush(), out_.ToByteArray(); }
    static int version();  // always the newest

  private:
    static constexpr size_t kBlock = 4096;

    // The count must not exceed kBlock, since a flush cannot free more than that. used_ is not
    // moved here; the caller adds what it has written.
    uint8_t* Room(size_t count) {
        if (count > kBlock - used_) Flush();
        return block_.data() + used_;
    }

    // ---- Fields that contain no records: the most bytes that one needs, and how it is written.
    template <Number T>
    static constexpr size_t Most(T) {
        return sizeof(T);
    }
    template <class Narrow>
    static constexpr size_t Most(NarrowInt<Narrow>) {
        return sizeof(Narrow);
    }
    static constexpr size_t Most(const Entity*) { return 1 + sizeof(int64_t); }
    template <class T>
    static constexpr size_t Most(const Vector2D<T>&) {
        return 2 * sizeof(T);
    }
    static constexpr size_t Most(const Vector3&) { return 3 * sizeof(float); }
    template <class Narrow, class Values>
    static size_t Most(NarrowInts<Narrow, Values> numbers) {
        // The length is saved as one int8_t, which ends at 127. A longer list throws here, before
        // its own bytes are written.
        if (numbers.values.size() > 126)
            throw std::out_of_range("a short list is too long to save");
        return 1 + numbers.values.size() * sizeof(Narrow);
    }
    template <class Narrow, size_t kMax>
    static constexpr size_t Most(NarrowInts<Narrow, LayerNumbers<kMax>>) {
        // Such a list cannot hold more than kMax numbers, so the bound is known without looking at
        // it. For a LayerList saved as int16_t it is 1 + 15 * 2 = 31 bytes.
        return 1 + kMax * sizeof(Narrow);
    }
    static size_t Most(const std::string& text) { return sizeof(int32_t) + text.size(); }
    template <class T>
    requires requires(T item) { Most(item); }
    static size_t Most(const List<T>& list) {
        return 1 + sizeof(int32_t) + list.size() * Most(T());
    }

    template <Number T>
    static uint8_t* Lay(uint8_t* at, T value) {
        if constexpr (std::is_enum_v<T>) {
            return Lay(at, std::underlying_type_t<T>(value));
        } else {
            value = SwapBigEndian(value);
            // Fields follow each other without gaps, so the place may not be aligned for T, and a
            // plain assignment through a pointer would not do.
            std::memcpy(at, &value, sizeof(T));
            return at + sizeof(T);
        }
    }
    template <class Narrow>
    static uint8_t* Lay(uint8_t* at, NarrowInt<Narrow> number) {
        return Lay(at, Narrow(number.value));
    }
    static uint8_t* Lay(uint8_t* at, const Entity* entity) {
        // A null is the single byte 0; an entity is a 1 and then its id.
        at = Lay(at, entity != nullptr);
        return entity ? Lay(at, entity->id()) : at;
    }
    template <class T>
    static uint8_t* Lay(uint8_t* at, const Vector2D<T>& v) {
        // The inner call runs first, so x comes before y, the order in which Read() takes them.
        return Lay(Lay(at, v.x), v.y);
    }
    static uint8_t* Lay(uint8_t* at, const Vector3& v) { return Lay(Lay(Lay(at, v.x), v.y), v.z); }
    template <class Narrow, class Values>
    static uint8_t* Lay(uint8_t* at, NarrowInts<Narrow, Values> numbers) {
        at = Lay(at, int8_t(numbers.values.size()));
        for (int value : numbers.values) {
            // The value is reported and still written cut: 300 as an int8_t becomes 44.
            if (Narrow(value) != value) TellCut(value);
            at = Lay(at, Narrow(value));
        }
        return at;
    }
    static uint8_t* Lay(uint8_t* at, const std::string& text) {
        at = Lay(at, int32_t(text.size()));
        return std::ranges::copy(text, at).out;
    }
    template <class T>
    static uint8_t* Lay(uint8_t* at, const List<T>& list) {
        // Must give the same bytes as WriteAll(): a true, the count, the items. Which of the two
        // ran depends on the size, and the reader cannot tell.
        at = Lay(Lay(at, true), int32_t(list.size()));
        for (const T& item : list) at = Lay(at, item);
        return at;
    }

    // ---- All other fields, and lists that are too long for the block
    template <class T>
    void Write(const T& field) {
        if constexpr (Serializable<T>) {
            // The field writes to the stream itself, so what is still in the block has to go out
            // before it.
            Flush();
            field.Serialize(out_);
        } else if constexpr (Record<T>) {
            const_cast<T&>(field).Saved(*this);  // the writer only reads
        } else {
            // Short fields come here when another field of their call has no Most() or the sum was
            // too large. Alone, a number or a vector fits into the block, so the call below ends
            // in Lay() and does not return here.
            static_assert(sizeof(Most(field)), "there is no function that saves this type");
            (*this)(field);
        }
    }
    void Write(const std::string& text) {
        // The length is saved as an int32_t, with the same layout as in Lay().
        if (text.size() > INT32_MAX) throw std::length_error("a text is too long to save");
        Count(text);
        Raw(AsBytes(text));
    }

    template <class T>
    void WriteAll(const T& list) {
        (*this)(true);
        Count(list);
        for (auto& item : list) (*this)(item);
    }
    template <class T>
    void Write(const List<T>& list) {
        WriteAll(list);
    }
    template <class T>
    void Write(const std::deque<T>& list) {
        WriteAll(list);
    }
    template <class T>
    void Write(const OrderedSet<T>& set) {
        WriteAll(set);
    }
    template <class T>
    void Write(const std::map<int, T>& table) {
        // Unlike the lists, a table has no flag before its count, and the reader relies on that.
        Count(table);
        for (auto& [key, value] : table) (*this)(key, value);
    }

    // The flag is written as true each time. The reader also accepts false and then leaves an
    // empty record.
    template <class T>
    void Write(Optional<T> optional) {
        (*this)(true, optional.record);
    }
    template <class T>
    void Write(Optionals<T> optionals) {
        (*this)(true);
        Count(optionals.records);
        // Each record has a flag of its own, besides the one for the whole list.
        for (auto& record : optionals.records) (*this)(true, record);
    }
    // No list and an empty list are different.
    template <class T>
    void Write(const std::optional<T>& list) {
        (*this)(list.has_value());
        // No list takes one byte; an empty list takes five, the flag and a count of 0.
        if (!list) return;
        Count(*list);
        for (auto& item : *list) (*this)(item);
    }
    template <class T>
    void Write(Optionals<std::optional<T>> optionals) {
        (*this)(optionals.records.has_value());
        if (!optionals.records) return;
        Count(*optionals.records);
        for (auto& record : *optionals.records) (*this)(true, record);
    }
    template <class T>
    void Write(Shared<T> shared) {
        (*this)(shared.pointer != nullptr);
        // The object itself is written, not who shares it. Two pointers to one object save it
        // twice.
        if (shared.pointer) Write(*shared.pointer);
    }

    static void TellCut(int value);  // the value does not fit and will be read as another one

    OutputStream own_;
    OutputStream& out_ = own_;
    // Not initialized on purpose of speed or otherwise relevant to readers: only the first used_
    // bytes have a meaning.
    std::array<uint8_t, kBlock> block_;
    mutable size_t used_ = 0;
};

// Reads a save. If it ends too early, that is an error. An entity that no longer exists is read as
// null. A list that was never written is read as an empty one.
class SaveReader {
  public:
    // Ids refer to entities of this world.
    SaveReader(std::span<const uint8_t> bytes, World& references,
               int version = SaveWriter::version())
        : in_(bytes), references_(references) {
        // The version goes into the stream, because Deserialize() of a record gets nothing but the
        // stream.
        in_.version = version;
    }

    template <class... Field>
    void operator()(Field&&... fields) {
        // If all sizes are fixed, the bytes are taken in one piece: 9 for an int32_t, a bool and a
        // float. One text or list in the call sends all its fields to Read(), still in the order
        // given.
        if constexpr (requires { (SizeOf(fields) + ...); }) {
            const uint8_t* at = in_.Take((SizeOf(fields) + ...)).data();
            ((at = Fetch(at, fields)), ...);
        } else {
            (Read(fields), ...);
        }
    }
    // Gives the list the saved number of items.
    template <class List>
    void Count(List& list) {
        // Without this, items already in the list would survive resize() and keep old values in
        // fields that the save leaves out.
        list.clear();
        list.resize(ReadCount());
    }
    void Drafts(Entities& entities);
    size_t position() const { return in_.Position(); }
    int version() const { return in_.version; }      // of the save that is being read
    void Expect(bool holds, const char* otherwise);  // throws if the save is damaged
    void NoneYet(const char* what);  // for a list that this version does not support

  private:
    // A negative number counts as 0. The count passes CheckCount() before a list is given that
    // size.
    size_t ReadCount() { return in_.CheckCount(std::max(Next<int32_t>(), 0)); }
    Entity* FindEntity(int64_t id) const;

    template <Number T>
    T Next() {
        if constexpr (std::is_enum_v<T>)
            return T(in_.Get<std::underlying_type_t<T>>());
        else
            return in_.Get<T>();
    }

    // ---- Fields with a fixed size
    template <Number T>
    static constexpr size_t SizeOf(const T&) {
        return sizeof(T);
    }
    template <class Narrow>
    static constexpr size_t SizeOf(NarrowInt<Narrow>) {
        return sizeof(Narrow);
    }
    template <Number T>
    static const uint8_t* Fetch(const uint8_t* at, T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            // Just 1 is true. Copying another byte straight into a bool would be undefined
            // behavior.
            value = *at == 1;
        } else if constexpr (std::is_enum_v<T>) {
            std::underlying_type_t<T> number;
            Fetch(at, number);
            value = T(number);
        } else {
            std::memcpy(&value, at, sizeof(T));
            value = SwapBigEndian(value);
        }
        return at + sizeof(T);
    }
    template <class Narrow>
    static const uint8_t* Fetch(const uint8_t* at, NarrowInt<Narrow> number) {
        Narrow value;
        at = Fetch(at, value);
        number.value = value;
        return at;
    }

    template <Number T>
    void Read(T& value) {
        value = Next<T>();
    }
    void Read(std::string& text) { text = StreamUtil::ReadString(in_); }
    template <Serializable T>
    void Read(T& record) {
        record.Deserialize(in_);
    }
    void Read(Entity*& entity) { entity = Next<bool>() ? FindEntity(Next<int64_t>()) : nullptr; }
    template <Record T>
    void Read(T& record) {
        record.Saved(*this);
    }
    template <class T>
    void Read(Vector2D<T>& v) {
        (*this)(v.x, v.y);
    }
    void Read(Vector3& v) { (*this)(v.x, v.y, v.z); }

    template <class T>
    void ReadAll(T& list) {
        // Cleared before the flag is read, so a false leaves an empty list and not the old items.
        list.clear();
        if (!Next<bool>()) return;
        Count(list);
        for (auto& item : list) Read(item);
    }
    template <class T>
    void Read(List<T>& list) {
        ReadAll(list);
    }
    template <class T>
    void Read(std::deque<T>& list) {
        ReadAll(list);
    }
    template <class T>
    void Read(OrderedSet<T>& set) {
        List<T> list;
        ReadAll(list);
        set.clear();
        // Added one by one in the saved order, so the set gets back the order it was written in.
        for (const T& item : list) set.Add(item);
    }
    template <class T>
    void Read(std::map<int, T>& table) {
        table.clear();
        for (size_t left = ReadCount(); left > 0; left--) {
            int key = Next<int>();
            // table[key] creates the value and it is filled in place. If a key comes twice, the
            // second value is read over the first.
            Read(table[key]);
        }
    }

    template <class Narrow>
    void Read(NarrowInt<Narrow> number) {
        number.value = Next<Narrow>();
    }
    template <class Narrow, class Values>
    void Read(NarrowInts<Narrow, Values> numbers) {
        // A negative length counts as 0. For LayerNumbers, resize() throws if the save has more
        // numbers than kMax.
        numbers.values.resize(size_t(std::max<int>(Next<int8_t>(), 0)));
        in_.GetAll<Narrow>(numbers.values);
    }
    template <class T>
    void Read(Optional<T> optional) {
        // Emptied first, so that a false flag does not leave the old record.
        optional.record = {};
        if (Next<bool>()) Read(optional.record);
    }
    template <class T>
    void Read(Optionals<T> optionals) {
        optionals.records.clear();
        if (!Next<bool>()) return;
        Count(optionals.records);
        // The wrapper makes Read() expect the flag that the writer puts before each record.
        for (auto& record : optionals.records) Read(Optional(record));
    }
    template <class T>
    void Read(std::optional<T>& list) {
        list.reset();
        if (!Next<bool>()) return;
        // emplace() makes the list exist before its count is read, so an empty list comes back as
        // empty and not as none.
        Count(list.emplace());
        for (auto& item : *list) Read(item);
    }
    template <class T>
    void Read(Optionals<std::optional<T>> optionals) {
        optionals.records.reset();
        if (!Next<bool>()) return;
        Count(optionals.records.emplace());
        for (auto& record : *optionals.records) Read(Optional(record));
    }
    template <class T>
    void Read(Shared<T> shared) {
        shared.pointer = nullptr;
        if (!Next<bool>()) return;
        // Makes a new object at each call, so pointers that shared one object before saving have
        // separate ones afterwards.
        shared.pointer = std::make_shared<typename T::element_type>();
        Read(*shared.pointer);
    }

    InputStream in_;
    World& references_;
};

}  // namespace game
