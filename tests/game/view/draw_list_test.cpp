/*
 * Fills the shared list of sorted objects, draws it through Graphics and examines the vertices
 * that the blind GPU has received. Some tests insert objects directly, others let the world or the
 * render system do it. The tests keep one order: the renderer is started before resources are
 * loaded, the list is cleared before each picture, and at the end the list, the resources and the
 * renderer are given up in turn.
 */
#include "game/view/draw_list.h"

#include <doctest/doctest.h>

#include <algorithm>

#include "base/cell_util.h"
#include "blind_gpu.h"
#include "game/ai/character_factories.h"
#include "game/combat/dispatch_system.h"
#include "game/common/resource_sets.h"
#include "game/data/map_chip_data.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components.h"
#include "game/fixture/realm.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/view/camera_system.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/renderer.h"

using namespace game;

TEST_CASE("an object is drawn the same way after any other object") {
    using AppData::ZSortObject;
    Realm realm;
    BlindGpu gpu;
    Renderer::Init(gpu);
    AppData::LoadResource(AppData::RSRES_COM);
    Graphics g;
    auto draw = [&](const std::vector<ZSortObject>& objects) {
        AppData::ClearZSortObjects();
        for (const ZSortObject& object : objects) AppData::InsertZSortObject(object);
        g.BeginPaint(240, 320);
        g.BeginGLRender(true);
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.EndGLRender(false);
        g.EndPaint();
        return gpu.vertices;
    };
    ZSortObject plain{
        .res = AppData::RSRES_COM, .seb = RESCOM_SEB_NUM_S_02, .x = 50, .y = 60, .depth = 9};
    constexpr size_t kQuad = 4;
    auto alone = draw({plain});
    REQUIRE(alone.size() >= kQuad);
    // Counting from the end finds the four vertices of the object, whatever was drawn before it.
    // The span points into `alone`, which therefore has to stay unchanged.
    std::span last = std::span(alone).last(kQuad);
    // Each function changes one aspect of the first object: transparency, colour, angle or size.
    // None of these settings may leak into the plain object that is drawn next.
    for (auto change : std::initializer_list<void (*)(ZSortObject&)>{
             [](ZSortObject& o) { o.alpha = 90; }, [](ZSortObject& o) { o.alpha = 1120; },
             [](ZSortObject& o) { o.alpha = 2120; }, [](ZSortObject& o) { o.color = 0x40FF0000; },
             [](ZSortObject& o) { o.angle = 30; }, [](ZSortObject& o) { o.w = o.h = 30; }}) {
        ZSortObject odd = plain;
        odd.depth = 1;
        change(odd);
        auto both = draw({odd, plain});
        REQUIRE(both.size() == alone.size() + kQuad);
        std::span two = std::span(both).last(2 * kQuad);
        // Without this check, a change that has no effect on the vertices would let the next check
        // pass without testing anything.
        CHECK_FALSE(std::ranges::equal(two.first(kQuad), last));
        CHECK(std::ranges::equal(two.last(kQuad), last));
    }
    AppData::ClearZSortObjects();
    AppData::ReleaseResources();
    Renderer::Shutdown();
}

TEST_CASE("a sorted draw list is drawn from back to front") {
    using AppData::ZSortObject;
    Realm realm;
    BlindGpu gpu;
    Renderer::Init(gpu);
    AppData::LoadResource(AppData::RSRES_COM);
    Graphics g;
    auto draw = [&](std::vector<ZSortObject> objects, bool sorted) {
        AppData::ClearZSortObjects();
        for (const ZSortObject& object : objects) AppData::InsertZSortObject(object);
        if (sorted) AppData::Zsort();
        g.BeginPaint(240, 320);  // without a section, objects are drawn in the order of the list
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.EndPaint();
        return gpu.vertices;
    };
    auto at = [](int x, int depth) {
        return ZSortObject{
            .res = AppData::RSRES_COM, .seb = RESCOM_SEB_NUM_S_02, .x = x, .y = 60, .depth = depth};
    };
    // Two objects share depth 2 to test ties. The list 90, 70, 50 has to become 50, 90, 70: lower
    // depths come first, and equal depths keep the order in which they were inserted.
    auto wanted = draw({at(50, 1), at(90, 2), at(70, 2)}, false);
    // Shows that the order is visible in the vertices at all; otherwise the comparison after
    // sorting would prove nothing.
    CHECK_FALSE(std::ranges::equal(draw({at(90, 2), at(70, 2), at(50, 1)}, false), wanted));
    CHECK(std::ranges::equal(draw({at(90, 2), at(70, 2), at(50, 1)}, true), wanted));
    AppData::ClearZSortObjects();
    AppData::ReleaseResources();
    Renderer::Shutdown();
}

