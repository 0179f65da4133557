#pragma once
#include "base/ref.h"
#include "game/game.h"

namespace morvo {
class Graphics;
class ResourceManager;
}  // namespace morvo

namespace game {

// Shown while something takes time: the current task, its progress, and a hint that changes every
// three seconds.
class LoadingBanner {
  public:
    enum Label {
        DISP_TYPE_LOAD = 0,
        DISP_TYPE_CONNECT,
        DISP_TYPE_GET_TIME,
        DISP_TYPE_LOAD_RESOURCE,
        DISP_TYPE_ATLAS,
        DISP_TYPE_MAP,
    };

    // `hintFlag` 0 shows all hints, else only those with one of these flags.
    explicit LoadingBanner(int hintFlag = 0);

    void Update();
    void Draw(morvo::Graphics& g, int label, int percent = -1) const;

  private:
    void DrawLots();

    Ref<morvo::ResourceManager> pictures_;
    int hintFlag_;
    int hintId_ = -1;
    int frame_ = 0;
};

}  // namespace game
