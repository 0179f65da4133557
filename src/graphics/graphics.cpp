/*
 * Keeps the settings of a drawing context and turns them into the transform, clip, modes and depth
 * that drawings use. BeginPaint resets the drawing settings and makes the context current;
 * EndPaint closes what is still open, then sends the buffer to the screen target or fills a
 * picture. Many settings have a stack, where a push saves the old value and a pop brings it back.
 * Positions pass through the local matrix, the outer matrix, and then the scale and position of
 * the world. Clips are kept in target pixels.
 */
#include "graphics/graphics.h"

#include <algorithm>
#include <stdexcept>

#include "base/profiler.h"
#include "graphics/graphics_state.h"
#include "graphics/image.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {

// Removes and returns the last entry of a stack. A pop without a push does nothing.
template <class T>
std::optional<T> Pop(std::vector<T>& stack) {
    if (stack.empty()) return {};
    T value = std::move(stack.back());
    stack.pop_back();
    return value;
}

int Byte(int value) { return std::clamp(value, 0, 255); }

}  // namespace

Graphics* Graphics::current_;
int32_t Graphics::background_ = WHITE;

Graphics::Graphics() : Graphics(std::make_unique<State>()) {}
Graphics::Graphics(std::unique_ptr<State> state) : state_(std::move(state)) {}
Graphics::~Graphics() {
    // EndPaint stores the drawings in the picture, so it has to run before the state goes away.
    // Its exceptions are logged, because one that leaves a destructor ends the program.
    if (state_->picture) try {
            EndPaint();
        } catch (const std::exception& error) {
            ReportOnce(fmt::format("drawing into a picture: {}", error.what()));
        }
    if (current_ == this) current_ = nullptr;
}

Graphics* Graphics::GetCurrent() { return current_; }
bool Graphics::IsGUI() const { return state_->isGui; }
int Graphics::GetTargetWidth() const { return state_->width; }
int Graphics::GetTargetHeight() const { return state_->height; }

void Graphics::BeginPaint(int width, int height, uint32_t target) {
    for (auto& mesh : state_->meshes)
        if (mesh) mesh->BeginMesh();
    ContinuePaint(width, height, target);
}

void Graphics::ContinuePaint(int width, int height, uint32_t target) {
    state_->target = target;
    state_->width = width;
    state_->height = height;
    state_->buffer.Clear();
    state_->texts.Clear();
    state_->sections = 0;
    state_->linearFilter = true;
    state_->figureClip = {};  // an error may have interrupted the last paint
    state_->glMatrix.reset();
    // Needs the width and height from above. The figure clip has to be empty by now, or this would
    // draw the leftovers of an interrupted paint.
    ResetRender();
    if (state_->isGui) state_->Clear(background_);
    current_ = this;
}

void Graphics::EndPaint() {
    // Comes first, so that the clipped layer is already on the real target when the rest is closed
    // and sent. Sections left open are then ended by force.
    ClearFigureClip();
    while (state_->sections > 0) EndGLRender(true);
    state_->CloseSection();
    if (state_->isGui) Renderer::Get().Send(state_->target, state_->buffer);
    if (state_->picture) state_->FillPicture();
    if (current_ == this) current_ = nullptr;
}

// Empties the stacks, so pops that belong to earlier pushes do nothing afterwards. The linear
// filter and the section matrix are not touched here; ContinuePaint resets them.
void Graphics::ResetRender() {
    State& s = *state_;
    ClearFigureClip();
    s.renderModes.clear(), s.blendModes.clear(), s.origins.clear(), s.fonts.clear();
    s.clips.clear(), s.clipEnables.clear(), s.imageClips.clear(), s.states.clear();
    s.frames.clear(), s.depthOffsets.clear(), s.renderQueues.clear();
    s.imageClip.reset();
    ClearLocalMatrix();
    // Takes effect through ClearRenderRect at the end, which sets the origin and so updates the
    // world.
    s.scale = 100;
    s.SetRenderMode({});
    s.SetBlendMode({});
    s.flipMode = FLIP_NONE;
    s.color = BLACK;
    s.clipEnable = s.isGui;
    s.font = Font();
    s.text = TextState::outside;
    if (s.isGui) Font::ClearLocalizeSettings();
    SetCurrentMeshManager(0);
    s.mesh->ResetDepth();
    s.depthOffset = 0;
    s.renderQueue = 0;
    ClearRenderRect();
}

