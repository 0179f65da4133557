/*
 * Loads a packed archive through ResourceManager and collects what is wrong with it as text. Check
 * runs Set on two pairs of lists; Set decodes the pictures first, because Sprite then compares the
 * rectangles of each frame with their sizes. Faults gather in one vector without stopping the run,
 * while an exception from loading or decoding goes to the caller.
 */
#include "check.h"

#include "graphics/image.h"
#include "graphics/picture_codec.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "io/jar_inflater.h"

using namespace morvo;

namespace {

struct Checker {
    const std::string& name;
    JarInflater archive;
    std::vector<std::string> faults;

    void Set(const char* images, const char* sprites, const Bytes& bytes) {
        // An archive need not have both pairs of lists; a pair without its image list is passed
        // over.
        if (!archive.Exist(images)) return;
        ResourceManager set({images, sprites});
        set.Load(bytes);
        // Indexed by image number, as texId is. A picture that is not found stays empty, and
        // Sprite skips it, so it is reported once and not again for each sprite.
        std::vector<Pixels> pictures(set.img.size());
        for (size_t i = 0; i < set.img.size(); i++) {
            if (set.list[ResourceManager::RES_IMAGE][i].empty()) continue;
            if (auto file = set.img[i] ? archive.GetData(set.img[i]->GetName()) : std::nullopt)
                pictures[i] = DecodePicture(*file);
            else
                Fault(fmt::format("{} i{}: no such picture", name, i));
        }
        for (size_t i = 0; i < set.seb.size(); i++)
            if (!set.list[ResourceManager::RES_SEB][i].empty()) Sprite(set.seb[i], i, pictures);
    }

    void Sprite(const Ref<Seb>& seb, size_t number, const std::vector<Pixels>& pictures) {
        if (!seb || seb->GetMaxFrame() < 1)
            return Fault(fmt::format("{} {}: not a sprite", name, number));
        for (int frame = 0; frame < seb->GetMaxFrame(); frame++)
            for (int layer = 0; layer < seb->GetLayersNum(); layer++) {
                auto s = seb->GetSprite(frame, layer);
                if (!s || s->texId < 0) continue;
                // The game replaces the pictures of people and monsters, so their sprites cannot be
                // checked here.
                if (name == "chara" || name == "monster" || size_t(s->texId) >= pictures.size() ||
                    !pictures[s->texId].width)
                    continue;
                // A rectangle may touch the edge: in a picture 64 wide, u 48 with w 16 passes and
                // w 17 is a fault. The first fault ends the sprite.
                const Pixels& p = pictures[s->texId];
                if (s->u < 0 || s->v < 0 || s->u + s->w > p.width || s->v + s->h > p.height)
                    return Fault(fmt::format("{} {}: frame {}, layer {} reaches out of picture {}",
                                             name, number, frame, layer, s->texId));
            }
    }

    void Fault(std::string text) { faults.push_back(std::move(text)); }
};

}  // namespace

std::vector<std::string> Check(const std::string& name, const Bytes& bytes) {
    Checker checker{name, JarInflater(bytes), {}};
    checker.Set("img.inf", "seb.inf", bytes);
    checker.Set("img_chara.inf", "seb_chara.inf", bytes);
    return checker.faults;
}
