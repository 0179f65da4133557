/*
 * Draws, blurs and copies pictures with OpenGL ES, in textures that have their own framebuffers.
 * Draw uploads its vertices once, then picks a shader, a sampler and a blend mode for each batch.
 * The screen is such a texture too: Find takes texture 0 for it, and ShowInWindow blits a picture
 * to the real window. target_ holds a copy of the current target's entry, and methods that bind
 * another framebuffer for a while bind this one again at the end; BlurPass leaves that to Blur.
 * Scissor, blend and sampler state is not restored, so code that depends on it sets it first.
 */
#include "host/desktop/gl_gpu.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <stdexcept>

namespace morvo {

namespace {

// Places are in pixels of the target. With a width of 320, x = 160 becomes 160 * 2 / 320 - 1 = 0,
// the middle. Nothing is flipped here, so the top row of a picture is row 0 of its texture.
constexpr const char* spriteVertex = R"(#version 300 es
precision highp float;
uniform vec2 size;
layout(location = 0) in vec2 place;
layout(location = 1) in vec3 texel;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 mixing;
out vec2 at;
flat out int layer;
out vec4 tint;
flat out vec4 towards;
void main() {
    gl_Position = vec4(place * 2.0 / size - 1.0, 0.0, 1.0);
    at = texel.xy;
    layer = int(texel.z);
    tint = color;
    towards = mixing;
}
)";

// Colors carry their alpha already multiplied in, so the mixing color is multiplied by c.a before
// it replaces a part of c.rgb. SMOOTH at four times the size has a width of 0.25: at = 3.3 is
// clamped to 3.5, the center of a texel, while at = 3.1 gives 3 + 0.1 / 0.25 = 3.4, a blend with
// the texel before.
constexpr const char* spriteFragment = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2DArray;
uniform sampler2DArray picture;
in vec2 at;
flat in int layer;
in vec4 tint;
flat in vec4 towards;
out vec4 result;
void main() {
#ifdef SMOOTH
    // Linear only across the width of one target pixel: sharp squares with soft edges.
    vec2 width = clamp(fwidth(at), 0.0001, 1.0);
    vec2 edge = floor(at + 0.5);
    vec2 place = edge + clamp((at - edge) / width, -0.5, 0.5);
    vec4 c = texture(picture, vec3(place / vec2(textureSize(picture, 0).xy), float(layer)));
#else
    vec4 c = texelFetch(picture, ivec3(ivec2(at), layer), 0);
#endif
#ifdef PLAIN
    result = c;
#else
    c.rgb += (towards.rgb * c.a - c.rgb) * towards.a;
    result = c * tint;
#endif
}
)";

// Needs no vertex buffer. The numbers 0, 1 and 2 give the corners (0, 0), (2, 0) and (0, 2), one
// triangle that reaches beyond the target and covers it fully.
constexpr const char* blurVertex = R"(#version 300 es
precision highp float;
out vec2 at;
void main() {
    at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}
)";

// The offset counts texels of the source, not of the target. With 0 all four samples fall on one
// point, and the pass is a plain linear copy.
constexpr const char* blurFragment = R"(#version 300 es
precision highp float;
precision highp sampler2DArray;
uniform sampler2DArray picture;
uniform float offset;
in vec2 at;
out vec4 result;
void main() {
    vec2 d = offset / vec2(textureSize(picture, 0).xy);
    result = 0.25 * (texture(picture, vec3(at + d, 0.0)) +
                     texture(picture, vec3(at - d, 0.0)) +
                     texture(picture, vec3(at + vec2(d.x, -d.y), 0.0)) +
                     texture(picture, vec3(at + vec2(-d.x, d.y), 0.0)));
}
)";

GLuint Compile(GLenum kind, std::string source, const char* define) {
    // GLSL demands #version before anything else, so the define goes behind the first line break.
    if (*define) source.insert(source.find('\n') + 1, std::string("#define ") + define + "\n");
    GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    // The result is not checked here: a shader that failed to compile makes the link fail, and
    // Link reports that.
    return shader;
}

GLuint Link(const char* vertex, const char* fragment, const char* define = "") {
    GLuint program = glCreateProgram();
    for (GLuint shader :
         {Compile(GL_VERTEX_SHADER, vertex, ""), Compile(GL_FRAGMENT_SHADER, fragment, define)}) {
        glAttachShader(program, shader);
        // Only marks the shader. It lives on as long as it is attached to the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        char log[1000] = "";
        glGetProgramInfoLog(program, sizeof log, nullptr, log);
        throw std::runtime_error(std::string("the graphics driver refuses a shader: ") + log);
    }
    return program;
}