// --- Colour and modes

void Graphics::SetColor(int32_t argb) { state_->color = argb; }
void Graphics::SetColor(int r, int g, int b, int a) { SetColor(GetColorOfRGB(r, g, b, a)); }
int32_t Graphics::GetColor() const { return state_->color; }
int32_t Graphics::GetColorOfRGB(int r, int g, int b, int a) {
    // Alpha is shifted as unsigned, because 255 << 24 does not fit an int. Parts out of range are
    // clamped: (300, -5, 16, 255) gives 0xFFFF0010.
    return int32_t(uint32_t(Byte(a)) << 24 | uint32_t(Byte(r) << 16 | Byte(g) << 8 | Byte(b)));
}

void Graphics::SetRenderMode(int op, int srcRatio, int dstRatio) {
    // The two ratios of an addition should share 255: 128 and 128 become 128 and 127, just as the
    // overload with one ratio chooses them.
    if (op == OP_ADD && srcRatio + dstRatio == 256) dstRatio--;
    state_->SetRenderMode({op, srcRatio, dstRatio});
}
void Graphics::SetRenderMode(int op, int srcRatio) {
    SetRenderMode(op, srcRatio, op == OP_ADD ? 255 - srcRatio : 255);
}
void Graphics::SetRenderMode() { state_->SetRenderMode({}); }
int Graphics::GetRenderModeOperator() const { return state_->renderMode.op; }
int Graphics::GetRenderModeSrcRatio() const { return state_->renderMode.src; }
int Graphics::GetRenderModeDstRatio() const { return state_->renderMode.dst; }
void Graphics::PushRenderMode() { state_->renderModes.push_back(state_->renderMode); }
void Graphics::PushRenderMode(int op, int srcRatio, int dstRatio) {
    PushRenderMode();
    SetRenderMode(op, srcRatio, dstRatio);
}
void Graphics::PopRenderMode() {
    if (auto mode = Pop(state_->renderModes)) state_->SetRenderMode(*mode);
}

void Graphics::SetBlendMode(int mode, int32_t color) {
    if (mode < BLEND_NONE || mode > BLEND_GRAYSCALE)
        throw std::invalid_argument(fmt::format("blend mode {}", mode));
    state_->SetBlendMode({mode, color});
}
void Graphics::SetBlendMode(int mode, int r, int g, int b, int a) {
    SetBlendMode(mode, GetColorOfRGB(r, g, b, a));
}
void Graphics::PushBlendMode() { state_->blendModes.push_back(state_->blendMode); }
void Graphics::PushBlendMode(int mode, int32_t color) {
    PushBlendMode();
    SetBlendMode(mode, color);
}
void Graphics::PushBlendMode(int mode, int r, int g, int b, int a) {
    PushBlendMode(mode, GetColorOfRGB(r, g, b, a));
}
void Graphics::PopBlendMode() {
    if (auto mode = Pop(state_->blendModes)) state_->SetBlendMode(*mode);
}
int Graphics::GetBlendMode() const { return state_->blendMode.mode; }
int32_t Graphics::GetBlendColor() const { return state_->blendMode.color; }

void Graphics::SetFlipMode(int mode) { state_->flipMode = mode; }
void Graphics::LinearFilter(bool enable) { state_->linearFilter = enable; }
bool Graphics::IsLinearFilter() const { return state_->linearFilter; }

// --- Position and size

