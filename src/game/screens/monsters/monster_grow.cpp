/*
 * Runs the screen where a base and its materials are chosen and then mixed in small steps, one per
 * update. The farm list, opened by OnButton, writes the choices into the shared lists base_ and
 * materials_. Begin checks them and leaves MixUp as a debt; from then on OnUpdate calls Mix, which
 * moves monsters from materials_ to swallowed_, turns those that land into experience in coming_,
 * and lets Learn pass it on in portions. When all three are used up, the debt is dropped and a
 * save is reserved.
 */
#include <algorithm>
#include <climits>

#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/debt.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/gauge_system.h"
#include "game/view/library_pictures.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kRight = Graphics::ANCHOR_RIGHT;
constexpr int kPlaces = 283;

// Mixing of monsters: one monster takes the experience of up to ten others, which disappear. A tap
// makes it faster. A mix that has begun is finished in any case, also if the screen closes early.
class MonsterGrow final : public SubForm {
  public:
    explicit MonsterGrow(Entity* base) : SubForm({.type = TYPE_MONSTER_GROW, .offsetY = 13}) {
        if (base) base_->push_back(base);
    }

  private:
    enum Button { BASE, MATERIAL, MIX };
    // Without hurry a monster leaves every 15 updates and flies for 30, so up to three are in the
    // air at once. Effects count from 0 to 9.
    static constexpr int kNext = 15, kFlight = 30, kShown = 9;  // updates
    // A monster in flight. It is still on the farm, since Mix removes it when it lands, so
    // DrawSwallowed can read it.
    struct Swallowed {
        Entity* monster;
        int age = 0;
    };

    MonsterSystem& farm() const { return world_->system<MonsterSystem>(); }
    Entity* base() const { return base_->empty() ? nullptr : base_->front(); }
    // If the base would learn nothing more, the others stay on the farm, and the player is told.
    bool KeepsTheOthers() const {
        // Needs a base, so Begin asks this last. The toast is a side effect; Mix clears the
        // materials right after it, so the message does not come again at the next update.
        const MonsterComponent& monster = base()->monster();
        if (materials_->empty() || monster.level < monster.maxLevel) return false;
        Toast::Add("レベル上限に達しています");
        return true;
    }

    void OnInit() override {
        places_.Show(MONSTER_MIX_MAX);
        if (MonsterSystem::isMonsterFarmAvailable()) return;
        Push(MakeDialog("施設にモンスターがいません"));
        Pop();
    }
    void OnButton(int button) override {
        if (mixing_) return;
        places_.Deselect();
        if (button == MIX)
            Begin();
        else
            Push(CreateMonsterFarmList(button == BASE ? MODE_FARM_GROW_BASE : MODE_FARM_MIX_SELECT,
                                       base(), button == BASE ? base_ : materials_));
    }
    void OnSelect() override { mixing_ ? void(hurries_ = true) : OnButton(MATERIAL); }
    // The key goes to whatever is due next: a base, then materials, then the mix. A selected place
    // opens the material list although there are some already, and during a mix the key hurries it
    // through OnSelect.
    void OnReturn() override {
        if (!mixing_ && !base())
            OnButton(BASE);
        else if (mixing_ || materials_->empty() || places_.chosen())
            OnSelect();
        else
            Begin();
    }
    void OnBack() override {
        if (!mixing_) Pop();
    }
    void Begin() {
        if (!base() || materials_->empty() || KeepsTheOthers()) return;
        mixing_ = true;
        hurries_ = false;
        mix_.Owe([this] { MixUp(); });
        frame_ = 0;
        SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
        AppData::PlaySe(AppData::RESSOUND_SND_SE_MISS);
    }

    // ---- Mixing

