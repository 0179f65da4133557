#pragma once

namespace morvo {

// The order of what is drawn inside a section: higher layers cover lower ones; within a layer a
// greater depth covers a smaller one, and among equals the later covers the earlier.
class MeshManager {
  public:
    static constexpr int kDepthBack = -750'000;

    void SetDepthLayer(int layer) { layer_ = layer; }
    int GetDepthLayer() const { return layer_; }
    // `back` puts it behind everything drawn without it.
    void SetDepth(int depth, bool back = false) { depth_ = back ? depth + kDepthBack : depth; }
    int GetDepth() const { return depth_; }
    void Reset() { *this = {}; }

  private:
    int layer_ = 0;
    int depth_ = kDepthBack + 1024;  // until one is set: behind almost everything
};

}  // namespace morvo
