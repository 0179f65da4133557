/*
 * Keeps a tree of components and carries updates, drawing and removal through it. A container
 * holds references to its components, while a component keeps plain pointers back to its
 * containers, so both sides must change together. The first visible draw runs the first full
 * update and renders the offscreen picture; updates before it stop early. Temporary state such as
 * the keypad, font, blending and touch registration is put back by the destructors of small local
 * structs.
 */
#include "app/ui_component.h"

#include "app/form_manager_base.h"
#include "app/surface_manager_base.h"
#include "base/numbers.h"
#include "graphics/graphics.h"
#include "graphics/offscreen.h"
#include "graphics/renderer.h"

namespace morvo {

// ---- Containers

IComponentContainer::~IComponentContainer() {
    // A component can outlive its container through other references, so its plain pointers back
    // to here are cleared. No removal callback runs from this loop.
    for (const Ref<UIComponent>& component : components_) {
        std::erase(component->containers_, this);
        component->parent_ = nullptr;
        component->form_ = nullptr;
    }
}

void IComponentContainer::Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) {
    component->DisplayMode = mode;
    component->Layer = layer;
    components_.push_back(component);
    component->InvokeAddComponent(*this);
}

void IComponentContainer::RemoveComponent(UIComponent* component) {
    auto at = std::ranges::find_if(components_,
                                   [&](const auto& held) { return held.get() == component; });
    if (at == components_.end()) return;
    // The reference is moved out to keep the component alive during its callbacks. The list no
    // longer holds it by then, so a nested call for the same component finds nothing and returns.
    Ref<UIComponent> removed = std::move(*at);
    components_.erase(at);
    removed->InvokeRemoveComponent(*this);
}

Ref<UIComponent> IComponentContainer::GetComponent(const std::type_info& type,
                                                   std::string_view name) const {
    for (const Ref<UIComponent>& component : Reachable()) {
        const UIComponent& found = *component;
        // The type must match exactly: a class derived from it isn't found. An empty name accepts
        // the first component of that type.
        if (typeid(found) == type && (name.empty() || found.Name == name)) return component;
    }
    return nullptr;
}

void IComponentContainer::UpdateComponents() {
    auto components = components_;  // a copy, because components can be added and removed
    for (size_t i = components.size(); i-- > 0;) components[i]->Update();
}

// Both layer bounds are inclusive. Within one call the order is that of attachment, not of layers,
// so a caller that needs layers stacked must draw them in separate calls.
void IComponentContainer::DrawComponents(Graphics& g, int beginLayer, int lastLayer) {
    auto components = components_;
    for (const Ref<UIComponent>& component : components)
        if (component->DisplayMode == DisplayModes::Form && component->Layer >= beginLayer &&
            component->Layer <= lastLayer)
            component->Draw(g);
}

void IComponentContainer::DrawFloating(Graphics& g) {
    auto components = components_;
    for (const Ref<UIComponent>& component : components)
        if (component->DisplayMode == DisplayModes::Float) component->Draw(g);
}

// ---- Its place in the tree of components

UIComponent::~UIComponent() {
    if (current_ == this) current_ = nullptr;
}

FormBase* UIComponent::GetForm() const {
    return form_ ? form_ : parent_ ? parent_->GetForm() : nullptr;
}

bool UIComponent::IsFormOnTop() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return GetForm() && forms && forms->GetTopForm() == GetForm();
}

void UIComponent::Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) {
    // A floating component goes to the form if there is one, and parent_ isn't set here in that
    // case.
    if (FormBase* form = GetForm(); form && mode == DisplayModes::Float)
        return form->Attach(component, mode, layer);
    // Must come before the base call, whose callbacks may already ask for the form, which is found
    // through the parent.
    component->parent_ = this;
    IComponentContainer::Attach(component, mode, layer);
}

void UIComponent::InvokeAddComponent(IComponentContainer& parent) {
    // Lets a component that was disposed of be attached, and later disposed of, again.
    disposed_ = false;
    containers_.push_back(&parent);
    OnAddComponent(parent);
    Offscreen.ResetOffscreen();
}

