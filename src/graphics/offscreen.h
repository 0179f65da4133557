#pragma once

#include <functional>
#include <memory>

#include "graphics/image.h"

namespace morvo {

class Graphics;

// A picture that the game draws itself. Its moving layer is drawn anew in each frame and merged by
// depth with a static layer, which is kept until RenderStatics draws it again.
class Offscreen : public std::enable_shared_from_this<Offscreen> {
  public:
    struct Layout {
        int width = 0, height = 0;
        Image::Format format = Image::Format::Default;
        Image::Filter filter = Image::Filter::Default;
    };
    // If the method of the moving layer returns false, the previous picture is kept.
    using RenderMethod = std::function<bool(Graphics&, Offscreen&)>;
    using MultiRenderMethod = std::function<bool(Graphics&, Offscreen&, int id)>;
    using GetLayoutMethod = std::function<Layout()>;

    // The density is how many pixels the picture has for each pixel of the layout.
    static Ref<Offscreen> CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int order = 0, int density = 1);
    // Draws once into the picture.
    static void Render(const Ref<Image>& image, const RenderMethod& render);
    static void RenderAll();  // by order; the application calls it before each repaint
    static void DisposeAll();
    static bool IsRendering() { return rendering_; }
    // The density asked for, or the highest at which a layout of this size fits into a texture
    static int AdjustDensity(int width, int height, int density);

    ~Offscreen();

    void Render();
    // Where no layout method tells the size. True: the picture is a new one, as `force` wants.
    bool Resize(const Layout& layout, bool force = false);
    void RenderStatics();
    // Draws more into the static layer, over what it keeps.
    void RenderAlterStatics(const RenderMethod& method);
    // Draws one of several static layers anew; layer 0 is that of the others.
    void RenderMultiStatics(int id, const MultiRenderMethod& method);
    // Scales, then moves what a layer shows, without drawing it again.
    void SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetMultiStaticsTransform(int id, float x, float y, float depth, float scaleX,
                                  float scaleY);
    void SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void Clear(int32_t color);  // inside a render method: what the layers are drawn on
    void Clear(int r, int g, int b, int a);
    void Flush();  // everything drawn from now on covers what was drawn so far, at any depth
    // Blurs the picture once more after each repaint, but stops three repaints after it changed.
    void SetBlur(bool on);
    void SetBlur(float spread, int iterations);
    bool GetBlur() const;
    void Dispose();

    // The picture; another one after each change of size, so fetch it for every draw.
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
