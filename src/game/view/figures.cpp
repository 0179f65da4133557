/*
 * Puts together pictures of people and monsters from layers. For a person, DrawHuman() fills a
 * wardrobe, a list with one picture number per slot, and DrawDressed() lets Dress() turn it into
 * one picture per layer of the pose. The pose supplies place, part of the image and mirroring, and
 * DrawPiece() scales and draws the result. Monsters take the same last step but have only two
 * layers, the shadow and the body. The flip mode is state of the Graphics object, so whoever sets
 * it here sets it back to none.
 */
#include "game/view/figures.h"

#include <algorithm>

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/matrix.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

using Human = HumanComponent;
constexpr int kFlash = 38;  // in the set effect

// The pictures of a person without clothes; index: Human::IMG_…. Shoes, mouth, hair and hat are
// missing. The eyes belong to the pose.
List<int> Wardrobe() { return {0, 0, 0, -2, 0, -1, -1, -2, -2, -2, 0, 0, 0, -1, -1, -1, -1}; }

// An id that isn't found gives -1, which stands for no picture, so empty equipment slots need no
// test by the caller.
int PictureOf(int equip) {
    const EquipData* data = Data::equipData.Find(equip);
    return data ? data->img : -1;
}

void DrawPiece(Graphics& g, const Ref<Image>& image, const Sprite& s, int x, int y, int scale) {
    // Both sizes are cut to whole pixels: 15 at 50 percent becomes 7, a real scale of 46. An
    // offset of -10 then becomes -4.
    int w = s.w * scale / 100, h = s.h * scale / 100;
    // This also keeps a width or height of 0 away from the divisions below.
    if (w < 1 || h < 1) return;
    if (s.reverseU || s.reverseV)
        g.SetFlipMode((s.reverseU ? Graphics::FLIP_HORIZONTAL : 0) |
                      (s.reverseV ? Graphics::FLIP_VERTICAL : 0));
    // The position uses the real scale, which is rounded to whole pixels.
    g.DrawScaledImage(image, x + w * 100 / s.w * s.transX / 100, y + h * 100 / s.h * s.transY / 100,
                      w, h, s.u, s.v, s.w, s.h);
    g.SetFlipMode(Graphics::FLIP_NONE);
}

void DrawDressed(Graphics& g, const List<int>& wardrobe, int x, int y, const Pose& pose) {
    using namespace HumanResourceSet;
    // Directions 1 and 2 show the front and the others the back, each with its own tables of sets
    // and pictures.
    bool front = pose.dir == 1 || pose.dir == 2;
    const Row& sets = (front ? FRONT_RES_IDS : BACK_RES_IDS)[pose.animType];
    LayerList pictures = Dress((front ? FRONT_IMG_IDS : BACK_IMG_IDS)[pose.animType], wardrobe);
    ResourceManager& poses = Sprites(AppData::RSRES_CHARA);
    const Seb& seb = Deref(poses.seb[pose.seb + pose.dir].get());
    // Frames repeat from the start. The lower limit of 1 prevents a division by zero for a pose
    // without frames.
    int frame = pose.frame % std::max(seb.GetMaxFrame(), 1);
    // The pose may have more layers than the table has entries, or fewer. Only those in both are
    // drawn.
    int layers = std::min(seb.GetLayersNum(), int(std::size(sets)));
    for (int layer = 0; layer < layers; layer++) {
        auto sprite = seb.GetSprite(frame, layer);
        if (sets[layer] < 0 || !sprite || sprite->texId == Seb::TEXID_NONE) continue;
        // Negative pictures are skipped, with one exception: in the layer of the eyes, -1 means
        // that the pose's own picture is used, while -2 hides them.
        bool ownEyes = sets[layer] == AppData::RSRES_EYE && pictures[layer] == -1;
        if (pictures[layer] < 0 && !ownEyes) continue;
        const Ref<Image>& image =
            ownEyes ? poses.GetImage(sprite->texId)
                    : Sprites(AppData::ResourceSet(sets[layer])).GetImage(pictures[layer]);
        DrawPiece(g, image, *sprite, x, y, pose.scale);
    }
}

}  // namespace

