#pragma once
#include <memory>
#include <span>
#include <vector>

#include "game/data/base_data.h"

namespace game {
struct Column;
class SaveReader;
class SaveWriter;
class World;

// The records of one table by id. For an unused id below the last one table[id] is null; for a
// higher id it throws. `Find` returns null in both cases, `Get` throws in both.
class BaseTable {
  public:
    using Columns = std::span<const Column> (*)();
    using Maker = std::unique_ptr<BaseData> (*)();
    using Writer = void (*)(BaseData&, SaveWriter&);
    using Reader = void (*)(BaseData&, SaveReader&);

    constexpr BaseTable(const char* name, int dataType, Columns columns, Maker make, Writer write,
                        Reader read)
        : name(name),
          dataType(dataType),
          columns(columns),
          make(make),
          write_(write),
          read_(read) {}

    const char* const name;  // the file is "<name>.txt"
    const int dataType;      // one of DataTypes
    const Columns columns;
    const Maker make;

    int size() const { return int(slots_.size()); }
    BaseData* operator[](int id) const { return slots_[id].get(); }
    BaseData* Find(int id) const { return id >= 0 && id < size() ? slots_[id].get() : nullptr; }

    BaseData& Get(int id) const {
        if (BaseData* record = Find(id)) return *record;
        Missing(id);
    }

    // Replaces all records. If two have the same id, the second one is kept.
    void Set(List<std::unique_ptr<BaseData>> records);

    // The part of the game save with the changed values of the records. `version` is the version of
    // the save. Records that no longer exist are skipped.
    bool isSaved() const { return write_ != nullptr; }
    std::vector<uint8_t> Pack() const;
    void Unpack(World& world, std::span<const uint8_t> block, int version);
    void Forget(World& world);  // resets these values; call NewGame afterwards

  protected:
    List<std::unique_ptr<BaseData>> slots_;

  private:
    [[noreturn]] void Missing(int id) const;

    Writer write_;  // null: nothing changes in this table
    Reader read_;
};

template <class T>
class Table : public BaseTable {
  public:
    using BaseTable::BaseTable;
    T* operator[](int id) const { return static_cast<T*>(BaseTable::operator[](id)); }
    T* Find(int id) const { return static_cast<T*>(BaseTable::Find(id)); }
    T& Get(int id) const { return static_cast<T&>(BaseTable::Get(id)); }

    T* First(const auto& fits) const {  // null: there is none
        for (T& data : *this)
            if (fits(data)) return &data;
        return nullptr;
    }

    // Visits the records in the order of their ids and skips unused ids.
    class Iterator {
      public:
        Iterator(const std::unique_ptr<BaseData>* slot, const std::unique_ptr<BaseData>* end)
            : slot_(slot), end_(end) {
            Skip();
        }
        T& operator*() const { return static_cast<T&>(**slot_); }
        Iterator& operator++() { return ++slot_, Skip(), *this; }
        bool operator==(const Iterator& other) const { return slot_ == other.slot_; }

      private:
        void Skip() {
            while (slot_ != end_ && !*slot_) ++slot_;
        }
        const std::unique_ptr<BaseData>*slot_, *end_;
    };
    Iterator begin() const { return {slots_.data(), slots_.data() + slots_.size()}; }
    Iterator end() const { return {slots_.data() + slots_.size(), slots_.data() + slots_.size()}; }
};

}  // namespace game