    void OnUpdate() override {
        frame_++;
        // The new base may have been chosen from among the materials; without this it would be
        // swallowed by itself.
        std::erase(*materials_, base());
        // At −1 an effect is idle; after 9 it returns there. Mix runs later in the update, so an
        // effect that it starts at 0 is not advanced at once.
        for (int* shown : {&levelUp_, &hop_})
            if (*shown >= 0 && ++*shown > kShown) *shown = -1;
        if (mixing_) Mix(&AppData::PlaySe);
    }
    // Finishes the rest in one go and without sound. A hurried Mix lands what is flying and sends
    // one more, so two materials take three rounds: A leaves; A lands and B leaves; B lands and
    // the mix ends. Mix reads the base, so the loop stops if that is dead.
    void MixUp() {
        hurries_ = true;
        while (mixing_ && game::IsAlive(base())) Mix([](int) {});
    }
    // One step of the mix. Landing comes before learning, and learning before the level test, so
    // that the test sees the newest level and can spare the materials that have not left yet.
    void Mix(void (*play)(int sound)) {
        for (Swallowed& one : swallowed_) one.age = hurries_ ? kFlight + 1 : one.age + 1;
        // Monsters are appended as they leave, so the front is the oldest and the loop can stop at
        // the first that still flies. Hurried ones have age 31 and land at once.
        while (!swallowed_.empty() && swallowed_.front().age > kFlight) {
            Entity* monster = swallowed_.front().monster;
            swallowed_.erase(swallowed_.begin());
            // The experience is worked out before the monster leaves the farm; its entry is
            // already gone, so no pointer to it stays in swallowed_.
            coming_ += MonsterSystem::CalcMixExp(*base(), *monster);
            farm().RemoveMonsterFromFarm(*monster);
            hop_ = 0;
            play(AppData::RESSOUND_SND_SE_KIRAN1);
        }
        if (coming_ > 0) Learn(play);
        if (KeepsTheOthers()) materials_->clear();
        // Begin sets frame_ to 0 and OnUpdate raises it first, so the first monster leaves at once
        // (1 % 15 is 1) and the next at frame 16.
        if (!materials_->empty() && (hurries_ || frame_ % kNext == 1)) {
            swallowed_.push_back({materials_->front()});
            materials_->erase(materials_->begin());
        }
        // With nothing left to swallow, the mix still goes on until Learn has used up coming_.
        if (coming_ > 0 || !materials_->empty() || !swallowed_.empty()) return;
        mixing_ = false;
        mix_.Drop();
        SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_MODORU);
        farm().UpdateMonsterFromFarm(*base());
        AppData::ReserveAutoSave();
    }
    // The values change little by little, so that the player can see it.
    void Learn(void (*play)(int sound)) {
        constexpr int kMostAtOnce = 100;
        // A twelfth at a time, at least 1 and at most 100: 600 gives 50, 2400 gives 100, 5 gives
        // 1. Without the lower limit the last eleven points would stay and the mix would not end.
        // In a hurry everything goes at once, as far as it fits into an int.
        int64_t share = hurries_ ? std::min<int64_t>(coming_, INT_MAX)
                                 : std::clamp<int64_t>(coming_ / 12, 1, kMostAtOnce);
        coming_ -= share;
        if (!MonsterSystem::Learn(*base(), int(share))) return;
        levelUp_ = 0;
        play(AppData::RESSOUND_SND_SE_LVUP);
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "ﾓﾝｽﾀｰ合成");
        g.DrawString("合成するﾓﾝｽﾀｰを選んでください", 121, 37, kMiddle, AppData::ColorBlack);
        DrawBox(g, 13, 47, 214, 140, {Rgb(0xD5, 0x97, 0x56), Rgb(0xFC, 0xF4, 0xC8)});
        g.PushFont(10);
        DrawSprite(g, Sprites(), kPlaces, 15, 49, {.frame = 0});
        GameView::AddButton(g, BASE, 15, 49, 64, 108);
        if (game::IsAlive(base()))
            DrawBase(g, *base());
        else
            DrawSprite(g, Sprites(), RESCOM_SEB_PLUS, 41, 97, {.frame = 0});
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("育てるﾓﾝｽﾀｰ", 47, 148, Graphics::BLACK, kMiddle);
        g.SetColor(AppData::ColorBlack);
        g.DrawString("素材モンスター", 153, 54, kMiddle);
        g.DrawString(fmt::format("{}/{}", materials_->size(), MONSTER_MIX_MAX), 153, 65, kMiddle);
        g.PopFont();
        places_.Draw(g, 83, 73, [&](int place, int x, int y) {
            places_.addTouchEnabled = !mixing_;
            DrawMaterial(g, place, x, y);
        });
        g.PushFont(10);
        g.DrawString("モンスターから経験値をもらいます", 120, 173, kMiddle, AppData::ColorBlack);
        g.PopFont();
        for (const Swallowed& one : swallowed_) DrawSwallowed(g, one);
        // At the highest level the button stays enabled, and Begin refuses with a message.
        DrawButton(g, "合成する", 71, 191, MIX,
                   {.enabled = !mixing_ && base() && !materials_->empty()});
        if (mixing_) GameView::AddTouch(ID_DLGCMD);
    }
    void DrawBase(Graphics& g, const Entity& e) const {
        const MonsterComponent& monster = e.monster();
        int height = hop_ < 0   ? 0
                     : hop_ < 5 ? Graph::Easing(0, 8, 5, hop_, 100)
                                : Graph::Easing(8, 0, 5, hop_ - 5, -100);
        // The base turns round once during a hop: 1, 1, 2, 2, 3, 3, 0, 0, 1, 1. It ends at 1, the
        // direction at rest.
        int dir = hop_ < 0 ? 1 : (std::min(hop_ / 2, 4) + 1) % 4;
        DrawMonsterIn(g, {16, 50, 62, 106}, monster.data(), 47, 138 - height,
                      {.frame = loopCounter_, .dir = dir});
        g.SetColor(AppData::ColorBlack);
        g.PushFont(8);
        DrawWalkingText(g, AppData::LT(monster.data().name),
                        {.x = 18,
                         .y = 59,
                         .width = 58,
                         .frame = loopCounter_,
                         .color = AppData::ColorBlack,
                         .lineStep = 9});
        g.PopFont();
        g.DrawString("Lv", 19, 69);
        g.DrawString(fmt::format("{}/{}", monster.level, monster.maxLevel), 75, 69, kRight);
        GaugeSystem::DrawGauge(g, 22, 81, RESGAUGE_IMG_EXP, monster.expRate());
        DrawNumImage(g, monster.exp, RESCOM_SEB_NUM_S_01, 47, 85, {.anchor = kMiddle});
        DrawMonsterStarRank(g, 58, 88, monster.rank);
        if (levelUp_ >= 0) {
            DrawFireWorks(g, levelUp_, 47, 110);
            DrawSprite(g, Sprites(), RESCOM_SEB_LEVEL_UP, 47, 106 - levelUp_, {.frame = levelUp_});
        }
        if (hop_ >= 0) DrawFireWorks(g, hop_, 47, 122);
    }
    void DrawMaterial(Graphics& g, int place, int x, int y) const {
        DrawSprite(g, Sprites(), kPlaces, x, y, {.frame = 1});
        g.PushFont(8);
        if (place >= int(materials_->size())) {
            DrawSprite(g, Sprites(), RESCOM_SEB_PLUS, x + 7, y + 14, {.frame = 0});
        } else if (const Entity* e = (*materials_)[place]; game::IsAlive(e)) {
            DrawMonsterIn(g, {x + 1, y + 1, 25, 39}, e->monster().data(), x + 14, y + 32,
                          {.frame = loopCounter_});
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold(fmt::format("Lv{}", e->monster().level), x + 14, y + 36,
                             Graphics::BLACK, kMiddle);
            DrawMonsterStarRank(g, x, y, e->monster().rank, 50);
        }
        g.PopFont();
    }
    // The monster flies in a spiral that gets narrower.
    static void DrawSwallowed(Graphics& g, const Swallowed& one) {
        // Over a flight the angle grows by 720, while the radius goes from 25 to 10 and the
        // monster shrinks to a quarter and fades.
        float angle = float(24 * one.age);
        int radius = Graph::Easing(25, 10, kFlight, one.age, -100);
        int scale = Graph::Easing(100, 25, kFlight, one.age, -100);
        int alpha = Graph::Easing(255, 0, kFlight, one.age, 0);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawMonsterEx(g, one.monster->monster().data(),
                      47 + int(float(radius) * FastMath::Cos(angle)),
                      125 + int(float(radius) * FastMath::Sin(angle)),
                      {.frame = one.age, .scale = scale}, {.s = scale, .xl = 50});
        g.PopRenderMode();
    }

    EntityList base_ = std::make_shared<std::vector<Entity*>>();  // one monster or none
    EntityList materials_ = std::make_shared<std::vector<Entity*>>();
    std::vector<Swallowed> swallowed_;
    int64_t coming_ = 0;  // experience that is still to come
    bool mixing_ = false, hurries_ = false;
    int levelUp_ = -1, hop_ = -1;  // updates since then; −1: not now
    // Declared after the lists and flags that MixUp uses, so it is destroyed before them.
    Debt mix_{*this};
    ScreenList places_{*this,  // for those that it swallows
                       {.cellW = 27,
                        .cellH = 41,
                        .gapX = 1,
                        .gapY = 3,
                        .columns = 5,
                        .height = 2 * 44,
                        .asksTwice = true}};
};

}  // namespace

SubFormRef CreateMonsterGrow(Entity* baseMonster) {
    return std::make_shared<MonsterGrow>(baseMonster);
}

}  // namespace game
