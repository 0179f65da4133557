#pragma once

#include <climits>
#include <string>
#include <string_view>
#include <vector>

#include "base/point.h"
#include "base/ref.h"

namespace morvo {

class Graphics;
class UIComponent;

// Holds components. It is a form, whose Update and Draw call UpdateComponents and DrawComponents,
// or another component. Those added last lie on top.
class IComponentContainer {
  public:
    // With its form, above all forms, only when its owner calls Draw.
    enum class DisplayModes { Form, Float, Manual };

    IComponentContainer() = default;
    virtual ~IComponentContainer() = default;
    IComponentContainer(const IComponentContainer&) = delete;

    template <class T>
    Ref<T> AddComponent(Ref<T> component, DisplayModes mode = DisplayModes::Form, int layer = 0) {
        component->DisplayMode = mode;
        component->Layer = layer;
        components_.push_back(component);
        return component;
    }
    void RemoveComponent(const UIComponent* component);
    // The first one of this kind and name; null if there is none.
    template <class T = UIComponent>
    Ref<T> GetComponent(std::string_view name = {}) const;
    const std::vector<Ref<UIComponent>>& GetComponents() const { return components_; }

    void UpdateComponents();  // the one on top first, so that it gets the keys
    void DrawComponents(Graphics& g, int beginLayer = INT_MIN, int lastLayer = INT_MAX);
    void DrawFloating(Graphics& g);  // with those inside components; called by the form manager

  private:
    std::vector<Ref<UIComponent>> components_;
};

// A part of a screen with a place of its own, which handles keys and registers its touch regions as
// it is drawn. If it is hidden or disabled, so are the components inside it.
class UIComponent : public IComponentContainer {
  public:
    explicit UIComponent(std::string name = "") : Name(std::move(name)) {}

    std::string Name;
    PointF Position;
    SizeF Size;
    int Alpha = 255, Layer = 0;
    bool Visible = true;
    bool Enable = true;  // without it, it gets no keys and touches
    DisplayModes DisplayMode = DisplayModes::Form;

    void Update();
    void Draw(Graphics& g);

  protected:
    virtual void OnUpdate() {}
    virtual void OnDraw(Graphics& g) { (void)g; }
};

template <class T>
Ref<T> IComponentContainer::GetComponent(std::string_view name) const {
    for (const Ref<UIComponent>& component : components_)
        if (name.empty() || component->Name == name)
            if (auto found = std::dynamic_pointer_cast<T>(component)) return found;
    return nullptr;
}

}  // namespace morvo
