/*
 * Runs the screen on which the player throws food or job invitations to a resident, who gains
 * experience from them. The pager supplies the person, and Serve gives the board the things that
 * suit this person. The board then calls back through the Eater methods, which say how much is
 * needed, whether a thing is accepted and what it yields, and which pass the experience on to
 * ExpSystem. While the board is busy, turning pages, buttons and going back are all blocked, so
 * that resident_ stays the one being fed. The person and step are noted on every update in a
 * variable that outlives the screen.
 */
#include <algorithm>

#include "base/list_util.h"
#include "game/combat/exp_system.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/side_button.h"
#include "game/screens/widgets/throw_board.h"
#include "game/town/define.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/gauge_system.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The last resident and step of this screen. The main menu opens it with them again.
struct {
    // An id and not a pointer, because the resident may be gone by the time the screen opens
    // again.
    int64_t resident = 0;
    int step = 0;
} last;

// Only the list given to the screen is searched, and that list must not be null.
Entity* WhoWasFed(const EntityList& all) { return Search(*all, last.resident, &Entity::id); }

// Food gives experience. Invitations for people of the same job make a resident awaken.
std::vector<BaseData*> ThingsFor(const Entity& resident) {
    // The pointers refer to entries of the game's data tables, so the list owns nothing. Food
    // comes before invitations.
    std::vector<BaseData*> things;
    for (ItemData& item : Data::itemData)
        if (item.isFound() && item.category == ItemData::CATEGORY_ITEM &&
            item.bonusCategory == ItemData::BONUS_CATEGORY_EXP_GET)
            things.push_back(&item);
    // Besides jobs of the resident's own group, those with FLAG_ALL_JOB_AWAKABLE suit everybody.
    // Kings are never offered.
    for (JobData& job : Data::jobData)
        if (job.isFound() && !job.isKing() &&
            (job.group == resident.human().job().group ||
             job.Check(JobData::FLAG_ALL_JOB_AWAKABLE)))
            things.push_back(&job);
    return things;
}

// A resident, and the things that the player can give to this person.
class ResidentGrow final : public SubForm, ThrowBoard::Eater {
  public:
    // A resident passed in takes precedence, and the remembered one is used only if there is none.
    // The step is restored in both cases when remembers is set.
    ResidentGrow(Entity* resident, const EntityList& all, bool remembers)
        : SubForm({.type = TYPE_RESIDENT_GROW}),
          pager_(*this, !resident && remembers ? WhoWasFed(all) : resident, all,
                 ResidentPager::FAVORITES_FIRST) {
        if (remembers) board_.SetStep(last.step);
    }

  private:
    enum Button { LIST, EQUIPMENT, SKILLS, FAVORITE };

    void OnInit() override { Serve(); }
    void OnPerson() override {
        // Finish must come before Serve, because the board's callbacks act on resident_, which
        // Serve replaces.
        board_.Finish();  // it was meant for the last resident
        Serve();
    }
    // Serves the pager's current person. If nobody living is left, the screen is popped and the
    // board gets nothing new.
    void Serve() {
        resident_ = pager_.current();
        if (!game::IsAlive(resident_)) return void(Pop());
        board_.Show(ThingsFor(*resident_), resident_->resident().town);
    }

    void OnUpdate() override {
        // The resident can vanish while the screen is open, so this comes before anything reads
        // from it.
        if (!game::IsAlive(resident_)) return Close(-1);
        // Noted on each update, so no way of leaving the screen has to save it.
        last = {resident_->id(), board_.step()};
        pager_.turns = !board_.busy();
        SetSoftLabel(AppData::SOFT_NONE, pager_.turns ? AppData::SOFT_MODORU : AppData::SOFT_NONE);
    }
    void OnBack() override {
        if (board_.busy()) return;
        Pop();
        // The event runs after the screen is popped, and only if Learn was called at least once
        // during this visit.
        if (hasFed_) AppData::ExecEvent(EVENT_FIRST_MEAL);
    }
    // The lock button of the board arrives here as well, so ThrowBoard::kLock must differ from the
    // values of Button.
    void OnButton(int button) override {
        if (board_.busy()) return;
        switch (button) {
            case LIST:
                Push(CreateResidentList());
                break;
            case EQUIPMENT:
                Push(CreateEquipment(resident_, pager_.all()));
                break;
            case SKILLS:
                Push(CreateSkillSlot(resident_, pager_.all()));
                break;
            case FAVORITE:
                // Flips this one bit and leaves the other flags as they are.
                resident_->human().flag ^= HumanComponent::FLAG_FAVORITE;
                break;
            case ThrowBoard::kLock:
                AppData::ExecEvent(EVENT_RESIDENT_GROW_LOCK_EXPLAIN);
                break;
        }
    }

