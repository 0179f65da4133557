#include "game/ai/ai_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/traits.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/figures.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

int CalcRevivalCost(const Entity& e) {
    constexpr int kPerRank = 100;
    return AppData::DiscountCoinCost(std::max(e.human().job().rank * kPerRank, kPerRank));
}

// The owner of a chapel offers to bring a resident back. Otherwise this resident leaves the realm.
class Revival final : public SubForm {
  public:
    Revival(Entity& dead, Entity& reviver)
        : SubForm({.type = TYPE_REVIVAL, .window = WINDOW_NONE}),
          dead_(dead),
          reviver_(reviver),
          cost_(CalcRevivalCost(dead)) {}

  private:
    enum Button { REVIVE, GIVE_UP };
    enum Step { OFFER, PRAYER, LIGHT, RISEN };
    static constexpr int kLives = 3;

    void OnInit() override {
        feathers_.Start({2, 45, 232, 118}, 32);
        AppData::ReserveAutoSave();
    }
    void OnButton(int button) override { button == REVIVE ? Revive() : OnBack(); }
    void OnBack() override {
        if (step_ != OFFER) return;
        Ask(AskFarewell(dead_), [this] {
            if (game::IsAlive(&dead_)) AISystem::RemoveResident(dead_, {});
            AppData::ReserveAutoSave();
            Pop();
        });
    }
    void Revive() {
        if (step_ != OFFER) return;
        Pay({{.Value = cost_, .Currency = AppData::CURRENCY_COIN}}, [this] {
            if (!game::IsAlive(&dead_)) return false;
            lives_.Owe([this] { Rise(); });
            Go(PRAYER, AppData::RESSOUND_SND_SE_KIRAN1);
            SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
            return true;
        });
    }
    void Go(Step step, int sound) {
        step_ = step;
        frame_ = 0;
        AppData::PlaySe(sound);
    }
    void OnUpdate() override {
        constexpr int kBell = 15, kPrayer = 70, kLight = 10;
        frame_++;
        if (step_ >= LIGHT) feathers_.Update(step_ == LIGHT);
        if (step_ == PRAYER && frame_ == kBell)
            AppData::PlaySe(AppData::RESSOUND_SND_SE_CAPSTONE_B_HP);
        if (step_ == PRAYER && frame_ > kPrayer) Go(LIGHT, AppData::RESSOUND_SND_SE_HEAL);
        if (step_ == LIGHT && frame_ > kLight) Go(RISEN, AppData::RESSOUND_SND_SE_KIRAN2);
    }
    void OnSelect() override {
        if (step_ == RISEN && frame_ > 10) Pop();
    }
    void Rise() {  // a person on the ground needs one more life
        if (game::IsAlive(&dead_)) Param::AddValue(&dead_, Param::Life, kLives + 1);
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(&dead_)) return;
        DrawWindow(g, "寿命");
        DrawBackdrop(g, [&] { DrawScene(g); });
        if (step_ == OFFER) {
            DrawButton(g, Language::LT("寿命+<0>", kLives), 8, 170, REVIVE,
                       {.price = cost_,
                        .seb = RESCOM_SEB_BUTTON_WIDE,
                        .width = 118,
                        .frame = loopCounter_});
            DrawButton(g, "あきらめる", 132, 170, GIVE_UP);
        }
        if (step_ == RISEN) {
            g.ClipRect(0, 164, 240, 2 * frame_, true);
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold(Language::LT("<0>は復活した!", dead_.human().name), 120, 184,
                             AppData::ColorBlack, kMiddle);
            g.PopClip();
            DrawTapToGoOn(g, loopCounter_);
        }
    }
    void DrawScene(Graphics& g) {
        if (step_ < LIGHT) Lib::FillAlpha(g, Graphics::BLACK, 2, 45, 232, 118, 110);
        if (step_ < LIGHT)
            DrawSprite(g, Sprites(), RESCOM_SEB_GRAVE, 120, 146, {});
        else
            DrawHuman(g, dead_, 120, 158, {.seb = Pose::REJOICES, .dir = 2, .frame = loopCounter_});
        DrawReviver(g);
        if (step_ == OFFER) DrawWho(g);
        if (step_ == PRAYER) DrawLight(g);
        if (step_ >= LIGHT) feathers_.Draw(g);
    }
    void DrawReviver(Graphics& g) {
        if (&reviver_ == &dead_) return;  // the keeper of the only chapel lies in the grave
        constexpr int kPrays = 48;
        int last = Sprites(AppData::RSRES_CHARA).seb[kPrays]->GetMaxFrame() - 1;
        DrawHuman(g, reviver_, 206, 158,
                  {.seb = step_ == RISEN    ? Pose::REJOICES
                          : step_ == PRAYER ? kPrays
                                            : Pose::STANDS,
                   .dir = 2,
                   .frame = step_ == PRAYER ? std::min(frame_, last) : loopCounter_});
    }
    void DrawWho(Graphics& g) {
        const Entity* town = dead_.hasResident() ? dead_.resident().town : nullptr;
        DrawBox(g, 16, 52, 207, 61,
                {Rgb(0xB2, 0xA1, 0x7E), Rgb(0xFD, 0xFA, 0xDA), Rgb(0x6F, 0x5E, 0x41)});
        std::string lines[] = {town ? town->town().name : "", dead_.human().name,
                               Language::LT(dead_.human().job().name)};
        for (int i = 0; i < 3; i++)
            g.DrawString(lines[i], 120, 66 + 17 * i, kMiddle, AppData::ColorWhite);
    }
    void DrawLight(Graphics& g) {
        constexpr int kFalls = 10, kLight = 40, kBright = 51;
        if (frame_ < kFalls) return;
        g.PushRenderMode(Graphics::OP_ADD, 255, 255);
        DrawSprite(g, Sprites(AppData::RSRES_EFFECT), kLight, 120,
                   Graph::Easing(-100, 130, 40, frame_ - kFalls, 100));
        g.PopRenderMode();
        if (frame_ < kBright || frame_ % 4 == 2) return;
        g.PushRenderMode(Graphics::OP_ADD, 200, 55);
        g.FillRect(2, 45, 232, 118, Graphics::WHITE);
        g.PopRenderMode();
    }

    Entity &dead_, &reviver_;
    const int cost_;
    Step step_ = OFFER;
    PaperStorm feathers_{PaperStorm::FEATHERS};
    Debt lives_{*this};
};

}  // namespace

SubFormRef CreateRevival(Entity* daiResident, Entity* monk) {
    return std::make_shared<Revival>(Deref(daiResident), Deref(monk));
}

}  // namespace game