void Graphics::SetOrigin(float x, float y) {
    state_->origin = {x, y};
    // Has to follow a change of origin or scale, because GetScreenMatrix works with the derived
    // world values.
    state_->UpdateWorld();
}
int Graphics::GetOriginX() const { return int(state_->origin.x); }
int Graphics::GetOriginY() const { return int(state_->origin.y); }
float Graphics::GetOriginFX() const { return state_->origin.x; }
float Graphics::GetOriginFY() const { return state_->origin.y; }
void Graphics::PushOrigin() { state_->origins.push_back(state_->origin); }
void Graphics::PushOrigin(float x, float y, bool concat) {
    PushOrigin();
    if (concat)
        SetOrigin(state_->origin.x + x, state_->origin.y + y);
    else
        SetOrigin(x, y);
}
void Graphics::PopOrigin() {
    if (auto origin = Pop(state_->origins)) SetOrigin(origin->x, origin->y);
}

void Graphics::Scale(float percent) {
    state_->scale = percent;
    state_->UpdateWorld();
}
float Graphics::GetScale() const { return state_->scale; }

void Graphics::SetRenderRect(int x, int y, int w, int h) {
    // Cuts to whole pixels after scaling: 3 at 150 percent becomes 4. The 0.01 saves products that
    // land just below a whole number from losing a pixel.
    auto scaled = [&](int value) { return float(int(float(value) * state_->scale / 100 + 0.01f)); };
    state_->renderX = scaled(x), state_->renderY = scaled(y);
    state_->renderW = scaled(w), state_->renderH = scaled(h);
    SetOrigin(0, 0);
    ClearClip();
}
void Graphics::ClearRenderRect() {
    state_->renderX = state_->renderY = 0;
    state_->renderW = float(state_->width), state_->renderH = float(state_->height);
    SetOrigin(0, 0);
    ClearClip();
}

void Graphics::Screen(int w, int h) {
    State& s = *state_;
    // Black at 128 over the picture at 127 of 255 leaves it about half as bright.
    SetRenderMode(OP_ADD, 128, 127);
    s.color = BLACK;
    FillClipRect(0, 0, float(s.width), float(s.height));
    SetRenderMode();
    // At scale 100, a width of 600 on a target of 800 starts at 100.
    SetRenderRect((s.width - w) / 2, (s.height - h) / 2, w, h);
}

