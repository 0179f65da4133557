#pragma once

#include <climits>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/list.h"
#include "base/rect.h"
#include "base/ref.h"

namespace morvo {

class Graphics;
class Image;
class ResourceManager;

// The contents of one layer of a sprite in one frame.
struct Sprite {
    int frameNo = 0;
    int texId = -1;  // picture of the resource set, or a constant Seb::TEXID_*
    int u = 0, v = 0, w = 0, h = 0;
    int transX = 0, transY = 0;  // relative to the drawing point
    bool reverseU = false, reverseV = false;
    int blend = 0;      // 0: none, 1: translucent, 2: adds, 3: subtracts
    int32_t color = 0;  // its alpha is the strength of the blend
};

// Sets the render mode for a layer. If the context is dimmed, the layer is, too. Call PopRenderMode
// afterwards.
void PushBlend(Graphics& g, const Sprite& sprite);

// Layers with a common depth. Hidden lines and rectangles in the sprite divide the layers into such
// groups.
struct DepthInfo {
    int depth = 0, x = 0, y = 0, start = 0, length = 0;
    bool isDefaultDepth = true;
    Rect bound{};
    std::vector<int> depthLines{};  // x1, y1, x2, y2 for one or two lines
};

// A sprite: layers with key frames that use the pictures of its resource set. Between two keys, a
// part moves at constant speed. After its last key a layer is empty.
class Seb : public std::enable_shared_from_this<Seb> {
  public:
    static constexpr int kMirrored = 10000;  // from here on the same frames, mirrored
    enum {
        TEXID_NONE = -1,
        TEXID_FRECT = -2,
        TEXID_RECT = -3,
        TEXID_LINE = -4,
        TEXID_HIDELINE = -8,
        TEXID_HIDERECT = -9,
    };
    enum class WrapModes { Repeat, Magnify, Scale, Ratio, Clamp };
    using Images = List<Ref<Image>>;
    using CustomImages = std::unordered_map<int, Ref<Image>>;

    explicit Seb(std::span<const uint8_t> data);  // throws if the file is damaged
    explicit Seb(const Ref<Seb>& other);  // the same frames; its own mirroring and current frame

    const std::string& GetName() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    ResourceManager* GetManager() const { return manager_; }
    void SetManager(ResourceManager* manager) { manager_ = manager; }
    void Dispose();

    int GetLayersNum() const;
    int GetMaxFrame() const;
    std::optional<Sprite> GetSprite(int frame, int layer) const;
    std::vector<std::optional<Sprite>> GetSprites(int frame) const;
    bool CheckEmpty(int frame) const;
    void Reverse(bool u, bool v) { flipU_ = u, flipV_ = v; }
    bool IsFlipHorizontal() const { return flipU_; }
    bool IsFlipVertical() const { return flipV_; }
    static bool IsFlipFrame(int frame) { return frame >= kMirrored; }
    static int GetFlipFrame(int frame) { return frame % kMirrored; }  // the frame that is mirrored

    Rect GetBoundingRect() const;  // of all frames, relative to the drawing point
    Rect GetBoundingRect(int frame) const;
    Rect GetBRect() const { return GetBoundingRect(); }
    Rect GetBRect(int frame) const { return GetBoundingRect(frame); }
    Rect GetBRect(int frame, int layer) const;
    Rect GetPixelRect() const;  // without transparent edges, if the file contains that
    Rect GetPixelRect(int frame) const;
    int32_t GetPixel(int frame, int layer, int x, int y) const;

    // The current frame. It is the same wherever this sprite is drawn
    int GetCurFrame() const { return currentFrame_; }
    void SetCurFrame(int frame) { currentFrame_ = frame; }
    void Frame();
    // Makes calls of Frame unnecessary. Each sprite that is drawn with its current frame advances
    // by one frame per update. It starts again if it was not drawn for a while.
    static void SetAutoAnimation(bool on) { autoAnimation_ = on; }
    static bool IsAutoAnimation() { return autoAnimation_; }
    static void ThisFrameRenderAnimation();  // once per update
    static int64_t GetUpdates();             // number of updates

