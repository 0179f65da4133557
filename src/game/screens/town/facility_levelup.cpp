/*
 * Plays a timed celebration for upgrades that have already taken effect and spells out what they
 * brought. A counter raised once per update drives all of it: darkness, then light with a sound
 * and confetti, then a headline that lands, then the lines of text. The same counter picks which
 * building of the list is on show, so picture, name and text change together without further
 * state. Closing the screen asks for an automatic save.
 */
#include "base/deref.h"
#include "game/ai/craft.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/valuable_data.h"
#include "game/economy/upgrade_system.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/program/game_save.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/facility_boxes.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "game/view/library_pictures.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

// Start times of the animations, in updates
constexpr int kLight = 25, kLanded = 55;

// Shows finished upgrades: the building with its new level, under falling confetti, and its
// improvements. If there are several, they are shown one after the other above a list of all.
class FacilityLevelup final : public SubForm {
  public:
    // The list must have at least one entry, because index() divides by its size. rankUp_ is read
    // through shown(), so finished_ has to be filled before it; the order in which the two fields
    // are declared ensures that.
    explicit FacilityLevelup(std::vector<FinishedUpgrade> finished)
        : SubForm({.type = TYPE_FACILITY_LEVELUP}),
          finished_(std::move(finished)),
          rankUp_(shown().mapChip().GetData().IsTownHall()) {}

  private:
    // Each building stays for 45 updates, counted from the landing, and then the round starts
    // again. With three entries, update 100 gives 45 / 45 = 1, the second one, and update 190
    // gives 135 / 45 = 3, which wraps to 0. Before the landing max() holds the result at 0.
    size_t index() const {         // of the one that is shown
        constexpr int kEach = 45;  // updates
        return size_t(std::max(frame_ - kLanded, 0) / kEach) % finished_.size();
    }
    Entity& shown() const { return *finished_[index()].facility; }

    // Of a long list, the part with the one that is shown.
    std::vector<std::string> Lines() const {
        constexpr size_t kRows = 3, kBeforeMore = kRows - 1;
        if (finished_.size() == 1 && !finished_[0].unlock) return Improvements(shown());
        // Turns the page by two rows until the shown entry is on it. With five entries, indices 0
        // and 1 give two rows plus a line for 3 more; index 2 moves first to 2, and since just
        // three are left they fit and more becomes 0.
        size_t first = 0, end = finished_.size();
        while (end - first > kRows && index() >= first + kBeforeMore) first += kBeforeMore;
        size_t more = end - first > kRows ? end - first - kBeforeMore : 0;
        std::vector<std::string> lines;
        for (size_t i = first; i < end - more; i++) {
            auto [facility, unlock, _] = finished_[i];
            const std::string& name = facility->mapChip().GetData().name;
            lines.push_back(unlock ? Language::LT("<0>が使えるようになった!!", name)
                                   : Language::LT(name) + " " +
                                         Language::LT("Lv.<0>", facility->facility().level()));
        }
        if (more > 0) lines.push_back(Language::LT("ほか<0>件", more));
        return lines;
    }

