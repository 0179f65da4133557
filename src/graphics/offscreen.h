#pragma once

#include <functional>

#include "graphics/image.h"

namespace morvo {

class Graphics;

// A picture that the game draws itself: a moving layer drawn anew each frame, merged by depth with
// a static layer that is kept until RenderStatics is asked to draw it again.
class Offscreen {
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
    // Draws all that are alive, by order; the application calls it before each repaint.
    static void RenderAll();
    static void DisposeAll();
    static bool IsRendering();

    ~Offscreen();

    void Render();
    void RenderStatics();
    void SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY);
    void Clear(int32_t color);
    void Clear(int r, int g, int b, int a);
    void SetBlur(bool on);
    void SetBlur(float spread, int iterations);
    bool GetBlur() const;
    void Dispose();

    // The picture; another one after each change of size, so fetch it for every draw.
    const Ref<class Image>& GetImage() const;
    bool IsEmpty() const;
    int GetWidth() const;
    int GetHeight() const;

  private:
    struct State;
    Offscreen();
    std::unique_ptr<State> state_;
};

}  // namespace morvo