// Between two updates the list of visible objects is made again without an update of the world.
TEST_CASE("flags and tents are also drawn between two updates") {
    Realm realm;
    BlindGpu gpu;
    Renderer::Init(gpu);
    for (int set : {AppData::RSRES_GAME, AppData::RSRES_BUILDING}) AppData::LoadResource(set);
    AppData::Get().frmGame_ = std::make_shared<GameForm>();
    constexpr Location kPlace{80, 80};
    Spot spot = kPlace;
    Pos at = AppData::ToScreenPos(realm.world, spot.x, 0, spot.z, false);
    // Moves the camera 100 to the left of the place and 100 above it, so that the place lies well
    // inside the picture of 240 by 320.
    realm.world.system<CameraSystem>().SetCameraPosition(at.x - 100, at.y - 100);
    Graphics g;
    // Only LateUpdate runs here, never Update, so whatever is missing from its list is missing
    // from the picture.
    auto drawn = [&] {
        AppData::ClearZSortObjects();
        realm.world.LateUpdate();
        g.BeginPaint(240, 320);
        g.BeginGLRender(true);
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.EndGLRender(false);
        g.EndPaint();
        return gpu.vertices.size();
    };
    // The first picture is not counted, so anything that happens only once cannot distort the
    // number for the bare land.
    drawn();
    size_t land = drawn();
    // The survey is entered by hand and has nothing but a place, so the additional vertices come
    // from its tent and not from a person.
    realm.world.system<SurveySystem>().runningSurveys().resize(1);
    realm.world.system<SurveySystem>().runningSurveys()[0].Location = {kPlace.x, kPlace.y};
    size_t withTent = drawn();
    CHECK(withTent > land);
    realm.world.system<DispatchSystem>().AddDispatch(kPlace.x, kPlace.y);
    // The tent is still there, so the flag has to add vertices to those of land and tent.
    CHECK(drawn() > withTent);
    AppData::ClearZSortObjects();
    AppData::Get().frmGame_ = nullptr;
    AppData::ReleaseResources();
    Renderer::Shutdown();
}

TEST_CASE("who crosses a lake is in the water up to the waist") {
    Realm realm;
    BlindGpu gpu;
    Renderer::Init(gpu);
    // Relies on the resource sets from RSRES_CHARA to RSRES_SHOES having consecutive numbers.
    for (int set = AppData::RSRES_CHARA; set <= AppData::RSRES_SHOES; set++)
        AppData::LoadResource(set);
    Graphics g;
    Entity& ruler = *realm.world.CreateHuman({.job = 0, .at = Location{}, .gender = 0});
    struct Extent {
        // Screen y grows downwards, so the top is the smallest offset and the bottom the largest.
        // Starting the bottom at -100 means that a result of 0 must come from a real vertex.
        float top = 0, bottom = -100;  // from the feet
    };
    auto extentOn = [&](int category) {
        for (Location at : CellUtil::GetRange(60, 60, 40, 40, Direction::DOWN)) {
            const Entity* chip = MapSystem::GetMapChip(realm.world, at.x, at.y, true);
            if (chip->mapChip().GetData().category != category) continue;
            Spot spot = at;
            // Position and cell are both written by hand, because no update of the world runs in
            // this test to bring them into line.
            ruler.position().Set(spot.x, 0, spot.z);
            ruler.cell().xi = at.x, ruler.cell().yi = at.y;
            break;
        }
        Pos place = AppData::ToScreenPos(&ruler, false);
        realm.world.system<CameraSystem>().SetCameraPosition(place.x - 100, place.y - 100);
        AppData::ClearZSortObjects();
        realm.world.system<RenderSystem>().InsertZSortObject(ruler);
        g.BeginPaint(240, 320);
        g.BeginGLRender(true);
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.EndGLRender(false);
        g.EndPaint();
        Extent extent;
        // Taken after the camera has moved, since the vertices are relative to the camera too.
        auto feet = float(AppData::ToScreenPos(&ruler, true).y);
        // The first four vertices belong to the background and would spoil the extent of the
        // figure.
        constexpr size_t kBackground = 4;
        for (const auto& vertex : std::span(gpu.vertices).subspan(kBackground)) {
            extent.top = std::min(extent.top, vertex.y - feet);
            extent.bottom = std::max(extent.bottom, vertex.y - feet);
        }
        return extent;
    };
    Extent dry = extentOn(MapChipData::CATEGORY_GROUND);
    Extent wet = extentOn(MapChipData::CATEGORY_WATER);
    // On water the figure begins lower on the screen and ends exactly at the level of the feet,
    // whereas on land it reaches a little below that level.
    CHECK(wet.top > dry.top);
    CHECK(dry.bottom > 0);
    CHECK(wet.bottom == 0);
    AppData::ClearZSortObjects();
    AppData::ReleaseResources();
    Renderer::Shutdown();
}
