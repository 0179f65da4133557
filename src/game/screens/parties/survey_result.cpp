/*
 * Shows how a survey ended: one screen lists what was found, and a smaller one greets the surveyor
 * on the way back. In the list, the flag CanEarnReward of each entry drives everything. Buying an
 * almost found thing sets it, the row then shows a chest instead of the offer, and ThrowChests
 * gives a chest for each entry that has it. That last step is not called directly but handed to a
 * Debt object, together with the screen.
 */
#include "base/random.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/data.h"
#include "game/data/survey.h"
#include "game/data/survey_data.h"
#include "game/data/traits.h"
#include "game/data/treasure_data.h"
#include "game/economy/define.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/status.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/effect_ids.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_texts.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The list area is 120 high, so four rows fit exactly.
constexpr int kRowWidth = 218, kRowHeight = 30;

// The things that a survey has found. Chests appear at the place of the survey. Things that were
// almost found can be bought.
class SurveyFindings final : public SubForm {
  public:
    // Keeps a copy of the result. A purchase changes the flag in this copy and not in the caller's
    // object.
    explicit SurveyFindings(const SurveyResult& result)
        : SubForm({.type = TYPE_SURVEY_RESULT, .offsetY = 13}), result_(result) {}

  private:
    void OnInit() override {
        // The comments are picked once, one per entry and in the same order, because drawing runs
        // again and again and a random pick there would make the texts flicker. Near misses have a
        // fixed text; the others draw from a table.
        for (const SurveyResult::Detail& detail : result_.Details)
            comments_.push_back(detail.Succeeded ? Random::Pick(Define::SURVEY_SUCCESS_COMMENTS)
                                : detail.IsRegrettablyFailure()
                                    ? "惜しくも失敗!"
                                    : Random::Pick(Define::SURVEY_FAILURE_COMMENTS));
        list_.Show(int(result_.Details.size()));
    }

    // Turns false as soon as the reward is bought, so the same entry cannot be offered or paid for
    // twice.
    static bool IsForSale(const SurveyResult::Detail& detail) {
        return detail.IsRegrettablyFailure() && !detail.CanEarnReward;
    }
    static std::string PriceOf(const SurveyResult::Detail& detail) {
        int price = Data::surveyData.Get(detail.DataId).costToEarnRewardUsingDia;
        return "<pic=money>" + Lib::NumToPic(price, "num_blue");
    }
    // A tap on a row that is not for sale does nothing. Otherwise the steps are nested: Ask gets
    // `buy` as its action, `buy` calls Pay, and only the function given to Pay sets the flag. The
    // index is copied into them because `index` is local to this call.
    void OnSelect() override {
        auto index = list_.chosen();
        if (!index || !IsForSale(result_.Details[*index])) return;
        int price = Data::surveyData.Get(result_.Details[*index].DataId).costToEarnRewardUsingDia;
        std::string coins = PriceOf(result_.Details[*index]);
        auto buy = [this, price, i = *index] {
            Pay({{price, AppData::CURRENCY_COIN, 0}},
                [this, i] { return result_.Details[i].CanEarnReward = true; });
        };
        Ask(Language::LT("<0> を使用して<br>報酬を獲得しますか?", coins), buy, {},
            fmt::format("{}\t<po=lm><bo=fefefe>{}</bo>&<po=rm>{}", Language::LT("いいえ"),
                        Language::LT("使用"), coins));
    }

