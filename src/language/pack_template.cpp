/*
 * Splits the template into lines of a number, a file, places and a text, and drops lines with
 * fewer than three commas.
 */
#include "language/pack_template.h"

#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "language/translations.h"

namespace morvo {

std::vector<TemplateLine> ReadTemplate(std::string_view text) {
    std::vector<TemplateLine> lines;
    for (const std::string& line : StringUtil::ToLines(text)) {
        // After a failed search the next one starts at npos + 1, which is 0, and may find the
        // first comma again. So `c` alone proves nothing, and all three are checked.
        size_t a = line.find(','), b = line.find(',', a + 1), c = line.find(',', b + 1);
        if (a == line.npos || b == line.npos || c == line.npos) continue;
        TemplateLine& read = lines.emplace_back();
        if (auto id = Trim(std::string_view(line).substr(0, a)); !id.empty())
            read.id = ParseInt(id);
        read.file = Lower(line.substr(a + 1, b - a - 1));
        // The text is all that follows the third comma, so it can contain commas itself.
        read.text = line.substr(c + 1);
        for (const std::string& place :
             StringUtil::Split(line.substr(b + 1, c - b - 1), "&", true)) {
            size_t dash = place.find('-');
            if (dash == place.npos)
                throw FormatException(fmt::format("language template: {}", line));
            read.places.emplace_back(ParseInt(place.substr(0, dash)),
                                     ParseInt(place.substr(dash + 1)));
        }
    }
    return lines;
}

}  // namespace morvo