// The two stacks grow together: transforms keeps the whole transform before the push, for
// PopMatrix, and levels keeps the single matrix, for GetMatrix and InsertMatrix. PreConcat makes
// the newest matrix the first to be applied.
void Graphics::PushMatrix(const Matrix& matrix) {
    State& s = *state_;
    s.transforms.push_back(s.transform);
    s.levels.push_back(matrix);
    s.transform.local.PreConcat(matrix);
    s.transform.turned = true;
}
void Graphics::PopMatrix() {
    Pop(state_->levels);
    if (auto transform = Pop(state_->transforms))
        state_->transform = *transform;
    else
        ReportOnce("PopMatrix の呼び出し回数が PushMatrix を超えています");
}
void Graphics::SetMatrix(const Matrix& matrix) {
    State& s = *state_;
    if (s.levels.empty()) {  // replaces origin, scale and render rectangle until one changes
        // Undoes the last steps of GetScreenMatrix in reverse, so that its result is the given
        // matrix. With world position 10 and scale 2, a shift of 50 is stored as (50 - 10) / 2 =
        // 20, which later gives 20 * 2 + 10 = 50 again.
        Matrix outer = matrix;
        outer.PostTranslate(-s.worldX, -s.worldY);
        s.transform = {Matrix(), outer.PostScale(1 / s.worldScale, 1 / s.worldScale, 0, 0), true};
        return;
    }
    // Starts from the product before the last push, so the new matrix replaces the old one instead
    // of adding to it.
    s.transform.local = s.transforms.back().local;
    s.levels.back() = matrix;
    s.transform.local.PreConcat(matrix);
}
bool Graphics::CheckLocalMatrix() const { return state_->transform.turned; }
bool Graphics::CheckLocalCoordinate() const { return !state_->frames.empty(); }
Matrix Graphics::GetMatrix() const {
    return state_->levels.empty() ? GetScreenMatrix() : state_->levels.back();
}
// The index counts from the innermost local origin and is clamped. Saved transforms contain the
// matrices before them, so the list is popped and pushed again: M at index 1 turns A, B into A, M,
// B, and at index 9 into A, B, M.
void Graphics::InsertMatrix(int index, const Matrix& matrix) {
    State& s = *state_;
    size_t outside = s.frames.empty() ? 0 : s.frames.back().levels;
    std::vector<Matrix> levels(s.levels.begin() + ptrdiff_t(outside), s.levels.end());
    levels.insert(levels.begin() + std::clamp(index, 0, int(levels.size())), matrix);
    while (s.levels.size() > outside) PopMatrix();
    for (const Matrix& level : levels) PushMatrix(level);
}
void Graphics::RemoveMatrix(int index) {
    State& s = *state_;
    size_t outside = s.frames.empty() ? 0 : s.frames.back().levels;
    std::vector<Matrix> levels(s.levels.begin() + ptrdiff_t(outside), s.levels.end());
    // Here an index outside the list is ignored, not clamped.
    if (index < 0 || size_t(index) >= levels.size()) return;
    levels.erase(levels.begin() + index);
    while (s.levels.size() > outside) PopMatrix();
    for (const Matrix& level : levels) PushMatrix(level);
}
void Graphics::ClearLocalMatrix() {
    State& s = *state_;
    s.levels.clear(), s.transforms.clear();
    s.transform = {};
    // The frames themselves stay, so that each EndLocalCoordination still finds its own. Their
    // level counts return to 0, because InsertMatrix would otherwise start behind the end of the
    // emptied list.
    for (State::Frame& frame : s.frames) frame = {};
}
Matrix Graphics::GetLocalMatrix() const {
    Matrix matrix = state_->transform.local;
    return matrix.PostConcat(state_->transform.outer);
}
Matrix Graphics::GetScreenMatrix() const {
    const State& s = *state_;
    return GetLocalMatrix()
        .PostScale(s.worldScale, s.worldScale, 0, 0)
        .PostTranslate(s.worldX, s.worldY);
}
// The local matrix moves into the outer one, followed by the shift to (x, y), and new matrices
// start afresh. With a local scale of 2 and the origin (100, 50), the point (10, 0) comes to (120,
// 50) before the older outer matrix is applied.
void Graphics::BeginLocalCoordination(float x, float y) {
    State& s = *state_;
    s.frames.push_back({s.transform, s.levels.size()});
    Matrix outer = s.transform.local;
    outer.PostTranslate(x, y).PostConcat(s.transform.outer);
    s.transform = {Matrix(), outer, true};
}
// Restores the transform but not the matrix stacks, so matrices pushed since the beginning have to
// be popped first.
void Graphics::EndLocalCoordination() {
    if (auto frame = Pop(state_->frames)) state_->transform = frame->transform;
}

// Returns the upper left corner of a box that is anchored at (x, y). Without flags this is the
// point itself; centre wins over right, and middle over bottom. A width of 51 centred at 100
// starts at 75.
std::pair<int, int> Graphics::GetAnchorPosition(int x, int y, int width, int height, int anchor) {
    if (anchor & ANCHOR_CENTER)
        x -= width / 2;
    else if (anchor & ANCHOR_RIGHT)
        x -= width;
    if (anchor & ANCHOR_MIDDLE)
        y -= height / 2;
    else if (anchor & ANCHOR_BOTTOM)
        y -= height;
    return {x, y};
}
std::pair<float, float> Graphics::GetAnchorPositionF(float x, float y, float width, float height,
                                                     int anchor) {
    // Half of the width is cut to a whole number, so that whole positions stay whole, as in the
    // integer version.
    if (anchor & ANCHOR_CENTER)
        x -= float(int(width * 0.5f));
    else if (anchor & ANCHOR_RIGHT)
        x -= width;
    if (anchor & ANCHOR_MIDDLE)
        y -= float(int(height * 0.5f));
    else if (anchor & ANCHOR_BOTTOM)
        y -= height;
    return {x, y};
}

