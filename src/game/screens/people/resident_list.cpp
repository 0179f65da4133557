/*
 * Shows the residents of a town in a scrolling list and acts on the one the player picks,
 * according to the mode in options_. Refresh fills residents_ and sets the row count; drawing and
 * selection then use the same index into residents_. OnSelect first asks CanSelectResident and
 * then opens another screen, changes a home or post, or toggles a party member. Party choices and
 * the dispatch are written through pointers in options_, so whoever shares those objects sees the
 * changes. A staff choice is kept in chosen_ instead, for GetChosenResident to read after the list
 * has closed.
 */
#include <algorithm>

#include "game/ai/ai_system.h"
#include "game/combat/conquest.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/event_data.h"
#include "game/data/house_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/research_system.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/map/land_place_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/resident_row.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/status.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/cursor_render_system.h"
#include "game/view/library_texts.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int32_t kTitleEdge = AppData::Rgb(0x51, 0x2D, 0x1B);

// The residents of the current town. The player looks at them or chooses somebody for a home, a
// post and so on.
class ResidentList final : public SubForm {
  public:
    explicit ResidentList(ResidentListOptions options)
        : SubForm({.type = TYPE_RESIDENT_LIST, .window = WINDOW_FULL}),
          options_(std::move(options)) {}

    Entity* chosen() const { return chosen_; }

  private:
    enum Button { RESUME_ALL };

    // SendsOut and ChoosesParty belong to different modes, so at most one of the two label pairs
    // is set. Refresh comes last and fills the rows for the first time.
    void OnInit() override {
        if (SendsOut()) SetSoftLabel(AppData::SOFT_ALL_RETURN, AppData::SOFT_MODORU);
        if (ChoosesParty()) SetSoftLabel(AppData::SOFT_OMAKASE, AppData::SOFT_KETTEI);
        if (options_.mode == RESIDENT_LIST_MODE_MASTER_CREATE) ExplainMasters();
        Refresh();
    }
    // A change of town empties the party before the new residents are listed. Otherwise members
    // from the former town would stay chosen and use up places without being visible as rows.
    void OnTown() override {
        if (ChoosesParty()) options_.members->clear();
        Refresh();
        list_.Show(list_.GetCount());  // from the top
    }
    void Refresh() {
        // The dispatch is renewed before FindResidents receives options_, so that the search works
        // with the explorers who are there now.
        if (options_.dispatch) RenewDispatch();
        residents_ = FindResidents(*world_, town(), options_);
        // The count must follow each new residents_, because OnSelect and OnDraw index the vector
        // with the row number unchecked.
        list_.SetCount(int(residents_.size()));
    }

    void OnTurn(int step) override {
        // Adding PAGES before the remainder keeps the result from going negative. With three
        // pages, a step of -1 from page 0 gives (0 - 1 + 3) % 3 = 2, the last page. While a
        // conquest is planned the page stays as it is, and OnDraw shows no arrows.
        if (!PlansConquest()) page_ = (page_ + step + ResidentRow::PAGES) % ResidentRow::PAGES;
    }
    void OnButton(int) override { AskToResumeAll(); }
    void OnLabel() override {
        if (SendsOut()) AskToCallAll();
        if (ChoosesParty()) ChooseForHim();
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        Entity& resident = *residents_[*index];
        // Everything in the switch below relies on this check. A resident who fails it gets only
        // the answer from Refuse, and the list stays open.
        if (!CanSelectResident(options_, resident)) return Refuse(resident);
        switch (options_.mode) {
            case RESIDENT_LIST_MODE_NORMAL:
                Push(CreateResidentProfile(&resident));
                break;
            case RESIDENT_LIST_MODE_LAND_GIVE:
                Push(CreateLandSetting(&resident, options_.land));
                break;
            case RESIDENT_LIST_MODE_RESIDENTS_SWAP:
                // The swap is complete once made here, so all forms are closed rather than just
                // this list.
                LandPlaceSystem::SwapResidents(*world_, options_.land, &resident);
                AppData::PopAllSubForms();
                break;
            case RESIDENT_LIST_MODE_EXPLORER_SELECT:
                SendOut(resident);
                break;
            case RESIDENT_LIST_MODE_STAFF_SELECT:
                // Posts outside a laboratory bring the notice that the resident's own shop will
                // rest. It is only a notice and does not hold up the choice.
                if (!IsLaboratory(options_.facility)) TellWhatRests(resident);
                // Set before Pop, so that the choice is already there when the opener asks
                // GetChosenResident.
                chosen_ = &resident;
                Pop();
                break;
            case RESIDENT_LIST_MODE_LODGER_SELECT:
                TakeIn(resident);
                break;
            // These modes keep the list open: each selection adds or removes one member, and the
            // result builds up in options_.members.
            case RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT:
            case RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND:
            case RESIDENT_LIST_MODE_PVP_SELECT:
                Toggle(resident);
                break;
            case RESIDENT_LIST_MODE_INHERRIT_SELECT:
                AskToInherit(resident);
                break;
            case RESIDENT_LIST_MODE_MASTER_CREATE:
                Push(CreateResidentProfile(&resident, {.ctrl = RESIDENT_CTRL_MASTER}));
                break;
            case RESIDENT_LIST_MODE_RELOCATION_SELECT:
                Push(CreateResidentProfile(&resident, {.ctrl = RESIDENT_CTRL_RELOCATION}));
                break;
        }
    }

