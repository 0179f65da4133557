/*
 * Draws the same price for different stocks of wood and compares the vertices that arrive at the
 * blind GPU, so a change of colour shows without any pixels.
 */
#include "game/view/amount.h"

#include <algorithm>

#include "blind_gpu.h"
#include "game/common/resource_sets.h"
#include "game/data/param.h"
#include "game/fixture/first_town.h"
#include "graphics/graphics.h"
#include "graphics/renderer.h"

using namespace game;

TEST_CASE("a price that is too high has another colour") {
    FirstTown realm;
    BlindGpu gpu;
    Renderer::Init(gpu);
    AppData::LoadResource(AppData::RSRES_COM);
    Graphics g;
    auto look = [&](int held) {
        Param::SetValue(&realm.town(), Param::Wood, held);
        g.BeginPaint(240, 320);
        g.BeginGLRender(true);
        DrawPointCost(g, 9, 9, Param::Wood, 5);
        g.EndGLRender(false);
        g.EndPaint();
        return gpu.vertices;
    };
    auto payable = look(5);
    // The price is 5, so holding 9 must look like holding exactly 5, and only 4 may differ.
    CHECK(std::ranges::equal(look(9), payable));
    CHECK_FALSE(std::ranges::equal(look(4), payable));
    AppData::ReleaseResources();
    Renderer::Shutdown();
}
