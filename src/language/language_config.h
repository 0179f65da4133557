#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/config.h"

namespace morvo {

// Reads "config.inf" of the language archive: which languages are offered, and in which order.
class LanguageConfig {
  public:
    enum Flag { Switch = 1, Create = 2, Disable = 4, Empty = 255 };  // Empty: not given
    struct Settings {
        std::string code;
        int priority = -1;
        int flag = Empty;

        bool Check(int flags) const { return (flag & flags) != 0; }
    };

    void Load(std::string_view file);  // throws for a line that cannot be read
    // The settings of "fr-FR", or else of "fr". What they leave open comes from the global
    // settings, then from what is usual for the language that the program was built for.
    Settings GetLanguageSettings(std::string_view code) const;

    // Nothing if the value is no number or names no flags; −1 and Empty for an empty one.
    static std::optional<int> TryReadInt(std::string_view value);
    static std::optional<int> TryReadFlag(std::string_view value);

    bool enable = false;              // there is a language archive at all
    int language = Config::LANGUAGE;  // that the program was built for; −1: for any
    int version = 0;

  private:
    Settings Usual(std::string_view base) const;

    std::vector<Settings> settings_;
    int flag_ = Empty;
};

namespace Language {
LanguageConfig::Settings GetSettings();  // of the language in use
}

}  // namespace morvo