void DrawHuman(Graphics& g, const Entity& resident, int x, int y, const Pose& pose) {
    const Human& human = resident.human();
    const List<int>& own = human.imgIds;
    // The body is taken from the job and the gender, not from the resident's own pictures.
    int body = human.job().imgBodys[human.gender];  // bathers wear something else on the map
    List<int> wardrobe = Wardrobe();
    switch (pose.animType) {
        case HumanResourceSet::TYPE_CART:
            // Hides everything, then brings back the face and adds the cart.
            wardrobe.assign(Human::IMG_END, -2);
            wardrobe[Human::IMG_FACE] = own[Human::IMG_FACE];
            wardrobe[Human::IMG_VEHICLE] = RESVEHICLE_IMG_CART;
            break;
        case HumanResourceSet::TYPE_WHEELBARROW:
            wardrobe = {0, -1, -1, -1, 0, -1, -1, -2, -2, -2, -1, -1, -1, -1, -1, -1, -1};
            wardrobe[Human::IMG_VEHICLE] = RESVEHICLE_IMG_WHEELBARROW;
            for (int slot : {Human::IMG_SHADOW, Human::IMG_FACE}) wardrobe[slot] = own[slot];
            break;
        case HumanResourceSet::TYPE_LOOKOUT:
            // Copies the first slots up to the hand. The body is set after the loop, so the job's
            // picture replaces whatever the loop has put there.
            for (int slot = 0; slot <= Human::IMG_HAND; slot++) wardrobe[slot] = own[slot];
            wardrobe[Human::IMG_BODY] = body;
            // The weapon and the slots after it are hidden, up to the gadget, which becomes the
            // spyglass.
            for (int slot = Human::IMG_WEAPON; slot < Human::IMG_GADGET; slot++)
                wardrobe[slot] = -2;
            wardrobe[Human::IMG_GADGET] = RESGADGET_IMG_SPYGLASS;
            break;
        default:
            for (int slot : {Human::IMG_SHADOW, Human::IMG_FOOT, Human::IMG_FACE, Human::IMG_HAND})
                wardrobe[slot] = own[slot];
            wardrobe[Human::IMG_BODY] = body;
            // A resident without equipment has empty hands.
            const EquipComponent* equip = resident.findEquip();
            wardrobe[Human::IMG_WEAPON] =
                equip ? PictureOf(equip->dataIds[EquipComponent::SLOT_WEAPON]) : -1;
            wardrobe[Human::IMG_SHIELD] =
                equip ? PictureOf(equip->dataIds[EquipComponent::SLOT_SHIELD]) : -1;
    }
    DrawDressed(g, wardrobe, x, y, pose);
}

void DrawHuman(Graphics& g, const JobData& job, int gender, int x, int y, const Pose& pose) {
    List<int> wardrobe = Wardrobe();
    wardrobe[Human::IMG_BODY] = job.imgBodys[gender];
    wardrobe[Human::IMG_FOOT] = job.imgFoots[gender];
    wardrobe[Human::IMG_FACE] = job.imgHeads[gender];
    wardrobe[Human::IMG_HAND] = job.imgHands[gender];
    // -1 in the pose means the usual weapon of the job. Any other id is looked up, and one that
    // doesn't exist leaves the hand empty. The shield works the same way.
    wardrobe[Human::IMG_WEAPON] = PictureOf(pose.weaponId == -1 ? job.weapon : pose.weaponId);
    wardrobe[Human::IMG_SHIELD] = PictureOf(pose.shieldId == -1 ? job.shield : pose.shieldId);
    DrawDressed(g, wardrobe, x, y, pose);
}

void DrawMonster(Graphics& g, const MonsterData& monster, int x, int y, const MonsterPose& pose) {
    ResourceManager& set = Sprites(AppData::RSRES_MONSTER);
    const Seb& seb = Deref(set.seb[pose.seb + pose.dir].get());
    int frame = pose.frame % std::max(seb.GetMaxFrame(), 1);
    const int pictures[] = {0, monster.img};  // first its shadow
    // No more than two layers, because `pictures` has only two entries.
    for (int layer = 0; layer < std::min(seb.GetLayersNum(), 2); layer++) {
        auto sprite = seb.GetSprite(frame, layer);
        // A layer of -1 in the pose draws both. 0 draws only the shadow and 1 only the monster.
        if ((pose.layer != -1 && pose.layer != layer) || !sprite ||
            sprite->texId == Seb::TEXID_NONE)
            continue;
        // Vertical mirroring in the pose is ignored for monsters.
        sprite->reverseV = false;
        DrawPiece(g, set.GetImage(pictures[layer]), *sprite, x, y, pose.scale);
    }
}

