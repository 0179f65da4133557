#pragma once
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
#include "game/common/save_fields.h"
#include "game/ecs/entity.h"
#include "io/stream_util.h"

namespace game {
template <class T>
concept Record = requires(T& record, class SaveWriter& io) {
    record.Saved(io);
};
template <class T>
concept Number = std::is_arithmetic_v<T> || std::is_enum_v<T>;

// Writes the state of a world; entities go in as their ids. What a record holds is told by its
// Saved() (save_fields.h).
class SaveWriter {
  public:
    SaveWriter() = default;
    explicit SaveWriter(OutputStream& into) : out_(into) {}
    SaveWriter(const SaveWriter&) = delete;

    template <class... Field>
    void operator()(Field&&... fields) {
        if constexpr (requires { (AsNumber(fields), ...); })
            out_.Put(AsNumber(fields)...);
        else
            (Write(fields), ...);
    }
    template <class List>
    void Count(const List& list) {
        Write(int32_t(list.size()));
    }
    void Raw(std::span<const uint8_t> bytes) { out_.Write(bytes); }
    void Drafts(const Entities& entities);  // whole entities, which are in no world
    void Expect(bool, const char*) {}
    void NoneYet(const char*) { Write(int32_t(0)); }
    const Bytes& bytes() const { return out_.ToByteArray(); }
    static int version();  // always the last

  private:
    template <Number T>
    static auto AsNumber(T value) {
        if constexpr (std::is_enum_v<T>)
            return std::underlying_type_t<T>(value);
        else
            return value;
    }
    template <class Narrow>
    static Narrow AsNumber(NarrowInt<Narrow> number) {
        return Narrow(number.value);
    }

    template <Number T>
    void Write(T value) {
        out_.Put(AsNumber(value));
    }
    void Write(const std::string& text) { StreamUtil::WriteString(out_, text); }
    template <Serializable T>
    void Write(const T& record) {
        record.Serialize(out_);
    }
    void Write(Entity* entity) { entity ? out_.Put(true, entity->id()) : out_.Put(false); }
    template <Record T>
    void Write(const T& record) {
        const_cast<T&>(record).Saved(*this);  // the writer only reads
    }
    template <class T>
    void Write(const Vector2D<T>& v) {
        (*this)(v.x, v.y);
    }
    void Write(const Vector3& v) { (*this)(v.x, v.y, v.z); }

    template <class T>
    void WriteAll(const T& list) {
        Write(true);
        Count(list);
        for (auto& item : list) Write(item);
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
        Count(table);
        for (auto& [key, value] : table) (*this)(key, value);
    }

    template <class Narrow>
    void Write(NarrowInt<Narrow> number) {
        out_.Put(AsNumber(number));
    }
    template <class Narrow, class Values>
    void Write(NarrowInts<Narrow, Values> numbers) {
        if (numbers.values.size() > 126)
            throw std::out_of_range("a short list is too long to save");
        for (int value : numbers.values)
            if (Narrow(value) != value) TellCut(value);
        out_.Put(int8_t(numbers.values.size()));
        out_.PutAll<Narrow>(numbers.values);
    }
    template <class T>
    void Write(Optional<T> optional) {
        (*this)(true, optional.record);
    }
    template <class T>
    void Write(Optionals<T> optionals) {
        Write(true);
        Count(optionals.records);
        for (auto& record : optionals.records) (*this)(true, record);
    }
    // None and empty are two things.
    template <class T>
    void Write(const std::optional<T>& list) {
        Write(list.has_value());
        if (!list) return;
        Count(*list);
        for (auto& item : *list) Write(item);
    }
    template <class T>
    void Write(Optionals<std::optional<T>> optionals) {
        Write(optionals.records.has_value());
        if (!optionals.records) return;
        Count(*optionals.records);
        for (auto& record : *optionals.records) (*this)(true, record);
    }
    template <class T>
    void Write(Shared<T> shared) {
        Write(shared.pointer != nullptr);
        if (shared.pointer) Write(*shared.pointer);
    }

    static void TellCut(int value);  // it will come back as another one

    OutputStream own_;
    OutputStream& out_ = own_;
};

// Reads it back. A save that ends too early is an error; an entity that is not there any more reads
// as null, a list that was never written as an empty one.
class SaveReader {
  public:
    // Ids are looked up in the given world.
    SaveReader(std::span<const uint8_t> bytes, World& references,
               int version = SaveWriter::version())
        : in_(bytes), references_(references) {
        in_.version = version;
    }

    template <class... Field>
    void operator()(Field&&... fields) {
        (Read(fields), ...);
    }
    // Makes room for as many as were written.
    template <class List>
    void Count(List& list) {
        list.clear();
        list.resize(ReadCount());
    }
    void Drafts(Entities& entities);
    size_t position() const { return in_.Position(); }
    int version() const { return in_.version; }      // of the save that is being read
    void Expect(bool holds, const char* otherwise);  // or the save is damaged
    void NoneYet(const char* what);                  // a list that this build cannot fill

  private:
    size_t ReadCount() { return in_.CheckCount(std::max(Next<int32_t>(), 0)); }
    Entity* FindEntity(int64_t id) const;

    template <Number T>
    T Next() {
        if constexpr (std::is_enum_v<T>)
            return T(in_.Get<std::underlying_type_t<T>>());
        else
            return in_.Get<T>();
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
        for (const T& item : list) set.Add(item);
    }
    template <class T>
    void Read(std::map<int, T>& table) {
        table.clear();
        for (size_t left = ReadCount(); left > 0; left--) {
            int key = Next<int>();
            Read(table[key]);
        }
    }

    template <class Narrow>
    void Read(NarrowInt<Narrow> number) {
        number.value = Next<Narrow>();
    }
    template <class Narrow, class Values>
    void Read(NarrowInts<Narrow, Values> numbers) {
        numbers.values.resize(size_t(std::max<int>(Next<int8_t>(), 0)));
        in_.GetAll<Narrow>(numbers.values);
    }
    template <class T>
    void Read(Optional<T> optional) {
        optional.record = {};
        if (Next<bool>()) Read(optional.record);
    }
    template <class T>
    void Read(Optionals<T> optionals) {
        optionals.records.clear();
        if (!Next<bool>()) return;
        Count(optionals.records);
        for (auto& record : optionals.records) Read(Optional(record));
    }
    template <class T>
    void Read(std::optional<T>& list) {
        list.reset();
        if (!Next<bool>()) return;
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
        shared.pointer = std::make_shared<typename T::element_type>();
        Read(*shared.pointer);
    }

    InputStream in_;
    World& references_;
};

}  // namespace game
