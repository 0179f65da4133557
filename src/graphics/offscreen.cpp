/*
 * Draws pictures from two recorded layers. Render adapts the size, records the static layer if it
 * is out of date, runs the dynamic render method, and merges the quads of both into one buffer for
 * the texture. State holds a Graphics for each layer, so the static quads survive from picture to
 * picture. isEmpty requests a clear before the next drawing, and staticsDrawn tells whether the
 * static layer can be reused. RenderAll goes through the list that CreateOffscreen fills, and
 * after Dispose the drawing methods return without effect.
 */
#include "graphics/offscreen.h"

#include <algorithm>
#include <map>

#include "base/log.h"
#include "base/profiler.h"
#include "graphics/graphics.h"
#include "graphics/graphics_state.h"
#include "graphics/image_tasks.h"
#include "graphics/picture_codec.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {
// Weak, so the list does not keep an offscreen alive. RenderAll removes the expired entries.
std::vector<std::weak_ptr<Offscreen>> all;  // sorted by `order`, then by age
constexpr int kBlurredFrames = 3;
}  // namespace

struct Offscreen::State {
    RenderMethod dynamicRender, staticRender;
    GetLayoutMethod getLayout;
    int order = 0;

    Ref<morvo::Image> image;
    std::unique_ptr<ImageTasks> otherTasks;  // of the last picture, or not filled yet
    // The static Graphics keeps its pictures, because its quads outlive the frame in which they
    // were made.
    Graphics moving{Context(false)}, statics{Context(true)};
    DrawBuffer::Placement movingPlace, staticPlace;
    std::map<int, DrawBuffer::Placement> staticPlaces;  // of layers with their own
    std::vector<DrawBuffer::Layer> layers;              // used while they are merged
    int density = 1, usedDensity = 1;
    bool isEmpty = true, staticsDrawn = false, disposed = false;

    bool blur = false;
    float spread = 1;
    int iterations = 1, stillFrames = 0;

    static std::unique_ptr<Graphics::State> Context(bool keepsPictures) {
        auto state = std::make_unique<Graphics::State>();
        state->isGui = false;
        state->keepsPictures = keepsPictures;
        return state;
    }
    // Offsets are in layout pixels and become target pixels: with a density of 2, x = 10 gives 20.
    // The scales are factors and stay as they are.
    DrawBuffer::Placement Dense(float x, float y, float depth, float scaleX, float scaleY) const {
        float d = float(usedDensity);
        return {d * x, d * y, scaleX, scaleY, int64_t(depth)};
    }
};

bool Offscreen::rendering_ = false;

Offscreen::Offscreen() : state_(std::make_unique<State>()) {}
Offscreen::~Offscreen() = default;

Ref<Offscreen> Offscreen::CreateOffscreen(RenderMethod dynamicRender, RenderMethod staticRender,
                                          GetLayoutMethod layout, int order, int density) {
    Ref<Offscreen> offscreen(new Offscreen);
    State& s = *offscreen->state_;
    s.dynamicRender = std::move(dynamicRender);
    s.staticRender = std::move(staticRender);
    s.getLayout = std::move(layout);
    s.order = order;
    s.density = std::max(density, 1);
    if (s.getLayout) offscreen->Resize(s.getLayout());
    // Finds the first one with a greater order, so a new one goes behind older ones of equal
    // order. With orders 0, 0 and 5, a new 0 is placed third.
    auto behind = std::ranges::find_if(all, [&](const auto& other) {
        auto o = other.lock();
        return o && o->state_->order > order;
    });
    all.insert(behind, offscreen);
    return offscreen;
}

bool Offscreen::Resize(const Layout& layout, bool force) {
    State& s = *state_;
    if (s.disposed) return false;
    int density = AdjustDensity(layout.width, layout.height, s.density);
    // The static quads were recorded at the old density, so they have to be drawn again.
    if (std::exchange(s.usedDensity, density) != density) s.staticsDrawn = false;
    int width = std::clamp(layout.width * s.usedDensity, 1, kLargestPicture);
    int height = std::clamp(layout.height * s.usedDensity, 1, kLargestPicture);
    bool isNew = force || !s.image || s.image->width_ != width || s.image->height_ != height;
    if (isNew) {
        // A new object, so whoever still holds the old picture keeps it unchanged.
        s.image = std::make_shared<morvo::Image>();
        s.image->isTarget_ = true;
        s.image->width_ = width;
        s.image->height_ = height;
        s.image->region_ = Renderer::Get().pages.CreateTarget(width, height);
        if (s.usedDensity > 1)
            s.image->SetStandardResolution(width / s.usedDensity, height / s.usedDensity);
        s.isEmpty = true;
    }
    s.image->format_ = layout.format;
    s.image->SetFilterMode(layout.filter);
    return isNew;
}

// Interrupts the current paint and continues it afterwards.
struct Offscreen::Painting {
    // Restored by the destructor, so an exception in a render method does not leave the wrong
    // Graphics current.
    Graphics* outer = Graphics::current_;
    ~Painting() { Graphics::current_ = outer; }
};

