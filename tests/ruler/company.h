#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace game {
class World;

// A service with three other players for the ruler. They are friends of the ruler, lend their best
// people, send thanks, and fight in the arena.
class Company {
  public:
    Company();
    ~Company();
    Company(const Company&) = delete;

    const std::string& address() const;
    void KeepTime(int64_t nowMs);  // the service uses the ruler's clock
    void Visit(World& world);      // the actions of the others while the ruler is away

  private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace game
