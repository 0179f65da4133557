#include "game/screens/widgets/paper_storm.h"

#include <cmath>
#include <numbers>

#include "base/random.h"
#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

constexpr int kPixel = 4096, kPaper = 3, kKinds = 5, kAbove = 20;

const Seb& Paper() { return Deref(Sprites(AppData::RSRES_EVENT).seb[kPaper].get()); }
double TurnOf(int frame) { return frame * 16 * std::numbers::pi / 180; }

}  // namespace

PaperStorm::Piece PaperStorm::Throw() const {
    int x = Random::Rand(area_.width * kPixel), speed = Random::Rand(6 * kPixel);
    int kind = Random::Rand(kKinds), frame = Random::Rand(Paper().GetMaxFrame());
    return {x + area_.x * kPixel, (area_.y - kAbove) * kPixel, speed + kPixel, kind, frame};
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
    ofView_ = true;
}

void PaperStorm::Update(bool loop) {
    int bottom = (area_.y + area_.height) * kPixel, last = std::max(Paper().GetMaxFrame() - 1, 1);
    for (Piece& piece : pieces_) {
        if (piece.y >= bottom) {
            if (loop) piece = Throw();
            continue;
        }
        double wave = std::sin(TurnOf(piece.frame));
        piece.y += int(wave * wave * piece.speed);
        piece.frame += piece.speed / (2 * kPixel) + 1;
        if (piece.frame > last) piece.frame -= last;
    }
}

void PaperStorm::Draw(Graphics& g) const {
    if (ofView_) g.PushOrigin(0, 0, false);
    g.PushImageClip(float(area_.x), float(area_.y), float(area_.width), float(area_.height));
    for (const Piece& piece : pieces_) {
        double turn = TurnOf(piece.frame), wave = std::sin(turn);
        int sway = int(std::cos(turn) * (25 - 5 * (piece.speed / kPixel)));
        Sprites(AppData::RSRES_EVENT)
            .DrawSeb(g, float(piece.x / kPixel - sway),
                     float(piece.y / kPixel + int(wave * wave * 5)), kPaper, piece.frame,
                     piece.kind);
    }
    g.PopImageClip();
    if (ofView_) g.PopOrigin();
}

}  // namespace game