    // ---- Giving things

    static std::span<const int> AbilitiesOf(const BaseData& thing) {
        // Static, because the returned span only points to the array and must stay valid after the
        // return. Whatever is not food counts as an invitation and raises Potential alone.
        static constexpr int kAwakening[] = {Param::Potential};
        auto* food = dynamic_cast<const ItemData*>(&thing);
        return food ? Param::GetMatchsParams(food->bonusType) : kAwakening;
    }
    static int EachTeaches(const BaseData& thing) {
        auto* food = dynamic_cast<const ItemData*>(&thing);
        // An invitation is worth more or less by the rank of its job, which must be a valid index
        // of the table. The cast to a reference throws for anything that is neither food nor a
        // job.
        return food ? food->bonusMinValue
                    : Define::POTENTIAL_EXP_VALUE[dynamic_cast<const JobData&>(thing).rank];
    }
    // The number of pieces that fills the ability with the most left to learn, rounded up. With
    // 250 and 90 left and 100 for each piece, it is (250 + 99) / 100 = 3. If all are full, the
    // result is 0.
    int64_t Needs(const BaseData& thing) const override {
        // The minimum of 1 prevents a division by zero for a thing that teaches nothing.
        int64_t most = 0, each = std::max(EachTeaches(thing), 1);
        for (int id : AbilitiesOf(thing))
            most = std::max(most, ExpSystem::LeftToLearn(*resident_, id));
        return (most + each - 1) / each;
    }
    // One ability below its maximum is enough, so food for several abilities is still accepted
    // when the others are full.
    bool Takes(const ThrowBoard::Throw& thrown) override {
        bool hungry = std::ranges::any_of(AbilitiesOf(*thrown.thing), [this](int id) {
            return !ExpSystem::IsParamMax(*resident_, id);
        });
        if (!hungry) {
            // Older messages are cleared first, so repeated throws at a full resident don't pile
            // them up.
            Toast::Clear();
            Toast::Add(Language::LT("上限に達しています"), Toast::COLOR_AQUA, thrown.from.x,
                       thrown.from.y);
        }
        return hungry;
    }
    List<ThrowBoard::Gain> Digest(const BaseData& thing, int count) override {
        List<ThrowBoard::Gain> gains;
        // Each ability gets the full amount; it is not divided among them. Three pieces worth 20
        // for two abilities give two gains of 60.
        for (int id : AbilitiesOf(thing)) gains.push_back({id, count * EachTeaches(thing)});
        return gains;
    }
    // Applies one part of a gain. The meal counts for hasFed_ even if ExpSystem::Learn returns 0.
    bool Learn(const ThrowBoard::Gain& gain, int part) override {
        hasFed_ = true;
        return ExpSystem::Learn(*resident_, gain.paramId, part) > 0;
    }
    void Celebrate(const ThrowBoard::Gain& gain) override {
        const HumanComponent& human = resident_->human();
        // Only a gain in Potential opens a screen of its own; other gains pass without one here.
        if (gain.paramId == Param::Potential)
            Push(CreatePotentialUp(resident_, human.jobId, human.gender));
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        // Drawing reads the resident's components, so a vanished person is skipped here until
        // OnUpdate closes the screen.
        if (!game::IsAlive(resident_)) return;
        const HumanComponent& human = resident_->human();
        constexpr int kBetweenArrows = 130;
        std::string title = fmt::format("{} {}", human.name, Language::LT(human.job().name));
        // The job is left out if name and job together would reach into the arrows on both sides.
        DrawWindow(g, g.StringWidth(title) < kBetweenArrows ? title : human.name);
        DrawSprite(g, Sprites(), RESCOM_SEB_BG_02, 2, 27);
        board_.DrawSteps(g, 4, 29);
        DrawResident(g);
        DrawAbilities(g);
        DrawAwakenings(g);
        board_.DrawSparks(g);
        // Drawn after the abilities because it covers them: the box spans x 52 to 187 and y 30 to
        // 46, over their upper rows.
        if (const ThrowBoard::Inflow* flow = board_.inflow()) DrawInflow(g, *flow);
        // Hidden under the same condition under which OnButton ignores them.
        if (!board_.busy()) DrawButtons(g);
        board_.Draw(
            g, HasGoodsYard() ? "仲間にｽﾜｲﾌﾟして与えましょう" : "まずはアイテム倉庫を建てましょう");
    }
    // Without one, the post keeps all food, and there is nothing to give.
    bool HasGoodsYard() {
        const Entity* town = resident_->resident().town;
        return !resident_->world().system<WarehouseSystem>().Warehouses(town, Param::Item).empty();
    }

