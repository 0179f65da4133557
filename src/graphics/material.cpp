/*
 * Combines a shader with a picture for drawing and reuses such combinations. The manager stores
 * them in two steps, by the address of the picture and then by a key made of shader name, blend
 * colour and, for drawing through a Graphics, the render queue. The GetMaterial functions ask Find
 * for the slot of a key and fill it if it is null. Each use through Find sets a counter to 0 that
 * RemoveInvalidMaterials raises, so combinations that are no longer used disappear.
 */
#include "graphics/material.h"

#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"

namespace morvo {

const TextureRegion& Material::GetRegion() const {
    if (image_)
        if (const TextureRegion* region = image_->GetRegion()) return *region;
    // Without a picture or its region the white one is used, so callers have a texture in any
    // case.
    return Renderer::Get().pages.White();
}

// Shares the ownership of the region, so a caller can keep it while the picture gives it up.
std::shared_ptr<const void> Material::HoldRegion() const {
    return image_ ? image_->region_ : nullptr;
}

Gpu::Vertex Material::Paint(const ColorF& color) const {
    constexpr int kBlend = ShaderBuilder::NAMEBIT_BLEND;
    Gpu::Vertex vertex{.layer = float(GetRegion().layer), .color = shader_->Paint(color)};
    auto [r, g, b, a] = BlendColor;
    // The blend colour goes into the vertex only for shaders that have the blend bit.
    if (shader_->GetId() & kBlend) vertex.mix = Pack(r, g, b, a);
    return vertex;
}

Gpu::Batch Material::GetState() const {
    const TextureRegion& region = GetRegion();
    return {.texture = region.texture, .blend = shader_->GetBlend(), .smooth = region.smooth};
}

MaterialManager& MaterialManager::GetInstance() {
    static MaterialManager manager;
    return manager;
}

// Returns the slot itself, so that an assignment by the caller stores the new material. A null
// slot means that the caller has to create it. All materials without a picture share the entry of
// the null address.
Ref<Material>& MaterialManager::Find(const Ref<Image>& image, const std::string& key) {
    auto [entry, isNew] = materials_.try_emplace(image.get());
    Shown& shown = entry->second;
    // A new picture can have the same address as an old one.
    if (isNew || shown.image.lock() != image) shown = {image, image != nullptr, {}};
    Ref<Material>& material = shown.materials[key];
    // A disposed material is treated as missing, so it is created again.
    if (material && material->disposed_) material = nullptr;
    if (material) material->notAccessFrame_ = 0;
    return material;
}

Ref<Material> MaterialManager::GetMaterial(const Graphics& g,
                                           const ShaderBuilder::Request& request) {
    ShaderBuilder builder;
    builder.Init(g, request);
    // Shaders without the blend bit get 0, so that a different blend colour does not create
    // further equal materials.
    int32_t blend = builder.GetNameId() & ShaderBuilder::NAMEBIT_BLEND ? g.GetBlendColor() : 0;
    int queue = g.GetRenderQueue();
    std::string name = builder.GetName(), key = fmt::format("{}:{:08x},q{:+}", name, blend, queue);
    Ref<Material>& material = Find(request.image, key);
    if (material) return material;
    Ref<Shader> shader = ShaderManager::GetInstance().Find(name);
    // Shaders are shared by name, so one is built only for the first material that needs it.
    if (!shader) ShaderManager::GetInstance().Regist(shader = builder.ToShader());
    material = std::make_shared<Material>(shader, request.image);
    material->key_ = key;
    material->RenderQueueOffset = queue;
    material->BlendColor = ArgbToColor(blend);
    return material;
}

// The same look for another picture: it uses the key of the other material and copies its
// settings, so just the picture differs.
Ref<Material> MaterialManager::GetMaterial(const Material& from, const Ref<Image>& image) {
    Ref<Material>& material = Find(image, from.key_);
    if (material) return material;
    material = std::make_shared<Material>(from);
    material->image_ = image;
    return material;
}

Ref<Material> MaterialManager::GetMaterial(const Ref<Shader>& shader, const Ref<Image>& image,
                                           const ColorF& blendColor) {
    // This key has no queue part, unlike that of materials made from a Graphics.
    std::string key = fmt::format("{}:{:08x}", shader->GetName(), ColorToArgb(blendColor));
    Ref<Material>& material = Find(image, key);
    if (material) return material;
    if (!ShaderManager::GetInstance().Find(shader->GetName()))
        ShaderManager::GetInstance().Regist(shader);
    material = std::make_shared<Material>(shader, image);
    material->key_ = key;
    material->BlendColor = blendColor;
    return material;
}

void MaterialManager::RemoveInvalidMaterials() {
    // A material goes at the 51st call in a row without a use, or at the 500th if its shader has
    // the UNTICOLOR bit.
    constexpr int kPatience = 51, kPlainPatience = 500;  // calls
    for (auto& [key, shown] : materials_) {
        auto image = shown.image.lock();
        // hasImage is needed because an expired picture and no picture both give null here.
        // Materials without a picture just grow old.
        bool gone = shown.hasImage && (!image || image->IsDisposed());
        for (auto& [name, material] : shown.materials) {
            bool plain = material->shader_->GetId() & ShaderBuilder::NAMEBIT_UNTICOLOR;
            // Disposed before it is erased, because others can still hold a reference and can then
            // see that it is no longer valid.
            if (gone || ++material->notAccessFrame_ >= (plain ? kPlainPatience : kPatience))
                material->Dispose();
        }
        std::erase_if(shown.materials, [](const auto& m) { return m.second->IsDisposed(); });
    }
    // Comes last, since the loop above may have emptied some entries.
    std::erase_if(materials_, [](const auto& entry) { return entry.second.materials.empty(); });
}

void MaterialManager::Clear() {
    for (auto& [image, shown] : materials_)
        for (auto& [key, material] : shown.materials) material->Dispose();
    materials_.clear();
}

}  // namespace morvo
