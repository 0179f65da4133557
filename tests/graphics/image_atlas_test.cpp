/*
 * Checks how ImageAtlasManager puts pictures together on shared pages and takes them off again. A
 * page is found by its id, and a picture stores the id of its page in ImageAtlasId, or -1 when it
 * is on none. The manager is a single shared instance, so both tests dispose of its pages at their
 * end, and the first also does so at its start.
 */
#include "graphics/image_atlas.h"

#include <doctest/doctest.h>

#include "graphics/fixture/screen.h"
#include "io/storage.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// The name matters because the hint of a page lists its pictures by name.
Ref<Image> Picture(const char* name, int width, int height, int32_t color) {
    auto image = Image::CreateImage(width, height, Image::Format::ARGB32);
    image->Clear(color);
    image->SetName(name);
    return image;
}

}  // namespace

TEST_CASE("a group of pictures is on one page, and its hint gives the place") {
    Screen screen(4, 1);
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    atlases.Dispose();
    auto low = Picture("low", 9, 5, Graphics::RED), high = Picture("high", 4, 7, Graphics::BLUE);
    std::vector<Ref<Image>> group{low, high, nullptr};
    // The null entry is skipped. Using id 3 makes the count 4, since the unused places 0 to 2
    // count too.
    atlases.ImageToAtlas(3, -1, group, nullptr);
    CHECK(atlases.GetAtlasCount() == 4);
    CHECK_FALSE(atlases.GetAtlas(0));
    ImageAtlas& atlas = *atlases.GetAtlas(3);
    auto info = atlas.GetAtlasInfo();
    CHECK(info.usedPixels == 9 * 5 + 4 * 7);
    CHECK(info.atlasImages == 2);
    CHECK(info.totalPixels == atlas.GetImage()->GetWidth() * atlas.GetImage()->GetHeight());

    // An entry of the hint reads name, x, y, width, height. Skipping the 6 characters of "\nhigh,"
    // leads to x, and stoi stops at the comma after it.
    std::string hint = atlas.GetHint(), place = hint.substr(hint.find("\nhigh,") + 6);
    int x = std::stoi(place), y = std::stoi(place.substr(place.find(',') + 1));
    // The taller picture must come directly before "low", although it was second in the group.
    CHECK(place.substr(place.find(",4,7")) == ",4,7\nlow" + hint.substr(hint.rfind("\nlow") + 4));
    CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(atlas.GetImage(), 0, 0, x, y, 4, 1); }) ==
          "bbbb");

    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    atlases.SavePng();
    auto png = Storage::Read(Storage::MEDIA_DATAFOLDER, "atlas/ImageAtlas3.png").value();
    CHECK(Image::Load(png)->GetARGBPixel(x, y) == Graphics::BLUE);

    // Compaction may move pictures on the page, but a picture drawn by itself must look the same.
    atlases.Compaction();
    CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(low, 0, 0); }) == "rrrr");
    CHECK(low->SetImageAtlasId(-1) == Image::Result::Success);
    CHECK(atlas.GetAtlasInfo().totalImages == 1);
    atlases.SetEnable(false);
    CHECK(low->SetImageAtlasId(3) == Image::Result::Failure);
    atlases.SetEnable(true);
    CHECK(low->SetImageAtlasId(3) == Image::Result::Success);
    // Moving the group to page 5 takes it off page 3, so disposing of page 3 leaves the pictures'
    // new id alone.
    atlases.ImageToAtlas(5, -1, group, nullptr);  // to another group
    CHECK(atlas.GetAtlasInfo().totalImages == 0);
    atlases.Dispose(3);
    CHECK(low->ImageAtlasId == 5);
    atlases.Dispose(5);
    CHECK(atlases.GetAtlasCount() == 0);
    CHECK(low->ImageAtlasId == -1);
}

TEST_CASE("a group without pictures, and the order in which they are placed") {
    Screen screen(4, 1);
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    CHECK(atlases.IsEnable());
    atlases.CreateImageAtlas(1, 64, 64);
    ImageAtlas& atlas = *atlases.GetAtlas(1);
    atlas.SetHint("64\n0");
    CHECK(atlas.GetHint() == "64\n0");
    CHECK_FALSE(atlas.GetImage());
    auto low = Picture("low", 9, 5, 0), high = Picture("high", 4, 7, 0),
         wide = Picture("wide", 9, 7, 0), alone = Picture("alone", 20, 20, 0);
    for (const auto& image : {low, high, wide}) image->SetImageAtlasId(1);
    CHECK(Image::Load(atlas.GetPng())->GetWidth() == atlas.GetImage()->GetWidth());
    std::vector<Ref<Image>> all{alone, low, high, wide};
    // Pictures on a page come first, then the higher ones, then the wider ones. "alone" is the
    // largest but is on no page, so it is last; "wide" and "high" are both 7 high, and 9 beats 4
    // in width.
    ImageAtlas::SortForAtlas(all);
    CHECK(all == std::vector{wide, high, low, alone});
    atlases.AtlasToImage(*low);
    CHECK(atlas.GetAtlasInfo().totalImages == 2);
    atlas.AtlasToImages();
    CHECK(atlas.GetAtlasInfo().totalImages == 0);
    CHECK(high->ImageAtlasId == -1);
    atlases.Dispose();
}
