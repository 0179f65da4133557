/*
 * Describes C++ types at run time, so that callers can use them by name. ReflectionUtil::Add makes
 * an entry and returns a TypeBuilder, which wraps member pointers in functions that take a void*
 * and std::any values. Invoke, SetValue and GetValue go the other way: Find turns the target into
 * a type and an address, Box packs the values, and the stored function unpacks them again. Types
 * are compared exactly on this path, so the boxed value must have the declared type without const
 * and reference.
 */
#pragma once

#include <any>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace morvo {

// A type whose members can be reached by their names.
class TypeInfo {
  public:
    struct Method {
        std::string name;
        bool isStatic;
        // Without const and reference: const std::string& is listed as std::string. GetMethod
        // compares these with the types of the boxed arguments.
        std::vector<std::type_index> parameters;
        // The arguments are used in place. A method with a reference parameter works on the value
        // inside the std::any and can change it.
        std::function<std::any(void* self, std::span<std::any> args)> call;
    };
    // Serves for properties, too. The two functions hide whether a variable or a pair of methods
    // is behind the name.
    struct Field {
        std::string name;
        bool isStatic;
        std::function<std::any(void* self)> get;
        std::function<void(void* self, const std::any& value)> set;
    };

    TypeInfo(std::string name, std::type_index type) : FullName(std::move(name)), type(type) {}

    std::string FullName;
    std::type_index type;
    // The direct bases, as given to BasedOn. FindTypesBasedOn follows them further.
    std::vector<std::type_index> bases;
    std::vector<Method> methods;
    // Two lists, so a field and a property can have the same name.
    std::vector<Field> fields, properties;
};

// Fills in a type: functions, and fields of its objects or of the type itself. A property is a pair
// of functions.
template <class T>
class TypeBuilder {
  public:
    // Refers to the entry in the list and fills it directly, so each call takes effect at once. Do
    // not use a builder after its name has been added again, because that destroys the entry.
    explicit TypeBuilder(TypeInfo& info) : info_(info) {}

    template <class Base>
    TypeBuilder& BasedOn() {
        // A wrong base is an error at compile time. A base that is not named here stays unknown to
        // FindTypesBasedOn.
        static_assert(std::is_base_of_v<Base, T>);
        info_.bases.push_back(typeid(Base));
        return *this;
    }
    template <class Result, class... Args>
    TypeBuilder& Method(const char* name, Result (T::*method)(Args...)) {
        // The lambda has the same parameters as the method. std::forward then moves a value on and
        // passes a reference through.
        return Add<Result, Args...>(name, false, [method](void* self, Args... args) -> Result {
            return (static_cast<T*>(self)->*method)(std::forward<Args>(args)...);
        });
    }
    template <class Result, class... Args>
    TypeBuilder& Method(const char* name, Result (T::*method)(Args...) const) {
        // A pointer to a const method has a type of its own and needs this overload.
        return Add<Result, Args...>(name, false, [method](void* self, Args... args) -> Result {
            return (static_cast<T*>(self)->*method)(std::forward<Args>(args)...);
        });
    }
    template <class Result, class... Args>
    TypeBuilder& Method(const char* name, Result (*method)(Args...)) {
        // A static method is given as a plain function pointer. It needs no object, so self is
        // ignored and may be null.
        return Add<Result, Args...>(name, true, [method](void*, Args... args) -> Result {
            return method(std::forward<Args>(args)...);
        });
    }
    template <class Value>
    TypeBuilder& Field(const char* name, Value T::*field) {
        // Reading gives a copy. Writing needs exactly the type of the field, otherwise any_cast
        // throws: a float field does not take an int.
        info_.fields.push_back(
            {name, false, [=](void* self) -> std::any { return static_cast<T*>(self)->*field; },
             [=](void* self, const std::any& value) {
                 static_cast<T*>(self)->*field = std::any_cast<Value>(value);
             }});
        return *this;
    }
    template <class Value>
    TypeBuilder& Field(const char* name, Value* field) {
        // The address of a static field is a plain pointer, which selects this overload. The
        // pointer is stored, so the variable must exist as long as the entry is used.
        info_.fields.push_back(
            {name, true, [=](void*) -> std::any { return *field; },
             [=](void*, const std::any& value) { *field = std::any_cast<Value>(value); }});
        return *this;
    }
    template <class Value, class Result, class Given>
    TypeBuilder& Property(const char* name, Value (T::*get)() const, Result (T::*set)(Given)) {
        // The cast uses the setter's parameter without const and reference, so a setter for const
        // std::string& takes a std::string. What the setter returns is dropped.
        info_.properties.push_back(
            {name, false, [=](void* self) -> std::any { return (static_cast<T*>(self)->*get)(); },
             [=](void* self, const std::any& value) {
                 (static_cast<T*>(self)->*set)(std::any_cast<std::decay_t<Given>>(value));
             }});
        return *this;
    }

