#pragma once

#include <functional>
#include <memory>

#include "graphics/image.h"

namespace morvo {

class Graphics;

// A picture that the game draws itself: a moving layer drawn anew each frame, merged by depth with
// a static layer that is kept until RenderStatics draws it again.
class Offscreen : public std::enable_shared_from_this<Offscreen> {
  public:
    struct Layout {
        int width = 0, height = 0;
        Image::Format format = Image::Format::Default;
        Image::Filter filter = Image::Filter::Default;
    };
    // The moving layer answers false to keep the previous picture.
    using RenderMethod = std::function<bool(Graphics&, Offscreen&)>;
    using GetLayoutMethod = std::function<Layout()>;

    static Ref<Offscreen> CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int order = 0, int density = 1);
    // Draws once into the picture.
    static void Render(const Ref<Image>& image, const RenderMethod& render);
    static void RenderAll();  // by order; the application calls it before each repaint
    static void DisposeAll();
    static bool IsRendering() { return rendering_; }

    ~Offscreen();

    void Render();
    void RenderStatics();
    // Scales, then moves what a layer shows, without drawing it again.
    void SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void Clear(int32_t color);  // inside a render method: what the layers are drawn on
    void Clear(int r, int g, int b, int a);
    // Blurs the picture once more after each repaint, but stops three repaints after it changed.
    void SetBlur(bool on);
    void SetBlur(float spread, int iterations);
    bool GetBlur() const;
    void Dispose();

    // The picture; another one after each change of size, so fetch it for every draw.
    const Ref<morvo::Image>& GetImage() const;
    bool IsEmpty() const;
    int GetWidth() const { return GetImage() ? GetImage()->GetWidth() : 0; }
    int GetHeight() const { return GetImage() ? GetImage()->GetHeight() : 0; }

  private:
    struct State;
    struct Painting;

    Offscreen();
    bool Resize(const Layout& layout);

    static bool rendering_;
    std::unique_ptr<State> state_;
};

}  // namespace morvo
