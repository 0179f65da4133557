/*
 * Moves message bars and draws the notice of an attacked town. Update advances two counters: frame
 * runs on from the start and decides when entry and wait end, while stateFrame_ restarts with each
 * state and drives the easing of x. Draw uses x and frame as Update left them.
 */
#include "game/view/slide_bar.h"

#include "base/deref.h"
#include "base/string_util.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/resource_sets.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

constexpr int kSwing = 80;  // of the ease

// The ruler, or another resident of the town.
const Entity* SpeakerOf(Entity& town) {
    const Entity* speaker = nullptr;
    // The first resident stays chosen unless a king comes up, who replaces him. Without residents
    // the result is null, and the notice is drawn without a figure.
    for (const Entity* resident : TownSystem::GetResidents(town.world(), &town))
        if (!speaker || resident->human().job().isKing()) speaker = resident;
    return speaker;
}

}  // namespace

void SlideBar::SlideIn() {
    x = Graph::Easing(-Width(), 0, SLIDE_IN_LENGTH, stateFrame_, kSwing);
    if (frame > SLIDE_IN_LENGTH) ChangeState(STATE_WAIT);
}

bool SlideBar::SlideOut() {
    if (stateFrame_ >= SLIDE_OUT_LENGTH) return true;
    x = Graph::Easing(0, -Width(), SLIDE_OUT_LENGTH, stateFrame_, kSwing);
    return false;
}

bool SlideBar::Update() {
    frame++;
    stateFrame_++;
    switch (state_) {
        case STATE_SLIDE_IN:
            SlideIn();
            break;
        case STATE_WAIT:
            x = 0;
            // frame also counted the entry, hence the added length. With a duration of 100 the
            // exit begins at frame 109, and Update returns true at frame 117.
            if (Duration() != DURATION_INFINITE && frame > Duration() + SLIDE_IN_LENGTH)
                ChangeState(STATE_SLIDE_OUT);
            break;
        case STATE_SLIDE_OUT:
            return SlideOut();
    }
    return false;
}

void AttackNoticeBar::Draw(Graphics& g) {
    constexpr int kNotice = 104;  // of game
    Deref(AppData::GetResourceManager(AppData::RSRES_GAME)).DrawSeb(g, x, y, kNotice);
    if (const Entity* resident = SpeakerOf(town))
        DrawHuman(g, *resident, x + 9, y + 27, {.frame = frame});
    g.PushFont(10);
    g.SetColor(AppData::ColorBlack);
    int lineY = y + 3;
    for (const std::string& line : StringUtil::Split(
             AppData::LT("<co=ff0000><0></co>が\n攻め込まれています!", town.town().name), "\n")) {
        g.DrawText(line, x + 24, lineY, 94, Graphics::ANCHOR_LEFT);
        lineY += 12;
    }
    g.PopFont();
    GameView::AddTouch(g, ID_BUTTON, x, y, Width(), Height(), VALUE_TOWN_ATTACK_NOTICE_BUTTON | id);
}

bool AttackNoticeBar::Equals(const SlideBar& other) const {
    const auto* notice = dynamic_cast<const AttackNoticeBar*>(&other);
    // Compares the address of the town and not the id, so two notices about one town are equal.
    return notice && &notice->town == &town;
}

}  // namespace game
