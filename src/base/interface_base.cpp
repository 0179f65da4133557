/*
 * Keeps the single objects of the interface classes in one map and fills their fields from text.
 * Keep stores an object under its short name but does not start it. OnCreate then reads the start
 * values, line by line, and calls Init, which by default hands the fields marked for creation to
 * their setters. Start does the same for the other marked fields. Problems with the text are
 * logged, and the object goes on with the values it has.
 */
#include "base/interface_base.h"

#include <cxxabi.h>

#include <regex>
#include <utility>

#include <fmt/format.h>

#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo {
namespace {

constexpr const char* kFramework = "MorvoFramework";  // owns all objects of the framework

// A local static is built at its first use, so this also works while other static objects are
// still being initialized. The map owns the objects; pointers from Find do not.
std::map<std::string, std::unique_ptr<InterfaceObject>>& Objects() {
    static std::map<std::string, std::unique_ptr<InterfaceObject>> objects;
    return objects;
}

// "speed_" becomes "Speed". Only one underscore at the end is removed.
std::string PropertyName(std::string field) {
    if (!field.empty()) field[0] = char(std::toupper(field[0]));
    if (field.ends_with('_')) field.pop_back();
    return field;
}

}  // namespace

void ReadStartValue(std::string_view text, int& field) { field = ParseInt(text); }
void ReadStartValue(std::string_view text, int64_t& field) { field = ParseLong(text); }
void ReadStartValue(std::string_view text, float& field) { field = ParseFloat(text); }
void ReadStartValue(std::string_view text, double& field) { field = ParseDouble(text); }
void ReadStartValue(std::string_view text, std::string& field) { field = text; }
// Upper and lower case are both accepted. Other words, also "1" or "yes", throw before the field
// is changed.
void ReadStartValue(std::string_view text, bool& field) {
    std::string lower = ToLower(std::string(text));
    if (lower != "true" && lower != "false")
        throw FormatException("'" + lower + "' is neither true nor false");
    field = lower == "true";
}
// The four parts must come in this order, with anything between them. The numbers consist of
// digits and dots, so a minus sign after the colon ends in the exception.
void ReadStartValue(std::string_view text, RectF& field) {  // "x:1 y:2 width:3 height:4"
    static const std::regex kNumbers(
        R"(x\s*:\s*([0-9.]+).*y\s*:\s*([0-9.]+).*width\s*:\s*([0-9.]+).*height\s*:\s*([0-9.]+))");
    // The matches point into this string, so it has to live until the last part is parsed.
    std::string whole(text);
    std::smatch parts;
    if (!std::regex_search(whole, parts, kNumbers))
        throw FormatException("'" + whole + "' is no rectangle");
    field = {ParseFloat(parts[1].str()), ParseFloat(parts[2].str()), ParseFloat(parts[3].str()),
             ParseFloat(parts[4].str())};
}

// The demangled name is allocated with malloc, hence std::free as the deleter. If demangling
// fails, the raw name is used.
std::string InterfaceObject::FullName(const std::type_info& type) {
    std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : type.name();
}

// "morvo::MorvoTowerInterface" is first cut to "MorvoTowerInterface", then to "Tower". Without a
// colon, rfind gives npos, and npos + 1 is 0, so the whole name stays. Namespaces do not count:
// classes that shorten to the same word share one entry.
std::string InterfaceObject::NameOf(const std::string& fullName) {
    std::string name = fullName.substr(fullName.rfind(':') + 1);
    static const std::regex kWord("Morvo([a-zA-Z0-9]+)Interface");
    std::smatch word;
    return std::regex_search(name, word, kWord) ? word[1].str() : name;
}

bool InterfaceObject::Exists(const std::string& name) { return Objects().contains(name); }
InterfaceObject* InterfaceObject::Find(const std::string& name) {
    auto found = Objects().find(name);
    return found == Objects().end() ? nullptr : found->second.get();
}

// name_ keeps the class name without its namespace, such as "MorvoTowerInterface", and not the
// shorter key of the map. Storing under a key in use destroys the earlier object and leaves
// references to it dangling.
InterfaceObject& InterfaceObject::Keep(const std::string& name, const std::string& fullName,
                                       std::unique_ptr<InterfaceObject> object) {
    if (fullName.find("framework") != std::string::npos) {
        auto& parent = Objects()[kFramework];
        if (!parent) parent = std::make_unique<InterfaceObject>();
        object->parent_ = kFramework;
    }
    object->name_ = fullName.substr(fullName.rfind(':') + 1);
    return *(Objects()[name] = std::move(object));
}

void InterfaceObject::Property(std::string name, std::function<void(const std::any&)> set) {
    properties_[std::move(name)] = std::move(set);
}
void InterfaceObject::Add(std::string fieldName, std::function<std::any()> get,
                          std::function<void(const std::any&)> set) {
    fieldAccessors_.push_back({std::move(fieldName), std::move(get), std::move(set)});
}
// The list is rebuilt at each call; without the clear, every call would add the same accessors
// again.
std::vector<InterfaceObject::Accessor> InterfaceObject::GetFieldAccessor() {
    fieldAccessors_.clear();
    OnInitFieldAccessor();
    return fieldAccessors_;
}

void InterfaceObject::OnCreate() {
    // The flag is set before the work, so a second call does nothing, even one made from within
    // Init.
    if (std::exchange(initialized_, true)) return;
    if (!Config::KIT_EDITOR && readText) ReadStartValues();
    Init();
}

void InterfaceObject::ReadStartValues() {
    try {
        auto text = readText("SerializedObjects/" + name_);
        for (const std::string& line : StringUtil::ToLines(text.value_or(""), true)) {
            // The inner try limits an error to its line, so the following lines are still read;
            // the outer one covers a failure to get the text.
            try {
                ReadLine(line);
            } catch (const std::exception& error) {
                Log::Info(line, error);
            }
        }
    } catch (const std::exception& error) {
        Log::Info(name_, error);
    }
}

void InterfaceObject::ReadLine(std::string_view line) {
    // Only the first '=' separates, so a value may contain more of them.
    size_t equals = line.find('=');
    if (equals == line.npos) throw FormatException("a line without '='");
    std::string_view name = Trim(line.substr(0, equals)), value = Trim(line.substr(equals + 1));
    for (OwnField& field : fields_)
        if (field.name == name) return field.read(value);
    throw FormatException("there is no such field");
}

// A property, found by the converted name, goes before an accessor, found by the raw field name.
// With "speed_" = 12 the property "Speed" gets a std::any with an int; a setter must cast to
// exactly the field's type, or std::any_cast throws. An accessor without a SetMethod is passed
// over silently, and a field with neither is logged while the loop goes on.
void InterfaceObject::InitField(bool onCreate) {
    std::map<std::string, Accessor> accessors;
    for (Accessor& accessor : GetFieldAccessor()) accessors[accessor.Name] = accessor;
    for (const OwnField& field : fields_) {
        if (!field.mark || field.mark->OnCreate != onCreate) continue;
        std::any value = field.get();
        std::string name = PropertyName(field.name);
        if (auto property = properties_.find(name); property != properties_.end()) {
            property->second(value);
        } else if (auto accessor = accessors.find(field.name); accessor != accessors.end()) {
            if (accessor->second.SetMethod) accessor->second.SetMethod(value);
        } else {
            Log::Error(fmt::format("プロパティ「{}」が見つかりません", name));
        }
    }
}

}  // namespace morvo
