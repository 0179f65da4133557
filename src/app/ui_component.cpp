#include "app/ui_component.h"

#include "app/surface_manager_base.h"
#include "graphics/graphics.h"

namespace morvo {

void IComponentContainer::RemoveComponent(const UIComponent* component) {
    std::erase_if(components_, [&](const auto& held) { return held.get() == component; });
}

void IComponentContainer::UpdateComponents() {
    auto components = components_;  // a copy, since components may be added and removed meanwhile
    for (size_t i = components.size(); i-- > 0;) components[i]->Update();
}

void IComponentContainer::DrawComponents(Graphics& g, int beginLayer, int lastLayer) {
    for (const Ref<UIComponent>& component : components_)
        if (component->DisplayMode == DisplayModes::Form && component->Layer >= beginLayer &&
            component->Layer <= lastLayer)
            component->Draw(g);
}

void IComponentContainer::DrawFloating(Graphics& g) {
    for (const Ref<UIComponent>& component : components_)
        if (component->DisplayMode == DisplayModes::Float)
            component->Draw(g);
        else if (component->Visible)
            component->DrawFloating(g);
}

void UIComponent::Update() {
    if (!Visible || !Enable || Alpha <= 0) return;
    OnUpdate();
    UpdateComponents();
}

void UIComponent::Draw(Graphics& g) {
    if (!Visible || Alpha <= 0) return;
    SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    struct Drawing {
        Graphics& g;
        SurfaceBase* surface;
        bool touch = surface && surface->IsTouchRegistEnable();
        Font font = g.GetFont();
        ~Drawing() {
            g.PopRenderMode();
            g.SetFont(font);
            if (surface) surface->SetTouchRegistEnable(touch);
        }
    } drawing{g, surface};
    g.PushRenderMode();
    if (Alpha < 255) g.SetRenderMode(Graphics::OP_ADD, Alpha, 255 - Alpha);
    if (surface && !Enable) surface->SetTouchRegistEnable(false);
    OnDraw(g);
    DrawComponents(g);
}

}  // namespace morvo
