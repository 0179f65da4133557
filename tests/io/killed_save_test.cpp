#include <doctest/doctest.h>

#include "io/fixture/killed_saves.h"

TEST_CASE("a process killed while it saves leaves a whole record") { CheckKilledSaves(15); }