std::pair<float, float> Graphics::GetTransPoint(float x, float y) const {
    auto point = state_->Map({}, {x, y});
    return {point.x, point.y};
}
// Maps two opposite corners and returns edges, not a size. After a turn this is not a bounding
// box, and left can be greater than right.
RectangleF Graphics::GetTransRect(float x, float y, float w, float h) const {
    auto [left, top] = GetTransPoint(x, y);
    auto [right, bottom] = GetTransPoint(x + w, y + h);
    return {left, top, right, bottom};
}

// --- Clipping

void Graphics::SetClip(float x, float y, float w, float h) {
    // Replaces the old clip, even where it reaches beyond it. The area is mapped now, so a later
    // origin or matrix does not move it.
    RectangleF r = state_->Map({x, y, w, h});
    state_->SetClipArea({r.left, r.top, r.Width(), r.Height()});
}
void Graphics::ClipRect(float x, float y, float w, float h, bool push) {
    if (push) PushClip();
    RectangleF r = state_->Map({x, y, w, h});
    const State::Area& old = state_->clip;
    float left = std::max(r.left, old.x), top = std::max(r.top, old.y);
    float right = std::min(r.right, old.x + old.w), bottom = std::min(r.bottom, old.y + old.h);
    // Areas that do not meet give an empty clip, never a negative size: from 0 to 100 and from 150
    // to 200 leave a width of max(0, 100 - 150) = 0.
    state_->SetClipArea({left, top, std::max(0.f, right - left), std::max(0.f, bottom - top)});
}
void Graphics::PushClip() { state_->clips.push_back(state_->clip); }
void Graphics::PushClip(float x, float y, float w, float h) {
    PushClip();
    SetClip(x, y, w, h);
}
void Graphics::PopClip() {
    if (auto clip = Pop(state_->clips)) state_->SetClipArea(*clip);
}
void Graphics::ClearClip() {
    const State& s = *state_;
    state_->SetClipArea({s.renderX, s.renderY, s.renderW, s.renderH});
}
Rectangle Graphics::GetClip() const {
    const State::Area& clip = state_->clip;
    // Position and size are cut separately: x 10.6 and width 20.6 give 10 to 30.
    return {int(clip.x), int(clip.y), int(clip.x) + int(clip.w), int(clip.y) + int(clip.h)};
}

// Returns the current clip, which can be smaller than the rectangle given to SetRenderRect.
RectF Graphics::GetRenderRect() const {
    const State::Area& clip = state_->clip;
    return {clip.x, clip.y, clip.w, clip.h};
}

bool Graphics::SetClipEnable(bool enable) {
    state_->clipEnable = enable;
    return true;
}
bool Graphics::IsClipEnable() const { return state_->clipEnable; }
void Graphics::PushClipEnable() { state_->clipEnables.push_back(state_->clipEnable); }
void Graphics::PushClipEnable(bool enable) {
    PushClipEnable();
    SetClipEnable(enable);
}
void Graphics::PopClipEnable() {
    if (auto enable = Pop(state_->clipEnables)) SetClipEnable(*enable);
}

void Graphics::SetImageClip(float x, float y, float w, float h) {
    state_->imageClip = State::Area{x, y, w, h};
}
void Graphics::PushImageClip() { state_->imageClips.push_back(state_->imageClip); }
void Graphics::PushImageClip(float x, float y, float w, float h) {
    PushImageClip();
    SetImageClip(x, y, w, h);
}
void Graphics::PopImageClip() {
    // A saved entry can itself be empty. The test only asks whether there was an entry, so a pop
    // can also bring back the state without an image clip.
    if (auto clip = Pop(state_->imageClips)) state_->imageClip = *clip;
}
void Graphics::ClearImageClip() { state_->imageClip.reset(); }
std::optional<RectF> Graphics::GetImageClip() const {
    if (!state_->imageClip) return {};
    const State::Area& clip = *state_->imageClip;
    return RectF{clip.x, clip.y, clip.w, clip.h};
}

