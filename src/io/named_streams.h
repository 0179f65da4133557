#pragma once

#include "base/kit_location.h"
#include "base/list.h"
#include "base/ref.h"
#include "io/stream_util.h"

// The functions Write and Read of stream_util.h, with a separate name for each type.
namespace morvo::StreamUtil {

inline void WriteVector3D(OutputStream& out, const Vector3& value) { Write(out, value); }
inline void WritePoint(OutputStream& out, const Point& value) { Write(out, value); }
inline void WritePointF(OutputStream& out, const PointF& value) { Write(out, value); }
inline void WriteLocation(OutputStream& out, const Type::Location& value) {
    Write<Point>(out, value);
}
inline void WriteCircle(OutputStream& out, const Circle& value) { Write(out, value); }
inline void WriteCircleF(OutputStream& out, const CircleF& value) { Write(out, value); }
inline void WriteCylinder(OutputStream& out, const Cylinder& value) { Write(out, value); }
inline void WriteCylinderF(OutputStream& out, const CylinderF& value) { Write(out, value); }
inline void WriteRect(OutputStream& out, const Rect& value) { Write(out, value); }
inline void WriteRectF(OutputStream& out, const RectF& value) { Write(out, value); }
inline void WriteSize(OutputStream& out, const Size& value) { Write(out, value); }
inline void WriteSizeF(OutputStream& out, const SizeF& value) { Write(out, value); }

inline Vector3 ReadVector3D(InputStream& in) { return Read<Vector3>(in); }
inline Point ReadPoint(InputStream& in) { return Read<Point>(in); }
inline PointF ReadPointF(InputStream& in) { return Read<PointF>(in); }
inline Type::Location ReadLocation(InputStream& in) { return Read<Point>(in); }
inline Circle ReadCircle(InputStream& in) { return Read<Circle>(in); }
inline CircleF ReadCircleF(InputStream& in) { return Read<CircleF>(in); }
inline Cylinder ReadCylinder(InputStream& in) { return Read<Cylinder>(in); }
inline CylinderF ReadCylinderF(InputStream& in) { return Read<CylinderF>(in); }
inline Rect ReadRect(InputStream& in) { return Read<Rect>(in); }
inline RectF ReadRectF(InputStream& in) { return Read<RectF>(in); }
inline Size ReadSize(InputStream& in) { return Read<Size>(in); }
inline SizeF ReadSizeF(InputStream& in) { return Read<SizeF>(in); }

// Numbers in old saves from another type of phone: integers that count ten-thousandths.
inline float ReadFloat_iOS_OLD(InputStream& in) { return float(ReadInt(in) / 10000.0); }
inline Vector3 ReadVector3D_iOS_OLD(InputStream& in) {
    float x = ReadFloat_iOS_OLD(in), y = ReadFloat_iOS_OLD(in), z = ReadFloat_iOS_OLD(in);
    return {x, y, z};
}

// ---- Records after a mark that tells whether there is one
template <Serializable T>
void WriteObject(OutputStream& out, const T* object) {
    WriteBoolean(out, object != nullptr);
    if (object) object->Serialize(out);
}
template <Serializable T>
Ref<T> ReadObject(InputStream& in) {
    return Read<Ref<T>>(in);
}
// Reads into an existing object. Null: according to the data there is none. At the end of the data
// the object is not changed.
template <Serializable T>
T* ReadObject(InputStream& in, T& object) {
    if (in.Available() == 0) return &object;
    if (!ReadBoolean(in)) return nullptr;
    object.Deserialize(in);
    return &object;
}

// These lists have the opposite mark: 0 means that there is a list.
inline void WriteDoubleIntArray(OutputStream& out, const std::optional<List<List<int>>>& rows) {
    WriteBoolean(out, !rows);
    if (rows) WriteArray(out, *rows);
}

}  // namespace morvo::StreamUtil
