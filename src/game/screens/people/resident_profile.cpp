/*
 * Shows one person's values, skills and equipment, with buttons that depend on why the screen was
 * opened. OnInit turns options_.ctrl into a Purpose, whose choices pair each label with a method;
 * OnDraw numbers the buttons by position and OnButton calls the method at that position. The
 * person always comes from the pager through who(), so an action applies to whoever is shown after
 * turning. Actions that move somebody between town, masters and relocation change the world first
 * and then go through ReturnTo, which replaces all open forms with a fresh list.
 */
#include <vector>

#include "base/log.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/news.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/online/game_network.h"
#include "game/online/my_friend.h"
#include "game/program/game_save.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/use_item.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/walking_text.h"
#include "game/town/define.h"
#include "game/town/inherit_system.h"
#include "game/town/land_system.h"
#include "game/town/relocation_system.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

using AppData::Rgb;

// The profile of a person. The purpose of the screen decides which actions it offers. For residents
// of the realm the arrows turn to the next resident.
class ResidentProfile final : public SubForm {
  public:
    ResidentProfile(Entity* resident, const ResidentProfileOptions& options)
        : SubForm({.type = TYPE_RESIDENT_PROFILE, .left = SOFT_SWITCH}),
          options_(options),
          pager_(*this, resident, turns(resident) ? OurPeople() : nullptr) {}

  private:
    // The label and the method stay together in one entry, so a button can be added to a purpose
    // without touching OnDraw or OnButton.
    struct Choice {
        const char* label;
        void (ResidentProfile::*act)();
    };
    static constexpr const char* kAwayUntilCalled =
        "設定すると他の街で呼ぶまで<br>街からいなくなります";
    // The order of choices is both the order on screen and the button number, and the last one
    // also answers OnReturn. A note that is not empty takes the room of the skills and equipment.
    struct Purpose {
        List<Choice> choices;
        const char* note = "";
    };

    bool isFriend() const { return who().hasOwnerPlayer(); }
    // Compares by order, so the position of a new value in the enum decides whether its profile
    // can turn. People with an owner player never turn, whatever the purpose.
    bool turns(const Entity* resident) const {  // masters and people who move have no town
        return options_.ctrl <= RESIDENT_CTRL_APPLAY && !(resident && resident->hasOwnerPlayer());
    }
    // Dereferences without a test. OnInit and OnDraw check the pager's current person first.
    Entity& who() const { return *pager_.current(); }

    void OnInit() override {
        // Leaves before purpose_ is chosen, because isFriend below already reads the person.
        if (!game::IsAlive(pager_.current())) return void(Pop());
        // A friend gets the friend buttons whatever purpose was asked for, so none of the actions
        // meant for residents is offered.
        purpose_ = PurposeOf(isFriend() ? int(RESIDENT_CTRL_FRIEND_CHECK) : options_.ctrl);
        OnPerson();
    }
    void OnPerson() override {
        // Somebody without a skill component gets a list of zero slots, which keeps the slot
        // drawing from running.
        const SkillComponent* skills = who().findSkill();
        skills_.Show(skills ? skills->maxSlotNum : 0);
    }
    void OnFinish() override { AppData::DeleteNew({&Data::jobData}); }
    void OnLabel() override { showsExp_ = !showsExp_; }
    void OnButton(int button) override { (this->*purpose_.choices[button].act)(); }
    // Stands for the last button: with two choices that is index 1, which means the decision for a
    // relocation but closing for a friend.
    void OnReturn() override { OnButton(int(purpose_.choices.size()) - 1); }

    static Purpose PurposeOf(int ctrl) {
        using P = ResidentProfile;
        switch (ctrl) {
            case RESIDENT_CTRL_ITEM_SELECT:
                return {{{"使用する", &P::UseItem}}};
            case RESIDENT_CTRL_FRIEND_DECIDE:
                return {{{"決定", &P::ShowToFriends}}};
            case RESIDENT_CTRL_FRIEND_CHECK:
                return {{{"お別れ", &P::EndFriendship}, {"閉じる", &P::OnBack}}};
            case RESIDENT_CTRL_APPLAY:
                return {{{"閉じる", &P::OnBack}}};
            case RESIDENT_CTRL_INHERIT:
                return {{{"お別れ", &P::DismissMaster}, {"受け継ぐ", &P::ChoosePupil}},
                        "経験値を<0>%受け継ぎます。<br>同じ職業だと<1>%ボーナス"};
            case RESIDENT_CTRL_MASTER:
                return {{{"師匠にする", &P::AskToRetire}},
                        "能力と経験値を他の住民に渡します。<br>設定すると街に戻せなくなります。"};
            case RESIDENT_CTRL_RELOCATION:
                return {{{"戻る", &P::OnBack}, {"決定", &P::SendAway}}, kAwayUntilCalled};
            case RESIDENT_CTRL_RELOCATOR_DETAIL:
                return {{{"閉じる", &P::OnBack}},
                        "呼び出すには空きのある<br>タウンホールを選択してください"};
            case RESIDENT_CTRL_DECIDE_RELOCATION:
                return {{{"戻る", &P::OnBack}, {"決定", &P::MoveIn}}};
            default:
                return {{{"仲間ﾒﾆｭｰ", &P::OpenMenu}, {"育成", &P::Train}, {"装備", &P::Equip}}};
        }
    }

