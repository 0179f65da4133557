#pragma once

namespace morvo {

// The game as the host sees it. The host calls it always on the same thread: Create and Start once,
// then in every frame Update to Repaint in this order, and the others between two frames.
class Program {
  public:
    virtual ~Program() = default;

    virtual void Create() {}
    virtual void Start() {}

    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void PreRender() {}
    virtual void Input() {}    // a finger touched, moved or let go in this frame
    virtual void Repaint() {}  // everything visible is drawn here
    // Whether something moves between the last update and the next: then the host may paint again.
    virtual bool Moves() { return false; }

    virtual void Pause(bool) {}
    virtual void Focus(bool) {}
    virtual void Close();   // the player or the desktop wants the program to end
    virtual void Quit() {}  // the last call
};

}  // namespace morvo
