#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "host/png.h"

namespace morvo {

// Compares the pictures of a script with those that were accepted before. A file beside the script
// (first_day.look) has a line for each picture: the mean colour of every 40 x 40 pixels as three
// hexadecimal digits. Without the file nothing is compared. ACCEPT=1 in the environment accepts the
// pictures as they are now.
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
