#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace game {
class World;

// The game's service beside a ruler, at which three others play. They are his friends, lend him
// their champions, thank him for his, and fight his team in the arena.
class Company {
  public:
    Company();
    ~Company();
    Company(const Company&) = delete;

    const std::string& address() const;
    void KeepTime(int64_t nowMs);  // the service lives by the ruler's clock
    void Visit(World& world);      // what they do while he rests

  private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace game
