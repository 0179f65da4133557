/*
 * Lets the player pick a house for a resident's plot, pay for it and start the building. OnInit
 * gathers the houses found so far and looks for one that the job prescribes; its order in houses_
 * is the order in the list, so the chosen index serves both. CanChoose is the single rule for what
 * may be built: the button, the shading of the cells and OnSelect all ask it. After payment the
 * plot gets its house and owner, construction begins and all open screens close.
 */
#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/gacha_prize.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/research.h"
#include "game/data/wall_data.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/world.h"
#include "game/map/land_place_system.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/land_system.h"
#include "game/view/amount.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// What a house is for, by category
constexpr const char* kPurposes[] = {
    "ベッドと、あたたかい部屋", "王様がお客を迎える",       "武器を作って売る",
    "防具を作って売る",         "いろいろな物を作って売る", "家具を作って売る",
    "技を書いて売る",           "船で来た冒険者が泊まる",   "食べ物を作って売る",
    "飾りを作って売る",         "けがをした人が治る",       "持ち主が宝箱を開ける",
    "持ち主が家で研究する",     "寿命が尽きた人を呼び戻す", "持ち主が調査に出かける",
    "虫を見せて、銀貨をもらう", "魚を見せて、銀貨をもらう", "動物を見せて、銀貨をもらう",
    "絵をかいて、銀貨で見せる",
};

// Chooses the house that a resident builds on a plot. Some jobs have a house of their own and
// cannot choose another.
class HousePolicy final : public SubForm {
  public:
    HousePolicy(Entity* resident, Entity* land)
        : SubForm({.type = TYPE_HOUSE_POLICY}), resident_(resident), land_(land) {}

  private:
    static constexpr int kWidth = 70, kHeight = 68;

    // False as well when the resident is gone, so whoever has seen it return true may dereference
    // resident_.
    bool Suits(const HouseData& house) const {
        return game::IsAlive(resident_) && house.CheckJob(resident_->human().job());
    }
    bool Fits(const HouseData& house) const { return LandSystem::HasRoomFor(land_, house); }
    // Three conditions: the job, the room on the plot, and no other house being prescribed. With
    // fixed_ null the last one holds for every house.
    bool CanChoose(const HouseData& house) const {
        return Suits(house) && Fits(house) && (!fixed_ || fixed_ == &house);
    }

    void OnInit() override {
        for (HouseData& house : Data::houseData) {
            if (!house.isFound()) continue;
            houses_.push_back(&house);
            // The first match in the order of the data wins. The flag alone is not enough: a house
            // fixed for another job leaves this resident free to choose.
            if (!fixed_ && house.Check(HouseData::FLAG_FIX_BUILD) && Suits(house)) fixed_ = &house;
        }
        // The prescribed house gets 10 + 1 = 11, suitable ones 1 and the rest 0, highest first.
        // The sort is stable, so equal houses keep the order of the data. It has to follow the
        // loop, because fixed_ is not known before its end.
        std::ranges::stable_sort(houses_, std::greater(), [this](const HouseData* house) {
            return (house == fixed_ ? 10 : 0) + (Suits(*house) ? 1 : 0);
        });
        list_.Show(int(houses_.size()));
    }

