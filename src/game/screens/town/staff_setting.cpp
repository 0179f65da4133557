// Choice of the lookout, miners and researchers.
#include <algorithm>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/screens/screen_types.h"
#include "game/screens/town/open.h"
#include "game/screens/town/staff_screen.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Gives an empty view for a post without a living resident, which DrawRow then shows as not set.
// Otherwise the view points into the resident's own name and is no copy.
std::string_view NameOf(const Entity* staff) {
    return IsAlive(staff) ? std::string_view(staff->human().name) : "";
}

// Buildings with one post: a tower with its lookout, a laboratory with its researcher.
class SinglePost : public StaffScreen {
  protected:
    using StaffScreen::StaffScreen;

    // Looked up anew on each call, so a change of staff shows in the next frame. It can be null,
    // hence the tests before drawing a person.
    Entity* staff() const { return facility_.facility().GetFirstStaff(); }
    void Appoint(Entity& resident) override { TownSystem::AttachStaff(facility_, &resident, 0); }
    void Pause() override { TownSystem::DetachStaff(facility_, 0); }

    // Call it after DrawScene: the FULL picture reaches down to 48 + 118 = 166 and the row starts
    // at 156, so the row has to cover the last 10 pixels. The row keeps the default button CHOOSE,
    // and the post can be paused only while somebody holds it.
    void DrawStaff(Graphics& g) {
        DrawRow(g, {.x = 13, .y = 156, .w = 210, .h = 30}, "担当者", NameOf(staff()));
        DrawButtons(g, staff());
    }
};

class LookoutSetting final : public SinglePost {
  public:
    explicit LookoutSetting(Entity& tower) : SinglePost({.type = TYPE_LOOKOUT_SETTING}, tower) {}

  private:
    void OnDraw(Graphics& g) override {
        DrawFrame(g, "見張りの設定", "見張りを設定して防衛に専念します");
        DrawScene(g, FULL, [&] {
            // The building stands in the middle while it is alone and moves left to make room for
            // the lookout.
            DrawBuilding(g, staff() ? 74 : winW_ / 2, 151);
            if (staff()) DrawHuman(g, *staff(), 159, 148, {.frame = loopCounter_});
        });
        DrawStaff(g);
    }
};

// Works like the lookout's screen, but both ways of changing the post pass through AskIfBusy
// before SinglePost does the work.
class ResearcherSetting final : public SinglePost {
  public:
    explicit ResearcherSetting(Entity& lab) : SinglePost({.type = TYPE_RESEARCHER_SETTING}, lab) {}

  private:
    void Appoint(Entity& resident) override {
        AskIfBusy([this, &resident] { SinglePost::Appoint(resident); });
    }
    void Pause() override {
        AskIfBusy([this] { SinglePost::Pause(); });
    }
    // If the researcher is changed, the progress of the research is lost.
    void AskIfBusy(const std::function<void()>& change) {
        auto& researches = world_->system<ResearchSystem>();
        Research* research = researches.SearchFacilityResearch(facility_);
        // With no research, or one that is over, there is nothing to lose, so the change happens
        // at once without a question.
        if (!research || research->isOver()) return change();
        // The callback holds its own copy of change, because the reference would dangle if the
        // answer came after AskIfBusy had returned. Post and research stay untouched until the
        // player agrees.
        Ask("担当中の研究がリセットされます。<br>よろしいですか", [&researches, research, change] {
            change();
            researches.CancelResearch(*research);
        });
    }

    void OnDraw(Graphics& g) override {
        DrawFrame(g, "研究者の設定", "研究ｽｷﾙを持った人を担当させましょう。");
        DrawScene(g, FULL, [&] {
            DrawBuilding(g, staff() ? 84 : winW_ / 2, 143);
            if (staff()) DrawHuman(g, *staff(), 172, 148, {.frame = loopCounter_});
        });
        DrawStaff(g);
    }
};

// A mine has several posts, so a list shows one line for each, and the chosen line decides which
// post Appoint and Pause act on.
class MinerSetting final : public StaffScreen {
  public:
    explicit MinerSetting(Entity& mine) : StaffScreen({.type = TYPE_MINER_SETTING}, mine) {}

  private:
    // Has an entry for each post, also for a free one, so an index here is the post number that
    // TownSystem gets. Test an entry with IsAlive before using it.
    const Entities& posts() const { return facility_.facility().staffs; }
    // Falls back to the first post when no line is chosen. In a mine without posts this 0 is no
    // valid index, so compare it with the size before reading posts().
    int post() const { return list_.chosen().value_or(0); }

