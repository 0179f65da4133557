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

// An event of the program that is sent to all forms.
struct AppEvent {
    enum AppEventType { Hidden, Sleep, Browser, Exit, Resume };
    AppEventType Type;
    std::string Arg = {};  // for Browser: the address
};

// A screen. When a form is pushed onto the stack, it is initialised. Then it is updated while it is
// on top, and drawn while it is visible. When it is popped, it is finished. It can be pushed again
// later.
class FormBase : public TouchValueAccessor,
                 public IComponentContainer,
                 public std::enable_shared_from_this<FormBase> {
  public:
    explicit FormBase(int id) : id_(id) {}

    // ---- Called by the stack. If Init or Finish returns false, it is called again in the next
    // frame. If Update returns false, it is called again in the same frame.
    virtual bool Init() { return true; }
    virtual bool Update() { return true; }
    virtual void Draw(Graphics& g) { (void)g; }
    virtual bool Finish() { return true; }
    // Whether something moves between two updates. Then more pictures are painted.
    virtual bool Moves() { return false; }
    virtual bool Resume() { return true; }  // the program is visible again
    virtual void Suspend() {}
    virtual bool CheckMainWindow() const { return true; }  // false for a dialog
    virtual bool IsFilledScreen() const { return CheckMainWindow(); }
    // True: the forms below do not get the event.
    virtual bool ProcessEvent(const AppEvent& event) { return (void)event, false; }
    virtual bool ProcessBackKey() { return !CheckMainWindow(); }

    // Gets each touch of the form's areas before the surface. False: the surface does not get it.
    virtual bool OnTouchEvent(const TouchEvent& event) { return (void)event, true; }
    // Whether the form's areas can be touched while `top` is above it.
    virtual bool CanRegistTouchBelow(const FormBase& top) const { return (void)top, false; }

    int GetTouchValue(int type, int index) override { return (void)type, (void)index, 0; }
    void SetTouchValue(int type, int value) override { (void)type, (void)value; }
    virtual std::string TypeName() const { return "Form"; }  // for reports

    // ---- For derived forms
    virtual bool Push(const Ref<FormBase>& form);  // directly above this form
    virtual bool Pop();
    void SetSoftLabel(Canvas::SoftLabel left, Canvas::SoftLabel right, Canvas::SoftLabel soft3 = {},
                      Canvas::SoftLabel soft4 = {});
    // Pictures and updates per second while the form is on top. With frameSkip, additional updates
    // follow after a slow frame.
    void SetFrameRate(int frameRate, int updateFrameRate = -1, bool frameSkip = false);
    bool CheckUsable() const;
    bool IsAlive() const;  // initialised, and not finishing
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
