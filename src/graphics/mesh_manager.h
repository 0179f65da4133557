#pragma once

#include <algorithm>
#include <map>
#include <memory>

#include "base/ref.h"
#include "graphics/graphics.h"
#include "graphics/mesh_builder.h"
#include "graphics/quad_list.h"

namespace morvo {

class Material;

// Collects drawings and sorts them inside a section. Higher layers cover lower ones. Inside a
// layer, a greater depth covers a smaller one. At the same depth, later drawings cover earlier
// ones.
class MeshManager {
  public:
    static constexpr int kDepthBack = -750'000;

    explicit MeshManager(const Graphics::State& context) : context_(context) {}

    void SetDepthLayer(int layer) { layer_ = layer; }
    int GetDepthLayer() const { return layer_; }
    // `back` places it behind everything that is drawn without it.
    void SetDepth(int depth, bool back = false) {
        front_ = std::max(front_, depth_);
        depth_ = back ? depth + kDepthBack : depth;
    }
    int GetDepth() const { return depth_; }
    void SetDepthFront() { depth_ = std::max(depth_, front_); }  // the greatest depth so far
    static constexpr int GetDepthMin() { return kDepthBack + 1; }
    static constexpr int GetDepthMax() { return -kDepthBack; }
    static constexpr int GetDepthBack() { return kDepthBack; }
    void ResetDepth() { layer_ = 0, depth_ = front_ = kFirstDepth; }

    // For your own triangles with this material
    MeshBuilder& GetMeshBuilder(const Ref<Material>& material);

    void BeginMesh();  // starts again without quads
    void EndMesh() { quads.Sort(); }
    void EndAlterRender();  // the same after a part was added or removed
    void Clear();           // also removes the builders

    const Graphics::State& GetContext() const { return context_; }

    QuadList quads;

  private:
    static constexpr int kFirstDepth = kDepthBack + 1024;  // the default: behind almost all

    const Graphics::State& context_;
    int layer_ = 0, depth_ = kFirstDepth, front_ = kFirstDepth;
    std::map<Ref<Material>, MeshBuilder> builders_;
};

}  // namespace morvo
