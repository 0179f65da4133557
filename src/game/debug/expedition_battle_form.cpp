/*
 * Runs a side-view fight in a world of its own while the main world stands still. Init builds that
 * world, the job list and an offscreen picture. Update then steps the world, Render paints its
 * sorted objects into the picture, and Draw puts the picture on the screen at half size, with the
 * job strip below. Jobs reach the battle system by key through Update or by touch through
 * OnTouchEvent. Finish has to undo what Init set globally: the viewer, the sort list, the world
 * pointer and the pause of the main world.
 */
#include "game/debug/expedition_battle_form.h"

#include "game/combat/expedition_battle_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/form_ids.h"
#include "game/common/resource_sets.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/debug/debug_form.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/systems.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/cell_culling_system.h"
#include "game/view/draw_list.h"
#include "game/view/game_view.h"
#include "game/view/lighting_system.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/offscreen.h"
#include "io/record_store.h"

namespace game {
namespace {

// kGround counts game units, which are half as large on the screen, so the ground line lies about
// 12 screen units above the job strip.
constexpr int kJobs = ExpeditionBattleSystem::JOB_LIST_HEIGHT, kGround = 25;
constexpr int kMeadow = 0, kSceneryHeight = 240;  // at twice its size

}  // namespace

ExpeditionBattleForm::ExpeditionBattleForm() : MyFormBase(AppData::FORMID_EXPEDITION_BATTLE) {}

// With SCALE at 50 the game area has twice as many units as the view: a view 240 wide gives 480.
// Positions in the world and in the offscreen picture use these units, while Draw and the job list
// use those of the view.
int ExpeditionBattleForm::GetGameWidth() const { return view_->GetGameWidth() * 100 / SCALE; }
int ExpeditionBattleForm::GetGameHeight() const {
    return (view_->GetGameHeight() - kJobs) * 100 / SCALE;
}

bool ExpeditionBattleForm::Init() {
    MyFormBase::Init();
    SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_NONE);
    scenery_.Load(RecordStore::ReadRecord(1, AppData::RSRES_EXPEDITION));
    AppData::SetViewer(this);
    world_ = std::make_shared<World>("ExpeditionBattle");
    Worlds::Instance().ExpeditionBattle = world_;
    // The fight needs no real terrain, so the map is a single cell.
    world_->CreateMap({.width = 1, .height = 1, .sizeW = 1, .sizeH = 1, .stepX = 1, .stepZ = 1});
    Systems::CreateSystems(*world_);
    world_->Init();
    world_->system<CellCullingSystem>().AutoFill = false;
    world_->system<RenderSystem>().offsetY = GetGameHeight() - kGround;
    // A borrowed pointer into world_, to be used only while that world still has its systems.
    battle_ = &world_->system<ExpeditionBattleSystem>();
    // The list is 6 narrower than the view because Draw places it at x = 3, which leaves 3 free on
    // either side. The number of jobs is read once, here.
    jobs_ = std::make_unique<ScrollList>(
        ScrollList::Grid{
            .cellW = 38, .cellH = 38, .gapX = 1, .rows = 1, .width = view_->GetGameWidth() - 6},
        int(battle_->Jobs().size()));
    // Both callbacks hold this form, and Render also uses world_, so Finish drops the picture
    // before it destroys the world. The picture is one unit larger each way than the part that
    // Draw copies.
    offscreen_ =
        Offscreen::CreateOffscreen([this](Graphics& g, Offscreen& o) { return Render(g, o); }, {},
                                   [this] {
                                       return Offscreen::Layout{.width = GetGameWidth() + 1,
                                                                .height = GetGameHeight() + 1,
                                                                .format = Image::Format::ARGB32};
                                   });
    Worlds::Instance().Main.Active = false;
    return true;
}

bool ExpeditionBattleForm::Finish() {
    offscreen_ = nullptr;
    AppData::SetViewer(nullptr);
    AppData::ClearZSortObjects();
    Worlds::Instance().ExpeditionBattle = nullptr;
    world_->Destroy();
    Worlds::Instance().Main.Active = true;
    return true;
}

