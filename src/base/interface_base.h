#pragma once

#include <any>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "base/rect.h"

namespace morvo {

// Reads and changes a field by its name.
struct MorvoFrameworkFieldAccessor {
    std::string Name;
    std::function<std::any()> GetMethod;
    std::function<void(const std::any&)> SetMethod;
};

// Marks a field whose value is passed on, either when the object is created or when it starts. The
// rest is for editors.
struct MorvoFrameworkFieldAttribute {
    std::string Folder = {}, Summary = {};
    bool OnCreate = true, PlayingReadOnly = false;
    double Minimum = std::numeric_limits<double>::quiet_NaN(), Maximum = Minimum;
};

// Reads a field from the text of start values. To support another type, add an overload; for
// colours it is in graphics/color_field.h.
void ReadStartValue(std::string_view text, int& field);
void ReadStartValue(std::string_view text, int64_t& field);
void ReadStartValue(std::string_view text, float& field);
void ReadStartValue(std::string_view text, double& field);
void ReadStartValue(std::string_view text, bool& field);
void ReadStartValue(std::string_view text, std::string& field);
void ReadStartValue(std::string_view text, RectF& field);

// The part of InterfaceBase that does not depend on the class.
class InterfaceObject {
  public:
    using Accessor = MorvoFrameworkFieldAccessor;

    InterfaceObject() = default;
    virtual ~InterfaceObject() = default;
    InterfaceObject(const InterfaceObject&) = delete;

    void OnCreate();                    // reads the start values, then calls Init
    void Start() { InitField(false); }  // passes on the values of the remaining fields
    std::vector<Accessor> GetFieldAccessor();
    const std::string& Parent() const { return parent_; }  // the object that owns it

    // Reads a text of the content, "SerializedObjects/NAME". Null: there is none.
    static inline std::function<std::optional<std::string>(const std::string& path)> readText;

  protected:
    // ---- For the constructor. The text of start values can set a field by its name. The value is
    // then passed to the property with the same name, but with a capital letter and without "_".
    template <class T>
    void Field(std::string name, T* field, std::optional<MorvoFrameworkFieldAttribute> mark = {}) {
        fields_.push_back({std::move(name), std::move(mark),
                           [field](std::string_view text) { ReadStartValue(text, *field); },
                           [field] { return std::any(*field); }});
    }
    void Property(std::string name, std::function<void(const std::any&)> set);

    virtual void OnInitFieldAccessor() {}  // for fields without a property
    void Add(std::string fieldName, std::function<std::any()> get,
             std::function<void(const std::any&)> set);
    virtual void Init() { InitField(true); }
    void InitField(bool onCreate);

    static bool Exists(const std::string& name);
    static InterfaceObject* Find(const std::string& name);
    static InterfaceObject& Keep(const std::string& name, const std::string& fullName,
                                 std::unique_ptr<InterfaceObject> object);
    static std::string FullName(const std::type_info& type);
    static std::string NameOf(const std::string& fullName);

  private:
    struct OwnField {
        std::string name;
        std::optional<MorvoFrameworkFieldAttribute> mark;
        std::function<void(std::string_view)> read;
        std::function<std::any()> get;
    };
    void ReadStartValues();
    void ReadLine(std::string_view line);

    std::string name_, parent_;
    bool initialized_ = false;
    std::vector<OwnField> fields_;
    std::map<std::string, std::function<void(const std::any&)>> properties_;
    std::vector<Accessor> fieldAccessors_;
};

// An object of which there is one, found by the name of its class; "Tower" for MorvoTowerInterface.
// Its fields can get their first values from a text of the content, in lines "speed_ = 12".
//
//     class MorvoTowerInterface : public InterfaceBase<MorvoTowerInterface> { … };
//     MorvoTowerInterface::Instantiate().Ring();
template <class T>
class InterfaceBase : public InterfaceObject {
  public:
    static std::string Name() { return NameOf(FullName(typeid(T))); }
    static bool Exist() { return Exists(Name()); }
    static T* GetInstance() { return dynamic_cast<T*>(Find(Name())); }  // null if there is none
    static T& Instantiate() {                                           // makes it if there is none
        if (T* instance = GetInstance()) return *instance;
        return static_cast<T&>(Keep(Name(), FullName(typeid(T)), std::make_unique<T>()));
    }
};

}  // namespace morvo