// With an integer scale each texel covers whole pixels, so no edges have to be softened.
bool FallsOnPixels(std::span<const Gpu::Vertex> quads) {
    // Tests one axis. From 10 to 42 with texels 0 to 16, the factor is 2 and the start 10, which
    // fits. Up to 50 the factor 2.5 is rounded to 3, and 16 * 3 + 10 misses 50 by 8. Mirrored
    // quads get a negative factor and fail; a quad without texel width yields no finite numbers
    // and fails too.
    auto falls = [](float from, float to, float texelFrom, float texelTo) {
        float factor = std::round((to - from) / (texelTo - texelFrom));
        float start = from - texelFrom * factor;
        return factor >= 1 && std::abs(texelTo * factor + start - to) < 0.01f &&
               std::abs(start - std::round(start)) < 0.01f;
    };
    for (size_t i = 0; i < quads.size(); i += 4) {
        const Gpu::Vertex &a = quads[i], &b = quads[i + 1], &c = quads[i + 2];
        // Expects the corners in order around the quad, with the first edge horizontal and the
        // second vertical. Rotated quads fail here and keep their soft edges.
        if (a.y != b.y || b.x != c.x || !falls(a.x, c.x, a.u, c.u) || !falls(a.y, c.y, a.v, c.v))
            return false;
    }
    return true;
}

}  // namespace

GlGpu::GlGpu(int width, int height) {
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize_);
    programs_[PLAIN] = Link(spriteVertex, spriteFragment, "PLAIN");
    programs_[SHARP] = Link(spriteVertex, spriteFragment);
    programs_[SMOOTH] = Link(spriteVertex, spriteFragment, "SMOOTH");
    programs_[BLUR] = Link(blurVertex, blurFragment);

    glGenSamplers(1, &linear_);
    glSamplerParameteri(linear_, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glSamplerParameteri(linear_, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glSamplerParameteri(linear_, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(linear_, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);

    glGenVertexArrays(1, &vertexArray_);
    // The vertex array and both buffers stay bound from here on. ReserveQuads and Draw rely on
    // this and fill them without binding. The index buffer belongs to the state of the vertex
    // array, so the array must be bound first.
    glBindVertexArray(vertexArray_);
    glGenBuffers(2, buffers_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
    auto attribute = [](GLuint index, int count, GLenum type, size_t offset) {
        glEnableVertexAttribArray(index);
        // Bytes are normalized, so 255 arrives in the shader as 1.0. Floats pass unchanged.
        glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, x));
    attribute(1, 3, GL_FLOAT, offsetof(Vertex, u));
    attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, mix));

    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    uint32_t white = 0xFFFFFFFF;
    white_ = CreateTexture(1, 1, 1);
    Upload(white_, 0, 0, 0, 1, 1, &white);
    // On this first call there is no old screen to copy, and Destroy(0) finds nothing. Afterwards
    // target_ is valid.
    ResizeScreen(width, height);
}

const GlGpu::Store& GlGpu::Find(Texture texture) const {
    // The reference stays valid when other textures are added to the map, but not after Destroy of
    // this one.
    auto found = stores_.find(texture ? texture : screen_);
    if (found == stores_.end()) throw std::logic_error("unknown texture");
    return found->second;
}

Gpu::Texture GlGpu::CreateTexture(int width, int height, int layers) {
    if (width < 1 || height < 1 || width > maxTextureSize_ || height > maxTextureSize_)
        throw std::invalid_argument("a texture cannot be that large");
    Texture texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    // This storage cannot change its size later, which is why ResizeScreen creates a new texture.
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, width, height, layers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    stores_[texture] = {width, height, 0};
    return texture;
}

void GlGpu::Upload(Texture texture, int layer, int x, int y, int width, int height,
                   const uint32_t* pixels) {
    changes++;
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, x, y, layer, width, height, 1, GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels);
}

Gpu::Texture GlGpu::CreateTarget(int width, int height) {
    Texture texture = CreateTexture(width, height, 1);
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, 0);
    stores_[texture].framebuffer = framebuffer;
    // The new storage has undefined content and must be cleared. glClear obeys the scissor
    // rectangle, so a rectangle left by Draw would spare a part.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer);
    return texture;
}

