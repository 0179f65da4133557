/*
 * Reads and writes the saved layout of image atlases and tells which atlas a picture belongs to.
 * Load fills the static lists hints_ and loadList_; the checks, SetHint and the lookups work on
 * hints_, so they find nothing before a successful Load. SetHint creates the atlases and hands
 * them their texts. Save takes the texts from the atlas manager, not from hints_, and adds
 * loadList_.
 */
#include "game/view/image_atlas_util.h"

#include <algorithm>

#include "base/log.h"
#include "game/data/string_array_stream.h"
#include "graphics/image_atlas.h"
#include "io/stream_util.h"

namespace game {

// The text has one entry per line: a count, that many pairs "a,b", a second count, then that many
// pictures "name,x,y,w,h". The number of pairs is also the side of the atlas, so 512 pairs mean
// 512 × 512.
ImageAtlasUtil::Hint::Hint(int index, std::string text)
    : text_(std::move(text)), atlasIndex_(index) {
    // Read from the member: the parameter was moved from and no longer holds the text.
    StringArrayStream lines(text_, "\n");
    for (int left = lines.GetInt(); left > 0; left--) {
        std::string line = lines.GetString();
        StringArrayStream cells(line, ",");
        int a = cells.GetInt();
        heightPointList_.push_back({a, cells.GetInt()});
    }
    for (int left = lines.GetInt(); left > 0; left--) {
        std::string line = lines.GetString();
        StringArrayStream cells(line, ",");
        ImageInfo info{.name_ = cells.GetString()};
        // The order of these pointers is the order of the cells in the text, after the name.
        for (int* value : {&info.x_, &info.y_, &info.w_, &info.h_}) *value = cells.GetInt();
        imgInfoList_.push_back(std::move(info));
    }
}

bool ImageAtlasUtil::Load(std::span<const uint8_t> dat, const LoadList& list) {
    // Old hints go first, so a failed load never leaves those of an earlier one.
    hints_.clear();
    loadList_.clear();
    if (dat.empty()) return false;
    LoadList read;
    try {
        InputStream in(dat);
        for (int left = StreamUtil::ReadInt(in); left > 0; left--) {
            // The index needs a statement of its own. C++ does not fix the order in which
            // arguments are evaluated, so two reads in one call could be swapped.
            int index = StreamUtil::ReadInt(in);
            hints_.emplace_back(index, StreamUtil::ReadString(in));
        }
        for (int left = StreamUtil::ReadInt(in); left > 0; left--) {
            int first = StreamUtil::ReadInt(in);
            read.push_back({first, StreamUtil::ReadInt(in)});
        }
    } catch (const std::exception& error) {
        Log::Error("ImageAtlasのヒントの読込に失敗しました", error);
        // Hints that were read before the error are dropped too, so no partial list remains.
        hints_.clear();
        return false;
    }
    loadList_ = list;
    // The order counts as well: the same pairs in another order give false. The hints stay loaded
    // in that case.
    return read == list;
}

void AppData::InitImageAtlas(bool) { ImageAtlasManager::GetInstance().SetEnable(false); }

Bytes AppData::SerializeImageAtlas() {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    // The ids are collected first because the count is written before the entries. Ids can have
    // gaps: with atlases 0 and 2, the count is 2.
    std::vector<int> ids;
    for (int id = 0; id < atlases.GetAtlasCount(); id++)
        if (atlases.GetAtlas(id)) ids.push_back(id);
    OutputStream out;
    StreamUtil::WriteInt(out, int(ids.size()));
    for (int id : ids) {
        StreamUtil::WriteInt(out, id);
        StreamUtil::WriteString(out, atlases.GetAtlas(id)->GetHint());
    }
    return std::move(out).ToByteArray();
}

// The order must match Load: the groups first, then the number of pairs and the pairs.
Bytes ImageAtlasUtil::Save() {
    OutputStream out;
    out.Write(AppData::SerializeImageAtlas());
    StreamUtil::WriteInt(out, int(loadList_.size()));
    for (const auto& entry : loadList_)
        for (int value : entry) StreamUtil::WriteInt(out, value);
    return std::move(out).ToByteArray();
}

// One hint of exactly this size that fits is enough.
bool ImageAtlasUtil::Check(int size, Images imgs) {
    return std::ranges::any_of(
        hints_, [&](const Hint& hint) { return hint.imgSize() == size && Check(hint, imgs); });
}

// Each picture of the hint must be among the images with the same name and size. Additional images
// do not matter, null images are passed over, and an entry without a name never fits.
bool ImageAtlasUtil::Check(const Hint& hint, Images imgs) {
    return std::ranges::all_of(hint.imgInfoList_, [&](const Hint::ImageInfo& info) {
        return std::ranges::any_of(imgs, [&](const Ref<Image>& image) {
            return image && !info.name_.empty() && image->GetName() == info.name_ &&
                   image->GetWidth() == info.w_ && image->GetHeight() == info.h_;
        });
    });
}

bool ImageAtlasUtil::SetHint() {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    for (const Hint& hint : hints_) {
        atlases.CreateImageAtlas(hint.atlasIndex_, hint.imgSize(), hint.imgSize(),
                                 Image::Format::ARGB32);
        if (ImageAtlas* atlas = atlases.GetAtlas(hint.atlasIndex_)) atlas->SetHint(hint.text_);
    }
    // True means that there were hints, even if the manager gave no atlas for one of them.
    return !hints_.empty();
}

// Null images are left out, so positions in the result can differ from those in the input.
std::vector<std::pair<Ref<Image>, int>> ImageAtlasUtil::GetImgList(Images imgs) {
    std::vector<std::pair<Ref<Image>, int>> found;
    for (const Ref<Image>& image : imgs)
        if (image) found.emplace_back(image, GetAtlasIndex(image->GetName()));
    return found;
}

int ImageAtlasUtil::GetAtlasIndex(std::string_view name) {
    // If a name is in several hints, the first one in loading order wins.
    for (const Hint& hint : hints_)
        for (const Hint::ImageInfo& info : hint.imgInfoList_)
            if (info.name_ == name) return hint.atlasIndex_;
    return -1;
}

}  // namespace game
