/*
 * Feeds an egg with items of the town and animates it. The item box fills food_, which both
 * screens share; confirming sets feeding_, and from then on Feed runs once per update. It moves
 * each kind from food_ to flying_, on landing into gain_, and from there bit by bit into the egg.
 * When all three are empty, the monster is decided and a save is reserved. EatUp runs the same
 * steps without sound to finish a confirmed meal at once, so game effects belong in Feed and not
 * in the drawing.
 */
#include <algorithm>

#include "base/deref.h"
#include "base/log.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/town/egg_gain.h"
#include "game/town/egg_system.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/gauge_system.h"
#include "game/view/icons.h"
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
// Colour for the names of the leanings.
constexpr int32_t kLabel = Rgb(77, 40, 32);

// The hatching room of an egg. The player chooses food and confirms; then one kind after the other
// flies into the egg. Confirmed food counts in any case, also if the screen closes early.
class EggHatching final : public SubForm {
  public:
    explicit EggHatching(Entity& egg)
        : SubForm({.type = TYPE_EGG_HATCHING, .left = SOFT_YOSOU, .offsetY = 13}), egg_(egg) {}

  private:
    enum Button { ADD_FOOD, FEED };
    // A piece lands 16 updates after its start, and the next starts 11 updates after the one
    // before. Starts at 0, 11 and 22 with landings at 16 and 27 leave at most two pieces in the
    // air.
    static constexpr int kPlaces = 11, kFlight = 16, kNext = 11;  // updates
    // One kind of item on its way with its whole count. age is the number of updates since its
    // start.
    struct Flying {
        int item, count, age = 0;
    };

    EggComponent& inside() const { return egg_.egg(); }
    // Still true while the eaten food flows into the egg, not just while pieces fly. Buttons and
    // preview are off for that time.
    bool IsBusy() const { return feeding_ || !gain_.IsEmpty(); }
    // Adds the counts of all kinds, since the egg's limit is for single items: 4 of one and 3 of
    // another are 7.
    int CountFood() const {
        int sum = 0;
        for (auto [item, count] : *food_) sum += count;
        return sum;
    }
    // Sums the effect of the chosen food in a separate object. Neither the egg nor the stock
    // changes.
    EggGain Preview() const {
        EggGain preview;
        for (auto [item, count] : *food_) preview.Add(Data::itemData.Get(item), count);
        return preview;
    }

    // ---- Actions of the player

    bool CanEat() const {
        return !IsBusy() && inside().remainingHatchTimeMillis() > 0 &&
               inside().remainingItemChargeNum() > 0;
    }
    void OnReturn() override {
        // The key does the next useful thing: it opens the item box while nothing is chosen and
        // confirms afterwards.
        if (CanEat()) OnButton(food_->empty() ? ADD_FOOD : FEED);
    }
    void OnButton(int button) override {
        if (IsBusy()) return;
        if (button == ADD_FOOD) {
            // The box receives the shared pointer to food_, not a copy of the list, so its choice
            // appears here directly.
            Push(CreateItemBox({.tab = ITEM_BOX_TAB_ITEM,
                                .mode = ITEM_BOX_MODE_EGG_HATCH,
                                .who = &egg_,
                                .feed = food_,
                                .townSwitch = false}));
        } else if (CountFood() > inside().remainingItemChargeNum()) {
            Toast::Clear();
            Toast::Add("投入数が最大を超えています", Toast::COLOR_AQUA);
        } else if (CountFood() > 0) {
            // Nothing is paid or eaten yet; this happens kind by kind in Land. meal_ holds EatUp
            // for the case that the screen closes before Feed is done.
            feeding_ = true;
            meal_.Owe([this] { EatUp(); });
            SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
        }
    }
    void OnLabel() override { Push(CreateMonsterExpectation(&egg_)); }
    void OnBack() override {
        // Food that has not started flying is still in food_, so leaving asks first.
        if (food_->empty())
            Pop();
        else
            Ask("アイテムの投入が完了していませんが<br>戻りますか", [this] { Pop(); });
    }

    // ---- Feeding

