#pragma once

namespace morvo {

// The order of what is drawn inside a section.
class MeshManager {
  public:
    // Layers with a higher number cover lower ones.
    void SetDepthLayer(int layer) { layer_ = layer; }
    int GetDepthLayer() const { return layer_; }
    // What has a smaller depth lies behind; `back` puts it behind everything that has not.
    void SetDepth(int depth, bool back = false);
    int GetDepth() const { return depth_; }

  private:
    int layer_ = 0, depth_ = 0;
};

}  // namespace morvo
