#pragma once

#include <functional>
#include <memory>

#include "graphics/image.h"

namespace morvo {

class Graphics;

// A picture that the game draws itself. It has a dynamic layer, which is drawn in each frame, and a
// static layer, which is reused until RenderStatics draws it again. Both are merged by depth.
class Offscreen : public std::enable_shared_from_this<Offscreen> {
  public:
    struct Layout {
        int width = 0, height = 0;
        Image::Format format = Image::Format::Default;
        Image::Filter filter = Image::Filter::Bilinear;  // soft edges at scales like 1.5
    };
    // If the function for the dynamic layer returns false, the last picture is reused.
    using RenderMethod = std::function<bool(Graphics&, Offscreen&)>;
    using MultiRenderMethod = std::function<bool(Graphics&, Offscreen&, int id)>;
    using GetLayoutMethod = std::function<Layout()>;

    // `density` is the number of pixels in the picture for each pixel of the layout.
    static Ref<Offscreen> CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int order = 0, int density = 1);
    // Draws into the picture once.
    static void Render(const Ref<Image>& image, const RenderMethod& render);
    static void RenderAll();  // by `order`; the application calls it before each repaint
    static void DisposeAll();
    static bool IsRendering() { return rendering_; }
    // The requested density, or the highest one at which a layout of this size fits into a texture
    static int AdjustDensity(int width, int height, int density);

    ~Offscreen();

    void Render();
    // For offscreens without a layout method. Returns true if there is a new picture; with `force`
    // that is always so.
    bool Resize(const Layout& layout, bool force = false);
    void RenderStatics();
    // Adds more to the static layer, over its contents.
    void RenderAlterStatics(const RenderMethod& method);
    // Draws one of several static layers again. Layer 0 is the normal static layer.
    void RenderMultiStatics(int id, const MultiRenderMethod& method);
    // Scales and then moves the contents of a layer without drawing it again.
    void SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetMultiStaticsTransform(int id, float x, float y, float depth, float scaleX,
                                  float scaleY);
    void SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void Clear(int32_t color);  // for render methods: the background of the layers
    void Clear(int r, int g, int b, int a);
    void Flush();  // later drawings cover earlier ones at any depth
    // Blurs the picture once more after each repaint. This stops three repaints after the last
    // change, also if blurring was switched off and on in between.
    void SetBlur(bool on);
    void SetBlur(float spread, int iterations);
    bool GetBlur() const;
    void Dispose();

    // The picture. After a change of size it is another one, so call this function for every draw.
    const Ref<morvo::Image>& GetImage() const;
    bool IsEmpty() const;
    int GetDensity() const;
    int GetWidth() const { return GetImage() ? GetImage()->GetWidth() : 0; }
    int GetHeight() const { return GetImage() ? GetImage()->GetHeight() : 0; }

  private:
    struct State;
    struct Painting;

    Offscreen();
    void DrawStatics(const std::function<void(Graphics&)>& begin,
                     const std::function<void(Graphics&)>& draw);

    static bool rendering_;
    std::unique_ptr<State> state_;
};

}  // namespace morvo
