#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "graphics/quad_list.h"
#include "graphics/texture_pages.h"

namespace morvo {

class PixelFont;

// What all drawing contexts share: the graphics processor and its textures.
class Renderer {
  public:
    static void Init(Gpu& gpu);  // before anything is drawn
    static void Shutdown();
    static Renderer& Get();
    static int64_t Now();  // milliseconds of a clock that never goes back
    static bool IsReady();

    explicit Renderer(Gpu& gpu) : gpu(gpu), pages(gpu) {}

    struct Glyph {
        const TextureRegion* region;  // null for a blank
        int left, top, advance;
    };
    // `edge` asks for the letter grown by one pixel on every side.
    const Glyph& GetGlyph(const PixelFont& font, char32_t character, bool edge);

    void Send(Gpu::Texture target, const DrawBuffer& buffer);
    void EndFrame();  // after each repaint

    Gpu& gpu;
    TexturePages pages;
    int frame = 0;                 // counts repaints
    int drawCalls = 0, quads = 0;  // of the last whole frame
    std::string fault;  // the last thing drawn that no player should see, such as a missing picture

  private:
    struct OwnedGlyph : Glyph {
        std::shared_ptr<TextureRegion> owner;
    };
    std::unordered_map<uint64_t, OwnedGlyph> glyphs_;
    DrawBuffer window_;           // what stands in the window …
    uint64_t windowChanges_ = 0;  // … and Gpu::changes when it was drawn
    int frameDrawCalls_ = 0, frameQuads_ = 0;
};

// Writes a fault to the log, but only once.
void ReportOnce(std::string_view fault);

}  // namespace morvo