    void OnButton(int) override { OnSelect(); }
    // Both the button and the list end up here, so the choice is tested again although the button
    // is disabled for unsuitable houses.
    void OnSelect() override {
        auto index = list_.chosen();
        if (!index || !CanChoose(*houses_[*index])) return;
        const HouseData& house = *houses_[*index];
        // Who gets a study leaves the laboratory at once, and this would end the research there.
        const Research* research = world_->system<ResearchSystem>().SearchHumanResearch(*resident_);
        // Running research blocks a move into a house of the research category; other houses can
        // still be chosen.
        if (house.category == HouseData::CATEGORY_RESEARCH && research &&
            research->state == Research::Running)
            return Toast::Add("研究中は引っ越せません");
        // `house` refers to an entry of the data table, not to a local object, so the callback may
        // hold the reference after this method has returned.
        Pay({house.Costs().begin(), house.Costs().end()}, [this, &house] {
            // Tested again inside the callback, as the plot or the resident may be gone by the
            // time it runs. It returns false whenever nothing is built.
            if (!game::IsAlive(land_) || !game::IsAlive(resident_)) return false;
            const LandComponent& plot = land_->land();
            // The same house for a new owner still counts as a change, and so does another house
            // for the same owner.
            if (plot.owner() == resident_ && plot.houseId == house.id) return false;  // the same
            // The plot knows its house and its owner before construction starts on it.
            LandSystem::SetHouseId(land_, house.id);
            LandPlaceSystem::AttachOwner(*world_, land_, resident_);
            LandPlaceSystem::StartLandConstruction(*world_, *land_);
            AppData::PopAllSubForms();
            return true;
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "住居の方針");
        DrawSprite(g, Sprites(), RESCOM_SEB_HOUSE_MARKS, 9, 25, {.frame = 0});
        auto index = list_.chosen();
        // The category is the index into kPurposes, so a new category needs its text at the
        // matching position. Without a choice the player is asked a question instead.
        g.DrawString(index ? kPurposes[houses_[*index]->category] : "どのタイプの家にしましょう",
                     40, 30, kTopLeft, AppData::ColorBlack);
        DrawBox(g, 11, 45, 213, 142, {Rgb(209, 152, 92), Rgb(252, 244, 200)});
        list_.Draw(g, 12, 48, [&](int i, int x, int y) { DrawHouse(g, *houses_[i], x, y); });
        DrawButton(g, "決定", 69, 190, 0, {.enabled = index && CanChoose(*houses_[*index])});
    }

    void DrawHouse(Graphics& g, const HouseData& house, int x, int y) {
        DrawBox(g, x + 2, y, 66, 67, {Rgb(0x6B, 0x3A, 0x2E), Rgb(0x8F, 0xBF, 0x6A)});
        // Keeps the model out of the border and out of the strip with the name, which begins at y
        // + 53.
        g.ClipRect(x + 3, y + 1, 64, 52, true);
        DrawModel(g, house, x + 23, y + 31);
        g.PopClip();
        g.FillRect(x + 3, y + 53, 64, 13, Rgb(0x6B, 0x3A, 0x2E));
        g.PushFont(8);
        g.DrawString(house.name, x + 35, y + 60, kMiddle, AppData::ColorWhite);
        g.PopFont();
        bool suits = Suits(house);
        // The price is left out for a house the job rules out, where the restriction is shown in
        // its place.
        if (suits) DrawPointCost(g, x + 35, y + 46, house.Costs(), kMiddle);
        // The shade goes over the model and the price but before the reason, which therefore stays
        // bright.
        if (!CanChoose(house)) Lib::FillAlpha(g, Graphics::BLACK, x + 2, y, 66, 67, 128);
        // One reason is shown, in this order: the job, the size of the plot, the prescribed house.
        // In the last case the job suits, so the resident is alive and their job can be named.
        if (!suits)
            DrawRestriction(g, house, x + 35, y + 26);
        else if (!Fits(house))
            DrawRestriction(g, Language::LT("もっと広い\n敷地に"), x + 35, y + 18);
        else if (!CanChoose(house))
            DrawRestriction(g, Language::LT("<0>は\n別の家に", resident_->human().job().name),
                            x + 35, y + 18);
    }

    // A model of two cells: the floor, the walls behind it, and the door. The front wall is left
    // out.
    static void DrawModel(Graphics& g, const HouseData& house, int x, int y) {
        constexpr int kDoor = 6;
        const MapChipData& floor = Data::mapChipData.Get(house.floorId);
        const WallData& wall = floor.wallData();
        ResourceManager& walls = Sprites(AppData::RSRES_WALL);
        // The second cell lies 24 to the right and 12 down. Both get a wall at the UP side but
        // just the first gets one at LEFT, which makes three pieces of wall and leaves the inside
        // open.
        for (int cell : {0, 1}) {
            int cx = x + 24 * cell, cy = y + 12 * cell;
            DrawSprite(g, Sprites(AppData::RSRES_CHIP), floor.seb, cx, cy,
                       {.frame = 0, .picture = floor.img});
            for (int side : {int(Direction::UP), int(Direction::LEFT)})
                if (side == Direction::UP || cell == 0)
                    DrawSprite(g, walls, wall.seb, cx, cy,
                               {.frame = 0, .layer = side, .picture = wall.img});
        }
        // Drawn last, so that the walls do not cover it. The picture comes from the house, while
        // floor and walls come from its floorId.
        DrawSprite(g, walls, kDoor, x, y, {.frame = 1, .layer = 0, .picture = house.img});
    }

    // "Rank C or above, scholars only"
    static void DrawRestriction(Graphics& g, const HouseData& house, int x, int y) {
        std::string whom;
        // A group goes before a category, and -1 means that the field sets no limit. With neither
        // there is nothing to say and nothing is drawn.
        if (house.jobGroup != -1)
            whom = Language::LT(Data::jobGroupData.Get(house.jobGroup).name);
        else if (house.jobCategory != -1)
            whom = Language::LT(JobData::CATEGORY_NAMES[house.jobCategory]);
        else
            return;
        DrawRestriction(g,
                        house.jobRank == -1
                            ? Language::LT("<0>\n限定", whom)
                            : Language::LT("<0>級以上\n<1>\n限定",
                                           GachaPrize::RANK_ALPHABETS[house.jobRank], whom),
                        x, y);
    }
    // x and y are the center of a field of 66 by 48, so the callers pass the middle of the cell.
    static void DrawRestriction(Graphics& g, const std::string& text, int x, int y) {
        g.PushFont(8);
        TextLayout::Draw(g, text, x - 33, y - 24, 66, 48, AppData::ColorWhite, 4, kMiddle);
        g.PopFont();
    }

    Entity *resident_, *land_;
    const HouseData* fixed_ = nullptr;
    // Points into Data::houseData, whose entries must stay where they are while this screen is
    // open.
    std::vector<const HouseData*> houses_;
    // Three columns of 70 take 210 of the 213 pixels of the box in OnDraw. Two rows are visible at
    // a time.
    ScreenList list_{*this,
                     {.cellW = kWidth,
                      .cellH = kHeight,
                      .columns = 3,
                      .height = 2 * kHeight,
                      .asksTwice = true}};
};

}  // namespace

SubFormRef CreateHousePolicy(Entity* resident, Entity* land) {
    return std::make_shared<HousePolicy>(resident, land);
}

}  // namespace game
