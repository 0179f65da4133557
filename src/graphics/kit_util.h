#pragma once

#include <filesystem>
#include <span>
#include <vector>

#include "base/ref.h"

namespace morvo {

class Image;

// Functions for picture files. Other functions with this name are in base/extensions.h.
namespace KitUtil {

void CaptureScreenshot(const std::filesystem::path& path);  // the last painted screen
std::vector<uint8_t> EncodeToPNG(Image& image);
bool LoadImage(Ref<Image>& image, std::span<const uint8_t> data);  // false: it is damaged

}  // namespace KitUtil

}  // namespace morvo