// Prepares two pictures of the target's size: outside, which starts opaque and gets holes where
// figures are drawn, and layer, which later takes the things to clip. While clipping is off
// nothing begins, and with no figure clip open the other calls return at step None.
void Graphics::SetFigureClipBegin(bool clear) {
    State& s = *state_;
    if (!s.clipEnable) return;
    ClearFigureClip();
    // Buffered drawings belong to the old target and have to leave before the switch.
    s.SendNow();
    Renderer& renderer = Renderer::Get();
    s.figureClip = {renderer.pages.CreateTarget(s.width, s.height),
                    renderer.pages.CreateTarget(s.width, s.height), s.target,
                    State::FigureClip::Cutting};
    s.imagePasses.reset();
    s.target = s.figureClip.outside->texture;
    renderer.gpu.SetTarget(s.target);
    renderer.gpu.Clear(0xFF000000);
    if (!clear)
        s.AddUpright(s.clipRegion.left, s.clipRegion.top, s.clipRegion.right, s.clipRegion.bottom,
                     renderer.pages.White(), {1, 1, 0, 0}, s.ShapePasses(WHITE));
}
// Covering closes holes again, so the order of figures counts: a ring is a large figure with mode
// true, then a small one with mode false.
void Graphics::SetFigureClipMode(bool clip) {
    State& s = *state_;
    if (s.figureClip.step == State::FigureClip::None) return;
    s.figureClip.step = clip ? State::FigureClip::Cutting : State::FigureClip::Covering;
    s.imagePasses.reset();
}
void Graphics::SetFigureClipEnd() {
    State& s = *state_;
    if (s.figureClip.step == State::FigureClip::None) return;
    s.SendNow();
    s.figureClip.step = State::FigureClip::Using;
    s.imagePasses.reset();
    s.target = s.figureClip.layer->texture;
}
// Erases from the layer what outside still covers, then lays the rest over the original target. A
// pixel in no figure is opaque in outside, so it vanishes from the layer and the picture below
// remains visible.
void Graphics::ClearFigureClip() {
    State& s = *state_;
    if (s.figureClip.step == State::FigureClip::None) return;
    if (s.figureClip.step != State::FigureClip::Using) SetFigureClipEnd();
    float w = float(s.width), h = float(s.height);
    auto cover = [&](const TextureRegion& region, Gpu::Blend blend) {
        s.AddUpright(0, 0, w, h, region, {0, 0, w, h}, {{{~0u, 0, blend}}, 1});
    };
    s.CloseSection();  // the outside is drawn last, at any depth
    cover(*s.figureClip.outside, Gpu::Blend::Erase);
    // The two covers go to different targets, so the first has to be sent before the switch.
    s.SendNow();
    s.target = s.figureClip.target;
    cover(*s.figureClip.layer, Gpu::Blend::Over);
    s.figureClip.step = State::FigureClip::None;  // its pictures are needed until they are drawn
}

// Notes how deep the stacks are, not the values: a setting changed without a push survives
// EndState. Depth offsets and local origins are not counted.
void Graphics::BeginState() {
    const State& s = *state_;
    // The order has to match the fields of the entry. They are all sizes, so a swap would still
    // compile.
    state_->states.push_back({s.clips.size(), s.fonts.size(), s.renderModes.size(),
                              s.transforms.size(), s.blendModes.size(), s.clipEnables.size(),
                              s.origins.size(), s.renderQueues.size(), s.imageClips.size()});
}
// Uses the normal pop methods, so that restored values take effect as usual. A stack that is
// already shorter stays as it is.
void Graphics::EndState() {
    auto depths = Pop(state_->states);
    if (!depths) return;
    const State& s = *state_;
    while (s.clips.size() > depths->clips) PopClip();
    while (s.fonts.size() > depths->fonts) PopFont();
    while (s.renderModes.size() > depths->renderModes) PopRenderMode();
    while (s.transforms.size() > depths->transforms) PopMatrix();
    while (s.blendModes.size() > depths->blendModes) PopBlendMode();
    while (s.clipEnables.size() > depths->clipEnables) PopClipEnable();
    while (s.origins.size() > depths->origins) PopOrigin();
    while (s.renderQueues.size() > depths->renderQueues) PopRenderQueue();
    while (s.imageClips.size() > depths->imageClips) PopImageClip();
}

