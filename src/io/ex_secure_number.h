#pragma once

#include "io/secure_value.h"

namespace morvo {

// A hidden number for code that does not know its type. If the type is known, use SecureInt and
// similar types (io/secure_value.h).
class ExSecureNumber {
  public:
    virtual ~ExSecureNumber() = default;
    int64_t GetLong() const { return value_; }
    void SetLong(int64_t value) { value_ = value; }
    std::string ToString() const { return value_.ToString(); }

  protected:
    explicit ExSecureNumber(int64_t value) : value_(value) {}

  private:
    SecureLong value_;
};

template <class T>
class ExNumber final : public ExSecureNumber {
  public:
    explicit ExNumber(T value = 0) : ExSecureNumber(value) {}
    T Get() const { return T(GetLong()); }  // cut off if it does not fit
    ExNumber& Set(T value) { return SetLong(value), *this; }
    void Add(T value) { Set(T(Get() + value)); }
    bool operator==(const ExNumber& other) const { return Get() == other.Get(); }
};
using ExByte = ExNumber<int8_t>;
using ExInt = ExNumber<int32_t>;
using ExLong = ExNumber<int64_t>;

}  // namespace morvo
