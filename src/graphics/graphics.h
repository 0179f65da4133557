#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/rect.h"
#include "base/ref.h"
#include "graphics/anchor.h"
#include "graphics/color_f.h"
#include "graphics/font.h"
#include "graphics/matrix.h"
#include "graphics/rectangle.h"

namespace morvo {

class Balloon;
class Image;
class ImageTasks;
class Material;
class MeshManager;
class MeshRecord;
class Offscreen;
class Transform;
struct TextFormat;

// The drawing context. Everything visible is drawn through one of these. Coordinates are game
// pixels from the upper left corner, colours are 0xAARRGGBB, angles are in degrees. A pushed matrix
// turns and scales each thing around its own position, not around the origin.
class Graphics {
  public:
    enum : int32_t {
        AQUA = int32_t(0xFF00FFFF),
        BLACK = int32_t(0xFF000000),
        BLUE = int32_t(0xFF0000FF),
        FUCHSIA = int32_t(0xFFFF00FF),
        GRAY = int32_t(0xFF808080),
        GREEN = int32_t(0xFF008000),
        LIME = int32_t(0xFF00FF00),
        MAROON = int32_t(0xFF800000),
        NAVY = int32_t(0xFF000080),
        OLIVE = int32_t(0xFF808000),
        PURPLE = int32_t(0xFF800080),
        RED = int32_t(0xFFFF0000),
        SILVER = int32_t(0xFFC0C0C0),
        TEAL = int32_t(0xFF008080),
        WHITE = int32_t(0xFFFFFFFF),
        YELLOW = int32_t(0xFFFFFF00),
    };
    enum {
        FLIP_NONE,
        FLIP_HORIZONTAL,
        FLIP_VERTICAL,
        FLIP_ROTATE,
        FLIP_ROTATE_LEFT,
        FLIP_ROTATE_RIGHT
    };
    enum {
        ANCHOR_LEFT = 1,
        ANCHOR_CENTER = 2,
        ANCHOR_RIGHT = 4,
        ANCHOR_TOP = 16,
        ANCHOR_MIDDLE = 32,
        ANCHOR_BOTTOM = 64
    };
    enum { OP_REPL, OP_ADD, OP_SUB };
    enum { BLEND_NONE, BLEND_COLOR, BLEND_LIGHT, BLEND_GRAYSCALE };

    Graphics();
    ~Graphics();
    Graphics(const Graphics&) = delete;

    // The context that is currently used for painting. Null between repaints.
    static Graphics* GetCurrent();
    // Starts a repaint of a screen of this size, or of another target. All settings have their
    // defaults. EndPaint sends everything that was drawn.
    void BeginPaint(int width, int height, uint32_t target = 0);
    void EndPaint();
    bool IsGUI() const;  // whether it draws on the screen
    int GetTargetWidth() const;
    int GetTargetHeight() const;
    void ResetRender();

    // Colour
    void SetColor(int32_t argb);
    void SetColor(int r, int g, int b, int a = 255);
    int32_t GetColor() const;
    static int32_t GetColorOfRGB(int r, int g, int b, int a = 255);
    struct ARGB {
        int A, R, G, B;
    };
    static ARGB GetColorElements(int32_t color) {
        return {color >> 24 & 255, color >> 16 & 255, color >> 8 & 255, color & 255};
    }
    static ColorF ArgbToColor(int32_t argb) { return morvo::ArgbToColor(argb); }
    static ColorF RgbToColor(int32_t rgb) { return morvo::RgbToColor(rgb); }
    static int32_t ColorToArgb(const ColorF& color) { return morvo::ColorToArgb(color); }
    static int32_t ColorToRgb(const ColorF& color) { return morvo::ColorToRgb(color); }

    // How new drawings are mixed with the existing picture. Ratios are 0 to 255.
    void SetRenderMode(int op, int srcRatio, int dstRatio);
    void SetRenderMode(int op, int srcRatio);
    void SetRenderMode();
    int GetRenderModeOperator() const;
    int GetRenderModeSrcRatio() const;
    int GetRenderModeDstRatio() const;
    void PushRenderMode();
    void PushRenderMode(int op, int srcRatio, int dstRatio);
    void PopRenderMode();
    // Tint: BLEND_COLOR mixes with the colour, as strongly as its alpha; BLEND_LIGHT multiplies
    // with it.
    void SetBlendMode(int mode, int32_t color);
    void SetBlendMode(int mode, int r, int g, int b, int a);
    void PushBlendMode();
    void PushBlendMode(int mode, int32_t color);
    void PushBlendMode(int mode, int r, int g, int b, int a);
    void PopBlendMode();
    int GetBlendMode() const;
    int32_t GetBlendColor() const;
    void SetFlipMode(int mode);
    void LinearFilter(bool enable);
    bool IsLinearFilter() const;

