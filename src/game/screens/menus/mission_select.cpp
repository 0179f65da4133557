#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/material_data.h"
#include "game/data/mission_data.h"
#include "game/data/script.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/mission_system.h"
#include "game/progress/terms.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

constexpr int kRowWidth = 206, kRowHeight = 46;

// The missions of the day. The player chooses one, and gets the prize here when it is finished.
class MissionSelect final : public SubForm {
  public:
    MissionSelect() : SubForm({.type = TYPE_MISSION_SELECT}) {}

  private:
    MissionSystem& missions() const { return world_->system<MissionSystem>(); }
    const MissionData* chosen() const {
        auto index = list_.chosen();
        return index ? missions_[*index] : nullptr;
    }

    void OnInit() override {
        for (const MissionData& mission : Data::missionData)
            if (mission.IsOpen()) missions_.push_back(&mission);
        list_.Show(int(missions_.size()));
        missions().MissionClearCheck();
    }

    void OnSelect() override {
        const MissionData* mission = chosen();
        if (mission && !mission->IsComplete() && !MissionSystem::IsChallengingMission(mission->id))
            TakeOn(*mission);
    }
    void TakeOn(const MissionData& mission) {
        missions().Challenge(mission);
        AppData::PopAllSubForms();
        AppData::ReserveAutoSave();
        AppData::PlaySe(AppData::RESSOUND_SND_SE_DECIDE);
        if (MeetsFullStores(mission))
            Toast::Add(Language::LT("満杯の倉庫に届いた分は、数に入りません"));
    }
    static bool MeetsFullStores(const MissionData& mission) {
        const MaterialData* material = mission.condType == MissionSystem::TYPE_MATERIAL_GET
                                           ? Data::materialData.Find(mission.condTarget)
                                           : nullptr;
        return material && AppData::CheckTerm({{Script::PointFull, material->GetParamId()}}, false);
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "今日のミッション", CLOSE_BUTTON);
        DrawBox(g, 11, 45, 214, 148, {Rgb(0xCC, 0x97, 0x57), Rgb(0xFB, 0xF4, 0xC6)});
        if (missions_.empty())
            return g.DrawString("現在、ミッションはありません", 120, 96, Graphics::ANCHOR_CENTER,
                                AppData::ColorRed);
        if (const MissionData* mission = chosen()) DrawReward(g, *mission);
        list_.Draw(g, 15, 50, [&](int i, int x, int y) { DrawRow(g, *missions_[i], x, y); });
        DrawDeadline(g);
    }

    static void DrawReward(Graphics& g, const MissionData& mission) {
        const ItemData& reward = Data::itemData.Get(mission.rewardId);
        std::string_view picture = reward.GetIconTag();
        g.SetColor(AppData::ColorBlack);
        g.DrawString2(Language::LT("達成で <0> <co=2020f0><1></co> もらえる!",
                                   picture.empty() ? Language::LT(reward.name)
                                                   : fmt::format("<pic={}>", picture),
                                   mission.rewardAmount()),
                      49, 30);
    }

    void DrawDeadline(Graphics& g) const {
        int left = int(std::ranges::count_if(
            missions_, [](const MissionData* mission) { return !mission->IsComplete(); }));
        if (left == 0)
            return g.DrawString("本日のミッション達成済み", winW_ / 2, 195, Graphics::ANCHOR_CENTER,
                                AppData::ColorYellow);
        g.DrawString(Language::LT("あと <0>件", left), 12, 198, Graphics::ANCHOR_LEFT,
                     AppData::ColorBlack);
        int tomorrow = AppData::Saved(AppData::SAVEI_MISSION_DATE) + 1;
        int64_t seconds = AppData::GetDateForDayNumber(tomorrow) - AppData::GetTimeSeconds();
        g.SetColor(AppData::ColorBlack);
        g.DrawStringBold(
            Language::LT("〆切 あと<0>", AppData::FormatDateTime(std::max<int64_t>(seconds, 0), 0,
                                                                 true, true, false)),
            225, 198, AppData::ColorWhite, Graphics::ANCHOR_RIGHT);
    }

    static void DrawRow(Graphics& g, const MissionData& mission, int x, int y) {
        DrawSprite(g, Sprites(), RESCOM_SEB_MISSION_ROW, x, y, {.frame = 0});
        g.DrawString(mission.GetMissionTitle(), x + 6, y + 6, Graphics::ANCHOR_LEFT,
                     AppData::ColorBlack);
        g.PushFont(10);
        auto write = [&](std::string_view text, int at, int anchor, int color, int edge) {
            g.SetColor(color);
            g.DrawStringBold(text, x + at, y + 31, edge, anchor);
        };
        using AppData::ColorBlack, AppData::ColorWhite;
        if (mission.IsComplete()) {
            write("達成済", 93, Graphics::ANCHOR_CENTER, AppData::ColorYellow, ColorBlack);
        } else {
            write("現在", 6, Graphics::ANCHOR_LEFT, ColorBlack, ColorWhite);
            write(AppData::Comma(mission.nowValue()), 89, Graphics::ANCHOR_RIGHT, ColorBlack,
                  ColorWhite);
            write("/", 93, Graphics::ANCHOR_LEFT, ColorBlack, ColorWhite);
            write(AppData::Comma(mission.clearBorder()), 101, Graphics::ANCHOR_LEFT, ColorBlack,
                  ColorWhite);
            DrawSlot(g, MissionSystem::IsChallengingMission(mission.id), x, y);
        }
        g.PopFont();
    }

    // This looks like a button, but the tap area is the whole row.
    static void DrawSlot(Graphics& g, bool taken, int x, int y) {
        DrawSprite(g, Sprites(), RESCOM_SEB_MISSION_SLOT, x + 149, y + 20, {.frame = 0});
        g.PushFont(8);
        g.DrawString(taken ? "挑戦中" : "挑戦する", x + 173, y + 27, kMiddle, AppData::ColorBlack);
        g.PopFont();
        if (taken) Lib::FillAlpha(g, Lib::BLACK, x, y, kRowWidth, kRowHeight, 72);
    }

    std::vector<const MissionData*> missions_;
    ScreenList list_{*this,
                     {.cellW = kRowWidth, .cellH = kRowHeight, .height = 138, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateMissionSelect() { return std::make_shared<MissionSelect>(); }

}  // namespace game
