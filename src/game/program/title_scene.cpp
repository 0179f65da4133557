/*
 * Runs and draws the living picture behind the title: clouds, birds, falling leaves and people at
 * the lower edge. Populate fills the scene, then Update moves everything by one step, and Draw
 * paints the layers from back to front without changing them. The lists hold plain objects that
 * are made by Bird, Leaf and Human, removed when they have left the scene, and replaced at random
 * by Spawn. Positions depend on the screen size stored by the last Populate or Update, so Draw
 * should get the same size.
 */
#include "game/program/title_scene.h"

#include <algorithm>
#include <cstdlib>

#include "base/random.h"
#include "game/view/sprite_drawing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

// These numbers select sprites in the title's resources, so they must match them and cannot be
// renumbered freely.
enum Sprites {
    BACKDROP = 0,
    FOREGROUND = 3,
    MIDDLE = 4,
    TOP_BAND = 5,
    CLOUDS = 6,
    OPENING = 7,
    BIRDS = 8,
    LEAVES = 9,
    HUMAN_RIGHT = 10,
    HUMAN_LEFT = 11,
};
constexpr int kFirstHumanImage = 15;
constexpr int32_t kSky = int32_t(0xFF4D6A90);  // of the backdrop's upper edge
constexpr int kMargin = 30;  // things so far outside of the screen still count as near

// The picture is repeated on both sides, mirrored each time, so it fits any width.
void DrawAcross(Graphics& g, ResourceManager& title, int width, int height, int sprite) {
    // Counts the copies needed on each side of the middle one, rounded up. For a width of 480 and
    // a picture of 240 this is 719 / 480 = 1, so three pictures are drawn. At a width of 240 the
    // middle one is enough.
    int step = GetSpriteRect(title, sprite).width, copies = (width + step - 1) / (2 * step);
    for (int i = -copies; i <= copies; i++)
        DrawSprite(g, title, sprite, width / 2 + i * step, height, {.flip = i % 2 != 0});
}

}  // namespace

void TitleScene::Populate(int width, int height, bool people) {
    // The size has to be stored first, because the functions that make objects read it.
    width_ = width, height_ = height, people_ = people;
    birds_.clear(), leaves_.clear(), humans_.clear();
    windX_ = windFrame_ = 0;
    for (int n = Random::Rand(4); n > 0; n--) birds_.push_back(Bird(false));
    for (int n = Random::Rand(25) + 5; n > 0; n--) leaves_.push_back(Leaf(true));
    if (people_)
        for (int n = Random::Rand(5); n > 0; n--) humans_.push_back(Human(true));
}

void TitleScene::Update(int width, int height, int loop, bool lively) {
    width_ = width, height_ = height;
    for (int i = 0; i < int(clouds_.size()); i++) {
        // Cloud 0 moves on each count of `loop`, cloud 1 on every second, cloud 2 on every third,
        // so the clouds drift at different speeds.
        if (loop % (i + 1) != 0) continue;
        int& x = clouds_[i][0];
        if (--x < -160) x = width_ + 50;
    }
    if (!lively) return;
    UpdateBirds();
    UpdateLeaves();
    UpdateHumans();
    // Objects further down are drawn later and so appear in front. The sort is stable, so objects
    // at the same height do not swap places and flicker.
    for (Objects* objects : {&birds_, &leaves_, &humans_})
        std::ranges::stable_sort(
            *objects, [](const DecorateObj& a, const DecorateObj& b) { return a.y < b.y; });
    Spawn();
}

TitleScene::DecorateObj TitleScene::Bird(bool onScreen) const {
    DecorateObj o;
    o.id = Random::Rand(3);
    bool fromLeft = Random::Rand(2) != 0;
    int away = Random::Rand(60);
    o.x = fromLeft ? -away - 15 : width_ + away;
    int speed = Random::Rand(3) + 1;
    o.vx = fromLeft ? speed : -speed;
    if (onScreen) o.x = Random::Rand(0, width_);
    // On screens lower than 190 the upper bound stays at 20, so the range is never reversed.
    o.y = Random::Rand(20, std::max(20, height_ - 170));
    o.vy = Random::Rand(3) - 1;
    o.frame = Random::Rand(10);
    return o;
}

TitleScene::DecorateObj TitleScene::Leaf(bool onScreen) const {
    DecorateObj o;
    o.id = Random::Rand(3);
    // Leaves may start up to a screen width beyond either side, so that the wind can carry them
    // into view.
    o.x = Random::Rand(-width_, 2 * width_);
    o.y = onScreen ? Random::Rand(0, height_) : -Random::Rand(60);
    o.frame = Random::Rand(10);
    return o;
}

TitleScene::DecorateObj TitleScene::Human(bool onScreen) const {
    DecorateObj o;
    o.id = Random::Rand(0, 6);
    bool fromLeft = Random::Rand(2) != 0;
    int away = Random::Rand(30) + 15;
    o.x = fromLeft ? -away : width_ + away;
    int speed = Random::Rand(2) + 1;
    o.vx = fromLeft ? speed : -speed;
    if (onScreen) o.x = Random::Rand(0, width_);
    o.y = height_ + Random::Rand(20) - 25;
    o.frame = Random::Rand(10);
    o.type = Random::Rand(2);
    return o;
}