    // Position and size
    void SetOrigin(float x, float y);
    int GetOriginX() const;
    int GetOriginY() const;
    float GetOriginFX() const;
    float GetOriginFY() const;
    void PushOrigin();
    void PushOrigin(float x, float y, bool concat);
    void PopOrigin();
    void Scale(float percent);
    float GetScale() const;
    void SetRenderRect(int x, int y, int w, int h);
    void ClearRenderRect();
    void Screen(int w, int h);  // darkens everything; later drawing is centred
    void PushMatrix(const Matrix& matrix);
    void PopMatrix();
    void SetMatrix(const Matrix& matrix);
    Matrix GetMatrix() const;  // the one pushed last, or that for all coordinates
    // These change the list of matrices that were pushed since the last BeginLocalCoordination. The
    // first one is applied last.
    void InsertMatrix(int index, const Matrix& matrix);
    void RemoveMatrix(int index);
    void ClearLocalMatrix();
    Matrix GetLocalMatrix() const;      // product of all pushed matrices
    Matrix GetScreenMatrix() const;     // to target pixels
    bool CheckLocalMatrix() const;      // whether there is a matrix or a local origin
    bool CheckLocalCoordinate() const;  // whether there is a local origin
    // Makes (x, y) the origin. Matrices that were pushed before work around this point.
    void BeginLocalCoordination(float x, float y);
    void EndLocalCoordination();
    static std::pair<int, int> GetAnchorPosition(int x, int y, int width, int height, int anchor);
    static std::pair<float, float> GetAnchorPositionF(float x, float y, float width, float height,
                                                      int anchor);
    std::pair<float, float> GetTransPoint(float x, float y) const;
    RectangleF GetTransRect(float x, float y, float width, float height) const;

    // Clipping
    void SetClip(float x, float y, float w, float h);
    void ClipRect(float x, float y, float w, float h, bool push);  // inside the current clip
    void PushClip();
    void PushClip(float x, float y, float w, float h);
    void PopClip();
    void ClearClip();
    Rectangle GetClip() const;    // in target pixels
    RectF GetRenderRect() const;  // the same with fractions
    bool SetClipEnable(bool enable);
    bool IsClipEnable() const;
    void PushClipEnable();
    void PushClipEnable(bool enable);
    void PopClipEnable();
    void SetImageClip(float x, float y, float w, float h);  // only clips pictures
    void PushImageClip();
    void PushImageClip(float x, float y, float w, float h);
    void PopImageClip();
    void ClearImageClip();
    std::optional<RectF> GetImageClip() const;

    // Clips to figures instead of a rectangle. Call begin and draw the figures, call end, draw the
    // things to clip, then call clear. Without `clear`, the clip rectangle is added to the figures.
    // Mode false removes figures.
    void SetFigureClipBegin(bool clear);
    void SetFigureClipMode(bool clip);
    void SetFigureClipEnd();
    void ClearFigureClip();

    void BeginState();  // EndState reverts all later pushes
    void EndState();

    // Sections. Everything drawn in a section is sorted by depth layer and depth. Texts are drawn
    // after all other things.
    void BeginGLRender(bool clipEnable);
    void EndGLRender(bool force);
    void FlushGLRender(bool meshOnly);
    bool IsGLRender() const;
    // Whether later drawings cover earlier ones.
    bool IsRenderGUIMode() const { return IsGUI() && !IsGLRender(); }
    void SetGLMatrix(const Transform& matrix);  // moves everything in the open section except texts
    void GLClear(bool depth, bool color, bool stencil, int32_t argb);
    void BeginMeshRecord();  // from here on, records drawings into a static layer
    Ref<MeshRecord> EndMeshRecord();
    MeshManager& GetMeshManager();
    MeshManager& GetMeshManager(int id);
    void SetCurrentMeshManager(int id);               // one for each static layer of an offscreen
    void SetMaterial(const Ref<Material>& material);  // for all later drawing; null ends it
    // Inside a layer, a higher queue covers a lower one at any depth.
    void SetRenderQueue(int queue);
    int GetRenderQueue() const;
    void PushRenderQueue();
    void PushRenderQueue(int queue);
    void PopRenderQueue();
    void SetDepth(float depth);
    void SetDepthScale(float scale);  // for all depths; the default is 100
    void SetDepthOffset(float offset);
    float GetDepthOffset() const;
    void PushDepthOffset();
    void PushDepthOffset(float offset);  // added to the offset so far
    void PopDepthOffset();

