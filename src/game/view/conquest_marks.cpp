/*
 * Shows conquests on the map: sword buttons with a menu of two choices, marks over members, and
 * flags at bosses. DrawBossButtons picks the bosses that are found or waited for and leaves the
 * drawing to DrawConquestButtons. InsertBossFlags draws nothing itself but puts the flags into the
 * depth-sorted list. Positions are unscaled pixels of the view while menus and bars are measured
 * in screen pixels, so the helpers convert between them with the zoom in percent.
 */
#include "game/view/conquest_marks.h"

#include <algorithm>

#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest_buttons.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/draw_list.h"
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
    // The room left of the menu column is divided by the zoom: 400 pixels at a zoom of 200 are
    // 200, and less 36 the rightmost middle is 164. The outer max lets the left edge win if there
    // is too little room for both limits.
    int right = (GameView::GetInstance().GetGameWidth() - MenuSystem::kColumn) * 100 / zoom - kHalf;
    return std::max(std::min(x, right), kHalf);
}

// Whether a button that begins there lies above the view, behind the town's panel or behind the
// two buttons at the upper left.
bool IsCovered(int middle, int top) {
    constexpr int kEnergyBar = 12, kButtonHeight = 36;
    int zoom = AppData::Get().frmGame_->GetScale();
    int panel = GameView::GetInstance().GetGameWidth() - StatusRenderSystem::STATUS_BAR_WIDTH;
    // The height, in screen pixels, of what is taken at the top on this side. The right panel is
    // tested first; away from both corners the value is 0, so just the edge of the view counts. At
    // a zoom of 200 a `top` of 10 becomes 20, which is covered by the 36 pixels at the left but
    // free in the middle.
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
    // Converted back to unscaled pixels, so that it can be compared with positions such as `foot`.
    return (info.GetTopY() - ShortcutSystem::BUTTON_HEIGHT) * 100 / zoom;
}

void DrawMarks(Graphics& g, const Conquest& conquest) {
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

}  // namespace

// Dungeons and bosses use the same numbers, so each button also says which kind it means.
void DrawConquestButtons(Graphics& g, const ConquestButtons& buttons, const Conquest& conquest,
                         Pos foot, int height, bool gathers) {
    constexpr int kSword = 122, kWide = 153;
    // Comes before the check below, because members can be in view while the place itself is not.
    if (gathers) DrawMarks(g, conquest);
    if (!AppData::IsInOffscreen(foot.x - 25, foot.y - height, 50, height + 46)) return;
    int roof = foot.y - height, bob = buttons.loopCounter() / 10 % 2;
    auto args = [&](int sprite, int frame = 0) {
        return morvo::ShortList{AppData::RSRES_GAME, sprite,         frame, 0,
                                conquest.id,         conquest.type()};
    };
    int button = conquest.type() == Conquest::Boss ? ButtonIds::Boss : ButtonIds::Conquest;
    MeshManager& meshes = g.GetMeshManager();
    meshes.SetDepthLayer(meshes.GetDepthLayer() + 1);  // above the levels of monsters nearby
    ButtonSystem::DrawGameButton(g, foot.x, roof + bob, kSword, 0, button, true, args(kSword));
    if (gathers && buttons.IsMenuOpen(conquest)) {
        int x = MiddleOfMenu(foot.x);
        auto choice = [&](int top, int frame, int id, bool enabled, std::string_view text) {
            ButtonSystem::DrawGameButton(g, x, top, kWide, frame, id, enabled, args(kWide, frame));
            g.PushFont(8);
            g.SetColor(enabled ? AppData::ColorWhite : AppData::ColorGray);
            g.DrawString(Language::LT(text), x, top - 11, kMiddle);
            g.PopFont();
        };
        // The rows are 24 apart and a button reaches up from its y, so the upper one begins at
        // roof - 96. If that is covered, the menu moves below the foot, but its lower row, at top
        // + 24, does not pass FreeBottom. With foot.y 100, height 60 and FreeBottom 140, a covered
        // menu has its rows at 116 and 140.
        int top = IsCovered(x, roof - 96) ? std::min(foot.y + 30, FreeBottom() - 24) : roof - 72;
        // Starting needs at least one member who has arrived; cancelling is possible at any time.
        choice(top, 0, ButtonIds::StartConquestNow, conquest.CountArrivedMember() > 0, "すぐ開始");
        choice(top + 24, 1, ButtonIds::CancelConquest, true, "キャンセル");
    }
    // Undoes the raise from above. A return in between would leave later drawing one layer too
    // high.
    meshes.SetDepthLayer(meshes.GetDepthLayer() - 1);
}

void InsertBossFlags(const BossConquestSystem& bosses, int frame) {
    constexpr int kWidth = 60, kHeight = 30;
    for (const auto& conquest : bosses.conquests()) {
        // Relies on the order of the states: the ones after Found get a flag. A conquest without a
        // boss entity is skipped.
        const Entity* boss = conquest->state > BossConquest::Found ? conquest->boss() : nullptr;
        if (!boss) continue;
        const PositionComponent& p = boss->position();
        Pos at = AppData::ToScreenPos(bosses.world(), p.x, p.y,
                                      p.z + float(bosses.world().map().stepZ), true);
        if (!AppData::IsInOffscreen(at.x, at.y - kHeight, kWidth, kHeight)) continue;
        // The depth is tied to that of the boss, with 10 added, so the flag keeps its order
        // relative to the boss while other objects are sorted around both.
        AppData::InsertZSortObject({.res = AppData::RSRES_BUILDING,
                                    .seb = RESBUILDING_SEB_FLAG,
                                    .x = at.x,
                                    .y = at.y,
                                    .depth = boss->depth().depth + boss->depth().extra + 10,
                                    .frame = frame});
    }
}

void DrawBossButtons(Graphics& g, const BossConquestSystem& bosses,
                     const ConquestButtons& buttons) {
    for (const auto& conquest : bosses.conquests()) {
        bool waits = conquest->state == BossConquest::WaitingForMember;
        const Entity* boss = conquest->boss();
        // A boss that is merely found gets the sword without menu or marks, since `waits` is
        // passed on as `gathers`.
        if (!boss || (!waits && conquest->state != BossConquest::Found)) continue;
        DrawConquestButtons(g, buttons, *conquest, AppData::ToScreenPos(boss, true),
                            MonsterData::IMAGE_HEIGHTS[boss->monster().data().size], waits);
    }
}

}  // namespace game