// --- Sections

void Graphics::BeginGLRender(bool clipEnable) {
    if (!state_->isGui) return;
    // Finishes what was drawn so far, so that it is not sorted together with the new section.
    state_->CloseSection();
    state_->sections++;
    state_->glMatrix.reset();
    PushClipEnable(clipEnable);
}
void Graphics::EndGLRender(bool force) {
    if (!state_->isGui || !state_->sections) return;
    PopClipEnable();
    // Leaving an inner section only counts down, for example from 2 to 1, and the outer one goes
    // on. Force closes all levels at once.
    if (--state_->sections && !force) return;
    state_->sections = 1;  // the last section still has to be sorted
    state_->CloseSection();
    state_->sections = 0;
    state_->glMatrix.reset();
}
void Graphics::FlushGLRender(bool) {
    auto sample = Profiler::BeginSample("FlushGLRender");
    if (IsGLRender()) state_->CloseSection();
}
bool Graphics::IsGLRender() const { return state_->isGui && state_->sections > 0; }
void Graphics::SetGLMatrix(const Transform& matrix) {
    if (IsGLRender()) state_->glMatrix = matrix;
}

// There is no depth or stencil buffer to clear, because new drawings always cover older ones.
void Graphics::GLClear(bool, bool color, bool, int32_t argb) {
    // -1 has the same bits as opaque white, but selects black here.
    if (color) state_->Clear(argb == -1 ? BLACK : argb);
}

// Recording belongs to the current mesh manager, so the same one has to be current at
// EndMeshRecord.
void Graphics::BeginMeshRecord() { state_->mesh->quads.BeginRecord(); }
Ref<MeshRecord> Graphics::EndMeshRecord() { return state_->mesh->quads.EndRecord(); }
MeshManager& Graphics::GetMeshManager() { return *state_->mesh; }
MeshManager& Graphics::GetMeshManager(int id) { return state_->GetMesh(id); }
void Graphics::SetCurrentMeshManager(int id) { state_->mesh = &state_->GetMesh(id); }
void Graphics::SetMaterial(const Ref<Material>& material) {
    state_->material = material;
    state_->imagePasses.reset();
}

void Graphics::SetRenderQueue(int queue) { state_->renderQueue = queue; }
int Graphics::GetRenderQueue() const { return state_->renderQueue; }
void Graphics::PushRenderQueue() { state_->renderQueues.push_back(state_->renderQueue); }
void Graphics::PushRenderQueue(int queue) {
    PushRenderQueue();
    SetRenderQueue(queue);
}
void Graphics::PopRenderQueue() {
    if (auto queue = Pop(state_->renderQueues)) SetRenderQueue(*queue);
}

void Graphics::SetDepth(float depth) {
    // The mesh takes whole numbers: offset 1.5 and depth 0.25 at scale 100 give 175. Finer
    // differences than the scale can express are lost.
    state_->mesh->SetDepth(int(state_->depthScale * (state_->depthOffset + depth)));
}
void Graphics::SetDepthScale(float scale) { state_->depthScale = scale; }
void Graphics::SetDepthOffset(float offset) {
    state_->depthOffset = offset;
    // Applies the offset at once and replaces the depth set before, so drawing goes on at the
    // offset itself.
    SetDepth(0);
}
float Graphics::GetDepthOffset() const { return state_->depthOffset; }
void Graphics::PushDepthOffset() { state_->depthOffsets.push_back(state_->depthOffset); }
void Graphics::PushDepthOffset(float offset) {
    PushDepthOffset();
    SetDepthOffset(state_->depthOffset + offset);
}
void Graphics::PopDepthOffset() {
    if (auto offset = Pop(state_->depthOffsets)) state_->depthOffset = *offset;
}

}  // namespace morvo
