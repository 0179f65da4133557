#pragma once

#include <any>
#include <climits>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "app/keypad.h"
#include "app/touch.h"
#include "base/point.h"
#include "base/ref.h"

namespace morvo {

class FormBase;
class Graphics;
class Image;
class Offscreen;
class UIComponent;

// Contains components. It is another component, or a form whose Update and Draw call
// UpdateComponents and DrawComponents. Components that were added later are above earlier ones.
class IComponentContainer {
  public:
    // Drawn with its form, above all forms, or only when its owner calls Draw.
    enum class DisplayModes { Form, Float, Manual };

    IComponentContainer() = default;
    virtual ~IComponentContainer();
    IComponentContainer(const IComponentContainer&) = delete;

    // A floating component belongs to the nearest form.
    template <class T>
    Ref<T> AddComponent(Ref<T> component, DisplayModes mode, int layer = 0) {
        return Attach(component, mode, layer), component;
    }
    template <class T>
    Ref<T> AddComponent(Ref<T> component) {
        return AddComponent(component, component->DefaultDisplayMode, component->DefaultLayer);
    }
    // The component is disposed when no container has it any more.
    void RemoveComponent(UIComponent* component);
    // The first component of this type with this name; null: there is none. A form also finds
    // components that float above other forms.
    template <class T = UIComponent>
    Ref<T> GetComponent(std::string_view name = {}) const;
    // … of exactly this type.
    Ref<UIComponent> GetComponent(const std::type_info& type, std::string_view name = {}) const;
    const std::vector<Ref<UIComponent>>& GetComponents() const { return components_; }

    void UpdateComponents();  // the top one first; components in a component: the lowest first
    void DrawComponents(Graphics& g) { DrawComponents(g, INT_MIN, INT_MAX); }
    void DrawComponents(Graphics& g, int layer) { DrawComponents(g, layer, layer); }
    void DrawComponents(Graphics& g, int beginLayer, int lastLayer);
    void DrawFloating(Graphics& g);  // called by the form manager

  protected:
    virtual void Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer);
    virtual std::vector<Ref<UIComponent>> Reachable() const { return components_; }

  private:
    std::vector<Ref<UIComponent>> components_;
};

// A picture that a component draws itself. It is drawn again only if the component requests it, or
// while its form is on top.
class UIOffscreen {
  public:
    explicit UIOffscreen(UIComponent& component) : component_(component) {}
    ~UIOffscreen();
    UIOffscreen(const UIOffscreen&) = delete;

    void SetEnable(bool enable);
    void SetOrder(int order);      // lower ones are drawn first
    void SetDensity(int density);  // pixels for each pixel of the component
    bool Enable() const { return enable_; }
    int Order() const { return order_; }
    int Density() const { return density_; }
    const Ref<Offscreen>& Object() const { return object_; }  // null while it is not in use
    Ref<morvo::Image> Image() const;                          // draw it in OnDraw
    void ResetOffscreen();

  private:
    UIComponent& component_;
    int order_ = 0, density_ = 1;
    bool enable_ = false;
    Ref<Offscreen> object_;
};

// A part of a screen with its own position, keys and touch areas. It must be held by a Ref. It is
// updated after it was drawn for the first time. If it is hidden or disabled, so are the components
// inside it.
class UIComponent : public IComponentContainer, public std::enable_shared_from_this<UIComponent> {
  public:
    // Gets no keys; gets keys like others; gets all keys, and others get none.
    enum class KeyInputModes { Disable, Modeless, Modal };

    explicit UIComponent(std::string name = "") : Name(std::move(name)), Offscreen(*this) {}
    ~UIComponent() override;
    static UIComponent* Current() { return current_; }  // that is being drawn or updated

