/*
 * Offers the found and placeable chips in tabs and turns the chosen one into an edit mode of the
 * game form. OnInit fills one list for each tab, and selection and drawing both index the list of
 * the current tab through Shown. Choose settles which town pays, hands the chip to the system that
 * places it and changes the state of the game form. It then puts this form on a temporary stack
 * and pops it. The checks for room only add a toast and do not keep the mode from opening.
 */
#include <algorithm>
#include <array>

#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_manager.h"
#include "game/common/number_text.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/news.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/land_place_system.h"
#include "game/map/town_room.h"
#include "game/program/game_form.h"
#include "game/progress/tutorial_system.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Chooses things to build, and tools to move and remove them. The choice opens an edit mode of the
// town. Its back key opens this screen again.
class Build final : public SubForm {
  public:
    Build() : SubForm({.type = TYPE_BUILD, .window = WINDOW_FULL}) {}

  private:
    static constexpr int kWidth = 102, kHeight = 75;

    void OnInit() override {
        // The town in the view pays, not one that was looked at in another screen.
        if (const auto& view = AppData::Get().frmGame_)
            inView_ = world_->system<TownSystem>().SelectCurrentTown(view->GetMiddle());
        // Runs again when the player comes back, so stock and new marks are read afresh.
        for (int tab = 0; tab < MapChipData::TAB_END; tab++) {
            chips_[tab] = FindChips(tab);
            tabs_.SetName(tab, Trim(Define::BUILD_TAB_NAMES[tab]));
            tabs_.SetNew(tab, std::ranges::any_of(chips_[tab], &MapChipData::isNew));
        }
        // The lists above have to be filled before this, as Shown() reads them. On a return only
        // the count is renewed; the wanted building and the tab stay as they were.
        if (list_.GetCount() > 0)  // back from a look at one of them on the map
            return list_.SetCount(int(Shown().size()));
        wanted_ = world_->system<TutorialSystem>().wantedBuilding();
        OnTab(tabs_.current());
    }

    // Things in stock come first.
    static std::vector<MapChipData*> FindChips(int tab) {
        // Holds pointers into Data::mapChipData, so the screen shows the current stock of each
        // chip.
        std::vector<MapChipData*> chips;
        for (MapChipData& chip : Data::mapChipData)
            if (chip.tab == tab && chip.isFound() && chip.Check(MapChipData::FLAG_PLACABLE))
                chips.push_back(&chip);
        std::ranges::stable_sort(chips, {}, [](const MapChipData* chip) {
            // False sorts before true, so a chip with stock 2 and sortId 90 comes before one with
            // stock 0 and sortId 10. Equal pairs keep the order of the table.
            return std::pair(chip->stock() < 1, chip->sortId);
        });
        return chips;
    }

    const std::vector<MapChipData*>& Shown() const { return chips_[tabs_.current()]; }
    void OnTab(int) override { list_.Show(int(Shown().size())); }
    void OnSelect() override {
        if (auto index = list_.chosen()) Choose(*Shown()[*index]);
    }
    void OnFinish() override { AppData::DeleteNew({&Data::mapChipData}); }