void UIComponent::InvokeRemoveComponent(IComponentContainer& parent) {
    // Dispose empties this list before it calls the containers, so the pointer may already be
    // gone.
    if (auto at = std::ranges::find(containers_, &parent); at != containers_.end())
        containers_.erase(at);
    OnRemoveComponent(parent);
    // A component held by two containers survives the first removal and is disposed of at the
    // second.
    if (containers_.empty()) Dispose();
    Offscreen.ResetOffscreen();
}

void UIComponent::Dispose() {
    // Removal and disposal call each other. The flag is set first, so the inner call returns here
    // and the cleanup runs once.
    if (std::exchange(disposed_, true)) return;
    Ref<UIComponent> self = weak_from_this().lock();  // the containers may hold the last references
    // The list is swapped for an empty one because RemoveComponent comes back to
    // InvokeRemoveComponent, which would otherwise erase from the list during the loop.
    for (IComponentContainer* container : std::exchange(containers_, {}))
        container->RemoveComponent(this);
    form_ = nullptr;
    parent_ = nullptr;
    while (!GetComponents().empty()) {
        Ref<UIComponent> last = GetComponents().back();
        RemoveComponent(last.get());
        // Does nothing if the removal has already disposed of the child. A child that other
        // containers still hold is taken out of those, too.
        last->Dispose();
    }
    OnDispose();
}

// ---- Properties

void UIComponent::SetPosition(PointF position) {
    position_ = position;
    PositionChanged();
}
void UIComponent::SetSize(SizeF size) {
    size_ = size;
    SizeChanged();
}
void UIComponent::SetPosition(float x, float y, float width, float height) {
    SetPosition({x, y});
    SetSize({width, height});
}
void UIComponent::SetVisible(bool visible) {
    visible_ = visible;
    VisibleChanged();
}
bool UIComponent::GetBlur() const { return Offscreen.Object() && Offscreen.Object()->GetBlur(); }
void UIComponent::SetBlur(bool on) {
    if (!Offscreen.Object()) return;
    // The picture needs one new rendering without the blur, even where DynamicRender would
    // otherwise keep the old one.
    if (GetBlur() && !on) forceRender_ = true;
    Offscreen.Object()->SetBlur(on);
}

// ---- Updates and events

void UIComponent::Update() {
    Keypad.DecideKeyState();
    OnPreUpdate();
    if (auto hook = PreUpdate) hook(*this);  // a copy, because it can remove itself
    // PreUpdate has already run, so it can make a hidden component visible again. Returning here
    // skips the children as well.
    if (!Enable || !visible_ || Alpha <= 0 || drawCall_ == 0) return;
    {
        Canvas& canvas = Canvas::GetInstance();
        struct Updating {
            UIComponent& component;
            Canvas& canvas;
            UIComponent* before = std::exchange(current_, &component);
            morvo::Keypad& outer = canvas.CurrentKeypad();
            ~Updating() {
                current_ = before;
                canvas.SetCurrentKeypad(&outer);
                outer.Merge(component.Keypad);  // unused keys go to the outer component
            }
        } updating{*this, canvas};
        canvas.SetCurrentKeypad(&Keypad);
        OnUpdate();
    }
    // The outer keypad is current again at this point, so unused keys of the children go there and
    // not to this component's keypad.
    auto components = GetComponents();  // a copy, because components can be added and removed
    for (const Ref<UIComponent>& component : components) component->Update();
}