void TitleScene::UpdateBirds() {
    for (DecorateObj& o : birds_) {
        o.x += o.vx;
        o.y += o.vy;
        if ((o.frame + 1) % 5 == 0 && Random::Hits(5)) {
            int turn = Random::Rand(3) - 1;
            // The direction is kept and the speed never becomes 0, so a bird cannot hang in the
            // air. A bird that started with speed 3 slows to 2 or less at its first turn.
            o.vx = o.vx > 0 ? std::clamp(o.vx + turn, 1, 2) : std::clamp(o.vx + turn, -2, -1);
            // A rising or sinking bird first has to fly level before it can change to the other.
            o.vy = o.vy == 0  ? Random::Rand(3) - 1
                   : o.vy < 0 ? Random::Rand(2) - 1
                              : Random::Rand(2);
        }
        o.frame++;
    }
    std::erase_if(birds_,
                  [&](const DecorateObj& o) { return o.x < -kMargin || o.x > width_ + kMargin; });
}

void TitleScene::UpdateLeaves() {
    constexpr int kFall = 2;
    // The limit is drawn anew each time, from 20 to 79, so the wind holds for at least 20 updates
    // and changes at the latest in the 80th.
    if (Random::Rand(60) + 20 < ++windFrame_) {
        windFrame_ = 0;
        windX_ = std::clamp(windX_ + Random::Rand(3) - 1, -3, 3);
    }
    int wind = std::abs(windX_);
    for (DecorateObj& o : leaves_) {
        float angle = o.frame * 2.8125f;
        o.vy = kFall;
        // Only a wind of 2 or 3 changes the fall. At 3 the swing is up to 2 either way, so `vy`
        // stays between 0 and 4 and the leaf never rises.
        if (windX_ != 0) o.vy -= int(FastMath::Sin(angle) * std::max(wind - 1, 0));
        o.y += o.vy;
        if (o.y % 5 == 0) o.y += Random::Rand(2);
        o.vx = windX_ + int(FastMath::Cos(angle) * (wind + 2));
        o.x += o.vx;
        // The calm case is separate because Rand would otherwise get a range of 0. Stronger wind
        // makes leaves swing faster.
        o.frame += windX_ == 0 ? 1 : Random::Rand(wind) + 1;
    }
    // Leaves are removed only at the bottom. Those beyond the sides stay, as the wind may bring
    // them back.
    std::erase_if(leaves_, [&](const DecorateObj& o) { return o.y > height_; });
}

void TitleScene::UpdateHumans() {
    for (DecorateObj& o : humans_) {
        if (o.frame % 20 == 0) {
            // A new choice is made every 20 frames: one in 20 goes up, one in 20 goes down, and
            // the rest walk level.
            int whim = Random::Rand(20);
            o.vy = whim == 0 ? -1 : whim == 1 ? 1 : 0;
        }
        o.x += o.vx;
        o.y = std::clamp(o.y + o.vy, height_ - 25, height_ - 5);
        o.frame++;
    }
    std::erase_if(humans_,
                  [&](const DecorateObj& o) { return o.x < -kMargin || o.x > width_ + kMargin; });
}

void TitleScene::Spawn() {
    // The limits are 80 leaves, 10 birds and 15 people, with at most one new object of each kind
    // per update.
    if (leaves_.size() <= 79 && Random::Hits(25)) leaves_.push_back(Leaf(false));
    if (birds_.size() <= 9 && Random::Hits(5)) birds_.push_back(Bird(false));
    if (people_ && humans_.size() <= 14 && Random::Hits(3)) humans_.push_back(Human(false));
}

void TitleScene::Draw(morvo::Graphics& g, morvo::ResourceManager& title, int width,
                      int height) const {
    g.SetOrigin(0, 0);
    g.GLClear(false, true, false, kSky);
    DrawAcross(g, title, width, height, BACKDROP);
    for (int i = 0; i < int(clouds_.size()); i++)
        title.DrawSeb(g, clouds_[i][0], height + clouds_[i][1], CLOUDS, i);
    DrawObjects(g, title, BIRD, birds_);
    DrawAcross(g, title, width, height, MIDDLE);
    DrawObjects(g, title, HUMAN, humans_);
    DrawObjects(g, title, LEAF, leaves_);
    title.DrawSeb(g, width, height, FOREGROUND);
    title.DrawSeb(g, (width - 240) / 2, height, OPENING, opening_);
    if (width <= 240) title.DrawSeb(g, (width - 240) / 2, 0, TOP_BAND);
}

void TitleScene::DrawObjects(Graphics& g, ResourceManager& title, Kind kind,
                             const Objects& objects) const {
    for (const DecorateObj& o : objects) {
        if (o.x < -kMargin || o.x > width_ + kMargin || o.y < -kMargin || o.y > height_ + kMargin)
            continue;
        SpriteOption look{.frame = o.frame};
        if (kind == HUMAN) {
            look.picture = kFirstHumanImage + o.id;
        } else {
            // Rising birds are drawn flipped.
            look.layer = o.id;
            look.flip = o.vy < 0;
        }
        // The frame of a leaf also drives its swing, so it is slowed down for the picture: frame
        // 40 shows picture frame 2.
        if (kind == LEAF) look.frame /= 16;
        int sprite = kind == BIRD   ? BIRDS
                     : kind == LEAF ? LEAVES
                     : o.vx > 0     ? HUMAN_RIGHT
                                    : HUMAN_LEFT;
        DrawSprite(g, title, sprite, o.x, o.y, look);
    }
}

}  // namespace game
