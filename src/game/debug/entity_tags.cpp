/*
 * Writes labels and lines over the world to show the inner state of its entities. Some functions
 * let ForEachSeenEntity choose the entities and pass a view position to a lambda, some walk
 * GetSubSet themselves, and some look only at the cell under the cursor. The helpers at the top
 * turn states, workers, chips and queued commands into text. Colour and font are state of the
 * shared Graphics: Label uses the colour set before it, and whoever pushes a font must pop it
 * again on every way out.
 */
#include "game/debug/entity_tags.h"

#include "game/ai/ops.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/resource_sets.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/debug/cell_markers.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/block_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/senses.h"
#include "game/map/grow_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/view/cursor_render_system.h"
#include "game/view/number_image.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kTop = Graphics::ANCHOR_CENTER;
constexpr int kLine = 10;  // height of the smallest letters

// The letters take the colour last set on g, so callers choose it first. The black passed here is
// the second colour of the bold text.
void Label(Graphics& g, std::string_view text, Pos p, int anchor = kTop) {
    g.DrawStringBold(text, p.x, p.y, AppData::ColorBlack, anchor);
}
void DarkLabel(Graphics& g, std::string_view text, Pos p) {
    // Replaces the caller's colour, which is not restored afterwards.
    g.SetColor(AppData::ColorBlack);
    g.DrawStringBold(text, p.x, p.y, AppData::ColorWhite, kMiddle);
}
void Line(Graphics& g, Pos from, Pos to, float width = 1) {
    g.DrawLine(from.x, from.y, to.x, to.y, width);
}

std::string StateName(const Entity& e, int state) {
    auto name = [state](const auto& names) {
        // The cast turns a negative state into a huge number, so one comparison guards both ends
        // of the table. A state outside it gives an empty text.
        return size_t(state) < std::size(names) ? AppData::LT(names[state]) : "";
    };
    // Humans and monsters number their states separately. An entity that is not human is read as a
    // monster.
    return e.hasHuman() ? name(HumanComponent::STATE_NAMES) : name(MonsterComponent::STATE_NAMES);
}

std::string NameOf(const Entity* worker) {
    // A missing worker and one that is not human get the same text.
    return worker && worker->hasHuman() ? worker->human().name : AppData::LT("担当者なし");
}

std::string ChipName(const Entity& e) {
    if (e.hasMapChip()) return AppData::LT(e.mapChip().GetData().name);
    // Without a map chip, the resource set tells what the thing is. The -1 stands for no sprite
    // and is meant to match neither set, so the treasure test decides next.
    int set = e.hasSeb() ? e.seb().res : -1;
    return AppData::LT(set == AppData::RSRES_WALL     ? "柵"
                       : set == AppData::RSRES_NATURE ? "自然"
                       : e.hasTreasure()              ? "宝箱"
                                                      : "null");
}

// Its depth and its direction
std::string Placing(const Entity& e) {
    constexpr const char* kArrows[] = {"↑→", "↓→", "←↓", "←↑"};  // the font has no diagonal arrows
    std::string text;
    if (const DepthComponent* depth = e.findDepth())
        text = fmt::format("[{}, {}]", depth->depth, depth->extra);
    // A direction outside 0 to 3 adds no arrows. Depth 2, extra 0 and direction 1 give "[2, 0]↓→";
    // an entity with neither component gives an empty text.
    if (e.hasDirection() && size_t(e.direction().dir) < std::size(kArrows))
        text += kArrows[e.direction().dir];
    return text;
}

// The commands in the queue of a character
void DrawCommands(Graphics& g, const Entity& e) {
    // The entity must have a position and an AI; neither is checked here. The font is the
    // caller's, and its height must be kLine for the rows to fit.
    const PositionComponent& at = e.position();
    const auto& commands = e.ai().scripts;
    // The box sits in the corner of the view, wherever the character is. It has one line for the
    // position and one for each command: three commands make it 40 high.
    g.FillRect(0, 0, 100, kLine * int(commands.size() + 1), AppData::Rgb(0, 0, 0, 192));
    g.SetColor(AppData::ColorWhite);
    g.DrawString(
        fmt::format("({:.0f}, {:.0f}, {:.0f}) [{}, {}]", at.x, at.y, at.z, At(e).x, At(e).y), 0, 0);
    for (int i = 0; i < int(commands.size()); i++) {
        int code = commands[i].code();
        // A code outside the table, or one without a name there, still gets its numbered row, so
        // the rows keep matching the queue.
        const char* name = size_t(code) < SCR_END ? Ai::kOps[code].name : nullptr;
        Label(g, fmt::format("{}: {}", i, name ? name : ""), {0, kLine * (i + 1)}, 0);
    }
}

}  // namespace