    void OnUpdate() override {
        // Both counters run down before Feed may set them again, so a new effect is drawn with its
        // full value first.
        shaking_ = std::max(shaking_ - 1, 0);
        levelUp_ = std::max(levelUp_ - 1, 0);
        if (!feeding_) return;
        Feed(&AppData::PlaySe);
        // Feed clears feeding_ in its last step, and the labels hidden at the confirmation come
        // back.
        if (!feeding_) SetSoftLabel(AppData::SOFT_YOSOU, AppData::SOFT_MODORU);
    }
    // Repeats Feed without waiting for updates until it clears feeding_. If the egg is gone, the
    // loop ends, as there is nothing left to feed.
    void EatUp() {
        while (feeding_ && game::IsAlive(&egg_)) Feed([](int) {});
    }
    // One step of the meal. The sound function is a parameter so that EatUp can pass one that does
    // nothing.
    void Feed(void (*play)(int sound)) {
        // The level is read before the flow, because the comparison below needs the old value.
        int level = inside().level;
        gain_.Flow(egg_);
        if (inside().level != level) {
            levelUp_ = 10;
            play(AppData::RESSOUND_SND_SE_LVUP);
        }
        // Pieces age before a new one starts, so a new piece is first drawn with age 0.
        for (Flying& piece : flying_) piece.age++;
        // Pieces start one by one and fly equally long, so the front one is the oldest and testing
        // it is enough.
        if (!flying_.empty() && flying_.front().age >= kFlight) {
            Land(flying_.front());
            flying_.erase(flying_.begin());
            shaking_ = 4;
            play(AppData::RESSOUND_SND_SE_KIRAN1);
        }
        // An empty flying_ must be tested first, since back() needs an element. The entry is
        // copied before it is erased from food_.
        if (!food_->empty() && (flying_.empty() || flying_.back().age >= kNext)) {
            auto [item, count] = food_->front();
            flying_.push_back({item, count});
            food_->erase(food_->begin());
            play(AppData::RESSOUND_SND_SE_MISS);
        }
        // A landing in this step has filled gain_, so the end comes in a later step, after that
        // gain has flowed into the egg.
        if (!food_->empty() || !flying_.empty() || !gain_.IsEmpty()) return;
        feeding_ = false;
        Log::Info("[タマゴ] 生まれるモンスター (前) -> " + EggSystem::NameOfMonster(egg_));
        // Decided after the last gain, so the whole meal counts. The log names the monster before
        // and after.
        EggSystem::DecideMonster(egg_);
        Log::Info("[タマゴ] 生まれるモンスター (後) -> " + EggSystem::NameOfMonster(egg_));
        // The meal is complete, so EatUp is no longer owed.
        meal_.Drop();
        AppData::ReserveAutoSave();
    }
    void Land(const Flying& piece) {
        ItemData& item = Data::itemData.Get(piece.item);
        // The town pays at the landing. If it cannot, the piece has no effect and uses up none of
        // the egg's remaining items.
        if (!AppData::SubItem(town(), item, piece.count)) return;  // somebody else ate it
        inside().AddChargeItem(piece.count);
        gain_.Add(item, piece.count);
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(&egg_)) return;
        DrawWindow(g, "タマゴを育成");
        DrawBox(g, 12, 27, 212, 142, {Rgb(0xD1, 0x98, 0x5C), Rgb(0xFC, 0xF4, 0xC8)});
        // During the meal the preview is empty, because the real values are already rising.
        EggGain preview = IsBusy() ? EggGain{} : Preview();
        DrawEgg(g);
        DrawGrowth(g, preview);
        DrawTime(g, preview);
        // The keys from ATK to SP and the parameters from Offensive on must have the same order,
        // since one offset serves both. Each row lies 16 pixels below the one before.
        for (int key = EggGain::ATK; key <= EggGain::SP; key++)
            DrawLeaning(g, Param::Offensive + key - EggGain::ATK, preview.amounts[key],
                        107 + 16 * (key - EggGain::ATK));
        for (int place = 0; place < kPlaces; place++) DrawPlace(g, place, 19 + 18 * place, 169);
        DrawButton(g, "アイテム投入", 13, 189, ADD_FOOD, {.enabled = CanEat()});
        DrawButton(g, "決定", 128, 189, FEED, {.enabled = CanEat() && !food_->empty()});
    }
    void DrawEgg(Graphics& g) {
        const EggData& data = inside().data();
        DrawSprite(g, Sprites(), RESCOM_SEB_FACILITY_INFO_FRAME, 13, 28);
        g.ClipRect(13, 28, 106, 52, true);
        // Moves the egg by -1, 0 or 1 pixel in turn while shaking_ is above 0.
        int tremble = shaking_ ? loopCounter_ % 3 - 1 : 0;
        DrawEggMaterial(g, 66 + tremble, 66, data, {.grass = true});
        for (const Flying& piece : flying_) {
            int y = Graph::Easing(0, 40, 10, piece.age, -40) + 4;
            // The icon shows up to age 10, then fireworks take its place. As the piece is removed
            // at 16, they run through frames 1 to 5.
            if (piece.age < 11)
                DrawItemIcon(g, 66, y, Data::itemData.Get(piece.item), kMiddle);
            else
                DrawFireWorks(g, piece.age - 10, 66, y);
        }
        g.PopClip();
        g.PushFont(10);
        g.SetColor(AppData::ColorBlack);
        g.DrawStringBold(data.name, 16, 67, AppData::ColorWhite);
        g.PopFont();
        DrawMonsterStarRank(g, 96, 30, inside().rank);
    }
    void DrawGrowth(Graphics& g, const EggGain& preview) {
        constexpr int kExpGauge = 9;
        g.SetColor(AppData::ColorBlack);
        g.DrawString("Lv", 122, 32);
        g.DrawString(fmt::format("{}/{}", inside().level, inside().maxLevel()), 218, 32, kRight);
        // levelUp_ falls from 10 to 1 while shown, so the fireworks run from frame 0 to 9.
        if (levelUp_ > 0) DrawFireWorks(g, 10 - levelUp_, 212, 36);
        g.DrawString("投入残り", 121, 46);
        g.DrawString(std::to_string(inside().remainingItemChargeNum()), 218, 46, kRight);
        GaugeSystem::DrawGauge(g, 122, 61, kExpGauge, inside().expRate());
        g.PushFont(10);
        bool grown = inside().level >= inside().maxLevel();
        g.DrawString(grown ? "MAX" : fmt::format("EXP {}", inside().exp), 175, 59);
        DrawPreview(g, preview.amounts[EggGain::EXP], 218, 69);
        g.PopFont();
    }
    void DrawTime(Graphics& g, const EggGain& preview) {
        DrawBox(g, 13, 81, 210, 19, {Rgb(0x76, 0xFF, 0xFD), Rgb(0xB8, 0xFF, 0xFE)});
        std::string time = TimeText(inside().remainingHatchTimeSeconds());
        g.DrawString(AppData::LT("孵化 <0>", time), 160, 85, kRight, AppData::ColorBlack);
        int saved = preview.amounts[EggGain::TIME];
        if (saved > 0)
            Blink(g, "-" + AppData::LT("<0>分", std::max(saved / 60, 1)), 166, 85, kTopLeft);
    }
    // Times under 60 seconds use other format settings than longer ones.
    static std::string TimeText(int64_t seconds) {
        bool brief = seconds < 60;
        return AppData::FormatDateTime(seconds, brief ? 2 : 0, true, true, !brief);
    }
    void DrawLeaning(Graphics& g, int paramId, int more, int y) {
        constexpr int kGauge = 10;
        const Parameter& leaning = egg_.parameter()[paramId];
        g.PushFont(10);
        g.DrawString(Param::Names[paramId], 30, y - 1, kTopLeft, kLabel);
        GaugeSystem::DrawGauge(g, 82, y, kGauge, leaning.rate());
        g.SetColor(AppData::ColorBlack);
        g.DrawStringBold(std::to_string(leaning.value()), 150, y - 1, AppData::ColorWhite,
                         Graphics::ANCHOR_CENTER);
        if (leaning.rate() > 99) DrawSprite(g, Sprites(), RESCOM_SEB_MAX_MINI, 166, y);
        DrawPreview(g, more, 216, y - 1);
        g.PopFont();
    }
    void DrawPreview(Graphics& g, int more, int right, int y) const {
        if (more > 0) Blink(g, fmt::format("+{}", more), right, y, kRight);
    }
    // The effect of the chosen food blinks.
    void Blink(Graphics& g, std::string_view text, int x, int y, int anchor) const {
        // The negative half of the sine is cut to 0, so the text is invisible for half of each
        // cycle. At a sine of 0.5 alpha is 127 and the other weight 128.
        int alpha = std::clamp(int(FastMath::Sin(loopCounter_ * 8) * 255), 0, 255);
        g.PushRenderMode(Graphics::OP_ADD, 255 - alpha, alpha);
        g.DrawString(text, x, y, anchor, AppData::ColorBlue);
        g.PopRenderMode();
    }
    void DrawPlace(Graphics& g, int place, int x, int y) const {
        constexpr int kPlace = 147;
        // Places past the end of food_ are drawn empty. As Feed takes kinds from the front, the
        // rest move one place to the left.
        bool taken = place < int(food_->size());
        DrawSprite(g, Sprites(AppData::RSRES_COM2), kPlace, x, y, {.frame = taken});
        if (!taken) return;
        auto [item, count] = (*food_)[place];
        DrawItemIcon(g, x + 9, y + 9, Data::itemData.Get(item), kMiddle);
        DrawNumImage(g, count, RESCOM_SEB_NUM_S_01, x + 17, y + 17,
                     {.anchor = kRight | Graphics::ANCHOR_BOTTOM});
    }

    // The egg belongs to the world and may vanish while the form is open, so OnDraw and EatUp ask
    // IsAlive first.
    Entity& egg_;
    FeedList food_ = std::make_shared<FeedList::element_type>();  // chosen, but not given yet
    bool feeding_ = false;
    std::vector<Flying> flying_;
    EggGain gain_;                   // eaten; flows into the egg
    int shaking_ = 0, levelUp_ = 0;  // updates for which they are still shown
    Debt meal_{*this};
};

}  // namespace

SubFormRef CreateEggHatching(Entity* egg) { return std::make_shared<EggHatching>(Deref(egg)); }

}  // namespace game
