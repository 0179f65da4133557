/*
 * Builds both teams of a battle inside a separate world, then runs and paints that world until the
 * battle ends. The static creators fill the world with clones and put the teams into members_, own
 * team first. Init starts the world and hands the teams to BattleSystem, which gets a callback
 * that pops the form. Update steps the world, Render paints the ground and the shared draw list
 * into an offscreen picture, and Draw copies that picture into the middle of the view. Finish
 * resets what Init has set outside the form, such as the viewer and the realm's Active flag.
 */
#include "game/program/battle_form.h"

#include <algorithm>

#include "game/ai/character_factories.h"
#include "game/combat/conquest.h"
#include "game/combat/fighter_system.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/form_ids.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/area_data.h"
#include "game/data/define.h"
#include "game/data/param.h"
#include "game/debug/debug_form.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_form.h"
#include "game/program/game_save.h"
#include "game/program/systems.h"
#include "game/town/visitor_system.h"
#include "game/view/camera_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/draw_list.h"
#include "game/view/game_view.h"
#include "game/view/glide.h"
#include "game/view/lighting_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/mesh_manager.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "host/host.h"

namespace game {
namespace {

// Edge of a map cell. CreateWorld lays out the map with it and LookAtField turns rows into
// distances with it, so the two have to agree.
constexpr int kCell = 24;

World& Realm() { return Worlds::Instance().Main; }

// Copies a fighter. The copy knows the original. It gets at least 1 HP, because fighters without HP
// cannot be a target.
Entity* StandIn(World& world, const Entity& origin) {
    Entity& copy = origin.Clone(world, false);
    if (copy.hasAI()) copy.ai().phase = 0;  // the original may be in a cave, out of reach for soup
    if (Param::GetValue(&copy, Param::HP) < 1) Param::SetValue(&copy, Param::HP, 1);
    Remember(copy, BKL::BATTLE_ORIGIN_ENTITY_ID, origin);
    return &copy;
}

// The list ends up in the order members, friends, monsters, guests. With members A and B, monster
// M, friends F and G and guest V it becomes A, B, F, G, M, V.
void AddOwnTeam(World& world, const BossConquest& conquest, TeamMember& own) {
    Entities members = conquest.Members();
    // The leader is a second clone of the last member, apart from the one that StandIns puts into
    // Entities.
    if (!members.empty()) own.Leader = &members.back()->Clone(world, true);
    own.Entities = BattleForm::StandIns(world, members);
    auto monsters = own.Entities.begin() + std::ptrdiff_t(members.size());
    // An insertion may invalidate iterators, so the position is taken from its result each time.
    // Stepping past the new entry keeps the friends in their order.
    for (const Entity* helper : conquest.Friends())
        monsters = std::next(own.Entities.insert(monsters, &helper->Clone(world, false)));
    for (const Entity* guest :
         Realm().system<VisitorSystem>().SearchStayingAdventurers(conquest.town()))
        own.Entities.push_back(StandIn(world, *guest));
}

// Followers are created from their data ids at the level of the conquest, and an id that yields no
// monster is skipped. The boss comes last. Unlike the own leader, he is one and the same entity in
// Leader and in Entities.
void AddOpponents(World& world, const BossConquest& conquest, TeamMember& opponents) {
    for (int id : conquest.followerDataIds)
        if (Entity* follower = world.CreateEnemyMonster({.id = id,
                                                         .at = Location{},
                                                         .rank = conquest.level,
                                                         .level = conquest.level,
                                                         .maxLevel = Define::MAX_MONSTER_LEVEL},
                                                        nullptr, {}))
            opponents.Entities.push_back(follower);
    if (const Entity* boss = conquest.boss()) {
        opponents.Leader = &boss->Clone(world, false);
        opponents.Entities.push_back(opponents.Leader);
    }
}

}  // namespace

// Creates the map and the systems, but leaves World::Init to BattleForm::Init. In between, the
// teams are cloned into this world.
std::shared_ptr<World> BattleForm::CreateWorld() {
    auto world = std::make_shared<World>("Battle");
    world->CreateMap({.width = 8,
                      .height = 16,
                      .sizeW = 2 * kCell,
                      .sizeH = kCell,
                      .stepX = kCell,
                      .stepZ = kCell,
                      .areaWidth = 16,
                      .areaHeight = 16});
    Systems::CreateSystems(*world);
    return world;
}

// Two passes keep all members ahead of all monsters, with one copy for each member. AddOwnTeam
// relies on this when it takes members.size() as the position of the first monster.
Entities BattleForm::StandIns(World& world, const Entities& members) {
    Entities copies;
    for (const Entity* member : members) copies.push_back(StandIn(world, *member));
    for (const Entity* member : members)
        for (const Entity* monster : MonsterSystem::SearchAllyMonstersInHouse(*member))
            copies.push_back(StandIn(world, *monster));
    return copies;
}

BattleForm::BattleForm(std::shared_ptr<World> world, BattleSystem::Kind kind)
    : MyFormBase(AppData::FORMID_BATTLE), world_(std::move(world)), kind_(kind) {}

Ref<BattleForm> BattleForm::CreateBossBattle(std::shared_ptr<BossConquest> conquest,
                                             bool guerrilla) {
    auto form = std::make_shared<BattleForm>(
        CreateWorld(), guerrilla ? BattleSystem::Kind::Guerrilla : BattleSystem::Kind::Boss);
    auto& [own, opponents] = form->members_;
    AddOwnTeam(*form->world_, *conquest, own);
    AddOpponents(*form->world_, *conquest, opponents);
    // Here the own team starts with full HP and MP, whatever the originals have left. It covers
    // the monsters, friends and guests in the list, too.
    if (guerrilla)
        for (Entity* e : own.Entities) Param::Full(e, Param::HP), Param::Full(e, Param::MP);
    // Moved last, because both teams above are still read from the conquest.
    form->conquest_ = std::move(conquest);
    return form;
}

// Leaves conquest_ null, so code that reads it has to check kind_ first, as Background does.
Ref<BattleForm> BattleForm::CreatePvPBattle(std::shared_ptr<World> world, TeamMember own,
                                            TeamMember opponents) {
    auto form = std::make_shared<BattleForm>(std::move(world), BattleSystem::Kind::PvP);
    form->members_[0] = std::move(own), form->members_[1] = std::move(opponents);
    return form;
}

bool BattleForm::Init() {
    MyFormBase::Init();
    AppData::LoadResource(AppData::RSRES_BATTLE);
    Worlds::Instance().Battle = world_;
    AppData::SetViewer(this);
    world_->Init();
    world_->system<CellCullingSystem>().AutoFill = false;
    // Start comes after World::Init. The members were put into this world before the form was
    // initialized.
    world_->system<BattleSystem>().Start(members_[0], members_[1], conquest_, kind_,
                                         [this] { Pop(); });
    offscreen_ = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen& o) { return Render(g, o); }, {},
        [this] {
            return Offscreen::Layout{
                .width = GetGameWidth() + 1, .height = HEIGHT + 1, .format = Image::Format::ARGB32};
        });
    Realm().Active = false;
    return true;
}

