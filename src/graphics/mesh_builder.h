#pragma once

#include <span>
#include <vector>

#include "graphics/color_f.h"
#include "graphics/rectangle.h"
#include "graphics/transform.h"
#include "host/gpu.h"

namespace morvo {

class Material;
class MeshManager;

// Adds triangles of one material to what is being drawn. Places are target pixels; z leads away
// from the viewer, beginning at the depth of the manager. u and v are shares of the picture, v from
// its lower edge.
class MeshBuilder {
  public:
    static constexpr ColorF kWhite{1, 1, 1, 1};

    MeshBuilder(MeshManager& manager, Material& material)
        : manager_(manager), material_(material) {}

    // A shape of vertices: begun here, its indices count from its first one.
    void ReadyAddition();
    void AddVertex(float x, float y, float z, float u, float v, const ColorF& color = kWhite);
    void AddVertex(float x, float y, float z, const ColorF& color) {
        AddVertex(x, y, z, 0, 0, color);
    }
    void AddIndex(int vertex);  // three of them make a triangle
    void AddIndicies(std::span<const int> vertices);
    void AddTriangleIndicies();  // of the first three vertices
    void AddQuadIndicies();      // of the first four, around the edge

    // A part of the picture over an area, or between four corners from the left upper one on
    void AddQuad(const RectangleF& to, float tu, float tv, float tw, float th,
                 const ColorF& color = kWhite);
    void AddQuad(const Vector3D (&corners)[4], float tu, float tv, float tw, float th,
                 const ColorF& color = kWhite);

    int GetTriangleCount() const { return triangles_; }  // since the paint began
    int GetVertexCount() const { return vertices_; }
    int GetLayer() const;  // in which the next shape is drawn
    void Reset() { triangles_ = vertices_ = 0, ReadyAddition(); }

  private:
    struct Corner {
        Gpu::Vertex vertex;
        float z;
    };
    void Add(int a, int b, int c, int d);

    MeshManager& manager_;
    Material& material_;
    std::vector<Corner> shape_;
    std::vector<int> open_;  // indices of a triangle that isn't whole yet
    int triangles_ = 0, vertices_ = 0;
};

}  // namespace morvo
