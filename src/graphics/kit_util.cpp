/*
 * Saves the screen as a PNG file and converts between pictures and file data, with the host's GPU
 * as the source of the screen's pixels.
 */
#include "graphics/kit_util.h"

#include "base/deref.h"
#include "base/safe_file.h"
#include "graphics/image.h"
#include "host/gpu.h"
#include "host/host.h"
#include "host/png.h"

namespace morvo {

void KitUtil::CaptureScreenshot(const std::filesystem::path& path) {
    Size size = Host::Get().ScreenSize();
    Pixels pixels{size.width, size.height, std::vector<uint32_t>(size_t(size.width * size.height))};
    Deref(Host::Get().GetGpu()).ReadPixels(0, 0, 0, size.width, size.height, pixels.data.data());
    for (uint32_t& pixel : pixels.data) pixel |= 0xFF000000;  // a window ignores alpha
    WriteFileSafely(path, EncodePng(pixels));
}

std::vector<uint8_t> KitUtil::EncodeToPNG(Image& image) { return image.EncodeToPNG(); }

bool KitUtil::LoadImage(Ref<Image>& image, std::span<const uint8_t> data) {
    // Load throws before the assignment, so after a failure the caller's image is unchanged.
    // Exceptions other than runtime_error are passed on.
    try {
        image = Image::Load(data);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}

}  // namespace morvo
