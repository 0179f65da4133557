#pragma once
#include <memory>
#include <span>
#include <string>

#include "game/data/base_data.h"

namespace game {
struct Column;

// The records of one table by id. A slot without a record answers null, an id beyond the last
// record or below 0 is an error; `Find` answers null for all of them.
class BaseTable {
  public:
    using Columns = std::span<const Column> (*)();
    using Maker = std::unique_ptr<BaseData> (*)();

    constexpr BaseTable(const char* name, int dataType, bool saved, Columns columns, Maker make)
        : name(name), dataType(dataType), saved(saved), columns(columns), make(make) {}

    const char* const name;  // the file is "<name>.txt"
    const int dataType;      // one of DataTypes
    const bool saved;        // the game save carries its records
    const Columns columns;
    const Maker make;

    int size() const { return int(slots_.size()); }
    BaseData* operator[](int id) const { return slots_[size_t(id)].get(); }
    BaseData* Find(int id) const {
        return id >= 0 && id < size() ? slots_[size_t(id)].get() : nullptr;
    }

    // Replaces all records. Of two with one id the later stays.
    void Set(List<std::unique_ptr<BaseData>> records);

  protected:
    List<std::unique_ptr<BaseData>> slots_;
};

template <class T>
class Table : public BaseTable {
  public:
    using BaseTable::BaseTable;
    T* operator[](int id) const { return static_cast<T*>(BaseTable::operator[](id)); }
    T* Find(int id) const { return static_cast<T*>(BaseTable::Find(id)); }

    // Goes through the records in order of their ids, passing over empty slots.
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