    void OnInit() override {
        const FacilityComponent& facility = facility_.facility();
        const FacilityData& data = facility.GetData();
        int limit = facility.limitLevel();
        const MaterialData& ore = Data::materialData.Get(data.dataId);
        // The texts are built here and not in OnDraw, so the deposit shown stays as it was at this
        // moment. Capacity, times and yield are all those of the limit level. The labels are
        // translated only when drawn.
        figures_ = {
            {"埋蔵量", fmt::format("{}/{}", Param::GetValue(&facility_, Param::Deposit),
                                   data.GetProductCapacity(limit))},
            {"回復時間", Language::LT("<0>秒", data.GetProductTimeMillis(limit) / 1000)},
            {"採掘量", fmt::format("<pic={}>{}", Param::PicKeys[ore.GetParamId()],
                                   data.GetWorkEffect(limit))},
            {"採掘時間", Language::LT("<0>秒", data.GetWorkTimeSeconds(limit))},
        };
        list_.Show(int(posts().size()));
        if (!posts().empty()) list_.Choose(0);
    }
    // The rows carry no button, so selecting a line opens the residents for that post instead of
    // closing the screen as in the base class.
    void OnSelect() override { ChooseStaff(); }
    void Appoint(Entity& resident) override {
        TownSystem::AttachStaff(facility_, &resident, post());
    }
    void Pause() override { TownSystem::DetachStaff(facility_, post()); }

    void OnDraw(Graphics& g) override {
        DrawFrame(g, "鉱山作業者の設定", "鉱山で資源を採掘しましょう");
        DrawScene(g, BAND, [&] {
            DrawFittingChipModel(g, facility_.mapChip().GetData(), {16, 49, 104, 62});
            DrawFigures(g);
            DrawMiners(g);
        });
        list_.Draw(g, 20, 115, [&](int i, int x, int y) {
            // Posts count from 0 inside and from 1 on the screen.
            DrawRow(g, {.x = x, .y = y, .button = -1},
                    fmt::format("{} {}", Language::LT("担当者"), i + 1), NameOf(posts()[i]));
        });
        // The size is tested first, so an empty list is never indexed.
        DrawButtons(g, post() < int(posts().size()) && game::IsAlive(posts()[post()]));
    }
    void DrawFigures(Graphics& g) const {
        constexpr int kRightEnd = 221;
        Lib::FillAlpha(g, Lib::BLACK, 121, 49, 100, 62, 128);
        g.PushFont(10);
        // Four lines start at 51, 67, 83 and 99; the last is 12 high and ends at 111, the lower
        // edge of the dark panel (49 + 62). A fifth would not fit.
        int y = 51;
        for (const auto& [label, value] : figures_) {
            g.DrawString(Language::LT(label), 123, y, kTopLeft, AppData::ColorWhite);
            // Short values line up at 183, and those wider than 38 pixels move left to end at 221:
            // a width of 50 gives x = 171. TextLayout measures and draws them because a value can
            // hold a <pic> tag.
            int x = std::min(183, kRightEnd - TextLayout::StringWidth(g.GetFont(), value));
            TextLayout::Draw(g, value, x, y, kRightEnd - x, 12, AppData::ColorWhite, 0, kTopLeft);
            y += 16;
        }
        g.PopFont();
    }
    void DrawMiners(Graphics& g) const {
        constexpr int kStep = 30;
        Entities miners = facility_.facility().EnumerateAssignedStaffs();
        // Keeps the group centred on 67: one miner stands at 67, two at 52 and 82, three at 37, 67
        // and 97. Only filled posts count, so a free post leaves no gap.
        int x = 82 - kStep * int(miners.size()) / 2;
        for (const Entity* miner : miners) {
            DrawHuman(g, *miner, x, 105, {.frame = loopCounter_});
            x += kStep;
        }
    }

    // The label only points to a string literal, while the value is formatted at run time and must
    // own its text.
    struct Figure {
        std::string_view label;
        std::string value;
    };
    std::vector<Figure> figures_;
    // A height of 66 with cells of 22 shows three posts at a time.
    ScreenList list_{*this, {.cellW = 196, .cellH = 22, .height = 66}};
};

}  // namespace

// These three functions dereference the pointer unchecked, so pass a living entity.
SubFormRef CreateLookoutSetting(Entity* tower) { return std::make_shared<LookoutSetting>(*tower); }
SubFormRef CreateMinerSetting(Entity* mine) { return std::make_shared<MinerSetting>(*mine); }
SubFormRef CreateResearcherSetting(Entity* lab) {
    return std::make_shared<ResearcherSetting>(*lab);
}

// Picks the screen by the category of the building. The result is null for a facility that is not
// alive and for a category without a staff screen, so test it before opening.
SubFormRef CreateStaffAssignForm(Entity* facility) {
    if (!IsAlive(facility)) return nullptr;
    switch (facility->mapChip().GetData().category) {
        case MapChipData::CATEGORY_TOWER:
            return CreateLookoutSetting(facility);
        case MapChipData::CATEGORY_CART_PARK:
            return CreateCartSetting(facility);
        case MapChipData::CATEGORY_MINE:
            return CreateMinerSetting(facility);
        case MapChipData::CATEGORY_LAB:
            return CreateResearcherSetting(facility);
        default:
            return nullptr;
    }
}

}  // namespace game