void GlGpu::Destroy(Texture texture) {
    auto found = stores_.find(texture);
    if (found == stores_.end()) return;
    // Must be known before the entry is erased. If the current target goes away, the screen
    // becomes the target. An unknown texture or 0 is ignored.
    bool isTarget = found->second.framebuffer && found->second.framebuffer == target_.framebuffer;
    if (found->second.framebuffer) glDeleteFramebuffers(1, &found->second.framebuffer);
    glDeleteTextures(1, &texture);
    stores_.erase(found);
    if (isTarget) SetTarget(0);
}

// Stretches the old picture to the new size, because the game does not paint again below a panel.
void GlGpu::ResizeScreen(int width, int height) {
    changes++;
    Texture old = screen_;
    // screen_ must change before the old texture is destroyed, since Destroy may call
    // SetTarget(0), which looks up screen_. The last call makes the screen the target with its new
    // size, even if another target was set before.
    screen_ = CreateTarget(width, height);
    if (old) Copy(old, screen_);
    Destroy(old);
    SetTarget(0);
}

void GlGpu::SetTarget(Texture target) {
    target_ = Find(target);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer);
    // The vertex shader maps the target's size to the whole viewport, so the two must agree.
    glViewport(0, 0, target_.width, target_.height);
}

void GlGpu::Clear(uint32_t color) {
    changes++;
    // Red is in the lowest byte and alpha in the highest: 0x800000FF gives red 1, green and blue
    // 0, alpha 128 / 255.
    auto part = [color](int shift) { return float(color >> shift & 255) / 255; };
    glDisable(GL_SCISSOR_TEST);
    glClearColor(part(0), part(8), part(16), part(24));
    glClear(GL_COLOR_BUFFER_BIT);
}

// The indices depend only on the number of quads. So they are created once, for the largest number.
void GlGpu::ReserveQuads(size_t count) {
    if (count <= quads_) return;
    // At least doubles, so that slowly growing counts do not rebuild the buffer each time: from
    // 100, a need of 101 gives 200, a need of 250 gives 250.
    quads_ = std::max(count, quads_ * 2);
    std::vector<uint32_t> indices;
    indices.reserve(quads_ * 6);
    // Two triangles share a diagonal. The second quad gets 4, 5, 6 and 4, 6, 7.
    for (uint32_t first = 0; first < quads_ * 4; first += 4)
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint32_t)),
                 indices.data(), GL_STATIC_DRAW);
}

void GlGpu::Draw(std::span<const Vertex> vertices, std::span<const Batch> batches) {
    changes++;
    ReserveQuads(vertices.size() / 4);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(),
                 GL_STREAM_DRAW);
    glEnable(GL_SCISSOR_TEST);
    for (const Batch& batch : batches) {
        // The cast keeps the sum from overflowing 32 bits. Batches before the bad one are already
        // drawn when this throws.
        if (size_t(batch.firstQuad) + batch.quads > vertices.size() / 4)
            throw std::out_of_range("a batch reaches beyond its vertices");
        int left = std::clamp(batch.left, 0, target_.width);
        int top = std::clamp(batch.top, 0, target_.height);
        // The lower limit is left, so a reversed rectangle becomes empty instead of getting a
        // negative width, which glScissor refuses. With a width of 320, -10 to 400 becomes 0 to
        // 320, and 50 to 20 becomes 50 to 50 and is skipped.
        int right = std::clamp(batch.right, left, target_.width);
        int bottom = std::clamp(batch.bottom, top, target_.height);
        if (left == right || top == bottom || !batch.quads) continue;
        glScissor(left, top, right - left, bottom - top);

        // Most pictures are drawn without changes. This case is much faster on machines without a
        // real GPU.
        auto corners = vertices.subspan(size_t(batch.firstQuad) * 4, size_t(batch.quads) * 4);
        bool isPlain =
            std::ranges::all_of(corners, [](const Vertex& v) { return v.color == ~0u && !v.mix; });
        bool isSmooth = batch.smooth && !FallsOnPixels(corners);
        // SMOOTH comes first because it also applies tint and mixing; PLAIN ignores both.
        GLuint program = programs_[isSmooth ? SMOOTH : isPlain ? PLAIN : SHARP];
        glUseProgram(program);
        glUniform2f(glGetUniformLocation(program, "size"), target_.width, target_.height);
        glBindTexture(GL_TEXTURE_2D_ARRAY, batch.texture ? batch.texture : white_);
        // A sampler overrides the filter of the texture. 0 brings back the texture's own nearest
        // filter, also after Blur, which leaves linear_ bound.
        glBindSampler(0, isSmooth ? linear_ : 0);
        if (batch.blend == Blend::Replace) {
            glDisable(GL_BLEND);
        } else {
            bool subtract = batch.blend == Blend::Subtract;
            glEnable(GL_BLEND);
            // Subtract takes the source color from the target, 0.8 - 0.3 = 0.5, but still adds up
            // alpha as usual. Erase adds nothing and only fades: alpha 0.25 leaves 0.75 of color
            // and alpha.
            glBlendEquationSeparate(subtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD, GL_FUNC_ADD);
            GLenum source = batch.blend == Blend::Erase ? GL_ZERO : GL_ONE;
            glBlendFuncSeparate(source, subtract ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, source,
                                GL_ONE_MINUS_SRC_ALPHA);
        }
        // The offset is in bytes, with six indices of four bytes for each quad: quad 10 starts at
        // 240.
        glDrawElements(GL_TRIANGLES, GLsizei(batch.quads * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t(batch.firstQuad) * 6 * 4));
    }
}

