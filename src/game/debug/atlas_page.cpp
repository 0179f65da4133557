/*
 * A page of the developer menu that shows the renderer's texture pages one at a time. Update
 * changes the page number with the left and right keys, and Draw shows that page over a checked
 * pattern, with its share of used pixels below. The class is local, so other code gets the page
 * through MakeAtlasPage.
 */
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/debug/debug_form.h"
#include "game/view/game_view.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"

namespace game {

namespace {

// Shows the large textures that contain all pictures and letters.
class AtlasPage final : public DebugPage {
  public:
    void Update(DebugForm&) override {
        const Canvas& canvas = Canvas::GetInstance();
        index_ = Cycle(
            index_, Renderer::Get().pages.GetPageCount(),
            {.left = canvas.CheckKeyRepeat(KEY_LEFT), .right = canvas.CheckKeyRepeat(KEY_RIGHT)});
    }

    void Draw(DebugForm& menu, Graphics& g) override {
        constexpr int SIZE = 240, CELL = 8;
        const TexturePages& pages = Renderer::Get().pages;
        int height = menu.GetGameHeight(), top = height - SIZE - 20;
        g.FillRect(0, 0, menu.GetGameWidth(), height, AppData::ColorGray);
        g.SetColor(AppData::ColorWhite);
        g.DrawString(
            fmt::format("{}  << {}/{} >>", AppData::LT("アトラスID"), index_, pages.GetPageCount()),
            20, 10);
        // Switches between 0 and 1 every 5 frames, which moves the arrows apart and back.
        int bob = menu.frame() / 5 % 2;
        auto margins = [] { return TouchOption::Create().Margin(15, 15, 15, 15); };
        menu.DrawTouchArrow(g, "←", 180 - bob, 8, KEYID_LEFT, margins());
        menu.DrawTouchArrow(g, "→", 215 + bob, 8, KEYID_RIGHT, margins());
        // Happens when there are no pages at all; the title and the arrows are already drawn by
        // then.
        if (index_ >= pages.GetPageCount()) return;

        // A pattern that is visible through transparent parts.
        for (int i = 0; i < SIZE / CELL * (SIZE / CELL); i++) {
            // The square is 240 / 8 = 30 cells wide, so cell 31 is column 1 of row 1.
            int column = i % (SIZE / CELL), row = i / (SIZE / CELL);
            g.FillRect(column * CELL, top + row * CELL, CELL, CELL,
                       (column + row) % 2 ? AppData::Rgb(240, 240, 240) : AppData::ColorWhite);
        }
        TextureRegion page = pages.GetPage(index_);
        g.DrawScaledImage(Image::FromTexture(page), 0, top, SIZE, SIZE, 0, 0, page.width,
                          page.height);
        g.SetColor(AppData::ColorWhite);
        // The product needs 64 bits: a full page of 8192 by 8192 pixels times 100 is about 6.7
        // billion, too much for a 32-bit int.
        g.DrawString(fmt::format("pixel[{:3}%]", int64_t(pages.GetUsedPixels(index_)) * 100 /
                                                     (page.width * page.height)),
                     1, height - 1, Graphics::ANCHOR_BOTTOM);
    }
    bool KeepsList() const override { return true; }

  private:
    int index_ = 0;
};

}  // namespace

std::unique_ptr<DebugPage> MakeAtlasPage() { return std::make_unique<AtlasPage>(); }

}  // namespace game
