#include "graphics/seb.h"
#include "base/list.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/text_format.h"
namespace morvo {
struct Seb::State {};
Seb::Seb(std::span<const uint8_t>) {}
Seb::Seb(const Ref<Seb>&) {}
Seb::~Seb() {}
const std::string& Seb::GetName() const {
    static std::string x;
    return x;
}
void Seb::SetName(std::string) {}
ResourceManager* Seb::GetManager() const { return {}; }
void Seb::SetManager(ResourceManager*) {}
void Seb::Dispose() {}
int Seb::GetLayersNum() const { return {}; }
int Seb::GetMaxFrame() const { return {}; }
std::optional<Sprite> Seb::GetSprite(int, int) const { return {}; }
std::vector<std::optional<Sprite>> Seb::GetSprites(int) const { return {}; }
bool Seb::CheckEmpty(int) const { return {}; }
void Seb::Reverse(bool, bool) {}
int Seb::GetCurFrame() const { return {}; }
void Seb::SetCurFrame(int) {}
void Seb::Frame() {}
void Seb::Draw(Graphics&, float, float) {}
void Seb::Draw(Graphics&, float, float, int, int) {}
void Seb::Draw(Graphics&, float, float, const Images&, int) {}
void Seb::DrawFrame(Graphics&, float, float, const Images&, int, int) {}
void Seb::DrawAnchor(Graphics&, float, float, int) {}
void Seb::DrawAnchor(Graphics&, float, float, int, int) {}
void Seb::DrawAnchor(Graphics&, float, float, int, int, int) {}
void Seb::DrawRect(Graphics&, float, float, int, int, int) {}
void Seb::DrawRectLayer(Graphics&, float, float, int, int, int, int) {}
void Seb::DrawHorizontal(Graphics&, float, float, int, int) {}
void Seb::DrawHorizontalLayer(Graphics&, float, float, int, int, int) {}
void Seb::DrawVertical(Graphics&, float, float, int, int) {}
void Seb::DrawVerticalLayer(Graphics&, float, float, int, int, int) {}
void Seb::DrawRepeat(Graphics&, float, float, int, int, int) {}
void Seb::DrawRepeatLayer(Graphics&, float, float, int, int, int, int) {}
}  // namespace morvo