    // ---- Residents

    void OpenMenu() { Push(CreateResidentMenu(&who())); }
    void Train() { Push(CreateResidentGrow(&who(), pager_.all(), false)); }
    void Equip() { Push(CreateEquipment(&who(), pager_.all())); }
    void UseItem() {
        // The qualifier is needed, because the method of the same name would otherwise hide the
        // function. The profile closes afterwards.
        game::UseItem(*world_, options_.itemId, options_.amount, &who());
        Pop();
    }

    // ---- Friends

    // Friends see the former character until the service has received this one.
    void ShowToFriends() {
        Online(*this, GameNetwork::UpdateUserGameData(&who()), [this](std::optional<bool> sent) {
            // A missing answer counts as a failure just like a refusal. Only after success is the
            // new helper id stored, so the saved choice does not run ahead of what the service
            // has.
            if (!sent.value_or(false)) return Notice(Http::GetErrorText());
            AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) = who().id();
            AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
            AppData::ReserveAutoSave();
            Notice("設定しました", [this] { Pop(); });
        });
    }
    void EndFriendship() {
        if (const Friend* other = MyFriend::GetInstance().GetFriendData(FriendIdOf(who())))
            Push(CreateFriendRefuse(*other));
        Pop();
    }

    // ---- Masters and people who move. Their lists are updated at once.

    static void ReturnTo(const SubFormRef& room) {
        // Static on purpose of the pops: nothing here reads the form after it has been closed. The
        // room is built by the caller beforehand, so change the world before calling, or it will
        // be built from the former state.
        AppData::PopAllSubForms();
        AppData::Push(room);
        AppData::ReserveAutoSave();
    }
    void DismissMaster() {
        Ask(
            Language::LT("<0>さんと\nお別れします", who().human().name),
            [this] {
                // Removed before CreateInheritSelect is called, so the new list no longer contains
                // this master. Declining also leads back to a newly built list.
                world_->system<InheritSystem>().RemoveMasterList(who());
                ReturnTo(CreateInheritSelect());
            },
            [] { ReturnTo(CreateInheritSelect()); });
    }
    void ChoosePupil() {
        // The list expects the master as the first member. A vector made for just this purpose
        // carries him, and the list's AskToInherit reads it with front().
        Push(CreateResidentList(
            {.mode = RESIDENT_LIST_MODE_INHERRIT_SELECT,
             .members = std::make_shared<std::vector<Entity*>>(std::vector{&who()})}));
    }
    void AskToRetire() {
        // With no room for another master nothing is asked and nothing changes; this only leaves a
        // line in the log.
        if (world_->system<InheritSystem>().isFull()) return void(Log::Info("師匠の間が満員"));
        std::string question = Language::LT("師匠に設定します。<br>※街に戻せなくなります。");
        // What would be lost with this resident is added to the question only if there is
        // something, so the text does not end in an empty line.
        if (std::string lost = LostWith(who()); !lost.empty()) question += "<br>" + lost;
        Ask(question, [this] {
            AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
            world_->system<InheritSystem>().Retire(who());
            ReturnTo(CreateInheritSelect());
            // Pushed after ReturnTo, which closes all forms; earlier it would be closed along with
            // them. So the message lies on top of the new list.
            AppData::Push(MakeDialog("設定しました"));
        });
    }
    void SendAway() {
        // Kept in one lambda because it runs at once or after a question, and both ways must end
        // in the same list.
        auto leave = [this] {
            world_->system<RelocationSystem>().SendAway(who());
            ReturnTo(CreateRelocationSelect(0, nullptr));
        };
        std::string lost = LostWith(who());
        // Without any loss there is nothing to warn about, so the resident leaves without a
        // question.
        if (lost.empty()) return leave();
        Ask(Language::LT(kAwayUntilCalled) + "<br>" + lost + "<br>" +
                Language::LT("引越し屋に頼みますか"),
            leave);
    }
    void MoveIn() {
        // The event screen gets the entity that MoveIn returns rather than who(), so it presents
        // the person as settled in the town.
        Entity& resident = world_->system<RelocationSystem>().MoveIn(who(), Deref(options_.town));
        ReturnTo(CreateEventNewResident(&resident, EVENT_NEW_RESIDENT_MODE_RELOCATION));
    }

    // ---- Drawing

    std::string Title() const {
        if (options_.ctrl == RESIDENT_CTRL_ITEM_SELECT)
            return Language::LT("<0>使用", Language::LT(Data::itemData.Get(options_.itemId).name));
        return pager_.Title(options_.ctrl == RESIDENT_CTRL_FRIEND_DECIDE ? "登録キャラ選択"
                                                                         : "プロフィール");
    }

    void OnDraw(Graphics& g) override {
        // The person can die while the profile is open. Everything below reads who(), so drawing
        // stops here.
        if (!game::IsAlive(pager_.current())) return;
        DrawWindow(g, Title());
        pager_.DrawArrows(g);
        DrawResidentLine(g, who());

        // With a note the frame ends at 47 + 114 = 161, just above the note's own box at 162.
        // Otherwise it reaches 195 and encloses the belongings, down to where the buttons begin.
        bool explains = *purpose_.note;
        DrawBox(g, 11, 47, 213, explains ? 114 : 148, {Rgb(0xD5, 0x97, 0x56)});
        DrawResidentBox(g, who(), 12, 48,
                        {.frame = loopCounter_,
                         .dispNew = !isFriend(),
                         .regist = options_.ctrl == RESIDENT_CTRL_FRIEND_DECIDE &&
                                   AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) == who().id()});
        DrawResidentStatusBox(g, who(), 76, 48,
                              showsExp_ ? PARAM_EXP : PARAM_VALUE | PARAM_MAX_VALUE | PARAM_LEVEL);
        DrawResidentParamBox(g, who(), 12, 96, showsExp_ ? PARAM_EXP : PARAM_VALUE | PARAM_LEVEL);
        explains ? DrawNote(g) : DrawBelongings(g);

        // Each button takes 71 pixels including a gap of one, and the + 1 discounts the gap after
        // the last. In a window 240 wide, two buttons start at (240 - 142 + 1) / 2 = 49.
        int count = int(purpose_.choices.size()), x = (winW_ - 71 * count + 1) / 2;
        for (int i = 0; i < count; i++)
            DrawButton(g, purpose_.choices[i].label, x + 71 * i, 195, i,
                       {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});
    }

    void DrawNote(Graphics& g) const {
        DrawBox(g, 12, 162, 211, 30, {Rgb(0xE5, 0xE5, 0xE5), Rgb(0xFB, 0xFB, 0xFB)});
        // The two values are passed for every purpose, but only the note on inheriting has the
        // places <0> and <1> to take them.
        std::string note = Language::LT(purpose_.note, Define::INHERIT_EXP_BONUS_VALUE,
                                        Define::INHERIT_JOB_BONUS_VALUE);
        // A house owner is also told that the house goes, which the fixed note cannot know.
        if (options_.ctrl == RESIDENT_CTRL_RELOCATION && LandSystem::IsHouseowner(&who()))
            note += Language::LT("。家もなくなります");
        g.PushFont(10);
        TextLayout::Draw(g, note, 14, 163, 207, 28, AppData::ColorBlack, 2, kMiddle);
        g.PopFont();
    }

    void DrawBelongings(Graphics& g) {
        DrawBox(g, 12, 157, 211, 37, {Rgb(0xFC, 0xF4, 0xC8)});
        g.PushFont(10);
        if (const SkillComponent* skills = who().findSkill()) {
            // An id of -1 marks an empty slot. The ids 12, -1 and 40 with three slots read 2/3.
            auto used = std::ranges::count_if(skills->dataIds, [](int id) { return id != -1; });
            g.DrawString("技", 16, 159, kTopLeft, AppData::ColorBlue);
            g.DrawString(fmt::format("{}/{}", used, skills->maxSlotNum), 16, 172, kTopLeft,
                         AppData::ColorBlue);
            skills_.Draw(
                g, 43, 158,
                [&](int slot, int x, int y) {
                    // Slots run up to maxSlotNum, as set in OnPerson, so dataIds needs at least
                    // that many entries. A slot for which no skill is found shows the text for an
                    // empty one.
                    const SkillData* skill = Data::skillData.Find(skills->dataIds[slot]);
                    DrawWalkingText(g,
                                    Language::LT(skill ? std::string_view(skill->name) : "空ｽﾛｯﾄ"),
                                    {.x = x,
                                     .y = y + 5,
                                     .width = 69,
                                     .frame = loopCounter_,
                                     .color = AppData::ColorBlack,
                                     .fromLeft = true});
                },
                1);
        }
        g.DrawString("装備", 121, 159, kTopLeft, AppData::ColorBlue);
        g.PopFont();
        DrawEquipSlotMini(g, 118, 171, who());
    }

    // Must stay declared before pager_: members are initialised in this order, and the pager's
    // initialiser calls turns(), which reads options_.
    const ResidentProfileOptions options_;
    ResidentPager pager_;
    Purpose purpose_;
    bool showsExp_ = false;
    // A row takes 11 + 1 = 12 pixels, so the height of 36 shows three slots at a time and further
    // ones have to be scrolled to.
    ScreenList skills_{*this, {.cellW = 69, .cellH = 11, .gapY = 1, .height = 36}};
};

}  // namespace

SubFormRef CreateResidentProfile(Entity* resident, const ResidentProfileOptions& options) {
    return std::make_shared<ResidentProfile>(resident, options);
}

}  // namespace game
