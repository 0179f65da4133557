/*
 * Counts each reported error but logs only the first from each place, because insert succeeds only
 * for new strings.
 */
#include "game/common/faults.h"

#include <unordered_set>

#include "base/log.h"

namespace game {
namespace {

int count = 0;
std::unordered_set<std::string> places;

}  // namespace

void Faults::Report(const std::string& place, const std::exception& error) {
    count++;
    if (places.insert(place).second) Log::Error(place, error);
}

int Faults::Count() { return count; }

}  // namespace game