void UIComponent::Draw(Graphics& g) {
    SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    // Origin is copied so that a hook changing it can't unbalance the push and pop. Enable is
    // restored too, so a change made to it while drawing lasts only for this draw.
    struct Drawing {
        UIComponent& component;
        Graphics& g;
        UIComponent* before = std::exchange(current_, &component);
        Font font = g.GetFont();
        bool enable = component.Enable, origin = component.Origin, blends = false;
        ~Drawing() {
            if (blends) g.PopRenderMode();
            if (!origin) g.PopOrigin();
            g.SetFont(font);
            component.Enable = enable;
            current_ = before;
        }
    } drawing{*this, g};
    if (!Origin) g.PushOrigin(0, 0, false);
    g.SetFont(Font());
    OnPreDraw(g, surface);
    if (auto hook = PreDraw) hook(*this, g, surface);
    // A component below other forms or in a disabled component is drawn as a disabled one.
    if (DisplayMode != DisplayModes::Float)
        Enable = Enable && (parent_ ? parent_->Enable : IsFormOnTop());
    drawing.blends = Alpha != 255;  // after PreDraw, which may fade it
    // The two factors add up to 255: an Alpha of 100 passes 100 and 155.
    if (drawing.blends) g.PushRenderMode(Graphics::OP_ADD, Alpha, 255 - Alpha);
    Draw(g, position_.x, position_.y, size_.width, size_.height);
}

void UIComponent::Draw(Graphics& g, float x, float y, float width, float height) {
    if (!visible_ || Alpha <= 0) return;
    SetPosition(x, y, width, height);
    // The counter is raised before the call because both Update and DynamicRender give up while it
    // is 0. This way OnDraw finds a component that has been updated and a picture that has been
    // rendered.
    if (drawCall_++ == 0) {
        Update();
        if (Offscreen.Object()) Offscreen.Object()->Render();
    }
    {
        SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
        struct Touching {
            SurfaceBase* surface;
            bool before = surface && surface->IsTouchRegistEnable();
            ~Touching() {
                if (surface) surface->SetTouchRegistEnable(before);
            }
        } touching{surface};
        // Covers only this component's own OnDraw. The previous setting is back before the
        // children are drawn; those in Form mode are disabled through their parent's Enable
        // instead.
        if (surface && !Enable) surface->SetTouchRegistEnable(false);
        OnDraw(g, x, y, width, height);
    }
    DrawComponents(g);
}

// ---- Its picture

bool UIComponent::DynamicRender(Graphics& g, morvo::Offscreen& offscreen) {
    // A forced rendering happens once and skips the checks below. Otherwise the old picture is
    // kept while the form isn't on top, unless a refresh is due or the picture is empty.
    if (!std::exchange(forceRender_, false)) {
        if (!GetForm() || drawCall_ == 0) return false;
        if (!refresh_ && !offscreen.IsEmpty() && !IsFormOnTop()) return false;
    }
    offscreen.Clear(BackColor);
    if (std::exchange(refresh_, false)) offscreen.RenderStatics();
    OnDynamicRender(g, offscreen);
    return true;
}

UIOffscreen::~UIOffscreen() {
    if (object_) object_->Dispose();
}

void UIOffscreen::SetEnable(bool enable) {
    if (std::exchange(enable_, enable) != enable) ResetOffscreen();
}
void UIOffscreen::SetOrder(int order) {
    if (std::exchange(order_, order) != order) ResetOffscreen();
}
void UIOffscreen::SetDensity(int density) {
    if (std::exchange(density_, density) != density) ResetOffscreen();
}
Ref<morvo::Image> UIOffscreen::Image() const { return object_ ? object_->GetImage() : nullptr; }

void UIOffscreen::ResetOffscreen() {
    // The member is emptied before the old object is disposed of, so nothing reached from Dispose
    // can find it here.
    if (object_) std::exchange(object_, nullptr)->Dispose();
    // A component outside of any container has no picture; InvokeAddComponent comes back here once
    // it has one.
    if (!enable_ || component_.containers_.empty()) return;
    object_ = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen& offscreen) {
            return component_.DynamicRender(g, offscreen);
        },
        [this](Graphics& g, Offscreen& offscreen) {
            return component_.OnStaticRender(g, offscreen), true;
        },
        [this] {
            // The size is read whenever a layout is requested, not when the object is created.
            int width = ToInt(component_.size_.width), height = ToInt(component_.size_.height);
            component_.OnOffscreenLayout(width, height);
            return Offscreen::Layout{width, height, morvo::Image::Format::ARGB32};
        },
        order_, density_);
}

}  // namespace morvo
