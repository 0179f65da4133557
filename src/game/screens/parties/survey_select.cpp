/*
 * Lets the player tick the surveys to carry out at one place and sends the surveyor off. OnInit
 * collects the surveys that suit the place, a tap on a row ticks or unticks one, and the start
 * button pays for all ticked ones at once and hands them to SurveySystem. Costs and times are not
 * stored but summed from the ticked surveys whenever they are needed, so the display and the
 * payment agree. The energy depends only on the way, not on how many surveys are ticked.
 */
#include <algorithm>

#include "base/list_util.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/survey_data.h"
#include "game/data/terrain_data.h"
#include "game/economy/holdings.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

constexpr int kRowWidth = 210, kRowHeight = 38;

// Chooses the things to search for at a place. A search for several things takes longer.
class SurveySelect final : public SubForm {
  public:
    // Keeps a reference to the surveyor, who must outlive this screen.
    SurveySelect(Entity& surveyor, Location place)
        : SubForm({.type = TYPE_SURVEY_SELECT, .offsetY = 13}),
          surveyor_(surveyor),
          place_(place) {}

  private:
    enum Button { START };

    // Compares addresses, which works because both lists point to the same entries of
    // Data::surveyData.
    bool IsTicked(const SurveyData* survey) const { return Contains(ticked_, survey); }
    // Adds up one property, given as a pointer to a getter, over the ticked surveys. It serves
    // both for silver and for seconds, and gives 0 if nothing is ticked.
    int SumOf(int (SurveyData::*value)() const) const {
        int sum = 0;
        for (const SurveyData* survey : ticked_) sum += (survey->*value)();
        return sum;
    }

    int Energy() const {  // for the way
        return DispatchAreaSelectSystem::GetCost(town(), place_.x, place_.y, surveyor_);
    }

