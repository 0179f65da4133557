/*
 * Keeps a queue of messages about residents who have come home and draws them on the screen.
 * Adding a message copies what it needs from the resident, the update advances the front message
 * and drops it when its time is over, and the drawing derives the position from that frame
 * counter. The queue is shared by the functions here and belongs to no world, so it has to be
 * cleared separately.
 */
#include "game/view/return_notice.h"

#include <algorithm>
#include <deque>
#include <string>

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/progress/bonus_button_system.h"
#include "game/view/figures.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// Together 110 updates: the message rests at its place until frame 90 and is removed at 110.
constexpr int kIn = 30, kShown = 60, kOut = 20;  // updates
constexpr int kTop = 80, kHidden = -30;

struct Notice {
    std::string name;
    int job, gender;
    bool ages;      // the resident has lost a year of life
    int frame = 0;  // only the first one is animated
};
std::deque<Notice> notices;

}  // namespace

void AppData::AddReturnTownPopup(Entity& resident) {
    const HumanComponent& human = resident.human();
    // A name without a space stays whole, because find gives npos and substr then takes
    // everything.
    notices.push_back({.name = human.name.substr(0, human.name.find(' ')),
                       .job = human.jobId,
                       .gender = human.gender,
                       .ages = Param::GetValue(&resident, Param::Life, -1) != -1});
}

void AppData::UpdateReturnTownpPopup() {
    // The check for an empty queue must come first, since front() needs an element.
    if (!notices.empty() && ++notices.front().frame >= kIn + kShown + kOut) notices.pop_front();
}

void AppData::ClearReturnTownPopups() { notices.clear(); }

void AppData::DrawReturnTownPopup(Graphics& g) {
    constexpr int kPanel = 88;  // in the set game
    if (notices.empty()) return;
    g.FlushGLRender(false);  // covers texts, too
    World& world = Worlds::Instance().Main;
    // The largest y wins, so the message stays below the alarms and the bonus buttons, and follows
    // them while it is shown.
    int top = std::max({kTop, world.system<InfoSystem>().GetAlarmsEnd(),
                        world.system<BonusButtonSystem>().GetEnd()});
    // Waiting messages pass through here too, but their frame is still 0, so they stay where the
    // slide begins, at kHidden.
    for (const Notice& notice : notices) {
        int out = notice.frame - kIn - kShown;
        int x = out < 0 ? 0 : Graph::Easing(0, -120, kOut, out, 100);
        int y = notice.frame < kIn ? Graph::Easing(kHidden, top, 20, notice.frame, 80) : top;
        Sprites(RSRES_GAME).DrawSeb(g, x, y, kPanel);
        // Without data for the job, the panel and the texts still appear, just without the figure.
        if (const JobData* job = Data::jobData.Find(notice.job))
            DrawHuman(g, *job, notice.gender, x + 13, y + 24, {.seb = Pose::LIES});
        g.PushFont(10);
        g.DrawString("街に帰還しました…", x + 24, y + 4, kTopLeft, ColorBlack);
        g.DrawString(Shorten(g.GetFont(), notice.name, 46), x + 24, y + 16, kTopLeft, ColorBlack);
        if (notice.ages)
            g.DrawString(LT("寿命") + " -1", x + 112, y + 16, Graphics::ANCHOR_RIGHT, ColorBlack);
        g.PopFont();
    }
}

}  // namespace game