    std::string Name;
    int Alpha = 255, Layer = 0;
    bool Enable = false;                   // false: it gets no keys and touches
    bool Origin = true;                    // false: positions start at the corner of the screen
    int32_t BackColor = 0, ForeColor = 0;  // the first one fills its Offscreen
    DisplayModes DisplayMode = DisplayModes::Form, DefaultDisplayMode = DisplayModes::Form;
    int DefaultLayer = 0;
    KeyInputModes KeyInputMode = KeyInputModes::Disable;
    morvo::Keypad Keypad;
    UIOffscreen Offscreen;
    std::any Option;  // for its owner
    std::function<void(UIComponent&)> PreUpdate;
    std::function<void(UIComponent&, Graphics&, SurfaceBase*)> PreDraw;

    PointF GetPosition() const { return position_; }
    SizeF GetSize() const { return size_; }
    void SetPosition(PointF position);
    void SetSize(SizeF size);
    void SetPosition(float x, float y, float width, float height);
    bool GetVisible() const { return visible_; }
    void SetVisible(bool visible);
    bool GetBlur() const;
    void SetBlur(bool on);               // for its Offscreen
    void Refresh() { refresh_ = true; }  // draws the Offscreen again
    FormBase* GetForm() const;           // the form that contains it
    UIComponent* GetParent() const { return parent_; }
    bool IsDispose() const { return disposed_; }

    void Update();
    void Draw(Graphics& g);
    void Draw(Graphics& g, float x, float y, float width, float height);
    void Dispose();
    bool DoTouchEvent(const TouchEvent& e) { return !Enable || OnTouchEvent(e); }
    TouchValue DoGetTouchValue(int type, int index) {
        return Enable ? GetTouchValue(type, index) : TouchValue(0);
    }
    bool DoSetTouchValue(int type, int value) { return Enable && SetTouchValue(type, value); }

  protected:
    virtual void PositionChanged() {}
    virtual void SizeChanged() {}
    virtual void VisibleChanged() {}
    virtual void OnAddComponent(IComponentContainer& parent) { (void)parent; }
    virtual void OnRemoveComponent(IComponentContainer& parent) { (void)parent; }
    virtual void OnDispose() {}
    virtual void OnPreUpdate() {}  // also called while it is disabled
    virtual void OnUpdate() {}
    virtual void OnPreDraw(Graphics& g, SurfaceBase* surface) { (void)g, (void)surface; }
    virtual void OnDraw(Graphics& g, float x, float y, float width, float height) {
        (void)g, (void)x, (void)y, (void)width, (void)height;
    }
    // Events of its touch areas. False: nothing else gets the event.
    virtual bool OnTouchEvent(const TouchEvent& e) { return (void)e, true; }
    virtual TouchValue GetTouchValue(int type, int index) {
        return (void)type, (void)index, TouchValue(0);
    }
    virtual bool SetTouchValue(int type, int value) { return (void)type, (void)value, false; }
    // The contents of its Offscreen: a layer that stays until Refresh, and one that is always drawn
    // again.
    virtual void OnOffscreenLayout(int& width, int& height) { (void)width, (void)height; }
    virtual void OnStaticRender(Graphics& g, morvo::Offscreen& offscreen) {
        (void)g, (void)offscreen;
    }
    virtual void OnDynamicRender(Graphics& g, morvo::Offscreen& offscreen) {
        (void)g, (void)offscreen;
    }
    void Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) override;

  private:
    friend class IComponentContainer;
    friend class UIOffscreen;
    friend class FormBase;
    void InvokeAddComponent(IComponentContainer& parent);
    void InvokeRemoveComponent(IComponentContainer& parent);
    bool IsFormOnTop() const;
    bool DynamicRender(Graphics& g, morvo::Offscreen& offscreen);

    static inline UIComponent* current_ = nullptr;
    PointF position_;
    SizeF size_;
    bool visible_ = true, refresh_ = false, forceRender_ = false, disposed_ = false;
    int drawCall_ = 0;
    FormBase* form_ = nullptr;
    UIComponent* parent_ = nullptr;
    std::vector<IComponentContainer*> containers_;
};

template <class T>
Ref<T> IComponentContainer::GetComponent(std::string_view name) const {
    for (const Ref<UIComponent>& component : Reachable())
        if (name.empty() || component->Name == name)
            if (auto found = std::dynamic_pointer_cast<T>(component)) return found;
    return nullptr;
}

}  // namespace morvo
