/*
 * Turns vertices and indices into quads for the list of the mesh manager. AddVertex collects the
 * corners of a shape, and the index functions pick from them and go through Add, which attaches
 * the material state, clip area and drawing order. The corners stay until ReadyAddition, so
 * several triangles can share them.
 */
#include "graphics/mesh_builder.h"

#include <stdexcept>

#include "graphics/graphics_state.h"
#include "graphics/image.h"
#include "graphics/material.h"
#include "graphics/mesh_manager.h"

namespace morvo {

void MeshBuilder::ReadyAddition() {
    shape_.clear();
    open_.clear();
}

int MeshBuilder::GetLayer() const { return manager_.GetDepthLayer(); }

void MeshBuilder::AddVertex(float x, float y, float z, float u, float v, const ColorF& color) {
    const TextureRegion& region = material_.GetRegion();
    Gpu::Vertex vertex = material_.Paint(color);
    vertex.x = x, vertex.y = y;
    // Converts to positions in the texture, where y runs down. With region.y = 64 and a height of
    // 32, v = 1 gives 64 and v = 0 gives 96.
    vertex.u = float(region.x) + u * float(region.width);
    vertex.v = float(region.y) + (1 - v) * float(region.height);
    shape_.push_back({vertex, z});
    vertices_++;
}

void MeshBuilder::AddIndex(int vertex) {
    open_.push_back(vertex);
    if (open_.size() < 3) return;
    Add(open_[0], open_[1], open_[2], open_[2]);
    open_.clear();
}
void MeshBuilder::AddIndicies(std::span<const int> vertices) {
    for (int vertex : vertices) AddIndex(vertex);
}
void MeshBuilder::AddTriangleIndicies() { Add(0, 1, 2, 2); }
void MeshBuilder::AddQuadIndicies() { Add(0, 1, 2, 3); }

void MeshBuilder::Add(int a, int b, int c, int d) {
    // Checked before anything is counted or added, so a wrong index leaves the quad list as it
    // was.
    for (int vertex : {a, b, c, d})
        if (vertex < 0 || size_t(vertex) >= shape_.size())
            throw std::out_of_range(fmt::format("vertex {} of {}", vertex, shape_.size()));
    triangles_ += c == d ? 1 : 2;
    Gpu::Batch state = material_.GetState();
    const Graphics::State& context = manager_.GetContext();
    if (context.clipEnable) {
        const Rectangle& clip = context.clipRegion;
        state.left = clip.left, state.top = clip.top;
        state.right = clip.right, state.bottom = clip.bottom;
    }
    int64_t order = context.GetOrder(manager_, material_.RenderQueueOffset);
    // The first corner decides for the whole quad, the fraction of its z is cut off, and an order
    // of 0 stays 0.
    if (order) order -= int64_t(shape_[size_t(a)].z);
    // These quads are drawn again in later frames, so the list must keep their texture region
    // alive.
    if (context.keepsPictures)
        if (auto region = material_.HoldRegion()) manager_.quads.Hold(std::move(region));
    Gpu::Vertex* quad = manager_.quads.Add(state, order);
    for (int vertex : {a, b, c, d}) *quad++ = shape_[size_t(vertex)].vertex;
}

void MeshBuilder::AddQuad(const RectangleF& to, float tu, float tv, float tw, float th,
                          const ColorF& color) {
    AddQuad({{to.left, to.top, 0},
             {to.right, to.top, 0},
             {to.right, to.bottom, 0},
             {to.left, to.bottom, 0}},
            tu, tv, tw, th, color);
}
void MeshBuilder::AddQuad(const Vector3D (&corners)[4], float tu, float tv, float tw, float th,
                          const ColorF& color) {
    // Drops vertices and open indices left from before, so the new corners are 0 to 3.
    ReadyAddition();
    for (int i = 0; i < 4; i++) {
        const Vector3D& corner = corners[i];
        AddVertex(corner.x, corner.y, corner.z, i == 1 || i == 2 ? tu + tw : tu,
                  i < 2 ? tv + th : tv, color);
    }
    AddQuadIndicies();
}

}  // namespace morvo
