#include "game/view/draw_list.h"

#include <doctest/doctest.h>

#include <algorithm>

#include "blind_gpu.h"
#include "game/common/resource_sets.h"
#include "game/fixture/realm.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/renderer.h"

using namespace game;

TEST_CASE("a thing looks the same, whatever was drawn before it") {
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
    std::span last = std::span(alone).last(kQuad);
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
        CHECK_FALSE(std::ranges::equal(two.first(kQuad), last));
        CHECK(std::ranges::equal(two.last(kQuad), last));
    }
    AppData::ClearZSortObjects();
    AppData::ReleaseResources();
    Renderer::Shutdown();
}

TEST_CASE("a sorted draw list runs from back to front") {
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
        g.BeginPaint(240, 320);  // outside a section everything is drawn as it comes
        AppData::DrawZSortObjects(g, AppData::ZSOP_TYPE_DYNAMIC);
        g.EndPaint();
        return gpu.vertices;
    };
    auto at = [](int x, int depth) {
        return ZSortObject{
            .res = AppData::RSRES_COM, .seb = RESCOM_SEB_NUM_S_02, .x = x, .y = 60, .depth = depth};
    };
    auto wanted = draw({at(50, 1), at(90, 2), at(70, 2)}, false);
    CHECK_FALSE(std::ranges::equal(draw({at(90, 2), at(70, 2), at(50, 1)}, false), wanted));
    CHECK(std::ranges::equal(draw({at(90, 2), at(70, 2), at(50, 1)}, true), wanted));
    AppData::ClearZSortObjects();
    AppData::ReleaseResources();
    Renderer::Shutdown();
}
