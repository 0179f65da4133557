#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "host/png.h"

namespace morvo {

// How the pictures of a script look from afar, kept in a file beside it (first_day.look): a line
// for each, with the mean colour of every 40 x 40 pixels as three hexadecimal digits. Without the
// file nothing is compared. ACCEPT=1 in the environment keeps the pictures as they are now.
class Looks {
  public:
    explicit Looks(std::filesystem::path file);
    // Throws if too much of the picture has another colour.
    void Check(const std::string& name, const Pixels& picture);

  private:
    struct Line {
        std::string name, colors;
    };
    void Write() const;

    std::filesystem::path file_;
    bool accepts_, exists_;
    std::vector<Line> lines_;
};

}  // namespace morvo
