/*
 * Shows a series of pages that try out the drawing code: shapes and picture effects, running
 * sprites, text with sound, and a town full of people. Update counts frames, moves to the next
 * page on a key, click or touch, and closes the gallery after the last. Draw picks the routine for
 * the current page and lays the title bar over it. The frame counter drives the animations and
 * starts again at 0 with each page. The town is painted into an offscreen picture by callbacks,
 * and its page only copies that picture.
 */
#include "game/debug/gallery.h"

#include <algorithm>
#include <cmath>

#include "app/application.h"
#include "game/common/resource_sets.h"
#include "graphics/balloon.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/mesh_manager.h"
#include "graphics/offscreen.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/shape.h"
#include "graphics/sound.h"
#include "graphics/text_layout.h"
#include "host/host.h"
#include "io/asset_reader.h"

namespace game {

namespace {

// Pages are laid out in these units; Draw scales them to the real screen.
constexpr int width = 240, height = 320;
// Colors are ARGB with full alpha in the top byte. That sets the sign bit, hence the casts to
// int32_t.
constexpr int32_t ink = int32_t(0xFF2B2139), linen = int32_t(0xFFF3EDDA),
                  grass = int32_t(0xFF5F9A51), rust = int32_t(0xFFD87750),
                  sea = int32_t(0xFF46A8AD), gold = int32_t(0xFFF8D256);
constexpr int fieldSize = 40, tileWidth = 48, tileHeight = 24;

// A missing archive gives an empty set instead of an error, which is why DrawLand checks that a
// sprite exists before it draws one.
std::unique_ptr<ResourceManager> LoadSet(const char* name) {
    auto set = std::make_unique<ResourceManager>();
    set->Load(AssetReader::GetData(name).value_or(Bytes()));
    return set;
}

struct Place {
    float x, y;
};
// Columns run down to the right and rows down to the left. Column 3, row 1 lands at x = (3 - 1) *
// 24 = 48 and y = (3 + 1) * 12 = 48.
Place OnScreen(float column, float row) {
    return {(column - row) * tileWidth / 2, (column + row) * tileHeight / 2};
}

}  // namespace

Gallery::Gallery()
    : FormBase(id),
      title_(LoadSet("title.dat")),
      common_(LoadSet("com.dat")),
      framework_(LoadSet("rodazivo")),
      ground_(LoadSet("chip.dat")),
      buildings_(LoadSet("building.dat")),
      talk_(std::make_unique<TextLayout>()) {
    auto sound = [](const char* name) {
        return SoundBase::Load((Host::Get().ContentDir() / "sound" / name).string());
    };
    music_ = sound("title");
    music_->SetSoundType(SoundPlayer::TYPE_BGM);
    music_->SetLoop(SoundPlayer::LOOP_INFINITY);
    click_ = sound("click");
    talk_->SetSize(width - 32, 60);
    talk_->SetLineSpace(2);
    talk_->SetColor(ink);
    // The first callback paints what moves, the second the land, and the third gives the size, 24
    // less in height to leave room for the title bar. On other pages the first one returns false
    // without drawing.
    town_ = Offscreen::CreateOffscreen(
        [this](Graphics& g, Offscreen& town) {
            if (page_ != 3) return false;
            town.Clear(sea);
            return DrawPeople(g);
        },
        [this](Graphics& g, Offscreen&) { return DrawLand(g); },
        [] {
            return Offscreen::Layout{width, height - 24};
        });
}
// The music loops without end and would play on, and the callbacks of the town picture hold this
// object, so both are ended here.
Gallery::~Gallery() {
    SoundPlayer::GetInstance().Stop(music_);
    town_->Dispose();
}

void Gallery::ShowPage(int page) {
    page_ = page;
    frame_ = 0;
    SoundPlayer::GetInstance().StopAll();
    // Fills the page at once; Update brings the next batch only after 100 frames.
    if (page_ == 1) PlayNextSprites();
    if (page_ != 2) return;
    SoundPlayer::GetInstance().Play(music_);
    talk_->SetText(
        "ようこそ、<co=2f7a99>風の岬</co>へ!<br><pic=money> 100枚で船を直してあげよう。<br>"
        "帽子には気をつけて。風が集めているからね。");
}

bool Gallery::Update() {
    frame_++;
    talk_->Frame();
    if (page_ == 1 && frame_ % 100 == 0) PlayNextSprites();
    if (page_ == 2 && frame_ % 60 == 0) SoundPlayer::GetInstance().Play(click_);
    // Switches every 100 frames: sharp for frames 0 to 99, blurred for 100 to 199, and so on.
    // DrawTown shows its window while the blur is on.
    if (page_ == 3) town_->SetBlur(frame_ / 100 % 2 == 1);
    bool pressed = Host::Get().GetMouse().left;
    // The mouse counts only at the moment it goes down, by comparison with the previous frame.
    // Otherwise a held button would run through all pages, one per frame.
    bool next = Canvas::GetInstance().GetKeyPulse(KEY_SELECT) || (pressed && !pressed_);
    for (const Touch& touch : Host::Get().Touches()) next |= touch.phase == Touch::Phase::Began;
    pressed_ = pressed;
    if (!next) return true;
    if (page_ + 1 < pages)
        ShowPage(page_ + 1);
    else
        Pop();
    return true;
}

void Gallery::Draw(Graphics& g) {
    constexpr const char* names[pages] = {"図形と絵", "動く絵", "おしゃべり", "町と人"};
    g.Scale(IApplication::GetCurrentApp().GetScaleRatio());
    g.BeginGLRender(true);
    g.FillRect(0, 0, width, height, grass);
    switch (page_) {
        case 0:
            DrawShapes(g);
            break;
        case 1:
            DrawSprites(g);
            break;
        case 2:
            DrawTalk(g);
            break;
        default:
            DrawTown(g);
            break;
    }
    // A higher layer keeps the title bar above the page, even where the page used depths of its
    // own.
    g.GetMeshManager().SetDepthLayer(1);
    g.FillRect(0, 0, width, 24, ink);
    g.PushFont(12);
    g.DrawString(names[page_], 8, 6, kTopLeft, gold);
    g.DrawString("次へ", width - 8, 6, Graphics::ANCHOR_RIGHT, linen);
    g.PopFont();
    g.EndGLRender(false);
}

void Gallery::DrawShapes(Graphics& g) {
    const auto& walker = title_->img[15];
    // Shapes
    Shape::DrawBox(g, 8, 32, 64, 48, {ink, gold, linen});
    g.FillRoundRect(80, 32, 64, 48, 10, rust);
    // The start angle grows by 4 each frame while the sweep stays at 270, so the gap travels round
    // the circle. The outline uses the same angles and stays on the filled shape.
    g.FillArc(152, 32, 48, 48, frame_ * 4, 270, gold);
    g.SetColor(ink);
    g.DrawArc(152, 32, 48, 48, frame_ * 4, 270, 3);
    // Seven lines fan out from one point, with widths 1, 2, 3 in turn and alternating colors.
    for (int i = 0; i < 7; i++) g.DrawLine(208, 32, 208 + 4 * i, 80, i % 3 + 1, i % 2 ? sea : ink);
    Shape::FillGradationRectV(g, 8, 88, 224, 24, sea, linen, 4);

    // One picture in many ways
    auto put = [&](int i, auto&& before, auto&& after) {
        // Every variant sets its state before the picture and takes it back afterwards, so no
        // effect leaks into the next one.
        before();
        // Six pictures to a row: number 8 is in column 2 of the second row, at x = 16 + 72 = 88
        // and y = 124 + 48 = 172.
        g.DrawImage(walker, 16 + i % 6 * 36, 124 + i / 6 * 48, 0, 0, 32, 40);
        after();
    };
    auto nothing = [] {};
    // The matrix is copied into the returned function because the parameter is gone by the time
    // put calls it; mixed and tinted do the same with their values.
    auto turned = [&](const Matrix& matrix) { return [&g, matrix] { g.PushMatrix(matrix); }; };
    auto pop = [&] { g.PopMatrix(); };
    auto mixed = [&](int op, int source, int target) {
        return [&g, op, source, target] { g.PushRenderMode(op, source, target); };
    };
    auto unmix = [&] { g.PopRenderMode(); };
    auto tinted = [&](int mode, int32_t color) {
        return [&g, mode, color] { g.PushBlendMode(mode, color); };
    };
    auto untint = [&] { g.PopBlendMode(); };
    put(0, nothing, nothing);
    put(
        1, [&] { g.SetFlipMode(Graphics::FLIP_HORIZONTAL); }, [&] { g.SetFlipMode(0); });
    // Turns about (16, 20), the middle of the 32 by 40 picture. The next one scales about (16,
    // 40), the middle of its lower edge, so it grows upwards from its feet.
    put(2, turned(Matrix::Rotate(frame_ * 3, 16, 20)), pop);
    put(3, turned(Matrix::Scale(1.5f, 1.5f, 16, 40)), pop);
    // Picture 4 stands at y = 124, so this band of 24 leaves its upper 24 of 40 rows.
    put(
        4, [&] { g.PushImageClip(0, 124, width, 24); }, [&] { g.PopImageClip(); });
    // Picture 5 starts at x = 196, so the clip at 204 cuts 8 from either side and keeps the middle
    // 16.
    put(
        5, [&] { g.ClipRect(204, 130, 16, 24, true); }, [&] { g.PopClip(); });
    put(6, mixed(Graphics::OP_ADD, 128, 127), unmix);
    put(7, mixed(Graphics::OP_ADD, 255, 255), unmix);
    put(8, mixed(Graphics::OP_SUB, 255, 255), unmix);
    put(9, mixed(Graphics::OP_REPL, 96, 0), unmix);
    put(10, tinted(Graphics::BLEND_LIGHT, int32_t(0xFF4D6A90)), untint);
    put(11, tinted(Graphics::BLEND_COLOR, int32_t(0x80FFFFFF)), untint);

    // Letters
    float y = 232;
    // Each line moves down by its font size plus 3, which puts the four sizes at y = 232, 245, 260
    // and 283.
    for (int size : {10, 12, 20, 24}) {
        g.PushFont(size);
        g.SetColor(linen);
        g.DrawStringBold("次へ", 12, y, ink, kTopLeft);
        g.SetColor(ink);
        g.DrawString(int64_t(12345678), width - 8, y, Graphics::ANCHOR_RIGHT);
        g.PopFont();
        y += float(size + 3);
    }
}

// Gathers the next batch of sprites, going on where the last call stopped. A set with 100 visible
// sprites gives batches of 48, 48 and 4, and the call after that loads the next set.
void Gallery::PlayNextSprites() {
    // Matches the grid in DrawSprites: 6 columns by 8 rows of 37 below the title bar fill the
    // height of 320 exactly.
    constexpr size_t most = 48;
    playing_.clear();
    // Repeats until something can be shown, so sets without visible sprites are passed over. It
    // relies on at least one archive having such a sprite.
    while (playing_.empty()) {
        if (!set_ || next_ == set_->seb.size()) {
            // Tables have no sprites, and the sprites of people and monsters need other pictures.
            do setId_ = (setId_ + 1) % AppData::RSRES_END;
            while (setId_ == AppData::RSRES_XLS || setId_ == AppData::RSRES_CHARA ||
                   setId_ == AppData::RSRES_MONSTER);
            auto archive =
                AssetReader::GetData(fmt::format("{}.dat", AppData::RSFILENAMES[setId_]));
            // The old set is replaced only while playing_ is empty, so no sprite on show loses the
            // set it came from.
            set_ = std::make_unique<ResourceManager>();
            if (archive) set_->Load(std::move(*archive));
            next_ = 0;
        }
        // Empty slots and sprites without width are skipped, but next_ still moves past them.
        for (; next_ < set_->seb.size() && playing_.size() < most; next_++)
            if (const auto& seb = set_->seb[next_]; seb && seb->GetBoundingRect().width > 0)
                playing_.push_back(seb);
    }
}

void Gallery::DrawSprites(Graphics& g) {
    for (size_t i = 0; i < playing_.size(); i++) {
        Seb& seb = *playing_[i];
        float x = float(i % 6 * 40), y = float(24 + i / 6 * 37);
        Rect area = seb.GetBoundingRect();
        // Shrinks large sprites to fit but never enlarges small ones. An area of 72 by 33 gives
        // min(1, 0.5, 1) = 0.5. The cell of 40 by 37 keeps a margin of 2 on each side.
        float scale = std::min({1.f, 36.f / float(area.width), 33.f / float(area.height)});
        g.ClipRect(x, y, 40, 37, true);
        g.PushMatrix(Matrix::Scale(scale, scale, 0, 0));
        // The area may start away from the sprite's origin, so its scaled corner is subtracted to
        // bring it to the corner of the cell.
        seb.Draw(g, x + 2 - float(area.x) * scale, y + 2 - float(area.y) * scale,
                 frame_ % seb.GetMaxFrame(), -1);
        g.PopMatrix();
        g.PopClip();
    }
}

void Gallery::DrawTalk(Graphics& g) {
    title_->DrawSeb(g, width / 2, 330, 0);
    title_->DrawSeb(g, 100, 200, 10, frame_ / 3);
    Balloon balloon("にしんはいかが? <pic=money>", Balloon::COLOR_BLUE);
    balloon.Draw(g, 100 + 10 * FastMath::Sin(frame_ * 6), 160);
    // The frame is 224 by 76 and the text area 208 by 60, which leaves 8 all round. Change this
    // together with the size set in the constructor.
    framework_->seb[14]->DrawRectLayer(g, 8, 236, width - 16, 76, 0, 0);
    talk_->Draw(g, 16, 244);
}

void Gallery::DrawTown(Graphics& g) {
    g.DrawImage(town_->GetImage(), 0, 24);
    if (!town_->GetBlur()) return;
    framework_->seb[14]->DrawRectLayer(g, 30, 120, width - 60, 60, 0, 0);
    g.PushFont(12);
    g.DrawString("町と人", width / 2, 150, kMiddle, ink);
    g.PopFont();
}

bool Gallery::DrawLand(Graphics& g) {
    for (int row = 0; row < fieldSize; row++)
        for (int column = 0; column < fieldSize; column++) {
            Place at = OnScreen(column, row);
            // The ground is kept at one depth at the bottom, while buildings take their y, so
            // those lower on the screen cover those behind them.
            g.GetMeshManager().SetDepth(0, true);
            if (ground_->seb.size() > 0 && ground_->seb[0]) ground_->DrawSeb(g, at.x, at.y, 0, 0);
            // Buildings stand on every fifth column and fourth row, 80 in the whole field.
            if (column % 5 || row % 4) continue;
            g.GetMeshManager().SetDepth(int(at.y));
            if (buildings_->seb.size() > 0 && buildings_->seb[0])
                buildings_->DrawSeb(g, at.x, at.y, 0, (column + row) % 4);
        }
    return true;
}

bool Gallery::DrawPeople(Graphics& g) {
    // The land moves below the figures. It was drawn only once.
    Place camera = OnScreen(12 + 8 * FastMath::Sin(frame_), 14);
    // Puts the camera's point in the middle of the screen. Rounding to whole units keeps land and
    // figures from jittering against each other.
    float left = width / 2 - std::round(camera.x), top = height / 2 - std::round(camera.y);
    // Shifts the finished land by the same amount as the figures below, so that they stay on their
    // cells.
    town_->SetStaticsTransform(left, top, top, 1, 1);
    for (int i = 0; i < 200; i++) {
        // Everyone walks the 40 columns in 800 frames and then starts over. Steps of 37 frames
        // spread them out: at frame 0, person 1 is at 37 / 20 = 1.85.
        float way = float((frame_ + i * 37) % 800) / 20;
        Place at = OnScreen(way, float(i % fieldSize) + 0.5f);
        float x = std::round(at.x) + left, y = std::round(at.y) + top;
        // Skips figures well outside the view. The margin is larger below, so a figure whose
        // position is just under the edge is still drawn.
        if (x < -20 || x > width + 20 || y < -20 || y > height + 40) continue;
        g.GetMeshManager().SetDepth(int(y));
        // Adding i shifts the animation, so people don't all step in unison.
        title_->DrawSeb(g, x, y, 10, frame_ / 3 + i);
    }
    return true;
}

}  // namespace game