    void DrawResident(Graphics& g) {
        constexpr int kLooksUp = 160, kCatches = 164, kRises = 36;
        auto level = board_.levelFrame();
        // The order is the priority: a level-up outranks a hit, and a hit outranks a thing still
        // in flight. The level-up pose uses the board's own frame count, while the others run with
        // the loop counter.
        int pose = level            ? kRises
                   : board_.hits()  ? kCatches
                   : board_.flies() ? kLooksUp
                                    : int(Pose::WALKS);
        DrawHuman(g, *resident_, 119, 90, {.seb = pose, .frame = level.value_or(loopCounter_)});
        const Entity* town = resident_->resident().town;
        if (game::IsAlive(town))
            DrawTownIcon(g, town->town().id - 1, 119, 30, Graphics::ANCHOR_CENTER);
        g.PushFont(8);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(pager_.Page(), 168, 83, Graphics::BLACK, Graphics::ANCHOR_CENTER);
        g.PopFont();
    }

    // Abilities that the held thing improves are highlighted.
    void DrawAbilities(Graphics& g) {
        using namespace Param;
        // Rows start at y 29 and are 13 apart. The left column ends after three, because a fourth
        // would start at 29 + 3 * 13 = 68, where DrawAwakenings puts its box.
        constexpr struct {
            int x;
            List<int> (*ids)();
        } kColumns[] = {{53,
                         [] {
                             return List<int>{HP, MP, Energy};
                         }},
                        {147,
                         [] {
                             return List<int>{Attack, Defense, Agility, Luck};
                         }},
                        {190, [] {
                             return List<int>{Intelligence, Dexterity, Gathering, Movement, Love};
                         }}};
        constexpr int kAnyFood = 1;
        // The cast gives null for an invitation and also when nothing is held. In both cases the
        // abilities of item 1 are lit instead.
        auto* food = dynamic_cast<const ItemData*>(board_.held());
        auto lit = AbilitiesOf(food ? *food : Data::itemData.Get(kAnyFood));
        for (const auto& column : kColumns) {
            int y = 29;
            for (int id : column.ids()) {
                DrawAbility(g, id, std::ranges::count(lit, id) > 0, column.x, y);
                y += 13;
            }
        }
    }
    void DrawAbility(Graphics& g, int id, bool lit, int x, int y) {
        const Parameter& ability = resident_->parameter()[id];
        DrawParameterIcon(g, x, y, id);
        DrawSprite(g, Sprites(), RESCOM_SEB_LEVEL_BOX, x + 12, y, {.frame = lit});
        // At the maximum, the mark and the level number share the place and take turns.
        // DrawMaximum checks the phase too, but it is needed here to let the number be drawn in
        // the other half.
        if (ability.levelRate() >= 100 && ShowsMaximum())
            DrawMaximum(g, x + 17, y + 4);
        else
            DrawNumImage(g, ability.level(), RESCOM_SEB_NUM_M_02, x + 35, y + 1,
                         {.anchor = Graphics::ANCHOR_RIGHT});
    }
    // A cycle of 60 frames: at 75, 75 % 60 = 15 shows the maximum; at 45 the number is shown.
    bool ShowsMaximum() const { return loopCounter_ % 60 < 30; }  // in turn with a number
    void DrawMaximum(Graphics& g, int x, int y) const {
        if (ShowsMaximum()) DrawSprite(g, Sprites(), RESCOM_SEB_MAX_MINI, x, y);
    }

