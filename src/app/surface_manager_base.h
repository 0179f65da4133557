#pragma once

#include <memory>
#include <vector>

#include "app/surface_base.h"

namespace morvo {

// The surfaces of the screen, in drawing order.
class SurfaceManagerBase {
  public:
    SurfaceManagerBase() = default;
    virtual ~SurfaceManagerBase() = default;

    virtual void AdjustSurfaceLayout() = 0;  // before each picture, as the window may change
    virtual void Draw(Graphics& g);
    virtual void DrawComponents(Graphics& g);  // shows the touch areas to developers

    const std::vector<SurfaceBase*>& GetSurfaceList() const { return surfaceList_; }
    static SurfaceBase* GetCurrentSurface() { return currentSurface_; }  // currently drawn

    void ClearTouchComponent();
    void BeginTouchRegist();
    void EndTouchRegist(Graphics& g);
    void DoEvents();  // compares touches with the areas of the last picture
    // The area that gets a tap at this place of the screen, or null.
    Ref<TouchComponent> FindTouched(float x, float y) const;
    void OnKeyDown(int key);
    void OnKeyUp(int key);
    void OnKeyDown(Key keyCode, const KeyEvent& event);
    void OnKeyUp(Key keyCode, const KeyEvent& event);
    Rect GetBoundingRect() const;  // contains all surfaces
    // Draws each surface in its own section (Graphics::BeginGLRender).
    static void SetAutoGLRender(bool use, bool clipEnable) {
        autoGLRender_ = use, autoGLRenderClipEnable_ = clipEnable;
    }
    static bool IsAutoGLRender() { return autoGLRender_; }

  protected:
    std::vector<SurfaceBase*> surfaceList_;  // they exist until the program ends

  private:
    // A button that was pressed, and its position at that time. It can move while the finger does
    // not. The touch still belongs to it.
    struct Held {
        const SurfaceBase* surface;
        TouchComponent region;
    };
    std::vector<const TouchComponent*> BringBackHeld();
    void HoldTouched();

    std::vector<Ref<TouchComponent>> components_;
    std::vector<Held> held_;
    static inline SurfaceBase* currentSurface_ = nullptr;
    static inline bool autoGLRender_ = false, autoGLRenderClipEnable_ = false;
};

}  // namespace morvo
