#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/list.h"
#include "io/secure_value.h"
#include "io/stream.h"

namespace morvo {

// A list in a property tree. Give sets a fixed length. Then loading does not change the length:
// items that are missing in the data keep their values, and additional ones are ignored. Without
// Give the list gets the length of the data.
template <class T>
class Section : public List<T> {
  public:
    Section() = default;
    Section(std::initializer_list<T> items) : List<T>(items), given_(true) {}
    Section(List<T> items) : List<T>(std::move(items)), given_(true) {}

    bool IsGiven() const { return given_ || !this->empty(); }
    void Give(size_t size) { this->resize(size), given_ = true; }

  private:
    bool given_ = false;
};

// A small tree of numbers, texts and bytes. Saves are stored in this form.
template <class Self, class Int, class Long, class Text>
struct PropertyBase {
    enum { TYPE_PRO, TYPE_INT, TYPE_LNG, TYPE_STR, TYPE_BIN, TYPE_END };

    Section<Self> pros;
    Section<Int> ints;
    Section<Long> lngs;
    Section<Text> strs;
    Section<std::optional<Bytes>> bins;

    Bytes ToByteArray() const;
    void ToByteArray(OutputStream& out) const;
    void Load(std::span<const uint8_t> data);
    void Load(InputStream& in) { Load(in, 0); }
    // The data of older saves can end after any section.
    void Load_iOS_OLD(std::span<const uint8_t> data);
    void DisposeBin();  // empties them, but keeps their number

    // ---- One section
    static int GetTypeNum() { return TYPE_END; }
    static const char* GetTypeTag(int type);  // "pro", "int", "lng", "str", "bin"
    size_t Size(int type) const;
    void Write(OutputStream& out, int type) const;
    void Read(InputStream& in, int type, int32_t size) { Read(in, type, size, 0); }

  private:
    void Load(InputStream& in, int depth);
    void Read(InputStream& in, int type, int32_t size, int depth);
};

struct Property : PropertyBase<Property, int32_t, int64_t, std::string> {
    const Property& ToProperty() const { return *this; }
};

struct SecureProperty : PropertyBase<SecureProperty, SecureInt, SecureLong, SecureString> {
    SecureProperty() = default;
    explicit SecureProperty(const Property& plain);
    Property ToProperty() const;
    Property Get() const { return ToProperty(); }
};
using XProperty = SecureProperty;

extern template struct PropertyBase<Property, int32_t, int64_t, std::string>;
extern template struct PropertyBase<SecureProperty, SecureInt, SecureLong, SecureString>;

}  // namespace morvo
