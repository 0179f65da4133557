/*
 * Keeps the members in the order in which they joined, with a hash table of their positions and,
 * once Each asks for it, a flat table of their components. Remove only leaves a null in the list,
 * so positions stay valid during a loop. Compact takes the nulls out later and rebuilds both
 * tables. Row n of the component table belongs to member n, so a change to the list has to keep
 * the tables in step.
 */
#include "game/ecs/subset.h"

#include "game/ecs/entity_manager.h"

namespace game {

Entities Subset::ToList() const {
    Entities list;
    list.reserve(size_t(count_));
    for (Entity& entity : *this) list.push_back(&entity);
    return list;
}

std::string Subset::ToString() const { return fmt::format("Subset : {}", filter_.ToString()); }

void Subset::Listen() { manager_.IndexSubsets(); }

size_t Subset::Home(const Entity* entity) const {
    return HashPlace(reinterpret_cast<uintptr_t>(entity) / sizeof(Entity), places_.size());
}

uint32_t* Subset::Find(const Entity* entity) const {
    if (places_.empty()) Rehash();
    // The search ends at a free place, so the table must never be full. Add rebuilds it when more
    // than half is in use.
    for (size_t i = Home(entity); places_[i]; i = (i + 1) & (places_.size() - 1))
        if (members_[places_[i] - 1] == entity) return &places_[i];
    return nullptr;
}

void Subset::Rehash() const {
    // The masks in the searches need a power of two: 10 members give 72, rounded up to 128.
    places_.assign(std::bit_ceil(size_t(count_) * 4 + 32), 0);
    for (uint32_t member = 0; member < members_.size(); member++) {
        if (!members_[member]) continue;
        size_t i = Home(members_[member]);
        while (places_[i]) i = (i + 1) & (places_.size() - 1);
        places_[i] = member + 1;
    }
}

void Subset::Add(Entity& entity) {
    if (Find(&entity)) return;
    members_.push_back(&entity);
    FillRow(members_.size() - 1);
    count_++;
    if (size_t(count_) * 2 > places_.size()) return Rehash();
    size_t i = Home(&entity);
    while (places_[i]) i = (i + 1) & (places_.size() - 1);
    places_[i] = uint32_t(members_.size());
}

void Subset::AskFor(std::span<const int8_t> types) {
    std::span<const int8_t> asked = filter_.andTypes();
    if (asked.size() < types.size() || !std::ranges::equal(types, asked.first(types.size())))
        throw std::logic_error(ToString() + " does not contain these components");
    // A wider table also serves a shorter list, because both begin with the same types of the
    // filter.
    if (types.size() <= width_) return;
    width_ = types.size();
    table_.clear();
    for (size_t member = 0; member < members_.size(); member++) FillRow(member);
}

void Subset::FillRow(size_t member) {
    // A removed member gets a row of nulls, too, or the rows behind it would shift.
    for (size_t i = 0; i < width_; i++)
        table_.push_back(members_[member] ? members_[member]->GetComponent(filter_.andTypes()[i])
                                          : nullptr);
}

void Subset::Renew(const Entity& entity) {
    uint32_t* place = width_ ? Find(&entity) : nullptr;
    for (size_t i = 0; place && i < width_; i++)
        table_[(*place - 1) * width_ + i] = entity.GetComponent(filter_.andTypes()[i]);
}

bool Subset::Remove(const Entity& entity) {
    uint32_t* place = Find(&entity);
    if (!place) return false;
    members_[*place - 1] = nullptr;
    count_--;
    // Closes the gap, so that entities behind it can still be found.
    size_t mask = places_.size() - 1;
    size_t gap = size_t(place - places_.data());
    for (size_t i = (gap + 1) & mask; places_[i]; i = (i + 1) & mask) {
        size_t home = Home(members_[places_[i] - 1]);
        // An entry must not move in front of its home, where a search would miss it. With the gap
        // at 5, an entry at 7 with home 6 stays (1 < 2), but one with home 5 moves into the gap,
        // and 7 becomes the new gap.
        if (((i - home) & mask) < ((i - gap) & mask)) continue;
        places_[gap] = places_[i];
        gap = i;
    }
    places_[gap] = 0;
    return true;
}

void Subset::Clear() {
    members_.clear();
    places_.clear();
    table_.clear();
    count_ = 0;
}

void Subset::Compact() {
    // With 100 members, 25 nulls are tolerated and 26 are not.
    if (members_.size() - size_t(count_) <= size_t(count_) / 4) return;
    std::erase(members_, nullptr);
    table_.clear();
    for (size_t member = 0; member < members_.size(); member++) FillRow(member);
    Rehash();
}

}  // namespace game