// The back key continues after the result. During a fight it asks whether to leave the game.
bool BattleForm::ProcessBackKey() {
    if (!AppData::IsTopForm(this) ||
        world_->system<BattleSystem>().state() != BattleSystem::STATE_ENDING)
        return MyFormBase::ProcessBackKey();
    canvas_->KeyClick(KEY_SELECT);
    return true;
}

// Takes things down before what they depend on: the fight is broken off while its world exists,
// and the offscreen picture goes before the resources and the world that Render reads.
bool BattleForm::Finish() {
    world_->system<BattleSystem>().BreakOff();
    offscreen_ = nullptr;
    AppData::SetRecourceManager(AppData::RSRES_BATTLE, nullptr);
    AppData::SetViewer(nullptr);
    AppData::ClearZSortObjects();
    Worlds::Instance().Battle = nullptr;
    // A leader that is still a draft has to be discarded before Destroy, while its world is there.
    if (Entity* leader = members_[0].Leader; leader && leader->isDraft()) leader->Discard();
    world_->Destroy();
    Realm().Active = true;
    if (const auto& town = AppData::Get().frmGame_) town->SetBlur(false);
    return true;
}

// Moves the camera so that the middle of the front is in the middle of the strip.
void BattleForm::LookAtField() {
    constexpr int kFieldMiddle = 40, kAbove = 69, kFirstFront = 3;
    // At row offset 3 nothing is added. At 5, down is 48, so x moves by -48 and y by 24: one row
    // counts half as much in height as in width.
    int down = (world_->system<FighterSystem>().GetRowOffset() - kFirstFront) * kCell;
    world_->system<CameraSystem>().SetCameraPosition(-down - kFieldMiddle - GetGameWidth() / 2,
                                                     down / 2 - kAbove);
}