void Offscreen::RenderStatics() {
    DrawStatics(
        [](Graphics& g) {
            for (auto& mesh : g.state_->meshes)
                if (mesh) mesh->BeginMesh();
        },
        [&](Graphics& g) {
            if (state_->staticRender) state_->staticRender(g, *this);
        });
}

void Offscreen::RenderAlterStatics(const RenderMethod& method) {
    // DrawStatics marks the layer as drawn at the end. Without this call, the addition would stand
    // alone and the normal contents would be missing.
    if (!state_->staticsDrawn) RenderStatics();
    DrawStatics([](Graphics&) {},
                [&](Graphics& g) {
                    if (method) method(g, *this);
                });
}

void Offscreen::RenderMultiStatics(int id, const MultiRenderMethod& method) {
    if (!state_->staticsDrawn) RenderStatics();
    DrawStatics([&](Graphics& g) { g.GetMeshManager(id).BeginMesh(); },
                [&](Graphics& g) {
                    g.SetCurrentMeshManager(id);
                    if (method) method(g, *this, id);
                });
}

void Offscreen::DrawStatics(const std::function<void(Graphics&)>& begin,
                            const std::function<void(Graphics&)>& draw) {
    State& s = *state_;
    if (s.disposed || !s.image) return;
    // The texture still shows the old layer, so Render has to clear it first.
    s.isEmpty = true;
    s.staticsDrawn = false;  // if drawing fails, it is repeated for the next picture
    Painting painting;
    s.statics.state_->image = s.image.get();
    begin(s.statics);
    s.statics.ContinuePaint(GetWidth(), GetHeight(), s.image->region_->texture);
    // Scales by the density, so render methods work in layout pixels. A density of 2 passes 200.
    s.statics.Scale(100 * float(s.usedDensity));
    draw(s.statics);
    for (auto& mesh : s.statics.state_->meshes)
        if (mesh) mesh->EndAlterRender();
    s.staticsDrawn = true;
}

void Offscreen::Render() {
    State& s = *state_;
    if (s.disposed) return;
    if (s.getLayout) Resize(s.getLayout());
    if (!s.image) return;
    if (!s.staticsDrawn) RenderStatics();

    // If nothing new is drawn, the texts of the last picture stay.
    struct Rendering : Painting {
        State& s;
        bool before = std::exchange(rendering_, true), drawn = false;
        // The picture gets the spare task list for this run. If the dynamic method returns false
        // or throws, the destructor swaps the lists back.
        explicit Rendering(State& s) : s(s) { std::swap(s.image->tasks_, s.otherTasks); }
        ~Rendering() {
            rendering_ = before;
            if (!drawn) std::swap(s.image->tasks_, s.otherTasks);
        }
    } rendering(s);
    if (s.image->tasks_) s.image->tasks_->Clear();
    Renderer& renderer = Renderer::Get();
    Gpu::Texture target = s.image->region_->texture;
    if (s.isEmpty) Clear(0);
    Graphics::State& context = *s.moving.state_;
    context.image = s.image.get();
    s.moving.BeginPaint(GetWidth(), GetHeight(), target);
    s.moving.Scale(100 * float(s.usedDensity));
    // Without a dynamic method the picture counts as drawn, so the static layer is still sent.
    rendering.drawn = !s.dynamicRender || s.dynamicRender(s.moving, *this);
    s.moving.ClearFigureClip();
    if (!rendering.drawn) {
        // The counter is 0 after each new picture, so the values 0, 1 and 2 blur again and 3 does
        // not.
        if (s.blur && s.stillFrames++ < kBlurredFrames)
            renderer.gpu.Blur(target, s.spread, s.iterations);
        return;
    }
    s.layers.clear();
    for (auto& mesh : context.meshes)
        if (mesh) mesh->EndMesh(), s.layers.push_back({&mesh->quads, s.movingPlace});
    auto& statics = s.statics.state_->meshes;
    for (size_t id = 0; id < statics.size(); id++) {
        if (!statics[id]) continue;
        // Parts can be deleted between two pictures, so this runs before each merge and not just
        // after drawing.
        statics[id]->quads.RemoveDeleted();
        auto own = s.staticPlaces.find(int(id));
        s.layers.push_back(
            {&statics[id]->quads, own == s.staticPlaces.end() ? s.staticPlace : own->second});
    }
    context.buffer.Merge(s.layers);
    renderer.Send(target, context.buffer);
    // The merge applies movingPlace to the quads, so the tasks need the same placement.
    if (s.image->tasks_) s.image->tasks_->Move(s.movingPlace);
    s.isEmpty = false;
    s.stillFrames = 0;
    if (s.blur) {
        if (s.image->tasks_) s.image->tasks_->Clear();
        renderer.gpu.Blur(target, s.spread, s.iterations);
    }
}

