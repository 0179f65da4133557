#include "graphics/image.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
struct Image::State {};
Ref<Image> Image::Create(std::vector<uint8_t>, Format, Filter) { return {}; }
Ref<Image> Image::Load(std::span<const uint8_t>, Format, Filter) { return {}; }
Ref<Image> Image::CreateImage(int, int, Format, Filter) { return {}; }
Image::Image() {}
Image::~Image() {}
int Image::GetWidth() const { return {}; }
int Image::GetHeight() const { return {}; }
const std::string& Image::GetName() const {
    static std::string x;
    return x;
}
void Image::SetName(std::string) {}
void Image::Use() {}
void Image::Unuse() {}
void Image::Dispose() {}
bool Image::IsDisposed() const { return {}; }
void Image::SetExpiration(bool, int) {}
void Image::UnuseExpirationImages() {}
void Image::SetSourceImageValidateFrames(int) {}
void Image::SetSourceImageMaxCount(int) {}
void Image::SetSourceImageMaxPixels(int) {}
std::vector<int32_t> Image::GetARGBPixels(int, int, int, int) { return {}; }
void Image::SetARGBPixels(int, int, int, int, std::span<const int32_t>) {}
int32_t Image::GetARGBPixel(int, int) { return {}; }
void Image::Clear(int32_t) {}
void Image::Resize(int, int) {}
void Image::Resize(int, int, int, int, int, int) {}
std::vector<uint8_t> Image::EncodeToPNG() { return {}; }
}  // namespace morvo