    // Goes by CanEarnReward and not by Succeeded, so bought rewards count like found ones, also in
    // the survey's success count. That count is raised in the shared survey data, hence the save.
    // The save is reserved even if no chest was thrown.
    void ThrowChests() {
        for (const SurveyResult::Detail& detail : result_.Details)
            if (detail.CanEarnReward) {
                SurveyData& survey = Data::surveyData.Get(detail.DataId);
                survey.AddSuccessCount();
                ThrowChest(survey.rewardTreasureId);
            }
        AppData::ReserveAutoSave();
    }
    // Throws one chest from the place of the survey to a random point nearby, with a puff of smoke
    // at the start.
    void ThrowChest(int treasureId) {
        Spot from = Location{result_.Location.x, result_.Location.y};
        // `frames` sets both the length and the height of the flight, so higher throws last
        // longer: 30 frames rise to 60. Both offsets are positive, so the chest moves toward
        // larger x and z.
        int frames = Random::Rand(20, 40), dx = Random::Rand(10, 30), dz = Random::Rand(10, 30);
        Spot to(from.x + float(dx), 0, from.z + float(dz));
        // If the landing cell cannot be reached, the chest comes down where it started.
        if (Location cell = to.cell();  // nobody can be sent into the water for it
            !world_->system<DispatchAreaSelectSystem>().CheckDispatch(cell.x, cell.y, false, false))
            to = from;
        world_->CreateTreasure(from, treasureId)
            .AddProjectile({.start = from, .end = to, .maxHeight = 2 * frames, .maxFrame = frames});
        world_->CreateEffect({from.x, 10, from.z}, EffectIds::SMOKE);
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "調査の結果");
        g.ClipRect(2, 24, 232, 68, true);
        Sprites().DrawSeb(g, -2, 24, RESCOM_SEB_SCENERY, 0);
        g.PopClip();
        DrawChara(g, 26, 90, RESCOM2_SEB_CHARA_TALK_R, loopCounter_, RESCOM2_IMG_WREN);
        DrawChara(g, 210, 90, RESCOM2_SEB_CHARA_TALK_L, loopCounter_, RESCOM2_IMG_TOWNSWOMAN);
        // The surveyor may be gone by now. Then the name and the figure are left out, while the
        // list below still works.
        if (const Entity* surveyor = result_.Surveyor(); game::IsAlive(surveyor)) {
            DrawBox(g, 34, 28, 168, 32, {AppData::ColorWhite, Rgb(196, 220, 236)});
            DrawTownName(g, surveyor->resident().town);
            g.DrawString(Language::LT("<0>さん帰還", surveyor->human().name), 118, 51, kMiddle,
                         AppData::ColorBlack);
            DrawHuman(g, *surveyor, 118, 90, {.frame = loopCounter_});
        }
        DrawBox(g, 8, 92, 220, 122, {Rgb(139, 94, 40), Rgb(187, 140, 80)});
        list_.Draw(g, 9, 93, [&](int i, int x, int y) {
            DrawRow(g, result_.Details[i], comments_[i], x, y);
        });
    }
    // Centres the name at 118 with the flag to its left. A name 100 wide starts at 68 and its flag
    // at 52. The limit of 130 puts the flag at 37 at the least, still inside the box that starts
    // at 34.
    static void DrawTownName(Graphics& g, const Entity* town) {
        if (!game::IsAlive(town)) return;
        constexpr int kFlag = 16, kMostWidth = 130;
        int width = std::min(int(g.StringWidth(town->town().name)), kMostWidth);
        int left = 118 - width / 2;
        // Town ids start at one and the icons at zero.
        DrawTownIcon(g, town->town().id - 1, left - kFlag, 30);
        g.SetColor(AppData::ColorBlack);
        g.DrawText(town->town().name, left, 37, width,
                   Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE);
    }
    static void DrawRow(Graphics& g, const SurveyResult::Detail& detail, std::string_view comment,
                        int x, int y) {
        const SurveyData& survey = Data::surveyData.Get(detail.DataId);
        constexpr int kLeft = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE;
        // One less than the row's height, which leaves a thin line between rows.
        DrawBox(g, x, y, kRowWidth, kRowHeight - 1, {Rgb(139, 94, 40), Rgb(255, 246, 222)});
        DrawSprite(g, Sprites(), RESCOM_SEB_STAR, x + 4, y + 2, {.frame = 0, .scale = 60});
        g.DrawString(survey.name, x + 18, y + 8, kLeft, Rgb(106, 145, 198));
        g.SetColor(detail.IsRegrettablyFailure() ? AppData::ColorRed : AppData::ColorBlack);
        g.DrawText(Language::LT(comment), x + 6, y + 21, kRowWidth - 12, kLeft);
        // The order matters: an earned reward is tested first, then an offer, and what remains is
        // a plain failure.
        if (detail.CanEarnReward) {
            const TreasureData& chest = Data::treasureData.Get(survey.rewardTreasureId);
            DrawSprite(g, Sprites(AppData::ResourceSet(chest.res)), RESMATERIAL_SEB_TREASURE_BOX,
                       x + 146, y + 5, {.frame = 0, .picture = chest.img, .anchor = kMiddle});
            g.DrawString("お宝ｹﾞｯﾄ!", x + 184, y + 9, kMiddle, AppData::ColorBrown);
        } else if (IsForSale(detail)) {
            DrawBox(g, x + 106, y + 2, 110, 14, {Rgb(196, 150, 20), Rgb(255, 230, 110)});
            TextLayout::Draw(g, Language::LT("<0> で獲得しますか", PriceOf(detail)), x + 106, y + 2,
                             110, 14, AppData::ColorBlack, 0, kMiddle);
        } else {
            g.DrawString("調査失敗!", x + 184, y + 9, kMiddle, AppData::ColorRed);
        }
    }

    SurveyResult result_;
    // These are views, so the texts they point to must outlive the screen.
    std::vector<std::string_view> comments_;  // index: detail
    ScreenList list_{*this, {.cellW = kRowWidth, .cellH = kRowHeight, .height = 120}};
    // Declared last, so it is destroyed before `result_`, which its function reads. Keep it below
    // the other members.
    Debt chests_{*this, [this] { ThrowChests(); }};
};