    void OnInit() override {
        world_->system<TownSystem>().TurnTo(surveyor_.resident().town);  // it pays
        const Entity* area = world_->system<AreaSystem>().GetArea(place_.x, place_.y);
        const Entity* chip = MapSystem::GetMapChip(*world_, place_.x, place_.y, true);
        // Without a living area and map chip there is no level or terrain to compare, so nothing
        // is offered and the screen shows its text for an empty list.
        if (game::IsAlive(area) && game::IsAlive(chip)) {
            int level = area->area().GetData().level;
            int terrain = chip->mapChip().GetData().terrainData().type;
            for (SurveyData& survey : Data::surveyData)
                if (survey.isFound() && survey.isRemainingEarnableRewardCount() &&
                    level >= survey.minAreaLevel &&
                    (survey.terrain == -1 || survey.terrain == terrain))
                    offered_.push_back(&survey);
        }
        // Surveys that can start now come first, since false sorts before true; within each group
        // the smaller subState leads. So (false, 2) stands before (true, 0). Equal ones keep the
        // order of the data.
        std::ranges::stable_sort(offered_, {}, [](const SurveyData* survey) {
            return std::pair(!survey->canSurvey(), survey->subState());
        });
        // Shown only after sorting, because the chosen row is used as an index into `offered_`. Do
        // not reorder that list later.
        list_.Show(int(offered_.size()));
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index || !offered_[*index]->canSurvey()) return;
        // Works as a switch: erase returns how many it removed, so 0 means that the survey was not
        // ticked and has to be added.
        if (std::erase(ticked_, offered_[*index]) == 0) ticked_.push_back(offered_[*index]);
    }
    // START is the only button, so the id is not looked at. With nothing ticked it does nothing,
    // and no energy is taken for an idle trip.
    void OnButton(int) override {
        if (ticked_.empty()) return;
        // Silver and energy go into one payment, so there is a single function to run for both.
        Pay({{SumOf(&SurveyData::GetSilverCoinCost), AppData::CURRENCY_SILVER_COIN,
              Param::SilverCoin},
             {Energy(), AppData::CURRENCY_STAMINA, Param::Stamina}},
            [this] {
                // Checked again here, at the time of the payment, since the surveyor could have
                // been lost after the screen opened. In that case no survey starts and the
                // function reports false.
                if (!game::IsAlive(&surveyor_)) return false;
                Pop();
                world_->system<SurveySystem>().StartSurvey(ticked_, surveyor_,
                                                           {place_.x, place_.y});
                return true;
            });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "調査する");
        DrawTownIcon(g, town()->town().id - 1, 10, 27);
        g.SetColor(AppData::ColorBrown);
        g.DrawText(town()->town().name, 28, 28, 62, Graphics::ANCHOR_LEFT);
        const ItemData& silver = Deref(DataCache::silverCoin());
        DrawPrice(g, 92, "stamina", Energy(), AppData::GetStamina());
        DrawPrice(g, 162, "coin_silver", SumOf(&SurveyData::GetSilverCoinCost),
                  AppData::GetCoinDeposit(town(), silver));
        DrawBox(g, 12, 43, kRowWidth + 2, 148, {Rgb(83, 67, 22), Rgb(83, 67, 22)});
        list_.Draw(g, 13, 44, [&](int i, int x, int y) { DrawRow(g, *offered_[i], x, y); });
        if (offered_.empty())
            g.DrawString("ここで調べられるものはありません", 118, 110, kMiddle,
                         AppData::ColorWhite);

        DrawHuman(g, surveyor_, 28, 227, {.frame = loopCounter_});
        DrawParameterIcon(g, 48, 196, Param::Love);
        DrawNumImage(g, Param::GetValue(&surveyor_, Param::Love), RESCOM_SEB_NUM_BLUE, 68, 200);
        // The seconds are added before the division, so the total can exceed the sum of the rows.
        // Two surveys of 90 seconds show 1 minute each, but 3 in total.
        int minutes = SumOf(&SurveyData::GetAdditionTimeSeconds) / 60;
        DrawButton(g,
                   fmt::format("<po=lm><bo=fefefe>{}</bo>&<po=rm><bo=fefefe>{}</bo>",
                               Language::LT("出発"), Language::LT("計<0>分", minutes)),
                   118, 193, START, {.enabled = !ticked_.empty()});
    }

    // The price, and the amount that the player has.
    static void DrawPrice(Graphics& g, int x, std::string_view picture, int price, int held) {
        constexpr int y = 26, kWidth = 66;
        // The number is blue as long as the price can be paid, also when it takes everything: 5/5
        // is blue, 6/5 is red.
        DrawBox(g, x, y, kWidth, 14, {Rgb(0xFF, 0xF1, 0xE2), Rgb(0xBF, 0xA1, 0x82)});
        g.DrawString2(fmt::format("<pic={}>", picture), x + 2, y);
        DrawNumImage(g, fmt::format("{}/{}", price, held),
                     price <= held ? RESCOM_SEB_NUM_BLUE : RESCOM_SEB_NUM_RED, x + kWidth - 3,
                     y + 7, {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE});
    }

    // Draws the common part first. A survey that cannot start then gets a reason and a shade, and
    // the others get their time and chance.
    void DrawRow(Graphics& g, const SurveyData& survey, int x, int y) const {
        DrawBox(g, x, y, kRowWidth, kRowHeight - 1,
                {Rgb(139, 94, 40), Rgb(255, 241, 204), Rgb(246, 219, 160)});
        DrawBox(g, x + 4, y + 4, 12, 13, {Rgb(139, 94, 40), AppData::ColorWhite});
        if (IsTicked(&survey))
            DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 4, y + 5, {.frame = 0});
        // Only the upper part of the figure is to be seen. Its anchor at y + 44 lies below the
        // row, which is 38 high, so without the clipping it would cover the next one.
        g.ClipRect(x + 2, y + 18, 38, 18, true);
        // Row and column become one index, with seven figures to a row: row 2 and column 3 give 2
        // * 7 + 3 = 17.
        DrawEventChara(g, x + 20, y + 44, survey.imgV * kFigures + survey.imgU);
        g.PopClip();
        g.DrawString(survey.name, x + 20, y + 3, Graphics::ANCHOR_LEFT, AppData::ColorBrown);
        g.DrawString2("<pic=coin_silver>", x + 172, y + 4);
        DrawNumImage(g, survey.GetSilverCoinCost(), RESCOM_SEB_NUM_BLUE, x + 205, y + 7,
                     {.anchor = Graphics::ANCHOR_RIGHT});
        if (!survey.canSurvey()) {
            int64_t seconds = survey.remainingCooldownTimeMillis() / 1000;
            // From 60 seconds on, the wait is given in whole minutes, rounded down: 125 seconds
            // read as 2 minutes, 59 stay seconds.
            bool minutes = seconds >= 60;
            std::string why =
                survey.isCoolingdown()
                    ? Language::LT("あと<0><1>で調査可能", minutes ? seconds / 60 : seconds,
                                   Language::LT(minutes ? "分" : "秒"))
                    : Language::LT("すでに調査中です");  // or waits to be called home
            g.DrawString(why, x + 44, y + 26, Graphics::ANCHOR_LEFT | kUpright,
                         AppData::ColorBrown);
            // Drawn after the text, so that the shade covers the whole row, the reason included.
            g.PushRenderMode(Graphics::OP_ADD, 128, 127);
            g.FillRect(x, y, kRowWidth, kRowHeight - 1, Rgb(32, 32, 32));
            g.PopRenderMode();
            return;
        }
        const HumanComponent& human = surveyor_.human();
        // The chance belongs to this surveyor: it follows from the Love value and the job group.
        // The colour of its note changes if the job group brings a bonus.
        int rate =
            survey.GetSuccessRate(Param::GetValue(&surveyor_, Param::Love), human.jobGroup());
        DrawNote(g, x + 44, y + 20, 54,
                 Language::LT("+<0>分", survey.GetAdditionTimeSeconds() / 60), Rgb(120, 104, 160));
        DrawNote(g, x + 102, y + 20, 84, Language::LT("確率 <0>%", rate),
                 survey.IsJobGroupBonus(human.jobGroup()) ? Rgb(110, 150, 30) : Rgb(214, 120, 30));
    }
    static void DrawNote(Graphics& g, int x, int y, int width, std::string_view text, int color) {
        DrawBox(g, x, y, width, 14, {color, color});
        g.DrawString(text, x + width / 2, y + 7, kMiddle, AppData::ColorWhite);
    }

    static constexpr int kFigures = 7;  // sprite of the digits
    static constexpr int kUpright = Graphics::ANCHOR_MIDDLE;

    Entity& surveyor_;
    Location place_;
    // Both hold pointers into Data::surveyData and own nothing. Whatever is ticked was taken from
    // `offered_`.
    std::vector<SurveyData*> offered_, ticked_;
    ScreenList list_{*this, {.cellW = kRowWidth, .cellH = kRowHeight, .height = 146}};
};

}  // namespace

// Needs a surveyor that is not null. `xi` and `yi` are the map cell to search, used for the area,
// the terrain and the cost of the way.
SubFormRef CreateSurveySelect(Entity* surveyor, int xi, int yi) {
    return std::make_shared<SurveySelect>(*surveyor, Location{xi, yi});
}

}  // namespace game
