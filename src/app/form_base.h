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

// An event of the whole program that all forms are told.
struct AppEvent {
    enum AppEventType { Hidden, Sleep, Browser, Exit, Resume };
    AppEventType Type;
    std::string Arg = {};  // the address, for Browser
};

// One screen. A form that is pushed onto the stack is initialised, then updated while it is on top
// and drawn while it can be seen. When it is popped it is finished. It may be pushed again later.
class FormBase : public TouchValueAccessor,
                 public IComponentContainer,
                 public std::enable_shared_from_this<FormBase> {
  public:
    explicit FormBase(int id) : id_(id) {}

    // ---- Called by the stack. If Init or Finish returns false it is called again in the next
    // frame; if Update does, in the same one.
    virtual bool Init() { return true; }
    virtual bool Update() { return true; }
    virtual void Draw(Graphics& g) { (void)g; }
    virtual bool Finish() { return true; }
    // Something moves between two updates, so more pictures are worth while.
    virtual bool Moves() { return false; }
    virtual bool Resume() { return true; }  // the program is back on the screen
    virtual void Suspend() {}
    virtual bool CheckMainWindow() const { return true; }  // false for a dialog
    virtual bool IsFilledScreen() const { return CheckMainWindow(); }
    // True: the forms below do not get the event.
    virtual bool ProcessEvent(const AppEvent& event) { return (void)event, false; }
    virtual bool ProcessBackKey() { return !CheckMainWindow(); }

    // Gets every touch of its regions before the surface does. False: the surface does not get it.
    virtual bool OnTouchEvent(const TouchEvent& event) { return (void)event, true; }
    // Whether its regions can be touched while `top` lies over it.
    virtual bool CanRegistTouchBelow(const FormBase& top) const { return (void)top, false; }

    int GetTouchValue(int type, int index) override { return (void)type, (void)index, 0; }
    void SetTouchValue(int type, int value) override { (void)type, (void)value; }
    virtual std::string TypeName() const { return "Form"; }  // for reports

    // ---- For the form itself
    virtual bool Push(const Ref<FormBase>& form);  // directly above this one
    virtual bool Pop();
    void SetSoftLabel(Canvas::SoftLabel left, Canvas::SoftLabel right, Canvas::SoftLabel soft3 = {},
                      Canvas::SoftLabel soft4 = {});
    // Pictures and updates a second while it is on top. With frameSkip a slow frame is made up for
    // by more updates.
    void SetFrameRate(int frameRate, int updateFrameRate = -1, bool frameSkip = false);
    bool CheckUsable() const;
    bool IsAlive() const;  // initialised and not finishing
    int GetId() const { return id_; }
    int GetProcessMode() const { return formProcMode_; }
    void SetProcessMode(int mode) { formProcMode_ = mode; }
    void SetFrameRate(bool frameSkip) { frameSkip_ = frameSkip; }
    const Canvas::SoftLabel& GetLeftSoftLabel() const { return softLabels_[0]; }
    const Canvas::SoftLabel& GetRightSoftLabel() const { return softLabels_[1]; }
    const Canvas::SoftLabel& GetSoftLabel3() const { return softLabels_[2]; }
    const Canvas::SoftLabel& GetSoftLabel4() const { return softLabels_[3]; }

  protected:
    void Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) override;
    std::vector<Ref<UIComponent>> Reachable() const override;

  private:
    friend class FormManagerBase;
    friend class UIComponent;
    void ShowSoftLabel() const;

    const int id_;
    int formProcMode_ = 0;
    FormManagerBase* formManager_ = nullptr;
    std::array<Canvas::SoftLabel, 4> softLabels_{"", ""};
    int frameRate_ = -1, updateFrameRate_ = -1;
    bool frameSkip_ = false;
};

}  // namespace morvo
