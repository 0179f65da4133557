#include "graphics/resource_manager.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
struct ResourceManager::State {};
ResourceManager::ResourceManager() {}
ResourceManager::ResourceManager(Lists) {}
ResourceManager::~ResourceManager() {}
void ResourceManager::Load(std::span<const uint8_t>) {}
void ResourceManager::Load(const std::string&) {}
void ResourceManager::Load(int, int) {}
void ResourceManager::LoadReady(std::span<const uint8_t>) {}
void ResourceManager::LoadStart(std::span<const uint8_t>) {}
int ResourceManager::GetProgLevel() const { return {}; }
void ResourceManager::Dispose(bool) {}
ResourceManager& ResourceManager::SetRecordNameBits(int) {
    static ResourceManager x;
    return x;
}
void ResourceManager::DrawSeb(Graphics&, float, float, int) {}
void ResourceManager::DrawSeb(Graphics&, float, float, int, int, int) {}
void ResourceManager::DrawSebAnchor(Graphics&, float, float, int, int) {}
void ResourceManager::DrawSebAnchor(Graphics&, float, float, int, int, int) {}
void ResourceManager::DrawSebAnchor(Graphics&, float, float, int, int, int, int) {}
}  // namespace morvo
