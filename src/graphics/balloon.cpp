#include "graphics/balloon.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
Balloon::Balloon(std::string_view, int32_t) {}
void Balloon::SetText(std::string_view) {}
void Balloon::SetSpace(int, int, int, int, BalloonRender) {}
void Balloon::Draw(Graphics&, float, float) {}
}  // namespace morvo