    // A free bed is not enough: the house must also have room for another resident.
    void TakeIn(Entity& lodger) {
        // Checked before anything is changed, so a full house leaves both the post and the home
        // untouched and the list open for another look.
        if (options_.land->land().isFull()) return Tell(Language::LT("この家は、もういっぱいです"));
        // A lodger is entered twice, as staff of the facility and as a lodger on the land. This
        // mode therefore needs both options_.facility and options_.land.
        options_.facility->facility().AssignStaff(&lodger);
        LandPlaceSystem::AddLodger(options_.land, &lodger);
        Pop();
    }

    // ---- Masters and their pupils

    static void ExplainMasters() { AppData::ExecEvent(EVENT_ABOUT_MASTERS); }
    // A reason from WhyNotSelect is shown as a toast. Without one, the master mode explains itself
    // through the event, and in the other modes the selection passes silently.
    void Refuse(const Entity& resident) {
        if (std::string why = WhyNotSelect(options_, resident); !why.empty()) return Tell(why);
        if (options_.mode == RESIDENT_LIST_MODE_MASTER_CREATE)
            ExplainMasters();  // the master cannot teach yet
    }
    void AskToInherit(Entity& pupil) {
        // In the inherit mode members does not hold a party: its first entry is the master whose
        // experience is passed on. The vector must not be empty here; ResidentProfile::ChoosePupil
        // opens the list with exactly that one entry.
        Entity* master = options_.members->front();
        Ask(Language::LT("<0>さんに<br><1>さんの<br>経験値を引き継ぎます", pupil.human().name,
                         master->human().name),
            [this, master, &pupil] { Push(CreateInheritProdction(master, &pupil)); });
    }

    // ---- Members of a party, in the order of the choice

