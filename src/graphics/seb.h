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

// What one layer of a sprite set shows at one frame.
struct Sprite {
    int frameNo = 0;
    int texId = -1;  // picture of the owning set, or one of Seb::TEXID_*
    int u = 0, v = 0, w = 0, h = 0;
    int transX = 0, transY = 0;  // from the drawing point
    bool reverseU = false, reverseV = false;
    int blend = 0;      // 0 none, 1 translucent, 2 adds, 3 subtracts
    int32_t color = 0;  // its alpha is the strength of the blend
};

// Sets the render mode of the piece, dimmed as the context is. To be ended with PopRenderMode.
void PushBlend(Graphics& g, const Sprite& sprite);

// Layers that share one depth; hidden lines and rectangles of the set divide them.
struct DepthInfo {
    int depth = 0, x = 0, y = 0, start = 0, length = 0;
    bool isDefaultDepth = true;
    Rect bound{};
    std::vector<int> depthLines{};  // x1, y1, x2, y2 of one or two lines
};

// A sprite set: layers of key frames over the pictures of its resource set. Between two keys a
// piece moves evenly; after its last key a layer is empty.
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

    explicit Seb(std::span<const uint8_t> data);  // throws for a damaged file
    explicit Seb(const Ref<Seb>& other);          // same frames; own mirroring and running frame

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
    static int GetFlipFrame(int frame) { return frame % kMirrored; }  // the one that is mirrored

    Rect GetBoundingRect() const;  // of all frames, from the drawing point
    Rect GetBoundingRect(int frame) const;
    Rect GetBRect() const { return GetBoundingRect(); }
    Rect GetBRect(int frame) const { return GetBoundingRect(frame); }
    Rect GetBRect(int frame, int layer) const;
    Rect GetPixelRect() const;  // without transparent edges, where the file tells
    Rect GetPixelRect(int frame) const;
    int32_t GetPixel(int frame, int layer, int x, int y) const;

    // The running frame, which is the same wherever this set is drawn
    int GetCurFrame() const { return currentFrame_; }
    void SetCurFrame(int frame) { currentFrame_ = frame; }
    void Frame();
    // Makes calls of Frame unnecessary: each set that is drawn at its running frame goes on by one
    // frame an update, and begins anew if it was not drawn for a while.
    static void SetAutoAnimation(bool on) { autoAnimation_ = on; }
    static bool IsAutoAnimation() { return autoAnimation_; }
    static void ThisFrameRenderAnimation();  // once an update
    static int64_t GetUpdates();             // how often that was

    // A layer of -1 means all of them.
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
    void SetOffset(float x, float y) { offsetX_ = x, offsetY_ = y; }  // of all that is drawn
    void ClearOffset() { SetOffset(0, 0); }

    // The depth of a place on the ground, where that is more than its distance from the top
    using DepthDelegate = std::function<float(float x, float y)>;
    static DepthDelegate DepthMethod;
    static void SetDefaultDepth(int depth) { defaultDepth_ = depth; }  // of layers without one

    // Draws each group of layers at its own depth above `depth`, or above that of its place.
    void Render(Graphics& g, float x, float y, int frame);
    void Render(Graphics& g, float x, float y, float depth, int frame);
    void RenderLayer(Graphics& g, float x, float y, float depth, int frame, int layer);
    void RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int anchor);
    void RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int layer, int anchor);
    std::vector<DepthInfo> GetDepthInfo(int frame, int scale = 1) const {
        return GetDepthInfo(frame, scale, defaultDepth_);
    }
    std::vector<DepthInfo> GetDepthInfo(int frame, int scale, int defaultDepth,
                                        int ignoreDepth = INT_MAX) const;

    // One piece over an area: in tiles, or as the wrap modes say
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

    // Bars of three pieces and boxes of nine, from consecutive frames or layers. Where the first
    // piece starts before its drawing point, the border lies outside the given size.
    void DrawHorizontal(Graphics& g, float x, float y, int width, int head);
    void DrawHorizontalLayer(Graphics& g, float x, float y, int width, int frame, int headLayer);
    void DrawVertical(Graphics& g, float x, float y, int height, int head);
    void DrawVerticalLayer(Graphics& g, float x, float y, int height, int frame, int headLayer);
    // The same stretched across to a size of their own; -1 keeps that of the middle piece.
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
    int64_t lastDrawn_ = -1;  // the update after which it was drawn at its running frame
    static bool autoAnimation_;
    static int defaultDepth_;
    bool flipU_ = false, flipV_ = false;
    float offsetX_ = 0, offsetY_ = 0;
};

}  // namespace morvo
