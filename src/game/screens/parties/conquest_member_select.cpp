#include <algorithm>
#include <map>

#include "game/ai/senses.h"
#include "game/combat/boss_conquest_system.h"
#include "game/data/job_data.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/main/colors.h"
#include "game/main/currency.h"
#include "game/main/game_save.h"
#include "game/map/area_system.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/assistant.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/figures.h"
#include "game/screens/widgets/status.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

// Who sets out against a boss, and from which town. The ruler goes with them for nothing.
class ConquestMemberSelect final : public SubForm {
  public:
    explicit ConquestMemberSelect(std::shared_ptr<BossConquest> conquest)
        : SubForm(TYPE_CONQUEST_MEMBER_SELECT), conquest_(std::move(conquest)) {}

  private:
    enum Button { MEMBERS, START, CANCEL, CLOSE_AREA, PREVIOUS, NEXT };

    TownSystem& towns() const { return world_->system<TownSystem>(); }
    Entity* town() const { return towns().currentTown(); }
    std::vector<Entity*>& party() {
        EntityList& chosen = parties_[town()];
        if (!chosen) chosen = std::make_shared<std::vector<Entity*>>();
        std::erase_if(*chosen, &IsNullOrDestroyed);
        return *chosen;
    }
    int Cost() {
        int cost = 0;
        for (const Entity* member : party()) cost += conquest_->CostOf(*member);
        return cost;
    }

    void OnInit() override { conquest_->maxMembersNum = BossConquestSystem::GetMaxMembersNum(); }
    void OnUpdate() override {
        if (canvas_->CheckKeyRepeat(KEY_RIGHT)) towns().SelectNextTown();
        if (canvas_->CheckKeyRepeat(KEY_LEFT)) towns().SelectPrevTown();
    }
    void OnButton(int button) override {
        switch (button) {
            case MEMBERS:
                party();
                Push(CreateResidentList({.mode = RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT,
                                         .members = parties_[town()],
                                         .conquest = conquest_,
                                         .townSwitch = false}));
                return;
            case START:
                if (party().empty()) return;
                return Pay({{Cost(), AppData::CURRENCY_STAMINA, 0}}, [this] { return Start(); });
            case CANCEL:
                return Pop(), void();
            case CLOSE_AREA:
                return Ask(
                    "このエリアのボスを塞ぎますか?<br>エリアは再び雲に覆われます。",
                    [this] {
                        Pop();
                        world_->system<AreaSystem>().CloseArea(conquest_->areaDataId);
                    },
                    {}, "いいえ\t塞ぐ");
            case PREVIOUS:
                return towns().SelectPrevTown(), void();
            case NEXT:
                return towns().SelectNextTown(), void();
        }
    }

