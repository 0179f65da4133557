#pragma once

#include <cmath>
#include <optional>
#include <vector>

#include "graphics/graphics.h"
#include "graphics/material.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_state.h"
#include "graphics/texture_pages.h"
#include "graphics/transform.h"

namespace morvo {

// All settings of a drawing context, and the functions that convert all shapes to quads.
struct Graphics::State {
    struct RenderMode {
        int op = OP_REPL, src = 255, dst = 0;
        bool IsReplace() const {
            return (op == OP_REPL && src >= 255) || (op == OP_ADD && src >= 255 && dst == 0);
        }
    };
    struct BlendMode {
        int mode = BLEND_NONE;
        int32_t color = 0;
    };
    struct Point {
        float x = 0, y = 0;
    };
    struct Area {
        float x = 0, y = 0, w = 0, h = 0;
    };
    // The effect of one quad on the target. Some modes need two quads.
    struct Pass {
        uint32_t color = 0, mix = 0;
        Gpu::Blend blend = Gpu::Blend::Over;
    };
    struct Passes {
        Pass pass[2];
        int count = 0;
    };
    // A point is first transformed with `local`, around the position of the drawn thing, then with
    // `outer`, and then scaled and moved to the target.
    struct Transform {
        Matrix local, outer;
        bool turned = false;  // there is a local matrix or a local origin
    };
    // While clip figures are drawn, they cut holes into `outside`. Later drawings go to `layer`.
    struct FigureClip {
        std::shared_ptr<TextureRegion> outside, layer;
        Gpu::Texture target = 0;
        enum { None, Cutting, Covering, Using } step = None;
    };
    struct Frame {  // values replaced by a local origin, and the number of outer matrices
        Transform transform;
        size_t levels;
    };
    struct Depths {
        size_t clips, fonts, renderModes, transforms, blendModes, clipEnables, origins,
            renderQueues, imageClips;
    };

    Gpu::Texture target = 0;
    int width = 0, height = 0;
    bool isGui = true;       // draws on the screen
    Image* image = nullptr;  // or else into this picture
    // A picture that stores the drawing, and its target until then
    Ref<Image> picture;
    std::shared_ptr<TextureRegion> pictureTarget;

    int32_t color = BLACK;
    RenderMode renderMode;
    BlendMode blendMode;
    int flipMode = FLIP_NONE;
    bool linearFilter = true;

    float scale = 100, renderX = 0, renderY = 0, renderW = 0, renderH = 0;
    Point origin;
    Transform transform;
    float worldScale = 1, worldX = 0, worldY = 0;

    Area clip;
    Rectangle clipRegion;
    bool clipEnable = true;
    std::optional<Area> imageClip;
    FigureClip figureClip;

    Font font;
    TextState text;
    int sections = 0;
    bool keepsPictures = false;  // for a static layer, which is drawn repeatedly
    float depthOffset = 0, depthScale = 100;
    int renderQueue = 0;
    Ref<Material> material;                            // used for everything that is drawn
    std::optional<morvo::Transform> glMatrix;          // moves the whole open section
    std::vector<std::unique_ptr<MeshManager>> meshes;  // index: id; some are null
    MeshManager* mesh;                                 // the current one

    std::vector<RenderMode> renderModes;
    std::vector<BlendMode> blendModes;
    std::vector<Point> origins;
    std::vector<Transform> transforms;  // before each push …
    std::vector<Matrix> levels;         // … of these
    std::vector<Frame> frames;
    std::vector<Area> clips;
    std::vector<bool> clipEnables;
    std::vector<std::optional<Area>> imageClips;
    std::vector<Font> fonts;
    std::vector<float> depthOffsets;
    std::vector<int> renderQueues;
    std::vector<Depths> states;

    QuadList texts;     // of the open section
    DrawBuffer buffer;  // in final order

    std::optional<Passes> imagePasses;  // for a plain white picture; reset when a mode changes

    static std::vector<DrawnText> drawnTexts;  // of the last paint
    static bool keepsDrawnTexts;

    State();
    MeshManager& GetMesh(int id);  // creates it if necessary
    void UpdateWorld();
    void SetClipArea(const Area& area);
    void SetRenderMode(const RenderMode& mode) { renderMode = mode, imagePasses.reset(); }
    void SetBlendMode(const BlendMode& mode) { blendMode = mode, imagePasses.reset(); }

    ColorF Tint(ColorF color) const;  // with BLEND_COLOR
    Passes ShapePasses(int32_t argb, bool tints = true) const;
    Passes TextPasses(int32_t argb);  // without tint: letters keep their own colour
    const Passes& ImagePasses();

    Point Map(Point anchor, Point p) const {
        if (transform.turned) {
            p.x -= anchor.x, p.y -= anchor.y;
            transform.local.MapPoints(p.x, p.y);
            p.x += anchor.x, p.y += anchor.y;
            transform.outer.MapPoints(p.x, p.y);
        }
        return {worldX + worldScale * p.x, worldY + worldScale * p.y};
    }
    RectangleF Map(const Area& area) const {  // matrices work around its corner
        Point corner{area.x, area.y}, from = Map(corner, corner);
        Point to = Map(corner, {area.x + area.w, area.y + area.h});
        return {from.x, from.y, to.x, to.y};
    }
    // If letters get smaller than this, parts of them disappear.
    static constexpr float kNearlyOne = 0.8f;
    // The number of target pixels for a game pixel at this position
    float LocalScale(float x, float y) const {
        if (!transform.turned) return worldScale;
        Point from = Map({x, y}, {x, y}), right = Map({x, y}, {x + 1, y}),
              down = Map({x, y}, {x, y + 1});
        return std::min(std::hypot(right.x - from.x, right.y - from.y),
                        std::hypot(down.x - from.x, down.y - from.y));
    }
    bool IsSection() const { return sections > 0 || !isGui; }
    int64_t GetOrder(const MeshManager& m, int queue) const {
        return IsSection() ? DrawOrder(m.GetDepthLayer(), m.GetDepth(), queue) : 0;
    }

    // `area` is in drawing coordinates, `uv` in texels from the upper left corner of the region.
    void AddRect(Point anchor, const Area& area, const TextureRegion& region, const Area& uv,
                 const Passes& passes);
    // The same in target pixels. Texts come after all other things of their section and are always
    // clipped.
    void AddUpright(float left, float top, float right, float bottom, const TextureRegion& region,
                    const Area& uv, const Passes& passes, bool isText = false);
    void AddPolygon(const Point (&corners)[4], const TextureRegion& region, const Point (&uv)[4],
                    const Passes& passes,                       // corners in target pixels
                    const int32_t* colors = nullptr);           // of each corner
    void FillPolygon(Point anchor, const Point (&corners)[4]);  // in the current colour
    void NoteText(std::string_view letters, RectangleF area,
                  bool isPicture = false);  // target pixels
    void Clear(int32_t argb);               // the whole target, without clipping
    void CloseSection();
    void SendNow();  // call it before the target changes
    void FillPicture();

  private:
    Passes ForcedPasses(const ColorF& color) const;
    Gpu::Vertex* AddQuad(const TextureRegion& region, const Pass& pass, bool scissor, bool isText);
};

}  // namespace morvo