    // Each comes with the land of a boss who keeps somebody captive there.
    bool AreHallsLeft() const {
        // One area that gives a town and is not yet explored is enough for the answer to be true.
        return Data::areaData.First([this](const AreaData& area) {
            return area.rewardType == AreaData::REWARD_TOWN &&
                   world_->system<AreaSystem>().GetAreaState(area) != AreaData::STATE_EXPLORED;
        });
    }
    // The warning about town halls does not return, so the chip goes on to the edit mode like the
    // others. The paying town is settled first, then the mode opens, and last the form is stacked
    // for the way back.
    void Choose(const MapChipData& chip) {
        // What is not in stock can be looked at on the map. The edit mode refuses to place it.
        if (!chip.facilityData().hasStock() && chip.IsTownHall() && !AreHallsLeft())
            Toast::Add("これ以上、街は増やせません");
        GameForm& town = *AppData::Get().frmGame_;
        // The town that the player has turned to pays, so the view moves there.
        if (Entity* payer = this->town(); payer != inView_) {
            town.LookAt(At(*payer->town().townhall));
            world_->system<TownSystem>().SetCurrentTown(payer);  // also for land of no town
        }
        // The tools are chips too, told apart by their category. A command of a category that is
        // not named below falls through to the last branch and is handled as a thing to build.
        bool command = chip.type == MapChipData::TYPE_COMMAND;
        if (command && chip.category == MapChipData::CATEGORY_DESTRUCT)
            town.ChangeState(GameForm::STATE_DESTRUCT);
        else if (command && chip.category == MapChipData::CATEGORY_REPLACE)
            town.ChangeState(GameForm::STATE_REPLACE);
        else if (command && chip.category == MapChipData::CATEGORY_LAND) {
            // The plot system receives the chip, its size and the mode before the state changes,
            // and only then is the room checked.
            auto& plots = world_->system<LandPlaceSystem>();
            plots.SetMapChipData(chip);
            plots.SetLandSize(chip.sizeWidth, chip.sizeHeight);
            plots.SetMode(LandPlaceSystem::MODE_NEW_LAND);
            town.ChangeState(GameForm::STATE_LAND_PLACE);
            if (TownRoom(*world_).PlacesFor(chip).empty()) TellThatTownIsFull(chip);
        } else {
            // Here the state changes first and the chip is set afterwards, the reverse of the plot
            // branch. Keep this in mind before sharing code between the two.
            town.ChangeState(GameForm::STATE_BUILD);
            world_->system<ChipPlaceSystem>().SetMapChipData(chip);
            TownRoom room(*world_);
            // These two hints exclude each other. The one for lodgers is left out when the refusal
            // is that a door is still missing; the one for furniture needs the missing shop as a
            // reason. Both appear only if no place is left at all.
            if (chip.facilityData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE) &&
                !room.IsRefusedFor(Refusal::NoDoorYet, chip) && room.PlacesFor(chip).empty())
                Toast::Add("下宿人を置ける家がありません");
            else if (chip.type == MapChipData::TYPE_FURNITURE &&
                     room.IsRefusedFor(Refusal::NoShop, chip) && room.PlacesFor(chip).empty())
                Toast::Add("お店に置くものです");
            // Stands apart from the chain above, so its message can follow one of those hints.
            // Chips that may stand outside the territory or that only come about by evolution are
            // left out.
            if (chip.Check(MapChipData::FLAG_TERRAIN_ONLY) &&
                !chip.Check(MapChipData::FLAG_OUT_TERRITORY_OK) &&
                !chip.facilityData().Check(FacilityData::FLAG_EVOLUTION_ONLY) &&
                room.PlacesFor(chip).empty())
                TellThatTownIsFull(chip);
        }
        // The stack receives a shared pointer to this form, so it survives the Pop below and keeps
        // its tab and list. This works only because CreateBuild makes it with make_shared.
        formMan_->PushTmpStack(std::static_pointer_cast<MyFormBase>(shared_from_this()));
        Pop();
    }

    void TellThatTownIsFull(const MapChipData& chip) const {
        if (world_->system<TownSystem>().towns().empty()) return;  // there is no town yet
        TownRoom room(*world_);
        // The tests go from the most specific cause to the most general, and the first that fits
        // gives the only message. If clearing bushes would make room, the watchtower is not
        // mentioned.
        if (room.IsRefusedFor(Refusal::AlreadyExpanded, chip))
            return Toast::Add("同じ役目の物に近すぎます");
        if (room.FitsWithoutGrass(chip)) return Toast::Add("場所がありません。茂みは撤去できます");
        if (!room.TowerMakesRoom(chip)) return Toast::Add("場所がなく、見張り台でも足りません");
        Toast::Add("場所がありません。端の見張り台で街が広がります");
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        tabs_.Draw(g, 5, 52);
        if (Shown().empty())
            DrawAssistFukidashi(g, "まだ発見されていません…", 40, 140, 164, 24, loopCounter_);
        list_.Draw(g, 13, 78, [&](int i, int x, int y) { DrawChip(g, *Shown()[i], x, y); });
        // Empty until the player picks a cell; the assistant then asks what to build instead of
        // describing a chip.
        auto index = list_.chosen();
        DrawAssistPopup(g, loopCounter_, index ? Describe(*Shown()[*index]) : "なにを建築しますか");
    }

    static std::string Describe(const MapChipData& chip) {
        return fmt::format("{}<br>{}", AppData::LT(chip.name), AppData::LT(chip.GetExplain()));
    }

    void DrawChip(Graphics& g, MapChipData& chip, int x, int y) {
        constexpr int kBottom = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM;
        const FacilityData& facility = chip.facilityData();
        DrawSprite(g, Sprites(), RESCOM_SEB_BUILD_BOX, x, y);
        DrawFittingChipModel(g, chip, {x + 3, y + 2, kWidth - 6, 48});
        DrawNewMark(g, x + 3, y + 3, chip, loopCounter_);
        // Facilities with infinite stock show no number. The others do even at zero, where the
        // flag passed along turns false and "x0" appears.
        if (!facility.infiniteStock())
            DrawAmount(g, fmt::format("x{}", facility.stock()), facility.stock() > 0, x + 98, y + 4,
                       {Graphics::ANCHOR_RIGHT, Digits::Light});
        TextLayout::Draw(g, chip.name, x + 3, y + 48, kWidth - 6, 12, AppData::ColorBrown, 0,
                         kMiddle);
        DrawChipCost(g, x + 51, y + 70, 1, chip, kBottom);
        // Drawn after the contents of the cell so that it darkens them all, but before the finger,
        // which stays bright.
        if (!facility.hasStock()) Lib::FillAlpha(g, Graphics::BLACK, x, y, kWidth, kHeight, 96);
        // Compares addresses, so the wanted building must be an entry of the same chip table. The
        // finger changes its picture every 8 counts: 0 to 7 give frame 0, 8 to 15 give frame 1. It
        // disappears once a cell is chosen.
        if (&chip == wanted_ && !list_.chosen())
            DrawSprite(g, Sprites(), RESCOM_SEB_FINGER_R, x + kWidth - 18, y + 28,
                       {.frame = loopCounter_ / 8 % 2});
    }

    std::array<std::vector<MapChipData*>, MapChipData::TAB_END> chips_;
    const MapChipData* wanted_ = nullptr;  // the building that the guide asks for
    // Used only for a comparison of addresses in Choose, and null if there was no game form in
    // OnInit.
    const Entity* inView_ = nullptr;       // the town in the view
    TownHeader header_{*this};
    TabBar tabs_{*this, std::vector<TabBar::Tab>(MapChipData::TAB_END)};
    ScreenList list_{
        *this,
        {.cellW = kWidth, .cellH = kHeight, .gapX = 6, .gapY = 1, .columns = 2, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateBuild() { return std::make_shared<Build>(); }

}  // namespace game