    // Compares the values of the reached level with those of the level before it, so it relies on
    // the upgrade being applied already. A town hall takes level and limit from the component,
    // other buildings take the level from their data with limit 0. The result has at most three
    // lines and can be empty.
    std::vector<std::string> Improvements(const Entity& e) const {
        std::vector<std::string> lines;
        const MapChipData& chip = e.mapChip().GetData();
        const FacilityComponent& facility = e.facility();
        const FacilityData& data = facility.GetData();
        int level = rankUp_ ? facility.level() : data.level,
            limit = rankUp_ ? facility.limitLevel() : 0;
        int before = data.GetMaxHp(level - 1, limit), after = data.GetMaxHp(level, limit);
        int extra =
            data.Check(FacilityData::FLAG_NO_VALUABLE_EFFECT) ||
                    data.hpType() == FacilityData::HP_TYPE_STOCK
                ? 0
                : ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_ALL_FACILITIES_HP_UP);
        if (after > before) {
            // The total can be higher than the base, so the gain is scaled by the same ratio to
            // fit the number beside it. With before 100, after 120, no extra and a total of 150,
            // the line shows 20 * 150 / 120 = 25.
            int now = Param::GetMaxValue(&e, Param::HP, after + extra);  // neighbours add to it
            lines.push_back(Language::LT(
                "<0> +<1> <2> になった",
                List<std::string>{Language::LT(FacilityData::HP_TYPE_NAMES[data.hpType()]),
                                  std::to_string((after - before) * now / (after + extra)),
                                  std::to_string(now)}));
        }
        for (auto [paramId, value] : data.GetAvailableBonusParams(level - 1, limit))
            if (data.GetBonusParamExp(paramId, level, limit) > value) {
                lines.push_back(Language::LT("～利用時の効果が高まった～"));
                break;
            }
        if (rankUp_)
            lines.push_back(Language::LT("ｴﾅｼﾞｰの発掘量が増えた"));
        else if (chip.category == MapChipData::CATEGORY_GATE)
            lines.push_back(Language::LT("～船からのお客さんが増えそうだ～"));
        else if (Ai::MakesNewThings(chip, level))
            lines.push_back(Language::LT("工房の作成内容が向上した"));
        return lines;
    }

    void OnInit() override { paper_.Start({3, 47, 230, 116}); }
    void OnUpdate() override {
        if (++frame_ == kLight) AppData::PlaySe(AppData::RESSOUND_SND_SE_LVUP);
        if (frame_ > kLight) paper_.Update();
    }
    void OnFinish() override { AppData::ReserveAutoSave(); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        const Entity& facility = shown();
        const Entity* town = facility.facility().belongTown;
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(
            rankUp_ && game::IsAlive(town) ? town->town().name : Language::LT("レベルアップ"), 118,
            7, AppData::ColorBlack, Graphics::ANCHOR_CENTER);
        DrawBackdrop(
            g, [&] { DrawScene(g); }, rankUp_ ? BACKDROP_RANK_UP : BACKDROP_PLAIN);
        // The headline starts above the picture, at y -4, and would cross the title; the clip
        // hides it until it is inside.
        g.ClipRect(2, 47, 232, 117, true);
        DrawHeadline(g);
        g.PopClip();

        using AppData::Rgb;
        DrawBox(g, 4, 164, 228, 50, {Rgb(233, 173, 73), Rgb(186, 140, 86), Rgb(253, 247, 203)});
        if (frame_ > kLanded) DrawLines(g);
        g.SetColor(AppData::ColorBlack);
        int width = DrawFacilityNameAndLevel(g, winW_ / 2, 30, facility, Graphics::ANCHOR_CENTER);
        // The mark follows the right end of the centred name with a gap of 2, but does not begin
        // left of 187 when the name is short.
        if (!rankUp_ && facility.facility().isReachedLimitLevel()) {
            constexpr int kNoHigher = 169;  // a picture of the set com
            g.DrawScaledImage(Sprites().GetImage(kNoHigher), std::max(187, (winW_ + width) / 2 + 2),
                              28, 32, 16, 0, 0, 64, 32);
        }
    }

    void DrawScene(Graphics& g) const {
        if (rankUp_)
            DrawHuman(g, Deref(DataCache::kingData()), AppData::Saved(AppData::SAVEI_GENDER), 189,
                      116, {.dir = 2, .frame = loopCounter_});
        if (frame_ < kLight) Lib::FillAlpha(g, Lib::BLACK, 2, 46, 232, 118, 192);
        // The building fades in while the counter runs to kLight. The two blend weights add up to
        // 255, so the backdrop gives way as the building appears.
        int strength = Graph::Easing(0, 255, kLight, frame_, 100);
        const MapChipData& chip = shown().mapChip().GetData();
        if (strength > 0) {
            g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
            DrawScaledChipModel(g, chip, 120, 148, ScaleForWindow(chip), chip.FrontDirection());
            g.PopRenderMode();
        }
        if (frame_ > kLight) paper_.Draw(g);
    }

    // The headline falls down, lands with a sparkle, and then keeps moving.
    void DrawHeadline(Graphics& g) const {
        // The fall lasts 30 updates from kLight and so ends at kLanded, 25 + 30 = 55. Change these
        // numbers together, or the sparkles below start before or after the landing.
        int y = 66 + Graph::Easing(-70, 0, 30, frame_ - kLight, 100);
        g.PushFont(16);
        Lib::DrawFlowString(g, Language::LT(rankUp_ ? "ランクアップ完了!" : "レベルアップ完了!"),
                            120, y, std::max(frame_ - kLanded, 0), AppData::Rgb(255, 255, 192),
                            AppData::Rgb(0, 0, 0));
        g.PopFont();
        DrawFireWorks(g, frame_ - kLanded, 120, y);
        DrawFireWorks(g, frame_ - kLanded - 3, 80, y + 20);
        DrawFireWorks(g, frame_ - kLanded - 6, 160, y + 20);
    }

    void DrawLines(Graphics& g) const {
        constexpr int kStep = 14;
        std::vector<std::string> lines = Lines();
        // Centres the rows around y 189, the middle of the box: one line stands at 189, three
        // stand at 175, 189 and 203.
        int y = 189 - kStep * (int(lines.size()) - 1) / 2;
        g.PushFont(10);
        for (const std::string& line : lines) {
            g.DrawString(line, 115, y, kMiddle, AppData::ColorBlack);
            y += kStep;
        }
        g.PopFont();
    }

    const std::vector<FinishedUpgrade> finished_;
    // Set once, from the entry on show at construction; it selects title, backdrop, headline and
    // kind of improvements for the whole screen.
    const bool rankUp_;
    PaperStorm paper_;
};

}  // namespace

SubFormRef CreateFacilityLevelup(Entity* facility, bool unlock) {
    return CreateFacilityLevelup({{facility, unlock}});
}
SubFormRef CreateFacilityLevelup(std::vector<FinishedUpgrade> finished) {
    return std::make_shared<FacilityLevelup>(std::move(finished));
}

}  // namespace game
