#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/list.h"
#include "base/ref.h"

namespace morvo {

class Graphics;
class Image;
class ResourceManager;
struct Rect;

// What one layer of a sprite set shows at one frame.
struct Sprite {
    int frameNo = 0;
    int texId = -1;  // picture of the owning set, or one of Seb::TEXID_*
    int u = 0, v = 0, w = 0, h = 0;
    int transX = 0, transY = 0;
    bool reverseU = false, reverseV = false;
    int blend = 0;
    int32_t color = 0;
};

// A sprite set: layers of key frames over the pictures of its resource set. Frame numbers from
// 10000 on are the mirrored frames.
class Seb {
  public:
    enum {
        TEXID_NONE = -1,
        TEXID_FRECT = -2,
        TEXID_RECT = -3,
        TEXID_LINE = -4,
        TEXID_HIDELINE = -8,
        TEXID_HIDERECT = -9,
    };
    using Images = List<Ref<Image>>;

    explicit Seb(std::span<const uint8_t> data);  // throws for a damaged file
    explicit Seb(const Ref<Seb>& other);          // same frames, own mirroring and current frame
    ~Seb();

    const std::string& GetName() const;
    void SetName(std::string name);
    ResourceManager* GetManager() const;
    void SetManager(ResourceManager* manager);
    void Dispose();

    int GetLayersNum() const;
    int GetMaxFrame() const;
    std::optional<Sprite> GetSprite(int frame, int layer) const;
    std::vector<std::optional<Sprite>> GetSprites(int frame) const;
    bool CheckEmpty(int frame) const;
    void Reverse(bool u, bool v);
    Rect GetBoundingRect() const;  // of all frames, from the drawing point
    Rect GetBoundingRect(int frame) const;
    Rect GetBRect() const;
    Rect GetBRect(int frame) const;
    Rect GetBRect(int frame, int layer) const;

    // The running frame, shared by all who draw this set.
    int GetCurFrame() const;
    void SetCurFrame(int frame);
    void Frame();

    // A layer of -1 means all of them.
    void Draw(Graphics& g, float x, float y);
    void Draw(Graphics& g, float x, float y, int frame, int layer);
    void Draw(Graphics& g, float x, float y, const Images& img, int layer);
    void DrawFrame(Graphics& g, float x, float y, const Images& img, int frame, int layer);
    void DrawAnchor(Graphics& g, float x, float y, int anchor);
    void DrawAnchor(Graphics& g, float x, float y, int frame, int anchor);
    void DrawAnchor(Graphics& g, float x, float y, int frame, int layer, int anchor);

    // Boxes of nine pieces and bars of three, from consecutive frames or layers.
    void DrawRect(Graphics& g, float x, float y, int width, int height, int head);
    void DrawRectLayer(Graphics& g, float x, float y, int width, int height, int frame,
                       int headLayer);
    void DrawHorizontal(Graphics& g, float x, float y, int width, int head);
    void DrawHorizontalLayer(Graphics& g, float x, float y, int width, int frame, int headLayer);
    void DrawVertical(Graphics& g, float x, float y, int height, int head);
    void DrawVerticalLayer(Graphics& g, float x, float y, int height, int frame, int headLayer);
    void DrawRepeat(Graphics& g, float x, float y, int width, int height, int frame);
    void DrawRepeatLayer(Graphics& g, float x, float y, int width, int height, int frame,
                         int layer);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace morvo