bool ExpeditionBattleForm::Update() {
    MyFormBase::Update();
    AppData::PlayBgm(AppData::RESSOUND_SND_BGM_BATTLE);
    // Asking to leave ends the update at once, so neither the list nor the world advances in it.
    if (canvas_->CheckKeyPulse(KEY_USER1)) return AskToLeave(), true;
    jobs_->Update();
    if (auto job = jobs_->chosen(); job && canvas_->CheckKeyPulse(KEY_SELECT))
        battle_->OnPushJobButton(*job);
    // Render draws from this list. It is emptied once per update, before the steps, so that
    // objects of the last update don't stay in it.
    AppData::ClearZSortObjects();
    int count = DebugForm::CountUpdates(1);
    // The top form is checked before each step, so when a step opens another form, the steps still
    // due are dropped. LateUpdate runs once afterwards, even if there was no step.
    for (int i = 0; i < count && AppData::IsTopForm(this); i++) {
        UpdateImageAnimations();
        world_->Update(i);
    }
    world_->LateUpdate();
    return true;
}

// The labels are separated by a tab and numbered from 0, so button 1 is the one that leaves;
// cancelling changes nothing.
void ExpeditionBattleForm::AskToLeave() {
    Push(
        MakeDialog("※DEBUG<br>メインワールドへ帰りますか?", "キャンセル\t帰る", [this](int button) {
            if (button == 1) Pop();
        }));
}

// A touch that opens a job sends it straight away, without the select key that Update waits for.
// The result is true just for touches outside the list.
bool ExpeditionBattleForm::OnTouchEvent(const TouchEvent& e) {
    ScrollList::Touch touch = jobs_->OnTouch(e);
    if (touch == ScrollList::Touch::Opened) battle_->OnPushJobButton(*jobs_->chosen());
    return touch == ScrollList::Touch::Elsewhere;
}

void ExpeditionBattleForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    int width = view_->GetGameWidth(), height = view_->GetGameHeight() - kJobs;
    // Touching the fight acts as KEY_USER1, which Update answers with the question about leaving.
    // The lowest 40 units of the fight are left out of that area.
    if (AppData::IsTopForm(this))
        GameView::AddTouch(g, ID_KEYCLICK, 0, 0, width, height - 40, KEYID_USER1);
    g.BeginGLRender(true);
    g.DrawScaledImage(offscreen_->GetImage(), 0, 0, width, height, 0, 0, GetGameWidth(),
                      GetGameHeight());
    // This part of the world goes directly onto the screen over the scaled picture, and only while
    // no other form covers this one.
    if (AppData::IsTopForm(this)) world_->Draw(g);
    g.EndGLRender(false);
    g.FillRect(0, height, width, kJobs, AppData::Rgb(84, 70, 68));
    jobs_->Draw(g, 3, height + 3,
                [&](int job, int x, int y) { battle_->DrawJobListElement(g, job, x, y); });
    // When all jobs fit into the row there is nothing to scroll to, so the arrows are left out.
    if (jobs_->GetCount() <= jobs_->GetWidth()) return;
    for (bool right : {false, true})
        Sprites().DrawSeb(g, right ? width - 9 : 9, height + 21, RESCOM_SEB_ARROWS_LIST, update_,
                          right);
}

bool ExpeditionBattleForm::Render(Graphics& g, Offscreen& offscreen) {
    // An inactive form keeps the picture it already has; an empty picture is painted in any case,
    // so that there is something to show.
    if (!offscreen.IsEmpty() && !Active()) return false;
    g.SetClipEnable(false);
    g.FillRect(0, 0, GetGameWidth(), GetGameHeight(), AppData::Rgb(204, 241, 219));
    // Each piece of scenery covers 480 units, so an area 480 wide needs one piece and a wider one
    // gets another at x = 480. The pieces stand on the lower edge.
    for (int x = 0; x < GetGameWidth(); x += 2 * kSceneryHeight)
        DrawSprite(g, scenery_, kMeadow, x, GetGameHeight() - kSceneryHeight,
                   {.frame = 0, .scale = 200});
    AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_STATIC);
    AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
    // One layer above the highest in use, so that the glow and the world's dynamic drawing cover
    // the sorted objects, whatever their depth.
    g.GetMeshManager().SetDepthLayer(AppData::GetMaxDepthLayer() + 1);
    LightingSystem::DrawGlow(g);
    world_->DynamicDraw(g);
    return true;
}

}  // namespace game
