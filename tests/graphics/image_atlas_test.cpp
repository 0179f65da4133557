#include "graphics/image_atlas.h"

#include <doctest/doctest.h>

#include "graphics/fixture/screen.h"
#include "io/storage.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

Ref<Image> Picture(const char* name, int width, int height, int32_t color) {
    auto image = Image::CreateImage(width, height, Image::Format::ARGB32);
    image->Clear(color);
    image->SetName(name);
    return image;
}

}  // namespace

TEST_CASE("a group of pictures lies on one page, and its hint says where") {
    Screen screen(4, 1);
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    atlases.Dispose();
    auto low = Picture("low", 9, 5, Graphics::RED), high = Picture("high", 4, 7, Graphics::BLUE);
    std::vector<Ref<Image>> group{low, high, nullptr};
    atlases.ImageToAtlas(3, -1, group, nullptr);
    CHECK(atlases.GetAtlasCount() == 4);
    CHECK_FALSE(atlases.GetAtlas(0));
    ImageAtlas& atlas = *atlases.GetAtlas(3);
    auto info = atlas.GetAtlasInfo();
    CHECK(info.usedPixels == 9 * 5 + 4 * 7);
    CHECK(info.atlasImages == 2);
    CHECK(info.totalPixels == atlas.GetImage()->GetWidth() * atlas.GetImage()->GetHeight());

    std::string hint = atlas.GetHint(), place = hint.substr(hint.find("\nhigh,") + 6);
    int x = std::stoi(place), y = std::stoi(place.substr(place.find(',') + 1));
    CHECK(place.substr(place.find(",4,7")) == ",4,7\nlow" + hint.substr(hint.rfind("\nlow") + 4));
    CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(atlas.GetImage(), 0, 0, x, y, 4, 1); }) ==
          "bbbb");

    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    atlases.SavePng();
    auto png = Storage::Read(Storage::MEDIA_DATAFOLDER, "atlas/ImageAtlas3.png").value();
    CHECK(Image::Load(png)->GetARGBPixel(x, y) == Graphics::BLUE);

    atlases.Compaction();
    CHECK(screen.Draw([&](Graphics& g) { g.DrawImage(low, 0, 0); }) == "rrrr");
    CHECK(low->SetImageAtlasId(-1) == Image::Result::Success);
    CHECK(atlas.GetAtlasInfo().totalImages == 1);
    atlases.SetEnable(false);
    CHECK(low->SetImageAtlasId(3) == Image::Result::Failure);
    atlases.SetEnable(true);
    CHECK(low->SetImageAtlasId(3) == Image::Result::Success);
    atlases.Dispose(3);
    CHECK(atlases.GetAtlasCount() == 0);
    CHECK(low->ImageAtlasId == -1);
}
