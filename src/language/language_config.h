#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace morvo {

// Which languages are offered, and which before which: "config.inf" of the language archive.
class LanguageConfig {
  public:
    enum Flag { Switch = 1, Create = 2, Disable = 4, Empty = 255 };  // Empty: not given
    struct Settings {
        std::string code;
        int priority = -1;
        int flag = Empty;
    };

    void Load(std::string_view file);  // throws for a line that cannot be read
    // Of "fr-FR", or else of "fr", filled up with what holds for all
    Settings GetLanguageSettings(std::string_view code) const;

    bool enable = false;  // there is a language archive at all

  private:
    std::vector<Settings> settings_;
    int flag_ = Empty;
};

}  // namespace morvo