void GlGpu::ReadPixels(Texture target, int x, int y, int width, int height, uint32_t* pixels) {
    // Needs a target or 0. A texture from CreateTexture has framebuffer 0, which is the window.
    glBindFramebuffer(GL_FRAMEBUFFER, Find(target).framebuffer);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer);
}

void GlGpu::Flush() { glFlush(); }

// Relies on Blur for the program, the linear sampler, and blending and scissor switched off.
void GlGpu::BlurPass(Texture from, const Store& to, float offset) {
    glBindFramebuffer(GL_FRAMEBUFFER, to.framebuffer);
    glViewport(0, 0, to.width, to.height);
    glUniform1f(glGetUniformLocation(programs_[BLUR], "offset"), offset);
    glBindTexture(GL_TEXTURE_2D_ARRAY, from);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

// Uses four samples around each pixel. They are farther away in each pass. The picture has a
// quarter of the size.
void GlGpu::Blur(Texture target, float spread, int iterations) {
    if (iterations < 1) return;
    changes++;
    Texture full = target ? target : screen_;
    Store store = Find(full);
    Texture from = CreateTarget(std::max(1, store.width / 4), std::max(1, store.height / 4));
    Texture to = CreateTarget(std::max(1, store.width / 4), std::max(1, store.height / 4));
    glDisable(GL_BLEND);
    glDisable(GL_SCISSOR_TEST);
    glUseProgram(programs_[BLUR]);
    glBindSampler(0, linear_);
    // An offset of 1 puts each linear sample between four texels, so a small pixel averages its
    // whole block of 4 by 4.
    BlurPass(full, Find(from), 1);
    for (int i = 0; i < iterations; i++) {
        BlurPass(from, Find(to), 0.5f + float(i) * spread);
        // The newest result is in from after each swap. With a spread of 1 the offsets are 0.5,
        // 1.5, 2.5 and so on.
        std::swap(from, to);
    }
    BlurPass(from, store, 0);
    Destroy(from);
    Destroy(to);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer);
    glViewport(0, 0, target_.width, target_.height);
}

void GlGpu::Copy(Texture from, Texture to) {
    const Store &source = Find(from), &goal = Find(to);
    // A blit is cut by the scissor rectangle too.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, goal.framebuffer);
    glBlitFramebuffer(0, 0, source.width, source.height, 0, 0, goal.width, goal.height,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer);
}

void GlGpu::ShowInWindow(Texture picture, int windowHeight, float scale) {
    const Store& source = Find(picture);
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // In the window, rows count from the bottom.
    int width = int(std::lround(float(source.width) * scale)),
        height = int(std::lround(float(source.height) * scale));
    // The swapped rows turn the picture upright and align it with the top. A height of 240 at
    // scale 2 in a window of 500 fills rows 500 down to 20. Whole scales keep sharp texels, others
    // are filtered.
    glBlitFramebuffer(0, 0, source.width, source.height, 0, windowHeight, width,
                      windowHeight - height, GL_COLOR_BUFFER_BIT,
                      scale == std::floor(scale) ? GL_NEAREST : GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer);
}

}  // namespace morvo