  private:
    template <class Result, class... Args, class Call>
    TypeBuilder& Add(const char* name, bool isStatic, Call call) {
        // Gives methods of different types the one form that Method::call has. The index sequence
        // has one index for each parameter.
        auto unpack = [call](void* self, std::span<std::any> args) -> std::any {
            return Apply<Result, Args...>(call, self, args, std::index_sequence_for<Args...>());
        };
        info_.methods.push_back({name, isStatic, {typeid(std::decay_t<Args>)...}, unpack});
        return *this;
    }
    // Expands to one cast for each parameter, with two parameters args[0] and args[1]. The number
    // of arguments must already match, as it does after GetMethod with arguments. A result that is
    // a reference is stored as a copy.
    template <class Result, class... Args, class Call, size_t... I>
    static std::any Apply(const Call& call, void* self, std::span<std::any> args,
                          std::index_sequence<I...>) {
        (void)args;
        // A std::any cannot hold void, so a method without a result gives an empty one.
        if constexpr (std::is_void_v<Result>)
            return call(self, std::any_cast<std::decay_t<Args>&>(args[I])...), std::any();
        else
            return std::decay_t<Result>(call(self, std::any_cast<std::decay_t<Args>&>(args[I])...));
    }

    TypeInfo& info_;
};

// Finds types and their members by their names, and uses them. Types must be added before:
//
//     ReflectionUtil::Add<Town>("game.Town")
//         .Method("Grow", &Town::Grow)
//         .Field("size", &Town::size);
//     ReflectionUtil::Invoke(town, "Grow", 3);
//
// The name of a type inside another type has a "+" before it; callers can also write ".". Names
// that do not exist throw.
class ReflectionUtil {
  public:
    template <class T>
    static TypeBuilder<T> Add(const std::string& fullName) {
        // An earlier type with the same name is replaced together with its members.
        return TypeBuilder<T>(AddType(fullName, typeid(T)));
    }
    template <class Enum>
    static void AddEnum(const std::string& fullName) {
        // An enum gets no members. The entry lets GetEnum find the name and compare the type.
        AddType(fullName, typeid(Enum));
    }
    static std::vector<const TypeInfo*> Types();  // in the order in which they were added

    static std::string GetAssembly(const std::string& typeFullName);  // what stands before a "."
    static const TypeInfo& GetType(const std::string& typeFullName);
    // The one for these arguments. "SetValue(int)" finds SetValue, too.
    static const TypeInfo::Method& GetMethod(const TypeInfo& type, std::string_view name,
                                             std::span<const std::any> args);
    static const TypeInfo::Method& GetMethod(const TypeInfo& type, std::string_view name);
    static const TypeInfo::Field& GetField(const TypeInfo& type, std::string_view name);
    static const TypeInfo::Field& GetProperty(const TypeInfo& type, std::string_view name);
    // The same for a type given by its name
    static const TypeInfo::Method& GetMethod(const std::string& type, std::string_view name,
                                             std::span<const std::any> args) {
        return GetMethod(GetType(type), name, args);
    }
    static const TypeInfo::Method& GetMethod(const std::string& type, std::string_view name) {
        return GetMethod(GetType(type), name);
    }
    static const TypeInfo::Field& GetField(const std::string& type, std::string_view name) {
        return GetField(GetType(type), name);
    }
    static const TypeInfo::Field& GetProperty(const std::string& type, std::string_view name) {
        return GetProperty(GetType(type), name);
    }

