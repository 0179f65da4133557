#pragma once

#include <memory>
#include <string>

#include "app/canvas.h"
#include "app/touch.h"
#include "app/ui_component.h"
#include "base/ref.h"

namespace morvo {

class FormManagerBase;
class Graphics;

// What happens to the whole program and every screen may want to know.
struct AppEvent {
    enum AppEventType { Hidden, Sleep, Browser, Exit, Resume };
    AppEventType Type;
    std::string Arg = {};  // the address, for Browser
};

// One screen. Pushed onto the stack it is initialised, then updated while it is on top and drawn
// while it can be seen; popped, it is finished. The same form may be pushed again later.
class FormBase : public TouchValueAccessor,
                 public IComponentContainer,
                 public std::enable_shared_from_this<FormBase> {
  public:
    explicit FormBase(int id) : id_(id) {}

    // ---- Called by the stack. Init and Finish that answer false are asked again; an Update that
    // answers false runs again in the same frame.
    virtual bool Init() { return true; }
    virtual bool Update() { return true; }
    virtual void Draw(Graphics& g) { (void)g; }
    virtual bool Finish() { return true; }
    virtual bool Moves() { return false; }  // between two updates: more pictures would show it
    virtual bool Resume() { return true; }  // the program is back on the screen
    virtual void Suspend() {}
    virtual bool CheckMainWindow() const { return true; }  // false for a dialog
    virtual bool IsFilledScreen() const { return CheckMainWindow(); }
    // True: taken, the forms below do not get it.
    virtual bool ProcessEvent(const AppEvent& event) { return (void)event, false; }
    virtual bool ProcessBackKey() { return !CheckMainWindow(); }

    // Sees every touch of its regions before the surface does; false takes it.
    virtual bool OnTouchEvent(const TouchEvent& event) { return (void)event, true; }
    // Whether its regions can be touched although `top` lies over it.
    virtual bool CanRegistTouchBelow(const FormBase& top) const { return (void)top, false; }

    int GetTouchValue(int type, int index) override { return (void)type, (void)index, 0; }
    void SetTouchValue(int type, int value) override { (void)type, (void)value; }
    virtual std::string TypeName() const { return "Form"; }  // for reports

    // ---- For the form itself
    virtual bool Push(const Ref<FormBase>& form);  // directly above this one
    virtual bool Pop();
    void SetSoftLabel(Canvas::SoftLabel left, Canvas::SoftLabel right, Canvas::SoftLabel soft3 = {},
                      Canvas::SoftLabel soft4 = {});
    // Pictures and updates a second while it is on top; frameSkip makes up for slow frames.
    void SetFrameRate(int frameRate, int updateFrameRate = -1, bool frameSkip = false);
    bool CheckUsable() const;
    bool IsAlive() const;  // initialised and not finishing
    int GetId() const { return id_; }
    int GetProcessMode() const { return formProcMode_; }

  private:
    friend class FormManagerBase;
    void ShowSoftLabel() const;

    const int id_;
    int formProcMode_ = 0;
    FormManagerBase* formManager_ = nullptr;
    std::array<Canvas::SoftLabel, 4> softLabels_{"", ""};
    int frameRate_ = -1, updateFrameRate_ = -1;
    bool frameSkip_ = false;
};

}  // namespace morvo