void DrawAiInfo(Graphics& g, World& world) {
    const auto* town = dynamic_cast<const GameForm*>(AppData::Viewer());
    // Outside the game form, positions count as unscaled.
    int zoom = town ? town->GetScale() : 100;
    g.PushFont(kLine);
    ForEachSeenEntity(world, Filter::And(ComponentType::AI), [&](Entity& e, Pos p) {
        // This is drawn over the finished picture, so positions must be enlarged here: x = 120 at
        // 150 % becomes 180. The offsets and letters below keep their size at every zoom.
        int x = p.x * zoom / 100, y = p.y * zoom / 100;
        std::string state = fmt::format("state: {}", StateName(e, e.ai().state));
        g.SetColor(255, 255, 255, 192);
        Line(g, {x, y}, {x + 10, y - 10});
        // The box is measured by the state text and is high enough for two lines. The line drawn
        // before it leads from the entity towards its corner.
        g.FillRect(x + 15, y - 21, g.StringWidth(state) + 2, 21, AppData::Rgb(0, 0, 0, 128));
        g.SetColor(AppData::ColorWhite);
        g.DrawString(state, x + 16, y - 20);
        g.DrawString(fmt::format("phase: {}", e.ai().phase), x + 16, y - 11);
    });
    g.PopFont();
}

void DrawHumanInfo(Graphics& g, World& world, int) {
    constexpr int kFlags = 12;
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    // Both components are required, as the lambda reads them without asking.
    auto people = Filter::And(ComponentType::Human, ComponentType::AI);
    ForEachSeenEntity(world, people, [&](Entity& e, Pos p) {
        const AIComponent& ai = e.ai();
        // Each written line moves p down. A skipped line therefore leaves no gap, and since p is a
        // copy, the next entity is not affected.
        auto write = [&](std::string_view text) { Label(g, text, p), p.y += kLine; };
        // State 0 counts as none here and for the next state below.
        if (ai.priorityState) write(fmt::format("[{}]", StateName(e, ai.priorityState)));
        write(fmt::format("{}({})", StateName(e, ai.state), ai.phase));
        if (ai.nextState) write("⇒" + StateName(e, ai.nextState));
        std::string flags;
        // Bit i of the flags belongs to entry i of the table: with bits 0 and 2 set, texts 0 and 2
        // are joined. The table needs at least kFlags entries.
        for (int i = 0; i < kFlags; i++)
            if (e.human().Check(1 << i)) flags += AppData::LT(HumanComponent::FLAG_OMMITS[i]);
        write(flags);
    });
    const auto* cursor = world.findSystem<CursorRenderSystem>();
    // Without a cursor system there is no caught entity. The queue is drawn before PopFont because
    // it relies on the small font.
    if (const Entity* caught = cursor ? cursor->GetCaught() : nullptr; IsAlive(caught))
        DrawCommands(g, *caught);
    g.PopFont();
}

// Only for one cell, because the texts are long.
void DrawMapChipInfo(Graphics& g, World& world, int) {
    Location at = CellAtCursor(world);
    const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
    // Leaves before the font is pushed, so nothing has to be popped.
    if (!IsAlive(ground)) return;
    Pos p = CellOnView(world, at);
    // Lines grow upwards: the ground is written at the cell and its children are stacked above it.
    auto write = [&](std::string_view text) { Label(g, text, p), p.y -= kLine; };
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    write(fmt::format("{}({},{}){}", ChipName(*ground), at.x, at.y, Placing(*ground)));
    for (const Entity* child : ground->cell().children) {
        if (!IsAlive(child)) continue;
        write(ChipName(*child) + Placing(*child));
        const FacilityComponent* facility = child->findFacility();
        // A facility adds a line only when it has a first staff member.
        if (const Entity* staff = facility ? facility->GetFirstStaff() : nullptr)
            write(fmt::format("{} {}", AppData::LT("予"), NameOf(staff)));
    }
    g.PopFont();
}

