/*
 * Keeps the list of added types and finds types and members in it by name or by C++ type. Types
 * have to be added first, because a lookup without a result throws. A call or an access has two
 * steps: a lookup in the type's own lists gives a Method or Field, then CheckTarget makes sure
 * that there is an object if one is needed, and the stored function runs. Members of bases are not
 * searched; the bases serve the search for derived types.
 */
#include "base/reflection_util.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace morvo {
namespace {

// The list is created at the first call, so types can be added while other static objects are
// still being set up. Each TypeInfo has its own allocation, so references to it stay valid when
// the vector grows.
std::vector<std::unique_ptr<TypeInfo>>& All() {
    static std::vector<std::unique_ptr<TypeInfo>> types;
    return types;
}

[[noreturn]] void Fail(const char* what, const TypeInfo& type, std::string_view name) {
    throw std::logic_error(what + type.FullName + "." + std::string(name));
}

// Members of the type itself come before members of its objects.
template <class Members, class Fits>
const auto* FindMember(const Members& members, std::string_view name, Fits fits) {
    // Two passes, the first for static members. Within a pass the member added first wins. The
    // result points into the list, so adding more members can make it invalid.
    for (bool isStatic : {true, false})
        for (const auto& member : members)
            if (member.isStatic == isStatic && member.name == name && fits(member)) return &member;
    return static_cast<const typename Members::value_type*>(nullptr);
}
constexpr auto kAny = [](const auto&) { return true; };

void CheckTarget(bool isStatic, const void* self) {
    if (!isStatic && !self) throw std::logic_error("a member of an object needs the object");
}

std::string_view WithoutParameters(std::string_view method) {
    // Without a "(" rfind gives npos and the whole name is returned. "SetValue(int)" is cut at
    // position 8 and becomes "SetValue".
    return method.substr(0, method.rfind('('));
}

}  // namespace

TypeInfo& ReflectionUtil::AddType(const std::string& fullName, std::type_index type) {
    // Adding a name again destroys the old entry, so references to it must not be used afterwards.
    // The new entry goes to the end of the list.
    std::erase_if(All(), [&](const auto& known) { return known->FullName == fullName; });
    return *All().emplace_back(std::make_unique<TypeInfo>(fullName, type));
}

std::vector<const TypeInfo*> ReflectionUtil::Types() {
    std::vector<const TypeInfo*> types;
    for (const auto& type : All()) types.push_back(type.get());
    return types;
}

std::string ReflectionUtil::GetAssembly(const std::string& typeFullName) {
    size_t dot = typeFullName.find('.');
    if (dot == std::string::npos) throw std::out_of_range(typeFullName + " has no module");
    std::string module = typeFullName.substr(0, dot);
    auto lies = [&](const auto& type) { return type->FullName.starts_with(module + "."); };
    if (std::ranges::none_of(All(), lies)) throw std::logic_error("DLLが見つかりません:" + module);
    return module;
}

const TypeInfo& ReflectionUtil::GetType(const std::string& typeFullName) {
    // Called for its exceptions: an unknown module is reported differently from an unknown class.
    GetAssembly(typeFullName);
    std::string name = typeFullName;
    // Changes the dots to "+" from the right until a name fits. "game.Town.House" is tried as it
    // stands, then as "game.Town+House" and last as "game+Town+House".
    for (size_t dot = 0; dot != std::string::npos;) {
        for (const auto& type : All())
            if (type->FullName == name) return *type;
        dot = name.rfind('.');
        if (dot != std::string::npos) name[dot] = '+';
    }
    throw std::logic_error("クラスが見つかりません:" + typeFullName);
}

const TypeInfo& ReflectionUtil::GetType(std::type_index type) {
    // If a C++ type was added under several names, the earliest entry in the list is returned.
    for (const auto& known : All())
        if (known->type == type) return *known;
    throw std::logic_error(std::string("クラスが見つかりません:") + type.name());
}

const TypeInfo::Method& ReflectionUtil::GetMethod(const TypeInfo& type, std::string_view name,
                                                  std::span<const std::any> args) {
    auto fits = [&](const TypeInfo::Method& method) {
        // Number and types must match exactly, without conversions: an int does not fit a
        // parameter of type long.
        return std::ranges::equal(method.parameters, args, {}, {},
                                  [](const std::any& arg) { return std::type_index(arg.type()); });
    };
    const auto* method = FindMember(type.methods, WithoutParameters(name), fits);
    if (!method) Fail("メソッド名が見つかりません:", type, WithoutParameters(name));
    return *method;
}
const TypeInfo::Method& ReflectionUtil::GetMethod(const TypeInfo& type, std::string_view name) {
    // Among overloads of the same kind the first one added is taken. Callers who need a certain
    // one must pass arguments.
    const auto* method = FindMember(type.methods, WithoutParameters(name), kAny);
    if (!method) Fail("メソッド名が見つかりません:", type, WithoutParameters(name));
    return *method;
}
const TypeInfo::Field& ReflectionUtil::GetField(const TypeInfo& type, std::string_view name) {
    const auto* field = FindMember(type.fields, name, kAny);
    if (!field) Fail("フィールド名が見つかりません:", type, name);
    return *field;
}
const TypeInfo::Field& ReflectionUtil::GetProperty(const TypeInfo& type, std::string_view name) {
    const auto* property = FindMember(type.properties, name, kAny);
    if (!property) Fail("プロパティ名が見つかりません:", type, name);
    return *property;
}

std::any ReflectionUtil::Call(const TypeInfo::Method& method, void* self,
                              std::span<std::any> args) {
    // The stored function of an object's method uses self without a check, so a null pointer has
    // to be stopped here.
    CheckTarget(method.isStatic, self);
    return method.call(self, args);
}

// If a field cannot be used, there may be a property with the same name.
template <class Use>
static auto UseFieldOrProperty(const TypeInfo& type, void* self, std::string_view name, Use use) {
    auto check = [&](const TypeInfo::Field& member) -> const TypeInfo::Field& {
        return CheckTarget(member.isStatic, self), member;
    };
    try {
        // Lookup, check and access are all inside the try, so a value of the wrong type for the
        // field also leads to the property. If that fails as well, the caller sees the exception
        // from the property.
        return use(check(ReflectionUtil::GetField(type, name)));
    } catch (const std::exception&) {
        return use(check(ReflectionUtil::GetProperty(type, name)));
    }
}
void ReflectionUtil::Set(const TypeInfo& type, void* self, std::string_view name,
                         const std::any& value) {
    UseFieldOrProperty(type, self, name,
                       [&](const TypeInfo::Field& member) { member.set(self, value); });
}
std::any ReflectionUtil::Get(const TypeInfo& type, void* self, std::string_view name) {
    return UseFieldOrProperty(type, self, name,
                              [&](const TypeInfo::Field& member) { return member.get(self); });
}

std::vector<const TypeInfo*> AssemblyUtil::FindTypesBasedOn(std::type_index base) {
    std::vector<const TypeInfo*> found;
    std::function<bool(std::type_index)> isBased = [&](std::type_index type) {
        // Follows the bases upwards. If C is based on B and B on A, C is found for A as long as B
        // is in the list with its own base.
        for (const auto& known : All())
            if (known->type == type)
                for (std::type_index own : known->bases)
                    if (own == base || isBased(own)) return true;
        return false;
    };
    for (const auto& type : All())
        if (isBased(type->type)) found.push_back(type.get());
    return found;
}

}  // namespace morvo
