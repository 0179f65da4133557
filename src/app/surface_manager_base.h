#pragma once

#include <memory>
#include <vector>

#include "app/surface_base.h"

namespace morvo {

// The surfaces that make up the screen, drawn in the order of the list.
class SurfaceManagerBase {
  public:
    SurfaceManagerBase() = default;
    virtual ~SurfaceManagerBase() = default;

    virtual void AdjustSurfaceLayout() = 0;  // before every picture: the window may have changed
    virtual void Draw(Graphics& g);
    virtual void DrawComponents(Graphics& g);  // marks the regions, for developers

    const std::vector<SurfaceBase*>& GetSurfaceList() const { return surfaceList_; }
    static SurfaceBase* GetCurrentSurface() { return currentSurface_; }  // being drawn

    void ClearTouchComponent();
    void BeginTouchRegist();
    void EndTouchRegist(Graphics& g);
    void DoEvents();  // compares touches with the regions of the last picture
    void OnKeyDown(int key);
    void OnKeyUp(int key);
    void OnKeyDown(Key keyCode, const KeyEvent& event);
    void OnKeyUp(Key keyCode, const KeyEvent& event);
    Rect GetBoundingRect() const;  // around all surfaces
    // Draws each surface in a section of its own (Graphics::BeginGLRender).
    static void SetAutoGLRender(bool use, bool clipEnable) {
        autoGLRender_ = use, autoGLRenderClipEnable_ = clipEnable;
    }
    static bool IsAutoGLRender() { return autoGLRender_; }

  protected:
    std::vector<SurfaceBase*> surfaceList_;  // they live as long as the program

  private:
    // A button on which the finger went down, where it was then. It may move away while the finger
    // rests; the touch is still its own.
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
