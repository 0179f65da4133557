/*
 * Holds the one Renderer and does the shared work of drawing. GetGlyph draws a letter at its first
 * use and later answers from its map. Send passes buffers on and counts their batches and quads;
 * EndFrame publishes these counts and prepares the next repaint. Init has to come first, since Get
 * throws without a renderer.
 */
#include "graphics/renderer.h"

#include <stdexcept>
#include <string>
#include <unordered_set>

#include "base/log.h"
#include "graphics/font.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "host/host.h"
#include "host/pixel_font.h"
#include "language/language.h"

namespace morvo {

namespace {
std::unique_ptr<Renderer> renderer;
}

void Renderer::Init(Gpu& gpu) {
    renderer = std::make_unique<Renderer>(gpu);
    Language::onChange = [] {
        Font::SetScale(Language::GetFontScale());
        TextLayout::ClearCache();
    };
    // The callback may run after Shutdown, when Get would throw, so it asks IsReady first.
    Host::Get().AddExpectation(
        "clean", [](const std::string&) { return IsReady() ? Get().fault : std::string(); });
}
void Renderer::Shutdown() { renderer.reset(); }
bool Renderer::IsReady() { return renderer != nullptr; }
Renderer& Renderer::Get() {
    if (!renderer) throw std::logic_error("drawing before Renderer::Init");
    return *renderer;
}

int64_t Renderer::Now() { return Host::Get().ElapsedMs(); }

// The key has the character in bits 0 to 20, enough for 0x10FFFF, the edge in bit 21 and the
// address above: 'A' with an edge gives 0x200041 in the low 22 bits. References stay valid when
// the map grows, because unordered_map does not move its elements.
const Renderer::Glyph& Renderer::GetGlyph(const PixelFont& font, char32_t character, bool edge) {
    // There are only few fonts, and they are never destroyed. So their addresses identify them.
    uint64_t key =
        uint64_t(reinterpret_cast<uintptr_t>(&font)) << 22 | uint64_t(edge) << 21 | character;
    auto [entry, isNew] = glyphs_.try_emplace(key);
    OwnedGlyph& glyph = entry->second;
    if (!isNew) return glyph;

    const PixelFont::Glyph& drawn = font.Find(character);
    int grow = edge ? 1 : 0, width = drawn.width + 2 * grow, height = drawn.height + 2 * grow;
    glyph.left = drawn.left - grow;
    glyph.top = drawn.top - grow;
    // The advance does not grow with the edge, so text with and without it lines up.
    glyph.advance = drawn.advance;
    glyph.region = nullptr;
    if (!drawn.width || !drawn.height) return glyph;

    // Clear pixels are white too, so mixing neighbours changes only the opacity.
    std::vector<uint32_t> pixels(size_t(width) * height, 0x00FFFFFF);
    // Rows fill whole bytes, with the highest bit on the left: a width of 9 needs 2 bytes. With an
    // edge, each set bit paints 3 x 3 pixels around its place.
    int stride = (drawn.width + 7) / 8;
    for (int y = 0; y < drawn.height; y++)
        for (int x = 0; x < drawn.width; x++)
            if (drawn.rows[y * stride + x / 8] >> (7 - x % 8) & 1)
                for (int dy = 0; dy <= 2 * grow; dy++)
                    for (int dx = 0; dx <= 2 * grow; dx++)
                        pixels[size_t(y + dy) * width + x + dx] = 0xFFFFFFFF;
    glyph.owner = pages.Place(width, height, pixels.data());
    glyph.region = glyph.owner.get();
    return glyph;
}

void Renderer::Send(Gpu::Texture target, const DrawBuffer& buffer) {
    if (buffer.batches.empty()) return;
    frameDrawCalls_ += int(buffer.batches.size());
    frameQuads_ += int(buffer.vertices.size() / 4);
    // If the window would look the same, for instance with an open menu, nothing is drawn.
    if (target == 0 && gpu.changes == windowChanges_ && buffer == window_) return;
    gpu.SetTarget(target);
    gpu.Draw(buffer.vertices, buffer.batches);
    if (target != 0) return;
    window_ = buffer;
    // Read after drawing, so a change counted during the drawing itself does not make the next
    // equal buffer look new.
    windowChanges_ = gpu.changes;
}

void Renderer::EndFrame() {
    drawCalls = std::exchange(frameDrawCalls_, 0);
    quads = std::exchange(frameQuads_, 0);
    // Still sees the number of the finished repaint; CreateWaitingImages sees the next one.
    Image::UnuseExpirationImages();
    frame++;
    Image::CreateWaitingImages();
    ResourceManager::CloseJarCache();
    pages.Recycle();
}

void ReportOnce(std::string_view fault) {
    static std::unordered_set<std::string> known;
    // A text with a changing part, such as a number, is logged once for each variant.
    if (known.emplace(fault).second) Log::Error(fault);
}

}  // namespace morvo
