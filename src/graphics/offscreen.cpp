#include "graphics/offscreen.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
struct Offscreen::State {};
Ref<Offscreen> Offscreen::CreateOffscreen(RenderMethod, RenderMethod, GetLayoutMethod, int, int) {
    return {};
}
void Offscreen::Render(const Ref<Image>&, const RenderMethod&) {}
void Offscreen::RenderAll() {}
void Offscreen::DisposeAll() {}
bool Offscreen::IsRendering() { return {}; }
Offscreen::~Offscreen() {}
void Offscreen::Render() {}
void Offscreen::RenderStatics() {}
void Offscreen::SetStaticsTransform(float, float, float, float, float) {}
void Offscreen::SetDynamicsTransform(float, float, float, float, float) {}
void Offscreen::Clear(int32_t) {}
void Offscreen::Clear(int, int, int, int) {}
void Offscreen::SetBlur(bool) {}
void Offscreen::SetBlur(float, int) {}
bool Offscreen::GetBlur() const { return {}; }
void Offscreen::Dispose() {}
const Ref<class Image>& Offscreen::GetImage() const {
    static Ref<class Image> x;
    return x;
}
bool Offscreen::IsEmpty() const { return {}; }
int Offscreen::GetWidth() const { return {}; }
int Offscreen::GetHeight() const { return {}; }
Offscreen::Offscreen() {}
}  // namespace morvo
