#include "language/pack_template.h"

#include <map>

#include "base/config.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "language/translations.h"

namespace morvo {

namespace {

// "Sword+2" is the name "Sword" and the number "+2".
struct NameElement {
    explicit NameElement(const std::string& source) {
        std::u32string all = ToCodePoints(source);
        auto isNumber = [](char32_t c) {
            return c == '+' || c == '-' || (c >= '0' && c <= '9') || (c >= U'Ⅰ' && c <= U'Ⅹ');
        };
        size_t length = all.size();
        while (length > 0 && isNumber(all[length - 1])) length--;
        text = FromCodePoints(all.substr(0, length));
        footer = FromCodePoints(all.substr(length));
        footerLength = all.size() - length;
    }
    std::string text, footer;
    size_t footerLength;
};

// Removes the place of a text in its box, which translators need not know.
std::string WithoutPlace(std::string text) {
    while (true) {
        size_t end = text.find('>');
        if (text.starts_with("<po=") && end != text.npos)
            text.erase(0, end + 1);
        else if (text.ends_with("</po>"))
            text.resize(text.size() - 5);
        else
            return text;
    }
}

std::string Quote(std::string text) {
    if (text.empty()) return text;
    ReplaceAll(text, "\"", "\"\"");
    return '"' + text + '"';
}

}  // namespace

std::vector<TemplateLine> ReadTemplate(std::string_view text) {
    std::vector<TemplateLine> lines;
    for (const std::string& line : StringUtil::ToLines(text)) {
        size_t a = line.find(','), b = line.find(',', a + 1), c = line.find(',', b + 1);
        if (a == line.npos || b == line.npos || c == line.npos) continue;
        TemplateLine& read = lines.emplace_back();
        if (auto id = Trim(std::string_view(line).substr(0, a)); !id.empty())
            read.id = ParseInt(id);
        read.file = Lower(line.substr(a + 1, b - a - 1));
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

TranslatorPack MakeLangPackTemplate(std::string_view languageTemplate, bool japanese, int version) {
    TranslatorPack pack{Config::OUTPUT_CSV_NAME + std::string(japanese ? "_ja.csv" : ".csv"), ""};
    auto add = [&](const std::string& key, const std::string& value) {
        if (!pack.text.empty()) pack.text += '\n';
        pack.text += Quote(key) + ',' + Quote(value);
    };
    add("@title", japanese ? "日本語" : "English");
    add("@language", japanese ? "ja-JP" : "en-US");
    add("@scale", "auto");
    add("@appli", fmt::format("{} - Do not change", Config::PID));
    add("@version", fmt::format("{}.{:02} - Do not change", version / 100, version % 100));
    add("@author", "Your Name");

    struct First {
        int id;
        size_t footerLength;
    };
    std::map<std::string, First> names;
    auto lines = ReadTemplate(languageTemplate);
    for (size_t i = 0; i < lines.size(); i++) {
        const TemplateLine& line = lines[i];
        std::string text = WithoutPlace(line.text);
        if (text.empty()) continue;
        if (!line.id) {
            add("", text);
            continue;
        }
        NameElement name(text);
        bool isWhole = i + 1 == lines.size() || lines[i + 1].id;
        if (isWhole && !name.text.empty()) {
            auto [known, isNew] = names.try_emplace(name.text, First{*line.id, name.footerLength});
            const First& first = known->second;
            if (!isNew && !first.footerLength && !name.footerLength)
                text = fmt::format("=#{:05}", first.id);
            else if (!isNew)
                text = fmt::format("=MID(#{:05},1,-{})&'{}'", first.id, first.footerLength,
                                   name.footer);
        }
        add(fmt::format("#{:05}", *line.id), text);
    }
    return pack;
}

}  // namespace morvo
