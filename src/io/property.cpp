/*
 * Writes a property tree as bytes and loads it again. The data starts with the number of sections,
 * and each section has its type, its number of items and then the items; a child tree is an item
 * with its length in front. Saving goes through the types in the order of the enum, while loading
 * follows the types named in the data. The plain and the secure tree share this code and the
 * format, and can be converted into each other.
 */
#include "io/property.h"

#include "base/errors.h"
#include "io/stream_util.h"

namespace morvo {
namespace {

// Each level of children is one more recursive call, so this limits the use of the stack. The root
// has depth 0, so 32 levels below it can be loaded.
constexpr int kMaxDepth = 32;

template <class Item, class Section, class ReadItem>
void Fill(Section& section, int32_t size, InputStream& in, ReadItem read) {
    size_t count = in.CheckCount(size, 4);
    // Give also marks the section, so the length from the first load stays fixed for later loads
    // into the same object.
    if (!section.IsGiven()) section.Give(count);
    for (size_t i = 0; i < count; i++) {
        // Items beyond the section are read as well, otherwise the next section would start in the
        // middle of them.
        Item item = read();
        if (i < section.size()) section[i] = std::move(item);
    }
}

}  // namespace

template <class Self, class Int, class Long, class Text>
Bytes PropertyBase<Self, Int, Long, Text>::ToByteArray() const {
    OutputStream out;
    ToByteArray(out);
    return std::move(out).ToByteArray();
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::ToByteArray(OutputStream& out) const {
    // An empty tree takes 44 bytes: 4 for this number and 8 for each of the five sections.
    StreamUtil::WriteInt(out, TYPE_END);
    for (int type = 0; type < TYPE_END; type++) {
        StreamUtil::WriteInt(out, type);
        StreamUtil::WriteInt(out, int32_t(Size(type)));
        Write(out, type);
    }
}

template <class Self, class Int, class Long, class Text>
size_t PropertyBase<Self, Int, Long, Text>::Size(int type) const {
    size_t sizes[] = {pros.size(), ints.size(), lngs.size(), strs.size(), bins.size()};
    return type >= 0 && type < TYPE_END ? sizes[type] : 0;
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::Write(OutputStream& out, int type) const {
    using namespace StreamUtil;
    switch (type) {
        case TYPE_PRO:
            for (const Self& child : pros) WriteBytes(out, child.ToByteArray());
            break;
        case TYPE_INT:
            for (const Int& value : ints) WriteInt(out, value);
            break;
        case TYPE_LNG:
            for (const Long& value : lngs) WriteLong(out, value);
            break;
        case TYPE_STR:
            for (const Text& text : strs) WriteString(out, std::string(text));
            break;
        case TYPE_BIN: {
            size_t size = 0;
            // A null item still takes 4 bytes: one item of 10 bytes and a null need 14 + 4 = 18.
            for (const std::optional<Bytes>& bytes : bins)
                size += sizeof(int32_t) + (bytes ? bytes->size() : 0);
            out.Reserve(size);
            for (const std::optional<Bytes>& bytes : bins) WriteNullableBytes(out, bytes);
            break;
        }
    }
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::Load(std::span<const uint8_t> data) {
    InputStream in(data);
    Load(in, 0);
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::Load_iOS_OLD(std::span<const uint8_t> data) {
    InputStream in(data);
    // This tolerance applies to the top level only. Children go through Load, which expects all
    // the sections they announce.
    for (int32_t left = StreamUtil::ReadInt(in); left > 0 && in.Available() > 0; left--) {
        int32_t type = StreamUtil::ReadInt(in), size = StreamUtil::ReadInt(in);
        Read(in, type, size);
    }
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::Load(InputStream& in, int depth) {
    if (depth > kMaxDepth) throw IllegalFileException("a save is nested too deeply");
    for (int32_t sections = StreamUtil::ReadInt(in); sections > 0; sections--) {
        int32_t type = StreamUtil::ReadInt(in), size = StreamUtil::ReadInt(in);
        Read(in, type, size, depth);
    }
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::Read(InputStream& in, int type, int32_t size, int depth) {
    switch (type) {
        case TYPE_PRO: {
            size_t count = in.CheckCount(size, 4);
            if (!pros.IsGiven()) pros.Give(count);
            for (size_t i = 0; i < count; i++) {
                // The child gets a stream of exactly its own length, so the next child is found
                // even if this one leaves bytes unread.
                InputStream child(in.Take(in.CheckCount(StreamUtil::ReadInt(in))));
                Self dropped;
                (i < pros.size() ? pros[i] : dropped).Load(child, depth + 1);
            }
            break;
        }
        case TYPE_INT:
            Fill<Int>(ints, size, in, [&] { return StreamUtil::ReadInt(in); });
            break;
        case TYPE_LNG:
            Fill<Long>(lngs, size, in, [&] { return StreamUtil::ReadLong(in); });
            break;
        case TYPE_STR:
            Fill<Text>(strs, size, in, [&] { return StreamUtil::ReadString(in); });
            break;
        case TYPE_BIN:
            Fill<std::optional<Bytes>>(bins, size, in,
                                       [&] { return StreamUtil::ReadNullableBytes(in); });
            break;
    }
}

template <class Self, class Int, class Long, class Text>
void PropertyBase<Self, Int, Long, Text>::DisposeBin() {
    // Null items become empty ones, too.
    for (auto& bytes : bins) bytes = Bytes();
}

template <class Self, class Int, class Long, class Text>
const char* PropertyBase<Self, Int, Long, Text>::GetTypeTag(int type) {
    constexpr const char* tags[] = {"pro", "int", "lng", "str", "bin"};
    return type >= 0 && type < TYPE_END ? tags[type] : nullptr;
}

// The member functions are defined here and not in the header, so another combination of types
// needs its own line here.
template struct PropertyBase<Property, int32_t, int64_t, std::string>;
template struct PropertyBase<SecureProperty, SecureInt, SecureLong, SecureString>;

namespace {

template <class To, class From>
void Copy(const From& from, To& to) {
    // A section that isn't given is empty, and its copy can still take its length from loaded
    // data.
    if (from.IsGiven()) to.Give(from.size());
    for (size_t i = 0; i < from.size(); i++) to[i] = typename To::value_type(from[i]);
}

}  // namespace

SecureProperty::SecureProperty(const Property& plain) {
    Copy(plain.pros, pros);
    Copy(plain.ints, ints);
    Copy(plain.lngs, lngs);
    Copy(plain.strs, strs);
    bins = plain.bins;
}

Property SecureProperty::ToProperty() const {
    Property plain;
    if (pros.IsGiven()) plain.pros.Give(pros.size());
    // Property has no constructor from a SecureProperty, so the children are converted by
    // recursion instead of by Copy.
    for (size_t i = 0; i < pros.size(); i++) plain.pros[i] = pros[i].ToProperty();
    Copy(ints, plain.ints);
    Copy(lngs, plain.lngs);
    Copy(strs, plain.strs);
    plain.bins = bins;
    return plain;
}

}  // namespace morvo
