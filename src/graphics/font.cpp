#include "graphics/font.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
Font::Font() {}
void Font::SetSize(int, bool) {}
float Font::GetOffset() const { return {}; }
int Font::StringWidth(std::string_view) const { return {}; }
int Font::StringWidth(const TextFormat*, std::string_view) const { return {}; }
float Font::StringWidthF(std::string_view) const { return {}; }
float Font::StringWidthF(const TextFormat*, std::string_view) const { return {}; }
int Font::StringWidth2(std::string_view) const { return {}; }
float Font::StringWidthF2(std::string_view) const { return {}; }
void Font::SetScale(int) {}
void Font::SetOffset(float) {}
void Font::PushLocalizeSetting(bool) {}
void Font::PopLocalizeSetting() {}
}  // namespace morvo
