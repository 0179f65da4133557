#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "host/png.h"

namespace morvo {

// Compares the pictures of a play script with accepted ones. A file beside the script
// (first_day.look) has one line for each picture: the average colour of each area of 40 × 40 pixels
// as three hexadecimal digits. Without this file nothing is compared. With ACCEPT=1 in the
// environment the current pictures become the accepted ones.
class Looks {
  public:
    explicit Looks(std::filesystem::path file);
    // Throws if the colour of too many areas has changed.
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
