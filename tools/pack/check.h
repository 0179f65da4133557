#pragma once
#include <string>
#include <vector>

#include "io/stream.h"

// Opens an archive of pictures and sprites as the game does. What is wrong comes back in words.
std::vector<std::string> Check(const std::string& name, const morvo::Bytes& archive);
