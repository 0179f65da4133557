/*
 * Replaces the global operator new of the test program to count allocations, then draws one busy
 * frame ten times. Frames 0 to 4 may still allocate, for example to fill caches; frames 5 to 9
 * must do so nowhere, neither for pictures, offscreens and matrices nor for text.
 */
#include <doctest/doctest.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "graphics/balloon.h"
#include "graphics/fixture/screen.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/offscreen.h"
#include "graphics/text_layout.h"
#include "language/language.h"

using namespace morvo;

#ifndef __SANITIZE_ADDRESS__  // the sanitizer has its own operators

namespace {
std::atomic<int> allocations;
}

// Uses malloc because new would call this function again. Array new also ends up here by default.
void* operator new(size_t size) {
    allocations++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

TEST_CASE("a frame without changes allocates no memory") {
    Screen screen(64, 64);
    Language::Set(Language::ENGLISH);
    auto picture = Image::CreateImage(8, 8);
    auto town = Offscreen::CreateOffscreen(
        [&](Graphics& g, Offscreen&) {
            g.DrawImage(picture, 5, 5);
            g.DrawString("画面を回転するか設定します", 0, 0);
            return true;
        },
        [&](Graphics& g, Offscreen&) {
            g.DrawImage(picture, 1, 1);
            return true;
        },
        [] {
            return Offscreen::Layout{32, 32};
        });
    Balloon balloon("しばらくお待ちください", Balloon::COLOR_BLUE);
    balloon.AddMask(0, 60, 64, 4);
    // Wrapped once before the loop, so that building the std::function is not counted in a frame.
    std::function<void(Graphics&)> draw = [&](Graphics& g) {
        town->Render();
        g.DrawImage(town->GetImage(), 0, 0);
        g.BeginGLRender(true);
        for (int i = 0; i < 100; i++) {
            // The value alternates between 100 and 101, so two successive pictures never share a
            // mode.
            g.PushRenderMode(Graphics::OP_ADD, 100 + i % 2, 100);
            g.PushMatrix(Matrix::Rotate(float(i), 4, 4));
            g.DrawImage(picture, float(i % 60), float(i % 50));
            g.PopMatrix();
            g.PopRenderMode();
        }
        g.DrawStringBold("しばらくお待ちください", 3, 3, Graphics::RED);
        balloon.Draw(g, 30, 50);
        TextLayout::Draw(g, "お金が<co=ff0000>足りません</co>, そして今日は風が強い", 0, 20, 60, 40,
                         -1, 2, 17);
        g.EndGLRender(false);
    };
    int counted = 0;
    for (int frame = 0; frame < 10; frame++) {
        Language::Update();
        // Read after Language::Update(), so only the allocations of Repaint() are counted.
        int before = allocations;
        screen.Repaint(draw);
        if (frame >= 5) counted += allocations - before;
    }
    CHECK(counted == 0);
}

#endif
