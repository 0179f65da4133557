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

// Whoever holds components: a form, which updates and draws them where its own Update and Draw say
// so, or another component. What was added last lies on top.
class IComponentContainer {
  public:
    enum class DisplayModes { Form, Float, Manual };  // in its place, above all forms, by its owner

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

    void UpdateComponents();  // the one on top first: a key that it takes is gone
    void DrawComponents(Graphics& g, int beginLayer = INT_MIN, int lastLayer = INT_MAX);
    void DrawFloating(Graphics& g);  // those in other components, too; by the stack of forms

  private:
    std::vector<Ref<UIComponent>> components_;
};

// A piece of a screen that looks after itself: it knows its place, answers keys and registers its
// touch regions as it draws. Hidden or disabled, it spares its children, too.
class UIComponent : public IComponentContainer {
  public:
    explicit UIComponent(std::string name = "") : Name(std::move(name)) {}

    std::string Name;
    PointF Position;
    SizeF Size;
    int Alpha = 255, Layer = 0;
    bool Visible = true;
    bool Enable = true;  // takes input; without it nothing can be touched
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