void DrawFarmInfo(Graphics& g, World& world, int) {
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    // First all busy chips in view are marked, then the loop below connects workers with their
    // goals.
    ForEachSeenEntity(world, Filter::And(ComponentType::MapChip, ComponentType::Gatherable),
                      [&](Entity& e, Pos p) {
                          if (e.gatherable().isBusy()) Label(g, AppData::LT("予"), p, kMiddle);
                      });
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::AI))) {
        const AIComponent& ai = e.ai();
        // Farming counts already when it is the next state, gathering only when it is the current
        // one.
        bool gathers = ai.state == HumanComponent::STATE_GATHER;
        if (!gathers && ai.state != HumanComponent::STATE_FARMING &&
            ai.nextState != HumanComponent::STATE_FARMING)
            continue;
        int xi = e.human().targetXi_, yi = e.human().targetYi_;
        const Entity* goal = MapSystem::GetMapChip(world, xi, yi, false);
        // The stored target can outlive its purpose. A line is drawn only while the goal exists,
        // can be gathered from and is not free.
        if (!IsAlive(goal) || !goal->hasGatherable() || goal->gatherable().isFree()) continue;
        Pos from = AppData::ToScreenPos(&e, true);
        Pos to = CellOnView(world, {xi, yi});
        from.y -= 10;
        // Blue for gathering, green for farming.
        g.SetColor(0, gathers ? 0 : 255, gathers ? 255 : 0, 192);
        Line(g, from, to);
        g.SetColor(255, 255, 255, 192);
        // Squares of 3 by 3 pixels, centred on both ends of the line.
        for (Pos end : {from, to}) g.DrawRect2(end.x - 1, end.y - 1, 3, 3);
        g.SetColor(AppData::ColorWhite);
        Label(g, e.human().name, {to.x, to.y + 6});
    }
    g.PopFont();
}

void DrawBlockInfo(Graphics& g, World& world, int) {
    g.PushFont(kLine);
    // The number is only the position in this loop, not a property of the block. Equal numbers
    // show which chips belong together; they can change when blocks come or go.
    int number = 0;
    for (Entity& block : world.GetSubSet(ComponentType::Block)) {
        for (const Entity* chip : block.block().entities)
            if (Pos p = AppData::ToScreenPos(chip, true); IsCellSeen(p))
                DarkLabel(g, fmt::to_string(number), p);
        // Counts blocks out of view too, so scrolling does not renumber the others.
        number++;
    }
    g.PopFont();
}

void DrawConstructionInfo(Graphics& g, World& world, int) {
    g.PushFont(kLine);
    ForEachSeenEntity(world, Filter::And(ComponentType::Construction), [&](Entity& site, Pos p) {
        const Entity* worker = world.GetEntity(site.construction().workerId);
        DarkLabel(g, NameOf(worker), p);
        // The site names a worker, but that worker's AI is busy with another subject. The second
        // label makes this mismatch visible.
        if (worker && worker->hasAI() && worker->ai().subject != &site)
            DarkLabel(g, "(担当から外れている)", {p.x, p.y + 8});
    });
    g.PopFont();
}

void DrawAnimalInfo(Graphics& g, World& world, int) {
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    auto buildings = Filter::And(ComponentType::Facility, ComponentType::MapChip);
    ForEachSeenEntity(world, buildings, [&](Entity& e, Pos p) {
        // The filter can only ask for components, so the category is tested here.
        if (e.mapChip().GetData().category != MapChipData::CATEGORY_PASTURE) return;
        DrawNumImage(g, Param::GetValue(&e, Param::Animal), RESCOM_SEB_NUM_S_01, p.x, p.y,
                     {.anchor = kMiddle});
        Label(g, NameOf(e.facility().GetFirstStaff()), {p.x, p.y + 6});
    });
    g.PopFont();
}

void DrawNatureInfo(Graphics& g, World& world, int) {
    // The order must follow the groups of GrowSystem. Too many names do not compile, but a new
    // group without a name would leave a null entry.
    constexpr const char* kNames[GrowSystem::GROUPS] = {"土", "草", "砂", "岩", "雪", "沼", "火"};
    const auto* growth = world.findSystem<GrowSystem>();
    if (!growth) return;
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    // Each group takes two lines, the second indented: group 2 is written at y = 60 and 70.
    for (int i = 0; i < GrowSystem::GROUPS; i++) {
        Label(g,
              fmt::format(
                  "{}: {} / {} ({} % / {} %)", AppData::LT(kNames[i]),
                  growth->GetTerritoryPlacedChipNum(i), growth->GetTerritoryMaxPlacableChipNum(i),
                  growth->GetTerritoryPlacedRate(i), growth->GetTerritoryMaxPlacableRate(i)),
              {20, 20 + 2 * kLine * i}, 0);
        Label(g,
              fmt::format("{}: {}, {}: {}, {}: {}", AppData::LT("領空き"),
                          growth->GetTerritoryEmptyChipNum(i), AppData::LT("領地全"),
                          growth->GetTerritoryChipNum(i), AppData::LT("全"),
                          growth->GetAllChipNum(i)),
              {30, 20 + 2 * kLine * i + kLine}, 0);
    }
    g.PopFont();
    // Half transparent, so the ground stays visible below the marks.
    g.SetColor(0, 255, 0, 128);
    for (int i = 0; i < GrowSystem::GROUPS; i++)
        for (const Entity* chip : growth->GetTerritoryEmptyChips(i))
            if (Pos p = AppData::ToScreenPos(chip, true); IsCellSeen(p))
                DrawIsometricBox(g, p.x, p.y, 24, 12);
}