    bool PlansConquest() const {
        return options_.mode == RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT ||
               options_.mode == RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND;
    }
    bool ChoosesParty() const {
        // These are the modes in which options_.members is the party being put together. The other
        // party methods depend on this test before they read it.
        return PlansConquest() || options_.mode == RESIDENT_LIST_MODE_PVP_SELECT;
    }
    bool IsMember(const Entity& resident) const {
        // The mode is tested first, so members is not dereferenced outside the party modes. It
        // also keeps the master in the inherit mode from being marked as a party member.
        return ChoosesParty() && std::ranges::count(*options_.members, &resident) > 0;
    }
    int FreePlaces() const {
        // The size is cast to int so that the difference can go below zero and be cut off there.
        // With a limit of 4, three members leave 1 place, and five would give -1 and so 0.
        return std::max(MostMembers(options_) - int(options_.members->size()), 0);
    }
    void Toggle(Entity& resident) {
        auto& party = *options_.members;
        // Removal comes first and needs neither a free place nor stamina, so a member can be taken
        // out even when the party is full.
        if (std::erase(party, &resident) > 0) return;
        if (FreePlaces() == 0) return Tell(Language::LT("最大人数に達しています"));
        AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
        // The price is that of the whole party with the newcomer. If he needs 20 and the two
        // members 10 and 15, HasStaminaFor is asked about 45, and he joins only if it agrees.
        int cost = EnergyFor(resident, options_);
        for (const Entity* member : party) cost += EnergyFor(*member, options_);
        if (HasStaminaFor(cost)) party.push_back(&resident);
    }
    void ChooseForHim() {
        AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
        *options_.members = ChooseParty(residents_, options_);
        // An empty list ends quietly here, since OnDraw already says that nobody matches. It also
        // makes the front() below valid.
        if (!options_.members->empty() || residents_.empty()) return;
        // Those who can go come first in the list.
        if (!CanSelectResident(options_, *residents_.front()))
            return Tell(Language::LT("今は、だれも行けません"));
        // Reached when at least the first resident could go and yet nobody was chosen, which
        // leaves the stamina as the reason to name.
        Toast::Add(Language::LT("<0>が足りません", "<pic=stamina>"), AppData::ColorRed);
    }
    // Nobody else works in the shop of somebody who is away or has a post.
    static void TellWhatRests(const Entity& owner) {
        // There may be no house data, hence the null test. The notice appears only if the house
        // can craft and this resident is its owner; others leave no shop idle.
        const HouseData* house = owner.resident().houseData();
        if (house && house->Check(HouseData::FLAG_CRAFTABLE) && LandSystem::IsHouseowner(&owner))
            Tell(Language::LT("その間、<0>では何も作りません", Language::LT(house->name)));
    }
    static void Tell(const std::string& text) {
        // Earlier toasts are cleared so that repeated refusals replace one another instead of
        // queuing up.
        Toast::Clear();
        Toast::Add(text, Toast::COLOR_AQUA);
    }
    // Takes the place of the window title while a conquest is planned. It shows the places still
    // free, so with a limit of 4 and one member the title ends in 3. options_.conquest must be set
    // in these modes.
    void DrawPartyCaption(Graphics& g) const {
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(fmt::format("{}  {}", Title(), Language::LT("あと<0>人", FreePlaces())),
                         80, 57, kTitleEdge, Graphics::ANCHOR_CENTER);
        DrawStaminaBox(g, fmt::to_string(AppData::GetStamina()), 146, 53, 76, 17,
                       AppData::Rgb(0x98, 0x6C, 0x3A), AppData::Rgb(0x5D, 0x41, 0x21));
        DrawUnderCaption(g, Language::LT("討伐ﾒﾝﾊﾞｰを最大<0>人<br>選んで下さい",
                                         options_.conquest->maxMembersNum));
    }

    // ---- Explorers

    bool IsAboutExplorers() const { return options_.mode == RESIDENT_LIST_MODE_EXPLORER_SELECT; }
    // With a dispatch given, the explorer mode only lists who is at that one place. Without it the
    // player picks whom to send, and the label for calling everybody home is offered.
    bool SendsOut() const { return IsAboutExplorers() && !options_.dispatch; }

    void SendOut(Entity& resident) {
        // The world is taken into a local reference before PopAllSubForms, so the call to
        // SetExplorer afterwards does not go through a member of the closed form.
        World& world = *world_;
        // Somebody still at home leads to the choice of an area on the map, with all forms closed.
        // Somebody already on the way leads to a question about changing the dispatch.
        if (!resident.human().Check(HumanComponent::FLAG_DISPATCH)) {
            TellWhatRests(resident);
            AppData::PopAllSubForms();
            return world.system<DispatchAreaSelectSystem>().SetExplorer(resident, false);
        }
        // The answer may alter who is dispatched, so the rows are looked up again when the awaited
        // form is done.
        Await(DispatchSystem::AskWhatToChange(
                  resident,
                  {.title = "確認",
                   .softLabelLeft = AppData::SOFT_FOCUS,
                   .onSoftLabelLeft = [&resident] { CursorRenderSystem::Follow(resident); }}),
              [this](SubForm&) { Refresh(); });
    }
    // Removes people from the list who were called home in the meantime.
    void RenewDispatch() {
        Dispatch& shown = *options_.dispatch;
        // The place is identified by xi and yi. If there is no dispatch at that spot any more, the
        // search gives null and the explorer list becomes empty, not stale.
        const Dispatch* now = world_->system<DispatchSystem>().SearchDispatch(shown.xi, shown.yi);
        shown.explorers = now ? now->explorers : Entities();
    }
    void AskToCallAll() {
        // Works on a copy, so the filter does not disturb the rows on screen. IsAlive is tested
        // before human() is read, because residents_ may still point to somebody who has gone
        // since the last Refresh.
        Entities away = residents_;
        std::erase_if(away, [](const Entity* e) {
            return !game::IsAlive(e) || !e->human().Check(HumanComponent::FLAG_DISPATCH);
        });
        if (away.empty()) return Toast::Add("派遣中の人はいません", Toast::COLOR_AQUA);
        Ask(
            "派遣中の人を全員帰還させます",
            [this, away] {
                // The captured copy is walked, not residents_, so the loop cannot be upset if the
                // list is refreshed while the question is open.
                for (Entity* resident : away)
                    world_->system<DispatchSystem>().CancelExplore(*resident);
                Pop();
            },
            {}, "戻る\t帰還する");
    }
    // Explorers of this town who stand about and can go on
    Entities Waiting() const {
        // Empty in all other modes, so the resume button and the shifted title that depend on it
        // appear only for explorers.
        if (!IsAboutExplorers()) return {};
        return world_->system<DispatchSystem>().SearchSuspendedExplorers(town());
    }
    void AskToResumeAll() {
        auto& dispatchs = world_->system<DispatchSystem>();
        Entities waiting = Waiting();
        if (waiting.empty()) return;
        // The cost is worked out from the same waiting list that is captured for PayAndResume. The
        // explorers named in the price are therefore the ones resumed, even if others stop while
        // the question is open.
        int cost = dispatchs.GetResumeCost(waiting);
        Ask(
            Language::LT("<0>の派遣を<br>全員再開します<br><pic=stamina> <1>/<2>",
                         town()->town().name, AppData::GetStamina(), cost),
            [&dispatchs, waiting] { dispatchs.PayAndResume(waiting); }, {},
            fmt::format("{}\t<po=lm><pic=stamina>{}&<po=rm><bo=fefefe>{}</bo>",
                        Language::LT("戻る"), Lib::NumToPic(cost, "num_m_02"),
                        Language::LT("再開")));
    }
    void DrawExplorerCaption(Graphics& g) const {
        if (!Waiting().empty())
            DrawButton(g, "全員再開", 23, 52, RESUME_ALL,
                       {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});
        // The caption below depends on the purpose: a count for the explorers at one place, or the
        // question of whom to send.
        DrawUnderCaption(g, options_.dispatch
                                ? Language::LT("現在<0>人が<br>ここに派遣されています",
                                               options_.dispatch->explorers.size())
                                : Language::LT("誰を派遣しましょう"));
    }

