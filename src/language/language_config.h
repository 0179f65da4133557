#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace morvo {

// Reads "config.inf" of the language archive: which languages are offered, and in which order.
class LanguageConfig {
  public:
    enum Flag { Switch = 1, Create = 2, Disable = 4, Empty = 255 };  // Empty: not given
    struct Settings {
        std::string code;
        int priority = -1;
        int flag = Empty;
    };

    void Load(std::string_view file);  // throws for a line that cannot be read
    // The settings of "fr-FR", or else of "fr". What they leave open comes from the global
    // settings.
    Settings GetLanguageSettings(std::string_view code) const;

    bool enable = false;  // there is a language archive at all

  private:
    std::vector<Settings> settings_;
    int flag_ = Empty;
};

}  // namespace morvo
