#include "game/combat/conquest.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/data/house_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/stamina_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/soft_labels.h"
#include "game/main/sound.h"
#include "game/map/land_place_system.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/assistant.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/resident_row.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/status.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/library_texts.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The people of the current town: to look at them, or to choose somebody for a home or a post.
class ResidentList final : public SubForm {
  public:
    explicit ResidentList(ResidentListOptions options)
        : SubForm(TYPE_RESIDENT_LIST), options_(std::move(options)) {}

    Entity* chosen() const { return chosen_; }

  private:
    enum Button { PREVIOUS, NEXT, RESUME_ALL };

    void OnInit() override {
        if (SendsOut()) SetSoftLabel(AppData::SOFT_ALL_RETURN, AppData::SOFT_MODORU);
        if (ChoosesParty()) SetSoftLabel(AppData::SOFT_OMAKASE, AppData::SOFT_KETTEI);
        Refresh();
    }
    void OnTown() override {
        if (ChoosesParty()) options_.members->clear();
        Refresh();
    }
    Entity* town() const { return world_->system<TownSystem>().currentTown(); }
    void Refresh() {
        residents_ = FindResidents(*world_, town(), options_);
        list_.Show(int(residents_.size()));
    }

    void OnUpdate() override {
        if (ChoosesParty()) return;
        if (canvas_->CheckKeyRepeat(KEY_RIGHT)) Turn(1);
        if (canvas_->CheckKeyRepeat(KEY_LEFT)) Turn(-1);
    }
    void OnButton(int button) override {
        if (button == RESUME_ALL)
            AskToResumeAll();
        else
            Turn(button == NEXT ? 1 : -1);
    }
    void OnLabel() override {
        if (SendsOut()) AskToCallAll();
        if (ChoosesParty()) ChooseForHim();
    }
    void Turn(int step) { page_ = (page_ + step + ResidentRow::PAGES) % ResidentRow::PAGES; }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index || !CanSelectResident(options_, *residents_[*index])) return;
        Entity& resident = *residents_[*index];
        switch (options_.mode) {
            case RESIDENT_LIST_MODE_NORMAL:
                Push(CreateResidentProfile(&resident));
                break;
            case RESIDENT_LIST_MODE_LAND_GIVE:
                Push(CreateLandSetting(&resident, options_.land));
                break;
            case RESIDENT_LIST_MODE_RESIDENTS_SWAP:
                LandPlaceSystem::SwapResidents(*world_, options_.land, &resident);
                AppData::PopAllSubForms();
                break;
            case RESIDENT_LIST_MODE_EXPLORER_SELECT:
                SendOut(resident);
                break;
            case RESIDENT_LIST_MODE_STAFF_SELECT:
                chosen_ = &resident;
                Pop();
                break;
            case RESIDENT_LIST_MODE_LODGER_SELECT:
                options_.facility->facility().AssignStaff(&resident);
                LandPlaceSystem::AddLodger(options_.land, &resident);
                Pop();
                break;
            case RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT:
            case RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND:
                Toggle(resident);
                break;
            default:
                break;
        }
    }

    // ---- A party, in the order in which they were chosen

    bool ChoosesParty() const {
        return options_.mode == RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT ||
               options_.mode == RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND;
    }
    bool IsMember(const Entity& resident) const {
        return ChoosesParty() && std::ranges::count(*options_.members, &resident) > 0;
    }
    int FreePlaces() const {
        return std::max(options_.conquest->maxMembersNum - int(options_.members->size()), 0);
    }
    void Toggle(Entity& resident) {
        auto& party = *options_.members;
        if (std::erase(party, &resident) > 0) return;
        if (FreePlaces() == 0) return Tell(Language::LT("最大人数に達しています"));
        AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
        int cost = options_.conquest->CostOf(resident);
        for (const Entity* member : party) cost += options_.conquest->CostOf(*member);
        if (AppData::CheckStamina(cost))
            party.push_back(&resident);
        else if (AppData::GetStamina() >= AppData::GetMaxStamina())
            Tell(Language::LT("<0>が不足しています", "<pic=stamina>"));
        else
            Push(
                MakeStaminaRecoverDialog(Language::LT("<0>が不足しています。<br>最大まで回復します",
                                                      Language::LT(Param::Names[Param::Stamina])),
                                         world_->system<StaminaSystem>().CalcRecoverCost()));
    }
    void ChooseForHim() {
        AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
        *options_.members = ChooseParty(residents_, options_);
        if (options_.members->empty() && !residents_.empty())
            Toast::Add(Language::LT("<0>が足りません", "<pic=stamina>"), AppData::ColorRed);
    }
    static void Tell(const std::string& text) {
        Toast::Clear();
        Toast::Add(text, Toast::COLOR_AQUA);
    }
    void DrawPartyCaption(Graphics& g) const {
        constexpr int32_t kBrown = AppData::Rgb(0x51, 0x2D, 0x1B);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(fmt::format("{}  {}", Title(), Language::LT("あと<0>人", FreePlaces())),
                         80, 57, kBrown, Graphics::ANCHOR_CENTER);
        DrawStaminaBox(g, fmt::to_string(AppData::GetStamina()), 161, 52, 78, 22,
                       AppData::Rgb(0x98, 0x6C, 0x3A), AppData::Rgb(0x5D, 0x41, 0x21));
        DrawUnderCaption(g, Language::LT("討伐ﾒﾝﾊﾞｰを最大<0>人<br>選んで下さい",
                                         options_.conquest->maxMembersNum));
    }

    // ---- Explorers

    bool IsAboutExplorers() const { return options_.mode == RESIDENT_LIST_MODE_EXPLORER_SELECT; }
    bool SendsOut() const { return IsAboutExplorers() && !options_.dispatch; }

    void SendOut(Entity& resident) {
        World& world = *world_;
        if (!resident.human().Check(HumanComponent::FLAG_DISPATCH)) {
            AppData::PopAllSubForms();
            return world.system<DispatchAreaSelectSystem>().Choose(resident, false);
        }
        auto follow = [&world, &resident] {
            AppData::PopAllSubForms();
            world.system<CursorRenderSystem>().StartCatch(resident);
        };
        Await(DispatchSystem::AskWhatToChange(resident, {.title = "確認",
                                                         .softLabelLeft = AppData::SOFT_FOCUS,
                                                         .onSoftLabelLeft = follow}),
              [this](SubForm&) { Refresh(); });
    }
    void AskToCallAll() {
        Entities away = residents_;
        std::erase_if(away, [](const Entity* e) {
            return !game::IsAlive(e) || !e->human().Check(HumanComponent::FLAG_DISPATCH);
        });
        if (away.empty()) return;
        Ask(
            "派遣中の人を全員帰還させます",
            [this, away] {
                for (Entity* resident : away)
                    world_->system<DispatchSystem>().CancelExplore(*resident);
                Pop();
            },
            {}, "戻る\t帰還する");
    }
    void AskToResumeAll() {
        auto& dispatchs = world_->system<DispatchSystem>();
        Entities waiting = dispatchs.SearchSuspendedExplorers(town());
        if (waiting.empty()) return;
        int cost = dispatchs.GetResumeCost(waiting);
        Ask(
            Language::LT("<0>の派遣を<br>全員再開します<br><pic=stamina> <1>/<2>",
                         town()->town().name, AppData::GetStamina(), cost),
            [&dispatchs, waiting] { dispatchs.PayAndResume(waiting); }, {},
            fmt::format("{}\t<po=lm><pic=stamina>{}&<po=rm><bo=fefefe>{}</bo>",
                        Language::LT("戻る"), Lib::NumToPic(cost, "num_m_02"),
                        Language::LT("再開")));
    }
    void DrawExplorerCaption(Graphics& g) {
        if (!world_->system<DispatchSystem>().SearchSuspendedExplorers(town()).empty())
            DrawButton(g, "全員再開", 5, 52, RESUME_ALL,
                       {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});
        DrawUnderCaption(g, options_.dispatch
                                ? Language::LT("現在<0>人が<br>ここに派遣されています",
                                               options_.dispatch->explorers.size())
                                : Language::LT("誰を派遣しましょう"));
    }

    std::string Title() const {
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
        if (ChoosesParty()) return Language::LT(kTitles[options_.mode]);
        bool explorers = IsAboutExplorers();
        if (explorers && options_.dispatch) return Language::LT("現在地点に派遣中の住民");
        std::string title;
        auto add = [&](std::string_view text) {
            if (!text.empty()) title += (title.empty() ? "" : "  ") + std::string(text);
        };
        if (town() && !explorers) add(town()->town().name);
        add(Language::LT(kTitles[options_.mode]));
        add(Language::LT("<0>人", TownSystem::CountResidents(*world_, town())));
        if (!explorers) add(fmt::format("{}/{}", page_ + 1, int(ResidentRow::PAGES)));
        return title;
    }

    ResidentRow::Figure FigureOf(const Entity& resident) const {
        switch (options_.mode) {
            case RESIDENT_LIST_MODE_EXPLORER_SELECT:
                return ResidentRow::JOURNEYS;
            case RESIDENT_LIST_MODE_INHERRIT_SELECT:
                return ResidentRow::INHERITED;
            case RESIDENT_LIST_MODE_STAFF_SELECT: {
                const HouseData* house = resident.resident().houseData();
                return house && house->category == HouseData::CATEGORY_RESEARCH
                           ? ResidentRow::LIVES_AT_WORK
                           : ResidentRow::AVERAGE_LEVEL;
            }
            default:
                return ResidentRow::AVERAGE_LEVEL;
        }
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, ChoosesParty() ? "" : Title());
        header_.Draw(g);
        if (ChoosesParty()) {
            DrawPartyCaption(g);
        } else {
            DrawArrow(g, 14, 63, false, PREVIOUS, loopCounter_);
            DrawArrow(g, 226, 63, true, NEXT, loopCounter_);
        }
        if (IsAboutExplorers()) DrawExplorerCaption(g);
        if (residents_.empty())
            DrawAssistFukidashi(g, "該当する住民がいません…", 40, 120, 164, 24, loopCounter_);
        list_.Draw(g, 9, 79, [&](int i, int x, int y) {
            Entity& resident = *residents_[i];
            if (!game::IsAlive(&resident)) return;
            bool explores =
                IsAboutExplorers() && resident.human().Check(HumanComponent::FLAG_DISPATCH);
            DrawResidentListBox(g, x, y, resident,
                                {.page = page_,
                                 .figure = FigureOf(resident),
                                 .frame = loopCounter_,
                                 .chosen = IsMember(resident),
                                 .away = explores,
                                 .veiled = !CanSelectResident(options_, resident)});
        });
    }

    const ResidentListOptions options_;
    Entities residents_;
    int page_ = ResidentRow::NAME_JOB;
    Entity* chosen_ = nullptr;
    TownHeader header_{*this,
                       options_.townSwitch&& options_.mode != RESIDENT_LIST_MODE_LODGER_SELECT};
    ScreenList list_{*this,
                     {.cellW = ResidentRow::kWidth, .cellH = ResidentRow::kHeight, .gapY = 1}};
};

}  // namespace

SubFormRef CreateResidentList(ResidentListOptions options) {
    return std::make_shared<ResidentList>(std::move(options));
}

Entity* GetChosenResident(const SubForm& residentList) {
    auto* list = dynamic_cast<const ResidentList*>(&residentList);
    return list ? list->chosen() : nullptr;
}

}  // namespace game
