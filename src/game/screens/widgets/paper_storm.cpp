/*
 * Lets small pictures fall and sway over an area. Start throws the pieces, Update moves them once
 * per call, and Draw only reads them. The frame of a piece is both its picture and the angle of
 * its swing, so fall, sway and animation stay in step. Positions and speeds are fixed-point
 * numbers, which allows steps smaller than a pixel.
 */
#include "game/screens/widgets/paper_storm.h"

#include <cmath>
#include <numbers>

#include "base/random.h"
#include "game/common/resource_sets.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

constexpr int kPixel = 4096, kAbove = 20;

// The index is PaperStorm::Kind, so the rows must keep the order of that enum.
constexpr struct {
    AppData::ResourceSet set;
    int sprite, kinds, slowest, fastest;  // in pixels
} kSheets[] = {{AppData::RSRES_EVENT, 3, 5, 1, 7}, {AppData::RSRES_EFFECT, 41, 3, 1, 3}};
int FramesOf(PaperStorm::Kind kind) {
    return Sprites(kSheets[kind].set).seb[kSheets[kind].sprite]->GetMaxFrame();
}
// Each frame turns a piece by 16 degrees; the result is in radians.
double TurnOf(int frame) { return frame * 16 * std::numbers::pi / 180; }

}  // namespace

PaperStorm::Piece PaperStorm::Throw() const {
    const auto& sheet = kSheets[kind_];
    int x = Random::Rand(area_.width * kPixel);
    int speed = Random::Rand((sheet.fastest - sheet.slowest) * kPixel);
    int line = Random::Rand(sheet.kinds), frame = Random::Rand(FramesOf(kind_));
    return {x + area_.x * kPixel, (area_.y - kAbove) * kPixel, speed + sheet.slowest * kPixel, line,
            frame};
}

void PaperStorm::Start(const Rect& area, int pieces) {
    area_ = area;
    ofView_ = false;
    pieces_.clear();
    for (int i = 0; i < pieces; i++) pieces_.push_back(Throw());
}

void PaperStorm::Start(int pieces) {
    GameView& view = GameView::GetInstance();
    Start({0, 0, view.GetGameWidth(), view.GetGameHeight()}, pieces);
    // Must come after the other Start, which clears it.
    ofView_ = true;
}

void PaperStorm::Update(bool loop) {
    // At least 1, so that the wrap below always takes something off.
    int bottom = (area_.y + area_.height) * kPixel, last = std::max(FramesOf(kind_) - 1, 1);
    for (Piece& piece : pieces_) {
        if (piece.y >= bottom) {
            // Without the loop a piece stays where it landed, and the storm runs out.
            if (loop) piece = Throw();
            continue;
        }
        double wave = std::sin(TurnOf(piece.frame));
        // The squared sine is never negative, so a piece slows down and speeds up but does not
        // rise.
        piece.y += int(wave * wave * piece.speed);
        piece.frame += piece.speed / (2 * kPixel) + 1;
        // Wraps to 1, not 0: with 10 frames `last` is 9, and 10 becomes 1.
        if (piece.frame > last) piece.frame -= last;
    }
}

void PaperStorm::Draw(Graphics& g) const {
    if (ofView_) g.PushOrigin(0, 0, false);
    g.PushImageClip(area_.x, area_.y, area_.width, area_.height);
    for (const Piece& piece : pieces_) {
        double turn = TurnOf(piece.frame), wave = std::sin(turn);
        // Slow pieces sway more: up to 20 pixels to each side at speed 1, 10 at speed 3.
        int sway = int(std::cos(turn) * (25 - 5 * (piece.speed / kPixel)));
        Sprites(kSheets[kind_].set)
            .DrawSeb(g, piece.x / kPixel - sway, piece.y / kPixel + int(wave * wave * 5),
                     kSheets[kind_].sprite, piece.frame, piece.kind);
    }
    g.PopImageClip();
    if (ofView_) g.PopOrigin();
}

}  // namespace game