// The small scale is the base and the others are percentages of it: s 50 and l 150 give 75 for
// size 2. The largest size also moves on to other animations. That step adds to `seb`, so a pose
// may go through here only once.
static void SetSize(MonsterPose& pose, const MonsterData& monster, const MonsterScales& scales) {
    const int bySize[] = {100, scales.m, scales.l, scales.xl};
    pose.scale = scales.s * bySize[monster.size] / 100;
    if (monster.size == MonsterData::SIZE_XL) pose.seb += MonsterPose::GIANT;
}

// The pose is a copy, so the caller's own pose can be used again.
void DrawMonsterEx(Graphics& g, const MonsterData& monster, int x, int y, MonsterPose pose,
                   const MonsterScales& scales) {
    SetSize(pose, monster, scales);
    DrawMonster(g, monster, x, y, pose);
}

// Measures from the drawing point up to the highest pixel that isn't zero, in the first frame of
// layer 1, the monster without its shadow. With transY -40, a width of 24 and the first such pixel
// at index 60, row 2 is the top and the height 38. At scale 150 this becomes 57. Without a sprite
// or a picture it is 0.
int GetMonsterHeight(const MonsterData& monster, const MonsterScales& scales) {
    MonsterPose pose;
    SetSize(pose, monster, scales);
    ResourceManager& set = Sprites(AppData::RSRES_MONSTER);
    auto sprite = Deref(set.seb[pose.seb + pose.dir].get()).GetSprite(0, 1);
    const Ref<Image>& picture = set.GetImage(monster.img);
    if (!sprite || !picture) return 0;
    auto pixels = picture->GetNativePixels(sprite->u, sprite->v, sprite->w, sprite->h);
    auto head = std::ranges::find_if(pixels, [](uint32_t pixel) { return pixel != 0; });
    return (-sprite->transY - int(head - pixels.begin()) / sprite->w) * pose.scale / 100;
}

// The point is the middle of the figure's lower edge. The sheet has 7 figures of 30 pixels in a
// row, so figure 9 is cut out at (60, 30).
void DrawEventChara(Graphics& g, int x, int y, int figure, bool flipHorizontal) {
    constexpr int kFigures = 136, kSize = 30, kColumns = 7;
    if (flipHorizontal) g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
    g.DrawImage(Sprites(AppData::RSRES_COM2).GetImage(kFigures), x - kSize / 2, y - kSize,
                figure % kColumns * kSize, figure / kColumns * kSize, kSize, kSize);
    g.SetFlipMode(Graphics::FLIP_NONE);
}

void DrawEffectSeb(Graphics& g, int frame, int x, int y, int seb, int picture) {
    ResourceManager& effects = Sprites(AppData::RSRES_EFFECT);
    // An effect plays once. Before frame 0 and after its last frame nothing is drawn, so a caller
    // can delay it with a negative frame.
    if (frame >= 0 && frame < effects.seb[seb]->GetMaxFrame())
        DrawSprite(g, effects, seb, x, y, {.frame = frame, .picture = picture});
}

void DrawFlash(Graphics& g, int x, int y, int frame, int scale, int alpha) {
    float factor = float(scale) / 100;
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255);
    // Two copies turn in opposite directions: frame 10 gives the angles 30 and -30.
    for (int angle : {3 * frame, -3 * frame}) {
        g.PushMatrix(Matrix::Rotate(angle, 0, 0).PostScale(factor, factor, 0, 0));
        // The picture is drawn at 0, 0 in coordinates that begin at x, y, so that it turns and
        // grows around this point.
        g.BeginLocalCoordination(x, y);
        DrawSprite(g, Sprites(AppData::RSRES_EFFECT), kFlash, 0, 0);
        g.EndLocalCoordination();
        g.PopMatrix();
    }
    g.PopRenderMode();
}

}  // namespace game
