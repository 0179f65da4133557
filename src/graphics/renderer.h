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

// Shared by all drawing contexts: the graphics processor and its textures.
class Renderer {
  public:
    static void Init(Gpu& gpu);  // call it before anything is drawn
    static void Shutdown();
    static Renderer& Get();
    static int64_t Now();  // milliseconds; never goes back
    static bool IsReady();

    explicit Renderer(Gpu& gpu) : gpu(gpu), pages(gpu) {}

    struct Glyph {
        const TextureRegion* region;  // null for a space
        int left, top, advance;
    };
    // With `edge` the letter is one pixel larger on every side.
    const Glyph& GetGlyph(const PixelFont& font, char32_t character, bool edge);

    void Send(Gpu::Texture target, const DrawBuffer& buffer);
    void EndFrame();  // call it after each repaint

    Gpu& gpu;
    TexturePages pages;
    int frame = 0;                 // number of repaints
    int drawCalls = 0, quads = 0;  // of the last complete frame
    std::string fault;             // the last drawing error, for instance a missing picture

  private:
    struct OwnedGlyph : Glyph {
        std::shared_ptr<TextureRegion> owner;
    };
    std::unordered_map<uint64_t, OwnedGlyph> glyphs_;
    DrawBuffer window_;           // the contents of the window …
    uint64_t windowChanges_ = 0;  // … and Gpu::changes at that time
    int frameDrawCalls_ = 0, frameQuads_ = 0;
};

// Logs an error, but each one only once.
void ReportOnce(std::string_view fault);

}  // namespace morvo