    // Of a type, given by its name, or of an object. Texts are std::string.
    template <class Result = void, class Target, class... Args>
    static Result Invoke(Target&& target, std::string_view method, Args... args) {
        // Boxed before the lookup, because the types choose the overload: 3 is an int, and a
        // parameter of type float needs 3.0f.
        std::vector<std::any> boxed{Box(std::move(args))...};
        auto [type, self] = Find(target);
        std::any result = Call(GetMethod(*type, method, boxed), self, boxed);
        // Result must be the method's result type without const and reference, otherwise any_cast
        // throws. With void the result is dropped.
        if constexpr (!std::is_void_v<Result>) return std::any_cast<Result>(result);
    }
    // The field of that name, or else the property.
    template <class Target, class Value>
    static void SetValue(Target&& target, std::string_view field, Value value) {
        auto [type, self] = Find(target);
        Set(*type, self, field, Box(std::move(value)));
    }
    // Value comes first, so callers name just this type: GetValue<int>(town, "size").
    template <class Value, class Target>
    static Value GetValue(Target&& target, std::string_view field) {
        auto [type, self] = Find(target);
        return std::any_cast<Value>(Get(*type, self, field));
    }
    template <class Enum>
    static Enum GetEnum(const std::string& typeFullName, int value) {
        // Stops a name that belongs to another type than Enum. The number is converted as it is.
        if (GetType(typeFullName).type != typeid(Enum)) throw std::bad_cast();
        return Enum(value);
    }

  private:
    struct Target {
        const TypeInfo* type;
        // Null if the target was given by name. Then static members can be used, and others throw.
        void* self;
    };
    // For a polymorphic class typeid gives the type of the whole object, even through a reference
    // to a base. dynamic_cast<void*> gives the address where that whole object starts, which the
    // stored functions need because they cast self to that type. A pointer is not followed: pass
    // *town, not town.
    template <class T>
    static Target Find(T& target) {
        // Anything that converts to std::string counts as the name of a type, also a literal.
        if constexpr (std::is_convertible_v<T&, std::string>)
            return {&GetType(target), nullptr};
        else if constexpr (std::is_polymorphic_v<T>)
            return {&GetType(typeid(target)), dynamic_cast<void*>(&target)};
        else
            return {&GetType(typeid(target)), &target};
    }
    template <class Value>
    static std::any Box(Value value) {
        // A literal would otherwise be boxed as const char* and would not fit a std::string
        // parameter.
        if constexpr (std::is_convertible_v<Value, std::string>)
            return std::string(value);
        else
            return value;
    }
    static TypeInfo& AddType(const std::string& fullName, std::type_index type);
    static const TypeInfo& GetType(std::type_index type);
    static std::any Call(const TypeInfo::Method& method, void* self, std::span<std::any> args);
    static void Set(const TypeInfo& type, void* self, std::string_view name, const std::any& value);
    static std::any Get(const TypeInfo& type, void* self, std::string_view name);
};

// The types that were added as based on T, also through others.
class AssemblyUtil {
  public:
    template <class T>
    static std::vector<const TypeInfo*> FindTypesBasedOn() {
        return FindTypesBasedOn(typeid(T));
    }

  private:
    static std::vector<const TypeInfo*> FindTypesBasedOn(std::type_index base);
};

}  // namespace morvo