    // Shapes in the current colour
    void FillRect(float x, float y, float w, float h);
    void FillRect(float x, float y, float w, float h, int32_t color);
    void FillRectPoint(float left, float top, float right, float bottom);
    void FillRectPoint(float left, float top, float right, float bottom, int32_t color);
    void FillClipRect(float x, float y, float w, float h);  // in target pixels
    void DrawRect(float x, float y, float w, float h);      // covers w + 1 by h + 1 pixels
    void DrawRect(float x, float y, float w, float h, int32_t color);
    void DrawRect2(float x, float y, float w, float h);  // covers w by h pixels
    void DrawRect2(float x, float y, float w, float h, int32_t color);
    void DrawRectPoint(float left, float top, float right, float bottom);
    void DrawRectPoint(float left, float top, float right, float bottom, int32_t color);
    void DrawLine(float x1, float y1, float x2, float y2, float lineWidth);
    void DrawLine(float x1, float y1, float x2, float y2, float lineWidth, int32_t color);
    void DrawArc(float x, float y, float w, float h, float startAngle, float arcAngle,
                 float lineWidth);
    void DrawArc2(float x, float y, float w, float h, float startAngle, float arcAngle);
    void FillArc(float x, float y, float w, float h, float startAngle, float arcAngle);
    void FillArc(float x, float y, float w, float h, float startAngle, float arcAngle,
                 int32_t color);
    void FillRoundRect(float x, float y, float w, float h, float r);
    void FillRoundRect(float x, float y, float w, float h, float r, int32_t color);
    void FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3);
    void FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3, int32_t color);
    void ClearRect(float x, float y, float w, float h);

    // Pictures. If a picture is null, this is logged and nothing is drawn.
    void DrawImage(const Ref<Image>& image, float x, float y);
    void DrawImage(const Ref<Image>& image, float dx, float dy, int sx, int sy, int w, int h);
    void DrawScaledImage(const Ref<Image>& image, float dx, float dy, float w, float h, int sx,
                         int sy, int sw, int sh);
    void DrawImageRepeat(const Ref<Image>& image, float x, float y, int sx, int sy, int w, int h);
    // Triangles with three indices each: in the current colour, or with a picture. u and v are
    // pixels inside the picture. The corners can have colours of their own. Matrices work around
    // the pivot, or around the upper left corner of all.
    struct Corner {
        float x = 0, y = 0, u = 0, v = 0;
    };
    void DrawPolygons(const Ref<Image>& image, std::span<const Corner> corners,
                      std::span<const int> indices, std::span<const int32_t> colors = {},
                      std::optional<std::pair<float, float>> pivot = {});
    // Only a sector of the picture around its centre
    void DrawImageArc(const Ref<Image>& image, float x, float y, float startAngle, float arcAngle);
    void DrawImageArc(const Ref<Image>& image, float x, float y, int sx, int sy, int w, int h,
                      float startAngle, float arcAngle);

    // Texts in the current font and colour
    const Font& GetFont() const;
    void SetFont(const Font& font);
    void PushFont();
    void PushFont(const Font& font);
    void PushFont(int size);
    void PopFont();
    int StringWidth(std::string_view text) const;
    int StringWidth(const TextFormat* format, std::string_view text) const;
    float StringWidthF(std::string_view text) const;
    float StringWidthF(const TextFormat* format, std::string_view text) const;
    void DrawString(std::string_view text, float x, float y, int anchor = kTopLeft);
    void DrawString(std::string_view text, float x, float y, int anchor, int32_t color);
    void DrawString(const TextFormat* format, std::string_view text, float x, float y,
                    int anchor = kTopLeft);
    void DrawString(const TextFormat* format, std::string_view text, float x, float y, int anchor,
                    int32_t color);
    void DrawString(int64_t value, float x, float y, int anchor = kTopLeft);
    void DrawChars(std::u32string_view letters, float x, float y, size_t offset, size_t length);
    // Texts with tags
    void DrawString2(std::string_view text, float x, float y, int anchor = kTopLeft);
    void DrawString2(std::string_view text, float x, float y, int anchor, int32_t color);
    void DrawString2(const TextFormat* format, std::string_view text, float x, float y,
                     int anchor = kTopLeft);
    void DrawString2(const TextFormat* format, std::string_view text, float x, float y, int anchor,
                     int32_t color);
    // With an outline in edgeColor
    void DrawStringBold(std::string_view text, float x, float y, int32_t edgeColor,
                        int anchor = kTopLeft);
    void DrawStringBold(const TextFormat* format, std::string_view text, float x, float y,
                        int32_t edgeColor, int anchor = kTopLeft);
    void DrawStringBold2(std::string_view text, float x, float y, int32_t edgeColor,
                         int anchor = kTopLeft);
    void DrawStringBold2(const TextFormat* format, std::string_view text, float x, float y,
                         int32_t edgeColor, int anchor = kTopLeft);
    // One line with tags, made smaller until it fits the width
    void DrawText(std::string_view text, float x, float y, float width, int anchor);
    void DrawText(const TextFormat* format, std::string_view text, float x, float y, float width,
                  int anchor);
    void DrawTextBold(std::string_view text, float x, float y, float width, int32_t edgeColor,
                      int anchor);
    void DrawTextBold(const TextFormat* format, std::string_view text, float x, float y,
                      float width, int32_t edgeColor, int anchor);

    // The nearest zoom at which letters fill their space.
    float ZoomForLetters(float zoom) const;
    // Letters that are never turned; without translation and tags
    void DrawPlain(std::string_view text, float x, float y, int anchor, bool edge,
                   int32_t edgeColor);

    // The texts that were readable in the last paint, complete and without tags, and the pixels
    // that they cover. For play scripts and tests. Texts are stored only after
    // KeepDrawnTexts(true).
    struct DrawnText {
        std::string text;
        RectangleF area;
        bool isCut = false;  // at its left or right end
    };
    void NoteText(std::string_view text, float x, float y, float width, float height);  // a picture
    static void KeepDrawnTexts(bool on);
    static bool KeepsDrawnTexts();
    static const std::vector<DrawnText>& GetDrawnTexts();

    // For drawing into a picture: stores a balloon with it, and an area that balloons must not
    // cover
    void KeepBalloon(const Balloon& balloon, float x, float y);
    void MaskBalloon(int x, int y, int width, int height);
    // For drawing into a picture: hides the texts in this area that were drawn so far. Otherwise
    // they would cover later things, because texts of a picture are drawn last.
    void CoverTexts(int x, int y, int width, int height);

    static void SetAutoTextLayout(bool on);  // plain texts can contain tags
    static bool IsAutoTextLayout();
    static void PushAutoTextLayout(bool on);  // for a while, within one paint
    static bool PopAutoTextLayout();          // the last value
    static bool PeekAutoTextLayout();
    // The outlines of letters, in whole steps of their pixels. With a quality of n they are drawn
    // at
    // n + 1 distances. To avoid gaps, a wide outline needs as many distances as it is wide.
    static void SetOutlineWidth(float width);
    static float GetOutlineWidth();
    static void SetOutlineQuality(int quality);
    static int GetOutlineQuality();
    static void SetLineSpace(int pixels);
    static int GetLineSpace();
    static void SetImageExpand(float) {}  // not needed: neighbouring pictures have no gap
    static void SetBackground(int32_t color) { background_ = color; }  // for ClearRect

    struct State;  // only for the source files of this class

  private:
    friend class Image;
    friend class Offscreen;
    friend class ShaderBuilder;
    friend struct TextState;
    struct Bitmap;

    explicit Graphics(std::unique_ptr<State> state);
    void ContinuePaint(int width, int height, uint32_t target);  // keeps the existing picture
    void DrawPart(Image& image, Bitmap bitmap);
    void DrawBitmap(Image& picture, const Bitmap& bitmap);
    void DrawPieces(Image& image, const Bitmap& bitmap);
    void DrawTiles(Image& image, const Bitmap& bitmap);
    void DrawTasks(const ImageTasks& tasks, const Bitmap& bitmap);

    std::unique_ptr<State> state_;
    static Graphics* current_;
    static int32_t background_;
};

static_assert(kMiddle == (Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE));
static_assert(kTopLeft == (Graphics::ANCHOR_TOP | Graphics::ANCHOR_LEFT));

}  // namespace morvo