    std::string Title() const {
        // Indexed by the mode, so the order must match the enum of list modes. A new mode in the
        // middle needs its entry at the same position, even an empty one.
        constexpr std::string_view kTitles[RESIDENT_LIST_MODE_END] = {"",
                                                                      "土地を与える",
                                                                      "住民入替え",
                                                                      "派遣する住民",
                                                                      "担当者を選択",
                                                                      "討伐メンバー",
                                                                      "協力フレンド",
                                                                      "同居者を選択",
                                                                      "出場者を選択",
                                                                      "",
                                                                      "",
                                                                      "引越し候補"};
        if (PlansConquest()) return Language::LT(kTitles[options_.mode]);
        bool explorers = IsAboutExplorers();
        if (explorers && options_.dispatch) return Language::LT("現在地点に派遣中の住民");
        std::string title;
        // Joins the parts with two spaces and skips empty ones, so a mode without a name of its
        // own does not start the title with a gap.
        auto add = [&](std::string_view text) {
            if (!text.empty()) title += (title.empty() ? "" : "  ") + std::string(text);
        };
        add(Language::LT(kTitles[options_.mode]));
        // Counted by TownSystem for the town and not taken from residents_.size(), so the figure
        // need not equal the number of rows.
        int people = TownSystem::CountResidents(*world_, town());
        add(people == 1 ? Language::LT("1人") : Language::LT("<0>人", people));
        // page_ starts at zero, so the first of three pages reads 1/3. Explorers are shown without
        // a page number.
        if (!explorers) add(fmt::format("{}/{}", page_ + 1, int(ResidentRow::PAGES)));
        // Without a town there is no name to put in front. Otherwise the name shares the fixed
        // width with the parts gathered so far.
        if (!town() || explorers) return title;
        constexpr int kRoom = 196;  // between the arrows
        return NameInTitle(town()->town().name, "  " + title, kRoom);
    }

    // Picks the figure for a row by what matters in the mode. Only the conquest modes can yield
    // ENERGY, which is also the condition under which OnDraw computes a cost for the row.
    ResidentRow::Figure FigureOf(Entity& resident) const {
        switch (options_.mode) {
            case RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT:
            case RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND:
                return CanSelectResident(options_, resident) ? ResidentRow::ENERGY
                                                             : ResidentRow::CANNOT_GO;
            case RESIDENT_LIST_MODE_EXPLORER_SELECT:
                return ResidentRow::JOURNEYS;
            case RESIDENT_LIST_MODE_INHERRIT_SELECT:
                return ResidentRow::INHERITED;
            case RESIDENT_LIST_MODE_STAFF_SELECT:
                return IsLaboratory(options_.facility) && ResearchSystem::StudiesAtHome(resident)
                           ? ResidentRow::LIVES_AT_WORK
                           : ResidentRow::AVERAGE_LEVEL;
            default:
                return ResidentRow::AVERAGE_LEVEL;
        }
    }