bool BattleForm::Update() {
    constexpr int kBlurred = 4;
    MyFormBase::Update();
    if (DebugForm::IsAsked()) return Push(std::make_shared<DebugForm>(*world_)), true;
    AppData::PlayBgm(AppData::RESSOUND_SND_BGM_BATTLE);
    // Updates 0 to 3 may blur the town behind, update 4 switches the blur off, and later ones
    // leave it alone. Render sets the counter back to 0 to get the blur once more.
    if (const auto& town = AppData::Get().frmGame_; town && updates_ <= kBlurred)
        town->SetBlur(updates_ < kBlurred && AppData::IsPriorityDrawing());
    updates_++;
    LookAtField();
    Glide::BeginStep(*world_);
    AppData::ClearZSortObjects();
    int count = DebugForm::CountUpdates(AppData::Saved(AppData::SYSSAVEI_GAME_SPEED) == 1 ? 3 : 1);
    // A game speed of 1 asks for three steps in one update. The loop checks the top form before
    // each step, so the fight stops at once when a step opens or closes a form.
    for (int i = 0; i < count && AppData::IsTopForm(this); i++) {
        UpdateImageAnimations();
        world_->Update(i);
    }
    // Compares with the state noted by BeginStep, so it covers all steps of this update together.
    // Render and Moves use the result.
    anyoneMoves_ = Glide::AnyoneMoved(*world_);
    world_->LateUpdate();
    return true;
}

bool BattleForm::Moves() { return AppData::IsTopForm(this) && anyoneMoves_; }

// The world gets the event in either case; the result is false just for the component ID_BUTTON.
bool BattleForm::OnTouchEvent(const TouchEvent& e) {
    world_->Send(EventType::TouchEvent, e);
    return e.component->id != ID_BUTTON;
}

void BattleForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    if (!AppData::IsTopForm(this)) return;
    // Centers the strip: in a view 320 high it starts at (320 - 196) / 2 = 62.
    int width = GetGameWidth(), y = (view_->GetGameHeight() - HEIGHT) / 2;
    g.BeginGLRender(true);
    g.DrawScaledImage(offscreen_->GetImage(), 0, y, width, HEIGHT, 0, 0, width, HEIGHT);
    world_->Draw(g);
    g.EndGLRender(false);
}

// The background in the set battle: one for each terrain, then those of the arena and of the
// special caves.
int BattleForm::Background() const {
    constexpr int kArena = 99, kGuerrilla = 100;
    // The kind is checked before conquest_ is used, since a PvP battle has none. Terrains count
    // from 1 and pictures from 0, and a conquest without an area gets picture 0.
    if (kind_ == BattleSystem::Kind::Guerrilla) return kGuerrilla;
    if (kind_ == BattleSystem::Kind::PvP) return kArena;
    const AreaData* area = conquest_->area();
    return area ? area->terrain - 1 : 0;
}

// The picture is repeated on both sides, mirrored each time, so it fits any width.
void BattleForm::DrawGround(Graphics& g) const {
    constexpr int kWidth = 1024;
    // At width 1400, left is 188 and beside is 1, so three pictures start at -836, 188 and 1212.
    // At width 800, left is negative and one picture is enough.
    int left = (GetGameWidth() - kWidth) / 2, beside = (std::max(left, 0) + kWidth - 1) / kWidth;
    for (int i = -beside; i <= beside; i++)
        DrawSprite(g, Sprites(AppData::RSRES_BATTLE), 0, left + i * kWidth, 0,
                   {.frame = 0, .picture = Background(), .flip = i % 2 != 0});
}

bool BattleForm::Render(Graphics& g, Offscreen& offscreen) {
    // Returning early keeps the last picture while the form is inactive. An empty offscreen has to
    // be painted in any case.
    if (!offscreen.IsEmpty() && !Active()) return false;
    Glide::Painting glide(AppData::IsTopForm(this) ? Host::Get().StepPart() : 1);
    // If the size of the window has changed, the town behind was drawn again, too. It is not
    // blurred any more, and it used the same draw list.
    bool resized = offscreen.IsEmpty();
    if (resized) updates_ = 0;
    // The list is cleared first, or LateUpdate would add to the old entries. If nobody moves, the
    // list from Update is painted again.
    if (anyoneMoves_ || resized) AppData::ClearZSortObjects(), world_->LateUpdate();
    g.SetClipEnable(false);
    DrawGround(g);
    AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_STATIC);
    AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
    // One layer above the highest in the list, so the glow lies over the sorted objects.
    g.GetMeshManager().SetDepthLayer(AppData::GetMaxDepthLayer() + 1);
    LightingSystem::DrawGlow(g);
    world_->DynamicDraw(g);
    return true;
}

}  // namespace game
