#pragma once

#include <map>
#include <memory>
#include <string>

#include "graphics/shader_builder.h"
#include "graphics/texture_pages.h"

namespace morvo {

// A shader and its picture, or no picture for shapes. Things with the same material can be drawn
// together.
class Material {
  public:
    explicit Material(Ref<Shader> shader, Ref<Image> image = nullptr)
        : shader_(std::move(shader)), image_(std::move(image)), key_(shader_->GetName()) {}

    const Ref<Shader>& GetShader() const { return shader_; }
    const Ref<Image>& GetImage() const { return image_; }
    const std::string& GetKey() const { return key_; }
    bool IsDisposed() const { return disposed_; }  // it can still be used
    void Dispose() { disposed_ = true; }

    int RenderQueueOffset = 0;
    ColorF BlendColor;  // the picture is tinted with this colour

    // For the renderer: the texture, a vertex with this colour, and the data for the batch
    const TextureRegion& GetRegion() const;
    std::shared_ptr<const void> HoldRegion() const;  // keeps the texture; null for shapes
    Gpu::Vertex Paint(const ColorF& color) const;
    Gpu::Batch GetState() const;

  private:
    friend class MaterialManager;

    Ref<Shader> shader_;
    Ref<Image> image_;
    std::string key_;
    int notAccessFrame_ = 0;
    bool disposed_ = false;
};

// Stores the materials. There is one for each shader and picture.
class MaterialManager {
  public:
    static MaterialManager& GetInstance();

    Ref<Material> GetMaterial(const Graphics& g, const ShaderBuilder::Request& request);
    // The material that draws the picture in the same way as `from`
    Ref<Material> GetMaterial(const Material& from, const Ref<Image>& image);
    Ref<Material> GetMaterial(const Ref<Shader>& shader, const Ref<Image>& image,
                              const ColorF& blendColor = {});

    // Removes those of destroyed pictures, and those that were not used recently.
    void RemoveInvalidMaterials();
    void Clear();

  private:
    struct Shown {
        std::weak_ptr<Image> image;
        bool hasImage;
        std::map<std::string, Ref<Material>> materials;
    };
    Ref<Material>& Find(const Ref<Image>& image, const std::string& key);

    std::map<const Image*, Shown> materials_;
};

}  // namespace morvo