    void DrawCaption(Graphics& g) const {
        // With a town switch the caption warns that members of different towns cannot be mixed,
        // which is why OnTown empties the party. Otherwise it names the largest party allowed.
        if (options_.mode == RESIDENT_LIST_MODE_PVP_SELECT)
            DrawUnderCaption(g, options_.townSwitch
                                    ? Language::LT("異なる街のﾒﾝﾊﾞｰを選択する事は出来ません。")
                                    : Language::LT("出場ﾒﾝﾊﾞｰを最大<0>人<br>選んで下さい",
                                                   MostMembers(options_)));
        if (options_.mode == RESIDENT_LIST_MODE_RELOCATION_SELECT)
            DrawUnderCaption(g, "引越し予定者を<br>選んでください");
        if (options_.mode == RESIDENT_LIST_MODE_INHERRIT_SELECT)
            DrawAssistPopup(g, loopCounter_,
                            Language::LT("誰が受け継ぎますか<br>※1人<0>回のみ", 1));
    }

    void OnDraw(Graphics& g) override {
        // Waiting explorers bring a button to the left of the title. The window then gets an empty
        // title and the text is drawn by hand further right; a conquest draws its own in
        // DrawPartyCaption.
        bool hasButton = !Waiting().empty();  // beside the title
        DrawWindow(g, PlansConquest() || hasButton ? "" : Title());
        if (hasButton) {
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold(Title(), 155, 57, kTitleEdge, Graphics::ANCHOR_CENTER);
        }
        header_.Draw(g);
        if (PlansConquest())
            DrawPartyCaption(g);
        else if (options_.townSwitch && !IsAboutExplorers())
            DrawTurnArrows(g, 14, 226, 63, loopCounter_);
        if (IsAboutExplorers()) DrawExplorerCaption(g);
        DrawCaption(g);
        if (residents_.empty())
            DrawAssistFukidashi(g, "該当する住民がいません…", 40, 120, 164, 24, loopCounter_);
        list_.Draw(g, 9, 79, [&](int i, int x, int y) {
            Entity& resident = *residents_[i];
            // Entities can die between two calls of Refresh. Such a row is left blank, which keeps
            // the remaining rows at their index.
            if (!game::IsAlive(&resident)) return;
            // The same flag feeds two marks: away in the explorer mode and explores in the
            // conquest modes. Elsewhere neither is set. The veil uses the same test as OnSelect,
            // so a veiled row is one that will be refused.
            bool explores = resident.human().Check(HumanComponent::FLAG_DISPATCH);
            ResidentRow::Figure figure = FigureOf(resident);
            DrawResidentListBox(
                g, x, y, resident,
                {.page = page_,
                 .figure = figure,
                 .energy = figure == ResidentRow::ENERGY ? EnergyFor(resident, options_) : 0,
                 .frame = loopCounter_,
                 .chosen = IsMember(resident),
                 .away = explores && IsAboutExplorers(),
                 .explores = explores && PlansConquest(),
                 .veiled = !CanSelectResident(options_, resident)});
        });
    }

    // The const protects the options themselves, not what they point to: the members and the
    // dispatch are still changed through them.
    const ResidentListOptions options_;
    // Row i of list_ stands for residents_[i]. The pointers may outlive the residents, so check
    // IsAlive before reading one outside a fresh Refresh.
    Entities residents_;
    int page_ = ResidentRow::NAME_JOB;
    // Stays null unless a resident was accepted in the staff mode; the other modes act at once and
    // leave it alone.
    Entity* chosen_ = nullptr;
    TownHeader header_{
        *this, {.shown = options_.townSwitch && options_.mode != RESIDENT_LIST_MODE_LODGER_SELECT}};
    ScreenList list_{*this,
                     {.cellW = ResidentRow::kWidth, .cellH = ResidentRow::kHeight, .gapY = 1}};
};

}  // namespace

SubFormRef CreateResidentList(ResidentListOptions options) {
    return std::make_shared<ResidentList>(std::move(options));
}

// ResidentList is local to this source, so callers holding a plain SubForm get the choice through
// here. Null means that the form is of another type or that it closed without a choice.
Entity* GetChosenResident(const SubForm& residentList) {
    auto* list = dynamic_cast<const ResidentList*>(&residentList);
    return list ? list->chosen() : nullptr;
}

}  // namespace game
