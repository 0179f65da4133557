#pragma once

namespace morvo {

// The interface of the game for the host. The host calls it always on the same thread: first Create
// and Start, then in each frame Update to Repaint in this order, and the other functions between
// two frames.
class Program {
  public:
    virtual ~Program() = default;

    virtual void Create() {}
    virtual void Start() {}

    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void PreRender() {}
    virtual void Input() {}    // a finger was pressed, moved or released in this frame
    virtual void Repaint() {}  // draws everything that is visible
    // Whether something moves between the last update and the next one. Then the host can paint
    // more pictures.
    virtual bool Moves() { return false; }

    virtual void Pause(bool) {}
    virtual void Focus(bool) {}
    virtual void Close();   // the player or the desktop wants to end the program
    virtual void Quit() {}  // the last call
};

}  // namespace morvo