    // Layer −1 means all layers.
    void Draw(Graphics& g, float x, float y);
    void Draw(Graphics& g, float x, float y, int frame, int layer);
    void Draw(Graphics& g, float x, float y, const Images& img, int layer);
    void DrawFrame(Graphics& g, float x, float y, const Images& img, int frame, int layer);
    void DrawFrame(Graphics& g, float x, float y, const Images& img, const CustomImages& custom,
                   int frame, int layer);
    void DrawAnchor(Graphics& g, float x, float y, int anchor);
    void DrawAnchor(Graphics& g, float x, float y, int frame, int anchor);
    void DrawAnchor(Graphics& g, float x, float y, int frame, int layer, int anchor);
    std::pair<float, float> GetAnchorPosition(float x, float y, int frame, int anchor) const;
    void SetOffset(float x, float y) { offsetX_ = x, offsetY_ = y; }  // for all drawing
    void ClearOffset() { SetOffset(0, 0); }

    // Calculates the depth of a position on the ground, if that is not simply its y coordinate
    using DepthDelegate = std::function<float(float x, float y)>;
    static DepthDelegate DepthMethod;
    static void SetDefaultDepth(int depth) { defaultDepth_ = depth; }  // for layers without a depth

    // Draws each group of layers at its own depth, relative to `depth`, or to the depth of its
    // position.
    void Render(Graphics& g, float x, float y, int frame);
    void Render(Graphics& g, float x, float y, float depth, int frame);
    // Only one of these groups
    void Render(Graphics& g, float x, float y, float depth, int frame, const DepthInfo& group);
    void RenderLayer(Graphics& g, float x, float y, float depth, int frame, int layer);
    void RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int anchor);
    void RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int layer, int anchor);
    std::vector<DepthInfo> GetDepthInfo(int frame, int scale = 1) const {
        return GetDepthInfo(frame, scale, defaultDepth_);
    }
    std::vector<DepthInfo> GetDepthInfo(int frame, int scale, int defaultDepth,
                                        int ignoreDepth = INT_MAX) const;

    // Draws one part repeatedly in an area, or as its wrap modes define
    void DrawRepeat(Graphics& g, float x, float y, int width, int height, int frame);
    void DrawRepeatLayer(Graphics& g, float x, float y, int width, int height, int frame,
                         int layer);
    void DrawRatio(Graphics& g, float x, float y, float widthRatio, float heightRatio, int frame);
    void DrawRatioLayer(Graphics& g, float x, float y, float widthRatio, float heightRatio,
                        int frame, int layer);
    void DrawRect(Graphics& g, float x, float y, float width, float height, int frame,
                  WrapModes horizontal, WrapModes vertical);
    void DrawRectLayer(Graphics& g, float x, float y, float width, float height, int frame,
                       int layer, WrapModes horizontal, WrapModes vertical);

    // Bars made of three parts, and boxes made of nine. The parts are consecutive frames or layers.
    // If the first part starts before its drawing point, the border is outside of the given size.
    void DrawHorizontal(Graphics& g, float x, float y, int width, int head);
    void DrawHorizontalLayer(Graphics& g, float x, float y, int width, int frame, int headLayer);
    void DrawVertical(Graphics& g, float x, float y, int height, int head);
    void DrawVerticalLayer(Graphics& g, float x, float y, int height, int frame, int headLayer);
    // The same, stretched to this height; −1 means the height of the middle part.
    void DrawHorizontalRect(Graphics& g, float x, float y, int width, int height, int head);
    void DrawHorizontalRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                                 int headLayer);
    void DrawVerticalRect(Graphics& g, float x, float y, int width, int height, int head);
    void DrawVerticalRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                               int headLayer);
    void DrawRect(Graphics& g, float x, float y, int width, int height, int head);
    void DrawRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                       int headLayer);

  private:
    struct Frames;

    void DrawSprite(Graphics& g, float x, float y, const Images& img, const CustomImages* custom,
                    const Sprite& sprite);
    void DrawLayers(Graphics& g, float x, float y, const Images& img, const CustomImages* custom,
                    int frame, int layer);
    int Wrap(int frame) const;
    void PushThisFrameRender();
    float DepthOf(const DepthInfo& group, float x, float y, float depth) const;
    Rect Mirror(Rect rect, int frame) const;

    std::shared_ptr<const Frames> frames_;
    std::string name_;
    ResourceManager* manager_ = nullptr;
    int currentFrame_ = 0;
    int64_t lastDrawn_ = -1;  // the last update in which it was drawn with its current frame
    static bool autoAnimation_;
    static int defaultDepth_;
    bool flipU_ = false, flipV_ = false;
    float offsetX_ = 0, offsetY_ = 0;
};

}  // namespace morvo
