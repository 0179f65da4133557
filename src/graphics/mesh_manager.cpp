/*
 * Keeps one builder for each material and prepares the shared quad list for a new paint or for
 * drawing.
 */
#include "graphics/mesh_manager.h"

#include "graphics/image.h"
#include "graphics/material.h"

namespace morvo {

MeshBuilder& MeshManager::GetMeshBuilder(const Ref<Material>& material) {
    // Map entries do not move, so the reference is valid until BeginMesh or Clear removes the
    // builder.
    return builders_.try_emplace(material, *this, *material).first->second;
}

void MeshManager::BeginMesh() {
    quads.Clear();
    ResetDepth();
    for (auto& [material, builder] : builders_) builder.Reset();
    std::erase_if(builders_, [](const auto& entry) {
        const Ref<Image>& image = entry.first->GetImage();
        return entry.first->IsDisposed() || (image && image->IsDisposed());
    });
}

void MeshManager::EndAlterRender() {
    quads.RemoveDeleted();
    quads.Sort();
}

void MeshManager::Clear() {
    BeginMesh();
    builders_.clear();
}

}  // namespace morvo