void Offscreen::RenderAll() {
    auto sample = Profiler::BeginSample("Offscreen");
    std::erase_if(all, [](const auto& offscreen) { return offscreen.expired(); });
    auto alive = all;  // a copy, because a render method can create or destroy offscreens
    // The lock keeps the offscreen alive while it draws, and a standard exception from one does
    // not stop the rest.
    for (const auto& weak : alive)
        if (auto offscreen = weak.lock()) try {
                offscreen->Render();
            } catch (const std::exception& error) {
                ReportOnce(fmt::format("offscreen: {}", error.what()));
            }
}

void Offscreen::Render(const Ref<morvo::Image>& image, const RenderMethod& render) {
    if (!image || image->isTarget_) return;
    // Not entered in the list, so RenderAll does not draw it. Its pixels are read back and replace
    // those of the image.
    Ref<Offscreen> once(new Offscreen);
    once->Resize({image->width_, image->height_, image->format_});
    once->state_->dynamicRender = render;
    once->Render();
    auto pixels = once->GetImage()->GetARGBPixels(0, 0, image->width_, image->height_);
    image->SetARGBPixels(0, 0, image->width_, image->height_, pixels);
}

void Offscreen::DisposeAll() {
    // Empties the list before the loop, so offscreens created or destroyed meanwhile do not
    // disturb it.
    for (const auto& weak : std::exchange(all, {}))
        if (auto offscreen = weak.lock()) offscreen->Dispose();
}

void Offscreen::Dispose() {
    State& s = *state_;
    s.disposed = s.isEmpty = true;
    if (s.image) s.image->Dispose();
    // Drops the quads and also the builders, whose map holds references to the materials.
    for (auto& mesh : s.statics.state_->meshes)
        if (mesh) mesh->Clear();
    // The functions can own captured objects, which are released here.
    s.dynamicRender = s.staticRender = nullptr;
    s.getLayout = nullptr;
}

void Offscreen::SetStaticsTransform(float x, float y, float depth, float scaleX, float scaleY) {
    state_->staticPlace = state_->Dense(x, y, depth, scaleX, scaleY);
    // The new place applies to all static layers, so set the places of single layers after this.
    state_->staticPlaces.clear();
}
void Offscreen::SetMultiStaticsTransform(int id, float x, float y, float depth, float scaleX,
                                         float scaleY) {
    state_->staticPlaces[id] = state_->Dense(x, y, depth, scaleX, scaleY);
}
void Offscreen::SetDynamicsTransform(float x, float y, float depth, float scaleX, float scaleY) {
    state_->movingPlace = state_->Dense(x, y, depth, scaleX, scaleY);
}

void Offscreen::Clear(int32_t color) {
    if (!state_->image || state_->disposed) return;
    // Without alpha the colour is made opaque: 0x00102030 becomes 0xFF102030.
    if (!state_->image->HasAlpha()) color |= int32_t(0xFF000000);
    Gpu& gpu = Renderer::Get().gpu;
    gpu.SetTarget(state_->image->region_->texture);
    gpu.Clear(MultiplyAlpha(SwapRedAndBlue(uint32_t(color))));
}
void Offscreen::Clear(int r, int g, int b, int a) { Clear(Graphics::GetColorOfRGB(r, g, b, a)); }

// Sends the moving quads to the texture at once and empties their lists. Static layers are merged
// later in Render, so they are drawn over what was flushed. BeginMesh also resets layer and depth.
void Offscreen::Flush() {
    State& s = *state_;
    if (s.disposed || !s.image) return;
    DrawBuffer buffer;
    s.layers.clear();
    for (auto& mesh : s.moving.state_->meshes)
        if (mesh) mesh->EndMesh(), s.layers.push_back({&mesh->quads, s.movingPlace});
    buffer.Merge(s.layers);
    Renderer::Get().Send(s.image->region_->texture, buffer);
    for (auto& mesh : s.moving.state_->meshes)
        if (mesh) mesh->BeginMesh();
}

int Offscreen::AdjustDensity(int width, int height, int density) {
    int largest = std::min(Renderer::Get().gpu.MaxTextureSize(), kLargestPicture);
    // With a largest side of 4096, a layout of 1500 x 800 and density 4, this gives 4096 / 1500 =
    // 2. The result is never below 1, and the 1 in the inner list prevents a division by 0.
    int fits = std::clamp(largest / std::max({width, height, 1}), 1, std::max(density, 1));
    static bool told = false;
    if (fits < density && !std::exchange(told, true))
        Log::Info(
            fmt::format("offscreen of {} x {}: density {}, not {}", width, height, fits, density));
    return fits;
}
// The requested value, even if Resize uses a lower one.
int Offscreen::GetDensity() const { return state_->density; }

void Offscreen::SetBlur(bool on) {
    if (state_->blur == on) return;
    state_->blur = on;  // a picture that is blurred already stays as it is
    if (on && state_->image && state_->image->tasks_) state_->image->tasks_->Clear();
}
void Offscreen::SetBlur(float spread, int iterations) {
    state_->spread = spread;
    state_->iterations = iterations;
}
bool Offscreen::GetBlur() const { return state_->blur; }
const Ref<morvo::Image>& Offscreen::GetImage() const { return state_->image; }
bool Offscreen::IsEmpty() const { return state_->isEmpty; }

}  // namespace morvo
