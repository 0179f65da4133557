#include "graphics/shape.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
void Shape::DrawBox(Graphics&, float, float, float, float, std::span<const int32_t>) {}
void Shape::DrawRect(Graphics&, float, float, float, float, std::span<const int32_t>) {}
void Shape::FillGradationRectV(Graphics&, int, int, int, int, int32_t, int32_t, int) {}
void Gauge::Draw(Graphics&, int, int, int, int, int32_t, int32_t, int) {}
void Gauge::Draw(Graphics&, int, int, ResourceManager&, int, int, int) {}
}  // namespace morvo
