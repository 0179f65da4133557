#pragma once

// The templates of stream_util.h. They write and read each type in its own way.
namespace morvo::StreamUtil {

namespace Detail {

template <class T, template <class...> class Template>
inline constexpr bool isA = false;
template <template <class...> class Template, class... Args>
inline constexpr bool isA<Template<Args...>, Template> = true;

template <class T>
inline constexpr bool isArray = isA<T, std::vector> || isA<T, List>;
template <class T>
inline constexpr bool isNullable =
    isA<T, std::optional> || isA<T, std::shared_ptr> || isA<T, std::unique_ptr>;

template <class T>
struct Inner {
    using Type = void;
};
template <class T>
struct Inner<std::optional<T>> {
    using Type = T;
};
template <class T>
struct Inner<std::shared_ptr<T>> {
    using Type = T;
};
template <class T>
struct Inner<std::unique_ptr<T>> {
    using Type = T;
};
template <class T>
using InnerOf = typename Inner<T>::Type;

template <class T>
inline constexpr bool isText = std::is_same_v<T, std::string> || std::is_same_v<T, SecureString>;

// Calls `visit` for each number of a point or an area, in the order in which they are saved.
template <class T, class Visit>
constexpr void VisitNumbers(T& value, Visit visit) {
    using Value = std::remove_const_t<T>;
    if constexpr (std::is_same_v<Value, Rect> || std::is_same_v<Value, RectF>)
        visit(value.x), visit(value.y), visit(value.width), visit(value.height);
    else if constexpr (isA<Value, BasicSize>)
        visit(value.width), visit(value.height);
    else if constexpr (isA<Value, BasicPoint>)
        visit(value.x), visit(value.y), visit(value.h);
    else if constexpr (std::is_same_v<Value, Vector3>)
        visit(value.x), visit(value.y), visit(value.z);
    else if constexpr (isA<Value, BasicCircle>)
        VisitNumbers(value.position, visit), visit(value.radius);
    else if constexpr (isA<Value, BasicCylinder>)
        VisitNumbers(value.circle, visit), visit(value.height);
    else
        visit(value.x), visit(value.y);
}
template <class T>
inline constexpr bool isGeometry =
    isA<T, BasicPoint> || isA<T, BasicSize> || isA<T, BasicCircle> || isA<T, BasicCylinder> ||
    isA<T, Vector2D> || std::is_same_v<T, Vector3> || std::is_same_v<T, Rect> ||
    std::is_same_v<T, RectF>;

template <class T>
inline constexpr bool unsupported = false;

// The smallest number of bytes for an item. Used to check the length of a list.
template <class T>
constexpr size_t SmallestSize() {
    if constexpr (std::is_arithmetic_v<T>) return sizeof(T);
    return 1;
}

}  // namespace Detail

template <class T>
void Write(OutputStream& out, const T& value) {
    using namespace Detail;
    if constexpr (std::is_arithmetic_v<T>) {
        out.Put(value);
    } else if constexpr (std::is_enum_v<T>) {
        out.Put(int32_t(value));
    } else if constexpr (isA<T, SecureNumber>) {
        out.Put(value.Get());
    } else if constexpr (std::is_same_v<T, SecureString>) {
        WriteString(out, value.Get());
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        WriteString(out, value);
    } else if constexpr (isText<InnerOf<T>>) {
        WriteNullableString(out, value);
    } else if constexpr (isGeometry<T>) {
        VisitNumbers(value, [&](auto number) { out.Put(number); });
    } else if constexpr (isArray<T>) {
        WriteBoolean(out, true);
        WriteArray(out, value, 4);
    } else if constexpr (isNullable<T> && isArray<InnerOf<T>>) {
        WriteBoolean(out, bool(value));
        if (value) WriteArray(out, *value, 4);
    } else if constexpr (isNullable<T>) {
        static_assert(Serializable<InnerOf<T>>, "only records can be missing");
        WriteBoolean(out, bool(value));
        if (value) value->Serialize(out);
    } else if constexpr (Serializable<T>) {
        WriteBoolean(out, true);
        value.Serialize(out);
    } else {
        static_assert(unsupported<T>, "this type has no encoding");
    }
}

template <class T>
T Read(InputStream& in) {
    using namespace Detail;
    if constexpr (std::is_arithmetic_v<T>) {
        return in.Get<T>();
    } else if constexpr (std::is_enum_v<T>) {
        return T(ReadInt(in));
    } else if constexpr (isA<T, SecureNumber>) {
        return T(in.Get<typename T::Value>());
    } else if constexpr (isText<T>) {
        return T(ReadString(in));
    } else if constexpr (isText<InnerOf<T>>) {
        return T(ReadNullableString(in));
    } else if constexpr (isGeometry<T>) {
        T value;
        VisitNumbers(value, [&](auto& number) {
            number = in.Get<std::remove_reference_t<decltype(number)>>();
        });
        return value;
    } else if constexpr (isArray<T>) {
        return ReadBoolean(in) ? ReadArray<T>(in, 4) : T();
    } else if constexpr (isNullable<T> && isArray<InnerOf<T>>) {
        return ReadBoolean(in) ? ReadArray<T>(in, 4) : T();
    } else if constexpr (isNullable<T>) {
        T value{};
        if (!ReadBoolean(in)) return value;
        if constexpr (isA<T, std::optional>)
            value.emplace();
        else
            value = T(new InnerOf<T>());
        value->Deserialize(in);
        return value;
    } else if constexpr (Serializable<T>) {
        T value;
        if (ReadBoolean(in)) value.Deserialize(in);
        return value;
    } else {
        static_assert(unsupported<T>, "this type has no encoding");
    }
}

template <class Array>
void WriteArray(OutputStream& out, const Array& array, int lengthBytes) {
    if constexpr (Detail::isNullable<Array>) {
        if (array)
            WriteArray(out, *array, lengthBytes);
        else
            WriteLength(out, -1, lengthBytes);
    } else {
        WriteLength(out, int64_t(array.size()), lengthBytes);
        for (const typename Array::value_type& item : array) {
            using Item = typename Array::value_type;
            if constexpr (Detail::isArray<Item> || Detail::isArray<Detail::InnerOf<Item>>)
                WriteArray(out, item, lengthBytes);
            else
                Write(out, item);
        }
    }
}

template <class Array>
Array ReadArray(InputStream& in, int lengthBytes) {
    if (in.Available() == 0) return {};
    if constexpr (Detail::isNullable<Array>) {
        size_t start = in.Position();
        if (ReadLength(in, lengthBytes) == -1) return {};
        in.Seek(start);
        return ReadArray<Detail::InnerOf<Array>>(in, lengthBytes);
    } else {
        using Item = typename Array::value_type;
        Array array;
        int64_t length = ReadLength(in, lengthBytes);
        if (length == -1) return array;
        size_t count = in.CheckCount(length, Detail::SmallestSize<Item>());
        if constexpr (std::is_arithmetic_v<Item>) array.reserve(count);
        for (size_t i = 0; i < count; i++) {
            if constexpr (Detail::isArray<Item> || Detail::isArray<Detail::InnerOf<Item>>)
                array.push_back(ReadArray<Item>(in, lengthBytes));
            else
                array.push_back(Read<Item>(in));
        }
        return array;
    }
}

template <class Array>
void ReadArrayInto(InputStream& in, Array& array, int lengthBytes) {
    auto read = ReadArray<Array>(in, lengthBytes);
    std::move(read.begin(), read.begin() + long(std::min(read.size(), array.size())),
              array.begin());
}

}  // namespace morvo::StreamUtil
