#include "game/combat/conquest_buttons.h"

#include <algorithm>

#include "app/touch.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/projection.h"
#include "game/view/shortcut_system.h"
#include "game/view/sprites.h"
#include "game/view/status_render_system.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kHalf = 36;  // of the width of a choice

// Where both choices stand so that neither an edge of the view nor the main menu hides them.
int MiddleOfMenu(int x) {
    int zoom = AppData::Get().frmGame_->GetScale();
    int right = (GameView::GetInstance().GetGameWidth() - MenuSystem::kColumn) * 100 / zoom - kHalf;
    return std::max(std::min(x, right), kHalf);
}

// Whether a button that begins there lies above the view, behind the town's panel or behind the
// two buttons at the upper left.
bool IsCovered(int middle, int top) {
    constexpr int kEnergyBar = 12, kButtonHeight = 36;
    int zoom = AppData::Get().frmGame_->GetScale();
    int panel = GameView::GetInstance().GetGameWidth() - StatusRenderSystem::STATUS_BAR_WIDTH;
    int free = (middle + kHalf) * zoom / 100 > panel
                   ? StatusRenderSystem::STATUS_BAR_HEIGHT + kEnergyBar
               : (middle - kHalf) * zoom / 100 < MenuSystem::kCorner ? kButtonHeight
                                                                     : 0;
    return top * zoom / 100 < free;
}

// Where the view ends above the shortcuts and the bars.
int FreeBottom() {
    const auto& info = Worlds::Instance().Main.system<InfoSystem>();
    int zoom = AppData::Get().frmGame_->GetScale();
    return (info.GetTopY() - ShortcutSystem::BUTTON_HEIGHT) * 100 / zoom;
}

}  // namespace

bool ConquestButtons::AreHidden() {
    const auto& town = AppData::Get().frmGame_;
    return town && (town->IsCursorState() || town->IsCaptureState());
}

void ConquestButtons::Update() {
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    if (focusCounter_ > 0 && --focusCounter_ == 0) focus_.reset();
}

void ConquestButtons::ShowMenu(std::shared_ptr<const Conquest> conquest) {
    constexpr int kStays = 100;
    bool tells = !IsMenuOpen(*conquest);
    focus_ = conquest;
    focusCounter_ = kStays;
    if (!tells) return;
    // People finish what they do before they set out. That may be a whole night's sleep.
    for (const Entity* member : conquest->Members())
        if (int state = member->ai().state; member->hasHuman() && !Conquest::HasArrived(*member))
            InfoSystem::AddPopup(
                member->world(),
                fmt::format("{}: {}", member->human().name,
                            Language::LT(HumanComponent::STATE_NAMES[size_t(state)])));
}

// Dungeons and bosses use the same numbers, so each button also says which kind it means.
void ConquestButtons::Draw(Graphics& g, const Conquest& conquest, Pos foot, int height,
                           bool gathers) const {
    constexpr int kSword = 122, kWide = 153;
    if (gathers) DrawMarks(g, conquest);
    if (!AppData::IsInOffscreen(foot.x - 25, foot.y - height, 50, height + 46)) return;
    const int roof = foot.y - height, bob = loopCounter_ / 10 % 2;
    auto args = [&](int sprite, int frame = 0) {
        return morvo::ShortList{AppData::RSRES_GAME, sprite,         frame, 0,
                                conquest.id,         conquest.type()};
    };
    int button = conquest.type() == Conquest::Boss ? ButtonIds::Boss : ButtonIds::Conquest;
    MeshManager& meshes = g.GetMeshManager();
    meshes.SetDepthLayer(meshes.GetDepthLayer() + 1);  // above the levels of monsters nearby
    ButtonSystem::DrawGameButton(g, foot.x, roof + bob, kSword, 0, button, true, args(kSword));
    if (gathers && IsMenuOpen(conquest)) {
        const int x = MiddleOfMenu(foot.x);
        auto choice = [&](int top, int frame, int id, bool enabled, std::string_view text) {
            ButtonSystem::DrawGameButton(g, x, top, kWide, frame, id, enabled, args(kWide, frame));
            g.PushFont(8);
            g.SetColor(enabled ? AppData::ColorWhite : AppData::ColorGray);
            g.DrawString(Language::LT(text), x, top - 11, kMiddle);
            g.PopFont();
        };
        int top = IsCovered(x, roof - 96) ? std::min(foot.y + 30, FreeBottom() - 24) : roof - 72;
        choice(top, 0, ButtonIds::StartConquestNow, conquest.CountArrivedMember() > 0, "すぐ開始");
        choice(top + 24, 1, ButtonIds::CancelConquest, true, "キャンセル");
    }
    meshes.SetDepthLayer(meshes.GetDepthLayer() - 1);
}

void ConquestButtons::DrawMarks(Graphics& g, const Conquest& conquest) {
    constexpr int kMark = 123;
    for (const Entity* member : conquest.Members()) {
        if (!member->hasHuman() || !member->human().Check(HumanComponent::FLAG_CONQUEST)) continue;
        if (member->hasInvisible()) continue;  // recovers in the hall, or is carried there
        Pos at = AppData::ToScreenPos(member, true);
        if (AppData::IsInOffscreen(at.x - 11, at.y - 47, 22, 21))
            Sprites(AppData::RSRES_GAME)
                .DrawSebAnchor(g, at.x, at.y - 47, kMark, Graphics::ANCHOR_CENTER);
    }
}

std::optional<ConquestButtons::Touched> ConquestButtons::Read(const TouchEvent& e,
                                                              Conquest::Type type) {
    enum { kId = 4, kKind = 5 };
    int button = ButtonSystem::GetClicked(e);
    if (button == -1) return {};
    const morvo::ShortList& args = e.component->option.args;
    if (args.size() <= kKind || args[kKind] != type) return {};
    return Touched{button, args[kId]};
}

}  // namespace game
