/*
 * Measures parts of the picture with boxes that a developer drags with the mouse while the left
 * shift key is held, and reads back the labels drawn for them. The boxes stay in MeasuringTool
 * between calls, so each step builds on the ones before.
 */
#include "app/measuring_tool.h"

#include <doctest/doctest.h>

#include "app/surface_base.h"
#include "base/config.h"
#include "blind_gpu.h"
#include "graphics/graphics.h"
#include "graphics/renderer.h"
#include "host/host.h"

using namespace morvo;

TEST_CASE("developers measure the picture with the mouse") {
    struct Keyboard : Host {
        bool shift = true;
        bool IsKeyHeld(Key key) override { return shift && key == Key::LeftShift; }
        Size AppSize() override { return {400, 400}; }
    } keyboard;
    struct View : SurfaceBase {
        void Draw(Graphics&) override {}
        void OnTouchEvent(const TouchEvent&) override {}
    } view;
    view.SetSize(400, 400);
    // At 200 % two window pixels make one picture pixel: a drag from 40,40 to 80,100 becomes 20,20
    // with a size of 20x30.
    view.SetScaleRatio(200);
    BlindGpu gpu;
    Renderer::Init(gpu);
    Graphics::KeepDrawnTexts(true);
    auto labels = [&] {
        Graphics g;
        g.BeginPaint(400, 400);
        MeasuringTool::Draw(g, view);
        g.EndPaint();
        std::string all;
        for (const auto& drawn : Graphics::GetDrawnTexts()) all += drawn.text + " ";
        return all;
    };
    auto drag = [&](float x, float y, float toX, float toY) {
        bool taken = MeasuringTool::Update({.x = x, .y = y, .left = true}, view);
        MeasuringTool::Update({.x = toX, .y = toY, .left = true}, view);
        MeasuringTool::Update({.x = toX, .y = toY}, view);
        return taken;
    };
    CHECK(!drag(40, 40, 80, 100));  // a player's mouse
    Config::DEBUG = true;
    CHECK(drag(40, 40, 80, 100));
    CHECK(labels() == "20,20 20x30 ");
    // The corner is at 80,40 in the window, two pixels away each way. The opposite one stays at
    // 20,50 in the picture, so dragging to 60,10 gives 40x40.
    drag(82, 42, 120, 20);  // by its upper right corner
    CHECK(labels() == "20,10 40x40 ");
    drag(380, 380, 390, 500);  // no further than the picture
    drag(388, 398, 386, 396);  // the corner at which the mouse is, though all four are near
    CHECK(labels() == "20,10 40x40 190,190 3x8 ");
    MeasuringTool::Update({.right = true}, view);
    // The button must be released between two clicks. Each click removes one of the two boxes.
    MeasuringTool::Update({}, view);
    MeasuringTool::Update({.right = true}, view);
    CHECK(labels() == "");
    keyboard.shift = false;
    CHECK(!drag(40, 40, 80, 100));
    Config::DEBUG = false;
    Graphics::KeepDrawnTexts(false);
    Renderer::Shutdown();
}
