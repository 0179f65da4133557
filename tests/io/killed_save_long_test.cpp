#include <doctest/doctest.h>

#include "io/fixture/killed_saves.h"

TEST_CASE("a process killed 1,000 times while it saves") { CheckKilledSaves(1000); }