void DrawProjectileInfo(Graphics& g, World& world, int) {
    for (Entity& e : world.GetSubSet(ComponentType::Projectile)) {
        const ProjectileComponent& shot = e.projectile();
        auto seen = [&](float x, float y, float z) {
            return AppData::ToScreenPos(world, x, y, z, true);
        };
        // Gives the point of the path on the screen at a frame. It is computed from start, end and
        // length of the flight, not from the present position, so past and future can be drawn
        // alike.
        auto at = [&](int frame) {
            auto step = [&](float from, float to) {
                return Graph::Easing(from, to, float(shot.maxFrame), float(frame), 0.f);
            };
            // The arc is added to the starting height.
            int up = Easing::Parabola(shot.maxHeight, shot.maxFrame, frame);
            return seen(step(shot.start.x, shot.end.x), shot.start.y + float(up),
                        step(shot.start.z, shot.end.z));
        };
        const PositionComponent& p = e.position();
        g.SetColor(0, 0, 255);
        // Blue joins start and end directly, for comparison with the arc.
        Line(g, at(0), seen(shot.end.x, shot.end.y, shot.end.z));
        g.SetColor(255, 255, 0);
        // The yellow line drops from the projectile to height 0, which shows where it is above the
        // ground.
        Line(g, seen(p.x, p.y, p.z), seen(p.x, 0, p.z));
        // The arc consists of short lines between neighbouring frames. At frame 3 of 5, pieces 1
        // and 2 are thick and green, pieces 3 to 5 thin and white.
        for (int frame = 1; frame <= shot.maxFrame; frame++) {
            bool flown = frame < shot.frame;
            g.SetColor(flown ? 0 : 255, 255, flown ? 0 : 255);
            Line(g, at(frame - 1), at(frame), flown ? 2 : 1);
        }
    }
}

void DrawRouteInfo(Graphics& g, World& world, int) {
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::AI, ComponentType::Position))) {
        const PositionComponent& at = e.position();
        Pos ground = AppData::ToScreenPos(world, at.x, 0, at.z, true);
        Pos from = ground;
        // Set anew for each character, because the line for height below changes it.
        g.SetColor(0, 255, 0, 192);
        for (const Command& command : e.ai().scripts) {
            // Other commands are passed over without breaking the route: move to A, something
            // else, fly to B gives ground, A, B.
            if (command.code() != SCR_MOVE && command.code() != SCR_FLY) continue;
            // Goals are drawn at height 0, for flights too, so the route lies on the ground.
            Pos to = AppData::ToScreenPos(world, command.w[1], 0, command.w[2], true);
            Line(g, from, to, 2);
            from = to;
        }
        // No line for the height if the route is empty or ends where it began, or if the character
        // is on the ground.
        if (from == ground || at.y == 0) continue;
        g.SetColor(0, 128, 0, 192);
        Line(g, ground, AppData::ToScreenPos(world, at.x, at.y, at.z, true));
    }
}

void DrawAroundEffectInfo(Graphics& g, World& world, int) {
    Location at = CellAtCursor(world);
    const Entity* building = MapSystem::GetMapChip(world, at.x, at.y, true);
    if (!IsAlive(building) || !building->hasFacility()) return;
    Pos p = CellOnView(world, at);
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    const auto& effects = building->facility().aroundEffects_;
    // The index is the category, and each table entry becomes one line. p is declared outside both
    // loops, so the lines of all categories continue one below the other; empty tables take no
    // space.
    for (int category = 0; category < int(effects.size()); category++)
        for (auto [type, value] : effects[category].ValueTable) {
            const char* name = FacilityData::AroundEffect::GetCategoryName(category);
            Label(g, fmt::format("{} {}: {}", AppData::LT(name), type, value), p);
            p.y += kLine;
        }
    g.PopFont();
}

}  // namespace game
