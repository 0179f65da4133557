#pragma once
#include <string>
#include <vector>

#include "io/stream.h"

// Opens an archive of pictures and sprites like the game, and returns a description of each error.
std::vector<std::string> Check(const std::string& name, const morvo::Bytes& archive);
