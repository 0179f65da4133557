#include "graphics/graphics.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
struct Graphics::State {};
Graphics::Graphics() {}
Graphics::~Graphics() {}
Graphics* Graphics::GetCurrent() { return {}; }
void Graphics::SetCurrent(Graphics*) {}
bool Graphics::IsGUI() const { return {}; }
int Graphics::GetTargetWidth() const { return {}; }
int Graphics::GetTargetHeight() const { return {}; }
void Graphics::Init() {}
void Graphics::ResetRender() {}
void Graphics::SetColor(int32_t) {}
void Graphics::SetColor(int, int, int, int) {}
int32_t Graphics::GetColor() const { return {}; }
int32_t Graphics::GetColorOfRGB(int, int, int, int) { return {}; }
void Graphics::SetRenderMode(int, int, int) {}
void Graphics::SetRenderMode(int, int) {}
void Graphics::SetRenderMode() {}
void Graphics::PushRenderMode() {}
void Graphics::PushRenderMode(int, int, int) {}
void Graphics::PopRenderMode() {}
void Graphics::SetBlendMode(int, int32_t) {}
void Graphics::PushBlendMode(int, int32_t) {}
void Graphics::PushBlendMode(int, int, int, int, int) {}
void Graphics::PopBlendMode() {}
int Graphics::GetBlendMode() const { return {}; }
int32_t Graphics::GetBlendColor() const { return {}; }
void Graphics::SetFlipMode(int) {}
void Graphics::LinearFilter(bool) {}
bool Graphics::IsLinearFilter() const { return {}; }
void Graphics::SetOrigin(float, float) {}
int Graphics::GetOriginX() const { return {}; }
int Graphics::GetOriginY() const { return {}; }
float Graphics::GetOriginFX() const { return {}; }
float Graphics::GetOriginFY() const { return {}; }
void Graphics::PushOrigin() {}
void Graphics::PushOrigin(float, float, bool) {}
void Graphics::PopOrigin() {}
void Graphics::Scale(float) {}
float Graphics::GetScale() const { return {}; }
void Graphics::SetRenderRect(int, int, int, int) {}
void Graphics::ClearRenderRect() {}
void Graphics::PushMatrix(const Matrix&) {}
void Graphics::PopMatrix() {}
void Graphics::SetMatrix(const Matrix&) {}
std::pair<int, int> Graphics::GetAnchorPosition(int, int, int, int, int) { return {}; }
std::pair<float, float> Graphics::GetAnchorPositionF(float, float, float, float, int) { return {}; }
std::pair<float, float> Graphics::GetTransPoint(float, float) const { return {}; }
RectangleF Graphics::GetTransRect(float, float, float, float) const { return {}; }
void Graphics::SetClip(float, float, float, float) {}
void Graphics::ClipRect(float, float, float, float, bool) {}
void Graphics::PushClip() {}
void Graphics::PushClip(float, float, float, float) {}
void Graphics::PopClip() {}
void Graphics::ClearClip() {}
Rectangle Graphics::GetClip() const { return {}; }
bool Graphics::SetClipEnable(bool) { return {}; }
bool Graphics::IsClipEnable() const { return {}; }
void Graphics::PushClipEnable(bool) {}
void Graphics::PopClipEnable() {}
void Graphics::SetImageClip(float, float, float, float) {}
void Graphics::PushImageClip(float, float, float, float) {}
void Graphics::PopImageClip() {}
void Graphics::ClearImageClip() {}
void Graphics::BeginState() {}
void Graphics::EndState() {}
void Graphics::BeginGLRender(bool) {}
void Graphics::EndGLRender(bool) {}
void Graphics::FlushGLRender(bool) {}
bool Graphics::IsGLRender() const { return {}; }
void Graphics::GLClear(bool, bool, bool, int32_t) {}
MeshManager& Graphics::GetMeshManager() {
    static MeshManager x;
    return x;
}
void Graphics::SetDepth(float) {}
void Graphics::SetDepthOffset(float) {}
float Graphics::GetDepthOffset() const { return {}; }
void Graphics::PushDepthOffset(float) {}
void Graphics::PopDepthOffset() {}
void Graphics::FillRect(float, float, float, float) {}
void Graphics::FillRect(float, float, float, float, int32_t) {}
void Graphics::DrawRect(float, float, float, float) {}
void Graphics::DrawRect(float, float, float, float, int32_t) {}
void Graphics::DrawRect2(float, float, float, float) {}
void Graphics::DrawRect2(float, float, float, float, int32_t) {}
void Graphics::DrawLine(float, float, float, float, float) {}
void Graphics::DrawLine(float, float, float, float, float, int32_t) {}
void Graphics::DrawArc(float, float, float, float, float, float, float) {}
void Graphics::DrawArc2(float, float, float, float, float, float) {}
void Graphics::FillArc(float, float, float, float, float, float) {}
void Graphics::FillArc(float, float, float, float, float, float, int32_t) {}
void Graphics::FillRoundRect(float, float, float, float, float) {}
void Graphics::FillRoundRect(float, float, float, float, float, int32_t) {}
void Graphics::FillTriangle(float, float, float, float, float, float) {}
void Graphics::FillTriangle(float, float, float, float, float, float, int32_t) {}
void Graphics::ClearRect(float, float, float, float) {}
void Graphics::DrawImage(const Ref<Image>&, float, float) {}
void Graphics::DrawImage(const Ref<Image>&, float, float, int, int, int, int) {}
void Graphics::DrawScaledImage(const Ref<Image>&, float, float, float, float, int, int, int, int) {}
const Font& Graphics::GetFont() const {
    static Font x;
    return x;
}
void Graphics::SetFont(const Font&) {}
void Graphics::PushFont() {}
void Graphics::PushFont(const Font&) {}
void Graphics::PushFont(int) {}
void Graphics::PopFont() {}
int Graphics::StringWidth(std::string_view) const { return {}; }
float Graphics::StringWidthF(std::string_view) const { return {}; }
void Graphics::DrawString(std::string_view, float, float, int) {}
void Graphics::DrawString(std::string_view, float, float, int, int32_t) {}
void Graphics::DrawString(const TextFormat*, std::string_view, float, float, int) {}
void Graphics::DrawString(int64_t, float, float, int) {}
void Graphics::DrawString2(std::string_view, float, float, int) {}
void Graphics::DrawString2(std::string_view, float, float, int, int32_t) {}
void Graphics::DrawStringBold(std::string_view, float, float, int32_t, int) {}
void Graphics::DrawStringBold(const TextFormat*, std::string_view, float, float, int32_t, int) {}
void Graphics::DrawStringBold2(std::string_view, float, float, int32_t, int) {}
void Graphics::DrawText(std::string_view, float, float, float, int) {}
void Graphics::DrawTextBold(std::string_view, float, float, float, int32_t, int) {}
void Graphics::SetAutoTextLayout(bool) {}
bool Graphics::IsAutoTextLayout() { return {}; }
void Graphics::SetOutlineWidth(float) {}
void Graphics::SetOutlineQuality(int) {}
void Graphics::SetLineSpace(int) {}
int Graphics::GetLineSpace() { return {}; }
void Graphics::SetImageExpand(float) {}
}  // namespace morvo