// Shows the surveyor back at the door.
class ReturnFromSurvey final : public SubForm {
  public:
    // Holds only a reference, so the surveyor must live as long as this screen.
    explicit ReturnFromSurvey(Entity& surveyor)
        : SubForm({.type = TYPE_RETURN_FROM_SURVEY,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          surveyor_(surveyor) {}

  private:
    void OnSelect() override { Pop(); }
    void OnDraw(Graphics& g) override {
        constexpr int32_t kGold = Rgb(215, 204, 79);
        // Fade and slide take the same counter and timing, so they run together: the opacity goes
        // from 0 to 255 while the offset goes from 15 to 0.
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        SetOffsetPosCenter(g, 240, 202, Graph::Easing(15, 0, 5, loopCounter_, 80));
        // The two weights always add up to 255: at an alpha of 51, the picture behind keeps 204.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        Sprites().DrawSeb(g, 16, 0, RESCOM_SEB_TITLE_PLATE, 0);
        g.DrawString("調査完了", 120, 15, kMiddle, kGold);
        Sprites().DrawSeb(g, 0, 34, RESCOM_SEB_SCENERY, 0);
        // The speech bubble bobs by one pixel: offset 0 for counts 0 to 9, 1 for 10 to 19, then 0
        // again.
        DrawFukidashiMini(g, "ただいま", 120, 61 + loopCounter_ / 10 % 2);
        DrawHuman(g, surveyor_, 120, 86, {.frame = loopCounter_});
        Sprites().DrawSeb(g, 16, 102, RESCOM_SEB_TEXT_PANEL, 0);
        TextLayout::Draw(g, Language::LT("<0>さん\n調査から帰ってきました", surveyor_.human().name),
                         16, 102, 208, 99, AppData::ColorBrown, 0, kMiddle);
        // Restored before the hint to tap, which is therefore not faded.
        g.PopRenderMode();
        DrawTapToGoOn(g, loopCounter_);
    }

    Entity& surveyor_;
};

}  // namespace

SubFormRef CreateSurveyResult(const SurveyResult& result) {
    return std::make_shared<SurveyFindings>(result);
}
// The surveyor must not be null, as the pointer is dereferenced here.
SubFormRef CreateReturnFromSurvey(Entity* surveyor) {
    return std::make_shared<ReturnFromSurvey>(*surveyor);
}

}  // namespace game