    void DrawAwakenings(Graphics& g) {
        constexpr int x = 53, y = 68, w = 48, h = 27, kGauge = 11;
        const Parameter& potential = resident_->parameter()[Param::Potential];
        bool lit = dynamic_cast<const JobData*>(board_.held());
        DrawBox(g, x, y, w, h,
                {Rgb(0xD5, 0x97, 0x56), lit ? Rgb(0xFF, 0xE0, 0x70) : Rgb(0xFC, 0xF4, 0xC8)});
        g.PushFont(8);
        // Potential starts counting at level 1, so level 4 is shown as 3 awakenings.
        g.DrawString(Language::LT("覚醒 <0>回", potential.level() - 1), x + w / 2, y + 2,
                     Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        g.PopFont();
        GaugeSystem::DrawGauge(g, x - 1, y + 11, kGauge, potential.expRate());
        // The phase is not checked here, so at the maximum the mark blinks with nothing in
        // between.
        if (ExpSystem::IsParamMax(*resident_, Param::Potential))
            DrawMaximum(g, x + 17, y + 19);
        else
            DrawNumImage(g, fmt::format("{}/{}", potential.exp(), potential.maxExp()),
                         RESCOM_SEB_NUM_S_01, x + w / 2, y + 20,
                         {.anchor = Graphics::ANCHOR_CENTER});
    }

    // The value that is rising at the moment. Its digits jump.
    void DrawInflow(Graphics& g, const ThrowBoard::Inflow& flow) {
        constexpr int x = 52, y = 30, w = 135;
        // Potential has its own gauge in DrawAwakenings, so it gets no box here.
        if (flow.gain.paramId == Param::Potential) return;
        const Parameter& ability = resident_->parameter()[flow.gain.paramId];
        DrawBox(g, x, y, w, 16, {Rgb(0x20, 0x20, 0x20), Rgb(0x52, 0x4C, 0x15)});
        DrawParameterIcon(g, x + 2, y + 2, flow.gain.paramId);
        DrawSprite(g, Sprites(), RESCOM_SEB_NUM_S_01_LV, x + 15, y + 5);
        DrawNumImage(g, ability.level(), RESCOM_SEB_NUM_M_02, x + 27, y + 4);
        DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_EXP_MINI, x + 45, y + 3);
        GaugeSystem::DrawGauge(g, x + 57, y + 4, RESGAUGE_IMG_EXP, ability.expRate());
        // Once everything has flowed in, the number disappears instead of showing +0.
        if (flow.rest > 0)
            DrawNumImage(g, fmt::format("+{}", flow.rest), RESCOM_SEB_NUM_BLUE, x + w - 2, y + 3,
                         {.anchor = Graphics::ANCHOR_RIGHT});
    }

    void DrawButtons(Graphics& g) {
        pager_.DrawArrows(g);
        DrawSideButton(g, "ﾘｽﾄ", Side::Before, 0, LIST);
        pager_.DrawFilter(g, 1);
        // The frame is 0 or 1 depending on the favourite flag, so the picture changes as soon as
        // OnButton flips it.
        DrawTouchButton(g, Sprites(), RESCOM_SEB_FAVORITE_SETTING_BUTTON, 8, 4,
                        {.kind = ID_BUTTON,
                         .value = VALUE_BUTTON | FAVORITE,
                         .sprite = {.frame = resident_->human().isFavorite(), .scale = 50},
                         .touch = TouchOption::Create().Margin(8, 8, 8, 4)});
        board_.DrawLock(g);
        ButtonLook small{.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10};
        DrawButton(g, "装備", 82, ThrowBoard::kButtonsY, EQUIPMENT, small);
        DrawButton(g, "技", 153, ThrowBoard::kButtonsY, SKILLS, small);
    }

    void DrawThing(Graphics& g, const BaseData& thing, int x, int y) override {
        // An invitation appears as a person of that job with the resident's own gender, matching
        // who would awaken.
        if (auto* job = dynamic_cast<const JobData*>(&thing))
            DrawHuman(g, *job, resident_->human().gender, x, y + 17);  // a tall hat, too
        else
            DrawItemIcon(g, x, y, dynamic_cast<const ItemData&>(thing), kMiddle);
    }
    bool MayMoveUp(const BaseData& thing) const override {
        return dynamic_cast<const ItemData*>(&thing);  // pictures of people are too tall
    }
    void DrawMarks(Graphics& g, const BaseData& thing, int) override {
        auto* food = dynamic_cast<const ItemData*>(&thing);
        // The bonus type doubles as the icon's parameter id. Food for all parameters has no single
        // icon, so it stays unmarked, and so do invitations.
        if (food && food->bonusType != ItemData::BONUS_TYPE_ALL_PARAMETERS)
            DrawParameterIcon(g, 2, 2, food->bonusType);
    }

    // Not owned. Serve sets it, and it is tested for life on every update and draw.
    Entity* resident_ = nullptr;
    bool hasFed_ = false;
    ResidentPager pager_;
    // The board gets this object twice, once as the form and once as the Eater. That base is
    // private, so the conversion works only inside this class.
    ThrowBoard board_{*this, *this, {.at = {119, 80}}};
};

}  // namespace

// With a null resident and cacheTry set, the screen looks for the person of the last visit in
// residents. With cacheTry unset, the remembered person and step are ignored.
SubFormRef CreateResidentGrow(Entity* resident, EntityList residents, bool cacheTry) {
    return std::make_shared<ResidentGrow>(resident, residents, cacheTry);
}

}  // namespace game
