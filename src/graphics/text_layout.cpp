#include "graphics/text_layout.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
struct TextLayout::State {};
TextLayout::TextLayout() {}
TextLayout::TextLayout(bool, bool) {}
TextLayout::~TextLayout() {}
void TextLayout::SetSize(float, float) {}
void TextLayout::SetFont(const Font&) {}
void TextLayout::SetFontSize(int) {}
void TextLayout::SetColor(int32_t) {}
void TextLayout::SetAnchor(int) {}
void TextLayout::SetLineSpace(int) {}
void TextLayout::SetText(std::string_view) {}
const std::string& TextLayout::GetText() const {
    static std::string x;
    return x;
}
int TextLayout::GetHeight() const { return {}; }
int TextLayout::GetTextWidth() const { return {}; }
int TextLayout::GetLineHeight() const { return {}; }
void TextLayout::SetSpeed(int) {}
int TextLayout::GetSpeed() const { return {}; }
void TextLayout::Frame() {}
void TextLayout::Flush() {}
void TextLayout::Reset() {}
bool TextLayout::IsEnd() const { return {}; }
void TextLayout::Draw(Graphics&, float, float, int) {}
void TextLayout::Dispose() {}
void TextLayout::Draw(Graphics&, std::string_view, float, float, int32_t, int) {}
void TextLayout::Draw(Graphics&, std::string_view, float, float, float, float, int32_t, int, int) {}
void TextLayout::Draw(const TextFormat*, Graphics&, std::string_view, float, float, float, float,
                      int32_t, int, int) {}
int TextLayout::StringWidth(const Font&, std::string_view) { return {}; }
void TextLayout::ClearCache() {}
void TextLayout::AddPictograph(const std::string&, const Ref<Seb>&, int, int, int, int, int) {}
void TextLayout::ClearPictographs() {}
void TextLayout::SetReplaceWord(const std::string&, const std::string&) {}
std::string TextLayout::RemoveTag(std::string_view) { return {}; }
void TextLayout::SetRenderRectVisible(bool) {}
bool TextLayout::GetRenderRectVisible() { return {}; }
}  // namespace morvo
