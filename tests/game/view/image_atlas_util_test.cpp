/*
 * Takes one atlas with a single picture through saving, loading, a rebuild from the remembered
 * hint and a load of truncated data. The atlas manager is shared by the whole program, so the test
 * empties it before and after.
 */
#include "game/view/image_atlas_util.h"

#include <doctest/doctest.h>

#include "expected_errors.h"
#include "graphics/image_atlas.h"

using namespace morvo;
using game::ImageAtlasUtil;

TEST_CASE("saved groups of pictures can be loaded, and damaged data is ignored completely") {
    ImageAtlasManager& atlases = ImageAtlasManager::GetInstance();
    atlases.Dispose();
    std::string layout = "1\n0,12\n1\nhero.png,0,0,8,12";
    atlases.ImageToAtlas(2, 64, {}, &layout);
    const ImageAtlasUtil::LoadList list{{4, 1}, {6, 2}};

    // Save runs before Load gets the list here; one line later the same Save gives data that
    // loads.
    CHECK(!ImageAtlasUtil::Load(ImageAtlasUtil::Save(), list));  // saved without a list
    Bytes saved = ImageAtlasUtil::Save();
    CHECK(ImageAtlasUtil::Load(saved, list));
    CHECK(ImageAtlasUtil::GetAtlasIndex("hero.png") == 2);
    CHECK(ImageAtlasUtil::GetAtlasIndex("villain.png") == -1);
    CHECK(!ImageAtlasUtil::Check(1, {}));  // the picture of the hero is missing

    atlases.Dispose();
    CHECK(ImageAtlasUtil::SetHint());
    CHECK(ImageAtlasUtil::Save() == saved);

    // Half of the data must also clear the entries of the earlier load.
    saved.resize(saved.size() / 2);
    ExpectedErrors errors;
    CHECK(!ImageAtlasUtil::Load(saved, list));
    CHECK(ImageAtlasUtil::GetAtlasIndex("hero.png") == -1);
    atlases.Dispose();
}