    bool Start() {
        auto& conquests = world_->system<BossConquestSystem>();
        std::vector<Entity*> members = party();
        if (members.empty() || conquest_->state != BossConquest::Found ||
            conquests.ExistsStartedConquest())
            return false;
        if (Entity* king = FindKing(); king && std::ranges::count(members, king) == 0)
            members.push_back(king);
        conquest_->memberIds.clear();
        for (const Entity* member : members) conquest_->memberIds.push_back(member->id());
        conquest_->friendIds.clear();
        conquest_->townId = town()->town().id;
        Pop();
        conquests.StartConquest(*conquest_);
        AppData::Push(CreateBossConquestDeparture(*conquest_));
        AppData::ReserveAutoSave();
        return true;
    }
    Entity* FindKing() const {  // null: the town has none who could walk
        Entities residents = TownSystem::GetResidents(*world_, town());
        auto king = std::ranges::find_if(residents,
                                         [](const Entity* e) { return e->human().job().isKing(); });
        bool walks = king != residents.end() && game::IsAlive(*king) &&
                     (*king)->ai().state != HumanComponent::STATE_DOWN;
        return walks ? *king : nullptr;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "討伐に出発");
        DrawAssistCaption(g, Language::LT("ﾒﾝﾊﾞｰを選んで出発しましょう"), 9, 26, loopCounter_);
        DrawBackdrop(g, [&] {
            Lib::FillAlpha(g, Lib::WHITE, 0, 45, winW_, 118);
            DrawFigures(g);
        });
        DrawMemberBox(g, 59, 51);
        DrawStaminaBox(g, fmt::to_string(Cost()), 84, 91, 70, 16, Rgb(0x98, 0x6C, 0x3A),
                       Rgb(0xFD, 0xF7, 0xCB));
        DrawTown(g, 13, 164);
        DrawButton(g, "ｷｬﾝｾﾙ", 14, 196, CANCEL);
        DrawButton(g, "出発", 124, 196, START, {.enabled = !party().empty()});
        DrawCorners(g);
    }

    void DrawMemberBox(Graphics& g, int x, int y) {
        constexpr int kWidth = 120, kHeight = 37;
        DrawBox(g, x, y, kWidth, kHeight,
                {Rgb(139, 94, 40), Rgb(255, 241, 204), Rgb(246, 219, 160)});
        g.PushFont(10);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(Language::LT("出撃メンバーを選択"), x + kWidth / 2, y + 6,
                         AppData::ColorBrown, Graphics::ANCHOR_CENTER);
        g.PopFont();
        g.DrawString(fmt::format("{} / {}", party().size(), conquest_->maxMembersNum),
                     float(x + kWidth / 2), float(y + 27), kMiddle, AppData::ColorBrown);
        GameView::AddTouch(g, ID_BUTTON, x, y, kWidth, kHeight, VALUE_BUTTON | MEMBERS);
    }

    // Each place has its ring; six stand in a row.
    void DrawFigures(Graphics& g) {
        constexpr int kRow = 6, kStep = 24, kPlaces = 12;
        int places = std::min(conquest_->maxMembersNum, kPlaces);
        int left = 130 - 12 * std::min(places, kRow);
        const auto& members = party();
        for (int i = 0; i < places; i++) {
            int x = left + i % kRow * kStep, y = 138 + i / kRow * 17;
            g.FillArc(float(x - 10), float(y - 5), 20, 10, 0, 360, Rgb(139, 94, 40));
            g.FillArc(float(x - 9), float(y - 4), 18, 8, 0, 360, Rgb(253, 247, 203));
            if (i < int(members.size()))
                DrawHuman(g, *members[size_t(i)], x, y,
                          {.seb = Pose::WALKS, .dir = 2, .frame = loopCounter_});
        }
    }

    void DrawTown(Graphics& g, int x, int y) {
        constexpr int kWidth = 210, kHeight = 30;
        DrawBox(g, x, y, kWidth, kHeight,
                {Rgb(139, 94, 40), Rgb(255, 241, 204), Rgb(253, 247, 203)});
        if (!town()) return;
        g.DrawString(town()->town().name, float(x + 24), float(y + 15), Graphics::ANCHOR_MIDDLE,
                     AppData::ColorBrown);
        g.DrawString(Language::LT("住民 <0>人", TownSystem::CountResidents(*world_, town())),
                     float(x + kWidth - 24), float(y + 15),
                     Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE, AppData::ColorBrown);
        if (towns().townsCount() < 2) return;
        DrawArrow(g, x + 4, y + 15, false, PREVIOUS, loopCounter_);
        DrawArrow(g, x + kWidth - 4, y + 15, true, NEXT, loopCounter_);
    }

    // Of the view: what the realm has, and the way to leave the boss alone.
    void DrawCorners(Graphics& g) {
        constexpr int kHeight = 36, kWidth = 48;
        const GameView& view = GameView::GetInstance();
        g.PushOrigin(0, 0, false);
        world_->system<StaminaSystem>().DrawStaminaGauge(g);
        int y = view.GetGameHeight() - kHeight - 2;
        DrawTouchButton(g, Sprites(), RESCOM_SEB_GROW_SUB_MENU, 2, y,
                        {.kind = ID_BUTTON, .value = VALUE_BUTTON | CLOSE_AREA});
        g.PushFont(10);
        TextLayout::Draw(g, Language::LT("一旦<br>塞ぐ"), 2, float(y), kWidth, kHeight,
                         AppData::ColorWhite, 2, kMiddle);
        g.PopFont();
        g.PopOrigin();
    }

    std::shared_ptr<BossConquest> conquest_;
    std::map<const Entity*, EntityList> parties_;  // one for each town
};

}  // namespace

SubFormRef CreateConquestMemberSelect(std::shared_ptr<BossConquest> conquest) {
    return std::make_shared<ConquestMemberSelect>(std::move(conquest));
}

}  // namespace game
