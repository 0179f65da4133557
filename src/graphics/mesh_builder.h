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

// Adds triangles with one material to the drawing. Positions are in target pixels. z points away
// from the viewer and starts at the depth of the manager. u and v are parts of the picture from 0
// to 1; v starts at its lower edge.
class MeshBuilder {
  public:
    static constexpr ColorF kWhite{1, 1, 1, 1};

    MeshBuilder(MeshManager& manager, Material& material)
        : manager_(manager), material_(material) {}

    // Starts a shape. The indices of its vertices start again with 0.
    void ReadyAddition();
    void AddVertex(float x, float y, float z, float u, float v, const ColorF& color = kWhite);
    void AddVertex(float x, float y, float z, const ColorF& color) {
        AddVertex(x, y, z, 0, 0, color);
    }
    void AddIndex(int vertex);  // three of them make a triangle
    void AddIndicies(std::span<const int> vertices);
    void AddTriangleIndicies();  // for the first three vertices
    void AddQuadIndicies();      // for the first four, in the order of the outline

    // A part of the picture in an area, or between four corners, starting with the upper left one
    void AddQuad(const RectangleF& to, float tu, float tv, float tw, float th,
                 const ColorF& color = kWhite);
    void AddQuad(const Vector3D (&corners)[4], float tu, float tv, float tw, float th,
                 const ColorF& color = kWhite);

    int GetTriangleCount() const { return triangles_; }  // since the start of the paint
    int GetVertexCount() const { return vertices_; }
    int GetLayer() const;  // the layer of the next shape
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
    std::vector<int> open_;  // indices of an incomplete triangle
    int triangles_ = 0, vertices_ = 0;
};

}  // namespace morvo
